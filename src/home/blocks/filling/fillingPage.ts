/** All items that were put on the shelves of the visited customer this month, by their categories. */
import { html, type TemplateResult } from 'lit';
import { namesOf } from '../../../base/names.ts';
import { texts } from '../../../base/translations.ts';
import { icon } from '../../../kit/icon.ts';
import { type ListGroup, list } from '../../../kit/list.ts';
import { num } from '../../../kit/number.ts';
import { blank } from '../../../kit/parts.ts';
import { marked, searchBy } from '../../../kit/search.ts';
import type { HomeController } from '../../HomeController.ts';
import { type FilledItem, readAllFilled, unitOfFilled } from './topFilling.ts';

const { title } = texts({ title: ['Filled this month', 'التعبئة هذا الشهر', 'Rempli ce mois'] });

/**
 * An item is also found by its category, so typing the name of a category brings up the items in
 * it.
 */
const search = searchBy<FilledItem>((item) => [
  ...namesOf(item, 'ItemName'),
  item.ItemNumber,
  ...namesOf(item, 'CategoryDesc'),
]);

export async function openFillingPage(home: HomeController): Promise<void> {
  const { app, visited } = home;
  // The handler belongs to a block of the customer level, but visited can be undefined by its
  // type, and without a customer there is nothing to read.
  if (!visited) return;
  // Read once, before the page opens. Searching works on this array, so typing causes no further
  // query, and what is filled later appears only when the page is opened anew.
  const all = await readAllFilled(app, visited.CustomerID);
  // Shared by search, which sets it, and view, which reads it on each drawing. Each opening of the
  // page starts with an empty one.
  let typed = '';
  home.openInnerPage({
    name: 'filling',
    titlebar: { title, isForVisit: true, option2: 'titlebarSearch' },
    search: (text) => {
      typed = text;
    },
    view: () => fillingView(home, typed ? search(typed)(all) : all, typed),
  });
}

/**
 * The typed text is handed on so that its matches can be marked in name and number. The head of a
 * group takes the category's names from its first row, since rows with the same CategoryID carry
 * the same names.
 */
const fillingView = (home: HomeController, rows: readonly FilledItem[], typed: string): TemplateResult =>
  html`<div class="body">${list({
    rows,
    key: ({ ItemID }) => ItemID,
    row: (item) => html`<div class="row">
      <span class="name">${marked(home.lan(item, 'ItemName'), typed)}</span>
      <span class="end">${num(home.utils.numberText(item.FilledQty, 0), unitOfFilled(home.app, item))}</span>
      <span class="meta">${marked(item.ItemNumber, typed)}</span>
    </div>`,
    groups: {
      by: ({ CategoryID }) => CategoryID,
      areOpen: true,
      head: ({ isOpen, rows: [first] }: ListGroup<FilledItem>) =>
        html`<button class="head" aria-expanded=${isOpen}>${home.lan(first!, 'CategoryDesc')}${icon('next')}</button>`,
    },
    blank: blank('search', home.text('nothingFound')),
  })}</div>`;
