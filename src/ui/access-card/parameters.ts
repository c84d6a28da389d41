/** Up to where a supervisor may allow an operation: the limits of its parameters, and what of them goes into his answer. */
import { round, toFloat } from '../../core/utils/numbers.ts';
import type { ACParameter } from '../../data/tables/accessCards.ts';
import type { CodeValue } from './codes.ts';

export interface Limits {
  isDecimal: boolean;
  /** Without one, there is no limit on that side. */
  min: number | undefined;
  max: number | undefined;
}

/** What a company has left empty or 0 limits nothing. */
const limit = (value: number | null | undefined): number | undefined => toFloat(value) || undefined;

/** Limits that hold for every request of the operation, in whole numbers. */
export const fixedLimits = ({ ACParameterMinVal, ACParameterMaxVal }: ACParameter): Limits => ({
  isDecimal: false,
  min: Math.trunc(toFloat(ACParameterMinVal)),
  max: Math.trunc(toFloat(ACParameterMaxVal)),
});

/** The credit that a customer may take is money, whatever the company has called it. */
const CREDIT_LIMIT = 11;

/** Limits of a request that came online; `atHand` are those that were worked out for what it is about. */
export function onlineLimits(
  parameter: ACParameter,
  moneyRound: number,
  atHand?: { MinValue: number; MaxValue: number },
): Limits {
  const { ACParameterMaxVal, ACParameterMinVal, ACParameterType, ACTransID } = parameter;
  const isDecimal = ACParameterType === 'decimal' || ACTransID === CREDIT_LIMIT;
  if (!atHand) return { isDecimal, min: limit(ACParameterMinVal), max: limit(ACParameterMaxVal) };
  const rounded = (value: number) => limit(isDecimal ? round(value, moneyRound) : Math.trunc(value));
  return { isDecimal, min: rounded(atHand.MinValue), max: rounded(atHand.MaxValue) };
}

/** The value as it goes into the answer code; nothing when he may not allow that. */
export function allow(value: number | undefined, { isDecimal, min, max }: Limits): CodeValue | undefined {
  if (value === undefined || !Number.isFinite(value) || !(isDecimal || Number.isInteger(value))) {
    return undefined;
  }
  return value < (min ?? 0) || value > (max ?? Number.POSITIVE_INFINITY) ? undefined : { value, isDecimal };
}
