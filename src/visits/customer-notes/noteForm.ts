/** What is asked about a note, and what becomes of the days that were chosen. */
import { getEndOfDayDate, toToday, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { bfrdNote, type ChangedNote, type Note } from '../../data/tables/notes.ts';
import type { FormField } from '../../ui/form/Form.ts';
import type { NoteChoices } from './queries.ts';
import texts from './texts.ts';

/** The kinds of work that a note can hold back, by the columns that say so. */
const RESTRICTIONS = {
  RestrictionSales: 'Sales',
  RestrictionReturns: 'Returns',
  RestrictionCollection: 'Collection',
  RestrictionOrderTaking: 'OrderTaking',
  RestrictionOrderDelivery: 'OrderDelivery',
  RestrictionDistribution: 'Distribution',
  RestrictionShelving: 'Shelving',
  RestrictionPricing: 'Pricing',
  RestrictionFixtureCheck: 'FixtureCheck',
  RestrictionSpotReports: 'SpotReports',
} as const satisfies Partial<Record<keyof Note, keyof typeof texts>>;
type RestrictionColumn = keyof typeof RESTRICTIONS;
const RESTRICTION_COLUMNS = Object.keys(RESTRICTIONS) as RestrictionColumn[];

/** The work that a note holds back. */
export const heldBack = (note: Pick<Note, RestrictionColumn>) =>
  RESTRICTION_COLUMNS.filter((column) => note[column] !== 0).map((column) => RESTRICTIONS[column]);

/** A note in the form. A new one has no last day yet. */
export type NoteValues = Omit<ChangedNote, 'HHNoteEndDate'> & { HHNoteEndDate: string | null };

export function newNote(screen: ScreenController, CustomerID: number, choices: NoteChoices): NoteValues {
  const free = choices.restrictions[0]?.RestrictionID ?? 0;
  const restrictions = Object.fromEntries(RESTRICTION_COLUMNS.map((column) => [column, free]));
  return {
    HHNoteID: null,
    NoteGuid: crypto.randomUUID(),
    HHUserID: screen.core.getIntSetting('HHUserID', 0),
    CustomerID,
    HHNoteDesc: '',
    HHNoteColor: '000',
    NotePriorityID: choices.priorities[0]?.NotePriorityID ?? 0,
    HHNoteCategoryID: choices.categories[0]?.HHNoteCategoryID ?? null,
    HHNoteStartDate: toTolkaString(screen.now()),
    HHNoteEndDate: null,
    HHNoteIsPrivate: 0,
    HHNoteIsActive: 1,
    ...(restrictions as Record<RestrictionColumn, number>),
  };
}

/** The values of a note to be changed. One of the company gets a name of its own with its first change here. */
export function valuesOf(screen: ScreenController, note: Note): NoteValues {
  const columns = Object.keys(bfrdNote.columns) as (keyof Note)[];
  const values = Object.fromEntries(columns.map((column) => [column, note[column]])) as Note;
  return {
    ...values,
    // Notes without an id from the company are numbered below 0 here.
    HHNoteID: note.HHNoteID < 0 ? null : note.HHNoteID,
    NoteGuid: note.NoteGuid ?? crypto.randomUUID(),
    HHUserID: screen.core.getIntSetting('HHUserID', 0),
  };
}

/** The fields that hold what a note says, and for how long. */
export const noteFields = ({ categories, priorities }: NoteChoices): readonly FormField<NoteValues>[] => [
  { name: 'HHNoteDesc', type: 'note', label: texts.note },
  {
    name: 'NotePriorityID',
    type: 'list',
    label: texts.priority,
    rows: priorities,
    valueField: 'NotePriorityID',
    displayField: 'NotePriorityDesc',
    isShort: true,
  },
  {
    name: 'HHNoteCategoryID',
    type: 'list',
    label: texts.category,
    rows: categories,
    valueField: 'HHNoteCategoryID',
    displayField: 'HHNoteCategoryDesc',
    isShort: true,
  },
  { name: 'HHNoteStartDate', type: 'date', label: texts.from, isShort: true },
  { name: 'HHNoteEndDate', type: 'date', label: texts.until, isShort: true },
  { name: 'HHNoteIsActive', type: 'check', label: texts.active },
  { name: 'HHNoteIsPrivate', type: 'check', label: texts.private },
];

/** The fields that hold back each kind of work. */
export const restrictionFields = ({ restrictions }: NoteChoices): readonly FormField<NoteValues>[] =>
  RESTRICTION_COLUMNS.map((name) => ({
    name,
    type: 'list',
    label: texts[RESTRICTIONS[name]],
    rows: restrictions,
    valueField: 'RestrictionID',
    displayField: 'Restriction',
    isShort: true,
  }));

/**
 * Makes moments of the days that were chosen: they hold from their beginning to their end. What was not changed stays to the
 * millisecond.
 */
export function settleDays(values: NoteValues, before: NoteValues): NoteValues {
  const settled = (field: 'HHNoteStartDate' | 'HHNoteEndDate', edge: (day: Date) => Date) => {
    const date = values[field] === before[field] ? undefined : toTolkaDate(values[field]);
    return date ? toTolkaString(edge(date)) : values[field];
  };
  return {
    ...values,
    HHNoteStartDate: settled('HHNoteStartDate', toToday) ?? values.HHNoteStartDate,
    HHNoteEndDate: settled('HHNoteEndDate', getEndOfDayDate),
  };
}
