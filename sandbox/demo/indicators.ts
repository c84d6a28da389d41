/** How the company wants the figures on the home screen of its salesmen. */
import { bfrdSmartKpi, type SmartKpi, SmartKpiNumber } from '../../src/data/tables/dashboard.ts';
import { inLan, rows } from '../data.ts';
import { demo } from './demo.ts';

/** At a customer's only where that is said. */
export const indicator = (SmartKpiID: number, params: object, IsCustomerLevel: 0 | 1 = 0): SmartKpi => ({
  SmartKpiID,
  HHUserID: null,
  ParamJson: JSON.stringify(params),
  IsHidden: 0,
  IsCompanyLevel: 1,
  IsTravelingLevel: 1,
  IsCustomerLevel,
});

/**
 * The second argument is stored as JSON text and typed only as an object, so a misspelt key here
 * passes the type check. Credit aging alone passes the third argument and so has IsCustomerLevel
 * 1; the others keep the default 0. Its periods join without a gap, 8 after 7 and 31 after 30, so
 * moving a border means changing two numbers. The first gauge's DashboardKey is the OfDashboardKey
 * of the second.
 */
export default demo(() => [
  rows(bfrdSmartKpi, [
    indicator(SmartKpiNumber.CollectionPlan, { ShowKPIIfNoPendingInvoices: 0, NumberOfFractionDigits: 2 }),
    indicator(SmartKpiNumber.Coverage, {}),
    indicator(SmartKpiNumber.MTDSales, { IncludeTax: 1, NumberOfFractionDigits: 2 }),
    indicator(
      SmartKpiNumber.CreditAging,
      {
        AgingCalculation: 2,
        OverdueHidden: 0,
        NumberOfFractionDigits: 2,
        IntervalPeriod: [
          { FromDays: 0, ToDays: 7 },
          { FromDays: 8, ToDays: 30 },
          { FromDays: 31, ToDays: -1 },
        ],
      },
      1,
    ),
    indicator(SmartKpiNumber.ClientGauges, {
      Gauges: [
        {
          ...inLan('Name', ['Visits of the week', 'زيارات الأسبوع', 'Visites de la semaine']),
          DashboardKey: 'InRouteVisitedCustomersPerWeek',
          OfDashboardKey: 'InRouteCustomersPerWeek',
        },
        {
          ...inLan('Name', ['Visits with a sale', 'زيارات مع بيع', 'Visites avec vente']),
          DashboardKey: 'InRouteVisitedProductiveCustomersPerWeek',
          OfDashboardKey: 'InRouteVisitedCustomersPerWeek',
        },
      ],
    }),
  ]),
]);
