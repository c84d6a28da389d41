/** Saves a collection: the receipt with its payments and invoices, and whatever changes with them. */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import { dayWork } from '../../core/product/dayCounters.ts';
import { advanceNoteRows } from '../../core/product/money.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { ReceiptDetail, ReceiptInvoice } from '../../data/tables/receipts.ts';
import type { CustomerCode } from '../../documents/CustomerCode.ts';
import { type ChargedDocument, chargeChecks, slipFor, tellCharge } from '../../documents/charge.ts';
import {
  confirmDocument,
  type DocumentDraft,
  makeAgain,
  type NumberedDocument,
} from '../../documents/confirmDocument.ts';
import { customerLoyaltyProgramTierUpgrade } from '../../documents/loyaltyTiers.ts';
import { payDebts } from '../../documents/payDebts.ts';
import { pictureRows } from '../../documents/pictures.ts';
import { type PointDocument, pointsTold, postPoints, spendPoints } from '../../documents/pointMoves.ts';
import { receivePayments } from '../../documents/receivePayments.ts';
import type { RewardDocuments } from '../../sales/model/rewards.ts';
import type { Check } from '../../ui/asking/agree.ts';
import type { UserAsker } from '../../ui/asking/UserAsker.ts';
import { readStanding } from '../../ui/payment/customerStanding.ts';
import { fieldLimits } from '../../ui/payment/fieldLimits.ts';
import { onlinePayments, receiptLines } from '../../ui/payment/paymentOf.ts';
import type { WaysToPay } from '../../ui/payment/WaysToPay.ts';
import { type Collection, nameOf } from './Collection.ts';
import { collectionChecks, isAllowanceApproved } from './collectionChecks.ts';
import { readOpenInvoices } from './queries.ts';

/**
 * Checks get the collection inside the draft, beside fields such as `app`, `vou` and `rehearse`,
 * so they need no access to the screen.
 */
type Draft = DocumentDraft & { collection: Collection };

/** Whatever takes money for open invoices. */
export interface CollectingScreen extends ScreenController {
  readonly asker: UserAsker;
  readonly collection: Collection;
  readonly ways: WaysToPay;
  readonly code: CustomerCode;
  /** The receipt. */
  readonly vou: NumberedVoucher;
}

// The customer's code and his money ------------------------------------------------------------------------------------

/** The values of `RequireOTPForMobileOperations` with which he confirms each collection, or those that cost him points. */
const CONFIRMED = [4, 5, 6, 9, 10, 11];
const CONFIRMED_WITH_POINTS = 12;

/** As the company's records name it, whatever language the app speaks. */
const OPERATION = 'Credit collection';

/**
 * The outer call takes `code` from the screen, the inner one is the check itself. Modes 4, 5, 6,
 * 9, 10 and 11 ask for the code at each collection. Mode 12 depends on the points: with a
 * `pointsValue` of 50 it asks, with 0 it returns undefined, which is no objection. Other modes ask
 * nothing.
 */
const hasCode =
  ({ code }: CollectingScreen): Check<Draft> =>
  ({ app, collection, vou }) => {
    const { customer, payment, pointsValue, receipt } = collection;
    const mode = app.tolka.getCustomerSetting('RequireOTPForMobileOperations', customer.CustomerID, 1);
    if (!CONFIRMED.includes(mode) && !(mode === CONFIRMED_WITH_POINTS && pointsValue > 0)) return undefined;
    // `agreedOn` lists what each invoice gets and what each payment line brings, so it changes
    // with the split and not just with the total. 100 paid in one way and 60 plus 40 paid in two
    // ways give different strings, though `ReceiptTotalVal` is 100 both times.
    return code.objection({
      agreedOn: JSON.stringify([
        receipt.invoices.map((one) => [nameOf(one), one.InvoiceTotalPaidVal]),
        payment.lines.map(({ PaymentTypeID, Value }) => [PaymentTypeID, Value]),
      ]),
      figures: { collected: receipt.ReceiptTotalVal, points: pointsValue },
      OperationDescLan1: OPERATION,
      OperationDescLan2: 'تحصيل الفواتير',
      OperationDescLan3: OPERATION,
      OperationDescLan4: OPERATION,
      VoucherType: OPERATION,
      VoucherNumber: vou.VouNumber,
      VoucherValue: receipt.ReceiptTotalVal,
      LoyaltyPaymentValue: pointsValue,
    });
  };

/** The collection, as terminals and wallets have to know it. */
export const chargedCollection = (
  collection: Collection,
  vou: NumberedVoucher,
): Omit<ChargedDocument, 'rehearse'> => ({
  app: collection.app,
  id: collection.entered.id,
  CustomerID: collection.customer.CustomerID,
  due: collection.receipt.ReceiptTotalVal,
  payments: collection.payments ?? [],
  online: onlinePayments(collection.payment),
  // Wrapped in an arrow function, so that `this` is still the collection when the charging code
  // calls it.
  pay: (payments) => collection.pay(payments),
  numbers: { transactionDate: toTolkaString(collection.app.core.getDate()), invoice: vou, receipt: vou },
});

/**
 * Fits the general charge checks to this draft. Each one gets a charged document built at the
 * moment it runs, and so sees the payments as they are then. `rehearse` is added here because
 * `chargedCollection` leaves it out.
 */
const isCharged = chargeChecks.map(
  (check): Check<Draft> =>
    ({ collection, rehearse, vou }) =>
      check({ ...chargedCollection(collection, vou), rehearse }),
);

// The save -------------------------------------------------------------------------------------------------------------

/** The value of `ConfirmReceiptNextScreen` with which the company hears of each collection at once. */
const TOLD_AT_ONCE = 1;

/**
 * What a caller may add to the common save. Left out, there are no further checks, the menu code
 * is 'sales-collection' and nothing is written beyond the collection.
 */
interface Special {
  checks?: readonly Check<Draft>[];
  menuCode?: string;
  /** Saves more with it. */
  write?: (tx: Transaction, save: DocumentSave) => Promise<unknown>;
}

/**
 * Gives `confirmDocument` the steps of the save as callbacks, which share the local `earned`:
 * `prepare` sets it, `write` stores its documents and `follow` sends their e-invoices. So
 * `prepare` has to succeed before `write`; with `earned` still undefined, `writeCollection` would
 * end in `makeAgain`.
 */
export async function saveCollection(
  screen: CollectingScreen,
  { checks = [], menuCode = 'sales-collection', write }: Special = {},
): Promise<void> {
  const { app, asker, collection, tolka, utils, vou } = screen;
  // Decides two things below: the events that are named for the upload, and whether the last step
  // of `follow` gives a function that opens 'sales-viewsales'. Without the setting it is 0, so the
  // list of events is empty and that step gives false.
  const isTold = tolka.getSetting('ConfirmReceiptNextScreen', 0) === TOLD_AT_ONCE;
  let earned: Earned | undefined;
  // False when the rewards could not be made. A collection without rewards gives true, since
  // `makeEarned` then returns an object whose `documents` are undefined. A second call replaces
  // `earned`, so nothing made for an earlier state is kept.
  const prepare = async (at: Date): Promise<boolean> => {
    earned = await makeEarned(collection, at);
    return earned !== undefined;
  };
  // The collection's own checks are listed first, then the caller's, the approval of the allowance
  // and the field limits. The customer's code and the charging are kept for `lastChecks`, with the
  // code ahead of the charge.
  await confirmDocument(screen, {
    vou,
    asker,
    facts: { collection },
    checks: [
      ...collectionChecks,
      ...checks,
      isAllowanceApproved,
      ...fieldLimits<Draft>(({ collection: { customer, payment }, vou }) => ({
        app,
        vou,
        CustomerID: customer.CustomerID,
        payment,
      })),
    ],
    total: () => utils.moneyText(collection.receipt.ReceiptTotalVal),
    // Tells how many points will go, without posting them. It takes just the moves; `worth` is
    // dealt with in `payWithPoints`, when the collection is written.
    more: async (tx) => {
      const { moves } = await spentPoints(tx, collection, { document: vou, date: '', fiscDate: '' });
      return pointsTold(
        app,
        moves.map(({ PointQty }) => PointQty),
      );
    },
    isSigned: true,
    isPrinted: true,
    // A function, because the slip has to be looked up when it is called: while this object is
    // built, the charge checks have not run yet.
    printed: () => ({ voucherPaymentTransactionID: slipFor(collection.payment) }),
    lastChecks: [hasCode(screen), ...isCharged],
    prepare,
    // The caller's `write` comes second and shares transaction and `save` with the collection. If
    // `writeCollection` throws, it is not reached.
    write: async (tx, save, document) => {
      await writeCollection(tx, save, collection, document, earned);
      await write?.(tx, save);
    },
    menuCode,
    events: isTold ? ['EXTCOLLUPLDWOMED', 'EXTCOLLUPLDWMED'] : [],
    follow: [
      () => sendEInvoices(app, earned),
      () => tellCharge(app, collection.payment),
      () => isTold && (() => app.core.addPanel('sales-viewsales')),
    ],
  });
}

// What he gets for paying ----------------------------------------------------------------------------------------------

/** The documents of what he has earned; none where he takes nothing. */
export interface Earned {
  /** What they were made of. */
  of: string;
  /**
   * Undefined where there were no rewards to make. That is not the same as an undefined `Earned`,
   * which says that making them failed.
   */
  documents: RewardDocuments | undefined;
}

/**
 * Lets rewards be compared by content: `makeEarned` keeps this text, and `writeCollection`
 * compares it with a new one. Order counts too, so the same rewards in another sequence are taken
 * as changed.
 */
const contentsOf = ({ rewards }: Collection): string => JSON.stringify(rewards);

/** Nothing when they cannot be made, which the user knows. */
export async function makeEarned(collection: Collection, at: Date): Promise<Earned | undefined> {
  const { app, customer, LOBID, rewards } = collection;
  // Taken before the `await`, so that it describes the rewards as they are when the request is
  // made. Taken afterwards, it could hide a change that came in while waiting.
  const of = contentsOf(collection);
  if (rewards.length === 0) return { of, documents: undefined };
  const made = await app.vouchers.reward({ CustomerID: customer.CustomerID, LOBID, at, rewards });
  if (made.ok) return { of, documents: made.documents };
  if (made.message) await app.core.showMessage(made.message, made.params);
  return undefined;
}

/** What the tax authority has to see at once. What fails waits there. */
async function sendEInvoices({ einvoice }: App, earned: Earned | undefined) {
  // Without rewards the list is empty, and `send` is called all the same because its `tell` is
  // what this step returns.
  const sent = await einvoice.send(earned?.documents?.eInvoices ?? [], { allowAutoCancellation: false });
  return sent.tell;
}

/** The receipt, and all that changes with it. */
export async function writeCollection(
  tx: Transaction,
  save: DocumentSave,
  collection: Collection,
  document: NumberedDocument,
  earned: Earned | undefined,
): Promise<void> {
  // The order matters. Invoices and rewards are compared with the present state before anything is
  // written. Then come the documents of the rewards and the receipt, whose returned rows the later
  // steps need.
  const { app, customer, payment, receipt } = collection;
  const { CustomerID } = customer;
  const { vou } = document;
  // Read again within the saving transaction, because the amounts in the collection are those from
  // when the invoices were chosen.
  const open = await readOpenInvoices(app, tx, customer);
  for (const invoice of receipt.invoices) {
    // An invoice that is no longer open is not found, and its undefined `RemainingVal` differs
    // from the chosen one just as a changed amount does. Chosen with 100 open and now at 60, or
    // gone altogether, it is refused; still at 100, it passes.
    const now = open.find((one) => nameOf(one) === nameOf(invoice));
    if (now?.RemainingVal !== invoice.RemainingVal)
      save.refuse('InvoicePaidMeanwhile', invoice.InvoiceNumber);
  }
  // New data may have come since, with other promotions.
  if (earned?.of !== contentsOf(collection)) makeAgain();
  // Here `earned` is certainly defined, since an undefined one would have failed the comparison
  // above. When its documents report that they were not written, the save is made again before any
  // row of the receipt exists.
  if (earned.documents && !(await earned.documents.write(tx, save, document))) makeAgain();
  const { isPending, payments, settled } = await writeReceipt(tx, save, collection, document);
  const by = { HHUserID: save.madeBy.HHUserID, CustomerID };
  await save.insertData({ bfruVoucherPicturesData: pictureRows(vou, by, collection.entered.pictures) });
  // Payments, debts and the day's work take the rows that `writeReceipt` has returned, not the
  // collection, so they agree with what the receipt says.
  await receivePayments(app, tx, save, { receipt: vou, CustomerID, rows: payments, payment });
  await payDebts(app, tx, save, { receipt: vou, CustomerID, invoices: settled });
  await save.post(dayWork(save.date, { receipt: vou }, { payments }));
  await payWithPoints(tx, save, collection, vou);
  await keepExcess(tx, save, collection, vou, isPending);
  await save.stampCustomer(CustomerID, '_LastReceiptDate');
  // Last, and with the same transaction, so that the action runs after the receipt, the points and
  // a possible advance note have been dealt with.
  await save.demand(
    app.action.onConfirmPayment(
      ...([tx, receipt.ReceiptTotalVal, vou.VouTypeID, vou.VouNumber, save.date, true] as const),
      collection.entered.ConfirmLogStr,
    ),
  );
}

/** The rows of the receipt. Its draft is printed from them as well, with all invoices that were chosen. */
export async function writeReceipt(
  tx: Transaction,
  save: DocumentSave,
  collection: Collection,
  { signed, vou }: NumberedDocument,
  isDraft = false,
): Promise<{ payments: ReceiptDetail[]; settled: ReceiptInvoice[]; isPending: boolean }> {
  // Reads the customer's standing and inserts rows, nothing more. Debts, points and excess are
  // left to `writeCollection`, which is why a draft can use this method too.
  const { app, customer, entered, isFromCollectionPlan, LOBID, payment, receipt, terms, toMoney } =
    collection;
  const { CustomerID } = customer;
  // `writeCollection` calls this before `payDebts`, so the header shows the outstanding invoices
  // as they were before this receipt settled them.
  const standing = await readStanding(app, tx, CustomerID, save.date);
  // As long as a part of the money has not arrived.
  const isPending = standing.pendingTypes.some((type) => payment.totalOf(type) > 0);
  // Repeated in header, details and invoices, as it ties the three together. `IN_PROCESS` in
  // queries.ts joins on the type and the number.
  const key = { YearID: save.madeBy.YearID, ReceiptType: vou.VouTypeID, ReceiptNumber: vou.VouNumber };
  const payments = receiptLines(payment, vou.VouNumber, terms.CurrencyID).map((line) => ({
    ...key,
    ...line,
  }));
  // A saved receipt leaves out chosen invoices that get nothing, and so `payDebts` does not see
  // them either; a draft keeps them. What remains is worked out per invoice: 100 open, less 5 of
  // promotion and 60 paid, leaves 35.
  const settled = receipt.invoices
    .filter(({ InvoiceTotalPaidVal }) => isDraft || InvoiceTotalPaidVal > 0)
    .map((invoice) => ({
      ...key,
      InvoiceType: invoice.InvoiceType,
      InvoiceNumber: invoice.InvoiceNumber,
      InvoiceTotalVal: invoice.InvoiceTotalVal,
      InvoicePaidVal: invoice.InvoicePaidVal,
      ReceiptPaymentVal: invoice.InvoicePaidVal,
      InvoicePaymentAllowance: invoice.InvoicePaymentAllowance,
      InvoiceCustomAllowance: invoice.InvoiceCustomAllowance,
      InvoiceTotalPaidVal: invoice.InvoiceTotalPaidVal,
      _InvoiceDate: invoice.InvoiceDate,
      _InvoiceDueDate: invoice.InvoiceDueDate,
      _InvoiceRemainingVal: toMoney(
        invoice.RemainingVal - invoice.promotionDiscount - invoice.InvoiceTotalPaidVal,
      ),
    }));
  // One pending payment type makes the whole receipt pending: with 70 in cash and 30 by a type
  // listed in `pendingTypes`, the status is 'P', and `getInProcessInvoices` finds its invoices.
  // Otherwise it is 'A'. The allowance in the header adds the system's and the entered one, so 3
  // and 2 give 5.
  await save.insertData({
    bfruReceiptHeader: [
      {
        ...save.madeBy,
        ...signed,
        ...key,
        CustomerID,
        ReceiptSerial: vou.CurrentSerial,
        ReceiptBarcode: vou.VouBarcode,
        LineOfBusinessID: LOBID,
        ReceiptStatusID: isPending ? 'P' : 'A',
        ReceiptDate: save.date,
        ReceiptFiscDate: save.fiscDate,
        ReceiptTotalVal: receipt.ReceiptTotalVal,
        ReceiptTotalAllowance: toMoney(receipt.SystemAllowance + entered.InvoiceCustomAllowance),
        ReceiptRefNumber: entered.ReceiptRefNumber,
        ReceiptNote: entered.ReceiptNote,
        DocumentType: null,
        DocumentNumber: null,
        isFromCollectionPlan,
        _OutstandingInvoices: standing.OutstandingInvoices,
        _CustomerCreditLimit: standing.CustomerCreditLimit,
      },
    ],
    bfruReceiptDetail: payments,
    bfruReceiptInvoice: settled,
  });
  return { payments, settled, isPending };
}

/** The points that he pays with. */
async function spentPoints(
  tx: Transaction,
  { app, customer: { CustomerID }, pointsValue: value, toMoney }: Collection,
  receipt: Pick<PointDocument, 'document' | 'date' | 'fiscDate'>,
): ReturnType<typeof spendPoints> {
  // Without points `spendPoints` is not called. The result then has no moves and no `worth`, so
  // `payWithPoints` neither refuses nor posts anything.
  return value > 0 ? spendPoints(app, tx, { ...receipt, CustomerID, toMoney, value }) : { moves: [] };
}

/**
 * Works out the moves anew with the transaction and dates of the save. Those told to the user
 * before he confirmed are not reused.
 */
async function payWithPoints(
  tx: Transaction,
  save: DocumentSave,
  collection: Collection,
  document: NumberedVoucher,
): Promise<void> {
  const { app, customer } = collection;
  const { date, fiscDate } = save;
  const { moves, worth } = await spentPoints(tx, collection, { document, date, fiscDate });
  // Compared with undefined, not tested for truth, so that a `worth` of 0 is refused as well.
  if (worth !== undefined) save.refuse('PaymentExceedsCustomerPointBalance', app.utils.moneyText(worth));
  if (moves.length === 0) return;
  await postPoints(save, moves);
  // Reached only when points were moved, and after they are posted.
  await customerLoyaltyProgramTierUpgrade(app, tx, save, customer.CustomerID);
}

/** Money that no invoice has taken stays the customer's. How he paid it the receipt says. */
async function keepExcess(
  tx: Transaction,
  save: DocumentSave,
  { app, customer, receipt }: Collection,
  document: NumberedVoucher,
  isPending: boolean,
): Promise<void> {
  // Returns before a number is taken, so that a receipt without excess uses up no number of the
  // advance notes. With an excess of 20, a note of 20 gets a number of its own, refers to the
  // receipt by `document` and is pending when the receipt is.
  if (receipt.excess <= 0) return;
  const vou = await save.takeNumberAlong('ADVANCENOTE');
  const { CustomerID } = customer;
  const advance = { CustomerID, value: receipt.excess, document, isPending };
  const { note, rows } = await advanceNoteRows(app, tx, save, vou, advance);
  await save.insertData(rows);
  await save.post([note]);
}
