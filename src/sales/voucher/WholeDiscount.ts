/** The keypad for a discount on the whole voucher: typed as a rate or as an amount, each of which gives the other. */
import { texts } from '../../base/translations.ts';
import { padValue } from '../../ui/pad/pad.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import {
  discountBase,
  enterVoucherDiscount,
  voucherDiscount,
  voucherRule,
} from '../model/entries/discountRules.ts';
import { type DiscountedPart, discountHeader, type Header } from '../model/header.ts';
import type { VoucherScreen } from './VoucherScreen.ts';

const own = texts({
  rate: ['Percent', 'النسبة', 'Pourcentage'],
  amount: ['Amount', 'المبلغ', 'Montant'],
  onAll: ['Discount on everything', 'خصم على الإجمالي', 'Remise sur le total'],
  of: ['of {0}', 'من {0}', 'sur {0}'],
});

/**
 * What `voucherDiscount` answers, seen as a rate and an amount. Its keys are also the names by
 * which the keypad and `ask` choose a field.
 */
type Shown = ReturnType<typeof voucherDiscount>;

export class WholeDiscount {
  #screen: VoucherScreen;
  #part: DiscountedPart = 'Invoice';
  /**
   * Undefined until the first `ask`, and replaced by each later one. It stays after closing, so
   * its presence alone does not mean that somebody is typing.
   */
  #keypad: UnitQuantity<Shown> | undefined;

  constructor(screen: VoucherScreen) {
    this.#screen = screen;
  }

  /** Answers when the keypad is closed: whether the user has confirmed. */
  ask(part: DiscountedPart, field: keyof Shown = 'rate'): Promise<boolean> {
    const { app, utils, voucher } = this.#screen;
    // Kept beyond this call, because `#enter` and `typed` run while the user types and must mean
    // the same part as the keypad.
    this.#part = part;
    this.#keypad = new UnitQuantity<Shown>(this.#screen, {
      title: () => this.#screen.text(own.onAll),
      about: () => this.#screen.text(own.of, utils.moneyText(discountBase(voucher, part))),
      fieldList: [
        {
          fieldName: 'rate',
          fieldType: 'percent',
          title: own.rate,
          // An order can always be given a rate; an invoice cannot where the rule `fixed` holds,
          // which leaves it the amount.
          isOffered: () => part === 'Order' || !voucherRule(app, 'fixed'),
          confirm: (_, value) => this.#enter(value, false),
        },
        {
          fieldName: 'amount',
          fieldType: 'money',
          title: own.amount,
          confirm: (_, value) => this.#enter(value, true),
        },
      ],
    });
    // Getters and not plain values: each reading asks the voucher again, so after an amount is
    // entered the rate answers what now follows from it, and the other way round.
    const shown: Shown = {
      get rate() {
        return voucherDiscount(voucher, part).rate;
      },
      get amount() {
        return voucherDiscount(voucher, part).amount;
      },
    };
    return this.#keypad.ask(shown, field);
  }

  /**
   * Both fields end here, and only `isAmount` tells them apart: 5 with false is a rate of 5, with
   * true an amount of 5.
   */
  #enter(value: number, isAmount: boolean): Promise<boolean> {
    const { app, asker, voucher } = this.#screen;
    return enterVoucherDiscount({ app, voucher, part: this.#part, isAmount, value }, asker);
  }

  /** What is being typed, as it would be entered. */
  get typed(): Partial<Header> | undefined {
    // Without a keypad, a target or a typed value there is nothing to preview and the answer is
    // undefined. A typed 0 still counts, since the type of the value is tested and not its truth.
    const keypad = this.#keypad;
    const value = keypad?.target && keypad.pad.isTyped ? padValue(keypad.pad) : undefined;
    return typeof value === 'number'
      ? discountHeader(this.#part, value, keypad!.fieldName === 'amount')
      : undefined;
  }
}
