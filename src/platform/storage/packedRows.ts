/**
 * The form in which selected rows leave the database: all texts in one run of bytes, all numbers in one array. Both
 * cross a thread without a copy, and the reader decodes the texts of thousands of rows in one go. Many rows travel in
 * parts: the reader makes objects of the first ones while the engine still looks for the others.
 */
import type { SqlValue } from '../../data/sql.ts';

export interface PackedRows {
  columns: string[];
  /** What each value is, row by row. */
  kinds: Uint8Array<ArrayBuffer>;
  /** The value of a number; the length in bytes of a text. */
  numbers: Float64Array<ArrayBuffer>;
  /** The texts in UTF-8, each with a zero behind it. */
  texts: Uint8Array<ArrayBuffer>;
}

/** Takes a part of what a step selects, by the step's place. The last part is the step's answer. */
export type TakePart = (step: number, part: PackedRows) => void;

/** How many values make a part: enough that sending it costs next to nothing. */
const PART = 16384;

export const NULL = 0;
export const NUMBER = 1;
export const TEXT = 2;

export const isPacked = (answer: unknown): answer is PackedRows => typeof answer === 'object';

export const buffersOf = ({ kinds, numbers, texts }: PackedRows) => [
  kinds.buffer,
  numbers.buffer,
  texts.buffer,
];

const utf8 = new TextDecoder();

/** A row as an object. Of two columns with one name the last one counts. */
export type SelectedRow = Record<string, SqlValue>;

/** Adds what was packed to the rows, and answers them. */
export function addRows(rows: SelectedRow[], packed: PackedRows): SelectedRow[] {
  const { columns, kinds, numbers } = packed;
  const nextText = textsOf(packed);
  // Filling copies of an empty row takes half the time of adding each column anew. Its own names are used for that: those
  // that came from another thread are equal to them, but slower.
  const empty: SelectedRow = Object.fromEntries(columns.map((column) => [column, null]));
  const own = Object.keys(empty);
  const names = columns.map((column) => own[own.indexOf(column)]!);
  // What is empty is so already, unless another column of the same name stands before it.
  const isEmptied = own.length < columns.length;
  let value = 0;
  while (value < kinds.length) {
    const row = { ...empty };
    for (const name of names) {
      const kind = kinds[value];
      if (kind === NUMBER) row[name] = numbers[value]!;
      else if (kind === TEXT) row[name] = nextText(value);
      else if (isEmptied) row[name] = null;
      value++;
    }
    rows.push(row);
  }
  return rows;
}

/** All packed values, row by row. */
export function packedValues(packed: PackedRows): SqlValue[] {
  const nextText = textsOf(packed);
  return Array.from(packed.kinds, (kind, value) =>
    kind === NUMBER ? packed.numbers[value]! : kind === TEXT ? nextText(value) : null,
  );
}

/** Hands out the packed texts in their order. */
function textsOf({ kinds, numbers, texts }: PackedRows): (value: number) => string {
  const parts = utf8.decode(texts).split('\0');
  let count = 0;
  for (const kind of kinds) if (kind === TEXT) count++;
  // One part more, behind the last zero. Any other number: a text holds a zero of its own, and lengths must tell.
  if (parts.length === count + 1) {
    let next = 0;
    return () => parts[next++]!;
  }
  let start = 0;
  return (value) => {
    const end = start + numbers[value]!;
    const text = utf8.decode(texts.subarray(start, end));
    start = end + 1;
    return text;
  };
}

/** Collects values and grows as needed. One is enough for a connection: what it hands out are copies. */
export class Packer {
  kinds = new Uint8Array(4096);
  numbers = new Float64Array(4096);
  texts = new Uint8Array(65536);
  /** The number of values. */
  count = 0;
  /** The length of the texts in use. */
  length = 0;

  start(): void {
    this.count = 0;
    this.length = 0;
  }

  get isPart(): boolean {
    return this.count >= PART;
  }

  /** Has to be called before so many values are added. */
  makeRoom(values: number): void {
    if (this.count + values <= this.kinds.length) return;
    const size = Math.max(this.count + values, this.kinds.length * 2);
    this.kinds = grown(this.kinds, new Uint8Array(size));
    this.numbers = grown(this.numbers, new Float64Array(size));
  }

  /** Makes room for texts of this length in all. */
  makeTextRoom(needed: number): Uint8Array<ArrayBuffer> {
    this.texts = grown(this.texts, new Uint8Array(Math.max(needed, this.texts.length * 2)));
    return this.texts;
  }

  /** Hands out what was added, and begins anew. */
  take(columns: string[]): PackedRows {
    const packed = {
      columns,
      kinds: this.kinds.slice(0, this.count),
      numbers: this.numbers.slice(0, this.count),
      texts: this.texts.slice(0, this.length),
    };
    this.start();
    return packed;
  }
}

function grown<Values extends Uint8Array | Float64Array>(from: Values, to: Values): Values {
  to.set(from);
  return to;
}
