/** Where customers have the company's goods on their shelves. */
import { madeInVisit } from './documents.ts';
import { dateTime, decimal, index, int, type Row, table, text } from './table.ts';

const document = ['ShelvingType', 'ShelvingNumber'] as const;

export const bfruShelvingHeader = table(
  'bfruShelvingHeader',
  {
    ShelvingType: int,
    ShelvingNumber: text,
    ShelvingSerial: int,
    ...madeInVisit,
    /** "A" is valid, "C" cancelled. */
    ShelvingStatusID: text,
    ShelvingNote: text.null,
    ShelvingDate: dateTime,
    ShelvingFiscDate: dateTime,
  },
  [...document],
);

/** An item as it was found. */
export const bfruShelvingDetail = table(
  'bfruShelvingDetail',
  {
    ShelvingType: int,
    ShelvingNumber: text,
    _ShelvingSerial: int,
    YearID: int,
    HHUserID: int,
    ItemID: int,
    ItemUnitListID: int,
    ItemBatch: text,
    /** At eye level, at the till … */
    ShelfTypeID: int,
    /** Nothing where it was seen and not read. */
    ShelfReading: decimal.null,
  },
  [...document, 'ItemID'],
  { document },
);
export type ShelvingDetail = Row<typeof bfruShelvingDetail>;

export const indexes = [index(bfruShelvingDetail, 'ShelvingNumber')];
