/**
 * A load or an unload for the van of a salesman: his supervisor changes the quantities, looks at all of them once more, and orders them, or
 * lets nothing come of it. What differs between the orders stands in `orderKinds.ts`, how their goods are listed in `orderList.ts`.
 */
import { toTolkaString } from '../../base/dates.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { KeptGoods } from '../../documents/Goods.ts';
import { GoodsPlaces } from '../../documents/GoodsPlaces.ts';
import type { ItemList } from '../../documents/ItemList.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap } from '../../kit/label.ts';
import { agree } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { Form } from '../../ui/form/Form.ts';
import type { Answer } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { GoodsSummary } from '../document/GoodsSummary.ts';
import { tappedState } from '../document/stateChips.ts';
import { type OrderKind, type OrderKindName, orderKinds } from './orderKinds.ts';
import { itemChecks, keys, orderList, placeChecks } from './orderList.ts';
import { type OrderOwner, ofSalesman } from './orderRows.ts';
import { type OrderedItem, type OrderGoods, type OrderLine, readOrder } from './readOrder.ts';
import {
  askKnown,
  findArrived,
  type OrderResult,
  sendOrder,
  tellFailure,
  type Unheard,
} from './sendOrder.ts';
import { TeamOrder } from './TeamOrder.ts';
import texts from './texts.ts';

interface TeamOrderConfig {
  kind: OrderKindName;
  owner: OrderOwner;
}

interface OrderHeader {
  /**
   * A day as `toTolkaString` writes it, which can be compared as text. Null until a day is chosen.
   */
  LoadDate: string | null;
}

/** A supervisor allows it where the company wants more or less than what the van usually holds. */
const DEVIATION = 'StockDeviation';
/** The company's answer where somebody was quicker. */
const GONE = 'OrderIsDealtWith';

export class TeamOrderController extends ScreenController<TeamOrderConfig> {
  readonly asker = new UserAsker(this.app);
  /**
   * This and the next three fields are set by `initPanel`, not by the constructor. Nothing may
   * read them before it has the company's answer.
   */
  order!: TeamOrder;
  places!: GoodsPlaces<OrderedItem>;
  items!: ItemList<OrderLine, TeamOrderController>;
  form!: Form<OrderHeader>;
  /**
   * The summary is given functions because `renew` replaces the order and the list: a value handed
   * over here would go stale.
   */
  readonly summary = new GoodsSummary<OrderLine, TeamOrderController>(this, {
    items: () => this.items,
    way: () => this.kind.way,
    onVan: ({ OwnerVanQty }) => OwnerVanQty,
    objection: (line) => this.objectionTo(line),
    actions: () => [keys.orderBy],
    confirm: () => this.confirm(),
  });
  /** What the company has objected to, by the items' ids. */
  objections: ReadonlyMap<number, string> = new Map();
  /**
   * An order that was sent and whose answer is not known. It is kept with the unsaved work, given
   * to `sendOrder` at the next try, and compared with the company's orders in `#closeGone`.
   */
  #unheard: Unheard | undefined;
  readonly unsaved = new UnsavedWork(this, {
    entered: () => ({ goods: this.goods.kept, header: this.form.values, unheard: this.#unheard }),
  });

  get kind(): OrderKind {
    return orderKinds[this.config.kind];
  }

  get goods(): TeamOrder['goods'] {
    return this.order.goods;
  }
  get states(): TeamOrder['states'] {
    return this.order.states;
  }

  async initPanel({ owner }: TeamOrderConfig): Promise<unknown> {
    const { app, kind } = this;
    const kept = this.unsaved.takeUp();
    const order = await this.#ask();
    if (!order) return this.refuse();
    // Has to be set before the check for an empty order: `#closeGone` reads it to find out whether
    // the goods are gone because her own order has arrived.
    this.#unheard = kept?.unheard;
    if (order.items.length === 0) {
      await this.#closeGone(kind.none);
      return this.refuse();
    }
    this.titlebar = { title: kind.title, subtitle: this.lan(owner, 'OwnerDesc') };
    // Unloads have no date field. For loads, the setting 1 begins without a date, so she must
    // choose one; any other value begins with today.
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
    this.#offer(order, kept?.goods);
    await this.items.load();
    // What has come back is looked at first. All else is a key away.
    if (kind.isBack) this.items.showEntered();
    this.openPage({ name: 'items', titlebar: this.titlebar });
    return true;
  }

  /** The order of another salesman is opened while this one is not finished: nobody may take the one for the other. */
  refreshPanel(config: TeamOrderConfig): Promise<void> {
    // The number is part of the comparison because one salesman can have several orders that came
    // back.
    return this.unsaved.giveWay(config, ({ kind, owner }) => [kind, owner.OwnerID, owner.SRNumber]);
  }

  async #ask(): Promise<OrderGoods | undefined> {
    const { app, config, kind, sync, tolka } = this;
    const { OwnerID, SRNumber, WHID } = config.owner;
    // For a new order this is false, which adds nothing when it is spread below. One that came
    // back is named by its number and warehouse.
    const named = kind.isBack && { sRNumber: SRNumber, whID: WHID };
    const told = await sync.request<{ data?: unknown; data1?: unknown }>(
      kind.details,
      { supervisorId: OwnerID, ...named },
      ofSalesman,
    );
    if (!told.ok) return tellFailure(app, told);
    return readOrder(kind, told.reply, tolka.getSetting('IgnoreWHStock', 0) !== 0);
  }

  /**
   * The order of the steps matters: `goods` is read through `this.order`, and the places and the
   * list are built on those goods. What was entered replaces the quantities the new `TeamOrder`
   * starts with.
   */
  #offer(goods: OrderGoods, entered: KeptGoods | undefined): void {
    const { asker, kind, utils } = this;
    this.order = new TeamOrder(kind, goods, {
      toMoney: (value) => utils.toMoney(value),
      onChange: this.unsaved.keep,
    });
    if (entered) this.goods.restore(entered);
    this.places = new GoodsPlaces(this, this.goods, {
      asker,
      quantity: kind.entered,
      operation: kind.operation,
      checks: placeChecks(kind),
    });
    this.items = orderList(this);
  }

  /** What van and warehouse hold by now. What she has entered stays. */
  async renew(): Promise<void> {
    const order = await this.#ask();
    // After a failed request the order stays as it is, with the figures from before.
    if (!order) return;
    if (order.items.length === 0) return this.#closeGone(this.kind.none);
    // Goods, filter and sorting are read before `#offer`, which replaces the objects they come
    // from. They are put back on the new ones below.
    const { kept } = this.goods;
    const { ItemFilterID } = this;
    const { OrderID } = this.items;
    this.#offer(order, kept);
    await this.items.load();
    this.items.orderBy(OrderID);
    this.#showState(ItemFilterID);
  }

  // The items -------------------------------------------------------------------------------------------------------

  #state: number | undefined;
  /**
   * One function for the life of the panel, given to the list both to set the filter and to ask
   * for it. It reads `#state` when it runs, so a change of state needs no new function.
   */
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
    // From sound to damaged the filter stays on and is run again. From all to damaged, or from
    // damaged to all, it has to be switched, which `showOnly` does.
    if (items.showsOnly(this.#isInState) === (state !== undefined)) items.filter();
    else items.showOnly(this.#isInState);
  }

  /**
   * The map holds message codes; they become text here, in the language in use.
   */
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
    // The old quantity stays when this answers false. A value below 0 is turned down without a
    // message; the checks may put a question to her.
    if (value < 0 || !(await agree(itemChecks(kind), { app, line, value }, asker))) return false;
    goods.enter(line, { ItemQty: value });
    return true;
  }

  async reset(): Promise<void> {
    if ((await this.core.showConfirmMessage('ConfirmReset')) !== true) return;
    // Back to the quantities that were ordered before, which for an order that came back are not
    // 0.
    this.order.startAgain();
    this.unsaved.keep();
    await this.items.startAgain();
  }

  readBarcode(code: string): unknown {
    // A scan on the summary or on the page about one item does nothing.
    return this.page?.name === 'items' ? this.items.readBarcode(code) : undefined;
  }

  onHeaderTap = async (tap: KeyTap): Promise<void> => {
    await this.form.onTap(tap);
    this.unsaved.keep();
  };

  /** Quantities change on the summary too, and what is on the van changes meanwhile. */
  async #isReady(): Promise<boolean> {
    // Stops at the first condition that fails, so she sees one message at a time. The states of
    // the goods are asked for last, when all else is in order.
    const { app, core, form, goods, kind, order, utils } = this;
    // Only a load is measured against what the van may still take. That figure can be below 0, and
    // the message then names 0.
    const { availableValue, missing, value } = order;
    // Begins the objections anew, so those from an earlier answer of the company disappear. With
    // 38 entered and 12 on the van, the item is marked.
    this.objections = new Map(missing.map(({ ItemID }) => [ItemID, 'ExceedOwnerVan']));
    // It may be left open over night.
    if (!app.survey.hasClockedIn) await core.showMessage('DoClockIn');
    else if (goods.entered.length === 0) await core.showMessage('EnterQty');
    else if (missing.length > 0) await core.showMessage('ExceedOwnerVan');
    else if (kind.way === 'in' && value > availableValue)
      await core.showMessage('ExceedSalemanCap', [utils.moneyText(Math.max(0, availableValue))]);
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
    this.summary.open({ ...this.titlebar, title: texts.summary });
  }

  geTitlebarSearchData(text: string): void {
    this.summary.typed = text;
  }

  // The decision ----------------------------------------------------------------------------------------------------

  async confirm(): Promise<void> {
    // Quantities may have changed on the summary since Next was tapped, so the checks run again.
    if (!(await this.#isReady())) return;
    const { config, core, kind, order, utils } = this;
    // With 100 on the van, an order worth 30 is told as 130 afterwards for a load and 70 for an
    // unload.
    const told = [
      utils.moneyText(order.value),
      this.lan(config.owner, 'OwnerDesc'),
      utils.moneyText(order.thenOnVan),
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
      // Kept at once, before the answer is known, so that the note is still there if the app is
      // closed meanwhile.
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
        dataToConfirm: JSON.stringify(this.order.ordered),
      },
    });
    const [first] = results ?? [];
    // Without an answer the order stays open as it is, and she can confirm it again.
    if (!results || !first) return;
    // In both cases the company has the order, so it is noted and closed alike; `#finish` tells
    // them apart only in the message.
    if (first.MessageCode === kind.success || first.MessageCode === 'OrderHasArrived')
      return this.#finish(first);
    // A result without an item is about the order as a whole. It is shown as a message and marks
    // no line.
    this.objections = new Map(
      results.flatMap(({ ItemID, MessageCode }) => (ItemID === null ? [] : [[ItemID, MessageCode] as const])),
    );
    if (first.MessageCode === GONE) return this.#closeGone(GONE);
    // A deviation leads to the question for an approval once. If it comes back although one covers
    // these quantities, it is shown as a message, so `#send` does not go round in circles.
    if (first.MessageCode !== 'NotEqualStandardStock' || this.#isAllowed)
      return core.showMessage(first.MessageCode, [this.lan(config.owner, 'OwnerDesc')]);
    // The approval is tied to the quantities as they are now. After it is given, the same order is
    // sent again, a load with useAC 1.
    const approval = await asker.approvals.ask(DEVIATION, {
      covers: this.order.quantities,
      messageCode: 'StandardStockDeviation',
      reasons: 'ifWanted',
      ACCustomField4: first.SRNumber,
      ACCustomField5: kind.type,
    });
    if (approval) await this.#send();
  }

  /** What was ordered when a supervisor allowed it, or less. */
  get #isAllowed(): boolean {
    // Allowed for 48, the order may go out with 48 or fewer. With 96 an approval is needed again.
    return this.asker.approvals.covers(DEVIATION, this.order.quantities);
  }

  async #finish({ MessageCode, SRNumber }: OrderResult): Promise<void> {
    const { action, asker, config, core, data, kind } = this;
    // One that came back has its number, which the company need not say again.
    const number = SRNumber ?? config.owner.SRNumber ?? '';
    const step = kind.isBack ? 'SendBackAutoLoadUnLoad' : 'CreateAutoLoadUnloadOrder';
    // The approval and the note of the order are written together or not at all. If this fails,
    // `#leave` is not reached and the order stays open for another try.
    await data.transaction(async (tx) => {
      await asker.approvals.save(tx, { type: kind.type, number, date: toTolkaString(core.getDate()) });
      await action[step](tx, number, kind.type, kind.way === 'out');
    });
    // Closes first, so the message does not stand over an order that is done.
    await this.#leave();
    if (MessageCode === kind.success) core.tell(MessageCode, [number]);
    else await core.showMessage(MessageCode, [number]);
  }

  /** The company has no such order any more. It may have taken hers, and she has not heard of it. */
  async #closeGone(message: string): Promise<void> {
    const { app, config, core, kind } = this;
    const unheard = this.#unheard;
    const about = { kind, owner: config.owner };
    // The company is asked for its orders only if one of hers is still without an answer. If that
    // request fails, nothing is closed, since it is not known whether hers has arrived.
    const known = unheard ? await askKnown(app, about) : [];
    if (!known) return;
    const arrived = unheard && findArrived(known, about, unheard);
    // Hers has arrived: it is noted like one that was answered straight away, and the message that
    // it is gone is left out.
    if (arrived) return this.#finish(arrived);
    await core.showMessage(message);
    await this.#leave();
  }

  async reject(): Promise<void> {
    const { action, app, config, core, data, kind, sync } = this;
    const { OwnerID, SRNumber, WHID } = config.owner;
    const { reject } = kind;
    // Kinds of orders that cannot be rejected have no `reject`, and nothing is asked.
    if (
      !reject ||
      (await core.showConfirmMessage(reject.question, [this.lan(config.owner, 'OwnerDesc')])) !== true
    )
      return;
    const told = await sync.request(reject.operation, {
      selectedOwnerId: OwnerID,
      ...(kind.isBack && { sRNumber: SRNumber, whID: WHID }),
    });
    // The company may have dealt with it already, for example by a first rejection whose answer
    // was lost. The order then closes; after other failures it stays open.
    if (!told.ok) return told.message === GONE ? this.#closeGone(GONE) : tellFailure(app, told);
    // An order that came back is noted by its number, a request by the id of the salesman.
    await data.transaction((tx) =>
      kind.isBack
        ? action.DeleteAutoLoadUnLoad(tx, SRNumber ?? '', kind.type, kind.way === 'out')
        : action.DeleteStockRequest(tx, OwnerID),
    );
    await this.#leave();
  }

  async #leave(): Promise<void> {
    // Forgotten before the panel goes, so that the finished order is not taken up again as unsaved
    // work.
    await this.unsaved.forget();
    this.core.removePanel(this);
  }

  onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();
}
