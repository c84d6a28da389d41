/** Pictures that the salesman has taken of what a voucher is about, such as damaged goods. */
import type { Transaction } from '../../../../data/database/Transaction.ts';
import { sql } from '../../../../data/sql.ts';
import type { VoucherPictureData } from '../../../../data/tables/visits.ts';
import { pictureRows as rowsOf, type VoucherPicture } from '../../../../documents/pictures.ts';
import type { RowsOf } from '../draft.ts';
import { documentOf } from '../voucherDocuments.ts';

const PICTURES = sql<VoucherPictureData, [type: number, number: string]>`
  SELECT * FROM bfruVoucherPicturesData WHERE VoucherTypeID = ? AND VoucherNumber = ? ORDER BY Id`;

/** Those of a saved document. */
export const readPictures = async (
  tx: Transaction,
  type: number,
  number: string,
): Promise<VoucherPicture[]> => (await tx.getData(PICTURES, type, number)).map(pictureOf);

export const pictureOf = (picture: VoucherPictureData): VoucherPicture => ({
  PictureID: picture.PictureID,
  PictureTakeTime: picture.PictureTakeTime,
  PictureNotes: picture.PictureNotes,
  PictureRankID: picture.PictureRankID,
  IsSelected: 0,
  _IsAttachment: picture.IsAttachment,
  ...(picture.FileName && { fileName: picture.FileName }),
});

export const pictureRows: RowsOf = ({ header, kind, terms }, { madeBy, numbers }) => {
  const [part] = kind.parts;
  const vou = part && part !== 'Distribution' ? numbers[documentOf[part]] : undefined;
  if (!vou || header.pictures.length === 0) return undefined;
  const by = { HHUserID: madeBy.HHUserID, CustomerID: terms.CustomerID };
  return { bfruVoucherPicturesData: rowsOf(vou, by, header.pictures) };
};
