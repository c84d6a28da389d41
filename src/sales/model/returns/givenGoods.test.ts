/*
 * Sells goods on one voucher, turns its rows into an earlier invoice, and returns the same
 * quantities on a second voucher. Both totals must be equal where goods are given away and the
 * customer pays at most their taxes. soldWith joins the two halves: it needs the sale with its
 * quantities already entered, and its answer goes to the returning voucher as the item's rfi.
 */
import { expect, test } from 'vitest';
import type { EarlierLine } from '../../../data/tables/earlierInvoices.ts';
import { lineRows } from '../save/rows/documentRows.ts';
import type { Stamp } from '../save/stamp.ts';
import { startVoucher } from '../testVoucher.ts';
import type { Voucher } from '../Voucher.ts';
import { soldLines } from './soldBefore.ts';

const [CASH_INVOICE, FREE_INVOICE] = [4, 9];
const stamp = {
  date: '',
  fiscDate: '',
  madeBy: { YearID: 2026 },
  noBatch: '-',
  numbers: {},
} as object as Stamp;

/** What the saved invoice says of its only item. */
function soldWith(voucher: Voucher, InvoiceType: number) {
  const { rows } = lineRows({ voucher, part: 'Invoice', line: voucher.line(1)!, stamp });
  const InvoiceDetail = rows.map((row) => ({ ...row, IsNetPrice: 1 })) as object[] as EarlierLine[];
  return soldLines({ InvoiceHeader: { InvoiceType, IsNetPrice: 1 }, InvoiceDetail }).get(1)!;
}

test.each([
  ['the customer has paid its taxes', true, 1.875 + 6.25 * 1.15],
  ['the company has paid its taxes', false, 0],
])('what was given away comes back for what it has cost: %s', async (_, isPaidByCustomer, paid) => {
  const item = { ItemTaxExcisePer: 0.5 };
  const terms = { isTaxFreeInvoiceApplicable: true, isTaxFreeInvoicePaidByCustomer: isPaidByCustomer };
  const sale = await startVoucher([item], { terms });
  sale.voucher.change({ invoiceType: 'freeInvoice' });
  sale.voucher.enter(sale.lines[0]!, 'Invoice', { ItemQty: 10 });
  // With the customer paying, the table asks for 9.0625. Two decimals allow a difference below
  // 0.005, so 9.06 passes and 9.07 does not.
  expect(sale.voucher.totals.InvoiceItemTotalVal).toBeCloseTo(paid, 2);

  const rfi = soldWith(sale.voucher, FREE_INVOICE);
  const back = await startVoucher([{ ...item, rfi }], { featureCode: 'F', terms });
  back.voucher.enter(back.lines[0]!, 'Return', { ItemQty: 10 });
  // Compared exactly, and with the sale's own total instead of the table's figure: a cent lost
  // between sale and return fails here.
  expect(back.voucher.totals.ReturnItemTotalVal).toBe(sale.voucher.totals.InvoiceItemTotalVal);
});

test('the tax on free goods comes back as it was paid, whatever packs they were given in', async () => {
  // Twelve times the first price is 15, not 12, so the worth of free goods depends on the price
  // they are counted at.
  const item = { prices: { PLModeID: 2, PListSellPrice1: 1.25, PListSellPrice2: 12 } };
  const terms = { isTaxBonusApplicable: true };
  const sale = await startVoucher([item], { terms });
  sale.voucher.enter(sale.lines[0]!, 'Invoice', { ItemQty: 3, BonusQty: 24 });

  const rfi = soldWith(sale.voucher, CASH_INVOICE);
  const back = await startVoucher([{ ...item, rfi }], { featureCode: 'F', terms });
  back.voucher.enter(back.lines[0]!, 'Return', { ItemQty: 3, BonusQty: 24 });
  expect(back.voucher.totals.ReturnItemTotalVal).toBe(sale.voucher.totals.InvoiceItemTotalVal);
});
