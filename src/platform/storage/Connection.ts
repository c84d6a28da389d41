/**
 * One SQLite connection, spoken to in its own C functions: they cost a fraction of the library's comfortable ones, and
 * everything that the app reads or writes goes through here.
 */
import type { Sqlite3Static } from '@sqlite.org/sqlite-wasm';
import { fold } from '../../base/fold.ts';
import type { SqlValue } from '../../data/sql.ts';
import { packRow } from './engineValues.ts';
import { type PackedRows, Packer, packedValues } from './packedRows.ts';
import { STORAGE_FULL } from './Storage.ts';

interface Prepared {
  handle: number;
  parameters: number;
  columns: string[];
  changesSchema: boolean;
}

/** Statements stay prepared until this many others have come. */
const KEPT_STATEMENTS = 200;

/** What a prepared "SELECT *" answers may change with these. */
const CHANGES_SCHEMA = /^\s*(create|alter|drop|attach|detach|rollback)\b/i;

const ROW = 100;
const DONE = 101;

/** Reading or writing a file failed, or there was no room to write. */
const STORAGE_CODES = new Set([10, 13]);

const encoder = new TextEncoder();

export class Connection {
  #sqlite3: Sqlite3Static;
  /** The C functions as they are. */
  // biome-ignore lint/suspicious/noExplicitAny: the library gives them no types
  #c: any;
  #db: InstanceType<Sqlite3Static['oo1']['DB']>;
  #prepared = new Map<string, Prepared>();
  #packer = new Packer();
  /** Memory for the texts of the row that is being bound. */
  #scratch = 0;
  #scratchSize = 0;

  constructor(sqlite3: Sqlite3Static, filename: string, vfs: string) {
    this.#sqlite3 = sqlite3;
    this.#c = sqlite3.wasm.exports;
    this.#db = new sqlite3.oo1.DB({ filename, vfs, flags: 'c' });
    // For searches in tables too large to be held: WHERE instr(fold(ItemNameLan1), fold(?)).
    const foldValue = (_: number, text: unknown): string => fold(String(text ?? ''));
    this.#db.createFunction('fold', foldValue, { deterministic: true });
  }

  /** True between a BEGIN and the end of its transaction, which a severe error may bring early. */
  get inTransaction(): boolean {
    return this.#c.sqlite3_get_autocommit(this.#db.pointer) === 0;
  }

  /** Several statements without values. */
  script(sql: string): void {
    this.#db.exec(sql);
    this.#forgetAll();
  }

  /** Runs one statement; answers the number of rows that it changed. */
  run(sql: string, params: readonly SqlValue[] = []): number {
    return this.runEach(sql, [params]);
  }

  /** Runs one statement for many rows of values. */
  runEach(sql: string, rows: readonly (readonly SqlValue[])[]): number {
    const statement = this.#prepare(sql);
    const before = this.#totalChanges();
    for (const params of rows) {
      try {
        this.#bind(statement, params, sql);
        let result = this.#c.sqlite3_step(statement.handle);
        while (result === ROW) result = this.#c.sqlite3_step(statement.handle);
        if (result !== DONE) throw this.#error();
      } finally {
        this.#c.sqlite3_reset(statement.handle);
      }
    }
    if (statement.changesSchema) this.#forgetAll();
    return this.#totalChanges() - before;
  }

  /** Answers the rows of a query, or the last of them when somebody takes them in parts. */
  select(sql: string, params: readonly SqlValue[] = [], takePart?: (part: PackedRows) => void): PackedRows {
    const statement = this.#prepare(sql);
    const c = this.#c;
    const { handle, columns } = statement;
    const packer = this.#packer;
    packer.start();
    try {
      this.#bind(statement, params, sql);
      let memory = this.#sqlite3.wasm.heap8u();
      let result = c.sqlite3_step(handle);
      for (; result === ROW; result = c.sqlite3_step(handle)) {
        // It moves when it grows, which leaves this one empty.
        if (memory.length === 0) memory = this.#sqlite3.wasm.heap8u();
        packRow(memory, c.sqlite3_column_value(handle, 0), columns, packer);
        if (takePart && packer.isPart) takePart(packer.take(columns));
      }
      if (result !== DONE) throw this.#error();
    } finally {
      c.sqlite3_reset(handle);
    }
    return packer.take(columns);
  }

  /** All values of a query, row by row. */
  values(sql: string, params: readonly SqlValue[] = []): SqlValue[] {
    return packedValues(this.select(sql, params));
  }

  close(): void {
    this.#forgetAll();
    this.#sqlite3.wasm.dealloc(this.#scratch);
    this.#scratch = this.#scratchSize = 0;
    this.#db.close();
  }

  #totalChanges(): number {
    return this.#c.sqlite3_total_changes(this.#db.pointer);
  }

  #error(): Error {
    const isStorage = STORAGE_CODES.has(this.#c.sqlite3_errcode(this.#db.pointer) & 0xff);
    const message = this.#sqlite3.capi.sqlite3_errmsg(this.#db.pointer!);
    return isStorage ? new Error(STORAGE_FULL, { cause: message }) : new Error(message);
  }

  #prepare(sql: string): Prepared {
    const known = this.#prepared.get(sql);
    if (known) {
      // Back to the end of the line, so that those in use stay.
      this.#prepared.delete(sql);
      this.#prepared.set(sql, known);
      return known;
    }
    const { wasm, capi } = this.#sqlite3;
    const scope = wasm.scopedAllocPush();
    try {
      const text = wasm.scopedAllocCString(sql, false);
      const out = wasm.scopedAlloc(8);
      wasm.poke32(out, 0);
      if (this.#c.sqlite3_prepare_v3(this.#db.pointer, text, -1, 1, out, out + 4) !== 0) throw this.#error();
      const handle = wasm.peek32(out) as number;
      if (!handle) throw new Error('An empty statement');
      if (wasm.cstrToJs(wasm.peek32(out + 4) as number)?.trim()) {
        this.#c.sqlite3_finalize(handle);
        throw new Error(`More than one statement: ${sql}`);
      }
      const columns = Array.from(
        { length: this.#c.sqlite3_column_count(handle) },
        (_, i) => capi.sqlite3_column_name(handle, i) as string,
      );
      const parameters = this.#c.sqlite3_bind_parameter_count(handle);
      const prepared = { handle, columns, parameters, changesSchema: CHANGES_SCHEMA.test(sql) };
      this.#prepared.set(sql, prepared);
      if (this.#prepared.size > KEPT_STATEMENTS) this.#forget(...this.#prepared.entries().next().value!);
      return prepared;
    } finally {
      wasm.scopedAllocPop(scope);
    }
  }

  #forgetAll(): void {
    for (const [sql, prepared] of this.#prepared) this.#forget(sql, prepared);
  }

  #forget(sql: string, { handle }: Prepared): void {
    this.#c.sqlite3_finalize(handle);
    this.#prepared.delete(sql);
  }

  #bind({ handle, parameters }: Prepared, params: readonly SqlValue[], sql: string): void {
    if (params.length !== parameters) {
      throw new Error(`${params.length} values for the ${parameters} parameters of: ${sql}`);
    }
    const c = this.#c;
    this.#makeRoom(params);
    let free = this.#scratch;
    for (let i = 0; i < params.length; i++) {
      const value = params[i];
      let result: number;
      if (typeof value === 'string') {
        // Bound where it lies: nothing moves it before the statement has run.
        const room = this.#sqlite3.wasm.heap8u().subarray(free, this.#scratch + this.#scratchSize);
        const { written } = encoder.encodeInto(value, room);
        result = c.sqlite3_bind_text(handle, i + 1, free, written, 0);
        free += written;
      } else if (value === null) {
        result = c.sqlite3_bind_null(handle, i + 1);
      } else if (typeof value === 'number' && Number.isFinite(value)) {
        // Whole numbers stay whole: a text column would keep 5.0 as "5.0".
        result = !Number.isSafeInteger(value)
          ? c.sqlite3_bind_double(handle, i + 1, value)
          : value === (value | 0)
            ? c.sqlite3_bind_int(handle, i + 1, value)
            : c.sqlite3_bind_int64(handle, i + 1, BigInt(value));
      } else {
        throw new TypeError(
          `Value ${i + 1} is ${describe(value)}; a text, a number or null is needed for: ${sql}`,
        );
      }
      if (result !== 0) throw this.#error();
    }
  }

  /** Makes sure that the texts fit into the scratch memory. */
  #makeRoom(params: readonly SqlValue[]): void {
    let needed = 1;
    for (const value of params) if (typeof value === 'string') needed += value.length * 3;
    if (needed > this.#scratchSize) {
      this.#sqlite3.wasm.dealloc(this.#scratch);
      this.#scratchSize = Math.max(needed, 65536);
      this.#scratch = this.#sqlite3.wasm.alloc(this.#scratchSize);
    }
  }
}

const describe = (value: unknown): string =>
  value === undefined || typeof value === 'number'
    ? String(value)
    : value instanceof Date
      ? 'a Date'
      : `a ${typeof value}`;
