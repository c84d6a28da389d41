/** What the company wants to be seen at a customer's, and by its merchandisers. */
import { bfrdSmartKpi, SmartKpiNumber } from '../../src/data/tables/dashboard.ts';
import { rows } from '../data.ts';
import { demo } from './demo.ts';
import { indicator } from './indicators.ts';

/** 1 for what his card lists of the last work at a customer. */
const lastWork = { LastVisit: 1, LastInvoice: 1, LastOrder: 1, LastReturn: 1, LastCollection: 1 };
const atCustomers = 1;

export default demo(() => [
  rows(bfrdSmartKpi, [
    indicator(SmartKpiNumber.LastSales, { ...lastWork, LastDistribution: 0 }, atCustomers),
    indicator(SmartKpiNumber.MerchLastSales, { ...lastWork, LastDistribution: 1 }, atCustomers),
    indicator(SmartKpiNumber.LoyaltyPoints, { NumberOfFractionDigits: 0 }, atCustomers),
    indicator(SmartKpiNumber.CustomerMTDSales, { IncludeTax: 1, NumberOfFractionDigits: 2 }, atCustomers),
    // Counted in the units in which shelves are filled.
    indicator(SmartKpiNumber.TopFilling, { CalculationUnits: 2 }, atCustomers),
    indicator(SmartKpiNumber.MerchCashOnHand, {
      LabelDescription1: 'Cash in hand',
      LabelDescription2: 'النقد معك',
      LabelDescription3: 'Espèces en main',
    }),
    indicator(SmartKpiNumber.SelfAssessment, {}),
    indicator(SmartKpiNumber.LastSync, {}, atCustomers),
  ]),
]);
