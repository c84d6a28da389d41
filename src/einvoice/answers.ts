/** What the tax authority has said of e-invoices, as the user reads it, and what follows when it does not take one. */
import type { App } from '../app.ts';
import { readObject } from '../base/encodings.ts';
import type { Complaint } from '../core/messages/questionEntries.ts';
import { sql } from '../data/sql.ts';
import { keyOfEInvoice, type ZatcaVoucher } from '../data/tables/einvoice.ts';
import './messages.ts';
import { unpack } from './packed.ts';
import { Cancelled, type Result, type Standing, showResults } from './resultBox.ts';
import { type Clearance, ClearanceStatus, NOTHING, type Remark } from './taxGateways.ts';
import { UNHEARD } from './waitingInvoices.ts';

/** A sent e-invoice with what came back. */
export interface Answered {
  record: ZatcaVoucher;
  reply: Clearance;
}

interface Told {
  /** A voucher whose e-invoice is rejected is cancelled, as far as the company wants it. Those that have waited are in any case. */
  allowAutoCancellation: boolean;
  /** Of the others the user hears only when they are rejected. */
  isTold: (record: ZatcaVoucher) => boolean;
}

/** What has become of vouchers of which the user hears in any case. */
interface Fate {
  isCancelled: boolean;
  /** All are cleared without a remark: a line has told it, which nobody has to close. */
  isCleared: boolean;
}

export async function tellAnswers(
  app: App,
  answers: readonly Answered[],
  { allowAutoCancellation, isTold }: Told,
): Promise<Fate> {
  const told: Result[] = [];
  let isCancelled = false;
  for (const sale of salesIn(answers)) {
    const isFollowed = allowAutoCancellation || !sale.some(({ record }) => isTold(record));
    const { isGone, isKnown } = isFollowed ? await followRejection(app, sale) : STAYS;
    isCancelled ||= isGone && sale.some(({ record }) => isTold(record));
    if (isKnown) continue;
    const heard = sale.filter((one) => isRejected(one) || (isCleared(one) && isTold(one.record)));
    told.push(...heard.map((one) => resultOf(one, isGone)));
  }
  const isPlain = told.length > 0 && told.every(({ standing }) => standing === 'cleared');
  const numbers = app.utils.series(told.map(({ VoucherNumber }) => VoucherNumber));
  if (isPlain) app.core.tell(told.length > 1 ? 'MultipleZatcaClearedMessage' : 'voucherClearance', [numbers]);
  else if (told.length > 0) await showResults(app, told);
  await noteHeard(app, answers);
  return { isCancelled, isCleared: isPlain };
}

const isRejected = ({ reply }: Answered): boolean => reply.invoiceStatusID === ClearanceStatus.rejected;
const isCleared = ({ reply }: Answered): boolean => reply.invoiceStatusID === ClearanceStatus.cleared;

/** What was saved together: an invoice, the credit note about it, what came back. */
function salesIn(answers: readonly Answered[]): Iterable<Answered[]> {
  const sales = new Map<string, Answered[]>();
  for (const one of answers) {
    const { CustomerID, VoucherDate } = one.record;
    const moment = `${CustomerID} ${VoucherDate}`;
    sales.set(moment, [...(sales.get(moment) ?? []), one]);
  }
  return sales.values();
}

// What is rejected ----------------------------------------------------------------------------------------------------

interface Followed {
  /** The sale is cancelled. */
  isGone: boolean;
  /** The user was asked, and knows what the authority has said. */
  isKnown: boolean;
}
const STAYS: Followed = { isGone: false, isKnown: false };

/** The value of `ZatcaRejectedMobileReturnsCancellationModeID` with which nothing is cancelled that holds goods in both directions. */
const NEVER = 1;

async function followRejection(app: App, sale: readonly Answered[]): Promise<Followed> {
  const rejected = sale.filter(isRejected);
  const setting = app.tolka.zatcaSetting;
  const mode = setting?.ZatcaRejectedVoucherCancellationModeID;
  for (const one of rejected) {
    const state = await stateOf(app, one);
    if (state?.StatusID === 'C') return { isGone: true, isKnown: false };
    if (
      state?.isEarned ||
      (state?.isExchange && setting?.ZatcaRejectedMobileReturnsCancellationModeID === NEVER)
    )
      return STAYS;
  }
  // Of what counts in part nothing can be cancelled.
  if (rejected.length === 0 || sale.some(isCleared)) return STAYS;
  if (mode === Cancelled.byItself) return { isGone: await cancel(app, rejected), isKnown: false };
  if (mode !== Cancelled.ifWanted) return STAYS;
  const results = rejected.map((one) => resultOf(one, false));
  const isWanted = await showResults(app, results, { mayCancel: true });
  const isGone = isWanted && (await cancel(app, rejected));
  const numbers = results.map(({ VoucherNumber }) => VoucherNumber);
  if (isGone) app.core.tell('ZatcaErrorCancelled', [app.utils.series(numbers)]);
  return { isGone, isKnown: true };
}

/** With a voucher goes what was saved together with it. */
async function cancel(app: App, rejected: readonly Answered[]): Promise<boolean> {
  for (const [index, one] of rejected.entries()) {
    const state = await stateOf(app, one);
    if (state?.StatusID === 'C' || (index > 0 && !state)) continue;
    const { VoucherNumber: VouNumber, VoucherType: VouTypeID } = one.record;
    if (!(await app.sales.cancelVoucher({ VouTypeID, VouNumber }, { isRejected: true }))) return false;
  }
  return true;
}

interface State {
  /** "C" when it is cancelled. */
  StatusID: string;
  /** He has paid for it: with the voucher would go his payment. */
  isEarned: 0 | 1;
  /** Goods were sold, and others came back: one would go with the other. */
  isExchange: 0 | 1;
}
const isExchange = (type: string, number: string): string => `EXISTS (SELECT 1 FROM bfruReturnHeader r
  JOIN bfruReturnDetail d ON d.ReturnType = r.ReturnType AND d.ReturnNumber = r.ReturnNumber
  WHERE r._InvoiceType = ${type} AND r._InvoiceNumber = ${number} AND d.ReturnItemQty + d.ReturnItemBonusTotalQty > 0)`;
const STATE = sql<State, [type: number, number: string]>`
  SELECT InvoiceStatusID AS StatusID, _ReceiptNumber IS NOT NULL AS isEarned, ${isExchange('h.InvoiceType', 'h.InvoiceNumber')} AS isExchange
    FROM bfruInvoiceHeader h WHERE InvoiceType = ?1 AND InvoiceNumber = ?2
  UNION ALL SELECT ReturnStatusID, _ReceiptNumber IS NOT NULL, ${isExchange('h._InvoiceType', 'h._InvoiceNumber')}
    FROM bfruReturnHeader h WHERE ReturnType = ?1 AND ReturnNumber = ?2`;

/** How its voucher stands; nothing where this device does not have it. */
const stateOf = ({ data }: App, { record }: Answered): Promise<State | undefined> =>
  data.transaction((tx) => tx.getRecord(STATE, record.VoucherType, record.VoucherNumber));

// What was answered before --------------------------------------------------------------------------------------------

const REJECTED = sql<ZatcaVoucher>`SELECT * FROM bfruZatcaVoucher v WHERE ${UNHEARD} ORDER BY Id`;

async function unheardAnswers({ data }: App): Promise<Answered[]> {
  const records = await data.transaction((tx) => tx.getData(REJECTED));
  return records.map((record) => ({ record, reply: replyIn(record) }));
}

/** Answers with the rejections that nobody has heard of before them. */
export async function withUnheard(app: App, answers: readonly Answered[]): Promise<Answered[]> {
  const own = new Set(answers.map(({ record }) => record.VoucherGuid));
  const others = (await unheardAnswers(app)).filter(({ record }) => !own.has(record.VoucherGuid));
  return [...others, ...answers];
}

/** Tells of them, and has follow what the company or the user wants. */
export async function tellRejected(app: App): Promise<void> {
  await tellAnswers(app, await unheardAnswers(app), { allowAutoCancellation: true, isTold: () => true });
}

/** Tells at once that a voucher was rejected, where the app was killed over it. What is to follow does so with the next that are sent. */
export async function tellUnheard(app: App, number: string): Promise<boolean> {
  const unheard = (await unheardAnswers(app)).filter(({ record }) => record.VoucherNumber === number);
  if (unheard.length === 0) return false;
  void app.core.run(() => tellStored(app, unheard[0]!.record));
  return true;
}

/** The user knows, and what was to follow has. */
export async function noteHeard({ core, data }: App, answers: readonly Answered[]): Promise<void> {
  const rejected = answers.filter(isRejected);
  if (rejected.length === 0) return;
  const heard = rejected.map(({ record }) => ({ pk: keyOfEInvoice(record), dt: { _IsUnheard: 0 } }));
  await data.transaction((tx) => tx.updateData({ bfruZatcaVoucher: heard }));
  core.onPanelChange('saved', {});
}

type Stored = Pick<ZatcaVoucher, 'VoucherNumber' | 'VoucherDate' | 'ZatcaStatusID' | 'ZatcaErrorMessage'> &
  Partial<Pick<ZatcaVoucher, '_Remarks'>>;

/** Tells once more what was answered about an e-invoice that is listed. */
export async function tellStored(app: App, stored: Stored, isCancelled = false): Promise<void> {
  const reply = replyIn(stored);
  if (reply.invoiceStatusID !== ClearanceStatus.cleared && reply.invoiceStatusID !== ClearanceStatus.rejected)
    return;
  await showResults(app, [resultOf({ record: stored, reply }, isCancelled)], { isOldInvoice: true });
}

function replyIn({ _Remarks, ZatcaErrorMessage, ZatcaStatusID }: Stored): Clearance {
  const remarks = ZatcaErrorMessage ?? _Remarks;
  return {
    invoiceStatusID: ZatcaStatusID ?? ClearanceStatus.waiting,
    invoiceZatca: NOTHING,
    zatca: { validationResults: readObject(remarks && unpack(remarks)) },
  };
}

// What it has said ----------------------------------------------------------------------------------------------------

interface Reply {
  record: Pick<ZatcaVoucher, 'VoucherNumber' | 'VoucherDate'>;
  reply: Pick<Clearance, 'errors' | 'invoiceStatusID' | 'zatca'>;
}

function resultOf({ record: { VoucherDate, VoucherNumber }, reply }: Reply, isCancelled: boolean): Result {
  const { errors, warnings } = remarksIn(reply);
  const remarks = [...errors, ...warnings];
  const ifRejected: Standing = isCancelled ? 'cancelled' : 'rejected';
  const ifCleared: Standing = warnings.length > 0 ? 'remarked' : 'cleared';
  return {
    VoucherNumber,
    VoucherDate,
    standing: reply.invoiceStatusID === ClearanceStatus.rejected ? ifRejected : ifCleared,
    remarks: remarks.length > 0 ? remarks : complaintsIn(reply.errors),
  };
}

export function remarksIn({ zatca }: Pick<Clearance, 'zatca'>): {
  errors: Complaint[];
  warnings: Complaint[];
} {
  const results = zatca?.validationResults;
  return { errors: complaintsIn(results?.errorMessages), warnings: complaintsIn(results?.warningMessages) };
}

/** The remarks in a list that may be something else, since the authority has written it. */
const complaintsIn = (remarks: Remark[] | null | undefined): Complaint[] =>
  (Array.isArray(remarks) ? remarks : [])
    .map((remark) =>
      typeof remark === 'string'
        ? { code: '', message: remark }
        : { code: String(remark?.code ?? ''), message: String(remark?.message ?? '') },
    )
    .filter(({ code, message }) => code || message);
