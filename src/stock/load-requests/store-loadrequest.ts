/** Draws the goods that a warehouse wants to hand out, each to be ticked. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { screen } from '../../core/screens/screen.ts';
import { ItemType } from '../../data/tables/items.ts';
import { SOUND } from '../../data/tables/stock.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank, fact, tick } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import stockTexts from '../document/texts.ts';
import { LoadRequestController } from './LoadRequestController.ts';
import { Decision, type RequestLine } from './queries.ts';
import texts from './texts.ts';

type Screen = LoadRequestController;

/**
 * From top to bottom: the warehouse with the chosen order, the lines, and the foot with sums and
 * keys. Taps are told apart by their key and go to the controller, which holds all the state; the
 * view only reads it.
 */
const loadRequestView = (load: Screen): TemplateResult => html`
  <div class="body">
    <div class="pack"><div class="sum" ${label({ tap: load.onOrderByTap })}>
      <b>${load.warehouse ? load.lan(load.warehouse, 'StoreDesc') : nothing}</b>${load.order.chip()}
    </div></div>
    ${list({
      store: load.itemStore,
      row: (line: RequestLine) => row(load, line),
      key: ({ Id }) => Id,
      seek: load.seek,
      tap: load.onItemListTap,
      blank: blank('search', load.text('nothingFound')),
    })}
  </div>
  ${foot(load)}`;

/**
 * The row and the name in it have the same key, so a tap on either decides the line; the details
 * button has its own and opens the batch instead. Open and rejected lines both lack the tick, and
 * only the rejected mark tells them apart.
 */
function row(load: Screen, line: RequestLine): TemplateResult {
  const { typed, utils } = load;
  const isAccepted = line.IsSelected === Decision.accepted;
  const isRejected = line.IsSelected === Decision.rejected;
  return html`<div class="row" key="ChooseItem">
    ${tick(isAccepted)}
    <button class="name" role="checkbox" aria-checked=${isAccepted} key="ChooseItem">${marked(load.lan(line, 'ItemName'), typed)}</button>
    <span class="end">${utils.unitCounts(line, line.ItemQty)}</span>
    <span class="meta"><span>${marked(placeOf(load, line) || line.ItemNumber, typed)}</span>
      <span>${line.VanQty > 0 ? load.text(stockTexts.onVan, utils.unitText(line, line.VanQty)) : load.text(stockTexts.noneOnVan)}</span>
      ${load.leavesVan(line) ? html`<span class="state warn">${icon('up')}${load.text(texts.leaves)}</span>` : nothing}
      ${isRejected ? html`<span class="state warn">${icon('ban')}${load.text(texts.rejected)}</span>` : nothing}
      ${line.BatchID ? html`<button class="state" key="ItemBatchDetails">${icon('info')}${load.text(texts.details)}</button>` : nothing}</span>
  </div>`;
}

/** What tells these goods from others of the item. */
function placeOf(load: Screen, { BatchID, ExpiryDate, ...line }: RequestLine): string {
  // Only what sets the goods apart is named: a state other than SOUND, a batch, a serial number, a
  // date. Sound goods with none of these give an empty text, and the row shows the item number
  // instead.
  const state = line.ItemStatusID === SOUND ? '' : load.lan(line, 'ItemStatusDesc');
  const batch = BatchID ? load.text(texts.batch, line.BatchNumber ?? line.ItemBatch) : '';
  const serial = line.ItemTypeID === ItemType.serial ? line.ItemBatch : '';
  const until = ExpiryDate ? load.text(texts.until, toDMYString(ExpiryDate)) : '';
  // Batch L7 in a state called Damaged, without a date, gives "Batch L7 · Damaged".
  return [batch, serial, until, state].filter(Boolean).join(' · ');
}

/**
 * Counts and sums cover all lines, also those that a search hides. The amount that he can take has
 * the accepted lines taken off already: goods that come lower it, goods that leave raise it.
 * Rejected lines are mentioned only when there are some.
 */
function foot(load: Screen): TemplateResult {
  const { more, OrderStockValue, RemainingStockValue, utils } = load;
  const [accepted, rejected] = [load.decided(Decision.accepted), load.decided(Decision.rejected)];
  return html`<footer class="foot" ${label({ tap: load.onBottomLabelTap })}>
    <dl class="facts">
      ${fact(load.text(texts.accepted), html`${load.text('itemCount', accepted.length)} · ${utils.money(OrderStockValue)}`)}
      ${rejected.length > 0 ? fact(load.text(texts.rejected), load.text('itemCount', rejected.length)) : nothing}
      ${fact(load.text(stockTexts.canTake), utils.money(RemainingStockValue))}
    </dl>
    ${more.tiles()}
    <div class="acts">${more.moreKey()}
      <button class="btn" key="AcceptAll">${load.text(texts.acceptAll)}</button>
      <button class="btn main" key="Confirm">${load.text(texts.answer)}</button>
    </div>
  </footer>`;
}

declare global {
  interface Screens {
    'store-loadrequest': LoadRequestController;
  }
}

export default screen({
  type: 'loadrequest',
  controller: LoadRequestController,
  view: loadRequestView,
  titlebar: { title: texts.title, option2: 'titlebarSearch', option3: 'barcode' },
  enableRuntime: true,
});
