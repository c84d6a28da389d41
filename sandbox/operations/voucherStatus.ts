/** Where vouchers stand at the company, and how they are cancelled there. */
import { operations } from '../operation.ts';

export default operations(({ changed, records, refusals }) => ({
  GetVoucherStatus: async ({ vouchernumber, vouchertype }, owner) => {
    // Everything but `'1'` is looked up among the returns. The word also begins the column names
    // below.
    const kind = vouchertype === '1' ? 'Invoice' : 'Return';
    const vouchers = (await records).rows(`bfru${kind}Header`, owner.id);
    const own = vouchers.filter((row) => row[`${kind}Number`] === vouchernumber);
    return { success: true, data: own.map((row) => ({ VoucherStatusID: row[`${kind}StatusID`] })) };
  },
  CanclelVoucher: async ({ vouchernumber = '', vouchertype }, owner) => {
    const isKept = refusals.has(vouchernumber);
    // A voucher named in `refusals` is never passed to `cancel`. It answers 1, as does one that
    // the records don't cancel; 0 means cancelled.
    const isDone = !isKept && (await (await records).cancel(owner.id, Number(vouchertype), vouchernumber));
    changed();
    return { success: true, data: [{ StatusID: isDone ? 0 : 1 }] };
  },
}));
