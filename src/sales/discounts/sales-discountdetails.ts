/** Of what the discount of a voucher is made up: what the price list gives, what the salesman gave, and each promotion. */
import { html, type TemplateResult } from 'lit';
import { texts } from '../../base/translations.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { fact } from '../../kit/parts.ts';
import type { Voucher } from '../model/Voucher.ts';
import type { PricedPart } from '../model/voucherKinds.ts';
import { outputsOf } from '../promotions/engine/EarnedPromotion.ts';

declare global {
  interface Screens {
    'sales-discountdetails': DiscountDetailsController;
  }
}

const names = texts({
  discountDetails: ['Discounts', 'الخصومات', 'Remises'],
  total: ['Total', 'الإجمالي', 'Total'],
  cash: ['For paying cash', 'للدفع النقدي', 'Paiement comptant'],
  items: ['On the items', 'على الأصناف', 'Sur les articles'],
  whole: ['On the whole order', 'على كامل الطلبية', 'Sur toute la commande'],
  points: ['Paid with points', 'مدفوع بالنقاط', 'Payé en points'],
  close: ['Close', 'إغلاق', 'Fermer'],
});

class DiscountDetailsController extends ScreenController<{ voucher: Voucher; part: PricedPart }> {
  /**
   * The total is read from the voucher as it stands and not added up from the rows below, so a
   * promotion that gets no row there does not change the figure here. The key is built from the
   * part, and so are the four others read below: a new PricedPart needs all five totals on the
   * voucher.
   */
  get total(): number {
    return this.config.voucher.totals[`${this.config.part}TotalDiscountVal`];
  }

  /** Each discount with its name. What there is none of is left out. */
  get discounts(): [name: string, value: number][] {
    const { part, voucher } = this.config;
    const { totals } = voucher;
    // Keyed by the name that is shown, so several outputs of one promotion become one row: 3 and
    // then 2 are listed as 5. Two promotions whose names read the same in the user's language
    // share a row as well.
    const promotions = new Map<string, number>();
    for (const { EnteredProDiscount, parentData } of outputsOf(voucher.promotions?.[part] ?? [])) {
      // Passed over before anything is added, so a promotion with only such outputs does not get
      // an entry at all.
      if (parentData.proData.ProApplyDiscountAsCreditNote) continue;
      const name = this.lan(parentData.proData, 'ProDesc');
      promotions.set(name, (promotions.get(name) ?? 0) + EnteredProDiscount);
    }
    // This order is the order of the rows on the screen. A Map spreads into pairs of name and
    // value, which is why the promotions fit in between without being converted.
    const all: [string, number][] = [
      [this.text(names.cash), totals[`${part}CashDiscountVal`]],
      [this.text(names.items), totals[`${part}ItemDiscountVal`]],
      [this.text(names.whole), totals[`${part}HeaderDiscountVal`]],
      ...promotions,
      [this.text(names.points), totals[`${part}LoyaltyDiscountVal`]],
    ];
    // Only an exact zero is left out. A negative value keeps its row, and a promotion whose
    // outputs cancel out, such as 3 and -3, loses it.
    return all.filter(([, value]) => value !== 0);
  }

  /**
   * The label covers the whole footer, so the key is checked before the screen is closed. It
   * closes without a result.
   */
  onConfirmDiscountDetailsLabelTap({ key }: KeyTap): void {
    if (key === 'confirm') this.close();
  }
}

const discountDetailsView = (dialog: DiscountDetailsController): TemplateResult => html`
  <div class="body pack">
    <div class="figure hero"><span>${dialog.text(names.total)}</span>${dialog.utils.money(dialog.total)}</div>
    <dl class="facts">
      ${dialog.discounts.map(([name, value]) => fact(name, dialog.utils.money(value)))}
    </dl>
  </div>
  <footer class="foot" ${label({ tap: dialog.onConfirmDiscountDetailsLabelTap })}>
    <div class="acts"><button class="btn main" key="confirm">${dialog.text(names.close)}</button></div>
  </footer>`;

export default screen({
  type: 'discountdetails',
  controller: DiscountDetailsController,
  view: discountDetailsView,
  titlebar: { title: names.discountDetails },
  coversApp: true,
});
