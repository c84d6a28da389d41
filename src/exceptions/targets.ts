/** Exceptions by whom they are about, a customer or a salesman, and by what has become of them. */
import { grouped } from '../base/arrays.ts';
import type { TrackedException } from '../core/product/exceptions.ts';
import { compareValues } from '../data/RecordStore.ts';
import { TaskStatus } from '../data/tables/exceptions.ts';

/** What lists are narrowed to, by the keys of their chips. */
export const Level = { new: '1', resolved: '2', all: '3' } as const;
export type Level = (typeof Level)[keyof typeof Level];

export const isOpen = ({ StatusID }: TrackedException): boolean => StatusID === TaskStatus.open;
const isResolved = ({ StatusID }: TrackedException): boolean =>
  StatusID === TaskStatus.completed || StatusID === TaskStatus.ignored;

/** Whoever has an open one is new, whatever has become of the others. What was sent back or closed is among all of them only. */
export const isIn = (level: Level, exceptions: readonly TrackedException[]): boolean =>
  level === Level.all ||
  (level === Level.new ? exceptions.some(isOpen) : !exceptions.some(isOpen) && exceptions.some(isResolved));

// In which order --------------------------------------------------------------------------------------------------------

export type Compare = (a: TrackedException, b: TrackedException) => number;

const dayOf = ({ ExecutionDate }: TrackedException): string => ExecutionDate.slice(0, 8);
const byAge: Compare = (a, b) => compareValues(dayOf(a), dayOf(b));
const byImportance: Compare = (a, b) => a.ExceptionImportanceID - b.ExceptionImportanceID;

const byState: Compare = (a, b) => Number(isOpen(b)) - Number(isOpen(a));

/** By the places of their names: the oldest first, or the most important. The other one decides between equals. What is settled comes last. */
export const orders: readonly Compare[] = [
  (a, b) => byState(a, b) || byAge(a, b) || byImportance(a, b),
  (a, b) => byState(a, b) || byImportance(a, b) || byAge(a, b),
];

/** All that was noticed about one customer or salesman. */
export type OfTarget = readonly TrackedException[];
export const byTarget = (exceptions: readonly TrackedException[]): readonly OfTarget[] => [
  ...grouped(exceptions, ({ Target }) => Target).values(),
];

export interface TargetExceptions {
  exceptions: OfTarget;
  /** Those that the level asks for, the first one first. */
  shown: readonly [TrackedException, ...TrackedException[]];
}

export const targetsIn = (level: Level, targets: readonly OfTarget[], compare: Compare): TargetExceptions[] =>
  targets
    .filter((exceptions) => isIn(level, exceptions))
    .map((exceptions) => {
      const [first, ...others] = exceptions.filter((one) => isIn(level, [one])).toSorted(compare);
      return { exceptions, shown: [first!, ...others] as const };
    })
    .sort((a, b) => compare(a.shown[0], b.shown[0]));
