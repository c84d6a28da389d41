/** The gateway of the tax authority. It is a service apart from the company's, with tokens of its own. */
import { DOMParser, type Document, type Element } from '@xmldom/xmldom';
import type { App } from '../app.ts';
import { objectIn, textOfBase64 } from '../base/encodings.ts';
import { readSeller } from './eInvoiceSet.ts';
import { chainOf } from './invoiceChain.ts';
import type { Clearance } from './sendInvoice.ts';

export interface TaxGatewayRequest {
  operation: string;
  /** Of the company, and of this device. Secrets. */
  ZatcaToken: string | null;
  TerminalZatcaToken: string | null;
  params: object;
}

export type TaxGatewayAnswer<Reply> =
  { ok: true; reply: Reply } | { ok: false; status?: number; message?: string };

/** Read right before they are used, and kept nowhere. */
export function tokensOf(app: App, lineOfBusiness: number | null) {
  return app.data.transaction(async (tx) => ({
    ZatcaToken: (await readSeller(tx, lineOfBusiness))?.ZatcaToken ?? null,
    TerminalZatcaToken: (await chainOf(app, tx, lineOfBusiness))?.ZatcaToken ?? null,
  }));
}

const USUAL_TIMEOUT = 30;

export async function requestZatca<Reply extends object>(
  { platform, tolka }: App,
  { operation, params, TerminalZatcaToken, ZatcaToken }: TaxGatewayRequest,
): Promise<TaxGatewayAnswer<Reply>> {
  const { ZatcaGatewayUrl: address, ZatcaVerificationTimeout } = tolka.zatcaSetting ?? {};
  if (!address) return { ok: false };
  return fetchJson<Reply>(platform.fetch, address + operation, ZatcaVerificationTimeout, {
    headers: { CompanyToken: ZatcaToken ?? '', TerminalToken: TerminalZatcaToken ?? '' },
    body: params,
  });
}

interface Post {
  headers: Record<string, string>;
  body: object;
}

export async function fetchJson<Reply extends object>(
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
    if (!response.ok) return { ok: false, status: response.status, message: text };
    const reply = objectIn<Reply>(text);
    return reply ? { ok: true, reply } : { ok: false };
  } catch {
    return { ok: false };
  }
}

/** A gateway that numbers and signs e-invoices itself. The device signs in to it with a name and a password of its own. */

const HEADERS = { Productid: 'einvoicing_global', Service: 'online_service' };

type Answered = Record<'clearedInvoice' | 'reportedInvoice', string | undefined> & Clearance['zatca'];

export async function postToGateway(
  { platform, tolka }: App,
  /** The name, a line, and the password, which may hold further lines. */
  terminalToken: string | null,
  invoice: string,
  isTaxInvoice: boolean,
): Promise<TaxGatewayAnswer<Clearance>> {
  const { ZatcaGatewayUrl: address, ZatcaVerificationTimeout: seconds } = tolka.zatcaSetting ?? {};
  if (!address) return { ok: false };
  const [username, ...password] = (terminalToken ?? '').split('|');
  const signIn = { username, ...(password.length > 0 && { password: password.join('|') }) };
  const signedIn = await fetchJson<{ token: string }>(platform.fetch, `${address}/token-auth/`, seconds, {
    headers: HEADERS,
    body: signIn,
  });
  if (!signedIn.ok) return { ok: false };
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
  if (!zatca) return { ok: false };
  if (!answer.ok) {
    const nothing = { qrCode: null, invoiceXml: null, invoiceHash: null, counter: 0 };
    return { ok: true, reply: { invoiceStatusID: 3, invoiceZatca: nothing, zatca } };
  }
  const invoiceXml = (isTaxInvoice ? zatca.clearedInvoice : zatca.reportedInvoice) ?? '';
  const references = referencesIn(invoiceXml);
  if (!references) return { ok: false };
  // What is only reported is not final.
  const invoiceStatusID = isTaxInvoice ? 2 : 1;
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
  const of = (id: string) => references.find((reference) => textIn(reference, 'cbc:ID') === id);
  return {
    qrCode: textIn(of('QR'), 'cbc:EmbeddedDocumentBinaryObject'),
    invoiceHash: textIn(of('PIH'), 'cbc:EmbeddedDocumentBinaryObject'),
    counter: Number.parseInt(textIn(of('ICV'), 'cbc:UUID') ?? '0', 10),
  };
}
