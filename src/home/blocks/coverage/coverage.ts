/** How many customers were visited and have bought: today, and in the week, month and year up to the last synchronisation. */
import { html, nothing } from 'lit';
import { toDateTolkaString } from '../../../base/dates.ts';
import { messages, texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { readCounters } from '../../../core/product/dayCounters.ts';
import { readVisits, type Visits } from '../../../core/product/dayVisits.ts';
import { askFigures, type Kept, keptFigures } from '../../../core/product/keptFigures.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { asRows } from '../../../data/sync/asRows.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { int } from '../../../data/tables/table.ts';
import { icon } from '../../../kit/icon.ts';
import type { KeyTap } from '../../../kit/label.ts';
import { num } from '../../../kit/number.ts';
import { choiceChips, fact, scale } from '../../../kit/parts.ts';
import { age, toldTime } from '../../../ui/figures/age.ts';
import type { HomeController } from '../../HomeController.ts';
import { homeBlock, SALES } from '../HomeBlock.ts';

// The text `choose` shows when a period other than Today is picked, because those figures do not
// count what was done since the last synchronisation.
messages({
  makeSynchToUpdate: [
    'These figures are as of the last synchronisation',
    'هذه الأرقام حتى آخر مزامنة',
    'Ces chiffres datent de la dernière synchronisation',
  ],
});

/**
 * Two keys belong to each period: the plain one names the figure, the one ending in `Chip` labels
 * its chip. Both are looked up by a name built from the period, so a new period in `PERIODS` needs
 * both here.
 */
const words = texts({
  Today: ['Visited today', 'الزيارات اليوم', "Visités aujourd'hui"],
  Week: ['Visited this week', 'الزيارات هذا الأسبوع', 'Visités cette semaine'],
  MTD: ['Visited this month', 'الزيارات هذا الشهر', 'Visités ce mois'],
  YTD: ['Visited this year', 'الزيارات هذه السنة', 'Visités cette année'],
  TodayChip: ['Today', 'اليوم', 'Jour'],
  WeekChip: ['Week', 'الأسبوع', 'Semaine'],
  MTDChip: ['Month', 'الشهر', 'Mois'],
  YTDChip: ['Year', 'السنة', 'Année'],
  period: ['Period', 'الفترة', 'Période'],
  ofPlanned: ['of {0}', 'من {0}', 'sur {0}'],
  bought: ['Have bought', 'اشتروا', 'Ont acheté'],
  outside: ['Outside the route', 'خارج المسار', 'Hors tournée'],
  outsideBought: ['Of them, have bought', 'اشترى منهم', 'Dont ont acheté'],
  routeList: ['Route list', 'خط السير', 'Tournée'],
  print: ['Print', 'طباعة', 'Imprimer'],
});

/** The keys of the periods, and how their counters end. */
const PERIODS = { Today: 'Day', Week: 'Week', MTD: 'Month', YTD: 'Year' } as const;
type Period = keyof typeof PERIODS;

/**
 * The month stands until a chip has been tapped. The stored choice is cast, not checked, so what
 * is kept under 'coverage' must be a key of `PERIODS`.
 */
const periodOf = ({ choices }: HomeController): Period =>
  (choices.get('coverage') as Period | undefined) ?? 'MTD';

/**
 * The tapped key is itself the name of the period and is stored as it comes. That is why the
 * entries under `keys` below must be spelled like those of `PERIODS`. The choice is set before the
 * refresh, so that the figures are read anew for the new period.
 */
function choose(home: HomeController, _: object, { key }: KeyTap): Promise<void> {
  home.choices.set('coverage', key);
  // Today is counted from the visits themselves, so it needs no warning about the last
  // synchronisation.
  if (key !== 'Today') home.core.tell('makeSynchToUpdate');
  return home.refreshHome();
}

// The month, as the company knows it by now ---------------------------------------------------------------------------

const KEPT = 'MTDCoverage';
/**
 * The columns carry the same names as the counters that `readCoverage` asks for when the period
 * ends in `Month`. A row of the answer can therefore stand in for the counters without being
 * translated.
 */
const month = {
  columns: {
    InRouteCustomersPerMonth: int,
    InRouteVisitedCustomersPerMonth: int,
    OutRouteVisitedCustomersPerMonth: int,
    InRouteVisitedProductiveCustomersPerMonth: int,
    OutRouteVisitedProductiveCustomersPerMonth: int,
  },
};
type Told = { data: unknown };

/**
 * Asks the server for the month's figures. `kpiName` is the same `KEPT` by which `told` below
 * looks up the kept answer, so both have to change together.
 */
const askMonth = ({ app }: HomeController) =>
  askFigures<Told>(
    app,
    { kpiName: KEPT, operation: 'GetMTDCoverageSummaryKPI' },
    { silent: true, standard: ['dbVersion', 'CompanyID', 'OwnerID'] },
  );

interface Coverage extends Visits {
  period: Period;
  /**
   * When the figures were true: the time of the server's answer or of the last synchronisation. It
   * is left out for Today, whose figures are read on the spot.
   */
  toldAt?: string | undefined;
}

/**
 * Chooses among three sources: the visits for Today, the kept answer of the server for the month
 * while it is the newest, and otherwise the synchronised counters. `line` and `read` both go
 * through here, so the closed block and the open one show the same numbers.
 */
async function readCoverage(
  home: HomeController,
  tx: Transaction,
  told: Kept<Told> | undefined,
): Promise<Coverage> {
  const period = periodOf(home);
  // Returns before any counter is read, and without `toldAt`.
  if (period === 'Today') return { period, ...(await readVisits(home.app, tx)) };
  const per = PERIODS[period];
  // The order matters: the values are taken out by position further down. For 'Week' the first key
  // becomes `InRouteCustomersPerWeek`.
  const keys = [
    `InRouteCustomersPer${per}`,
    `InRouteVisitedCustomersPer${per}`,
    `OutRouteVisitedCustomersPer${per}`,
    `InRouteVisitedProductiveCustomersPer${per}`,
    `OutRouteVisitedProductiveCustomersPer${per}`,
  ] as const;
  // A later synchronisation has brought newer ones.
  const isNewest =
    told?.toldAt.startsWith(toDateTolkaString(home.now()).slice(0, 6)) &&
    told.toldAt >= home.core.getSetting('lastSync', '');
  // The answer covers a month only, so another period ignores it. Even for the month it must come
  // from the current one and be no older than the last synchronisation; an answer from the end of
  // last month is dropped on the first day of the new one.
  const isTold = period === 'MTD' && isNewest;
  // Without a usable answer the list is empty and `row` is undefined, which leads to the counters
  // in the next step. The same `row` later decides which time is shown, so that the age belongs to
  // the source really used.
  const [row] = isTold ? asRows(month, told?.data, ['InRouteCustomersPerMonth']) : [];
  const counters: Partial<Record<string, number>> = row ?? (await readCounters(tx, keys));
  // A counter that is missing counts as 0. The mapped list is as long as `keys`, so the five
  // values are always there and the `!` below hold.
  const [planned, inRoute, outRoute, soldInRoute, soldOutRoute] = keys.map((key) => counters[key] ?? 0);
  return {
    period,
    planned: planned!,
    inRoute: inRoute!,
    outRoute: outRoute!,
    soldInRoute: soldInRoute!,
    soldOutRoute: soldOutRoute!,
    toldAt: row ? told?.toldAt : home.core.getSetting('lastSync'),
  };
}

// ---------------------------------------------------------------------------------------------------------------------

export default homeBlock<Coverage, Kept<Told> | undefined>({
  name: 'coverage',
  apps: SALES,
  levels: [JourneyLevel.Company, JourneyLevel.Travelling],
  kpi: SmartKpiNumber.Coverage,
  // What this gives is handed as third argument to `line` and `read`, which pass it on to
  // `readCoverage`. It may be undefined, when the counters are used instead.
  told: ({ app }) => keptFigures<Told>(app, KEPT),
  async line(home, tx, told) {
    // Who stands at a counter visits nobody.
    if (!home.levels.includes(JourneyLevel.Travelling)) return undefined;
    // The plan is mentioned only where there is one: 5 visits of 14 planned read "5 of 14", and
    // with nothing planned just "5".
    const { inRoute, period, planned, toldAt } = await readCoverage(home, tx, told);
    return {
      lead: 'route',
      name: home.text(words[period]),
      value: num(inRoute, planned > 0 ? home.text(words.ofPlanned, planned) : undefined),
      // The visits since then are seen above, but not among these.
      closed: toldTime(home, toldAt),
    };
  },
  // The same condition as in `line`, so that there is no open block where there is no closed one.
  read: async (home, tx, told) =>
    home.levels.includes(JourneyLevel.Travelling) ? readCoverage(home, tx, told) : undefined,
  // Shows the share of the plan that was visited: 7 of 14 gives 100 * 7 / 14 = 50. Without a plan
  // the scale is left out, which also avoids dividing by zero. Visits outside the route are told
  // as a fact of their own and do not raise the scale. The age and its refresh belong to the
  // month, the print button to Today.
  view(home, { inRoute, outRoute, period, planned, soldInRoute, soldOutRoute, toldAt }) {
    return html`<section class="pack">
      ${planned > 0 ? scale(home.text(words[period]), (100 * inRoute) / planned) : nothing}
      <dl class="facts">
        ${fact(home.text(words.bought), num(soldInRoute))}
        ${fact(home.text(words.outside), num(outRoute))}
        ${outRoute > 0 ? fact(home.text(words.outsideBought), num(soldOutRoute)) : nothing}
      </dl>
      <div class="chips" role="group" aria-label=${home.text(words.period)}>
        ${choiceChips(
          period,
          (Object.keys(PERIODS) as Period[]).map((key) => ({ key, text: home.text(words[`${key}Chip`]) })),
        )}
      </div>
      ${
        period === 'MTD'
          ? html`<div>${age(home, 'RefreshMTDCoverageSummary', toldAt, home.blocks.asking.has('RefreshMTDCoverageSummary'))}</div>`
          : nothing
      }
      ${
        period === 'Today'
          ? html`<button class="btn" key="PrintCoverage">${icon('print')}${home.text(words.print)}</button>`
          : nothing
      }
      ${
        // On the road the large key leads there.
        home.level === JourneyLevel.Company
          ? html`<button class="btn" key="ShowJourneyPlan">${icon('list')}${home.text(words.routeList)}</button>`
          : nothing
      }
    </section>`;
  },
  keys: {
    Today: choose,
    Week: choose,
    MTD: choose,
    YTD: choose,
    // The name given to `ask` is the one the view looks for in `blocks.asking`, to show that an
    // answer is awaited. With two different names the view would not notice the request.
    RefreshMTDCoverageSummary: (home) => home.blocks.ask('RefreshMTDCoverageSummary', () => askMonth(home)),
    ShowJourneyPlan: ({ core }) => core.addPanel('tolka-customerlist'),
    PrintCoverage: ({ app }) => app.printing.printCoverage(),
  },
});
