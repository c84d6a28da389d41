/** A discount on one invoice, out of a budget. */
import { exact } from '../../core/utils/numbers.ts';
import type { DiscountBudget } from '../../data/tables/specialDiscounts.ts';
import type { KeyTap } from '../../kit/label.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { Answer } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { GrantPage, type Refused } from './GrantPage.ts';
import type { Grant } from './rows.ts';
import texts from './texts.ts';

/**
 * Serves both as the empty discount and as the list of keys that open the keypad. It is shared, so
 * the page works on a copy and these zeros must stay untouched.
 */
const nothing = { SpecialDiscountInvoiceDiscountPer: 0, SpecialDiscountInvoiceDiscountVal: 0 };
type Discount = typeof nothing;

export class InvoicePage extends GrantPage {
  /** Those that run; the first is drawn on. */
  budgets: readonly DiscountBudget[] = [];
  readonly specialDiscountInvoiceData: Discount = { ...nothing };

  readonly keypad = new UnitQuantity<Discount>(this.screen, {
    title: () => this.screen.text('invoiceDiscount'),
    fieldList: [
      {
        fieldName: 'SpecialDiscountInvoiceDiscountPer',
        fieldType: 'percent',
        title: texts.percent,
        confirm: (_, rate) =>
          this.#take('SpecialDiscountInvoiceDiscountPer', rate, (most) =>
            this.screen.utils.percentText(most),
          ),
      },
      {
        fieldName: 'SpecialDiscountInvoiceDiscountVal',
        fieldType: 'money',
        title: texts.amount,
        confirm: (_, value) =>
          this.#take('SpecialDiscountInvoiceDiscountVal', value, (most) => this.screen.utils.moneyText(most)),
      },
    ],
  });

  /** No more than the customer may get. */
  #take(field: keyof Discount, value: number, text: (most: number) => string): Answer {
    const most = this.screen.customerSpecialDiscInfo[field];
    // The limit itself is still allowed: with at most 150, an entry of 150 is stored, while 151 is
    // refused and the earlier value stays.
    if (value > most) return this.screen.refuse('ExceedVal', text(most));
    this.specialDiscountInvoiceData[field] = value;
    return true;
  }

  onInvoiceLabelTap = async ({ key }: Pick<KeyTap, 'key'>): Promise<void> => {
    if (key in nothing) await this.keypad.show(this.specialDiscountInvoiceData, key as keyof Discount);
  };

  get isModified(): boolean {
    const { SpecialDiscountInvoiceDiscountPer: rate, SpecialDiscountInvoiceDiscountVal: value } =
      this.specialDiscountInvoiceData;
    // The rate starts at the customer's maximum, not at zero, so it counts as changed only when it
    // differs from that maximum.
    return value !== 0 || rate !== this.screen.customerSpecialDiscInfo.SpecialDiscountInvoiceDiscountPer;
  }
  reset(): void {
    const { SpecialDiscountInvoiceDiscountPer } = this.screen.customerSpecialDiscInfo;
    // Later sources win: the zeros clear both fields, then the customer's rate replaces the zero
    // rate. The controller must therefore set customerSpecialDiscInfo before it calls this.
    Object.assign(this.specialDiscountInvoiceData, nothing, { SpecialDiscountInvoiceDiscountPer });
  }
  nameOf(): string {
    return this.money(this.specialDiscountInvoiceData.SpecialDiscountInvoiceDiscountVal);
  }
  grant(): Grant | Refused {
    const [budget] = this.budgets;
    const { SpecialDiscountInvoiceDiscountPer: rate, SpecialDiscountInvoiceDiscountVal: value } =
      this.specialDiscountInvoiceData;
    if (!budget) return ['SelectBudget'];
    if (value === 0) return ['WrongDiscVal'];
    // Works on the budget as it was read when the screen opened. Using it up is allowed: with a
    // budget of 1000 and 930 issued, 70 leaves 0 and passes, while 71 gives -1 and is refused.
    if (exact(budget.DiscountBudget - budget.IssuedDiscount - value) < 0) return ['WrongRemBudget'];
    return { type: 2, budget, rate, value };
  }
}
