/** A promotion may give its discount as a credit note: the customer pays the whole invoice, and has the note besides. */
import { line as lineColumns, totals as totalColumns } from '../../../../data/tables/documents.ts';
import type { Line } from '../../lines.ts';
import { prefixed } from '../lineRows.ts';
import type { RowsOf } from '../rows.ts';

const noneOf = (columns: object): Record<string, number> =>
  Object.fromEntries(Object.keys(columns).map((column) => [column, 0]));

const discountNote: RowsOf = (voucher, stamp) => {
  const { discountNote: vou, invoice } = stamp.numbers;
  if (!vou || !invoice) return undefined;
  const { header, terms, totals } = voucher;
  const key = { ReturnType: vou.VouTypeID, ReturnNumber: vou.VouNumber };
  const made = { Date: stamp.date, FiscDate: stamp.fiscDate };
  const rowOf = (line: Line) => {
    const { CNDiscount, CNDiscountTax, ItemTaxPer } = line.Invoice;
    return {
      ...key,
      ...{ InvoiceID: null, InvoiceType: invoice.VouTypeID, InvoiceNumber: invoice.VouNumber },
      InvoiceDate: stamp.date,
      YearID: stamp.madeBy.YearID,
      ItemID: line.ItemID,
      ItemUnitListID: line.ItemUnitListID,
      ItemStatusID: 0,
      ItemBatch: stamp.noBatch,
      ItemNote: null,
      ClassID: line.selling?.ClassID ?? null,
      ItemTaxExciseUnitID: line.ItemTaxExciseUnitID,
      ItemTaxExciseVal: line.ItemTaxExciseVal,
      ItemTaxExcisePer: line.ItemTaxExcisePer,
      // No goods come back with it.
      ...prefixed('Return', {
        ...noneOf(lineColumns),
        ItemQtyPriceVal: CNDiscount,
        ItemTaxPer,
        ItemTaxVal: CNDiscountTax,
        ItemTotalVal: terms.toMoney(CNDiscount + CNDiscountTax),
        ...made,
      }),
      IncludedInReturnLimitValidation: 0,
      ReturnProductionDate: null,
    };
  };
  return {
    bfruReturnHeader: [
      {
        ...stamp.madeBy,
        ...key,
        CustomerID: terms.CustomerID,
        DigitalSignature: null,
        DigitalSignatureCode: null,
        LineOfBusinessID: header.LOBID,
        ...prefixed('Return', {
          ...noneOf(totalColumns),
          Serial: vou.CurrentSerial,
          Barcode: vou.VouBarcode,
          StatusID: 'A',
          ...made,
          Note: null,
          QtyPriceVal: totals.InvoiceCNDiscount,
          TaxVal: totals.InvoiceCNDiscountTax,
          TotalVal: terms.toMoney(totals.InvoiceCNDiscount + totals.InvoiceCNDiscountTax),
        }),
        IsDeliveryNote: stamp.isDeliveryNote ? 1 : 0,
        ReturnInvoiceType: invoice.VouTypeID,
        ReturnInvoiceNumber: invoice.VouNumber,
        ReturnInvoiceID: null,
        ReturnInvoiceGuid: null,
        ReturnInvoiceTotalVal: totals.InvoiceItemTotalVal,
        _InvoiceType: invoice.VouTypeID,
        _InvoiceNumber: invoice.VouNumber,
        DocumentType: null,
        DocumentNumber: null,
      },
    ],
    bfruReturnDetail: voucher.filled.filter(({ Invoice }) => Invoice.CNDiscount > 0).map(rowOf),
  };
};
export default discountNote;
