/** What both ways of exchanging goods show alike: all that is given. */
import { html, type TemplateResult } from 'lit';
import { SOUND } from '../../data/tables/stock.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { formFields } from '../../ui/form/formFields.ts';
import stockTexts from '../document/texts.ts';
import type { ExchangeController } from './ExchangeController.ts';
import type { ExchangeLine } from './exchange.ts';

/** All that is given, before it is sent. */
export function summary(screen: ExchangeController, send: string): TemplateResult {
  const { form, goods, items, moreOfSummary, utils } = screen;
  // Counts the entered lines, whereas the figure beside it in the footer adds up their quantities.
  const count = screen.text('itemCount', goods.entered.length);
  return html`<div class="body">
      <div class="pack" ${label({ input: screen.onSummaryChange })}>${formFields(form)}</div>
      ${list({
        rows: goods.entered,
        key: ({ ItemID }) => ItemID,
        row: (line) => summaryRow(screen, line),
        tap: ({ record }) => items.keypad.show(record),
      })}
    </div>
    <footer class="foot" ${label({ tap: screen.onItemSummaryLabelTap })}>
      ${moreOfSummary.tiles()}
      <div class="acts">${moreOfSummary.moreKey()}
        <div class="figure"><span>${count}</span>${utils.unitSumText(goods.entered, ({ ItemQty }) => ItemQty)}</div>
        <button class="btn main" key="Send">${send}</button>
      </div>
    </footer>`;
}

/**
 * Shows the total of the line, then how it splits over states and batches, and last what stays on
 * the van.
 */
function summaryRow(screen: ExchangeController, line: ExchangeLine): TemplateResult {
  const { utils } = screen;
  // Goods in state 0 without a batch are left out, as the total already covers them. With 5 of
  // those and 3 damaged, only the 3 are spelled out; if nothing is left to spell out, the item
  // number takes the place.
  const places = line.places
    .filter(({ ItemQty, ItemStatusID, BatchID }) => ItemQty > 0 && (ItemStatusID !== 0 || BatchID > 0))
    .map((place) => {
      // Sound goods get no state name, and the filter below drops the empty text, so a sound batch
      // reads as quantity and batch number without a stray space.
      const state = place.ItemStatusID === SOUND ? '' : screen.lan(place, 'ItemStatusDesc');
      return [utils.unitText(line, place.ItemQty), place.BatchNumber, state].filter(Boolean).join(' ');
    });
  // What stays is `VanQty` less the quantity given: 30 on the van and 5 given leave 25. If
  // `unitText` yields an empty text, 0 is shown instead.
  return html`<button class="row" key="item">
    <span class="name">${screen.lan(line, 'ItemName')}</span>
    <span class="end entered">${utils.unitCounts(line, line.ItemQty)}</span>
    <span class="meta"><span>${places.join(' · ') || line.ItemNumber}</span>
      ${screen.text(stockTexts.thenOnVan, utils.unitText(line, line.VanQty - line.ItemQty) || 0)}</span>
  </button>`;
}
