/**
 * Goods that come into the van or leave it: the salesman chooses the warehouse, enters what goes, looks at all of it once more, and confirms.
 * What differs between the documents stands in `stockKinds.ts`.
 */
import type { Text } from '../../base/translations.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { Right } from '../../core/product/privileges.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { normalPack } from '../../core/utils/units.ts';
import type { Store } from '../../data/tables/stores.ts';
import { confirmDocument } from '../../documents/confirmDocument.ts';
import { Goods, inStates, type KeptGoods, statesOf } from '../../documents/Goods.ts';
import { GoodsPlaces } from '../../documents/GoodsPlaces.ts';
import {
  byName,
  byNumber,
  ItemList,
  type ItemOrder,
  listKeys,
  onlyFavourites,
} from '../../documents/ItemList.ts';
import { MoreKeys, type ScreenAction } from '../../documents/MoreKeys.ts';
import { readVanPlaces, readVanSerials } from '../../documents/vanPlaces.ts';
import type { KeyTap } from '../../kit/label.ts';
import { Approvals } from '../../ui/access-card/Approvals.ts';
import { agree } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { Form } from '../../ui/form/Form.ts';
import type { Answer, KeypadField } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { type LoadDraft, readVanStanding, type VanStanding } from './limits.ts';
import { readStockItems, readWarehouses, type StockItem } from './queries.ts';
import type { StockKind, StockLine } from './stockKinds.ts';
import texts from './texts.ts';
import { loadSize, loadValue } from './writeLoad.ts';

/** What is said of the whole document. */
export interface StockHeader {
  /** The warehouse at the other end. */
  StoreID: number | null;
  LoadRefNumber: string | null;
  PaymentNote: string | null;
}

/** The document as it is about to be saved. */
export interface StockDraft extends LoadDraft {
  kind: StockKind;
  goods: Goods<StockItem>;
  header: StockHeader;
}

/** Unsaved work. */
interface Kept {
  goods: KeptGoods;
  header: StockHeader;
  approvals: Approvals['held'];
}

const byVanStock = {
  name: ['On the van', 'في الشاحنة', 'Dans le véhicule'] as const satisfies Text,
  compare: () => (a: StockLine, b: StockLine) => a.VanQty - b.VanQty,
};
const orders: readonly ItemOrder<StockLine>[] = [
  { OrderID: 0, ...byVanStock },
  { OrderID: 1, ...byName },
  { OrderID: 2, ...byNumber },
  { OrderID: 3, ...onlyFavourites },
];

export abstract class StockDocumentController extends ScreenController {
  abstract readonly kind: StockKind;
  readonly asker = new UserAsker(this.app);
  goods!: Goods<StockItem>;
  places!: GoodsPlaces<StockItem>;
  van!: VanStanding;
  vou!: NumberedVoucher;
  /** The warehouse, and what is noted of the document. */
  form!: Form<StockHeader>;
  items!: ItemList<StockLine, StockDocumentController>;
  readonly moreOfSummary = new MoreKeys<StockDocumentController>(this, () => summaryActions);

  right = (): Right => ({ makes: [this.kind.code] });

  async initPanel(): Promise<unknown> {
    const { app, core, data, kind, tolka } = this;
    const read = await core.busy('LoadingItem', () =>
      data.transaction(async (tx) => {
        const van = await readVanPlaces(tx);
        const standing = await readVanStanding(app, tx);
        return {
          numbered: await tolka.getOwnerVou(tx, kind.code),
          items: await readStockItems(app, tx, van),
          serials: await readVanSerials(tx),
          warehouses: await readWarehouses(tx, standing.owner?.StoreID),
          ...{ standing, van },
        };
      }),
    );
    const { numbered, standing, van } = read;
    if (!numbered.ok) return this.refuse(numbered.message);
    this.vou = numbered.vou;
    this.van = standing;
    const kept = this.runtime?.d.entered as Kept | undefined;
    const isOut = kind.way === 'out';
    const noBatch = tolka.getSetting('ItemBatchStaticValue', '');
    this.goods = new Goods(isOut ? read.items.filter(({ VanQty }) => VanQty > 0).map(inStates) : read.items, {
      placesOf: (item) => (isOut ? statesOf(van.get(item.ItemID) ?? [], noBatch) : []),
      onChange: () => this.#keep(),
    });
    this.places = new GoodsPlaces(this, this.goods, {
      ...{ asker: this.asker, quantity: kind.entered, operation: kind.operation },
      ...(!isOut && { onVan: read.serials }),
    });
    this.asker.approvals = new Approvals(app, kept?.approvals, () => this.#keep());
    this.#showHeader(read.warehouses, kept?.header);
    this.items = this.#list();
    if (kept) this.goods.restore(kept.goods);
    await this.items.load();
    this.openPage({ name: 'items', titlebar: this.definition.titlebar });
    return true;
  }

  #keep(): void {
    const { asker, core, form, goods } = this;
    const kept: Kept = { goods: goods.kept, header: form.values, approvals: asker.approvals.held };
    core.addRuntime(this, 'entered', kept);
  }

  // The warehouse ---------------------------------------------------------------------------------------------------

  #showHeader(warehouses: readonly Store[], kept: StockHeader | undefined): void {
    const StoreID = this.van.owner?.OwnerDefaultLoadWHID ?? null;
    const usual = warehouses.some((store) => store.StoreID === StoreID) ? StoreID : null;
    this.form = new Form<StockHeader>(
      this,
      [
        {
          ...{ name: 'StoreID', key: 'MainWH', type: 'list', rows: warehouses, valueField: 'StoreID' },
          displayField: 'StoreDesc',
          label: this.kind.way === 'in' ? texts.fromWarehouse : texts.toWarehouse,
        },
      ],
      kept ?? { StoreID: usual, LoadRefNumber: null, PaymentNote: null },
    );
  }

  onHeaderTap = async (tap: KeyTap): Promise<void> => {
    await this.form.onTap(tap);
    this.#keep();
  };

  async askOptions(): Promise<void> {
    const { form, tolka } = this;
    const { LoadRefNumber, PaymentNote } = form.values;
    const options = await tolka.showMoreInfo({ labelTitle: 'optionsMessage', LoadRefNumber, PaymentNote });
    if (!options) return;
    Object.assign(form.values, options);
    this.#keep();
  }

  // The items -------------------------------------------------------------------------------------------------------

  #list(): ItemList<StockLine, StockDocumentController> {
    const { goods, kind, utils } = this;
    return new ItemList<StockLine, StockDocumentController>(this, {
      all: () => goods.lines,
      isEntered: ({ ItemCWQty, ItemQty }) => ItemQty > 0 || ItemCWQty > 0,
      entered: () => goods.entered,
      keypad: { fieldList: [this.#quantityField()] },
      orders: () => orders,
      row: (line) => ({
        quantity: utils.unitCounts(line, line.ItemQty),
        stock: this.onVan(line, line.VanQty),
        isOut: kind.way === 'out' && line.VanQty === 0,
      }),
      step: (line, way) => this.confirmItemQty(line, line.ItemQty + way * normalPack(line, line[kind.unit])),
      figure: () => [this.text(texts.value), utils.money(this.OrderStockValue)],
      next: () => this.showSummary(),
      actions: () => itemActions,
      totals: () => ({ NumberOfItems: goods.entered.length, TotaLValue: this.OrderStockValue }),
    });
  }

  onVan(line: StockLine, quantity: number): string {
    return quantity > 0
      ? this.text(texts.onVan, this.utils.unitText(line, quantity))
      : this.text(texts.noneOnVan);
  }

  get OrderStockValue(): number {
    return this.utils.toMoney(loadValue(this.goods.entered));
  }
  /** What the van may still take of it. */
  get RemainingStockValue(): number {
    const { kind, OrderStockValue, utils, van } = this;
    const change = kind.way === 'in' ? -OrderStockValue : OrderStockValue;
    return utils.toMoney((van.owner?.OwnerMaxStockVal ?? 0) - van.CurrentVanValue + change);
  }

  #quantityField(): KeypadField<StockLine> {
    const { kind, places } = this;
    const isOut = kind.way === 'out';
    return {
      ...{ fieldName: 'ItemQty', fieldType: 'unitQty', title: kind.entered, focusUnitFieldName: kind.unit },
      ...(isOut && { available: ({ VanQty }: StockLine) => VanQty }),
      confirm: this.confirmItemQty,
      list: places.list(),
    };
  }

  /** Of the whole item. Less than nothing is nothing to say. */
  async confirmItemQty(line: StockLine, value: number): Promise<Answer> {
    const { app, asker, goods, kind, vou } = this;
    if (value < 0 || !(await agree(kind.itemChecks, { app, line, value, vou }, asker))) return false;
    goods.enter(line, { ItemQty: value });
    return true;
  }

  async unloadAll(): Promise<void> {
    const { core, goods, items } = this;
    if ((await core.showConfirmMessage('UnloadAllVan')) !== true) return;
    for (const line of items.store.rows) {
      goods.enter(line, { ItemQty: line.VanQty });
      for (const place of line.places) goods.enterAt(line, place, { ItemQty: place.ExistQty });
    }
  }

  // Scans -----------------------------------------------------------------------------------------------------------

  async readBarcode(code: string): Promise<void> {
    const { form, items } = this;
    const [field] = form.fields;
    const warehouse =
      field?.type === 'list' && (field.rows as Store[]).find(({ StoreBarcode }) => StoreBarcode === code);
    if (warehouse) {
      form.values.StoreID = warehouse.StoreID;
      return this.#keep();
    }
    const found = await items.scan(code);
    if (found) await items.enterScanned(found);
    else if (!(await this.places.readSerials(code, items.keypad))) await items.refuseScan(code);
  }

  // The end ---------------------------------------------------------------------------------------------------------

  async showSummary(): Promise<void> {
    const { core, form, goods, kind } = this;
    if (!form.values.StoreID) return core.showMessage('ChooseStore');
    if (goods.entered.length === 0) return core.showMessage('InsertOrderItem');
    if (!(await this.places.askAll())) return;
    this.openPage({ name: 'summary', titlebar: { title: kind.summary } });
  }

  onSummaryTap = async (tap: KeyTap): Promise<void> => {
    if (tap.key === 'Confirm') await this.confirm();
    else await this.moreOfSummary.tap(tap);
  };

  async confirm(): Promise<void> {
    const { app, asker, form, goods, kind, OrderStockValue, utils, van, vou } = this;
    const items = this.text('itemCount', goods.entered.length);
    const draft: StockDraft = {
      ...{ app, kind, goods, van, header: form.values, OrderStockValue },
      OrderStockSize: loadSize(goods.entered),
    };
    await confirmDocument<StockDraft>(this, {
      ...{ vou, asker, facts: draft, isSigned: true, menuCode: kind.menuCode },
      total: () => items,
      question: { message: kind.question, params: [vou.VouNumber, utils.moneyText(OrderStockValue), items] },
      lastChecks: kind.limits,
      write: (tx, save, document) => kind.write(tx, save, draft, document),
    });
  }

  async onBackButtonTap(): Promise<boolean> {
    if (this.containerList.length > 0 || !this.goods || this.goods.entered.length === 0) return false;
    return (await this.core.showConfirmMessage('cancelOrder')) !== true;
  }
}

// The rarer keys --------------------------------------------------------------------------------------------------------

type Action = ScreenAction<StockDocumentController>;

const options: Action = {
  ...{ key: 'Option', icon: 'edit', text: texts.options },
  tap: (screen) => screen.askOptions(),
};

const keys = listKeys<StockDocumentController>(({ items }) => items);
const itemActions: readonly Action[] = [
  keys.entered,
  keys.categories,
  keys.orderBy,
  {
    ...{ key: 'UnloadAll', icon: 'up', text: texts.unloadAll },
    isOffered: ({ kind }) => kind.way === 'out',
    tap: (screen) => screen.unloadAll(),
  },
  options,
];

const summaryActions: readonly Action[] = [options];
