/*
 * Turns something that a customer has waiting into a voucher: a stock request into an invoice, a
 * vendor request into a return, or a quotation into an order. All three sources are read in one
 * transaction before the kind is picked. A voucher that stays empty is not saved. Afterwards the
 * stored rows are checked, so that no request or quotation has been taken in by two valid
 * documents.
 */
import type { DeviceRow } from '../../../src/data/sync/upload/deviceRows.ts';
import {
  fillFromStockRequests,
  fillFromVendorRequests,
  readStockRequests,
  readVendorRequests,
} from '../../../src/sales/model/sources/customerRequests.ts';
import {
  fillFromQuotation,
  getOfflinePriceQuotationDetail,
  getPriceQuotationDataOffline,
  orderedQuotations,
} from '../../../src/sales/model/sources/readQuotations.ts';
import { testVoucher } from '../../../src/sales/model/testVoucher.ts';
import { documentKind } from '../documentKind.ts';
import { saveAgreed } from '../saveAgreed.ts';

/** Whom test vouchers are for. */
const CUSTOMER = 7;
/**
 * Agrees to whatever the filling functions ask, so that they go on without a person.
 */
const settle = async () => true;
const ITEMS = [{ VanQty: 30 }, {}];

/** What customers have asked for, or were offered, is taken in as long as it waits. The note says what it was. */
export default documentKind(
  async (app, random) => {
    const waiting = await app.data.transaction(async (tx) => {
      const ordered = await orderedQuotations(tx, CUSTOMER);
      const quotations = await getPriceQuotationDataOffline(tx, CUSTOMER);
      // Quotations that were ordered before are left out, since taking one in again would fail the
      // check at the end.
      const quotation = random.pick(quotations.filter(({ OrderNumber }) => !ordered.includes(OrderNumber)));
      return {
        stock: random.pick(await readStockRequests(tx, CUSTOMER)),
        vendor: random.pick(await readVendorRequests(tx, CUSTOMER)),
        quotation: quotation && { quotation, ...(await getOfflinePriceQuotationDetail(app, tx, quotation)) },
      };
    });
    const { quotation, stock, vendor } = waiting;
    const kind = random.pick(['I', 'R', 'QTO'] as const);
    const { voucher } = testVoucher(app, ITEMS, { featureCode: kind });
    // The kind is picked without regard to what is waiting. If nothing fits it, no branch applies
    // and the voucher stays empty.
    if (kind === 'I' && stock) {
      await fillFromStockRequests({ app, voucher }, [stock], { settle });
      // The number goes into the note because the check below looks for repeated notes among
      // invoices and returns.
      voucher.change({ Notes: stock.OrderNumber });
    } else if (kind === 'R' && vendor) {
      await fillFromVendorRequests({ app, voucher }, [vendor], { settle });
      voucher.change({ Notes: vendor.ReturnToVendorNumber });
    } else if (kind === 'QTO' && quotation) {
      // Has to come before the filling, which finds the quotation through the voucher.
      voucher.quote(quotation);
      fillFromQuotation(app, voucher);
    }
    return voucher.filled.length > 0 ? saveAgreed(app, voucher) : undefined;
  },
  (rowsOf) => {
    // Rows in another status do not count, so a source may appear again once its earlier document
    // is no longer valid.
    const valid = (table: string, status: string) => rowsOf(table).filter((row) => row[status] === 'A');
    expectOnce(valid('bfruInvoiceHeader', 'InvoiceStatusID'), 'InvoiceNote');
    expectOnce(valid('bfruReturnHeader', 'ReturnStatusID'), 'ReturnNote');
    const orders = valid('bfruOrderHeader', 'OrderStatusID');
    expectOnce(
      // What was earned by paying names the invoice, which may be paid in parts.
      orders.filter(({ OrderType }) => OrderType !== GIFT_ORDER),
      'DocumentNumber',
    );
  },
  // What a quotation had promised belongs to the order that it becomes.
  { changesEarlier: 1 },
);

/**
 * Read only inside the check, which therefore must not run before the whole module has been
 * evaluated.
 */
const GIFT_ORDER = 41;

function expectOnce(rows: readonly DeviceRow[], column: string): void {
  // Documents without a note or number were not taken in from anywhere. Left in, two empty values
  // would look like a repetition.
  const names = rows.map((row) => row[column]).filter(Boolean);
  // Keeps each later occurrence: A, B, A gives A, and the error names it.
  const twice = names.filter((name, index) => names.indexOf(name) !== index);
  if (twice.length > 0) throw new Error(`Taken in twice: ${twice}`);
}
