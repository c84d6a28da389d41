/** What a salesman has sold, taken back, ordered and collected in this month, by the books of the company. */
import { sumOf } from '../../src/base/arrays.ts';
import { getDateMonth } from '../../src/base/dates.ts';
import { round } from '../../src/core/utils/numbers.ts';
import { VOUCHER } from '../demo/salesDays.ts';
import { operations } from '../operation.ts';
import { salesOf } from '../salesBook.ts';

export default operations(({ now, records }) => {
  /** A row for each kind of voucher; of one customer, if he is named. */
  const monthOf = async (ownerId: number, CustomerID?: number) => {
    const { vouchers } = salesOf(await records, ownerId, { from: getDateMonth(now()), to: now() }, now());
    return Object.values(VOUCHER).map((VoucherType) => {
      const found = vouchers.filter(
        (one) => one.type === VoucherType && (CustomerID === undefined || one.CustomerID === CustomerID),
      );
      return {
        VoucherType,
        VoucherCount: found.length,
        ValueWithoutTax: round(
          sumOf(found, ({ value }) => value),
          2,
        ),
        ValueWithTax: round(
          sumOf(found, ({ total }) => total),
          2,
        ),
        VouStatusID: 'A',
      };
    });
  };
  return {
    GetMTDSalesSummaryKPI: async (_, { id }) => ({ success: true, data: await monthOf(id) }),
    GetCustomerMTDSalesSummaryKPI: async ({ customerid }, { id }) => {
      const CustomerID = Number(customerid);
      return {
        success: true,
        data: (await monthOf(id, CustomerID)).map((row) => ({ ...row, CustomerID })),
      };
    },
  };
});
