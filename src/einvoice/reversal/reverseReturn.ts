/**
 * A return that should not have been is reversed: its goods go to the customer again, by an invoice that says what the return has said. What he
 * got for them comes back too. What he was paid he pays back in cash, what was kept for him pays the invoice, and the rest he owes. Points that
 * had come back pay for the goods again, and what promotions had given with them is his once more.
 */
import type { App } from '../../app.ts';
import { grouped, sumOf } from '../../base/arrays.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import { dayWork } from '../../core/product/dayCounters.ts';
import { moneyInHand } from '../../core/product/heldMoney.ts';
import { overspent, owed, spentNotes, standingOf } from '../../core/product/money.ts';
import { DocumentSave } from '../../core/product/saveDocument.ts';
import { keepSoldLines } from '../../core/product/uncountedWork.ts';
import { type StockMove, shortItem } from '../../core/product/vanStock.ts';
import { exact } from '../../core/utils/numbers.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { asMoney, type SqlValue, sql } from '../../data/sql.ts';
import type { Customer } from '../../data/tables/customers.ts';
import {
  bfruInvoiceAging,
  bfruInvoiceBatchDetail,
  bfruInvoiceDetail,
  bfruInvoiceHeader,
} from '../../data/tables/invoices.ts';
import type { Item } from '../../data/tables/items.ts';
import type { AdvanceNote } from '../../data/tables/payments.ts';
import {
  bfruProInput,
  bfruPromotionLoyaltyProgramPointOutput,
  bfruProOutput,
} from '../../data/tables/promotions.ts';
import { bfruReceiptDetail, bfruReceiptHeader, bfruReceiptInvoice } from '../../data/tables/receipts.ts';
import type { ReturnBatchDetail, ReturnDetail, ReturnHeader } from '../../data/tables/returns.ts';
import { bfruReversalVoucher } from '../../data/tables/reversals.ts';
import type { VanStockMove } from '../../data/tables/stock.ts';
import type { Table } from '../../data/tables/table.ts';
import { type PointMove, postPoints } from '../../documents/pointMoves.ts';
import { ADVANCE_NOTE, CASH } from '../../ui/payment/paymentKinds.ts';
import { type PaymentLine, paymentOf, type ReceiptLine, receiptLines } from '../../ui/payment/paymentOf.ts';
import type { LineFacts } from '../eInvoiceSet.ts';
import type { IssuePlan } from '../makeInvoices.ts';
import { isReversed, type ListedVoucher } from './customerVouchers.ts';
import './texts.ts';

type Name = [type: number, number: string];

const HEADER = sql<ReturnHeader, Name>`
  SELECT * FROM bfruReturnHeader WHERE ReturnType = ? AND ReturnNumber = ?`;
const LINES = sql<ReturnDetail, Name>`
  SELECT * FROM bfruReturnDetail WHERE ReturnType = ? AND ReturnNumber = ? ORDER BY Id`;
const BATCHES = sql<ReturnBatchDetail, Name>`
  SELECT * FROM bfruReturnBatchDetail WHERE ReturnType = ? AND ReturnNumber = ? ORDER BY Id`;
const MOVED = sql<VanStockMove, Name>`
  SELECT * FROM bfruVanStockMove WHERE _VouTypeID = ? AND _VouNumber = ? ORDER BY Id`;

/** What the customer was paid for the goods. */
const PAID_OUT = sql<{ value: number }, Name>`
  SELECT -TOTAL(min(d.PaymentVal, 0)) AS value FROM bfruReceiptHeader h
  JOIN bfruReceiptDetail d ON d.ReceiptType = h.ReceiptType AND d.ReceiptNumber = h.ReceiptNumber
  WHERE h.DocumentType = ? AND h.DocumentNumber = ? AND h.ReceiptStatusID <> 'C'`;
/** What is left of what was kept for him. */
const KEPT = sql<AdvanceNote, Name>`
  SELECT n.* FROM bfruAdvanceNoteHeader h
  JOIN bfrdAdvanceNote n ON n.AdvanceNoteNumber = h.AdvanceNoteNumber AND n.CustomerID = h.CustomerID
  WHERE h.DocumentType = ? AND h.DocumentNumber = ? AND h.AdvanceNoteStatusID <> 'C' AND ${asMoney('n.AdvanceNoteRemainingVal')} > 0`;

/** What came back to him in points. */
const POINTS = sql<PointMove, Name>`
  SELECT PointTransactionID, CustomerID, LoyaltyProgramID, LoyaltyProgramTierID, LoyaltyProgramTierPointValue, DocumentTypeID,
    DocumentNumber, PointQty, PointValue, PointExpiryDate, PointTransactionDate, PointTransactionFiscDate, RefPointTransactionID,
    RefPointTransactionDate
  FROM bfruLoyaltyProgramPointTransaction WHERE DocumentTypeID = ? AND DocumentNumber = ? ORDER BY Id`;

/** What he has lost of promotions. */
const LOST = [bfruProOutput, bfruProInput, bfruPromotionLoyaltyProgramPointOutput].map((table) => ({
  table,
  rows: sql<Record<string, SqlValue>, Name>`
    SELECT * FROM ${table.name} WHERE DocumentTypeID = ? AND DocumentNumber = ? ORDER BY Id`,
}));

type NamedItem = Item & Record<`ItemUnit${1 | 2 | 3 | 4}Short`, string | null>;
const shortOf = (unit: number): string =>
  `(SELECT ItemUnitShort FROM bfrdItemUnit WHERE ItemUnitID = i.ItemUnitID${unit}) AS ItemUnit${unit}Short`;
const ITEMS = sql<NamedItem, [itemIds: string]>`
  SELECT i.*, ${[1, 2, 3, 4].map(shortOf).join(', ')} FROM bfrdItem i WHERE ItemID IN (SELECT value FROM json_each(?))`;
type Taxed = Pick<Customer, `Tax${1 | 2 | 3}Applicable`>;
const TAXED = sql<Taxed, [customerId: number]>`
  SELECT Tax1Applicable, Tax2Applicable, Tax3Applicable FROM bfrdCustomer WHERE CustomerID = ?`;

/** How the invoice is paid, and what of it is not. */
export interface Refund {
  cash: number;
  /** From what was kept for him, by the number of the note. */
  notes: readonly { number: string; value: number }[];
  owed: number;
  /** Beside the money. */
  points: number;
}

export async function readRefund(
  { utils }: App,
  tx: Transaction,
  { VoucherNumber, VoucherTotalVal, VoucherType }: ListedVoucher,
): Promise<Refund> {
  let left = VoucherTotalVal;
  const take = (value: number): number => {
    const taken = Math.min(left, utils.toMoney(value));
    left = utils.toMoney(left - taken);
    return taken;
  };
  const cash = take((await tx.getRecord(PAID_OUT, VoucherType, VoucherNumber))!.value);
  const kept = await tx.getData(KEPT, VoucherType, VoucherNumber);
  const notes = kept.map((note) => ({
    number: note.AdvanceNoteNumber,
    value: take(note.AdvanceNoteRemainingVal),
  }));
  const points = sumOf(await tx.getData(POINTS, VoucherType, VoucherNumber), ({ PointQty }) => PointQty);
  return { cash, notes: notes.filter(({ value }) => value > 0), owed: left, points: exact(points) };
}

/** The kind of invoice: what he owes is on credit. */
export const codeOf = (refund: Refund) => (refund.owed > 0 ? 'CREDITINV' : 'CASHINV');

/** The `CustomerSalesDirectionID` of customers who are a part of the company: the tax authority hears of nothing that they get. */
const INTERNAL = 3;

/** What the invoice is made of. */
interface Reversal {
  header: ReturnHeader;
  lines: readonly ReturnDetail[];
  batches: readonly ReturnBatchDetail[];
  /** What the return has brought into the van. */
  moves: readonly VanStockMove[];
  invoice: NumberedVoucher;
  refund: Refund;
  /** The moment of all its rows, as its e-invoice tells it. */
  made: Pick<DocumentSave, 'date' | 'fiscDate' | 'madeBy'>;
}

/** Answers the invoice; nothing when there is none, which the user knows. */
export async function reverseReturn(app: App, voucher: ListedVoucher): Promise<NumberedVoucher | undefined> {
  const { core, data, einvoice, sales, tolka } = app;
  const name: Name = [voucher.VoucherType, voucher.VoucherNumber];
  const { header, ...goods } = await data.transaction(async (tx) => ({
    header: await tx.getRecord(HEADER, ...name),
    lines: merged(await tx.getData(LINES, ...name)),
    batches: await tx.getData(BATCHES, ...name),
    moves: await tx.getData(MOVED, ...name),
  }));
  if (!header) return void (await core.showMessage('NoVoucher'));
  const { CustomerID, LineOfBusinessID: LOBID } = header;
  const itemIds = goods.lines.map(({ ItemID }) => ItemID);
  let invoice: NumberedVoucher | undefined;
  let refund!: Refund;
  let made!: Reversal['made'];
  const plan: IssuePlan = {
    CustomerID,
    LOBID,
    itemIds,
    read: async (tx, { buyer }) => {
      const { date, fiscDate, madeBy } = new DocumentSave(app, tx);
      made = { date, fiscDate, madeBy };
      refund = await readRefund(app, tx, voucher);
      const numbered = await tolka.getOwnerVou(tx, codeOf(refund), LOBID);
      invoice = numbered.ok ? numbered.vou : undefined;
      if (!invoice || !tolka.isEInvoicing() || buyer.CustomerSalesDirectionID === INTERNAL) return [];
      const document = {
        InvoiceGuid: crypto.randomUUID(),
        InvoiceNumber: invoice.VouNumber,
        InvoiceType: invoice.VouTypeID,
        InvoiceDate: date,
        InvoiceTypeCode: '388',
        InvoiceDocumentReference: null,
        PaymentInstructionNote: null,
      } as const;
      const items = await tx.getHash('ItemID', ITEMS, JSON.stringify(itemIds));
      const taxed = await tx.getRecord(TAXED, CustomerID);
      const lines = factsOf(goods.lines, items, taxed);
      // Free goods alone are worth nothing to the authority.
      return lines.length > 0 ? [{ document, lines }] : [];
    },
    write: async (tx, save, again) => {
      const [VouTypeID, VouNumber] = name;
      await sales.refuseCancelled(tx, save, [{ VouTypeID, VouNumber }]);
      if (await isReversed(tx, voucher)) save.refuse('AlreadyReversed');
      const taken = await save.takeNumber(codeOf(refund), LOBID);
      // Another document has taken the number that the e-invoice tells.
      if (taken.VouNumber !== invoice?.VouNumber) again();
      await writeInvoice(app, tx, save, { header, ...goods, invoice: taken, refund, made });
      await writePayment(app, tx, save, { header, ...goods, invoice: taken, refund, made }, again);
      await giveAgain(tx, save, { header, invoice: taken, made });
    },
  };
  const eInvoices = await core.busy('reversing', () => einvoice.issue(plan));
  if (!eInvoices) return undefined;
  const sent = await einvoice.send(eInvoices, { allowAutoCancellation: true });
  await sent.tell?.();
  return invoice;
}

// The goods ------------------------------------------------------------------------------------------------------------

/** What comes back from several invoices has a row for each on a return, and one on an invoice. */
function merged(lines: readonly ReturnDetail[]): ReturnDetail[] {
  const places = grouped(lines, ({ ItemBatch, ItemID, ItemStatusID }) =>
    [ItemID, ItemStatusID, ItemBatch].join(),
  );
  return [...places.values()].map(([first, ...others]) => {
    if (others.length === 0) return first!;
    const line = { ...first! };
    const summed = Object.keys(line).filter((column) => /^Return.*(Qty|Val)$/.test(column));
    for (const column of summed as 'ReturnItemQty'[])
      line[column] = exact(others.reduce((sum, other) => sum + other[column], line[column]));
    const { ReturnItemQty, ReturnItemQtyPriceVal } = line;
    return ReturnItemQty ? { ...line, ReturnItemPrice: ReturnItemQtyPriceVal / ReturnItemQty } : line;
  });
}

/** What its e-invoice says. */
const factsOf = (
  lines: readonly ReturnDetail[],
  items: ReadonlyMap<number, NamedItem>,
  taxed: Taxed | undefined,
): LineFacts[] =>
  lines
    .filter(({ ReturnItemQty }) => ReturnItemQty > 0)
    .map((line, ItemSequence) => ({
      // The company may sell it no longer.
      item: items.get(line.ItemID) ?? {
        ItemID: line.ItemID,
        ItemNameLan1: String(line.ItemID),
        NumberOfUnits: 1,
      },
      ItemSequence,
      ItemQty: line.ReturnItemQty,
      ItemTaxPercent: line.ReturnItemTaxPer,
      ...worthOf(line),
      taxes: [taxed?.Tax1Applicable, taxed?.Tax2Applicable, taxed?.Tax3Applicable],
    }));

function worthOf(line: ReturnDetail): Pick<LineFacts, 'price' | 'value' | 'discount' | 'tax'> {
  // Excise and extra charges are taxed like the goods: prices hold them.
  const charges = line.ReturnItemExtraChargeVal + line.ReturnItemTaxExciseTotalVal;
  return {
    price: line.ReturnItemPrice,
    value: line.ReturnItemQtyPriceVal + charges,
    discount: line.ReturnItemTotalDiscountVal,
    tax: line.ReturnItemTaxVal,
  };
}

/** The row of an invoice that says the same as that of a return: `InvoiceItemQty` is `ReturnItemQty`. */
const asInvoice = ({ columns }: Table, returned: object, own: object): Record<string, unknown> =>
  Object.fromEntries(
    Object.keys(columns).map((column) => {
      const from = column.replace(/^Invoice/, 'Return');
      const values = { ...returned, ...own } as Record<string, unknown>;
      return [column, column in own ? values[column] : (values[from] ?? null)];
    }),
  );

async function writeInvoice(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  reversal: Reversal,
): Promise<void> {
  const { batches, header, invoice, lines, made, moves } = reversal;
  const { CustomerID, ReturnNumber, ReturnTotalVal, ReturnType } = header;
  const key = { InvoiceType: invoice.VouTypeID, InvoiceNumber: invoice.VouNumber };
  const dated = { InvoiceDate: made.date, InvoiceFiscDate: made.fiscDate, YearID: made.madeBy.YearID };
  await save.insertData({
    bfruInvoiceHeader: [
      asInvoice(bfruInvoiceHeader, header, {
        ...made.madeBy,
        ...key,
        ...dated,
        InvoiceSerial: invoice.CurrentSerial,
        InvoiceBarcode: invoice.VouBarcode,
        InvoiceStatusID: 'A',
        DigitalSignature: null,
        DigitalSignatureCode: null,
        ConfirmLogStr: null,
        InvoiceNote: null,
        IsDeliveryNote: 0,
        InvoiceIsUnpaid: 0,
        IsNetPrice: 1,
      }),
    ],
    bfruInvoiceDetail: lines.map((line) => asInvoice(bfruInvoiceDetail, line, { ...key, ...dated })),
    bfruInvoiceBatchDetail: batches.map((row) =>
      asInvoice(bfruInvoiceBatchDetail, row, { ...key, ...dated }),
    ),
  });
  await save.insert(bfruReversalVoucher, [
    {
      ...key,
      CustomerID,
      VoucherType: ReturnType,
      VoucherNumber: ReturnNumber,
      HHUserID: made.madeBy.HHUserID,
      ReversalDate: made.date,
    },
  ]);
  await keepSoldLines(tx, invoice);
  const taken = moves.map(
    ({ MoveCWQty, MoveQty, ...place }): StockMove => ({ ...place, Qty: -MoveQty, CWQty: -MoveCWQty }),
  );
  await app.tolka.moveVanStock(tx, invoice, taken);
  const short = await shortItem(tx, taken);
  if (short) save.refuse('reversedGoodsGone', app.core.lan(short, 'ItemName'));
  await save.post(dayWork(made.date, { invoice }, { sold: ReturnTotalVal }));
  const { VouNumber, VouTypeID } = invoice;
  await save.demand(app.action.onConfirmInvoice(tx, ReturnTotalVal, VouTypeID, VouNumber, made.date, true));
}

/** Promotions count no more than they have. */
async function giveAgain(
  tx: Transaction,
  save: DocumentSave,
  { header, invoice, made }: Pick<Reversal, 'header' | 'invoice' | 'made'>,
): Promise<void> {
  const name: Name = [header.ReturnType, header.ReturnNumber];
  const document = { DocumentTypeID: invoice.VouTypeID, DocumentNumber: invoice.VouNumber };
  const spent = (await tx.getData(POINTS, ...name)).map((point) => ({
    ...point,
    ...document,
    PointTransactionID: crypto.randomUUID(),
    PointQty: -point.PointQty,
    PointValue: -point.PointValue,
    PointTransactionDate: made.date,
    PointTransactionFiscDate: made.fiscDate,
  }));
  await postPoints(save, spent);
  for (const { rows, table } of LOST) {
    const lost = await tx.getData(rows, ...name);
    const own = { ...document, DocumentDate: made.date };
    const columns = Object.keys(table.columns);
    const given = lost.map((row) => ({ ...row, ...own }) as Record<string, SqlValue>);
    await save.insertData({
      [table.name]: given.map((row) => Object.fromEntries(columns.map((column) => [column, row[column]]))),
    });
  }
}

// Its payment ----------------------------------------------------------------------------------------------------------

async function writePayment(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  { header, invoice, made, refund }: Reversal,
  again: () => never,
): Promise<void> {
  const { CustomerID, LineOfBusinessID, ReturnTotalVal: InvoiceTotalVal } = header;
  const { InvoiceNearDueDate, ...standing } = await standingOf(app, tx, CustomerID, made.date);
  const InvoicePaidVal = app.utils.toMoney(InvoiceTotalVal - refund.owed);
  const { InvoiceDueDate } = standing;
  const named = { InvoiceType: invoice.VouTypeID, InvoiceNumber: invoice.VouNumber };
  if (refund.owed > 0) {
    const debt = {
      ...named,
      CustomerID,
      InvoiceDate: made.date,
      InvoiceDueDate,
      InvoiceTotalVal,
      InvoicePaidVal,
      PaymentStatusID: 'N',
    };
    await save.insert(bfruInvoiceAging, [debt]);
    await save.post(owed(app, { ...debt, InvoiceNearDueDate, LineOfBusinessID }));
  }
  if (InvoicePaidVal <= 0) return;

  const receipt = await save.takeNumberAlong('RECEIPT', LineOfBusinessID);
  const { YearID } = made.madeBy;
  const key = { YearID, ReceiptType: receipt.VouTypeID, ReceiptNumber: receipt.VouNumber };
  const payments = paymentsOf(app, refund, receipt);
  await save.insert(bfruReceiptHeader, [
    {
      ...made.madeBy,
      ...key,
      CustomerID,
      LineOfBusinessID,
      ReceiptSerial: receipt.CurrentSerial,
      ReceiptBarcode: receipt.VouBarcode,
      ReceiptStatusID: 'A',
      ReceiptDate: made.date,
      ReceiptFiscDate: made.fiscDate,
      ReceiptTotalVal: InvoicePaidVal,
      ReceiptTotalAllowance: 0,
      DocumentType: invoice.VouTypeID,
      DocumentNumber: invoice.VouNumber,
      isFromCollectionPlan: 0,
      _OutstandingInvoices: standing.OutstandingInvoices,
      _CustomerCreditLimit: standing.CustomerCreditLimit,
    },
  ]);
  await save.insert(
    bfruReceiptDetail,
    payments.map((payment) => ({ ...key, ...payment })),
  );
  await save.insert(bfruReceiptInvoice, [
    {
      ...key,
      ...named,
      InvoiceTotalVal,
      InvoicePaidVal,
      ReceiptPaymentVal: InvoicePaidVal,
      InvoiceTotalPaidVal: InvoicePaidVal,
      InvoicePaymentAllowance: 0,
      InvoiceCustomAllowance: 0,
      _InvoiceDate: made.date,
      _InvoiceDueDate: refund.owed > 0 ? InvoiceDueDate : made.date,
      _InvoiceRemainingVal: refund.owed,
    },
  ]);
  const spent = spentNotes(receipt, CustomerID, payments);
  await save.post([...moneyInHand(made.date, receipt, payments), ...spent]);
  if (await overspent(tx, spent)) again();
  await save.post(dayWork(made.date, { receipt }, { payments }));
  const { VouNumber, VouTypeID } = receipt;
  await save.demand(app.action.onConfirmPayment(tx, InvoicePaidVal, VouTypeID, VouNumber, made.date, true));
}

function paymentsOf({ tolka, utils }: App, { cash, notes }: Refund, receipt: NumberedVoucher): ReceiptLine[] {
  const CurrencyID = tolka.getSetting('BaseCurrencyID', 0);
  const line = { CurrencyID, Checked: 1 } as const;
  const lines: PaymentLine[] = [
    { ...line, PaymentTypeID: CASH, Value: cash },
    ...notes.map(({ number, value }) => ({
      ...line,
      PaymentTypeID: ADVANCE_NOTE,
      Number: number,
      Value: value,
    })),
  ];
  const payment = paymentOf(lines, {
    CurrencyID,
    InvoiceTotalVal: 0,
    InvoiceCustomAllowance: 0,
    pointsSpent: 0,
    cash: { isTaken: true, isFilled: false, givesWay: false },
    toMoney: (value) => utils.toMoney(value),
  });
  return receiptLines(payment, receipt.VouNumber, CurrencyID);
}
