/**
 * How far somebody has come towards a target, and where he should be today. All gauges of targets are counted and drawn here:
 *
 *   const gauge = targetGauge({ target: 120_000, reached: 74_300, due: 81_600 });
 *   if (gauge) targetScale(screen, 'Target of September', gauge, (value) => screen.utils.money(value));
 */
import { html, nothing, type TemplateResult } from 'lit';
import { texts } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { cutDecimals, round } from '../../core/utils/numbers.ts';
import { chart } from '../../kit/chart.ts';
import { icon } from '../../kit/icon.ts';
import { scale } from '../../kit/parts.ts';

export interface Target {
  target: number;
  reached: number;
  /** What should be reached by today; nothing where a day counts for nothing. */
  due?: number;
  /** Where the company counts it in a way of its own. */
  percent?: number;
  /** With so many its amounts are shown: nobody is behind by less. */
  decimals?: number;
  /** How today looks, where the company says so. */
  pace?: Pace;
}

export interface Pace {
  is: 'behind' | 'onTime' | 'ahead' | 'passed';
  by: number;
}

export interface TargetGauge extends Target {
  /** Without decimals, never rounded up: 99.9 % of a target is not yet all of it. */
  percent: number;
  /** Where the gauge ends: at the target, or where it was passed, at what was reached. */
  limit: number;
  /** Where its mark stands, in percent: at what is due today. */
  mark?: number;
}

const WHOLE = 100;

/** Without a target there is no gauge. */
export function targetGauge(of: Target): TargetGauge | undefined {
  const { due, reached, target } = of;
  if (!(target > 0)) return undefined;
  const exactly = of.percent ?? (WHOLE * reached) / target;
  const percent = cutDecimals(exactly, 0);
  const gauge = { ...of, percent, limit: Math.max(WHOLE, percent) };
  if (due === undefined) return gauge;
  const pace = of.pace ?? paceOf(of, due, exactly > WHOLE);
  return { ...gauge, mark: round((WHOLE * due) / target, 2), pace };
}

function paceOf({ decimals = 6, reached, target }: Target, due: number, isPassed: boolean): Pace {
  const beyond = isPassed ? round(reached - target, decimals) : 0;
  if (beyond > 0) return { is: 'passed', by: beyond };
  const ahead = round(reached - due, decimals);
  return { is: ahead < 0 ? 'behind' : ahead > 0 ? 'ahead' : 'onTime', by: Math.abs(ahead) };
}

const words = texts({
  behind: ['behind', 'أقل من المتوقع', 'de retard'],
  onTime: ['On time', 'كما هو متوقع', 'Dans les temps'],
  ahead: ['ahead', 'أكثر من المتوقع', "d'avance"],
  passed: ['over the target', 'فوق الهدف', "au-delà de l'objectif"],
  of: ['of', 'من', 'sur'],
});

/** How an amount of this target is written, with its unit. */
type Amount = (value: number) => TemplateResult;

/** "7,300 SAR behind". */
export function targetPace(
  screen: ScreenController,
  { pace }: TargetGauge,
  amount: Amount,
): TemplateResult | typeof nothing {
  if (!pace) return nothing;
  const isBehind = pace.is === 'behind';
  return html`<span class="state ${isBehind ? 'warn' : ''}">${icon(isBehind ? 'warn' : 'check')}
    <span>${pace.is === 'onTime' ? nothing : amount(pace.by)}${` ${screen.text(words[pace.is])}`}</span></span>`;
}

/** Half a turn, for the one target that a screen is about. */
export const targetDial = ({ limit, mark = 0, percent }: TargetGauge): TemplateResult =>
  chart({
    type: 'angulargauge',
    height: '11rem',
    dataSource: {
      chart: { numberSuffix: '%', upperLimit: limit },
      colorRange: { color: [{ maxvalue: mark }] },
      dials: { dial: [{ value: percent }] },
    },
  });

/** The name is such as "Target of September". */
export const targetScale = (
  screen: ScreenController,
  name: string,
  gauge: TargetGauge,
  amount: Amount,
): TemplateResult =>
  html`<div>
    <div class="sum"><span>${name}</span>${targetPace(screen, gauge, amount)}</div>
    ${scale(name, gauge.percent, gauge)}
    <div class="sum quiet"><span>${amount(gauge.reached)}</span><span>${screen.text(words.of)} ${amount(gauge.target)}</span></div>
  </div>`;
