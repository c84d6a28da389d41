/** A gateway that numbers and signs e-invoices itself. The device signs in to it with a name and a password of its own. */
import { DOMParser, type Document, type Element } from '@xmldom/xmldom';
import type { App } from '../app.ts';
import { objectIn, textOfBase64 } from '../base/encodings.ts';
import type { Clearance } from './clearance.ts';
import { fetchJson, type GatewayAnswer } from './gateway.ts';

const HEADERS = { Productid: 'einvoicing_global', Service: 'online_service' };

type Answered = Record<'clearedInvoice' | 'reportedInvoice', string | undefined> & Clearance['zatca'];

export async function postToGateway(
  { platform, tolka }: App,
  /** The name, a line, and the password, which may hold further lines. */
  terminalToken: string | null,
  invoice: string,
  isTaxInvoice: boolean,
): Promise<GatewayAnswer<Clearance>> {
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
