/** What the user has achieved today, if he is one who visits customers, and whether his month keeps up. */
import { html, nothing } from 'lit';
import { toDateTolkaString } from '../../../base/dates.ts';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { readCounters } from '../../../core/product/dayCounters.ts';
import { readVisits } from '../../../core/product/dayVisits.ts';
import { readMonthTarget } from '../../../core/product/salesTargets.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { num } from '../../../kit/number.ts';
import { fact } from '../../../kit/parts.ts';
import { duration } from '../../../ui/figures/duration.ts';
import { type TargetGauge, targetGauge, targetScale } from '../../../ui/figures/targetGauge.ts';
import { isShown } from '../../indicators.ts';
import { readWorkTimes, type WorkTimes } from '../../workTimes.ts';
import { homeBlock, SALES } from '../HomeBlock.ts';

interface Day {
  /** Numbers of customers. Some may have been visited although they were not planned. */
  planned: number;
  visited: number;
  sales: number;
  collected: number;
  /**
   * Undefined where the indicator is hidden or no target is set; the view then leaves out the
   * scale.
   */
  target: { gauge: TargetGauge; isValue: boolean } | undefined;
  times: WorkTimes | undefined;
}

const words = texts({
  sales: ['Sales today', 'مبيعات اليوم', 'Ventes du jour'],
  visited: ['Visited', 'تمت زيارتهم', 'Visités'],
  ofPlanned: ['of {0}', 'من {0}', 'sur {0}'],
  collected: ['Collected', 'المحصّل', 'Encaissé'],
  target: ['Monthly target', 'هدف الشهر', 'Objectif du mois'],
  working: ['Time worked', 'وقت العمل', 'Temps de travail'],
  travelling: ['Between customers', 'بين العملاء', 'Entre les clients'],
});

export default homeBlock<Day>({
  name: 'day',
  apps: SALES,
  levels: [JourneyLevel.Company, JourneyLevel.Travelling],
  // Reads everything in the one transaction that it is given. Someone who does not travel gets
  // undefined, and thus no block.
  async read(home, tx) {
    const { app, core } = home;
    if (!home.levels.includes(JourneyLevel.Travelling)) return undefined;
    // These are counted apart from the counters below. Visits in and outside the route are added
    // up: with 14 planned, 3 in the route and 1 outside, the view reads "4 of 14".
    const { inRoute, outRoute, planned } = await readVisits(app, tx);
    // They begin anew with the first tap of a day. Until then they are those of the day before.
    const isBegun = core.getSetting('LastAccessDate', '').startsWith(toDateTolkaString(home.now()));
    // On a day not yet begun the empty object lets both defaults of 0 apply, so yesterday's sales
    // are not shown as today's. The same defaults cover a counter that is missing.
    const { TodayTotalCollection: collected = 0, TodayTotalNetSales: sales = 0 } = isBegun
      ? await readCounters(tx, ['TodayTotalNetSales', 'TodayTotalCollection'])
      : {};
    // The target is read only where its own indicator is shown to this user at this level, so that
    // the day's block does not reveal what is hidden elsewhere.
    const seesTarget = isShown(app, SmartKpiNumber.SalesmanTarget, home.level);
    // No customer is given here, unlike in the block for a customer's target, so this is the
    // user's own month.
    const month = seesTarget ? await readMonthTarget(app, tx) : undefined;
    // The value goes before the quantity, and `isValue` in the result must follow the same order,
    // as the view picks the unit by it.
    const target = month?.Value ?? month?.Qty;
    const gauge = target && targetGauge(target);
    return {
      planned,
      visited: inRoute + outRoute,
      sales,
      collected,
      target: gauge && { gauge, isValue: month?.Value !== undefined },
      times: await readWorkTimes(home, tx),
    };
  },
  // Sales and collections are money in every case, while the target may be in units. That is why
  // they are formatted by `utils.money` and the target by `amount`.
  view(home, { collected, planned, sales, target, times, visited }) {
    const { core, utils } = home;
    // Whole numbers are enough for the scale. The currency is added only to a target by value;
    // units stand without a symbol.
    const amount = (value: number) =>
      utils.number(value, 0, target?.isValue ? core.getSetting('CurrencySymbol') : undefined);
    // Both times come together or not at all, as `times` is one object; without it the whole list
    // is left out.
    const time = (name: string, minutes: number) => fact(name, duration(home, minutes));
    return html`<section class="pack">
      <div class="figure hero"><span>${home.text(words.sales)}</span>${utils.money(sales)}</div>
      <div class="pair">
        <div class="figure"><span>${home.text(words.visited)}</span>${num(visited, planned > 0 ? home.text(words.ofPlanned, planned) : undefined)}</div>
        <div class="figure"><span>${home.text(words.collected)}</span>${utils.money(collected)}</div>
      </div>
      ${target ? targetScale(home, home.text(words.target), target.gauge, amount) : nothing}
      ${
        times
          ? html`<dl class="facts">
              ${time(home.text(words.working), times.working)}
              ${time(home.text(words.travelling), times.travelling)}
            </dl>`
          : nothing
      }
    </section>`;
  },
});
