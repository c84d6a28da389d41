/** The salesman's own sales. */
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { salesBlock } from './salesBlock.ts';

export default salesBlock({
  name: 'sales',
  levels: [JourneyLevel.Company, JourneyLevel.Travelling],
  kpi: SmartKpiNumber.MTDSales,
  keys: { day: 'TodaySales', month: 'MTDSales', refresh: 'refreshSummary' },
});
