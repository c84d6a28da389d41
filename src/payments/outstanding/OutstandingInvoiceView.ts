/** Draws what customers owe: above, which invoices; below, what they come to. */
import { html, nothing, type TemplateResult } from 'lit';
import { ref } from 'lit/directives/ref.js';
import { toDMYString } from '../../base/dates.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank, searchEntry, tabs } from '../../kit/parts.ts';
import { bringIntoView } from '../../kit/scroll.ts';
import { marked } from '../../kit/search.ts';
import { dueState } from '../dueState.ts';
import { isNearDue } from './findInvoices.ts';
import type { OutstandingInvoiceController as Screen } from './OutstandingInvoiceController.ts';
import type { ListedInvoice } from './queries.ts';
import texts from './texts.ts';

/**
 * Gives three parts: the choices above, the list, and the foot. The buttons in the upper part and
 * the foot carry only a `key` and no listener of their own; one tap handler is handed to `label`
 * for each of the two places. During a search the upper part is emptied, while the foot, which
 * holds the search entry, is still drawn.
 */
export function outstandingInvoiceView(screen: Screen): TemplateResult {
  const { core, isInShop, store, utils } = screen;
  const row = invoiceRow(screen);
  // What is found needs the room, and where nothing is known there is nothing to choose from.
  const above =
    core.searchIsActive || screen.isUnknown
      ? nothing
      : [isInShop ? nothing : customers(screen), chips(screen)];
  // The row key joins type and number, because a number may occur under two types: types 4 and 5,
  // both with number 12, give "4 12" and "5 12".
  return html`<div ${label({ tap: screen.onOutstandingInvoiceLabelTap })}>${above}</div>
    <div class="body" style=${utils.amountsStyle(store.rows, ({ RemainingVal }) => RemainingVal)}>
      ${list({
        store,
        row,
        key: ({ InvoiceNumber, InvoiceType }) => `${InvoiceType} ${InvoiceNumber}`,
        tap: screen.onItemListItemTap,
        blank: nothingHere(screen),
      })}
    </div>
    ${foot(screen)}`;
}

/**
 * Each key is also a name in the texts, so a further tab needs an entry there under the same name.
 */
const customers = (screen: Screen): TemplateResult =>
  tabs(
    screen.text(texts.customers),
    screen.CustomerFilter,
    (['All', 'Planned'] as const).map((key) => ({ key, text: screen.text(texts[key]) })),
  );

/**
 * Every name in `filters` serves as button key, as name in the texts and as name in `totals`. One
 * without an entry in `totals` would throw here as its count is read.
 */
function chips(screen: Screen): TemplateResult {
  const { filters, OutstandingInvoiceFilterValue: chosen, plan } = screen;
  // The name of the text is put together from the order's number: order 2 finds `order2`, which
  // gives "Sort by: First due" in English. A new order needs its own text.
  const sortBy = `${screen.text(texts.sortBy)}: ${screen.text(texts[`order${screen.order}`])}`;
  // Only the chosen chip has the ref. Lit calls its function when the ref is put on a chip, so the
  // scrolling follows the choice as it moves to another one.
  return html`<div class="chips" role="group" aria-label=${screen.text(texts.filters)}>
    <button class="chip" key="orderBy" aria-label=${sortBy} title=${sortBy}>${icon('sort')}</button>
    ${
      plan.updatedAt
        ? html`<button class="chip" key="filterCollectionPlan" aria-pressed=${plan.FilterIsChanged}>${icon('filter')}${screen.text(texts.filter)}</button>`
        : nothing
    }
    ${filters.map(
      (filter) =>
        html`<button class="chip" key=${filter} aria-pressed=${filter === chosen} ${filter === chosen ? ref(bringIntoView) : nothing}>
          ${screen.text(texts[filter])} <b>${screen.totals[filter].count}</b>
        </button>`,
    )}
  </div>`;
}

/** Why the list is empty. */
function nothingHere(screen: Screen): TemplateResult {
  // The search is asked about first: with something typed, it explains the empty list even where
  // `isUnknown` holds as well.
  if (screen.searchText) return blank('search', screen.text(texts.noneFound), screen.text(texts.searchHint));
  if (screen.isUnknown) return blank('due', screen.text(texts.noPlan), screen.text(texts.noPlanMore));
  // What remains is a filter that leaves nothing. Its own text fills the gap, so `DueInvoices`
  // gives "No invoice under “Due”".
  const filter = screen.text(texts[screen.OutstandingInvoiceFilterValue]);
  return blank('check', screen.text(texts.noneUnder, filter));
}

// One invoice ---------------------------------------------------------------------------------------------------------

/** In a shop, everybody knows whose invoices these are. */
function invoiceRow(screen: Screen): (invoice: ListedInvoice) => TemplateResult {
  // These are read once for each drawing and shared by its rows, so all of them are judged near
  // due against the same `readAt`. The function returned keeps these values and has to be made
  // anew when they change.
  const { isInShop, OutstandingInvoiceFilterValue, readAt, searchText, utils } = screen;
  return (invoice) => {
    const { customer, InvoiceDate, InvoiceNumber, RemainingVal } = invoice;
    // Keeps the number in left-to-right order within Arabic text.
    const number = html`<bdi dir="ltr">${marked(InvoiceNumber, searchText)}</bdi>`;
    // In a shop the number takes the place of the customer and the date that of the number.
    // Invoices in process show no due state: they are paid, and their due date may be only the
    // date of the receipt.
    const cells = html`<span class="name">${isInShop ? number : marked(screen.lan(customer, 'CustomerDesc'), searchText)}</span>
      <span class="end">${utils.money(RemainingVal)}</span>
      <span class="meta"><span>${isInShop ? toDMYString(InvoiceDate) : number}</span>${
        OutstandingInvoiceFilterValue === 'InProcess'
          ? nothing
          : dueState(screen, invoice.InvoiceDueDate, isNearDue(invoice, readAt))
      }</span>`;
    return screen.isCollected(invoice)
      ? html`<button class="row" key="collectionScreen">${cells}</button>`
      : html`<div class="row">${cells}</div>`;
  };
}

// The foot: what they come to -----------------------------------------------------------------------------------------

function foot(screen: Screen): TemplateResult {
  const {
    core,
    isSupervisor,
    OutstandingInvoiceFilterValue: filter,
    plan,
    searchText,
    store,
    utils,
  } = screen;
  // The figure is looked up by filter and not added up from the rows in the store.
  const { count, value } = screen.totals[filter];
  const key = (name: string, text: string, iconName: 'print' | 'sync', isMain = false) =>
    html`<button class="btn ${isMain ? 'main' : ''}" key=${name}>${icon(iconName)}${text}</button>`;
  // A supervisor gets Refresh in any case, as the main button while `isUnknown` holds. Others get
  // Print, but only with rows in the store and not under `InProcess`.
  return html`<footer class="foot" ${label({ tap: screen.onOutstandingInvoiceLabelTap, input: screen.onOutstandingInvoiceFilterInput })}>
    <div class="if-wide">
      ${searchEntry('invoiceSearch', screen.text(texts.search), searchText, core.deviceType === 'Desktop')}
    </div>
    ${filter === 'InProcess' ? html`<p class="quiet">${screen.text(texts.inProcessMore)}</p>` : nothing}
    ${plan.updatedAt ? html`<p class="quiet">${screen.text(texts.updated, utils.getTimeStamp(plan.updatedAt))}</p>` : nothing}
    <div class="acts">
      <div class="figure" role="status"><span>${screen.text(texts.invoices, count)}</span>${utils.money(value)}</div>
      ${
        isSupervisor
          ? key('Refresh', screen.text(texts.refresh), 'sync', screen.isUnknown)
          : store.count > 0 && filter !== 'InProcess'
            ? key('Print', screen.text(texts.print), 'print')
            : nothing
      }
    </div>
  </footer>`;
}
