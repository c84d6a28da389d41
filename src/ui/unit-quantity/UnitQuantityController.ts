/** The keypad as its user has it: what taps and a keyboard do, and the entries of which a quantity may be made up. */
import type { App } from '../../app.ts';
import { toToday, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import {
  entrySearch,
  HOME,
  isEntryChosen,
  isUsedElsewhere,
  KeypadTarget,
  type OpenList,
} from './KeypadTarget.ts';
import texts from './texts.ts';
import type { KeypadKey, UnitQuantity } from './UnitQuantity.ts';
import type { Answer, NewEntry, QuantityEntry } from './UnitQuantityConfig.ts';

/** How many tabs there are. Of more fields, the last tab stands for all others. */
export const TABS = 3;
export const OTHER_FIELDS = 'otherFields';

export class UnitQuantityController extends ScreenController<{ quantity: UnitQuantity }, true> {
  /** What the entries are searched for. */
  searchValue = '';
  /** The entry that is to be added. */
  newEntry: NewEntry = { ItemBatch: '', ...this.#today };
  /** Entries are handed over one after the other, however fast they are tapped. */
  #lastEntry: Promise<unknown> = Promise.resolve();

  get #today() {
    const today = toTolkaString(this.utils.getToday());
    return { date1: today, date2: today };
  }

  get quantity(): UnitQuantity {
    return this.config.quantity;
  }

  /** The keypad may have been left while its dialog was loaded. */
  initPanel(): unknown {
    return this.quantity.target ? undefined : this.refuse();
  }

  onRemovePanel(): void {
    this.quantity.target = undefined;
  }

  async onBackButtonTap(): Promise<true> {
    await this.quantity.back();
    return true;
  }

  // Keys ------------------------------------------------------------------------------------------------------------

  onNumbersLabelTap({ key }: KeyTap): Promise<void> {
    return this.onQuantityLabelTapOrHold(key, false);
  }

  onNumbersLabelTapHold({ key }: KeyTap): Promise<void> {
    return this.onQuantityLabelTapOrHold(key, true);
  }

  async onQuantityLabelTapOrHold(key: string, isHeld: boolean): Promise<void> {
    const [, what, index] = /^(unit|field|feature)(.+)$/.exec(key) ?? [];
    if (what === 'unit') this.quantity.focusUnit(Number(index));
    else if (what === 'field') await this.quantity.showField(Number(index));
    else if (what === 'feature') await this.quantity.showFeature(index!);
    else if (key) await this.quantity.press(key as KeypadKey, isHeld);
  }

  /** The tabs, of which the last one may stand for several fields. */
  async onFieldsLabelTap({ element, key }: KeyTap): Promise<void> {
    // The list tells what the others hold, such as the total of what has just been typed.
    if (key === OTHER_FIELDS && !(await this.quantity.leave())) return;
    const field = key === OTHER_FIELDS ? await this.#chooseField(element) : key.slice('field'.length);
    if (field !== undefined) await this.quantity.showField(Number(field));
  }

  /** One of the fields without a tab, by its number; nothing when the user has left the list, or closed the keypad before. */
  async #chooseField(anchor: Element | undefined): Promise<number | undefined> {
    if (!this.quantity.target) return undefined;
    const { config, fieldIndex, fieldList, itemRecord } = this.quantity.target;
    const rows = fieldList.slice(TABS - 1).map((field, position) => {
      const index = position + TABS - 1;
      const target = new KeypadTarget(config, itemRecord, field, HOME, 0);
      return { index, title: this.text(field.title), value: valueText(this.app, target) };
    });
    const chosen = await this.core.showMenuList({
      anchor,
      rows,
      value: fieldIndex,
      valueField: 'index',
      displayField: 'title',
      more: ({ value }) => value,
      title: this.lan(itemRecord, 'ItemName'),
    });
    return chosen?.index;
  }

  accessNumpadByKeyboard(keyCode: number): Promise<void> {
    return this.quantity.pressOnKeyboard(keyCode);
  }

  /** Keys that belong to the opener. Those with a value type it; the others work on what was typed before, or replace it. */
  async onHeaderLabelTap({ key }: KeyTap): Promise<void> {
    const { quantity } = this;
    const { config, caller, itemRecord } = quantity;
    // A quick thumb may have confirmed before.
    if (!itemRecord) return;
    const pressed = config.keys?.(itemRecord).find((one) => one.key === key);
    const { isPressed = false, replaces, value } = pressed ?? {};
    if (value !== undefined) return quantity.type(value);
    if (replaces) quantity.resetFieldValue();
    if (await quantity.leave()) await config.onUnitQuantityTap?.call(caller, key, itemRecord, isPressed);
  }

  // Entries ---------------------------------------------------------------------------------------------------------

  get list(): OpenList<object> | undefined {
    return this.quantity.target?.list;
  }

  /** The entries that are searched for. */
  get entries(): readonly QuantityEntry[] {
    const entries = this.list?.entries ?? [];
    return this.searchValue ? entrySearch(this.searchValue)(entries) : entries;
  }

  #entryKeys: Record<string, (index: number, entry: QuantityEntry) => unknown> = {
    entry: (index, entry) =>
      this.list?.isChosen
        ? this.#hand(index, isEntryChosen(entry, this.quantity.fieldName!) ? 0 : 1)
        : this.quantity.showEntry(index),
    deleteFeature: (index) => this.#hand(index, -1),
    IsChecked: (index) =>
      this.list?.handlers.check?.call(this.quantity.caller, this.quantity.itemRecord!, index),
    ReturnItemStatus: (index, entry) => this.#chooseStatus(index, entry),
  };

  async onListLabelTap({ key, record }: RecordTap<QuantityEntry>): Promise<void> {
    const work = this.#lastEntry.then(async () => {
      const index = this.list?.entries.indexOf(record) ?? -1;
      if (index >= 0) await this.#entryKeys[key]?.(index, record);
    });
    this.#lastEntry = work.catch(() => {});
    await work;
  }

  async #hand(index: number, value: number, isBulk = false): Promise<Answer> {
    const { caller, itemRecord } = this.quantity;
    return this.list!.handlers.confirm.call(caller, itemRecord!, index, value, isBulk);
  }

  /** Asks in which state an item comes back. */
  async #chooseStatus(index: number, entry: QuantityEntry): Promise<void> {
    const { caller, itemRecord } = this.quantity;
    const { states } = this.list!.handlers;
    const chosen = await this.core.showMenuList({
      rows: states!.of.call(caller, itemRecord!),
      value: entry.ItemStatusID,
      valueField: 'ItemStatusID',
      displayField: 'ItemStatusDesc',
      title: this.text(texts.status),
    });
    if (chosen) states!.change.call(caller, itemRecord!, index, chosen);
  }

  onHeaderLabelChange({ key, value }: LabelChange): void {
    if (key === 'Search') this.searchValue = value;
    if (key === 'ItemBatch') this.newEntry.ItemBatch = value;
  }

  async onEntriesLabelTap({ key, element }: KeyTap): Promise<void> {
    if (key === 'addFeature') await this.#addEntry();
    if (key === 'barcode') await this.device.showBarcodeScanner();
    if (key === 'date1' || key === 'date2') await this.#chooseDate(key, element);
    if (key === 'SelectAll') await this.#chooseAll(1);
    if (key === 'UnSelectAll') await this.#chooseAll(0);
  }

  async #chooseDate(key: 'date1' | 'date2', dom: Element | undefined): Promise<void> {
    const date = await this.tolka.showDatePicker({ dateValue: toTolkaDate(this.newEntry[key]), dom });
    if (!date) return;
    this.newEntry[key] = toTolkaString(toToday(date));
    // There is nothing more to say of an entry that is told by one day.
    const { date1, date2 } = this.list?.handlers.dates ?? {};
    if (!(date1 && date2)) await this.#addEntry();
  }

  /** The quantity of a new day is typed next. */
  async #addEntry(): Promise<void> {
    const { caller, itemRecord } = this.quantity;
    const entry = { ...this.newEntry, ItemBatch: this.newEntry.ItemBatch.trim(), isTyped: true };
    const before = [...(this.list?.entries ?? [])];
    const answer = await this.list?.handlers.add?.call(caller, itemRecord!, entry);
    if (answer !== true) return;
    this.newEntry.ItemBatch = '';
    const added = this.list?.entries.findIndex((one) => !before.includes(one)) ?? -1;
    if (added >= 0 && !this.list?.isChosen) await this.quantity.showEntry(added);
  }

  /** Leaves alone what another field has taken. */
  async #chooseAll(value: 0 | 1): Promise<void> {
    const fieldName = this.quantity.fieldName!;
    if (!(await this.core.showConfirmMessage('unSelectAllSerials'))) return;
    for (const [index, entry] of [...(this.list?.entries ?? [])].entries()) {
      if (isUsedElsewhere(entry, fieldName) || isEntryChosen(entry, fieldName) === (value === 1)) continue;
      if ((await this.#hand(index, value, true)) === 'endRun') return;
    }
  }
}

/** What the record holds there; nothing entered is not 0. Of the prices it is the one that would be typed, told as in lists: "8.82 /pk". */
function valueText({ utils }: App, target: KeypadTarget<object>): string {
  const { field, itemData, value } = target;
  if (field.fieldType === 'unitPrice') {
    const { focus = 0 } = target.padOptions();
    const { short } = utils.splitUnits(itemData, 0, field.UseItemCWUnitList)[focus]!;
    return `${utils.priceText(Number((value as unknown[])[focus] ?? 0))} /${short}`;
  }
  if (value === null) return '–';
  const amount = Number(value ?? 0);
  if (field.fieldType === 'percent') return utils.toPercentStr(amount);
  return field.fieldType === 'unitQty' ? utils.toUnitQty(itemData, amount) : utils.moneyText(amount);
}
