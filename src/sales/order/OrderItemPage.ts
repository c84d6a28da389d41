/** The pages about one item of the order: what was entered on it with what follows from that, and the promotions that it takes part in. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import type { Titlebar } from '../../core/screens/screen.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank } from '../../kit/parts.ts';
import type { Line } from '../model/lines.ts';
import { bonusView, paidView, unitPrice } from '../voucher/list/lineView.ts';
import { itemBeside, itemHead, stepKeys } from '../voucher/pages/SingleItemPage.ts';
import { promotionsOn } from '../voucher/promotions/promotionsOf.ts';
import { VoucherPage } from '../voucher/VoucherPage.ts';
import type { VoucherScreen } from '../voucher/VoucherScreen.ts';
import { basketTitlebar } from './BasketPage.ts';
import texts from './texts.ts';

/**
 * Merged into the interface that types `screen.pages`. The instances are made in
 * `OrderController.createPages`, under these same names.
 */
declare global {
  interface VoucherPages {
    item: OrderItemPage;
    proDetails: ProDetailsPage;
  }
}

/** A value that can be changed here. It opens the keypad on its field. */
type Value = readonly [key: string, field: string, show: (screen: VoucherScreen, line: Line) => unknown];

/**
 * The field is read when `show` is called, not when the table is built, so one table serves
 * whichever line is on the page.
 */
const percent = (
  key: string,
  field: 'OrderItemTaxPer' | 'OrderItemDiscountPer' | 'OrderCashDiscountPer' | 'OrderExtrachargePer',
): Value => [key, field, ({ utils }, line) => num(utils.toPercentStr(line[field]))];
const amount = (
  key: string,
  field: 'OrderItemTaxVal' | 'OrderItemDiscountVal' | 'OrderCashDiscountVal',
): Value => [key, field, ({ utils }, line) => utils.money(line[field])];

/** What the page tells of an item, row by row. Rates stand beside their amounts. */
const rows: readonly (readonly [name: Text, ...values: Value[]])[] = [
  [
    texts.ordered,
    ['ItemQty', 'OrderItemQty', (screen, line) => (line.OrderItemQty ? paidView(screen, line) : num(0))],
  ],
  [
    texts.bonus,
    ['BonusQty', 'OrderBonusQty', (screen, line) => (line.OrderBonusQty ? bonusView(screen, line) : num(0))],
  ],
  [texts.price, ['ItemPrice', 'OrderItemPriceUnit', unitPrice]],
  [
    texts.discount,
    percent('ItemDiscountPer', 'OrderItemDiscountPer'),
    amount('ItemDiscountVal', 'OrderItemDiscountVal'),
  ],
  [
    texts.cashDiscount,
    percent('CashDiscountPer', 'OrderCashDiscountPer'),
    amount('CashDiscountVal', 'OrderCashDiscountVal'),
  ],
  [texts.extraCharge, percent('ExtraChargePer', 'OrderExtrachargePer')],
  [texts.tax, percent('ItemTaxPer', 'OrderItemTaxPer'), amount('ItemTaxVal', 'OrderItemTaxVal')],
];
/**
 * Leads from the key of a button to the field it changes, such as `ItemQty` to `OrderItemQty`.
 * Keys must be unique over all rows, as a later one would replace an earlier one.
 */
const fields = new Map(rows.flatMap(([, ...values]) => values.map(([key, field]) => [key, field])));

/** All that was entered on an item. A swipe leads to the next one. */
export class OrderItemPage extends VoucherPage {
  /**
   * Set by `showItem` before the page is first shown; the view reads it without a check.
   */
  line!: Line;

  override titlebar(): Titlebar {
    return basketTitlebar(this.screen);
  }

  /** Leads here, or shows another item where one is shown already. */
  showItem(line: Line): void {
    const { keypad, page } = this.screen;
    // Closed first, so that the keypad does not stay on the item that is being left.
    keypad.close();
    this.line = line;
    if (page?.name !== 'item') this.screen.show('item');
  }

  #step(by: 1 | -1): void {
    this.line = itemBeside(this.screen, this.line, by);
  }

  /** The field of the keypad, where the item has it. What is sold by weight is ordered in pieces. */
  #fieldOf(name: string | undefined) {
    const { keypad } = this.screen;
    const pieces: Record<string, string> = {
      OrderItemQty: 'OrderItemCWQty',
      OrderBonusQty: 'OrderItemBonusCWQty',
    };
    // For a weighed item `OrderItemQty` becomes `OrderItemCWQty`, while a field without a
    // counterpart, such as the price, keeps its name. Without a name nothing matches and the
    // result is undefined.
    const wanted = this.line.IsCWItem ? (pieces[name ?? ''] ?? name) : name;
    // A field without `isOffered` is there for every item. Otherwise the field decides by the
    // line, so the same row may show for one item and be missing for the next.
    return keypad.config.fieldList.find(
      ({ fieldName, isOffered }) => fieldName === wanted && (isOffered?.(this.line) ?? true),
    );
  }

  /**
   * Serves the body and the footer alike. Mind the case of the keys: `next` steps to the
   * neighbouring item, `Next` leaves for the basket.
   */
  onItemPageLabelTap = async ({ key }: KeyTap): Promise<void> => {
    const { keypad } = this.screen;
    if (key === 'next' || key === 'previous') this.#step(key === 'next' ? 1 : -1);
    if (key === 'HavePro') this.screen.pages.proDetails.showProDetails(this.line);
    if (key === 'Next') await this.screen.pages.basket.showBasket();
    // Keys that are no values, such as `previous` or `HavePro`, are not in `fields`, so no field
    // is found and the keypad stays shut. For a value, the keypad opens on the name of the field
    // found, which for weighed goods is the one in pieces.
    const field = this.#fieldOf(fields.get(key));
    if (field) await keypad.show(this.line, field.fieldName);
  };

  /**
   * Left to the page of items, so that a scan is handled here by the same code as there.
   */
  readBarcode = (scan: string): unknown => this.screen.pages.items.readBarcode(scan);

  view(): TemplateResult {
    const { line, screen } = this;
    return html`
      <div class="body" ${label({ tap: this.onItemPageLabelTap, turn: (by) => this.#step(by) })}>
        ${itemHead(screen, line)}
        ${rows.map((row) => this.#row(row))}
        ${
          promotionsOn(screen, line).length > 0
            ? html`<button class="row" key="HavePro">
                <span class="name">${this.text(texts.promotion)}</span>${icon('next', 'end')}
              </button>`
            : nothing
        }
      </div>
      <footer class="foot" ${label({ tap: this.onItemPageLabelTap })}>
        <div class="figure"><span>${this.text(texts.ofItem)}</span>${screen.utils.money(line.OrderItemTotalVal)}</div>
        <div class="acts">
          ${stepKeys(screen)}
          <button class="btn main" key="Next">${this.text(texts.basket)}</button>
        </div>
      </footer>`;
  }

  #row([name, ...values]: (typeof rows)[number]): TemplateResult | typeof nothing {
    // Values that the keypad does not offer are left out. If the rate of a discount can be entered
    // but not its amount, one chip is shown; if neither can, the row disappears.
    const offered = values.filter(([, field]) => this.#fieldOf(field));
    if (offered.length === 0) return nothing;
    // The name takes its id from the first chip that is shown, as `ofItemDiscountPer`. Each chip
    // is labelled by that name and by itself, so a screen reader says what the bare number belongs
    // to.
    return html`<div class="row">
      <span class="name" id=${`of${offered[0]![0]}`}>${this.text(name)}</span>
      <span class="end acts">
        ${offered.map(
          ([key, , show]) =>
            html`<button class="chip" key=${key} id=${key}
              aria-labelledby=${`of${offered[0]![0]} ${key}`}>${show(this.screen, this.line)}</button>`,
        )}
      </span>
    </div>`;
  }
}

/** The promotions that the item takes part in. */
export class ProDetailsPage extends VoucherPage {
  /**
   * Separate from the line of `OrderItemPage`, which hands its own over when the promotions are
   * opened.
   */
  line!: Line;

  override titlebar(): Titlebar {
    return { title: texts.proDetails, subtitle: this.screen.lan(this.line, 'ItemName') };
  }

  showProDetails(line: Line): void {
    // Has to be set before `show`, as both the title bar and the list read it.
    this.line = line;
    this.screen.show('proDetails');
  }

  view(): TemplateResult {
    const { screen } = this;
    // Asks `promotionsOn` again, the same call that decides whether the item page has a button
    // leading here. The longer description appears only where it says something other than the
    // name.
    return html`<div class="body">
      ${list({
        rows: promotionsOn(screen, this.line),
        row: (promotion) => {
          const name = screen.lan(promotion, 'ProDesc');
          const about = screen.lan(promotion, 'ProFullDesc');
          return html`<div class="row">
            <span class="name">${name}${about && about !== name ? html`<small>${about}</small>` : ''}</span>
            <span class="meta"><span>${this.text(texts.until)} ${toDMYString(promotion.ProActiveToDate ?? null)}</span></span>
          </div>`;
        },
        key: ({ ProID }) => ProID,
        blank: blank('gift', this.text(texts.noPromotions)),
      })}
    </div>`;
  }
}
