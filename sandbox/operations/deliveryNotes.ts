/**
 * Goods that were delivered and not yet invoiced: to one customer, or to all when none is named. The company makes invoices of them when it is
 * asked to, gives these their numbers, and leaves their e-invoices to the device.
 */
import { toTolkaString } from '../../src/base/dates.ts';
import type { ZatcaVoucher } from '../../src/data/tables/einvoice.ts';
import type { OwnerVou } from '../../src/data/tables/vouchers.ts';
import { tableOf } from '../data.ts';
import { type Fields, operations } from '../operation.ts';
import { CANCELLED, type Uploaded } from '../records.ts';
import { describe, guidOf, taxVoucher, type Voucher, vouchersOf } from '../taxVouchers.ts';

/** An invoice that was a delivery note, among the company's records. */
export const CONVERTED = 'ConvertedNote';
/**
 * Ties the old number to the new one. VoucherGuid is the guid the note had before it was renamed,
 * and VoucherDate is the moment of the conversion, not of the delivery.
 */
export interface ConvertedNote extends Uploaded {
  DeliveryNoteNumber: string;
  VoucherGuid: string;
  VoucherNumber: string;
  VoucherType: number;
  VoucherDate: string;
  CustomerID: number;
  LineOfBusinessID: number | null;
}

/** What `DeliveryNoteType` tells: whether goods went out or came back. */
const NoteType = { Invoice: 119, Return: 125 } as const;

/**
 * A converted voucher is no note any more, so it leaves the list and can't be converted twice.
 */
const isNote = ({ of }: Voucher): boolean => of.IsDeliveryNote === 1 && of.StatusID !== CANCELLED;
/**
 * No customer and '0' both mean all. For a voucher of customer 12, '12' and '0' fit and '13' does
 * not.
 */
const isFor = (customerId = '0', voucher: Uploaded): boolean =>
  ['0', String(voucher.CustomerID)].includes(customerId);
/** The lists of what went out and of what came back. */
const parted = <Row>(rows: readonly (Row & { kind: Voucher['kind'] })[]) => ({
  success: true,
  data: rows.filter(({ kind }) => kind === 'Invoice'),
  data1: rows.filter(({ kind }) => kind === 'Return'),
});

export default operations(({ changed, masterData, now, records }) => {
  /** One after the other, or two invoices would get the same number. */
  let last: Promise<unknown> = Promise.resolve();
  // Work starts when the work before it has settled, so reading the serial and using it up are not
  // interleaved with another conversion.
  const inTurn = <Result>(work: () => Promise<Result>): Promise<Result> => {
    const result = last.then(work);
    // The caller still gets the failure through `result`; the chain swallows it, or one failed
    // conversion would make all later ones fail too.
    last = result.catch(() => undefined);
    return result;
  };
  // Looks at the number alone, so it also finds cancelled and converted vouchers. Whoever needs an
  // open note has to ask isNote as well.
  const noteWith = async ({ deliverynotenumber }: Fields, ownerId: number) =>
    vouchersOf(await records, ownerId).find(({ of }) => of.Number === deliverynotenumber);

  return {
    GetDeliveryNotes: async ({ customerid }, owner) => {
      const notes = vouchersOf(await records, owner.id).filter(
        (voucher) => isNote(voucher) && isFor(customerid, voucher.of),
      );
      const data = await masterData(owner);
      return parted(
        notes.map((voucher) => ({
          ...describe(data, voucher),
          kind: voucher.kind,
          VoucherGuid: guidOf(owner.id, voucher.of.Type, voucher.of.Number),
          DeliveryNoteNumber: voucher.of.Number,
          DeliveryNoteType: NoteType[voucher.kind],
          ItemLineOfBusinessMode: voucher.of.LineOfBusinessID ? 1 : 0,
        })),
      );
    },

    /** By its number, or by that of the invoice that it has become. */
    GetDeliveryNoteDetails: async (fields, owner) => {
      const taken = await records;
      const number = fields.deliverynotenumber ?? '';
      // Both numbers are compared, as a device may still hold the old one or have heard of the new
      // one.
      const converted = (taken.rows(CONVERTED, owner.id) as ConvertedNote[]).find(
        ({ DeliveryNoteNumber, VoucherNumber }) => [DeliveryNoteNumber, VoucherNumber].includes(number),
      );
      // After a conversion the voucher is filed under its new number, so an old number is
      // translated first.
      const voucher = await noteWith({ deliverynotenumber: converted?.VoucherNumber ?? number }, owner.id);
      if (!voucher) return { success: false, messageCode: 'NoVoucher' };
      // guidOf works from the number. For a converted note it would be given the new number, so
      // the guid kept at the conversion goes first.
      const guid = converted?.VoucherGuid ?? guidOf(owner.id, voucher.of.Type, voucher.of.Number);
      return { success: true, ...taxVoucher(await masterData(owner), taken, voucher, guid) };
    },

    // Takes the next serial of the invoice series, renames the note's records to that number,
    // keeps a ConvertedNote as the link between both, and answers with the whole invoice as it is
    // after the renaming.
    ConvertSelectedDeliveryNote: (fields, owner) =>
      inTurn(async () => {
        const taken = await records;
        const data = await masterData(owner);
        // Looked up inside the turn, so that a second request for the same note sees what the
        // first one did and is refused.
        const note = await noteWith(fields, owner.id);
        if (!note || !isNote(note)) return { success: false, messageCode: 'NoVoucher' };
        const series = tableOf<OwnerVou>(data, 'bfrdOwnerVou').find(
          ({ VouTypeID }) => VouTypeID === note.of.Type,
        )!;
        // CurrentSerial is the number to give out next, not the last one used.
        const VoucherSerial = series.CurrentSerial;
        // The new number gets as many digits as the note's: DLV00001 has five after its letters,
        // so serial 7 with prefix INV becomes INV00007. A serial with more digits is not cut.
        const digits = String(note.of.Number).replace(/^\D+/, '').length;
        const VoucherNumber = series.VouPrefix + String(VoucherSerial).padStart(digits, '0');
        // Must be taken from the old number, before the renaming, for devices know the voucher by
        // this guid.
        const VoucherGuid = guidOf(owner.id, note.of.Type, note.of.Number);
        const DeliveryNoteNumber = String(note.of.Number);
        const converted: ConvertedNote = {
          DeliveryNoteNumber,
          VoucherGuid,
          VoucherNumber,
          VoucherType: Number(note.of.Type),
          VoucherDate: toTolkaString(now()),
          CustomerID: Number(note.of.CustomerID),
          LineOfBusinessID: note.of.LineOfBusinessID as number | null,
        };
        // Moves the voucher from the note's number to the invoice's; from here on it is found by
        // the new one.
        await taken.rename(owner.id, {
          OldNumber: DeliveryNoteNumber,
          NewNumber: VoucherNumber,
          // Returns have numbers of their own series already.
          OldSerial: note.kind === 'Invoice' ? Number(note.of.Serial) : 0,
          NewSerial: VoucherSerial,
        });
        // Filed under the old number. Without this record the guid and the old number could no
        // longer be traced from the invoice.
        await taken.note(CONVERTED, [DeliveryNoteNumber], converted, owner.id);
        changed();
        // Read once more, since `note` was read before the renaming and the answer has to show the
        // new number.
        const voucher = await noteWith({ deliverynotenumber: VoucherNumber }, owner.id);
        const told = taxVoucher(data, taken, voucher!, VoucherGuid);
        const InvoiceDate = converted.VoucherDate;
        // InvoiceDate stands after the spread so that the moment of conversion replaces the date
        // told by the voucher.
        const header = { ...told.data[0], InvoiceDate, VoucherSerial, VouTypeCode: series.VouTypeCode };
        return {
          success: true,
          ...told,
          data: [header],
          data2: [{ ...told.data2[0], VoucherDate: InvoiceDate }],
        };
      }),

    GetConvertedDeliveryNotes: async ({ customerid, fromdate, todate }, owner) => {
      const taken = await records;
      const data = await masterData(owner);
      const eInvoices = taken.rows('bfruZatcaVoucher', owner.id) as unknown as ZatcaVoucher[];
      // Dates are compared as text. A missing bound becomes '0' or '9', which sort before and
      // after a date that begins with 2, so that side stays open.
      const isAsked = (note: ConvertedNote): boolean =>
        isFor(customerid, note) &&
        note.VoucherDate >= dateIn(fromdate, '0') &&
        note.VoucherDate <= dateIn(todate, '9');
      const notes = (taken.rows(CONVERTED, owner.id) as ConvertedNote[]).filter(isAsked);
      return parted(
        vouchersOf(taken, owner.id).flatMap((voucher) => {
          // Type counts beside the number, since two series may use the same number.
          const note = notes.find(
            ({ VoucherNumber, VoucherType }) =>
              VoucherNumber === voucher.of.Number && VoucherType === voucher.of.Type,
          );
          if (!note) return [];
          // The last e-invoice with this guid holds. While there is none, the defaults below are
          // told and ConvertedAndSynced is 0.
          const known = eInvoices.findLast(({ VoucherGuid }) => VoucherGuid === note.VoucherGuid);
          return {
            ...describe(data, voucher),
            kind: voucher.kind,
            VoucherGuid: note.VoucherGuid,
            VoucherDate: note.VoucherDate,
            ZatcaStatusID: known?.ZatcaStatusID ?? 1,
            ZatcaVoucherTypeID: known?.ZatcaVoucherTypeID ?? null,
            ZatcaErrorCode: known?.ZatcaErrorCode ?? null,
            ZatcaErrorMessage: known?.ZatcaErrorMessage ?? null,
            ConvertedAndSynced: known ? 1 : 0,
          };
        }),
      );
    },
  };
});

/** Devices write "null" where no day was chosen. */
const dateIn = (text = '', otherwise: string): string => (/^\d/.test(text) ? text : otherwise);
