/*
 * Returns part of what an earlier invoice has sold, settles the voucher and saves it. The invoice
 * is read first, its sold lines become the lines of the voucher, and each takes at most what can
 * still come back. The check afterwards adds up sold and returned quantities by invoice and item
 * and compares them.
 */
import type { DeviceRow } from '../../../src/data/sync/upload/deviceRows.ts';
import {
  ListMode,
  listReturnable,
  readEarlierInvoice,
} from '../../../src/sales/model/returns/readSoldBefore.ts';
import { returnableQty, soldLines } from '../../../src/sales/model/returns/soldBefore.ts';
import { testVoucher } from '../../../src/sales/model/testVoucher.ts';
import { documentKind } from '../documentKind.ts';
import { saveAgreed } from '../saveAgreed.ts';
import { settle } from '../settlement.ts';
import { PAID_TOGETHER } from './collections.ts';

/** Whom test vouchers are for. */
const CUSTOMER = 7;

/** Goods come back from the invoice that they were sold with, a part each time, as long as anything is left of it. */
export default documentKind(
  async (app, random) => {
    const rfi = await app.data.transaction(async (tx) => {
      // Only the first three invoices of the list are drawn from, so the same one is often picked
      // again and its remainder shrinks.
      const newest = (await listReturnable(app, tx, CUSTOMER, ListMode.device)).slice(0, 3);
      const invoice = random.pick(newest);
      return invoice && readEarlierInvoice(app, tx, CUSTOMER, ListMode.device, invoice, false);
    });
    // Without an invoice there are no items, hence no lines and nothing filled, and the run ends
    // before settling.
    const items = rfi ? [...soldLines(rfi)].map(([ItemID, sold]) => ({ ItemID, rfi: sold })) : [];
    const { voucher, lines } = testVoucher(app, items, { featureCode: 'F' });
    voucher.rfi = rfi;
    for (const line of lines) {
      // With 3 pieces left, 1 to 3 are entered; a line with nothing left stays empty.
      const left = returnableQty(line.rfi!);
      if (left > 0) voucher.enter(line, 'Return', { ItemQty: 1 + random.below(left) });
    }
    if (voucher.filled.length === 0) return undefined;
    await settle(app, voucher, random);
    return saveAgreed(app, voucher);
  },
  (rowsOf) => {
    // Only returns with status 'A' count, and through their numbers only the details that belong
    // to them.
    const valid = rowsOf('bfruReturnHeader').filter(({ ReturnStatusID }) => ReturnStatusID === 'A');
    const numbers = new Set(valid.map(({ ReturnNumber }) => ReturnNumber));
    const returned = rowsOf('bfruReturnDetail').filter(({ ReturnNumber }) => numbers.has(ReturnNumber));
    const sold = sums(rowsOf('bfruInvoiceDetail'), 'InvoiceItemQty');
    for (const [name, quantity] of sums(returned, 'ReturnItemQty')) {
      const most = sold.get(name);
      // An item whose invoice is not among the rows has no sold quantity to compare with and is
      // passed over.
      if (most !== undefined && quantity > most)
        throw new Error(`Of ${name} ${most} were sold, and ${quantity} came back`);
    }
  },
  // Cash invoices of which the payment was delayed may be paid by it.
  { changesEarlier: PAID_TOGETHER },
);

/** By invoice and item. */
function sums(rows: readonly DeviceRow[], column: string): Map<string, number> {
  const all = new Map<string, number>();
  for (const row of rows) {
    // Rows of the same invoice and item share a name and are added up: 5 and 3 pieces of item 1 on
    // invoice 17 of type 4 make 8 under "4/17/1".
    const name = `${row.InvoiceType}/${row.InvoiceNumber}/${row.ItemID}`;
    all.set(name, (all.get(name) ?? 0) + Number(row[column]));
  }
  return all;
}
