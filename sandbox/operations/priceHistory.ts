/** What a customer paid for an item before: on the orders of these devices, and on the invoices that the company remembers. */
import type { EarlierInvoice, EarlierLine } from '../../src/data/tables/earlierInvoices.ts';
import type { OrderDetail, OrderHeader } from '../../src/data/tables/orders.ts';
import { tableOf } from '../data.ts';
import { operations } from '../operation.ts';

/**
 * Gathers the lines of one customer and item from the owner's uploaded orders and from the invoice
 * history in the master data. Each line is joined with its header, which holds the customer and
 * the date, and a line without a header is left out. Invoice values take the names of order
 * values, so that both fit into one list.
 */
export default operations(({ masterData, records }) => ({
  GetOrderPriceHistory: async ({ customerid, itemid }, owner) => {
    const uploaded = await records;
    const orders = uploaded.rows('bfruOrderHeader', owner.id) as unknown as OrderHeader[];
    const ordered = (uploaded.rows('bfruOrderDetail', owner.id) as unknown as OrderDetail[]).flatMap(
      (line) => {
        const order = orders.find(({ OrderNumber }) => OrderNumber === line.OrderNumber);
        // The ids of a request are text, so the numbers are compared as text.
        const isAsked = String(order?.CustomerID) === customerid && String(line.ItemID) === itemid;
        return order && isAsked ? [{ ...line, OrderDate: order.OrderDate }] : [];
      },
    );

    const data = await masterData(owner);
    const invoices = tableOf<EarlierInvoice>(data, 'bfrdInvoiceHistory');
    const invoiced = tableOf<EarlierLine>(data, 'bfrdInvoiceDetailHistory').flatMap((line) => {
      const invoice = invoices.find(({ InvoiceID }) => InvoiceID === line.InvoiceID);
      const isAsked = String(invoice?.CustomerID) === customerid && String(line.ItemID) === itemid;
      const { InvoiceItemQty: OrderItemQty, InvoiceItemTaxVal: OrderItemTaxVal } = line;
      // Only these values and the date are told of an invoice, while an order line keeps all its
      // fields.
      const values = { OrderItemQty, OrderItemTaxVal, OrderItemTotalVal: line.InvoiceItemTotalVal };
      return invoice && isAsked ? [{ ...values, OrderDate: invoice.InvoiceDate }] : [];
    });

    // Dates are compared as text, so both sources must write them alike, the year first. On equal
    // dates orders stay before invoices, as the sort is stable.
    const newestFirst = (a: { OrderDate: string }, b: { OrderDate: string }) =>
      b.OrderDate.localeCompare(a.OrderDate);
    return { success: true, data: [...ordered, ...invoiced].sort(newestFirst) };
  },
}));
