/** The invoice that a gift order came with: the newest of its customer. */
import type { Delivery } from '../../src/data/tables/deliveries.ts';
import type { EarlierInvoice, EarlierLine } from '../../src/data/tables/earlierInvoices.ts';
import { tableOf } from '../data.ts';
import { operations } from '../operation.ts';

/**
 * Looks up the order, takes the newest invoice of the same customer and returns its lines numbered
 * from 1. The link is the customer alone; nothing in the order names the invoice.
 */
export default operations(({ masterData }) => ({
  GetInvoiceDetailsForGiftDelivery: async ({ orderid }, owner) => {
    const data = await masterData(owner);
    const order = tableOf<Delivery>(data, 'bfrdDeliveryHeader').find(
      ({ OrderID }) => String(OrderID) === orderid,
    );
    const [invoice] = tableOf<EarlierInvoice>(data, 'bfrdInvoiceHistory')
      .filter(({ CustomerID }) => CustomerID === order?.CustomerID)
      .sort((a, b) => b.InvoiceDate.localeCompare(a.InvoiceDate));
    // An unknown order leads to no invoice, and that to no lines, so the answer is then a success
    // with an empty list. For the same reason the invoice is certain to exist wherever a line is
    // mapped below. The discount is a fraction: 6 off 60 gives 0.1.
    const lines = tableOf<EarlierLine>(data, 'bfrdInvoiceDetailHistory').filter(
      ({ InvoiceID }) => InvoiceID === invoice?.InvoiceID,
    );
    return {
      success: true,
      data: lines.map((line, index) => ({
        ItemSequence: index + 1,
        ItemID: line.ItemID,
        InvoiceNumber: invoice!.InvoiceNumber,
        ZatcaStatusID: null,
        InvoiceItemQty: line.InvoiceItemQty,
        InvoiceItemPrice: line.InvoiceItemPrice,
        InvoiceItemTotalVal: line.InvoiceItemTotalVal,
        InvoiceItemTaxPer: line.InvoiceItemTaxPer,
        InvoiceItemDiscountPer: line.InvoiceItemQtyPriceVal
          ? line.InvoiceItemTotalDiscountVal / line.InvoiceItemQtyPriceVal
          : 0,
      })),
    };
  },
}));
