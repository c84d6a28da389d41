/** Signs an e-invoice as the tax authority's profile wants it, and writes what its QR code says. */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { toTolkaString } from '../base/dates.ts';
import { base64Of, bytesOfBase64, hash256 } from '../base/encodings.ts';
import type { Certificate } from '../data/tables/einvoice.ts';
import { type InvoiceJson, TAX_INVOICE } from './invoiceJson.ts';

/**
 * Stands as it is in both references of the signature, whose parent declares the `ds` prefix. The
 * signed properties need a variant that declares the prefix itself.
 */
const SHA256 = '<ds:DigestMethod Algorithm="http://www.w3.org/2001/04/xmlenc#sha256"></ds:DigestMethod>';
const DS = 'xmlns:ds="http://www.w3.org/2000/09/xmldsig#"';
const UBL = 'urn:oasis:names:specification:ubl';
/**
 * Named twice in the extension: for `SignedInfo`, and as the last transform of the invoice, after
 * the XPath filters.
 */
const CANONICAL = 'http://www.w3.org/2006/12/xml-c14n11';

/** What the signature is no part of: itself, and what is added after it. */
const LEFT_OUT = [
  'not(//ancestor-or-self::ext:UBLExtensions)',
  'not(//ancestor-or-self::cac:Signature)',
  "not(//ancestor-or-self::cac:AdditionalDocumentReference[cbc:ID='QR'])",
];

interface Signed {
  /** Goes to the beginning of the document. */
  extension: string;
  /**
   * Base64 text. The caller puts the same string into the document's QR reference and into
   * `invoiceQrCode`.
   */
  qrCode: string;
}

/**
 * Expects the hash of the document before the extension and the QR reference are in it. Being
 * async, it turns whatever decoding or signing throws into a rejection, which the caller catches
 * to make no document.
 */
export async function signInvoice(
  hash: Uint8Array,
  json: InvoiceJson,
  certificate: Certificate,
  privateKey: string,
  signedAt: string,
): Promise<Signed> {
  const key = bytesOfBase64(privateKey);
  // The hash is what is signed: it is not hashed once more.
  const signature = base64Of(secp256k1.sign(hash, key, { prehash: false, format: 'der' }));
  const invoiceHash = base64Of(hash);
  // The certificate is hashed as the text of `CertificateFile`, not decoded first. `btoa` then
  // encodes the digest as text, whereas `invoiceHash` encodes raw bytes, so the two forms cannot
  // be swapped.
  const properties = signedProperties(
    certificate,
    btoa(await hash256(certificate.CertificateFile, 2)),
    signedAt,
  );
  // Taken over the very string that is embedded below. Another space or attribute in only one of
  // them would make the digest wrong.
  const propertiesHash = btoa(await hash256(properties, 2));
  return {
    extension: extensionOf({ certificate, invoiceHash, properties, propertiesHash, signature }),
    qrCode: qrCodeOf(json, invoiceHash, signature, certificate),
  };
}

/**
 * Hashed on its own, so it declares its prefixes itself, even where the surrounding elements do so
 * again. `replace` changes the first match only: `<ds:DigestMethod Algorithm=` gets the namespace
 * before `Algorithm`, and the closing tag, without a space after `Method`, stays.
 */
const signedProperties = ({ IssuerName, SerialNumber }: Certificate, digest: string, signedAt: string) =>
  `<xades:SignedProperties xmlns:xades="http://uri.etsi.org/01903/v1.3.2#" Id="xadesSignedProperties">` +
  `<xades:SignedSignatureProperties><xades:SigningTime>${signedAt}</xades:SigningTime>` +
  `<xades:SigningCertificate><xades:Cert><xades:CertDigest>${SHA256.replace('Method ', `Method ${DS} `)}` +
  `<ds:DigestValue ${DS}>${digest}</ds:DigestValue></xades:CertDigest><xades:IssuerSerial>` +
  `<ds:X509IssuerName ${DS}>${IssuerName}</ds:X509IssuerName>` +
  `<ds:X509SerialNumber ${DS}>${SerialNumber}</ds:X509SerialNumber></xades:IssuerSerial></xades:Cert>` +
  `</xades:SigningCertificate></xades:SignedSignatureProperties></xades:SignedProperties>`;

interface SignatureParts {
  certificate: Certificate;
  invoiceHash: string;
  properties: string;
  propertiesHash: string;
  signature: string;
}

function extensionOf({ certificate, invoiceHash, properties, propertiesHash, signature }: SignatureParts) {
  // One XPath filter for each path. Whoever checks the hash drops these parts first, which is why
  // they can be added after hashing.
  const transforms = LEFT_OUT.map(
    (path) =>
      `<ds:Transform Algorithm="http://www.w3.org/TR/1999/REC-xpath-19991116"><ds:XPath>${path}</ds:XPath></ds:Transform>`,
  );
  // `ext`, `cbc` and `sac`'s siblings differ in origin: `ext` and `cbc` are not declared here and
  // must come from the root, behind whose opening tag the caller inserts this.
  return (
    `<ext:UBLExtensions><ext:UBLExtension><ext:ExtensionURI>${UBL}:dsig:enveloped:xades</ext:ExtensionURI>` +
    `<ext:ExtensionContent><sig:UBLDocumentSignatures xmlns:sac="${UBL}:schema:xsd:SignatureAggregateComponents-2"` +
    ` xmlns:sbc="${UBL}:schema:xsd:SignatureBasicComponents-2" xmlns:sig="${UBL}:schema:xsd:CommonSignatureComponents-2">` +
    `<sac:SignatureInformation><cbc:ID>${UBL}:signature:1</cbc:ID>` +
    `<sbc:ReferencedSignatureID>${UBL}:signature:Invoice</sbc:ReferencedSignatureID>` +
    `<ds:Signature ${DS} Id="signature"><ds:SignedInfo>` +
    `<ds:CanonicalizationMethod Algorithm="${CANONICAL}"></ds:CanonicalizationMethod>` +
    `<ds:SignatureMethod Algorithm="http://www.w3.org/2001/04/xmldsig-more#ecdsa-sha256"></ds:SignatureMethod>` +
    `<ds:Reference Id="invoiceSignedData" URI=""><ds:Transforms>${transforms.join('')}` +
    `<ds:Transform Algorithm="${CANONICAL}"></ds:Transform></ds:Transforms>${SHA256}` +
    `<ds:DigestValue>${invoiceHash}</ds:DigestValue></ds:Reference>` +
    `<ds:Reference Type="http://www.w3.org/2000/09/xmldsig#SignatureProperties" URI="#xadesSignedProperties">` +
    `${SHA256}<ds:DigestValue>${propertiesHash}</ds:DigestValue></ds:Reference></ds:SignedInfo>` +
    `<ds:SignatureValue>${signature}</ds:SignatureValue><ds:KeyInfo><ds:X509Data>` +
    `<ds:X509Certificate>${certificate.CertificateFile}</ds:X509Certificate></ds:X509Data></ds:KeyInfo>` +
    `<ds:Object><xades:QualifyingProperties xmlns:xades="http://uri.etsi.org/01903/v1.3.2#" Target="signature">` +
    `${properties}</xades:QualifyingProperties></ds:Object></ds:Signature></sac:SignatureInformation>` +
    `</sig:UBLDocumentSignatures></ext:ExtensionContent></ext:UBLExtension></ext:UBLExtensions>`
  );
}

/** Each value with its number and its length in front. */
function qrCodeOf(json: InvoiceJson, hash: string, signature: string, certificate: Certificate): string {
  // Null and undefined become an empty text, so the entry remains with length 0 and later numbers
  // do not shift.
  const utf8 = (text: unknown) => new TextEncoder().encode(String(text ?? ''));
  // The order is the format, since the position gives the number. Hash and signature go in as
  // base64 text, the public key and the certificate's signature as decoded bytes. Only the ninth
  // may be absent, being last.
  const values = [
    utf8(json.Seller.LegalName),
    utf8(json.Seller.VatNumber),
    utf8(isoDate(toTolkaString(json.InvoiceDate))),
    utf8(json.InvoiceTotal.Value),
    utf8(json.InvoiceTax.Value),
    utf8(hash),
    utf8(signature),
    bytesOfBase64(certificate.PublicKey),
    ...(json.InvoiceTypeCodeName === TAX_INVOICE ? [] : [bytesOfBase64(certificate.Signature)]),
  ];
  // The length counts bytes, not characters, and has one byte itself, so a value may have 255 at
  // most. A VAT number of 15 digits gives 2, 15 and then its 15 bytes.
  return base64Of(Uint8Array.from(values.flatMap((value, index) => [index + 1, value.length, ...value])));
}

/** `2026-03-02T08:00:00` of the company's seventeen digits. */
export const isoDate = (date: string): string =>
  date.replace(/^(\d{4})(\d\d)(\d\d)(\d\d)(\d\d)(\d\d).*$/, '$1-$2-$3T$4:$5:$6');
