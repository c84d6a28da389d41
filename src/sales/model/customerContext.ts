/** What a voucher has to know of its customer besides his goods and prices: what he owes, where he receives, and how he buys. */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/types.ts';
import { sql } from '../../data/sql.ts';
import type { ShippingAddress } from '../../data/tables/customerItems.ts';
import type { InvoiceAging } from '../../data/tables/customers.ts';
import type { LineOfBusiness } from '../../data/tables/owner.ts';
import type { Header } from './header.ts';
import { invoiceCodes } from './save/documents.ts';

type InvoiceType = Header['invoiceType'];
type LineOfTrade = Pick<LineOfBusiness, 'LOBID' | `LOBDescLan${1 | 2 | 3 | 4}` | 'LOBOrder'>;

export interface CustomerContext {
  /** Invoices that he should have paid by now, the oldest first. */
  overdue: readonly InvoiceAging[];
  addresses: readonly ShippingAddress[];
  linesOfBusiness: readonly LineOfTrade[];
  /** How the salesman may sell. */
  invoiceTypes: readonly InvoiceType[];
}

/** A thousandth and less is a trace of rounding. */
const OVERDUE = sql<InvoiceAging, [customerId: number, now: string]>`
  SELECT * FROM bfrdInvoiceAging
  WHERE CustomerID = ? AND InvoiceTotalVal - InvoicePaidVal - NewPaymentVal > 0.001 AND InvoiceDueDate <= ?
  ORDER BY InvoiceDueDate, Id`;

const ADDRESSES = sql<ShippingAddress, [customerId: number]>`
  SELECT * FROM bfrdCustomerShippingAddress WHERE CustomerID = ? ORDER BY Id`;

const LINES_OF_BUSINESS = sql<LineOfTrade, [customerId: number]>`
  SELECT l.LOBID, l.LOBDescLan1, l.LOBDescLan2, l.LOBDescLan3, l.LOBDescLan4, l.LOBOrder
  FROM bfrdCustomerLineOfBusiness c JOIN bfrdLineOfBusiness l ON l.LOBID = c.LOBID
  WHERE c.CustomerID = ? AND l.isActive = 1 ORDER BY l.LOBOrder`;

export async function readContext(
  { core, tolka }: App,
  tx: Transaction,
  customerId: number,
): Promise<CustomerContext> {
  const [overdue, addresses, linesOfBusiness] = await Promise.all([
    tx.getData(OVERDUE, customerId, toTolkaString(core.getDate())),
    tx.getData(ADDRESSES, customerId),
    tx.getData(LINES_OF_BUSINESS, customerId),
  ]);
  const invoiceTypes: InvoiceType[] = [];
  for (const type of Object.keys(invoiceCodes) as InvoiceType[]) {
    const isAllowed = await tolka.havePrivilegeVou(tx, invoiceCodes[type], tolka.VouPrivilegNew);
    if (isAllowed) invoiceTypes.push(type);
  }
  return { overdue, addresses, linesOfBusiness, invoiceTypes };
}
