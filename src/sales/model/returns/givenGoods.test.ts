import { expect, test } from 'vitest';
import { startVoucher } from '../testVoucher.ts';
import type { SoldLine } from './earlierInvoice.ts';

const given: SoldLine = {
  ...{ InvoiceItemQty: 10, InvoiceItemBonusCustomQty: 0, InvoiceItemBonusTotalQty: 0 },
  ...{ InvoiceItemPrice: 1.25, ItemDiscountPer: 1, CashDiscountPer: 0, ItemTaxPer: 0.15 },
  ...{ isNetPrice: true, isGiven: true },
};

test.each([
  ['the customer has paid its taxes', true, 1.875 + 6.25 * 1.15],
  ['the company has paid its taxes', false, 0],
])('what was given away comes back for what it has cost: %s', async (_, isPaidByCustomer, paid) => {
  const item = { ItemTaxExcisePer: 0.5 };
  const terms = { isTaxFreeInvoiceApplicable: true, isTaxFreeInvoicePaidByCustomer: isPaidByCustomer };
  const sale = await startVoucher([item], { terms });
  sale.voucher.change({ invoiceType: 'freeInvoice' });
  sale.voucher.enter(sale.lines[0]!, 'Invoice', { ItemQty: 10 });
  expect(sale.voucher.totals.InvoiceItemTotalVal).toBeCloseTo(paid, 2);

  const back = await startVoucher([{ ...item, rfi: given }], { featureCode: 'F', terms });
  back.voucher.enter(back.lines[0]!, 'Return', { ItemQty: 10 });
  expect(back.voucher.totals.ReturnItemTotalVal).toBe(sale.voucher.totals.InvoiceItemTotalVal);
});

test('the tax on free goods comes back as it was paid, whatever packs they were given in', async () => {
  const item = { prices: { PLModeID: 2, PListSellPrice1: 1.25, PListSellPrice2: 12 } };
  const terms = { isTaxBonusApplicable: true };
  const sale = await startVoucher([item], { terms });
  sale.voucher.enter(sale.lines[0]!, 'Invoice', { ItemQty: 3, BonusQty: 24 });
  const bonus = { InvoiceItemBonusCustomQty: 24, InvoiceItemBonusTotalQty: 24 };
  const rfi = { ...given, ...bonus, InvoiceItemQty: 3, ItemDiscountPer: 0, isGiven: false };

  const back = await startVoucher([{ ...item, rfi }], { featureCode: 'F', terms });
  back.voucher.enter(back.lines[0]!, 'Return', { ItemQty: 3, BonusQty: 24 });
  expect(back.voucher.totals.ReturnItemTotalVal).toBe(sale.voucher.totals.InvoiceItemTotalVal);
});
