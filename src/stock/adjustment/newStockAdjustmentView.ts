/** Draws the items with what is adjusted of them, and all of it once more before it counts. */
import { html, nothing, type TemplateResult } from 'lit';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { formFields } from '../../ui/form/formFields.ts';
import stockTexts from '../document/texts.ts';
import { type AdjustedPlace, WAYS, type Way } from './adjustment.ts';
import type { NewStockAdjustmentController as Screen } from './NewStockAdjustmentController.ts';
import texts from './texts.ts';

/**
 * The view reads the page without checking it, so a page must be set before this draws. Under any
 * name but 'summary' the items are shown.
 */
export const newStockAdjustmentView = (screen: Screen): TemplateResult =>
  screen.page!.name === 'summary' ? summaryPage(screen) : screen.items.view();

function summaryPage(screen: Screen): TemplateResult {
  const { form, goods, moreOfSummary } = screen;
  const places = goods.places;
  // The form's input listener sits on its wrapper and the tap listener on the whole footer. Save
  // and Confirm have no listener of their own, so onSummaryTap needs their keys to tell them
  // apart.
  return html`<div class="body">
      <div class="pack" ${label({ input: screen.onChangeNewStockAdjustmentListTap })}>${formFields(form)}</div>
      ${WAYS.map((way) =>
        group(
          screen,
          way,
          places.filter((one) => one.way === way),
        ),
      )}
    </div>
    <footer class="foot" ${label({ tap: screen.onSummaryTap })}>
      ${moreOfSummary.tiles()}
      <div class="acts">${moreOfSummary.moreKey()}
        <button class="btn" key="Save">${screen.text(texts.keepDraft)}</button>
        <button class="btn main" key="Confirm">${screen.text(texts.confirm)}</button>
      </div>
    </footer>`;
}

function group(screen: Screen, way: Way, places: readonly AdjustedPlace[]): TemplateResult | typeof nothing {
  // A way in which nothing is adjusted gets no heading either.
  if (places.length === 0) return nothing;
  // One item can be adjusted in several states and batches, so its number alone would not be a
  // unique key. Item 7 in states 1 and 2, without a batch, gives '7 1 ' and '7 2 '.
  return html`<h2 class="head">${screen.text(texts[way])}</h2>
    ${list({
      rows: places,
      key: ({ item, place }) => `${item.ItemID} ${place.ItemStatusID} ${place.ItemBatch}`,
      row: (one) => row(screen, one),
      tap: screen.onPlaceTap,
    })}`;
}

/** In which state the goods are, and how many of these the van has then. */
function row(screen: Screen, { item, place }: AdjustedPlace): TemplateResult {
  const { goods, utils } = screen;
  // The first quantity is what is adjusted, the second what heldThen leaves on the van. Where
  // unitText gives an empty text, 0 is shown, so that the sentence keeps its number.
  return html`<button class="row" key="item">
    <span class="name">${screen.lan(item, 'ItemName')}</span>
    <span class="end entered">${utils.unitCounts(item, place.ItemQty)}</span>
    <span class="meta"><span>${screen.lan(place, 'ItemStatusDesc')}</span>
      ${screen.text(stockTexts.thenOnVan, utils.unitText(item, goods.heldThen(item, place)) || 0)}</span>
  </button>`;
}
