import { takenOfBalance } from '../../entries/discountCeilings.ts';
import { isPaidLater } from '../../voucherPayment.ts';
import type { RowsOf } from '../draft.ts';
import { headerRow } from '../headerRow.ts';
import { lineRows } from '../lineRows.ts';

/** The invoice part of a voucher, also of deliveries and giveaways. */

export const invoiceRows: RowsOf = (voucher, stamp) => {
  const vou = stamp.numbers.invoice;
  if (!vou) return undefined;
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

/** What an invoice takes of its customer's discount balance: the company hears of it with the invoice. */

export const discountRows: RowsOf = (voucher, { date, fiscDate, madeBy, numbers: { invoice } }) => {
  const DiscountVal = takenOfBalance(voucher);
  if (!invoice || DiscountVal === 0) return undefined;
  return {
    bfruCustomerDiscountTransaction: [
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
    ],
  };
};
