/** Offers items on a voucher, with all that belongs to them there: prices, stock, and what the customer had of them before. */
import type { App } from '../../../app.ts';
import { sumOf } from '../../../base/arrays.ts';
import type { CustomerPrices } from '../../../core/product/customerPrices.ts';
import { MinIntValue } from '../../../core/utils/units.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { byItem } from '../../../documents/places.ts';
import { type PlacesOfItems, quantityAt } from '../../../documents/vanPlaces.ts';
import type { VoucherKind } from '../kinds.ts';
import type { Line, OfferedItem } from '../lines.ts';
import type { ItemRow } from '../queries.ts';
import { soldLines } from '../returns/earlierInvoice.ts';
import { readEarlierSales } from '../returns/readEarlierSales.ts';
import { readReturnPlaces } from '../returns/returnPlaces.ts';
import type { Voucher } from '../Voucher.ts';

/**
 * Return places and earlier sales are read first, since the lines are then built in one go without
 * waiting. The rows themselves become the offered items: Object.assign writes into them, so a
 * caller must not count on them staying as they were read.
 */
export async function offerItems(
  app: App,
  tx: Transaction,
  voucher: Voucher,
  rows: readonly ItemRow[],
  prices: CustomerPrices,
): Promise<Line[]> {
  const { kind, places, rfi, terms } = voucher;
  if (kind.parts.includes('Return')) {
    const noBatch = app.tolka.getSetting('ItemBatchStaticValue', '');
    const returned = await readReturnPlaces(tx, rows, noBatch, rfi);
    // Merged, not replaced: items offered by an earlier call keep their places, and an item that
    // is offered again takes the new ones.
    places.Return = new Map([...places.Return, ...returned.places]);
    voucher.states = returned.states;
  }
  const sold = rfi && soldLines(rfi);
  // Undefined means that earlier invoices play no part here. Where they do, an item without sales
  // gets an empty list instead, which startPrices still takes as a yes.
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
  // With 2, for example, a return looks for its invoice but a sale does not; with 3 both do. A
  // return from several invoices does so whatever the setting.
  const isWanted = kind.isInvoice ? mode === Reference.always : mode !== Reference.none;
  return kind.isMultiInvoiceReturn || (kind.findsEarlierInvoices && isWanted);
}

function stockOf(
  { ItemID, ItemIsService }: Pick<OfferedItem, 'ItemID' | 'ItemIsService'>,
  all: PlacesOfItems,
) {
  // A service is not counted in the van, so it has -1 and its places are not looked at.
  if (ItemIsService) return { VanQty: -1, VanCWQty: -1 };
  const places = all.get(ItemID) ?? [];
  return {
    VanQty: quantityAt(places),
    VanCWQty: sumOf(places, ({ ExistCWQty }) => ExistCWQty),
  };
}

/** What the company's figures leave for orders, less what was ordered since. */
function orderableOf({ ItemID, QuotaQty, WHQty }: ItemRow, { orderedBefore }: Voucher) {
  const ordered = orderedBefore.get(ItemID);
  // Object.assign passes over undefined, so the row keeps its own figures.
  if (!ordered) return undefined;
  // MinIntValue is kept as it is, as subtracting would turn it into an ordinary quantity.
  // Otherwise 10 with 4 ordered leaves 6, and 3 leaves 0.
  const left = (quantity: number) => (quantity === MinIntValue ? quantity : Math.max(0, quantity - ordered));
  return { QuotaQty: left(QuotaQty), WHQty: left(WHQty) };
}
