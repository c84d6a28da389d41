/**
 * The code and the odometer reading that are asked when a journey starts and when it ends, and around a break. Screens
 * keep them in their own data. Enter goes from the first field to the second, and from there on.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { live } from 'lit/directives/live.js';
import type { App } from '../../app.ts';
import { fold, plainDigits } from '../../base/fold.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { fact } from '../../kit/parts.ts';
import type { Objection } from '../../ui/asking/agree.ts';
import type { Logged } from '../action/ActivityLog.ts';
import texts from './texts.ts';

// The code ------------------------------------------------------------------------------------------------------------

/** Refuses a code that is not the one in the company's setting. Without one, no code will do. */
export function checkCode(
  { tolka }: App,
  typed: string,
  setting: string,
  message: string,
): Objection | undefined {
  const code = tolka.getSetting(setting);
  return code !== undefined && fold(typed.trim()) === fold(String(code)) ? undefined : { message };
}

interface CodeEntry {
  key: string;
  caption: string;
  value: string;
  /** The company's setting with the code. */
  setting: string;
}

export function codeField(
  { tolka }: ScreenController,
  { key, caption, value, setting }: CodeEntry,
): TemplateResult {
  // A phone offers its digits alone only where the code has no letters.
  const inputMode = /^\d+$/.test(tolka.getSetting(setting, '')) ? 'numeric' : 'text';
  return html`<label class="field">
    ${caption}
    <span class="entry code"
      ><input key=${key} tabindex="1" autofocus inputmode=${inputMode} autocomplete="off" autocapitalize="none"
        spellcheck="false" .value=${live(value)}
    /></span>
  </label>`;
}

// The odometer --------------------------------------------------------------------------------------------------------

export interface SpeedMeterEntry {
  ShowSpeedMeter: boolean;
  /** The last reading; none of a van that nobody has driven yet. */
  PreviousSpeedMeter: number | undefined;
  /** The reading as typed; nothing while the field is empty. */
  SpeedMeter: number | undefined;
}

/**
 * The entry as it begins: with the previous reading, since odometers change in their last digits. Survey supervisors have no
 * van.
 */
export function newSpeedMeterEntry({ core, tolka }: App): SpeedMeterEntry {
  const PreviousSpeedMeter = core.getIntSetting('PreviousSpeedMeter');
  return {
    ShowSpeedMeter: tolka.getSetting('SpeedMeterCheckMode', 0) === 2 && !tolka.isOwnerType(tolka.SV_SERVAY),
    PreviousSpeedMeter,
    SpeedMeter: PreviousSpeedMeter,
  };
}

export function speedMeterField(
  screen: ScreenController,
  { ShowSpeedMeter, PreviousSpeedMeter, SpeedMeter }: SpeedMeterEntry,
): TemplateResult | typeof nothing {
  if (!ShowSpeedMeter) return nothing;
  const unit = screen.text(texts.kilometres);
  return html`<label class="field">
      ${screen.text(texts.speedMeter)}
      <span class="entry code"
        ><input key="SpeedMeter" tabindex="2" inputmode="numeric" maxlength="9" autocomplete="off"
          .value=${live(String(SpeedMeter ?? ''))} /><small>${unit}</small></span
      >
    </label>
    ${
      PreviousSpeedMeter === undefined
        ? nothing
        : html`<dl class="facts">
            ${fact(screen.text(texts.previousSpeedMeter), screen.utils.number(PreviousSpeedMeter, 0, unit))}
          </dl>`
    }`;
}

/** Typed digits as a number. */
export function readSpeedMeter(typed: string): number | undefined {
  const digits = plainDigits(typed).replace(/\D/g, '');
  return digits === '' ? undefined : Number(digits);
}

/** Refuses a reading that cannot be right: a van does not drive backwards, nor further than the company thinks possible. */
export function checkSpeedMeter({ tolka, utils }: App, entry: SpeedMeterEntry): Objection | undefined {
  const { ShowSpeedMeter, PreviousSpeedMeter: previous, SpeedMeter: reading } = entry;
  const lowest = previous ?? 0;
  const distance = tolka.getSetting('MaxSpeedMeterReading', Number.POSITIVE_INFINITY);
  const highest = previous === undefined ? Number.POSITIVE_INFINITY : previous + distance;
  if (!ShowSpeedMeter || (reading !== undefined && reading >= lowest && reading <= highest)) return undefined;
  return { message: 'InvalidOdometerValue', params: [utils.numberText(lowest, 0)] };
}

/** Logs the reading where one was asked. The next one is compared with it, even before the next download. */
export async function logSpeedMeter(
  tx: Transaction,
  { ShowSpeedMeter, SpeedMeter }: SpeedMeterEntry,
  log: (tx: Transaction, reading: number, note: string) => Promise<Logged>,
): Promise<void> {
  if (!ShowSpeedMeter || SpeedMeter === undefined) return;
  await log(tx, SpeedMeter, '');
  tx.setSetting('PreviousSpeedMeter', SpeedMeter);
}
