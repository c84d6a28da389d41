/**
 * Cancels a saved voucher with all that was saved together with it: its receipt, the return or the credit note beside it, what was made into
 * gifts for it, what its promotions gave. Afterwards everything is as if the sale had never been; only its numbers stay used.
 *
 * Whatever speaks against it is found first. A sale that the company has received is then cancelled there, and here once the company has
 * agreed. From that question on it is written down: where the answer is lost, or the app is killed over it, the company is asked again before
 * any new data come. So these never lack a sale that is still in force here.
 */
import type { App } from '../app.ts';
import { toTolkaString } from '../base/dates.ts';
import { messages } from '../base/translations.ts';
import { handedOnOf } from '../core/product/heldMoney.ts';
import { post, unpost } from '../core/product/ledger.ts';
import { movedPoints } from '../core/product/money.ts';
import type { DocumentName } from '../core/product/posting.ts';
import type { DocumentSave } from '../core/product/saveDocument.ts';
import { moveBack, refuseDoubled, type StockMove, shortItem } from '../core/product/vanStock.ts';
import { waitAgain } from '../core/product/waitingOrders.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { type Done, done, failed, tellWhy } from '../data/outcomes.ts';
import { sql } from '../data/sql.ts';
import { ROW_IN_BATCH, ROW_UPLOADED } from '../data/sync/upload/deviceRows.ts';
import { settleSentBatches } from '../data/sync/upload/uploadBatches.ts';
import type { customerStamps } from '../data/tables/customerStamps.ts';
import type { PointTransaction } from '../data/tables/loyaltyProgrammes.ts';
import type { ReceiptInvoice } from '../data/tables/receipts.ts';
import { endRehearsal, rehearse } from '../documents/confirmDocument.ts';
import { markUnpaid } from '../documents/payDebts.ts';
import { releaseAttempts } from './online/attempts.ts';
import { askedToCancel, endAsked, noteAsked } from './openCancellations.ts';
import { isCancelledThere } from './rejectedVouchers.ts';

const CANCELLED = 'C';

// What belongs together -----------------------------------------------------------------------------------------------

interface Header {
  /** What the columns of its type, number and state begin with. */
  prefix: string;
  /** The columns that name the document that it came with. Of several the first that says one. */
  with?: readonly ('Document' | '_Invoice' | '_Receipt')[];
  /** Where they name one that it does not belong to. */
  isAlone?: string;
  /** The column of the customer that tells when he had one last. */
  stamp?: keyof typeof customerStamps;
}

const HEADERS: Readonly<Record<string, Header>> = {
  bfruInvoiceHeader: { prefix: 'Invoice', with: ['_Receipt'], stamp: '_LastInvoiceDate' },
  bfruReturnHeader: { prefix: 'Return', with: ['_Receipt', '_Invoice'], stamp: '_LastReturnDate' },
  bfruReturnRequestHeaderV2: { prefix: 'ReturnRequest', with: ['_Invoice'] },
  bfruOrderHeader: { prefix: 'Order', with: ['_Receipt'], stamp: '_LastOrderDate' },
  bfruDistributionHeader: { prefix: 'Dist', stamp: '_LastDistributionDate' },
  bfruReceiptHeader: { prefix: 'Receipt', with: ['Document'], stamp: '_LastReceiptDate' },
  bfruStockAdjustmentRequestHeader: { prefix: 'StockAdjustmentRequest', with: ['Document'] },
  bfruAdvanceNoteHeader: {
    ...{ prefix: 'AdvanceNote', with: ['Document'] },
    // Money that was taken for a document which may never have been made. What another one has left over brings no payments of its own.
    isAlone: `EXISTS (SELECT 1 FROM bfruAdvanceNoteDetail d WHERE d.AdvanceNoteType = bfruAdvanceNoteHeader.AdvanceNoteType
      AND d.AdvanceNoteNumber = bfruAdvanceNoteHeader.AdvanceNoteNumber)`,
  },
};

export interface SavedDocument extends DocumentName {
  TableName: string;
  StatusID: string;
  /** Nothing for what is made in the van alone. */
  CustomerID: number | null;
  DocumentDate: string;
  /** What it comes to, where it has a price. */
  TotalVal: number;
  _IsUploaded: number;
}

const WITHOUT_CUSTOMER = 'bfruStockAdjustmentRequestHeader';
const WITHOUT_TOTAL = [WITHOUT_CUSTOMER, 'bfruDistributionHeader', 'bfruAdvanceNoteHeader'];

/** `coalesce` wants two. */
const firstOf = (along: Header['with'] = [], column: 'Type' | 'Number'): string =>
  `coalesce(${[...along.map((name) => `${name}${column}`), 'NULL', 'NULL'].join(', ')})`;

const saved = Object.entries(HEADERS).map(
  ([
    table,
    { isAlone = '0', prefix, with: along },
  ]) => `SELECT '${table}' AS TableName, ${prefix}Type AS VouTypeID, ${prefix}Number AS VouNumber,
    ${prefix}StatusID AS StatusID, ${table === WITHOUT_CUSTOMER ? 'NULL' : 'CustomerID'} AS CustomerID, ${prefix}Date AS DocumentDate,
    ${WITHOUT_TOTAL.includes(table) ? '0' : `${prefix}TotalVal`} AS TotalVal, _IsUploaded,
    CASE WHEN NOT ${isAlone} THEN ${firstOf(along, 'Type')} END AS WithType, ${firstOf(along, 'Number')} AS WithNumber FROM ${table}`,
);

/** For statements: all of them. */
export const SAVED = saved.join(' UNION ALL ');

const SALE = sql<SavedDocument, [type: number, number: string]>`
  WITH RECURSIVE saved AS (${SAVED}), sale AS (
    SELECT * FROM saved WHERE VouTypeID = ? AND VouNumber = ?
    UNION SELECT d.* FROM sale s JOIN saved d ON d.WithType = s.VouTypeID AND d.WithNumber = s.VouNumber
      OR s.WithType = d.VouTypeID AND s.WithNumber = d.VouNumber)
  SELECT * FROM sale`;

export interface Sale {
  /** The voucher that was asked for. */
  voucher: SavedDocument;
  documents: readonly SavedDocument[];
}

/** Nothing where the voucher was made on another device. */
async function readSale(tx: Transaction, { VouNumber, VouTypeID }: DocumentName): Promise<Sale | undefined> {
  const documents = await tx.getData(SALE, VouTypeID, VouNumber);
  return documents[0] && { voucher: documents[0], documents };
}

const isCancelled = ({ voucher }: Sale): boolean => voucher.StatusID === CANCELLED;
const isIn = ({ documents }: Sale, ...states: readonly number[]): boolean =>
  documents.some(({ _IsUploaded }) => states.includes(_IsUploaded));

// The way of a cancellation -------------------------------------------------------------------------------------------

export interface CancelOptions {
  /** Saves more with it, such as who has allowed it. */
  write?: ((tx: Transaction, save: DocumentSave) => Promise<unknown>) | undefined;
}

/** Answers whether it is cancelled. If it is not, nothing has changed, and the user knows why. No synchronisation may run meanwhile. */
export async function cancelVoucher(
  app: App,
  voucher: DocumentName,
  { write }: CancelOptions = {},
): Promise<boolean> {
  const { core, data, sync } = app;
  const read = () => data.transaction((tx) => readSale(tx, voucher));
  let sale = await read();
  if (sale && isCancelled(sale)) return true;
  if (sale && isIn(sale, ROW_IN_BATCH)) {
    // Nobody knows whether the company has it.
    const settled = await settleSentBatches(app);
    if (!settled.ok) {
      if (settled.message) await core.showMessage(settled.message, settled.params);
      return false;
    }
    sale = await read();
  }
  const end = async (tx: Transaction, save: DocumentSave) => {
    await write?.(tx, save);
    await log(app, tx, save, voucher);
  };
  const rehearsed = async (tx: Transaction, save: DocumentSave) => {
    await end(tx, save);
    endRehearsal();
  };
  if (sale && !(await rehearse(() => takeBack(app, voucher, { end: rehearsed })))) return false;
  if (sale && !isIn(sale, ROW_UPLOADED)) return (await takeBack(app, voucher, { end })) !== undefined;

  const connected = await sync.connect({ silent: true });
  if (!connected.ok) {
    await tellWhy(core, connected);
    return false;
  }
  const { documents } = sale ?? {};
  if (documents) await data.transaction(async (tx) => noteAsked(tx, voucher, documents));
  const answer = await cancelAtCompany(app, voucher);
  if (answer === 'cancelled') {
    await takeBack(app, voucher, { isCancelledThere: true, end });
    return true;
  }
  if (answer === 'refused') await data.transaction(async (tx) => endAsked(tx, voucher));
  const message = answer === 'refused' ? 'UploadedInvoiceNotCancable' : 'CancellationUnanswered';
  await core.showMessage(message, [voucher.VouNumber]);
  return false;
}

/** Before new data come: what the company was asked to cancel is settled. It fails where the company does not answer. */
export async function finishCancellations(app: App): Promise<Done> {
  const { core, data } = app;
  for (const voucher of askedToCancel(core)) {
    const answer = await cancelAtCompany(app, voucher);
    if (answer === 'silent') return failed('ServerNotAvailable');
    if (answer === 'cancelled')
      await takeBack(app, voucher, {
        isCancelledThere: true,
        end: (tx, save) => log(app, tx, save, voucher),
      });
    else {
      await data.transaction(async (tx) => endAsked(tx, voucher));
      core.run(() => core.showMessage('UploadedInvoiceNotCancable', [voucher.VouNumber]));
    }
  }
  return done;
}

// The company ---------------------------------------------------------------------------------------------------------

/** It says 0 where all went well, in one field or the other. */
interface Ended {
  StatusID?: number | string | null;
  Successfull?: number | string | null;
}

/** Of these it can be asked where they stand. */
const WITH_STATUS: Partial<Record<string, 'Invoice' | 'Return'>> = {
  bfruInvoiceHeader: 'Invoice',
  bfruReturnHeader: 'Return',
};

/** "silent": nobody knows whether it is cancelled there. */
async function cancelAtCompany(
  app: App,
  { VouNumber: voucherNumber, VouTypeID: voucherType }: DocumentName,
): Promise<'cancelled' | 'refused' | 'silent'> {
  const outcome = await app.sync.request<{ data: Ended[] }>(
    'CanclelVoucher',
    { voucherType, voucherNumber },
    { silent: true, standard: ['hhVersion', 'hhDbVersion', 'dbVersion', 'companyId', 'ownerId'] },
  );
  if (!outcome.ok && outcome.reason !== 'refused') return 'silent';
  const [ended] = outcome.ok ? outcome.reply.data : [];
  if ([ended?.StatusID, ended?.Successfull].map(String).includes('0')) return 'cancelled';
  // Somebody there may have done it before, or this device, which has not heard the answer.
  const sale = await app.data.transaction((tx) =>
    readSale(tx, { VouNumber: voucherNumber, VouTypeID: voucherType }),
  );
  const kind = WITH_STATUS[sale?.voucher.TableName ?? ''];
  const isCancelled = kind ? await isCancelledThere(app, kind, voucherNumber) : false;
  if (isCancelled === undefined) return 'silent';
  return isCancelled ? 'cancelled' : 'refused';
}

// Taking back ---------------------------------------------------------------------------------------------------------

interface Ending {
  /** The company has cancelled it: nothing speaks against it any more. Else it hears of it with the next upload. */
  isCancelledThere?: boolean;
  /** Without the payment that it was earned by. */
  isAlone?: boolean;
  end(tx: Transaction, save: DocumentSave): Promise<unknown>;
}

/** What customers get for paying names the receipt. */
const EARNED = sql<{ number: string }, [type: number, number: string]>`
  SELECT InvoiceNumber AS number FROM bfruInvoiceHeader WHERE InvoiceType = ?1 AND InvoiceNumber = ?2 AND _ReceiptNumber IS NOT NULL
  UNION ALL SELECT ReturnNumber FROM bfruReturnHeader WHERE ReturnType = ?1 AND ReturnNumber = ?2 AND _ReceiptNumber IS NOT NULL`;

/** All in one transaction. Nothing when it was refused, which the user knows. */
export async function takeBack(
  app: App,
  name: DocumentName,
  { end, isAlone = false, isCancelledThere = false }: Ending,
): Promise<true | undefined> {
  const { core, sales, tolka } = app;
  let released = 0;
  const ended = await tolka.saveDocument(async (tx, save) => {
    endAsked(tx, name);
    const sale = await readSale(tx, name);
    if (!sale || isCancelled(sale)) return true;
    const { voucher } = sale;
    const gone =
      isAlone && (await tx.getRecord(EARNED, name.VouTypeID, name.VouNumber)) ? [voucher] : sale.documents;
    released = await undo(app, tx, save, { voucher, documents: gone }, isCancelledThere);
    await end(tx, save);
    return true;
  });
  if (!ended) return undefined;
  // Other screens have read what has changed.
  core.onPanelChange('voucherSaved', {});
  if (released > 0) core.run(() => sales.settlePayments(0));
  return true;
}

/**
 * Takes back all that documents have changed which were saved together, unless something speaks against it. Answers how many online payments
 * are the customer's again: `sales.settlePayments` keeps them for him.
 */
export async function undo(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  sale: Sale,
  isCancelledThere = false,
): Promise<number> {
  if (!isCancelledThere) await refuseWhere(app, tx, save, sale);
  const documents = sale.documents.filter(({ StatusID }) => StatusID !== CANCELLED);
  if (!(await unpost(app, tx, documents, { isCancelledThere }))) save.refuse('CancelVoucherNotAllowed');
  let released = 0;
  const moved: StockMove[] = [];
  for (const document of documents) {
    moved.push(...(await moveBack(app, tx, document)));
    await waitAgain(tx, document);
    await returnPoints(app, tx, save, document, isCancelledThere);
    released += await releaseAttempts(tx, document);
    await endDocument(app, tx, document);
  }
  for (const document of documents) {
    await renewStamp(tx, document);
    await markUnpaid(tx, await tx.getData(SETTLED, document.VouTypeID, document.VouNumber));
  }
  const short = isCancelledThere
    ? undefined
    : await shortItem(
        tx,
        moved.filter(({ Qty }) => Qty < 0),
      );
  if (short) save.refuse('ReturnQtyOverVan', app.core.lan(short, 'ItemName'));
  if (!isCancelledThere) await refuseDoubled(tx, save, moved);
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
    await tx.updateData({ bfruInvoiceAging: [{ pk, dt: { PaymentStatusID: CANCELLED } }] });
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

const POINTS = sql<PointTransaction & { HHUserID: number }, [type: number, number: string]>`
  SELECT PointTransactionID, CustomerID, LoyaltyProgramID, LoyaltyProgramTierID, LoyaltyProgramTierPointValue, DocumentTypeID,
    DocumentNumber, PointQty, PointValue, PointExpiryDate, PointTransactionDate, PointTransactionFiscDate, RefPointTransactionID,
    RefPointTransactionDate, HHUserID
  FROM bfruLoyaltyProgramPointTransaction WHERE DocumentTypeID = ? AND DocumentNumber = ?`;

/** Points go back by rows of their own. Those of a document that the company has, it gives back itself. */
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
  }));
  const balance = back.map(({ HHUserID: _, ...points }) => points);
  if (isCancelledThere && _IsUploaded === ROW_UPLOADED)
    return tx.insertData({ bfrdLoyaltyProgramCustomerPointBalance: balance });
  await tx.insertData({ bfruLoyaltyProgramPointTransaction: back });
  return post(tx, balance.map(movedPoints));
}

/** These are no work that is asked for at a customer. */
const UNSTAMPED =
  "SELECT VouTypeID FROM bfrdOwnerVou WHERE VouTypeCode IN ('PRICEQUOTATION', 'SALESOUTCHK', 'DISCOUNTCN')";

/** What was done last with a customer is now the one before, as far as this device knows. */
async function renewStamp(
  tx: Transaction,
  { CustomerID, DocumentDate, TableName }: SavedDocument,
): Promise<void> {
  const { prefix, stamp } = HEADERS[TableName]!;
  if (!stamp) return;
  await tx.executeSql(
    `UPDATE bfrdCustomer SET ${stamp} = (SELECT max(${prefix}Date) FROM ${TableName}
       WHERE CustomerID = ?1 AND ${prefix}StatusID <> '${CANCELLED}' AND ${prefix}Type NOT IN (${UNSTAMPED}))
     WHERE CustomerID = ?1 AND ${stamp} = ?2`,
    [CustomerID, DocumentDate],
  );
}

async function log(app: App, tx: Transaction, save: DocumentSave, name: DocumentName): Promise<void> {
  const { action } = app;
  const sale = await readSale(tx, name);
  if (!sale) return;
  const { TableName, TotalVal, VouNumber, VouTypeID } = sale.voucher;
  await save.demand(
    TableName === 'bfruReturnRequestHeaderV2'
      ? action.onCancelReturnRequest(tx, VouTypeID, VouNumber, save.date, false)
      : action.onCancelVoucher(tx, TotalVal, VouTypeID, VouNumber, save.date, false),
  );
}

// What speaks against it ----------------------------------------------------------------------------------------------

const NAMES = `(SELECT value ->> '$.VouTypeID' AS VouTypeID, value ->> '$.VouNumber' AS VouNumber FROM json_each(?1))`;

/** Geidea, Nearpay and SPAN machines. */
const PAID_BACK_BY_CARD = sql<{ Id: number }, [documents: string]>`
  SELECT d.Id FROM bfruReceiptDetail d JOIN ${NAMES} s ON s.VouTypeID = d.ReceiptType AND s.VouNumber = d.ReceiptNumber
  WHERE d.PaymentType IN (13, 34, 35) LIMIT 1`;

/** The tax authority has taken it, or may do so: what waits is sent, whatever becomes of its voucher. */
const TAXED = sql<{ VoucherNumber: string; ZatcaStatusID: number }, [documents: string]>`
  SELECT z.VoucherNumber, z.ZatcaStatusID FROM bfruZatcaVoucher z
  JOIN ${NAMES} s ON s.VouTypeID = z.VoucherType AND s.VouNumber = z.VoucherNumber
  WHERE z.ZatcaStatusID IN (1, 2, 5) ORDER BY z.ZatcaStatusID = 2 DESC LIMIT 1`;

/** Later documents rely on it: goods have come back from it, a return is reversed, an order was delivered or has come from a quotation. */
const RELATED = sql<{ VouNumber: string }, [documents: string]>`
  WITH sale AS ${NAMES}, others AS (
    SELECT h.ReturnType AS VouTypeID, h.ReturnNumber AS VouNumber, d.InvoiceNumber AS Source
      FROM bfruReturnHeader h JOIN bfruReturnDetail d ON d.ReturnType = h.ReturnType AND d.ReturnNumber = h.ReturnNumber
      WHERE h.ReturnStatusID <> 'C'
    UNION ALL SELECT ReturnType, ReturnNumber, ReturnInvoiceNumber FROM bfruReturnHeader WHERE ReturnStatusID <> 'C'
    UNION ALL SELECT ReturnType, ReturnNumber, DocumentNumber FROM bfruReturnHeader WHERE ReturnStatusID <> 'C'
    UNION ALL SELECT OrderType, OrderNumber, DocumentNumber FROM bfruOrderHeader WHERE OrderStatusID <> 'C'
    UNION ALL SELECT InvoiceType, InvoiceNumber, OrderNumber FROM bfruInvoiceHeader WHERE InvoiceStatusID <> 'C'
    UNION ALL SELECT h.InvoiceType, h.InvoiceNumber, r.VoucherNumber FROM bfruReversalVoucher r
      JOIN bfruInvoiceHeader h ON h.InvoiceType = r.InvoiceType AND h.InvoiceNumber = r.InvoiceNumber
      WHERE h.InvoiceStatusID <> 'C')
  SELECT VouNumber FROM others WHERE Source IN (SELECT VouNumber FROM sale)
    AND NOT EXISTS (SELECT 1 FROM sale s WHERE s.VouTypeID = others.VouTypeID AND s.VouNumber = others.VouNumber) LIMIT 1`;

/** What he has paid in advance, or had left over, he may have spent on another phone. */
const SPENT_NOTES = sql<{ VouNumber: string }, [documents: string]>`
  SELECT s.VouNumber FROM bfruAdvanceNoteHeader h JOIN ${NAMES} s ON s.VouTypeID = h.AdvanceNoteType AND s.VouNumber = h.AdvanceNoteNumber
  WHERE NOT EXISTS (SELECT 1 FROM bfrdAdvanceNote n WHERE n.AdvanceNoteType = h.AdvanceNoteType
    AND n.AdvanceNoteNumber = h.AdvanceNoteNumber AND n.AdvanceNoteRemainingVal > h.AdvanceNotePaymentVal - 0.001) LIMIT 1`;

/** So may he have paid there what the sale had left to pay. */
const PAID_DEBTS = sql<{ VouNumber: string }, [documents: string]>`
  SELECT s.VouNumber FROM bfruInvoiceAging a JOIN ${NAMES} s ON s.VouTypeID = a.InvoiceType AND s.VouNumber = a.InvoiceNumber
  JOIN bfrdInvoiceAging d ON d.InvoiceType = a.InvoiceType AND d.InvoiceNumber = a.InvoiceNumber
  WHERE d.InvoicePaidVal + d.NewPaymentVal > a.InvoicePaidVal + 0.001 LIMIT 1`;

const RELYING = [RELATED, SPENT_NOTES, PAID_DEBTS];

async function refuseWhere(
  { einvoice }: App,
  tx: Transaction,
  save: DocumentSave,
  { documents, voucher }: Sale,
): Promise<void> {
  const names = JSON.stringify(documents.map(({ VouNumber, VouTypeID }) => ({ VouTypeID, VouNumber })));
  if (voucher.TableName === 'bfruReturnHeader' && (await tx.getRecord(PAID_BACK_BY_CARD, names)))
    save.refuse('cancellationNotAllowedForOnlinePayments');
  const taxed = await tx.getRecord(TAXED, names);
  if (taxed)
    save.refuse(
      taxed.ZatcaStatusID === 2 ? 'ClearedVoucherNotCancable' : 'WaitingVoucherNotCancable',
      taxed.VoucherNumber,
    );
  // The company may have made an invoice of it by now.
  const converted = documents.find((document) => einvoice.isConverting(tx, document));
  if (converted) save.refuse('WaitingVoucherNotCancable', converted.VouNumber);
  const payment = await handedOnOf(tx, documents);
  if (payment !== undefined) save.refuse('PaymentHandedOn', payment);
  for (const relying of RELYING)
    if (await tx.getRecord(relying, names)) save.refuse('CancelVoucherNotAllowed');
}

messages({
  CancelVoucher: ['Cancelling', 'جارٍ الإلغاء', 'Annulation'],
  cancellationNotAllowedForOnlinePayments: [
    'The customer was paid back by card, so it cannot be cancelled',
    'لا يمكن الإلغاء لأن المبلغ رُدّ للعميل على البطاقة',
    'Le client a été remboursé par carte : annulation impossible',
  ],
  PaymentHandedOn: [
    'You have handed over payment {0}, so it cannot be cancelled',
    'لا يمكن الإلغاء لأنك سلّمت الدفعة {0}',
    'Vous avez remis le paiement {0} : annulation impossible',
  ],
  'PaymentHandedOn.more': [
    'Ask your company to cancel it.',
    'اطلب من شركتك إلغاءه.',
    "Demandez l'annulation à votre entreprise.",
  ],
  ClearedVoucherNotCancable: [
    'The tax authority has taken {0}, so it cannot be cancelled',
    'لا يمكن الإلغاء لأن هيئة الضرائب قبلت {0}',
    "L'administration fiscale a accepté {0} : annulation impossible",
  ],
  'ClearedVoucherNotCancable.more': [
    'Goods can still come back with a return.',
    'لا يزال بالإمكان إرجاع البضاعة بمستند مرتجع.',
    'Les articles peuvent encore revenir par un retour.',
  ],
  WaitingVoucherNotCancable: [
    'The tax authority still gets {0}, so it cannot be cancelled',
    'لا يمكن الإلغاء لأن {0} في طريقه إلى هيئة الضرائب',
    "{0} part encore à l'administration fiscale : annulation impossible",
  ],
  'WaitingVoucherNotCancable.more': [
    'Goods can still come back with a return.',
    'لا يزال بالإمكان إرجاع البضاعة بمستند مرتجع.',
    'Les articles peuvent encore revenir par un retour.',
  ],
  ReturnQtyOverVan: [
    'The van no longer holds what came back of {0}',
    'لم تعد السيارة تحتوي على الكمية المرتجعة من {0}',
    'Le véhicule ne contient plus la quantité retournée de {0}',
  ],
  UploadedInvoiceNotCancable: [
    'The company does not want {0} cancelled',
    'لم توافق الشركة على إلغاء {0}',
    "L'entreprise refuse l'annulation de {0}",
  ],
});
