/**
 * A data set becomes the document that the tax authority gets, and is looked at before anything is saved. What it looks like is up to the
 * company's template; here that is filled in, freed of what says nothing, hashed and signed. With a gateway or in Jordan the last two happen
 * elsewhere.
 */
import './messages.ts';
import { DOMParser } from '@xmldom/xmldom';
import { Liquid } from 'liquidjs';
import type { App } from '../app.ts';
import { toTolkaString } from '../base/dates.ts';
import { base64Of, hash256 } from '../base/encodings.ts';
import type { Complaint } from '../core/messages/questionEntries.ts';
import { sql } from '../data/sql.ts';
import type { Certificate } from '../data/tables/einvoice.ts';
import { asContent, canonical, prune } from './canonicalXml.ts';
import type { EInvoiceSet } from './eInvoiceSet.ts';
import { type Place, STANDARD_RATE } from './eInvoiceStart.ts';
import { isByGateway, isJordan } from './invoiceChain.ts';
import { type InvoiceJson, invoiceJson, TAX_INVOICE } from './invoiceJson.ts';
import { pack, unpack } from './packed.ts';
import { showZatcaValidationErrorMessage } from './resultBox.ts';
import { isoDate, signInvoice } from './signInvoice.ts';
import { SILENCE, validateInvoiceXml } from './validation/validateInvoice.ts';

export interface TaxDocument {
  invoiceXml: string;
  /** The document as it is kept and sent. */
  invoiceXmlCompress: string;
  /** Both come from the gateway where it signs. */
  invoiceHash: string | null;
  invoiceQrCode: string | null;
  /** 1 a tax invoice, 2 a simplified one. */
  ZatcaInvoiceTypeID: 1 | 2;
  invoiceJsonData: InvoiceJson;
}

/** The document, or why there is none. Without a message the user knows it. */
export type Sealed = { ok: true; sealed: TaxDocument } | NotMade;
export type NotMade = {
  ok: false;
  message?: string;
  params?: unknown[];
  /** What the authority objects to. `seal` has told it, by a box of its own. */
  errors?: Complaint[];
};

/** The rates that Jordan knows. */
const RATES = [1, 2, 3, 4, 5, 7, 8, 10, 16];

/** Makes the document and looks whether the authority would take it, before anything is saved. */
export async function seal(app: App, set: EInvoiceSet, place: Place): Promise<Sealed> {
  const made = await makeDocument(app, set, place);
  if (!made.ok) return made;
  const objection = await objectionTo(app, set, place, made.sealed);
  if (objection === SILENCE) {
    const goesOn = await app.core.showConfirmMessage('unableToValidateInvoiceXmlMsg');
    return goesOn === true ? made : { ok: false };
  }
  if (!objection?.errors) return objection ?? made;
  await showZatcaValidationErrorMessage(app, objection.errors);
  return { ok: false };
}

/** Makes it of what nobody can change any more, since the company has issued it: whatever is wrong with it the authority has to say. */
export async function makeDocument(
  app: App,
  set: EInvoiceSet,
  { CertificateID }: Pick<Place, 'CertificateID'>,
): Promise<Sealed> {
  const document = await getInvoiceXml(app, set, CertificateID);
  return document ? { ok: true, sealed: document } : { ok: false, message: 'invalidZatca' };
}

/** What would keep the authority from taking it, if anything. */
export async function objectionTo(
  app: App,
  set: EInvoiceSet,
  { CustomerID }: Pick<Place, 'CustomerID'>,
  document: TaxDocument,
): Promise<NotMade | typeof SILENCE | undefined> {
  const rates = document.invoiceJsonData.InvoiceLines.filter(
    ({ ItemTaxCategoryID }) => ItemTaxCategoryID === STANDARD_RATE,
  ).map(({ ItemTaxPercent }) => ItemTaxPercent);
  if (rates.includes(0)) return { ok: false, message: 'allowanceVATCategoryCode' };
  if (isJordan(app) && !rates.every((rate) => RATES.includes(rate))) {
    return { ok: false, message: 'fotaraTaxMessage' };
  }
  const errors = isValidated(app) ? await validateInvoiceXml(app, set, CustomerID, document) : [];
  if (errors === SILENCE) return SILENCE;
  if (errors.length === 0) return undefined;
  return { ok: false, errors: errors.map(complaintOf) };
}

/** A code, a colon and a sentence. */
function complaintOf(error: string): Complaint {
  const [code = '', message = ''] = String(error)
    .split(':')
    .map((part) => part.trim());
  return { code, message };
}

/** The value of `ApplyZatcaValidation` with which the gateway looks at each document before it is saved. */
const VALIDATED = 1;
export const isValidated = (app: App): boolean =>
  app.tolka.zatcaSetting?.ApplyZatcaValidation === VALIDATED && !isJordan(app);

// How it is made -------------------------------------------------------------------------------------------------------

const DECLARATION = '<?xml version="1.0" encoding="UTF-8"?>\n';
/** In the document the signature goes behind the first of these, and the QR code before the second. */
const ROOT = /(CommonExtensionComponents-2"[^>]*>)/;
const SUPPLIER = '<cac:AccountingSupplierParty>';

const CERTIFICATE = sql<Certificate, [id: number]>`SELECT * FROM bfrdCertificate WHERE CertificateID = ?`;

/** The document; nothing when the company's template or the certificate is missing, or the template makes none. */
async function getInvoiceXml(
  app: App,
  set: EInvoiceSet,
  certificateId: number | null,
): Promise<TaxDocument | undefined> {
  const { core, data, tolka } = app;
  const template = tolka.zatcaSetting?.InvoiceXmlTemplate;
  const json = invoiceJson(app, set);
  const pruned = template && (await fill(unpack(template), json));
  if (!pruned) return undefined;
  const ZatcaInvoiceTypeID = isJordan(app) || json.InvoiceTypeCodeName === TAX_INVOICE ? 1 : 2;
  const unsigned = {
    invoiceHash: null,
    invoiceQrCode: null,
    ZatcaInvoiceTypeID,
    invoiceJsonData: json,
  } as const;
  const plain = DECLARATION + pruned;
  if (isByGateway(app)) {
    const invoiceXmlCompress = base64Of(new TextEncoder().encode(plain));
    return { ...unsigned, invoiceXml: plain, invoiceXmlCompress };
  }
  if (isJordan(app)) return { ...unsigned, invoiceXml: plain, invoiceXmlCompress: pack(plain) };

  const certificate = await data.transaction((tx) => tx.getRecord(CERTIFICATE, certificateId ?? 0));
  const key = await data.vault.open(certificate?.PrivateKeyDigest);
  if (!certificate || !key || !ROOT.test(pruned) || !pruned.includes(SUPPLIER)) return undefined;
  const hash = await hash256(pruned);
  const signedAt = isoDate(toTolkaString(core.getDate()));
  // A certificate may have come damaged.
  const signed = await signInvoice(hash, json, certificate, key, signedAt).catch((error) =>
    core.messages.logDefect(error),
  );
  if (!signed) return undefined;
  const { extension, qrCode } = signed;
  const reference =
    '<cac:AdditionalDocumentReference><cbc:ID>QR</cbc:ID><cac:Attachment>' +
    `<cbc:EmbeddedDocumentBinaryObject mimeCode="text/plain">${qrCode}</cbc:EmbeddedDocumentBinaryObject>` +
    '</cac:Attachment></cac:AdditionalDocumentReference>';
  const invoiceXml =
    DECLARATION +
    pruned.replace(ROOT, (root) => root + extension).replace(SUPPLIER, () => reference + SUPPLIER);
  return {
    ...unsigned,
    invoiceXml,
    invoiceXmlCompress: pack(invoiceXml),
    invoiceHash: base64Of(hash),
    invoiceQrCode: qrCode,
  };
}

/** The template filled in. */
async function fill(template: string, Invoice: InvoiceJson): Promise<string | undefined> {
  try {
    const written = await new Liquid({ outputEscape: asContent }).parseAndRender(template, { Invoice });
    const root = new DOMParser().parseFromString(written.trim(), 'text/xml').documentElement;
    if (!root) return undefined;
    prune(root);
    return canonical(root).replace(/\n\s*\n/g, '\n');
  } catch {
    return undefined;
  }
}
