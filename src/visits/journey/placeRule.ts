/**
 * Some steps may only be taken at their place: a visit at the customer's, the start of a journey at the branch. A setting
 * for each says how strictly, and all of them number the ways alike.
 */
import type { Objection } from '../../ui/asking/agree.ts';

const MUST_BE_THERE = 2;
const THERE_OR_APPROVED = 3;

/** What the refusals of such a step have in common; nothing where it may be taken anywhere. However far off he is, one approval will do. */
export function placeRule(mode: number): Pick<Objection, 'approval' | 'covers'> | undefined {
  if (mode === THERE_OR_APPROVED) return { approval: 'BRKGPS', covers: {} };
  return mode === MUST_BE_THERE ? {} : undefined;
}
