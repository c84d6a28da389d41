/** What the company's setting `ChangeCustomerGpsLocation` lets a salesman do with the position of a customer. */
import { isValidLocation } from '../../base/geoPoint.ts';
import type { Customer } from '../../data/tables/customers.ts';

export interface PositionRule {
  /** A supervisor has to allow it. */
  needsApproval?: true;
  /** Only where there is none yet. */
  isFirstOnly?: true;
  /** Nowhere is no answer. */
  needsPlace?: true;
  /** The device works with the new position at once; else the company decides about it first. */
  isUsedAtOnce?: true;
}

/** On the route list and for the visit of a customer. Other values are like 2. */
const RULES: Record<number, PositionRule | undefined> = {
  1: undefined,
  2: {},
  3: { isUsedAtOnce: true },
  4: { isUsedAtOnce: true, needsApproval: true },
  5: { isUsedAtOnce: true, needsPlace: true },
  6: { isUsedAtOnce: true, needsApproval: true },
  7: { isUsedAtOnce: true, needsPlace: true, isFirstOnly: true },
};

/** Nothing where the position is not to be changed. */
export function positionRule(
  setting: number,
  { Latitude, Longitude }: Pick<Customer, 'Latitude' | 'Longitude'>,
): PositionRule | undefined {
  const rule = setting in RULES ? RULES[setting] : {};
  return rule?.isFirstOnly && isValidLocation(Latitude, Longitude) ? undefined : rule;
}
