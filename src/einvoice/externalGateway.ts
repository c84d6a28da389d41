/** A gateway that numbers and signs e-invoices itself. The device signs in to it with a name and a password of its own. */
import { DOMParser, type Element } from '@xmldom/xmldom';
import type { App } from '../app.ts';
import { textOfBase64 } from '../base/base64.ts';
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
  const zatca = answer.ok ? answer.reply : (JSON.parse(answer.message ?? '{}') as Answered);
  const errors = (zatca?.validationResults?.errorMessages ?? []).map(String);
  if (!answer.ok) {
    const nothing = { qrCode: null, invoiceXml: null, invoiceHash: null, counter: 0 };
    return { ok: true, reply: { invoiceStatusID: 3, invoiceZatca: nothing, zatca, errors } };
  }
  const invoiceXml = (isTaxInvoice ? answer.reply.clearedInvoice : answer.reply.reportedInvoice) ?? '';
  return {
    ok: true,
    reply: {
      // What is only reported is not final.
      invoiceStatusID: isTaxInvoice ? 2 : 1,
      invoiceZatca: { invoiceXml, ...referencesIn(textOfBase64(invoiceXml)) },
      zatca,
      errors,
    },
  };
}

const REJECTED = 400;

/** What the gateway has put into the document. */
function referencesIn(xml: string) {
  const document = new DOMParser().parseFromString(xml, 'text/xml');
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
