/** How much of the month has gone, in working days. */
import { html } from 'lit';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { num } from '../../../kit/number.ts';
import { scale } from '../../../kit/parts.ts';
import { homeBlock } from '../HomeBlock.ts';

const words = texts({
  days: ['Working days of {0}', 'أيام العمل في {0}', 'Jours ouvrés de {0}'],
  of: ['{0} of {1} days', '{0} من {1} يومًا', '{0} jours sur {1}'],
});

/** To the nearest whole percent. */
export const percentGone = (days: number, inMonth: number): number =>
  inMonth === 0 ? 0 : Math.round((100 * days) / inMonth);

/**
 * `line` and `view` tell the same two counts, and both go through `percentGone`, so they agree.
 * With 13 of 22 days gone, 100 × 13 / 22 is 59.09, shown as 59%; a month without working days
 * shows 0%.
 */
export default homeBlock<{ days: number; inMonth: number }>({
  name: 'month',
  apps: ['KySupervisor'],
  levels: [JourneyLevel.Company, JourneyLevel.Travelling],
  kpi: SmartKpiNumber.TimeGone,
  line(home) {
    const { core, tolka, utils } = home;
    // Counted afresh and not taken from `read`: whoever changes how days are counted has to change
    // both places.
    const [days, inMonth] = [tolka.GetWorkingDaysTillToday(), tolka.GetWorkingDaysInMonth()];
    // `getMonth` counts from 0, so January is passed on as 0 and December as 11.
    const month = utils.getMonthDescriptionTranslations(core.LangTag, home.now().getMonth());
    return {
      lead: 'calendar',
      name: home.text(words.days, month),
      value: num(String(percentGone(days, inMonth)), '%'),
      more: home.text(words.of, days, inMonth),
    };
  },
  read: ({ tolka }) => ({ days: tolka.GetWorkingDaysTillToday(), inMonth: tolka.GetWorkingDaysInMonth() }),
  view: (home, { days, inMonth }) => html`<div class="pack">
    ${scale(home.text(words.of, days, inMonth), percentGone(days, inMonth))}
  </div>`,
});
