/** Reads what a new voucher for a customer is made of. Everything after that happens in memory. */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { readPrices } from '../../core/product/customerPrices.ts';
import { discountBalance } from '../../core/product/discountBalance.ts';
import { giftsLeft } from '../../core/product/gifts.ts';
import { readOrderedGoods } from '../../core/product/orderedGoods.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { Customer } from '../../data/tables/customers.ts';
import { readVanPlaces, readVanSerials } from '../../documents/vanPlaces.ts';
import { paidWithoutCash } from '../../ui/payment/paymentFacts.ts';
import { type CustomerContext, readContext } from './customer/customerContext.ts';
import { RESTRICTIONS } from './customer/restrictions.ts';
import { serialFormats } from './distribution/found.ts';
import { readFoundBefore } from './distribution/foundBefore.ts';
import { isSearched } from './items/catalogue.ts';
import { offerItems } from './items/offerItems.ts';
import { readSuggestions, suggests } from './items/suggestions.ts';
import type { VoucherKind } from './kinds.ts';
import { GIFT_LIMITS, ITEMS, NAMED_ITEMS, SERIAL_FORMATS, VOUCHER_CUSTOMER } from './queries.ts';
import type { ReferencedInvoice } from './returns/earlierInvoice.ts';
import { ListMode, listModeOf, readEarlierInvoice } from './returns/readEarlierInvoice.ts';
import { invoiceCodes } from './save/voucherDocuments.ts';
import { settlementTerms } from './settlementTerms.ts';
import { startOf } from './start.ts';
import { termsOf } from './terms.ts';
import { type KeptVoucher, Voucher } from './Voucher.ts';

const invoiceTypes = Object.keys(invoiceCodes) as (keyof typeof invoiceCodes)[];

export interface OpenedVoucher {
  voucher: Voucher;
  customer: Customer;
  context: CustomerContext;
}

/** Nothing when the customer is not known. */
export function openVoucher(
  app: App,
  kind: VoucherKind,
  customerId: number,
  /** The invoice that goods come back from. */
  picked?: ReferencedInvoice,
  isPreSalesOrder: 0 | 1 = 0,
  /** What is taken up again: it needs its items, also of a catalogue that is searched before anybody has looked for them. */
  entered?: KeptVoucher,
): Promise<OpenedVoucher | undefined> {
  // What is made of a saved document begins with it; what has an id was begun before.
  const isBegun = entered?.id !== undefined;
  return app.data.transaction(async (tx) => {
    const customer = await tx.getRecord(VOUCHER_CUSTOMER, customerId);
    if (!customer) return undefined;
    const rfi = picked && (await asItIsNow(app, tx, kind, customerId, picked));
    const ids = isSearched(app, kind) ? (entered?.lines ?? []).map(([ItemID]) => ItemID) : undefined;
    const [rows, prices, places] = await Promise.all([
      readItems(tx, customerId, kind, rfi?.InvoiceDetail ?? entered?.delivery?.lines, ids),
      readPrices(app, tx, customer, ids),
      readVanPlaces(tx, customerId),
    ]);
    const createReturnPriv = await app.tolka.hasRight(tx, { makes: ['RETURN'] }, isBegun);
    const AllowOnlineInvoice = (await app.tolka.getOwner(tx))?.AllowOnlineInvoice === 1;
    const restrictions = await tx.getData(RESTRICTIONS, customerId, toTolkaString(app.core.getDate()));
    const withoutCash = await paidWithoutCash(tx, customerId);
    const terms = termsOf(app, customer, {
      createReturnPriv,
      AllowOnlineInvoice,
      restrictions,
      DiscountBalance: await discountBalance(app, tx, customerId),
      paidWithoutCash: invoiceTypes.filter((type) => withoutCash.includes(invoiceCodes[type])),
    });
    const voucher = new Voucher(kind, terms, app.tolka.itemUnits);
    voucher.places.Invoice = places;
    const context = await readContext(app, tx, customer, kind, isBegun);
    voucher.start = startOf(app, kind, customer, context, terms, isPreSalesOrder);
    if (kind.parts.includes('Invoice')) {
      voucher.gifts = giftsLeft(await tx.getData(GIFT_LIMITS, customerId), app.core.getDate());
    }
    if (kind.isOrder)
      voucher.orderedBefore = await readOrderedGoods(tx, entered?.header.edited?.VouNumber ?? null);
    if (suggests(app, kind)) voucher.told.InvocieItemSuggestedQty = await readSuggestions(tx, customerId);
    voucher.rfi = rfi;
    if (kind.parts.some((part) => part === 'Return' || part === 'Distribution')) {
      voucher.vanSerials = await readVanSerials(tx);
    }
    if (kind.parts.includes('Return')) voucher.settlesBy = await settlementTerms(app, tx, customer, context);
    if (kind.parts.includes('Distribution')) {
      voucher.foundBefore = await readFoundBefore(tx, customerId);
      voucher.serialFormats = serialFormats(await tx.getData(SERIAL_FORMATS));
    }
    await offerItems(app, tx, voucher, rows, prices);
    return { voucher, customer, context };
  });
}

/** More may have come back from the invoice since it was picked. What was asked for in a request stays as it is. */
async function asItIsNow(
  app: App,
  tx: Transaction,
  kind: VoucherKind,
  customerId: number,
  picked: ReferencedInvoice,
): Promise<ReferencedInvoice> {
  const { InvoiceHeader } = picked;
  const mode = listModeOf(app, kind);
  if (InvoiceHeader.ReturnRequestID !== undefined || mode === ListMode.company) return picked;
  return (await readEarlierInvoice(app, tx, customerId, mode, InvoiceHeader, kind.isReturnRequest)) ?? picked;
}

/** What comes back from an invoice was sold with it, and what is delivered was ordered, though nobody may sell it any more. */
async function readItems(
  tx: Transaction,
  customerId: number,
  kind: VoucherKind,
  /** The lines of that invoice or order. */
  source: readonly { ItemID: number }[] | undefined,
  wanted: readonly number[] | undefined,
) {
  if (wanted) return tx.getData(NAMED_ITEMS, customerId, JSON.stringify(wanted));
  if (!source) return tx.getData(ITEMS[kind.offers], customerId);
  const ids = JSON.stringify([...new Set(source.map(({ ItemID }) => ItemID))]);
  const named = await tx.getData(NAMED_ITEMS, customerId, ids);
  if (!kind.parts.includes('Invoice')) return named;
  const offered = await tx.getData(ITEMS[kind.offers], customerId);
  const known = new Set(offered.map(({ ItemID }) => ItemID));
  return [...offered, ...named.filter(({ ItemID }) => !known.has(ItemID))];
}
