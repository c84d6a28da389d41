/**
 * The one way in which numbers are shown: whole on one line, digits from left to right in every language, and never
 * without their unit. `num('38.50', 'SAR')` takes the text that the company's formats have made of the number.
 */
import { html, type TemplateResult } from 'lit';

/** Millions with their decimals. In the largest types these leave no room for their unit. */
const LONG = 11;

export function num(value: string | number, unit?: string): TemplateResult {
  const look = String(value).length > LONG ? 'num long' : 'num';
  // Screen readers lose a space that begins a template: they would say "20SAR".
  return unit
    ? html`<span class=${look}><b>${value}</b> <small>${unit}</small></span>`
    : html`<span class=${look}><b>${value}</b></span>`;
}

/** Phone numbers, barcodes and document numbers. */
export const code = (text: string | number): TemplateResult => html`<bdi dir="ltr">${text}</bdi>`;

/** Digits in groups of three, which people keep in mind while they say them. No group is a single digit. */
export const inGroups = (text: string): string =>
  /^\d+$/.test(text) ? (text.match(/.{3}(?=..)|.+/g) ?? []).join(' ') : text;

/** A code to be read out, large. Screen readers say it digit by digit. */
export function spelled(text: string): TemplateResult {
  const groups = inGroups(text).split(' ');
  const spoken = groups.map((group) => [...group].join(' ')).join(', ');
  return html`<span class="spelled" aria-hidden="true">${groups.map((group) => html`<b>${group}</b> `)}</span>
    <span class="spoken">${spoken}</span>`;
}
