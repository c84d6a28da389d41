/** Draws the cash invoices, each with what can be done about its payment. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import { figures } from '../../ui/payment/figures.ts';
import {
  invoiceFilters,
  type ListedInvoice,
  type CashPaymentManagementController as Screen,
} from './CashPaymentManagementController.ts';
import texts from './texts.ts';

/**
 * The counts on the chips and the sums in the footer come from totalOf and stay the same during a
 * search; the list shows the narrowed rows of the store.
 */
export function cashPaymentManagementView(screen: Screen): TemplateResult {
  const { cashPaymentManagementFilterValue: chosen, invoicesStore: store, searchText, utils } = screen;
  const none = chosen === 'Paid' ? texts.nonePaid : texts.noneUnpaid;
  // Relies on the order of invoiceFilters: another order would put the sums under the wrong
  // labels.
  const [paid, unpaid, all] = invoiceFilters.map((filter) => screen.totalOf(filter).value);
  // The row key joins type and number, so that equal numbers of two types stay apart. When the
  // list is empty, a search text decides the message first, and the chosen filter only without
  // one.
  return html`<div class="chips" role="group" aria-label=${screen.text(texts.filters)} ${label({ tap: screen.onCashPaymentManagementLabelTap })}>
      ${invoiceFilters.map(
        (filter) =>
          html`<button class="chip" key=${filter} aria-pressed=${filter === chosen}>${screen.text(texts[filter])} <b>${screen.totalOf(filter).count}</b></button>`,
      )}
    </div>
    <div class="body" style=${utils.amountsStyle(store.rows, ({ InvoiceTotalVal }) => InvoiceTotalVal)}>
      ${list({
        store,
        row: (invoice) => invoiceRow(screen, invoice),
        key: ({ InvoiceNumber, InvoiceType }) => `${InvoiceType} ${InvoiceNumber}`,
        tap: screen.onInvoicesListItemTap,
        blank: searchText
          ? blank('search', screen.text(texts.noneFound))
          : blank(chosen === 'Paid' ? 'cash' : 'check', screen.text(none)),
      })}
    </div>
    <footer class="foot">
      ${figures(screen, [
        [texts.Paid, paid!, true],
        [texts.UnPaid, unpaid!, true],
      ])}
      <div class="figure hero"><span>${screen.text(texts.All)}</span>${utils.money(all!)}</div>
    </footer>`;
}

/**
 * During a visit the customer is known, so the invoice number heads the row. On the road the
 * customer's name does, and the number moves down beside the date.
 */
function invoiceRow(screen: Screen, invoice: ListedInvoice): TemplateResult {
  const { isInShop, searchText, utils } = screen;
  const { InvoiceDate, InvoiceIsUnpaid, InvoiceNumber, InvoiceTotalVal, isOverDueInv, RemainingVal } =
    invoice;
  // Keeps the number reading from left to right inside text that runs the other way.
  const number = html`<bdi dir="ltr">${marked(InvoiceNumber, searchText)}</bdi>`;
  // A row offers the one step that its state allows, and the controller tells the two apart by
  // this key.
  const key = InvoiceIsUnpaid ? 'MarkasPaid' : 'MarkasUnpaid';
  const text = screen.text(texts[key]);
  // What is left appears only after a part was collected: 39.00 for an invoice of 69, but nothing
  // extra while all 69 is open. The button's spoken label adds the invoice number, since its
  // visible text is the same on many rows.
  return html`<div>
    <div class="row">
      <span class="name">${isInShop ? number : marked(screen.lan(invoice, 'CustomerDesc'), searchText)}</span>
      <span class="end">${utils.money(InvoiceTotalVal)}</span>
      <span class="meta">
        <span>${isInShop ? nothing : html`${number} · `}${toDMYString(InvoiceDate)}</span>
        ${isOverDueInv ? html`<span class="state bad">${screen.text(texts.overdue)}</span>` : nothing}
        ${
          InvoiceIsUnpaid && utils.toMoney(RemainingVal) < InvoiceTotalVal
            ? html`<span>${screen.text(texts.left, utils.moneyText(RemainingVal))}</span>`
            : nothing
        }
      </span>
    </div>
    <div class="chips">
      <button class="chip ${InvoiceIsUnpaid ? 'main' : ''}" key=${key} aria-label=${`${text}: ${InvoiceNumber}`}>${text}</button>
    </div>
  </div>`;
}
