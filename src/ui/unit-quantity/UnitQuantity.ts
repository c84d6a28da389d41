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
 *     if (quantity > line.VanQty) return this.refuse('QtyOverVan');
 *     line.ItemQty = quantity;
 *     return true;
 *   }
 *
 * It hands the value to the field's handler, and goes on when that has taken it. Whatever leads away from a typed value,
 * except its dismissal, offers it first: nothing typed is lost.
 */
import { findScreen } from '../../core/screens/registry.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { ListSeek } from '../../kit/list.ts';
import type { MoveKey } from '../pad/keyboard.ts';
import { type Keypad, type KeypadCode, keypads } from '../pad/keypads.ts';
import { createPad, fill, focusOn, type Pad, type PadKey, padValue, press, settle } from '../pad/pad.ts';
import type { Field, PriceHistoryRow, ShowOptions, UnitQuantityConfig } from './fields.ts';
import { HOME, Place, PRICE_HISTORY, TRACKING } from './Place.ts';
import { Way } from './Way.ts';

export type KeypadKey = PadKey | MoveKey | 'cancel';

const isMove = (key: KeypadKey): key is MoveKey => ['ok', 'up', 'down', 'left', 'right'].includes(key);

export class UnitQuantity<Row extends object = object> {
  readonly caller: ScreenController;
  readonly config: UnitQuantityConfig<Row>;
  readonly code: KeypadCode;

  /** Where it stands; none while it is closed. */
  place: Place<Row> | undefined;
  /** For the list above it, which keeps the record in view. */
  seek: ListSeek<Row> = {};
  /** Ends with the keypad. True when the user has confirmed, false when he has dismissed it. */
  closed: Promise<boolean> = Promise.resolve(false);
  /** The opener has refused what is shown. */
  isRefused = false;
  /** None until they are there. */
  priceHistory: readonly PriceHistoryRow[] | undefined;
  /** The entries of the list are on their way. */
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
    return this.place?.itemRecord;
  }
  get fieldName(): string | undefined {
    return this.place?.fieldName;
  }
  /** "home", or that of the list which is shown. */
  get feature(): string | undefined {
    return this.place?.feature;
  }
  /** The unit that the keys write into. */
  get focusItemUnitID(): number | null | undefined {
    return this.place?.itemUnitList[this.pad.focus]?.ItemUnitID;
  }
  get isWaiting(): boolean {
    return this.#way.isOpen;
  }
  get #keypad(): Keypad {
    return keypads[this.code];
  }

  /** What is typed; as long as that is nothing, what the record holds now. */
  get pad(): Pad {
    const { value, field } = this.place!;
    const pad = this.#pad;
    if (pad && (pad.isTyped || String(pad.start) === String(value))) return pad;
    const options = this.place!.padOptions(this.#focusUnitFieldName);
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
  show(record: Row, fieldName?: Field<Row>['fieldName'], options: ShowOptions = {}): Promise<boolean> {
    return this.#go(async () => {
      const { field, feature = HOME, featureIndex = 0 } = this.place ?? {};
      this.#focusUnitFieldName = options.focusUnitFieldName;
      await this.#stand(
        record,
        this.config.fieldList.find((one) => one.fieldName === fieldName) ?? field,
        options.feature ?? feature,
        options.featureIndex ?? featureIndex,
      );
    });
  }

  /** Opens it as well, and answers when it is closed: whether the user has confirmed. */
  async ask(...where: Parameters<UnitQuantity<Row>['show']>): Promise<boolean> {
    return (await this.show(...where)) && this.closed;
  }

  async #stand(
    record: Row,
    field: Field<Row> | undefined,
    feature: string,
    featureIndex: number,
  ): Promise<void> {
    const isClosed = !this.place;
    if (record !== this.itemRecord) this.seek = { record };
    const place = new Place(this.config, record, field, feature, featureIndex);
    this.place = place;
    this.resetFieldValue();
    if (isClosed) this.closed = this.#open(place);
    if (feature === PRICE_HISTORY) this.caller.run(() => this.#readPrices(place));
    const { list } = place;
    if (!list?.handlers.get) return;
    this.isLoading = true;
    try {
      await list.handlers.get.call(this.caller, record);
    } finally {
      this.isLoading = false;
    }
  }

  async #open(first: Place<Row>): Promise<boolean> {
    // To the dialog records are records.
    const quantity = this as unknown as UnitQuantity;
    const { core } = this.caller;
    try {
      return (await core.addPanelModal(this.code, { quantity })) === true;
    } catch (error) {
      await core.messages.reportDefect(error);
      return false;
    } finally {
      // It could not be opened: the next tap tries again.
      if (this.place === first) this.place = undefined;
    }
  }

  close(isConfirmed = false): void {
    const { core } = this.caller;
    const dialog = core.modalPanels.find((panel) => keypadIn(panel) === (this as unknown));
    if (dialog) core.closeModal(dialog, isConfirmed || undefined);
    this.place = undefined;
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
    const { place, caller } = this;
    const other = caller.core.modalPanels.map(keypadIn).findLast((keypad) => keypad);
    if (other && other !== (this as unknown)) {
      if (!(await other.leave())) return false;
      // A screen has one keypad at a time.
      if (other.caller === caller) other.close();
    }
    if (place && !(await this.#offer(place, isConfirming))) return false;
    // It may have been dismissed while the opener was thinking.
    return place === this.place;
  }

  async #offer(place: Place<Row>, isConfirming: boolean): Promise<boolean> {
    const { writes } = this.#keypad;
    if (place.list?.isChosen || place.feature === PRICE_HISTORY || writes === 'typed') return true;
    this.#pad = settle(this.pad);
    const value = padValue(this.#pad);
    const isChanged = this.#pad.isTyped && value !== place.value;
    // Also a value that is as it was may have to be heard of, typed anew or not: it has been checked.
    const isWanted = isConfirming && (writes === 'confirmed' || place.asksAlways);
    const isTaken =
      value === null || !(isChanged || isWanted) || (await place.offer(this.caller, value, writes));
    if (place === this.place) {
      if (isTaken) this.resetFieldValue();
      else this.#showRefusal();
    }
    return isTaken;
  }

  /** What was typed stays to be seen, and the next digit takes its place. */
  #showRefusal(): void {
    this.isRefused = true;
    this.#pad = { ...this.pad, firstSelect: this.#keypad.replaces };
  }

  // Keys ------------------------------------------------------------------------------------------------------------

  async press(key: KeypadKey, isHeld = false): Promise<void> {
    const { place } = this;
    if (!place) return;
    if (key === 'cancel') {
      if (!isHeld) this.close();
    } else if (this.#way.isOpen) {
      // What is typed on the way belongs to its end. A second "ok" right after the first is a slip.
      if (!isMove(key) || this.#way.hasNext) this.#way.next(() => this.press(key, isHeld));
    } else if (isMove(key)) {
      if (key !== 'ok' || !isHeld) await this.#go(this.#moves[key], true);
    } else if (place.canType) {
      await this.#type(press(this.pad, key, isHeld));
    }
  }

  focusUnit(itemUnitID: number): void {
    if (this.#way.isOpen) {
      // It is a unit of the record that he is on the way to.
      this.#way.next(() => this.focusUnit(itemUnitID));
      return;
    }
    const unit = this.place?.itemUnitList.findIndex(({ ItemUnitID }) => ItemUnitID === itemUnitID) ?? -1;
    if (unit >= 0) this.#pad = focusOn(this.pad, unit);
  }

  /** Puts a value into the keypad as if it had been typed, such as a proposed quantity. */
  type(value: number): Promise<void> {
    return this.#type(fill(this.pad, value));
  }

  /** So many more than what is typed. */
  add(quantity: number): Promise<void> {
    return this.type(Number(padValue(this.pad) ?? 0) + quantity);
  }

  async #type(pad: Pad): Promise<void> {
    const { writes } = this.#keypad;
    const [before, value] = [padValue(this.pad), padValue(pad)];
    this.#pad = pad;
    this.isRefused = false;
    if (writes === 'typed' && value !== before) await this.place!.offer(this.caller, value, writes);
  }

  #moves: Record<MoveKey, () => unknown> = {
    ok: () => (this.feature === TRACKING ? this.#turnTo({ feature: HOME }) : this.close(true)),
    up: () => this.#step(-1),
    down: () => this.#step(1),
    left: () => this.#turnTo({ fieldIndex: this.place!.fieldIndex - 1 }),
    right: () => this.#turnTo({ fieldIndex: this.place!.fieldIndex + 1 }),
  };

  async #step(step: 1 | -1): Promise<void> {
    const { itemRecord, fieldName } = this.place!;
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

  /** They may come from afar: nobody has to wait for them to go on. */
  async #readPrices(place: Place<Row>): Promise<void> {
    this.priceHistory = undefined;
    const prices = await this.config.priceHistory?.call(this.caller, place.itemRecord);
    if (place === this.place) this.priceHistory = prices ?? [];
  }

  /** From the last field to the first, and back. */
  async #turnTo(to: { fieldIndex?: number; feature?: string; featureIndex?: number }): Promise<void> {
    const { place } = this;
    // An "ok" before has closed it.
    if (!place) return;
    const { fieldList } = place;
    await this.#stand(
      place.itemRecord,
      fieldList.at((to.fieldIndex ?? place.fieldIndex) % fieldList.length),
      to.feature ?? place.feature,
      to.featureIndex ?? place.featureIndex,
    );
  }
}

const keypadIn = ({ config }: ScreenController): UnitQuantity | undefined =>
  (config as { quantity?: UnitQuantity }).quantity;
