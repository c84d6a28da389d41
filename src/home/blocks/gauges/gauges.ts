/**
 * What a company measures besides: a list in its indicator, each entry with its names and the counter that it shows, in percent or of another
 * counter.
 */
import { html } from 'lit';
import { readObject } from '../../../base/encodings.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { readCounters } from '../../../core/product/dayCounters.ts';
import { wholePercent } from '../../../core/utils/numbers.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { num } from '../../../kit/number.ts';
import { scale } from '../../../kit/parts.ts';
import { homeBlock, SALES } from '../HomeBlock.ts';

type Names = Partial<Record<`NameLan${1 | 2 | 3 | 4}`, string>>;

export interface GaugeEntry extends Names {
  DashboardKey: string;
  /** What is all of it; without one the counter is a percentage. */
  OfDashboardKey?: string;
}

export interface Gauge extends Names {
  /** Without decimals, never rounded up. */
  value: number;
}

export function gaugesOf(
  entries: readonly GaugeEntry[],
  counters: Readonly<Partial<Record<string, number>>>,
): Gauge[] {
  return entries.map(({ DashboardKey, OfDashboardKey, ...names }) => {
    const [value, whole] = [
      counters[DashboardKey] ?? 0,
      OfDashboardKey ? (counters[OfDashboardKey] ?? 0) : 100,
    ];
    return { ...names, value: wholePercent(value, whole) };
  });
}

export default homeBlock<{ gauges: readonly Gauge[] }>({
  name: 'gauges',
  apps: SALES,
  levels: [JourneyLevel.Company, JourneyLevel.Travelling],
  kpi: SmartKpiNumber.ClientGauges,
  async read({ tolka }, tx) {
    const { Gauges } = readObject(tolka.getSmartKpiDetails(SmartKpiNumber.ClientGauges)?.ParamJson);
    const entries = Array.isArray(Gauges) ? (Gauges as GaugeEntry[]) : [];
    if (entries.length === 0) return undefined;
    const keys = entries.flatMap(({ DashboardKey, OfDashboardKey }) =>
      [DashboardKey, OfDashboardKey ?? []].flat(),
    );
    return { gauges: gaugesOf(entries, await readCounters(tx, keys)) };
  },
  view: (home, { gauges }) =>
    html`<section class="pack">${gauges.map((gauge) => {
      const name = home.lan(gauge, 'Name');
      return html`<div>
      <div class="sum"><span>${name}</span>${num(gauge.value, '%')}</div>
      ${scale(name, gauge.value, { limit: Math.max(100, gauge.value) })}
    </div>`;
    })}</section>`,
});
