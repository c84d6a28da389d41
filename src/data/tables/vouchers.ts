/** The numbering records: one for each kind of voucher that the salesman may make. */
import { bit, inLanguages, int, type Row, table, text } from './table.ts';

const numbering = {
  VouTypeID: int,
  VouTypeCode: text,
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
