/** What a customer needs by now: as much as he has bought of each item lately, shared out over his invoices. */
import type { EarlierInvoice, EarlierLine } from '../../src/data/tables/earlierInvoices.ts';
import { tableOf } from '../data.ts';
import { operations } from '../operation.ts';

export default operations(({ masterData }) => ({
  GetInvoiceItemSuggestedQty: async ({ customerid }, owner) => {
    const data = await masterData(owner);
    const invoices = tableOf<EarlierInvoice>(data, 'bfrdInvoiceHistory')
      .filter(({ CustomerID }) => String(CustomerID) === customerid)
      .map(({ InvoiceID }) => InvoiceID);
    const bought = new Map<number, number>();
    for (const { InvoiceID, InvoiceItemQty, ItemID } of tableOf<EarlierLine>(
      data,
      'bfrdInvoiceDetailHistory',
    )) {
      if (invoices.includes(InvoiceID)) bought.set(ItemID, (bought.get(ItemID) ?? 0) + InvoiceItemQty);
    }
    return {
      success: true,
      data: [...bought].map(([ItemID, quantity]) => ({
        ItemID,
        SuggestedQty: Math.round(quantity / invoices.length),
      })),
    };
  },
}));
