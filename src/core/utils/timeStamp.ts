/** How long ago something was, in the five steps that labels tell apart. */
import { diffDays } from '../../base/dates.ts';

export const AGE = { now: 1, today: 2, yesterday: 3, thisWeek: 4, date: 5 } as const;
export type Age = (typeof AGE)[keyof typeof AGE];

export function ageOf(moment: Date, now: Date): Age {
  const days = diffDays(now, moment);
  if (days < 0 || days > 7) return AGE.date;
  if (days > 1) return AGE.thisWeek;
  if (days === 1) return AGE.yesterday;
  const sameMinute = moment.getHours() === now.getHours() && moment.getMinutes() === now.getMinutes();
  return sameMinute ? AGE.now : AGE.today;
}
