/*
 * Builds a voucher in one of three ways: a new sale, a change to a stored order, or an offer that
 * the customer accepts. Each way returns a filled voucher, or undefined when there is nothing to
 * change or accept. The promotions are then calculated on that voucher, and only after this is it
 * saved, so what it earns is part of what is stored.
 */
import type { App } from '../../../src/app.ts';
import { calculatePromotion, replacedBy } from '../../../src/sales/model/promotions/calculatePromotion.ts';
import {
  fillFromQuotation,
  getOfflinePriceQuotationDetail,
  getPriceQuotationDataOffline,
  orderedQuotations,
} from '../../../src/sales/model/sources/readQuotations.ts';
import { testVoucher } from '../../../src/sales/model/testVoucher.ts';
import type { Voucher } from '../../../src/sales/model/Voucher.ts';
import { readStoredOrder } from '../../../src/sales/voucher/documents/storedOrder.ts';
import { type DocumentKind, documentKind } from '../documentKind.ts';
import type { Random } from '../random.ts';
import { saveAgreed } from '../saveAgreed.ts';
import { CustomerID } from '../smallCompany.ts';

const ITEMS = [{}, {}];

/** Invoices, orders and offers with what they earn. As long as an order waits it may be changed, and an offer be accepted. */
const save: DocumentKind = async (app, random) => {
  // Repeated names are weights: of six chances three are for a sale, two for a changed order and
  // one for an offer.
  const way = random.pick([sell, sell, sell, changeOrder, changeOrder, acceptOffer]);
  const voucher = await way(app, random);
  if (!voucher) return undefined;
  // Comes after the voucher is complete, since replacedBy looks at the voucher and the calculation
  // below at its quantities.
  const promotions = await app.promotion.initPromotion(CustomerID, replacedBy(voucher));
  const { promised } = voucher;
  const earned = await calculatePromotion(app, voucher, promotions, { promised });
  // A failed calculation stops the run, so that no voucher is saved without its promotions having
  // been worked out.
  if (!earned.ok) throw new Error(earned.message);
  // Only an edited voucher may be refused, and only with this message. Every other error goes on
  // to the caller.
  return saveAgreed(app, voucher).catch((error) => {
    // It was sent while he changed it.
    if (!voucher.header.edited || !String(error).includes('VoucherNotEditable')) throw error;
  });
};
export default documentKind(save, undefined, { changesEarlier: 1 });

async function sell(app: App, random: Random): Promise<Voucher> {
  const { voucher } = testVoucher(app, ITEMS, { featureCode: random.pick(['I', 'O', 'QUO']) });
  return filled(voucher, random);
}

function filled(voucher: Voucher, random: Random): Voucher {
  // The quantity belongs to the part that the kind of voucher works with: orders have their own,
  // the rest use the invoice part.
  const part = voucher.kind.isOrder ? 'Order' : 'Invoice';
  voucher.enter(voucher.line(1)!, part, { ItemQty: 5 + random.below(15) });
  return voucher;
}

async function changeOrder(app: App, random: Random): Promise<Voucher | undefined> {
  // An order counts if it has no DocumentNumber or if that is its own number; one that names
  // another document is left out. The fixed sorting lets the same random choice find the same
  // order again.
  const saved = await app.data.transaction((tx) =>
    tx.getData<{ OrderType: number; OrderNumber: string }, []>({
      text: `SELECT h.* FROM bfruOrderHeader h JOIN bfrdOwnerVou v ON v.VouTypeID = h.OrderType
        WHERE v.VouTypeCode = 'ORDER' AND coalesce(h.DocumentNumber, h.OrderNumber) = h.OrderNumber ORDER BY h.Id`,
    }),
  );
  const order = random.pick(saved);
  const stored = order && (await readStoredOrder(app, order.OrderType, order.OrderNumber));
  if (!stored) return undefined;
  const { voucher } = testVoucher(app, ITEMS, { featureCode: 'O' });
  // The stored header goes onto a fresh voucher, while the quantity is entered anew by filled.
  voucher.change(stored.kept.header);
  return filled(voucher, random);
}

async function acceptOffer(app: App, random: Random): Promise<Voucher | undefined> {
  const quoted = await app.data.transaction(async (tx) => {
    const done = await orderedQuotations(tx, CustomerID);
    const open = await getPriceQuotationDataOffline(tx, CustomerID);
    // A quotation that has already become an order is not offered again.
    const quotation = random.pick(open.filter(({ OrderNumber }) => !done.includes(OrderNumber)));
    return quotation && { quotation, ...(await getOfflinePriceQuotationDetail(app, tx, quotation)) };
  });
  if (!quoted) return undefined;
  const { voucher } = testVoucher(app, ITEMS, { featureCode: 'QTO' });
  // The quotation must be on the voucher before it is filled, because fillFromQuotation is given
  // nothing but the app and the voucher.
  voucher.quote(quoted);
  fillFromQuotation(app, voucher);
  return voucher;
}
