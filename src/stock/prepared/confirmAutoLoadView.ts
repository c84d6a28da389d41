/** Draws the orders that wait, and what the van can take beside them. */
import { html, nothing, type TemplateResult } from 'lit';
import { sumOf } from '../../base/arrays.ts';
import { toDMYString } from '../../base/dates.ts';
import { PreparedKind } from '../../data/tables/preparedLoads.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { blank, fact } from '../../kit/parts.ts';
import type { ConfirmAutoLoadController as Screen } from './ConfirmAutoLoadController.ts';
import type { WaitingOrder } from './queries.ts';
import texts from './texts.ts';

export function confirmAutoLoadView(screen: Screen): TemplateResult {
  // The list key joins type and number because the number alone does not identify an order: the
  // queries look it up by both. An empty list reads differently while a search text is typed, so
  // that a search without results is not taken for having no orders.
  const { autoLoadStore: store } = screen;
  return html`${screen.hasBoth ? filters(screen) : nothing}
    <div class="body">
      ${list({
        store,
        row: (order: WaitingOrder) => row(screen, order),
        key: ({ StockIONumber, StockIOType }) => `${StockIOType} ${StockIONumber}`,
        tap: screen.onConfirmAutoLoadListItemTap,
        blank: screen.typed
          ? blank('search', screen.text('nothingFound'))
          : blank('truck', screen.text(texts.nothing), screen.text(texts.nothingHint)),
      })}
    </div>
    ${foot(screen)}`;
}

function filters(screen: Screen): TemplateResult {
  // The key serves twice: it marks the chip as pressed when it equals the screen's FilterValue,
  // and it tells the tap handler which chip was hit. The foot uses the same handler, so its Sync
  // key must stay distinct from these.
  const chip = (key: string, text: string) =>
    html`<button class="chip" key=${key} aria-pressed=${screen.FilterValue === key}>${text}</button>`;
  return html`<div class="chips" role="group" aria-label=${screen.text(texts.kinds)} ${label({ tap: screen.onConfirmAutoLoadListLabelTap })}>
    ${chip('All', screen.text(texts.all))} ${chip('AutoLoad', screen.text(texts.load))} ${chip('AutoUnload', screen.text(texts.unload))}
  </div>`;
}

function row(screen: Screen, order: WaitingOrder): TemplateResult {
  const isLoad = order.StockIOType === PreparedKind.load;
  return html`<button class="row" key="order">
    ${icon(isLoad ? 'down' : 'up', 'lead')}
    <span class="name">${screen.text(isLoad ? texts.load : texts.unload)} ${code(order.StockIONumber)}</span>
    <span class="end">${screen.utils.money(order.StockIOValue)}</span>
    <span class="meta"><span>${screen.lan(order, 'StoreDesc')} · ${toDMYString(order.StockIODate)}</span>
      ${screen.text('itemCount', order.ItemCount)}</span>
  </button>`;
}

function foot(screen: Screen): TemplateResult {
  const { autoLoadStore, utils, van } = screen;
  const loads = autoLoadStore.rows.filter(({ StockIOType }) => StockIOType === PreparedKind.load);
  // Only loads are deducted, because unloads bring nothing into the van. With a limit of 5000, a
  // van worth 3000 and two loads of 500 and 700, 800 is left. The result can fall below zero, and
  // a van without an owner record counts a limit of 0.
  const left =
    (van.owner?.OwnerMaxStockVal ?? 0) -
    van.CurrentVanValue -
    sumOf(loads, ({ StockIOValue }) => StockIOValue);
  return html`<footer class="foot" ${label({ tap: screen.onConfirmAutoLoadListLabelTap })}>
    <dl class="facts">${fact(screen.text(texts.canTake), utils.money(left))}</dl>
    <div class="acts"><button class="btn" key="Sync">${icon('sync')}${screen.text(texts.synchronise)}</button></div>
  </footer>`;
}
