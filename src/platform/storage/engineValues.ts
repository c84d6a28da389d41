/**
 * Reads the columns of a row where the engine keeps them. Asking for each value through its functions takes as long again
 * as finding the row: for thousands of rows with dozens of columns that is what a screen waits for.
 *
 * The records are the engine's own matter (`struct sqlite3_value`), and hold for the version that package.json names
 * exactly. A test reads values of every kind, so that another version cannot slip in with other records.
 */
import { NULL, NUMBER, type Packer, TEXT } from './packedRows.ts';

/** The length of a record, and the places in it: of a value that counts in words of four bytes, and of its kind in bytes. */
const RECORD = 40;
const TEXT_START = 2;
const TEXT_LENGTH = 3;
const KIND = 16;

/** The bits of a kind. A value that is at hand in several forms has several; the first of these counts. */
const IS_NULL = 0x01;
/** A whole number, also one that came from a column for fractions. */
const IS_WHOLE = 0x04 | 0x20;
const IS_FRACTION = 0x08;
const IS_TEXT = 0x02;

/** The length below which a loop copies a text faster than the call for that. */
const SHORT = 48;

let words = new Int32Array();
let fractions = new Float64Array();
const encoder = new TextEncoder();

/**
 * `first` is the address of the row's first value. All that the loop needs lies in variables: it runs for every value that is
 * read.
 */
export function packRow(memory: Uint8Array, first: number, columns: readonly string[], packer: Packer): void {
  // The engine's memory moves when it grows.
  if (words.buffer !== memory.buffer) {
    words = new Int32Array(memory.buffer as ArrayBuffer);
    fractions = new Float64Array(memory.buffer as ArrayBuffer);
  }
  packer.makeRoom(columns.length);
  const { kinds, numbers } = packer;
  let { count, length, texts } = packer;
  for (let column = 0, record = first; column < columns.length; column++, record += RECORD, count++) {
    const kind = memory[record + KIND]!;
    const word = record >> 2;
    if (kind & IS_NULL) {
      kinds[count] = NULL;
      continue;
    }
    let from = memory;
    let start = words[word + TEXT_START]!;
    let size = words[word + TEXT_LENGTH]!;
    if (kind & IS_WHOLE) {
      const lower = words[word]!;
      const upper = words[word + 1]!;
      // Almost all fit into the lower half.
      const value = upper === lower >> 31 ? lower : upper * 2 ** 32 + (lower >>> 0);
      if (Number.isSafeInteger(value)) {
        kinds[count] = NUMBER;
        numbers[count] = value;
        continue;
      }
      // JavaScript would round it, so it is handed on as text.
      from = encoder.encode(String((BigInt(upper) << 32n) | BigInt(lower >>> 0)));
      start = 0;
      size = from.length;
    } else if (kind & IS_FRACTION) {
      kinds[count] = NUMBER;
      numbers[count] = fractions[record >> 3]!;
      continue;
    } else if (!(kind & IS_TEXT)) {
      throw new Error(`Column ${columns[column]} holds bytes, which no query may read`);
    }
    kinds[count] = TEXT;
    numbers[count] = size;
    const end = length + size;
    if (end >= texts.length) texts = packer.makeTextRoom(end + 1);
    if (size < SHORT) while (length < end) texts[length++] = from[start++]!;
    else texts.set(from.subarray(start, start + size), length);
    texts[end] = 0;
    length = end + 1;
  }
  packer.count = count;
  packer.length = length;
}
