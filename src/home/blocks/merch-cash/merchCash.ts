/** The money that a merchandiser carries. */
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { cashBlock } from '../cash/cashBlock.ts';

export default cashBlock({
  name: 'merchCash',
  apps: ['KyMerchandising'],
  kpi: SmartKpiNumber.MerchCashOnHand,
});
