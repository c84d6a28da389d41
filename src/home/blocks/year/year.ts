/** How far the salesman has come towards his target of the year, and month by month. */
import { html, nothing } from 'lit';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import {
  achievedOf,
  keptTargetPlan,
  refreshYTDTargetPlan,
  type TargetPlan,
  targetPlanParams,
  type YearSoFar,
  yearSoFar,
} from '../../../core/product/targetPlan.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { fact, scale } from '../../../kit/parts.ts';
import { age, toldBefore } from '../../../ui/figures/age.ts';
import { type MonthSales, monthBars } from '../../../ui/figures/monthBars.ts';
import { targetGauge, targetPace } from '../../../ui/figures/targetGauge.ts';
import type { HomeController } from '../../HomeController.ts';
import { homeBlock, SALES } from '../HomeBlock.ts';

const words = texts({
  sold: ['Sold this year', 'مبيعات السنة', "Ventes de l'année"],
  target: ['Target of the year', 'هدف السنة', "Objectif de l'année"],
  byMonthEnd: ["By month's end", 'حتى نهاية الشهر', 'À la fin du mois'],
  unknown: ['Refresh to see it', 'حدّث لتراها', 'Actualisez pour les voir'],
  months: ['Month by month', 'شهرًا بشهر', 'Mois par mois'],
});

interface Year extends YearSoFar {
  toldAt: string;
  /** What was sold in each month up to now. */
  months: readonly MonthSales[];
}

/**
 * Turns the kept plan into what the line and the view show. Months still to come are left out of
 * the list, so in March it holds those with MonthID 1 to 3.
 */
function yearOf(home: HomeController, plan: TargetPlan): Year {
  const { app, tolka } = home;
  // getMonth counts from 0 and MonthID from 1. Without the added 1, March would be taken for month
  // 2 and drop out of its own list.
  const [params, month] = [targetPlanParams(app), home.now().getMonth() + 1];
  const days = tolka.GetWorkingDaysInMonth();
  // With 2 of 31 working days gone the share is about 0.065. A month without working days counts
  // as not begun, as the division would give no usable number.
  const shareGone = days === 0 ? 0 : tolka.GetWorkingDaysTillToday() / days;
  return {
    ...yearSoFar(plan.months, params, month, shareGone),
    toldAt: plan.toldAt,
    months: plan.months
      .filter(({ MonthID }) => MonthID <= month)
      .map((one) => ({ month: one.MonthID, value: achievedOf(one, params).value })),
  };
}

/** The company may want its amounts in thousands or millions. */
function amountOf({ app, core, utils }: HomeController) {
  const { NumberOfFractionDigits: decimals, ShowNumbersInKMB } = targetPlanParams(app);
  const currency = core.getSetting('CurrencySymbol');
  return (value: number) =>
    ShowNumbersInKMB === 1
      ? utils.shortNumber(value, decimals, currency)
      : utils.number(value, decimals, currency);
}

/**
 * A plan has three cases here. Not told yet: the line gives a hint and the view still offers the
 * refresh. Told without months: line and read both return undefined. Told with months: yearOf
 * works out the figures, once for the line and once in read for the view.
 */
export default homeBlock<{ year: Year | undefined }, TargetPlan | undefined>({
  name: 'year',
  apps: SALES,
  levels: [JourneyLevel.Company, JourneyLevel.Travelling],
  kpi: SmartKpiNumber.YearlyTarget,
  told: ({ app }) => keptTargetPlan(app),
  line(home, _, plan) {
    const [lead, name] = ['award' as const, home.text(words.sold)];
    // Must come before the look at plan.months, which needs a plan.
    if (!plan) return { lead, name, value: nothing, more: home.text(words.unknown) };
    // Not everybody has a target.
    if (plan.months.length === 0) return undefined;
    const year = yearOf(home, plan);
    const [amount, gauge] = [amountOf(home), targetGauge(year)];
    return {
      lead,
      name,
      value: amount(year.reached),
      more: gauge && targetPace(home, gauge, amount),
      closed: toldBefore(home, plan.toldAt),
    };
  },
  // Without a plan the comparison is undefined === 0, which is false, so the result is { year:
  // undefined } and the view can still show its refresh chip. Only a plan with an empty list of
  // months gives undefined.
  read: (home, _, plan) => (plan?.months.length === 0 ? undefined : { year: plan && yearOf(home, plan) }),
  view(home, { year }) {
    const [amount, gauge] = [amountOf(home), year && targetGauge(year)];
    // Gauge, facts and the button to the months need a year; the refresh chip does not. The bars
    // wait for a second month, so in January there are none.
    return html`<section class="pack">
      ${gauge ? scale(home.text(words.target), gauge.percent, gauge) : nothing}
      ${
        year
          ? html`<dl class="facts">
                ${fact(home.text(words.target), amount(year.target))}${fact(home.text(words.byMonthEnd), amount(year.dueThisMonth))}
              </dl>
              ${year.months.length > 1 ? monthBars(home, home.text(words.months), year.months) : nothing}`
          : nothing
      }
      <div class="chips">
        ${age(home, 'RefreshTargetPlan', year?.toldAt, home.blocks.asking.has('RefreshTargetPlan'))}
        ${year ? html`<button class="chip" key="ShowTargetPlanDetails">${home.text(words.months)}</button>` : nothing}
      </div>
    </section>`;
  },
  keys: {
    // The same name is the key of the chip, the name of the question and what the view looks up in
    // home.blocks.asking; change all of them together.
    RefreshTargetPlan: (home) =>
      home.blocks.ask('RefreshTargetPlan', () => refreshYTDTargetPlan(home.app, { silent: true })),
    ShowTargetPlanDetails: ({ core }) => core.addPanel('sales-yearlytargetplan'),
  },
});
