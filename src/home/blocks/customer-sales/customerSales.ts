/** What the visited customer has bought, today and this month. */
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { SALES } from '../HomeBlock.ts';
import { salesBlock } from '../sales/salesBlock.ts';

export default salesBlock({
  name: 'customer-sales',
  apps: [...SALES, 'KySupervisor'],
  levels: [JourneyLevel.Customer],
  kpi: SmartKpiNumber.CustomerMTDSales,
  // Narrows the sales to one customer. Taken from the controller when called, so it follows the
  // visit, and is undefined while nobody is visited.
  customerId: ({ visited }) => visited?.CustomerID,
  keys: { day: 'today', month: 'MTD', refresh: 'getData' },
});
