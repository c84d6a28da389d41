/** Up to where a supervisor may allow an operation: the limits of its parameters, and what of them goes into his answer. */
import { readObject } from '../../base/encodings.ts';
import { exact, round, toFloat, toInt } from '../../core/utils/numbers.ts';
import type { ACParameter } from '../../data/tables/accessCards.ts';
import type { ApprovalDetails } from './Approvals.ts';
import { allowedValue, type CodeValue, fitsIntoCode } from './approvalCodes.ts';

export interface ValueLimits {
  isDecimal: boolean;
  /** The least and the most that may be allowed. Without one, there is no limit on that side. */
  min: number | undefined;
  max: number | undefined;
}

/** What a company has left empty or 0 limits nothing. */
const limitOf = (value: number | null | undefined): number | undefined => toFloat(value) || undefined;

/** Limits that hold for every request of the operation, in whole numbers. */
export const fixedLimits = ({ ACParameterMinVal, ACParameterMaxVal }: ACParameter): ValueLimits => ({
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
): ValueLimits {
  const { ACParameterMaxVal, ACParameterMinVal, ACParameterType, ACTransID } = parameter;
  const isDecimal = ACParameterType === 'decimal' || ACTransID === CREDIT_LIMIT;
  if (!atHand) return { isDecimal, min: limitOf(ACParameterMinVal), max: limitOf(ACParameterMaxVal) };
  const rounded = (value: number) => limitOf(isDecimal ? round(value, moneyRound) : Math.trunc(value));
  return { isDecimal, min: rounded(atHand.MinValue), max: rounded(atHand.MaxValue) };
}

/** The value as it goes into the answer code; nothing when he may not allow that. */
export function allow(
  value: number | undefined,
  { isDecimal, min, max }: ValueLimits,
): CodeValue | undefined {
  if (value === undefined || !fitsIntoCode({ value, isDecimal })) return undefined;
  return value < (min ?? 0) || value > (max ?? Number.POSITIVE_INFINITY) ? undefined : { value, isDecimal };
}

/**
 * What the salesman needs to be allowed at least, for the operations that have such a limit. The supervisor may have allowed
 * less than he was asked for.
 */
const NEEDED: Record<number, (details: ApprovalDetails) => number> = {
  [CREDIT_LIMIT]: ({ ACCustomField8 }) => toFloat(ACCustomField8),
  74: ({ ACCustomField6 }) => toInt(ACCustomField6),
  224: ({ ACCustomField9 }) => 100 * requiredPercentage(ACCustomField9),
};

/** Nothing for an operation without such a limit. */
export function neededValue(operation: number, details: ApprovalDetails): number | undefined {
  const needed = NEEDED[operation]?.(details);
  return needed === undefined ? undefined : exact(needed);
}

const requiredPercentage = (details: string | null | undefined): number =>
  toFloat(String(readObject(details).RequiredPercentage));

/** Whether an answer allows enough. One without values sets no limit. */
export function isEnough(values: string, operation: number, details: ApprovalDetails): boolean {
  const needed = neededValue(operation, details);
  if (!values || needed === undefined) return true;
  const allowed = allowedValue(values);
  return allowed !== undefined && allowed >= needed;
}
