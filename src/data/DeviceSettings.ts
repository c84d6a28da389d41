/**
 * Device-local settings: named texts that survive restarts and downloads.
 *
 * They are read and written in memory. What was changed is stored with the next commit of the database, or shortly
 * afterwards on its own, so a setting written before a save is never older than the save.
 */
import { toTolkaDate, toTolkaString } from '../base/dates.ts';
import type { SettingChanges } from '../platform/storage/Storage.ts';

/** Null removes the setting. */
export type SettingValue = string | number | Date | null;

export const settingText = (value: SettingValue): string | null => {
  if (value === null) return null;
  return value instanceof Date ? toTolkaString(value) : String(value);
};

export class DeviceSettings {
  #values: Map<string, string>;
  #unsaved = new Map<string, string | null>();
  /** Texts that are made only when they are stored. */
  #later = new Map<string, () => string | null>();
  #save: () => void;

  /**
   * The values become the settings' own: a copy would keep replies of megabytes in memory after newer ones have come.
   * `save` is asked to store the changes soon; it takes them with `takeUnsaved`.
   */
  constructor(values: Map<string, string>, save: () => void) {
    this.#values = values;
    this.#save = save;
  }

  getSetting(key: string): string | undefined;
  getSetting(key: string, otherwise: string): string;
  getSetting(key: string, otherwise?: string): string | undefined {
    return this.#values.get(key) ?? otherwise;
  }

  /** A text that is not a number counts as absent. */
  getIntSetting(key: string): number | undefined;
  getIntSetting(key: string, otherwise: number): number;
  getIntSetting(key: string, otherwise?: number): number | undefined {
    const value = Number.parseInt(this.#values.get(key) ?? '', 10);
    return Number.isNaN(value) ? otherwise : value;
  }

  /** A text that is not JSON counts as absent. */
  getObjectSetting<Value>(key: string): Value | undefined;
  getObjectSetting<Value>(key: string, otherwise: Value): Value;
  getObjectSetting<Value>(key: string, otherwise?: Value): Value | undefined {
    const text = this.#values.get(key);
    if (text === undefined) return otherwise;
    try {
      return JSON.parse(text) as Value;
    } catch {
      return otherwise;
    }
  }

  getDateSetting(key: string): Date | undefined;
  getDateSetting(key: string, otherwise: Date): Date;
  getDateSetting(key: string, otherwise?: Date): Date | undefined {
    return toTolkaDate(this.#values.get(key)) ?? otherwise;
  }

  get names(): readonly string[] {
    return [...this.#values.keys()];
  }

  setSetting(key: string, value: SettingValue): void {
    this.#later.delete(key);
    if (this.note(key, value)) this.#save();
  }

  /** Changes a setting, as `setSetting` does, for what changes all the time: it waits for the next save, whenever that comes. */
  note(key: string, value: SettingValue): boolean {
    const text = settingText(value);
    if (this.#values.get(key) === (text ?? undefined)) return false;
    this.#unsaved.set(key, text);
    this.#apply(key, text);
    return true;
  }

  /** Sets a big text that changes at every entry and is read by its owner alone: it is made when it is stored. */
  setLater(key: string, text: () => string | null): void {
    this.#later.set(key, text);
    this.#save();
  }

  get isUnsaved(): boolean {
    return this.#unsaved.size > 0 || this.#later.size > 0;
  }

  /** What a commit has to store along with its rows: everything changed, and the changes that belong to the rows. */
  takeUnsaved(withRows: Map<string, SettingValue> = new Map()): SettingChanges {
    for (const [key, text] of this.#later) this.note(key, text());
    this.#later.clear();
    const changes = new Map(this.#unsaved);
    for (const [key, value] of withRows) changes.set(key, settingText(value));
    this.#unsaved.clear();
    return [...changes];
  }

  /** The commit has happened: its settings can be read from now on. */
  stored(withRows: Map<string, SettingValue>): void {
    for (const [key, value] of withRows) {
      // Changed again while the commit was on its way: the last word counts.
      if (!this.#unsaved.has(key)) this.#apply(key, settingText(value));
    }
  }

  /**
   * The commit has failed: what can be read, which is what was changed without it, still has to be stored. It waits for
   * the next change or commit, since trying again at once would go on for ever on a full device.
   */
  notStored(changes: SettingChanges): void {
    for (const [key] of changes) this.#unsaved.set(key, this.#values.get(key) ?? null);
  }

  #apply(key: string, text: string | null): void {
    if (text === null) this.#values.delete(key);
    else this.#values.set(key, text);
  }
}
