/** What the office has invoiced and a customer still has to get. An invoice with a proof of delivery that counts is no longer listed. */
import type { InvoiceDelivery } from '../../src/data/tables/invoiceDeliveries.ts';
import type { Item } from '../../src/data/tables/items.ts';
import { tableOf } from '../data.ts';
import { daysFrom } from '../demo/days.ts';
import { officeInvoices } from '../demo/invoicesToDeliver.ts';
import { operations } from '../operation.ts';
import { CANCELLED } from '../records.ts';

/** What a line tells of its item: its number, and no other key. */
const TOLD = [
  'ItemNumber',
  'ItemNameLan1',
  'ItemNameLan2',
  'ItemNameLan3',
  'ItemNameLan4',
  'NumberOfUnits',
  'ItemUnitID1',
  'ItemUnitID2',
  'ItemUnitID3',
  'ItemUnitID4',
  'ItemPackSize12',
  'ItemPackSize23',
  'ItemPackSize34',
] as const;

/**
 * Lists a customer's open office invoices and gives the lines of one of them. The invoices are
 * computed anew on each call from the current day, while the proofs of delivery come from the
 * records; the two meet by document number. A cancelled proof does not count, so its invoice is
 * listed again. The details are found by invoice id alone, whether or not the invoice is
 * delivered.
 */
export default operations(({ masterData, now, records }) => ({
  GetInvoiceForDelivery: async ({ customerid }) => {
    const proofs = (await records).rows('bfruInvoiceDeliveryHeader') as unknown as InvoiceDelivery[];
    const delivered = new Set(
      proofs
        .filter(({ InvoiceDeliveryStatusID }) => InvoiceDeliveryStatusID !== CANCELLED)
        .map(({ DocumentNumber }) => DocumentNumber),
    );
    const open = officeInvoices(daysFrom(now()))
      .map(({ header }) => header)
      .filter(
        ({ CustomerID, InvoiceNumber }) => String(CustomerID) === customerid && !delivered.has(InvoiceNumber),
      );
    return { success: true, data: open };
  },
  GetInvoiceForDeliveryDetails: async ({ invoiceid }, owner) => {
    const days = daysFrom(now());
    const invoice = officeInvoices(days).find(({ header }) => String(header.InvoiceID) === invoiceid);
    if (!invoice) return { success: false, messageCode: 'NoResult' };
    const items = new Map(
      tableOf<Item>(await masterData(owner), 'bfrdItem').map((item) => [item.ItemID, item]),
    );
    // Each ItemID of an invoice must be in the owner's item table, or reading its columns throws.
    // The expiry is a day offset, and the batch is named after the day 45 earlier: an offset of 60
    // gives the number of day 15. The test is against undefined so that an offset of 0 still makes
    // a batch.
    const lines = invoice.lines.map(({ expires, ItemID, OriginalQty }) => {
      const item = items.get(ItemID)!;
      return {
        ...Object.fromEntries(TOLD.map((name) => [name, item[name]])),
        ItemStatusID: 0,
        OriginalQty,
        ItemDefaultSellUnitID: item.DefaultSalesUnit,
        DefaultSellUnitID: item.DefaultSalesUnit,
        ...(expires !== undefined && {
          ItemBatch: `L${days.number(expires - 45)}`,
          ExpiryDate: days.at(expires),
        }),
      };
    });
    // The key is absent, not empty, on lines without an expiry, so its mere presence divides the
    // lines between data and data1.
    const isInBatch = (line: object) => 'ItemBatch' in line;
    return {
      success: true,
      data: lines.filter((line) => !isInBatch(line)),
      data1: lines.filter(isInBatch),
    };
  },
}));
