/** The fixtures of a customer as they are stored: what the company knows of them, and what checks have found. */
import { PictureAction } from '../../core/images/album.ts';
import { forgetFoundFixtures, noteFoundFixtures } from '../../core/product/foundFixtures.ts';
import type { DocumentName } from '../../core/product/posting.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import {
  bfruFixtureCheckDetail,
  bfruFixtureCheckHeader,
  type CustomerFixture,
  FixtureAction,
  type FixtureCheckLine,
} from '../../data/tables/fixtures.ts';
import { bfruMerchPictures } from '../../data/tables/merchPictures.ts';
import { bfruPicturesData } from '../../data/tables/visits.ts';
import type { SavedCheck } from '../shopChecks.ts';
import { type Fixture, type FixturePicture, knownFixture, newFixture } from './FixtureCheck.ts';

const KNOWN = sql<CustomerFixture, [customerId: number]>`
  SELECT * FROM bfrdCustomerFixture WHERE CustomerID = ? ORDER BY ItemID, ItemBatch`;
const LINES = sql<FixtureCheckLine, [type: number, number: string]>`
  SELECT * FROM bfruFixtureCheckDetail WHERE FixtureCheckType = ? AND FixtureCheckNumber = ? ORDER BY Id`;
type SavedPicture = Pick<FixtureCheckLine, 'ItemID' | 'ItemBatch'> & FixturePicture;
const PICTURES = sql<SavedPicture, [type: number, number: string]>`
  SELECT m.ItemID, m.ItemBatch, d.PictureID, d.PictureTakeTime, d.PictureNotes, d.PictureRankID
  FROM bfruMerchPictures m JOIN bfruPicturesData d ON d.PictureID = m.ImageGuid
  WHERE m.VoucherType = ? AND m.VoucherNumber = ? ORDER BY m.Id`;

/** The fixtures of a customer, with what a check that is corrected has found of them. What has gone back earlier is no longer his. */
export async function readFixtures(
  tx: Transaction,
  customerId: number,
  corrected?: DocumentName,
): Promise<Fixture[]> {
  const saved = corrected && ([corrected.VouTypeID, corrected.VouNumber] as const);
  const lines = saved ? await tx.getData(LINES, ...saved) : [];
  const pictures = saved ? await tx.getData(PICTURES, ...saved) : [];
  const isOf = (known: CustomerFixture) => (one: Pick<FixtureCheckLine, 'ItemID' | 'ItemBatch'>) =>
    one.ItemID === known.ItemID && one.ItemBatch === known.ItemBatch;
  return (await tx.getData(KNOWN, customerId)).flatMap((known) => {
    const line = lines.find(isOf(known));
    if (line) return [foundBefore(known, line, pictures.filter(isOf(known)))];
    return (known._FixtureCheckAvailableQty ?? 0) < 0 ? [] : [knownFixture(known)];
  });
}

function foundBefore(
  known: CustomerFixture,
  line: FixtureCheckLine,
  pictures: readonly SavedPicture[],
): Fixture {
  const isNew = line.FixtureCheckActionID === FixtureAction.added;
  const isThere = line.FixtureCheckActualQty > 0;
  const before = isNew ? newFixture(known, known.ItemBatch) : knownFixture(known);
  return {
    ...before,
    state: isThere ? 'there' : line.FixtureCheckActionID === FixtureAction.removed ? 'takenBack' : 'missing',
    ...(isThere && {
      AvailableFixtureQty: line.FixtureCheckActualQty,
      UsedFixtureQty: line.FixtureCheckUtilizedQty,
      FixtureUsageID: line.FixtureUsageID,
      FixtureStatusID: line.FixtureStatusID,
    }),
    FixtureNote: line.FixtureCheckNote ?? '',
    FixtureItemReceivedDate: line.FixtureItemReceivedDate,
    FixtureItemValue: line.FixtureItemValue,
    IsAssignedToOtherCustomer: line.IsAssignedToOtherCustomer,
    pictures: pictures.map(({ ItemBatch: _, ItemID: __, ...picture }) => picture),
  };
}

interface FoundFixtures extends SavedCheck {
  fixtures: readonly Fixture[];
  note: string;
  /** What it had found before it was corrected. */
  before?: readonly Fixture[];
}

export async function writeFixtureCheck(
  tx: Transaction,
  save: DocumentSave,
  { before = [], CustomerID, date, fiscDate, fixtures, madeBy, note, vou }: FoundFixtures,
): Promise<void> {
  const { YearID } = madeBy;
  const document = { FixtureCheckType: vou.VouTypeID, FixtureCheckNumber: vou.VouNumber, YearID };
  await forgetFoundFixtures(tx, CustomerID, before.map(lineOf));
  await save.insert(bfruFixtureCheckHeader, [
    {
      ...madeBy,
      ...document,
      FixtureCheckSerial: vou.CurrentSerial,
      CustomerID,
      ACID: null,
      FixtureCheckStatusID: 'A',
      FixtureCheckNote: note || null,
      FixtureCheckDate: date,
      FixtureCheckFiscDate: fiscDate,
    },
  ]);
  await save.insert(
    bfruFixtureCheckDetail,
    fixtures.map((fixture) => ({ ...document, ...lineOf(fixture) })),
  );
  await noteFoundFixtures(tx, vou);
  // By this one the company knows when any of its people has checked them.
  await save.stampCustomer(CustomerID, 'LastFixtureCheck');

  for (const { PictureID } of picturesOf([...before, ...fixtures]))
    await tx.deleteData({ bfruPicturesData: { PictureID } });
  await save.insert(
    bfruMerchPictures,
    fixtures.flatMap(({ ItemBatch, ItemID, pictures }) =>
      pictures.map(({ PictureID: ImageGuid }) => ({
        VoucherType: vou.VouTypeID,
        VoucherNumber: vou.VouNumber,
        YearID,
        ItemID,
        ItemBatch,
        ImageGuid,
      })),
    ),
  );
  await save.insert(
    bfruPicturesData,
    picturesOf(fixtures).map((picture) => ({
      ...picture,
      PictureActionID: PictureAction.other,
      CustomerID,
      HHUserID: madeBy.HHUserID,
    })),
  );
}

export const picturesOf = (fixtures: readonly Fixture[]): readonly FixturePicture[] =>
  fixtures.flatMap(({ pictures }) => pictures);

/** What the company hears of a fixture. Of what went back it hears how many that were, below 0. */
function lineOf(fixture: Fixture) {
  const { AvailableFixtureQty, IsAssignedToOtherCustomer, known, state } = fixture;
  const expected = known ? known.FixtureQty : IsAssignedToOtherCustomer ? null : AvailableFixtureQty;
  const same = {
    ItemID: fixture.ItemID,
    ItemBatch: fixture.ItemBatch,
    ItemUnitListID: fixture.ItemUnitListID,
    FixtureCheckNote: fixture.FixtureNote || null,
    FixtureItemReceivedDate: fixture.FixtureItemReceivedDate,
    FixtureItemValue: fixture.FixtureItemValue,
    IsAssignedToOtherCustomer,
    FixtureCustodyID: known?.FixtureCustodyID ?? null,
  };
  if (state === 'takenBack') {
    const gone = -(expected || AvailableFixtureQty);
    return {
      ...same,
      FixtureUsageID: 0,
      FixtureStatusID: 0,
      FixtureCheckActualQty: gone,
      FixtureCheckAvailableQty: gone,
      FixtureCheckUtilizedQty: 0,
      ItemIsExist: 1 as const,
      FixtureCheckActionID: FixtureAction.removed,
    };
  }
  const isThere = state === 'there';
  return {
    ...same,
    FixtureUsageID: fixture.FixtureUsageID ?? 0,
    FixtureStatusID: fixture.FixtureStatusID ?? 0,
    FixtureCheckActualQty: isThere ? AvailableFixtureQty : 0,
    FixtureCheckAvailableQty: expected,
    FixtureCheckUtilizedQty: isThere ? fixture.UsedFixtureQty : 0,
    ItemIsExist: isThere ? (1 as const) : (0 as const),
    FixtureCheckActionID: known ? FixtureAction.checked : FixtureAction.added,
  };
}
