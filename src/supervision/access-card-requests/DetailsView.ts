/** The list that came with a request: ordered and searched, and below it what it comes to. */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { blank, cells } from '../../kit/parts.ts';
import type { AccessCardRequestController } from './AccessCardRequestController.ts';
import { caption, type FieldName, shown } from './fields.ts';
import type { Values } from './requests.ts';
import texts from './texts.ts';

/**
 * Builds the page that shows the whole list of a request. The order, columns, totals and store
 * come from `screen.details`; the list draws the store's rows through `lineRow`, and `cellsOf`
 * pairs captions with values both for a line and for the sums in the foot. Nothing is changed
 * here: taps in the chips and the foot go to one handler of the screen.
 */
type Screen = AccessCardRequestController;

export function detailsView(screen: Screen): TemplateResult {
  const { columns, OrderID, orderOptions, store, totals } = screen.details;
  const order = orderOptions.find((option) => option.OrderID === OrderID)?.OrderDesc;
  // The sums are read from the facts of the request, not added up from the lines, so a search
  // leaves them as they are.
  const sums = cellsOf(screen, screen.acRecord?.facts ?? {}, totals);
  return html`<div class="chips" ${label({ tap: screen.onAccessCardDetailsLabelTap })}>
      <button class="chip" key="OrderBy" aria-label=${`${screen.text(texts.sortBy)}: ${order}`}>${icon('sort')}${order}</button>
    </div>
    <div class="body">${list({
      store,
      row: (line) => lineRow(screen, line, columns),
      blank: blank('list', screen.text(screen.core.searchIsActive ? texts.noLineFound : texts.noLines)),
    })}</div>
    <footer class="foot" ${label({ tap: screen.onAccessCardDetailsLabelTap })}>
      ${sums.length > 0 ? cells(sums) : nothing}
      <button class="btn main" key="ok">${screen.text(texts.done)}</button>
    </footer>`;
}

/** Named after its item; an invoice after its number. */
export function lineRow(screen: Screen, line: Values, columns: readonly FieldName[]): TemplateResult {
  const item = screen.lan(line, 'ItemName');
  // An invoice number steps in only if the line has neither item number nor item name. With
  // customer "X" and invoice 881, "X" is the name and 881 stands at the end; without the customer,
  // 881 becomes the name.
  const number = line.ItemNumber ?? (item ? undefined : line.InvoiceNumber);
  const customer = screen.lan(line, 'CustomerDesc');
  return html`<div class="row">
    <span class="name">${item || customer || code(String(number ?? ''))}</span>
    ${item || customer ? html`<span class="end quiet">${code(String(number ?? ''))}</span>` : nothing}
    ${cells(cellsOf(screen, line, columns))}
  </div>`;
}

/**
 * Fields without anything to show drop out with their captions; the rest keep their order.
 */
const cellsOf = (screen: Screen, values: Values, fields: readonly FieldName[]): [string, unknown][] =>
  fields
    .map((field): [string, unknown] => [caption(screen, field), shown(screen, values, field)])
    .filter(([, value]) => value !== nothing);
