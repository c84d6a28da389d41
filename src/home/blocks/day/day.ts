/** What the user has achieved today, if he is one who visits customers. */
import { html } from 'lit';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { sql } from '../../../data/sql.ts';
import { num } from '../../../kit/number.ts';
import texts from '../../texts.ts';
import { homeBlock } from '../HomeBlock.ts';

interface Day {
  /** Numbers of customers. Some may have been visited although they were not planned. */
  planned: number;
  visited: number;
  sales: number;
  collected: number;
}

const DAY = sql<Day>`
  WITH Counter AS (SELECT DashboardKey, CAST(DashboardValue AS REAL) AS Value FROM bfrdDashboard WHERE CustomerID IS NULL)
  SELECT
    (SELECT coalesce(sum(Value), 0) FROM Counter WHERE DashboardKey = 'InRouteCustomersPerDay') AS planned,
    (SELECT coalesce(sum(Value), 0) FROM Counter
      WHERE DashboardKey IN ('InRouteVisitedCustomersPerDay', 'OutRouteVisitedCustomersPerDay')) AS visited,
    (SELECT coalesce(sum(Value), 0) FROM Counter WHERE DashboardKey = 'TodayTotalNetSales') AS sales,
    (SELECT coalesce(sum(Value), 0) FROM Counter WHERE DashboardKey = 'TodayTotalCollection') AS collected`;

export default homeBlock<Day>({
  name: 'day',
  apps: ['Tolka', 'TolkaPlus', 'KyMerchandising', 'KySupervisor'],
  levels: [JourneyLevel.Company, JourneyLevel.Travelling],
  async read(home, tx) {
    const day = await tx.getRecord(DAY);
    return day?.planned && home.levels.includes(JourneyLevel.Travelling) ? day : undefined;
  },
  view: (home, { collected, planned, sales, visited }) => html`<section class="pack">
    <div class="figure hero"><span>${home.text(texts.sales)}</span>${home.utils.money(sales)}</div>
    <div class="pair">
      <div class="figure"><span>${home.text(texts.visited)}</span>${num(visited, home.text(texts.ofPlanned, planned))}</div>
      <div class="figure"><span>${home.text(texts.collected)}</span>${home.utils.money(collected)}</div>
    </div>
  </section>`,
});
