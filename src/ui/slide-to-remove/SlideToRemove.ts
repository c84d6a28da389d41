/**
 * Lets the records of a list be deleted: a swipe, or the Delete key, shows the key that does it at the end of the row.
 *
 *   readonly slideToRemove = new SlideToRemove<Line>(this, this.onItemListDeleteItemTap);
 *   html`${list(this.slideToRemove.with({ store, row, tap }))}`
 */
import { html, nothing, type TemplateResult } from 'lit';
import { texts } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { icon } from '../../kit/icon.ts';
import type { ListOptions, ListTap } from '../../kit/list.ts';

const own = texts({ delete: ['Delete', 'حذف', 'Supprimer'] });

const KEY = 'deleteItem';

export class SlideToRemove<Row extends object> {
  #screen: ScreenController;
  #deleteItemTap: (event: ListTap<Row>) => unknown;
  /** The record whose key is shown. */
  #open: Row | undefined;

  constructor(screen: ScreenController, deleteItemTap: (event: ListTap<Row>) => unknown) {
    this.#screen = screen;
    this.#deleteItemTap = deleteItemTap;
  }

  /** The options of the list, with what deleting needs. */
  with(options: ListOptions<Row>): ListOptions<Row> {
    return {
      ...options,
      row: (record, index) => this.#row(record, options.row(record, index)),
      // Whatever is tapped, the key has been answered.
      tap: (event) => {
        this.#open = undefined;
        const answer = event.key === KEY ? this.#deleteItemTap : options.tap;
        return answer?.call(this.#screen, event);
      },
      swipe: ({ record, direction }) => {
        const toShow = this.#screen.core.LangDir === 'RTL' ? 'right' : 'left';
        if (direction === toShow) this.#open = record;
        else if (direction === 'left' || direction === 'right') this.#open = undefined;
      },
    };
  }

  #row(record: Row, row: TemplateResult): TemplateResult {
    const show = (event: KeyboardEvent): void => {
      if (event.key !== 'Delete') return;
      this.#screen.run(() => {
        this.#open = record;
      });
    };
    return html`<div class="slides" @keydown=${show}>
      ${row}${
        record === this.#open
          ? html`<button class="btn" key=${KEY}>${icon('delete')} ${this.#screen.text(own.delete)}</button>`
          : nothing
      }
    </div>`;
  }
}
