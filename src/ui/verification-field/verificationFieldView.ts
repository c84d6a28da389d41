/*
 * Draws a verification field from its current state: one real input, a box for each of `count`
 * digits, a tip after a refusal, and the remaining time.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { toTimeFormat } from '../../base/dates.ts';
import { label } from '../../kit/label.ts';
import { tip } from '../../kit/parts.ts';
import texts from './texts.ts';
import type { VerificationField } from './VerificationField.ts';

/** The field lies over its boxes, which show what was typed. */
export function verificationFieldView(field: VerificationField): TemplateResult {
  const { count, digits, isRefused, RemainingTime, screen } = field;
  const time = toTimeFormat(RemainingTime, 'i:s');
  // The box at index `digits.length` is marked `on`. With `count` 4 and two digits typed that is
  // the third box; with all four typed no box has the mark.
  return html`<div class="onecode" ${label({ input: field.onInput })}>
    <div class="boxes">
      <input key="verificationField" inputmode="numeric" autocomplete="one-time-code" autofocus
        aria-label=${screen.text(texts.code, count)} .value=${digits} />
      ${Array.from(
        { length: count },
        (_, index) =>
          html`<span class="entry ${index === digits.length ? 'on' : ''} ${isRefused ? 'bad' : ''}" aria-hidden="true">${digits[index] ?? nothing}</span>`,
      )}
    </div>
    ${isRefused ? tip(screen.text('errorLabelMsg')) : nothing}
    <p class="num ${RemainingTime === 0 ? 'bad' : ''}" role="timer">${time}</p>
  </div>`;
}
