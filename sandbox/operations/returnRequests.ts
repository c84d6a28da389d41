/** What customers want to give back, and what becomes of it. */
import type { Customer } from '../../src/data/tables/customers.ts';
import type { EarlierInvoice, EarlierLine } from '../../src/data/tables/earlierInvoices.ts';
import { tableOf } from '../data.ts';
import { type Owner, operations } from '../operation.ts';
import { closedRequests, pendingRequests, REFUSED } from '../returnRequests.ts';

/** Of each line that it names, a customer wants to give back a part. */
const PART = 6;

/**
 * The three operations below share two helpers: `waiting` works out the open requests anew on each
 * call, and `linesOf` derives their goods from the invoice. So a list, its details and a refusal
 * agree on what a request holds without its being stored anywhere.
 */
export default operations(({ changed, masterData, records }) => {
  const waiting = async (owner: Owner) => {
    const taken = await records;
    const data = await masterData(owner);
    const invoices = tableOf<EarlierInvoice>(data, 'bfrdInvoiceHistory');
    // The reader is bound to this owner, so the rows that close a request are read from his own
    // records and not from those of a colleague.
    const closed = closedRequests((table) => taken.rows(table, owner.id));
    const requests = tableOf<Customer>(data, 'bfrdCustomer')
      .filter(({ PendingReturnRequestCount }) => PendingReturnRequestCount > 0)
      .flatMap((customer) => pendingRequests(customer, invoices, closed));
    // The master data goes back with the requests, so that the callers read the invoice lines from
    // the same data.
    return { data, requests };
  };

  // The goods of a request are the first two lines of its invoice, in the order of the table. The
  // rows are copies, so the master data keeps its full quantities.
  const linesOf = (lines: readonly EarlierLine[], { InvoiceID }: EarlierInvoice): EarlierLine[] =>
    lines
      .filter((line) => line.InvoiceID === InvoiceID)
      .slice(0, 2)
      .map((line) => {
        // A line of 4 pieces is given back whole, one of 24 with 6.
        const InvoiceItemQty = Math.min(PART, line.InvoiceItemQty);
        // The values shrink with the quantity and are rounded to two decimals: 10.00 for 24 pieces
        // becomes 10 * 6 * 100 / 24 = 250, and so 2.50 for 6.
        const part = (value: number) =>
          Math.round((value * InvoiceItemQty * 100) / line.InvoiceItemQty) / 100;
        return {
          ...line,
          InvoiceItemQty,
          InvoiceItemQtyPriceVal: part(line.InvoiceItemQtyPriceVal),
          InvoiceItemTaxVal: part(line.InvoiceItemTaxVal),
          InvoiceItemTotalVal: part(line.InvoiceItemTotalVal),
        };
      });

  return {
    GetReturnRequestForReturn: async (
      { customerid, filtertext = '', fromdate, todate, selecteditem },
      owner,
    ) => {
      const { data, requests } = await waiting(owner);
      const lines = tableOf<EarlierLine>(data, 'bfrdInvoiceDetailHistory');
      // "12,15" becomes [12, 15]. Empty parts must go before `Number`, which would turn them into
      // item 0. An empty list switches the filter off.
      const items = selecteditem?.split(',').filter(Boolean).map(Number) ?? [];
      // All conditions must hold, and an empty one lets everything pass. Dates are compared as
      // text by their first eight characters, so the time of day does not count and both end days
      // belong to the period.
      const isAsked = ({ invoice, ReturnRequestNumber }: (typeof requests)[number]) =>
        String(invoice.CustomerID) === customerid &&
        `${ReturnRequestNumber} ${invoice.InvoiceNumber}`.toLowerCase().includes(filtertext.toLowerCase()) &&
        (items.length === 0 || linesOf(lines, invoice).some(({ ItemID }) => items.includes(ItemID))) &&
        (!fromdate || invoice.InvoiceDate.slice(0, 8) >= fromdate.slice(0, 8)) &&
        (!todate || invoice.InvoiceDate.slice(0, 8) <= todate.slice(0, 8));
      return {
        success: true,
        data: requests.filter(isAsked).map(({ invoice, ...request }) => ({
          ...invoice,
          ...request,
          ReturnRequestDate: invoice.InvoiceDate,
          ReturnRequestTotalVal: linesOf(lines, invoice).reduce(
            (sum, line) => sum + line.InvoiceItemTotalVal,
            0,
          ),
        })),
      };
    },

    GetReturnRequestForReturnDetails: async ({ invoiceid }, owner) => {
      const { data, requests } = await waiting(owner);
      // The field is called `invoiceid`, but it is matched with the number of the request. It
      // arrives as text, hence the `String`.
      const request = requests.find(({ ReturnRequestID }) => String(ReturnRequestID) === invoiceid);
      if (!request) return { success: false, messageCode: 'NoResult' };
      return {
        success: true,
        data: linesOf(tableOf<EarlierLine>(data, 'bfrdInvoiceDetailHistory'), request.invoice),
      };
    },

    RejectReturnRequest: async ({ returnrequestid }, owner) => {
      const { requests } = await waiting(owner);
      const request = requests.find(({ ReturnRequestID }) => String(ReturnRequestID) === returnrequestid);
      if (!request) return { success: false, messageCode: 'NoResult' };
      // A table is written as its column names in `f` and its rows in `d`, here a single row with
      // a single column.
      const refused = { f: ['ReturnRequestNumber'], d: [[request.ReturnRequestNumber]] };
      // The refusal is stored under a fresh id before `changed` is called, so whoever reacts to
      // that call can already find it.
      await (await records).take(owner.id, crypto.randomUUID(), { [REFUSED]: refused });
      changed();
      return { success: true };
    },
  };
});
