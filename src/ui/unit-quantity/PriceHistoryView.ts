/** What this customer paid for the item before. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { blank, ghosts } from '../../kit/parts.ts';
import type { PriceHistoryRow } from './fields.ts';
import texts from './texts.ts';
import type { UnitQuantityController } from './UnitQuantityController.ts';

type Screen = UnitQuantityController;

/**
 * Keeps undefined and an empty list apart: undefined means the prices are still being read and
 * gives placeholders, while an empty list is an answer and gives the notice that there are none.
 */
export function priceHistoryView(screen: Screen): TemplateResult {
  const { priceHistory } = screen.quantity;
  return html`<div class="entries scroll">
    ${
      priceHistory === undefined
        ? ghosts(screen.text('Loading'), 3)
        : priceHistory.length === 0
          ? blank('clock', screen.text(texts.noPrices))
          : priceHistory.map((row) => priceRow(screen, row))
    }
  </div>`;
}

/** A line without a quantity has no price for one. */
function priceRow(screen: Screen, row: PriceHistoryRow): TemplateResult {
  const { itemPriceWthDisc: price, itemPriceWthDiscAndTax: withTax, OrderItemQty, OrderDate } = row;
  // The row brings only a bare quantity; its units come from the item in the keypad, so rows can
  // be drawn only while a place is set.
  const { utils, quantity } = screen;
  // Zero counts as known and is shown as a price; null, undefined, NaN and Infinity do not.
  const isKnown = (value: number | null | undefined): value is number => Number.isFinite(value);
  // An unknown price leaves a dash, an unknown price with tax leaves out its whole span.
  return html`<div class="row">
    <span class="name">${toDMYString(OrderDate)}</span>
    <span class="end">${isKnown(price) ? utils.money(price) : '–'}</span>
    <span class="meta">
      <span>${utils.toUnitQty(quantity.place!.itemData, OrderItemQty)}</span>
      ${isKnown(withTax) ? html`<span>${screen.text(texts.withTax, utils.moneyText(withTax))}</span>` : nothing}
    </span>
  </div>`;
}
