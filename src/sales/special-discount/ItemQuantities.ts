/** Items with quantities, typed or counted up and down: those that cover a promotion, and those that get a discount. */
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { normalPack } from '../../core/utils/units.ts';
import type { Item } from '../../data/tables/items.ts';
import { isNotTooMuch, isWholePack } from '../../documents/itemChecks.ts';
import type { RecordTap } from '../../kit/list.ts';
import { agree } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { Answer } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import type { Line } from '../model/lines.ts';
import texts from './texts.ts';

/**
 * An item with a quantity, of whose value a share counts: it covers the cost of a promotion, or is the discount on the item. The keypad
 * finds the units of the item beside its quantity.
 */
export interface CountedItem extends Item {}
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the constructor copies them
export class CountedItem {
  readonly ItemPriceUnit1: number;
  readonly rate: number;
  ItemQty = 0;
  readonly #toMoney: (value: number) => number;

  constructor(line: Line, rate: number, toMoney: (value: number) => number) {
    Object.assign(this, line);
    this.ItemPriceUnit1 = line.InvoiceItemPriceUnit1;
    this.rate = rate;
    this.#toMoney = toMoney;
  }

  get ItemTotalValue(): number {
    return this.#toMoney(this.ItemQty * this.ItemPriceUnit1);
  }
  get rateValue(): number {
    return this.#toMoney(this.ItemTotalValue * this.rate);
  }
}

/** The pieces by which plus and minus change a quantity. */
const sellingUnit = (item: CountedItem): number => normalPack(item, item.DefaultSalesUnit);

interface CountingScreen extends ScreenController {
  /** Told of each change. */
  onEntered(): void;
}

/** The quantities of the items that a page shows: their keypad, and their keys in the list. */
export class ItemQuantities {
  readonly keypad: UnitQuantity<CountedItem>;
  #screen: CountingScreen;

  constructor(screen: CountingScreen, shown: () => readonly CountedItem[]) {
    this.#screen = screen;
    this.keypad = new UnitQuantity(screen, {
      itemStore: listed(shown),
      fieldList: [
        {
          fieldName: 'ItemQty',
          fieldType: 'unitQty',
          title: texts.quantity,
          focusUnitFieldName: 'DefaultSalesUnit',
          confirm: this.#confirm,
        },
      ],
    });
  }

  #keys: Record<string, (item: CountedItem) => unknown> = {
    ItemQty: (item) => this.keypad.show(item),
    ItemQtyAdd: (item) => this.#confirm(item, item.ItemQty + sellingUnit(item)),
    ItemQtyMinus: (item) => {
      item.ItemQty = Math.max(0, item.ItemQty - sellingUnit(item));
      this.#screen.onEntered();
    },
  };

  onItemListItemTap = async ({
    key,
    record,
  }: Pick<RecordTap<CountedItem>, 'key' | 'record'>): Promise<void> => {
    await this.#keys[key]?.(record);
  };

  #confirm = async (line: CountedItem, value: number): Promise<Answer> => {
    const { app } = this.#screen;
    if (!(await agree([isWholePack, isNotTooMuch], { app, line, value }, new UserAsker(app)))) return false;
    line.ItemQty = value;
    this.#screen.onEntered();
    return true;
  };
}

/** The store of a keypad, which goes from row to row through what is listed now. */
export const listed = <Row>(rows: () => readonly Row[]): { readonly rows: readonly Row[] } => ({
  get rows() {
    return rows();
  },
});
