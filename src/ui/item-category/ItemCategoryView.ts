/*
 * Draws the dialog for choosing item categories: the totals, a section for each level with its
 * tiles, and the two closing buttons. It keeps no state of its own, since each mark is worked out
 * from the controller's isChecked at every drawing. Taps go to the one handler on the form, which
 * tells the buttons apart by their key, so the keys written here must match those the handler
 * looks for.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { label } from '../../kit/label.ts';
import { num } from '../../kit/number.ts';
import { tick } from '../../kit/parts.ts';
import { type Category, initialsOf } from './categories.ts';
import type { ItemCategoryController, Level } from './ItemCategoryController.ts';
import texts from './texts.ts';

export function itemCategoryView(dialog: ItemCategoryController): TemplateResult {
  return html`<form ${label({ tap: dialog.onItemCategoryLabelTap })}>
    ${figures(dialog)}
    <div class="fields">${dialog.levels.map((level) => levelView(dialog, level))}</div>
    <div class="acts">
      <button type="button" class="btn" key="cancel">${dialog.text('cancel')}</button>
      <button class="btn main" key="ok">${dialog.text(texts.show)}</button>
    </div>
  </form>`;
}

/** What the list comes to, where its screen counts that. */
function figures(dialog: ItemCategoryController): TemplateResult | typeof nothing {
  const { NumberOfItems, TotalQty = 0, TotaLValue = 0 } = dialog.config;
  // A count of 0 hides the whole block just as a missing one does, whatever the other two totals
  // hold.
  if (!NumberOfItems) return nothing;
  const { utils } = dialog;
  const figure = (name: keyof typeof texts, value: TemplateResult): TemplateResult =>
    html`<div><dt>${dialog.text(texts[name])}</dt><dd>${value}</dd></div>`;
  return html`<dl class="facts">
    ${figure('items', num(NumberOfItems))}
    ${figure('quantity', utils.number(TotalQty, 0))}
    ${figure('value', utils.money(TotaLValue))}
  </dl>`;
}

function levelView(dialog: ItemCategoryController, { number, categories }: Level): TemplateResult {
  // One category left out is enough to clear the mark of the level. An empty level would count as
  // checked and have no categories[0] to take its heading from, so a level must hold at least one
  // category.
  const areAllChecked = categories.every((category) => dialog.isChecked(category));
  return html`<section>
    <button type="button" class="row check" role="checkbox" aria-checked=${areAllChecked} key=${`All_${number}`}>
      ${tick(areAllChecked)}<b class="name">${dialog.lan(categories[0]!, 'CategoryLevelDesc')}</b>
    </button>
    <div class="reel">${categories.map((category) => tile(dialog, category))}</div>
  </section>`;
}

function tile(dialog: ItemCategoryController, category: Category): TemplateResult {
  const name = dialog.lan(category, 'CategoryDesc');
  // Arabic letters would join and no longer look like initials.
  const initials = [...initialsOf(name)].join('\u200c');
  // The initials are hidden from screen readers, which get the full name that follows.
  return html`<button type="button" class="tile" key=${`Category_${category.CategoryID}`}
    aria-pressed=${dialog.isChecked(category)}><b aria-hidden="true">${initials}</b>${name}</button>`;
}
