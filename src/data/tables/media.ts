/** The pictures and files that the device should hold. */
import { dateTime, int, type Row, table, text } from './table.ts';

export const bfrdMedia = table('bfrdMedia', {
  MediaID: text,
  MediaTypeID: int,
  Key1ID: text.null,
  Key2ID: text.null,
  Key3ID: text.null,
  LastUpdateDate: dateTime,
});
export type Media = Row<typeof bfrdMedia>;
