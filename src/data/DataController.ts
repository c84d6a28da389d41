/**
 * The one door to the databases on the device (`this.data`).
 *
 *   const customers = await this.data.transaction((tx) => routeCustomers(tx, day));
 *
 * When the promise of a transaction has resolved, its rows are durable: they survive a killed app and an empty battery.
 */
import type { App } from '../app.ts';
import { queue } from '../base/async.ts';
import type { ImportOptions, Storage, TableContent } from '../platform/storage/Storage.ts';
import { DeviceSettings, type SettingValue } from './DeviceSettings.ts';
import { KeptRows, nextTurn, OpenTransaction } from './database/OpenTransaction.ts';
import { updateLocalStructure, updateStructure } from './database/structure.ts';
import type { SaveObject, Transaction } from './database/Transaction.ts';
import { checkData } from './database/writes.ts';
import { ObjectStore } from './ObjectStore.ts';
import { type Attempt, attempt } from './outcomes.ts';
import { RecordStore } from './RecordStore.ts';
import { customerDates } from './tables/customerStamps.ts';
import { secrets, version } from './tables/index.ts';
import { Vault } from './Vault.ts';

export class DataController {
  readonly settings: DeviceSettings;
  readonly objects: ObjectStore;
  readonly vault: Vault;

  #storage: Storage;
  #kept = new KeptRows();
  #inTurn = queue();
  #savesSettings = false;

  constructor(app: App) {
    this.#storage = app.platform.storage;
    this.settings = new DeviceSettings(this.#storage.settings, () => this.#saveSettingsSoon());
    this.objects = new ObjectStore(this.#storage.records);
    this.vault = new Vault(this.#storage.records);
  }

  /** The version of the table definitions. */
  getVersion(): string {
    return version;
  }

  /**
   * Runs the work in a transaction, after those that were opened before. It is committed when the work has ended and
   * rolled back when anything fails. The work may wait for nothing but the members of its transaction.
   */
  transaction<Result>(work: (tx: Transaction) => Result | Promise<Result>): Promise<Result> {
    return this.#inTurn(async () => {
      const tx = new OpenTransaction(this.#storage, this.settings, this.#kept);
      try {
        const result = await tx.run(work);
        // Whoever has only read has his answer, also on a full device that cannot store the settings that wait.
        if (tx.hasWritten || tx.settings.size > 0) await this.#commit(tx.settings);
        else if (this.settings.isUnsaved) await this.#commit(tx.settings).catch(() => {});
        // He need not wait: the storage keeps the order of what it is asked.
        else this.#storage.commit([]).catch(() => {});
        return result;
      } catch (error) {
        await this.#storage.rollback();
        throw error;
      }
    });
  }

  /** Stores changed device settings now rather than soon. */
  saveSettings(): Promise<void> {
    return this.#inTurn(() => this.#commit(new Map()));
  }

  /** A column whose value does not fit its definition; nothing when all values fit. Savers ask before they write. */
  checkData(rows: SaveObject): { columnName: string } | undefined {
    return checkData(rows);
  }

  /** Closes the company's database until its next use. */
  closeDatabase(): Promise<void> {
    return this.#inTurn(() => this.#storage.closeDatabase());
  }

  /** False when the user has surely deleted the browser's data while the app is open: see `sync/Rescue.ts`. */
  isThere(): Promise<boolean> {
    return this.#storage.isThere().catch(() => true);
  }

  /** Lets another window have the data. Nothing can be read or saved afterwards. What cannot be closed ends with the page. */
  close(): Promise<void> {
    return this.#inTurn(() => this.#storage.close()).catch(() => {});
  }

  /** Puts the data of a downloaded package in the place of the company's database, all or nothing. */
  importPackage(fileName: string, options: ImportOptions): Promise<void> {
    return this.#inTurn(() => {
      this.#kept.forget();
      return this.#storage.importPackage(fileName, { ...options, deviceDates: customerDates });
    });
  }

  /** Writes a package with these rows, or with all that were made on the device. */
  exportPackage(fileName: string, rows?: TableContent): Promise<void> {
    return this.#inTurn(() => this.#storage.exportPackage(fileName, rows, secrets));
  }

  /**
   * Brings the tables into line with this version of the app, after every download and at the start. A database that could not be
   * changed is used as it is.
   */
  async checkDatabaseStructure(): Promise<Attempt> {
    const updated = await attempt(() =>
      Promise.all([this.transaction(updateStructure), this.transaction(updateLocalStructure)]),
    );
    await this.sealSecrets();
    return updated;
  }

  /** Encrypts the keys and tokens that the company has sent. A full device may do so later. */
  async sealSecrets(): Promise<void> {
    await attempt(() => this.vault.sealAll(this));
  }

  /** An ordered list of records. It lives as long as the screen that holds it: nothing has to be freed by hand. */
  createStore<Row extends object>(rows: Iterable<Row> = []): RecordStore<Row> {
    return new RecordStore(rows);
  }

  /** A store with copies of all records. */
  copyStore<Row extends object>(store: RecordStore<Row>): RecordStore<Row> {
    return this.createStore(store.allRows.map((row) => ({ ...row })));
  }

  async #commit(withRows: Map<string, SettingValue>): Promise<void> {
    const changes = this.settings.takeUnsaved(withRows);
    try {
      await this.#storage.commit(changes);
    } catch (error) {
      this.settings.notStored(changes);
      await this.#storage.rollback();
      throw error;
    }
    this.settings.stored(withRows);
  }

  #saveSettingsSoon(): void {
    if (this.#savesSettings) return;
    this.#savesSettings = true;
    nextTurn(() => {
      this.#savesSettings = false;
      this.saveSettings().catch(() => {});
    });
  }
}
