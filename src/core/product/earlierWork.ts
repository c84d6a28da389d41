/**
 * Earlier versions of the app kept no ledger, or not for all that is in it now. What their documents have changed is in the company's tables
 * already, and is written down once, so that it is there to be added again after the next download, or taken back.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { lastPosting } from '../../data/sync/upload/deviceRows.ts';
import type { CouponRedeemHeader } from '../../data/tables/coupons.ts';
import type { InvoiceAgingRow, InvoiceHeader } from '../../data/tables/invoices.ts';
import type { PointTransaction } from '../../data/tables/loyaltyProgrammes.ts';
import type { AdvanceNoteDetail, AdvanceNoteHeader } from '../../data/tables/onlinePayments.ts';
import type { ReceiptDetail, ReceiptHeader, ReceiptInvoice } from '../../data/tables/receipts.ts';
import type { ReturnHeader } from '../../data/tables/returns.ts';
import type { SpecialDiscount } from '../../data/tables/specialDiscounts.ts';
import { IS_SOLD } from './countedSales.ts';
import { dayWork } from './dayCounters.ts';
import {
  type FoundGoods,
  fetchedAtRequest,
  foundInShop,
  grantedDiscount,
  redeemedCoupons,
} from './documentCounts.ts';
import { type GivenItem, gaveAway } from './gifts.ts';
import { moneyInHand } from './heldMoney.ts';
import { documentIn, postAgain, remember } from './ledger.ts';
import { movedPoints, noteSource, owed, paid, paidInAdvance, spentNotes } from './money.ts';
import type { DocumentName, Posting } from './posting.ts';

const DONE = 'hasLedger';

const DEBTS = sql<InvoiceAgingRow & Pick<InvoiceHeader, 'LineOfBusinessID'>>`
  SELECT a.*, h.LineOfBusinessID FROM bfruInvoiceAging a
  LEFT JOIN bfruInvoiceHeader h ON h.InvoiceType = a.InvoiceType AND h.InvoiceNumber = a.InvoiceNumber ORDER BY a.Id`;
const NOTES = sql<AdvanceNoteHeader>`SELECT * FROM bfruAdvanceNoteHeader WHERE AdvanceNoteStatusID <> 'C' ORDER BY Id`;
const POINTS = sql<PointTransaction>`SELECT * FROM bfruLoyaltyProgramPointTransaction ORDER BY Id`;
const RECEIPTS = sql<ReceiptHeader>`SELECT * FROM bfruReceiptHeader WHERE ReceiptStatusID <> 'C' ORDER BY Id`;
const PAYMENTS = sql<ReceiptDetail, [type: number, number: string]>`
  SELECT * FROM bfruReceiptDetail WHERE ReceiptType = ? AND ReceiptNumber = ? ORDER BY Id`;
const PAID = sql<ReceiptInvoice, [type: number, number: string]>`
  SELECT * FROM bfruReceiptInvoice WHERE ReceiptType = ? AND ReceiptNumber = ? ORDER BY Id`;
const SOLD = sql<InvoiceHeader>`
  SELECT * FROM bfruInvoiceHeader h WHERE InvoiceStatusID = 'A' AND ${IS_SOLD} ORDER BY Id`;
const RETURNED = sql<ReturnHeader>`SELECT * FROM bfruReturnHeader WHERE ReturnStatusID = 'A' ORDER BY Id`;

/** What each version has begun to post. */
const KEPT_SINCE: readonly ((app: App, tx: Transaction) => Promise<Posting[]>)[] = [
  async (app, tx) => (await moneyAndDays(app, tx)).filter(({ table }) => table !== 'bfrdOwner'),
  counts,
  heldPayments,
  async (app, tx) => (await moneyAndDays(app, tx)).filter(({ table }) => table === 'bfrdOwner'),
];

export async function rememberEarlierWork(app: App, tx: Transaction): Promise<void> {
  await noteCountedReturns(tx);
  const known = Number(tx.getSetting(DONE) ?? 0);
  if (known === KEPT_SINCE.length) return;
  tx.setSetting(DONE, KEPT_SINCE.length);
  // The first ledger did not know what the company had received.
  const since = known < 2 ? 0 : await lastPosting(tx);
  for (const postingsOf of KEPT_SINCE.slice(known)) await remember(tx, await postingsOf(app, tx));
  await noteReceived(tx, since);
  // Earlier versions had no such table: the company sends it with the next download.
  await postAgain(app, tx, [HELD]);
}

const SOURCES = sql<{ SourceTable: string }>`SELECT DISTINCT SourceTable FROM sysPosting`;

/** What the company has received by now, and whose work it was, is known of the documents alone. */
async function noteReceived(tx: Transaction, since: number): Promise<void> {
  for (const { SourceTable } of await tx.getData(SOURCES))
    await tx.executeSql(
      `UPDATE sysPosting SET
         IsCounted = COALESCE((${documentIn(SourceTable, 'MIN(s._IsUploaded IS 1)')}), 0),
         _OwnerID = (${documentIn(SourceTable, 'MAX(s._OwnerID)')})
       WHERE SourceTable = ? AND Id > ?`,
      [SourceTable, since],
    );
}

/** Which returns the downloaded data count stood in a setting: the last one by then, and those that were left out. */
async function noteCountedReturns(tx: Transaction): Promise<void> {
  const counted = tx.getSetting('CountedReturns');
  if (!counted) return;
  await tx.executeSql(
    `UPDATE bfruReturnHeader SET _IsCounted = 1 WHERE _IsUploaded = 1 AND Id <= json_extract(?1, '$.since')
       AND ReturnType || '/' || ReturnNumber NOT IN (SELECT value FROM json_each(?1, '$.left'))`,
    [counted],
  );
  tx.setSetting('CountedReturns', null);
}

async function moneyAndDays(app: App, tx: Transaction): Promise<Posting[]> {
  const postings: Posting[] = [];
  for (const debt of await tx.getData(DEBTS))
    postings.push(...owed(app, { ...withoutMarks(debt), InvoiceNearDueDate: debt.InvoiceDueDate }));
  for (const note of await tx.getData(NOTES)) {
    const {
      AdvanceNoteDate,
      AdvanceNoteNumber,
      AdvanceNotePaymentVal,
      AdvanceNoteStatusID,
      AdvanceNoteType,
    } = note;
    postings.push(
      paidInAdvance({
        AdvanceNoteType,
        AdvanceNoteNumber,
        CustomerID: note.CustomerID,
        AdvanceNotePaymentVal,
        AdvanceNoteRemainingVal: AdvanceNotePaymentVal,
        AdvanceNoteDate,
        WithPendingPayment: AdvanceNoteStatusID === 'P' ? 1 : 0,
      }),
    );
  }
  for (const points of await tx.getData(POINTS)) postings.push(movedPoints(withoutMarks(points)));
  for (const receipt of await tx.getData(RECEIPTS)) postings.push(...(await ofReceipt(app, tx, receipt)));
  for (const { InvoiceDate, InvoiceNumber, InvoiceTotalVal, InvoiceType } of await tx.getData(SOLD))
    postings.push(
      ...dayWork(
        InvoiceDate,
        { invoice: { VouTypeID: InvoiceType, VouNumber: InvoiceNumber } },
        { sold: InvoiceTotalVal },
      ),
    );
  for (const { ReturnDate, ReturnNumber, ReturnTotalVal, ReturnType } of await tx.getData(RETURNED))
    postings.push(
      ...dayWork(
        ReturnDate,
        { return: { VouTypeID: ReturnType, VouNumber: ReturnNumber } },
        { returned: ReturnTotalVal },
      ),
    );
  return postings;
}

async function ofReceipt(app: App, tx: Transaction, header: ReceiptHeader): Promise<Posting[]> {
  const { CustomerID, DocumentNumber, ReceiptDate, ReceiptNumber, ReceiptType } = header;
  const receipt = { VouTypeID: ReceiptType, VouNumber: ReceiptNumber };
  const payments = await tx.getData(PAYMENTS, ReceiptType, ReceiptNumber);
  // An invoice that was paid as it was made owes only the rest.
  const invoices = (await tx.getData(PAID, ReceiptType, ReceiptNumber)).filter(
    ({ InvoiceNumber }) => InvoiceNumber !== DocumentNumber,
  );
  return [
    ...moneyInHand(ReceiptDate, receipt, payments).filter(({ table }) => table !== HELD),
    ...spentNotes(receipt, CustomerID, payments),
    ...paid(app, receipt, CustomerID, invoices),
    ...dayWork(ReceiptDate, { receipt }, { payments }),
  ];
}

const HELD = 'bfrdCashSettlementVouchers';
const PAID_IN_ADVANCE = sql<AdvanceNoteDetail, [type: number, number: string]>`
  SELECT * FROM bfruAdvanceNoteDetail WHERE AdvanceNoteType = ? AND AdvanceNoteNumber = ? ORDER BY Id`;

/** Each payment that the salesman may hold still; the sums of his cash had been there before. */
async function heldPayments(_: App, tx: Transaction): Promise<Posting[]> {
  const postings: Posting[] = [];
  for (const { ReceiptDate, ReceiptNumber, ReceiptType } of await tx.getData(RECEIPTS)) {
    const payments = await tx.getData(PAYMENTS, ReceiptType, ReceiptNumber);
    postings.push(
      ...moneyInHand(ReceiptDate, { VouTypeID: ReceiptType, VouNumber: ReceiptNumber }, payments),
    );
  }
  for (const { AdvanceNoteDate, AdvanceNoteNumber, AdvanceNoteType } of await tx.getData(NOTES)) {
    const payments = await tx.getData(PAID_IN_ADVANCE, AdvanceNoteType, AdvanceNoteNumber);
    const note = { VouTypeID: AdvanceNoteType, VouNumber: AdvanceNoteNumber };
    postings.push(...moneyInHand(AdvanceNoteDate, note, payments, noteSource));
  }
  return postings.filter(({ table }) => table === HELD);
}

const GIVEN = sql<
  GivenItem & { InvoiceType: number; InvoiceNumber: string; InvoiceDate: string; CustomerID: number }
>`
  SELECT h.InvoiceType, h.InvoiceNumber, h.InvoiceDate, h.CustomerID, d.ItemID,
    SUM(d.InvoiceItemQty + d.InvoiceItemBonusCustomQty) AS Qty
  FROM bfruInvoiceHeader h
  JOIN bfruInvoiceDetail d ON d.InvoiceType = h.InvoiceType AND d.InvoiceNumber = h.InvoiceNumber
  JOIN bfrdCustomerGiftItemLimits l ON l.CustomerID = h.CustomerID AND l.ItemID = d.ItemID
  WHERE h.InvoiceStatusID = 'A' GROUP BY h.Id, d.ItemID`;
const FOUND = sql<FoundGoods & { DistType: number; DistNumber: string; CustomerID: number }>`
  SELECT d.*, h.CustomerID FROM bfruDistributionHeader h
  JOIN bfruDistributionDetail d ON d.DistType = h.DistType AND d.DistNumber = h.DistNumber
  WHERE h.DistStatusID = 'A' AND h.DistType IN (SELECT VouTypeID FROM bfrdOwnerVou WHERE VouTypeCode = 'DISTRIBUTION')`;
const FETCHED = sql<ReturnHeader>`
  SELECT * FROM bfruReturnHeader WHERE DocumentNumber IS NOT NULL AND ReturnStatusID = 'A'`;
const REDEEMED = sql<CouponRedeemHeader>`SELECT * FROM bfruCouponRedeemHeader WHERE CouponRedeemStatusID = 'A'`;
const GRANTED = sql<SpecialDiscount & { SpecialDiscountInvoiceBudgetID: number }>`
  SELECT * FROM bfruSpecialDiscount WHERE SpecialDiscountInvoiceBudgetID IS NOT NULL`;
const PROMOTED = sql<DocumentName>`
  SELECT DocumentTypeID AS VouTypeID, DocumentNumber AS VouNumber FROM bfruProOutput
  UNION SELECT DocumentTypeID, DocumentNumber FROM bfruPromotionLoyaltyProgramPointOutput`;

async function counts({ promotion }: App, tx: Transaction): Promise<Posting[]> {
  const postings: Posting[] = [];
  for (const { CustomerID, InvoiceDate: date, InvoiceNumber, InvoiceType, ...item } of await tx.getData(
    GIVEN,
  )) {
    const invoice = { VouTypeID: InvoiceType, VouNumber: InvoiceNumber };
    postings.push(...(await gaveAway(tx, invoice, { CustomerID, date }, [item])));
  }
  for (const { CustomerID, DistNumber, DistType, ...goods } of await tx.getData(FOUND))
    postings.push(...foundInShop({ VouTypeID: DistType, VouNumber: DistNumber }, CustomerID, [goods]));
  for (const { CustomerID, ReturnNumber, ReturnType } of await tx.getData(FETCHED))
    postings.push(fetchedAtRequest({ VouTypeID: ReturnType, VouNumber: ReturnNumber }, CustomerID));
  for (const redemption of await tx.getData(REDEEMED)) {
    const { CouponRedeemNumber, CouponRedeemType, CustomerUserID, NoOfCoupons } = redemption;
    const document = { VouTypeID: CouponRedeemType, VouNumber: CouponRedeemNumber };
    postings.push(redeemedCoupons(document, CustomerUserID, NoOfCoupons));
  }
  for (const discount of await tx.getData(GRANTED)) {
    const { SpecialDiscountGuid, SpecialDiscountInvoiceBudgetID, SpecialDiscountInvoiceDiscountVal } =
      discount;
    postings.push(
      grantedDiscount(SpecialDiscountGuid, SpecialDiscountInvoiceBudgetID, SpecialDiscountInvoiceDiscountVal),
    );
  }
  for (const document of await tx.getData(PROMOTED))
    postings.push(...(await promotion.givenByPromotions(tx, document)));
  return postings;
}

/** What only the device's table has. */
function withoutMarks<Row extends object>(row: Row): Row {
  const { HHUserID: _, Id: __, ...values } = row as Record<string, unknown>;
  return Object.fromEntries(Object.entries(values).filter(([column]) => !column.startsWith('_'))) as Row;
}
