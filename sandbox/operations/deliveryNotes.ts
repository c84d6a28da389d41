/** Goods that were delivered to a customer and not yet invoiced. */
import { operations } from '../operation.ts';

export default operations(({ records }) => ({
  GetDeliveryNotes: async ({ customerid }, owner) => {
    const notes = async (table: string) =>
      (await records)
        .rows(table, owner.id)
        .filter((row) => row.IsDeliveryNote === 1 && String(row.CustomerID) === customerid);
    return {
      success: true,
      data: await notes('bfruInvoiceHeader'),
      data1: await notes('bfruReturnHeader'),
    };
  },
}));
