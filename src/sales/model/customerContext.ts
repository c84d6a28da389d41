/** What a voucher has to know of its customer besides his goods and prices: what he owes, where he receives, and how he buys. */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { toTolkaString } from '../../base/dates.ts';
import { messages } from '../../base/translations.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { ShippingAddress } from '../../data/tables/customerItems.ts';
import { type Customer, LEFT_TO_PAY, type OutstandingInvoice } from '../../data/tables/customers.ts';
import { type LineOfTrade, readLinesOfBusiness } from '../../documents/lineOfBusiness.ts';
import type { Check } from '../../ui/asking/agree.ts';
import { type ReturnRecord, readReturnRecord } from './returns/returnRecord.ts';
import { type SaleType, saleTypes } from './saleTypes.ts';
import { codesOfKind } from './save/voucherDocuments.ts';
import { readLastNumber } from './sources/foundBefore.ts';
import type { Terms } from './terms.ts';
import type { VoucherKind } from './voucherKinds.ts';

export interface CustomerContext {
  /** Invoices that he has not paid, the oldest first; those that he should have paid by now; and how many he may have. */
  open: readonly OutstandingInvoice[];
  overdue: readonly OutstandingInvoice[];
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

const OPEN = sql<OutstandingInvoice, [customerId: number]>`
  SELECT *, ${LEFT_TO_PAY} AS RemainingVal FROM bfrdInvoiceAging
  WHERE CustomerID = ? AND ${LEFT_TO_PAY} > 0
  ORDER BY InvoiceDueDate, Id`;

const ADDRESSES = sql<ShippingAddress, [customerId: number]>`
  SELECT * FROM bfrdCustomerShippingAddress WHERE CustomerID = ? ORDER BY Id`;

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
    readLinesOfBusiness(tx, CustomerID),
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

// Buying on credit ----------------------------------------------------------------------------------------------------

messages({
  ExceedCustomerCreditDue: [
    'The customer has to pay {0} first',
    'على العميل سداد {0} أولًا',
    "Le client doit d'abord payer {0}",
  ],
  'ExceedCustomerCreditDue.more': [
    'You can still sell to him for cash.',
    'يمكنك البيع له نقدًا.',
    'Vous pouvez encore lui vendre au comptant.',
  ],
});

export interface CreditSale {
  app: App;
  context: CustomerContext;
}

/** Without the setting, or with this value and above, invoices are not counted. */
const NOT_COUNTED = 2;

const hasFewInvoices: Check<CreditSale> = ({ app, context: { open, mostOpen } }) => {
  const isCounted = app.tolka.getSetting('AllowExceedOutStandingCountLimit', NOT_COUNTED) < NOT_COUNTED;
  if (!isCounted || !mostOpen || open.length < mostOpen) return undefined;
  return {
    message: 'EXDOUTSTANDINV',
    params: [open.length, mostOpen],
    approval: 'EXDOUTSTANDINV',
    covers: { invoices: open.length },
  };
};

const REFUSED = 0;

const hasPaid: Check<CreditSale> = ({ app: { tolka, utils }, context: { overdue } }) => {
  if (tolka.getSetting('AllowExceedCustomerCreditDue', 1) !== REFUSED) return undefined;
  const due = utils.toMoney(sumOf(overdue, ({ RemainingVal }) => RemainingVal));
  return due > tolka.getSetting('DuePaymentAllowanceAmount', 0)
    ? { message: 'ExceedCustomerCreditDue', params: [utils.moneyText(due)] }
    : undefined;
};

/** What keeps a customer from buying on credit: asked when the sale is switched to it, and before each summary. */
export const creditChecks = [hasFewInvoices, hasPaid] as const;

// Where the goods go --------------------------------------------------------------------------------------------------

/**
 * The values of `mustFillShippingAddressInInvoice`, for invoices from the van and for those from the warehouse. The odd ones also
 * turn away a customer who has no address.
 */
const VAN = { needed: [3, 7], chosen: [3, 4, 7, 8] };
const ONLINE = { needed: [5, 7], chosen: [5, 6, 7, 8] };
/** The values of `MustFillShippingAddress`, for orders. */
const Order = { needed: [1, 4], hidden: 2, onlyOne: 4 };

type Sale = Pick<Terms, 'AllowOnlineInvoice'>;
const modeOf = ({ tolka }: App): number => tolka.getSetting('mustFillShippingAddressInInvoice', 0);

/** Whether the customer must have an address for the goods. */
export const needsAddress = (app: App, kind: VoucherKind, { AllowOnlineInvoice }: Sale): boolean =>
  kind.needsAddress && (AllowOnlineInvoice ? ONLINE : VAN).needed.includes(modeOf(app));

/** Whether the only address of a customer is taken without a question. */
export const choosesAddress = (app: App, kind: VoucherKind, { AllowOnlineInvoice }: Sale): boolean =>
  (kind.goesToAddress && (AllowOnlineInvoice ? ONLINE : VAN).chosen.includes(modeOf(app))) ||
  (kind.isOrder && app.tolka.getSetting('MustFillShippingAddress', 0) === Order.onlyOne);

/** Whether somebody has to choose one, where there are any. */
export const mustHaveAddress = (app: App, kind: VoucherKind, { AllowOnlineInvoice }: Sale): boolean =>
  (kind.goesToAddress && (AllowOnlineInvoice ? ONLINE : VAN).chosen.includes(modeOf(app))) ||
  (kind.isOrder && Order.needed.includes(app.tolka.getSetting('MustFillShippingAddress', 0)));

/** Whether an address can be chosen at all. Returns go to the van. */
export const showsAddress = (app: App, kind: VoucherKind, addresses: readonly unknown[]): boolean =>
  addresses.length > 0 &&
  kind.parts[0] !== 'Return' &&
  !(kind.isOrder && app.tolka.getSetting('MustFillShippingAddress', 0) === Order.hidden);
