/**
 * What becomes of the value of goods that a customer gives back: it pays invoices that he owes, it is kept for him as an advance
 * payment, or the salesman pays it out. Nothing of it is entered; all three together are that value, to the cent.
 */
export interface OpenInvoice {
  InvoiceType: number;
  InvoiceNumber: string;
  InvoiceDate: string;
  InvoiceDueDate: string;
  InvoiceTotalVal: number;
  /** What is still to be paid of it, and the share that he is let off for paying now. */
  InvoiceRemainingVal: number;
  InvoiceDueDiscount: number;
}

export interface SettledInvoice extends OpenInvoice {
  InvoiceSettleVal: number;
  /** What he is let off of the part that is settled. */
  allowance: number;
}

export interface Settlement {
  /** What he gets back. */
  refund: number;
  invoices: readonly SettledInvoice[];
  InvoiceSettleVal: number;
  kept: number;
  toPayOut: number;
}

export interface SettlementTerms {
  /** 0: the company settles returns on its own. */
  mode: number;
  PaymentMethodID: number;
  /** The type and number of the invoice that a return is from. */
  sold?: { InvoiceType: number; InvoiceNumber: string } | undefined;
  /** The invoices that the customer owes, the oldest first. */
  open: readonly OpenInvoice[];
  toMoney(value: number): number;
}

const ON_CREDIT = 3;
const CREDIT_INVOICE = 5;

/** What is done with the part of the refund that no open invoice takes, and whether such invoices are looked at before. */
type Rule = 'payOut' | 'keepRest' | 'keepAll' | 'keepRestOfInvoice';

/** The rule by the company's mode, by how the customer pays, and by the terms on which he had bought the goods, if they are known. */
const rules: Readonly<Record<number, (paysOnCredit: boolean, wasOnCredit: boolean | undefined) => Rule>> = {
  5: (paysOnCredit) => (paysOnCredit ? 'keepRest' : 'payOut'),
  6: (paysOnCredit, wasOnCredit = paysOnCredit) => (wasOnCredit ? 'keepRest' : 'payOut'),
  8: (paysOnCredit, wasOnCredit) =>
    wasOnCredit === undefined
      ? paysOnCredit
        ? 'keepRest'
        : 'payOut'
      : wasOnCredit
        ? 'keepRestOfInvoice'
        : 'payOut',
  10: (paysOnCredit, wasOnCredit = paysOnCredit) => (wasOnCredit ? 'keepRest' : 'keepAll'),
};

export function settleRefund(refund: number, terms: SettlementTerms): Settlement | undefined {
  const { mode, open, PaymentMethodID, sold, toMoney } = terms;
  const rule = rules[mode]?.(PaymentMethodID === ON_CREDIT, sold && sold.InvoiceType === CREDIT_INVOICE);
  if (!rule || refund <= 0) return undefined;
  const own = ({ InvoiceNumber, InvoiceType }: OpenInvoice) =>
    InvoiceNumber === sold?.InvoiceNumber && InvoiceType === sold.InvoiceType;
  const looked = {
    payOut: open,
    keepRest: open,
    keepAll: [],
    keepRestOfInvoice: open.filter(own),
  }[rule];
  let left = refund;
  const invoices: SettledInvoice[] = [];
  for (const invoice of looked) {
    const { InvoiceDueDiscount: discount, InvoiceRemainingVal: remaining } = invoice;
    const InvoiceSettleVal = Math.min(left, toMoney(remaining * (1 - discount)));
    if (InvoiceSettleVal <= 0) continue;
    left = toMoney(left - InvoiceSettleVal);
    const whole = Math.min(remaining, toMoney(InvoiceSettleVal / (1 - discount)));
    invoices.push({ ...invoice, InvoiceSettleVal, allowance: toMoney(whole - InvoiceSettleVal) });
  }
  const InvoiceSettleVal = toMoney(refund - left);
  return rule === 'payOut'
    ? { refund, invoices, InvoiceSettleVal, kept: 0, toPayOut: left }
    : { refund, invoices, InvoiceSettleVal, kept: left, toPayOut: 0 };
}
