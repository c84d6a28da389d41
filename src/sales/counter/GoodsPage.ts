/** The goods of the counter on a phone, where they have no room beside the invoice. */
import { html, type TemplateResult } from 'lit';
import { type KeyTap, type LabelChange, label } from '../../kit/label.ts';
import { searchEntry } from '../../kit/parts.ts';
import { sumName, totalView } from '../voucher/list/lineView.ts';
import { VoucherPage } from '../voucher/VoucherPage.ts';
import { goodsView } from './goodsView.ts';
import type { POSInvoiceController } from './POSInvoiceController.ts';
import returnTexts from './returns/texts.ts';
import texts from './texts.ts';

declare global {
  // Merged into the global interface, this adds the page's name and type for the compiler; it
  // creates nothing when the program runs.
  interface VoucherPages {
    /** At the counter alone. */
    goods: GoodsPage;
  }
}

export class GoodsPage extends VoucherPage {
  get counter(): POSInvoiceController {
    return this.screen as POSInvoiceController;
  }

  /**
   * Listens to the foot alone, so taps on the goods don't pass through here. The one button leads
   * back to the invoice.
   */
  onItemCategoryLabelTap = ({ key }: KeyTap): unknown =>
    key === 'Invoice' ? this.screen.lead('items') : undefined;

  onItemCategoryLabelInput = ({ key, value }: LabelChange): void => {
    // Kept in the goods and not on the page: their tiles are filtered by it, and the counter's own
    // search field shares it.
    if (key === 'Search') this.counter.goods.searchText = value;
  };

  confirmLeave(): boolean {
    // Emptied on the way out, or the goods would still be narrowed to the old search when the page
    // is opened again. Leaving is never refused.
    this.counter.goods.searchText = '';
    return true;
  }

  view(): TemplateResult {
    const { counter } = this;
    return html`
      <section class="body stock">${goodsView(counter)}</section>
      <footer class="foot" ${label({ tap: this.onItemCategoryLabelTap, input: this.onItemCategoryLabelInput })}>
        ${searchEntry('Search', this.text(texts.search), counter.goods.searchText)}
        <div class="acts">
          <div class="figure"><span>${sumName(counter)}</span>${totalView(counter)}</div>
          <button class="btn main" key="Invoice">${this.text(counter.kind.isInvoice ? texts.invoice : returnTexts.return)}</button>
        </div>
      </footer>`;
  }
}
