/**
 * Some steps may only be taken at their place: a visit at the customer's, the start of a journey at the branch. A setting
 * for each says how strictly, and all of them number the ways alike.
 */
import type { Refusal } from '../../ui/checks.ts';

const MUST_BE_THERE = 2;
const THERE_OR_APPROVED = 3;

/** What the refusals of such a step have in common; nothing where it may be taken anywhere. However far off he is, one approval will do. */
export function placeRule(mode: number): Pick<Refusal, 'approval' | 'details'> | undefined {
  if (mode === THERE_OR_APPROVED) return { approval: 'BRKGPS', details: { covers: {} } };
  return mode === MUST_BE_THERE ? {} : undefined;
}
