/**
 * Special discounts for the visited customer, of three kinds with a page each: a better variant of a promotion, a discount on an
 * invoice out of a budget, discounts on items. One of them is saved at a time.
 */
import { toTolkaString } from '../../base/dates.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { exact } from '../../core/utils/numbers.ts';
import { normalPack } from '../../core/utils/units.ts';
import type { CustomerSpecialDiscount, DiscountBudget } from '../../data/tables/specialDiscounts.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import type { Answer } from '../../ui/unit-quantity/fields.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import '../model/entries/messages.ts';
import { kindOf } from '../model/kinds.ts';
import { openVoucher } from '../model/openVoucher.ts';
import type { Voucher } from '../model/Voucher.ts';
import { getBudgets } from '../promotions/budgets.ts';
import type { CustomerPromotions } from '../promotions/CustomerPromotions.ts';
import { isOnOffer } from '../promotions/engine/eligible.ts';
import { CountedItem } from './CountedItem.ts';
import { readOffers } from './queries.ts';
import type { Grant } from './rows.ts';
import { SpecialPromotion } from './SpecialPromotion.ts';
import { saveSpecialDiscount } from './saveSpecialDiscount.ts';
import texts from './texts.ts';
import { calculatePromotion } from './variantCost.ts';

export const PAGES = ['Promotion', 'Invoice', 'Item'] as const;
export type DiscountPage = (typeof PAGES)[number];

type Offers = Awaited<ReturnType<typeof readOffers>>;

export class SpecialDiscountController extends ScreenController {
  current: DiscountPage = 'Promotion';
  customerSpecialDiscInfo!: CustomerSpecialDiscount;
  promotions: readonly SpecialPromotion[] = [];
  items: readonly CountedItem[] = [];
  /** Those that run; the first is drawn on. */
  budgets: readonly DiscountBudget[] = [];
  readonly specialDiscountInvoiceData = {
    SpecialDiscountInvoiceDiscountPer: 0,
    SpecialDiscountInvoiceDiscountVal: 0,
  };

  /** What things cost the customer. Nothing on it is sold. */
  #prices!: Voucher;
  #earned!: CustomerPromotions;
  /** The costs are worked out one after the other. */
  #reckoning: Promise<unknown> = Promise.resolve();
  /** One discount is saved on this screen, however often it is confirmed. */
  readonly #guid = crypto.randomUUID();

  readonly promotionKeypad = new UnitQuantity<SpecialPromotion>(this, {
    itemStore: this.#shown(() => this.promotions),
    title: ({ specialProData }) => this.lan(specialProData, 'ProDesc'),
    fieldList: [
      { fieldName: 'ProQty', fieldType: 'int', title: texts.pieces, confirm: this.confirmPromotionQty },
    ],
  });
  readonly itemKeypad = new UnitQuantity<CountedItem>(this, {
    itemStore: this.#shown(() => this.shownItems),
    fieldList: [
      {
        fieldName: 'ItemQty',
        fieldType: 'unitQty',
        title: texts.quantity,
        focusUnitFieldName: 'DefaultSalesUnit',
        confirm: this.confirmItemQty,
      },
    ],
  });
  readonly invoiceKeypad = new UnitQuantity<typeof this.specialDiscountInvoiceData>(this, {
    title: () => this.text('invoiceDiscount'),
    fieldList: [
      {
        fieldName: 'SpecialDiscountInvoiceDiscountPer',
        fieldType: 'percent',
        title: texts.percent,
        confirm: this.confirmInvoiceDiscountPer,
      },
      {
        fieldName: 'SpecialDiscountInvoiceDiscountVal',
        fieldType: 'money',
        title: texts.amount,
        confirm: this.confirmInvoiceDiscountVal,
      },
    ],
  });

  #shown<Row>(rows: () => readonly Row[]): { readonly rows: readonly Row[] } {
    return {
      get rows() {
        return rows();
      },
    };
  }

  async initPanel() {
    const { app, core, data } = this;
    const customerId = core.getIntSetting('VisitCustomerID', 0);
    const now = toTolkaString(this.now());
    const opened = await core.busy('LoadingItem', async () => {
      const voucher = await openVoucher(app, kindOf('I'), customerId);
      this.#earned = await app.promotion.initPromotion(customerId);
      const offers = await data.transaction((tx) => readOffers(tx, customerId));
      this.budgets = await data.transaction((tx) => getBudgets(tx, now));
      return voucher && { ...voucher, offers };
    });
    if (!opened) return this.refuse('notAtCustomer');
    this.#prices = opened.voucher;
    this.#take(opened.offers, now);
    return true;
  }

  /** Offers only what this customer can buy now. */
  #take(offers: Offers, now: string): void {
    this.customerSpecialDiscInfo = offers.customerSpecialDiscInfo;
    const toMoney = (value: number) => this.utils.toMoney(value);
    const counted = (ItemID: number, rate: number): CountedItem[] => {
      const line = this.#prices.line(ItemID);
      return line && line.InvoiceItemPriceUnit1 > 0 ? [new CountedItem(line, rate, toMoney)] : [];
    };
    this.promotions = this.#earned.promotionList
      .filter((promotion) => isOnOffer(promotion, 'INVOICE', now))
      .flatMap((standard) => {
        const of = ({ PromotionID }: { PromotionID: number }) => PromotionID === standard.ProID;
        const [first, ...others] = offers.variants.filter(of);
        const items = offers.coveringItems.filter(of);
        const covering = items.flatMap((one) => counted(one.ItemID, one.PromotionCostCoveredPer));
        return first ? [new SpecialPromotion(standard, [first, ...others], covering)] : [];
      });
    this.items = offers.discountedItems.flatMap((one) => counted(one.ItemID, one.ItemDiscounPer));
    this.#resets.Invoice();
  }

  // What is shown ---------------------------------------------------------------------------------------------------

  /** Promotions, each followed by its items where they are opened. */
  get promotionRows(): readonly (SpecialPromotion | CountedItem)[] {
    return this.promotions.flatMap((one) => (one.IsExpand ? [one, ...one.proItemsList] : [one]));
  }
  get shownItems(): readonly CountedItem[] {
    if (this.current === 'Item') return this.items;
    return this.promotionRows.filter((row) => row instanceof CountedItem);
  }

  get TotalProCost(): number {
    return exact(this.promotions.reduce((sum, { ProCost }) => sum + ProCost, 0));
  }
  get TotalProCoveredVal(): number {
    return exact(this.promotions.reduce((sum, { CoveringPoint }) => sum + CoveringPoint, 0));
  }
  get ItemDiscTotal(): number {
    return exact(this.items.reduce((sum, { rateValue }) => sum + rateValue, 0));
  }
  get ItemMinInvVal(): number {
    return exact(this.items.reduce((sum, item) => sum + this.#minInvoiceOf(item), 0));
  }

  /** On an invoice of this value the discount stays within the share that the customer may get. */
  #minInvoiceOf = ({ rateValue }: CountedItem): number => {
    const { SpecialDiscountItemDiscountPer: share } = this.customerSpecialDiscInfo;
    return share ? this.utils.toMoney(rateValue / share) : 0;
  };

  // The pages -------------------------------------------------------------------------------------------------------

  #isModified: Record<DiscountPage, () => boolean> = {
    Promotion: () => this.promotions.some(({ isModified }) => isModified),
    Invoice: () => {
      const { SpecialDiscountInvoiceDiscountPer: rate, SpecialDiscountInvoiceDiscountVal: value } =
        this.specialDiscountInvoiceData;
      return value !== 0 || rate !== this.customerSpecialDiscInfo.SpecialDiscountInvoiceDiscountPer;
    },
    Item: () => this.items.some(({ ItemQty }) => ItemQty > 0),
  };

  #resets: Record<DiscountPage, () => void> = {
    Promotion: () => {
      for (const promotion of this.promotions) promotion.reset();
    },
    Invoice: () => {
      const { SpecialDiscountInvoiceDiscountPer } = this.customerSpecialDiscInfo;
      Object.assign(this.specialDiscountInvoiceData, {
        SpecialDiscountInvoiceDiscountPer,
        SpecialDiscountInvoiceDiscountVal: 0,
      });
    },
    Item: () => {
      for (const item of this.items) item.ItemQty = 0;
    },
  };

  /** What was entered on a page is forgotten with it, once the user agrees. */
  async #mayLeave(question: 'cancelChanges' | 'cancelInvoice'): Promise<boolean> {
    const { current } = this;
    if (!this.#isModified[current]()) return true;
    if ((await this.core.showConfirmMessage(question)) !== true) return false;
    this.#resets[current]();
    return true;
  }

  async onBackButtonTap(): Promise<boolean> {
    return !(await this.#mayLeave('cancelInvoice'));
  }

  async onPageLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    const page = PAGES.find((one) => one === key);
    if (page && page !== this.current && (await this.#mayLeave('cancelChanges'))) this.current = page;
  }

  // Promotions ------------------------------------------------------------------------------------------------------

  #promotionKeys: Record<string, (row: SpecialPromotion) => unknown> = {
    SelectSpecialPro: (row) => this.#chooseVariant(row),
    SelectProItem: async (row) => {
      if (row.ProQty > 0 || row.IsExpand) row.IsExpand = !row.IsExpand;
      else await this.core.showMessage('EnterQty');
    },
    ProQty: (row) => this.promotionKeypad.show(row),
    PromotionQtyAdd: (row) => this.confirmPromotionQty(row, row.ProQty + 1),
    PromotionQtyMinus: (row) => row.ProQty > 0 && this.confirmPromotionQty(row, row.ProQty - 1),
  };

  async onPromotionListItemTap({
    key,
    record,
  }: Pick<RecordTap<SpecialPromotion | CountedItem>, 'key' | 'record'>) {
    if (record instanceof CountedItem) await this.onItemListItemTap({ key, record });
    else await this.#promotionKeys[key]?.(record);
  }

  async #chooseVariant(row: SpecialPromotion): Promise<void> {
    const chosen = await this.tolka.showSearchableMenuList({
      rows: row.specialProList,
      value: row.specialProData.SpecialDiscountPromotionID,
      valueField: 'SpecialDiscountPromotionID',
      displayField: 'ProDesc',
      title: 'selectPromotionMessage',
    });
    if (!chosen) return;
    row.specialProData = chosen;
    this.#reckon(row);
  }

  confirmPromotionQty(row: SpecialPromotion, quantity: number): Answer {
    row.ProQty = quantity;
    this.#reckon(row);
    return true;
  }

  /** The cost follows in a moment: nobody has to wait for it while he types. */
  #reckon(row: SpecialPromotion): void {
    const before = this.#reckoning.catch(() => undefined);
    this.#reckoning = before.then(async () => {
      const { ProQty: quantity, specialProData: variant, standard } = row;
      const found = await calculatePromotion(this.#earned, this.#prices, { standard, variant, quantity });
      row.ProCost = found.ok ? found.cost : 0;
      row.reckonedQty = quantity;
      if (!found.ok) await this.core.showMessage(found.message, found.params);
    });
    this.run(() => this.#reckoning);
  }

  // Items -----------------------------------------------------------------------------------------------------------

  #itemKeys: Record<string, (item: CountedItem) => unknown> = {
    ItemQty: (item) => this.itemKeypad.show(item),
    ItemQtyAdd: (item) => this.confirmItemQty(item, item.ItemQty + this.#sellingUnit(item)),
    ItemQtyMinus: (item) => {
      item.ItemQty = Math.max(0, item.ItemQty - this.#sellingUnit(item));
    },
  };

  #sellingUnit = (item: CountedItem): number => normalPack(item, item.DefaultSalesUnit);

  async onItemListItemTap({ key, record }: Pick<RecordTap<CountedItem>, 'key' | 'record'>): Promise<void> {
    await this.#itemKeys[key]?.(record);
  }

  confirmItemQty(item: CountedItem, quantity: number): Answer {
    const { tolka, utils } = this;
    if (!utils.checkEnforceMinUnitPolicy(item, quantity))
      return this.refuse('EnforceMinUnit', this.lan(item, 'ItemName'));
    if (quantity > tolka.getSetting('MaxQuantity', Number.POSITIVE_INFINITY))
      return this.refuse('MaxQuantity');
    item.ItemQty = quantity;
    return true;
  }

  // The invoice -----------------------------------------------------------------------------------------------------

  async onInvoiceLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    if (key === 'SpecialDiscountInvoiceDiscountPer' || key === 'SpecialDiscountInvoiceDiscountVal')
      await this.invoiceKeypad.show(this.specialDiscountInvoiceData, key);
  }

  confirmInvoiceDiscountPer(data: typeof this.specialDiscountInvoiceData, rate: number): Answer {
    const { SpecialDiscountInvoiceDiscountPer: most } = this.customerSpecialDiscInfo;
    if (rate > most) return this.refuse('ExceedVal', this.utils.percentText(most));
    data.SpecialDiscountInvoiceDiscountPer = rate;
    return true;
  }

  confirmInvoiceDiscountVal(data: typeof this.specialDiscountInvoiceData, value: number): Answer {
    const { SpecialDiscountInvoiceDiscountVal: most } = this.customerSpecialDiscInfo;
    if (value > most) return this.refuse('ExceedVal', this.utils.moneyText(most));
    data.SpecialDiscountInvoiceDiscountVal = value;
    return true;
  }

  // Saving ----------------------------------------------------------------------------------------------------------

  #grants: Record<DiscountPage, () => Grant | readonly [message: string, ...params: string[]]> = {
    Promotion: () => {
      const granted = this.promotions.filter(({ ProQty }) => ProQty > 0);
      const worthless = granted.find(({ ProCost }) => ProCost <= 0);
      if (worthless) return ['ZeroProCostNotAllowed', this.lan(worthless.standard, 'ProDesc')];
      if (granted.length === 0) return ['invalidConfirm'];
      if (this.TotalProCost > this.TotalProCoveredVal) return ['lessThanPromotionscost'];
      return { type: 1, promotions: granted };
    },
    Invoice: () => {
      const [budget] = this.budgets;
      const { SpecialDiscountInvoiceDiscountPer: rate, SpecialDiscountInvoiceDiscountVal: value } =
        this.specialDiscountInvoiceData;
      if (!budget) return ['SelectBudget'];
      if (value === 0) return ['WrongDiscVal'];
      if (exact(budget.DiscountBudget - budget.IssuedDiscount - value) < 0) return ['WrongRemBudget'];
      return { type: 2, budget, rate, value };
    },
    Item: () =>
      this.items.length === 0
        ? ['invalidConfirm']
        : { type: 3, items: this.items, minInvoiceOf: this.#minInvoiceOf },
  };

  async onConfirmLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    if (key !== 'Confirm') return;
    await this.#reckoning;
    const grant = this.#grants[this.current]();
    if (!('type' in grant)) return this.core.showMessage(grant[0], grant.slice(1));
    const granted = this.#nameOf(grant);
    if ((await this.core.showConfirmMessage('confirmSpecialDisc', [granted])) !== true) return;
    const saved = await saveSpecialDiscount(this.app, grant, {
      SpecialDiscountGuid: this.#guid,
      allowances: this.customerSpecialDiscInfo,
    });
    if (!saved) return;
    this.core.removePanel(this);
    this.core.tell('specialDiscountSaved', [granted]);
  }

  #nameOf(grant: Grant): string {
    const { utils } = this;
    if (grant.type === 1)
      return utils.series(grant.promotions.map(({ specialProData }) => this.lan(specialProData, 'ProDesc')));
    const value = grant.type === 2 ? grant.value : this.ItemDiscTotal;
    return `${utils.moneyText(value)}\u00a0${this.core.getSetting('CurrencySymbol', '')}`;
  }
}
