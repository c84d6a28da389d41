/** What a voucher has to know of its customer besides his goods and prices: what he owes, where he receives, and how he buys. */
import type { App } from '../../../app.ts';
import { toTolkaString } from '../../../base/dates.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import type { ShippingAddress } from '../../../data/tables/customerItems.ts';
import { type Customer, type InvoiceAging, LEFT_TO_PAY } from '../../../data/tables/customers.ts';
import type { LineOfBusiness } from '../../../data/tables/owner.ts';
import { readLastNumber } from '../distribution/storedDistribution.ts';
import type { VoucherKind } from '../kinds.ts';
import { type ReturnRecord, readReturnRecord } from '../returns/returnLimits.ts';
import { type SaleType, saleTypes } from '../saleTypes.ts';
import { codesOfKind } from '../save/voucherDocuments.ts';

type LineOfTrade = Pick<LineOfBusiness, 'LOBID' | `LOBDescLan${1 | 2 | 3 | 4}` | 'LOBOrder'>;

export interface CustomerContext {
  /** Invoices that he has not paid, the oldest first; those that he should have paid by now; and how many he may have. */
  open: readonly InvoiceAging[];
  overdue: readonly InvoiceAging[];
  mostOpen: number | null;
  addresses: readonly ShippingAddress[];
  linesOfBusiness: readonly LineOfTrade[];
  /** What the salesman has taken back so far, and how much he may; only where goods come back. */
  returnRecord: ReturnRecord | undefined;
  /** How the salesman may sell. */
  saleTypes: readonly SaleType[];
  /** The number under which his shop was looked at last, as long as that can be corrected. */
  lastFound: string | undefined;
}

/** A thousandth and less is a trace of rounding. */
const OPEN = sql<InvoiceAging, [customerId: number]>`
  SELECT * FROM bfrdInvoiceAging
  WHERE CustomerID = ? AND ${LEFT_TO_PAY} > 0.001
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
  { CustomerID, CustomerOutstandingInvoice: mostOpen }: Customer,
  kind: VoucherKind,
  isBegun: boolean,
): Promise<CustomerContext> {
  const [open, addresses, linesOfBusiness] = await Promise.all([
    tx.getData(OPEN, CustomerID),
    tx.getData(ADDRESSES, CustomerID),
    tx.getData(LINES_OF_BUSINESS, CustomerID),
  ]);
  const now = toTolkaString(core.getDate());
  const overdue = open.filter(({ InvoiceDueDate }) => InvoiceDueDate <= now);
  const allowed: SaleType[] = [];
  for (const { type, code } of saleTypes) {
    if (await tolka.hasRight(tx, { makes: [code] }, isBegun)) allowed.push(type);
  }
  const returnRecord = kind.parts.includes('Return') ? await readReturnRecord(tx) : undefined;
  const mayCorrect = kind.isInShop && (await tolka.hasRight(tx, { changes: codesOfKind(kind) }, isBegun));
  const lastFound = mayCorrect ? await readLastNumber(tx, CustomerID, kind) : undefined;
  return { returnRecord, open, overdue, mostOpen, addresses, lastFound, linesOfBusiness, saleTypes: allowed };
}
