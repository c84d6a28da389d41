/** Exceptions as they are listed here: by the customer or the colleague whom they concern, and by what has become of them. */
import type { AppType } from '../../app.ts';
import { grouped } from '../../base/arrays.ts';
import type { TrackedException } from '../../core/product/exceptions.ts';
import { TaskStatus } from '../../data/tables/exceptions.ts';

/** Those of one customer, or of one colleague. */
export interface ExceptionGroup {
  /** `C101` for a customer, `U2` for a colleague; `U0` for those that concern nobody else. */
  key: string;
  exceptions: readonly TrackedException[];
}

/** What the lists are narrowed to: a state, or all of them. */
export const ALL = -1;
export const FILTERS = [TaskStatus.open, TaskStatus.completed, TaskStatus.ignored, TaskStatus.sentBack, ALL];

/** Whoever looks for what is done does not mind whether it was resolved or closed. */
export function passes(filter: number, { StatusID }: Pick<TrackedException, 'StatusID'>): boolean {
  const done: readonly number[] = [TaskStatus.completed, TaskStatus.closed];
  return filter === ALL || filter === StatusID || (done.includes(filter) && done.includes(StatusID));
}

export const customerKey = (customerId: number): string => `C${customerId}`;

/** Merchandisers have salesmen for colleagues, and salesmen merchandisers. */
export const colleagueOf = (
  hhType: AppType,
  {
    ExceptionHHUserID,
    ExceptionToHHUserID,
  }: Pick<TrackedException, 'ExceptionHHUserID' | 'ExceptionToHHUserID'>,
): number => (hhType === 'KyMerchandising' ? ExceptionToHHUserID : ExceptionHHUserID) ?? 0;

/** Where something is overdue comes first. */
export function groupsOf(
  exceptions: readonly TrackedException[],
  keyOf: (one: TrackedException) => string,
): readonly ExceptionGroup[] {
  const groups = [...grouped(exceptions, keyOf)].map(([key, exceptions]) => ({ key, exceptions }));
  const isLate = ({ exceptions }: ExceptionGroup): boolean => exceptions.some(({ isOverdue }) => isOverdue);
  return [...groups.filter(isLate), ...groups.filter((group) => !isLate(group))];
}
