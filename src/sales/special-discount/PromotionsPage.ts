/** Better variants of promotions. What they cost the company is covered by other items that the customer buys. */
import { sumOf } from '../../base/arrays.ts';
import { exact } from '../../core/utils/numbers.ts';
import type { RecordTap } from '../../kit/list.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { Answer } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { CountedItem } from './CountedItem.ts';
import { GrantPage, listed, type Refused } from './GrantPage.ts';
import { ItemQuantities } from './ItemQuantities.ts';
import type { Grant } from './rows.ts';
import type { SpecialPromotion } from './SpecialPromotion.ts';
import texts from './texts.ts';

export class PromotionsPage extends GrantPage {
  promotions: readonly SpecialPromotion[] = [];
  /**
   * The function is called anew for each use, so the keypad of the items sees just those under
   * promotions that are open at that moment.
   */
  readonly quantities = new ItemQuantities(this.screen, () =>
    this.promotionRows.filter((row) => row instanceof CountedItem),
  );
  readonly keypad = new UnitQuantity<SpecialPromotion>(this.screen, {
    itemStore: listed(() => this.promotions),
    title: ({ specialProData }) => this.screen.lan(specialProData, 'ProDesc'),
    fieldList: [
      {
        fieldName: 'ProQty',
        fieldType: 'int',
        title: texts.pieces,
        confirm: (row, quantity) => this.#confirm(row, quantity),
      },
    ],
  });
  /** The costs are worked out one after the other. */
  #reckoning: Promise<unknown> = Promise.resolve();

  /** Promotions, each followed by its items where they are opened. */
  get promotionRows(): readonly (SpecialPromotion | CountedItem)[] {
    // With promotions A (open, items x and y) and B (closed) the rows are A, x, y, B.
    return this.promotions.flatMap((one) => (one.IsExpand ? [one, ...one.proItemsList] : [one]));
  }
  get TotalProCost(): number {
    return exact(sumOf(this.promotions, ({ ProCost }) => ProCost));
  }
  get TotalProCoveredVal(): number {
    return exact(sumOf(this.promotions, ({ CoveringPoint }) => CoveringPoint));
  }

  #keys: Record<string, (row: SpecialPromotion) => unknown> = {
    SelectSpecialPro: (row) => this.#chooseVariant(row),
    SelectProItem: async (row) => {
      // Opening needs a quantity, but an open row can be closed even after its quantity went back
      // to 0.
      if (row.ProQty > 0 || row.IsExpand) row.IsExpand = !row.IsExpand;
      else await this.screen.core.showMessage('EnterQty');
    },
    ProQty: (row) => this.keypad.show(row),
    PromotionQtyAdd: (row) => this.#confirm(row, row.ProQty + 1),
    PromotionQtyMinus: (row) => row.ProQty > 0 && this.#confirm(row, row.ProQty - 1),
  };

  onPromotionListItemTap = async ({
    key,
    record,
  }: Pick<RecordTap<SpecialPromotion | CountedItem>, 'key' | 'record'>): Promise<void> => {
    // Both kinds of row share one list, so the class of the record decides which table of keys
    // applies. A key that is in neither does nothing.
    if (record instanceof CountedItem) await this.quantities.onItemListItemTap({ key, record });
    else await this.#keys[key]?.(record);
  };

  async #chooseVariant(row: SpecialPromotion): Promise<void> {
    const chosen = await this.screen.tolka.showSearchableMenuList({
      rows: row.specialProList,
      value: row.specialProData.SpecialDiscountPromotionID,
      valueField: 'SpecialDiscountPromotionID',
      displayField: 'ProDesc',
      title: 'selectPromotionMessage',
    });
    if (!chosen) return;
    row.specialProData = chosen;
    // The cost belongs to the variant, so the old one no longer holds after a new choice, even at
    // the same quantity.
    this.#reckon(row);
  }

  #confirm(row: SpecialPromotion, quantity: number): Answer {
    row.ProQty = quantity;
    this.#reckon(row);
    return true;
  }

  /** The cost follows in a moment: nobody has to wait for it while he types. */
  #reckon(row: SpecialPromotion): void {
    // Swallows the failure of an earlier reckoning, as otherwise one rejected promise would keep
    // all later ones from running.
    const before = this.#reckoning.catch(() => undefined);
    // Each reckoning starts after the one before has ended, so a slow, older result cannot
    // overwrite a newer cost.
    this.#reckoning = before.then(async () => {
      // Read before the wait, because the user may type another quantity meanwhile; reckonedQty
      // then tells to which quantity the cost belongs.
      const { ProQty } = row;
      const found = await this.screen.costOf(row);
      // A failed reckoning leaves a cost of 0, which grant() refuses for a promotion with a
      // quantity.
      row.ProCost = found.ok ? found.cost : 0;
      row.reckonedQty = ProQty;
      if (!found.ok) await this.screen.core.showMessage(found.message, found.params);
    });
    this.screen.run(() => this.#reckoning);
  }
  /**
   * The end of the queue at the time of the call. The controller awaits it before grant(), which
   * would otherwise judge by costs of earlier entries.
   */
  get reckoned(): Promise<unknown> {
    return this.#reckoning;
  }

  get isModified(): boolean {
    return this.promotions.some(({ isModified }) => isModified);
  }
  reset(): void {
    for (const promotion of this.promotions) promotion.reset();
  }
  nameOf(): string {
    const { screen } = this;
    const granted = this.promotions.filter(({ ProQty }) => ProQty > 0);
    return screen.utils.series(granted.map(({ specialProData }) => screen.lan(specialProData, 'ProDesc')));
  }
  grant(): Grant | Refused {
    const granted = this.promotions.filter(({ ProQty }) => ProQty > 0);
    // Checked before the totals, since one promotion without cost would go unnoticed in a sum.
    // With nothing granted this finds nothing, and the next check refuses.
    const worthless = granted.find(({ ProCost }) => ProCost <= 0);
    if (worthless) return ['ZeroProCostNotAllowed', this.screen.lan(worthless.standard, 'ProDesc')];
    if (granted.length === 0) return ['invalidConfirm'];
    // Compares totals over the whole page, not promotion by promotion; covering the cost exactly
    // is enough.
    if (this.TotalProCost > this.TotalProCoveredVal) return ['lessThanPromotionscost'];
    return { type: 1, promotions: granted };
  }
}
