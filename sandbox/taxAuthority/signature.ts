/**
 * Whether a document is the one that was signed: its hash, the signature, the certificate, what was signed along with it, and what its QR code
 * tells a shopper who scans it.
 */
import { createHash } from 'node:crypto';
import { chainOf, type KnownCertificate, readCertificate, type Terminal } from './certificates.ts';
import { isTaxInvoice, REFERENCE, type Remark, type TaxInvoice } from './taxInvoice.ts';
import { canonicalPart, canonicalText, elementsIn, textAt, textOf, type XmlElement } from './xml.ts';

/** The hash of a document without what was added after it was taken: Base64. */
export function hashOf({ root }: TaxInvoice): string {
  const isAdded = (element: XmlElement) =>
    ['ext:UBLExtensions', 'cac:Signature'].includes(element.name) ||
    (element.name === REFERENCE && textAt(element, 'cbc:ID') === 'QR');
  return createHash('sha256').update(canonicalText(root, isAdded)).digest('base64');
}

/** How certificates and signed properties are hashed: the Base64 form of the hexadecimal digits. */
const hexHash = (text: string): string =>
  Buffer.from(createHash('sha256').update(text).digest('hex')).toString('base64');

const findIn = ({ root }: TaxInvoice, name: string): XmlElement | undefined =>
  [...elementsIn(root)].find((element) => element.name === name);
const textIn = (invoice: TaxInvoice, name: string): string => {
  const found = findIn(invoice, name);
  return found ? textOf(found) : '';
};

const CERTIFICATE = 'ds:X509Certificate';

/** The certificate that an invoice is signed with; nothing when there is none, or one that the authority has not issued. */
export const certificateIn = (invoice: TaxInvoice): KnownCertificate | undefined =>
  readCertificate(textIn(invoice, CERTIFICATE));

/** What is wrong with the signature of an invoice that a terminal has sent. */
export function checkSignature(invoice: TaxInvoice, terminal: Pick<Terminal, 'id' | 'registered'>): Remark[] {
  const { root } = invoice;
  const hash = hashOf(invoice);
  const certificate = certificateIn(invoice);
  const properties = findIn(invoice, 'xades:SignedProperties');
  if (!certificate || !properties) {
    const message = 'The invoice is not signed with a certificate of this authority';
    return [{ code: 'invalid-certificate', message }];
  }
  const signature = textIn(invoice, 'ds:SignatureValue');
  const digests = [...elementsIn(root)]
    .filter(({ name }) => name === 'ds:Reference')
    .map((reference) => textAt(reference, 'ds:DigestValue'));
  const isSigned = certificate.hasSigned(Buffer.from(hash, 'base64'), Buffer.from(signature, 'base64'));
  const signedWith = 'xades:SignedSignatureProperties/xades:SigningCertificate/xades:Cert';
  // biome-ignore format: to be read as a table
  const checks: [holds: boolean, code: string, message: string][] = [
    [chainOf(certificate) === chainOf(terminal), 'invalid-terminal', 'The certificate belongs to another terminal'],
    [digests[0] === hash, 'invalid-invoice-hash', 'The hash in the signature is not that of the invoice'],
    [isSigned, 'invalid-signature', 'The signature does not belong to the invoice and its certificate'],
    [digests[1] === hexHash(canonicalPart(root, properties)), 'invalid-signed-properties', 'The hash of the signed properties is not theirs'],
    [textAt(properties, `${signedWith}/xades:CertDigest/ds:DigestValue`) === hexHash(textIn(invoice, CERTIFICATE)), 'invalid-certificate-hash', 'The signed properties hold the hash of another certificate'],
    [textAt(properties, `${signedWith}/xades:IssuerSerial/ds:X509IssuerName`) === certificate.issuerName, 'invalid-issuer', 'The signed properties name another issuer than the certificate'],
    [textAt(properties, `${signedWith}/xades:IssuerSerial/ds:X509SerialNumber`) === certificate.serialNumber, 'invalid-serial', 'The signed properties name another serial number than the certificate'],
  ];
  const errors = checks.filter(([holds]) => !holds).map(([, code, message]) => ({ code, message }));
  return [...errors, ...checkQrCode(invoice, hash, signature, certificate)];
}

// The QR code ----------------------------------------------------------------------------------------------------------

/** Values with their numbers and their lengths in front, one byte each. */
export const writeQrCode = (values: readonly (string | Uint8Array)[]): string =>
  Buffer.concat(
    values.flatMap((value, index) => [Buffer.of(index + 1, Buffer.from(value).length), Buffer.from(value)]),
  ).toString('base64');

function readQrCode(code: string): Map<number, Buffer> {
  const bytes = Buffer.from(code, 'base64');
  const values = new Map<number, Buffer>();
  for (let at = 0; at < bytes.length; at += 2 + bytes[at + 1]!) {
    values.set(bytes[at]!, bytes.subarray(at + 2, at + 2 + (bytes[at + 1] ?? 0)));
  }
  return values;
}

function checkQrCode(
  invoice: TaxInvoice,
  hash: string,
  signature: string,
  certificate: KnownCertificate,
): Remark[] {
  const values = readQrCode(invoice.qrCode);
  const expected: [name: string, value: string | Uint8Array | undefined][] = [
    ['name of the seller', invoice.seller.name],
    ['tax number of the seller', invoice.seller.vatNumber],
    ['time of the invoice', invoice.issued],
    ['total', invoice.total],
    ['tax', invoice.tax],
    ['hash', hash],
    ['signature', signature],
    ['public key', certificate.publicKey],
    // Nobody else has vouched for a simplified invoice yet.
    ['signature of the certificate', isTaxInvoice(invoice) ? undefined : certificate.signature],
  ];
  return expected.flatMap(([name, value], index) => {
    const told = values.get(index + 1);
    const isRight = value === undefined ? !told : told?.equals(Buffer.from(value));
    return isRight ? [] : [{ code: 'BR-KSA-27', message: `The QR code does not tell the ${name}` }];
  });
}
