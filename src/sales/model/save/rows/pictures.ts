/** Pictures that the salesman has taken of what a voucher is about, such as damaged goods. */
import { documentOf } from '../documents.ts';
import type { RowsOf } from '../rows.ts';

/**
 * Writes one row for each picture in the voucher's header, keyed by the document of the first part
 * of the voucher's kind. It gives undefined when there are no pictures, when that part is
 * Distribution, or when its document has no number in the stamp.
 */
const pictureRows: RowsOf = ({ header, kind, terms }, { madeBy, numbers }) => {
  const [part] = kind.parts;
  const vou = part && part !== 'Distribution' ? numbers[documentOf[part]] : undefined;
  if (!vou || header.pictures.length === 0) return undefined;
  return {
    bfruVoucherPicturesData: header.pictures.map((picture) => ({
      VoucherTypeID: vou.VouTypeID,
      VoucherNumber: vou.VouNumber,
      PictureID: picture.PictureID,
      HHUserID: madeBy.HHUserID,
      PictureTakeTime: picture.PictureTakeTime,
      PictureNotes: picture.PictureNotes,
      PictureRankID: picture.PictureRankID,
      CustomerID: terms.CustomerID,
      IsAttachment: picture._IsAttachment,
      FileName: picture.fileName ?? null,
      FilePath: null,
    })),
  };
};
export default pictureRows;
