/** Arrows go from day to day, page keys from month to month. Enter takes the day. */
import { addDays, addMonths } from '../../base/dates.ts';
import type { DatePickerController } from './DatePickerController.ts';

/**
 * Only the keys that mean the same in either writing direction stand here. The left and right
 * arrows are worked out in onCalendarKey.
 */
const STEPS: Record<string, (date: Date) => Date> = {
  ArrowUp: (date) => addDays(date, -7),
  ArrowDown: (date) => addDays(date, 7),
  PageUp: (date) => addMonths(date, -1),
  PageDown: (date) => addMonths(date, 1),
};

/**
 * Keys pressed outside the days are left alone, so Enter on another button of the calendar still
 * presses that button.
 */
export function onCalendarKey(picker: DatePickerController, event: KeyboardEvent): void {
  const calendar = event.currentTarget as HTMLElement;
  const target = event.target as HTMLElement;
  const isInDays = target === calendar || target.closest('.days') !== null;
  if (!isInDays || event.ctrlKey || event.altKey || event.metaKey) return;
  if (event.key === 'Enter') {
    event.preventDefault();
    picker.run(() => picker.onDatePickerLabelTap({ key: 'Ok' }));
    return;
  }
  const isRtl = picker.core.LangDir === 'RTL';
  // Where the script runs from right to left, the next day stands to the left, so ArrowRight gives
  // -1 there and 1 elsewhere. Other keys give undefined and fall through to STEPS.
  const along = { ArrowRight: isRtl ? -1 : 1, ArrowLeft: isRtl ? 1 : -1 }[event.key];
  const step = along ? (date: Date) => addDays(date, along) : STEPS[event.key];
  if (!step) return;
  event.preventDefault();
  picker.run(() => picker.choose(step(picker.DateValue)));
  // Once it has been drawn.
  requestAnimationFrame(() => calendar.querySelector<HTMLElement>('.days [aria-pressed=true]')?.focus());
}
