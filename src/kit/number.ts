/**
 * The one way in which numbers are shown: whole on one line, digits from left to right in every language, and never
 * without their unit. `num('38.50', 'SAR')` takes the text that the company's formats have made of the number.
 */
import { html, nothing, type TemplateResult } from 'lit';

export const num = (value: string | number, unit?: string): TemplateResult =>
  html`<span class="num"><b>${value}</b>${unit ? html` <small>${unit}</small>` : nothing}</span>`;

/** Phone numbers, barcodes and document numbers. */
export const code = (text: string | number): TemplateResult => html`<bdi dir="ltr">${text}</bdi>`;
