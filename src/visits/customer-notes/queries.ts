import type { InLanguages } from '../../base/names.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { Note, NoteCategory, NotePriority, Restriction } from '../../data/tables/notes.ts';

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
