/** The last page before the voucher counts: its lines, and what the customer pays. */
import { html, nothing, type TemplateResult } from 'lit';
import type { Text } from '../../../base/texts.ts';
import type { Titlebar } from '../../../core/screens/screen.ts';
import { type KeyTap, label } from '../../../kit/label.ts';
import { list, type RecordTap } from '../../../kit/list.ts';
import type { Line } from '../../model/lines.ts';
import type { Totals } from '../../model/totals.ts';
import { allocate } from '../allocate.ts';
import { save } from '../save.ts';
import texts from '../texts.ts';
import { VoucherPage } from '../VoucherPage.ts';

declare global {
  interface VoucherPages {
    summary: SummaryPage;
  }
}

/** What leads from the prices to the total. What is nothing is not shown. */
const amounts: readonly [Text, (totals: Totals) => number][] = [
  [texts.value, ({ InvoiceItemQtyPriceVal }) => InvoiceItemQtyPriceVal],
  [texts.discount, ({ InvoiceTotalDiscountVal }) => -InvoiceTotalDiscountVal],
  [texts.extraCharge, ({ InvoiceExtrachargeVal }) => InvoiceExtrachargeVal],
  [texts.excise, ({ InvoiceTaxExciseTotalVal }) => InvoiceTaxExciseTotalVal],
  [texts.tax, ({ InvoiceItemTaxVal }) => InvoiceItemTaxVal],
  [texts.stampTax, ({ InvoiceItemStampTaxVal }) => InvoiceItemStampTaxVal],
];

export default class SummaryPage extends VoucherPage {
  titlebar(): Titlebar {
    return { title: texts.summary };
  }

  /** What is wrong is put right where it is seen. */
  onSummaryListItemTap = ({ record }: RecordTap<Line>): Promise<boolean> => this.screen.keypad.show(record);

  onSummaryLabelTap = async ({ key }: KeyTap): Promise<void> => {
    if (key === 'Next' && (await allocate(this.screen))) await save(this.screen);
  };

  view(): TemplateResult {
    const { keypad, utils, voucher } = this.screen;
    const { filled, totals } = voucher;
    const shown = amounts
      .map(([name, of]) => [name, of(totals)] as const)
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
        <div class="figure hero"><span>${this.text(texts.total)}</span>${utils.money(totals.TotaLValue)}</div>
        <div class="acts">
          <button class="btn main" key="Next" ?disabled=${filled.length === 0}>${this.text(texts.save)}</button>
        </div>
      </footer>`;
  }

  #row(line: Line): TemplateResult {
    const { keypad, utils } = this.screen;
    const free = line.InvoiceBonusQty + line.InvoiceProQty;
    return html`<button class="row ${line === keypad.itemRecord ? 'on' : ''}" key="line">
      <span class="name">${this.screen.lan(line, 'ItemName')}</span>
      <span class="end">${utils.money(line.InvoiceItemTotalVal)}</span>
      <span class="meta">
        <span>${utils.unitCounts(line, line.InvoiceItemQty)}</span>
        ${free > 0 ? html`<span>${this.text(texts.free, utils.toUnitQty(line, free))}</span>` : nothing}
      </span>
    </button>`;
  }
}
