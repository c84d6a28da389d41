/** The keypad as its user has it: what taps and a keyboard do, and the entries of which a quantity may be made up. */
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { typedKey } from '../pad/keyboard.ts';
import { isChosen, isUsedElsewhere } from './entries.ts';
import type { Answer, Entry } from './fields.ts';
import texts from './texts.ts';
import type { KeypadKey, UnitQuantity } from './UnitQuantity.ts';

export class UnitQuantityController extends ScreenController<{ quantity: UnitQuantity }, true> {
  /** What the entries are searched for. */
  searchValue = '';
  /** A serial that is to be added. */
  newSerial = '';
  /** Entries are handed over one after the other, however fast they are tapped. */
  #lastEntry: Promise<unknown> = Promise.resolve();

  get quantity(): UnitQuantity {
    return this.config.quantity;
  }

  /** It may have been left while it was loaded. */
  initPanel(): unknown {
    return this.quantity.itemRecord ? undefined : this.refuse();
  }

  onRemovePanel(): void {
    this.quantity.itemRecord = undefined;
  }

  onBackButtonTap(): true {
    this.quantity.back();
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

  async accessNumpadByKeyboard(keyCode: number): Promise<void> {
    const key = typedKey(keyCode, this.core.LangDir);
    if (key) await this.quantity.press(...key);
  }

  /** Keys that belong to the opener. They work on what was typed before. */
  async onHeaderLabelTap({ key }: KeyTap): Promise<void> {
    const { config, caller, itemRecord } = this.quantity;
    if (!(await this.quantity.leave())) return;
    await config.onUnitQuantityTap?.call(caller, key, itemRecord!);
  }

  // Entries ---------------------------------------------------------------------------------------------------------

  /** The entries that are searched for. */
  get entries(): Entry[] {
    const wanted = this.searchValue.toLowerCase();
    const entries = this.quantity.list?.entries ?? [];
    return wanted
      ? entries.filter(({ ItemBatch }) => ItemBatch?.toLowerCase().includes(wanted))
      : [...entries];
  }

  #entryKeys: Record<string, (index: number, entry: Entry) => unknown> = {
    entry: (index, entry) => {
      if (this.quantity.list?.isChosen)
        return this.#hand(index, isChosen(entry, this.quantity.fieldName) ? 0 : 1);
      return this.quantity.showEntry(index);
    },
    deleteFeature: (index) => this.#hand(index, -1),
    IsChecked: (index) => {
      const { caller, itemRecord, list } = this.quantity;
      return list?.handlers.check?.call(caller, itemRecord!, index);
    },
    ReturnItemStatus: (_index, entry) => this.#chooseStatus(entry),
  };

  async onListLabelTap({ key, record }: RecordTap<Entry>): Promise<void> {
    const work = this.#lastEntry.then(async () => {
      const index = this.quantity.list?.entries.indexOf(record) ?? -1;
      if (index >= 0) await this.#entryKeys[key]?.(index, record);
    });
    this.#lastEntry = work.catch(() => {});
    await work;
  }

  async #hand(index: number, value: number, isBulk = false): Promise<Answer> {
    const { caller, itemRecord, list } = this.quantity;
    return list!.handlers.confirm.call(caller, itemRecord!, index, value, isBulk);
  }

  /** In which state it comes back. */
  async #chooseStatus(entry: Entry): Promise<void> {
    const chosen = await this.core.showMenuList({
      rows: this.quantity.config.returnItemStatus?.(this.quantity.itemRecord!) ?? [],
      value: entry.ItemStatusID,
      valueField: 'ItemStatusID',
      displayField: 'ItemStatusDesc',
      title: this.text(texts.status),
    });
    if (chosen) Object.assign(entry, chosen);
  }

  onHeaderLabelChange({ key, value }: LabelChange): void {
    if (key === 'Search') this.searchValue = value.trim();
    if (key === 'newSerial') this.newSerial = value;
  }

  async onEntriesLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'addFeature') await this.#addSerial();
    if (key === 'SelectAll') await this.#chooseAll(1);
    if (key === 'UnSelectAll') await this.#chooseAll(0);
  }

  async #addSerial(): Promise<void> {
    const { caller, itemRecord, list } = this.quantity;
    const answer = await list?.handlers.add?.call(caller, itemRecord!, { ItemBatch: this.newSerial.trim() });
    if (answer === true) this.newSerial = '';
  }

  /** Leaves alone what another field has taken. */
  async #chooseAll(value: 0 | 1): Promise<void> {
    const { fieldName } = this.quantity;
    if (!(await this.core.showConfirmMessage('unSelectAllSerials'))) return;
    for (const [index, entry] of [...(this.quantity.list?.entries ?? [])].entries()) {
      if (isUsedElsewhere(entry, fieldName) || isChosen(entry, fieldName) === (value === 1)) continue;
      if ((await this.#hand(index, value, true)) === 'endRun') return;
    }
  }
}
