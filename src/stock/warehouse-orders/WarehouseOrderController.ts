/**
 * An order for a van, in the warehouse. Its keeper looks at the quantities and accepts it; who picks it counts the goods from nothing up to
 * what was ordered, pieces by their numbers. What was picked outlives a killed app, and nobody else picks the same order meanwhile.
 */
import { sumOf } from '../../base/arrays.ts';
import { fingerprint } from '../../base/encodings.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { normalPack } from '../../core/utils/units.ts';
import { sql } from '../../data/sql.ts';
import { type ItemStatus, SOUND } from '../../data/tables/stock.ts';
import { asWhole, Goods, type GoodsLine, type KeptGoods } from '../../documents/Goods.ts';
import { GoodsPlaces, type PlacedQuantity } from '../../documents/GoodsPlaces.ts';
import { ItemList, listKeys } from '../../documents/ItemList.ts';
import type { ScreenAction } from '../../documents/MoreKeys.ts';
import { isToldOneByOne, placeIn, placeKey } from '../../documents/places.ts';
import { operation } from '../../documents/serials.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { Check } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import type { Answer } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { type Stage, type StageName, stages } from './stages.ts';
import texts from './texts.ts';
import type { ConfirmedLine, WarehouseLine, WarehouseOrder } from './warehouseRows.ts';
import {
  askGoods,
  confirmedLines,
  confirmOrder,
  giveUpOrder,
  holdOrder,
  isUnload,
  leaveOrder,
  type OrderedGoods,
} from './warehouseService.ts';

interface WarehouseOrderConfig {
  stage: StageName;
  order: WarehouseOrder;
}

/**
 * ItemQty is left out because in the lines it means what has been entered. The ordered quantity is
 * kept beside it under its own name.
 */
interface PickedItem extends Omit<WarehouseLine, 'ItemQty'> {
  /** What was ordered. */
  ExpectedQty: number;
}
type PickedLine = GoodsLine<PickedItem>;

const STATES = sql<ItemStatus>`SELECT * FROM bfrdItemStatus`;

export class WarehouseOrderController extends ScreenController<WarehouseOrderConfig> {
  readonly asker = new UserAsker(this.app);
  /**
   * These three are made in `#offer`, once the goods have been fetched; nothing may use them
   * before that.
   */
  goods!: Goods<PickedItem>;
  places!: GoodsPlaces<PickedItem>;
  items!: ItemList<PickedLine, WarehouseOrderController>;
  /**
   * The goods are kept together with the fingerprint of the order. `initPanel` needs both to
   * decide whether the kept quantities still fit.
   */
  readonly unsaved = new UnsavedWork(this, {
    entered: () => ({ goods: this.goods.kept, ordered: this.#ordered }),
  });
  /** What the quantities were entered for: an order that went back may come again with other goods. */
  #ordered = '';

  get stage(): Stage {
    return stages[this.config.stage];
  }
  /**
   * A picker has to enter quantities. A keeper may change them only where the setting is 1, and
   * otherwise just looks and answers.
   */
  get mayChange(): boolean {
    return this.stage.isPicking || this.tolka.getSetting('WHMCanEditAutoLoad', 0) === 1;
  }

  /**
   * The order of steps counts: the kept work is taken up, the goods are fetched, and for picking
   * the order is held. Only then are the lines built, and the quantities are put in last, since
   * `restore` needs `goods` to be there. Without goods, or without the hold, the screen is
   * refused.
   */
  async initPanel({ order }: WarehouseOrderConfig): Promise<unknown> {
    const { app, stage } = this;
    const kept = this.unsaved.takeUp();
    const told = await askGoods(app, stage, order);
    if (!told || (stage.isPicking && !(await holdOrder(app, order)))) return this.refuse();
    this.titlebar = {
      title: stage.title,
      subtitle: `${this.lan(order, 'OwnerDesc')} · ${order.StockIONumber}`,
    };
    const states = await this.data.transaction((tx) => tx.getHash('ItemStatusID', STATES));
    this.#offer(told, states);
    const ordered = orderedGoods(told);
    // The company may tell the same lines in another order.
    this.#ordered = fingerprint(
      ordered
        .map((line) => JSON.stringify(line))
        .sort()
        .join(),
    );
    const isSame = kept?.ordered === this.#ordered;
    // Work that was kept is used only for the same goods. Otherwise a picker starts from nothing
    // and a keeper from what was ordered.
    this.goods.restore(kept && isSame ? kept.goods : stage.isPicking ? [] : ordered);
    await this.items.load();
    return true;
  }

  /** Another order is opened while this one is not finished. */
  refreshPanel(config: WarehouseOrderConfig): Promise<void> {
    // Stage, type and number together tell one order from another.
    return this.unsaved.giveWay(config, ({ order, stage }) => [
      stage,
      order.StockIOType,
      order.StockIONumber,
    ]);
  }

  /**
   * Only picking took hold of the order in `initPanel`, so only picking lets go of it.
   */
  onRemovePanel(): void {
    const { app, config, stage } = this;
    if (stage.isPicking) this.run(() => leaveOrder(app, config.order));
  }

  /**
   * Makes the lines from the reply: ItemQty becomes ExpectedQty, and items without numbered pieces
   * go through `asWhole`. Then it builds the goods, the places upon them and the list upon both,
   * in this order, as each takes the one before.
   */
  #offer({ lines, pieces, states }: OrderedGoods, names: ReadonlyMap<number, ItemStatus>): void {
    const { asker, stage } = this;
    const items = lines.map(({ ItemQty, ...line }): PickedItem => {
      const item = { ...line, ExpectedQty: ItemQty };
      return pieces.has(line.ItemID) ? item : asWhole(item);
    });
    this.goods = new Goods(items, {
      placesOf: ({ ItemID }) => {
        const own = pieces.get(ItemID);
        // A numbered piece is a place of its own with room for one. For a sound piece the name of
        // the state is left out.
        if (own)
          return own.map(({ ItemBatch, ItemStatusID }) => {
            const name = ItemStatusID === SOUND ? undefined : names.get(ItemStatusID);
            return placeIn({ ItemStatusID, ...name }, { ItemBatch, ExistQty: 1 });
          });
        return (states.get(ItemID) ?? []).map(({ ItemQty, ItemStatusID }) => {
          // A picker finds in each state what was ordered in it. A keeper has no bound, as he may
          // give more than was asked for.
          const ExistQty = stage.isPicking ? ItemQty : Number.POSITIVE_INFINITY;
          return placeIn({ ItemStatusID, ...names.get(ItemStatusID) }, { ExistQty });
        });
      },
      onChange: this.unsaved.keep,
    });
    this.places = new GoodsPlaces(this, this.goods, {
      asker,
      quantity: stage.entered,
      operation: operation('Picking of a load', 'تجهيز حمولة'),
      checks: stage.isPicking ? [isExpected] : [],
      unknown: 'IncorrectSerial',
    });
    // Comes last because `#list` takes `goods` and `places` from the screen when it is called.
    this.items = this.#list();
  }

  // The goods -------------------------------------------------------------------------------------------------------

  #list(): ItemList<PickedLine, WarehouseOrderController> {
    const { config, goods, mayChange, places, stage, utils } = this;
    return new ItemList<PickedLine, WarehouseOrderController>(this, {
      all: () => goods.lines,
      isEntered: ({ ItemQty }) => ItemQty > 0,
      entered: () => goods.entered,
      keypad: {
        fieldList: [
          places.field({
            focusUnitFieldName: 'itemDefaultUnloadUnitID',
            ...(stage.isPicking && { available: ({ ExpectedQty }: PickedLine) => ExpectedQty }),
            confirm: this.confirmItemQty,
          }),
        ],
      },
      row: (line) => ({
        quantity: utils.unitCounts(line, line.ItemQty) || '0',
        stock: this.text(texts.ofOrder, utils.unitText(line, line.ExpectedQty)),
        isOut: stage.isPicking && line.ItemQty === line.ExpectedQty,
      }),
      ...(mayChange && {
        // A piece with a number cannot be counted by a step, so the keypad opens. For the rest the
        // new quantity goes the same way as a typed one, with the same checks.
        step: (line: PickedLine, way: 1 | -1) =>
          isToldOneByOne(line) ? this.openKeypad(line) : this.confirmItemQty(line, this.#stepped(line, way)),
      }),
      // For who may not change anything a tap on a line does nothing.
      open: (line) => (mayChange ? this.openKeypad(line) : undefined),
      figure: () => [
        this.text(stage.entered),
        this.text(texts.share, this.#units('ItemQty'), this.#units('ExpectedQty')),
      ],
      next: () => this.confirm(),
      nextText: stage.act,
      // Of an unload everything may stay on the van.
      mayGoOn: () => stage.isPicking || isUnload(config.order) || goods.entered.length > 0,
      actions: () => actions,
    });
  }

  /** In whole units, whatever is loose counts as one. */
  #units(of: 'ItemQty' | 'ExpectedQty'): number {
    // With packs of 12, an order of 24 counts as 2, and 13 entered also count as 2, because 13 /
    // 12 is rounded up.
    return sumOf(this.goods.lines, (line) => Math.ceil(line[of] / this.#packOf(line)));
  }
  /** Where packs are broken, single pieces are counted. */
  #packOf(line: PickedLine): number {
    // An order of 30 with packs of 12 leaves 6 over, so the pack is taken as 1 and the share is
    // told in single pieces, out of 30.
    const pack = wholePack(line);
    return line.ExpectedQty % pack === 0 ? pack : 1;
  }
  /** By a pack, but neither below nothing nor past what was ordered: that is where a picker wants to stop. */
  #stepped(line: PickedLine, way: 1 | -1): number {
    const { ExpectedQty, ItemQty } = line;
    // Of 30 ordered in packs of 12, a picker goes from 24 to 30 instead of 36. Once at 30 the
    // bound no longer holds: the next step gives 42, and `confirmItemQty` answers with its
    // message. Downwards, 5 less 12 ends at 0.
    const next = Math.max(0, ItemQty + way * wholePack(line));
    return this.stage.isPicking && ItemQty < ExpectedQty ? Math.min(next, ExpectedQty) : next;
  }

  openKeypad(line: PickedLine): Promise<boolean> {
    return this.items.keypad.show(line, 'ItemQty', { feature: line.places.length > 1 ? 'goods' : 'home' });
  }

  /**
   * False means that the value was not taken and nothing was changed. The upper bound is for
   * picking; a keeper may go past the order.
   */
  async confirmItemQty(line: PickedLine, value: number): Promise<Answer> {
    const { core, goods, stage, utils } = this;
    if (value < 0) return false;
    if (stage.isPicking && value > line.ExpectedQty) {
      await core.showMessage('ExceedExpectedQty', [utils.unitText(line, line.ExpectedQty)]);
      return false;
    }
    // The total and its places are entered as one change.
    goods.together(() => {
      // The total goes in first, and the places follow with `keepsTotal`, so that filling them
      // does not touch it. With 20 sound and 4 damaged ordered, 24 fills both places at once. At
      // 23 it is open which state is short, and the places are left as they are.
      goods.enter(line, { ItemQty: value });
      // All of it lies as the order says: nobody has to be asked for states.
      const isWhole = stage.isPicking && value === sumOf(line.places, ({ ExistQty }) => ExistQty);
      if (isWhole && !isToldOneByOne(line))
        for (const place of line.places)
          goods.enterAt(line, place, { ItemQty: place.ExistQty }, { keepsTotal: true });
    });
    return true;
  }

  /**
   * A code is tried as an item first, then as the number of a piece; the message comes when
   * neither knew it.
   */
  async readBarcode(code: string): Promise<void> {
    const { core, items, mayChange, places } = this;
    const found = await items.scan(code);
    // Who may only look at it finds the item in the list.
    if (found) return mayChange ? items.enterScanned(found) : undefined;
    // Reached only if no item has this code. The keypad goes along, as the numbers may belong to
    // the line open in it.
    if (await places.readSerials(code, items.keypad)) return;
    await core.showMessage('InvalidBarcode', [code]);
  }

  // The answer ------------------------------------------------------------------------------------------------------

  async confirm(): Promise<void> {
    const { app, config, core, goods, places, stage } = this;
    const { order } = config;
    // Picking must match the order exactly, so too little is told as well as too much. A keeper
    // may differ, and nothing is listed for him.
    const open = stage.isPicking
      ? goods.lines.filter(({ ExpectedQty, ItemQty }) => ItemQty !== ExpectedQty)
      : [];
    if (open.length > 0)
      return core.showMessage('ItemNotValidQty', [open.map((line) => this.lan(line, 'ItemName')).join('\n')]);
    // Whatever is still unclear about the places is asked before the question, so that he agrees
    // to the goods as they will be sent.
    if (!(await places.askAll())) return;
    if ((await core.showConfirmMessage(stage.question, [order.StockIONumber])) !== true) return;
    const nameOfItem = (ItemID: number) => this.lan(goods.line(ItemID) ?? {}, 'ItemName') || String(ItemID);
    const outcome = await confirmOrder(app, stage, order, this.#confirmed, nameOfItem);
    // With 'open' the order is not settled, and screen and quantities stay for another try. Any
    // other outcome closes the screen, but only 'taken' is told as a success.
    if (outcome === 'open') return;
    await this.#leave();
    if (outcome === 'taken') core.tell(stage.told, [order.StockIONumber]);
  }

  /** Whatever is searched for, all of it. */
  get #confirmed(): ConfirmedLine[] {
    return this.goods.lines.flatMap((line): ConfirmedLine[] => {
      const { ItemID, ItemQty, places } = line;
      // Counted goods are told by state. An item for which no states came has no places, and its
      // whole quantity is sent under state 0.
      if (!isToldOneByOne(line))
        return confirmedLines(ItemID, places.length > 0 ? places : [{ ItemQty, ItemStatusID: 0 }]);
      // Numbered pieces go one by one: three of them make three lines with an ItemQty of 1.
      return places
        .filter((place) => place.ItemQty > 0)
        .map(({ ItemBatch, ItemStatusID }) => ({ ItemID, ItemSerial: ItemBatch, ItemQty: 1, ItemStatusID }));
    });
  }

  /**
   * Sending back and cancelling differ in the question and the name of the request. As in
   * `confirm`, an outcome of 'open' leaves the work where it is.
   */
  async giveUp(question: string, name: 'SendBackLoadOrder' | 'DeleteLoadOrder'): Promise<void> {
    const { app, config, core } = this;
    if ((await core.showConfirmMessage(question, [config.order.StockIONumber])) !== true) return;
    if ((await giveUpOrder(app, name, config.order)) !== 'open') await this.#leave();
  }

  /**
   * The kept work is dropped before the panel goes; otherwise `initPanel` could take it up again
   * for an order that is finished.
   */
  async #leave(): Promise<void> {
    await this.unsaved.forget();
    this.core.removePanel(this);
  }

  onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();
}

/**
 * The unit set for the item itself comes first, and DefaultUnloadUnitID stands in where there is
 * none.
 */
const wholePack = (line: PickedLine): number =>
  normalPack(line, line.itemDefaultUnloadUnitID ?? line.DefaultUnloadUnitID);

/** What a keeper begins with. */
function orderedGoods({ lines, states }: OrderedGoods): KeptGoods {
  // The result is what a keeper starts from and also what the fingerprint is made of, so the same
  // order has to give the same text each time.
  return lines.map(({ ItemID, ItemQty }) => {
    // The states are put in order for the fingerprint: the lines are sorted as text there, but the
    // states within a line are not.
    const at = states
      .get(ItemID)
      ?.toSorted((a, b) => a.ItemStatusID - b.ItemStatusID)
      .map((state) => [placeKey(placeIn(state)), { ItemQty: state.ItemQty }]);
    // Without states `at` is left out altogether, and the line has just its total.
    return [ItemID, { ItemQty, ...(at && { at: Object.fromEntries(at) }) }];
  });
}

/** No more than was ordered, of the item and in its state. */
const isExpected: Check<PlacedQuantity<PickedItem>> = ({ app, line, place, value }) => {
  // What is already entered at this place; the new value replaces it and is not added to it.
  const there = line.places.find((one) => placeKey(one) === placeKey(place))?.ItemQty ?? 0;
  // With 10 ordered, 8 chosen and 3 of them here, a value of 6 would make 8 - 3 + 6 = 11 and is
  // too much; 5 makes 10 and fits. The place has its own bound beside that of the line.
  const isTooMuch = value > place.ExistQty || line.SelectedItemQty - there + value > line.ExpectedQty;
  // Lowering a value is never refused, even where there is still too much after it. Otherwise
  // there would be no way back.
  return value > there && isTooMuch
    ? { message: 'ExceedExpectedQty', params: [app.utils.unitText(line, line.ExpectedQty)] }
    : undefined;
};

const keys = listKeys<WarehouseOrderController>(({ items }) => items);
const actions: readonly ScreenAction<WarehouseOrderController>[] = [
  keys.categories,
  keys.orderBy,
  {
    key: 'SendBack',
    icon: 'undo',
    text: texts.sendBack,
    tap: (screen) => screen.giveUp('SendBackOrder', 'SendBackLoadOrder'),
  },
  {
    key: 'Cancel',
    icon: 'ban',
    text: texts.cancel,
    // A picker is not offered this, and a keeper only where the setting is 1. Sending back has no
    // such condition.
    isOffered: ({ stage, tolka }) => !stage.isPicking && tolka.getSetting('WHMCanDeleteAutoLoad', 0) === 1,
    tap: (screen) => screen.giveUp('CancelOrder', 'DeleteLoadOrder'),
  },
];
