/**
 * How much discount an invoice may have in all. A supervisor can allow more than the ceilings, but nobody more than the customer has
 * left.
 */
import type { Check } from '../asking.ts';
import { NO_LIMIT } from '../terms.ts';
import type { Entry } from './lineChecks.ts';

/** What the goods cost, and what the discounts of all lines would come to. */
export interface DiscountedInvoice extends Pick<Entry, 'app' | 'voucher'> {
  gross: number;
  discount: number;
}
type CeilingCheck = Check<DiscountedInvoice>;

/** The value of `InvoiceClassDiscountMode` with which each customer has an amount of discount to use up. */
const FROM_BALANCE = 5;

export const isInBalance: CeilingCheck = ({ app, discount, voucher }) => {
  const { DiscountBalance } = voucher.terms;
  const isLimited =
    app.tolka.getSetting('InvoiceClassDiscountMode', 1) === FROM_BALANCE && DiscountBalance !== NO_LIMIT;
  return isLimited && discount > 0 && DiscountBalance < discount
    ? { message: 'exceedDiscountBalance', params: [app.utils.moneyText(DiscountBalance)] }
    : undefined;
};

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
