/** All discounts of an invoice together have ceilings. A supervisor may have allowed more when the discount was typed. */
import { messages } from '../../../base/translations.ts';
import { exact } from '../../../core/utils/numbers.ts';
import type { Check, Objection } from '../../../ui/asking/agree.ts';
import {
  type DiscountedInvoice,
  discountOf,
  isBelowMaxPer,
  isBelowMaxVal,
  isInBalance,
  takenOfBalance,
} from '../../model/entries/discountCeilings.ts';
import { NO_LIMIT } from '../../model/terms.ts';
import type { Voucher } from '../../model/Voucher.ts';
import type { InvoiceController } from '../InvoiceController.ts';

messages({
  ExceedMaxDiscountPer: [
    'The discounts come to {0}%, and {1}% are allowed',
    'مجموع الخصومات {0}% والمسموح {1}%',
    'Les remises atteignent {0}% : {1}% sont permis',
  ],
  ExceedMaxDiscountVal: [
    'The discounts come to {0}, and {1} are allowed',
    'مجموع الخصومات {0} والمسموح {1}',
    'Les remises atteignent {0} : {1} sont permis',
  ],
});

/** What all discounts of the invoice come to. */
function discountedTotal({ kind, header, totals }: Voucher): number {
  const isLimited = kind.hasMaxDiscount && header.invoiceType !== 'freeInvoice';
  // What the customer's own points pay for is no gift of the salesman.
  return isLimited ? exact(totals.InvoiceTotalDiscountVal - totals.InvoiceLoyaltyDiscountVal) : 0;
}

/** What was allowed was a discount of so much: when it has grown with the goods, she is asked again. */
const unlessAllowed =
  (
    operation: string,
    allowed: Check<DiscountedInvoice>,
    refusal: (screen: InvoiceController) => Objection | undefined,
  ): Check<InvoiceController> =>
  (screen) => {
    const { app, asker, voucher } = screen;
    const objection = refusal(screen);
    if (!objection || !asker.approvals.get(operation)) return objection;
    const gross = voucher.totals.InvoiceItemQtyPriceVal;
    return allowed({ app, voucher, gross, discount: discountOf(voucher) });
  };

const isBelowShare = unlessAllowed('BREAKPERDESCMAX', isBelowMaxPer, ({ utils, voucher }) => {
  const { MaxClassDiscountPer } = voucher.terms;
  const { InvoiceItemQtyPriceVal: value } = voucher.totals;
  const share = utils.toMoneyPercent(value ? discountedTotal(voucher) / value : 0);
  const most = utils.toMoneyPercent(MaxClassDiscountPer);
  return MaxClassDiscountPer !== NO_LIMIT && share > most
    ? { message: 'ExceedMaxDiscountPer', params: [share, most] }
    : undefined;
});

const isBelowAmount = unlessAllowed('BREAKVALDESCMAX', isBelowMaxVal, ({ utils, voucher }) => {
  const { MaxClassDiscountVal: most } = voucher.terms;
  const discount = discountedTotal(voucher);
  return most !== NO_LIMIT && discount > most
    ? { message: 'ExceedMaxDiscountVal', params: [discount, most].map((amount) => utils.moneyText(amount)) }
    : undefined;
});

/** What was given grows with the goods. */
const isLeft: Check<InvoiceController> = ({ app, voucher }) =>
  isInBalance({
    app,
    voucher,
    discount: takenOfBalance(voucher),
    gross: voucher.totals.InvoiceItemQtyPriceVal,
  });

export default [isBelowShare, isBelowAmount, isLeft];
