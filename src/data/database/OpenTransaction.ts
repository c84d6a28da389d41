/**
 * One transaction while its work runs.
 *
 * It holds SQL and nothing else. When the event loop turns and the work has neither ended nor asked for a statement, it
 * waits for something that may never come, such as a dialog, while everyone else waits for the database. So it fails at
 * once and is rolled back. A transaction opened inside another one is caught the same way.
 */
import { sumOf } from '../../base/arrays.ts';
import type { StatementAnswer, Step, Storage } from '../../platform/storage/Storage.ts';
import { type DeviceSettings, type SettingValue, settingText } from '../DeviceSettings.ts';
import { RecordStore } from '../RecordStore.ts';
import type { SqlValue, Statement } from '../sql.ts';
import type { DeleteObject, SaveObject, Transaction, UpdateObject } from './Transaction.ts';
import { deletes, inserts, updates } from './writes.ts';

type Answers = StatementAnswer[];

/** The table that a statement writes to. */
const WRITTEN = /\b(?:INSERT INTO|UPDATE|DELETE FROM)\s+(?:main\.)?"?(\w+)/i;
const writtenBy = (sql: string): string => WRITTEN.exec(sql)?.[1]?.toLowerCase() ?? '';

export class OpenTransaction implements Transaction {
  /** Settings that belong to the rows of this transaction. */
  readonly settings = new Map<string, SettingValue>();
  /** Something may have changed in the databases. */
  hasWritten = false;
  readonly written = new Set<string>();

  /** Its name in the rows that it saves. */
  readonly #save = crypto.randomUUID().slice(-12);
  #storage: Storage;
  #stored: DeviceSettings;
  #kept: KeptRows;
  #running = new Set<Promise<unknown>>();
  #ended = false;
  #failure: unknown;
  #stop!: (reason: Error) => void;
  #stopped = new Promise<never>((_, reject) => {
    this.#stop = reject;
  });

  constructor(storage: Storage, stored: DeviceSettings, kept: KeptRows) {
    this.#storage = storage;
    this.#stored = stored;
    this.#kept = kept;
  }

  /** Runs the work and answers what it answers, once all its statements have run. */
  async run<Result>(work: (tx: Transaction) => Result | Promise<Result>): Promise<Result> {
    try {
      this.#watch();
      const result = await Promise.race([this.#stopped, (async () => work(this))()]);
      while (this.#running.size > 0) await Promise.allSettled(this.#running);
      // Even when the work has caught it: half a document must not be committed.
      if (this.#failure) throw this.#failure;
      return result;
    } finally {
      this.#ended = true;
    }
  }

  executeSql(statement: string, params: readonly SqlValue[] = []) {
    return this.#write(() => [{ sql: statement, params }], changedRows);
  }

  executeEach(statement: string, rows: readonly (readonly SqlValue[])[]) {
    return this.#write(() => [{ sql: statement, each: rows }], changedRows);
  }

  getData<Row, Params extends SqlValue[]>(
    statement: Statement<Row, Params>,
    ...params: Params
  ): Promise<Row[]> {
    return this.#send(() => [{ sql: statement.text, params, rows: true }], selectedRows<Row>);
  }

  async getKept<Row extends object, Params extends SqlValue[]>(
    statement: Statement<Row, Params>,
    ...params: Params
  ) {
    const known = this.#kept.get(statement, params);
    if (known) return known;
    const rows = await this.getData(statement, ...params);
    // What this transaction has written may still be taken back.
    if (!this.hasWritten) this.#kept.add(statement, params, rows);
    return rows;
  }

  async getRecord<Row, Params extends SqlValue[]>(statement: Statement<Row, Params>, ...params: Params) {
    return (await this.getData(statement, ...params))[0];
  }

  async getHash<Row, Params extends SqlValue[], Key extends keyof Row>(
    keyField: Key,
    statement: Statement<Row, Params>,
    ...params: Params
  ) {
    return new Map((await this.getData(statement, ...params)).map((row) => [row[keyField], row]));
  }

  async getStore<Row extends object, Params extends SqlValue[]>(
    statement: Statement<Row, Params>,
    ...params: Params
  ) {
    const rows = await this.getData(statement, ...params);
    return rows.length > 0 ? new RecordStore(rows) : undefined;
  }

  insertData(rows: SaveObject) {
    return this.#write(() => inserts(rows, this.#save), nothing);
  }

  updateData(changes: UpdateObject) {
    return this.#write(() => updates(changes, this.#save), nothing);
  }

  deleteData(conditions: DeleteObject) {
    return this.#write(
      () => deletes(conditions, this.#save, Number(this.getSetting('ownerId') ?? 0)),
      nothing,
    );
  }

  setSetting(key: string, value: SettingValue) {
    this.settings.set(key, value);
  }

  getSetting(key: string) {
    const changed = this.settings.get(key);
    return changed === undefined ? this.#stored.getSetting(key) : (settingText(changed) ?? undefined);
  }

  #write<Result>(steps: () => Step[], read: (answers: Answers) => Result): Promise<Result> {
    this.hasWritten = true;
    return this.#send(() => {
      const all = steps();
      for (const { sql } of all) this.written.add(writtenBy(sql));
      return all;
    }, read);
  }

  #send<Result>(steps: () => Step[], read: (answers: Answers) => Result): Promise<Result> {
    const answer = this.#execute(steps).then(read);
    // The transaction reports the failure, also of a statement that nobody waits for.
    answer.catch(() => {});
    return answer;
  }

  async #execute(steps: () => Step[]): Promise<Answers> {
    if (this.#ended) throw new Error('This transaction has ended: its work went on after the answer');
    let answer: Promise<Answers> | undefined;
    try {
      const all = steps();
      for (const { sql } of all) this.#kept.note(sql);
      answer = this.#storage.run(all);
      this.#running.add(answer);
      return await answer;
    } catch (error) {
      this.#failure ??= error;
      throw error;
    } finally {
      if (answer) this.#running.delete(answer);
      this.#watch();
    }
  }

  #watch(): void {
    if (this.#running.size > 0) return;
    nextTurn(() => {
      if (this.#running.size > 0 || this.#ended) return;
      this.#ended = true;
      this.#stop(
        new Error(
          'A transaction waited for something other than its own statements: a dialog, a request, a timer or another ' +
            'transaction. It was rolled back. Read, ask, and then write in a transaction of its own.',
        ),
      );
    });
  }
}

const nothing = (): void => {};
const changedRows = ([changed]: Answers): number => changed as number;
const selectedRows = <Row>([rows]: Answers): Row[] => rows as Row[];

// Rows that are kept -------------------------------------------------------------------------------------------------

/** How statements begin that write nothing, unless they name a table to write to. */
const QUERY = /^\s*(?:SELECT|WITH|PRAGMA)\b/i;
/** The tables that a statement reads. */
const READ = /\b(?:FROM|JOIN)\s+(\w+)/gi;

/** So many rows take less than 10 MB, which a cheap phone can spare. */
const MOST_ROWS = 20_000;

interface Kept {
  rows: readonly object[];
  tables: ReadonlySet<string>;
}

/** What `getKept` has read, the latest last. */
export class KeptRows {
  #answers = new Map<string, Kept>();

  get<Row extends object, Params extends SqlValue[]>(
    statement: Statement<Row, Params>,
    params: Params,
  ): readonly Row[] | undefined {
    const question = questionOf(statement, params);
    const kept = this.#answers.get(question);
    if (!kept) return undefined;
    this.#answers.delete(question);
    this.#answers.set(question, kept);
    return kept.rows as readonly Row[];
  }

  add(statement: Pick<Statement, 'text'>, params: readonly SqlValue[], rows: readonly object[]): void {
    const tables = new Set([...statement.text.matchAll(READ)].map(([, table]) => table!.toLowerCase()));
    this.#answers.set(questionOf(statement, params), { rows, tables });
    let count = sumOf([...this.#answers.values()], (kept) => kept.rows.length);
    for (const [question, kept] of this.#answers) {
      if (count <= MOST_ROWS) return;
      this.#answers.delete(question);
      count -= kept.rows.length;
    }
  }

  /** Called with each statement, before it runs. */
  note(sql: string): void {
    const table = writtenBy(sql);
    if (table || !QUERY.test(sql)) this.forget(table);
  }

  /** Something else may stand in this table now; without a name in any. */
  forget(table = ''): void {
    for (const [question, { tables }] of this.#answers)
      if (table === '' || tables.has(table)) this.#answers.delete(question);
  }
}

const questionOf = ({ text }: Pick<Statement, 'text'>, params: readonly SqlValue[]): string =>
  JSON.stringify([text, ...params]);

// The event loop -------------------------------------------------------------------------------------------------------

/**
 * Runs a function when the event loop turns next, after everything that only waits for answers that are already there.
 * The timers are taken while this module loads: tests that hold the clock do not hold the database.
 */
const { setImmediate, setTimeout } = globalThis;

export const nextTurn: (run: () => void) => void = setImmediate ?? ((run) => setTimeout(run, 0));
