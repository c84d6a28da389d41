/*
 * Draws the debts by age in two steps: first the customers who owe something in the chosen
 * interval, then the invoices of one of them. The functions here keep no state; they read the
 * selected interval, its store and the typed search from the controller, and hand taps back to it.
 * Both pages use the same interval strip, but each with its own set of intervals, so a choice on
 * one is not read by the other.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { screen } from '../../core/screens/screen.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import { dueState } from '../dueState.ts';
import type { AgingIntervals } from './AgingIntervals.ts';
import { type AgedCustomer, CreditAgingDetailsController, INVOICES } from './CreditAgingDetailsController.ts';
import type { AgedInvoice } from './queries.ts';
import texts from './texts.ts';

type Screen = CreditAgingDetailsController;

/**
 * INVOICES is the name of a page and comes from the controller; the query of that name in
 * queries.ts is something else. Without a page, the customers are shown.
 */
const creditAgingView = (screen: Screen): TemplateResult =>
  screen.page?.name === INVOICES ? invoicesPage(screen) : customersPage(screen);

/**
 * The amounts given to amountsStyle are the same field that customerRow prints at its end. If the
 * row is to show another amount, both have to change.
 */
const customersPage = (screen: Screen): TemplateResult =>
  html`${intervalStrip(screen, screen.selectedInterval)}
    <div class="body" style=${screen.utils.amountsStyle(screen.selectedInterval.store.rows, ({ intervalCreditAgingValue }) => intervalCreditAgingValue)}>
      ${list({
        store: screen.selectedInterval.store,
        key: ({ CustomerID }) => CustomerID,
        row: (customer) => customerRow(screen, customer),
        tap: screen.onCustomerListItemTap,
        blank: empty(screen, screen.text(texts.nobody)),
      })}
    </div>`;

/**
 * Needs a customer to have been chosen, since header is read without a check for the total. Rows
 * are keyed by type and number together, so two invoices of different types may bear the same
 * number.
 */
function invoicesPage(screen: Screen): TemplateResult {
  const { header, selectedInvoiceInterval } = screen;
  // Whether there is a second interval decides the layout. With two or more, the strip is drawn
  // and the total is labelled as left to pay. With just one there is nothing to choose, so the
  // strip is left out and the total bears the name of that interval. At least one interval must
  // exist, as first is used unchecked.
  const [first, second] = selectedInvoiceInterval.intervals;
  return html`${second ? intervalStrip(screen, selectedInvoiceInterval) : nothing}
    <div class="body" style=${screen.utils.amountsStyle(selectedInvoiceInterval.store.rows, ({ RemainingVal }) => RemainingVal)}>
      <div class="pack">
        <div class="figure hero">
          <span>${second ? screen.text(texts.owes) : screen.nameOf(first!)}</span>${screen.money(header!.intervalCreditAgingValue)}
        </div>
      </div>
      ${list({
        store: selectedInvoiceInterval.store,
        key: ({ InvoiceNumber, InvoiceType }) => `${InvoiceType} ${InvoiceNumber}`,
        row: (invoice) => invoiceRow(screen, invoice),
        blank: empty(screen, screen.text(texts.noInvoices)),
      })}
    </div>`;
}

/**
 * An empty list during a search means that nothing matched, not that nobody owes anything, so the
 * title of the page is used only when no search is active.
 */
const empty = (screen: Screen, title: string): TemplateResult =>
  screen.core.searchIsActive ? blank('search', screen.text('nothingFound')) : blank('check', title);

/** The intervals with what they come to, of which one is chosen. */
const intervalStrip = (
  screen: Screen,
  { intervalFilterID, intervals }: AgingIntervals<AgedCustomer> | AgingIntervals<AgedInvoice>,
): TemplateResult =>
  html`<div class="chips" role="group" aria-label=${screen.text(texts.intervals)} ${label({ tap: screen.onIntervalFilterLabelTap })}>
    ${intervals.map(
      (
        interval,
      ) => html`<button class="chip" key=${`interval${interval.IntervalID}`} aria-pressed=${interval.IntervalID === intervalFilterID}>
        <span>${screen.nameOf(interval)}<br />${screen.utils.number(interval.value, screen.decimals)}</span>
      </button>`,
    )}
  </div>`;

/**
 * The name and the number are both marked with the typed text. The count is of the invoices within
 * the chosen interval, not of all that the customer has open: three of them read "3 invoices".
 */
const customerRow = (screen: Screen, customer: AgedCustomer): TemplateResult =>
  html`<button class="row" key="customer">
    <span class="name">${marked(screen.lan(customer, 'CustomerDesc'), screen.typed)}</span>
    <span class="end">${screen.money(customer.intervalCreditAgingValue)}</span>
    <span class="meta">
      <span>${marked(customer.CustomerNumber, screen.typed)}</span>
      <span>${screen.text(texts.invoices, customer.intervalCreditAgingData.length)}</span>
    </span>
  </button>`;

/**
 * A plain div, unlike the customer's row, because the invoice list has no tap handler. The number
 * is held left to right so that it keeps its order within Arabic text.
 */
const invoiceRow = (screen: Screen, invoice: AgedInvoice): TemplateResult =>
  html`<div class="row">
    <span class="name"><bdi dir="ltr">${marked(invoice.InvoiceNumber, screen.typed)}</bdi></span>
    <span class="end">${screen.money(invoice.RemainingVal)}</span>
    <span class="meta">
      <span>${toDMYString(invoice.InvoiceDate)}</span>
      ${dueState(screen, invoice.InvoiceDueDate)}
    </span>
  </div>`;

declare global {
  interface Screens {
    'sales-creditagingdetails': CreditAgingDetailsController;
  }
}

export default screen({
  type: 'creditagingdetails',
  controller: CreditAgingDetailsController,
  view: creditAgingView,
  titlebar: { title: texts.title, option2: 'titlebarSearch' },
});
