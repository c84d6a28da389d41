/** What the documents of this device have changed in tables of the company. `core/product/ledger.ts` tells how it is used. */
import { bit, decimal, index, int, type Row, table, text, withDefault } from './table.ts';

export const sysPosting = table('sysPosting', {
  /** The row from which the company learns of it: its table, and the type and number of its document. */
  SourceTable: text,
  /** 0 where a number alone names the document. */
  SourceType: int,
  SourceNumber: text,
  /** The record of the company, by its columns as JSON. */
  TableName: text,
  RecordKey: text,
  /** What is added to one of its columns; nothing where the whole record is new, or gone. */
  ColumnName: text.null,
  Amount: decimal.null,
  /** The new record, or the one that an amount begins where there is none. */
  Record: text.null,
  /** The record without which the company does not count the amount, as its table and key. */
  BuildsOn: text.null,
  /** The only day that it counts for, as 8 digits. */
  Day: text.null,
  /** The column with the first day of the period that it counts for, and that day, as JSON. */
  Period: text.null,
  /** The `Id` of the posting that this one takes back. */
  TakesBack: int.null,
  /** The company has it, and counts it in its own data from then on. */
  IsCounted: withDefault(bit, '0'),
  /** Whose work it is, when somebody else has got the device since. */
  _OwnerID: int.null,
});
export type StoredPosting = Row<typeof sysPosting>;

export const indexes = [
  index(sysPosting, 'SourceNumber'),
  index(sysPosting, 'TakesBack'),
  index(sysPosting, 'IsCounted'),
];
