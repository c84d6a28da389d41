/**
 * What a save is fixed to: its moment, the numbers of its documents, how the customer stands, and what its e-invoices begin with. The stamp
 * comes before anything that needs it, such as a signed e-invoice or a payment by card. The transaction only takes a stamp whose numbers
 * are still free. Otherwise everything is built again with a new one.
 */
import type { App } from '../../../app.ts';
import { addDays, toTolkaDate, toTolkaString } from '../../../base/dates.ts';
import type { NumberedVoucher } from '../../../core/numbering/numbering.ts';
import { DocumentSave } from '../../../core/product/saveDocument.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import { LEFT_TO_PAY } from '../../../data/tables/customers.ts';
import type { Item } from '../../../data/tables/items.ts';
import type { EInvoiceStart } from '../../../einvoice/EInvoiceController.ts';
import { waitsForMoney } from '../../../ui/payment/paymentRules.ts';
import { isEInvoiced } from '../taxAuthority.ts';
import type { Voucher } from '../Voucher.ts';
import { type DocumentRole, documentCodes, type Numbers } from './voucherDocuments.ts';

export interface Stamp {
  /** The moment of all documents, and its business date. */
  date: string;
  fiscDate: string;
  /** The columns in which each says by whom and in which work it was made. */
  madeBy: DocumentSave['madeBy'];
  /** The store that the salesman's van stands for. */
  StoreID: number | null;
  /** Stands as the batch of goods that have none. */
  noBatch: string;
  /** The customer, as he is before it. */
  standing: Standing;
  numbers: Numbers;
  /** The invoice number that the company has reserved for a delivery. */
  reserved: string | undefined;
  /** The company makes the invoice itself; until then it is a delivery note, which has a number of its own series. */
  isDeliveryNote: boolean;
  deliveryNote?: NumberedVoucher | undefined;
  /** What its e-invoices begin with, and their place in the chain; nothing where the tax authority hears of none. */
  eInvoice?: EInvoiceBasis | undefined;
  /** The number of a saved document that is changed. It is among `numbers`, and is not taken again. */
  edited: NumberedVoucher | null;
}

type Stamped = { ok: true; stamp: Stamp } | { ok: false; message: string };

export function readStamp(app: App, voucher: Voucher): Promise<Stamped> {
  return app.data.transaction(async (tx): Promise<Stamped> => {
    const { date, fiscDate, madeBy } = new DocumentSave(app, tx);
    const basis = await readBasis(app, tx, voucher);
    const isDeliveryNote = basis !== undefined && isDelivered(app, voucher, basis);
    const eInvoice = isDeliveryNote ? undefined : basis;
    const numbers: Partial<Record<DocumentRole, NumberedVoucher>> = {};
    const { edited } = voucher.header;
    for (const [role, code] of documentCodes(voucher, eInvoice !== undefined)) {
      if (edited?.VouTypeCode === code) {
        numbers[role] = edited;
        continue;
      }
      const numbered = await app.tolka.getOwnerVou(tx, code, voucher.header.LOBID);
      if (!numbered.ok) return numbered;
      numbers[role] = numbered.vou;
    }
    const reserved = isDeliveryNote ? undefined : voucher.delivery?.reservedNumber;
    let deliveryNote: NumberedVoucher | undefined;
    if (isDeliveryNote && numbers.invoice) {
      const numbered = await app.tolka.getOwnerVou(tx, 'DELIVERYNOTE', voucher.header.LOBID);
      if (!numbered.ok) return numbered;
      deliveryNote = numbered.vou;
      numbers.invoice = { ...numbers.invoice, ...numberOf(deliveryNote) };
    } else if (reserved && numbers.invoice) {
      const given = { VouNumber: reserved, VouSerial: '0', CurrentSerial: 0, VouBarcode: reserved };
      numbers.invoice = { ...numbers.invoice, ...given };
    }
    const noBatch = app.tolka.getSetting('ItemBatchStaticValue', '');
    const StoreID = (await app.tolka.getOwner(tx))?.StoreID ?? null;
    const standing = await readStanding(app, tx, voucher.terms.CustomerID, date);
    const made = { date, fiscDate, madeBy, StoreID, noBatch, standing };
    return {
      ok: true,
      stamp: { ...made, numbers, reserved, isDeliveryNote, deliveryNote, eInvoice, edited },
    };
  });
}

const numberOf = ({ VouNumber, VouSerial, CurrentSerial, VouBarcode }: NumberedVoucher) => ({
  ...{ VouNumber, VouSerial, CurrentSerial, VouBarcode },
});

/** Takes the numbers. False, with nothing changed, when one of them has gone, or the place in the chain of e-invoices. */
export async function takeNumbers(
  { einvoice, tolka }: App,
  tx: Transaction,
  { deliveryNote, edited, eInvoice, numbers, reserved }: Stamp,
): Promise<boolean> {
  if (eInvoice) {
    const { lineOfBusiness, link } = eInvoice;
    const { InvoiceCounter, InvoiceHash } = await einvoice.nextLink(tx, lineOfBusiness);
    if (InvoiceCounter !== link.InvoiceCounter || InvoiceHash !== link.InvoiceHash) return false;
  }
  const own = Object.entries(numbers)
    .filter(
      ([role, vou]) => vou !== edited && vou.VouNumber !== reserved && !(deliveryNote && role === 'invoice'),
    )
    .map(([, vou]) => vou);
  const taken = deliveryNote ? [...own, deliveryNote] : own;
  for (const vou of taken) {
    const next = await tolka.getOwnerVou(tx, vou.VouTypeCode, vou.LOBID);
    if (!next.ok || next.vou.VouNumber !== vou.VouNumber) return false;
  }
  for (const vou of taken) await tolka.incOwnerVou(tx, vou);
  return true;
}

/** How a customer stands before a voucher is saved: its receipt tells of it, and what he then owes falls due by his terms. */
interface Standing {
  OutstandingInvoices: number;
  CustomerCreditLimit: number;
  /** Of what he does not pay now. */
  InvoiceDueDate: string;
  InvoiceNearDueDate: string;
  /** Kinds of payments whose money is on its way for a while, where the company waits for it. */
  pendingTypes: readonly number[];
}

interface Known extends Pick<Standing, 'OutstandingInvoices' | 'CustomerCreditLimit'> {
  PaymentTermDueDays: number | null;
  PaymentTermNearDueDays: number | null;
}

const KNOWN = sql<Known, [customerId: number]>`
  SELECT c.CustomerCreditLimit, t.PaymentTermDueDays, t.PaymentTermNearDueDays,
    (SELECT coalesce(sum(${LEFT_TO_PAY}), 0)
      FROM bfrdInvoiceAging i WHERE i.CustomerID = c.CustomerID) AS OutstandingInvoices
  FROM bfrdCustomer c LEFT JOIN bfrdPaymentTerm t ON t.PaymentTermID = c.PaymentTermID WHERE c.CustomerID = ?`;
const INDIRECT = sql<{ PaymentType: number }>`SELECT PaymentType FROM bfrdPaymentType WHERE IsDirect = 0`;

async function readStanding(app: App, tx: Transaction, customerId: number, date: string): Promise<Standing> {
  const known = await tx.getRecord(KNOWN, customerId);
  const due = addDays(toTolkaDate(date)!, known?.PaymentTermDueDays ?? 0);
  const indirect = waitsForMoney(app) ? await tx.getData(INDIRECT) : [];
  return {
    OutstandingInvoices: app.utils.toMoney(known?.OutstandingInvoices ?? 0),
    CustomerCreditLimit: known?.CustomerCreditLimit ?? 0,
    InvoiceDueDate: toTolkaString(due),
    InvoiceNearDueDate: toTolkaString(addDays(due, -(known?.PaymentTermNearDueDays ?? 0))),
    pendingTypes: indirect.map(({ PaymentType }) => PaymentType),
  };
}

type ItemTaxes = Pick<
  Item,
  | 'ItemID'
  | 'ItemNameLan1'
  | 'ItemUnitListID'
  | `ItemTax${1 | 2 | 3}`
  | `ItemTaxExcise${'UnitID' | 'Val' | 'Per'}`
  | `Tax${1 | 2 | 3}${'TaxCategoryID' | 'TaxExemptReason' | 'TaxExemptReasonCode' | 'TaxExemptReasonID'}`
> &
  Record<`Tax${1 | 2 | 3}CategoryCode`, string | null>;

/** Items with their taxes. The ids come as a JSON list. */
const TAXES = sql<ItemTaxes, [itemIds: string]>`
  SELECT i.*, a.TaxCategoryCode AS Tax1CategoryCode, b.TaxCategoryCode AS Tax2CategoryCode,
    c.TaxCategoryCode AS Tax3CategoryCode
  FROM bfrdItem i
  LEFT JOIN bfrdTaxCategory a ON a.TaxCategoryID = i.Tax1TaxCategoryID
  LEFT JOIN bfrdTaxCategory b ON b.TaxCategoryID = i.Tax2TaxCategoryID
  LEFT JOIN bfrdTaxCategory c ON c.TaxCategoryID = i.Tax3TaxCategoryID
  WHERE i.ItemID IN (SELECT value FROM json_each(?))`;

/** What the e-invoices of a voucher begin with. */
export interface EInvoiceBasis extends EInvoiceStart {
  taxes: ReadonlyMap<number, ItemTaxes>;
  /** Each has a chain of its own. */
  lineOfBusiness: number | null;
}

/** Nothing for vouchers that the tax authority does not hear of. */
async function readBasis(app: App, tx: Transaction, voucher: Voucher): Promise<EInvoiceBasis | undefined> {
  if (!isEInvoiced(app, voucher)) return undefined;
  const { delivery, filled, header, terms } = voucher;
  const ids = [...filled, ...(delivery?.invoice ?? [])].map(({ ItemID }) => ItemID);
  const start = await app.einvoice.readStart(tx, terms.CustomerID, header.LOBID);
  const taxes = await tx.getHash('ItemID', TAXES, JSON.stringify(ids));
  return start && { ...start, taxes, lineOfBusiness: header.LOBID };
}

/** The value of `ZatcaGenerateModeID` with which the company makes the invoices of businesses itself. */
const BY_COMPANY = 2;

/** Whether the authority clears the voucher before it counts. */
export function isForBusiness({ einvoice }: App, { totals }: Voucher, { buyer }: EInvoiceBasis): boolean {
  const total = totals.InvoiceTotalQty > 0 ? totals.InvoiceItemTotalVal : totals.ReturnItemTotalVal;
  return einvoice.isBusiness(buyer, total);
}

/** Whether the goods are only delivered here. */
const isDelivered = (app: App, voucher: Voucher, basis: EInvoiceBasis): boolean =>
  app.tolka.zatcaSetting?.ZatcaGenerateModeID === BY_COMPANY && isForBusiness(app, voucher, basis);
