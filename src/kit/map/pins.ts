/** What stands on a map: pins of any colour, with a number or a sign on a white disc, which is read in the sun. */
import { store, truck } from '../icons.ts';

export type MarkerKind = 'customer' | 'van';

const SIGNS: Record<MarkerKind, string> = { customer: store, van: truck };
const SHAPE = 'M17 1C8 1 1 8 1 16.7 1 28.4 17 43 17 43s16-14.6 16-26.3C33 8 26 1 17 1z';

/** The lines of an icon, without the element around them. */
const linesOf = (icon: string): string =>
  icon.slice(icon.indexOf('>', icon.indexOf('<svg')) + 1, icon.lastIndexOf('</svg>'));

/** An SVG picture. The colour is six hexadecimal digits; without a kind the disc is empty. */
export function getMapImage(kind: MarkerKind | undefined, color: string): string {
  const sign =
    kind &&
    `<g transform="translate(9.8 9.6) scale(.6)" fill="none" stroke="#10171b" stroke-width="2.4" stroke-linecap="round"
      stroke-linejoin="round">${linesOf(SIGNS[kind])}</g>`;
  const shape = `<path d="${SHAPE}" fill="#${color}" stroke="#fff" stroke-width="2"/><circle cx="17" cy="17" r="11" fill="#fff"/>`;
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 34 44" width="34" height="44" aria-hidden="true">${shape}${sign ?? ''}</svg>`;
}

export interface Pin {
  kind: MarkerKind;
  color: string;
  /** For those who hear the map. */
  name: string;
  /** In place of the sign. */
  text?: string | number | undefined;
  /** Of what can be tapped. */
  key?: string | number;
}

export function pinElement({ kind, color, name, text, key }: Pin): HTMLElement {
  const pin = document.createElement('div');
  pin.innerHTML = getMapImage(text === undefined ? kind : undefined, color);
  const label = document.createElement('b');
  label.textContent = String(text ?? '');
  const spoken = document.createElement('span');
  spoken.textContent = name;
  pin.append(label, spoken);
  if (key !== undefined) {
    pin.setAttribute('key', 'marker');
    pin.dataset.of = String(key);
  }
  return pin;
}
