/** What is to be remembered about a customer, and which work it holds back. */
import { bit, dateTime, guid, inLanguages, int, type Row, table, text } from './table.ts';

const note = {
  /** Names the note from the moment in which it was made. */
  NoteGuid: guid.null,
  CustomerID: int,
  HHNoteDesc: text,
  HHNoteColor: text.null,
  /** 1 high, 2 medium, 3 low. */
  NotePriorityID: int,
  HHNoteCategoryID: int.null,
  /** The dates between which the note is in force. */
  HHNoteStartDate: dateTime,
  HHNoteEndDate: dateTime,
  HHNoteIsPrivate: bit,
  HHNoteIsActive: bit,

  // 1: while it is in force, the work needs an approval.
  RestrictionSales: int,
  RestrictionReturns: int,
  RestrictionCollection: int,
  RestrictionOrderTaking: int,
  RestrictionOrderDelivery: int,
  RestrictionDistribution: int,
  RestrictionShelving: int,
  RestrictionPricing: int,
  RestrictionFixtureCheck: int,
  RestrictionSpotReports: int,
};

export const bfrdNote = table('bfrdNote', { HHNoteID: int, ...note }, ['HHNoteID']);
export type Note = Row<typeof bfrdNote>;

/** A note that was made or changed on this device; without an id until the company has given it one. */
export const bfruNote = table(
  'bfruNote',
  { HHNoteID: int.null, HHUserID: int, ...note, NoteGuid: guid },
  ['NoteGuid'],
  { among: bfrdNote },
);
export type ChangedNote = Row<typeof bfruNote>;

export const bfrdNotePriority = table('bfrdNotePriority', {
  NotePriorityID: int,
  ...inLanguages('NotePriorityDesc'),
});
export type NotePriority = Row<typeof bfrdNotePriority>;

export const bfrdNoteCategory = table('bfrdNoteCategory', {
  HHNoteCategoryID: int,
  ...inLanguages('HHNoteCategoryDesc'),
});
export type NoteCategory = Row<typeof bfrdNoteCategory>;

/** What a note or a customer's record may say of a kind of work: 0 nothing, 1 only with an approval. */
export const bfrdRestriction = table('bfrdRestriction', {
  RestrictionID: int,
  ...inLanguages('Restriction'),
});
export type Restriction = Row<typeof bfrdRestriction>;
