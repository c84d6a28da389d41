/** How many customers a salesman has visited in this month, and who of them has bought. */
import { getDateMonth } from '../../src/base/dates.ts';
import { VOUCHER } from '../demo/salesDays.ts';
import { operations } from '../operation.ts';
import { salesOf } from '../salesBook.ts';

/**
 * Counts a salesman's visits from the start of the month until now, by whether they were planned
 * and whether the customer bought. Visits and invoices meet in a key of customer and day, so a
 * visit is productive if an invoice has the same key.
 */
export default operations(({ now, records }) => ({
  GetMTDCoverageSummaryKPI: async (_, { id }) => {
    const period = { from: getDateMonth(now()), to: now() };
    const { planned, visits, vouchers } = salesOf(await records, id, period, now());
    // Two visits to a customer on one day share a key and count once; visits on three days count
    // as three.
    const dayOf = ({ CustomerID, date }: { CustomerID: number; date: string }) =>
      `${CustomerID} ${date.slice(0, 8)}`;
    const sold = new Set(vouchers.filter(({ type }) => type === VOUCHER.invoice).map(dayOf));
    // Without hasBought the productive visits are counted too, so count(true) is never less than
    // count(true, true).
    const count = (isPlanned: boolean, hasBought?: boolean) =>
      new Set(
        visits
          .filter((visit) => visit.isPlanned === isPlanned && (!hasBought || sold.has(dayOf(visit))))
          .map(dayOf),
      ).size;
    return {
      success: true,
      data: [
        {
          InRouteCustomersPerMonth: planned,
          InRouteVisitedCustomersPerMonth: count(true),
          OutRouteVisitedCustomersPerMonth: count(false),
          InRouteVisitedProductiveCustomersPerMonth: count(true, true),
          OutRouteVisitedProductiveCustomersPerMonth: count(false, true),
        },
      ],
    };
  },
}));
