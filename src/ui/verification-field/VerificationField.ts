/**
 * The field for a code that was sent to somebody's phone, and how long it holds. A screen keeps one, draws it with
 * `verificationFieldView` and sends the code to its service:
 *
 *   readonly verificationField = new VerificationField(this, {
 *     complete: (code) => this.verify(code),   // then: verificationField.setVerified(ok)
 *     timeout: () => this.offerNewCode(),      // then: verificationField.reset(true)
 *   });
 *
 * The phone fills in the code from its message, so the boxes are one field.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { toTimeFormat } from '../../base/dates.ts';
import { plainDigits } from '../../base/fold.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { type LabelChange, label } from '../../kit/label.ts';
import { tip } from '../../kit/parts.ts';
import texts from './texts.ts';

interface VerificationOptions {
  /** The digits of a code. */
  verificationCount?: number;
  /** When the code was sent, if that was not now: a killed app may have sent it. */
  sentAt?: Date | undefined;
  complete(code: string): unknown;
  /** The code holds no more. */
  timeout(): unknown;
}

const SECOND = 1000;

export class VerificationField {
  readonly screen: ScreenController;
  readonly count: number;
  digits = '';
  /** The code was not the right one, and no other has been begun. */
  isRefused = false;
  /** How long the code holds, in seconds. */
  RemainingTime = 0;

  #options: VerificationOptions;
  #timer: ReturnType<typeof setInterval> | undefined;

  constructor(screen: ScreenController, options: VerificationOptions) {
    this.screen = screen;
    this.#options = options;
    this.count = options.verificationCount ?? 4;
    this.#startTimer(options.sentAt);
  }

  /** The code, once it is whole. */
  getValue(): string | undefined {
    return this.digits.length === this.count ? this.digits : undefined;
  }

  reset(restartTimer: boolean): void {
    this.digits = '';
    this.isRefused = false;
    if (restartTimer) this.#startTimer();
  }

  setVerified(ok: boolean): void {
    if (ok) this.clearTimer();
    this.isRefused = !ok;
  }

  clearTimer(): void {
    clearInterval(this.#timer);
    this.#timer = undefined;
  }

  readonly onInput = ({ value }: Pick<LabelChange, 'value'>): unknown => {
    const typed = plainDigits(value).replace(/\D/g, '');
    // What is typed behind a refused code takes its place.
    const isNew = this.isRefused && typed.length > this.count && typed.startsWith(this.digits);
    const digits = typed.slice(isNew ? this.count : 0).slice(0, this.count);
    if (digits === this.digits) return undefined;
    this.digits = digits;
    this.isRefused = false;
    const code = this.getValue();
    return code && this.#options.complete(code);
  };

  /** Counts by the corrected clock: a phone that sleeps does not make a code last longer. */
  #startTimer(start = this.screen.core.getDate()): void {
    const { core, tolka } = this.screen;
    const total = tolka.getSetting('VerificationCountDownTime', 120);
    const secondsLeft = () => total - Math.floor((core.getDate().getTime() - start.getTime()) / SECOND);
    this.clearTimer();
    this.RemainingTime = Math.max(0, secondsLeft());
    this.#timer = setInterval(() => {
      const isOpen = [...core.panels, ...core.modalPanels].includes(this.screen);
      const left = secondsLeft();
      if (!isOpen) return this.clearTimer();
      this.RemainingTime = Math.max(0, left);
      if (left >= 0) return core.redraw();
      this.clearTimer();
      void core.run(() => this.#options.timeout());
    }, SECOND);
  }
}

/** Draws the field. It lies over its boxes, which show what was typed. Among other fields it waits until somebody goes there. */
export function verificationFieldView(field: VerificationField, isAlone = true): TemplateResult {
  const { count, digits, isRefused, RemainingTime, screen } = field;
  const time = toTimeFormat(RemainingTime, 'i:s');
  return html`<div class="onecode" ${label({ input: field.onInput })}>
    <div class="boxes">
      <input key="verificationField" inputmode="numeric" autocomplete="one-time-code" ?autofocus=${isAlone}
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
