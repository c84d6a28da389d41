/** What was last done with the visited customer. */
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { SALES } from '../HomeBlock.ts';
import { lastWorkBlock } from './lastWorkBlock.ts';

export default lastWorkBlock({
  name: 'last',
  apps: [...SALES, 'KySupervisor'],
  kpi: SmartKpiNumber.LastSales,
});
