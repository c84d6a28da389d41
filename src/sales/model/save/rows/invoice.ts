/** The invoice part of a voucher, also of deliveries and giveaways. */
import { isPaidLater } from '../../voucherPayment.ts';
import { headerRow } from '../headerRow.ts';
import { lineRows } from '../lineRows.ts';
import type { RowsOf } from '../rows.ts';

/**
 * Turns the invoice part of a voucher into one header row with its detail and batch rows, or gives
 * undefined when the stamp holds no invoice number. That number becomes the key that ties details
 * and batches to their invoice, and lineRows yields both kinds of row for each line with an
 * invoiced quantity above 0.
 */
const invoiceRows: RowsOf = (voucher, stamp) => {
  const vou = stamp.numbers.invoice;
  if (!vou) return undefined;
  // Spread before each row further down, so a column of the same name in the row would win over
  // the key.
  const key = { InvoiceType: vou.VouTypeID, InvoiceNumber: vou.VouNumber };
  const lines = voucher.filled
    .filter((line) => line.InvoiceTotalQty > 0)
    .map((line) => lineRows({ voucher, part: 'Invoice', line, stamp }));
  const { InvoiceRefNumber, selectedPOSCustomerDetail, ShippingAddressID } = voucher.header;
  return {
    bfruInvoiceHeader: [
      {
        ...headerRow(voucher, 'Invoice', 'invoice', stamp),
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
  };
};
export default invoiceRows;
