/** Draws the money that is handed over: where it goes, what there is, and what it comes to. */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { formFields } from '../../ui/form/formFields.ts';
import { countedMoney, countTotals } from '../money/countView.ts';
import type { HandInController } from './HandInController.ts';
import texts from './texts.ts';

/**
 * Serves both kinds of hand-in: the fields, the key of the main button and its wording come from
 * the controller's `form` and `kind`.
 */
export function handInView(screen: HandInController): TemplateResult {
  const { count, form, kind } = screen;
  // What he has to choose comes first.
  const needed = form.fields.filter(({ isNeeded }) => isNeeded);
  const others = form.fields.filter(({ isNeeded }) => !isNeeded);
  // Draws only the fields it is given, so one form can stand in two places, above and below the
  // list, with the same tap handler.
  const fields = (shown: typeof form.fields) =>
    html`<div class="pack" ${label({ tap: screen.onHeaderTap })}>${formFields(form, nothing, shown)}</div>`;
  // `totalCount` disregards the search, so a search without a hit keeps the fields and the foot.
  // Only when he holds nothing to hand over is the list with its empty message left alone.
  if (count.store.totalCount === 0) return html`<div class="body">${countedMoney(count)}</div>`;
  return html`<div class="body">
      ${needed.length > 0 ? fields(needed) : nothing} ${countedMoney(count)} ${fields(others)}
    </div>
    <footer class="foot" ${label({ tap: screen.onLabelTap })}>
      ${countTotals(count)}
      <div class="acts">
        ${
          count.entered.length > 0
            ? html`<button class="btn" key="Reset" aria-label=${screen.text(texts.reset)}>${icon('undo')}</button>`
            : nothing
        }
        <button class="btn main" key=${kind.key}>${screen.text(kind.save)}</button>
      </div>
    </footer>`;
}
