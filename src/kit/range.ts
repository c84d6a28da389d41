/** The part of a scale between two thumbs, such as prices from 2 to 10. They never pass each other. */
import { html, type TemplateResult } from 'lit';
import { num } from './number.ts';

export interface Range {
  /** The keys of the two ends, by which changes are told. */
  keys: readonly [from: string, to: string];
  names: readonly [from: string, to: string];
  min: number;
  max: number;
  from: number;
  to: number;
}

export const rangeEntry = ({ from, keys, max, min, names, to }: Range): TemplateResult => {
  const end = (index: 0 | 1, value: number) =>
    html`<input type="range" key=${keys[index]} min=${min} max=${max} step="1" .value=${String(value)} aria-label=${names[index]} />`;
  return html`<div class="acts">${num(from)}<span class="range">${end(0, from)}${end(1, to)}</span>${num(to)}</div>`;
};
