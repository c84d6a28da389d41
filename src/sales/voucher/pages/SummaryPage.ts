/** The last page before the voucher counts: its lines, and what the customer pays. */
import { html, nothing, type TemplateResult } from 'lit';
import type { Text } from '../../../base/translations.ts';
import type { Titlebar } from '../../../core/screens/screen.ts';
import { round } from '../../../core/utils/numbers.ts';
import { MoreKeys } from '../../../documents/MoreKeys.ts';
import { icon } from '../../../kit/icon.ts';
import { type KeyTap, label } from '../../../kit/label.ts';
import { list, type RecordTap } from '../../../kit/list.ts';
import { fact } from '../../../kit/parts.ts';
import { amountOf, type PartTotals } from '../../model/computeVoucher.ts';
import type { Line } from '../../model/lines.ts';
import type { PricedPart } from '../../model/voucherKinds.ts';
import { isPaidFirst, isPayable, mayBeSaved, mayOweAll } from '../beforeSave.ts';
import { summaryOrders } from '../list/lineOrders.ts';
import { paidAndFreeView, quantityView, returnedView, stockView, totalView } from '../list/lineView.ts';
import { readForKeypad } from '../list/readScan.ts';
import { openLine } from '../openLine.ts';
import { save } from '../save.ts';
import { summaryActions } from '../summaryActions.ts';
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

export default class SummaryPage extends VoucherPage {
  /** How its lines are listed; as they were entered until somebody chooses. */
  OrderID: number | undefined;
  readonly #more = new MoreKeys(this.screen, summaryActions);

  /** Whether it is an invoice or a return has to be seen to the end. */
  titlebar({ subtitle }: Titlebar): Titlebar {
    return { subtitle: [this.text(texts.summary), subtitle].filter(Boolean).join(' · ') };
  }

  /** A line can be corrected here as on the item list. */
  onSummaryListItemTap = ({ record }: RecordTap<Line>): unknown => openLine(this.screen, record);

  onSummaryLabelTap = async (tap: KeyTap): Promise<void> => {
    const { key } = tap;
    const { screen } = this;
    if ((await this.#more.tap(tap)) || !(await mayBeSaved(screen))) return;
    if (key === 'ConfirmFullCredit') screen.voucher.change({ payments: [], InvoiceCustomAllowance: 0 });
    else if (key === 'Payment' || isPaidFirst(screen)) return screen.pages.payment.showPayment();
    await save(screen);
  };

  /** Serials that are still to be told are scanned as well. */
  readBarcode = (scan: string): Promise<void> => readForKeypad(this.screen, scan);

  get #lines(): readonly Line[] {
    const { core, voucher } = this.screen;
    const order = summaryOrders(voucher.kind).find(({ OrderID }) => OrderID === this.OrderID);
    return order ? [...voucher.filled].sort(order.compare(core.LangTag)) : voucher.filled;
  }

  /** The part that has the prices. What was found in a shop has none. */
  get #part(): PricedPart | undefined {
    const [part] = this.screen.voucher.kind.parts;
    return part === 'Distribution' ? undefined : part;
  }

  /** What stands above the lines, such as the day of delivery, or what was noted about a shop. */
  protected detailsView(): TemplateResult | typeof nothing {
    const { header, kind } = this.screen.voucher;
    if (!kind.isInShop || !header.Notes) return nothing;
    return html`<div class="pack"><dl class="facts">
      <div class="long"><dt>${this.text(texts.note)}</dt><dd><bdi>${header.Notes}</bdi></dd></div>
    </dl></div>`;
  }

  /** What it comes to. After an exchange it may be the customer who gets something. */
  #total(): TemplateResult {
    const { utils, voucher } = this.screen;
    const part = this.#part;
    const amount = part ? amountOf(voucher.kind, voucher.totals) : 0;
    const name = part === 'Return' ? texts.totalReturned : part ? texts.total : texts.found;
    return html`<div class="figure hero">${
      amount < 0
        ? html`<span>${this.text(texts.forCustomer)}</span>${utils.money(-amount)}`
        : html`<span>${this.text(name)}</span>${totalView(this.screen)}`
    }</div>`;
  }

  view(): TemplateResult {
    const { keypad, utils, voucher } = this.screen;
    const { filled, kind, totals } = voucher;
    const part = this.#part;
    const beside = part === 'Return' || voucher.kind.isReturnRequest ? 0 : -totals.ReturnItemTotalVal;
    const total = (name: keyof PartTotals): number => (part ? totals[`${part}${name}`] : 0);
    const owed = amounts.map(([name, of]): [Text, number] => [name, of(total)]);
    const shown = owed
      // Of what is given away the company may pay the taxes.
      .concat([
        [texts.paidByUs, owed.reduce((left, [, amount]) => round(left - amount, 6), total('ItemTotalVal'))],
      ])
      .concat([[texts.returned, beside]])
      // The invoice that they came with has paid for gifts.
      .concat([[texts.paidBefore, kind.isGiftDelivery ? -totals.InvoiceItemTotalVal : 0]])
      .filter(([, amount]) => amount !== 0);
    return html`
      <div class="body">
        ${this.detailsView()}
        ${list({
          rows: this.#lines,
          row: (line) => this.#row(line),
          key: ({ ItemID }) => ItemID,
          seek: keypad.seek,
          tap: this.onSummaryListItemTap,
        })}
      </div>
      <footer class="foot" ${label({ tap: this.onSummaryLabelTap })}>
        <dl class="facts">
          ${shown.map(([name, amount]) => fact(this.text(name), utils.money(amount)))}
        </dl>
        ${this.#total()}
        ${this.#more.tiles()}
        <div class="acts">
          ${this.#more.moreKey()}
          ${
            isPayable(this.screen) && !isPaidFirst(this.screen)
              ? html`<button class="btn" key="Payment">${icon('cash')}${this.text(this.screen.pages.payment.name)}</button>`
              : nothing
          }
          ${
            mayOweAll(this.screen)
              ? html`<button class="btn" key="ConfirmFullCredit">${this.text(texts.owesAll)}</button>`
              : nothing
          }
          <button class="btn main" key="Next" ?disabled=${filled.length === 0}>
            ${this.text(isPaidFirst(this.screen) ? this.screen.pages.payment.name : texts.save)}
          </button>
        </div>
      </footer>`;
  }

  #row(line: Line): TemplateResult {
    const { screen } = this;
    const part = this.#part;
    if (!part) {
      return html`<button class="row ${line === screen.keypad.itemRecord ? 'on' : ''}" key="line">
        <span class="name">${screen.lan(line, 'ItemName')}</span>
        <span class="end">${quantityView(screen, line)}</span>
        ${line.DistributionTotalQty > 0 ? html`<span class="meta">${stockView(screen, line)}</span>` : nothing}
      </button>`;
    }
    const beside = part === 'Return' ? 0 : line.ReturnItemTotalVal;
    return html`<button class="row ${line === screen.keypad.itemRecord ? 'on' : ''}" key="line">
      <span class="name">${screen.lan(line, 'ItemName')}</span>
      <span class="end">${screen.utils.money(line[part].ItemTotalVal - beside)}</span>
      <span class="meta">${paidAndFreeView(screen, line)}${returnedView(screen, line)}</span>
    </button>`;
  }
}
