/** Fridges, stands and other things that the company lends to its customers: what there is, who has it, and how it was found. */
import { madeInVisit } from './documents.ts';
import { bit, dateTime, decimal, index, inLanguages, int, type Row, table, text } from './table.ts';

const item = {
  ItemID: int,
  ...inLanguages('ItemName'),
  /** 6 is known by its serial. */
  ItemTypeID: int,
  ItemUnitListID: int,
  ItemUnitBarcode1: text.null,
  ItemUnitBarcode2: text.null,
  ItemUnitBarcode3: text.null,
  ItemUnitBarcode4: text.null,
  ItemExtraBarcode: text.null,
};

/** What the company lends. It is not for sale, so no list of items has it. */
export const bfrdFixtureItem = table('bfrdFixtureItem', { ...item, ItemNumber: text });
export type FixtureItem = Row<typeof bfrdFixtureItem>;

/** What customers do with it, and in which state it is. */
export const bfrdFixtureUsage = table('bfrdFixtureUsage', {
  FixtureUsageID: int,
  ...inLanguages('FixtureUsageDesc'),
});
export type FixtureUsage = Row<typeof bfrdFixtureUsage>;

export const bfrdFixtureStatus = table('bfrdFixtureStatus', {
  FixtureStatusID: int,
  ...inLanguages('FixtureStatusDesc'),
});
export type FixtureStatus = Row<typeof bfrdFixtureStatus>;

/**
 * What a customer has: as the company knows it, and with underscores as it was found by a check that may still wait on the device. A found
 * quantity below 0 was taken back.
 */
export const bfrdCustomerFixture = table('bfrdCustomerFixture', {
  CustomerID: int,
  ...item,
  /** Its serial, where it has one. */
  ItemBatch: text,
  /** On a sticker of the company, where it has one. */
  CouponBarcode: text.null,
  FixtureCustodyID: int.null,
  FixtureQty: int.null,
  FixtureUsageID: int.null,
  FixtureStatusID: int.null,
  LastNote: text.null,
  LastCheckDate: dateTime.null,
  /** 0 where nobody could find it the last time. */
  ItemIsExist: bit.null,
  _Checked: bit.null,
  _FixtureCheckAvailableQty: int.null,
  /** -1 for one that belongs to another customer. */
  _FixtureCheckUtilizedQty: int.null,
  _FixtureUsageID: int.null,
  _FixtureStatusID: int.null,
});
export type CustomerFixture = Row<typeof bfrdCustomerFixture>;

export const indexes = [index(bfrdCustomerFixture, 'CustomerID')];

const document = ['FixtureCheckType', 'FixtureCheckNumber'] as const;

export const bfruFixtureCheckHeader = table(
  'bfruFixtureCheckHeader',
  {
    FixtureCheckType: int,
    FixtureCheckNumber: text,
    FixtureCheckSerial: int,
    ...madeInVisit,
    /** "A" is valid, "C" cancelled. */
    FixtureCheckStatusID: text,
    FixtureCheckNote: text.null,
    FixtureCheckDate: dateTime,
    FixtureCheckFiscDate: dateTime,
  },
  [...document],
);
export type FixtureCheckHeader = Row<typeof bfruFixtureCheckHeader>;

/** What was done with a fixture: it came with this check, was looked at, or went back. */
export const FixtureAction = { added: 1, checked: 2, removed: 3 } as const;

export const bfruFixtureCheckDetail = table(
  'bfruFixtureCheckDetail',
  {
    FixtureCheckType: int,
    FixtureCheckNumber: text,
    YearID: int,
    ItemID: int,
    ItemBatch: text,
    ItemUnitListID: int,
    FixtureUsageID: int,
    FixtureStatusID: int,
    /** What was found, and what the company knows of. What was taken back has the same number below 0 in both. */
    FixtureCheckActualQty: int,
    FixtureCheckAvailableQty: int.null,
    /** Of what was found, so much is in use. */
    FixtureCheckUtilizedQty: int,
    FixtureCheckImage: text.null,
    FixtureCheckNote: text.null,
    PictureID: text.null,
    FixtureItemReceivedDate: dateTime.null,
    FixtureItemValue: decimal.null,
    /** 1 where the company thought it at another customer. */
    IsAssignedToOtherCustomer: bit,
    ItemIsExist: bit,
    FixtureCustodyID: int.null,
    FixtureCheckActionID: int,
  },
  [...document, 'ItemID', 'ItemBatch'],
  { document },
);
export type FixtureCheckLine = Row<typeof bfruFixtureCheckDetail>;
