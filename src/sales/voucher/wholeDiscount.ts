/** The keypad for a discount on the whole voucher: typed as a rate or as an amount, each of which gives the other. */
import { texts } from '../../base/texts.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import { voucherRule } from '../model/entries/discountRules.ts';
import {
  type DiscountedPart,
  discountBase,
  enterVoucherDiscount,
  voucherDiscount,
} from '../model/entries/voucherDiscount.ts';
import type { InvoiceController } from './InvoiceController.ts';

/**
 * Each entry holds its wording in English, Arabic and French, in that order; {0} in `of` takes the
 * money text of the discount base.
 */
const own = texts({
  rate: ['Percent', 'النسبة', 'Pourcentage'],
  amount: ['Amount', 'المبلغ', 'Montant'],
  onAll: ['Discount on everything', 'خصم على الإجمالي', 'Remise sur le total'],
  of: ['of {0}', 'من {0}', 'sur {0}'],
});

/** Answers when the keypad is closed: whether the user has confirmed. */
export function askWholeDiscount(
  screen: InvoiceController,
  part: DiscountedPart,
  field: 'rate' | 'amount' = 'rate',
): Promise<boolean> {
  const { app, asker, utils, voucher } = screen;
  // Made in two steps so that a field fixes what its number means and the keypad gives the number
  // later: 10 typed as a rate arrives as isAmount false with value 10, as an amount with isAmount
  // true.
  const enter = (isAmount: boolean) => (_: object, value: number) =>
    enterVoucherDiscount({ app, voucher, part, isAmount, value }, asker);
  // The part 'Order' can be given as a rate whatever the rules say; on another part a 'fixed'
  // voucher rule takes the rate away and leaves the amount.
  const hasRate = part === 'Order' || !voucherRule(app, 'fixed');
  const keypad = new UnitQuantity<{ rate: number; amount: number }>(screen, {
    title: () => screen.text(own.onAll),
    about: () => screen.text(own.of, utils.moneyText(discountBase(voucher, part))),
    fieldList: [
      {
        fieldName: 'rate',
        fieldType: 'percent',
        title: own.rate,
        isOffered: () => hasRate,
        confirm: enter(false),
      },
      { fieldName: 'amount', fieldType: 'money', title: own.amount, confirm: enter(true) },
    ],
  });
  // Getters rather than copied numbers: each read asks voucherDiscount again, so what was
  // confirmed in one field shows in the other too.
  const discount = {
    get rate() {
      return voucherDiscount(voucher, part).rate;
    },
    get amount() {
      return voucherDiscount(voucher, part).amount;
    },
  };
  return keypad.ask(discount, field);
}
