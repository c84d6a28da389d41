/** How keypads look: what is typed, in a box for each unit, and below it the keys, in the places of a number pad. */
import { html, nothing, type TemplateResult } from 'lit';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { type IconName, icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import type { CodeEntry } from './CodeEntry.ts';
import { isKept, NONE, type Pad, padTypes, readable } from './pad.ts';
import texts from './texts.ts';

export interface PadBox {
  /** The key of a tap on it. */
  key: string;
  name: string;
  /** What stands with the number: its currency, or what is in one of the unit. */
  note?: string | undefined;
}

/** What is typed, in a box for each unit. The largest comes first. */
export function padBoxes(
  screen: ScreenController,
  pad: Pad,
  boxes: readonly PadBox[],
  isBad = false,
): TemplateResult {
  return html`<div class="counts" style=${`--count: ${boxes.length}`} @mousedown=${keepFocus}>${boxes
    .map((box, unit) => padBox(screen, pad, box, unit, isBad))
    .reverse()}</div>`;
}

function padBox(
  screen: ScreenController,
  pad: Pad,
  box: PadBox,
  unit: number,
  isBad: boolean,
): TemplateResult {
  const typed = pad.texts[unit] ?? NONE;
  const isFocused = unit === pad.focus;
  const text =
    typed === NONE ? '–' : pad.type === 'string' ? typed : readable(typed, screen.utils.separators);
  const stays = padTypes[pad.type].dot === 'unit' && isKept(pad, unit);
  const state = [
    isFocused && 'on',
    isFocused && pad.firstSelect && 'fresh',
    isBad && pad.isTyped && 'bad',
    stays && 'kept',
  ];
  return html`<button type="button" class="entry ${state.filter(Boolean).join(' ')}" key=${box.key}
    aria-pressed=${isFocused}>
    <span>${box.name}</span>
    <b class=${typed === NONE ? 'none' : ''} style=${`--length: ${text.length}`} aria-live=${isFocused ? 'polite' : 'off'}
      aria-label=${typed === NONE ? screen.text(texts.noValue) : nothing}>${text}</b>
    <small>${stays ? screen.text(texts.stays) : box.note}</small>
  </button>`;
}

const DIGITS = ['7', '8', '9', '4', '5', '6', '1', '2', '3', '0'];
const SIDE: readonly [key: 'delete' | 'clear' | 'C' | 'plus' | 'minus', icon: IconName][] = [
  ['delete', 'erase'],
  ['clear', 'undo'],
  ['C', 'undo'],
  ['plus', 'plus'],
  ['minus', 'minus'],
];

/** The keys. Which there are depends on the keypad alone, so that none moves while one works. */
export function padKeys(screen: ScreenController, { keypad, type, packs }: Pad): TemplateResult {
  const { dot } = padTypes[type];
  const hasDot = dot === 'decimals' || (dot === 'unit' && packs.length > 1);
  const isUnit = dot === 'unit';
  const dotKey = html`<button type="button" class="key" key="dot" ?disabled=${!hasDot}
    aria-label=${screen.text(isUnit ? texts.nextUnit : texts.point)}>
    ${isUnit ? icon('next') : hasDot ? screen.utils.separators[1] : nothing}
  </button>`;
  return html`<div class="keys" @mousedown=${keepFocus}>
    ${digitKeys(dotKey)}
    <div class="steps">
      ${SIDE.filter(([key]) => keypad[key]).map(([key, name]) => sideKey(screen, key, name))}
    </div>
  </div>`;
}

/** The keys for a code: no more than its digits. */
export const codeKeys = (screen: ScreenController, { hold, touch }: CodeEntry): TemplateResult =>
  html`<div class="codekeys" ${label({ touch, touchhold: hold })}>
    <div class="keys" @mousedown=${keepFocus}>${digitKeys(sideKey(screen, 'delete', 'erase'))}</div>
  </div>`;

const digitKeys = (last: TemplateResult): TemplateResult =>
  html`<div class="digits">
    ${DIGITS.map((digit) => html`<button type="button" class="key" key=${digit}>${digit}</button>`)} ${last}
  </div>`;

const sideKey = (screen: ScreenController, key: keyof typeof texts, name: IconName): TemplateResult =>
  html`<button type="button" class="key" key=${key} aria-label=${screen.text(texts[key])}>${icon(name)}</button>`;

/**
 * A clicked key leaves the focus where it is, so that Enter on the keyboard confirms and does not press it again, and no box
 * looks as if it were typed in when the next one is.
 */
const keepFocus = (event: Event): void => event.preventDefault();

/** Below the keys: the records before and after, and what ends the typing. */
export function padActs(screen: ScreenController, hasNeighbours: boolean, isBusy = false): TemplateResult {
  const step = (key: 'up' | 'down', name: string): TemplateResult =>
    html`<button type="button" class="btn" key=${key} aria-label=${name}>${icon(key)}</button>`;
  return html`<div class="acts" @mousedown=${keepFocus}>
    ${hasNeighbours ? [step('up', screen.text(texts.previous)), step('down', screen.text(texts.next))] : nothing}
    <button type="button" class="btn main" key="ok" aria-busy=${isBusy}>${icon('check')}${screen.text('confirm')}</button>
  </div>`;
}

export interface PadHead {
  title: string;
  /** What else one should know, in a few words. */
  about?: unknown;
  /** A figure beside it, such as what is left. */
  more?: unknown;
  /** What the typed texts add up to. */
  value?: unknown;
}

/** What it is about, and the way out. Its lines are there whatever they say: nothing below them may move. */
export function padHead(screen: ScreenController, { title, about, more, value }: PadHead): TemplateResult {
  return html`<div class="about">
    <h2>${title}</h2>
    <button type="button" class="tool" key="cancel" aria-label=${screen.text(texts.close)}>${icon('close')}</button>
    <p><span class="quiet">${about}</span><span class="quiet">${more}</span><b aria-live="polite">${value}</b></p>
  </div>`;
}
