/**
 * One order that a warehouse has prepared. The salesman counts its goods by keys, keypad and scans; what has numbers he takes or rejects piece by
 * piece, where the company lets him. Then he confirms what he has, or sends all of it back.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { sumOf } from '../../base/arrays.ts';
import { toDMYString } from '../../base/dates.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { Right } from '../../core/product/privileges.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { normalPack } from '../../core/utils/units.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import { PreparedKind, type PreparedLoad } from '../../data/tables/preparedLoads.ts';
import { confirmDocument } from '../../documents/confirmDocument.ts';
import { ItemList, listKeys } from '../../documents/ItemList.ts';
import { isInWholePacks, isNotTooMuch } from '../../documents/itemChecks.ts';
import type { ScreenAction } from '../../documents/MoreKeys.ts';
import { isToldOneByOne } from '../../documents/places.ts';
import { isPickApproved, mayPick, operation, type PickedSerial } from '../../documents/serials.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import { icon } from '../../kit/icon.ts';
import { agree, type Check } from '../../ui/asking/agree.ts';
import { type DetailedItem, showItemQtyDetails } from '../../ui/item-qty-details/showItemQtyDetails.ts';
import type { Answer as Answered, KeypadField } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import * as limits from '../document/limits.ts';
import { StockAsker } from '../document/StockAsker.ts';
import { stockOrders } from '../document/stockOrders.ts';
import { Answer, answerOrder } from './answerOrder.ts';
import {
  type Counted,
  mayReject,
  type PreparedLine,
  type PreparedPlace,
  preparedText,
  takesWhatIsThere,
} from './PreparedOrder.ts';
import { areAllOf, readPreparedLines, readWaitingOrder } from './queries.ts';
import texts from './texts.ts';

interface PreparedOrderConfig {
  order: PreparedLoad;
}

/** With what was prepared then: when that has changed, it has to be counted again. */
type KeptLine = readonly [ItemID: number, prepared: string, counted: Counted];

interface Draft extends limits.LoadDraft {
  lines: readonly PreparedLine[];
}

const isLoad = ({ StockIOType }: PreparedLoad): boolean => StockIOType === PreparedKind.load;
const confirmation = operation('Confirm autoload order', 'تأكيد التحميل التلقائي');

export class PreparedOrderController extends ScreenController<PreparedOrderConfig> {
  readonly asker = new StockAsker(this.app);
  lines: PreparedLine[] = [];
  van!: limits.VanStanding;
  /**
   * Set only at the end of a successful `initPanel`. `onPanelChange` relies on that to tell
   * whether there is a list to renew.
   */
  items!: ItemList<PreparedLine, PreparedOrderController>;
  /**
   * Keeps the counts while the order is open. Quantities that were only presumed do not count as
   * work, so leaving such an order untouched raises no question.
   */
  readonly unsaved = new UnsavedWork(this, {
    entered: () => ({ lines: this.#counted }),
    isMissed: () => this.#counted.length > 0,
    question: () => 'LoseInfoMsg',
  });

  /**
   * `#numbered` takes the voucher code from here too, so the first entry of `makes` has to be the
   * document that this order becomes.
   */
  right = (): Right => ({ makes: [isLoad(this.config.order) ? 'STOCKIOLOAD' : 'STOCKIOUNLOAD'] });

  /**
   * The steps build on each other: the lines must have been read before kept counts can be put
   * back, and both must be done before the list is built and loaded from them.
   */
  async initPanel({ order }: PreparedOrderConfig): Promise<unknown> {
    const { app } = this;
    const found = await this.#read();
    if (found !== 'whole') return this.refuse(found, order.StockIONumber);
    if (this.lines.length === 0) return this.refuse('NoPendingOrders');
    // Items with `IsCWItem` cannot be rejected in part, so where he takes what is there the whole
    // order is refused and the message names them.
    const weighed = this.lines.filter(({ IsCWItem }) => IsCWItem === 1);
    if (weighed.length > 0 && takesWhatIsThere(app))
      return this.refuse('ContainCWItem', weighed.map((line) => this.lan(line, 'ItemName')).join('\n'));
    this.#restore(this.unsaved.takeUp()?.lines ?? []);
    this.titlebar = {
      title: isLoad(order) ? texts.preparedLoad : texts.preparedUnload,
      subtitle: order.StockIONumber,
    };
    this.items = this.#list();
    await this.items.load();
    return undefined;
  }

  refreshPanel(config: PreparedOrderConfig): Promise<void> {
    // Type and number together identify an order; this pair tells whether the one now chosen is
    // the one that lies open.
    return this.unsaved.giveWay(config, ({ order }) => [order.StockIOType, order.StockIONumber]);
  }

  /** Whether all of it is known; else the message that tells what is wrong. */
  #read(): Promise<'whole' | 'PreparedIsGone' | 'PreparedIsUnknown'> {
    const { app, config, core, data, tolka } = this;
    return core.busy('LoadingItem', () =>
      data.transaction(async (tx) => {
        // Read anew instead of relying on the record that was handed over: it may have been
        // answered or withdrawn since the list was loaded.
        const order = await readWaitingOrder(tx, config.order);
        if (!order) return 'PreparedIsGone';
        const lines = await readPreparedLines(app, tx, order);
        if (!(await areAllOf(tx, order, lines))) return 'PreparedIsUnknown';
        // Where he may reject, nothing is presumed, since each line needs his own decision.
        const isExpected = tolka.getSetting('LOExpectedAsActual', 0) === 1 && !mayReject(app, order);
        if (isExpected) for (const line of lines) line.expect();
        // Assigned only when everything is known. After any other outcome the former lines and
        // standing are still in place.
        this.lines = lines;
        this.van = await limits.readVanStanding(app, tx);
        return 'whole';
      }),
    );
  }

  /** New data may have changed the order, or taken it back. What is still the same stays counted. */
  async onPanelChange(): Promise<void> {
    // Takes hold of the old lines before `#read` replaces them, because the comparison below needs
    // both.
    const { config, core, items, lines } = this;
    if (!items) return;
    // Must be gathered before `#read`: the new lines start without a count.
    const counted = this.#counted;
    const found = await this.#read();
    const textOf = (all: readonly PreparedLine[]) => preparedText(all.flatMap((line) => line.all));
    // `preparedText` sorts its entries, so the same goods read in another order do not pass for a
    // change.
    const hasChanged = textOf(this.lines) !== textOf(lines);
    if (found !== 'whole') core.removePanel(this);
    else {
      this.#restore(counted);
      // Its pieces are those of before.
      if (this.#shownPieces) core.removePanelModal();
      // The keypad may still be open on a line that has just been replaced, and an entry there
      // would go to the old one.
      items.keypad.close();
      await items.load();
      this.unsaved.keep();
    }
    const message = found !== 'whole' ? found : hasChanged && 'PreparedHasChanged';
    if (message) await core.showMessage(message, [config.order.StockIONumber]);
  }

  /**
   * Runs after each change of a count. The list, an open dialog of pieces and the kept work would
   * otherwise show or hold the former state.
   */
  #changed(): void {
    this.items.store.refresh();
    this.#shownPieces?.();
    this.unsaved.keep();
  }
  get #counted(): readonly KeptLine[] {
    // Lines still at their presumed quantity are left out. One that was reset is included,
    // although its count is empty, so that the reset survives a reload.
    const changed = this.lines.filter(({ isChanged }) => isChanged);
    return changed.map(({ all, counted, ItemID }) => [ItemID, preparedText(all), counted]);
  }
  #restore(kept: readonly KeptLine[]): void {
    for (const [ItemID, prepared, counted] of kept) {
      const line = this.lines.find((one) => one.ItemID === ItemID);
      // A count returns only if the goods of its item are exactly those it was made for. If 96
      // pieces of water were prepared then and 48 now, the texts differ and the line starts
      // uncounted, whatever had been entered.
      if (line && preparedText(line.all) === prepared) line.counted = counted;
    }
  }

  // The goods -------------------------------------------------------------------------------------------------------

  #list(): ItemList<PreparedLine, PreparedOrderController> {
    const { utils } = this;
    return new ItemList<PreparedLine, PreparedOrderController>(this, {
      // A function, not the array itself, because `#read` puts a new array in its place.
      all: () => this.lines,
      isEntered: ({ isTouched }) => isTouched,
      keypad: { fieldList: [this.#field()] },
      orders: () => stockOrders,
      firstOrder: 1,
      // A dash means that nothing has been said yet, while 0 means that he counted none. `isOut`
      // needs a line that is done and taken in full; one with rejected goods stays in view as
      // different.
      row: (line) => ({
        quantity: line.isTouched ? utils.unitCounts(line, line.ItemQty) || '0' : '–',
        stock: this.stateOf(line),
        below: this.#placesOf(line),
        isOut: line.isDone && line.takenQty === line.PASItemQty,
      }),
      // A step is one normal pack, up or down. With a pack of 48, a line at 48 goes up to 96; one
      // at 30 would go down to -18, so undefined is given and nothing changes. The rest goes
      // through `confirmItemQty` and thus through the same checks as a typed figure.
      step: (line, way) => {
        const quantity = line.ItemQty + way * normalPack(line, line.DefaultLoadUnitID);
        return quantity < 0 ? undefined : this.confirmItemQty(line, quantity);
      },
      open: (line) => {
        if (line.isDecidedOneByOne) return this.showPieces(line);
        // `CountedQty` is null until he has said something, so the keypad can tell an untouched
        // line from a count of 0. Lines in several states open with the list of states instead.
        return this.items.keypad.show(line, 'CountedQty', {
          feature: line.isDecidedByState ? FEATURE : 'home',
        });
      },
      figure: () => [this.text(texts.value), utils.money(this.OrderStockValue)],
      next: () => this.confirm(),
      nextText: texts.confirm,
      actions: () => actions,
    });
  }

  /** What differs speaks up; what matches says no more. */
  stateOf(line: PreparedLine): TemplateResult | string {
    const { utils } = this;
    const text = (quantity: number) => utils.unitText(line, quantity);
    if (!line.isTouched) return this.text(texts.prepared, text(line.PASItemQty));
    // For pieces `ItemQty` is the number decided, taken or not. With 2 prepared and 1 decided, the
    // text asks about the 1 that is left.
    if (line.isDecidedOneByOne && !line.isDone)
      return this.text(texts.decide, text(line.PASItemQty - line.ItemQty));
    // With 96 prepared and 90 taken, 6 are off: called rejected if the line is done, and missing
    // if it is still open. A negative figure means too many, and is shown without its sign.
    const off = line.PASItemQty - line.takenQty;
    if (off === 0) return '';
    const less = line.isDone ? texts.rejected : texts.missing;
    const words = this.text(off > 0 ? less : texts.tooMany, text(Math.abs(off)));
    return html`<span class="state warn">${icon('warn')}${words}</span>`;
  }

  /** What tells the prepared goods from others of the item: their states, their batches, or the numbers of the first pieces. */
  #placesOf(line: PreparedLine): TemplateResult | typeof nothing {
    const places = isToldOneByOne(line)
      ? [
          ...line.all.slice(0, FIRST_PIECES).map(({ ItemBatch }) => ItemBatch),
          ...(line.all[FIRST_PIECES] ? ['…'] : []),
        ]
      : line.all.map((place) => {
          const { BatchID, BatchNumber, ExpiryDate, ItemBatch, ItemStatusID, PASItemQty } = place;
          // Sound goods in a single place need no word about their state. With 24 sound and 2
          // damaged bottles both places name theirs, so the two quantities can be told apart.
          const state = ItemStatusID !== 0 || (line.all.length > 1 && !BatchID);
          return [
            line.all.length > 1 && this.utils.unitText(line, PASItemQty),
            BatchID > 0 && (BatchNumber ?? ItemBatch),
            BatchID > 0 && toDMYString(ExpiryDate),
            state && this.lan(place, 'ItemStatusDesc'),
          ]
            .filter(Boolean)
            .join(' ');
        });
    // Empty parts are dropped before joining, so no separator stands alone.
    const text = places.filter(Boolean).join(' · ');
    return text ? html`<span class="meta">${text}</span>` : nothing;
  }

  #field(): KeypadField<PreparedLine> {
    return {
      fieldName: 'CountedQty',
      fieldType: 'unitQty',
      title: texts.counted,
      focusUnitFieldName: 'DefaultSalesUnit',
      confirm: this.confirmItemQty,
      list: {
        feature: FEATURE,
        Status: {
          confirm: async (line, index, value) => {
            // The index fits because `autoloadItemStatus` lists the places in the order of `all`.
            // Keep both in step.
            const place = line.all[index]!;
            // Each state has its own upper limit: 3 damaged bottles are refused where 2 were
            // prepared, even if the item as a whole would have room.
            if ((await this.#mayCount(line, value, place.PASItemQty)) !== true) return false;
            line.decide(place, value);
            this.#changed();
            return true;
          },
        },
      },
    };
  }

  async confirmItemQty(line: PreparedLine, value: number): Promise<Answered> {
    // Where he merely counts there is no upper limit here: a surplus may be entered, shows as too
    // many, and keeps `confirm` from going on until it is settled.
    const most = line.isDecidedByPlace ? line.PASItemQty : Number.POSITIVE_INFINITY;
    if (value < 0 || (await this.#mayCount(line, value, most)) !== true) return false;
    line.count(value);
    this.#changed();
    return true;
  }

  /** Whoever may reject some of it takes no more than was prepared. */
  async #mayCount(line: PreparedLine, value: number, most: number): Promise<Answered> {
    const checks = [isInWholePacks(isLoad(this.config.order) ? 'Load' : 'Unload'), isNotTooMuch];
    // The general checks come first and may put questions to him; the limit of the order is tested
    // only once they agree. Callers go on only if the answer is exactly true.
    if (!(await agree(checks, { app: this.app, line, value }, this.asker))) return false;
    return value <= most || this.refuse('QtyOverConfirmedOrderedQty', this.utils.unitText(line, most) || 0);
  }

  get OrderStockValue(): number {
    // Counts what is taken, so rejected goods add nothing. A price below zero counts as 0 and
    // cannot lower the sum.
    return this.utils.toMoney(
      sumOf(this.lines, ({ ItemPriceUnit1, takenQty }) => takenQty * Math.max(0, ItemPriceUnit1)),
    );
  }

  /** What the whole order counts for as long as it waits. */
  get #orderedValue(): number {
    // Rests on `StockIOItemQty`, not on what was prepared or taken. `confirm` subtracts this value
    // from what is on the way.
    return sumOf(
      this.lines,
      ({ all, ItemPriceUnit1 }) =>
        sumOf(all, ({ StockIOItemQty }) => StockIOItemQty) * Math.max(0, ItemPriceUnit1),
    );
  }

  /**
   * How far he has come: whole units of all items, or pieces where there is no whole unit, and how many items differ. What is too many of one item
   * is not `found` of another.
   */
  get progress(): { counted: number; found: number; prepared: number; differing: number } {
    const { lines, utils } = this;
    const whole = (quantity: (line: PreparedLine) => number) => utils.wholeUnits(lines, quantity, quantity);
    // Decided by the prepared goods alone, so that all three figures use the same measure. An
    // unload of 2 pieces that make no whole carton is shown in pieces, as 2 of 2.
    const isLittle = whole(({ PASItemQty }) => PASItemQty) === 0;
    const units = (quantity: (line: PreparedLine) => number) =>
      isLittle ? sumOf(lines, quantity) : whole(quantity);
    // In pieces, with 96 and 30 prepared and 100 and 20 counted: `counted` is 120, but `found` is
    // 96 + 20 = 116, so the surplus of 4 does not hide the 10 that are missing.
    return {
      counted: units(({ ItemQty }) => ItemQty),
      found: units(({ ItemQty, PASItemQty }) => Math.min(ItemQty, PASItemQty)),
      prepared: units(({ PASItemQty }) => PASItemQty),
      differing: lines.filter((line) => line.isTouched && line.takenQty !== line.PASItemQty).length,
    };
  }

  // Pieces with numbers ---------------------------------------------------------------------------------------------

  async showPieces(line: PreparedLine): Promise<void> {
    // The fields of the dialog lie on an object that inherits from the line, so the line itself
    // does not receive them. Private fields are not inherited: whatever rests on them has to be
    // asked of `line`, as `show` does.
    const detailed = Object.assign(Object.create(line) as PreparedLine & DetailedItem<PreparedPlace>, {
      itemQtyDetails: new RecordStore<PreparedPlace>(line.pieces),
    });
    const show = () => {
      detailed.itemQtyDetails.load(line.pieces);
      const taken = line.all.filter((place) => line.takenAt(place) === 1).length;
      // A rejected piece is held as 0 and an undecided one as undefined, so the test must not be
      // for a truthy value. Of 2 pieces with one taken and one rejected, 1 is accepted, 1 rejected
      // and none remains.
      const decided = line.all.filter((place) => line.takenAt(place) !== undefined).length;
      Object.assign(detailed, {
        AcceptedSerialQty: taken,
        RejectedSerialQty: decided - taken,
        RemainigSerialQty: line.all.length - decided,
      });
    };
    show();
    // Set before the dialog opens, since the call below lasts until it closes, and cleared
    // afterwards so that later changes no longer draw it.
    this.#shownPieces = show;
    await showItemQtyDetails(this, {
      itemRecord: detailed,
      quantity: ({ ExistQty }: PreparedPlace) => ExistQty,
      ChangeSerialStatus: async (_, status, serial) => {
        // Status 1 takes the piece and any other rejects it. It is passed on as chosen by hand,
        // which the checks for picking are told.
        return this.decide(line, serial, status === 1, true);
      },
      ResetAllRecord: () => {
        line.startAgain();
        this.#changed();
      },
    });
    this.#shownPieces = undefined;
  }
  /** Draws the dialog of pieces anew: they are scanned while it is open. */
  #shownPieces: (() => void) | undefined;

  /** Whoever takes a piece without having scanned it may need an approval. Rejecting one never does. */
  async decide(line: PreparedLine, serial: string, isTaken: boolean, isByHand: boolean): Promise<boolean> {
    const place = line.all.find(({ ItemBatch }) => ItemBatch === serial);
    if (!place) return false;
    const picked = { app: this.app, line, place, isByHand, value: isTaken ? 1 : 0 };
    const checks: Check<PickedSerial>[] = [mayPick, isPickApproved(() => confirmation)];
    // The checks come before the line is touched, so a refusal leaves the piece as it was.
    if (isTaken && !(await agree(checks, picked, this.asker))) return false;
    line.decide(place, isTaken ? 1 : 0);
    this.#changed();
    return true;
  }

  async readBarcode(code: string): Promise<void> {
    const { core, items } = this;
    const { StockIOBarcode, StockIOStatusID } = this.config.order;
    if (StockIOStatusID !== READY) return core.tell('ScansDoNotCount');
    // The order's own code is tried before the goods, so the paper confirms even if the same code
    // could be found among them.
    if (code === StockIOBarcode) return this.confirm();
    const found = await items.scan(code);
    if (found) return items.enterScanned(found);
    // Reached only when the code belongs to no item: it may still be the number of a piece in this
    // order.
    const pieces = this.lines.filter(isToldOneByOne);
    const line = pieces.find(({ all }) => all.some(({ ItemBatch }) => ItemBatch === code));
    const place = line?.all.find(({ ItemBatch }) => ItemBatch === code);
    if (!line || !place) return core.showMessage('IncorrectBarcode', [code]);
    // Only a piece that was taken counts as scanned already. One that was rejected can still be
    // taken by a scan.
    if (line.takenAt(place) === 1) return core.showMessage('AlreadyScanned', [code]);
    // All pieces were counted already, or taken for granted.
    if (line.isDecidedOneByOne || !line.isDone) await this.decide(line, code, true, false);
    items.keypad.seek = { record: line };
    return undefined;
  }

  // The end ---------------------------------------------------------------------------------------------------------

  async #numbered(): Promise<NumberedVoucher | undefined> {
    const { config, core, data, tolka } = this;
    const { StockIOBarcode, StockIONumber, StockIOSerial } = config.order;
    const [code] = (this.right() as { makes: readonly string[] }).makes;
    const numbered = await data.transaction((tx) => tolka.getOwnerVou(tx, code!));
    // The reason is shown here, and undefined tells `confirm` to stop without another message.
    if (!numbered.ok) return void (await core.showMessage(numbered.message));
    // The document keeps number, barcode and serial of the order, laid over those of the voucher.
    // An order without a barcode uses its number.
    return {
      ...numbered.vou,
      VouNumber: StockIONumber,
      VouBarcode: StockIOBarcode ?? StockIONumber,
      CurrentSerial: StockIOSerial,
    };
  }

  /** What was counted is what was prepared, or he has said of everything what he takes. The first item that is open is shown to him. */
  async #isAllCounted(): Promise<boolean> {
    const { core, items, lines, utils } = this;
    // The rows in view come first, so he is led to the nearest open item in the order he sees. The
    // search goes on through all lines because a filter may hide the one that is open.
    const open = items.store.rows.find((line) => !line.isDone) ?? lines.find((line) => !line.isDone);
    if (!open) return true;
    const text = (quantity: number) => utils.unitText(open, quantity) || '0';
    await core.showMessage('WrongAutoLoad', [
      this.lan(open, 'ItemName'),
      text(open.PASItemQty),
      text(open.ItemQty),
    ]);
    // The item is brought into view before its keypad or its pieces open over the list.
    await items.reveal(open);
    await items.open(open);
    return false;
  }

  async confirm(): Promise<void> {
    if (!(await this.#isAllCounted())) return;
    const { app, asker, config, lines, OrderStockValue, van } = this;
    const vou = await this.#numbered();
    if (!vou) return;
    const { order } = config;
    const isIn = isLoad(order);
    // What stands ready counts for the van until it is answered: not twice.
    const besideIt = (standing: limits.VanStanding): limits.VanStanding => ({
      ...standing,
      onTheWayValue: Math.max(0, standing.onTheWayValue - this.#orderedValue),
    });
    // `van` holds the standing without this order: if 500 are on the way and 300 of them are this
    // order, 200 remain beside it, and never less than 0.
    const draft: Draft = {
      app,
      lines,
      OrderStockValue,
      vou,
      van: besideIt(van),
      OrderStockSize: sumOf(lines, ({ ItemSize, takenQty }) => takenQty * ItemSize),
    };
    // These limits are checked for loads alone; an unload passes an empty list.
    const ofVan = [...limits.loadLimits, limits.areInvoicesPaid, limits.isDueWithinLimit];
    await confirmDocument<Draft>(this, {
      vou,
      asker,
      facts: draft,
      // The standing is read again inside a transaction and needs the same correction, or this
      // order would count twice against the limits.
      readAgain: async (tx) => ({ van: besideIt(await limits.readVanStanding(app, tx)) }),
      isNumbered: true,
      menuCode: 'store-confirmautoload',
      total: () => this.text('itemCount', lines.length),
      checks: isIn ? ofVan : [],
      write: (tx, save) => answerOrder(app, tx, save, order, { lines, status: Answer.taken }),
    });
  }

  async sendBack(): Promise<void> {
    const { app, config, core, lines, tolka } = this;
    const { order } = config;
    const { StockIONumber: number } = order;
    if ((await core.showConfirmMessage('SendPreparedBack', [number])) !== true) return;
    // The right, the answer and the notice of what was saved share one transaction. The right is
    // demanded first, before anything is written. No count is needed, as the order goes back
    // whole.
    const isSaved = await tolka.saveDocument(async (tx, save) => {
      await save.demandRight(this.right());
      await answerOrder(app, tx, save, order, { lines, status: Answer.sentBack });
      const told = [this.text('SentBack', number), number, this.text('itemCount', lines.length)];
      core.screens.runtime.saved(tx, this, told);
      return true;
    });
    // If nothing was saved the order stays open, with its counts.
    if (!isSaved) return;
    core.removePanel(this);
    core.tell('SentBack', [number]);
  }

  startAgain(): void {
    // Presumed quantities go too: each line becomes uncounted and does not return to what was
    // taken for granted.
    for (const line of this.lines) line.startAgain();
    this.#changed();
  }

  onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();
}

/** Scans count in orders that the warehouse has released; others are counted by hand. */
const READY = 'R';

/** Behind this name the keypad finds the states of an item. */
const FEATURE = 'autoload';
/**
 * With five pieces the row names three numbers and ends with the sign for more.
 */
const FIRST_PIECES = 3;

const keys = listKeys<PreparedOrderController>(({ items }) => items);
const actions: readonly ScreenAction<PreparedOrderController>[] = [
  keys.entered,
  keys.categories,
  keys.orderBy,
  {
    key: 'ResetPOS',
    icon: 'undo',
    text: texts.reset,
    // Only a clear yes resets, since the counts of all lines are lost at once.
    tap: async (screen) => {
      if ((await screen.core.showConfirmMessage('resetWarningMsg')) !== true) return;
      screen.startAgain();
    },
  },
  { key: 'SendBack', icon: 'up', text: texts.sendBack, tap: (screen) => screen.sendBack() },
];
