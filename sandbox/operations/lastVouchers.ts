/** The last vouchers of a customer, whole: the figures of the header stand in each row, beside those of a line. */
import { sumOf } from '../../src/base/arrays.ts';
import { round } from '../../src/core/utils/numbers.ts';
import type { Customer } from '../../src/data/tables/customers.ts';
import type { Item } from '../../src/data/tables/items.ts';
import { type CompanyData, tableOf } from '../data.ts';
import { type DocumentKind, rememberedDocuments } from '../demo/customerHistory.ts';
import { daysFrom } from '../demo/days.ts';
import { voucherKinds } from '../demo/vouchers.ts';
import { FIRST_ID } from '../effects/earlierInvoices.ts';
import { type Operation, operations } from '../operation.ts';
import type { Uploaded } from '../records.ts';

/**
 * Returns one voucher of an invoice, return, order or collection, looking first among the owner's
 * kept records and then among the remembered demo documents. One function serves the four kinds:
 * KINDS tells it which field holds the id and which prefix the table and column names carry. In
 * both cases the voucher's own figures are spread last into each row, so they win over those of
 * the line and the item.
 */
type Row = Record<string, unknown>;

/** How each kind is asked for, and what the columns of its tables begin with. */
const KINDS = {
  Invoice: { field: 'invoiceid', start: 'Invoice', type: 4 },
  Return: { field: 'returnid', start: 'Return', type: 10 },
  Order: { field: 'orderid', start: 'Order', type: 1 },
  Collection: { field: 'recieptid', start: 'Receipt', type: 3 },
} as const;
type Kind = keyof typeof KINDS & DocumentKind;

export default operations(({ masterData, now, records }) => {
  /** What is to be shown of a voucher beside its own columns. */
  const namesFor = (data: CompanyData, CustomerID: unknown, type: unknown): Row => {
    // A customer or kind that is not found leaves its names undefined and does not fail. The type
    // is made a number since it may come from a kept row as text.
    const customer = tableOf<Customer>(data, 'bfrdCustomer').find((one) => one.CustomerID === CustomerID);
    const kind = voucherKinds.find(({ VouTypeID }) => VouTypeID === Number(type));
    const { VouTypeCode, VouTypeNameLan1, VouTypeNameLan2, VouTypeNameLan3 } = kind ?? {};
    return {
      CustomerDescLan1: customer?.CustomerDescLan1,
      CustomerDescLan2: customer?.CustomerDescLan2,
      CustomerDescLan3: customer?.CustomerDescLan3,
      VouTypeCode,
      VouTypeNameLan1,
      VouTypeNameLan2,
      VouTypeNameLan3,
    };
  };

  const whole =
    (kind: Kind): Operation =>
    async (fields, owner) => {
      const { field, start, type } = KINDS[kind];
      const id = Number(fields[field]);
      const [data, known] = [await masterData(owner), await records];
      const item = (ItemID: unknown) =>
        tableOf<Item>(data, 'bfrdItem').find((one) => one.ItemID === Number(ItemID));
      // The id of a kept voucher is its place among the owner's headers plus FIRST_ID, so FIRST_ID
      // + 2 is the third one. This holds only while the order of those rows stays the same. A
      // lower id or one that is no number hits no row and goes on to the remembered documents.
      const header = known.rows(`bfru${start}Header`, owner.id)[id - FIRST_ID];
      if (header) {
        // Type and number together tie a line to its header. Receipt invoices are matched by the
        // same two columns.
        const isOf = (row: Uploaded): boolean =>
          row[`${start}Type`] === header[`${start}Type`] &&
          row[`${start}Number`] === header[`${start}Number`];
        const shown = {
          ...header,
          [`${start}ID`]: id,
          ...namesFor(data, header.CustomerID, header[`${start}Type`]),
        };
        const lines = known.rows(`bfru${start}Detail`, owner.id).filter(isOf);
        // A line without an ItemID finds no item, and spreading undefined adds nothing.
        return {
          success: true,
          data: lines.map((line) => ({ ...item(line.ItemID), ...line, ...shown })),
          data1: kind === 'Collection' ? known.rows('bfruReceiptInvoice', owner.id).filter(isOf) : [],
        };
      }

      const remembered = rememberedDocuments(daysFrom(now())).find(
        (one) => one.kind === kind && one.id === id,
      );
      // An unknown id is a success with empty lists, not an error.
      if (!remembered) return { success: true, data: [], data1: [] };
      const { CustomerID, date, invoice, lines, number, value } = remembered;
      const shown = {
        CustomerID,
        [`${start}ID`]: id,
        [`${start}Type`]: type,
        [`${start}Number`]: number,
        [`${start}Date`]: date,
        [`${start}TotalVal`]: value,
        ...namesFor(data, CustomerID, type),
      };
      // A remembered collection has a single payment of its full value, and the same value stands
      // as paid on its one invoice.
      if (kind === 'Collection') {
        const payment = {
          PaymentType: 1,
          PaymentNumber: '1',
          PaymentVal: value,
          CurrencyID: 1,
          CurrConvRate: 1,
        };
        const paid = { InvoicePaidVal: value, InvoiceTotalPaidVal: value, ReceiptPaymentVal: value };
        return { success: true, data: [{ ...payment, ...shown }], data1: [{ ...invoice, ...paid }] };
      }
      // Adding decimals can leave a tail, as 0.1 + 0.2 gives 0.30000000000000004; rounding to two
      // places makes it 0.3.
      const sum = (column: 'InvoiceItemQtyPriceVal' | 'InvoiceItemTaxVal'): number =>
        round(
          sumOf(lines, (line) => line[column]),
          2,
        );
      const totals = {
        [`${start}QtyPriceVal`]: sum('InvoiceItemQtyPriceVal'),
        [`${start}TaxVal`]: sum('InvoiceItemTaxVal'),
        [`${start}TotalDiscountVal`]: 0,
        [`${start}StampVal`]: 0,
        ...(kind === 'Return' && { ReturnInvoiceNumber: invoice.InvoiceNumber }),
      };
      // Only a leading Invoice that is followed by Item is replaced: for a return,
      // InvoiceItemTaxVal becomes ReturnItemTaxVal, while ItemID keeps its name.
      return {
        success: true,
        data: lines.map((line) => ({
          ...item(line.ItemID),
          // A line tells the same in all kinds of documents, under the name of its own.
          ...Object.fromEntries(
            Object.entries(line).map(([name, told]) => [name.replace(/^Invoice(?=Item)/, start), told]),
          ),
          ...totals,
          ...shown,
        })),
        data1: [],
      };
    };

  return {
    GetInvoiceDetails: whole('Invoice'),
    GetReturnDetails: whole('Return'),
    GetOrderDetails: whole('Order'),
    GetRecieptDetails: whole('Collection'),
  };
});
