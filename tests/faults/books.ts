/**
 * The books of a salesman, added up from his documents alone. At every moment the device has to come to the same: what is in his van
 * and in his hand, what the customer has had, has paid, owes and has paid in advance, and what is left of his points, gifts, coupons,
 * promotions and discounts.
 */
import type { Company } from '../../sandbox/company.ts';
import { owners, type Role } from '../../sandbox/demo/owners.ts';
import { STORE } from '../../sandbox/demo/stores.ts';
import type { App } from '../../src/app.ts';
import { exact } from '../../src/core/utils/numbers.ts';
import { type DeviceRow, nameOfRow, type TableRow } from '../../src/data/sync/upload/deviceRows.ts';
import { PreparedKind } from '../../src/data/tables/preparedLoads.ts';
import { documentsAtCompany, documentsOnDevice, isEInvoice, isOf } from './documents.ts';
import { EARLIER_INVOICE, GIFT_ITEM, START, STOCK_PRICE } from './smallCompany.ts';

const CASH = 1;
const CHEQUE = 2;
const COLLEAGUE = owners.colleague.OwnerID;
const ADVANCE_NOTE = 69;
/** Kept by the company from before: nobody receives anything. */
const CUSTOMER_BALANCE = 31;
/** Money off an invoice: no goods have come back. */
const DISCOUNT_NOTE = 80;
const UNLOAD_REQUEST = 78;

/** What is set aside for a colleague who has not answered is in no document yet. */
const setAside = (column: string): string =>
  `(SELECT TOTAL(Amount) FROM sysPosting WHERE SourceTable = 'sysCashOffer' AND ColumnName = '${column}')`;

/** Each is a sum over tables of the company, with what was done here since they came. */
const ON_DEVICE = {
  cash: `SELECT TOTAL(TotalCashValue) - ${setAside('TotalCashValue')} FROM bfrdRemainingCashSettlement`,
  cheques: `SELECT TOTAL(TotalChecksValue) - ${setAside('TotalChecksValue')} FROM bfrdRemainingCashSettlement`,
  held: `SELECT TOTAL(TotalCurrencyValue) - ${setAside('TotalCurrencyValue')} FROM bfrdCashSettlementVouchers
    WHERE VoucherNumber NOT IN (SELECT OfferID FROM sysCashOffer)`,
  van: 'SELECT TOTAL(OwnerItemQty) FROM bfrdOwnerItemQty',
  owed: 'SELECT TOTAL(InvoiceTotalVal - InvoicePaidVal - NewPaymentVal) FROM bfrdInvoiceAging',
  balance: 'SELECT TOTAL(CustomerBalance) FROM bfrdCustomer',
  owedInCash: `SELECT TOTAL(InvoiceTotalVal - InvoicePaidVal - NewPaymentVal) FROM bfrdInvoiceAging WHERE InvoiceType = 4`,
  unpaidInCash: 'SELECT TOTAL(OwnerUnpaidInvoicesValue) FROM bfrdOwner',
  inAdvance: 'SELECT TOTAL(AdvanceNoteRemainingVal) FROM bfrdAdvanceNote',
  least: `SELECT MIN(v) FROM (SELECT InvoiceTotalVal - InvoicePaidVal - NewPaymentVal AS v FROM bfrdInvoiceAging
    UNION SELECT AdvanceNoteRemainingVal FROM bfrdAdvanceNote UNION SELECT 0)`,
  points: 'SELECT TOTAL(PointQty) FROM bfrdLoyaltyProgramCustomerPointBalance',
  gifts: 'SELECT TOTAL(ItemIssuedGiftQuantity) FROM bfrdCustomerGiftItemLimits',
  coupons: 'SELECT TOTAL(NoOfRedeemedCoupons) FROM bfrdCustomerUser',
  askedBack: `SELECT TOTAL(ItemCreditNoteRequestVal) FROM bfrdInvoiceCreditNoteRequestHistory WHERE InvoiceID = ${EARLIER_INVOICE}`,
  discounts: 'SELECT TOTAL(IssuedDiscount) FROM bfrdSpecialDiscountInvoiceBudgetDef',
  promotedGoods: 'SELECT TOTAL(TotalBonusQty) FROM bfrdProOwnerIssuedBonus',
  promotedValue: 'SELECT TOTAL(TotalValue) FROM bfrdProCustomerIssuedBonus',
  promotions: 'SELECT TOTAL(ProExecutionCount) FROM bfrdPromotionExecutionCount',
  requested: 'SELECT TOTAL(OwnerPendingSRVal) FROM bfrdOwner',
  toFetch: 'SELECT TOTAL(PendingUnloadSRCount) FROM bfrdOwner',
  soldToday: "SELECT TOTAL(DashboardValue) FROM bfrdDashboard WHERE DashboardKey = 'TodayTotalNetSales'",
};
export type Books = Record<keyof typeof ON_DEVICE, number>;

/** Of the simulated company, unless they are named: a company may have had others before its first document. */
const FIRST: Partial<Books> = {
  van: START.couponGoods + START.earnedGoods + START.goodsToFetch,
  points: START.points,
  coupons: START.coupons,
  discounts: START.discounts,
};

export async function checkBooks(
  app: App,
  company: Company,
  before: Partial<Books> = FIRST,
  person: Role = 'salesman',
  /** What begins anew while it is looked at, such as the day. */
  without: readonly (keyof Books)[] = [],
): Promise<void> {
  const now = await readBooks(app);
  const changeOf = (what: keyof Books): number => exact(now[what] - (before[what] ?? 0));
  const { cancelled, valid } = split(await documentsOf(app, company, person));
  const documents = addedUp(valid);
  const expected: Partial<Books> = {
    ...documents,
    // What he has had he has paid, or owes.
    owed: exact(documents.owed + changeOf('inAdvance') + paidInVain(valid, cancelled)),
    balance: changeOf('owed'),
    unpaidInCash: changeOf('owedInCash'),
  };
  for (const what of without) delete expected[what];
  for (const [what, value] of Object.entries(expected)) {
    const known = changeOf(what as keyof Books);
    if (Math.abs(known - value) > 0.001)
      throw new Error(`The device has ${known} as ${what}, but its documents come to ${value}`);
  }
  if (now.least < -0.001 && !without.includes('least'))
    throw new Error(`More was paid than owed, or spent than there was: ${now.least}`);
}

/** Sums hide what is on the wrong one: of each item what is in the van, and of each customer what he owes and has in advance. */
const EACH = `SELECT 'item ' || ItemID AS name, TOTAL(OwnerItemQty) AS value FROM bfrdOwnerItemQty GROUP BY ItemID
  UNION ALL SELECT 'customer ' || CustomerID, TOTAL(value) FROM (
    SELECT CustomerID, InvoiceTotalVal - InvoicePaidVal - NewPaymentVal AS value FROM bfrdInvoiceAging
    UNION ALL SELECT CustomerID, -AdvanceNoteRemainingVal FROM bfrdAdvanceNote) GROUP BY CustomerID`;

export type Each = ReadonlyMap<string, number>;

export const readEach = async ({ data }: App): Promise<Each> =>
  new Map(
    (await data.transaction((tx) => tx.getData<{ name: string; value: number }, []>({ text: EACH }))).map(
      ({ name, value }) => [name, value],
    ),
  );

export async function checkEach(app: App, company: Company, before: Each, person: Role): Promise<void> {
  const now = await readEach(app);
  const documents = await documentsOf(app, company, person);
  const { valid } = split(documents);
  for (const name of new Set([...before.keys(), ...now.keys()])) {
    const [kind, id] = name.split(' ');
    const known = exact((now.get(name) ?? 0) - (before.get(name) ?? 0));
    const isOfItem = ({ ItemID }: DeviceRow) => ItemID === undefined || ItemID === Number(id);
    const isOfCustomer = ({ row }: TableRow) => row.CustomerID === Number(id);
    const own = () => split(documents.filter((rows) => rows.some(isOfCustomer)));
    const value = kind === 'item' ? addedUp((table) => valid(table).filter(isOfItem)).van : owedAfter(own());
    if (Math.abs(known - value) > 0.001)
      throw new Error(`The device has ${known} more for ${name}, but its documents come to ${value}`);
  }
}

const owedAfter = ({ cancelled, valid }: Documents): number =>
  exact(addedUp(valid).owed + paidInVain(valid, cancelled));

type RowsOf = (name: string) => DeviceRow[];
interface Documents {
  valid: RowsOf;
  cancelled: RowsOf;
}

/** The device has the last word about what the company may not have heard of. It may have been somebody else's before. */
async function documentsOf(app: App, company: Company, person: Role): Promise<TableRow[][]> {
  // Of what was made on another phone the device has the e-invoice alone, to go on with their chain.
  const onDevice = [...(await documentsOnDevice(app, isOf(person)))].filter(
    ([, rows]) => !rows.every((row) => isEInvoice(row)),
  );
  const atCompany = await documentsAtCompany(company, [person]);
  const known = onDevice.map(([name, rows]): [string, TableRow[]] => [
    name,
    whole(rows, atCompany.get(name)),
  ]);
  const services = new Set(
    (await app.data.transaction((tx) => tx.getData<{ ItemID: number }, []>(SERVICES))).map(
      ({ ItemID }) => ItemID,
    ),
  );
  const isWork = ({ table, row }: TableRow) =>
    table === 'bfruInvoiceDetail' && services.has(Number(row.ItemID));
  return [...new Map([...atCompany, ...known]).values()].map((rows) => rows.filter((row) => !isWork(row)));
}

/** What is sold, and was in no van. */
const SERVICES = { text: 'SELECT ItemID FROM bfrdItem WHERE ItemIsService = 1' };

function split(all: readonly TableRow[][]): Documents {
  const of =
    (documents: readonly TableRow[][]): RowsOf =>
    (name) =>
      documents
        .flat()
        .filter(({ table }) => table === name)
        .map(({ row }) => row);
  return {
    valid: of(all.filter((rows) => !rows.some(isCancelled))),
    cancelled: of(all.filter((rows) => rows.some(isCancelled))),
  };
}

/** Documents leave the device after some days. What was added to one later, such as its points as it was cancelled, does so later. */
function whole(rows: TableRow[], atCompany: readonly TableRow[] = []): TableRow[] {
  const isHeader = ({ table }: TableRow) => table.includes('Header');
  if (rows.some(isHeader) || !atCompany.some(isHeader)) return rows;
  const names = new Set(rows.map(nameOfRow));
  return [...atCompany.filter((row) => !names.has(nameOfRow(row))), ...rows];
}

/** The company may have cancelled a sale before the device has heard its answer, and before others have paid for it or with it. */
function paidInVain(valid: RowsOf, cancelled: RowsOf): number {
  const numbers = new Set(
    [...cancelled('bfruInvoiceHeader'), ...cancelled('bfruAdvanceNoteHeader')].map(
      (row) => row.InvoiceNumber ?? row.AdvanceNoteNumber,
    ),
  );
  const paid = valid('bfruReceiptInvoice').filter(({ InvoiceNumber }) => numbers.has(InvoiceNumber!));
  const spent = valid('bfruReceiptDetail').filter(({ PaymentNumber }) => numbers.has(PaymentNumber!));
  return (
    paid.reduce((sum, row) => sum + Number(row.InvoiceTotalPaidVal), 0) -
    spent.reduce((sum, row) => sum + Number(row.PaymentVal), 0)
  );
}

const isCancelled = ({ table, row }: TableRow): boolean =>
  /^bfru((Invoice|Return|Receipt|Order|AdvanceNote)Header|CreditNoteRequest)$/.test(table) &&
  row[table.replace(/^bfru(\w+?)(Header)?$/, '$1StatusID')] === 'C';

function addedUp(rowsOf: RowsOf) {
  const sum = (all: readonly DeviceRow[], ...columns: string[]) =>
    exact(
      all.reduce((total, row) => total + columns.reduce((of, name) => of + Number(row[name] ?? 0), 0), 0),
    );
  const payments = rowsOf('bfruReceiptDetail');
  const inAdvance = rowsOf('bfruAdvanceNoteDetail');
  const paidBy = (type: number) =>
    [...payments, ...inAdvance].filter(({ PaymentType }) => PaymentType === type);
  // A payment whose receipt was cancelled is gone with that.
  const receipts = new Set(
    [...payments, ...inAdvance].map((row) => String(row.ReceiptNumber ?? row.AdvanceNoteNumber)),
  );
  const transfers = rowsOf('bfruCashTransferDetail').filter((row) => row.CashTransferStatusID === 'A');
  const isTaken = (row: DeviceRow) => row.TransferorOwnerID === COLLEAGUE;
  for (const { CashTransferNumber } of transfers.filter(isTaken)) receipts.add(String(CashTransferNumber));
  const handedIn = [
    ...rowsOf('bfruCashHandInDetail'),
    ...transfers
      .filter((row) => !isTaken(row))
      .map((row): DeviceRow => ({ ...row, VoucherNumber: row.DocumentNumber! })),
  ].filter((row) => row.PaymentType === CASH || receipts.has(String(row.VoucherNumber)));
  const takenBy = (type?: number) =>
    sum(
      transfers.filter((row) => isTaken(row) && (type === undefined || row.PaymentType === type)),
      'PaymentValue',
    );
  const handedInBy = (type: number) =>
    sum(
      handedIn.filter(({ PaymentType }) => PaymentType === type),
      'PaymentValue',
    );
  const collected = new Set(
    rowsOf('bfruReceiptHeader')
      .filter(({ DocumentNumber }) => !DocumentNumber)
      .map(({ ReceiptNumber }) => ReceiptNumber),
  );
  const forgiven = rowsOf('bfruReceiptInvoice').filter(({ ReceiptNumber }) => collected.has(ReceiptNumber));
  const money = exact(
    sum(payments, 'PaymentVal') -
      sum(paidBy(ADVANCE_NOTE), 'PaymentVal') +
      sum(inAdvance, 'PaymentVal') +
      sum(rowsOf('bfruReceiptInvoice'), 'InvoicePaymentAllowance') +
      sum(forgiven, 'InvoiceCustomAllowance'),
  );
  const sold = rowsOf('bfruInvoiceDetail');
  const goods = exact(
    sum(rowsOf('bfruInvoiceHeader'), 'InvoiceTotalVal') - sum(rowsOf('bfruReturnHeader'), 'ReturnTotalVal'),
  );
  const discounts = rowsOf('bfruReturnHeader').filter(({ ReturnType }) => ReturnType === DISCOUNT_NOTE);
  const promoted = rowsOf('bfruProOutput').filter((row) => row.IsIssued && row.DocumentStatusID === 'A');
  const given = new Set(promoted.map((row) => `${row.DocumentTypeID} ${row.DocumentNumber} ${row.ProID}`));
  const toLoad = rowsOf('bfruSRDetail').filter(({ SRType }) => SRType !== UNLOAD_REQUEST);
  // Drafts have moved nothing. Those that were made along with an invoice count with its goods.
  const adjusted = new Set(
    rowsOf('bfruStockAdjustmentRequestHeader')
      .filter((row) => row.StockAdjustmentRequestStatusID === 'A' && !row.DocumentNumber)
      .map((row) => row.StockAdjustmentRequestNumber),
  );
  // Goods that a colleague did not take are in the van again.
  const exchanged = (isSender: 0 | 1) => {
    const headers = rowsOf('bfruItemExchangeHeader').filter(
      (row) => row.IsSender === isSender && !['D', 'R'].includes(String(row.ItemExchangeStatusID)),
    );
    const numbers = new Set(headers.map(({ ItemExchangeNumber }) => ItemExchangeNumber));
    return rowsOf('bfruItemExchangeDetail').filter((row) => numbers.has(row.ItemExchangeNumber));
  };
  const requested = (isLeaving: boolean) =>
    [...rowsOf('bfruLoadRequestDetail'), ...rowsOf('bfruLoadRequestBatchDetail')].filter(
      (row) => row.IsConfirmed && (row.TransferorStoreID === STORE.van) === isLeaving,
    );
  const prepared = (kind: number) =>
    rowsOf('bfruStockIODetail').filter(({ StockIOType }) => StockIOType === kind);
  return {
    requested: STOCK_PRICE * sum(toLoad, 'SRQty'),
    toFetch: rowsOf('bfruSRHeader').filter(({ SRType }) => SRType === UNLOAD_REQUEST).length,
    cash: exact(sum(paidBy(CASH), 'PaymentVal') + takenBy(CASH) - handedInBy(CASH)),
    cheques: exact(sum(paidBy(CHEQUE), 'PaymentVal') + takenBy(CHEQUE) - handedInBy(CHEQUE)),
    held: exact(
      sum([...payments, ...inAdvance], 'PaymentVal') -
        sum(paidBy(ADVANCE_NOTE), 'PaymentVal') -
        sum(paidBy(CUSTOMER_BALANCE), 'PaymentVal') +
        takenBy() -
        sum(handedIn, 'PaymentValue'),
    ),
    van: exact(
      sum(rowsOf('bfruReturnDetail'), 'ReturnItemQty', 'ReturnItemBonusTotalQty') -
        sum(sold, 'InvoiceItemQty', 'InvoiceItemBonusTotalQty') -
        sum(rowsOf('bfruCouponRedeemItem'), 'ItemQty') +
        sum(rowsOf('bfruLoadDetail'), 'LoadItemQty') +
        sum(exchanged(0), 'ItemQty') -
        sum(exchanged(1), 'ItemQty') +
        sum(prepared(PreparedKind.load), 'OwnerItemQty') -
        sum(prepared(PreparedKind.unload), 'OwnerItemQty') +
        sum(requested(false), 'ItemQty') -
        sum(requested(true), 'ItemQty') +
        sum(
          rowsOf('bfruStockAdjustmentRequestDetail').filter((row) =>
            adjusted.has(row.StockAdjustmentRequestNumber),
          ),
          'ItemQty',
        ),
    ),
    owed: exact(goods - money),
    points: sum(rowsOf('bfruLoyaltyProgramPointTransaction'), 'PointQty'),
    gifts: sum(
      sold.filter(({ ItemID }) => ItemID === GIFT_ITEM),
      'InvoiceItemQty',
    ),
    coupons: -sum(rowsOf('bfruCouponRedeemHeader'), 'NoOfCoupons'),
    askedBack: sum(
      rowsOf('bfruCreditNoteRequestItems').filter(({ InvoiceID }) => InvoiceID === EARLIER_INVOICE),
      'ItemCreditNoteRequestVal',
    ),
    discounts: sum(rowsOf('bfruSpecialDiscount'), 'SpecialDiscountInvoiceDiscountVal'),
    promotedGoods: sum(promoted, 'TotalBonusQty'),
    promotedValue: sum(promoted, 'TotalDiscountVal'),
    promotions: given.size,
    soldToday: exact(goods + sum(discounts, 'ReturnTotalVal')),
  };
}

export async function readBooks({ data }: App): Promise<Books> {
  const columns = Object.entries(ON_DEVICE).map(([name, query]) => `(${query}) AS ${name}`);
  const [books] = await data.transaction((tx) =>
    tx.getData<Books, []>({ text: `SELECT ${columns.join(', ')}` }),
  );
  return books!;
}
