/** How earlier invoices are shown to choose from. Vouchers that take goods back draw the same rows and days. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { blank, searchEntry } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import type { ListedInvoice } from '../model/returns/readSoldBefore.ts';
import type { InvoiceFilter } from './InvoiceFilter.ts';
import type { InvoicePickingController as Screen } from './InvoicePickingController.ts';
import texts from './texts.ts';

export function invoicePickingView(screen: Screen): TemplateResult {
  const { filter, shown } = screen;
  const on = label({ tap: screen.onInvoiceFilterLabelTap, input: screen.onInvoiceFilterLabelChange });
  const [from] = dayChips(screen, filter);
  return html`
    <div class="chips" role="group" aria-label=${screen.text(texts.filters)} ${on}>${from}</div>
    <div class="body">
      ${list({
        rows: shown,
        row: invoiceRow(screen, filter.filterText),
        key: ({ InvoiceNumber, InvoiceType }) => `${InvoiceType}/${InvoiceNumber}`,
        tap: screen.onInvoiceListItemTap,
        blank: blank('invoice', screen.text(texts.noInvoices), screen.text(texts.noInvoicesHint)),
      })}
    </div>
    <footer class="foot" ${on}>
      ${searchEntry('filterText', screen.text(texts.search), filter.filterText)}
      <div class="acts">
        <button class="btn ${shown.length === 0 ? 'main' : ''}" key="onlineSearch">${screen.text(texts.askCompany)}</button>
      </div>
    </footer>`;
}

/** The two days of a filter, with their keys and names. */
const days = [
  ['filterDate', 'clearFromDate', texts.from, texts.anyFrom],
  ['toFilterDate', 'clearToDate', texts.to, texts.anyTo],
] as const satisfies [keyof InvoiceFilter, string, Text, Text][];

/** The first and the last day of a filter, each with a key that takes it away. */
export const dayChips = (screen: ScreenController, filter: InvoiceFilter): TemplateResult[] =>
  days.map(([key, clear, name, none]) => {
    const day = filter[key];
    return html`<button class="chip" key=${key} aria-pressed=${day !== null}>
        ${screen.text(name)} ${day ? toDMYString(day) : '…'}
      </button>
      ${
        day
          ? html`<button class="chip" key=${clear} aria-label=${screen.text(none)}>${icon('close')}</button>`
          : nothing
      }`;
  });

/** An earlier invoice in a list: its number and value, its kind and day. */
export const invoiceRow =
  (screen: ScreenController, typed = '') =>
  (invoice: ListedInvoice): TemplateResult =>
    html`<button class="row" key="invoice">
      <span class="name">${typed ? marked(invoice.InvoiceNumber, typed) : code(invoice.InvoiceNumber)}</span>
      <span class="end">${screen.utils.money(invoice.InvoiceTotalVal)}</span>
      <span class="meta"><span>${screen.lan(invoice, 'VouTypeName')}</span><span>${toDMYString(invoice.InvoiceDate)}</span></span>
    </button>`;
