/** Draws the items that are loaded or unloaded, and all of them once more before the document counts. */
import { html, type TemplateResult } from 'lit';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { formFields } from '../../ui/form/formFields.ts';
import type { StockDocumentController as Screen } from './StockDocumentController.ts';
import type { StockLine } from './stockKinds.ts';
import texts from './texts.ts';

export const stockDocumentView = (screen: Screen): TemplateResult =>
  screen.page!.name === 'summary'
    ? summaryPage(screen)
    : screen.items.view({
        above: html`<div class="pack" ${label({ tap: screen.onHeaderTap })}>${formFields(screen.form)}</div>`,
      });

function summaryPage(screen: Screen): TemplateResult {
  const { goods, items, kind, moreOfSummary, OrderStockValue, RemainingStockValue, utils } = screen;
  const [warehouse] = screen.form.fields;
  const store = warehouse?.type === 'list' ? screen.form.chosen(warehouse) : undefined;
  return html`<div class="body">
      <div class="pack"><div class="figure hero">
        <span>${screen.text(warehouse!.label)} ${store ? screen.lan(store, 'StoreDesc') : ''}</span>${utils.money(OrderStockValue)}
      </div></div>
      ${list({
        rows: goods.entered,
        key: ({ ItemID }) => ItemID,
        row: (line) => summaryRow(screen, line),
        tap: items.onItemListItemTap,
      })}
    </div>
    <footer class="foot" ${label({ tap: screen.onSummaryTap })}>
      <dl class="facts">
        <div><dt>${screen.text(kind.way === 'in' ? texts.canTake : texts.staysOnVan)}</dt><dd>${utils.money(
          kind.way === 'in' ? RemainingStockValue : screen.van.CurrentVanValue - OrderStockValue,
        )}</dd></div>
      </dl>
      ${moreOfSummary.tiles()}
      <div class="acts">${moreOfSummary.moreKey()}
        <button class="btn main" key="Confirm">${screen.text(kind.entered)}</button>
      </div>
    </footer>`;
}

/** What goes, and what the van holds then. Goods that are not all sound say so. */
function summaryRow(screen: Screen, line: StockLine): TemplateResult {
  const { kind, utils } = screen;
  const NetQty = line.VanQty + (kind.way === 'in' ? line.ItemQty : -line.ItemQty);
  const states = line.places
    .filter(({ ItemQty, ItemStatusID }) => ItemQty > 0 && ItemStatusID !== 0)
    .map((place) => `${utils.unitText(line, place.ItemQty)} ${screen.lan(place, 'ItemStatusDesc')}`);
  return html`<button class="row" key="item">
    <span class="name">${screen.lan(line, 'ItemName')}</span>
    <span class="end entered">${utils.unitCounts(line, line.ItemQty)}</span>
    <span class="meta"><span>${states.join(' · ') || line.ItemNumber}</span>
      ${screen.text(texts.thenOnVan, utils.unitText(line, NetQty) || 0)}</span>
  </button>`;
}
