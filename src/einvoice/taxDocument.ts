/**
 * A data set becomes the document that the tax authority gets. What it looks like is up to the company's template; here it is
 * filled in, freed of what says nothing, hashed and signed. With a gateway or in Jordan the last two happen elsewhere.
 */
import { DOMParser } from '@xmldom/xmldom';
import { Liquid } from 'liquidjs';
import type { App } from '../app.ts';
import { toTolkaString } from '../base/dates.ts';
import { base64Of, hash256 } from '../base/encodings.ts';
import { sql } from '../data/sql.ts';
import type { Certificate } from '../data/tables/einvoice.ts';
import { chainOf } from './chain.ts';
import type { EInvoiceSet } from './dataSet.ts';
import { type InvoiceJson, invoiceJson, TAX_INVOICE } from './invoiceJson.ts';
import { isByGateway, isJordan } from './modes.ts';
import { pack, unpack } from './packed.ts';
import { isoDate, sign } from './signature.ts';
import { asContent, canonical, prune } from './xml.ts';

export interface TaxDocument {
  invoiceXml: string;
  /** As it is kept and sent. */
  invoiceXmlCompress: string;
  /** Both come from the gateway where it signs. */
  invoiceHash: string | null;
  invoiceQrCode: string | null;
  /** 1 a tax invoice, 2 a simplified one. */
  ZatcaInvoiceTypeID: 1 | 2;
  invoiceJsonData: InvoiceJson;
}

const DECLARATION = '<?xml version="1.0" encoding="UTF-8"?>\n';
/** Behind the one the signature goes, before the other the QR code. */
const ROOT = /(CommonExtensionComponents-2"[^>]*>)/;
const SUPPLIER = '<cac:AccountingSupplierParty>';

const CERTIFICATE = sql<Certificate, [id: number]>`SELECT * FROM bfrdCertificate WHERE CertificateID = ?`;

/** Nothing when the company's template or the certificate is missing, or the one makes no document. */
export async function getInvoiceXml(app: App, set: EInvoiceSet): Promise<TaxDocument | undefined> {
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

  const certificate = await data.transaction(async (tx) => {
    const chain = await chainOf(app, tx, set.InvoiceHeader[0].LOBID);
    return chain?.CertificateID ? tx.getRecord(CERTIFICATE, chain.CertificateID) : undefined;
  });
  if (!certificate || !ROOT.test(pruned) || !pruned.includes(SUPPLIER)) return undefined;
  const hash = await hash256(pruned);
  const { extension, qrCode } = await sign(hash, json, certificate, isoDate(toTolkaString(core.getDate())));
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
