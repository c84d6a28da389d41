/** Draws what the warehouses hold: above, which of them; below, how old the quantities are. */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import texts from './texts.ts';
import type { WarehouseQuantityController as Screen, WarehouseLine } from './WarehouseQuantityController.ts';

/**
 * An empty list says why it is empty: with a search text nothing matched, without one the
 * warehouse has nothing to list. Rows are keyed by `ItemID`, which works because the controller
 * makes one line of each item, whatever number of warehouses hold it.
 */
export function warehouseQuantityView(screen: Screen): TemplateResult {
  const { searchText, store } = screen;
  return html`${chips(screen)}
    <div class="body">
      ${list({
        store,
        row: (line: WarehouseLine) => row(screen, line),
        key: ({ ItemID }) => ItemID,
        tap: screen.onItemListItemTap,
        blank: searchText
          ? blank('search', screen.text('nothingFound'))
          : blank('warehouse', screen.text(texts.nothing)),
      })}
    </div>
    ${foot(screen)}`;
}

/**
 * Taps here and in the foot go to the same handler, which looks the `key` attribute up in the
 * controller's `#keys`. A key that has no entry there does nothing, so both have to be renamed
 * together.
 */
function chips(screen: Screen): TemplateResult {
  const { isZeroQty } = screen;
  return html`<div class="chips" role="group" ${label({ tap: screen.onWarehouseQuantityLabelTap })}>
    ${screen.order.chip()}
    <button class="chip" key="MainWH" aria-haspopup="listbox">${icon('warehouse')}${screen.chosenWarehouse}</button>
    <button class="chip" key="zeroQty" aria-pressed=${isZeroQty === 1}>${screen.text(texts.zeroQty)}</button>
  </div>`;
}

/**
 * Lines without stock get here only while `isZeroQty` is 1. Exactly 0 is drawn as a bare number,
 * any other quantity in the units of the item.
 */
function row(screen: Screen, line: WarehouseLine): TemplateResult {
  const { searchText, utils } = screen;
  const { StoreItemQty } = line;
  return html`<button class="row ${StoreItemQty > 0 ? '' : 'past'}" key="ItemThumbnail">
    <span class="name">${marked(screen.lan(line, 'ItemName'), searchText)}</span>
    <span class="end">${StoreItemQty === 0 ? num(0) : utils.unitCounts(line, StoreItemQty)}</span>
    <span class="meta"><span>${marked(line.ItemNumber, searchText)}</span>
      ${StoreItemQty > 0 ? nothing : screen.text(texts.none)}</span>
  </button>`;
}

/**
 * `askedAt` is set only by an answer, so after a failed refresh the age of the earlier quantities
 * stays. The count is that of the listed rows, after search and the limit on their number.
 */
function foot(screen: Screen): TemplateResult {
  const { askedAt, isAsking, store, utils } = screen;
  const age = askedAt ? screen.text(texts.asked, utils.getTimeStamp(askedAt)) : screen.text(texts.downloaded);
  return html`<footer class="foot" ${label({ tap: screen.onWarehouseQuantityLabelTap })}>
    <div class="sum" role="status"><b>${screen.text(texts.items, store.count)}</b><span class="quiet">${age}</span></div>
    <div class="acts">
      <button class="btn" key="Print">${icon('print')}${screen.text('print')}</button>
      <button class="btn" key="RefreshWHStock" ?disabled=${isAsking}>${icon('sync')}${screen.text(texts.refresh)}</button>
    </div>
  </footer>`;
}
