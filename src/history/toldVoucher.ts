/** Vouchers that this device does not have, as the company tells them. Nobody changes them here. */
import type { App } from '../app.ts';
import { toTolkaDate, toTolkaString } from '../base/dates.ts';
import { namesFrom } from '../base/names.ts';
import { sql } from '../data/sql.ts';
import type { PaymentType } from '../data/tables/payments.ts';
import type { Read } from '../documents/saved/SavedViewerController.ts';
import type { PrintRow } from '../printing/printData.ts';
import type { PrintRecord } from '../printing/printedDocument.ts';

// The last ones of a customer, which home has asked for ----------------------------------------------------------------

interface Told {
  /** What its columns begin with in the company's tables, and on its paper. */
  start: 'Invoice' | 'Return' | 'Order';
  word: 'Invoice' | 'Return' | 'OrderTaking';
  /** The lists of its paper. */
  lists: readonly [header: string, lines: string];
  header: PrintRow;
  lines: readonly PrintRow[];
}

const toldDocument = (start: string, header: PrintRow, first: PrintRow | undefined): Read['document'] =>
  ({
    VoucherCode: String(header.VouTypeCode),
    VoucherType: Number(header[`${start}Type`]) || 0,
    VoucherNumber: String(header[`${start}Number`]),
    // The lines say it to the minute.
    VoucherDate: String(first?.[`${start}Date`] ?? ''),
    VoucherValue: Number(header[`${start}TotalVal`]),
    StatusID: 'A',
    _IsUploaded: 1,
    PartyID: header.CustomerID,
    CustomerID: header.CustomerID,
    ...namesFrom(header, 'VouTypeName'),
    ...namesFrom(header, 'CustomerDesc', 'PartyDesc'),
  }) as Read['document'];

/** The same in the words of its paper, which the viewer reads. It is not printed here. */
export function toldVoucher({ header, lines, lists, start, word }: Told): Read {
  const [headerList, lineList] = lists;
  const paper = {
    [headerList]: [
      {
        ...header,
        InvoiceRefNumber: header.ReturnInvoiceNumber,
        [`${word}TotalValueWithoutBonus`]: header[`${start}QtyPriceVal`],
        [`${word}TotalDiscount`]: header[`${start}TotalDiscountVal`],
        [`${word}TotalTax`]: header[`${start}TaxVal`],
        [`${word}NetValue`]: header[`${start}TotalVal`],
      },
    ],
    [lineList]: lines.map((line) => ({
      ...line,
      ItemSoldQty: line[`${start}ItemQty`],
      ItemBonus: line[`${start}ItemBonusTotalQty`],
      ItemSmartSoldQTY: line[`${start}ItemCWQty`],
      ItemSmartBonus: line[`${start}ItemBonusTotalCWQty`],
      ItemPrice: line[`${start}ItemPrice`],
      ItemNetDiscount: line[`${start}ItemTotalDiscountVal`] ?? 0,
      ItemNetTax: line[`${start}ItemTaxVal`],
      ItemNetValue: line[`${start}ItemTotalVal`],
    })),
  };
  return { document: toldDocument(start, header, lines[0]), paper, isTold: true };
}

const WAYS = sql<PaymentType>`SELECT * FROM bfrdPaymentType`;

/** A receipt, by what was paid and for which invoices. */
export async function toldReceipt(
  { data }: App,
  header: PrintRow,
  payments: readonly PrintRow[],
  invoices: readonly PrintRow[],
): Promise<Read> {
  const ways = await data.transaction((tx) => tx.getHash('PaymentType', WAYS));
  const { ReceiptTotalAllowance, ReceiptTotalVal } = header;
  const paper = {
    ReceiptHeader: [{ ...header, ReceiptTotalValue: ReceiptTotalVal, TotalAllowance: ReceiptTotalAllowance }],
    ReceiptDetail: payments.map((row) => ({
      ...ways.get(row.PaymentType as number),
      ...row,
      CheckNumber: row.PaymentNumber,
      CheckValue: row.PaymentVal,
      CheckDate: toTolkaDate(row.CheckDueDate as string | null),
    })),
    ReceiptInvoice: invoices.map((row) => ({
      ...row,
      InvoiceDate: toTolkaDate(row.InvoiceDate as string | null),
    })),
  };
  return { document: toldDocument('Receipt', header, payments[0]), paper, isTold: true };
}

// Whole ones, with all that their papers say ---------------------------------------------------------------------------

/** `record.held` is what the company has answered. They are printed like those of the device, as a delivery note where `record` says so. */
export async function heldVoucher(
  app: App,
  word: 'Invoice' | 'Return',
  record: PrintRecord,
): Promise<Read | undefined> {
  const paper = await app.printing.read(record);
  const header = paper?.[`${word}Header`]?.[0] ?? paper?.tblHeader?.[0];
  if (!header) return undefined;
  const sold = word === 'Return' ? paper?.InvoiceHeader?.[0] : undefined;
  const { VoucherCode, VoucherNumber, VoucherType } = record;
  const document = {
    VoucherCode,
    VoucherNumber,
    VoucherType,
    _IsUploaded: 1,
    StatusID: header[`${word}StatusID`] ?? 'A',
    VoucherDate: toTolkaString(toTolkaDate(header[`${word}Date`] as Date) ?? new Date(0)),
    VoucherValue: header[`${word}NetValue`],
    PartyID: header.CustomerID,
    CustomerID: header.CustomerID,
    IsDeliveryNote: header.IsDeliveryNote,
    ...namesFrom(header, `${word}Type`, 'VouTypeName'),
    ...namesFrom(header, 'CustomerName', 'PartyDesc'),
    ZatcaStatusID: record.ZatcaStatusID,
    ZatcaVoucherTypeID: header.BusinessTypeID,
    SalesDirectionID: header.SalesDirectionID,
    ...(sold && {
      InvNumber: sold.InvoiceNumber,
      InvType: sold.InvoiceTypeID,
      InvoiceIsDeliveryNote: sold.IsDeliveryNote,
      InvoiceZatcaStatusID: sold.ZatcaStatusID,
      InvoiceZatcaVoucherTypeID: sold.BusinessTypeID,
    }),
  } as Read['document'];
  return { document, paper, held: record.held, isNote: record.IsDeliveryNote === 1 };
}
