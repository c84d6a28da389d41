/** Offers items on a voucher, with all that belongs to them there: prices, stock, and what the customer had of them before. */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { fold } from '../../base/fold.ts';
import { type CustomerPrices, readPrices } from '../../core/product/customerPrices.ts';
import { MinIntValue } from '../../core/utils/units.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { Customer } from '../../data/tables/customers.ts';
import { byItem } from '../../documents/places.ts';
import { SETTLED_ITEMS } from '../../documents/queries.ts';
import { type PlacesOfItems, quantityAt } from '../../documents/vanPlaces.ts';
import type { Line, OfferedItem } from './lines.ts';
import { FOUND_ITEMS, ITEMS, type ItemToOffer, NAMED_ITEMS, SCANNED_ITEMS } from './queries.ts';
import { readEarlierSales } from './returns/readSoldBefore.ts';
import { readReturnPlaces } from './returns/returnPlaces.ts';
import { soldLines } from './returns/soldBefore.ts';
import type { Voucher } from './Voucher.ts';
import type { Offer, VoucherKind } from './voucherKinds.ts';

/** The items that a customer is offered. Each voucher writes on rows of its own. */
export async function readOffered(tx: Transaction, customerId: number, mark: Offer): Promise<ItemToOffer[]> {
  const settled = await tx.getHash('ItemID', SETTLED_ITEMS, customerId);
  const rows: ItemToOffer[] = [];
  for (const item of await tx.getKept(ITEMS[mark])) {
    const row = { ...item };
    const own = settled.get(item.ItemID);
    if (own) {
      row.ViewInSales = own.ViewInSales ?? item.ViewInSales;
      row.ViewInReturn = own.ViewInReturn ?? item.ViewInReturn;
      row.ViewInOrderTaking = own.ViewInOrderTaking ?? item.ViewInOrderTaking;
      row.CustomerItemNumber = own.CustomerItemNumber;
    }
    if (mark === 'ViewIndistribution' || row[mark] === 1) rows.push(row);
  }
  return rows;
}

export async function offerItems(
  app: App,
  tx: Transaction,
  voucher: Voucher,
  rows: readonly ItemToOffer[],
  prices: CustomerPrices,
): Promise<Line[]> {
  const { kind, places, rfi, terms } = voucher;
  if (kind.parts.includes('Return')) {
    const noBatch = app.tolka.getSetting('ItemBatchStaticValue', '');
    const returned = await readReturnPlaces(tx, rows, noBatch, rfi);
    places.Return = new Map([...places.Return, ...returned.places]);
    voucher.states = returned.states;
  }
  const sold = rfi && soldLines(rfi);
  const sales = isFromInvoices(app, kind)
    ? byItem(await readEarlierSales(app, tx, terms.CustomerID, kind.isReturnRequest))
    : undefined;
  return voucher.offer(
    rows.map(
      (row): OfferedItem =>
        Object.assign(row, stockOf(row, places.Invoice), orderableOf(row, voucher), {
          rfi: sold?.get(row.ItemID),
          rfmi: sales && (sales.get(row.ItemID) ?? []),
          selling: prices.selling.get(row.ItemID),
          returning: prices.returning.get(row.ItemID),
        }),
    ),
  );
}

/** The values of `returnFromInvoiceReference`: returned goods need no invoice, or always have one, beside a sale as well. */
const Reference = { none: 1, always: 3 };

function isFromInvoices({ tolka }: App, kind: VoucherKind): boolean {
  const mode = tolka.getSetting('returnFromInvoiceReference', Reference.none);
  const isWanted = kind.isInvoice ? mode === Reference.always : mode !== Reference.none;
  return kind.isMultiInvoiceReturn || (kind.findsEarlierInvoices && isWanted);
}

function stockOf(
  { ItemID, ItemIsService }: Pick<OfferedItem, 'ItemID' | 'ItemIsService'>,
  all: PlacesOfItems,
) {
  if (ItemIsService) return { VanQty: -1, VanCWQty: -1 };
  const places = all.get(ItemID) ?? [];
  return {
    VanQty: quantityAt(places),
    VanCWQty: sumOf(places, ({ ExistCWQty }) => ExistCWQty),
  };
}

/** What the company's figures leave for orders, less what was ordered since. */
function orderableOf({ ItemID, QuotaQty, WHQty }: ItemToOffer, { orderedBefore }: Voucher) {
  const ordered = orderedBefore.get(ItemID);
  if (!ordered) return undefined;
  const left = (quantity: number) => (quantity === MinIntValue ? quantity : Math.max(0, quantity - ordered));
  return { QuotaQty: left(QuotaQty), WHQty: left(WHQty) };
}

// Large catalogues ----------------------------------------------------------------------------------------------------

const IS_LARGE = 1;

/**
 * Whether the company has more items than a device can hold: only what somebody looks for is read then. It stays on offer from then on,
 * so that an item that is found again has its line with what was entered there. Vouchers that bring goods out of the van hold what is
 * there.
 */
export const isSearched = ({ tolka }: App, kind: VoucherKind): boolean =>
  tolka.getSetting('ApplyHugeNumOfItems', 0) === IS_LARGE &&
  (kind.searchesItems || (kind.isReturnRequest && kind.offers === 'ViewInReturn' && !kind.hasSourceDocument));

interface Buyer {
  app: App;
  voucher: Voucher;
  customerData: Customer;
}

/** The first items with all of the typed words, in any order. "%" stands for any letters, "_" for one. */
export function findItems({ app, voucher, customerData }: Buyer, text: string): Promise<Line[]> {
  const { offers } = voucher.kind;
  const words = text.split(/\s+/).filter(Boolean);
  const patterns = JSON.stringify(words.map((word) => `%${fold(word)}%`));
  const limit = app.tolka.getSetting('NumberOfItemsInMobileScreens', 100);
  return app.data.transaction(async (tx) => {
    const rows = await tx.getData(
      FOUND_ITEMS[offers as keyof typeof FOUND_ITEMS],
      customerData.CustomerID,
      patterns,
      app.core.LangTag,
      voucher.header.LOBID,
      limit,
    );
    return offerRows(app, tx, voucher, customerData, rows);
  });
}

/** The lines of these items, whether somebody has looked for them or not. */
export async function linesOfItems(
  { app, voucher, customerData }: Buyer,
  ids: readonly number[],
): Promise<Line[]> {
  const missing = ids.filter((id) => !voucher.line(id));
  if (missing.length > 0) {
    await app.data.transaction(async (tx) => {
      const rows = await tx.getData(NAMED_ITEMS, customerData.CustomerID, JSON.stringify(missing));
      return offerRows(app, tx, voucher, customerData, rows);
    });
  }
  return ids.flatMap((id) => voucher.line(id) ?? []);
}

export async function linesOfBarcode(buyer: Buyer, code: string): Promise<Line[]> {
  const items = await buyer.app.data.transaction((tx) => tx.getData(SCANNED_ITEMS, code));
  return linesOfItems(
    buyer,
    items.map(({ ItemID }) => ItemID),
  );
}

async function offerRows(
  app: App,
  tx: Transaction,
  voucher: Voucher,
  customer: Customer,
  rows: readonly ItemToOffer[],
): Promise<Line[]> {
  const ids = rows.map(({ ItemID }) => ItemID);
  return offerItems(app, tx, voucher, rows, await readPrices(app, tx, customer, ids));
}
