/**
 * Reads the columns of a row where the engine keeps them. Asking for each value through its functions takes as long again
 * as finding the row: for thousands of rows with dozens of columns that is what a screen waits for.
 *
 * The records are the engine's own matter (`struct sqlite3_value`), and hold for the version that package.json names
 * exactly. A test reads values of every kind, so that another version cannot slip in with other records.
 */
import type { Packer } from './rows.ts';

/** The places in a record, and its length. */
const NUMBER = 0;
const TEXT = 8;
const TEXT_LENGTH = 12;
const KIND = 16;
const RECORD = 40;

/** The bits of a kind. A value that is at hand in several forms has several; the first of these counts. */
const IS_NULL = 0x01;
/** Also one that came from a column for fractions. */
const IS_WHOLE = 0x04 | 0x20;
const IS_FRACTION = 0x08;
const IS_TEXT = 0x02;

let view = new DataView<ArrayBufferLike>(new ArrayBuffer(0));
const encoder = new TextEncoder();

/** `first` is the address of the row's first value. */
export function packRow(memory: Uint8Array, first: number, columns: readonly string[], packer: Packer): void {
  // The engine's memory moves when it grows.
  if (view.buffer !== memory.buffer) view = new DataView(memory.buffer);
  packer.makeRoom(columns.length);
  let record = first;
  for (const column of columns) {
    const kind = view.getUint16(record + KIND, true);
    if (kind & IS_NULL) packer.addNull();
    else if (kind & IS_WHOLE) {
      const value = view.getInt32(record + 4, true) * 2 ** 32 + view.getUint32(record, true);
      if (Number.isSafeInteger(value)) packer.addNumber(value);
      else {
        // JavaScript would round it, so it is handed on as text.
        const digits = encoder.encode(String(view.getBigInt64(record + NUMBER, true)));
        packer.addText(digits, 0, digits.length);
      }
    } else if (kind & IS_FRACTION) packer.addNumber(view.getFloat64(record + NUMBER, true));
    else if (kind & IS_TEXT) {
      packer.addText(memory, view.getUint32(record + TEXT, true), view.getInt32(record + TEXT_LENGTH, true));
    } else throw new Error(`Column ${column} holds bytes, which no query may read`);
    record += RECORD;
  }
}
