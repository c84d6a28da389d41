/**
 * The gateways that e-invoices go through: that of the tax authority, and one that numbers and signs them itself. Both are services apart from
 * the company's, with secrets of their own.
 */
import { DOMParser, type Document, type Element } from '@xmldom/xmldom';
import type { App } from '../app.ts';
import { objectIn, textOfBase64 } from '../base/encodings.ts';
import { readSeller } from './eInvoiceStart.ts';
import { chainOf } from './invoiceChain.ts';

interface TaxGatewayRequest {
  operation: string;
  /** The tokens of the company and of this device. Secrets. */
  ZatcaToken: string | null;
  TerminalZatcaToken: string | null;
  params: object;
}

/** No answer at all, or one that is of no use. */
export type NoReply = {
  ok: false;
  /** Then whoever asks next would wait in vain. An error may be the document's own. */
  isSilent: boolean;
  status?: number;
  /** What came with an error, and what a user can read of it. */
  message?: string;
  reason?: string | undefined;
};
type TaxGatewayAnswer<Reply> = { ok: true; reply: Reply } | NoReply;

const SILENCE: NoReply = { ok: false, isSilent: true };
const NONSENSE: NoReply = { ok: false, isSilent: false };

/** How the authority has decided, by `invoiceStatusID`. A record may also lack its document still. */
export const ClearanceStatus = { waiting: 1, cleared: 2, rejected: 3, incomplete: 5 } as const;

/** What the authority has said. */
export interface Clearance {
  invoiceStatusID: number;
  invoiceZatca: {
    qrCode: string | null;
    invoiceXml: string | null;
    invoiceHash: string | null;
    invoiceNumber: string | null;
    counter: number;
  };
  zatca?: {
    validationResults?: Partial<Record<'warningMessages' | 'errorMessages', Remark[] | null>> | null;
  };
  errors?: Remark[] | null;
}
/** What it says of a document that it has not taken. */
export const NOTHING: Clearance['invoiceZatca'] = {
  qrCode: null,
  invoiceXml: null,
  invoiceHash: null,
  invoiceNumber: null,
  counter: 0,
};
/** Some remarks come as a text. */
export type Remark = string | { code?: string; message?: string } | null;

/** The tokens of the company and of this device: read right before they are used, and kept nowhere. */
export async function tokensOf(app: App, lineOfBusiness: number | null) {
  const { vault } = app.data;
  const [company, terminal] = await app.data.transaction(async (tx) => [
    (await readSeller(tx, lineOfBusiness))?.ZatcaToken,
    (await chainOf(tx, lineOfBusiness))?.ZatcaToken,
  ]);
  return { ZatcaToken: await vault.open(company), TerminalZatcaToken: await vault.open(terminal) };
}

/** How long one waits where the company says nothing, in seconds. */
const USUAL_TIMEOUT = 30;

export async function requestZatca<Reply extends object>(
  { platform, sync, tolka }: App,
  { operation, params, TerminalZatcaToken, ZatcaToken }: TaxGatewayRequest,
): Promise<TaxGatewayAnswer<Reply>> {
  const address = sync.ZatcaGatewayUrl;
  if (!address) return SILENCE;
  return fetchJson<Reply>(platform.fetch, address + operation, tolka.zatcaSetting?.ZatcaVerificationTimeout, {
    headers: { CompanyToken: ZatcaToken ?? '', TerminalToken: TerminalZatcaToken ?? '' },
    body: params,
  });
}

interface Post {
  headers: Record<string, string>;
  body: object;
}

async function fetchJson<Reply extends object>(
  fetch: App['platform']['fetch'],
  address: string,
  seconds: number | null | undefined,
  { body, headers }: Post,
): Promise<TaxGatewayAnswer<Reply>> {
  try {
    const response = await fetch(address, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', ...headers },
      body: JSON.stringify(body),
      signal: AbortSignal.timeout((seconds || USUAL_TIMEOUT) * 1000),
    });
    const text = await response.text();
    if (!response.ok) return { ...NONSENSE, status: response.status, message: text, reason: reasonIn(text) };
    const reply = objectIn<Reply>(text);
    return reply ? { ok: true, reply } : NONSENSE;
  } catch {
    return SILENCE;
  }
}

/** An error comes as an object that says why, or as a few words. A page is none. */
function reasonIn(text: string): string | undefined {
  const told = objectIn<Record<'message' | 'error', unknown>>(text);
  const reason = told ? (told.message ?? told.error) : text.trim();
  return typeof reason === 'string' && reason.length < 200 && !reason.includes('<') ? reason : undefined;
}

// The gateway that signs itself ----------------------------------------------------------------------------------------

const HEADERS = { Productid: 'einvoicing_global', Service: 'online_service' };

type Answered = Record<'clearedInvoice' | 'reportedInvoice', string | undefined> & Clearance['zatca'];

/** Signs in with the name and the password of this device, and has the gateway number, sign and send the invoice. */
export async function postToGateway(
  { platform, sync, tolka }: App,
  /** The name, a line, and the password, which may hold further lines. */
  terminalToken: string | null,
  invoice: string,
  isTaxInvoice: boolean,
): Promise<TaxGatewayAnswer<Clearance>> {
  const address = sync.ZatcaGatewayUrl;
  const seconds = tolka.zatcaSetting?.ZatcaVerificationTimeout;
  if (!address) return SILENCE;
  const [username, ...password] = (terminalToken ?? '').split('|');
  const signIn = { username, ...(password.length > 0 && { password: password.join('|') }) };
  const signedIn = await fetchJson<{ token: string }>(platform.fetch, `${address}/token-auth/`, seconds, {
    headers: HEADERS,
    body: signIn,
  });
  // Whoever is not let in is not let in with the next document either.
  if (!signedIn.ok) return SILENCE;
  const answer = await fetchJson<Answered>(
    platform.fetch,
    `${address}/ksa_einvoice/generate_einvoice/`,
    seconds,
    {
      headers: { ...HEADERS, Authorization: `JWT ${signedIn.reply.token}`, ResponseFormat: 'zatca' },
      body: { invoice },
    },
  );
  if (!answer.ok && answer.status !== REJECTED) return answer;
  // A rejection may give no reasons, but an error page on the way is none.
  const zatca = answer.ok ? answer.reply : objectIn<Answered>(answer.message || '{}');
  if (!zatca) return NONSENSE;
  if (!answer.ok) {
    return { ok: true, reply: { invoiceStatusID: ClearanceStatus.rejected, invoiceZatca: NOTHING, zatca } };
  }
  const invoiceXml = (isTaxInvoice ? zatca.clearedInvoice : zatca.reportedInvoice) ?? '';
  const references = referencesIn(invoiceXml);
  if (!references) return NONSENSE;
  // What is only reported is not final.
  const invoiceStatusID = isTaxInvoice ? ClearanceStatus.cleared : ClearanceStatus.waiting;
  return { ok: true, reply: { invoiceStatusID, invoiceZatca: { invoiceXml, ...references }, zatca } };
}

const REJECTED = 400;

/** What the gateway has put into the document; nothing when it has sent none. */
function referencesIn(invoiceXml: string) {
  let document: Document;
  try {
    document = new DOMParser({ onError: () => {} }).parseFromString(textOfBase64(invoiceXml), 'text/xml');
  } catch {
    return undefined;
  }
  const references = Array.from(document.getElementsByTagName('cac:AdditionalDocumentReference'));
  const textIn = (reference: Element | undefined, tag: string) =>
    reference?.getElementsByTagName(tag)[0]?.textContent ?? null;
  const number = Array.from(document.documentElement?.childNodes ?? []).find(
    ({ nodeName }) => nodeName === 'cbc:ID',
  );
  const of = (id: string) => references.find((reference) => textIn(reference, 'cbc:ID') === id);
  return {
    invoiceNumber: number?.textContent ?? null,
    qrCode: textIn(of('QR'), 'cbc:EmbeddedDocumentBinaryObject'),
    invoiceHash: textIn(of('PIH'), 'cbc:EmbeddedDocumentBinaryObject'),
    counter: Number.parseInt(textIn(of('ICV'), 'cbc:UUID') ?? '0', 10),
  };
}
