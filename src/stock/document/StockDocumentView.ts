/** Draws the items that are loaded or unloaded, and all of them once more before the document counts. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { marked } from '../../kit/search.ts';
import { formFields } from '../../ui/form/formFields.ts';
import { batchesOf } from './batchDetails.ts';
import type { StockDocumentController as Screen } from './StockDocumentController.ts';
import { stateChips } from './stateChips.ts';
import type { StockLine } from './stockKinds.ts';
import texts from './texts.ts';

export const stockDocumentView = (screen: Screen): TemplateResult =>
  screen.page!.name === 'summary'
    ? summaryPage(screen)
    : screen.items.view({
        above: html`<div class="pack" ${label({ tap: screen.onHeaderTap })}>${formFields(screen.form)}</div>
          ${stateChips(screen)}`,
      });

function summaryPage(screen: Screen): TemplateResult {
  const { form, goods, items, kind, moreOfSummary, OrderStockValue, RemainingStockValue, utils } = screen;
  const [warehouse] = form.fields;
  const store = warehouse?.type === 'list' ? form.chosen(warehouse) : undefined;
  const { RequestDate } = form.values;
  const isIn = kind.way === 'in';
  const left = isIn ? RemainingStockValue : screen.van.CurrentVanValue - OrderStockValue;
  return html`<div class="body">
      <div class="pack"><div class="figure hero">
        <span>${screen.text(warehouse!.label)} ${store ? screen.lan(store, 'StoreDesc') : ''}${
          kind.date && RequestDate ? ` · ${toDMYString(RequestDate)}` : ''
        }</span>${utils.money(OrderStockValue)}
      </div></div>
      ${list({
        rows: screen.summaryRows,
        key: ({ ItemID }) => ItemID,
        row: (line) => summaryRow(screen, line),
        tap: screen.onSummaryItemTap,
        taphold: ({ record }) => screen.showPicture(record),
        blank: items.nothingFound,
      })}
    </div>
    <footer class="foot" ${label({ tap: screen.onSummaryTap })}>
      <dl class="facts">
        <div><dt>${screen.text('itemCount', goods.entered.length)}</dt><dd>${screen.TotalQty > 0 ? screen.text(texts.packs, screen.TotalQty) : nothing}</dd></div>
        <div><dt>${screen.text(isIn ? texts.canTake : texts.staysOnVan)}</dt><dd>${utils.money(left)}</dd></div>
      </dl>
      ${moreOfSummary.tiles()}
      <div class="acts">${moreOfSummary.moreKey()}
        <button class="btn main" key="Confirm">${screen.text(kind.entered)}</button>
      </div>
    </footer>`;
}

/** What goes, and what the van holds then. Goods that are not all sound say so, and those in batches from which they come. */
function summaryRow(screen: Screen, line: StockLine): TemplateResult {
  const { kind, utils } = screen;
  const NetQty = line.VanQty + (kind.way === 'in' ? line.ItemQty : -line.ItemQty);
  const places = line.places
    .filter(({ BatchID, ItemQty, ItemStatusID }) => ItemQty > 0 && (BatchID > 0 || ItemStatusID !== 0))
    .map((place) => {
      const state = place.ItemStatusID === 0 ? '' : screen.lan(place, 'ItemStatusDesc');
      return [utils.unitText(line, place.ItemQty), place.BatchNumber, state].filter(Boolean).join(' ');
    });
  return html`<div class="row" key="item">
    <button class="name" key="item">${marked(screen.lan(line, 'ItemName'), screen.typed)}</button>
    <span class="end entered">${screen.counts(line, line.ItemQty)}</span>
    <span class="meta"><span>${places.join(' · ') || line.ItemNumber}</span>
      ${screen.text(texts.thenOnVan, utils.unitText(line, NetQty) || 0)}
      ${
        batchesOf(line).length > 0
          ? html`<button class="state" key="BatchDetails">${icon('info')}${screen.text(texts.batches)}</button>`
          : nothing
      }</span>
  </div>`;
}
