/** What the salesmen of a supervisor have to collect, less what they have collected by now. */
import { grouped, sumOf } from '../../src/base/arrays.ts';
import { toDateTolkaString } from '../../src/base/dates.ts';
import { round } from '../../src/core/utils/numbers.ts';
import type { Customer, InvoiceAging } from '../../src/data/tables/customers.ts';
import { tableOf } from '../data.ts';
import { owners, salesmen, staff } from '../demo/owners.ts';
import { operations } from '../operation.ts';

const SAMI = { id: owners.salesman.OwnerID, role: 'salesman' } as const;
const [OMAR, YOUSSEF] = [staff.omar.OwnerID, staff.youssef.OwnerID];

/** Sami may collect everywhere. His colleagues have some of his customers as well. */
const collectorsOf = (CustomerID: number): number[] => [
  SAMI.id,
  ...([[OMAR], [YOUSSEF], []][CustomerID % 7] ?? []),
];

/**
 * The plan starts from Sami's master data, so only his customers can appear in it, for his
 * colleagues too.
 */
export default operations(({ masterData, now }) => ({
  GetSupervisorDashboardCustomerCredit: async () => {
    const data = await masterData(SAMI);
    const customers = new Map(
      tableOf<Customer>(data, 'bfrdCustomer').map((customer) => [customer.CustomerID, customer]),
    );
    // Drops invoices whose customer is not in the data and those with no more than 0.001 left: 100
    // less 99.9995 counts as paid. The invoice's own columns are spread after the customer's and
    // win where names agree.
    const invoices = tableOf<InvoiceAging>(data, 'bfrdInvoiceAging').flatMap(
      ({ InvoicePaidVal, InvoiceTotalVal, ...invoice }) => {
        const customer = customers.get(invoice.CustomerID);
        const RemainingVal = InvoiceTotalVal - InvoicePaidVal;
        return customer && RemainingVal > 0.001 ? [{ ...describe(customer), ...invoice, RemainingVal }] : [];
      },
    );
    // Due dates are compared with this as text, and strictly, so an invoice becomes overdue only
    // after its day.
    const today = toDateTolkaString(now());
    const open = grouped(invoices, ({ CustomerID }) => CustomerID);
    const owedBy = (customer: Customer) => {
      const own = open.get(customer.CustomerID) ?? [];
      const sum = (of: typeof own) =>
        round(
          sumOf(of, ({ RemainingVal }) => RemainingVal),
          6,
        );
      return {
        CustomerCreditLimit: customer.CustomerCreditLimit,
        CustomerOutstandingInvoice: sum(own),
        CustomerOverdueInovice: sum(own.filter(({ InvoiceDueDate }) => InvoiceDueDate < today)),
      };
    };
    const debtors = [...customers.values()].filter((one) => owedBy(one).CustomerOutstandingInvoice > 0);
    // Repeats a row for each collector. Customer 14 (14 % 7 = 0) gets rows for Sami and Omar, 15
    // for Sami and Youssef, 16 for Sami alone, as do remainders 3 to 6. Adding up the rows of all
    // owners therefore counts shared debts twice.
    const forEach = <Row extends { CustomerID: number }>(row: Row) =>
      collectorsOf(row.CustomerID).map((OwnerID) => ({ ...row, OwnerID }));
    return {
      success: true,
      data: salesmen,
      data1: debtors.flatMap((one) => forEach({ ...describe(one), ...owedBy(one) })),
      data2: invoices.flatMap(forEach),
    };
  },
}));

/**
 * Defined after its use, which works because it is called only when a request comes, after the
 * module has loaded.
 */
const describe = (customer: Customer) => ({
  CustomerID: customer.CustomerID,
  CustomerNumber: customer.CustomerNumber,
  CustomerDescLan1: customer.CustomerDescLan1,
  CustomerDescLan2: customer.CustomerDescLan2,
  CustomerDescLan3: customer.CustomerDescLan3,
  InTodayRoute: customer.InTodayRoute,
});
