/** What the tax authority asks for, and the invoices that are made for it. */
import { bit, dateTime, decimal, guid, index, int, type Row, sealed, table, text } from './table.ts';

export const bfrdZatcaSetting = table('bfrdZatcaSetting', {
  ZatcaGatewayUrl: text.null,
  /** In seconds. */
  ZatcaVerificationTimeout: int.null,
  ZatcaStartDate: dateTime.null,
  /** 1: the device numbers and signs, 2: a gateway does, 3: the system of Jordan. */
  ZatcaIntegrationModeID: int.null,
  /** 2: what businesses buy is delivered first, and invoiced later. */
  ZatcaGenerateModeID: int.null,
  /** 2: salesmen have the company invoice what they have delivered; else it does so by itself. */
  ZatcaDNConvertingModeID: int.null,
  /** 2: simplified invoices are sent at once too. */
  ZatcaB2CDirectClearanceModeID: int.null,
  /** 2: salesmen are told of simplified invoices, which go out later. */
  ZatcaShowMessageWhenIssuingB2CVouchersID: int.null,
  /** 2: the company has a voucher before the authority does. */
  ZatcaUploadMobileVouchersBeforeSendingModeID: int.null,
  /** What follows a rejection: 2 the voucher is cancelled, 3 the salesman decides. */
  ZatcaRejectedVoucherCancellationModeID: int.null,
  /** 1: nothing is cancelled by itself that holds goods in both directions. */
  ZatcaRejectedMobileReturnsCancellationModeID: int.null,
  /** 1: each invoice is looked at by the gateway before it is saved. */
  ApplyZatcaValidation: bit.null,
  /** From this total on a customer who has proved who he is counts as a business. */
  CrnInvoiceAmount: decimal.null,
  /** How many decimals a price may have; -1 without a limit. */
  ZatcaMaxPriceFraction: int.null,
  /** 1: prices may have any decimals; 2: those of all units are looked at, 3: those of the units on invoices. */
  ZatcaPriceRoundModeID: int.null,
  /** What rejected invoices mean for the end of the day: 0 nothing, 2 an approval, else it is not possible. */
  ZatcaEODValidationModeID: int.null,
  /** Whether the day can be closed with delivery notes that are not invoiced: 2 it is not possible, 3 an approval. */
  ZatcaEODDeliveryNoteClearModeID: int.null,
  // Compressed and written as Base64.
  InvoiceXmlTemplate: text.null,
  ZatcaUblRule: text.null,
  ZatcaKsaRule: text.null,
});
export type ZatcaSetting = Row<typeof bfrdZatcaSetting>;

const zatcaVoucher = {
  VoucherGuid: guid.null,
  VoucherNumber: text,
  VoucherType: int,
  CustomerID: int,
  CertificateID: int.null,
  VoucherDate: dateTime.null,
  /** Rises by one from invoice to invoice of a certificate, and each carries the hash of the one before it. */
  VoucherCounter: int.null,
  VoucherHash: text.null,
  /** The document as it was sent or came back, and as it was made here. */
  VoucherXml: text.null,
  PreVoucherXml: text.null,
  VoucherQrCode: text.null,
  /** 1 waits to be sent, 2 cleared or reported, 3 rejected, 5 is still to be completed. */
  ZatcaStatusID: int.null,
  /** 1 a tax invoice, 2 a simplified one. */
  ZatcaVoucherTypeID: int.null,
  /** 1: cleared, or cancelled at the company. */
  IsCompleted: bit,
  /** What it says, compressed. */
  VoucherPrintData: text.null,
  VoucherLineOfBusinessID: int.null,
  ZatcaErrorCode: text.null,
  ZatcaErrorMessage: text.null,
  CreationDate: dateTime.null,
  ZatcaLastUpdateDate: dateTime.null,
  LastUpdateDate: dateTime.null,
};

export const bfrdZatcaVoucher = table('bfrdZatcaVoucher', zatcaVoucher);
export const bfruZatcaVoucher = table(
  'bfruZatcaVoucher',
  {
    ...zatcaVoucher,
    /** 1: the authority has rejected it, and nothing has followed from that yet. */
    _IsUnheard: bit.null,
    /** What the authority has said through a gateway that signs, compressed: there the company has no use for it. */
    _Remarks: text.null,
  },
  ['VoucherType', 'VoucherNumber', 'VoucherGuid'],
  { document: ['VoucherType', 'VoucherNumber'] },
);
export type ZatcaVoucher = Row<typeof bfruZatcaVoucher>;

export const indexes = [index(bfruZatcaVoucher, 'VoucherNumber')];

/** What names one record in a change. One that the company has sent without a guid is the only one of its voucher. */
export const keyOfEInvoice = ({
  VoucherGuid,
  VoucherNumber,
  VoucherType,
}: Pick<ZatcaVoucher, 'VoucherGuid' | 'VoucherNumber' | 'VoucherType'>): Record<string, string | number> =>
  VoucherGuid ? { VoucherGuid } : { VoucherType, VoucherNumber };

/**
 * A voucher has several e-invoices when a rejected one was issued again: the newest holds. Whoever joins them to vouchers, under the name
 * `of`, has this as a further condition.
 */
export const isNewestEInvoice = (of: string): string => `NOT EXISTS (
  SELECT 1 FROM bfruZatcaVoucher newer
  WHERE newer.VoucherNumber = ${of}.VoucherNumber AND newer.VoucherType = ${of}.VoucherType
    AND (coalesce(newer.CreationDate, ''), newer.Id) > (coalesce(${of}.CreationDate, ''), ${of}.Id))`;

/** The certificates with which the device signs. */
export const bfrdCertificate = table('bfrdCertificate', {
  CertificateID: int,
  CertificateLan1: text.null,
  /** What the device was registered with, and what it has asked for. */
  CertificateCsrJson: text.null,
  CertificateCsr: text.null,
  CertificateCreationDate: dateTime.null,
  CertificateFile: text,
  IssuerName: text,
  SerialNumber: text,
  /** The signature of the authority that has issued it. */
  Signature: text,
  PublicKey: text,
  PrivateKey: sealed,
  /** The key that signs. */
  PrivateKeyDigest: sealed,
});
export type Certificate = Row<typeof bfrdCertificate>;
