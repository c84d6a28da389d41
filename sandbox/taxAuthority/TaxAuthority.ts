/**
 * The tax authority behind the gateway. It believes nothing: each invoice is read, its hash and signature are tested, and it must have its
 * place in the chain of its terminal. What it knows of them stands among the company's records, as `TaxInvoice`.
 */
import { grouped } from '../../src/base/arrays.ts';
import type { Records, Uploaded } from '../records.ts';
import { vouchersOf } from '../taxVouchers.ts';
import { authorityKey, chainOf, signByAuthority, type Terminal } from './certificates.ts';
import { unpacked } from './packed.ts';
import { certificateIn, checkSignature, hashOf, writeQrCode } from './signature.ts';
import { brokenRules, isTaxInvoice, type Remark, RULES, readInvoice, type TaxInvoice } from './taxInvoice.ts';

/** How it has decided, by `invoiceStatusID`. */
export const Decision = { waiting: 1, cleared: 2, rejected: 3 } as const;

/** What it keeps of an invoice. */
export interface KeptInvoice extends Uploaded {
  InvoiceGuid: string;
  InvoiceNumber: string;
  /** 388 an invoice, 381 what gives money back. */
  InvoiceTypeCode: string;
  /** The terminal that it comes from, and its place in the chain of that one. */
  Chain: string;
  Counter: number;
  Hash: string;
  PreviousHash: string;
  StatusID: number;
}

export interface Judgement {
  status: number;
  errors: Remark[];
  warnings: Remark[];
  /** Nothing when it could not be read. */
  invoice?: TaxInvoice;
  hash?: string;
  /** The document as it counts now, with the QR code of the authority. Rejected ones have none. */
  cleared?: { xml: string; qrCode: string };
}

/** What shall become of an invoice, whatever is in it: of the next one that comes, or of that with this number. */
export interface Order {
  kind: 'reject' | 'warn';
  message: string;
  number?: string;
}

/** Who numbers and signs: the terminals, or the gateway for them. In Jordan nobody signs. */
export type Signer = 'terminal' | 'gateway' | 'nobody';

export type KnownTerminal = Pick<Terminal, 'id' | 'registered'>;

/** The hash that stands before the first invoice of a chain: that of the sign "0". */
const FIRST_HASH = 'NWZlY2ViNjZmZmM4NmYzOGQ5NTI3ODZjNmQ2OTZjNzljMmRiYzIzOWRkNGU5MWI0NjcyOWQ3M2EyN2ZiNTdlOQ==';
const TABLE = 'TaxInvoice';

export class TaxAuthority {
  #records: Promise<Records>;
  /** The invoices that somebody does not want, by their numbers, with his reasons. */
  #refusals: ReadonlyMap<string, string>;
  #kept: Promise<Map<string, KeptInvoice>> | undefined;
  /** Each belongs to the first invoice that it fits. */
  #orders: (Order & { guid?: string })[] = [];

  constructor(records: Promise<Records>, refusals: ReadonlyMap<string, string>) {
    this.#records = records;
    this.#refusals = refusals;
  }

  order(order: Order): void {
    this.#orders.push({ ...order });
  }

  /** Decides about an invoice that is sent for clearance or reported. It gets the same answer again, however often it comes. */
  async judge(document: string, terminal: KnownTerminal, signer: Signer): Promise<Judgement> {
    const kept = await this.#invoices();
    // Nothing waits from here on until it is kept: two that come at once have two places in the chain.
    const numbered = signer === 'gateway' ? numberedBy(kept, document, terminal) : document;
    const { isInPlace, ...judgement } = this.#look(kept, numbered, terminal, signer);
    const { errors, hash, invoice } = judgement;
    if (!invoice || !hash) return judgement;
    const orders = this.#ordersFor(invoice);
    errors.push(...remarksOf(orders, 'reject'));
    const known = kept.get(invoice.guid);
    const wasCleared = known?.StatusID === Decision.cleared && known.Hash === hash;
    const status = errors.length > 0 && !wasCleared ? Decision.rejected : Decision.cleared;
    // What is rejected for what it says has its place in the chain all the same.
    if (isInPlace) await this.#keep(kept, invoice, hash, terminal, status);
    if (status === Decision.rejected) return { ...judgement, status };
    const warnings = [...judgement.warnings, ...remarksOf(orders, 'warn')];
    return { ...judgement, status, errors: [], warnings, cleared: stamped(numbered, invoice, hash) };
  }

  /** What would be wrong with an invoice if it were sent. */
  async validate(document: string, terminal: KnownTerminal, signer: Signer): Promise<Remark[]> {
    const kept = await this.#invoices();
    const numbered = signer === 'gateway' ? numberedBy(kept, document, terminal) : document;
    return this.#look(kept, numbered, terminal, signer).errors;
  }

  /**
   * Looks at all invoices that terminals have signed and that the company has received, and says what is wrong with them, or missing. So
   * simplified ones are reported; a tax invoice that is still to be sent only takes its place.
   */
  async audit(): Promise<string[]> {
    const complaints: string[] = [];
    const kept = await this.#invoices();
    const records = await this.#records;
    const vouchers = vouchersOf(records);
    for (const { PreVoucherXml, VoucherNumber, VoucherType } of records.rows('bfruZatcaVoucher')) {
      const document = unpacked(String(PreVoucherXml));
      const certificate = document && certificateIn(readInvoice(document));
      if (!certificate) continue;
      const { errors, hash, invoice, isInPlace } = this.#look(kept, document, certificate, 'terminal');
      complaints.push(...errors.map(({ code, message }) => `${VoucherNumber}: ${code}: ${message}`));
      const saved = vouchers.find(({ of }) => of.Number === VoucherNumber && of.Type === VoucherType)?.of;
      if (invoice && saved && !isTotalOf(invoice, saved))
        complaints.push(
          `${VoucherNumber}: the company has ${saved.TotalVal}, the authority ${invoice.total}`,
        );
      if (!invoice || !hash || !isInPlace || kept.has(invoice.guid)) continue;
      const reported = errors.length > 0 ? Decision.rejected : Decision.cleared;
      await this.#keep(kept, invoice, hash, certificate, isTaxInvoice(invoice) ? Decision.waiting : reported);
    }
    for (const [chain, invoices] of grouped(kept.values(), ({ Chain }) => Chain)) {
      const counters = new Set(invoices.map(({ Counter }) => Counter));
      for (let counter = 1; counter < Math.max(...counters); counter++) {
        if (!counters.has(counter)) complaints.push(`${chain}: number ${counter} is missing`);
      }
    }
    return complaints;
  }

  #look(
    kept: ReadonlyMap<string, KeptInvoice>,
    document: string,
    terminal: KnownTerminal,
    signer: Signer,
  ): Judgement & { isInPlace: boolean } {
    let invoice: TaxInvoice;
    let hash: string;
    const misplaced: Remark[] = [];
    try {
      invoice = readInvoice(document);
      hash = hashOf(invoice);
      if (signer === 'terminal') misplaced.push(...checkSignature(invoice, terminal));
    } catch (error) {
      if (!(error instanceof SyntaxError)) throw error;
      const errors = [{ code: 'invalid-xml', message: error.message }];
      return { status: Decision.rejected, errors, warnings: [], isInPlace: false };
    }
    misplaced.push(...brokenLinks([...kept.values()], invoice, hash, chainOf(terminal), signer));
    const broken = brokenRules(signer === 'nobody' ? RULES.jordan : RULES.saudi, invoice);
    const refusal = this.#refusals.get(invoice.number);
    const errors = [
      ...(refusal ? [{ code: 'BR-01', message: refusal }] : []),
      ...misplaced,
      ...broken.errors,
    ];
    return {
      status: Decision.rejected,
      errors,
      warnings: [],
      invoice,
      hash,
      isInPlace: misplaced.length === 0,
    };
  }

  #ordersFor({ guid, number }: TaxInvoice): Order[] {
    for (const order of this.#orders) if ((order.number ?? number) === number) order.guid ??= guid;
    return this.#orders.filter((order) => order.guid === guid);
  }

  #invoices(): Promise<Map<string, KeptInvoice>> {
    this.#kept ??= this.#records.then(
      (records) => new Map((records.rows(TABLE) as KeptInvoice[]).map((one) => [one.InvoiceGuid, one])),
    );
    return this.#kept;
  }

  async #keep(
    kept: Map<string, KeptInvoice>,
    invoice: TaxInvoice,
    Hash: string,
    terminal: KnownTerminal,
    StatusID: number,
  ): Promise<void> {
    const row: KeptInvoice = {
      InvoiceGuid: invoice.guid,
      InvoiceNumber: invoice.number,
      InvoiceTypeCode: invoice.typeCode,
      Chain: chainOf(terminal),
      Counter: invoice.counter,
      Hash,
      PreviousHash: invoice.previousHash,
      StatusID,
    };
    kept.set(invoice.guid, row);
    await (await this.#records).note(TABLE, [invoice.guid], row);
  }
}

/** What the customer has on paper and owes is what the authority is told, but for stamps, where money has cents. */
const isTotalOf = ({ total }: TaxInvoice, { StampVal = 0, TotalVal }: Uploaded): boolean =>
  Math.abs(Number(TotalVal) - Number(StampVal) - Number(total)) < 0.005;

const remarksOf = (orders: readonly Order[], kind: Order['kind']): Remark[] =>
  orders.filter((order) => order.kind === kind).map(({ message }) => ({ code: 'BR-01', message }));

/** Each invoice follows the one before it. An invoice that has not come yet may still fill its gap. */
function brokenLinks(
  kept: readonly KeptInvoice[],
  { counter, guid, previousHash }: TaxInvoice,
  hash: string,
  chain: string,
  signer: Signer,
): Remark[] {
  const at = (place: number) =>
    kept.find((one) => one.Chain === chain && one.Counter === place && one.InvoiceGuid !== guid);
  const known = kept.find(({ InvoiceGuid }) => InvoiceGuid === guid);
  const before = counter === 1 ? FIRST_HASH : at(counter - 1)?.Hash;
  const after = at(counter + 1)?.PreviousHash;
  const hasHashes = signer !== 'nobody';
  // biome-ignore format: to be read as a table
  const checks: [isBroken: boolean, code: string, message: string][] = [
    [!Number.isSafeInteger(counter) || counter < 1, 'BR-KSA-33', 'The counter is a whole number from 1 on'],
    [Boolean(at(counter)), 'invalid-counter', `${at(counter)?.InvoiceNumber} has the counter ${counter} already`],
    [Boolean(known && (known.Chain !== chain || known.Hash !== hash)), 'duplicate-identifier', `${known?.InvoiceNumber} has this identifier, and is another document`],
    [hasHashes && before !== undefined && before !== previousHash, 'invalid-previous-hash', `The previous hash is not that of invoice ${counter - 1}`],
    [hasHashes && after !== undefined && after !== hash, 'invalid-hash-chain', `Invoice ${counter + 1} carries the hash of another one`],
  ];
  return checks.filter(([isBroken]) => isBroken).map(([, code, message]) => ({ code, message }));
}

// What the authority and the gateway write into documents ----------------------------------------------------------------

const SELLER = '<cac:AccountingSupplierParty>';
const ATTACHED = 'cbc:EmbeddedDocumentBinaryObject';
const reference = (id: string, content: string) =>
  `<cac:AdditionalDocumentReference><cbc:ID>${id}</cbc:ID>${content}</cac:AdditionalDocumentReference>`;
const attachment = (id: string, text: string) =>
  reference(id, `<cac:Attachment><${ATTACHED} mimeCode="text/plain">${text}</${ATTACHED}></cac:Attachment>`);
const REFERENCES =
  /<cac:AdditionalDocumentReference>\s*<cbc:ID>(?:ICV|PIH|QR)<(?:(?!<\/cac:Add)[\s\S])*<\/cac:AdditionalDocumentReference>\s*/g;

/** Gives an invoice the next place in the chain; one that has come before keeps its own. */
function numberedBy(
  kept: ReadonlyMap<string, KeptInvoice>,
  document: string,
  terminal: KnownTerminal,
): string {
  const own = [...kept.values()].filter(({ Chain }) => Chain === chainOf(terminal));
  const [, guid = ''] = /<cbc:UUID>([^<]*)</.exec(document.replace(REFERENCES, '')) ?? [];
  const last = own.reduce<KeptInvoice | undefined>((a, b) => (a && a.Counter > b.Counter ? a : b), undefined);
  const { Counter, PreviousHash } = kept.get(guid) ?? {
    Counter: (last?.Counter ?? 0) + 1,
    PreviousHash: last?.Hash ?? FIRST_HASH,
  };
  const references = reference('ICV', `<cbc:UUID>${Counter}</cbc:UUID>`) + attachment('PIH', PreviousHash);
  return document.replace(REFERENCES, '').replace(SELLER, references + SELLER);
}

/** What was cleared has a QR code that the authority has signed. */
function stamped(document: string, invoice: TaxInvoice, hash: string): { xml: string; qrCode: string } {
  const { issued, seller, tax, total } = invoice;
  const signature = Buffer.from(signByAuthority(Buffer.from(hash, 'base64'))).toString('base64');
  const qrCode = writeQrCode([
    seller.name,
    seller.vatNumber,
    issued,
    total,
    tax,
    hash,
    signature,
    authorityKey,
  ]);
  const xml = invoice.qrCode
    ? document.replace(invoice.qrCode, qrCode)
    : document.replace(SELLER, attachment('QR', qrCode) + SELLER);
  return { xml, qrCode };
}
