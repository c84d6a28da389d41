/** What was found in shops, as pictures: of goods on their shelf, and of fixtures. The document is the check that shows them. */
import { guid, int, table, text } from './table.ts';

export const bfruMerchPictures = table(
  'bfruMerchPictures',
  {
    VoucherType: int,
    VoucherNumber: text,
    YearID: int,
    ItemID: int,
    /** The serial of a fixture. */
    ItemBatch: text,
    ImageGuid: guid,
  },
  ['VoucherType', 'VoucherNumber', 'ImageGuid'],
  { document: ['VoucherType', 'VoucherNumber'] },
);
