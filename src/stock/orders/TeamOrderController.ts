/**
 * A load or an unload for the van of a salesman: his supervisor changes the quantities, looks at all of them once more, and orders them, or
 * lets nothing come of it. What differs between the orders stands in `orderKinds.ts`.
 */
import { sumOf } from '../../base/arrays.ts';
import { toTolkaString } from '../../base/dates.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { normalPack } from '../../core/utils/units.ts';
import { Goods, type KeptGoods } from '../../documents/Goods.ts';
import { GoodsPlaces, hasRoom, type PlacedQuantity } from '../../documents/GoodsPlaces.ts';
import {
  byName,
  byNumber,
  ItemList,
  type ItemOrder,
  itemSearch,
  listKeys,
} from '../../documents/ItemList.ts';
import { isInWholePacks } from '../../documents/itemChecks.ts';
import { MoreKeys, type ScreenAction } from '../../documents/MoreKeys.ts';
import type { StockPlace } from '../../documents/places.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import type { Figures } from '../../ui/access-card/Approvals.ts';
import { agree, type Check } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { Form } from '../../ui/form/Form.ts';
import type { Answer } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { statesIn, tappedState } from '../document/stateChips.ts';
import { type OrderKind, type OrderKindName, orderKinds } from './orderKinds.ts';
import type { OrderedLine, OrderOwner } from './orderRows.ts';
import { copyProposals, proposalKeys, proposals } from './proposals.ts';
import { type OrderedItem, type OrderGoods, type OrderLine, readOrder } from './readOrder.ts';
import {
  askReport,
  findArrived,
  type OrderResult,
  sendOrder,
  tellFailure,
  type Unheard,
} from './sendOrder.ts';
import texts from './texts.ts';

interface TeamOrderConfig {
  kind: OrderKindName;
  owner: OrderOwner;
}

interface OrderHeader {
  LoadDate: string | null;
}

interface Entry {
  line: OrderLine;
  value: number;
}

/** A supervisor allows it where the company wants more or less than what the van usually holds. */
const DEVIATION = 'StockDeviation';
/** The company's answer where somebody was quicker. */
const GONE = 'OrderIsDealtWith';

export class TeamOrderController extends ScreenController<TeamOrderConfig> {
  readonly asker = new UserAsker(this.app);
  goods!: Goods<OrderedItem>;
  places!: GoodsPlaces<OrderedItem>;
  items!: ItemList<OrderLine, TeamOrderController>;
  form!: Form<OrderHeader>;
  readonly moreOfSummary = new MoreKeys<TeamOrderController>(this, () => [keys.orderBy]);
  /** Of goods that leave the van. */
  states: readonly StockPlace[] = [];
  /** What the company has objected to, by the items' ids. */
  objections: ReadonlyMap<number, string> = new Map();
  #before: KeptGoods = [];
  #unheard: Unheard | undefined;
  readonly unsaved = new UnsavedWork(this, {
    entered: () => ({ goods: this.goods.kept, header: this.form.values, unheard: this.#unheard }),
  });

  get kind(): OrderKind {
    return orderKinds[this.config.kind];
  }

  async initPanel({ owner }: TeamOrderConfig): Promise<unknown> {
    const { app, kind } = this;
    const kept = this.unsaved.takeUp();
    const order = await this.#ask();
    if (!order) return this.refuse();
    this.#unheard = kept?.unheard;
    if (order.items.length === 0) {
      await this.#closeGone(kind.none);
      return this.refuse();
    }
    this.titlebar = { title: kind.title, subtitle: this.lan(owner, 'OwnerDesc') };
    this.form = new Form<OrderHeader>(
      this,
      kind.hasDate ? [{ name: 'LoadDate', type: 'date', label: texts.loadedOn }] : [],
      {
        LoadDate:
          app.tolka.getSetting('DefaultDateForLoadOrders', 1) === 1
            ? null
            : toTolkaString(app.utils.getToday()),
      },
      kept?.header,
    );
    this.#offer(order, kept?.goods ?? order.before);
    await this.items.load();
    // What has come back is looked at first. All else is a key away.
    if (kind.isBack) this.items.showEntered();
    this.openPage({ name: 'items', titlebar: this.titlebar });
    return true;
  }

  async #ask(): Promise<OrderGoods | undefined> {
    const { app, config, kind, sync, tolka } = this;
    const { OwnerID, SRNumber, WHID } = config.owner;
    const named = kind.isBack && { sRNumber: SRNumber, whID: WHID };
    const told = await sync.request<{ data?: unknown; data1?: unknown }>(kind.details, {
      supervisorId: OwnerID,
      ...named,
    });
    if (!told.ok) return tellFailure(app, told);
    return readOrder(kind, told.reply, tolka.getSetting('IgnoreWHStock', 0) !== 0);
  }

  #offer({ before, items, places }: OrderGoods, entered: KeptGoods): void {
    const { asker, kind } = this;
    this.#before = before;
    this.goods = new Goods(items, {
      placesOf: ({ ItemID }) => places.get(ItemID) ?? [],
      onChange: this.unsaved.keep,
    });
    this.goods.restore(entered);
    this.places = new GoodsPlaces(this, this.goods, {
      asker,
      quantity: kind.entered,
      operation: kind.operation,
      checks: [isInWholePacks(kind.way === 'in' ? 'Load' : 'Unload'), kind.way === 'in' ? isStored : hasRoom],
    });
    this.states = kind.way === 'out' ? statesIn(this.goods.lines) : [];
    this.items = this.#list();
  }

  /** What van and warehouse hold by now. What she has entered stays. */
  async renew(): Promise<void> {
    const order = await this.#ask();
    if (!order) return;
    if (order.items.length === 0) return this.#closeGone(this.kind.none);
    const { kept } = this.goods;
    const { ItemFilterID } = this;
    const { OrderID } = this.items;
    this.#offer(order, kept);
    await this.items.load();
    this.items.orderBy(OrderID);
    this.#showState(ItemFilterID);
  }

  // The items -------------------------------------------------------------------------------------------------------

  #list(): ItemList<OrderLine, TeamOrderController> {
    const { goods, kind, places, utils } = this;
    const isIn = kind.way === 'in';
    return new ItemList<OrderLine, TeamOrderController>(this, {
      all: () => goods.lines,
      isEntered: ({ ItemQty }) => ItemQty > 0,
      entered: () => goods.entered,
      keypad: {
        fieldList: [
          {
            fieldName: 'ItemQty',
            fieldType: 'unitQty',
            title: kind.entered,
            focusUnitFieldName: kind.unit,
            available: ({ MostQty }) => (Number.isFinite(MostQty) ? MostQty : null),
            confirm: this.confirmItemQty,
            list: places.list(),
          },
        ],
        ...(isIn && {
          keys: (line: OrderLine) => proposalKeys(this, line),
          onUnitQuantityTap: async (key: string, line: OrderLine) => {
            const proposal = proposals.find((one) => one.key === key);
            if (proposal) await this.confirmItemQty(line, proposal.quantity(line));
          },
        }),
      },
      orders: () => (isIn ? [...orders, byAsked] : orders),
      firstOrder: isIn ? byAsked.OrderID : orders[0]!.OrderID,
      row: (line) => ({
        quantity: utils.unitCounts(line, line.ItemQty),
        stock:
          line.OwnerVanQty > 0
            ? this.text(texts.onVan, utils.unitText(line, line.OwnerVanQty))
            : this.text(texts.noneOnVan),
        about:
          isIn && line.OwnerSRQty > 0
            ? ` · ${this.text(texts.asked, utils.unitText(line, line.OwnerSRQty))}`
            : undefined,
        isOut: line.MostQty === 0,
        below: this.objectionTo(line),
      }),
      step: (line, way) => this.confirmItemQty(line, line.ItemQty + way * normalPack(line, line[kind.unit])),
      ...(isIn && { hold: (line: OrderLine) => this.showAbout(line) }),
      figure: () => [this.text(texts.value), utils.money(this.OrderStockValue)],
      next: () => this.showSummary(),
      actions: () => actions,
      totals: () => ({ NumberOfItems: goods.entered.length, TotaLValue: this.OrderStockValue }),
    });
  }

  #state: number | undefined;
  readonly #isInState = ({ places }: OrderLine): boolean =>
    places.some(({ ItemStatusID }) => ItemStatusID === this.#state);
  /** In which state the listed goods are; undefined for all. What is scanned is shown whatever its state. */
  get ItemFilterID(): number | undefined {
    return this.items.showsOnly(this.#isInState) ? this.#state : undefined;
  }
  onStateTap = (tap: KeyTap): void => this.#showState(tappedState(tap));

  #showState(state: number | undefined): void {
    const { items } = this;
    this.#state = state;
    if (items.showsOnly(this.#isInState) === (state !== undefined)) items.filter();
    else items.showOnly(this.#isInState);
  }

  objectionTo({ ItemID }: OrderLine): string | undefined {
    const message = this.objections.get(ItemID);
    return message && this.text(message);
  }

  /** The item that is looked at by itself. */
  about: OrderLine | undefined;
  showAbout(line: OrderLine): void {
    this.about = line;
    const titlebar = { title: texts.about, subtitle: this.lan(line, 'ItemName') };
    this.openPage({ name: 'about', titlebar });
  }

  /** Of the whole item. In which state it is, is asked before it is ordered. */
  async confirmItemQty(line: OrderLine, value: number): Promise<Answer> {
    const { app, asker, goods, kind } = this;
    const checks: Check<Entry & { app: typeof app }>[] = [
      isInWholePacks(kind.way === 'in' ? 'Load' : 'Unload'),
      isThere(kind),
    ];
    if (value < 0 || !(await agree(checks, { app, line, value }, asker))) return false;
    goods.enter(line, { ItemQty: value });
    return true;
  }

  /** Takes the place of whatever was entered, of sound goods as far as there are enough. */
  enterSound(line: OrderLine, value: number): void {
    const { goods } = this;
    goods.enter(line, { ItemQty: value });
    const sound = line.places.find(({ ItemStatusID }) => ItemStatusID === 0);
    if (line.places.length > 1 && sound && value <= sound.ExistQty)
      goods.enterAt(line, sound, { ItemQty: value }, { keepsTotal: true });
  }

  /** Everything that is listed leaves the van, of one state where only that is listed. */
  unloadAll(): void {
    const { goods, ItemFilterID, items } = this;
    goods.together(() => {
      for (const line of items.store.rows)
        for (const place of line.places)
          if (ItemFilterID === undefined || place.ItemStatusID === ItemFilterID)
            goods.enterAt(line, place, { ItemQty: place.ExistQty });
    });
  }

  async reset(): Promise<void> {
    if ((await this.core.showConfirmMessage('ConfirmReset')) !== true) return;
    this.goods.restore(this.#before);
    this.unsaved.keep();
    await this.items.startAgain();
  }

  readBarcode(code: string): unknown {
    return this.page?.name === 'items' ? this.items.readBarcode(code) : undefined;
  }

  // What it comes to ------------------------------------------------------------------------------------------------

  get OrderStockValue(): number {
    return this.utils.toMoney(sumOf(this.goods.entered, ({ ItemPrice, ItemQty }) => ItemPrice * ItemQty));
  }
  get vanValue(): number {
    return this.utils.toMoney(
      sumOf(this.goods.lines, ({ ItemPrice, OwnerVanQty }) => ItemPrice * OwnerVanQty),
    );
  }
  /** What his van may still take. An order that came back is counted in the company's figure. */
  get availableValue(): number {
    const { goods, kind, utils } = this;
    const [line] = goods.lines;
    const own = kind.isBack ? sumOf(goods.lines, ({ ItemPrice, OwnerSRQty }) => ItemPrice * OwnerSRQty) : 0;
    return utils.toMoney((line?.OwnerAvailableStockVal ?? 0) + own);
  }

  onHeaderTap = async (tap: KeyTap): Promise<void> => {
    await this.form.onTap(tap);
    this.unsaved.keep();
  };

  /** Quantities change on the summary too, and what is on the van changes meanwhile. */
  async #isReady(): Promise<boolean> {
    const { availableValue, core, form, goods, kind, OrderStockValue, utils } = this;
    const isIn = kind.way === 'in';
    const missing = isIn ? [] : goods.entered.filter(isMoreThanHeld);
    this.objections = new Map(missing.map(({ ItemID }) => [ItemID, 'ExceedOwnerVan']));
    if (goods.entered.length === 0) await core.showMessage('EnterQty');
    else if (missing.length > 0) await core.showMessage('ExceedOwnerVan');
    else if (isIn && OrderStockValue > availableValue)
      await core.showMessage('ExceedSalemanCap', [utils.moneyText(availableValue)]);
    else if (
      kind.hasDate &&
      !(form.values.LoadDate && form.values.LoadDate >= toTolkaString(utils.getToday()))
    )
      // It may have been chosen before midnight.
      await core.showMessage('MustHaveLoadDate');
    else return this.places.askAll();
    return false;
  }

  async showSummary(): Promise<void> {
    if (!(await this.#isReady())) return;
    this.typed = '';
    this.openPage({
      name: 'summary',
      titlebar: { ...this.titlebar, title: texts.summary, option2: 'titlebarSearch' },
    });
  }

  /** What is looked for on the summary. */
  typed = '';
  geTitlebarSearchData(text: string): void {
    this.typed = text;
  }
  get summaryRows(): readonly OrderLine[] {
    const { core, goods, items, typed } = this;
    const { compare } = items.orders.find(({ OrderID }) => OrderID === items.OrderID) ?? items.orders[0]!;
    return itemSearch(core.LangTag)(typed)(goods.entered).toSorted(compare(core.LangTag));
  }
  onSummaryItemTap = (tap: RecordTap<OrderLine>): unknown => this.items.onItemListItemTap(tap);
  onSummaryTap = async (tap: KeyTap): Promise<void> => {
    if (tap.key === 'Confirm') await this.confirm();
    else await this.moreOfSummary.tap(tap);
  };

  // The decision ----------------------------------------------------------------------------------------------------

  async confirm(): Promise<void> {
    if (!(await this.#isReady())) return;
    const { config, core, kind, OrderStockValue, utils, vanValue } = this;
    const then = kind.way === 'in' ? vanValue + OrderStockValue : vanValue - OrderStockValue;
    const told = [
      utils.moneyText(OrderStockValue),
      this.lan(config.owner, 'OwnerDesc'),
      utils.moneyText(then),
    ];
    if ((await core.showConfirmMessage(kind.question, told)) === true) await this.#send();
  }

  async #send(): Promise<void> {
    const { app, asker, config, core, form, kind } = this;
    const { OwnerID, SRNumber, WHID } = config.owner;
    const results = await sendOrder(app, {
      kind,
      owner: config.owner,
      unheard: this.#unheard,
      onSent: (unheard) => {
        this.#unheard = unheard;
        this.unsaved.keep();
      },
      fields: {
        hhUserId: core.getIntSetting('HHUserID', 0),
        selectedOwnerId: OwnerID,
        ...(kind.isBack && { sRNumber: SRNumber, whID: WHID }),
        ...(kind.way === 'in' && { useAC: this.#isAllowed ? 1 : 0 }),
        ...(kind.hasDate && { LoadDate: form.values.LoadDate }),
        dataToConfirm: JSON.stringify(this.#ordered),
      },
    });
    const [first] = results ?? [];
    if (!results || !first) return;
    if (first.MessageCode === kind.success || first.MessageCode === 'OrderHasArrived')
      return this.#finish(first);
    this.objections = new Map(
      results.flatMap(({ ItemID, MessageCode }) => (ItemID === null ? [] : [[ItemID, MessageCode] as const])),
    );
    if (first.MessageCode === GONE) return this.#closeGone(GONE);
    if (first.MessageCode !== 'NotEqualStandardStock' || this.#isAllowed)
      return core.showMessage(first.MessageCode);
    const approval = await asker.approvals.ask(DEVIATION, {
      covers: this.#quantities,
      messageCode: 'StandardStockDeviation',
      reasons: 'ifWanted',
      ACCustomField4: first.SRNumber,
      ACCustomField5: kind.type,
    });
    if (approval) await this.#send();
  }

  get #quantities(): Figures {
    return Object.fromEntries(this.goods.entered.map(({ ItemID, ItemQty }) => [ItemID, ItemQty]));
  }
  /** What was ordered when a supervisor allowed it, or less. */
  get #isAllowed(): boolean {
    return this.asker.approvals.covers(DEVIATION, this.#quantities);
  }

  /** An entry for each state of an item. */
  get #ordered(): OrderedLine[] {
    return this.goods.entered.flatMap(({ ItemID, ItemQty, ItemUnitID1, places }) =>
      (places.length > 0 ? places : [{ ItemQty, ItemStatusID: 0 }])
        .filter((place) => place.ItemQty > 0)
        .map((place) => ({
          ItemID,
          ItemUnitID: ItemUnitID1,
          ItemQty: place.ItemQty,
          ItemStatusID: place.ItemStatusID,
        })),
    );
  }

  async #finish({ MessageCode, SRNumber }: OrderResult): Promise<void> {
    const { action, asker, core, data, kind } = this;
    const number = SRNumber ?? '';
    const step = kind.isBack ? 'SendBackAutoLoadUnLoad' : 'CreateAutoLoadUnloadOrder';
    await data.transaction(async (tx) => {
      await asker.approvals.save(tx, { type: kind.type, number, date: toTolkaString(core.getDate()) });
      await action[step](tx, number, kind.type, kind.way === 'out');
    });
    await this.#leave();
    if (MessageCode === kind.success) core.tell(MessageCode, [number]);
    else await core.showMessage(MessageCode, [number]);
  }

  /** The company has no such order any more. It may have taken hers, and she has not heard of it. */
  async #closeGone(message: string): Promise<void> {
    const { app, config, core, kind } = this;
    const unheard = this.#unheard;
    const known = unheard ? await askReport(app, config.owner) : [];
    if (!known) return;
    const arrived = unheard && findArrived(known, { kind, owner: config.owner }, unheard);
    if (arrived) return this.#finish(arrived);
    await core.showMessage(message);
    await this.#leave();
  }

  async reject(): Promise<void> {
    const { action, app, config, core, data, kind, sync } = this;
    const { OwnerID, SRNumber, WHID } = config.owner;
    const { reject } = kind;
    if (
      !reject ||
      (await core.showConfirmMessage(reject.question, [this.lan(config.owner, 'OwnerDesc')])) !== true
    )
      return;
    const told = await sync.request(reject.operation, {
      selectedOwnerId: OwnerID,
      ...(kind.isBack && { sRNumber: SRNumber, whID: WHID }),
    });
    if (!told.ok) return told.message === GONE ? this.#closeGone(GONE) : tellFailure(app, told);
    await data.transaction((tx) =>
      kind.isBack
        ? action.DeleteAutoLoadUnLoad(tx, SRNumber ?? '', kind.type, kind.way === 'out')
        : action.DeleteStockRequest(tx, OwnerID),
    );
    await this.#leave();
  }

  async #leave(): Promise<void> {
    await this.unsaved.forget();
    this.core.removePanel(this);
  }

  onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();
}

const isMoreThanHeld = ({ ItemQty, MostQty, places }: OrderLine): boolean =>
  ItemQty > MostQty || places.some((place) => place.ItemQty > place.ExistQty);

const isThere =
  ({ way }: OrderKind): Check<Entry & { app: TeamOrderController['app'] }> =>
  ({ app, line, value }) =>
    value > line.MostQty
      ? {
          message: way === 'in' ? 'WarehouseHasOnly' : 'QtyOverVan',
          params: [app.utils.unitText(line, line.MostQty) || '0'],
        }
      : undefined;

const isStored: Check<PlacedQuantity<OrderedItem>> = ({ app, line, place, value }) =>
  value > place.ExistQty
    ? { message: 'WarehouseHasOnly', params: [app.utils.unitText(line, place.ExistQty) || '0'] }
    : undefined;

const orders: readonly ItemOrder<OrderLine>[] = [
  { OrderID: 0, name: texts.byVan, compare: () => (a, b) => a.OwnerVanQty - b.OwnerVanQty },
  { OrderID: 1, ...byName },
  { OrderID: 2, ...byNumber },
];
const byAsked: ItemOrder<OrderLine> = {
  OrderID: 3,
  name: texts.byAsked,
  compare: (tag) => (a, b) => b.OwnerSRQty - a.OwnerSRQty || byName.compare(tag)(a, b),
};

const keys = listKeys<TeamOrderController>(({ items }) => items);

const actions: readonly ScreenAction<TeamOrderController>[] = [
  keys.entered,
  keys.categories,
  keys.orderBy,
  {
    key: 'CopyOption',
    icon: 'copy',
    text: texts.copy,
    isOffered: ({ kind }) => kind.way === 'in',
    tap: copyProposals,
  },
  {
    key: 'UnloadAll',
    icon: 'up',
    text: texts.everything,
    isOffered: ({ kind }) => kind.way === 'out',
    tap: (screen) => screen.unloadAll(),
  },
  { key: 'Reset', icon: 'undo', text: texts.reset, tap: (screen) => screen.reset() },
  { key: 'Refresh', icon: 'sync', text: texts.refresh, tap: (screen) => screen.renew() },
  {
    key: 'Reject',
    icon: 'ban',
    text: texts.reject,
    isOffered: ({ kind }) => kind.reject !== undefined,
    tap: (screen) => screen.reject(),
  },
];
