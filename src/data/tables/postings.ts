/** What the documents of this device have changed in tables of the company. `core/product/ledger.ts` tells how it is used. */
import { decimal, int, type Row, table, text } from './table.ts';

export const sysPosting = table('sysPosting', {
  /** The row from which the company learns of it: its table, and the type and number of its document. */
  SourceTable: text,
  SourceType: int,
  SourceNumber: text,
  /** The record of the company, by its columns as JSON. */
  TableName: text,
  RecordKey: text,
  /** What is added to one of its columns; nothing where the whole record is new. */
  ColumnName: text.null,
  Amount: decimal.null,
  /** The new record, or the one that an amount begins where there is none. */
  Record: text.null,
  /** The record without which the company does not count the amount, as its table and key. */
  BuildsOn: text.null,
  /** The only day that it counts for, as 8 digits. */
  Day: text.null,
});
export type StoredPosting = Row<typeof sysPosting>;
