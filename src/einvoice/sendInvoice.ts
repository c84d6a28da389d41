/**
 * A saved e-invoice goes to the tax authority, and its record keeps what came back. Until then it waits: whatever fails on the
 * way, the same document is sent again.
 */
import type { App } from '../app.ts';
import { toTolkaString } from '../base/dates.ts';
import { asRows } from '../data/sync/asRows.ts';
import type { ZatcaVoucher } from '../data/tables/einvoice.ts';
import { int, text } from '../data/tables/table.ts';
import type { EInvoiceSet } from './eInvoiceSet.ts';
import './messages.ts';
import { isByGateway } from './invoiceChain.ts';
import { pack, unpack } from './packed.ts';
import {
  type Clearance,
  ClearanceStatus,
  postToGateway,
  type Remark,
  requestZatca,
  tokensOf,
} from './taxGateways.ts';

/** What came of it. Not sent, when the user has given up. */
export type Sent = { ok: true; status: number } | { ok: false };

export async function sendInvoice(app: App, record: ZatcaVoucher, hasWaited: boolean): Promise<Sent> {
  const { core } = app;
  for (;;) {
    const answer = await core.busy('requesting', () => post(app, record));
    if (answer.ok) {
      await keep(app, record, answer.reply);
      const isRefused = answer.reply.invoiceStatusID === ClearanceStatus.rejected;
      if (isRefused || !hasWaited) await tell(app, record, answer.reply);
      return { ok: true, status: answer.reply.invoiceStatusID };
    }
    if ((await core.showConfirmMessage('invalidZatcaRequestAndRetry', [record.VoucherNumber])) !== true) {
      return { ok: false };
    }
  }
}

async function post(app: App, { VoucherLineOfBusinessID, VoucherXml, ZatcaVoucherTypeID }: ZatcaVoucher) {
  const tokens = await tokensOf(app, VoucherLineOfBusinessID);
  if (isByGateway(app)) {
    return postToGateway(app, tokens.TerminalZatcaToken, VoucherXml ?? '', ZatcaVoucherTypeID === 1);
  }
  const params = { invoiceXml: VoucherXml };
  const request = { operation: '/Invoice/PostInvoiceXml', ...tokens, params };
  const answer = await requestZatca<Clearance>(app, request);
  const reply = answer.ok && clearanceIn(answer.reply);
  return reply ? { ok: true as const, reply } : { ok: false as const };
}

const document = {
  columns: { qrCode: text.null, invoiceXml: text.null, invoiceHash: text.null, counter: int },
};

/** The answer as it was agreed. One that says nothing of the invoice is none. Of a rejected one there is nothing to say. */
function clearanceIn({ invoiceZatca, ...reply }: Clearance): Clearance | undefined {
  const isKnown = (Object.values(ClearanceStatus) as number[]).includes(reply.invoiceStatusID);
  const of = invoiceZatca ?? (reply.invoiceStatusID === ClearanceStatus.rejected ? {} : undefined);
  const [read] = asRows(document, [of], []);
  return isKnown && of && read ? { ...reply, invoiceZatca: read } : undefined;
}

/** The remarks in a list that may be something else, since the authority has written it. */
const listed = (remarks: Remark[] | null | undefined): string[] =>
  (Array.isArray(remarks) ? remarks : []).map(textOf).filter(Boolean);

/** Writes the answer into the record of the e-invoice. The company hears of it with the next upload. */
async function keep(app: App, record: ZatcaVoucher, reply: Clearance): Promise<void> {
  const { invoiceStatusID: ZatcaStatusID, invoiceZatca, zatca } = reply;
  const { counter, invoiceHash, invoiceXml, qrCode } = invoiceZatca;
  const isSignedThere = isByGateway(app);
  const remarks = zatca?.validationResults;
  const hasWarnings =
    ZatcaStatusID === ClearanceStatus.cleared && listed(remarks?.warningMessages).length > 0;
  const ZatcaErrorCode = ZatcaStatusID === ClearanceStatus.rejected ? '400' : hasWarnings ? '202' : null;
  const dt = {
    VoucherXml: invoiceXml,
    VoucherQrCode: qrCode,
    ZatcaStatusID,
    IsCompleted: ZatcaStatusID === ClearanceStatus.cleared ? 1 : 0,
    VoucherPrintData: printedWith(record, {
      QRCodeData: qrCode,
      InvoiceXml: invoiceXml,
      ...(isSignedThere && { InvoiceHash: invoiceHash }),
    }),
    LastUpdateDate: toTolkaString(app.core.getDate()),
    ...(isSignedThere
      ? { VoucherCounter: counter, VoucherHash: invoiceHash }
      : { ZatcaErrorCode, ZatcaErrorMessage: ZatcaErrorCode && pack(JSON.stringify(remarks ?? {})) }),
  };
  const { VoucherNumber, VoucherType } = record;
  await app.data.transaction((tx) =>
    tx.updateData({ bfruZatcaVoucher: [{ pk: { VoucherType, VoucherNumber }, dt }] }),
  );
}

/** What papers are printed from, with what the authority has answered. */
function printedWith({ VoucherPrintData }: ZatcaVoucher, answered: object): string | null {
  if (!VoucherPrintData) return null;
  const set = JSON.parse(unpack(VoucherPrintData)) as EInvoiceSet;
  const [print] = set.EInvoiceQRCode;
  return pack(JSON.stringify({ ...set, EInvoiceQRCode: [{ ...print, ...answered }] }));
}

async function tell({ core }: App, { VoucherNumber }: ZatcaVoucher, reply: Clearance): Promise<void> {
  const results = reply.zatca?.validationResults;
  const warnings = listed(results?.warningMessages);
  const remarks = [...listed(results?.errorMessages), ...warnings];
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

const textOf = (remark: Remark): string =>
  typeof remark === 'string' ? remark : [remark?.code, remark?.message].filter(Boolean).join(': ');
