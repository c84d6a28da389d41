/** What the tax authority has said of e-invoices, as the user reads it, and what follows when it does not take one. */
import type { App } from '../app.ts';
import { readObject } from '../base/encodings.ts';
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

export async function tellAnswers(app: App, answers: readonly Answered[], { isTold }: Told): Promise<void> {
  for (const { record, reply } of answers) {
    if (reply.invoiceStatusID === ClearanceStatus.rejected || isTold(record)) await tell(app, record, reply);
  }
}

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
  const { errors, warnings } = remarksIn(reply);
  const remarks = [...errors, ...warnings];
  const list = (remarks.length > 0 ? remarks : listed(reply.errors)).join('\n');
  if (reply.invoiceStatusID === ClearanceStatus.rejected) {
    await core.showMessage('ZatcaErrorMessage', [VoucherNumber, list]);
  } else if (reply.invoiceStatusID === ClearanceStatus.cleared) {
    await core.showMessage(warnings.length > 0 ? 'ZatcaWarningMessage' : 'voucherClearance', [
      VoucherNumber,
      list,
    ]);
  }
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
