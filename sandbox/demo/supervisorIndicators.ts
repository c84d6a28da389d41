/** What a supervisor sees at home about her team, and her own work. */
import { bfrdSmartKpi, SmartKpiNumber as kpi } from '../../src/data/tables/dashboard.ts';
import { rows } from '../data.ts';
import { demo } from './demo.ts';

const hers = [
  kpi.TimeGone,
  kpi.Scoreboard,
  kpi.Exceptions,
  kpi.Tasks,
  kpi.PendingRequests,
  kpi.SalesmenStatus,
  kpi.SalesByCategory,
  kpi.WorkSummary,
  kpi.SalesYTD,
  kpi.SupervisorCollectionPlan,
  kpi.Promotions,
  kpi.SalesTarget,
];

export default demo(({ role }) => [
  rows(
    bfrdSmartKpi,
    (role === 'supervisor' ? hers : []).map((SmartKpiID) => ({
      SmartKpiID,
      IsHidden: 0,
      IsCompanyLevel: 1,
      IsTravelingLevel: 1,
      // At a customer's she sees what is wrong there.
      IsCustomerLevel: SmartKpiID === kpi.Exceptions ? 1 : 0,
    })),
  ),
]);
