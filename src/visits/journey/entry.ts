/**
 * The code and the odometer reading that are asked when a journey starts and when it ends, and around a break. Screens
 * keep them in their own data; `entryView.ts` draws the fields.
 */
import type { App } from '../../app.ts';
import { fold, plainDigits } from '../../base/fold.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { Objection } from '../../ui/asking/agree.ts';
import type { Logged } from '../action/ActivityLog.ts';

export interface SpeedMeterEntry {
  ShowSpeedMeter: boolean;
  /** Of a van that nobody has driven yet there is none. */
  PreviousSpeedMeter: number | undefined;
  /** The reading as typed; nothing while the field is empty. */
  SpeedMeter: number | undefined;
}

/** Odometers change in their last digits: the entry begins with the previous reading. Survey supervisors have no van. */
export function newSpeedMeterEntry({ core, tolka }: App): SpeedMeterEntry {
  const PreviousSpeedMeter = core.getIntSetting('PreviousSpeedMeter');
  return {
    ShowSpeedMeter: tolka.getSetting('SpeedMeterCheckMode', 0) === 2 && !tolka.isOwnerType(tolka.SV_SERVAY),
    PreviousSpeedMeter,
    SpeedMeter: PreviousSpeedMeter,
  };
}

/** Typed digits as a number. */
export function readSpeedMeter(typed: string): number | undefined {
  const digits = plainDigits(typed).replace(/\D/g, '');
  return digits === '' ? undefined : Number(digits);
}

/** The code must be the one in the company's setting. Without one, no code will do. */
export function checkCode(
  { tolka }: App,
  typed: string,
  setting: string,
  message: string,
): Objection | undefined {
  const code = tolka.getSetting(setting);
  return code !== undefined && fold(typed.trim()) === fold(String(code)) ? undefined : { message };
}

/** A van does not drive backwards, nor further than the company thinks possible. */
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
