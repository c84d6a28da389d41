/**
 * What a customer gets for paying his invoices becomes documents: free goods an invoice that costs nothing, or an order of gifts; money off
 * an invoice a note about it. They are saved with his receipt, or not at all.
 *
 *   const made = await app.vouchers.reward({ CustomerID, LOBID, at, rewards }); // numbered, and signed for the tax authority
 *   if (made.ok && !(await made.documents.write(tx, save, receipt))) … // others have taken their place meanwhile: make them anew
 */
import type { App } from '../../app.ts';
import { grouped, sumOf, tableEntries } from '../../base/arrays.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import { readPrices } from '../../core/product/customerPrices.ts';
import { giftsLeft } from '../../core/product/gifts.ts';
import { type Posting, sourceIn } from '../../core/product/posting.ts';
import { DocumentSave } from '../../core/product/saveDocument.ts';
import type { SaveObject, Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Customer, InvoiceAging } from '../../data/tables/customers.ts';
import { isNewestEInvoice } from '../../data/tables/einvoice.ts';
import { bfruInvoiceDiscountHeader } from '../../data/tables/receipts.ts';
import type { VoucherCode } from '../../data/tables/vouchers.ts';
import type { NumberedDocument } from '../../documents/confirmDocument.ts';
import { payDebts } from '../../documents/payDebts.ts';
import { isChosen } from '../../documents/places.ts';
import { type PlacesOfItems, readVanPlaces } from '../../documents/vanPlaces.ts';
import type { EInvoiceStart } from '../../einvoice/eInvoiceStart.ts';
import type { MadeInvoices } from '../../einvoice/makeInvoices.ts';
import type { NotMade } from '../../einvoice/taxDocument.ts';
import { readStanding } from '../../ui/payment/customerStanding.ts';
import { guessedPieces } from './entries/catchWeight.ts';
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
import type { PaidLine } from './sources/giftDelivery.ts';
import { SalesDirection } from './taxAuthority.ts';
import { termsOf } from './terms.ts';
import { Voucher } from './Voucher.ts';
import { kindOf } from './voucherKinds.ts';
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
interface Draft {
  invoice: PaidInvoice;
  voucher: Voucher;
  stamp: Stamp;
}

interface Plan {
  drafts: readonly Draft[];
  /** In the order in which they are taken. */
  numbers: readonly NumberedVoucher[];
  start: EInvoiceStart | undefined;
}

export async function makeRewards(app: App, of: Rewarded): Promise<MadeRewards> {
  const plan = await app.data.transaction((tx) => planDocuments(app, tx, of));
  if ('ok' in plan) return plan;
  const wanted = plan.drafts.flatMap(({ stamp, voucher }) => eInvoicesOf(app, voucher, stamp));
  // What is ordered the authority hears of when it is delivered.
  const own = wanted.filter(({ isOnlyChecked }) => !isOnlyChecked);
  const eInvoices = plan.start && own.length > 0 ? await app.einvoice.make(plan.start, own) : undefined;
  if (eInvoices?.ok === false) return eInvoices;
  return { ok: true, documents: new RewardDocuments(app, of, plan, eInvoices) };
}

// The save -------------------------------------------------------------------------------------------------------------

/** What changes together with their rows. */
const steps: readonly PlainStep[] = [moveVan, countGifts, leaveDebt, countDay, keepSold, logDocuments];

const receiptSource = sourceIn('bfruReceiptHeader');

export class RewardDocuments {
  readonly #app: App;
  readonly #of: Rewarded;
  readonly #plan: Plan;
  readonly #eInvoices: MadeInvoices | undefined;

  constructor(app: App, of: Rewarded, plan: Plan, eInvoices: MadeInvoices | undefined) {
    this.#app = app;
    this.#of = of;
    this.#plan = plan;
    this.#eInvoices = eInvoices;
  }

  /** For `einvoice.send`, once they are saved. */
  get eInvoices() {
    return this.#eInvoices?.eInvoices ?? [];
  }

  /** False when they do not hold any more, since a number or their place in the chain of e-invoices has gone: then nothing may be saved. */
  async write(tx: Transaction, save: DocumentSave, { signed, vou }: NumberedDocument): Promise<boolean> {
    const app = this.#app;
    const { drafts, numbers } = this.#plan;
    for (const own of numbers) {
      const next = await app.tolka.getOwnerVou(tx, own.VouTypeCode, own.LOBID);
      if (!next.ok || next.vou.VouNumber !== own.VouNumber) return false;
      await app.tolka.incOwnerVou(tx, own);
    }
    if (this.#eInvoices && !(await app.einvoice.keep(tx, this.#eInvoices))) return false;
    for (const { invoice, stamp, voucher } of drafts) {
      const rows = withReceipt(voucherRows(voucher, stamp), invoice, { signed, vou });
      await save.insertData(rows);
      for (const step of steps) await step(tx, save, { app, rows, stamp, voucher });
    }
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
      ...{ ...one, InvoiceTotalPaidVal: InvoiceTotalDiscountVal },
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
): Promise<Plan | NotMade> {
  const customer = (await tx.getRecord(VOUCHER_CUSTOMER, CustomerID))!;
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
  const isTaxed = app.tolka.isEInvoicing() && customer.CustomerSalesDirectionID !== SalesDirection.internal;
  const start = isTaxed ? await app.einvoice.begin(tx, { CustomerID, LOBID, itemIds }) : undefined;
  const { date, fiscDate, madeBy } = new DocumentSave(app, tx, at);
  const made = {
    ...{ date, fiscDate, madeBy, reserved: undefined, edited: null },
    StoreID: (await app.tolka.getOwner(tx))?.StoreID ?? null,
    noBatch: app.tolka.getSetting('ItemBatchStaticValue', ''),
    standing: await readStanding(app, tx, CustomerID, date),
  };
  const numbers: NumberedVoucher[] = [];
  const drafts: Draft[] = [];
  let places = await readVanPlaces(tx, CustomerID);
  for (const one of earned) {
    const { invoice } = one;
    const voucher = await voucherOf(app, tx, customer, places, itemIds);
    voucher.change({ LOBID });
    enterRewards(voucher, one);
    places = left(places, voucher);
    // What is ordered alone is no matter of the tax authority yet.
    const isTold = start !== undefined && (voucher.totals.InvoiceTotalQty > 0 || voucher.discounted);
    if (isTold && (invoice.ZatcaStatusID ?? CLEARED) !== CLEARED)
      return { ok: false, message: 'InvoiceNotCleared', params: [invoice.InvoiceNumber] };
    const isDeliveryNote = isTold ? isDelivered(app, voucher, start) : false;
    const numbered = await numberDocuments(app, tx, voucher, isDeliveryNote, numbers);
    if (!numbered.ok) return numbered;
    const eInvoice = isDeliveryNote ? undefined : start;
    drafts.push({
      invoice,
      voucher,
      stamp: { ...made, numbers: numbered.numbers, isDeliveryNote, eInvoice },
    });
  }
  return { drafts, numbers, start };
}

const CODES = {
  invoice: 'FREEINV',
  order: 'GIFTORDER',
  discountNote: 'DISCOUNTCN',
} as const satisfies Partial<Record<DocumentRole, VoucherCode>>;

/** Gives a number to each document that a voucher becomes. `taken` has those of the vouchers before it, and gets these. */
async function numberDocuments(
  { tolka }: App,
  tx: Transaction,
  { discounted, header: { LOBID }, totals }: Voucher,
  isDeliveryNote: boolean,
  taken: NumberedVoucher[],
): Promise<{ ok: true; numbers: Numbers } | NotMade> {
  const isMade = {
    invoice: totals.InvoiceTotalQty > 0,
    order: totals.OrderTotalQty > 0,
    discountNote: discounted !== undefined,
  };
  const numbers: Partial<Record<DocumentRole, NumberedVoucher>> = {};
  for (const [role, code] of tableEntries(CODES)) {
    if (!isMade[role]) continue;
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

/** An invoice that costs nothing, over these items. What is ordered on it costs nothing either. */
async function voucherOf(
  app: App,
  tx: Transaction,
  customer: Customer,
  places: PlacesOfItems,
  itemIds: readonly number[],
): Promise<Voucher> {
  const { CustomerID } = customer;
  const terms = termsOf(app, customer, {
    ...{ createReturnPriv: false, AllowOnlineInvoice: false, restrictions: [], paidWithoutCash: [] },
    DiscountBalance: Number.POSITIVE_INFINITY,
  });
  const voucher = new Voucher(kindOf('I'), terms, app.tolka.itemUnits);
  voucher.start = { invoiceType: 'freeInvoice', orderType: 'freeOrder' };
  voucher.places.Invoice = places;
  voucher.gifts = giftsLeft(await tx.getData(GIFT_LIMITS, CustomerID), app.core.getDate());
  const rows = await tx.getData(NAMED_ITEMS, CustomerID, JSON.stringify(itemIds));
  await offerItems(app, tx, voucher, rows, await readPrices(app, tx, customer, itemIds));
  return voucher;
}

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
