/** An earlier invoice in a list: its number and value, its kind and day. */
import { html, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { code } from '../../kit/number.ts';
import { marked } from '../../kit/search.ts';
import type { ListedInvoice } from '../model/returns/readEarlierInvoice.ts';

/**
 * Called in two steps: the first fixes the screen and the typed text, the second draws each row of
 * the list. With no typed text, as for a caller that has no search, the number is drawn plainly
 * and nothing in it is marked.
 */
export const invoiceRow =
  (screen: ScreenController, typed = '') =>
  (invoice: ListedInvoice): TemplateResult =>
    html`<button class="row" key="invoice">
      <span class="name">${typed ? marked(invoice.InvoiceNumber, typed) : code(invoice.InvoiceNumber)}</span>
      <span class="end">${screen.utils.money(invoice.InvoiceTotalVal)}</span>
      <span class="meta"><span>${screen.lan(invoice, 'VouTypeName')}</span><span>${toDMYString(invoice.InvoiceDate)}</span></span>
    </button>`;
