/**
 * The certificates by which the tax authority knows a terminal: X.509, on the curve that e-invoices are signed with. Keys are derived from the
 * names of terminals, so that a restarted company still knows its devices, and nothing has to be kept.
 */
import { createHash, createPublicKey, X509Certificate } from 'node:crypto';
import { secp256k1 } from '@noble/curves/secp256k1.js';

/** What a terminal gets, by the names that the gateway gives them. All texts; keys and certificates in Base64. */
export interface IssuedTerminal {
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

export interface Terminal {
  /** The name that its maker has given it. */
  id: string;
  /** Who signs with it. */
  commonName: string;
  /** When it was registered, in milliseconds: each registration begins a chain of invoices. */
  registered: number;
  /** When its certificate was renewed. The chain goes on. */
  renewed: number;
}

const sha256 = (content: string | Uint8Array): Uint8Array<ArrayBuffer> =>
  new Uint8Array(createHash('sha256').update(content).digest());
const base64 = (bytes: Uint8Array): string => Buffer.from(bytes).toString('base64');

/** Signs a text as the authority does: what it has cleared, and the certificates that it issues. */
export const signByAuthority = (content: Uint8Array): Uint8Array =>
  secp256k1.sign(sha256(content), AUTHORITY_KEY, { prehash: false, format: 'der' });

/** The chain that the invoices of a terminal belong to. */
export const chainOf = ({ id, registered }: Pick<Terminal, 'id' | 'registered'>): string =>
  `${id}.${registered}`;

/** Opens the gateway for a terminal: its name, a line, and a password, which has lines too. */
export function tokenOf(terminal: Pick<Terminal, 'id' | 'registered'>): string {
  const password = createHash('sha256')
    .update(`Practice password ${chainOf(terminal)}`)
    .digest('hex');
  return `${chainOf(terminal)}|${password.slice(0, 16)}|${password.slice(16, 32)}`;
}

/** The terminal that a token opens the gateway for; nothing when the token is none. */
export function terminalWith(token: string): Pick<Terminal, 'id' | 'registered'> | undefined {
  const [, id = '', registered = ''] = /^([^|]*)\.(\d+)\|/.exec(token) ?? [];
  const terminal = { id, registered: Number(registered) };
  return registered && tokenOf(terminal) === token ? terminal : undefined;
}

export function issue(terminal: Terminal): IssuedTerminal {
  const name = `${chainOf(terminal)}.${terminal.renewed}`;
  const key = sha256(`Practice terminal ${name}`);
  const publicKey = publicKeyOf(key);
  const serial = sha256(`Serial ${name}`).subarray(0, 12);
  serial[0] = (serial[0]! & 0x7f) | 0x40;
  const subject = nameOf([
    [COMMON_NAME, terminal.commonName],
    [USER_ID, name],
  ]);
  const request = sequence(der(INTEGER, Uint8Array.of(0)), subject, publicKey, der(0xa0));
  const content = sequence(
    der(0xa0, der(INTEGER, Uint8Array.of(2))),
    der(INTEGER, serial),
    ECDSA,
    AUTHORITY,
    sequence(der(UTC_TIME, ascii('200101000000Z')), der(UTC_TIME, ascii('491231235959Z'))),
    subject,
    publicKey,
  );
  const signature = signByAuthority(content);
  return {
    certificateCsr: base64(
      signed(request, secp256k1.sign(sha256(request), key, { prehash: false, format: 'der' })),
    ),
    certificate: base64(signed(content, signature)),
    privateKey: base64(sequence(der(INTEGER, Uint8Array.of(1)), der(OCTETS, key), der(0xa0, SECP256K1))),
    privateKeyDigest: base64(key),
    publicKey: base64(publicKey),
    issuerName: AUTHORITY_NAME,
    serialNumber: BigInt(`0x${Buffer.from(serial).toString('hex')}`).toString(),
    signature: base64(signature),
    terminalToken: tokenOf(terminal),
    terminalID: terminal.id,
  };
}

export interface KnownCertificate extends Terminal {
  issuerName: string;
  serialNumber: string;
  /** As the certificate holds them, with their kinds. */
  publicKey: Uint8Array;
  signature: Uint8Array;
  hasSigned(hash: Uint8Array, signature: Uint8Array): boolean;
}

/** A certificate that this authority has issued; nothing for any other. */
export function readCertificate(certificate: string): KnownCertificate | undefined {
  const bytes = new Uint8Array(Buffer.from(certificate, 'base64'));
  try {
    const read = new X509Certificate(bytes);
    if (!read.verify(AUTHORITY_PUBLIC_KEY)) return undefined;
    const publicKey = new Uint8Array(read.publicKey.export({ type: 'spki', format: 'der' }));
    const [, commonName = '', id = '', registered, renewed] =
      /^CN=(.*)\nUID=(.*)\.(\d+)\.(\d+)$/s.exec(read.subject) ?? [];
    return {
      id,
      commonName,
      registered: Number(registered),
      renewed: Number(renewed),
      issuerName: AUTHORITY_NAME,
      serialNumber: BigInt(`0x${read.serialNumber}`).toString(),
      publicKey,
      signature: signatureOf(bytes),
      hasSigned(hash, signature) {
        try {
          const point = publicKey.subarray(-POINT);
          return secp256k1.verify(signature, hash, point, { prehash: false, format: 'der', lowS: false });
        } catch {
          return false; // no signature at all
        }
      },
    };
  } catch {
    return undefined;
  }
}

// How certificates are written -----------------------------------------------------------------------------------------

const [INTEGER, BITS, OCTETS, OBJECT, UTF8, UTC_TIME, SEQUENCE, SET] = [2, 3, 4, 6, 12, 23, 48, 49] as const;
/** How long the point of a public key is. */
const POINT = 65;

const ascii = (text: string): Uint8Array => new TextEncoder().encode(text);
const joined = (parts: readonly Uint8Array[]): Uint8Array => new Uint8Array(Buffer.concat(parts));

/** Each value has its kind and its length in front. */
function der(kind: number, ...parts: Uint8Array[]): Uint8Array {
  const content = joined(parts);
  const size = content.length;
  const length = size < 0x80 ? [size] : size < 0x100 ? [0x81, size] : [0x82, size >> 8, size & 0xff];
  return joined([Uint8Array.of(kind, ...length), content]);
}
const sequence = (...parts: Uint8Array[]): Uint8Array => der(SEQUENCE, ...parts);
const object = (...numbers: number[]): Uint8Array => der(OBJECT, Uint8Array.from(numbers));

const SECP256K1 = object(0x2b, 0x81, 0x04, 0x00, 0x0a);
const PUBLIC_KEY = object(0x2a, 0x86, 0x48, 0xce, 0x3d, 0x02, 0x01);
const ECDSA = sequence(object(0x2a, 0x86, 0x48, 0xce, 0x3d, 0x04, 0x03, 0x02));
const COMMON_NAME = object(0x55, 0x04, 0x03);
const USER_ID = object(0x09, 0x92, 0x26, 0x89, 0x93, 0xf2, 0x2c, 0x64, 0x01, 0x01);

const nameOf = (parts: readonly [object: Uint8Array, text: string][]): Uint8Array =>
  sequence(...parts.map(([kind, text]) => der(SET, sequence(kind, der(UTF8, ascii(text))))));
const publicKeyOf = (key: Uint8Array): Uint8Array =>
  sequence(sequence(PUBLIC_KEY, SECP256K1), der(BITS, Uint8Array.of(0), secp256k1.getPublicKey(key, false)));
const signed = (content: Uint8Array, signature: Uint8Array): Uint8Array =>
  sequence(content, ECDSA, der(BITS, Uint8Array.of(0), signature));

/** It is the last value of a certificate, and short enough to have one byte for its length. */
function signatureOf(certificate: Uint8Array): Uint8Array {
  const start = certificate.findLastIndex(
    (kind, at) =>
      kind === BITS && certificate[at + 1] === certificate.length - at - 2 && certificate[at + 2] === 0,
  );
  return certificate.subarray(start + 3);
}

const AUTHORITY_KEY = sha256('Practice tax authority');
const AUTHORITY_NAME = 'CN=Practice Tax Authority';
const AUTHORITY = nameOf([[COMMON_NAME, 'Practice Tax Authority']]);
/** What its own signatures can be tested with. */
export const authorityKey = publicKeyOf(AUTHORITY_KEY);
const AUTHORITY_PUBLIC_KEY = createPublicKey({
  key: Buffer.from(authorityKey),
  format: 'der',
  type: 'spki',
});
