/** Parts of screens that take more than a line of markup. All others are written as they are, from styles/parts.css. */
import { html, nothing, type TemplateResult } from 'lit';
import { type IconName, icon } from './icon.ts';
import { num } from './number.ts';

/** Stands where there is nothing to show. The way out is a button in the foot, or `button` where there is none. */
export const blank = (
  iconName: IconName,
  title: string,
  text?: string,
  button?: TemplateResult,
): TemplateResult => html`<div class="blank">
  ${icon(iconName)}<h2>${title}</h2>${text ? html`<p>${text}</p>` : nothing}${button ?? nothing}
</div>`;

/** Rows that are still being loaded, under a word that says so. */
export const ghosts = (text: string, count = 8): TemplateResult => html`<div role="status">
  <div class="strip"><span>${text}</span></div>
  ${Array.from(
    { length: count },
    () =>
      html`<div class="row ghost"><span class="name"></span><span class="end"></span><span class="meta"></span></div>`,
  )}
</div>`;

/** Stands over rows that may be out of date: what is wrong, and how old they are. `button` offers to try again. */
export const offlineStrip = (title: string, text?: string, button?: TemplateResult): TemplateResult =>
  html`<div class="strip warn" role="status">
    ${icon('offline')}<span><b>${title}</b>${text ? html`<small>${text}</small>` : nothing}</span>${button ?? nothing}
  </div>`;

/** Where a scale ends that goes beyond 100 %, and the percent of a long mark on it: its words stand beside the scale. */
export interface ScaleMarks {
  limit?: number;
  mark?: number;
  /** Words beside it say the same: a key's name would get a bare number more. */
  isSaid?: boolean;
}

/** How far something has come, in percent; without a number, that it goes on. */
export const scale = (
  name: string,
  percent?: number,
  { isSaid, limit = 100, mark }: ScaleMarks = {},
): TemplateResult => {
  const at = percent === undefined ? nothing : Math.min(limit, Math.max(0, Math.round(percent)));
  const place = (value: number) => `${Math.round((1000 * value) / limit) / 10}%`;
  const style = `--at: ${at === nothing ? 0 : place(at as number)}${mark === undefined ? '' : `; --due: ${place(mark)}`}`;
  return html`<div class="scale ${percent === undefined ? 'wait' : ''}" role="progressbar" aria-label=${name} aria-hidden=${isSaid ? 'true' : nothing}
    aria-valuemin="0" aria-valuemax=${limit} aria-valuenow=${at} style=${style}></div>`;
};

export interface TabChoice {
  /** The key of its tap. */
  key: string;
  text: string;
}

/** Switches what is shown. */
export const tabs = (name: string, chosen: string, all: readonly TabChoice[]): TemplateResult =>
  html`<div class="tabs" role="group" aria-label=${name}>${all.map(
    ({ key, text }) => html`<button type="button" key=${key} aria-pressed=${key === chosen}>${text}</button>`,
  )}</div>`;

/** Narrow what is shown: one of them is pressed. They stand in an element with the class "chips". */
export const choiceChips = (chosen: string, all: readonly TabChoice[]): TemplateResult[] =>
  all.map(
    ({ key, text }) => html`<button class="chip" key=${key} aria-pressed=${key === chosen}>${text}</button>`,
  );

/** What is wrong with a typed value, below its field. The field's box gets the class "bad". */
export const tip = (text?: string): TemplateResult | typeof nothing =>
  text ? html`<span class="tip" role="alert">${text}</span>` : nothing;

/** Ends a search. Whoever types has Escape for it, which the field knows by itself. */
export const clearKey = (value: string): TemplateResult | typeof nothing =>
  value
    ? html`<button type="button" class="tool" tabindex="-1" aria-hidden="true" @mousedown=${keepFocus} @click=${clearSearch}>${icon('close')}</button>`
    : nothing;

/** Whoever is typing goes on with it. */
const keepFocus = (event: Event): void => event.preventDefault();

function clearSearch(event: MouseEvent): void {
  const field = (event.currentTarget as Element).parentElement!.querySelector('input')!;
  field.value = '';
  field.dispatchEvent(new InputEvent('input', { bubbles: true }));
  // A thumb wants to see the list, and no keyboard over it.
  if ((event as Partial<PointerEvent>).pointerType === 'mouse') field.focus();
}

/** What is typed here narrows what is shown. Its name is what is searched for; on a keyboard one types `atOnce`. */
export const searchEntry = (key: string, name: string, value: string, atOnce = false): TemplateResult =>
  html`<label class="entry">
    ${icon('search')}<input type="search" key=${key} ?autofocus=${atOnce} .value=${value} placeholder=${name} aria-label=${name} />
    ${clearKey(value)}
  </label>`;

/** A search entry where codes are read as well: the key "barcode" asks for the camera. Enter may do more than search. */
export const searchOrScan = (
  key: string,
  name: string,
  value: string,
  scan: string,
  { atOnce = false, enter = 'search' }: { atOnce?: boolean; enter?: 'search' | 'go' } = {},
): TemplateResult =>
  html`<div class="entry">
    ${icon('search')}<input type="search" key=${key} ?autofocus=${atOnce} .value=${value} placeholder=${name} aria-label=${name}
      enterkeyhint=${enter} />
    ${clearKey(value)}
    <button class="tool" key="barcode" aria-label=${scan}>${icon('scan')}</button>
  </div>`;

/**
 * A box to tick. Whether it is ticked is told by what it stands in, with `aria-checked` or `aria-selected`; "mixed" is a third state, such as an
 * item that was looked at and has no price.
 */
export const tick = (isOn: boolean | 'mixed'): TemplateResult =>
  html`<span class="tick lead ${isOn ? 'on' : ''}">${isOn ? icon(isOn === 'mixed' ? 'minus' : 'check') : nothing}</span>`;

/** The same as a key of its own, where the name behind it is another one. */
export const tickKey = (
  key: string,
  isOn: boolean | 'mixed',
  name: string,
  isLocked = false,
): TemplateResult =>
  html`<button type="button" class="tool lead" key=${key} role="checkbox" aria-checked=${isOn} aria-label=${name}
    ?disabled=${isLocked}>${tick(isOn)}</button>`;

/** Stands at the end of a row of which one is chosen among several: the others show that they can be. */
export const pick = (isOn: boolean): TemplateResult =>
  html`<span class="tick one end ${isOn ? 'on' : ''}">${isOn ? icon('check') : nothing}</span>`;

/** A name with its value, in a list with the class "facts". What has no value is left out. */
export const fact = (name: unknown, value: unknown): TemplateResult | typeof nothing =>
  value ? html`<div><dt>${name}</dt><dd>${value}</dd></div>` : nothing;

/** Numbers of one thing side by side, in a row or alone: `cells([['Invoiced', money(100)], ['Paid', money(40)]])`. */
export const cells = (all: readonly (readonly [name: string, value: unknown])[]): TemplateResult =>
  html`<dl class="cells">${all.map(([name, value]) => html`<div><dt>${name}</dt><dd>${value}</dd></div>`)}</dl>`;

/** A small count between two keys, "minus" and "plus" with its own key behind them: `minusCopies`, `plusCopies`. */
export const stepper = (name: string, key: string, value: number, least = 0): TemplateResult =>
  html`<div class="stepper" role="group" aria-label=${name}>
    <button type="button" class="tool" key=${`minus${key}`} aria-label=${`− ${name}`} ?disabled=${value <= least}>${icon('minus')}</button>
    <output>${value}</output>
    <button type="button" class="tool" key=${`plus${key}`} aria-label=${`+ ${name}`}>${icon('plus')}</button>
  </div>`;

export interface Range {
  /** The keys of the two ends, by which changes are told. */
  keys: readonly [from: string, to: string];
  names: readonly [from: string, to: string];
  min: number;
  max: number;
  from: number;
  to: number;
}

/** The part of a scale between two thumbs, such as prices from 2 to 10. They never pass each other. */
export const rangeEntry = ({ from, keys, max, min, names, to }: Range): TemplateResult => {
  const end = (index: 0 | 1, value: number) =>
    html`<input type="range" key=${keys[index]} min=${min} max=${max} step="1" .value=${String(value)} aria-label=${names[index]} />`;
  return html`<div class="acts">${num(from)}<span class="range">${end(0, from)}${end(1, to)}</span>${num(to)}</div>`;
};

/**
 * What stands for a name where there is no picture. Of two words the first letters, of a single one its first two: "Spring offer"
 * is SO, "Bonus" is BO, "Tea: 5 % off" is TO.
 */
export function initials(name: string): string {
  const words = name.split(' ').filter((word) => /^\p{L}/u.test(word));
  const [first = '', second] = words.length > 0 ? words : name.split(' ').filter(Boolean);
  const letters = second ? [[...first][0], [...second][0]] : [...first].slice(0, 2);
  // Arabic letters would join, and no longer look like initials.
  const between = letters.some((letter) => /\p{Script=Arabic}/u.test(letter ?? '')) ? '\u200c' : '';
  return letters.join(between).toUpperCase();
}
