/** Draws the items of a shop, and the page of one of them. */
import { html, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { num } from '../../kit/number.ts';
import { pick, tick } from '../../kit/parts.ts';
import type { FreshnessController as Screen } from './FreshnessController.ts';
import { Found } from './ItemCheck.ts';
import texts from './texts.ts';

/**
 * Shows the page of one item when the screen's page is named so, and the list otherwise. The page
 * changes nothing itself: its buttons carry keys, and taps in the body and the footer go to one
 * handler of the screen, while swipes are heard in the body only. What is drawn comes from the
 * item and from the rows of the list's store.
 */
export const freshnessView = (screen: Screen): TemplateResult =>
  screen.page?.name === 'item' ? itemPage(screen) : screen.items.view();

/**
 * States count from 1: the answer at index 0 has the key ItemStatus1 and is on when the state is
 * 1, so a state of 0 marks none. The footer counts within the rows listed now, so the second of
 * five reads 2 / 5.
 */
function itemPage(screen: Screen): TemplateResult {
  const { check, item, items, utils } = screen;
  const { rows } = items.store;
  const tap = screen.onFreshnessLabelTap;
  // Also guards the state below: an absent item that still has a state shows no answer as chosen.
  const isPresent = item.found === Found.present;
  const title = screen.text(texts.state);
  return html`<div class="body" ${label({ tap, turn: screen.onFreshnessLabelSwipe })}>
      <button class="row" key="Checked" role="checkbox" aria-checked=${item.found === Found.absent ? 'mixed' : isPresent}>
        ${tick(item.found === Found.absent ? 'mixed' : isPresent)}
        <span class="name">${screen.text(item.found === Found.absent ? texts.absent : texts.present)}</span>
      </button>
      <button class="row ${items.keypad.itemRecord === item ? 'on' : ''}" key="ItemQty">
        <span class="name">${screen.text(texts.quantity)}</span>
        <span class="end entered">${utils.unitCounts(item, item.ItemQty) ?? '–'}</span>
      </button>
      <button class="row" key="ExpiryDate" aria-haspopup="dialog">
        <span class="name">${screen.text(texts.expiryDate)}</span>
        <span class="end entered">${screen.expiresToday(item) ? screen.text('todayTimeStamp') : toDMYString(item.ExpiryDate)}</span>
      </button>
      <h2 class="head">${title}</h2>
      <div role="radiogroup" aria-label=${title}>${(check.answers ?? []).map((answer, at) => {
        const isOn = isPresent && item.state === at + 1;
        return html`<button class="row ${isOn ? 'on' : ''}" key=${`ItemStatus${at + 1}`} role="radio" aria-checked=${isOn}>
          <span class="name">${screen.text(answer)}</span>${pick(isOn)}
        </button>`;
      })}</div>
    </div>
    <footer class="foot" ${label({ tap })}>
      <div class="ends">
        <button class="tool" key="before" aria-label=${screen.text(texts.before)}>${icon('previous')}</button>
        ${num(`${rows.indexOf(item) + 1} / ${rows.length}`)}
        <button class="tool" key="after" aria-label=${screen.text(texts.after)}>${icon('next')}</button>
      </div>
      <button class="btn main" key="done">${screen.text('done')}</button>
    </footer>`;
}
