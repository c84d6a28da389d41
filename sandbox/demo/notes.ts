/** Notes about some customers of today's route; one of them holds back a kind of work. */
import {
  bfrdNote,
  bfrdNoteCategory,
  bfrdNotePriority,
  bfrdRestriction,
  type Note,
} from '../../src/data/tables/notes.ts';
import { type Filled, inLan, rows } from '../data.ts';
import { customerOnRoute } from './customers.ts';
import type { Days } from './days.ts';
import { demo } from './demo.ts';

/**
 * These numbers link a note to its row in the table of priorities further down, so both sides use
 * the constants.
 */
const HIGH = 1;
const MEDIUM = 2;
const LOW = 3;

/**
 * A note with defaults: low priority, category 1 and no restriction. `more` is spread last, so
 * whatever it names replaces the default; anywhere higher up, the defaults would win. The dates
 * are counted from `days`, so the period of a note moves along with them.
 */
const note = (HHNoteID: number, CustomerID: number, days: Days, more: Partial<Note>): Filled<Note> => ({
  HHNoteID,
  CustomerID,
  HHNoteDesc: '',
  HHNoteColor: '0f766e',
  NotePriorityID: LOW,
  HHNoteCategoryID: 1,
  HHNoteStartDate: days.at(-14),
  HHNoteEndDate: days.at(60),
  HHNoteIsPrivate: 0,
  HHNoteIsActive: 1,
  RestrictionSales: 0,
  RestrictionReturns: 0,
  RestrictionCollection: 0,
  RestrictionOrderTaking: 0,
  RestrictionOrderDelivery: 0,
  RestrictionDistribution: 0,
  RestrictionShelving: 0,
  RestrictionPricing: 0,
  RestrictionFixtureCheck: 0,
  RestrictionSpotReports: 0,
  ...more,
});

/**
 * Notes 1 and 2 ask for the same place on the route, so one customer shows several notes, of
 * different priority and category. Note 3 alone sets a restriction: its RestrictionReturns of 1 is
 * the 'With approval' of the last table, while the 0 of the others is 'Free'. A new category or
 * priority used in a note needs its row below too.
 */
export default demo(({ days }) => [
  rows(bfrdNote, [
    note(1, customerOnRoute(days, 1), days, { HHNoteDesc: 'Deliveries through the back door before 10' }),
    note(2, customerOnRoute(days, 1), days, {
      HHNoteDesc: 'The owner wants a second fridge: bring the offer',
      NotePriorityID: MEDIUM,
      HHNoteColor: 'd97706',
      HHNoteCategoryID: 2,
    }),
    note(3, customerOnRoute(days, 3), days, {
      HHNoteDesc: 'No returns until the last one is settled',
      NotePriorityID: HIGH,
      HHNoteColor: 'be123c',
      HHNoteCategoryID: 3,
      RestrictionReturns: 1,
    }),
  ]),
  rows(bfrdNotePriority, [
    { NotePriorityID: HIGH, ...inLan('NotePriorityDesc', ['High', 'عالية', 'Haute']) },
    { NotePriorityID: MEDIUM, ...inLan('NotePriorityDesc', ['Medium', 'متوسطة', 'Moyenne']) },
    { NotePriorityID: LOW, ...inLan('NotePriorityDesc', ['Low', 'منخفضة', 'Basse']) },
  ]),
  rows(bfrdNoteCategory, [
    { HHNoteCategoryID: 1, ...inLan('HHNoteCategoryDesc', ['Delivery', 'التسليم', 'Livraison']) },
    { HHNoteCategoryID: 2, ...inLan('HHNoteCategoryDesc', ['Wishes', 'طلبات العميل', 'Souhaits']) },
    { HHNoteCategoryID: 3, ...inLan('HHNoteCategoryDesc', ['Money', 'مالية', 'Finances']) },
  ]),
  rows(bfrdRestriction, [
    { RestrictionID: 0, ...inLan('Restriction', ['Free', 'مسموح', 'Libre']) },
    { RestrictionID: 1, ...inLan('Restriction', ['With approval', 'بموافقة', 'Avec accord']) },
  ]),
]);
