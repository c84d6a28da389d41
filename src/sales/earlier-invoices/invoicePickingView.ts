/*
 * Draws the picking screen from its controller: a chip for the first day, the rows that pass the
 * filter, and a footer with the search field and the key that asks the company. Taps and typing
 * outside the list go to the controller's filter handlers, a tap on a row to its own handler.
 */
import { html, type TemplateResult } from 'lit';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank, searchEntry } from '../../kit/parts.ts';
import { dayChips } from './dayChips.ts';
import type { InvoicePickingController as Screen } from './InvoicePickingController.ts';
import { invoiceRow } from './invoiceRow.ts';
import texts from './texts.ts';

export function invoicePickingView(screen: Screen): TemplateResult {
  const { filter, shown } = screen;
  const on = label({ tap: screen.onInvoiceFilterLabelTap, input: screen.onInvoiceFilterLabelChange });
  // Only the chip of the first day is taken; the one for the last day is built but not shown here.
  const [from] = dayChips(screen, filter);
  // Rows are told apart by type and number together, so two kinds of invoice may bear the same
  // number. The search key becomes the main button as soon as no row is left to choose.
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
