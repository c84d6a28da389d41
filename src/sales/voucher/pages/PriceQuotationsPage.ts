/** The quotations of the customer: one of them becomes an order, or is rejected. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDateTolkaString, toDMYString } from '../../../base/dates.ts';
import { texts as textsOf } from '../../../base/translations.ts';
import type { Titlebar } from '../../../core/screens/screen.ts';
import { icon } from '../../../kit/icon.ts';
import { type KeyTap, label } from '../../../kit/label.ts';
import { list, type RecordTap } from '../../../kit/list.ts';
import { code } from '../../../kit/number.ts';
import { blank } from '../../../kit/parts.ts';
import { searchBy } from '../../../kit/search.ts';
import type { Quotation } from '../../model/sources/quotedOrder.ts';
import { getPriceQuotationDataOffline, orderedQuotations } from '../../model/sources/readQuotations.ts';
import { getPriceQuotationDataOnline } from '../quotations/companyQuotations.ts';
import { cancelQuotation, openQuotation } from '../quotations/openQuotation.ts';
import { VoucherPage } from '../VoucherPage.ts';

declare global {
  interface VoucherPages {
    priceQuotations: PriceQuotationsPage;
  }
}

const texts = textsOf({
  title: ['Quotations', 'عروض الأسعار', 'Devis'],
  reject: ['Reject {0}', 'رفض {0}', 'Refuser {0}'],
  until: ['until {0}', 'حتى {0}', "jusqu'au {0}"],
  expired: ['Expired', 'انتهت صلاحيته', 'Expiré'],
  refresh: ['Refresh', 'تحديث', 'Actualiser'],
  none: ['There are no quotations', 'لا توجد عروض أسعار', "Il n'y a pas de devis"],
  noneMore: [
    'What the company has for this customer comes with a refresh.',
    'التحديث يجلب ما لدى الشركة لهذا العميل.',
    "Actualisez pour recevoir ceux que l'entreprise a pour ce client.",
  ],
});

/**
 * The three fields that a search looks at. The total, the customer and the dates are not among
 * them.
 */
const quotationSearch = searchBy<Quotation>(({ OrderNote, OrderNumber, OrderReferenceNumber }) => [
  OrderNumber,
  OrderReferenceNumber,
  OrderNote,
]);

/**
 * Everything listed here passes through #read, which fills the store; the list draws from that
 * store. comesFirst calls it when the voucher opens, reload and the refresh button call it on
 * request, and a rejected quotation calls it once more. Taps on a row leave for openQuotation or
 * cancelQuotation, so the page itself never changes a quotation.
 */
export default class PriceQuotationsPage extends VoucherPage {
  /**
   * Made while the page is constructed, so the base class must have set the screen by then. Each
   * #read replaces what it holds, and the title bar search narrows it.
   */
  readonly priceQuotationStore = this.screen.data.createStore<Quotation>();

  titlebar(): Titlebar {
    return { title: texts.title, option2: 'titlebarSearch' };
  }

  // What is listed --------------------------------------------------------------------------------------------------

  async comesFirst(): Promise<boolean> {
    const { kind, quotation } = this.screen.voucher;
    // Other kinds of voucher leave here before anything is read, so neither the company nor the
    // device is asked for them.
    if (!kind.isPriceQuotationProcessing) return false;
    // After a restart he goes on with what he has: the company is asked when he comes back here.
    await this.#read({ isAsking: quotation === undefined });
    return true;
  }

  /**
   * Called without options, so it asks the company even where comesFirst did not.
   */
  reload = (): Promise<boolean> => this.#read();

  /** Those of the device and those of the company, the latest first. False when the company has not answered. */
  async #read({ isAsking = true } = {}): Promise<boolean> {
    const { app, core, data, voucher } = this.screen;
    const { CustomerID } = voucher.terms;
    // When the company is not asked, isKnown is true all the same: nothing was tried, so there is
    // no failure to report. The list is then made of the device's quotations alone.
    const { isKnown, quotations } = isAsking
      ? await core.busy('Loading', () => getPriceQuotationDataOnline(app, CustomerID))
      : { isKnown: true, quotations: [] };
    // Both reads share one transaction, so the quotations and the numbers already ordered belong
    // to the same state of the device. It opens after the company's answer has been awaited, and
    // so is not held open during the request.
    const { own, ordered } = await data.transaction(async (tx) => ({
      own: await getPriceQuotationDataOffline(tx, CustomerID),
      ordered: await orderedQuotations(tx, CustomerID),
    }));
    // A number found in both places is taken from the device. With 101, 102 and 103 from the
    // company, 102 on the device and 103 already ordered, others is 101 and 103, and open ends as
    // 102, 101.
    const numbers = own.map(({ OrderNumber }) => OrderNumber);
    // The company has those of the device as well, and may not have heard yet of what has become of them.
    const others = quotations.filter(({ OrderNumber }) => !numbers.includes(OrderNumber));
    // The ordered numbers are taken out of both sources, since the company may still send a
    // quotation that this device has turned into an order.
    const open = [...others, ...own].filter(({ OrderNumber }) => !ordered.includes(OrderNumber));
    // The highest number counts as the latest. The sort works in place, but on the array that
    // filter has just made, so neither source is disturbed.
    this.priceQuotationStore.load(open.sort((a, b) => (a.OrderNumber < b.OrderNumber ? 1 : -1)));
    // By now the store is loaded in either case: without an answer the device's own quotations are
    // still listed, and the caller only decides whether to say so.
    return isKnown;
  }

  /**
   * The former filter goes first, so that a new text searches the whole list and not the rest of
   * the last search. An empty text just leaves the filter off.
   */
  geTitlebarSearchData(text: string): void {
    this.priceQuotationStore.clearFilter(true);
    if (text) this.priceQuotationStore.search(quotationSearch(text));
  }

  // Handlers --------------------------------------------------------------------------------------------------------

  onPriceQuotationLabelTap = async ({ key }: KeyTap): Promise<void> => {
    // The label covers the whole footer, so a tap beside the button arrives here too and has to be
    // told apart by its key.
    if (key !== 'refreshPriceQuotation') return;
    if (!(await this.#read())) await this.screen.core.showMessage('ServerNotAvailable');
  };

  /**
   * Only the reject button has a meaning of its own; a tap with another key opens the quotation.
   * The list is read again only if cancelQuotation says that it went through, and that read asks
   * the company as well.
   */
  onPriceQuotationListItemTap = async ({ key, record }: RecordTap<Quotation>): Promise<void> => {
    if (key !== 'cancelPriceQuotation') return openQuotation(this.screen, record);
    if (await cancelQuotation(this.screen, record)) await this.#read();
  };

  // View ------------------------------------------------------------------------------------------------------------

  view(): TemplateResult {
    // Rows are told apart by OrderNumber. This relies on #read, which lets a number held by both
    // sources through only once.
    return html`
      <div class="body">
        ${list({
          store: this.priceQuotationStore,
          row: (quotation) => this.#row(quotation),
          key: ({ OrderNumber }) => OrderNumber,
          tap: this.onPriceQuotationListItemTap,
          blank: blank('price', this.text(texts.none), this.text(texts.noneMore)),
        })}
      </div>
      <footer class="foot" ${label({ tap: this.onPriceQuotationLabelTap })}>
        <div class="acts">
          <button class="btn" key="refreshPriceQuotation">${icon('sync')}${this.text(texts.refresh)}</button>
        </div>
      </footer>`;
  }

  #row(quotation: Quotation): TemplateResult {
    const { OrderNote, OrderNumber, OrderReferenceNumber, OrderTotalVal } = quotation;
    // Empty parts are dropped before joining, so the dot stands only between two texts: a
    // reference 'R7' without a note gives 'R7', and neither gives an empty text.
    const about = [OrderReferenceNumber, OrderNote].filter(Boolean).join(' · ');
    return html`<div class="branch" style="--depth: 0">
      <button class="row" key="quotation">
        <span class="name">${code(OrderNumber)}</span>
        <span class="end">${this.screen.utils.money(OrderTotalVal)}</span>
        <span class="meta"><span>${about}</span>${this.#validity(quotation)}</span>
      </button>
      <button class="tool" key="cancelPriceQuotation" aria-label=${this.text(texts.reject, OrderNumber)}>
        ${icon('ban')}
      </button>
    </div>`;
  }

  /**
   * A mark and nothing more: both buttons of an expired row stay active. Without a last day there
   * is nothing to show.
   */
  #validity({ QuotationActiveToDate: last }: Quotation): TemplateResult | typeof nothing {
    if (!last) return nothing;
    // A comparison of texts, which follows the calendar only as long as both sides put the year
    // first, then month and day, with fixed widths. The cut drops whatever follows the first eight
    // characters. As the comparison is strict, equal texts do not count as expired.
    const isOver = last.slice(0, 8) < toDateTolkaString(this.screen.now());
    return isOver
      ? html`<span class="state warn">${icon('clock')}${this.text(texts.expired)}</span>`
      : html`<span>${this.text(texts.until, toDMYString(last))}</span>`;
  }
}
