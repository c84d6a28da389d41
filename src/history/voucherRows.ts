/** Headers of all sales documents are built alike: their columns begin with what the document is. */
export const voucherRows = (table: string, prefix: string, more: string): string => `
  SELECT ${prefix}Type AS VoucherType, ${prefix}Number AS VoucherNumber, ${prefix}Serial AS VoucherSerial, ${prefix}Barcode AS VoucherBarcode,
    ${prefix}Date AS VoucherDate, ${prefix}StatusID AS StatusID, _IsUploaded, CustomerID AS PartyID, ${prefix}TotalVal AS VoucherValue,
    LineOfBusinessID, ${more}
  FROM ${table}`;
