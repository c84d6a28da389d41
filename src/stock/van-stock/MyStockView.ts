/** Draws the goods of the van: what there is above, and below what they are worth beside what he may answer for. */
import { html, nothing, type TemplateResult } from 'lit';
import { itemPicture } from '../../documents/itemPicture.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank, scale } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import { listFilter } from '../../ui/list-filter/listFilter.ts';
import { ALL, type MyStockController as Screen, type VanLine } from './MyStockController.ts';
import texts from './texts.ts';

/**
 * Whether the van is empty is asked of ALL, whatever chip or search is on. So a search without a
 * hit leaves chips and foot where they are and says 'nothingFound'; a van without a single line
 * loses both and shows the hint about loading. The filter bar is drawn in either case.
 */
export function myStockView(screen: Screen): TemplateResult {
  const { itemListContainer: filter, onItemListFilterInput: input, onItemListFilterTap: tap, store } = screen;
  const isEmpty = screen.linesOf(ALL).length === 0;
  return html`${isEmpty ? nothing : states(screen)} ${listFilter(screen, filter, { input, tap })}
    <div class="body">
      ${list({
        store,
        row: (line: VanLine) => row(screen, line),
        key: ({ ItemID }) => ItemID,
        tap: screen.onItemListItemTap,
        blank: isEmpty
          ? blank('box', screen.text(texts.empty), screen.text(texts.emptyHint))
          : blank('search', screen.text('nothingFound')),
      })}
    </div>
    ${isEmpty ? nothing : foot(screen)}`;
}

/**
 * One tap handler serves the whole group, so a chip is told by its key: state 2 becomes
 * `Status_2`, while the chip for everything has ALL as key and as state.
 */
function states(screen: Screen): TemplateResult {
  const { FilterID, FilterList } = screen;
  // The number on a chip comes from `linesOf` for its own state, not from the lines the list shows
  // just now.
  const chip = (key: string, text: string, state: number | typeof ALL) =>
    html`<button class="chip" key=${key} aria-pressed=${FilterID === state}>${text} <b>${screen.linesOf(state).length}</b></button>`;
  return html`<div class="chips" role="group" aria-label=${screen.text(texts.states)}
    ${label({ tap: screen.onMyStockFilterLabelTap })}>
    ${screen.order.chip()}
    ${chip(ALL, screen.text(texts.all), ALL)}
    ${FilterList.map((state) => chip(`Status_${state.ItemStatusID}`, screen.lan(state, 'ItemStatusDesc'), state.ItemStatusID))}
  </div>`;
}

/** Of the whole item it says what is not sound. */
function row(screen: Screen, line: VanLine): TemplateResult {
  const { itemListContainer, utils } = screen;
  const name = screen.lan(line, 'ItemName');
  // A line with a state of its own gets no mark. One without stands for the whole item, and there
  // `setApart` gives the warnings.
  const apart = line.ItemStatusID === undefined ? screen.setApart(line) : [];
  return html`<div class="row" key="VanQty">
    ${itemPicture(screen, line)}
    <button class="name" key="VanQty">${marked(name, itemListContainer.filterText)}</button>
    <span class="end">${utils.unitCounts(line, line.VanQty)}</span>
    <span class="meta"><span>${marked(line.ItemNumber, itemListContainer.filterText)}</span>
      ${line.IsCWItem ? html`<span>${utils.unitCounts(line, line.VanCWQty, true)}</span>` : nothing}
      ${apart.map((text) => html`<span class="state warn">${text}</span>`)}</span>
  </div>`;
}

/**
 * With a TotalQty of 0 the text about packs is left out, but the value of the van is still drawn.
 */
function foot(screen: Screen): TemplateResult {
  const { TotalQty, utils, van } = screen;
  // Without an owner or a limit this is 0 and the scale is left out, which also keeps the division
  // from a zero. With a limit of 2000, goods worth 500 give 25, and goods worth 2500 give 125.
  const most = van.owner?.OwnerMaxStockVal ?? 0;
  const worth = screen.text(texts.worth);
  return html`<footer class="foot" ${label({ tap: screen.onMyStockDetailsLabelTap })}>
    ${
      most > 0
        ? html`<div><div class="sum"><span>${worth}</span><span class="quiet">${screen.text(texts.most, utils.moneyText(most))}</span></div>
          ${scale(worth, (van.CurrentVanValue / most) * 100)}</div>`
        : nothing
    }
    <div class="acts">
      <div class="figure"><span>${TotalQty > 0 ? screen.text(texts.packs, TotalQty) : nothing}</span>${utils.money(van.CurrentVanValue)}</div>
      <button class="btn" key="Print">${icon('print')}${screen.text('print')}</button>
    </div>
  </footer>`;
}
