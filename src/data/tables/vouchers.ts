/** The numbering records: one for each kind of voucher that the salesman may make. */
import { bit, type Column, inLanguages, int, type Row, table, text } from './table.ts';

/** The kinds of documents by the codes of their numbers: at the customer's, of money, of stock, in the shop, and others. */
// biome-ignore format: a line for each of these
export type VoucherCode =
  | 'CASHINV' | 'CREDITINV' | 'FREEINV' | 'DELIVERYNOTE' | 'RETURN' | 'RETRNREQST' | 'ORDER' | 'FREEORDER' | 'GIFTORDER' | 'PRICEQUOTATION' | 'CUSSTOCKREQ' | 'PROOFOFDLVRY' | 'COUPONREDEEM' | 'WATERDELIVERY'
  | 'RECEIPT' | 'ADVANCENOTE' | 'CREDITNOTE' | 'DISCOUNTCN' | 'CREDITNOTEREQ' | 'CASHTRANSFER' | 'WORKINGDAY'
  | 'LOADORDER' | 'UNLOADORDER' | 'STOCKIOLOAD' | 'STOCKIOUNLOAD' | 'STOCKREQUEST' | 'STOCKUNLOADRQST' | 'UNLOADREQUEST' | 'STOCKTAKING' | 'STOCKADJUSTMENT' | 'STOREADJUSTMENT' | 'STOCKTRANSFER' | 'ITEMEXCHANGE'
  | 'DISTRIBUTION' | 'SALESOUTCHK' | 'PRICING' | 'LOCATIONTRACK' | 'EXPIRYDAMAGE' | 'SHELVING' | 'FIXTURECHECK' | 'FIXTUREREQ' | 'MARKETSURVEY' | 'COMPSURVEY' | 'MERCHIMAGE' | 'RETURNTOVENDOR'
  | 'FREDEEM' | 'FUNLOAD' | 'LOGSERIAL' | 'ACREASON';

const numbering = {
  VouTypeID: int,
  VouTypeCode: text as Column<VoucherCode>,
  ...inLanguages('VouTypeName'),
  /** What the document is called as long as it is not saved. */
  ...inLanguages('VouTypeDraft'),
  VouPrefix: text.null,
  /** The next serial to give out. */
  CurrentSerial: int,
  VouTypeBarcodeID: int,
  UseDigitalSignature: bit.null,
};

export const bfrdOwnerVou = table('bfrdOwnerVou', numbering);
export type OwnerVou = Row<typeof bfrdOwnerVou>;

/** The numbering records of each line of business that has series of its own. */
export const bfrdOwnerLOBVou = table('bfrdOwnerLOBVou', { LOBID: int, ...numbering });
export type OwnerLOBVou = Row<typeof bfrdOwnerLOBVou>;
