/**
 * Typed text finds records, in whatever way it is written: see `src/base/fold.ts`.
 *
 *   const itemSearch = searchBy<Item>((item) => [item.ItemNameLan1, item.ItemNumber, item.ItemUnitBarcode1]);
 *   store.search(itemSearch('cafe'));          // what contains the text, the best first
 *   store.search(itemSearch(words('cafe 2')));  // what contains any of the words, more of them first
 *   html`<span class="name">${marked(item.ItemNameLan1, 'cafe')}</span>`
 */
import { html, type TemplateResult } from 'lit';
import { fold } from '../base/fold.ts';

/** One text that must be found as a whole, or several of which each counts. */
export type Wanted = string | readonly string[];

export const words = (typed: string): string[] => typed.split(/\s+/).filter(Boolean);

const folded = (wanted: Wanted): string[] =>
  [wanted]
    .flat()
    .map((text) => fold(text).trim())
    .filter(Boolean);

/** Where a text was found: at the start of the name, further on in it, or in what else is searched. */
const PLACES = 3;

function placeOf(wanted: string, text: string): number {
  const at = text.indexOf(wanted);
  if (at <= 0) return at === 0 ? 0 : PLACES;
  return at < text.indexOf('\n') ? 1 : 2;
}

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
    return <Found extends Row>(rows: readonly Found[]) => {
      if (parts.length === 0) return [...rows];
      const found = Array.from({ length: PLACES * parts.length }, (): Found[] => []);
      for (const row of rows) {
        const places = parts.map((part) => placeOf(part, textOf(row)));
        const missing = places.filter((place) => place === PLACES).length;
        found[missing * PLACES + Math.min(...places)]?.push(row);
      }
      return found.flat();
    };
  };
}

/** A text in which what was searched for is marked. */
export function marked(text: string, wanted: Wanted): TemplateResult | string {
  const plain = fold(text);
  const found = folded(wanted)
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
