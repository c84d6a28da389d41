/** What is told of a shelf, and of an item on it, with what can be chosen there. */
import type { Translations } from '../../base/translations.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { type Statement, sql } from '../../data/sql.ts';
import type { Location, LocationPlanogram, LocationTemplate } from '../../data/tables/locations.ts';
import type { FormField } from '../../ui/form/Form.ts';
import type { ItemSettings } from './LocationController.ts';
import texts from './texts.ts';

/** The columns that the form fills. */
const NAMES = [
  'LocationBarcode',
  'LocationCategoryID',
  'LocationGroupID',
  'LocationTypeID',
  'LocationTrackModeID',
  'LocationPictureTrackMode',
  'LocationIsOwnedByCustomer',
  'AllowItemRotation',
  'LocationRotationPeriodInDays',
  'ItemDefaultCountingMode',
  'ItemDefaultCheckStatus',
  'ItemDefaultStatus',
  'ItemMustExist',
  'LocationRecordStatusID',
  'LocationPlanogramId',
  'LocationWidth',
  'LocationHeight',
  'LocationDepth',
  'LocationNumberOfFacings',
  'LocationNumberOfShelves',
  'LocationNote',
  'LocationPallet',
] as const;
/**
 * Adding a column to NAMES widens this type and makes valuesOf copy it. LocationID is not among
 * them: the controller holds it apart, since a new shelf has none yet.
 */
export type LocationValues = Pick<Location, (typeof NAMES)[number] | `LocationDescLan${1 | 2 | 3 | 4}`>;

/** What holds where the company has said nothing, so that the form shows it. */
const UNSAID: Partial<LocationValues> = {
  LocationIsOwnedByCustomer: 0,
  AllowItemRotation: 1,
  ItemMustExist: 0,
  LocationPictureTrackMode: 0,
  LocationRecordStatusID: 'A',
};

/** Those of a shelf or a template, whose names begin with `prefix`. */
export function valuesOf(
  from: Location | LocationTemplate,
  prefix: 'LocationDesc' | 'LocationTemplateDesc',
): LocationValues {
  // Column names are put together as strings below, which the two record types don't allow. The
  // compiler no longer checks them, and a column that the record lacks comes out as its default or
  // null.
  const values = from as Record<string, unknown>;
  // A template's LocationTemplateDescLan1 'Cooler' becomes LocationDescLan1 'Cooler', so the form
  // knows one set of names whatever it was opened from. The fourth name is carried along although
  // the form has no field for it.
  const names = ([1, 2, 3, 4] as const).map((lan) => [
    `LocationDescLan${lan}`,
    values[`${prefix}Lan${lan}`] ?? null,
  ]);
  // Only null and undefined fall through to the default: AllowItemRotation 0 stays 0, but null
  // becomes 1. LocationWidth has no default, so null stays null. This holds for known shelves as
  // well as new ones.
  return Object.fromEntries([
    ...names,
    ...NAMES.map((name) => [name, values[name] ?? UNSAID[name] ?? null]),
  ]) as LocationValues;
}

/**
 * The keys are what the fields ask for in choices. In the plan query the LEFT JOIN keeps a plan
 * whose shelf is not in the table, with null names, and GROUP BY leaves one row for each plan
 * number. The nameLan aliases give plans the same shape as the fixed lists below.
 */
const lists = {
  LocationCategoryID: sql<object>`SELECT * FROM bfrdLocationCategory ORDER BY LocationCategoryID`,
  LocationGroupID: sql<object>`SELECT * FROM bfrdLocationGroup ORDER BY LocationGroupID`,
  LocationTypeID: sql<object>`SELECT * FROM bfrdLocationType ORDER BY LocationTypeID`,
  ShelfTypeID: sql<object>`SELECT * FROM bfrdShelfType ORDER BY ShelfTypeID`,
  LocationItemStatusID: sql<object>`SELECT * FROM bfrdLocationItemStatus ORDER BY LocationItemStatusID`,
  // A plan has no name but that of the shelf that it was drawn for.
  LocationPlanogramID: sql<object>`
    SELECT p.LocationPlanogramID, l.LocationDescLan1 AS nameLan1, l.LocationDescLan2 AS nameLan2, l.LocationDescLan3 AS nameLan3
    FROM bfrdLocationPlanogram p LEFT JOIN bfrdLocation l ON l.LocationID = p.LocationID
    GROUP BY p.LocationPlanogramID ORDER BY p.LocationPlanogramID`,
} satisfies Record<string, Statement<object, []>>;
/**
 * The three added names have no table; readChoices makes their rows from texts.
 */
type List = keyof typeof lists | 'track' | 'picture' | 'state';
export type ShelfChoices = Record<List, object[]>;

/**
 * The controller calls this in its own read, on opening and again after a save, so the field
 * builders can work from choices without touching the database.
 */
export async function readChoices(tx: Transaction): Promise<ShelfChoices> {
  // The rows are spread into a new array, so changing a list leaves the one from getKept as it
  // was. If one query fails, the whole read fails and no half-filled choices come back.
  const read = await Promise.all(
    Object.entries(lists).map(async ([name, list]) => [name, [...(await tx.getKept(list))]] as const),
  );
  // Object keys are strings, so '1' is turned into 1 to match the number in the column. The states
  // 'A' and 'D' would become NaN that way, which is why isText leaves them alone.
  const fixed = (names: Readonly<Record<string, Translations>>, isText = false) =>
    Object.entries(names).map(([id, [nameLan1, nameLan2, nameLan3]]) => ({
      id: isText ? id : Number(id),
      nameLan1,
      nameLan2,
      nameLan3,
    }));
  // These ids are the values that the columns hold. The defaults in UNSAID, picture 0 and state
  // 'A', must stay among them, and 'D' is also what the list of shelves sorts last.
  return {
    ...(Object.fromEntries(read) as Record<keyof typeof lists, object[]>),
    track: fixed({ 1: texts.must, 2: texts.optional, 3: texts.notTracked }),
    picture: fixed({
      0: texts.noPicture,
      1: texts.pictureAfter,
      2: texts.pictureBefore,
      3: texts.pictureBoth,
    }),
    state: fixed({ A: texts.inUse, D: texts.notInUse }, true),
  };
}

export function locationFields(choices: ShelfChoices): FormField<LocationValues>[] {
  // The defaults 'id' and 'name' fit the rows made by fixed; lists from a table pass their own
  // column names. The column and the list are given apart because they can differ, as with
  // LocationTrackModeID and 'track'.
  const chosen = (
    name: keyof LocationValues & keyof typeof texts,
    list: List,
    valueField = 'id',
    displayField = 'name',
  ): FormField<LocationValues> => ({
    name,
    label: texts[name],
    isNullable: true,
    isShort: true,
    type: 'list',
    rows: choices[list],
    valueField,
    displayField,
  });
  // The cast lets through a column that has no entry in texts, so a new one needs its label added
  // there by hand.
  const typed = (name: keyof LocationValues, type: 'text' | 'number' | 'note' | 'check', isShort = true) =>
    ({ name, type, label: texts[name as keyof typeof texts], isNullable: true, isShort }) as const;
  // Overrides stand after the spread, since the last value wins. LocationTrackModeID can't be
  // emptied but has no default either, so it may start as null. The shelf's column is
  // LocationPlanogramId while the plan's own is LocationPlanogramID; both spellings are needed.
  return [
    { ...typed('LocationDescLan1', 'text', false), isNeeded: true, isNullable: false },
    typed('LocationDescLan2', 'text', false),
    typed('LocationDescLan3', 'text', false),
    { ...typed('LocationBarcode', 'text', false), isScanned: true },
    chosen('LocationCategoryID', 'LocationCategoryID', 'LocationCategoryID', 'LocationCategoryDesc'),
    chosen('LocationTypeID', 'LocationTypeID', 'LocationTypeID', 'LocationTypeDesc'),
    chosen('LocationGroupID', 'LocationGroupID', 'LocationGroupID', 'LocationGroupDesc'),
    { ...chosen('LocationRecordStatusID', 'state'), isNullable: false },
    { ...chosen('LocationTrackModeID', 'track'), isNullable: false },
    { ...chosen('LocationPictureTrackMode', 'picture'), isNullable: false },
    typed('LocationIsOwnedByCustomer', 'check', false),
    typed('ItemMustExist', 'check', false),
    typed('AllowItemRotation', 'check', false),
    typed('LocationRotationPeriodInDays', 'number'),
    {
      name: 'LocationPlanogramId',
      type: 'list',
      label: texts.LocationPlanogramId,
      isNullable: true,
      rows: choices.LocationPlanogramID,
      valueField: 'LocationPlanogramID',
      displayField: 'name',
      // Two plans drawn for one shelf carry the same name, and a plan without its shelf has none,
      // so the number tells them apart.
      more: (plan) => String((plan as LocationPlanogram).LocationPlanogramID),
    },
    typed('LocationWidth', 'number'),
    typed('LocationHeight', 'number'),
    typed('LocationDepth', 'number'),
    typed('LocationNumberOfShelves', 'number'),
    typed('LocationNumberOfFacings', 'number'),
    typed('LocationPallet', 'text'),
    typed('LocationNote', 'note', false),
  ];
}

export function itemFields(choices: ShelfChoices): FormField<ItemSettings>[] {
  // Each may be empty, as NO_SETTINGS starts them all at null.
  const number = (name: 'ItemDefaultQty' | 'ItemNumberOfFacings' | 'ItemPrice' | 'ItemOccupancyValue') =>
    ({ name, type: 'number', label: texts[name], isNullable: true, isShort: true }) as const;
  // ItemDefaultStatus stores a LocationItemStatusID, so column and list differ in name.
  // ItemMustExist has a label of its own here, because texts.ItemMustExist already serves the
  // setting for the whole shelf.
  return [
    number('ItemDefaultQty'),
    number('ItemNumberOfFacings'),
    number('ItemPrice'),
    number('ItemOccupancyValue'),
    {
      name: 'ShelfTypeID',
      type: 'list',
      label: texts.ShelfTypeID,
      isNullable: true,
      rows: choices.ShelfTypeID,
      valueField: 'ShelfTypeID',
      displayField: 'ShelfTypeDesc',
    },
    {
      name: 'ItemDefaultStatus',
      type: 'list',
      label: texts.ItemDefaultStatus,
      isNullable: true,
      rows: choices.LocationItemStatusID,
      valueField: 'LocationItemStatusID',
      displayField: 'LocationItemStatusDesc',
    },
    { name: 'ItemMustExist', type: 'check', label: texts.itemMustExist },
  ];
}
