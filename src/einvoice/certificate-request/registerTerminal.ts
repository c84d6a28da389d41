/**
 * The device becomes a terminal of the tax authority, or gets a new certificate as one. The gateway issues it for a code that is good once, so
 * it is never lost: it is kept, encrypted, until the company has given it a number, however long that takes.
 */
import type { App } from '../../app.ts';
import { toDateTolkaString, toTolkaString } from '../../base/dates.ts';
import { objectIn } from '../../base/encodings.ts';
import type { SaveObject, Transaction } from '../../data/database/Transaction.ts';
import type { SqlValue } from '../../data/sql.ts';
import { postRequest } from '../../data/sync/companyService.ts';
import { chainOf } from '../invoiceChain.ts';
import { requestZatca, tokensOf } from '../taxGateways.ts';

/** What the authority knows the device by. */
export interface TerminalInfo {
  TerminalID: string;
  Otp: string;
  CommonName: string;
  SolutionName: string;
  SolutionModel: string;
  SolutionSerialNumber: string;
}

export interface Registration {
  terminal: TerminalInfo;
  /** Each line of business has a terminal of its own, where there are several. */
  LOBID: number | null;
  isRenewal: boolean;
}

/** What the gateway issues. */
interface Issued {
  certificateCsr: string;
  certificate: string;
  privateKey: string;
  privateKeyDigest: string;
  publicKey: string;
  issuerName: string;
  serialNumber: string;
  signature: string;
  terminalToken: string;
  terminalID: string;
}

/** A certificate that the company does not know yet. */
interface Waiting extends Omit<Registration, 'terminal'> {
  issued: Issued;
  /** What it was asked for with. */
  request: string;
  name: string;
  date: string;
}

/** Those that wait, encrypted: one for each salesman who has had this device, and each of his lines of business. */
const SETTING = 'newCertificate';
type Settings = { getSetting(key: string): string | undefined };
const waitingIn = (from: Settings): Record<string, string> => JSON.parse(from.getSetting(SETTING) || '{}');
const nameOf = (ownerId: string, LOBID: number | null): string => `${ownerId} ${LOBID ?? ''}`;
const ownIn = (from: Settings): [name: string, sealed: string][] =>
  Object.entries(waitingIn(from)).filter(([name]) =>
    name.startsWith(nameOf(from.getSetting('ownerId') ?? '', null)),
  );

function keepWaiting(tx: Transaction, name: string, sealed: string | undefined): void {
  const waiting = { ...waitingIn(tx), [name]: sealed };
  tx.setSetting(SETTING, Object.values(waiting).some(Boolean) ? JSON.stringify(waiting) : null);
}

/** How it ended: registered, kept for later, or refused with the gateway's words. */
export type Registered = { ok: true } | { ok: false; message: string; params?: readonly unknown[] };

export async function registerTerminal(
  app: App,
  { terminal, LOBID, isRenewal }: Registration,
): Promise<Registered> {
  const { core, data } = app;
  const owner = core.getSetting('ownerId', '');
  const request = {
    TerminalID: terminal.TerminalID,
    TerminalName: owner,
    Otp: terminal.Otp,
    CommonName: terminal.CommonName,
    SolutionName: terminal.SolutionName,
    SolutionModel: terminal.SolutionModel,
    SolutionSerialNumber: terminal.SolutionSerialNumber,
    IsB2B: true,
    IsB2C: true,
    ApplicationCode: 'Tolka',
  };
  const { TerminalZatcaToken, ZatcaToken } = await tokensOf(app, LOBID);
  const answer = await requestZatca<Issued>(app, {
    operation: isRenewal ? '/Invoice/RenewTerminal' : '/Invoice/AddTerminal',
    ZatcaToken: isRenewal ? null : ZatcaToken,
    TerminalZatcaToken: isRenewal ? TerminalZatcaToken : null,
    params: isRenewal ? { Otp: terminal.Otp } : request,
  });
  if (!answer.ok && answer.isSilent) return { ok: false, message: 'terminalUnanswered' };
  if (!answer.ok) return { ok: false, message: 'terminalRefused', params: [reasonIn(answer.message)] };
  if (!answer.reply.certificate || !answer.reply.privateKeyDigest)
    return { ok: false, message: 'terminalRefused', params: [''] };
  const now = core.getDate();
  const waiting: Waiting = {
    issued: answer.reply,
    // The code is worth nothing any more, and belongs to nobody else.
    request: JSON.stringify({ ...request, Otp: '' }),
    name: `${owner}_${toDateTolkaString(now)}`,
    date: toTolkaString(now),
    LOBID,
    isRenewal,
  };
  const sealed = await data.vault.seal(JSON.stringify(waiting));
  const ofWhom = nameOf(owner, LOBID);
  try {
    await data.transaction(async (tx) => keepWaiting(tx, ofWhom, sealed));
  } catch (error) {
    // It is issued once. On a full device the company keeps it, and the next download brings it.
    if ((await handInOne(app, ofWhom, waiting)).ok) return { ok: true };
    throw error;
  }
  return handInOne(app, ofWhom, waiting);
}

/** The gateway's own words, where it has any. */
function reasonIn(text: string | undefined): string {
  const reply = objectIn<{ errorMessage?: string; message?: string }>(text ?? '');
  return reply?.errorMessage ?? reply?.message ?? '';
}

export const hasWaitingCertificate = ({ core }: App): boolean => ownIn(core).length > 0;

/** Hands what waits to the company, and signs with it from then on. */
export async function handIn(app: App): Promise<Registered> {
  let ended: Registered = { ok: true };
  for (const [name, sealed] of ownIn(app.core)) {
    const kept = await app.data.vault.open(sealed);
    if (!kept) continue;
    const handed = await handInOne(app, name, JSON.parse(kept) as Waiting);
    if (!handed.ok) ended = handed;
  }
  return ended;
}

async function handInOne(app: App, ofWhom: string, waiting: Waiting): Promise<Registered> {
  const { data, einvoice } = app;
  const { date, issued, isRenewal, LOBID, name, request } = waiting;
  const isOfLine = LOBID !== null;
  const answer = await postRequest(
    app,
    isOfLine ? 'ZatcaCertificateLOBAdd' : 'ZatcaCertificateAdd',
    {
      ...(isOfLine && { LOBID }),
      certificateDefaultName: name,
      certificateCsrJson: request,
      certificateCsr: issued.certificateCsr,
      certificateFile: issued.certificate,
      privateKey: issued.privateKey,
      issuerName: issued.issuerName,
      serialNumber: issued.serialNumber,
      signature: issued.signature,
      privateKeyDigest: issued.privateKeyDigest,
      publicKey: issued.publicKey,
      terminalToken: issued.terminalToken,
      ownerGuid: issued.terminalID,
    },
    { standard: ['dbVersion', 'companyId', 'ownerId'] },
  );
  // An error page or a refusal is no number.
  const CertificateID = answer.ok && /^\s*\d+\s*$/.test(answer.text) ? Number(answer.text) : undefined;
  if (!CertificateID) return { ok: false, message: 'certificateWaits' };

  const [token, key, digest] = await Promise.all(
    [issued.terminalToken, issued.privateKey, issued.privateKeyDigest].map((one) => data.vault.seal(one)),
  );
  const rows: SaveObject = {
    bfrdCertificate: [
      {
        CertificateID,
        CertificateLan1: name,
        CertificateCsrJson: request,
        CertificateCsr: issued.certificateCsr,
        CertificateFile: issued.certificate,
        IssuerName: issued.issuerName,
        SerialNumber: issued.serialNumber,
        Signature: issued.signature,
        PrivateKey: key,
        PrivateKeyDigest: digest,
        PublicKey: issued.publicKey,
        CertificateCreationDate: date,
      },
    ],
    ...(isOfLine && {
      bfrdOwnerLOBCertificate: [{ LOBID, CertificateID, ZatcaToken: token, OwnerGuid: issued.terminalID }],
    }),
  };
  await data.transaction(async (tx) => {
    keepWaiting(tx, ofWhom, undefined);
    // A download may have brought it, before this device has heard the answer.
    if ((await chainOf(tx, LOBID))?.CertificateID === CertificateID) return;
    if (isRenewal) await einvoice.carryChain(tx, LOBID, CertificateID);
    await tx.insertData(rows);
    // Numbers begin anew with a new terminal, and go on where it only gets another certificate.
    const signs: Record<string, SqlValue> = { CertificateID, ZatcaToken: token! };
    if (!isRenewal) signs.ZatcaInvoiceCounter = 0;
    if (!isOfLine) await tx.updateData({ bfrdOwner: [{ pk: {}, dt: signs }] });
    if (!isRenewal) await einvoice.restartChain(tx, LOBID);
  });
  return { ok: true };
}
