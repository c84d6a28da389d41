/** What the tax authority asks for, and the invoices that it has not yet taken. */
import { bit, dateTime, guid, int, type Row, table, text } from './table.ts';

export const bfrdZatcaSetting = table('bfrdZatcaSetting', {
  ZatcaGatewayUrl: text.null,
  ZatcaStartDate: dateTime.null,
  /** Which authority clears the invoices. */
  ZatcaIntegrationModeID: int.null,
  /** 2: invoices are not made for the authority. */
  ZatcaGenerateModeID: int.null,
  /** So many decimals may a price have; -1 without a limit. */
  ZatcaMaxPriceFraction: int.null,
  /** 1: prices may have any decimals; 2: those of all units are looked at, 3: those of the units on invoices. */
  ZatcaPriceRoundModeID: int.null,
  /** What rejected invoices mean for the end of the day: 0 nothing, 2 an approval, else it is not possible. */
  ZatcaEODValidationModeID: int.null,
  /** The same for delivery notes that are not invoiced: 2 it is not possible, 3 an approval. */
  ZatcaEODDeliveryNoteClearModeID: int.null,
  // Compressed and written as Base64.
  InvoiceXmlTemplate: text.null,
  ZatcaUblRule: text.null,
  ZatcaKsaRule: text.null,
});
export type ZatcaSetting = Row<typeof bfrdZatcaSetting>;

const zatcaVoucher = {
  VoucherGuid: guid.null,
  VoucherType: int,
  VoucherNumber: text,
  CustomerID: int,
  IsCompleted: bit,
};

export const bfrdZatcaVoucher = table('bfrdZatcaVoucher', zatcaVoucher);
export const bfruZatcaVoucher = table('bfruZatcaVoucher', zatcaVoucher, ['VoucherType', 'VoucherNumber']);
export type ZatcaVoucher = Row<typeof bfruZatcaVoucher>;
