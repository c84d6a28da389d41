/** Where vouchers stand at the company, for devices that hold e-invoices which were not taken. */
import { operations } from '../operation.ts';

export default operations(({ records }) => ({
  GetVoucherStatus: async ({ vouchernumber, vouchertype }, owner) => {
    const kind = vouchertype === '1' ? 'Invoice' : 'Return';
    const vouchers = (await records).rows(`bfru${kind}Header`, owner.id);
    const own = vouchers.filter((row) => row[`${kind}Number`] === vouchernumber);
    return { success: true, data: own.map((row) => ({ VoucherStatusID: row[`${kind}StatusID`] })) };
  },
}));
