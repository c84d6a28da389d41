/**
 * What a save is fixed to: its moment, the numbers of its documents, how the customer stands, and what its e-invoices begin with. The stamp
 * comes before anything that needs it, such as a signed e-invoice or a payment by card. The transaction only takes a stamp whose numbers
 * are still free. Otherwise everything is built again with a new one.
 */
import type { App } from '../../../app.ts';
import type { NumberedVoucher } from '../../../core/numbering/numbering.ts';
import { DocumentSave } from '../../../core/product/saveDocument.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import type { EInvoiceStart } from '../../../einvoice/eInvoiceStart.ts';
import { readStanding, type Standing } from '../../../ui/payment/customerStanding.ts';
import { isEInvoiced, isEInvoicedLater } from '../taxAuthority.ts';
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
  eInvoice?: EInvoiceStart | undefined;
  /** The tax authority has rejected it, and it does not count any more. */
  isCancelled?: boolean | undefined;
  isCleared?: boolean | undefined;
  /** The number of a saved document that is changed. It is among `numbers`, and is not taken again. */
  edited: NumberedVoucher | null;
}

type Stamped = { ok: true; stamp: Stamp } | { ok: false; message: string };

export function readStamp(app: App, voucher: Voucher): Promise<Stamped> {
  return app.data.transaction(async (tx): Promise<Stamped> => {
    const { date, fiscDate, madeBy: now } = new DocumentSave(app, tx);
    const start = await readStart(app, tx, voucher);
    const isByCompany = start !== undefined && isDelivered(app, voucher, start);
    const isDeliveryNote = isByCompany && !voucher.kind.isOrder;
    const eInvoice = isByCompany ? undefined : start;
    const numbers: Partial<Record<DocumentRole, NumberedVoucher>> = {};
    const { edited } = voucher.header;
    const madeBy = edited?.madeBy ?? now;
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

/** A document that has the number of another series. */
export const numberOf = ({ VouNumber, VouSerial, CurrentSerial, VouBarcode }: NumberedVoucher) => ({
  VouNumber,
  VouSerial,
  CurrentSerial,
  VouBarcode,
});

/** Takes the numbers. False, with nothing changed, when one of them has gone. */
export async function takeNumbers(
  { tolka }: App,
  tx: Transaction,
  { deliveryNote, edited, numbers, reserved }: Stamp,
): Promise<boolean> {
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

/** Nothing for vouchers that the tax authority does not hear of, not even later. */
async function readStart(app: App, tx: Transaction, voucher: Voucher): Promise<EInvoiceStart | undefined> {
  if (!isEInvoiced(app, voucher) && !isEInvoicedLater(app, voucher)) return undefined;
  const { delivery, filled, header, terms } = voucher;
  const itemIds = [...filled, ...(delivery?.invoice ?? [])].map(({ ItemID }) => ItemID);
  return app.einvoice.begin(tx, { CustomerID: terms.CustomerID, LOBID: header.LOBID, itemIds });
}

/** The value of `ZatcaGenerateModeID` with which the company makes the invoices of businesses itself. */
const BY_COMPANY = 2;

/** Whether the authority clears the voucher before it counts. */
export const isForBusiness = ({ einvoice }: App, { totals }: Voucher, { buyer }: EInvoiceStart): boolean =>
  einvoice.isBusiness(buyer, worthOf(totals));

/** Whether the goods are only delivered here, since the company invoices them. */
export const isDelivered = (
  { einvoice, tolka }: App,
  { totals }: Voucher,
  { buyer }: EInvoiceStart,
): boolean =>
  tolka.zatcaSetting?.ZatcaGenerateModeID === BY_COMPANY && einvoice.isB2BCustomer(buyer, worthOf(totals));

const worthOf = (totals: Voucher['totals']): number =>
  totals.InvoiceTotalQty > 0
    ? totals.InvoiceItemTotalVal
    : totals.ReturnItemTotalVal || totals.OrderItemTotalVal;
