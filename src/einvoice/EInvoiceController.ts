/** Invoices for the tax authority, for the whole app (`app.einvoice`): what they say, their place in the chain, their clearance. */
import type { App } from '../app.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import type { ZatcaVoucher } from '../data/tables/einvoice.ts';
import {
  type Buyer,
  type DocumentFacts,
  type EInvoiceLine,
  type EInvoiceSet,
  eInvoiceSet,
  isBusiness,
  type KnownBuyer,
  readBuyer,
  readSeller,
  type Seller,
} from './eInvoiceSet.ts';
import { type ChainLink, chainOf, nextLink } from './invoiceChain.ts';
import type { Sent } from './sendInvoice.ts';
import type { Sealed } from './taxDocument.ts';

/** What the documents of one save begin with. */
export interface EInvoiceStart {
  link: ChainLink;
  seller: Seller;
  buyer: Buyer;
  CertificateID: number | null;
}

export class EInvoiceController {
  #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  /** The place of the next document in the chain. Read it in the transaction that saves the document. */
  nextLink(tx: Transaction, lineOfBusiness: number | null): Promise<ChainLink> {
    return nextLink(this.#app, tx, lineOfBusiness);
  }

  async readStart(
    tx: Transaction,
    customerId: number,
    lineOfBusiness: number | null,
  ): Promise<EInvoiceStart | undefined> {
    const [link, seller, buyer, chain] = await Promise.all([
      this.nextLink(tx, lineOfBusiness),
      readSeller(tx, lineOfBusiness),
      readBuyer(tx, customerId),
      chainOf(this.#app, tx, lineOfBusiness),
    ]);
    return seller && buyer && { link, seller, buyer, CertificateID: chain?.CertificateID ?? null };
  }

  /** Whether the authority clears what this customer buys before it counts. */
  isBusiness(buyer: KnownBuyer, total: number): boolean {
    return isBusiness(this.#app, buyer, total);
  }

  /** Makes the document, or says what it lacks. The next one of the same save takes the link that follows. */
  async seal(
    document: DocumentFacts,
    lines: readonly EInvoiceLine[],
    { buyer, seller }: EInvoiceStart,
    link: ChainLink,
  ): Promise<Sealed> {
    const { seal } = await import('./taxDocument.ts');
    return seal(this.#app, eInvoiceSet(document, lines, seller, buyer, link));
  }

  /** A data set as its record keeps it. */
  async pack(set: EInvoiceSet): Promise<string> {
    const { pack } = await import('./packed.ts');
    return pack(JSON.stringify(set));
  }

  /** Sends a saved e-invoice to the authority, and keeps what it answers. Of one that has waited, the user hears only if it is refused. */
  async send(record: ZatcaVoucher, hasWaited = false): Promise<Sent> {
    const { sendInvoice } = await import('./sendInvoice.ts');
    return sendInvoice(this.#app, record, hasWaited);
  }
}
