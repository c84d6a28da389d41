/** A list to pick one record from. Hundreds of entries are fine; the chosen one is marked and in view. */
import { html, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { type LabelTap, label } from '../../kit/label.ts';
import { ScreenController } from '../screens/ScreenController.ts';
import { screen } from '../screens/screen.ts';
import type { MenuListConfig } from './Messages.ts';

/**
 * Draws one button for each record of the config and closes with the record whose button was
 * tapped. The view asks the controller for a row's mark and caption and numbers the buttons from
 * 1; the tap handler turns that number back into a place in the same rows.
 */
export class MenuListController extends ScreenController<MenuListConfig, object> {
  initPanel({ title }: MenuListConfig): void {
    this.titlebar = title === undefined ? undefined : { title };
  }

  isChosen(row: object): boolean {
    return (row as Record<string, unknown>)[this.config.valueField] === this.config.value;
  }

  caption(row: object): string {
    const { displayField } = this.config;
    // Only a field that the row lacks goes to `lan`; one that is there but null gives an empty
    // caption.
    if (!(displayField in row)) return this.lan(row, displayField);
    return String((row as Record<string, unknown>)[displayField] ?? '');
  }

  onMenuListLabelTap({ key }: LabelTap): void {
    // Keys count from 1, so key "3" is `rows[2]`. An empty key comes to -1, finds no row and
    // leaves the list open.
    const row = this.config.rows[Number(key) - 1];
    if (row) this.close(row);
  }
}

const menuListView = (
  list: MenuListController,
): TemplateResult => html`<ul class="picks" role="listbox" ${label({ tap: list.onMenuListLabelTap })}>
  ${list.config.rows.map((row, index) => {
    const isChosen = list.isChosen(row);
    return html`<li role="none">
      <button class="row ${isChosen ? 'on' : ''}" role="option" aria-selected=${isChosen} ?autofocus=${isChosen} key=${index + 1}>
        <span class="name">${list.caption(row)}</span>${isChosen ? icon('check') : ''}
      </button>
    </li>`;
  })}
</ul>`;

declare global {
  interface Screens {
    'core-menulist': MenuListController;
  }
}

export default screen({ type: 'menulist', controller: MenuListController, view: menuListView });
