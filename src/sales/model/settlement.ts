/**
 * What a salesman has to pay for after a count: an invoice to the customer that he is bound to, over the goods that the van lacks, in whatever state
 * they were. Nobody pays it at once: that customer owes it.
 *
 *   const { prices, total } = await quoteSettlement(app, { CustomerID, short }); // what it will come to
 *   const made = await app.vouchers.settle({ CustomerID, at, short }); // numbered, and signed for the tax authority
 *   if (made.ok && !(await made.documents.write(tx, save, count))) … // others have taken their place meanwhile: make it anew
 */
import type { App } from '../../app.ts';
import { grouped, sumOf } from '../../base/arrays.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import { readPrices } from '../../core/product/customerPrices.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { StockPlace } from '../../documents/places.ts';
import { quantityAt, readVanPlaces } from '../../documents/vanPlaces.ts';
import type { NotMade } from '../../einvoice/taxDocument.ts';
import {
  type Along,
  beginAlong,
  openAlong,
  type SignedAlong,
  signAlong,
  stampAlong,
} from './alongVouchers.ts';
import { VOUCHER_CUSTOMER } from './queries.ts';
import type { Voucher } from './Voucher.ts';

/** Goods that a place lacks. */
export interface Shortage {
  ItemID: number;
  place: Pick<StockPlace, 'ItemStatusID' | 'ItemBatch'>;
  ItemQty: number;
  /** The pieces of what is sold by weight. */
  ItemCWQty: number;
}

export interface Settled {
  CustomerID: number;
  short: readonly Shortage[];
}

export interface Quote {
  /** What one smallest unit of an item costs him, without taxes; -1 without a price. */
  prices: ReadonlyMap<number, number>;
  /** What he has to pay, with taxes. */
  total: number;
}

export type MadeSettlement = { ok: true; documents: SettlementInvoice } | NotMade;

/** What it will come to. `itemIds` names the items whose prices are wanted besides. */
export function quoteSettlement(
  app: App,
  { CustomerID, short }: Settled,
  itemIds: readonly number[],
): Promise<Quote> {
  return app.data.transaction(async (tx) => {
    const customer = (await tx.getRecord(VOUCHER_CUSTOMER, CustomerID))!;
    const voucher = await invoiceOf({ app, customer, LOBID: null }, tx, short, itemIds);
    return {
      prices: new Map([...voucher.lines].map((line) => [line.ItemID, line.Invoice.ItemPriceUnit1])),
      total: voucher.totals.InvoiceItemTotalVal,
    };
  });
}

export async function makeSettlement(
  app: App,
  { at, CustomerID, short, total }: Settled & { at: Date; total?: number },
): Promise<MadeSettlement> {
  const itemIds = short.map(({ ItemID }) => ItemID);
  const plan = await app.data.transaction(async (tx) => {
    const along = await beginAlong(app, tx, { at, CustomerID, itemIds, LOBID: null });
    const voucher = await invoiceOf(along, tx, short, itemIds);
    const unpriced = voucher.filled.find(({ Invoice }) => Invoice.ItemPriceUnit1 < 0);
    if (unpriced) return withoutPrice(app.core.lan(unpriced, 'ItemName'));
    const { InvoiceItemTotalVal: now } = voucher.totals;
    if (total !== undefined && now !== total) return anotherTotal(app, now, total);
    const stamped = await stampAlong(along, tx, voucher, { invoice: 'CASHINV' });
    return stamped.ok ? { along, drafts: [{ voucher, stamp: stamped.stamp }] } : stamped;
  });
  if ('ok' in plan) return plan;
  const made = await signAlong(plan.along, plan.drafts);
  return made.ok ? { ok: true, documents: new SettlementInvoice(made.signed) } : made;
}

/** He pays what he has agreed to. */
const anotherTotal = ({ utils }: App, now: number, agreed: number): NotMade => ({
  ok: false,
  message: 'totalHasChanged',
  params: [utils.moneyText(now), utils.moneyText(agreed)],
});

const withoutPrice = (name: string): NotMade => ({
  ok: false,
  message: 'ShortageWithoutPrice',
  params: [name],
});

export class SettlementInvoice {
  readonly #signed: SignedAlong;

  constructor(signed: SignedAlong) {
    this.#signed = signed;
  }

  get vou(): NumberedVoucher {
    return this.#signed.drafts[0]!.stamp.numbers.invoice!;
  }
  /** For `einvoice.send`, once it is saved. */
  get eInvoices() {
    return this.#signed.eInvoices;
  }
  /** False when its number or its place in the chain of e-invoices has gone: then nothing may be saved. */
  write(tx: Transaction, save: DocumentSave): Promise<boolean> {
    return this.#signed.write(tx, save);
  }
}

/** The items whose prices are wanted have a line as well. */
async function invoiceOf(
  along: Pick<Along, 'app' | 'customer' | 'LOBID'>,
  tx: Transaction,
  short: readonly Shortage[],
  itemIds: readonly number[],
): Promise<Voucher> {
  const van = await readVanPlaces(tx);
  const prices = await readPrices(along.app, tx, along.customer, itemIds, 'last');
  const start = { invoiceType: 'cashInvoice', UnpaidInvoice: 1 } as const;
  const voucher = await openAlong(along, tx, { itemIds, places: van, prices, start });
  const lacking = [...grouped(short, (one) => one.ItemID)].flatMap(([ItemID, own]) => {
    const line = voucher.line(ItemID);
    return line ? [{ line, places: lackingPlaces(van.get(ItemID) ?? [], own) }] : [];
  });
  // No rule chooses others: what is missing there is all that there is to take.
  voucher.places.Invoice = new Map(lacking.map(({ line, places }) => [line.ItemID, places]));
  for (const { line, places } of lacking) {
    const pieces = sumOf(places, ({ ExistCWQty }) => ExistCWQty);
    voucher.enter(line, 'Invoice', {
      ItemQty: quantityAt(places),
      ...(line.IsCWItem && { ItemCWQty: pieces }),
    });
    for (const place of places) {
      const ItemCWQty = place.ExistCWQty;
      voucher.take(line, 'Invoice', place, { ItemQty: place.ExistQty, ...(line.IsCWItem && { ItemCWQty }) });
    }
  }
  return voucher;
}

/** Where it is missing, with how much. Batches are counted together: of these those lack that expire first. */
function lackingPlaces(van: readonly StockPlace[], short: readonly Shortage[]): readonly StockPlace[] {
  const isInBatches = van.some(({ BatchID }) => BatchID > 0);
  return short.flatMap(({ ItemCWQty, ItemQty, place }) => {
    const there = van.filter(
      (one) => one.ItemStatusID === place.ItemStatusID && (isInBatches || one.ItemBatch === place.ItemBatch),
    );
    let [rest, pieces] = [ItemQty, ItemCWQty];
    return there
      .map((one, index) => {
        const isLast = index === there.length - 1;
        const ExistQty = isLast ? rest : Math.min(rest, one.ExistQty);
        const ExistCWQty = isLast || ExistQty === rest ? pieces : Math.min(pieces, one.ExistCWQty);
        rest -= ExistQty;
        pieces -= ExistCWQty;
        return { ...one, ExistQty, ExistCWQty };
      })
      .filter(({ ExistQty }) => ExistQty > 0);
  });
}
