/** Goods that were delivered and not yet invoiced: to one customer, or to all when none is named. */
import { operations } from '../operation.ts';

export default operations(({ records }) => ({
  GetDeliveryNotes: async ({ customerid = '0' }, owner) => {
    const notes = async (table: string) =>
      (await records)
        .rows(table, owner.id)
        .filter((row) => row.IsDeliveryNote === 1 && ['0', String(row.CustomerID)].includes(customerid));
    return {
      success: true,
      data: await notes('bfruInvoiceHeader'),
      data1: await notes('bfruReturnHeader'),
    };
  },
}));
