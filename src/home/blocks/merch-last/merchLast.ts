/** What was last done in the visited shop, as merchandisers are to see it. */
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { lastWorkBlock } from '../last/lastWorkBlock.ts';

export default lastWorkBlock({
  name: 'merchLast',
  apps: ['KyMerchandising'],
  kpi: SmartKpiNumber.MerchLastSales,
});
