/*
 * Feeds `settleRefund` a fixed refund and two open invoices, and compares how the refund is split
 * into what settles invoices, what is kept and what is paid out. The table varies the mode, the
 * customer and the invoice sold with; the last test looks at the allowance of each invoice.
 */
import { expect, test } from 'vitest';
import { round } from '../../core/utils/numbers.ts';
import { type OpenInvoice, type SettlementTerms, settleRefund } from './settlement.ts';

const invoice = (
  InvoiceNumber: string,
  InvoiceRemainingVal: number,
  InvoiceDueDiscount = 0,
): OpenInvoice => ({
  InvoiceType: 5,
  InvoiceNumber,
  InvoiceDate: '2026-01-01',
  InvoiceDueDate: '2026-01-31',
  InvoiceTotalVal: InvoiceRemainingVal,
  InvoiceRemainingVal,
  InvoiceDueDiscount,
});
/**
 * With its discount the first takes 30 * 0.9 = 27 and the second 50, so a refund of 100 settles 77
 * at most and leaves 23.
 */
const open = [invoice('CRD1', 30, 0.1), invoice('CRD2', 50)];
const [cashCustomer, creditCustomer] = [1, 3];
/**
 * Both carry the number of the second open invoice, but only type 5 counts as credit and matches
 * the type in `open`.
 */
const [soldForCash, soldOnCredit] = [4, 5].map((InvoiceType) => ({ InvoiceType, InvoiceNumber: 'CRD2' }));

test.each<[string, Partial<SettlementTerms>, [settled: number, kept: number, toPayOut: number]]>([
  ['a cash customer gets the rest', { mode: 5 }, [77, 0, 23]],
  ['who owes nothing gets all', { mode: 5, open: [] }, [0, 0, 100]],
  ['a credit customer keeps the rest', { mode: 5, PaymentMethodID: creditCustomer }, [77, 23, 0]],
  ['as it was sold: on credit', { mode: 6, sold: soldOnCredit }, [77, 23, 0]],
  ['as it was sold: for cash', { mode: 6, PaymentMethodID: creditCustomer, sold: soldForCash }, [77, 0, 23]],
  ['the invoice it was sold with', { mode: 8, sold: soldOnCredit }, [50, 50, 0]],
  ['a debt is paid first, whoever has it', { mode: 10, sold: soldOnCredit }, [77, 23, 0]],
  ['a cash customer keeps all', { mode: 10 }, [0, 100, 0]],
  [
    'all is kept of what was paid in cash',
    { mode: 10, PaymentMethodID: creditCustomer, sold: soldForCash },
    [0, 100, 0],
  ],
])('%s', (_, changed, expected) => {
  // Each row sets its own mode, since 0 has no rule and would give undefined.
  const terms = { mode: 0, PaymentMethodID: cashCustomer, open, toMoney: (value: number) => round(value, 2) };
  const settlement = settleRefund(100, { ...terms, ...changed } as SettlementTerms)!;
  expect([settlement.InvoiceSettleVal, settlement.kept, settlement.toPayOut]).toEqual(expected);
});

test('a part of an invoice is let off its share of the discount, and never more than is owed', () => {
  const terms = { mode: 5, PaymentMethodID: cashCustomer, open, toMoney: (value: number) => round(value, 2) };
  const paidWith = (refund: number) =>
    settleRefund(refund, terms)!.invoices.map(({ allowance, InvoiceSettleVal }) => [
      InvoiceSettleVal,
      allowance,
    ]);
  // 9 / 0.9 = 10 is taken off the debt, of which 1 is let off. Of 28 the first takes 27 and is
  // closed with 3 let off; the remaining 1 goes to the second, which has no discount.
  expect([paidWith(9), paidWith(28)]).toEqual([
    [[9, 1]],
    [
      [27, 3],
      [1, 0],
    ],
  ]);
});
