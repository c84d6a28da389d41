/** What the customer's points take off the invoice: as much as he wants, as far as they reach. */
import { html, type TemplateResult } from 'lit';
import { sumOf } from '../../../base/arrays.ts';
import { texts } from '../../../base/translations.ts';
import type { Titlebar } from '../../../core/screens/screen.ts';
import { exact } from '../../../core/utils/numbers.ts';
import { type KeyTap, label } from '../../../kit/label.ts';
import { fact } from '../../../kit/parts.ts';
import { UnitQuantity } from '../../../ui/unit-quantity/UnitQuantity.ts';
import '../../../ui/payment/texts.ts';
import { getSpendablePoints } from '../../../ui/payment/customerStanding.ts';
import shared from '../texts.ts';
import { VoucherPage } from '../VoucherPage.ts';
import { goOn } from '../wayToSummary.ts';

/**
 * Lets the customer spend points as a discount on the invoice. `offer` reads what the points are
 * worth and opens the page if that is above zero; `isPassed` tells whether the page still stands
 * in the way. The amount is entered on a keypad, limited by the worth of the points and by the
 * price of the goods, and written to the voucher, from whose totals the page is drawn.
 */
declare global {
  interface VoucherPages {
    loyaltyDiscount: LoyaltyDiscountPage;
  }
}

const own = texts({
  title: ['Discount for points', 'خصم مقابل النقاط', 'Remise contre points'],
  worth: ['The points are worth', 'قيمة النقاط', 'Les points valent'],
  goods: ['Goods, without tax', 'البضاعة دون الضريبة', 'Marchandises HT'],
  discount: ['Discount', 'الخصم', 'Remise'],
  all: ['All: {0}', 'الكل: {0}', 'Tout : {0}'],
});

export default class LoyaltyDiscountPage extends VoucherPage {
  /** What his points are worth; unknown until somebody has looked. */
  #worth: number | undefined;

  titlebar(): Titlebar {
    return { title: own.title };
  }

  /** The user is on this page or has passed it, or the customer has nothing to spend. */
  get isPassed(): boolean {
    // Before the first read the worth is undefined, which is not 0, so an unread customer does not
    // count as one without points.
    return this.#worth === 0 || this.screen.isOnWay('loyaltyDiscount');
  }

  /** Shows the page where the customer has points. Answers whether one may go on without it. */
  async offer(): Promise<boolean> {
    // Has to come first: it sets the worth, and the `!` in the next line relies on that.
    await this.reload();
    if (this.#worth! > 0) this.screen.show('loyaltyDiscount');
    return this.#worth === 0;
  }

  async reload(): Promise<void> {
    const { app, customerData, data, voucher } = this.screen;
    const points = await data.transaction((tx) => getSpendablePoints(app, tx, customerData.CustomerID));
    // The values are added up before they are turned into money, so the conversion happens once,
    // on the sum.
    this.#worth = voucher.terms.toMoney(sumOf(points, ({ ValueLeft }) => ValueLeft));
  }

  /** What the goods cost after all other discounts. */
  get #left(): number {
    const { InvoiceItemQtyPriceVal, InvoiceLoyaltyDiscountVal, InvoiceTotalDiscountVal } =
      this.screen.voucher.totals;
    // The loyalty discount is part of the total discount and is added back, so that an amount
    // entered earlier does not lower its own limit. Goods for 100 with discounts of 30, of which
    // 10 are for points, leave 100 - 30 + 10 = 80.
    return exact(InvoiceItemQtyPriceVal - InvoiceTotalDiscountVal + InvoiceLoyaltyDiscountVal);
  }

  #ask(): Promise<boolean> {
    const { screen } = this;
    const { utils, voucher } = screen;
    const worth = this.#worth ?? 0;
    // The smaller of the two limits. It is also what the key for "all" enters.
    const most = Math.min(worth, this.#left);
    const keypad = new UnitQuantity<{ readonly value: number }>(screen, {
      title: () => this.text(own.title),
      keys: () => [{ key: 'rest', text: this.text(own.all, utils.moneyText(most)), value: most }],
      fieldList: [
        {
          fieldName: 'value',
          fieldType: 'money',
          title: own.discount,
          confirm: (_, value) => {
            // The two limits act differently. With points worth 50 and goods for 40, an entry of
            // 60 is refused with a message, while 45 is accepted and cut to 40.
            if (value > worth)
              return screen.refuse('PaymentExceedsCustomerPointBalance', utils.moneyText(worth));
            voucher.change({ InvoiceLoyaltyDiscountVal: Math.min(value, most) });
            return true;
          },
        },
      ],
    });
    return keypad.ask({
      // A getter, so the keypad gets the discount as the voucher has it when it reads, not a copy
      // from when it was opened.
      get value() {
        return voucher.totals.InvoiceLoyaltyDiscountVal;
      },
    });
  }

  /**
   * Bound to both the body and the foot, so one handler sees the amount button as well as the way
   * onward.
   */
  onTap = async ({ key }: KeyTap): Promise<void> => {
    if (key === 'LoyaltyDiscountVal') await this.#ask();
    if (key === 'Next') await goOn(this.screen);
  };

  view(): TemplateResult {
    const { utils, voucher } = this.screen;
    const { InvoiceItemTotalVal, InvoiceLoyaltyDiscountVal } = voucher.totals;
    return html`<div class="body">
        <div class="pack" ${label({ tap: this.onTap })}>
          <div class="figure hero"><span>${this.text(own.worth)}</span>${utils.money(this.#worth ?? 0)}</div>
          <div class="field"><span id="loyalty-discount">${this.text(own.discount)}</span>
            <div class="entry"><button key="LoyaltyDiscountVal" aria-labelledby="loyalty-discount">
              ${utils.money(InvoiceLoyaltyDiscountVal)}
            </button></div>
          </div>
          <dl class="facts">${fact(this.text(own.goods), utils.money(this.#left))}</dl>
        </div>
      </div>
      <footer class="foot" ${label({ tap: this.onTap })}>
        <div class="acts">
          <div class="figure"><span>${this.text(shared.total)}</span>${utils.money(InvoiceItemTotalVal)}</div>
          <button class="btn main" key="Next">${this.text(shared.next)}</button>
        </div>
      </footer>`;
  }
}
