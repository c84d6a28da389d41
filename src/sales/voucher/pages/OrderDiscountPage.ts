/** The discount on a whole order: what it is taken of, and what is left to pay. */
import { html, type TemplateResult } from 'lit';
import { type Text, texts } from '../../../base/translations.ts';
import type { Titlebar } from '../../../core/screens/screen.ts';
import { type KeyTap, label } from '../../../kit/label.ts';
import { num } from '../../../kit/number.ts';
import { discountBase, voucherDiscount } from '../../model/entries/discountRules.ts';
import shared from '../texts.ts';
import { VoucherPage } from '../VoucherPage.ts';
import { goOn } from '../wayToSummary.ts';

/**
 * Shows what an order's discount is taken of, lets the user enter it as a percentage or an amount,
 * and leads on. Both entries go through the screen's `wholeDiscount`, and the page keeps no
 * figures itself: each drawing reads them from the voucher.
 */
declare global {
  interface VoucherPages {
    orderDiscount: OrderDiscountPage;
  }
}

const own = texts({
  title: ['Discount', 'الخصم', 'Remise'],
  withTax: ['The order with its tax', 'الطلبية مع الضريبة', 'La commande avec sa taxe'],
  percent: ['Discount in percent', 'الخصم بالنسبة', 'Remise en %'],
  amount: ['Discount amount', 'مبلغ الخصم', 'Montant'],
});

export default class OrderDiscountPage extends VoucherPage {
  titlebar(): Titlebar {
    return { title: own.title };
  }

  onOrderDiscountLabelTap = async ({ key }: KeyTap): Promise<void> => {
    // Rate and amount are two ways into the same discount of the order, so changing one can be
    // seen in the other at the next drawing.
    if (key === 'OrderDiscountPercent') await this.screen.wholeDiscount.ask('Order', 'rate');
    if (key === 'OrderDiscountValue') await this.screen.wholeDiscount.ask('Order', 'amount');
    if (key === 'Next') {
      // Set before going on, so that the voucher already counts this page as filled when `goOn`
      // looks at it. Pressing the button is enough, even with no discount entered.
      this.screen.voucher.change({ orderDiscountFilled: true });
      await goOn(this.screen);
    }
  };

  view(): TemplateResult {
    const { utils, voucher } = this.screen;
    const { rate, amount } = voucherDiscount(voucher, 'Order');
    // The key does three jobs: it names the button for the tap handler, is the id of the caption,
    // and ties the two together for screen readers. It therefore has to be unique on the page and
    // match the handler's text.
    const entry = (key: string, name: Text, value: TemplateResult) =>
      html`<div class="field short"><span id=${key}>${this.text(name)}</span>
        <div class="entry"><button key=${key} aria-labelledby=${key}>${value}</button></div></div>`;
    return html`<div class="body">
        <div class="pack" ${label({ tap: this.onOrderDiscountLabelTap })}>
          <div class="fields">
            <div class="figure">
              <span>${this.text(own.withTax)}</span>${utils.money(discountBase(voucher, 'Order'))}
            </div>
            ${entry('OrderDiscountPercent', own.percent, num(utils.toPercentStr(rate)))}
            ${entry('OrderDiscountValue', own.amount, utils.money(amount))}
          </div>
        </div>
      </div>
      <footer class="foot" ${label({ tap: this.onOrderDiscountLabelTap })}>
        <div class="acts">
          <div class="figure"><span>${this.text(shared.total)}</span>${utils.money(voucher.totals.OrderItemTotalVal)}</div>
          <button class="btn main" key="Next">${this.text(shared.next)}</button>
        </div>
      </footer>`;
  }
}
