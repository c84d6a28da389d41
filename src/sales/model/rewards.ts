/**
 * What a customer gets for paying his invoices becomes documents: free goods an invoice that costs nothing, or an order of gifts; money off
 * an invoice a note about it. They are saved with his receipt, or not at all.
 *
 *   const made = await app.vouchers.reward({ CustomerID, LOBID, at, rewards }); // numbered, and signed for the tax authority
 *   if (made.ok && !(await made.documents.write(tx, save, receipt))) … // others have taken their place meanwhile: make them anew
 */
import type { App } from '../../app.ts';
import { grouped, sumOf } from '../../base/arrays.ts';
import { type Posting, sourceIn } from '../../core/product/posting.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { SaveObject, Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { InvoiceAging } from '../../data/tables/customers.ts';
import { isNewestEInvoice } from '../../data/tables/einvoice.ts';
import { bfruInvoiceDiscountHeader } from '../../data/tables/receipts.ts';
import type { NumberedDocument } from '../../documents/confirmDocument.ts';
import { payDebts } from '../../documents/payDebts.ts';
import { isChosen } from '../../documents/places.ts';
import { type PlacesOfItems, readVanPlaces } from '../../documents/vanPlaces.ts';
import type { NotMade } from '../../einvoice/taxDocument.ts';
import {
  type Along,
  type AlongCodes,
  type AlongDraft,
  beginAlong,
  openAlong,
  type SignedAlong,
  signAlong,
  stampAlong,
} from './alongVouchers.ts';
import { guessedPieces } from './entries/catchWeight.ts';
import type { PaidLine } from './sources/giftDelivery.ts';
import type { Voucher } from './Voucher.ts';
import './save/messages.ts';

/** What a customer takes of one promotion that an invoice earns by being paid. */
export interface Reward {
  InvoiceType: number;
  InvoiceNumber: string;
  ProID: number;
  BonusSchemID: number | null;
  /** Money off this invoice; 0 where he takes none. */
  discount: number;
  bonus?: {
    /** The goods come from the van now, as a free invoice (9), or are ordered, as a free order (41). */
    VouTypeID: typeof FROM_VAN | typeof ORDERED;
    items: readonly RewardItem[];
  };
}
const FROM_VAN = 9;
const ORDERED = 41;

export interface RewardItem {
  ItemID: number;
  /** In the smallest unit. */
  ItemQty: number;
  BonusSchemOptionID: number;
}

export interface Rewarded {
  CustomerID: number;
  LOBID: number | null;
  /** The moment of the receipt, and of all that comes with it. */
  at: Date;
  rewards: readonly Reward[];
}

export type MadeRewards = { ok: true; documents: RewardDocuments } | NotMade;

/** What he has for one invoice: as one voucher, which may become an invoice, an order and a note. */
interface Draft extends AlongDraft {
  invoice: PaidInvoice;
}

export async function makeRewards(app: App, of: Rewarded): Promise<MadeRewards> {
  const plan = await app.data.transaction((tx) => planDocuments(app, tx, of));
  if ('ok' in plan) return plan;
  const made = await signAlong(plan.along, plan.drafts);
  return made.ok ? { ok: true, documents: new RewardDocuments(app, of, made.signed) } : made;
}

// The save -------------------------------------------------------------------------------------------------------------

const receiptSource = sourceIn('bfruReceiptHeader');

export class RewardDocuments {
  readonly #app: App;
  readonly #of: Rewarded;
  readonly #signed: SignedAlong<Draft>;

  constructor(app: App, of: Rewarded, signed: SignedAlong<Draft>) {
    this.#app = app;
    this.#of = of;
    this.#signed = signed;
  }

  /** For `einvoice.send`, once they are saved. */
  get eInvoices() {
    return this.#signed.eInvoices;
  }

  /** False when they do not hold any more: then nothing may be saved. */
  async write(tx: Transaction, save: DocumentSave, { signed, vou }: NumberedDocument): Promise<boolean> {
    const complete = (rows: SaveObject, { invoice }: Draft) => withReceipt(rows, invoice, { signed, vou });
    if (!(await this.#signed.write(tx, save, complete))) return false;
    await this.#noteTaken(tx, save, { signed, vou });
    return true;
  }

  /** He owes less, and cannot have these promotions again. */
  async #noteTaken(tx: Transaction, save: DocumentSave, { signed, vou }: NumberedDocument): Promise<void> {
    const { CustomerID, rewards } = this.#of;
    const receipt = { ReceiptType: vou.VouTypeID, ReceiptNumber: vou.VouNumber };
    const taken = [...grouped(rewards, (one) => JSON.stringify([keyOf(one), one.ProID])).values()].map(
      (all) => {
        const { InvoiceNumber, InvoiceType, ProID } = all[0]!;
        const InvoiceTotalDiscountVal = sumOf(all, ({ discount }) => discount);
        return { InvoiceType, InvoiceNumber, ProID, InvoiceTotalDiscountVal };
      },
    );
    const { YearID } = save.madeBy;
    await save.insert(
      bfruInvoiceDiscountHeader,
      taken.map((one) => ({ YearID, ...receipt, ...one, ...signed })),
    );
    const invoices = taken.map(({ InvoiceTotalDiscountVal, ...one }) => ({
      ...one,
      InvoiceTotalPaidVal: InvoiceTotalDiscountVal,
    }));
    await payDebts(this.#app, tx, save, { receipt: vou, CustomerID, invoices });
    await save.post(
      taken.map(
        ({ InvoiceNumber, InvoiceType, ProID }): Posting => ({
          source: receiptSource(vou),
          table: 'bfrdOutstandingInvPromotions',
          key: { InvoiceType, InvoiceNumber, ProID },
          add: { Taken: 1 },
        }),
      ),
    );
  }
}

/** The headers name the receipt, and the invoice whose payment has earned them. */
function withReceipt(
  rows: SaveObject,
  { InvoiceNumber: DocumentNumber, InvoiceType: DocumentType }: PaidInvoice,
  { signed, vou }: NumberedDocument,
): SaveObject {
  const receipt = { ...signed, _ReceiptType: vou.VouTypeID, _ReceiptNumber: vou.VouNumber };
  const earned = { ...receipt, DocumentType, DocumentNumber };
  const added: Readonly<Record<string, object>> = {
    bfruInvoiceHeader: earned,
    bfruOrderHeader: earned,
    bfruReturnHeader: receipt,
  };
  return Object.fromEntries(
    Object.entries(rows).map(([table, own]) => [table, own.map((row) => ({ ...row, ...added[table] }))]),
  );
}

// Their vouchers -------------------------------------------------------------------------------------------------------

type PaidInvoice = Pick<InvoiceAging, 'InvoiceType' | 'InvoiceNumber' | 'InvoiceDate' | 'InvoiceTotalVal'> & {
  /** Where its e-invoice stands; nothing where it has none. */
  ZatcaStatusID: number | null;
};

const keyOf = ({ InvoiceNumber, InvoiceType }: Pick<Reward, 'InvoiceNumber' | 'InvoiceType'>): string =>
  `${InvoiceType} ${InvoiceNumber}`;

const INVOICE = sql<PaidInvoice, [type: number, number: string]>`
  SELECT a.InvoiceType, a.InvoiceNumber, a.InvoiceDate, a.InvoiceTotalVal,
    (SELECT ZatcaStatusID FROM bfruZatcaVoucher z WHERE z.VoucherType = a.InvoiceType AND z.VoucherNumber = a.InvoiceNumber
      AND ${isNewestEInvoice('z')}) AS ZatcaStatusID
  FROM bfrdInvoiceAging a WHERE a.InvoiceType = ? AND a.InvoiceNumber = ?`;

/** What is left of its goods. Its discounts are in their prices. */
const LINES = sql<PaidLine, [type: number, number: string]>`
  SELECT ItemID, InvoiceNumber, NULL AS ZatcaStatusID, SUM(InvoiceItemQty - ReturnItemQty) AS InvoiceItemQty, 0 AS InvoiceItemPrice,
    SUM(InvoiceItemTotalVal - coalesce(ReturnItemTotalVal, 0)) AS InvoiceItemTotalVal, MAX(InvoiceItemTaxPer) AS InvoiceItemTaxPer,
    0 AS InvoiceItemDiscountPer
  FROM bfrdOutstandingInvoiceDetail WHERE InvoiceType = ? AND InvoiceNumber = ?
  GROUP BY ItemID HAVING SUM(InvoiceItemTotalVal - coalesce(ReturnItemTotalVal, 0)) > 0 AND SUM(InvoiceItemQty - ReturnItemQty) > 0
  ORDER BY MIN(Id)`;

/** What the payment of an invoice has earned. */
interface Earned {
  invoice: PaidInvoice;
  /** What was sold with it. */
  lines: readonly PaidLine[];
  own: readonly Reward[];
}

/** The value of `ZatcaStatusID` of what the tax authority has cleared. */
const CLEARED = 2;

async function planDocuments(
  app: App,
  tx: Transaction,
  { at, CustomerID, LOBID, rewards }: Rewarded,
): Promise<{ along: Along; drafts: readonly Draft[] } | NotMade> {
  const earned: Earned[] = [];
  for (const own of grouped(rewards, keyOf).values()) {
    const { InvoiceNumber, InvoiceType } = own[0]!;
    const invoice = await tx.getRecord(INVOICE, InvoiceType, InvoiceNumber);
    if (!invoice) return { ok: false, message: 'InvoicePaidMeanwhile', params: [InvoiceNumber] };
    earned.push({ invoice, own, lines: await tx.getData(LINES, InvoiceType, InvoiceNumber) });
  }
  const itemIds = earned.flatMap(({ lines, own }) =>
    [...lines, ...own.flatMap(({ bonus }) => bonus?.items ?? [])].map(({ ItemID }) => ItemID),
  );
  const along = await beginAlong(app, tx, { at, CustomerID, itemIds, LOBID });
  const drafts: Draft[] = [];
  let places = await readVanPlaces(tx, CustomerID);
  for (const one of earned) {
    const { invoice } = one;
    const voucher = await openAlong(along, tx, { itemIds, places, start: FREE });
    enterRewards(voucher, one);
    places = left(places, voucher);
    // What is ordered alone is no matter of the tax authority yet.
    const isTold = voucher.totals.InvoiceTotalQty > 0 || voucher.discounted !== undefined;
    if (along.start && isTold && (invoice.ZatcaStatusID ?? CLEARED) !== CLEARED)
      return { ok: false, message: 'InvoiceNotCleared', params: [invoice.InvoiceNumber] };
    const stamped = await stampAlong(along, tx, voucher, CODES, isTold);
    if (!stamped.ok) return stamped;
    drafts.push({ invoice, voucher, stamp: stamped.stamp });
  }
  return { along, drafts };
}

/** It costs nothing, nor does what is ordered on it. */
const FREE = { invoiceType: 'freeInvoice', orderType: 'freeOrder' } as const;

const CODES: AlongCodes = { invoice: 'FREEINV', order: 'GIFTORDER', discountNote: 'DISCOUNTCN' };

/** The goods stand on the voucher, and money off the invoice on a note beside it. */
function enterRewards(voucher: Voucher, { invoice, lines, own }: Earned): void {
  for (const { bonus } of own) for (const item of bonus?.items ?? []) give(voucher, item, bonus!.VouTypeID);
  const discount = voucher.terms.toMoney(sumOf(own, (one) => one.discount));
  if (discount > 0) voucher.discounted = { ...invoice, discount, lines };
}

/** Nobody is asked from which state or batch it comes: from the first that has it. */
function give(voucher: Voucher, { ItemID, ItemQty: more }: RewardItem, as: typeof FROM_VAN | typeof ORDERED) {
  const line = voucher.line(ItemID);
  if (!line) return;
  const part = as === FROM_VAN ? 'Invoice' : 'Order';
  const ItemQty = line[part].ItemQty + more;
  voucher.enter(line, part, {
    ItemQty,
    ...(line.IsCWItem && { ItemCWQty: guessedPieces(line, ItemQty) }),
  });
  const places = voucher.places.Invoice.get(ItemID) ?? [];
  if (part === 'Order' || !isChosen(false, places, line)) return;
  let rest = ItemQty;
  for (const place of places) {
    const taken = Math.min(rest, place.ExistQty);
    voucher.take(line, 'Invoice', place, { ItemQty: taken });
    rest -= taken;
  }
}

/** What the van still holds for the next one. */
const left = (places: PlacesOfItems, { filled }: Voucher): PlacesOfItems =>
  new Map([
    ...places,
    ...filled.map(
      ({ Invoice, ItemID }) =>
        [
          ItemID,
          Invoice.places.map((place) => ({ ...place, ExistQty: place.ExistQty - place.TotalQty })),
        ] as const,
    ),
  ]);
