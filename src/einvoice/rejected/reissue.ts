/**
 * A rejected e-invoice is issued again. The voucher stays what it is, under its number; its new e-invoice has a guid, a place in the chain and a
 * signature of its own, and takes the place of the old one. It says of seller, buyer and taxes what the company says now: there they are corrected.
 */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { toTolkaDate, toTolkaString } from '../../base/dates.ts';
import { exact } from '../../core/utils/numbers.ts';
import { tellWhy } from '../../data/outcomes.ts';
import { sql } from '../../data/sql.ts';
import { isNewestEInvoice, keyOfEInvoice, type ZatcaVoucher } from '../../data/tables/einvoice.ts';
import { type ServerVoucher, setOf } from '../completeInvoice.ts';
import type { EInvoiceLine, EInvoiceSet } from '../eInvoiceSet.ts';
import { readPlace } from '../eInvoiceStart.ts';
import { isSignedHere } from '../invoiceChain.ts';
import { makeSets, type NewEInvoice } from '../makeInvoices.ts';
import { unpack } from '../packed.ts';
import { tellMissing } from '../requiredFields.ts';
import { ClearanceStatus } from '../taxGateways.ts';
import type { RejectedInvoice } from './rejectedInvoices.ts';

type Voucher = Pick<RejectedInvoice, 'CustomerID' | 'LineOfBusinessID' | 'VoucherNumber' | 'VoucherType'>;

const NEWEST = sql<ZatcaVoucher, [type: number, number: string]>`
  SELECT * FROM bfruZatcaVoucher z WHERE VoucherType = ? AND VoucherNumber = ? AND ${isNewestEInvoice('z')}`;

/** The e-invoice, which waits to be sent; nothing when there is none, which the user knows. */
export async function reissue(app: App, voucher: Voucher): Promise<NewEInvoice | undefined> {
  const { core, data, einvoice, sales, sync, tolka } = app;
  const { VoucherNumber, VoucherType } = voucher;
  const readNewest = () => data.transaction((tx) => tx.getRecord(NEWEST, VoucherType, VoucherNumber));
  const asked = await sync.request<ServerVoucher>(
    'GetDeliveryNoteDetails',
    { CustomerID: 0, DeliveryNoteNumber: VoucherNumber, LOBID: -1, UseLOB: 0, VoucherNumber },
    { silent: true, standard: ['dbVersion', 'CompanyID', 'OwnerID'] },
  );
  if (!asked.ok) return tellWhy(core, asked);
  const told = setOf(app, asked.reply);
  if (told?.InvoiceHeader[0].InvoiceNumber !== VoucherNumber)
    return void (await core.showMessage('invalidZatca'));
  const old = await readNewest();
  const set = old?.VoucherPrintData
    ? corrected(JSON.parse(unpack(old.VoucherPrintData)) as EInvoiceSet, told)
    : told;
  const [header] = set.InvoiceHeader;
  const LOBID = voucher.LineOfBusinessID ?? header.LOBID;
  const again: EInvoiceSet = {
    ...set,
    InvoiceHeader: [{ ...header, InvoiceGuid: crypto.randomUUID() }],
  };
  for (;;) {
    const place = await data.transaction((tx) =>
      readPlace(app, tx, { CustomerID: voucher.CustomerID, LOBID }),
    );
    if (isSignedHere(app) && !place.CertificateID)
      return void (await tellMissing(app, 'OwnerNotCertified', place));
    const made = await makeSets(app, place, [again]);
    if (!made.ok) return void (made.message && (await core.showMessage(made.message, made.params)));
    const saved = await tolka.saveDocument(async (tx, save) => {
      await sales.refuseCancelled(tx, save, [{ VouTypeID: VoucherType, VouNumber: VoucherNumber }]);
      const newest = await tx.getRecord(NEWEST, VoucherType, VoucherNumber);
      // Somebody may have tapped twice.
      const isOpen = !newest || (newest.ZatcaStatusID === ClearanceStatus.rejected && !newest.IsCompleted);
      if (!isOpen) save.refuse('notRejectedAnyMore', VoucherNumber);
      const [eInvoice] = made.eInvoices;
      // The newest holds, also where the clock was set back since.
      if (eInvoice && newest) eInvoice.CreationDate = laterThan(newest.CreationDate, eInvoice.CreationDate);
      if (!(await einvoice.keep(tx, made))) return 'linkGone';
      if (newest)
        await tx.updateData({ bfruZatcaVoucher: [{ pk: keyOfEInvoice(newest), dt: { IsCompleted: 1 } }] });
      return 'saved';
    });
    if (saved !== 'linkGone') return saved && made.eInvoices[0];
  }
}

/** The moment of something that has followed. */
function laterThan(earlier: string | null, now: string | null): string | null {
  const date = toTolkaDate(earlier);
  return date && now && earlier && now <= earlier ? toTolkaString(new Date(date.getTime() + 1)) : now;
}

// What is corrected ----------------------------------------------------------------------------------------------------

/** The columns that tell of seller and buyer, in the header and beside the QR code. */
const PARTY = /^(Company|Customer|PostalCode|IncomeSource)/;

/** The goods and their amounts stay as they were sold. */
function corrected(issued: EInvoiceSet, told: EInvoiceSet): EInvoiceSet {
  const [parties] = told.InvoiceHeader;
  const taxes = new Map(told.InvoiceDetail.map((line) => [line.ItemID, line.ItemTaxes]));
  return {
    InvoiceHeader: [withParties(issued.InvoiceHeader[0], parties)],
    InvoiceDetail: issued.InvoiceDetail.map((line) => {
      const ItemTaxes = taxes.get(line.ItemID);
      // Another rate holds for later sales: this one was paid.
      return ItemTaxes && rateOf(ItemTaxes) === rateOf(line.ItemTaxes) ? { ...line, ItemTaxes } : line;
    }),
    EInvoiceQRCode: [withParties(issued.EInvoiceQRCode[0], parties)],
  };
}

const withParties = <Told extends object>(issued: Told, parties: object): Told =>
  Object.fromEntries(
    Object.entries(issued).map(([name, value]) => [
      name,
      PARTY.test(name) && name in parties ? parties[name as keyof typeof parties] : value,
    ]),
  ) as Told;

const rateOf = (taxes: EInvoiceLine['ItemTaxes']): number => exact(sumOf(taxes, ({ ItemTax }) => ItemTax));
