/** What the tax authority has said of e-invoices, as the user reads it, and what follows when it does not take one. */
import type { App } from '../app.ts';
import { readObject } from '../base/encodings.ts';
import { sql } from '../data/sql.ts';
import type { ZatcaVoucher } from '../data/tables/einvoice.ts';
import './messages.ts';
import { unpack } from './packed.ts';
import { type Clearance, ClearanceStatus, type Remark } from './taxGateways.ts';

/** A sent e-invoice with what came back. */
export interface Answered {
  record: ZatcaVoucher;
  reply: Clearance;
}

interface Told {
  /** A voucher whose e-invoice is rejected is cancelled, as far as the company wants it. */
  allowAutoCancellation: boolean;
  /** Of the others the user hears only when they are rejected. */
  isTold: (record: ZatcaVoucher) => boolean;
}

/** Answers whether a voucher was cancelled of which the user hears in any case. */
export async function tellAnswers(
  app: App,
  answers: readonly Answered[],
  { allowAutoCancellation, isTold }: Told,
): Promise<boolean> {
  let isCancelled = false;
  for (const { record, reply } of answers) {
    const isRejected = reply.invoiceStatusID === ClearanceStatus.rejected;
    if (isRejected && allowAutoCancellation) {
      isCancelled = ((await followRejection(app, record, reply)) && isTold(record)) || isCancelled;
    } else if (isRejected || isTold(record)) await tell(app, record, reply);
  }
  return isCancelled;
}

/** The values of `ZatcaRejectedVoucherCancellationModeID`: the voucher is cancelled by itself, or when the user wants it. Else he is only told. */
const Cancelled = { byItself: 2, ifWanted: 3 } as const;

/** Whether the voucher is cancelled. */
async function followRejection(app: App, record: ZatcaVoucher, reply: Reply): Promise<boolean> {
  const { core, data, sales, tolka } = app;
  const { VoucherNumber, VoucherType } = record;
  const mode = tolka.zatcaSetting?.ZatcaRejectedVoucherCancellationModeID;
  const cancel = () => sales.cancelVoucher({ VouTypeID: VoucherType, VouNumber: VoucherNumber });
  const isGone = () => data.transaction((tx) => tx.getRecord(CANCELLED, VoucherType, VoucherNumber));
  const told = [VoucherNumber, reasonsIn(reply)];
  // With a voucher goes what was saved together with it.
  if ((mode === Cancelled.byItself && (await cancel())) || (await isGone())) {
    await core.showMessage('ZatcaErrorCancelled', told);
    return true;
  }
  if (mode === Cancelled.ifWanted)
    return (await core.showConfirmMessage('ZatcaErrorCancel', told)) === true && cancel();
  await tell(app, record, reply);
  return false;
}

const CANCELLED = sql<{ Id: number }, [type: number, number: string]>`
  SELECT Id FROM bfruInvoiceHeader WHERE InvoiceType = ?1 AND InvoiceNumber = ?2 AND InvoiceStatusID = 'C'
  UNION ALL SELECT Id FROM bfruReturnHeader WHERE ReturnType = ?1 AND ReturnNumber = ?2 AND ReturnStatusID = 'C'`;

type Stored = Pick<ZatcaVoucher, 'VoucherNumber' | 'ZatcaStatusID' | 'ZatcaErrorMessage'>;

/** Tells once more what was answered about an e-invoice that is listed. */
export const tellStored = (app: App, stored: Stored): Promise<void> => tell(app, stored, replyOf(stored));

/** What is kept of an answer. */
const replyOf = ({
  ZatcaErrorMessage,
  ZatcaStatusID,
}: Omit<Stored, 'VoucherNumber'>): Pick<Clearance, 'invoiceStatusID' | 'zatca'> => ({
  invoiceStatusID: ZatcaStatusID ?? ClearanceStatus.waiting,
  zatca: { validationResults: readObject(ZatcaErrorMessage && unpack(ZatcaErrorMessage)) },
});

type Reply = Pick<Clearance, 'errors' | 'invoiceStatusID' | 'zatca'>;

async function tell(
  { core }: App,
  { VoucherNumber }: Pick<ZatcaVoucher, 'VoucherNumber'>,
  reply: Reply,
): Promise<void> {
  const told = [VoucherNumber, reasonsIn(reply)];
  if (reply.invoiceStatusID === ClearanceStatus.rejected) {
    await core.showMessage('ZatcaErrorMessage', told);
  } else if (reply.invoiceStatusID === ClearanceStatus.cleared) {
    const isWarned = remarksIn(reply).warnings.length > 0;
    await core.showMessage(isWarned ? 'ZatcaWarningMessage' : 'voucherClearance', told);
  }
}

function reasonsIn(reply: Reply): string {
  const { errors, warnings } = remarksIn(reply);
  const remarks = [...errors, ...warnings];
  return (remarks.length > 0 ? remarks : listed(reply.errors)).join('\n');
}

/** What it has remarked, as texts. */
export function remarksIn({ zatca }: Pick<Clearance, 'zatca'>): { errors: string[]; warnings: string[] } {
  const results = zatca?.validationResults;
  return { errors: listed(results?.errorMessages), warnings: listed(results?.warningMessages) };
}

/** The remarks in a list that may be something else, since the authority has written it. */
const listed = (remarks: Remark[] | null | undefined): string[] =>
  (Array.isArray(remarks) ? remarks : []).map(textOf).filter(Boolean);

const textOf = (remark: Remark): string =>
  typeof remark === 'string' ? remark : [remark?.code, remark?.message].filter(Boolean).join(': ');
