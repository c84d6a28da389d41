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
 * It never writes into a record: it hands the value to the field's handler, and goes on when that has taken it. Whatever
 * leads away from a typed value but its dismissal offers it first, so that nothing typed is lost.
 */
import type { CoreController } from '../../core/CoreController.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { UnitItem } from '../../core/utils/units.ts';
import type { ListSeek } from '../../kit/list.ts';
import type { MoveKey } from '../pad/keyboard.ts';
import { keypads } from '../pad/keypads.ts';
import { createPad, focusOn, type Pad, type PadKey, padValue, press, settle } from '../pad/pad.ts';
import { padTypes } from '../pad/padTypes.ts';
import { type OpenList, openList, type TrackedItem } from './entries.ts';
import type { Answered, Field, PriceHistoryRow, ShowOptions, UnitQuantityConfig } from './fields.ts';
import { type ItemUnit, itemUnits } from './itemUnits.ts';

export const HOME = 'home';
export const PRICE_HISTORY = 'PriceHistory';
/** The entries of a list that the keypad returns from. */
const TRACKING = 'tracking';

export type KeypadKey = PadKey | MoveKey | 'cancel';

const isMove = (key: KeypadKey): key is MoveKey => ['ok', 'up', 'down', 'left', 'right'].includes(key);

export class UnitQuantity<Row extends object = object> {
  readonly caller: ScreenController;
  readonly config: UnitQuantityConfig<Row>;

  /** The record that it is about; none while it is closed. */
  itemRecord: Row | undefined;
  /** For the list above it, which keeps that record in view. */
  seek: ListSeek<Row> = {};
  /** Ends with the keypad. True when the user has confirmed, false when he has dismissed it. */
  closed: Promise<boolean> = Promise.resolve(false);
  fieldIndex = 0;
  /** "home" while it is about the record itself, else that of the list it shows. */
  feature = HOME;
  /** The entry of that list which the keys write into. */
  featureIndex = 0;
  /** The opener has refused what is shown. */
  isRefused = false;
  priceHistory: readonly PriceHistoryRow[] | undefined;
  /** The entries of the list are on their way. */
  isLoading = false;

  #pad: Pad | undefined;
  #focusUnitFieldName: string | undefined;
  /** The opener thinks about a value. */
  #answer: Promise<boolean> | undefined;
  /** What was typed in the meantime. */
  #ahead: [key: KeypadKey, isHeld: boolean][] = [];
  /** Tells one opening from the next. */
  #opened: object | undefined;

  constructor(caller: ScreenController, config: UnitQuantityConfig<Row>) {
    this.caller = caller;
    this.config = config;
  }

  // What it is about ------------------------------------------------------------------------------------------------

  get field(): Field<Row> {
    return this.config.fieldList[this.fieldIndex]!;
  }
  get fieldName(): string {
    return this.field.fieldName as string;
  }
  /** The part of the record that tells of the item. */
  get itemData(): UnitItem & TrackedItem {
    return this.#part(this.field.itemData);
  }
  get itemUnitList(): ItemUnit[] {
    return itemUnits(this.itemData, this.field.UseItemCWUnitList);
  }
  /** The unit that the keys write into. */
  get focusItemUnitID(): number | null | undefined {
    return this.itemUnitList[this.pad.focus]?.ItemUnitID;
  }
  /** The entries of which the quantity is made up, while they are shown. */
  get list(): OpenList<Row> | undefined {
    const { list } = this.field;
    return list?.feature === this.feature ? openList(list, this.itemData) : undefined;
  }
  /** Serials are chosen and not counted; other quantities may have to come from scans, or from the list alone. */
  get canType(): boolean {
    const { list } = this;
    if (list) return !list.isChosen && this.featureIndex in list.entries;
    return this.feature !== PRICE_HISTORY && !this.field.disableNumpad && this.config.HideNumberLabel !== 1;
  }
  /** The opener still thinks about what was confirmed. */
  get isWaiting(): boolean {
    return this.#answer !== undefined;
  }

  #part<Part>(name: string | undefined): Part {
    const record = this.itemRecord as Record<string, unknown>;
    return (name ? record[name] : record) as Part;
  }

  /** What the opener has stored. */
  get #stored(): unknown {
    const { fieldName, list } = this;
    const holder = list
      ? list.entries[this.featureIndex]
      : this.#part<Record<string, unknown>>(this.field.fieldData);
    if (this.field.fieldType !== 'unitPrice') return holder?.[fieldName] ?? null;
    return this.itemUnitList.map((_, unit) => holder?.[`${fieldName}${unit + 1}`] ?? null);
  }

  /** What is typed; as long as that is nothing, what the record holds now. */
  get pad(): Pad {
    const stored = this.#stored;
    const pad = this.#pad;
    if (pad && (pad.isTyped || String(pad.start) === String(stored))) return pad;
    this.#pad = this.#createPad(stored, pad?.focus);
    return this.#pad;
  }

  #createPad(value: unknown, focus = this.#firstUnit): Pad {
    const { fieldType } = this.field;
    const { hasUnits } = padTypes[fieldType];
    return createPad(keypads.unitQuantity, fieldType, value as never, {
      packs: hasUnits ? this.itemUnitList.map(({ ItemPackSize }) => ItemPackSize) : [1],
      isTied: fieldType === 'unitPrice' && (this.itemData as { PLModeID?: number }).PLModeID === 1,
      decimals: this.caller.utils.moneyRound,
      focus: hasUnits ? focus : 0,
    });
  }

  get #firstUnit(): number {
    const name = this.#focusUnitFieldName ?? this.field.focusUnitFieldName ?? 'ItemUnitID1';
    const wanted = this.#part<Record<string, unknown>>(this.field.itemData)[name];
    return Math.max(
      0,
      this.itemUnitList.findIndex(({ ItemUnitID }) => ItemUnitID === wanted),
    );
  }

  // Opening, going elsewhere, closing -------------------------------------------------------------------------------

  /**
   * Opens the keypad on the record, or goes there. Answers false when a value typed before was refused: then it stays.
   * Without a field it is about the same one as before.
   */
  async show(record: Row, fieldName?: Field<Row>['fieldName'], options: ShowOptions = {}): Promise<boolean> {
    if (!(await leaveOpen(this.caller.core))) return false;
    const isNew = !this.itemRecord;
    const index = this.config.fieldList.findIndex((field) => field.fieldName === fieldName);
    if (index >= 0 || isNew) this.fieldIndex = Math.max(0, index);
    this.feature = options.feature ?? (isNew ? HOME : this.feature);
    this.featureIndex = options.featureIndex ?? this.featureIndex;
    this.#focusUnitFieldName = options.focusUnitFieldName;
    this.itemRecord = record;
    this.seek = { record };
    this.resetFieldValue();
    if (isNew) this.closed = this.#open();
    await this.#loadEntries();
    return true;
  }

  async #open(): Promise<boolean> {
    const opened = {};
    this.#opened = opened;
    const answer = await this.caller.core.addPanelModal('tolka-unitquantity', {
      // To the dialog records are records.
      quantity: this as unknown as UnitQuantity,
    });
    if (this.#opened === opened) this.itemRecord = undefined;
    return answer === true;
  }

  close(isConfirmed = false): void {
    const { core } = this.caller;
    const dialog = core.modalPanels.find((panel) => keypadIn(panel) === (this as unknown));
    if (dialog) core.closeModal(dialog, isConfirmed || undefined);
    this.itemRecord = undefined;
  }

  /** Forgets what was typed. */
  resetFieldValue(): void {
    this.#pad = undefined;
    this.isRefused = false;
  }

  /**
   * Offers what was typed to the opener, once however often it is asked. Answers whether one may go on. With a key that
   * confirms, it is offered also when it only was looked at, where the opener wants that.
   */
  leave(isConfirming = false): Promise<boolean> {
    this.#answer ??= this.#offer(isConfirming).finally(() => {
      this.#answer = undefined;
    });
    return this.#answer;
  }

  async #offer(isConfirming: boolean): Promise<boolean> {
    const { itemRecord: record, list, caller, config, field } = this;
    if (!record || list?.isChosen || this.feature === PRICE_HISTORY) return true;
    this.#pad = settle(this.pad);
    const value = padValue(this.#pad);
    const isWanted = isConfirming && (field.fieldType === 'unitPrice' || config.confirmsUnchanged?.(record));
    const isOffered = this.#pad.isTyped ? value !== this.#stored : isWanted;
    if (isOffered && value !== null) {
      const confirm = field.confirm as (record: Row, value: unknown) => Answered;
      const answer = list
        ? list.handlers.confirm.call(caller, record, this.featureIndex, value as number, false)
        : confirm.call(caller, record, value);
      this.isRefused = (await answer) !== true;
      if (this.isRefused) return false;
    }
    if (record === this.itemRecord) this.resetFieldValue();
    return true;
  }

  // Keys ------------------------------------------------------------------------------------------------------------

  async press(key: KeypadKey, isHeld = false): Promise<void> {
    if (!this.itemRecord) return;
    if (key === 'cancel') {
      if (!isHeld) this.back();
    } else if (this.#answer) {
      // What is typed while the opener thinks belongs to what comes next. A second "ok" right after the first is a slip.
      if (!isMove(key) || this.#ahead.length > 0) this.#ahead.push([key, isHeld]);
    } else if (isMove(key)) {
      if (key !== 'ok' || !isHeld) await this.#move(key);
    } else if (this.canType) {
      this.#pad = press(this.pad, key, isHeld);
      this.isRefused = false;
    }
  }

  focusUnit(itemUnitID: number): void {
    const unit = this.itemUnitList.findIndex(({ ItemUnitID }) => ItemUnitID === itemUnitID);
    if (unit >= 0) this.#pad = focusOn(this.pad, unit);
  }

  async #move(key: MoveKey): Promise<void> {
    const record = this.itemRecord;
    const mayGoOn = await this.leave(true);
    const ahead = this.#ahead;
    this.#ahead = [];
    // A tap in the list above may have led elsewhere in the meantime.
    if (!mayGoOn || record !== this.itemRecord) return;
    await this.#moves[key]();
    for (const [next, isHeld] of ahead) await this.press(next, isHeld);
  }

  #moves: Record<MoveKey, () => unknown> = {
    ok: () => this.#end(),
    up: () => this.#step(-1),
    down: () => this.#step(1),
    left: () => this.showField(this.fieldIndex - 1),
    right: () => this.showField(this.fieldIndex + 1),
  };

  #end(): void {
    if (this.feature === PRICE_HISTORY || this.feature === TRACKING) this.feature = HOME;
    else this.close(true);
  }

  async #step(step: 1 | -1): Promise<void> {
    const { itemRecord: record, config, caller } = this;
    if (config.showNextRecord) await config.showNextRecord.call(caller, record!, step, this.fieldName);
    const rows = config.itemStore?.rows ?? [];
    const next = rows[rows.indexOf(record!) + step];
    if (next && rows.includes(record!)) await this.show(next);
  }

  // Other fields, lists and prices ----------------------------------------------------------------------------------

  /** From the last field to the first and back. */
  async showField(index: number): Promise<void> {
    const { length } = this.config.fieldList;
    if (!(await this.leave())) return;
    this.fieldIndex = (index + length) % length;
    this.resetFieldValue();
    await this.#loadEntries();
  }

  /** The keys write into this entry of the list. */
  async showEntry(index: number): Promise<void> {
    if (!(await this.leave())) return;
    this.featureIndex = index;
    this.resetFieldValue();
  }

  /** The record itself, the entries of its quantity, or its earlier prices. */
  async showFeature(feature: string): Promise<void> {
    if (!(await this.leave())) return;
    this.feature = feature;
    this.priceHistory = undefined;
    this.resetFieldValue();
    if (feature === PRICE_HISTORY) {
      this.priceHistory = (await this.config.priceHistory?.call(this.caller, this.itemRecord!)) ?? [];
    }
    await this.#loadEntries();
  }

  back(): void {
    if (this.feature === PRICE_HISTORY) this.feature = HOME;
    else this.close();
  }

  async #loadEntries(): Promise<void> {
    const { itemRecord: record, list } = this;
    if (!record || !list?.handlers.get) return;
    this.isLoading = true;
    try {
      await list.handlers.get.call(this.caller, record);
    } finally {
      this.isLoading = false;
    }
  }
}

const keypadIn = ({ config }: ScreenController): UnitQuantity | undefined =>
  (config as { quantity?: UnitQuantity }).quantity;

/** One keypad is open at a time: what was typed into it comes first. */
async function leaveOpen({ modalPanels }: CoreController): Promise<boolean> {
  const open = modalPanels.map(keypadIn).find((keypad) => keypad);
  return !open || (await open.leave());
}
