/** The pages of the special discounts: better variants of promotions, a discount on an invoice, discounts on items. */
import { sumOf } from '../../base/arrays.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { exact } from '../../core/utils/numbers.ts';
import type { CustomerSpecialDiscount, DiscountBudget } from '../../data/tables/specialDiscounts.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { Answer } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { CountedItem, ItemQuantities, listed } from './ItemQuantities.ts';
import type { SpecialPromotion, VariantCost } from './SpecialPromotion.ts';
import type { Grant } from './saveSpecialDiscount.ts';
import texts from './texts.ts';

/** The message that tells why nothing can be granted. */
export type Refused = readonly [message: string, ...params: string[]];

/** What the pages need of their screen. */
interface GrantScreen extends ScreenController {
  /** How much the customer may get. */
  readonly customerSpecialDiscInfo: CustomerSpecialDiscount;
  /** The cost of a variant: what it gives beyond its promotion. */
  calculatePromotion(row: SpecialPromotion): Promise<VariantCost>;
  /** Told of each change. */
  onEntered(): void;
}

/** Quantities by the numbers of their items. */
type KeptItems = readonly (readonly [ItemID: number, ItemQty: number])[];
const keptItems = (items: readonly CountedItem[]): KeptItems =>
  items.filter(({ ItemQty }) => ItemQty > 0).map(({ ItemID, ItemQty }) => [ItemID, ItemQty]);
function restoreItems(items: readonly CountedItem[], kept: KeptItems): void {
  const quantities = new Map(kept);
  for (const item of items) item.ItemQty = quantities.get(item.ItemID) ?? 0;
}

/** What the pages have in common. Each grants one kind of discount. */
export abstract class GrantPage<Kept = unknown> {
  readonly screen: GrantScreen;

  constructor(screen: GrantScreen) {
    this.screen = screen;
  }

  /** Whether something was entered that would be lost. */
  abstract get isModified(): boolean;
  abstract reset(): void;
  /** What outlives a killed app, as plain data. What the company offers no more is left out when it comes back. */
  abstract get kept(): Kept;
  abstract restore(kept: Kept): void;
  /** What is to be saved, or why it cannot be. */
  abstract grant(): Grant | Refused;
  /** What is to be saved, in a few words. */
  abstract nameOf(): string;
}

/** Better variants of promotions. What they cost the company is covered by other items that the customer buys. */
interface KeptPromotion {
  ProID: number;
  /** The variant that he gets. */
  variant: number;
  ProQty: number;
  IsExpand: boolean;
  items: KeptItems;
}

export class PromotionsPage extends GrantPage<readonly KeptPromotion[]> {
  promotions: readonly SpecialPromotion[] = [];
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
  /** The work on the costs, one after the other. */
  #reckoning: Promise<unknown> = Promise.resolve();

  /** Promotions, each followed by its items where they are opened. */
  get promotionRows(): readonly (SpecialPromotion | CountedItem)[] {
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
    this.#reckon(row);
    this.screen.onEntered();
  }

  #confirm(row: SpecialPromotion, quantity: number): Answer {
    row.ProQty = quantity;
    this.#reckon(row);
    this.screen.onEntered();
    return true;
  }

  /** Works out what a row costs. That follows in a moment: nobody has to wait for it while he types. */
  #reckon(row: SpecialPromotion): void {
    const before = this.#reckoning.catch(() => undefined);
    this.#reckoning = before.then(async () => {
      const { ProQty } = row;
      const found = await this.screen.calculatePromotion(row);
      row.ProCost = found.ok ? found.cost : 0;
      row.reckonedQty = ProQty;
      if (!found.ok) await this.screen.core.showMessage(found.message, found.params);
    });
    this.screen.run(() => this.#reckoning);
  }
  get reckoned(): Promise<unknown> {
    return this.#reckoning;
  }

  get isModified(): boolean {
    return this.promotions.some(({ isModified }) => isModified);
  }
  reset(): void {
    for (const promotion of this.promotions) promotion.reset();
  }
  get kept(): readonly KeptPromotion[] {
    return this.promotions
      .filter(({ isModified }) => isModified)
      .map(({ IsExpand, ProQty, proItemsList, specialProData, standard }) => ({
        ProID: standard.ProID,
        variant: specialProData.SpecialDiscountPromotionID,
        ProQty,
        IsExpand,
        items: keptItems(proItemsList),
      }));
  }
  restore(kept: readonly KeptPromotion[]): void {
    for (const { IsExpand, items, ProID, ProQty, variant } of kept) {
      const row = this.promotions.find(({ standard }) => standard.ProID === ProID);
      const specialProData = row?.specialProList.find((one) => one.SpecialDiscountPromotionID === variant);
      if (!row || !specialProData) continue;
      Object.assign(row, { specialProData, ProQty, IsExpand });
      restoreItems(row.proItemsList, items);
      this.#reckon(row);
    }
  }
  nameOf(): string {
    const { screen } = this;
    const granted = this.promotions.filter(({ ProQty }) => ProQty > 0);
    return screen.utils.series(granted.map(({ specialProData }) => screen.lan(specialProData, 'ProDesc')));
  }
  grant(): Grant | Refused {
    const granted = this.promotions.filter(({ ProQty }) => ProQty > 0);
    const worthless = granted.find(({ ProCost }) => ProCost <= 0);
    if (worthless) return ['ZeroProCostNotAllowed', this.screen.lan(worthless.standard, 'ProDesc')];
    if (granted.length === 0) return ['invalidConfirm'];
    if (this.TotalProCost > this.TotalProCoveredVal) return ['lessThanPromotionscost'];
    return { type: 1, promotions: granted };
  }
}

const NO_DISCOUNT = { SpecialDiscountInvoiceDiscountPer: 0, SpecialDiscountInvoiceDiscountVal: 0 };
type InvoiceDiscount = typeof NO_DISCOUNT;

/** A discount on one invoice, out of a budget. */
export class InvoicePage extends GrantPage<InvoiceDiscount> {
  /** The budgets that run; the first is drawn on. */
  budgets: readonly DiscountBudget[] = [];
  readonly specialDiscountInvoiceData: InvoiceDiscount = { ...NO_DISCOUNT };

  readonly keypad = new UnitQuantity<InvoiceDiscount>(this.screen, {
    title: () => this.screen.text('invoiceDiscount'),
    fieldList: [
      {
        fieldName: 'SpecialDiscountInvoiceDiscountPer',
        fieldType: 'percent',
        title: texts.percent,
        confirm: (_, rate) =>
          this.#take('SpecialDiscountInvoiceDiscountPer', rate, (most) =>
            this.screen.utils.percentText(most),
          ),
      },
      {
        fieldName: 'SpecialDiscountInvoiceDiscountVal',
        fieldType: 'money',
        title: texts.amount,
        confirm: (_, value) =>
          this.#take('SpecialDiscountInvoiceDiscountVal', value, (most) => this.screen.utils.moneyText(most)),
      },
    ],
  });

  /** Takes a rate or an amount, up to what the customer may get. */
  #take(field: keyof InvoiceDiscount, value: number, text: (most: number) => string): Answer {
    const most = this.screen.customerSpecialDiscInfo[field];
    if (value > most) return this.screen.refuse('ExceedVal', text(most));
    this.specialDiscountInvoiceData[field] = value;
    this.screen.onEntered();
    return true;
  }

  onInvoiceLabelTap = async ({ key }: Pick<KeyTap, 'key'>): Promise<void> => {
    if (key in NO_DISCOUNT)
      await this.keypad.show(this.specialDiscountInvoiceData, key as keyof InvoiceDiscount);
  };

  get isModified(): boolean {
    const { SpecialDiscountInvoiceDiscountPer: rate, SpecialDiscountInvoiceDiscountVal: value } =
      this.specialDiscountInvoiceData;
    return value !== 0 || rate !== this.screen.customerSpecialDiscInfo.SpecialDiscountInvoiceDiscountPer;
  }
  reset(): void {
    const { SpecialDiscountInvoiceDiscountPer } = this.screen.customerSpecialDiscInfo;
    Object.assign(this.specialDiscountInvoiceData, NO_DISCOUNT, { SpecialDiscountInvoiceDiscountPer });
  }
  get kept(): InvoiceDiscount {
    return this.specialDiscountInvoiceData;
  }
  /** The customer may get less by now. */
  restore(kept: InvoiceDiscount): void {
    for (const field of Object.keys(NO_DISCOUNT) as (keyof InvoiceDiscount)[])
      if (kept[field] <= this.screen.customerSpecialDiscInfo[field])
        this.specialDiscountInvoiceData[field] = kept[field];
  }
  nameOf(): string {
    return this.screen.utils.amountText(this.specialDiscountInvoiceData.SpecialDiscountInvoiceDiscountVal);
  }
  grant(): Grant | Refused {
    const [budget] = this.budgets;
    const { SpecialDiscountInvoiceDiscountPer: rate, SpecialDiscountInvoiceDiscountVal: value } =
      this.specialDiscountInvoiceData;
    if (!budget) return ['SelectBudget'];
    if (value === 0) return ['WrongDiscVal'];
    if (exact(budget.DiscountBudget - budget.IssuedDiscount - value) < 0) return ['WrongRemBudget'];
    return { type: 2, budget, rate, value };
  }
}

/** Discounts on items, each at the rate that the customer may get. */
export class ItemsPage extends GrantPage<KeptItems> {
  items: readonly CountedItem[] = [];
  readonly quantities = new ItemQuantities(this.screen, () => this.items);

  get ItemDiscTotal(): number {
    return exact(sumOf(this.items, ({ rateValue }) => rateValue));
  }
  get ItemMinInvVal(): number {
    return exact(sumOf(this.items, (item) => this.#minInvoiceOf(item)));
  }

  /** The value of an invoice on which the discount of an item stays within the share that the customer may get. */
  #minInvoiceOf = ({ rateValue }: CountedItem): number => {
    const { SpecialDiscountItemDiscountPer: share } = this.screen.customerSpecialDiscInfo;
    return share ? this.screen.utils.toMoney(rateValue / share) : 0;
  };

  get isModified(): boolean {
    return this.items.some(({ ItemQty }) => ItemQty > 0);
  }
  reset(): void {
    for (const item of this.items) item.ItemQty = 0;
  }
  get kept(): KeptItems {
    return keptItems(this.items);
  }
  restore(kept: KeptItems): void {
    restoreItems(this.items, kept);
  }
  nameOf(): string {
    return this.screen.utils.amountText(this.ItemDiscTotal);
  }
  grant(): Grant | Refused {
    return this.items.length === 0
      ? ['invalidConfirm']
      : { type: 3, items: this.items, minInvoiceOf: this.#minInvoiceOf };
  }
}
