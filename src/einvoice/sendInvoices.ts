/**
 * Saved e-invoices go to the tax authority, and their records keep what came back. Until then they wait, the oldest first: whatever fails on
 * the way, the same document is sent again.
 */
import type { App } from '../app.ts';
import { toTolkaString } from '../base/dates.ts';
import { objectIn } from '../base/encodings.ts';
import { sql } from '../data/sql.ts';
import { asRows } from '../data/sync/asRows.ts';
import { keyOfEInvoice, type ZatcaVoucher } from '../data/tables/einvoice.ts';
import { int, text } from '../data/tables/table.ts';
import { type Answered, remarksIn, tellAnswers, withUnheard } from './answers.ts';
import { completeInvoice } from './completeInvoice.ts';
import type { EInvoiceSet } from './eInvoiceSet.ts';
import { clearsAll } from './eInvoiceStart.ts';
import './messages.ts';
import { isByGateway } from './invoiceChain.ts';
import { pack, unpack } from './packed.ts';
import {
  type Clearance,
  ClearanceStatus,
  type NoReply,
  postToGateway,
  requestZatca,
  tokensOf,
} from './taxGateways.ts';
import { type Listed, type QueueRequest, readQueue, WAITING } from './waitingInvoices.ts';

/** What came of it. `tell` says what the user has not heard yet: which of them waits. */
export type Sent = (
  | { ok: true; tell?: () => Promise<unknown> }
  | {
      ok: false;
      tell: () => Promise<unknown>;
      /** Nobody has answered: others would wait in vain as well. */
      isSilent?: true;
      /** New data have to come first. */
      isTooEarly?: true;
    }
) & {
  /** The authority has rejected it, and its voucher was cancelled. */
  isCancelled?: boolean;
  /** It is cleared without a remark, as the user was told. */
  isCleared?: boolean;
};

/** A stored e-invoice. Without a guid it is the newest of its voucher. */
export type SentInvoice = Pick<ZatcaVoucher, 'VoucherNumber' | 'VoucherType'> &
  Partial<Pick<ZatcaVoucher, 'VoucherGuid'>>;

export interface SentWith {
  /** What the authority rejects is cancelled, as far as the company wants it. */
  allowAutoCancellation?: boolean;
  /** Also those that may wait. */
  isAll?: boolean;
  /** What a gateway signs waits like any other, unless a business buys. */
  mayWaitForGateway?: boolean;
  /** Who sends one after the other gets the answers here, and tells them in the end. */
  answers?: Answered[];
}

const ONE = `FROM bfruZatcaVoucher v WHERE ${WAITING}
  AND VoucherType = ?1 AND VoucherNumber = ?2 AND ?3 IN ('', VoucherGuid)`;
const NEWEST = 'ORDER BY CreationDate DESC, Id DESC';
type Name = [type: number, number: string, guid: string];
const nameOf = ({ VoucherGuid, VoucherNumber, VoucherType }: SentInvoice): Name => [
  VoucherType,
  VoucherNumber,
  VoucherGuid ?? '',
];

const RECORD = sql<ZatcaVoucher, Name>`SELECT * ${ONE} ${NEWEST}`;

/** One that may not wait. What a customer abroad gets is cleared before it counts, also the notes about his invoices. */
const DUE = sql<Listed & Pick<ZatcaVoucher, 'VoucherLineOfBusinessID'>, [...Name, isAll: number]>`
  SELECT VoucherGuid, VoucherNumber, VoucherType, LastUpdateDate, VoucherLineOfBusinessID ${ONE}
    AND (?4 = 1 OR ZatcaVoucherTypeID = 1
      OR 2 = (SELECT CustomerSalesDirectionID FROM bfrdCustomer c WHERE c.CustomerID = v.CustomerID)) ${NEWEST}`;

/** The value of `ZatcaUploadMobileVouchersBeforeSendingModeID` with which the company hears of a voucher first. */
const COMPANY_FIRST = 2;

export async function sendInvoices(
  app: App,
  eInvoices: readonly SentInvoice[],
  { allowAutoCancellation = true, isAll = false, mayWaitForGateway, answers: collected }: SentWith = {},
): Promise<Sent> {
  const { core, data, sync, tolka } = app;
  const { due, waiting } = await data.transaction(async (tx) => {
    const found = await Promise.all(
      eInvoices.map((one) =>
        tx.getRecord(DUE, ...nameOf(one), isAll || clearsAll(app, mayWaitForGateway) ? 1 : 0),
      ),
    );
    const due = found.filter((one) => one !== undefined);
    return {
      due,
      waiting: due[0] ? await readQueue(app, tx, { LOBID: due[0].VoucherLineOfBusinessID }) : [],
    };
  });
  const [first] = due;
  if (!first) return { ok: true, ...(isToldOfLater(app) && eInvoices[0] && tellOfLater(app, eInvoices)) };
  const tell = () => core.showMessage('voucherNotCleared', [first.VoucherNumber]);
  // What is issued one after the other was at the company before.
  const isCompanyFirst =
    !collected && tolka.zatcaSetting?.ZatcaUploadMobileVouchersBeforeSendingModeID === COMPANY_FIRST;
  if (isCompanyFirst && !(await sync.fullUpload()).ok) return { ok: false, tell };

  // They are cleared in the order of their chain. Where one has to wait, so do the others.
  const wanted = new Set<string | null>(due.map(({ VoucherGuid }) => VoucherGuid));
  const earlier = mustSynchronise(app) ? [] : waiting.filter(({ VoucherGuid }) => !wanted.has(VoucherGuid));
  const before = await sendEach(app, earlier, false);
  const run = before.stoppedAt ? undefined : await sendEach(app, due, true);
  const own = [...before.answers, ...(run?.answers ?? [])];
  // Whoever tells the answers in the end has begun with those that nobody has heard.
  const answers = collected ? own : await withUnheard(app, own);
  const isTold = ({ VoucherGuid }: ZatcaVoucher) => wanted.has(VoucherGuid);
  const fate = collected ? {} : await tellAnswers(app, answers, { allowAutoCancellation, isTold });
  collected?.push(...answers);
  if (!run) return { ok: false, tell };
  // Of his own that were not sent he has heard.
  const isSent = !run.stoppedAt && run.failed.length === 0;
  return {
    ...(isSent ? { ok: true } : { ok: false, tell: async () => {} }),
    ...fate,
  };
}

/** The value of `ZatcaShowMessageWhenIssuingB2CVouchersID` with which salesmen read that simplified invoices go out later. */
const TOLD = 2;

const isToldOfLater = ({ tolka }: App): boolean =>
  tolka.zatcaSetting?.ZatcaShowMessageWhenIssuingB2CVouchersID === TOLD;

const tellOfLater = ({ core, utils }: App, eInvoices: readonly SentInvoice[]) => ({
  tell: () =>
    core.showMessage('SimplifiedInvoice', [
      utils.series(eInvoices.map(({ VoucherNumber }) => VoucherNumber)),
    ]),
});

// The queue ------------------------------------------------------------------------------------------------------------

export interface ResendRequest extends QueueRequest {
  allowAutoCancellation?: boolean;
}

/** The company may have converted a delivery note without the device having heard of it. The screen that converts them finds out itself. */
const mustSynchronise = ({ core }: App): boolean =>
  core.getIntSetting('OwnerMustSynch', 0) === 1 && core.activePanel?.type !== 'deliverynoteconversion';

export async function resendPendingZatcaInvoices(
  app: App,
  { allowAutoCancellation = true, ...request }: ResendRequest = {},
): Promise<Sent> {
  const { core, data } = app;
  if (mustSynchronise(app))
    return { ok: false, tell: () => core.showMessage('mustDownloadNotSentVous'), isTooEarly: true };
  const waiting = await data.transaction((tx) => readQueue(app, tx, request));
  const { answers, failed, stoppedAt } = await sendEach(app, waiting, false);
  await tellAnswers(app, await withUnheard(app, answers), { allowAutoCancellation, isTold: () => true });
  if (stoppedAt) return { ok: false, tell: async () => {}, isSilent: true };
  if (failed.length === 0) return { ok: true };
  const numbers = app.utils.series(failed.map(({ VoucherNumber }) => VoucherNumber));
  return { ok: false, tell: () => core.showMessage('invalidZatcaRequest', [numbers]) };
}

/**
 * Sends all that wait without a word, since nobody has asked for it. Home tells of what is rejected, and what is to follow does so once its
 * user has heard it.
 */
export async function sendQuietly(app: App): Promise<void> {
  if (mustSynchronise(app)) return;
  const all = { isResendAllPendingInvoice: true };
  for (const one of await app.data.transaction((tx) => readQueue(app, tx, all))) {
    const end = await app.einvoice.atGateway(() => trySending(app, one));
    if (end?.ok === false && end.isSilent) return;
  }
}

interface Run {
  answers: Answered[];
  /** To which the gateway has answered an error, or which could not be completed. */
  failed: Listed[];
  /** Nobody has answered, and the user has given up. */
  stoppedAt?: Listed;
}

/** Sends one after the other. An error holds up none that follows; only silence ends the run. */
async function sendEach(app: App, list: readonly Listed[], isNew: boolean): Promise<Run> {
  const { core, einvoice } = app;
  const run: Run = { answers: [], failed: [] };
  for (const one of list) {
    for (;;) {
      const work = () => einvoice.atGateway(() => trySending(app, one));
      // Longer work says itself how far it is.
      const end = await (core.messages.work ? work() : core.busy('requesting', work));
      if (end?.ok) run.answers.push(end);
      if (!end || end.ok) break;
      if (end.isSilent || isNew) {
        const words = end.reason ? 'ZatcaGatewayError' : 'invalidZatcaRequestAndRetry';
        if ((await core.showConfirmMessage(words, [one.VoucherNumber, end.reason])) === true) continue;
        if (end.isSilent) return { ...run, stoppedAt: one };
      }
      run.failed.push(one);
      break;
    }
  }
  return run;
}

type End = ({ ok: true } & Answered) | NoReply | undefined;

/** One with which something is wrong here, such as a record that cannot be read, is no worse than one that the gateway does not want. */
async function trySending(app: App, listed: Listed): Promise<End> {
  try {
    return await sendOne(app, listed);
  } catch (error) {
    app.core.messages.logDefect(error);
    return { ok: false, isSilent: false };
  }
}

/** Nothing when there is nothing to do any more: another run has sent it. */
async function sendOne(app: App, listed: Listed): Promise<End> {
  const waiting = await app.data.transaction((tx) => tx.getRecord(RECORD, ...nameOf(listed)));
  if (!waiting || waiting.LastUpdateDate !== listed.LastUpdateDate) return undefined;
  const isIncomplete = waiting.ZatcaStatusID === ClearanceStatus.incomplete;
  const record = isIncomplete ? await completeInvoice(app, waiting) : waiting;
  if (!record) return { ok: false, isSilent: false };
  if (record.ZatcaStatusID !== ClearanceStatus.waiting) return undefined;
  const answer = await post(app, record);
  if (!answer.ok) return answer;
  if (!isAbout(record, answer.reply)) return { ok: false, isSilent: false };
  await keep(app, record, answer.reply);
  return { ok: true, record, reply: answer.reply };
}

// One document ---------------------------------------------------------------------------------------------------------

async function post(app: App, record: ZatcaVoucher): Promise<{ ok: true; reply: Clearance } | NoReply> {
  const tokens = await tokensOf(app, record.VoucherLineOfBusinessID);
  const invoiceXml = record.VoucherXml || record.PreVoucherXml || '';
  if (isByGateway(app)) {
    return postToGateway(app, tokens.TerminalZatcaToken, invoiceXml, record.ZatcaVoucherTypeID === 1);
  }
  const request = { operation: '/Invoice/PostInvoiceXml', ...tokens, params: { invoiceXml } };
  const answer = await requestZatca<Clearance>(app, request);
  if (!answer.ok) return answer;
  const reply = clearanceIn(answer.reply);
  return reply ? { ok: true, reply } : { ok: false, isSilent: false };
}

const document = {
  columns: {
    qrCode: text.null,
    invoiceXml: text.null,
    invoiceHash: text.null,
    invoiceNumber: text.null,
    counter: int,
  },
};

/** The answers that there are. */
const DECIDED: readonly number[] = [
  ClearanceStatus.waiting,
  ClearanceStatus.cleared,
  ClearanceStatus.rejected,
];

/** The answer as it was agreed. One that says nothing of the invoice is none. Of a rejected one there is nothing to say. */
function clearanceIn({ invoiceZatca, ...reply }: Clearance): Clearance | undefined {
  const isKnown = DECIDED.includes(reply.invoiceStatusID);
  const of = invoiceZatca ?? (reply.invoiceStatusID === ClearanceStatus.rejected ? {} : undefined);
  const [read] = asRows(document, [of], []);
  return isKnown && of && read ? { ...reply, invoiceZatca: read } : undefined;
}

/** Whether an answer is that to this document: its hash or its number tells, as far as both have one. */
function isAbout(
  { VoucherHash, VoucherNumber }: ZatcaVoucher,
  { invoiceZatca: { invoiceHash, invoiceNumber } }: Clearance,
): boolean {
  const names = [
    [invoiceHash, VoucherHash],
    [invoiceNumber, VoucherNumber],
  ].filter(([told, own]) => told && own);
  return names.length === 0 || names.some(([told, own]) => told === own);
}

/** Writes the answer into the record of the e-invoice. The company hears of it with the next upload. */
async function keep(app: App, record: ZatcaVoucher, reply: Clearance): Promise<void> {
  const { invoiceStatusID: ZatcaStatusID, invoiceZatca, zatca } = reply;
  const { counter, invoiceHash, invoiceXml, qrCode } = invoiceZatca;
  const isSignedThere = isByGateway(app);
  const { warnings } = remarksIn(reply);
  const isWarned = ZatcaStatusID === ClearanceStatus.cleared && warnings.length > 0;
  const ZatcaErrorCode = ZatcaStatusID === ClearanceStatus.rejected ? '400' : isWarned ? '202' : null;
  // What is only reported may come back without a document: then ours holds, with its QR code.
  const isOurs = !isSignedThere && ZatcaStatusID !== ClearanceStatus.rejected;
  const isKept = { code: isOurs && !qrCode, xml: isOurs && !invoiceXml };
  const remarks = ZatcaErrorCode && pack(JSON.stringify(zatca?.validationResults ?? {}));
  const dt = {
    ...(!isKept.xml && { VoucherXml: invoiceXml }),
    ...(!isKept.code && { VoucherQrCode: qrCode }),
    ZatcaStatusID,
    IsCompleted: ZatcaStatusID === ClearanceStatus.cleared ? 1 : 0,
    _IsUnheard: ZatcaStatusID === ClearanceStatus.rejected ? 1 : 0,
    VoucherPrintData: printedWith(record, {
      ...(!isKept.code && { QRCodeData: qrCode }),
      ...(!isKept.xml && { InvoiceXml: invoiceXml }),
      ...(isSignedThere && { InvoiceHash: invoiceHash }),
    }),
    LastUpdateDate: toTolkaString(app.core.getDate()),
    ...(isSignedThere
      ? { VoucherCounter: counter, VoucherHash: invoiceHash, _Remarks: remarks }
      : { ZatcaErrorCode, ZatcaErrorMessage: remarks }),
  };
  await app.data.transaction((tx) =>
    tx.updateData({ bfruZatcaVoucher: [{ pk: keyOfEInvoice(record), dt }] }),
  );
  app.core.onPanelChange('saved', {});
}

/** What papers are printed from, with what the authority has answered. */
function printedWith({ VoucherPrintData }: ZatcaVoucher, answered: object): string | null {
  const set = VoucherPrintData ? objectIn<EInvoiceSet>(unpack(VoucherPrintData)) : undefined;
  if (!set) return VoucherPrintData;
  const [print] = set.EInvoiceQRCode;
  return pack(JSON.stringify({ ...set, EInvoiceQRCode: [{ ...print, ...answered }] }));
}
