/**
 * Notes that were written or changed on this device are in force at once, among those of the company. A download that does
 * not know them yet does not take them away.
 */
import type { Transaction } from '../../data/database/Transaction.ts';
import { bfrdNote } from '../../data/tables/notes.ts';

const COLUMNS = Object.keys(bfrdNote.columns).filter((column) => column !== 'HHNoteID');

const DROP_EARLIER = `
  DELETE FROM bfrdNote WHERE EXISTS (
    SELECT 1 FROM bfruNote n WHERE n._IsUploaded IS NOT 1
      AND (n.HHNoteID = bfrdNote.HHNoteID OR n.NoteGuid = bfrdNote.NoteGuid))`;
/** Until the company has given a note its id, it has one that no other note can have. */
const PUT_OWN = `
  INSERT INTO bfrdNote (HHNoteID, ${COLUMNS.join(', ')})
  SELECT coalesce(HHNoteID, -Id), ${COLUMNS.join(', ')} FROM bfruNote WHERE _IsUploaded IS NOT 1`;

export async function putOwnNotes(tx: Transaction): Promise<void> {
  await tx.executeSql(DROP_EARLIER);
  await tx.executeSql(PUT_OWN);
}
