/** Customers who were added on this device, until the company knows them. */
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { isOwn } from '../../data/sync/upload/queries.ts';
import type { ChangedCustomer, PreparedCustomer } from '../../data/tables/customerChanges.ts';
import { customerMaster } from '../../data/tables/customerMaster.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { Route } from '../../data/tables/route.ts';

/** What is assumed of a customer of whom only his record is known: he owes nothing, and the usual taxes apply. */
export const newcomer = {
  CustomerRefNo: null,
  CustomerBalance: 0,
  OutstandingOrdersValue: 0,
  TodayOutstandingOrdersValue: 0,
  ConsiderInSalesmanCreditLimit: 0,
  CustomerSalesDirectionID: 1,
  TaxExciseApplicable: 1,
  TaxExciseBonusPaidByCustomer: 0,
  TaxBonusApplicable: 0,
  TaxFreeInvoiceApplicable: 0,
  TaxFreeInvoicePaidByCustomer: 0,
  StampTaxApplicable: 0,
  StampTaxVal: 0,
  InTodayRoute: 0,
  IsVisited: 0,
  CustomerSequence: 0,
  IsOrderDelivery: 0,
  IsGiftOrderDelivery: 0,
  PendingReturnRequestCount: 0,
  IsConfirmed: 0,
  IsStandby: 0,
} as const satisfies Partial<Customer>;

/** The part of a customer's record that salesmen fill in. */
export type CustomerRecord = Pick<Customer, keyof typeof customerMaster>;

const recordOf = (customer: CustomerRecord): CustomerRecord =>
  Object.fromEntries(
    Object.keys(customerMaster).map((name) => [name, customer[name as keyof CustomerRecord]]),
  ) as unknown as CustomerRecord;

export const newCustomer = (
  record: CustomerRecord,
  { CustomerNumber, CustomerNumberInt }: Pick<PreparedCustomer, 'CustomerNumber' | 'CustomerNumberInt'>,
) => ({ ...newcomer, CustomerNumber, CustomerNumberInt, ...recordOf(record) }) as Customer;

/** A route and the day on which a customer is visited there. */
type GivenRoute = Pick<ChangedCustomer, 'RouteID' | '_RouteDate'>;

const GIVEN_ROUTE = sql<GivenRoute, [customerId: number]>`
  SELECT RouteID, _RouteDate FROM bfruCustomerNew WHERE CustomerID = ? AND _RouteDate IS NOT NULL`;

/**
 * The route of a customer. Who was put on one here stays there, however often he is corrected; others belong to the journey.
 */
export const routeOf = async (tx: Transaction, customerId: number): Promise<GivenRoute> =>
  (await tx.getRecord(GIVEN_ROUTE, customerId)) ?? {
    RouteID: Number(tx.getSetting('RouteID') ?? 0),
    _RouteDate: null,
  };

/** A new or corrected record on its way to the company. */
export const changedRecord = (
  customer: CustomerRecord & Pick<Customer, 'CustomerNumber' | 'IsConfirmed'>,
  route: GivenRoute,
  CustomerUsageDate: string,
): ChangedCustomer => ({
  ...recordOf(customer),
  ...route,
  CustomerUsageDate,
  _CustomerNumber: customer.IsConfirmed ? null : customer.CustomerNumber,
});

const UNKNOWN = sql<ChangedCustomer>`
  SELECT * FROM bfruCustomerNew n WHERE _CustomerNumber IS NOT NULL AND ${isOwn('n.')}
    AND NOT EXISTS (SELECT 1 FROM bfrdCustomer c WHERE c.CustomerID = n.CustomerID)
    AND NOT EXISTS (SELECT 1 FROM bfrdCustomerInactive i WHERE i.CustomerID = n.CustomerID)`;

const CORRECTED = sql<ChangedCustomer>`
  SELECT n.* FROM bfruCustomerNew n JOIN bfrdCustomer c ON c.CustomerID = n.CustomerID WHERE n._IsUploaded IS NOT 1`;

/**
 * The places on a route that the company does not know: of customers whom it has not confirmed, or of whose record it has not
 * heard. Its plan has the name of the route.
 */
const UNPLANNED = sql<Route>`
  SELECT n.RouteID, n._RouteDate AS RouteDate, n.CustomerID, 0 AS CustomerSequence,
    r.RouteDescLan1, r.RouteDescLan2, r.RouteDescLan3, r.RouteDescLan4
  FROM bfruCustomerNew n
  LEFT JOIN bfrdRoute r ON r.Id = (SELECT min(Id) FROM bfrdRoute WHERE RouteID = n.RouteID)
  WHERE n._RouteDate IS NOT NULL AND ${isOwn('n.')} AND NOT EXISTS (SELECT 1 FROM bfrdRoute p WHERE p.CustomerID = n.CustomerID)
    AND (n._IsUploaded IS NOT 1
      OR NOT EXISTS (SELECT 1 FROM bfrdCustomer c WHERE c.CustomerID = n.CustomerID AND c.IsConfirmed = 1))`;

/** The part of a record that was filled in. What was left open in it the company knows better. */
const toldOf = (record: ChangedCustomer) =>
  Object.fromEntries(Object.entries(recordOf(record)).filter(([, value]) => value !== null && value !== ''));

/**
 * Makes up for what a download does not know yet: whom the company has not taken up stays a customer here, with all that was
 * done with him, and what was corrected of others holds. The records that it had prepared for such customers are used up, also
 * when it still sends them.
 */
export async function keepNewCustomers(tx: Transaction, today: number): Promise<void> {
  await tx.insertData({ bfrdRoute: await tx.getData(UNPLANNED) });
  const customers = (await tx.getData(UNKNOWN)).map((record): Customer => {
    const CustomerNumber = record._CustomerNumber ?? '';
    const InTodayRoute = record._RouteDate === today ? 1 : 0;
    const prepared = { CustomerNumber, CustomerNumberInt: Number(CustomerNumber) || 0 };
    return { ...newCustomer(record, prepared), InTodayRoute };
  });
  await tx.updateData({
    bfrdCustomer: (await tx.getData(CORRECTED)).map((record) => ({
      pk: { CustomerID: record.CustomerID },
      dt: toldOf(record),
    })),
  });
  await tx.insertData({ bfrdCustomer: customers });
  await tx.executeSql(
    'DELETE FROM bfrdCustomerNew WHERE CustomerID IN (SELECT CustomerID FROM bfruCustomerNew)',
  );
}
