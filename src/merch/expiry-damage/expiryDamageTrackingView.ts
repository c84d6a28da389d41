/** Draws the items, the dates of one of them, what was packed anew, and all that was found. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDateTolkaString, toDMYString } from '../../base/dates.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list, type RecordTap } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank, cells } from '../../kit/parts.ts';
import type { DatedGoods, ExpiryItem } from './ExpiryCheck.ts';
import type { ExpiryDamageTrackingController as Screen } from './ExpiryDamageTrackingController.ts';
import texts from './texts.ts';

export function expiryDamageTrackingView(screen: Screen): TemplateResult {
  // The keys must match the names that the controller gives to `openPage`.
  const pages: Record<string, (screen: Screen) => TemplateResult> = { dates, repack, summary };
  // The page `items` has no entry and falls through to the tiles, as would a misspelt name,
  // without an error.
  return pages[screen.page!.name]?.(screen) ?? screen.tiles.view();
}

/**
 * Shows a 0 where `unitCounts` gives nothing, so that a cell is not left blank.
 */
const quantity = ({ utils }: Screen, item: ExpiryItem, value: number) =>
  utils.unitCounts(item, value) ?? num(0);

/**
 * The day can serve as the key of a row, since the check refuses a second entry of the same day
 * for an item. The hint shows when the picker was dismissed for an item without dates, or the last
 * date was removed.
 */
function dates(screen: Screen): TemplateResult {
  const { check, item, keypad } = screen;
  return html`<div class="body">
      ${list({
        rows: check.datesOf(item),
        key: ({ ExpiryDate }) => ExpiryDate,
        row: (goods) => dateRow(screen, goods),
        tap: screen.onExpiryItemListTap,
        seek: keypad.seek,
        blank: blank('calendar', screen.text(texts.noDates), screen.text(texts.noDatesHint)),
      })}
    </div>
    <footer class="foot" ${label({ tap: screen.onExpiryItemFootTap })}><div class="acts">
      <button class="btn" key="addButton">${screen.text(texts.addDate)}</button>
      <button class="btn main" key="confirmExpiryItemButton">${screen.text(texts.done)}</button>
    </div></footer>`;
}

/**
 * The chips lie beside the row's button, not in it, so each tap arrives with its own key:
 * `Delete`, `ExpiryItemNote` or `ExpiryDate` for the chips, `goods` for the row.
 */
function dateRow(screen: Screen, goods: DatedGoods): TemplateResult {
  const { DamageQty, ExpiryDate, ExpiryItemNote, item, ValidQty } = goods;
  const day = toDMYString(ExpiryDate);
  // Compares text, which needs dates written so that their text order is their order in time; the
  // check sorts its dates on the same ground. Goods whose text equals today's are not past.
  const isPast = ExpiryDate < toDateTolkaString(screen.core.getDate());
  // The same three chips stand under each date, so the spoken label adds the day, as in `Note:
  // 20/03/2026`.
  const chip = (key: string, text: string, more = '') =>
    html`<button class="chip ${more}" key=${key} aria-label=${`${text}: ${day}`}>${text}</button>`;
  // Marks the row that the keypad is working on. Comparing the objects holds because the check
  // changes goods in place and sorts the same objects, even when their date changes.
  return html`<div>
    <button class="row ${goods === screen.keypad.itemRecord ? 'on' : ''}" key="goods">
      <span class="name">${day}</span>
      ${isPast ? html`<span class="end state bad">${icon('stop')}${screen.text(texts.expired)}</span>` : nothing}
      ${cells([
        [screen.text(texts.valid), quantity(screen, item, ValidQty)],
        [screen.text(texts.damaged), quantity(screen, item, DamageQty)],
      ])}
      ${ExpiryItemNote ? html`<span class="meta">${ExpiryItemNote}</span>` : nothing}
    </button>
    <div class="chips">
      ${chip('Delete', screen.text('remove'), 'apart')} ${chip('ExpiryItemNote', screen.text(texts.note))}
      ${chip('ExpiryDate', screen.text(texts.changeDate))}
    </div>
  </div>`;
}

/**
 * Lists damaged items only, so one whose damage is corrected to 0 disappears from here. An amount
 * that now exceeds the damage is still shown as typed, next to the damaged amount that it is
 * measured against.
 */
function repack(screen: Screen): TemplateResult {
  const { check, repackKeypad } = screen;
  return html`<div class="body">
      <p class="pack quiet">${screen.text(texts.repackHint)}</p>
      ${list({
        rows: check.damaged,
        key: ({ ItemID }) => ItemID,
        row: (item) => html`<button class="row ${item === repackKeypad.itemRecord ? 'on' : ''}" key="item">
          <span class="name">${screen.lan(item, 'ItemName')}</span>
          <span class="end entered">${quantity(screen, item, item.RepackQty)}</span>
          <span class="meta"><span>${screen.text(texts.damaged)} ${quantity(screen, item, check.amountsOf(item).DamageQty)}</span></span>
        </button>`,
        tap: screen.onExpiryRepackListItemTap,
        seek: repackKeypad.seek,
      })}
    </div>
    <footer class="foot" ${label({ tap: screen.onNextExpiryRepackButtonTap })}>
      <button class="btn main" key="nextExpiryRepackButton">${screen.text(texts.next)}</button>
    </footer>`;
}

/**
 * One row for each entered item, summed over its dates. `amountsOf` gives 0 packed anew once
 * nothing is damaged, even if the item still holds an earlier amount. A tap opens the dates for a
 * correction.
 */
function summary(screen: Screen): TemplateResult {
  const { check } = screen;
  // The foot has a single key, so its handler need not ask which one was tapped. With nothing
  // entered the list is empty, and saving is refused.
  return html`<div class="body">
      ${list({
        rows: check.entered,
        key: ({ ItemID }) => ItemID,
        row: (item) => {
          const { DamageQty, RepackQty, ValidQty } = check.amountsOf(item);
          return html`<button class="row" key="item">
            <span class="name">${screen.lan(item, 'ItemName')}</span>
            ${cells([
              [screen.text(texts.valid), quantity(screen, item, ValidQty)],
              [screen.text(texts.damaged), quantity(screen, item, DamageQty)],
              [screen.text(texts.repacked), quantity(screen, item, RepackQty)],
            ])}
          </button>`;
        },
        tap: ({ record }: RecordTap<ExpiryItem>) => screen.onItemListTap(record),
      })}
    </div>
    <footer class="foot" ${label({ tap: screen.onConfirmExpiryTracking })}>
      <button class="btn main" key="confirmExpiryButton">${screen.text(texts.save)}</button>
    </footer>`;
}
