/** The basket of an order: what was chosen so far, before promotions change it. */
import { html, nothing, type TemplateResult } from 'lit';
import type { Text } from '../../base/translations.ts';
import type { Titlebar } from '../../core/screens/screen.ts';
import { addItemUnitQty, type UnitTotals, unitTotalsText } from '../../core/utils/units.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { list, type RecordTap } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank, fact } from '../../kit/parts.ts';
import type { Line } from '../model/lines.ts';
import { paidAndFreeView, totalView } from '../voucher/list/lineView.ts';
import { VoucherPage } from '../voucher/VoucherPage.ts';
import type { VoucherScreen } from '../voucher/VoucherScreen.ts';
import { goOn } from '../voucher/wayToSummary.ts';
import texts from './texts.ts';

declare global {
  interface VoucherPages {
    basket: BasketPage;
  }
}

/**
 * Keeps no state of its own: lines, totals and the open keypad are read from the screen at each
 * drawing, so the basket follows whatever changes the voucher.
 */
export class BasketPage extends VoucherPage {
  override titlebar(): Titlebar {
    return { title: texts.basket };
  }

  /** Leads here from the items, once what is being typed has been accepted: it belongs into the basket. */
  async showBasket(): Promise<void> {
    const { keypad } = this.screen;
    // What is being typed may be refused. Then the keypad stays open on its line and the page does
    // not change, so this has to come before closing and leading on.
    if (!(await keypad.leave())) return;
    keypad.close();
    await this.screen.lead('basket');
  }

  onBasketListItemTap = ({ record }: RecordTap<Line>): unknown => this.screen.keypad.show(record);

  /**
   * An arrow function in a field, as it is handed to `label` and would lose `this` as a plain
   * method.
   */
  onBasketConfirmButtonTap = async ({ key }: KeyTap): Promise<void> => {
    if (key !== 'Next') return;
    const { core, tolka, voucher } = this.screen;
    // A line that has a bonus but no ordered quantity does not count here. It still enables the
    // button, so the message is what stops such an order, unless `AllowZeroValueOrders` is 1.
    const isOrdered = voucher.filled.some(({ OrderItemQty }) => OrderItemQty > 0);
    if (!isOrdered && tolka.getSetting('AllowZeroValueOrders', 0) !== 1)
      await core.showMessage('ChooseItems');
    else await goOn(this.screen);
  };

  view(): TemplateResult {
    const { keypad, voucher } = this.screen;
    const { TotalBonusUnitQty, TotalItemUnitQty } = unitQuantities(voucher.filled);
    // A total of "0" gets no entry at all, so an order without free goods shows no line for them.
    const counted = (name: Text, quantity: string) =>
      quantity === '0' ? nothing : fact(this.text(name), this.#inUnits(quantity));
    return html`
      <div class="body">
        ${list({
          rows: voucher.filled,
          row: (line) => this.#row(line),
          key: ({ ItemID }) => ItemID,
          seek: keypad.seek,
          tap: this.onBasketListItemTap,
          blank: blank('basket', this.text(texts.emptyBasket), this.text(texts.emptyBasketHint)),
        })}
      </div>
      <footer class="foot" ${label({ tap: this.onBasketConfirmButtonTap })}>
        <dl class="facts">
          ${counted(texts.quantity, TotalItemUnitQty)}${counted(texts.free, TotalBonusUnitQty)}
        </dl>
        <div class="acts">
          <div class="figure"><span>${this.text(texts.total)}</span>${totalView(this.screen)}</div>
          <button class="btn main" key="Next" ?disabled=${voucher.filled.length === 0}>${this.text(texts.next)}</button>
        </div>
      </footer>`;
  }

  /** Each count with its unit where the items have the same ones, as "6 ct 3 pk". */
  #inUnits(quantity: string): unknown {
    const { utils, voucher } = this.screen;
    // Turned round so that place 0 is the last part of the text, the end from which `splitUnits`
    // is read too. Items with fewer units than others thus still line up: "6:3" becomes 3, 6.
    const counts = quantity.split(':').reverse();
    const names = voucher.filled.map((line) => utils.splitUnits(line).map(({ short }) => short));
    // The different unit names found at each place. An item that has no unit there adds nothing.
    const units = counts.map((_, place) => [...new Set(names.flatMap((of) => of[place] ?? []))]);
    // Each place needs exactly one name. With cartons on one item and packs on another at the same
    // place, or no name at all, the bare "2:5" is shown.
    if (units.some(({ length }) => length !== 1)) return num(quantity);
    // Zero counts are dropped, so "2:0" reads "2 ct". The second turn puts the units back in their
    // first order.
    return counts
      .map((count, place) => (count === '0' ? nothing : html`${num(count, units[place]![0])} `))
      .reverse();
  }

  #row(line: Line): TemplateResult {
    const { screen } = this;
    // Compared by identity: the row is marked while the keypad stands on this very line object.
    return html`<button class="row ${line === screen.keypad.itemRecord ? 'on' : ''}" key="line">
      <span class="name">${screen.lan(line, 'ItemName')}</span>
      <span class="end">${screen.utils.money(line.OrderItemTotalVal)}</span>
      <span class="meta">${paidAndFreeView(screen, line)}</span>
    </button>`;
  }
}

/** The way to the basket in the title bar, with the number of its lines. */
export const basketTitlebar = ({ voucher }: VoucherScreen): Titlebar => ({
  option2: 'basket',
  icons: { basket: 'basket' },
  badges: { basket: voucher.totals.OrderCount || undefined },
});

/** The text for all units of each quantity. */
const quantities = {
  TotalItemUnitQty: 'OrderItemQty',
  TotalBonusUnitQty: 'OrderBonusQty',
  TotalProUnitQty: 'OrderProQty',
} as const satisfies Record<string, keyof Line>;

type UnitQuantities = Record<keyof typeof quantities, string>;

/** Adds up the units of different items as they are: 2:5 may be two cartons of water and five packs of rice. */
export function unitQuantities(lines: readonly Line[]): UnitQuantities {
  const texts = Object.entries(quantities).map(([name, field]) => {
    // `addItemUnitQty` adds into this array, so each field needs a fresh one. With a shared one
    // the bonus would be added on top of what is paid for.
    const totals: UnitTotals = [0, 0, 0, 0];
    for (const line of lines) addItemUnitQty(line, totals, field);
    return [name, unitTotalsText(totals, ':')];
  });
  // `fromEntries` forgets which keys it was given. The cast holds because the names come from
  // `quantities` itself.
  return Object.fromEntries(texts) as UnitQuantities;
}
