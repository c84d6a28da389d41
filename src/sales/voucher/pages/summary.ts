/** The last page before the voucher counts: its lines, and what the customer pays. */
import { html, nothing, type TemplateResult } from 'lit';
import type { Text } from '../../../base/texts.ts';
import type { Titlebar } from '../../../core/screens/screen.ts';
import { icon } from '../../../kit/icon.ts';
import { type KeyTap, label } from '../../../kit/label.ts';
import { list, type RecordTap } from '../../../kit/list.ts';
import type { PricedPart } from '../../model/kinds.ts';
import type { Line } from '../../model/lines.ts';
import { amountOf, type PartTotals } from '../../model/totals.ts';
import { allocate } from '../allocate.ts';
import { freeView, paidView } from '../lineView.ts';
import { mayGoOn } from '../next.ts';
import { save } from '../save.ts';
import texts from '../texts.ts';
import { VoucherPage } from '../VoucherPage.ts';

declare global {
  interface VoucherPages {
    summary: SummaryPage;
  }
}

/** What leads from the prices to the total. What is nothing is not shown. */
const amounts: readonly [Text, (total: (name: keyof PartTotals) => number) => number][] = [
  [texts.value, (total) => total('ItemQtyPriceVal')],
  [texts.discount, (total) => -total('TotalDiscountVal')],
  [texts.extraCharge, (total) => total('ExtrachargeVal')],
  [texts.excise, (total) => total('TaxExciseTotalVal')],
  [texts.tax, (total) => total('ItemTaxVal')],
  [texts.stampTax, (total) => total('ItemStampTaxVal')],
];

/**
 * Keeps no state of its own: lines and totals are read from the voucher at each render, and the
 * line being corrected is known only to the keypad.
 */
export default class SummaryPage extends VoucherPage {
  titlebar(): Titlebar {
    return { title: texts.summary };
  }

  /** What is wrong is put right where it is seen. */
  onSummaryListItemTap = ({ record }: RecordTap<Line>): Promise<boolean> => this.screen.keypad.show(record);

  onSummaryLabelTap = async ({ key }: KeyTap): Promise<void> => {
    const { core, voucher } = this.screen;
    const { kind, promotions } = voucher;
    // After the panel closes, the check for 'Next' below ends the handler, so looking at the
    // discounts never leads on to a save.
    if (key === 'discountDetails') {
      await core.addPanelModal('sales-discountdetails', { voucher, part: this.#part });
    }
    if (key !== 'Next') return;
    // A quantity that was corrected here may earn something else.
    if (kind.hasPromotions && !promotions && !(await mayGoOn(this.screen))) return;
    // The order matters: `save` starts only once `allocate` has succeeded, and otherwise the
    // voucher stays open here.
    if (await allocate(this.screen)) await save(this.screen);
  };

  /**
   * The name of the part is the prefix of the fields in `totals`: a part 'Order' with 'ItemTaxVal'
   * reads `OrderItemTaxVal`. Only the first part of the kind is shown, and the cast relies on that
   * part having prices.
   */
  get #part(): PricedPart {
    return this.screen.voucher.kind.parts[0] as PricedPart;
  }

  view(): TemplateResult {
    const { keypad, utils, voucher } = this.screen;
    const { filled, totals } = voucher;
    // With a value of 100, a discount of 10 and a tax of 9, the rows are 100, -10 and 9, and the
    // rest are dropped. A discount of zero becomes -0 when negated, which still equals 0 and is
    // dropped as well.
    const shown = amounts
      .map(([name, of]) => [name, of((field) => totals[`${this.#part}${field}`])] as const)
      .filter(([, amount]) => amount !== 0);
    return html`
      <div class="body">
        ${list({
          rows: filled,
          row: (line) => this.#row(line),
          key: ({ ItemID }) => ItemID,
          seek: keypad.seek,
          tap: this.onSummaryListItemTap,
        })}
      </div>
      <footer class="foot" ${label({ tap: this.onSummaryLabelTap })}>
        <dl class="facts">
          ${shown.map(([name, amount]) => html`<div><dt>${this.text(name)}</dt><dd>${utils.money(amount)}</dd></div>`)}
        </dl>
        <div class="figure hero"><span>${this.text(texts.total)}</span>${utils.money(amountOf(voucher.kind, totals))}</div>
        <div class="acts">
          ${
            totals[`${this.#part}TotalDiscountVal`] === 0
              ? nothing
              : html`<button class="btn" key="discountDetails" aria-label=${this.text(texts.discounts)}>${icon('price')}</button>`
          }
          <button class="btn main" key="Next" ?disabled=${filled.length === 0}>${this.text(texts.save)}</button>
        </div>
      </footer>`;
  }

  #row(line: Line): TemplateResult {
    const { screen } = this;
    // The line open on the keypad is marked by identity, so it must be the same object as in
    // `filled`, not a copy.
    return html`<button class="row ${line === screen.keypad.itemRecord ? 'on' : ''}" key="line">
      <span class="name">${screen.lan(line, 'ItemName')}</span>
      <span class="end">${screen.utils.money(line[this.#part].ItemTotalVal)}</span>
      <span class="meta"><span>${paidView(screen, line)}</span>${freeView(screen, line)}</span>
    </button>`;
  }
}
