/** The goods of the counter as white plates, by their categories. The whole plate is pressed, and adds one. */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { list, type RecordTap } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank } from '../../kit/parts.ts';
import type { Line } from '../model/lines.ts';
import { returnableQty } from '../model/returns/soldBefore.ts';
import type { POSInvoiceController } from './POSInvoiceController.ts';
import texts from './texts.ts';

/** How many plates stand side by side. */
const ACROSS = { Phone: 3, Tablet: 3, Desktop: 5 };
/** The values of `ValidateStockOnPOSOperations` with which each plate tells how much there is. */
const SHOWS_STOCK = [3, 4];

/**
 * A tap is handled by the container, not by each button, and the button's key tells which one was
 * pressed. So the prefixes category and item must stay the same in the markup and in the two
 * handlers.
 */
export function goodsView(screen: POSInvoiceController): TemplateResult {
  const { core, goods } = screen;
  const across = ACROSS[core.deviceType];
  // From 'category12' comes the number 12, which goods.show takes.
  const onCategoryListItemTap = ({ key }: KeyTap) => goods.show(Number(key.replace('category', '')));
  const onItemCategoryListItemTap = ({ key, record }: RecordTap<readonly Line[]>) => {
    // The record is the whole row of lines, so the key picks the plate; a key that matches none
    // adds nothing.
    const line = record.find(({ ItemID }) => key === `item${ItemID}`);
    return line && screen.tap(line);
  };
  // The same across cuts the rows and goes into their style, so both agree. A row is keyed by its
  // first line, hence rowsOf must give no empty row.
  return html`
    <div class="chips" role="group" aria-label=${screen.text(texts.categories)} ${label({ tap: onCategoryListItemTap })}>
      ${goods.categories.map(
        ({ CategoryID, isEntered, name }) => html`<button class="chip" key=${`category${CategoryID}`}
          aria-pressed=${CategoryID === goods.shown}>${name}${isEntered ? icon('basket') : nothing}</button>`,
      )}
    </div>
    <div class="plates">${list({
      rows: goods.rowsOf(across),
      row: (lines) => html`<div class="tiles goods" style=${`--across: ${across}`}>
        ${lines.map((line) => plate(screen, line))}
      </div>`,
      key: ([line]) => line!.ItemID,
      tap: onItemCategoryListItemTap,
      blank: blank('search', screen.text(texts.nothingFound)),
    })}</div>`;
}

function plate(screen: POSInvoiceController, line: Line): TemplateResult {
  const { goods, tolka, utils, voucher } = screen;
  const { TotalQty } = line[voucher.kind.parts[0] === 'Return' ? 'Return' : 'Invoice'];
  const price = goods.priceOf(line);
  // Where no unit has this pack, unit is undefined and the price stands without a unit name.
  const unit = utils.splitUnits(line).find(({ pack }) => pack === goods.packOf(line));
  // A missing setting counts as 1, which shows no stock. For a line with rfi the returnable
  // quantity is shown whatever the setting. An undefined left prints nothing, but 0 is printed: a
  // VanQty of -2 becomes 0, and num(0) steps in where unitText gives an empty text.
  const showsStock =
    SHOWS_STOCK.includes(tolka.getSetting('ValidateStockOnPOSOperations', 1)) && !line.ItemIsService;
  // Of an invoice so much may still come back.
  const left = line.rfi ? returnableQty(line.rfi) : showsStock ? Math.max(0, line.VanQty) : undefined;
  return html`<button class="key ${line === goods.latest ? 'on' : ''}" key=${`item${line.ItemID}`}>
    <span>${screen.lan(line, 'ItemName')}</span>
    <span class="sum">
      ${price === undefined ? html`<span class="quiet">${screen.text(texts.noPrice)}</span>` : utils.unitPrice(price, unit?.short ?? '')}
      ${left === undefined ? nothing : html`<span class="quiet">${utils.unitText(line, left) || num(0)}</span>`}
      ${TotalQty > 0 ? html`<span class="entered">${utils.unitCounts(line, TotalQty)}</span>` : nothing}
    </span>
  </button>`;
}
