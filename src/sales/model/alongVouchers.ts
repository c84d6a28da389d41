/**
 * Vouchers that are saved along with a document of another kind, such as what a customer gets for paying, or what a salesman pays after a count.
 * They are numbered, and signed for the tax authority, before that document is saved; then all of it is stored, or nothing:
 *
 *   const along = await beginAlong(app, tx, { CustomerID, LOBID, at, itemIds });
 *   const voucher = await openAlong(along, tx, { places, itemIds, start: { invoiceType: 'freeInvoice' } });
 *   const stamped = await stampAlong(along, tx, voucher, { invoice: 'FREEINV' });
 *   const signed = await signAlong(along, [{ voucher, stamp: stamped.stamp }]);
 *   if (!(await signed.write(tx, save))) … // others have taken their place meanwhile: make them anew
 */
import type { App } from '../../app.ts';
import { tableEntries } from '../../base/arrays.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import { type CustomerPrices, readPrices } from '../../core/product/customerPrices.ts';
import { giftsLeft } from '../../core/product/gifts.ts';
import { DocumentSave } from '../../core/product/saveDocument.ts';
import type { SaveObject, Transaction } from '../../data/database/Transaction.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { VoucherCode } from '../../data/tables/vouchers.ts';
import type { PlacesOfItems } from '../../documents/vanPlaces.ts';
import type { EInvoiceStart } from '../../einvoice/eInvoiceStart.ts';
import type { MadeInvoices } from '../../einvoice/makeInvoices.ts';
import type { NotMade } from '../../einvoice/taxDocument.ts';
import { readStanding } from '../../ui/payment/customerStanding.ts';
import type { Header } from './header.ts';
import { offerItems } from './offerItems.ts';
import { GIFT_LIMITS, NAMED_ITEMS, VOUCHER_CUSTOMER } from './queries.ts';
import { countGifts, keepSold } from './save/commit/customerHistory.ts';
import { moveVan } from './save/commit/moveVan.ts';
import { logDocuments } from './save/commit/voucherLog.ts';
import { countDay, leaveDebt } from './save/commit/voucherMoney.ts';
import type { PlainStep } from './save/draft.ts';
import { eInvoicesOf } from './save/eInvoices.ts';
import { isDelivered, numberOf, type Stamp } from './save/stamp.ts';
import type { DocumentRole, Numbers } from './save/voucherDocuments.ts';
import { voucherRows } from './save/voucherRows.ts';
import { SalesDirection } from './taxAuthority.ts';
import { termsOf } from './terms.ts';
import { Voucher } from './Voucher.ts';
import { kindOf } from './voucherKinds.ts';

export interface AlongOf {
  CustomerID: number;
  LOBID: number | null;
  /** The moment of the document that they come with. */
  at: Date;
  /** All items that they may be about. */
  itemIds: readonly number[];
}

/** What they all begin with. */
export interface Along {
  app: App;
  customer: Customer;
  LOBID: number | null;
  /** Nothing where the tax authority hears of none of them. */
  start: EInvoiceStart | undefined;
  made: Omit<Stamp, 'numbers' | 'isDeliveryNote' | 'eInvoice'>;
  /** Those that are taken, in their order. */
  numbers: NumberedVoucher[];
}

export interface AlongDraft {
  voucher: Voucher;
  stamp: Stamp;
}

export async function beginAlong(
  app: App,
  tx: Transaction,
  { at, CustomerID, itemIds, LOBID }: AlongOf,
): Promise<Along> {
  const customer = (await tx.getRecord(VOUCHER_CUSTOMER, CustomerID))!;
  const isTaxed = app.tolka.isEInvoicing() && customer.CustomerSalesDirectionID !== SalesDirection.internal;
  const start = isTaxed ? await app.einvoice.begin(tx, { CustomerID, LOBID, itemIds }) : undefined;
  const { date, fiscDate, madeBy } = new DocumentSave(app, tx, at);
  const made = {
    date,
    fiscDate,
    madeBy,
    reserved: undefined,
    edited: null,
    StoreID: (await app.tolka.getOwner(tx))?.StoreID ?? null,
    noBatch: app.tolka.getSetting('ItemBatchStaticValue', ''),
    standing: await readStanding(app, tx, CustomerID, date),
  };
  return { app, customer, LOBID, start, made, numbers: [] };
}

interface Opened {
  places: PlacesOfItems;
  itemIds: readonly number[];
  /** What the customer pays, where that is not what he always does. */
  prices?: CustomerPrices;
  start: Partial<Header>;
}

/** An invoice without a line yet, over these items, whether they are on offer or not. */
export async function openAlong(
  { app, customer, LOBID }: Pick<Along, 'app' | 'customer' | 'LOBID'>,
  tx: Transaction,
  { itemIds, places, prices, start }: Opened,
): Promise<Voucher> {
  const { CustomerID } = customer;
  const terms = termsOf(app, customer, {
    createReturnPriv: false,
    AllowOnlineInvoice: false,
    restrictions: [],
    paidWithoutCash: [],
    DiscountBalance: Number.POSITIVE_INFINITY,
  });
  const voucher = new Voucher(kindOf('I'), terms, app.tolka.itemUnits);
  voucher.start = start;
  voucher.places.Invoice = places;
  voucher.gifts = giftsLeft(await tx.getData(GIFT_LIMITS, CustomerID), app.core.getDate());
  const rows = await tx.getData(NAMED_ITEMS, CustomerID, JSON.stringify(itemIds));
  await offerItems(app, tx, voucher, rows, prices ?? (await readPrices(app, tx, customer, itemIds)));
  voucher.change({ LOBID });
  return voucher;
}

/** The kinds of documents that a voucher becomes. */
export type AlongCodes = Partial<Record<DocumentRole, VoucherCode>>;

/** Gives it its numbers, behind those of the vouchers before it. What is not told to the tax authority has no e-invoice. */
export async function stampAlong(
  { app, made, numbers, start }: Along,
  tx: Transaction,
  voucher: Voucher,
  codes: AlongCodes,
  isTold = true,
): Promise<{ ok: true; stamp: Stamp } | NotMade> {
  const isDeliveryNote = start && isTold ? isDelivered(app, voucher, start) : false;
  const numbered = await numberDocuments(app, tx, voucher, codes, isDeliveryNote, numbers);
  if (!numbered.ok) return numbered;
  const eInvoice = isDeliveryNote ? undefined : start;
  return { ok: true, stamp: { ...made, numbers: numbered.numbers, isDeliveryNote, eInvoice } };
}

/** Gives a number to each document that a voucher becomes. `taken` has those of the vouchers before it, and gets these. */
async function numberDocuments(
  { tolka }: App,
  tx: Transaction,
  { discounted, header: { LOBID }, totals }: Voucher,
  codes: AlongCodes,
  isDeliveryNote: boolean,
  taken: NumberedVoucher[],
): Promise<{ ok: true; numbers: Numbers } | NotMade> {
  const isMade: Partial<Record<DocumentRole, boolean>> = {
    invoice: totals.InvoiceTotalQty > 0,
    order: totals.OrderTotalQty > 0,
    discountNote: discounted !== undefined,
  };
  const numbers: Partial<Record<DocumentRole, NumberedVoucher>> = {};
  for (const [role, code] of tableEntries(codes)) {
    if (!isMade[role] || !code) continue;
    const kind = await tolka.getOwnerVou(tx, code, LOBID);
    const isNumberedOtherwise = isDeliveryNote && role === 'invoice';
    const next = isNumberedOtherwise ? await tolka.getOwnerVou(tx, 'DELIVERYNOTE', LOBID) : kind;
    if (!kind.ok) return kind;
    if (!next.ok) return next;
    const last = taken.findLast(({ VouTypeCode }) => VouTypeCode === next.vou.VouTypeCode);
    const vou = last ? tolka.getNextOwnerVou(last) : next.vou;
    taken.push(vou);
    numbers[role] = { ...kind.vou, ...numberOf(vou) };
  }
  return { ok: true, numbers };
}

// The save -------------------------------------------------------------------------------------------------------------

/** What changes together with their rows. */
const steps: readonly PlainStep[] = [moveVan, countGifts, leaveDebt, countDay, keepSold, logDocuments];

/** Signs them, when all of them are numbered. */
export async function signAlong<Draft extends AlongDraft>(
  along: Along,
  drafts: readonly Draft[],
): Promise<{ ok: true; signed: SignedAlong<Draft> } | NotMade> {
  const { app, start } = along;
  const wanted = drafts.flatMap(({ stamp, voucher }) => eInvoicesOf(app, voucher, stamp));
  // What is ordered the authority hears of when it is delivered.
  const own = wanted.filter(({ isOnlyChecked }) => !isOnlyChecked);
  const eInvoices = start && own.length > 0 ? await app.einvoice.make(start, own) : undefined;
  if (eInvoices?.ok === false) return eInvoices;
  return { ok: true, signed: new SignedAlong(along, drafts, eInvoices) };
}

export class SignedAlong<Draft extends AlongDraft = AlongDraft> {
  readonly drafts: readonly Draft[];
  readonly #along: Along;
  readonly #eInvoices: MadeInvoices | undefined;

  constructor(along: Along, drafts: readonly Draft[], eInvoices: MadeInvoices | undefined) {
    this.drafts = drafts;
    this.#along = along;
    this.#eInvoices = eInvoices;
  }

  /** For `einvoice.send`, once they are saved. */
  get eInvoices() {
    return this.#eInvoices?.eInvoices ?? [];
  }

  /**
   * False when they do not hold any more, since a number or their place in the chain of e-invoices has gone: then nothing may be saved.
   * Their rows may have to say more, such as the document that they come with.
   */
  async write(
    tx: Transaction,
    save: DocumentSave,
    complete: (rows: SaveObject, draft: Draft) => SaveObject = (rows) => rows,
  ): Promise<boolean> {
    const { app, numbers } = this.#along;
    for (const own of numbers) {
      const next = await app.tolka.getOwnerVou(tx, own.VouTypeCode, own.LOBID);
      if (!next.ok || next.vou.VouNumber !== own.VouNumber) return false;
      await app.tolka.incOwnerVou(tx, own);
    }
    if (this.#eInvoices && !(await app.einvoice.keep(tx, this.#eInvoices))) return false;
    for (const draft of this.drafts) {
      const { stamp, voucher } = draft;
      const rows = complete(voucherRows(voucher, stamp), draft);
      await save.insertData(rows);
      for (const step of steps) await step(tx, save, { app, rows, stamp, voucher });
    }
    return true;
  }
}
