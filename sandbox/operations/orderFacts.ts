/** What orders and requests for stock tell of their goods: last purchases, and what is left on a salesman's van. */
import type { EarlierInvoice, EarlierLine } from '../../src/data/tables/earlierInvoices.ts';
import type { OwnerItemQty } from '../../src/data/tables/stock.ts';
import { tableOf } from '../data.ts';
import { operations } from '../operation.ts';

export default operations(({ masterData }) => ({
  GetCustomerLastSalesInfoOnSalesOrder: async (_, owner) => {
    const data = await masterData(owner);
    const lines = tableOf<EarlierLine>(data, 'bfrdInvoiceDetailHistory');
    // The newest comes last, and counts.
    const invoices = tableOf<EarlierInvoice>(data, 'bfrdInvoiceHistory').toSorted((a, b) =>
      a.InvoiceDate.localeCompare(b.InvoiceDate),
    );
    return {
      success: true,
      data: invoices.flatMap(({ CustomerID, InvoiceDate, InvoiceID }) =>
        lines
          .filter((line) => line.InvoiceID === InvoiceID)
          .map(({ InvoiceItemQty, ItemID }) => ({
            ItemID,
            CustomerID,
            SalesVouDate: InvoiceDate,
            SalesItemQty: InvoiceItemQty,
            // Only some shops are looked through before their shelves are filled.
            BeforeFillingVouDate: ItemID % 2 ? InvoiceDate : null,
            BeforeFillingItemQty: Math.floor(InvoiceItemQty / 4),
          })),
      ),
    };
  },

  /** There is one van with goods. */
  GetOnlineAccompanyingOwnerAvailableQty: async (_, owner) => ({
    success: true,
    data: tableOf<OwnerItemQty>(await masterData(owner), 'bfrdOwnerItemQty').map(
      ({ ItemID, OwnerItemQty }) => ({ ItemID, ItemQty: OwnerItemQty }),
    ),
  }),
}));
