/**
 * How much discount an invoice may have in all. A supervisor can allow more than the ceilings, but nobody more than the customer has
 * left.
 */
import { sumOf } from '../../../base/arrays.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import { startPrices } from '../items/startPrices.ts';
import type { Line } from '../lines.ts';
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
  return discount > 0 && DiscountBalance < app.utils.toMoney(discount)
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

/**
 * The discounts of the lines, of all or of all others. They are taken by their rates: what is rounded on each line would make a constant
 * share of them waver.
 */
export function discountOf({ filled, header }: Voucher, except?: Line): number {
  const ofWhole = except ? 0 : header.InvoiceDiscountPer;
  return sumOf(filled, (line) =>
    line === except ? 0 : (ofWhole || line.InvoiceItemDiscountPer) * line.Invoice.ItemQtyPriceVal,
  );
}

export const isBelowMaxVal: CeilingCheck = ({ app: { utils }, discount, voucher }) => {
  const { MaxClassDiscountVal: most } = voucher.terms;
  const amount = utils.toMoney(discount);
  return most !== NO_LIMIT && amount > most
    ? {
        message: 'MAXDISCVAL',
        params: [utils.moneyText(most)],
        approval: 'BREAKVALDESCMAX',
        covers: { amount },
        isAboutDocument: true,
      }
    : undefined;
};

/** The same share of a larger invoice is a larger gift. */
export const isBelowMaxPer: CeilingCheck = ({ app: { utils }, discount, gross, voucher }) => {
  const { MaxClassDiscountPer: most } = voucher.terms;
  const share = gross > 0 ? utils.toMoneyPercent(discount / gross) : 0;
  return most !== NO_LIMIT && share > utils.toMoneyPercent(most)
    ? {
        message: 'MAXDISCPERC',
        params: [utils.toPercentStr(most)],
        approval: 'BREAKPERDESCMAX',
        covers: { share, amount: utils.toMoney(discount) },
        isAboutDocument: true,
      }
    : undefined;
};
