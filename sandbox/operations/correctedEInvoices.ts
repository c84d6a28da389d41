/** Where e-invoices stand: the tax authority tells the company as well, so it knows what a device has missed. */
import type { ZatcaVoucher } from '../../src/data/tables/einvoice.ts';
import { operations } from '../operation.ts';
import { vouchersOf } from '../taxVouchers.ts';

export default operations(({ records }) => ({
  GetCorrectedZatcaVouchers: async ({ voucherguids = '[]' }, owner) => {
    const taken = await records;
    // Guids are put in lower case here and at each lookup below, so the same guid in another case
    // still matches.
    const wanted = new Set((JSON.parse(voucherguids) as string[]).map((guid) => guid.toLowerCase()));
    // A guid reaches its voucher's status in two steps: the e-invoice row turns the guid into type
    // and number, and this map turns those into StatusID.
    const vouchers = new Map(
      vouchersOf(taken, owner.id).map(({ of }) => [`${of.Type} ${of.Number}`, of.StatusID]),
    );
    const eInvoices = taken.rows('bfruZatcaVoucher', owner.id) as unknown as ZatcaVoucher[];
    // When several rows share a guid, the later one holds.
    const statusOf = new Map(
      eInvoices.map((one) => [
        one.VoucherGuid?.toLowerCase(),
        vouchers.get(`${one.VoucherType} ${one.VoucherNumber}`),
      ]),
    );
    // A guid without a tax invoice gets no row; one whose voucher isn't found among this owner's
    // gets null as VoucherStatusID.
    const data = taken
      .rows('TaxInvoice')
      .filter(({ InvoiceGuid }) => wanted.has(String(InvoiceGuid).toLowerCase()))
      .map(({ InvoiceGuid, StatusID }) => ({
        VoucherGuid: InvoiceGuid,
        ZatcaStatusID: StatusID,
        VoucherStatusID: statusOf.get(String(InvoiceGuid).toLowerCase()) ?? null,
      }));
    return { success: true, data, data1: [] };
  },
}));
