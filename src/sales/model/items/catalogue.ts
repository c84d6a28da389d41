/**
 * Catalogues too large to be held on the device: only what somebody looks for is read. It stays on offer from then on, so that an
 * item that is found again has its line with what was entered there.
 */
import type { App } from '../../../app.ts';
import { fold } from '../../../base/fold.ts';
import { readPrices } from '../../../core/product/customerPrices.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import type { Customer } from '../../../data/tables/customers.ts';
import type { VoucherKind } from '../kinds.ts';
import type { Line } from '../lines.ts';
import { FOUND_ITEMS, type ItemRow, NAMED_ITEMS, SCANNED_ITEMS } from '../queries.ts';
import type { Voucher } from '../Voucher.ts';
import { offerItems } from './offerItems.ts';

const IS_LARGE = 1;

/** Vouchers that bring goods out of the van hold what is there. */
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
  rows: readonly ItemRow[],
): Promise<Line[]> {
  const ids = rows.map(({ ItemID }) => ItemID);
  return offerItems(app, tx, voucher, rows, await readPrices(app, tx, customer, ids));
}
