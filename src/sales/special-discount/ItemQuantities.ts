/** Quantities of items, typed or counted up and down: of those that cover a promotion, and of those that get a discount. */
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { normalPack } from '../../core/utils/units.ts';
import type { RecordTap } from '../../kit/list.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { Answer } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import type { CountedItem } from './CountedItem.ts';
import { listed } from './GrantPage.ts';
import texts from './texts.ts';

const sellingUnit = (item: CountedItem): number => normalPack(item, item.DefaultSalesUnit);

export class ItemQuantities {
  readonly keypad: UnitQuantity<CountedItem>;
  #screen: ScreenController;

  constructor(screen: ScreenController, shown: () => readonly CountedItem[]) {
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
    },
  };

  onItemListItemTap = async ({
    key,
    record,
  }: Pick<RecordTap<CountedItem>, 'key' | 'record'>): Promise<void> => {
    await this.#keys[key]?.(record);
  };

  #confirm = (item: CountedItem, quantity: number): Answer => {
    const { tolka, utils } = this.#screen;
    if (!utils.checkEnforceMinUnitPolicy(item, quantity))
      return this.#screen.refuse('EnforceMinUnit', this.#screen.lan(item, 'ItemName'));
    if (quantity > tolka.getSetting('MaxQuantity', Number.POSITIVE_INFINITY))
      return this.#screen.refuse('MaxQuantity');
    item.ItemQty = quantity;
    return true;
  };
}
