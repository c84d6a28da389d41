/**
 * How much discount an invoice may have in all. A supervisor can allow more than the ceilings, but nobody more than the customer has
 * left.
 */
import type { Check } from '../asking.ts';
import { startPrices } from '../items/startPrices.ts';
import { NO_LIMIT } from '../terms.ts';
import type { Voucher } from '../Voucher.ts';
import type { Entry } from './lineChecks.ts';

/** What the goods cost, and what the discounts of all lines would come to. */
export interface DiscountedInvoice extends Pick<Entry, 'app' | 'voucher'> {
  gross: number;
  discount: number;
}
type CeilingCheck = Check<DiscountedInvoice>;

export const isInBalance: CeilingCheck = ({ app, discount, voucher }) => {
  const { DiscountBalance } = voucher.terms;
  return discount > 0 && DiscountBalance < discount
    ? { message: 'exceedDiscountBalance', params: [app.utils.moneyText(Math.max(0, DiscountBalance))] }
    : undefined;
};

/** What an invoice takes of its customer's balance: all that it gives, unless that is what the price list gives to everybody. */
export function takenOfBalance({ filled, header, kind, terms, totals }: Voucher): number {
  const isLimited = Number.isFinite(terms.DiscountBalance) && header.invoiceType !== 'freeInvoice';
  if (!kind.isInvoice || !isLimited) return 0;
  const isGiven =
    Boolean(header.InvoiceDiscountPer || header.InvoiceDiscountVal) ||
    filled.some(
      (line) => line.InvoiceItemDiscountPer !== (startPrices(line, 'Invoice', terms).ItemDiscountPer ?? 0),
    );
  return isGiven ? totals.InvoiceItemDiscountVal : 0;
}

export const isBelowMaxVal: CeilingCheck = ({ app, discount, voucher }) => {
  const { MaxClassDiscountVal: most } = voucher.terms;
  return most !== NO_LIMIT && discount > most
    ? {
        message: 'MAXDISCVAL',
        params: [app.utils.moneyText(most)],
        approval: 'BREAKVALDESCMAX',
        countsFor: 'entry',
        isAboutVoucher: true,
      }
    : undefined;
};

export const isBelowMaxPer: CeilingCheck = ({ app: { utils }, discount, gross, voucher }) => {
  const { MaxClassDiscountPer: most } = voucher.terms;
  return most !== NO_LIMIT && gross > 0 && utils.toMoneyPercent(discount / gross) > utils.toMoneyPercent(most)
    ? {
        message: 'MAXDISCPERC',
        params: [utils.toPercentStr(most)],
        approval: 'BREAKPERDESCMAX',
        countsFor: 'entry',
        isAboutVoucher: true,
      }
    : undefined;
};
