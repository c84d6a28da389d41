/**
 * How money settles the invoices that a customer wants to pay: the oldest first, each with what he is let off for paying early.
 *
 *   const receipt = settleInvoices(invoices, { paid: 1865, InvoiceCustomAllowance: 0, toMoney });
 *   receipt.ReceiptTotalVal; // 1885: 865 of the first, and 1020 of the second, of which 20 are forgiven
 *
 * All that the collection shows, prints and saves is read from here.
 */
import { sumOf } from '../../base/arrays.ts';
import type { ReceiptInvoice } from '../../data/tables/receipts.ts';

/** An invoice that is to be paid. */
export interface InvoiceToSettle {
  RemainingVal: number;
  /** The share of it that he need not pay when he pays now. */
  disc: number;
  /** What a promotion takes off it beforehand. */
  promotionDiscount: number;
}

type Amounts = Pick<
  ReceiptInvoice,
  'InvoicePaidVal' | 'InvoicePaymentAllowance' | 'InvoiceCustomAllowance' | 'InvoiceTotalPaidVal'
>;
export type SettledInvoice<Invoice> = Invoice & Amounts;

export interface Settled<Invoice> {
  /** All of them, also those that got nothing. */
  invoices: readonly SettledInvoice<Invoice>[];
  /** What he is let off for paying early. */
  SystemAllowance: number;
  /** What he paid and was let off, beyond the invoices as well. */
  ReceiptTotalVal: number;
  /** Money that no invoice has taken. */
  excess: number;
}

interface Money {
  paid: number;
  /** What the salesman lets him off. */
  InvoiceCustomAllowance: number;
  toMoney(value: number): number;
}

/** What is to be paid for an invoice, and what it then takes off his debts. */
function whole({ disc, promotionDiscount, RemainingVal }: InvoiceToSettle, toMoney: Money['toMoney']) {
  const settled = Math.max(0, toMoney(RemainingVal - promotionDiscount));
  const allowance = toMoney(settled * disc);
  return { settled, allowance, net: toMoney(settled - allowance) };
}

/** What settles all of them. */
export const netValue = (invoices: readonly InvoiceToSettle[], toMoney: Money['toMoney']): number =>
  toMoney(sumOf(invoices, (invoice) => whole(invoice, toMoney).net));

export function settleInvoices<Invoice extends InvoiceToSettle>(
  invoices: readonly Invoice[],
  { InvoiceCustomAllowance, paid, toMoney }: Money,
): Settled<Invoice> {
  let left = toMoney(paid + InvoiceCustomAllowance);
  const shares = invoices.map((invoice) => {
    const all = whole(invoice, toMoney);
    const money = Math.min(left, all.net);
    left = toMoney(left - money);
    if (money === all.net) return all;
    const settled = Math.min(all.settled, toMoney(money + toMoney(money * invoice.disc)));
    return { settled, allowance: toMoney(settled - money), net: money };
  });
  const SystemAllowance = toMoney(sumOf(shares, ({ allowance }) => allowance));
  const custom = shareOut(InvoiceCustomAllowance, shares, toMoney);
  return {
    invoices: invoices.map((invoice, index) => {
      const { allowance, net, settled } = shares[index]!;
      return {
        ...invoice,
        InvoicePaidVal: toMoney(net - custom[index]!),
        InvoicePaymentAllowance: allowance,
        InvoiceCustomAllowance: custom[index]!,
        InvoiceTotalPaidVal: settled,
      };
    }),
    SystemAllowance,
    ReceiptTotalVal: toMoney(paid + InvoiceCustomAllowance + SystemAllowance),
    excess: left,
  };
}

/** Each invoice has its part of the allowance, by how much of it is settled; the last ones take what rounding leaves. */
function shareOut(
  allowance: number,
  shares: readonly { settled: number; net: number }[],
  toMoney: Money['toMoney'],
): number[] {
  const total = sumOf(shares, ({ settled }) => settled);
  let rest = Math.min(allowance, toMoney(sumOf(shares, ({ net }) => net)));
  const parts = shares.map(({ net, settled }) => {
    const part = total > 0 ? Math.min(toMoney((allowance * settled) / total), net, rest) : 0;
    rest = toMoney(rest - part);
    return part;
  });
  for (let index = parts.length - 1; rest > 0 && index >= 0; index--) {
    const more = Math.min(rest, toMoney(shares[index]!.net - parts[index]!));
    parts[index] = toMoney(parts[index]! + more);
    rest = toMoney(rest - more);
  }
  return parts;
}

/** The money that makes the receipt come to this total, or as near to it as money can. */
export function paymentFor(
  ReceiptTotalVal: number,
  invoices: readonly InvoiceToSettle[],
  { InvoiceCustomAllowance, toMoney }: Omit<Money, 'paid'>,
): number {
  let left = ReceiptTotalVal;
  let money = 0;
  for (const invoice of invoices) {
    const { net, settled } = whole(invoice, toMoney);
    money += left >= settled ? net : Math.min(net, toMoney(left / (1 + invoice.disc)));
    left = Math.max(0, toMoney(left - settled));
  }
  return Math.max(0, toMoney(money + left - InvoiceCustomAllowance));
}
