/**
 * Takes back all that documents have changed which were saved together. Each step of a save has its counterpart here, unless the ledger or the
 * van's stock takes it back by itself.
 */
import type { App } from '../app.ts';
import { toTolkaString } from '../base/dates.ts';
import { messages } from '../base/translations.ts';
import { heldCash, lacksCash } from '../core/product/heldMoney.ts';
import { post, unpost } from '../core/product/ledger.ts';
import { movedPoints } from '../core/product/money.ts';
import type { DocumentName } from '../core/product/posting.ts';
import { renewStamp } from '../core/product/renewStamp.ts';
import type { DocumentSave } from '../core/product/saveDocument.ts';
import { moveBack, refuseDoubled, type StockMove } from '../core/product/vanStock.ts';
import { waitAgain } from '../core/product/waitingOrders.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import { ROW_UPLOADED } from '../data/sync/upload/deviceRows.ts';
import type { PointTransaction } from '../data/tables/loyaltyProgrammes.ts';
import type { ReceiptInvoice } from '../data/tables/receipts.ts';
import { markUnpaid } from '../documents/payDebts.ts';
import type { Objection } from '../ui/asking/agree.ts';
import { builtOn, objectionTo, type Reason } from './cancelChecks.ts';
import { releaseAttempts } from './online/attempts.ts';
import { CANCELLED, HEADERS, type Sale, type SavedDocument } from './savedSale.ts';

messages({
  PaidCashIsGone: [
    'You do not hold the cash of {0} any more',
    'لم يعد نقد {0} لديك',
    "Vous n'avez plus les espèces de {0}",
  ],
  'PaidCashIsGone.more': [
    'It was handed over, so the payment stands.',
    'تم تسليمه، فيبقى الدفع قائمًا.',
    'Elles ont été remises : le paiement reste.',
  ],
});

export interface Undoing {
  /** The company has cancelled it: nothing speaks against it any more. Else it hears of it with the next upload. */
  isCancelledThere?: boolean;
  /** The tax authority has not taken it, so it has to go. */
  isRejected?: boolean;
  /** It is cancelled only as long as the company does not have it. */
  isUnsent?: boolean;
  /** What may speak against it; by the kind of the voucher unless said otherwise. */
  reasons?: readonly Reason[];
}

/** Answers how many online payments are the customer's again: `sales.settlePayments` keeps them for him. */
export async function undo(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  sale: Sale,
  { isCancelledThere = false, isRejected = false, isUnsent = false, reasons }: Undoing = {},
): Promise<number> {
  const documents = sale.documents.filter(({ StatusID }) => StatusID !== CANCELLED);
  if (isUnsent && sale.voucher._IsUploaded === ROW_UPLOADED) save.refuse('VoucherNotCancable');
  const cash = await heldCash(app, tx);
  const moved: StockMove[] = [];
  for (const document of documents) moved.push(...(await moveBack(app, tx, document)));
  const refuseFor = ({ message, params = [] }: Objection) => save.refuse(message, ...params);
  if (!isCancelledThere) {
    const objection = await objectionTo({ app, tx, sale, moved, isRejected }, reasons);
    if (objection) refuseFor(objection);
    await refuseDoubled(tx, save, moved);
  }
  if (!(await unpost(app, tx, documents, { isCancelledThere }))) refuseFor(builtOn(sale));
  let released = 0;
  for (const document of documents) {
    await waitAgain(tx, document);
    await returnPoints(app, tx, save, document, isCancelledThere);
    released += await releaseAttempts(tx, document);
    await endDocument(app, tx, document);
    app.menu.reopenOperation(tx, document);
  }
  for (const document of documents) {
    const { prefix, stamp } = HEADERS[document.TableName]!;
    if (stamp) await renewStamp(tx, { prefix, stamp, table: document.TableName }, document);
    await markUnpaid(tx, await tx.getData(SETTLED, document.VouTypeID, document.VouNumber));
  }
  if (isCancelledThere) return released;
  const { DocumentDate, VouNumber } = sale.voucher;
  if (await lacksCash(app, tx, cash, DocumentDate)) save.refuse('PaidCashIsGone', VouNumber);
  return released;
}

/** The invoices that a receipt has paid, with money or by what was earned. */
const SETTLED = sql<Pick<ReceiptInvoice, 'InvoiceType' | 'InvoiceNumber'>, [type: number, number: string]>`
  SELECT InvoiceType, InvoiceNumber FROM bfruReceiptInvoice WHERE ReceiptType = ?1 AND ReceiptNumber = ?2
  UNION SELECT InvoiceType, InvoiceNumber FROM bfruInvoiceDiscountHeader WHERE ReceiptType = ?1 AND ReceiptNumber = ?2`;

/** It counts no longer, for the company neither. */
async function endDocument({ promotion }: App, tx: Transaction, document: SavedDocument): Promise<void> {
  const { TableName, VouNumber, VouTypeID } = document;
  const { prefix } = HEADERS[TableName]!;
  const pk = { [`${prefix}Type`]: VouTypeID, [`${prefix}Number`]: VouNumber };
  await tx.updateData({ [TableName]: [{ pk, dt: { [`${prefix}StatusID`]: CANCELLED } }] });
  await promotion.withdrawPromotions(tx, VouTypeID, VouNumber);
  const given = { DocumentTypeID: VouTypeID, DocumentNumber: VouNumber };
  await tx.updateData({ bfruProInput: [{ pk: given, dt: { DocumentStatusID: CANCELLED } }] });
  if (TableName === 'bfruInvoiceHeader') {
    // Of a debt the company knows no state.
    const nothing = { InvoiceTotalVal: 0, InvoicePaidVal: 0, PaymentStatusID: CANCELLED };
    await tx.updateData({ bfruInvoiceAging: [{ pk, dt: nothing }] });
    // The customer may get the discount elsewhere, and return nothing of it.
    await tx.deleteData({
      bfruCustomerDiscountTransaction: given,
      bfrdOutstandingInvoiceDetail: pk,
      bfrdInvoiceHistory: pk,
    });
  }
  if (TableName !== 'bfruOrderHeader') return;
  const quotation = await tx.getRecord(QUOTATION, VouTypeID, VouNumber);
  if (quotation) await promotion.promiseAgain(tx, quotation.VouTypeID, quotation.VouNumber);
}

/** The one that an order has come from. It waits again by itself, as long as it holds. */
const QUOTATION = sql<DocumentName, [type: number, number: string]>`
  SELECT q.OrderType AS VouTypeID, q.OrderNumber AS VouNumber FROM bfruOrderHeader o
  JOIN bfruOrderHeader q ON q.OrderType = o.DocumentType AND q.OrderNumber = o.DocumentNumber
    AND q.OrderStatusID = 'A' AND q.OrderNumber <> o.OrderNumber
  WHERE o.OrderType = ? AND o.OrderNumber = ?`;

const ofPoints = `PointTransactionID, CustomerID, LoyaltyProgramID, LoyaltyProgramTierID, LoyaltyProgramTierPointValue, DocumentTypeID,
  DocumentNumber, PointQty, PointValue, PointExpiryDate, PointTransactionDate, PointTransactionFiscDate, RefPointTransactionID,
  RefPointTransactionDate`;
/** Those that promotions gave come with new data, into the balance alone. */
const POINTS = sql<PointTransaction & { HHUserID: number | null }, [type: number, number: string]>`
  WITH told AS (SELECT * FROM bfruLoyaltyProgramPointTransaction WHERE DocumentTypeID = ?1 AND DocumentNumber = ?2)
  SELECT ${ofPoints}, HHUserID FROM told
  UNION ALL SELECT ${ofPoints}, NULL FROM bfrdLoyaltyProgramCustomerPointBalance
  WHERE DocumentTypeID = ?1 AND DocumentNumber = ?2 AND PointTransactionID NOT IN (SELECT PointTransactionID FROM told)`;

/** Points go back by rows of their own. Those of a document that the company has cancelled, it gives back itself. */
async function returnPoints(
  { core }: App,
  tx: Transaction,
  save: DocumentSave,
  { _IsUploaded, VouNumber, VouTypeID }: SavedDocument,
  isCancelledThere: boolean,
): Promise<void> {
  const now = toTolkaString(core.getDate());
  const back = (await tx.getData(POINTS, VouTypeID, VouNumber)).map((points) => ({
    ...points,
    PointTransactionID: crypto.randomUUID(),
    PointQty: -points.PointQty,
    PointValue: -points.PointValue,
    PointTransactionDate: now,
    PointTransactionFiscDate: save.fiscDate,
    HHUserID: points.HHUserID ?? save.madeBy.HHUserID,
  }));
  const balance = back.map(({ HHUserID: _, ...points }) => points);
  if (isCancelledThere && _IsUploaded === ROW_UPLOADED)
    return tx.insertData({ bfrdLoyaltyProgramCustomerPointBalance: balance });
  await tx.insertData({ bfruLoyaltyProgramPointTransaction: back });
  return post(tx, balance.map(movedPoints));
}
