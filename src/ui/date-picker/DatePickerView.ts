/** The date in words, and below it what it can be chosen from: the days of a month, the months or a page of years. */
import { html, nothing, type TemplateResult } from 'lit';
import type { App } from '../../app.ts';
import { addDays, addMonths, diffDays, getDateMonth, getDateWeek } from '../../base/dates.ts';
import type { Language } from '../../core/locale/Locale.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { tick } from '../../kit/parts.ts';
import type { DatePart, DatePickerController } from './DatePickerController.ts';
import texts from './texts.ts';

type Picker = DatePickerController;

export function datePickerView(picker: Picker): TemplateResult {
  const { config, DateValue, focusDate, utils } = picker;
  const date = utils.dateText(DateValue, { weekday: 'long', day: 'numeric', month: 'long', year: 'numeric' });
  // Shared by the calendar and the buttons below it, which are siblings. The key listener sits on
  // the calendar alone, so Enter on Cancel still cancels.
  const events = { tap: picker.onDatePickerLabelTap, swipe: picker.onDatePickerLabelSwipe };
  // The calendar takes the focus itself at first, which lets the arrow keys work before any day
  // has been focused. Its heading has the key Day_Self, so a swipe up on it becomes Day_Up. The
  // part in focusDate picks the function that draws the choices.
  return html`<div class="calendar" tabindex="-1" autofocus ${label(events)}
      @keydown=${(event: KeyboardEvent) => onCalendarKey(picker, event)}>
      <h2 key="Day_Self">
        ${config.title ? html`<small>${config.title}</small> ` : nothing}<span aria-live="polite">${date}</span>
      </h2>
      ${heading(picker)} ${{ Day: days, Month: months, Year: years }[focusDate](picker)}
      <div class="ends">
        ${arrow(picker, 'Day_Down')}
        <button class="btn" key="Today" ?disabled=${!picker.isOffered(picker.now())}>${picker.text(texts.today)}</button>
        ${arrow(picker, 'Day_Up')}
      </div>
      ${picker.ScheduleAlltasks === undefined ? nothing : scheduleAll(picker)}
    </div>
    <div class="acts" ${label(events)}>
      <button class="btn" key="Cancel">${picker.text('cancel')}</button>
      <button class="btn main" key="Ok">${picker.text('choose')}</button>
    </div>`;
}

/**
 * Drawn for 0 as well as for 1; only undefined means that the opener makes no such offer.
 */
const scheduleAll = (picker: Picker): TemplateResult => {
  const isOn = picker.ScheduleAlltasks === 1;
  return html`<button class="row check" role="checkbox" aria-checked=${isOn} key="ScheduleAlltasks">
    ${tick(isOn)}<span class="name">${picker.text(texts.scheduleAll, picker.config.openTasks)}</span>
  </button>`;
};

// Turning ---------------------------------------------------------------------------------------------------------------

type Arrow = Extract<keyof typeof texts, `${string}_${string}`>;

/**
 * What the arrows turn is one size larger than what is open: days are turned by the month, months
 * by the year. The keys for the years move only the page and leave the chosen date as it is.
 */
const ARROWS: Record<DatePart, [Arrow, Arrow]> = {
  Day: ['Month_Down', 'Month_Up'],
  Month: ['Year_Down', 'Year_Up'],
  Year: ['y_Pre', 'y_Next'],
};

/**
 * An arrow is not disabled at the limits, since choose brings a date beyond them back to the
 * nearest day allowed.
 */
const arrow = (picker: Picker, key: Arrow): TemplateResult =>
  html`<button class="tool" key=${key} aria-label=${picker.text(texts[key])}>
    ${icon(/Down|Pre/.test(key) ? 'previous' : 'next')}
  </button>`;

/** The arrows turn what is open. A part that is open already leads back to the days. */
function heading(picker: Picker): TemplateResult {
  const { DateValue, focusDate, utils } = picker;
  const [before, after] = ARROWS[focusDate];
  const part = (name: DatePart, text: string): TemplateResult => {
    const isOpen = focusDate === name;
    // The key Day_Self on an open part closes it again, as it opens the days in its place.
    return html`<button class="chip" key=${isOpen ? 'Day_Self' : `${name}_Self`} aria-pressed=${isOpen}>${text}</button>`;
  };
  return html`<div class="ends">
    ${arrow(picker, before)}
    <span>${part('Month', utils.dateText(DateValue, { month: 'long' }))} ${part('Year', String(DateValue.getFullYear()))}</span>
    ${arrow(picker, after)}
  </div>`;
}

// Choosing --------------------------------------------------------------------------------------------------------------

function days(picker: Picker): TemplateResult {
  const { app, DateValue, utils } = picker;
  const first = getDateMonth(DateValue);
  // The beginning of the week in which the month starts, which may lie in the month before.
  const weekBegin = getDateWeek(first, firstWeekday(app));
  // From the first of this month to the first of the next: 28 to 31.
  const count = diffDays(addMonths(first, 1), first);
  // Arabic has no short names but the letters.
  const weekday = app.core.LangCode === 'ar' ? 'narrow' : 'short';
  // The names come from seven real dates in a row, so they follow both the language and the first
  // weekday without a list of their own.
  const heads = Array.from({ length: 7 }, (_, index) =>
    utils.dateText(addDays(weekBegin, index), { weekday }),
  );
  const choices = Array.from({ length: count }, (_, index) => {
    const day = addDays(first, index);
    const isToday = diffDays(day, picker.now()) === 0;
    return html`<button key=${`d_${index + 1}`} aria-pressed=${diffDays(day, DateValue) === 0}
      aria-current=${isToday ? 'date' : nothing} aria-label=${utils.dateText(day, { weekday: 'long', day: 'numeric', month: 'long' })}
      ?disabled=${!picker.isOffered(day)}>${index + 1}</button>`;
  });
  // The column of the first day, counted from 1. March 2026 starts on a Sunday: column 1 where
  // weeks begin on Sunday, but 7 where they begin on Monday, as six days come before it. Screen
  // readers skip the heads because each day's label already says its weekday. The dot is taken off
  // short names such as "lun.".
  return html`<div class="days" style=${`--first: ${diffDays(first, weekBegin) + 1}`}>
    ${heads.map((name) => html`<small aria-hidden="true">${name.replace('.', '')}</small>`)}${choices}
  </div>`;
}

function months(picker: Picker): TemplateResult {
  const { DateValue, utils } = picker;
  const year = DateValue.getFullYear();
  // A month can be tapped when at least one of its days is within the limits. Its last day is
  // found as the day before the first of the next month. With a limit of 5 April, April stays
  // open, and choosing it from 20 March gives 5 April.
  return html`<div class="parts">${Array.from({ length: 12 }, (_, month) => {
    const first = new Date(year, month, 1);
    return html`<button key=${`m_${month + 1}`} aria-pressed=${month === DateValue.getMonth()}
      ?disabled=${!picker.isOffered(first, addDays(addMonths(first, 1), -1))}>${utils.dateText(first, { month: 'long' })}</button>`;
  })}</div>`;
}

function years(picker: Picker): TemplateResult {
  const { DateValue, yearMid } = picker;
  // Four years on either side of the middle: 2026 shows 2022 to 2030. The nine must equal
  // PAGE.years in the controller, or turning the page would skip or repeat years.
  return html`<div class="parts">${Array.from({ length: 9 }, (_, index) => {
    const year = yearMid - 4 + index;
    return html`<button key=${`y_${year}`} aria-pressed=${year === DateValue.getFullYear()}
      ?disabled=${!picker.isOffered(new Date(year, 0, 1), new Date(year, 11, 31))}>${year}</button>`;
  })}</div>`;
}

// The week --------------------------------------------------------------------------------------------------------------

/** The day on which weeks begin, where the company says nothing: Sunday, and in French Monday. */
const FIRST_WEEKDAY: Record<Language, number> = { en: 0, ar: 0, fr: 1 };

/**
 * The company's setting goes before the language. Days count from 0 for Sunday to 6 for Saturday.
 */
const firstWeekday = ({ core, tolka }: App): number =>
  tolka.getSetting('StartingDayOfWeek', FIRST_WEEKDAY[core.LangCode]);

// The keyboard ---------------------------------------------------------------------------------------------------------

const STEPS: Record<string, (date: Date) => Date> = {
  // One row of the calendar is a week. These steps are the same in both writing directions, unlike
  // left and right, which the handler works out.
  ArrowUp: (date) => addDays(date, -7),
  ArrowDown: (date) => addDays(date, 7),
  PageUp: (date) => addMonths(date, -1),
  PageDown: (date) => addMonths(date, 1),
};

/** Arrows go from day to day, page keys from month to month. Enter takes the day. */
function onCalendarKey(picker: DatePickerController, event: KeyboardEvent): void {
  // Read now and kept, because the browser clears currentTarget once the event has been handled,
  // and the callback below runs later.
  const calendar = event.currentTarget as HTMLElement;
  const target = event.target as HTMLElement;
  // Only the calendar itself and the days listen. On the other buttons, such as the arrows or a
  // month, Enter must go on pressing the button. Keys held with Ctrl, Alt or Meta are left to the
  // browser.
  const isInDays = target === calendar || target.closest('.days') !== null;
  if (!isInDays || event.ctrlKey || event.altKey || event.metaKey) return;
  if (event.key === 'Enter') {
    // Otherwise the browser would also click the focused day.
    event.preventDefault();
    picker.run(() => picker.onDatePickerLabelTap({ key: 'Ok' }));
    return;
  }
  const isRtl = picker.core.LangDir === 'RTL';
  // In Arabic the days run from right to left, so the right arrow leads to the day before. Any
  // other key gives undefined and is looked up in STEPS.
  const along = { ArrowRight: isRtl ? -1 : 1, ArrowLeft: isRtl ? 1 : -1 }[event.key];
  const step = along ? (date: Date) => addDays(date, along) : STEPS[event.key];
  if (!step) return;
  // Held back only once the key is known to have a step, so Tab and the rest keep their usual
  // effect while arrows and page keys do not scroll.
  event.preventDefault();
  // Goes through choose, so the keyboard stops at the limits too. The step may lead into another
  // month, whose days are then drawn anew; that is why the focus is set afterwards, on the day
  // then marked as chosen.
  picker.run(() => picker.choose(step(picker.DateValue)));
  // Once it has been drawn.
  requestAnimationFrame(() => calendar.querySelector<HTMLElement>('.days [aria-pressed=true]')?.focus());
}
