/** Pictures that the salesman has taken of what a voucher is about, such as damaged goods. */
import { pictureRows as rowsOf } from '../../../../documents/pictures.ts';
import type { RowsOf } from '../draft.ts';
import { documentOf } from '../voucherDocuments.ts';

export const pictureRows: RowsOf = ({ header, kind, terms }, { madeBy, numbers }) => {
  const [part] = kind.parts;
  const vou = part && part !== 'Distribution' ? numbers[documentOf[part]] : undefined;
  if (!vou || header.pictures.length === 0) return undefined;
  const by = { HHUserID: madeBy.HHUserID, CustomerID: terms.CustomerID };
  return { bfruVoucherPicturesData: rowsOf(vou, by, header.pictures) };
};
