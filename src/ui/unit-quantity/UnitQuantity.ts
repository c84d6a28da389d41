/**
 * The keypad of a screen, as the screen holds it:
 *
 *   readonly keypad = new UnitQuantity<Line>(this, {
 *     itemStore: this.itemStore,
 *     fieldList: [
 *       { fieldName: 'ItemQty', fieldType: 'unitQty', title: texts.sold, confirm: this.confirmItemQty },
 *     ],
 *   });
 *
 *   onItemListItemTap({ record }: RecordTap<Line>) { return this.keypad.show(record); }
 *   confirmItemQty(line: Line, quantity: number): Answer {
 *     if (quantity > line.VanQty) return this.refuse('QtyOverVan', this.utils.unitText(line, line.VanQty));
 *     line.ItemQty = quantity;
 *     return true;
 *   }
 *
 * A key comes from the dialog (`UnitQuantityController`) to `press`. What it types is worked out in `pad.ts`, and `target` says what is
 * written into. The value is handed to the field's handler, and the keypad goes on when that has taken it. Whatever leads away from a typed
 * value, except its dismissal, offers it first: nothing typed is lost.
 */
import { findScreen } from '../../core/screens/registry.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { ListSeek } from '../../kit/list.ts';
import {
  createPad,
  fill,
  focusOn,
  type Keypad,
  type KeypadCode,
  keypads,
  type MoveKey,
  type Pad,
  type PadKey,
  padValue,
  press,
  settlePad,
  typedKey,
} from '../pad/pad.ts';
import { HOME, KeypadTarget, PRICE_HISTORY, TRACKING } from './KeypadTarget.ts';
import type {
  Answered,
  KeypadField,
  PriceHistoryRow,
  ShowOptions,
  UnitQuantityConfig,
} from './UnitQuantityConfig.ts';

/** What can be pressed: keys that type, keys that lead elsewhere, and the way out. */
export type KeypadKey = PadKey | MoveKey | 'cancel';

const isMove = (key: KeypadKey): key is MoveKey => ['ok', 'up', 'down', 'left', 'right'].includes(key);

export class UnitQuantity<Row extends object = object> {
  readonly caller: ScreenController;
  readonly config: UnitQuantityConfig<Row>;
  readonly code: KeypadCode;

  /** What its keys write into; nothing while it is closed. */
  target: KeypadTarget<Row> | undefined;
  /** What the list above it takes, to keep the record in view. */
  seek: ListSeek<Row> = {};
  /** Ends with the keypad. True when the user has confirmed, false when he has dismissed it. */
  closed: Promise<boolean> = Promise.resolve(false);
  /** Whether the opener has refused what is shown. */
  isRefused = false;
  /** The earlier prices; none until they are there. */
  priceHistory: readonly PriceHistoryRow[] | undefined;
  /** Whether the entries of the list are on their way. */
  isLoading = false;

  #pad: Pad | undefined;
  #focusUnitFieldName: string | undefined;
  #way = new Way();

  constructor(
    caller: ScreenController,
    config: UnitQuantityConfig<Row>,
    code: KeypadCode = 'tolka-unitquantity',
  ) {
    this.caller = caller;
    this.config = config;
    this.code = code;
    // The first tap must not wait for the dialog to be loaded.
    void findScreen(code, caller.core.deviceType === 'Desktop').catch(() => {});
  }

  get itemRecord(): Row | undefined {
    return this.target?.itemRecord;
  }
  get fieldName(): string | undefined {
    return this.target?.fieldName;
  }
  /** "home", or that of the list which is shown. */
  get feature(): string | undefined {
    return this.target?.feature;
  }
  /** The unit that the keys write into. */
  get focusItemUnitID(): number | null | undefined {
    return this.target?.itemUnitList[this.pad.focus]?.ItemUnitID;
  }
  /** Whether the opener is still thinking about what was typed. */
  get isWaiting(): boolean {
    return this.#way.isOpen;
  }
  get #keypad(): Keypad {
    return keypads[this.code];
  }

  /** What is typed; until something is, what the record holds now. */
  get pad(): Pad {
    const { value, field } = this.target!;
    const pad = this.#pad;
    if (pad && (pad.isTyped || String(pad.start) === String(value))) return pad;
    const options = this.target!.padOptions(this.#focusUnitFieldName);
    this.#pad = createPad(this.#keypad, field.fieldType, value as never, {
      ...options,
      decimals: this.caller.utils.moneyRound,
      focus: pad?.focus ?? options.focus ?? 0,
    });
    return this.#pad;
  }

  // Opening and closing ---------------------------------------------------------------------------------------------

  /**
   * Opens the keypad on the record, or takes it there. Answers false when what was typed before was refused: then it stays.
   * Without a field it is about the same one as before.
   */
  show(record: Row, fieldName?: KeypadField<Row>['fieldName'], options: ShowOptions = {}): Promise<boolean> {
    return this.#go(async () => {
      const { field, itemRecord, feature = HOME, featureIndex = 0 } = this.target ?? {};
      const first = record === itemRecord ? undefined : this.config.shownFirst?.(record);
      this.#focusUnitFieldName = options.focusUnitFieldName;
      await this.#aimAt(
        record,
        this.config.fieldList.find((one) => one.fieldName === fieldName) ?? field,
        options.feature ?? first ?? feature,
        options.featureIndex ?? (first === undefined ? featureIndex : 0),
      );
    });
  }

  /** Shows it in the same way, and answers when it is closed: whether the user has confirmed. */
  async ask(...where: Parameters<UnitQuantity<Row>['show']>): Promise<boolean> {
    return (await this.show(...where)) && this.closed;
  }

  /**
   * Takes the scan of one of an item's units: the keypad goes to the item and that unit. Where the company counts by scanning, each
   * further scan of the item is one more.
   */
  async showItemRecord(record: Row, unit: 1 | 2 | 3 | 4): Promise<void> {
    if (this.itemRecord !== record) {
      await this.show(record, undefined, { focusUnitFieldName: `ItemUnitID${unit}` });
    } else if (this.caller.tolka.getSetting('BarcodeCounting', 0) === 1) {
      await this.add(this.target!.itemUnitList[unit - 1]?.ItemPackSize ?? 0);
    }
  }

  /** Has the keys write there, and opens the dialog where it is closed. */
  async #aimAt(
    record: Row,
    field: KeypadField<Row> | undefined,
    feature: string,
    featureIndex: number,
  ): Promise<void> {
    const isClosed = !this.target;
    if (record !== this.itemRecord) this.seek = { record };
    const target = new KeypadTarget(this.config, record, field, feature, featureIndex);
    this.target = target;
    this.resetFieldValue();
    if (isClosed) this.closed = this.#open(target);
    if (feature === PRICE_HISTORY) this.caller.run(() => this.#readPrices(target));
    const { list } = target;
    if (!list?.handlers.get) return;
    this.isLoading = true;
    try {
      await list.handlers.get.call(this.caller, record);
    } finally {
      this.isLoading = false;
    }
  }

  async #open(first: KeypadTarget<Row>): Promise<boolean> {
    // The dialog takes records of any kind.
    const quantity = this as unknown as UnitQuantity;
    const { core } = this.caller;
    core.dispatch.nextKeypad = (keyCode) => this.pressOnKeyboard(keyCode);
    try {
      return (await core.addPanelModal(this.code, { quantity })) === true;
    } catch (error) {
      await core.messages.reportDefect(error);
      return false;
    } finally {
      // It could not be opened: the next tap tries again.
      if (this.target === first) this.target = undefined;
    }
  }

  close(isConfirmed = false): void {
    const { core } = this.caller;
    const dialog = core.modalPanels.find((panel) => keypadIn(panel) === (this as unknown));
    if (dialog) core.closeModal(dialog, isConfirmed || undefined);
    this.target = undefined;
    this.#way.forget();
  }

  /** Prices are only looked at. Else what was typed is forgotten, or confirmed where a keypad does so. */
  async back(): Promise<void> {
    if (this.feature === PRICE_HISTORY) await this.showFeature(HOME);
    else if (this.#keypad.backConfirms) await this.press('ok');
    else this.close();
  }

  /** Forgets what was typed. */
  resetFieldValue(): void {
    this.#pad = undefined;
    this.isRefused = false;
  }

  // What was typed is offered first ---------------------------------------------------------------------------------

  /** Offers what was typed to the opener. Answers whether one may go on. */
  leave(): Promise<boolean> {
    return this.#go(() => {});
  }

  /** Goes there when the opener has taken what was typed. He is asked once, wherever people tap in the meantime. */
  #go(there: () => unknown, isConfirming = false): Promise<boolean> {
    return this.#way.go(() => this.#mayLeave(isConfirming), there);
  }

  async #mayLeave(isConfirming: boolean): Promise<boolean> {
    const { target, caller } = this;
    const other = caller.core.modalPanels.map(keypadIn).findLast((keypad) => keypad);
    if (other && other !== (this as unknown)) {
      if (!(await other.leave())) return false;
      // A screen has one keypad at a time.
      if (other.caller === caller) other.close();
    }
    if (target && !(await this.#offer(target, isConfirming))) return false;
    // It may have been dismissed while the opener was thinking.
    return target === this.target;
  }

  /** Hands over what was typed, where the opener has to hear of it. Answers whether he has taken it. */
  async #offer(target: KeypadTarget<Row>, isConfirming: boolean): Promise<boolean> {
    const { writes } = this.#keypad;
    if (target.list?.isChosen || target.feature === PRICE_HISTORY || writes === 'typed') return true;
    this.#pad = settlePad(this.pad);
    const value = padValue(this.#pad);
    const isChanged = this.#pad.isTyped && value !== target.value;
    // Also a value that is as it was may have to be heard of, typed anew or not: it has been checked.
    const isWanted = isConfirming && (writes === 'confirmed' || target.asksAlways);
    const isTaken = value === null || !(isChanged || isWanted) || (await this.#hand(target, value));
    if (target === this.target) {
      if (isTaken) this.resetFieldValue();
      else this.#showRefusal();
    }
    return isTaken;
  }

  /** Hands a value to the handler of its field. What that refuses does not stay in the record. */
  async #hand(target: KeypadTarget<Row>, value: unknown): Promise<boolean> {
    const isInRecord = this.#keypad.writes === 'confirmed';
    const before = target.value;
    if (isInRecord) target.value = value;
    let isTaken = false;
    try {
      isTaken = (await this.#confirm(target, value)) === true;
    } finally {
      if (isInRecord && !isTaken) target.value = before;
    }
    if (isInRecord) this.config.itemStore?.refresh?.();
    return isTaken;
  }

  /** Calls the opener's handler: that of the field, or that of the list for one of its entries. */
  #confirm({ field, featureIndex, itemRecord, list }: KeypadTarget<Row>, value: unknown): Answered {
    if (list)
      return list.handlers.confirm.call(this.caller, itemRecord, featureIndex, value as number, false);
    const confirm = field.confirm as (record: Row, value: unknown) => Answered;
    return confirm.call(this.caller, itemRecord, value);
  }

  /** What was typed stays to be seen, and the next digit takes its place. */
  #showRefusal(): void {
    this.isRefused = true;
    this.#pad = { ...this.pad, firstSelect: this.#keypad.replaces };
  }

  // Keys ------------------------------------------------------------------------------------------------------------

  async press(key: KeypadKey, isHeld = false): Promise<void> {
    const { target } = this;
    if (!target) return;
    if (key === 'cancel') {
      if (!isHeld) this.close();
    } else if (this.#way.isOpen) {
      // What is typed on the way belongs to its end. A second "ok" right after the first is a slip.
      if (!isMove(key) || this.#way.hasNext) this.#way.next(() => this.press(key, isHeld));
    } else if (isMove(key)) {
      const isConfirming = key === 'ok' || !this.config.passesUnchanged;
      if (key !== 'ok' || !isHeld) await this.#go(this.#moves[key], isConfirming);
    } else if (target.canType) {
      await this.#type(press(this.pad, key, isHeld));
    }
  }

  async pressOnKeyboard(keyCode: number): Promise<void> {
    const [key, isHeld] = typedKey(keyCode, this.caller.core.LangDir) ?? [];
    // Where serials are chosen, Enter may be the end of one that was typed elsewhere.
    if (!key || (key === 'ok' && !this.target?.canType)) return;
    await this.press(key, isHeld);
  }

  focusUnit(itemUnitID: number): void {
    if (this.#way.isOpen) {
      // It is a unit of the record that he is on the way to.
      this.#way.next(() => this.focusUnit(itemUnitID));
      return;
    }
    const unit = this.target?.itemUnitList.findIndex(({ ItemUnitID }) => ItemUnitID === itemUnitID) ?? -1;
    if (unit >= 0) this.#pad = focusOn(this.pad, unit);
  }

  /** Puts a value into the keypad as if it had been typed, such as a proposed quantity. */
  type(value: number): Promise<void> {
    return this.#type(fill(this.pad, value));
  }

  /** Types so many more than what is there. */
  add(quantity: number): Promise<void> {
    return this.type(Number(padValue(this.pad) ?? 0) + quantity);
  }

  async #type(pad: Pad): Promise<void> {
    const { writes } = this.#keypad;
    const [before, value] = [padValue(this.pad), padValue(pad)];
    this.#pad = pad;
    this.isRefused = false;
    if (writes === 'typed' && value !== before) await this.#hand(this.target!, value);
  }

  #moves: Record<MoveKey, () => unknown> = {
    ok: () => (this.feature === TRACKING ? this.#turnTo({ feature: HOME }) : this.close(true)),
    up: () => this.#step(-1),
    down: () => this.#step(1),
    left: () => this.#turnTo({ fieldIndex: this.target!.fieldIndex - 1 }),
    right: () => this.#turnTo({ fieldIndex: this.target!.fieldIndex + 1 }),
  };

  async #step(step: 1 | -1): Promise<void> {
    const { itemRecord, fieldName } = this.target!;
    const { itemStore, showNextRecord } = this.config;
    if (showNextRecord) return void (await showNextRecord.call(this.caller, itemRecord, step, fieldName));
    const rows = itemStore?.rows ?? [];
    const index = rows.indexOf(itemRecord);
    const next = this.#keypad.goesRound ? rows.at((index + step) % rows.length) : rows[index + step];
    if (index >= 0 && next) await this.show(next);
  }

  // Elsewhere in the record -----------------------------------------------------------------------------------------

  async showField(fieldIndex: number): Promise<void> {
    await this.#go(() => this.#turnTo({ fieldIndex }));
  }

  /** The keys write into this entry of the list. */
  async showEntry(featureIndex: number): Promise<void> {
    await this.#go(() => this.#turnTo({ featureIndex }));
  }

  /** The record itself, the entries of its quantity, or its earlier prices. */
  async showFeature(feature: string): Promise<void> {
    await this.#go(() => this.#turnTo({ feature }));
  }

  /** Reads the earlier prices. They may come from afar: nobody has to wait for them to go on. */
  async #readPrices(target: KeypadTarget<Row>): Promise<void> {
    this.priceHistory = undefined;
    const prices = await this.config.priceHistory?.call(this.caller, target.itemRecord);
    if (target === this.target) this.priceHistory = prices ?? [];
  }

  /** Goes elsewhere in the record: from the last field to the first, and back. */
  async #turnTo(to: { fieldIndex?: number; feature?: string; featureIndex?: number }): Promise<void> {
    const { target } = this;
    // An "ok" before has closed it.
    if (!target) return;
    const { fieldList } = target;
    await this.#aimAt(
      target.itemRecord,
      fieldList.at((to.fieldIndex ?? target.fieldIndex) % fieldList.length),
      to.feature ?? target.feature,
      to.featureIndex ?? target.featureIndex,
    );
  }
}

const keypadIn = ({ config }: ScreenController): UnitQuantity | undefined =>
  (config as { quantity?: UnitQuantity }).quantity;

/**
 * How a keypad gets from one target to the next. The opener may have to ask a supervisor before it leaves, so a way can be long,
 * and people tap and type in the meantime. Ways follow each other; where one is refused, those behind it end as well.
 */
class Way {
  /** The latest of the ways that are under way. */
  #last: Promise<boolean> | undefined;
  /** What is to be done when it has ended. */
  #next: (() => unknown)[] = [];
  #isArriving = false;

  get isOpen(): boolean {
    return this.#last !== undefined;
  }
  get hasNext(): boolean {
    return this.#next.length > 0;
  }

  /** Leaves work for when the way has come to its end. It is dropped with a way that does not. */
  next(work: () => unknown): void {
    this.#next.push(work);
  }

  forget(): void {
    this.#last = undefined;
    this.#next = [];
  }

  /** Goes there when the opener lets it leave, and answers whether it got there. */
  async go(mayLeave: () => Promise<boolean>, there: () => unknown): Promise<boolean> {
    // Whoever is asked for the next place may lead there himself.
    if (this.#isArriving) {
      await there();
      return true;
    }
    const way = this.#follow(this.#last, mayLeave, there);
    this.#last = way;
    let isThere = false;
    try {
      isThere = await way;
    } finally {
      if (this.#last === way) {
        const next = this.#next;
        this.forget();
        if (isThere) for (const work of next) await work();
      }
    }
    return isThere;
  }

  async #follow(
    before: Promise<boolean> | undefined,
    mayLeave: () => Promise<boolean>,
    there: () => unknown,
  ): Promise<boolean> {
    if (before && !(await before.catch(() => false))) return false;
    if (!(await mayLeave())) return false;
    this.#isArriving = true;
    try {
      await there();
    } finally {
      this.#isArriving = false;
    }
    return true;
  }
}
