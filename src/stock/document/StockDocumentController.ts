/**
 * Goods that come into the van or leave it, or are asked for: the salesman chooses the warehouse, enters what goes, looks at all of it once more,
 * and confirms. What differs between the documents stands in `stockKinds.ts`.
 */
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { DocumentName } from '../../core/product/posting.ts';
import type { Right } from '../../core/product/privileges.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { catchWeightPack, normalPack } from '../../core/utils/units.ts';
import type { Store } from '../../data/tables/stores.ts';
import { confirmDocument } from '../../documents/confirmDocument.ts';
import { Goods, type GoodsPlace, statesOf } from '../../documents/Goods.ts';
import { GoodsPlaces } from '../../documents/GoodsPlaces.ts';
import {
  ItemList,
  type ItemSearch,
  itemSearch,
  itemsWithCode,
  type ScannedItem,
} from '../../documents/ItemList.ts';
import { showItemPicture } from '../../documents/itemPicture.ts';
import { type StockPlace, trackingOf } from '../../documents/places.ts';
import { whyClosed } from '../../documents/saved/whyClosed.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import { type PlacesOfItems, readVanPlaces, readVanSerials } from '../../documents/vanPlaces.ts';
import type { KeyTap } from '../../kit/label.ts';
import { words } from '../../kit/search.ts';
import type { Approvals } from '../../ui/access-card/Approvals.ts';
import { agree } from '../../ui/asking/agree.ts';
import { Form } from '../../ui/form/Form.ts';
import type { Answer, KeypadField } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { batchesKey, showBatches } from './batchDetails.ts';
import { isConfirmedByDraft, printToConfirm } from './drafts.ts';
import { GoodsSummary } from './GoodsSummary.ts';
import { itemActions, summaryActions } from './itemActions.ts';
import { type LoadDraft, readVanStanding, type VanStanding } from './limits.ts';
import { readStockItems, readWarehouses, type StockItem } from './queries.ts';
import { StockAsker } from './StockAsker.ts';
import { enterSaved, readSavedRequest, type SavedRequest } from './savedRequest.ts';
import { statesIn, tappedState } from './stateChips.ts';
import type { StockKind, StockLine } from './stockKinds.ts';
import { stockOrders } from './stockOrders.ts';
import { suggestionKeys } from './suggestions.ts';
import texts from './texts.ts';
import { WarehouseStock } from './warehouseStock.ts';
import { loadSize, loadValue } from './writeLoad.ts';

/** What is said of the whole document. */
export interface StockHeader {
  /** The warehouse at the other end. */
  StoreID: number | null;
  /** When the goods are wanted, where they do not move at once. */
  RequestDate: string | null;
  LoadRefNumber: string | null;
  PaymentNote: string | null;
}

/** The document as it is about to be saved. */
export interface StockDraft extends LoadDraft {
  kind: StockKind;
  goods: Goods<StockItem>;
  header: StockHeader;
  approvals: Approvals;
  /** It was saved before. */
  isEdit: boolean;
  warehouse: WarehouseStock;
  /** It is only printed: as one document, whatever it will be parted into, and nothing moves. */
  isForPaper?: true;
}

const isOverStock = ({ ExistCWQty, ExistQty, ItemCWQty, ItemQty }: GoodsPlace): boolean =>
  ItemQty > ExistQty || ItemCWQty > ExistCWQty;

/** The values of `DefaultReadingBarcodeBehavior` with which a keypad begins with the places; with the last nothing else is typed there. */
const PLACES_FIRST = [2, 3];
const PLACES_ONLY = 3;
/** The value of `BarcodeCounting` with which each scan adds a unit. */
const COUNTS = 1;
/** The value of `NumberOfItemsInMobileScreens` without a limit. */
const ALL = -1;

export abstract class StockDocumentController<
  Config extends object = object,
> extends ScreenController<Config> {
  abstract readonly kind: StockKind;
  readonly asker = new StockAsker(this.app);
  goods!: Goods<StockItem>;
  places!: GoodsPlaces<StockItem>;
  van!: VanStanding;
  vou!: NumberedVoucher;
  /** The warehouse, and what is noted of the document. */
  form!: Form<StockHeader>;
  items!: ItemList<StockLine, StockDocumentController>;
  readonly summary = new GoodsSummary<StockLine, StockDocumentController>(this, {
    items: () => this.items,
    way: () => this.kind.way,
    onVan: ({ VanQty }) => VanQty,
    counts: (line) => this.counts(line, line.ItemQty),
    sign: (line) => batchesKey(this, line),
    keys: { BatchDetails: (line) => showBatches(this, line) },
    hold: (line) => this.showPicture(line),
    actions: () => summaryActions,
    confirm: () => (isConfirmedByDraft(this) ? printToConfirm(this) : this.confirm()),
  });
  readonly unsaved = new UnsavedWork(this, {
    entered: () => ({ goods: this.goods.kept, header: this.form.values }),
    // What the company suggests comes again. Of a saved one he may have taken everything off.
    isMissed: (isChanged) => isChanged && (this.goods.entered.length > 0 || this.saved !== undefined),
  });
  /** What it was before, when a saved one changes. */
  saved: SavedRequest | undefined;
  readonly warehouse = new WarehouseStock(this);
  /** The state of goods that the list is about; all of them at first. */
  ItemFilterID: number | undefined;
  /** Those that lie in the van. */
  states: readonly StockPlace[] = [];
  /** Items that were chosen before anything is typed. */
  readonly picked = {
    ids: new Set<number>(),
    has: ({ ItemID }: StockLine): boolean => this.picked.ids.has(ItemID),
  };
  /** The van may hold something else than this screen was opened with. */
  #isOutdated = false;
  /** Items of which the van has held another quantity since theirs was entered. */
  #isToWeigh = new Set<number>();
  /** The van is another one than that for which the summary was opened. */
  #isToCheck = false;

  /** The saved document that is to be changed. */
  get edited(): DocumentName | undefined {
    return this.namedIn(this.config);
  }
  protected namedIn(_config: Config): DocumentName | undefined {
    return undefined;
  }
  /** For a day on which the warehouse deals with it. */
  get isRequest(): boolean {
    return this.kind.date !== undefined;
  }
  /** The warehouse is asked for goods, not to take some back. */
  get asksForGoods(): boolean {
    return this.isRequest && this.kind.way === 'in';
  }

  right = (): Right => (this.edited ? { changes: [this.kind.code] } : { makes: [this.kind.code] });

  async initPanel(): Promise<unknown> {
    const { app, asker, edited, kind } = this;
    const kept = this.unsaved.takeUp();
    if (!kept && !edited && kind.mayBegin && !(await kind.mayBegin(app, asker.approvals)))
      return this.refuse();
    const read = await this.#read();
    const { numbered, saved } = read;
    if (!numbered.ok) return this.refuse(numbered.message);
    if (edited && !saved) {
      await this.unsaved.forget();
      return this.refuse(...(await whyClosed(app, edited)));
    }
    this.saved = saved;
    this.vou = saved?.vou ?? numbered.vou;
    this.#offer(read);
    this.#showHeader(read.warehouses, kept?.header ?? saved?.header);
    this.items = this.#list();
    if (kept) this.goods.restore(kept.goods);
    else await this.begin();
    await this.warehouse.read();
    await this.items.load();
    this.openPage({ name: 'items', titlebar: this.definition.titlebar });
    // Nobody waits for it: the downloaded quantities are there.
    this.run(() => this.warehouse.ask({ silent: true }));
    return true;
  }

  refreshPanel(config: Config): Promise<void> {
    return this.unsaved.giveWay(config, (one) => this.namedIn(one) ?? null);
  }

  #read() {
    const { app, core, data, edited, kind, tolka } = this;
    return core.busy('LoadingItem', () =>
      data.transaction(async (tx) => {
        const van = await readVanPlaces(tx);
        const standing = await readVanStanding(app, tx);
        const numbered = await tolka.getOwnerVou(tx, kind.code);
        return {
          items: await readStockItems(app, tx, van),
          onVan: await readVanSerials(tx),
          warehouses: await readWarehouses(tx, standing.owner?.StoreID),
          saved: edited && numbered.ok ? await readSavedRequest(tx, edited, numbered.vou) : undefined,
          numbered,
          standing,
          van,
        };
      }),
    );
  }

  /** Who is asked something answers that first. */
  async onPanelChange(): Promise<void> {
    if (!this.items) return;
    this.#isOutdated = true;
    if (!this.core.getActiveModal()) await this.#renew();
  }

  /** What was entered stays. What does not lie any more where that says, has to be told anew. */
  async #renew(): Promise<void> {
    if (!this.#isOutdated) return;
    this.#isOutdated = false;
    const read = await this.#read();
    const { entered, kept, lines } = this.goods;
    this.#offer(read);
    this.goods.restore(kept);
    const isOther = ({ ItemID, VanQty }: StockLine) => this.goods.line(ItemID)?.VanQty !== VanQty;
    for (const line of entered.filter(isOther)) this.#isToWeigh.add(line.ItemID);
    this.#isToCheck ||= lines.some(isOther);
    this.items = this.#list();
    await this.items.load();
    const gone = kept.filter(([ItemID]) => !this.goods.line(ItemID)).length;
    if (gone > 0) await this.core.showMessage('RequestedGoodsGone', [gone]);
  }

  #offer({
    items,
    onVan,
    standing,
    van,
  }: {
    items: readonly StockItem[];
    onVan: ReadonlyMap<number, ReadonlySet<string>>;
    standing: VanStanding;
    van: PlacesOfItems;
  }): void {
    const { asker, kind, tolka } = this;
    this.van = standing;
    const noBatch = tolka.getSetting('ItemBatchStaticValue', '');
    const isOut = kind.way === 'out';
    this.goods = new Goods(kind.offers(items), {
      placesOf: (item) => {
        const places = (isOut && van.get(item.ItemID)) || [];
        return trackingOf(item) === 'Batch' ? places : statesOf(places, noBatch);
      },
      ...(kind.pieces && { pieces: kind.pieces }),
      onChange: this.unsaved.keep,
    });
    this.places = new GoodsPlaces(this, this.goods, {
      asker,
      quantity: kind.quantity ?? kind.entered,
      operation: kind.operation,
      ...(kind.placeChecks && { checks: kind.placeChecks }),
      ...(!isOut && { onVan }),
    });
    if (kind.isByState) this.states = statesIn(this.goods.lines);
  }

  /** What is entered before anybody has typed: what was saved, or what the company suggests. */
  async begin(): Promise<void> {
    const { core, goods, kind, saved } = this;
    goods.clear();
    if (saved) {
      const gone = enterSaved(goods, saved.lines);
      // Some of it may have been sold since.
      if (kind.way === 'out') for (const { ItemID } of goods.entered) this.#isToWeigh.add(ItemID);
      if (gone > 0) await core.showMessage('RequestedGoodsGone', [gone]);
    } else if (kind.suggests) {
      const quantities = goods.lines.map((line) => [line, kind.suggests!(this, line)] as const);
      goods.together(() => {
        for (const [line, ItemQty] of quantities) if (ItemQty > 0) goods.enter(line, { ItemQty });
      });
    }
  }

  // The warehouse, and the day ----------------------------------------------------------------------------------------

  #showHeader(warehouses: readonly Store[], given: StockHeader | undefined): void {
    const { app, kind, saved } = this;
    const StoreID = this.van.owner?.OwnerDefaultLoadWHID ?? null;
    const usual = warehouses.some((store) => store.StoreID === StoreID) ? StoreID : null;
    const isShort = kind.date !== undefined;
    this.form = new Form<StockHeader>(
      this,
      [
        {
          name: 'StoreID',
          key: 'MainWH',
          type: 'list',
          rows: warehouses,
          valueField: 'StoreID',
          displayField: 'StoreDesc',
          isShort,
          label: kind.way === 'in' ? texts.fromWarehouse : texts.toWarehouse,
          // The company keeps the warehouse that goods were first asked of.
          isLocked: saved !== undefined && kind.way === 'in',
        },
        ...(kind.date
          ? [
              {
                name: 'RequestDate' as const,
                type: 'date' as const,
                label: kind.date,
                isShort,
                isLocked: kind.isDateLocked?.(app) ?? false,
              },
            ]
          : []),
      ],
      given ?? {
        StoreID: usual,
        LoadRefNumber: null,
        PaymentNote: null,
        RequestDate: kind.firstDate?.(app) ?? null,
      },
    );
  }

  onHeaderTap = async (tap: KeyTap): Promise<void> => {
    const { app, asker, form, kind } = this;
    const { RequestDate, StoreID } = form.values;
    await form.onTap(tap);
    const change = { app, from: RequestDate, to: form.values.RequestDate };
    if (kind.dateChecks && !(await agree(kind.dateChecks, change, asker)))
      form.values.RequestDate = RequestDate;
    if (form.values.StoreID !== StoreID) await this.#warehouseChosen();
    this.unsaved.keep();
  };

  async #warehouseChosen(): Promise<void> {
    this.unsaved.keep();
    await this.warehouse.read();
    if (!(await this.warehouse.ask())) await this.core.showMessage('ServerNotAvailable');
  }

  async askOptions(): Promise<void> {
    const { form, tolka } = this;
    const { LoadRefNumber, PaymentNote } = form.values;
    const options = await tolka.showMoreInfo({ labelTitle: 'optionsMessage', LoadRefNumber, PaymentNote });
    if (!options) return;
    Object.assign(form.values, options);
    this.unsaved.keep();
  }

  // The items -------------------------------------------------------------------------------------------------------

  #list(): ItemList<StockLine, StockDocumentController> {
    const { goods, kind, utils, warehouse } = this;
    return new ItemList<StockLine, StockDocumentController>(this, {
      all: () => goods.lines,
      isEntered: ({ ItemCWQty, ItemQty }) => ItemQty > 0 || ItemCWQty > 0,
      entered: () => goods.entered,
      keypad: {
        fieldList: this.#fields(),
        ...(kind.way === 'in' && suggestionKeys(this)),
        HideNumberLabel: kind.way === 'out' && this.#placesMode === PLACES_ONLY && !this.#typesAll ? 1 : 0,
      },
      filters: () => this.#filters(),
      ...(this.asksForGoods && { search: this.#search }),
      scansLargestUnit: this.isRequest,
      orders: () => (warehouse.isShown ? [...stockOrders, warehouse.order] : stockOrders),
      row: (line) => {
        const { held, wanted } = this.#shown(line);
        return {
          quantity: this.counts(line, wanted),
          stock: this.onVan(line, held),
          isOut: kind.way === 'out' && held === 0,
          about: warehouse.isShown ? warehouse.about(line) : undefined,
        };
      },
      open: (line) => this.openKeypad(line),
      hold: (line) => this.showPicture(line),
      step: (line, way) => this.step(line, way),
      figure: () => [this.text(texts.value), utils.money(this.OrderStockValue)],
      next: () => this.showSummary(),
      actions: () => itemActions,
      totals: () => ({ NumberOfItems: goods.entered.length, TotaLValue: this.OrderStockValue }),
    });
  }

  /** Some companies want no more than so many items listed: those that are looked for. */
  #search: ItemSearch<StockLine> = {
    isOn: () => this.#most !== ALL,
    find: async (text) => itemSearch(this.core.LangTag)(words(text))(this.goods.lines).slice(0, this.#most),
    withCode: async (code) => (await itemsWithCode(this.app, code, this.goods.lines)).map(({ item }) => item),
  };
  get #most(): number {
    return this.tolka.getSetting('NumberOfItemsInMobileScreens', ALL);
  }

  onVan(line: StockLine, quantity: number): string {
    return quantity > 0
      ? this.text(texts.onVan, this.utils.unitText(line, quantity))
      : this.text(texts.noneOnVan);
  }

  #filters(): ((line: StockLine) => boolean)[] {
    const { goods, ItemFilterID, kind, saved, tolka } = this;
    const [first] = goods.entered;
    const isSplit =
      kind.isByState && this.isRequest && !saved && tolka.getSetting('UseItemVouSplitCategory') === '1';
    return [
      ...(ItemFilterID === undefined ? [] : [(line: StockLine) => this.placeOf(line) !== undefined]),
      // Where the company parts its vouchers by goods, the first item decides which others go with it.
      ...(isSplit && first
        ? [(line: StockLine) => line.VoucherSplitCategoryID === first.VoucherSplitCategoryID]
        : []),
    ];
  }

  // One state of them -------------------------------------------------------------------------------------------------

  /** Goods in the state that the list is about. */
  placeOf(line: StockLine): GoodsPlace | undefined {
    return line.places.find(({ ItemStatusID }) => ItemStatusID === this.ItemFilterID);
  }
  #shown(line: StockLine): { held: number; wanted: number } {
    const place = this.placeOf(line);
    return this.ItemFilterID === undefined
      ? { held: line.VanQty, wanted: line.ItemQty }
      : { held: place?.ExistQty ?? 0, wanted: place?.ItemQty ?? 0 };
  }

  onStateTap = (tap: KeyTap): void => {
    this.ItemFilterID = tappedState(tap);
    this.items.filter();
  };

  // Quantities --------------------------------------------------------------------------------------------------------

  /** Of the goods entered, or of those in the state that the list is about. */
  get OrderStockValue(): number {
    const { goods, ItemFilterID, utils } = this;
    if (ItemFilterID === undefined) return utils.toMoney(loadValue(goods.entered));
    const wanted = goods.entered.map((line) => ({ ...line, ItemQty: this.#shown(line).wanted }));
    return utils.toMoney(loadValue(wanted));
  }
  /** What the van may still take of it. What is only asked for shares that with other requests. */
  get RemainingStockValue(): number {
    const { isRequest, kind, OrderStockValue, utils, van } = this;
    const change = kind.way === 'in' ? -OrderStockValue : OrderStockValue;
    const pending = isRequest ? (van.owner?.OwnerPendingSRVal ?? 0) : 0;
    return utils.toMoney((van.owner?.OwnerMaxStockVal ?? 0) - van.CurrentVanValue - pending + change);
  }
  get quantityText(): string {
    return this.utils.unitSumText(this.goods.entered, ({ ItemQty }) => ItemQty);
  }

  /** In the units in which people speak of the item: goods by weight are asked for in pieces. */
  counts(line: StockLine, quantity: number): unknown {
    const { asksForGoods, utils } = this;
    return asksForGoods && line.IsCWItem
      ? utils.unitCounts(line, line.ItemCWQty, true)
      : utils.unitCounts(line, quantity);
  }

  #fields(): KeypadField<StockLine>[] {
    const { asksForGoods, isRequest, kind, places } = this;
    const isOut = kind.way === 'out';
    const quantity: KeypadField<StockLine> = {
      fieldName: 'ItemQty',
      fieldType: 'unitQty',
      title: kind.quantity ?? kind.entered,
      focusUnitFieldName: kind.unit,
      ...(isOut && { available: ({ VanQty }: StockLine) => VanQty }),
      confirm: this.confirmItemQty,
      ...(!asksForGoods && { list: places.list() }),
    };
    const pieces: KeypadField<StockLine> = {
      fieldName: 'ItemCWQty',
      fieldType: 'unitQty',
      title: texts.pieces,
      UseItemCWUnitList: true,
      isOffered: ({ IsCWItem }) => IsCWItem === 1,
      focusUnitFieldName: 'ItemCWDefaultLoadUnitID',
      confirm: this.confirmItemCWQty,
      ...(isOut && { available: ({ VanCWQty }: StockLine) => VanCWQty, list: places.piecesList() }),
    };
    if (!isRequest) return [quantity];
    return asksForGoods ? [pieces, quantity] : [quantity, pieces];
  }

  /** Opened so that unload requests are typed all the same. */
  get #typesAll(): boolean {
    return this.featureCode === 'UR';
  }
  get #placesMode(): number {
    return this.tolka.getSetting('DefaultReadingBarcodeBehavior', 0);
  }

  /** On the whole quantity, or on that of the state which the list is about. */
  openKeypad(line: StockLine, isByPlace = false, unit?: number): Promise<boolean> {
    const place = this.placeOf(line);
    const begins = isByPlace || place !== undefined || PLACES_FIRST.includes(this.#placesMode);
    const atPlace = begins && line.places.length > 0;
    const featureIndex = place ? line.places.indexOf(place) : 0;
    const first = this.asksForGoods && line.IsCWItem ? 'ItemCWQty' : 'ItemQty';
    return this.items.keypad.show(line, first, {
      feature: atPlace ? 'goods' : 'home',
      featureIndex,
      ...(unit && { focusUnitFieldName: `ItemUnitID${unit}` }),
    });
  }

  showPicture(line: StockLine): Promise<void> {
    return showItemPicture(this.app, line);
  }

  /** One pack more, or less. */
  async step(line: StockLine, way: 1 | -1): Promise<unknown> {
    const { asksForGoods, kind } = this;
    if (asksForGoods && line.IsCWItem) {
      const pieces = line.ItemCWQty + way * catchWeightPack(line, line.ItemCWDefaultLoadUnitID);
      return pieces >= 0 && this.confirmItemCWQty(line, pieces);
    }
    const change = way * normalPack(line, line[kind.unit]);
    const place = this.placeOf(line);
    if (place) return place.ItemQty + change >= 0 && this.places.enter(line, place, place.ItemQty + change);
    // Nobody knows in which state the next one is.
    if (kind.isByState && this.isRequest && line.places.length > 1) return this.openKeypad(line, true);
    return this.confirmItemQty(line, line.ItemQty + change);
  }

  /** Of the whole item. Less than nothing is nothing to say. */
  async confirmItemQty(line: StockLine, value: number): Promise<Answer> {
    const { app, asker, goods, items, kind, vou } = this;
    if (value < 0 || !(await agree(kind.itemChecks, { app, line, value, vou }, asker))) return false;
    const isFirst = goods.entered.length === 0;
    goods.enter(line, { ItemQty: value });
    if (isFirst) items.filter();
    return true;
  }

  /** Of goods by weight: so many pieces, with what they usually weigh. */
  confirmItemCWQty(line: StockLine, value: number): Answer {
    const isOut = this.kind.way === 'out';
    if (isOut && value > line.VanCWQty) return this.refuse('CwQtyOverCWVan', line.VanCWQty);
    const weight = Math.round(value * (line.ItemCWNominalQty ?? 0));
    this.goods.enter(line, { ItemCWQty: value, ItemQty: isOut ? Math.min(weight, line.VanQty) : weight });
    return true;
  }

  // Scans -----------------------------------------------------------------------------------------------------------

  async readBarcode(code: string): Promise<void> {
    const { app, core, form, goods, items, page, places, vou } = this;
    const isUnknown = () => core.showMessage('InvalidBarcode', [code]);
    if (places.isAsking) {
      // The code of an item is none of its pieces.
      const isItem = (await itemsWithCode(app, code, goods.lines)).length > 0;
      return isItem || !(await places.readSerials(code, items.keypad)) ? isUnknown() : undefined;
    }
    if (page?.name === 'summary' && !core.getActiveModal())
      return code === vou.VouNumber ? this.confirm() : isUnknown();
    const [field] = form.fields;
    const warehouse =
      field?.type === 'list' &&
      !field.isLocked &&
      (field.rows as Store[]).find(({ StoreBarcode }) => StoreBarcode === code);
    if (warehouse) {
      form.values.StoreID = warehouse.StoreID;
      return this.#warehouseChosen();
    }
    const found = await items.scan(code);
    if (found) await this.#enterScanned(found);
    else if (await places.readSerials(code, items.keypad)) await this.#showPieces();
    else await this.#refuseScan(code);
  }

  /** The keypad tells which pieces of the item are taken by now, while further ones are scanned. */
  async #showPieces(): Promise<void> {
    const { core, items } = this;
    const { record } = items.keypad.seek;
    if (record && !core.getActiveModal()) await this.openKeypad(record, true);
  }

  /** Behind another dialog it is only seen. */
  async #enterScanned(found: ScannedItem<StockLine>): Promise<void> {
    if (this.core.getActiveModal() && !this.items.keypad.itemRecord) return;
    const isCounting = this.tolka.getSetting('BarcodeCounting', 0) === COUNTS;
    const asksPlace = !isCounting && PLACES_FIRST.includes(this.#placesMode);
    if (asksPlace) await this.openKeypad(found.item, false, found.unit);
    else await this.items.enterScanned(found);
  }

  /** While the list is about one state, goods in others are not there. */
  async #refuseScan(code: string): Promise<void> {
    const { app, core, goods, ItemFilterID, items, states } = this;
    const state = states.find(({ ItemStatusID }) => ItemStatusID === ItemFilterID);
    const [known] = state ? await itemsWithCode(app, code, goods.lines) : [];
    if (!state || !known) return items.refuseScan(code);
    const names = [core.lan(known.item, 'ItemName'), core.lan(state, 'ItemStatusDesc')];
    await core.showMessage('NoneInState', names);
  }

  // The end ---------------------------------------------------------------------------------------------------------

  get draft(): StockDraft {
    const { app, asker, form, goods, kind, saved, van, vou, warehouse } = this;
    return {
      app,
      kind,
      goods,
      van,
      vou,
      warehouse,
      header: form.values,
      approvals: asker.approvals,
      isEdit: saved !== undefined,
      OrderStockValue: this.OrderStockValue,
      OrderStockSize: loadSize(goods.entered),
    };
  }

  async showSummary(): Promise<void> {
    await this.#renew();
    const { core, form, goods, items, kind } = this;
    if (!form.values.StoreID) return core.showMessage('ChooseStore');
    if (goods.entered.length === 0) return core.showMessage(kind.nothing);
    if (this.ItemFilterID !== undefined) {
      this.ItemFilterID = undefined;
      items.filter();
    }
    if (!(await this.#weighAgain()) || !(await this.#isAllowed()) || !(await this.places.askAll())) return;
    this.summary.open({ title: kind.summary, option3: 'barcode' });
  }

  async #isAllowed(): Promise<boolean> {
    const { asker, draft, kind } = this;
    this.#isToCheck = !(await agree(kind.checks ?? [], draft, asker));
    return !this.#isToCheck;
  }

  /** What passed beside the goods that the van held then has to pass beside those of now. What does not, he sees and changes. */
  async #weighAgain(): Promise<boolean> {
    const { app, asker, goods, kind, vou } = this;
    for (const ItemID of this.#isToWeigh) {
      const line = goods.line(ItemID);
      const value = line?.ItemQty ?? 0;
      if (line && value > 0 && !(await agree(kind.itemChecks, { app, line, value, vou }, asker))) {
        await this.openKeypad(line);
        return false;
      }
      // Where less of it lies than is said, that has to be said anew.
      const isGone = kind.way === 'out' && line?.places.some(isOverStock);
      if (line && isGone) goods.enter(line, { ItemQty: value });
      this.#isToWeigh.delete(ItemID);
    }
    return true;
  }

  geTitlebarSearchData(text: string): void {
    this.summary.typed = text;
  }

  /** On the summary as well quantities are changed. False when something is missing, which he knows. */
  async isComplete(): Promise<boolean> {
    const { core, goods, kind, places } = this;
    if (goods.entered.length > 0)
      return (await this.#weighAgain()) && (!this.#isToCheck || (await this.#isAllowed())) && places.askAll();
    await core.showMessage(kind.empty ?? kind.nothing);
    return false;
  }

  async confirm(): Promise<void> {
    await this.#renew();
    const { asker, goods, kind, vou } = this;
    if (!(await this.isComplete())) return;
    const draft = this.draft;
    const items = this.text('itemCount', goods.entered.length);
    const saved = await confirmDocument<StockDraft>(this, {
      vou,
      asker,
      facts: draft,
      readAgain: async (tx) => ({ van: await readVanStanding(this.app, tx) }),
      isEdit: draft.isEdit,
      menuCode: kind.menuCode,
      total: () => items,
      question: { message: kind.question, params: kind.told(draft) },
      // Nobody signs for goods that he has only asked for.
      ...(kind.moves ? { isSigned: true, lastChecks: kind.limits } : { checks: kind.limits }),
      signedFor: goods.kept,
      write: (tx, save, document) => {
        this.#isOutdated = true;
        return kind.write(tx, save, draft, document);
      },
      events: kind.event ? [kind.event] : [],
    });
    // What has kept it from being saved is seen.
    if (!saved) await this.#renew();
  }

  onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();
}
