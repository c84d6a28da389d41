/** What the salesmen of a supervisor have to collect, less what they have collected by now. */
import type { Customer, InvoiceAging } from '../../src/data/tables/customers.ts';
import { tableOf } from '../data.ts';
import { team } from '../demo/approvals.ts';
import { owners } from '../demo/owners.ts';
import { operations } from '../operation.ts';

const SAMI = { id: owners.salesman.OwnerID, role: 'salesman' } as const;
const [OMAR, YOUSSEF] = [106, 107];

/** Sami may collect everywhere. His colleagues have some of his customers as well. */
const collectorsOf = (CustomerID: number): number[] => [
  SAMI.id,
  ...([[OMAR], [YOUSSEF], []][CustomerID % 7] ?? []),
];

export default operations(({ masterData }) => ({
  GetSupervisorDashboardCustomerCredit: async () => {
    const data = await masterData(SAMI);
    const customers = new Map(
      tableOf<Customer>(data, 'bfrdCustomer').map((customer) => [customer.CustomerID, customer]),
    );
    const invoices = tableOf<InvoiceAging>(data, 'bfrdInvoiceAging').flatMap(
      ({ InvoicePaidVal, InvoiceTotalVal, ...invoice }) => {
        const customer = customers.get(invoice.CustomerID);
        const RemainingVal = InvoiceTotalVal - InvoicePaidVal;
        return customer && RemainingVal > 0.001 ? [{ ...describe(customer), ...invoice, RemainingVal }] : [];
      },
    );
    const debtors = new Set(invoices.map(({ CustomerID }) => CustomerID));
    const forEach = <Row extends { CustomerID: number }>(row: Row) =>
      collectorsOf(row.CustomerID).map((OwnerID) => ({ ...row, OwnerID }));
    return {
      success: true,
      data: [owners.salesman, ...team].filter(({ OwnerID }) => [SAMI.id, OMAR, YOUSSEF].includes(OwnerID)),
      data1: [...debtors].flatMap((CustomerID) => forEach(describe(customers.get(CustomerID)!))),
      data2: invoices.flatMap(forEach),
    };
  },
}));

const describe = (customer: Customer) => ({
  CustomerID: customer.CustomerID,
  CustomerNumber: customer.CustomerNumber,
  CustomerDescLan1: customer.CustomerDescLan1,
  CustomerDescLan2: customer.CustomerDescLan2,
  CustomerDescLan3: customer.CustomerDescLan3,
  InTodayRoute: customer.InTodayRoute,
});
