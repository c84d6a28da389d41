/**
 * Invoices for the tax authority, for the whole app (`app.einvoice`). Whatever makes one goes the same road: `begin` reads its place in the
 * chain, `make` signs it, `keep` stores it in the commit of what it is about, `send` has it cleared. What could not be sent waits in a queue.
 */
import type { App } from '../app.ts';
import { oneAtATime, queue } from '../base/async.ts';
import type { DocumentName } from '../core/product/posting.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import { isNewestEInvoice } from '../data/tables/einvoice.ts';
import { askedNotes } from './delivery-notes/askedNotes.ts';
import {
  type EInvoiced,
  type EInvoiceStart,
  isB2BCustomer,
  isBusiness,
  isUntaxed,
  type KnownBuyer,
  readStart,
} from './eInvoiceStart.ts';
import { carryChain, restartChain, takeLinks } from './invoiceChain.ts';
import type { IssuePlan, MadeInvoices, NewEInvoice, Wanted } from './makeInvoices.ts';
import type { ResendRequest, Sent, SentInvoice, SentWith } from './sendInvoices.ts';
import type { NotMade } from './taxDocument.ts';
import { countUncleared, type Uncleared } from './waitingInvoices.ts';

const UNCLEARED = sql<{ VoucherNumber: string }, [type: number, number: string]>`
  SELECT VoucherNumber FROM bfruZatcaVoucher z
  WHERE VoucherType = ? AND VoucherNumber = ? AND ZatcaVoucherTypeID = 1 AND ZatcaStatusID <> 2
    AND ${isNewestEInvoice('z')}`;

/** That of a business has to be cleared; all others count at once, unless the tax authority rejects them. */
const PAPERS = sql<{ VoucherNumber: string }, [type: number, number: string, isBusiness: 0 | 1]>`
  SELECT VoucherNumber FROM bfruZatcaVoucher z
  WHERE VoucherType = ?1 AND VoucherNumber = ?2 AND ZatcaStatusID IN (2, CASE ?3 WHEN 0 THEN 1 END)
    AND ${isNewestEInvoice('z')}`;

export class EInvoiceController {
  /** One document after another goes to the gateway: none is sent twice because two have begun with it. */
  readonly atGateway = queue();

  /** How many wait for what becomes of theirs. */
  #waiting = 0;
  #quietly = oneAtATime();
  #app: App;

  constructor(app: App) {
    this.#app = app;
    // There is a network: what was sold without one is cleared now.
    app.sync.afterUploads.push(() => this.sendQuietly());
  }

  /** What the e-invoices of a save begin with. Read it together with the numbers of their vouchers. */
  begin(tx: Transaction, of: EInvoiced): Promise<EInvoiceStart> {
    return readStart(this.#app, tx, of);
  }

  /** Makes them in their order, or says what one of them lacks; without a message the user knows it. */
  async make(start: EInvoiceStart, documents: readonly Wanted[]): Promise<MadeInvoices | NotMade> {
    const { makeInvoices } = await import('./makeInvoices.ts');
    return makeInvoices(this.#app, start, documents);
  }

  /** Stores them with what they are about. False, with nothing written, when another one has taken their place in the chain. */
  async keep(tx: Transaction, { eInvoices, place }: MadeInvoices): Promise<boolean> {
    const last = eInvoices.at(-1);
    if (!last) return true;
    const end = { InvoiceCounter: last.VoucherCounter!, InvoiceHash: last.VoucherHash };
    if (!(await takeLinks(this.#app, tx, place, end))) return false;
    await tx.insertData({ bfruZatcaVoucher: eInvoices });
    return true;
  }

  /** Does these three in one go, for whoever has nothing to ask in between. Nothing when nothing was stored, which the user knows. */
  async issue(plan: IssuePlan): Promise<NewEInvoice[] | undefined> {
    const { issueInvoices } = await import('./makeInvoices.ts');
    return issueInvoices(this.#app, plan);
  }

  /** Has stored e-invoices cleared that may not wait, after those that have waited for it. The user learns what came of them. */
  async send(eInvoices: readonly SentInvoice[], options?: SentWith): Promise<Sent> {
    const { sendInvoices } = await import('./sendInvoices.ts');
    return this.#attended(() => sendInvoices(this.#app, eInvoices, options));
  }

  /** Works off those that wait, the oldest first. */
  async resendPendingZatcaInvoices(request?: ResendRequest): Promise<Sent> {
    const { resendPendingZatcaInvoices } = await import('./sendInvoices.ts');
    return this.#attended(() => resendPendingZatcaInvoices(this.#app, request));
  }

  async #attended(work: () => Promise<Sent>): Promise<Sent> {
    this.#waiting++;
    try {
      return await work();
    } finally {
      this.#waiting--;
    }
  }

  /** Has cleared what waits, without a word. Whoever sends some himself tells what comes of them. */
  async sendQuietly(): Promise<void> {
    if (this.#waiting > 0) return;
    const send = async () => {
      const { waiting } = await this.#app.data.transaction((tx) => this.countUncleared(tx));
      if (waiting > 0) await (await import('./sendInvoices.ts')).sendQuietly(this.#app);
    };
    // Another window may have taken over the data: then it sends them.
    await this.#quietly(send).catch(() => {});
  }

  /** How many the tax authority has not taken. */
  countUncleared(tx: Transaction): Promise<Uncleared> {
    return countUncleared(this.#app, tx);
  }

  /** Tells of all rejections that nobody has heard of, and has follow what the company or the user wants. */
  async tellRejected(): Promise<void> {
    const { tellRejected } = await import('./answers.ts');
    return tellRejected(this.#app);
  }

  /** Tells of a rejection that nobody has heard of, since the app was killed. Answers whether there is one. */
  async tellUnheard(voucherNumber: string): Promise<boolean> {
    const { tellUnheard } = await import('./answers.ts');
    return tellUnheard(this.#app, voucherNumber);
  }

  /**
   * Whether a saved voucher of a business waits for the tax authority, or was rejected. It is no invoice yet: on paper it is a delivery
   * note, since the goods have changed hands.
   */
  async isUncleared(tx: Transaction, { VouNumber, VouTypeID }: DocumentName): Promise<boolean> {
    return (await tx.getRecord(UNCLEARED, VouTypeID, VouNumber)) !== undefined;
  }

  /** Whether a saved document can be handed out as an invoice. */
  async isPaper(
    tx: Transaction,
    { VouNumber, VouTypeID }: DocumentName,
    isBusiness: boolean,
  ): Promise<boolean> {
    return (await tx.getRecord(PAPERS, VouTypeID, VouNumber, isBusiness ? 1 : 0)) !== undefined;
  }

  /** Whether the company was asked to make an invoice of this delivery note, and the device has not heard its answer. */
  isConverting(tx: Transaction, { VouNumber, VouTypeID }: DocumentName): boolean {
    return askedNotes(tx).some(
      ({ DeliveryNoteNumber, VoucherType }) => DeliveryNoteNumber === VouNumber && VoucherType === VouTypeID,
    );
  }

  /** Whether the customer gets tax invoices; those of others are simplified. */
  isBusiness(buyer: KnownBuyer, total: number): boolean {
    return isBusiness(this.#app, buyer, total);
  }
  /** Whether what he buys is cleared by the authority before it counts. */
  isB2BCustomer(buyer: KnownBuyer, total: number): boolean {
    return isB2BCustomer(this.#app, buyer, total);
  }

  /** Whether an item is exempt from the taxes that somebody pays, or taxed at a rate of nothing: then e-invoices take no other rate. */
  isUntaxed(tx: Transaction, ItemID: number, pays: readonly [unknown, unknown, unknown]): Promise<boolean> {
    return isUntaxed(tx, ItemID, pays);
  }

  /** A newly registered device begins a new chain: said in the transaction that stores its certificate. */
  restartChain(tx: Transaction, LOBID: number | null): Promise<void> {
    return restartChain(tx, LOBID);
  }
  /** A renewed certificate goes on with the chain: said before it is stored. */
  carryChain(tx: Transaction, LOBID: number | null, CertificateID: number): Promise<void> {
    return carryChain(this.#app, tx, LOBID, CertificateID);
  }
}
