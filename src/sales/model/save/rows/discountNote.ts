/** The credit note beside an invoice is a return without goods. */
import { sumOf } from '../../../../base/arrays.ts';
import { line as lineColumns, totals as totalColumns } from '../../../../data/tables/documents.ts';
import { type CreditedLine, creditNoteOf } from '../creditNote.ts';
import { prefixed } from '../lineRows.ts';
import type { RowsOf } from '../rows.ts';

/**
 * Zeros for all columns of a table, as a base that the values spread after it replace. Placed
 * last, it would wipe them out.
 */
const noneOf = (columns: object): Record<string, number> =>
  Object.fromEntries(Object.keys(columns).map((column) => [column, 0]));

/**
 * Turns the note into one return header and a detail row for each credited line. Both carry the
 * same `key`, which is what holds them together in the tables.
 */
const discountNote: RowsOf = (voucher, stamp) => {
  const { discountNote: vou, invoice: own } = stamp.numbers;
  const note = creditNoteOf(voucher, stamp);
  // The header names the invoice of the same save in `_InvoiceType` and `_InvoiceNumber`, so
  // without that invoice there are no rows.
  if (!vou || !own || !note) return undefined;
  const { header, terms } = voucher;
  const { invoice } = note;
  const key = { ReturnType: vou.VouTypeID, ReturnNumber: vou.VouNumber };
  // These names lack their beginning because they go through `prefixed` together with the other
  // columns, in the header and in the rows alike.
  const made = { Date: stamp.date, FiscDate: stamp.fiscDate };
  // The header is added up from the same lines that become the rows, so the two agree up to the
  // rounding of `toMoney`.
  const sum = (field: keyof CreditedLine): number => terms.toMoney(sumOf(note.lines, (line) => line[field]));
  const rowOf = (line: CreditedLine) => {
    const item = voucher.line(line.ItemID);
    // An item that is not on the voucher may still be known from the taxes of the e-invoice; if it
    // is in neither, the unit falls back to 0 and the class to null.
    const known = item ?? stamp.eInvoice?.taxes.get(line.ItemID);
    return {
      ...key,
      ...{ InvoiceID: null, InvoiceType: invoice.type ?? 0, InvoiceNumber: invoice.number },
      InvoiceDate: invoice.date,
      YearID: stamp.madeBy.YearID,
      ItemID: line.ItemID,
      ItemUnitListID: known?.ItemUnitListID ?? 0,
      ItemStatusID: 0,
      ItemBatch: stamp.noBatch,
      ItemNote: null,
      ClassID: item?.selling?.ClassID ?? null,
      ItemTaxExciseUnitID: known?.ItemTaxExciseUnitID ?? null,
      ItemTaxExciseVal: known?.ItemTaxExciseVal ?? 0,
      ItemTaxExcisePer: known?.ItemTaxExcisePer ?? 0,
      // No goods come back with it.
      ...prefixed('Return', {
        ...noneOf(lineColumns),
        ItemQtyPriceVal: line.QtyPriceVal,
        ItemTotalDiscountVal: line.DiscountVal,
        ItemTaxPer: line.ItemTaxPer,
        ItemTaxVal: line.TaxVal,
        ItemTotalVal: line.TotalVal,
        ...made,
      }),
      IncludedInReturnLimitValidation: 0,
      ReturnProductionDate: null,
    };
  };
  // `rowsOf` appends these to what other documents put into the same two tables, and adds the
  // customer's signature to the header.
  return {
    bfruReturnHeader: [
      {
        ...stamp.madeBy,
        ...key,
        CustomerID: terms.CustomerID,
        LineOfBusinessID: header.LOBID,
        ...prefixed('Return', {
          ...noneOf(totalColumns),
          Serial: vou.CurrentSerial,
          Barcode: vou.VouBarcode,
          StatusID: 'A',
          ...made,
          Note: null,
          QtyPriceVal: sum('QtyPriceVal'),
          TotalDiscountVal: sum('DiscountVal'),
          TaxVal: sum('TaxVal'),
          TotalVal: sum('TotalVal'),
        }),
        IsDeliveryNote: stamp.isDeliveryNote ? 1 : 0,
        ReturnInvoiceType: invoice.type,
        ReturnInvoiceNumber: invoice.number,
        ReturnInvoiceID: null,
        ReturnInvoiceGuid: null,
        ReturnInvoiceTotalVal: invoice.total,
        _InvoiceType: own.VouTypeID,
        _InvoiceNumber: own.VouNumber,
        DocumentType: null,
        DocumentNumber: null,
      },
    ],
    bfruReturnDetail: note.lines.map(rowOf),
  };
};
/**
 * `rowsOf` finds this function through its glob over `rows/`, by the default export; it is
 * registered nowhere else.
 */
export default discountNote;
