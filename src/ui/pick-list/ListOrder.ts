/**
 * The order of a list, which the user chooses by a chip above it. What the usual ones are called stands in `orderNames.ts`.
 *
 *   readonly order = new ListOrder(this, [texts.newest, texts.oldest]);
 *
 *   html`<div class="chips" …>${this.order.chip()} …</div>`
 *   if (key === 'OrderBy') await this.order.ask(element);
 *   this.store.sort(compare[this.order.OrderID]);
 */
import { html, type TemplateResult } from 'lit';
import { type Text, texts } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { icon } from '../../kit/icon.ts';

const { sortBy } = texts({ sortBy: ['Sort by: {0}', 'ترتيب حسب: {0}', 'Trier par : {0}'] });

export class ListOrder {
  /** The place of the chosen one among the names. */
  OrderID = 0;
  readonly #screen: ScreenController;
  readonly #names: readonly Text[];

  constructor(screen: ScreenController, names: readonly Text[]) {
    this.#screen = screen;
    this.#names = names;
  }

  /** Whether the user has chosen one. */
  async ask(anchor: Element | undefined): Promise<boolean> {
    const screen = this.#screen;
    const chosen = await screen.core.showMenuList({
      anchor,
      rows: this.#names.map((name, OrderID) => ({ OrderID, OrderDesc: screen.text(name) })),
      value: this.OrderID,
      valueField: 'OrderID',
      displayField: 'OrderDesc',
    });
    if (chosen) this.OrderID = chosen.OrderID;
    return chosen !== undefined;
  }

  chip(key = 'OrderBy'): TemplateResult {
    const name = this.#screen.text(sortBy, this.#screen.text(this.#names[this.OrderID]!));
    return html`<button class="chip" key=${key} aria-label=${name} title=${name}>${icon('sort')}</button>`;
  }
}
