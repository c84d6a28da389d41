/**
 * The fixtures of a shop, as they are found there. It knows no screen:
 *
 *   const check = new FixtureCheck(known);
 *   check.find(fridge); // it stands there, as the company knows it
 *   check.miss(freezer); // nobody knows where it is
 *   check.takeBack(parasol); // it goes home with the salesman
 *   check.add(newFixture(machine, 'CM-7')); // the company knows nothing of this one
 *
 * What was found is remembered while a fixture is ticked off or taken back by a slip: the next tick brings it again.
 */
import { namesFrom } from '../../base/names.ts';
import type { CustomerFixture, FixtureItem } from '../../data/tables/fixtures.ts';
import { ItemType } from '../../data/tables/items.ts';
import type { PictureData } from '../../data/tables/visits.ts';

export type FixturePicture = Pick<
  PictureData,
  'PictureID' | 'PictureTakeTime' | 'PictureNotes' | 'PictureRankID'
>;

/** What it is, besides its serial. */
export type FixtureKind = Omit<FixtureItem, 'ItemNumber'>;

export interface Fixture extends FixtureKind {
  /** Its serial, where it has one. */
  ItemBatch: string;
  /** As the company knows it. One that has come with this check has nothing here. */
  readonly known?: CustomerFixture | undefined;
  /** 1 where the company believes it at another customer. */
  IsAssignedToOtherCustomer: 0 | 1;

  state: 'open' | 'there' | 'missing' | 'takenBack';
  AvailableFixtureQty: number;
  /** Of these, so many are in use. */
  UsedFixtureQty: number;
  FixtureUsageID: number | null;
  FixtureStatusID: number | null;
  FixtureNote: string;
  FixtureItemReceivedDate: string | null;
  FixtureItemValue: number | null;
  pictures: readonly FixturePicture[];
}

/** All others of a kind are counted together. */
export const hasSerial = ({ ItemTypeID }: Pick<Fixture, 'ItemTypeID'>): boolean =>
  ItemTypeID === ItemType.serial;

/** Whether its kind bears the code. */
export const hasCode = (item: FixtureKind, code: string): boolean =>
  [
    item.ItemUnitBarcode1,
    item.ItemUnitBarcode2,
    item.ItemUnitBarcode3,
    item.ItemUnitBarcode4,
    item.ItemExtraBarcode,
  ].includes(code);

/** A fixture that is there, and that the customer's list lacks. */
export const newFixture = (item: FixtureKind, ItemBatch: string, found: Partial<Fixture> = {}): Fixture => ({
  ItemID: item.ItemID,
  ...namesFrom(item, 'ItemName'),
  ItemTypeID: item.ItemTypeID,
  ItemUnitListID: item.ItemUnitListID,
  ItemUnitBarcode1: item.ItemUnitBarcode1,
  ItemUnitBarcode2: item.ItemUnitBarcode2,
  ItemUnitBarcode3: item.ItemUnitBarcode3,
  ItemUnitBarcode4: item.ItemUnitBarcode4,
  ItemExtraBarcode: item.ItemExtraBarcode,
  ItemBatch,
  IsAssignedToOtherCustomer: 0,
  state: 'there',
  AvailableFixtureQty: 1,
  UsedFixtureQty: hasSerial(item) ? 1 : 0,
  FixtureUsageID: null,
  FixtureStatusID: null,
  FixtureNote: '',
  FixtureItemReceivedDate: null,
  FixtureItemValue: null,
  pictures: [],
  ...found,
});

/** One that the company knows begins as it was registered. What was taken over from another customer has no quantity there yet. */
export function knownFixture(known: CustomerFixture): Fixture {
  const quantity = known.FixtureQty || 1;
  return newFixture(known, known.ItemBatch, {
    known,
    state: 'open',
    AvailableFixtureQty: quantity,
    UsedFixtureQty: quantity,
    FixtureUsageID: known.FixtureUsageID ?? known._FixtureUsageID,
    FixtureStatusID: known.FixtureStatusID ?? known._FixtureStatusID,
  });
}

type Name = Pick<Fixture, 'ItemID' | 'ItemBatch'>;
const isSame = (a: Name, b: Name): boolean =>
  a.ItemID === b.ItemID && a.ItemBatch.toLowerCase() === b.ItemBatch.toLowerCase();

export class FixtureCheck {
  /** Also what was taken back. */
  all: readonly Fixture[];

  /** `kept` is what a killed app has left. It takes the place of what a saved check had found. */
  constructor(known: readonly Fixture[], kept?: readonly Fixture[]) {
    if (!kept) {
      this.all = known;
      return;
    }
    this.all = known
      .filter((one) => one.known)
      .map((one) => ({
        ...one,
        state: 'open',
        ...kept.find((other) => isSame(other, one)),
        known: one.known,
      }));
    for (const one of kept) if (!one.known) this.add(one);
  }

  /** What stands in the shop, or should. */
  get fixtures(): readonly Fixture[] {
    return this.all.filter(({ state }) => state !== 'takenBack');
  }
  get takenBack(): readonly Fixture[] {
    return this.all.filter(({ state }) => state === 'takenBack');
  }
  /** What has come with this check. */
  get added(): readonly Fixture[] {
    return this.all.filter(({ known }) => !known);
  }
  /** What there is to tell of, in the order of the list. */
  get entered(): readonly Fixture[] {
    return this.all.filter(({ state }) => state !== 'open');
  }

  /** Each serial is there once, however it is written. One whose serial the company does not know is no other's double. */
  get(ItemID: number, ItemBatch: string): Fixture | undefined {
    const isUnknown = (one: Fixture) => one.known && hasSerial(one) && one.ItemBatch === '';
    return this.all.find((one) => isSame(one, { ItemID, ItemBatch }) && !isUnknown(one));
  }

  // What is found ---------------------------------------------------------------------------------------------------

  find(fixture: Fixture): void {
    fixture.state = 'there';
  }
  /** What has come with this check is there. */
  tick(fixture: Fixture): void {
    if (fixture.known) fixture.state = fixture.state === 'open' ? 'there' : 'open';
  }
  miss(fixture: Fixture): void {
    fixture.state = 'missing';
  }

  /** It is there already, or has gone back and comes again: then the list has it as before. */
  add(fixture: Fixture): Fixture {
    const before = this.get(fixture.ItemID, fixture.ItemBatch);
    if (before) this.find(before);
    else this.all = [...this.all, fixture];
    return before ?? fixture;
  }
  /** Whatever came by a slip just goes: the company has never heard of it. */
  takeBack(fixture: Fixture): void {
    if (fixture.known) fixture.state = 'takenBack';
    else this.all = this.all.filter((one) => one !== fixture);
  }

  // What it comes to ------------------------------------------------------------------------------------------------

  get there(): readonly Fixture[] {
    return this.all.filter(({ state }) => state === 'there');
  }
  /** The first one that nobody has looked for. */
  get open(): Fixture | undefined {
    return this.fixtures.find(({ state }) => state === 'open');
  }
}

/** One that the company itself lists without a serial needs none. */
export const lacksSerial = (fixture: Fixture): boolean =>
  hasSerial(fixture) && fixture.ItemBatch === '' && !fixture.known;
