import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import {
  bfrdNote,
  type Note,
  type NoteCategory,
  type NotePriority,
  type Restriction,
} from '../../data/tables/notes.ts';

type InLanguages<Prefix extends string> = { [Name in `${Prefix}Lan${1 | 2 | 3 | 4}`]: string | null };
export type ListedNote = Note & InLanguages<'HHNoteCategoryDesc'>;

const NOTES = sql<ListedNote, [customerId: number]>`
  SELECT n.*, c.HHNoteCategoryDescLan1, c.HHNoteCategoryDescLan2, c.HHNoteCategoryDescLan3, c.HHNoteCategoryDescLan4
  FROM bfrdNote n LEFT JOIN bfrdNoteCategory c ON c.HHNoteCategoryID = n.HHNoteCategoryID
  WHERE n.CustomerID = ? ORDER BY n.NotePriorityID, n.HHNoteStartDate DESC`;
const PRIORITIES = sql<NotePriority>`SELECT * FROM bfrdNotePriority ORDER BY Id`;
const CATEGORIES = sql<NoteCategory>`SELECT * FROM bfrdNoteCategory ORDER BY Id`;
const RESTRICTIONS = sql<Restriction>`SELECT * FROM bfrdRestriction ORDER BY Id`;

/** The notes about a customer, the most important first. */
export const customerNotes = (tx: Transaction, customerId: number) => tx.getData(NOTES, customerId);

/** What there is to choose from in a note. */
export interface NoteChoices {
  priorities: readonly NotePriority[];
  categories: readonly NoteCategory[];
  restrictions: readonly Restriction[];
}

export const noteChoices = async (tx: Transaction): Promise<NoteChoices> => ({
  priorities: await tx.getData(PRIORITIES),
  categories: await tx.getData(CATEGORIES),
  restrictions: await tx.getData(RESTRICTIONS),
});

// Notes of this device ------------------------------------------------------------------------------------------------

const COLUMNS = Object.keys(bfrdNote.columns).filter((column) => column !== 'HHNoteID');

const DROP_EARLIER = `
  DELETE FROM bfrdNote WHERE EXISTS (
    SELECT 1 FROM bfruNote n WHERE n._IsUploaded IS NOT 1
      AND (n.HHNoteID = bfrdNote.HHNoteID OR n.NoteGuid = bfrdNote.NoteGuid))`;
/** Until the company has given a new note its id, it has one that no other note can have. */
const PUT_OWN = `
  INSERT INTO bfrdNote (HHNoteID, ${COLUMNS.join(', ')})
  SELECT coalesce(HHNoteID, -Id), ${COLUMNS.join(', ')} FROM bfruNote WHERE _IsUploaded IS NOT 1`;

/**
 * Puts notes that were written or changed on this device in force at once, among those of the company. A download that does
 * not know them yet does not take them away.
 */
export async function putOwnNotes(tx: Transaction): Promise<void> {
  await tx.executeSql(DROP_EARLIER);
  await tx.executeSql(PUT_OWN);
}
