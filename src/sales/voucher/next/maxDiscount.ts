/** All discounts of an invoice together have ceilings. A supervisor may have allowed more when the discount was typed. */
import { messages } from '../../../base/texts.ts';
import { exact } from '../../../core/utils/numbers.ts';
import type { Check } from '../../model/asking.ts';
import { isInBalance, takenOfBalance } from '../../model/entries/discountCeilings.ts';
import { NO_LIMIT } from '../../model/terms.ts';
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

const isBelowCeilings: Check<InvoiceController> = ({ asker, utils, voucher }) => {
  const { MaxClassDiscountPer, MaxClassDiscountVal } = voucher.terms;
  const {
    InvoiceItemQtyPriceVal: value,
    InvoiceLoyaltyDiscountVal,
    InvoiceTotalDiscountVal,
  } = voucher.totals;
  // What the customer's own points pay for is no gift of the salesman.
  const discount = exact(InvoiceTotalDiscountVal - InvoiceLoyaltyDiscountVal);
  if (!voucher.kind.hasMaxDiscount || voucher.header.invoiceType === 'freeInvoice') return undefined;
  const isAllowed = (operation: string) => asker.approvals.get(operation) !== undefined;

  const share = utils.toMoneyPercent(value ? discount / value : 0);
  const most = utils.toMoneyPercent(MaxClassDiscountPer);
  if (MaxClassDiscountPer !== NO_LIMIT && share > most && !isAllowed('BREAKPERDESCMAX')) {
    return { message: 'ExceedMaxDiscountPer', params: [share, most] };
  }
  if (MaxClassDiscountVal !== NO_LIMIT && discount > MaxClassDiscountVal && !isAllowed('BREAKVALDESCMAX')) {
    const params = [discount, MaxClassDiscountVal].map((amount) => utils.moneyText(amount));
    return { message: 'ExceedMaxDiscountVal', params };
  }
  return undefined;
};

/** What was given grows with the goods. */
const isLeft: Check<InvoiceController> = ({ app, voucher }) =>
  isInBalance({
    app,
    voucher,
    discount: takenOfBalance(voucher),
    gross: voucher.totals.InvoiceItemQtyPriceVal,
  });

export default [isBelowCeilings, isLeft];
