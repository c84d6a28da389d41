/** The numbers that the company reserves for deliveries: one for each order, and another when its invoice was cancelled. */
import { operations } from '../operation.ts';
import { CANCELLED } from '../records.ts';

export default operations(() => {
  const reserved = new Map<string, number>();
  return {
    GetOrderDeliveryVoucherNumber: ({ voucherid = '', latestinvoicestatus, iscreated }) => {
      if (iscreated === 'true') return { success: true };
      const before = reserved.get(voucherid) ?? 0;
      const count = before === 0 || latestinvoicestatus === CANCELLED ? before + 1 : before;
      reserved.set(voucherid, count);
      return { success: true, data: [{ ReservedVoucherNumber: `DEL${voucherid}-${count}` }] };
    },
  };
});
