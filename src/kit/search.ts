/**
 * Typed text finds records, in whatever way it is written: see `src/base/fold.ts`.
 *
 *   const itemSearch = searchBy<Item>((item) => [...namesOf(item, 'ItemName'), item.ItemNumber, item.ItemUnitBarcode1]);
 *   store.search(itemSearch('cafe 200'));         // what contains all words, the best first
 *   store.search(itemSearch(words('cafe 200')));  // what contains any of them
 *   html`<span class="name">${marked(item.ItemNameLan1, 'cafe 200')}</span>`
 */
import { html, type TemplateResult } from 'lit';
import { idle, pauses } from '../base/async.ts';
import { fold } from '../base/fold.ts';

/** A text of which all words must be found, or several words of which each counts. */
export type Wanted = string | readonly string[];

export const words = (typed: string): string[] => typed.split(/\s+/).filter(Boolean);

const folded = (wanted: Wanted): string[] =>
  (typeof wanted === 'string' ? words(wanted) : wanted).map(fold).filter(Boolean);

/** How well a record fits: its name holds all that was typed, or begins with a word of it. */
const PLACES = 4;

const placeOf = (found: readonly number[], name: number): number =>
  (found.every((at) => at < name) ? 0 : 2) + (found.includes(0) ? 0 : 1);

/**
 * What records are searched by, the name that people see first. Every letter typed looks through thousands of records, so
 * their texts are put together once: a record whose name changes is another object.
 */
export function searchBy<Row extends object>(
  textsOf: (row: Row) => readonly (string | null | undefined)[],
): (wanted: Wanted) => <Found extends Row>(rows: readonly Found[]) => Found[] {
  const known = new WeakMap<Row, string>();
  const textOf = (row: Row): string => {
    let text = known.get(row);
    if (text === undefined) {
      // Nobody types the line breaks that keep the texts apart.
      text = `${fold(textsOf(row).join('\n'))}\n`;
      known.set(row, text);
    }
    return text;
  };

  return (wanted) => {
    const parts = folded(wanted);
    const mayMiss = typeof wanted === 'string' ? 0 : parts.length - 1;
    return <Found extends Row>(rows: readonly Found[]) => {
      if (parts.length === 0) return [...rows];
      const ranks = Array.from({ length: PLACES * parts.length }, (): Found[] => []);
      for (const row of rows) {
        const text = textOf(row);
        const found = parts.map((part) => text.indexOf(part)).filter((at) => at >= 0);
        const missing = parts.length - found.length;
        if (missing <= mayMiss) ranks[missing * PLACES + placeOf(found, text.indexOf('\n'))]!.push(row);
      }
      return ranks.flat();
    };
  };
}

/** How many records are looked at in one go. */
const AT_ONCE = 50;

/** Puts the texts of thousands of records together before anybody types: the first letter is answered as fast as the next ones. */
export async function searchAhead<Row extends object>(
  search: ReturnType<typeof searchBy<Row>>,
  rows: readonly Row[],
): Promise<void> {
  await idle();
  const pause = pauses();
  const find = search('a');
  for (let at = 0; at < rows.length; at += AT_ONCE) {
    find(rows.slice(at, at + AT_ONCE));
    await pause();
  }
}

/** A text in which the typed words are marked. */
export function marked(text: string, typed: string): TemplateResult | string {
  const plain = fold(text);
  const found = folded(typed)
    .map((part) => ({ from: plain.indexOf(part), length: part.length }))
    .filter(({ from }) => from >= 0);
  if (found.length === 0) return text;

  const runs: { text: string; isMarked: boolean }[] = [];
  let at = 0;
  for (const character of text) {
    const { length } = fold(character);
    const last = runs.at(-1);
    // Signs that fold to nothing belong to the letter before them.
    const isMarked = length
      ? found.some((part) => at < part.from + part.length && part.from < at + length)
      : last?.isMarked === true;
    if (last?.isMarked === isMarked) last.text += character;
    else runs.push({ text: character, isMarked });
    at += length;
  }
  return html`${runs.map((run) => (run.isMarked ? html`<mark>${run.text}</mark>` : run.text))}`;
}
