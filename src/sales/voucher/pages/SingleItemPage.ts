/** All about one item of the voucher: its picture, and every value that can be entered on it. A swipe leads to the next one. */
import { html, nothing, type TemplateResult } from 'lit';
import { texts } from '../../../base/translations.ts';
import type { Titlebar } from '../../../core/screens/screen.ts';
import { itemImage, itemPicture } from '../../../documents/itemPicture.ts';
import { icon } from '../../../kit/icon.ts';
import { type KeyTap, label } from '../../../kit/label.ts';
import { num } from '../../../kit/number.ts';
import { picture } from '../../../kit/picture.ts';
import type { KeypadField } from '../../../ui/unit-quantity/UnitQuantityConfig.ts';
import type { Line } from '../../model/lines.ts';
import { foundItemKeys, foundItemView } from '../distribution/foundItem.ts';
import { stockView } from '../list/lineView.ts';
import { VoucherPage } from '../VoucherPage.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';

/**
 * Renders one line of the voucher and lets its values be entered through the screen's shared
 * keypad. `showItem` sets the line and opens the page; from then on taps arrive in one handler,
 * which steps, asks for a note or opens the keypad on the tapped field. The keypad and the page
 * both hold a current item, and the keypad's comes first. The functions at the end need only the
 * screen and a line, so other item pages can use them.
 */
declare global {
  interface VoucherPages {
    singleItem: SingleItemPage;
  }
}

const names = texts({
  title: ['Item', 'الصنف', 'Article'],
  note: ['Note', 'ملاحظة', 'Note'],
  total: ['This item', 'هذا الصنف', 'Cet article'],
  previous: ['Previous item', 'الصنف السابق', 'Article précédent'],
  next: ['Next item', 'الصنف التالي', 'Article suivant'],
});

export default class SingleItemPage extends VoucherPage {
  /**
   * Unset until `showItem` has run, so the page must be opened through it.
   */
  #line!: Line;

  /**
   * While the keypad has an item, that one is shown and stepped from; the page's own counts only
   * when it has none.
   */
  get line(): Line {
    return this.screen.keypad.itemRecord ?? this.#line;
  }

  titlebar(): Titlebar {
    return { title: names.title };
  }

  /**
   * The keypad is closed first, as an item still held there would hide the new one.
   */
  showItem(line: Line): void {
    this.screen.keypad.close();
    this.#line = line;
    this.screen.show('singleItem');
  }

  /**
   * The neighbour is looked up before the keypad closes, since closing it may change what `line`
   * gives.
   */
  #step(by: 1 | -1): void {
    const next = itemBeside(this.screen, this.line, by);
    this.screen.keypad.close();
    this.#line = next;
  }

  /**
   * A field without `isOffered` fits every item; the others are asked anew for the current line.
   */
  get #fields(): KeypadField<Line>[] {
    return this.screen.keypad.config.fieldList.filter(({ isOffered }) => isOffered?.(this.line) ?? true);
  }

  /**
   * The key decides what happens. `next`, `previous` and `ItemNote` are not left early: they run
   * on and end where no field has their name. A field's key opens the keypad and waits until it is
   * closed.
   */
  onItemPageLabelTap = async ({ key }: KeyTap): Promise<void> => {
    if (key === 'next' || key === 'previous') this.#step(key === 'next' ? 1 : -1);
    if (key === 'ItemNote') await this.#askNote();
    if (this.screen.kind.isInShop) await foundItemKeys[key]?.(this.screen, this.line);
    const field = this.#fields.find(({ fieldName }) => fieldName === key);
    if (!field) return;
    const { keypad } = this.screen;
    await keypad.show(this.line, field.fieldName);
    // Its own keys lead to other items too.
    await keypad.closed;
    // Otherwise the page would fall back to the item on which the keypad was opened.
    this.#line = keypad.seek.record ?? this.#line;
  };

  /** A note on the item, such as what the customer wants of it. It stands on the document, beside the item. */
  async #askNote(): Promise<void> {
    // Held from before the question, so the answer goes to the item it was asked about. Without an
    // answer the note stays; an emptied one is passed on as undefined.
    const { line, screen } = this;
    const { tolka, voucher } = screen;
    const labelTitle = screen.lan(line, 'ItemName');
    const answer = await tolka.showMoreInfo({ labelTitle, Notes: voucher.noteOf(line) ?? null });
    if (answer) voucher.note(line, answer.Notes || undefined);
  }

  /** A scan shows another item, or counts it. */
  readBarcode = (scan: string): unknown => this.screen.pages.items.readBarcode(scan);

  view(): TemplateResult {
    const { line, screen } = this;
    const [part] = screen.voucher.kind.parts;
    return html`
      <div class="body" ${label({ tap: this.onItemPageLabelTap, turn: (by) => this.#step(by) })}>
        ${itemHead(screen, line)}
        ${this.#fields.map(
          (field) => html`<button class="row" key=${field.fieldName}>
            <span class="name">${this.text(field.title)}</span><span class="end">${this.#value(field)}</span>
          </button>`,
        )}
        ${
          part === 'Distribution'
            ? foundItemView(screen, line)
            : html`<button class="row" key="ItemNote">
                <span class="name">${this.text(names.note)}</span><span class="end">${screen.voucher.noteOf(line)}</span>
              </button>`
        }
      </div>
      <footer class="foot" ${label({ tap: this.onItemPageLabelTap })}>
        ${
          part === 'Distribution' || !part || this.#fields.some(({ fieldType }) => fieldType === 'money')
            ? nothing
            : html`<div class="figure"><span>${this.text(names.total)}</span>${screen.utils.money(line[part].ItemTotalVal)}</div>`
        }
        <div class="acts">${stepKeys(screen)}</div>
      </footer>`;
  }

  #value(field: KeypadField<Line>): unknown {
    const { line, screen } = this;
    const { utils } = screen;
    // Of prices that of the smallest unit is shown.
    const name = field.fieldType === 'unitPrice' ? `${field.fieldName}1` : field.fieldName;
    // A value that is missing or null counts as 0.
    const value = Number(line[name as keyof Line] ?? 0);
    if (field.fieldType === 'unitQty') {
      return value ? utils.unitCounts(line, value, field.UseItemCWUnitList) : num(0);
    }
    return field.fieldType === 'percent' ? num(utils.toPercentStr(value)) : utils.money(value);
  }
}

// What all pages about a single item share -------------------------------------------------------------------------

export function itemHead(screen: VoucherScreen, line: Line): TemplateResult {
  const photo = html`<img class="lead photo" alt="" ${picture(itemImage(screen, line))} />${icon('box', 'lead')}`;
  return html`<div class="row">
    ${screen.kind.isInShop ? itemPicture(screen, line) : photo}
    <h2 class="name">${screen.lan(line, 'ItemName')}</h2>
    <span class="meta"><span>${line.ItemNumber}</span>${stockView(screen, line)}</span>
  </div>`;
}

/** The keys `previous` and `next`, to the items beside this one. */
export const stepKeys = (screen: VoucherScreen): TemplateResult[] =>
  (['previous', 'next'] as const).map(
    (key) => html`<button class="btn" key=${key} aria-label=${screen.text(names[key])}>${icon(key)}</button>`,
  );

/** The next item, or the one before. After the last one comes the first. */
export function itemBeside({ itemStore: { rows } }: VoucherScreen, line: Line, by: 1 | -1): Line {
  // With 5 rows, next from index 4 gives 5 % 5 = 0, the first; previous from index 0 gives -1,
  // which `at` reads as the last. If the list is empty, the line itself comes back.
  return rows.at((rows.indexOf(line) + by) % rows.length) ?? line;
}
