/** The day that is chosen, and what its keys make of it. */
import { addDays, addMonths, toToday } from '../../base/dates.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { KeyTap, LabelSwipe } from '../../kit/label.ts';

export interface DatePickerConfig {
  /** Where the choice starts: now, unless said otherwise. Its time of day stays. */
  dateValue?: Date | null | undefined;
  /** What the date is for. */
  title?: string | undefined;
  /** The first and the last day that may be chosen. */
  min?: Date | undefined;
  max?: Date | undefined;
  /** Offers to schedule all tasks that are open, so many, and says whether that is on at first. */
  ScheduleAlltasks?: 0 | 1 | undefined;
  openTasks?: number;
}

export interface DatePicked {
  date: Date;
  ScheduleAlltasks: 0 | 1 | undefined;
}

export type DatePart = 'Day' | 'Month' | 'Year';

/** How many years a page has. It is turned until its middle has passed the first or the last of these. */
const PAGE = { years: 9, first: 1902, last: 2109 };

export class DatePickerController extends ScreenController<DatePickerConfig, DatePicked> {
  DateValue!: Date;
  /** What is open to choose from: the days of a month, the months, or a page of years. */
  focusDate: DatePart = 'Day';
  /** The year in the middle of the page. */
  yearMid!: number;
  ScheduleAlltasks: 0 | 1 | undefined;

  initPanel({ dateValue, ScheduleAlltasks }: DatePickerConfig): void {
    this.choose(new Date(dateValue ?? this.now()));
    this.yearMid = this.DateValue.getFullYear();
    this.ScheduleAlltasks = ScheduleAlltasks;
  }

  /** Takes the date, or the nearest day that may be chosen. */
  choose(date: Date): void {
    const { min, max } = this.config;
    if (min && toToday(date) < toToday(min)) this.DateValue = onDayOf(min, date);
    else if (max && toToday(date) > toToday(max)) this.DateValue = onDayOf(max, date);
    else this.DateValue = date;
  }

  /** Whether one of the days from the first to the last may be chosen. */
  isOffered(first: Date, last = first): boolean {
    const { min, max } = this.config;
    return !(min && toToday(last) < toToday(min)) && !(max && toToday(first) > toToday(max));
  }

  onDatePickerLabelTap({ key }: Pick<KeyTap, 'key'>): void {
    const { DateValue: date, ScheduleAlltasks, yearMid } = this;
    if (key === 'Ok') this.close({ date, ScheduleAlltasks });
    else if (key === 'Cancel') this.close();
    else if (key === 'ScheduleAlltasks') this.ScheduleAlltasks = ScheduleAlltasks ? 0 : 1;
    else if (key === 'y_Pre') this.yearMid -= yearMid > PAGE.first ? PAGE.years : 0;
    else if (key === 'y_Next') this.yearMid += yearMid < PAGE.last ? PAGE.years : 0;
    else if (key.endsWith('_Self')) this.#open(key.replace('_Self', '') as DatePart);
    else this.choose(dateAfter(key, date, this.now()) ?? date);
  }

  /** Up and down on a part of the date turn it like a wheel. */
  onDatePickerLabelSwipe({ key, direction }: Pick<LabelSwipe, 'key' | 'direction'>): void {
    const turn = { up: 'Up', down: 'Down' }[direction as string];
    if (turn && key.endsWith('_Self')) this.onDatePickerLabelTap({ key: key.replace('Self', turn) });
  }

  #open(part: DatePart): void {
    this.focusDate = part;
    if (part === 'Year') this.yearMid = this.DateValue.getFullYear();
  }

  onBackButtonTap(): true {
    this.close();
    return true;
  }
}

function onDayOf(day: Date, time: Date): Date {
  const date = new Date(time);
  date.setFullYear(day.getFullYear(), day.getMonth(), day.getDate());
  return date;
}

/**
 * The date that a key of the calendar leads to. Keys have two parts: "Month_Up" is a month later, "m_5" the same day in
 * May. A day that the month lacks becomes its last one. The time of day stays.
 */
export function dateAfter(key: string, date: Date, now: Date): Date | undefined {
  const [part, what] = key.split('_');
  const step = { Up: 1, Down: -1 }[what ?? ''] ?? 0;
  const wanted = Number(what);
  switch (part) {
    case 'Today':
      return now;
    case 'Day':
      return addDays(date, step);
    case 'Month':
      return addMonths(date, step);
    case 'Year':
      return addMonths(date, 12 * step);
    case 'd':
      return addDays(date, wanted - date.getDate());
    case 'm':
      return addMonths(date, wanted - 1 - date.getMonth());
    case 'y':
      return addMonths(date, 12 * (wanted - date.getFullYear()));
    default:
      return undefined;
  }
}
