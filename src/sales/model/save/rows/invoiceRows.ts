/** An invoice, also of deliveries and giveaways, with what it takes of its customer's discount balance. */
import type { NumberedVoucher } from '../../../../core/numbering/numbering.ts';
import { takenOfBalance } from '../../entries/discountRules.ts';
import type { Voucher } from '../../Voucher.ts';
import { isPaidLater } from '../../voucherPayment.ts';
import type { RowsOf } from '../draft.ts';
import type { Stamp } from '../stamp.ts';
import { headerRow, lineRows } from './documentRows.ts';

/**
 * Builds the rows that save an invoice: header, details, batches and, where the voucher draws on
 * the customer's discount balance, one transaction for that. Without an invoice number in the
 * stamp it gives undefined and nothing is built. The same number keys the details and batches and
 * is handed to discountTaken, so that the transaction points at the invoice it belongs to.
 */
export const invoiceRows: RowsOf = (voucher, stamp) => {
  const vou = stamp.numbers.invoice;
  if (!vou) return undefined;
  const key = { InvoiceType: vou.VouTypeID, InvoiceNumber: vou.VouNumber };
  // Each line is worked out once and yields both its rows and its batches, which are split into
  // their two tables below.
  const lines = voucher.filled
    .filter((line) => line.InvoiceTotalQty > 0)
    .map((line) => lineRows({ voucher, part: 'Invoice', line, stamp }));
  const { InvoiceRefNumber, selectedPOSCustomerDetail, ShippingAddressID } = voucher.header;
  return {
    bfruInvoiceHeader: [
      {
        ...headerRow(voucher, 'Invoice', stamp),
        InvoiceRefNumber,
        ShippingAddressID,
        IsDeliveryNote: stamp.isDeliveryNote ? 1 : 0,
        InvoiceIsUnpaid: isPaidLater(voucher) ? 1 : 0,
        IsNetPrice: 1,
        OrderType: voucher.delivery?.order.OrderType ?? null,
        OrderNumber: voucher.delivery?.order.OrderNumber ?? null,
        POSCustomerID: selectedPOSCustomerDetail?.POSCustomerID ?? null,
      },
    ],
    bfruInvoiceDetail: lines.flatMap(({ rows }) => rows).map((row) => ({ ...key, ...row })),
    bfruInvoiceBatchDetail: lines.flatMap(({ batches }) => batches).map((row) => ({ ...key, ...row })),
    bfruCustomerDiscountTransaction: discountTaken(voucher, stamp, vou),
  };
};

/**
 * Gives an array in either case, so that the caller can place it in its table without a check: one
 * row, or none.
 */
function discountTaken(
  voucher: Voucher,
  { date, fiscDate, madeBy }: Stamp,
  invoice: NumberedVoucher,
): object[] {
  const DiscountVal = takenOfBalance(voucher);
  // Only exactly 0 leaves the row out; a negative value would still be written.
  if (DiscountVal === 0) return [];
  return [
    {
      CustomerID: voucher.terms.CustomerID,
      DocumentTypeID: invoice.VouTypeID,
      DocumentNumber: invoice.VouNumber,
      DiscountVal,
      DiscountTransactionDate: date,
      DiscountTransactionFiscDate: fiscDate,
      HHUserID: madeBy.HHUserID,
      _IsCounted: 0,
    },
  ];
}
