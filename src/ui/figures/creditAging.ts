/** What customers owe by its age, drawn alike for all of them and for one: a bar for each interval of the company. */
import type { TemplateResult } from 'lit';
import { type Text, texts } from '../../base/translations.ts';
import { type AgingInterval, BY_AGE, type CreditAging, OVERDUE } from '../../core/product/creditAging.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { chart } from '../../kit/chart.ts';

/**
 * The texts for a closed interval take both ends, those for an open one only {0}.
 */
const words = texts({
  overdue: ['Overdue', 'متأخرة', 'En retard'],
  age: ['{0}–{1} days', '{0}–{1} يومًا', '{0}–{1} jours'],
  ageFrom: ['{0}+ days', '{0} يومًا فأكثر', '{0}+ jours'],
  due: ['In {0}–{1} days', 'خلال {0}–{1} يومًا', 'Dans {0}–{1} jours'],
  dueFrom: ['In {0}+ days', 'بعد {0} يومًا فأكثر', 'Dans {0}+ jours'],
});

/** The company's name of an interval, or its days. */
export function intervalName(
  screen: ScreenController,
  { FromDays, IntervalID, IntervalName, ToDays }: AgingInterval,
  calculation: number,
): string {
  // This comes before the company's own name, so the overdue interval reads the same whatever
  // `IntervalName` holds.
  if (IntervalID === OVERDUE) return screen.text(words.overdue);
  if (IntervalName) return IntervalName;
  // An interval is open when `ToDays` is missing or -1; a `ToDays` of 0 is still an end.
  const hasEnd = typeof ToDays === 'number' && ToDays !== -1;
  const [between, open]: [Text, Text] =
    calculation === BY_AGE ? [words.age, words.ageFrom] : [words.due, words.dueFrom];
  // By age, 31 and 60 give "31–60 days", while 31 and -1 give "31+ days", where the -1 is passed
  // but has no place in the text. A missing `FromDays` counts as 0.
  return screen.text(hasEnd ? between : open, FromDays ?? 0, ToDays);
}

export const agingBars = (
  screen: ScreenController,
  { calculation, decimals, intervals }: CreditAging,
): TemplateResult =>
  chart({
    type: 'bar2d',
    height: 'auto',
    dataSource: {
      data: intervals.map((interval) => ({
        label: intervalName(screen, interval, calculation),
        value: interval.IntervalValue,
        text: screen.utils.numberText(interval.IntervalValue, decimals),
      })),
    },
  });
