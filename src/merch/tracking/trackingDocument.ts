/** The tracking of a shop as it was noted in this visit, and back into the document. */
import type { App } from '../../app.ts';
import { grouped } from '../../base/arrays.ts';
import { type Gallery, PictureAction } from '../../core/images/album.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import {
  bfruLocationTrackDisplayArea,
  bfruLocationTrackDisplayAreaPictures,
  bfruLocationTrackDisplayAreaReason,
  bfruLocationTrackFillingDateDetail,
  bfruLocationTrackFillingDetail,
  bfruLocationTrackHeader,
  type LocationTrackLine,
} from '../../data/tables/locationTrackings.ts';
import type { PictureData } from '../../data/tables/visits.ts';
import type { DisplayCheck, DisplayState } from './displays.ts';
import { enteredIn, fromLine, hasDates, type ItemEntry, toDates, toLine } from './entries.ts';
import { readShop, Stage } from './shop.ts';
import { type TrackedItem, type TrackedLocation, Tracking, type TrackingRules } from './Tracking.ts';
import { readNoted, type VisitTracking } from './VisitTracking.ts';

// Reading -------------------------------------------------------------------------------------------------------------

const PICTURES_OF_DISPLAYS = sql<
  Pick<PictureData, 'PictureID' | 'PictureTakeTime' | 'PictureNotes' | 'PictureRankID'> & {
    LocationID: number;
    RentalAreaID: number;
  },
  [number: string]
>`
  SELECT p.LocationID, p.RentalAreaID, p.PictureID, p.PictureTakeTime, d.PictureNotes, d.PictureRankID
  FROM bfruLocationTrackDisplayAreaPictures p LEFT JOIN bfruPicturesData d ON d.PictureID = p.PictureID
  WHERE p.LocationTrackNumber = ? ORDER BY p.Id`;

/** Locations that are left out on this device: in each visit, or in the one of this number only. */
const SKIPPED = 'SkippedLocations';
interface Skipped {
  LocationID: number;
  only?: string;
}
const visitOf = ({ action }: App, tx: Transaction): string => {
  const { LogJourneyID, LogVisitID } = action.getLogState(tx);
  return `${LogJourneyID} ${LogVisitID}`;
};

/** The shop of the visited customer, with what was noted there in this visit. */
export async function readTracking(
  app: App,
  tx: Transaction,
  config: { rules: TrackingRules; keep: (key: string, entered: object | undefined) => void },
): Promise<Tracking> {
  const { core, utils } = app;
  const shop = await readShop(tx, core.getIntSetting('VisitCustomerID', 0));
  // Prices are typed with the decimals of money, and compared with these.
  for (const { place } of shop.flatMap(({ items }) => items))
    if (place.ItemPrice !== null) place.ItemPrice = utils.toMoney(place.ItemPrice);
  const tracking = new Tracking(shop, { ...config, now: () => core.getDate() });
  const lines = new Map(
    (await readNoted(app, tx, bfruLocationTrackFillingDetail)).map((line) => [keyOf(line), line]),
  );
  const dates = grouped(await readNoted(app, tx, bfruLocationTrackFillingDateDetail), keyOf);
  const entries = tracking.items.flatMap((item): [TrackedItem, ItemEntry][] => {
    const line = lines.get(keyOf(item.place));
    return line ? [[item, fromLine(line, dates.get(keyOf(line)) ?? [])]] : [];
  });
  tracking.takeNoted(new Map(entries));
  const headers = new Map(
    (await readNoted(app, tx, bfruLocationTrackHeader)).map((header) => [header.LocationID, header]),
  );
  const visit = visitOf(app, tx);
  const skipped = new Map(
    core
      .getObjectSetting<readonly Skipped[]>(SKIPPED, [])
      .filter(({ only }) => !only || only === visit)
      .map(({ LocationID, only }) => [LocationID, only ? 3 : 2] as const),
  );
  const displays = await readDisplays(app, tx);
  for (const location of tracking.locations) {
    const { LocationID } = location;
    const header = headers.get(LocationID);
    Object.assign(location, {
      LocationSkipMode: skipped.get(LocationID) ?? 1,
      NumberOfLocations: header?.NumberOfLocations ?? null,
      LocationTrackStartTime: header?.LocationTrackStartTime ?? null,
      LocationTrackEndTime: header?.LocationTrackEndTime ?? null,
      LocationTrackFillingStartTime: header?.LocationTrackFillingStartTime ?? null,
      display: displays(location),
    });
  }
  return tracking;
}

async function readDisplays(app: App, tx: Transaction): Promise<(location: TrackedLocation) => DisplayCheck> {
  const areas = await readNoted(app, tx, bfruLocationTrackDisplayArea);
  const reasons = await readNoted(app, tx, bfruLocationTrackDisplayAreaReason);
  const number = areas[0]?.LocationTrackNumber;
  const pictures = number ? await tx.getData(PICTURES_OF_DISPLAYS, number) : [];
  return ({ LocationID, display }) => {
    const ofArea = <Row extends { LocationID: number; RentalAreaID: number }>(
      rows: readonly Row[],
      area: number,
    ) => rows.filter((row) => row.LocationID === LocationID && row.RentalAreaID === area);
    const galleryOf = (area: number): Gallery | [] => {
      const taken = ofArea(pictures, area).map(({ LocationID: _, RentalAreaID: __, ...picture }) => ({
        ...picture,
        IsSelected: 0 as const,
        _IsAttachment: 0 as const,
      }));
      return taken.length > 0
        ? [{ PictureGroupIndex: 1, BeforePicList: [], AfterPicList: [] }, ...taken]
        : [];
    };
    const [whole] = ofArea(areas, WHOLE);
    return {
      LocationDisplayStatusID: (whole?.LocationDisplayStatusID ?? null) as DisplayState,
      LocationDisplayNote: whole?.LocationDisplayNote ?? null,
      pictures: galleryOf(WHOLE),
      rentals: display.rentals.map((rental) => {
        const [area] = ofArea(areas, rental.RentalAreaID);
        return {
          ...rental,
          RentalLocationDisplayStatusID: (area?.RentalLocationDisplayStatusID ?? null) as DisplayState,
          RentalAreaNote: area?.RentalAreaNote ?? null,
          ReasonUseACID: ofArea(reasons, rental.RentalAreaID)[0]?.ReasonUseACID ?? null,
          pictures: galleryOf(rental.RentalAreaID),
        };
      }),
    };
  };
}

/** In the place of a rental area: the display itself. */
const WHOLE = 0;

// Saving --------------------------------------------------------------------------------------------------------------

/** Notes all that was entered since the last time, and what was taken back, in the transaction that confirms it. */
export async function noteTracking(
  app: App,
  tracking: Tracking,
  noted: VisitTracking,
  tx: Transaction,
  save: DocumentSave,
): Promise<void> {
  const idsIn = (rows: readonly { LocationID: number }[]) =>
    new Set(rows.map(({ LocationID }) => LocationID));
  const known = await noted.read(bfruLocationTrackHeader);
  const headers = idsIn(known);
  const displays = idsIn(await noted.read(bfruLocationTrackDisplayArea));
  const looked = tracking.locations.filter(
    (location) => isEntered(location) || headers.has(location.LocationID),
  );
  for (const location of looked.filter((one) => tracking.isChanged(one))) {
    await noteLocation(noted, location, save);
    if (isDisplayChecked(location) || displays.has(location.LocationID))
      await noteDisplay(noted, location.LocationID, location.display);
    await logLocation(app, tx, { location, noted, save });
  }

  const lines = new Map(
    (await noted.read(bfruLocationTrackFillingDetail)).map((line) => [keyOf(line), line]),
  );
  const countedTwice = idsIn(known.filter((header) => header.LocationTrackStageID === Stage.done));
  const items = looked
    .flatMap((location) => location.items)
    .filter((item) => lines.has(keyOf(placeOf(item))) || (tracking.isChanged(item) && hasEntry(item)));
  const changed = items.filter((item) => tracking.isChanged(item));
  const lineOf = (item: TrackedItem, entry: ItemEntry) => {
    const line = lines.get(keyOf(placeOf(item)));
    const counted = countedTwice.has(item.location.LocationID) ? line : undefined;
    return {
      ...placeOf(item),
      ...toLine(entry, item.place.ItemPrice),
      ...(counted && leftOf(counted, entry)),
    };
  };
  await noted.noteItems(
    changed.map((item) => lineOf(item, item)),
    changed.map((item) => lineOf(item, tracking.notedOf(item))),
  );
  const knownDates = await noted.read(bfruLocationTrackFillingDateDetail);
  const dated = items.flatMap((item) => toDates(item).map((date) => ({ ...placeOf(item), ...date })));
  if (dated.length > 0 || knownDates.length > 0)
    await noted.replace(bfruLocationTrackFillingDateDetail, {}, dated);

  noteSkipped(app, tracking, tx);
}

/** What was counted after the filling follows from nothing else: it stays, with what was put there since. */
const leftOf = (line: LocationTrackLine, { FilledQty }: ItemEntry) =>
  line.ItemQtyAfterFilling !== null && {
    ItemQtyAfterFilling: line.ItemQtyAfterFilling + (FilledQty ?? 0) - (line.ItemFilledQty ?? 0),
  };

/** Keeps on this device which locations are left out, of which the company hears nothing. Whether that has changed. */
export function noteSkipped(app: App, { locations }: Tracking, tx: Transaction): boolean {
  const only = visitOf(app, tx);
  const skipped = locations
    .filter(({ LocationSkipMode }) => LocationSkipMode !== 1)
    .map(({ LocationID, LocationSkipMode }) => ({ LocationID, ...(LocationSkipMode === 3 && { only }) }));
  const inShop = new Set(locations.map(({ LocationID }) => LocationID));
  const before = app.core.getObjectSetting<readonly Skipped[]>(SKIPPED, []);
  const elsewhere = before.filter((one) => !one.only && !inShop.has(one.LocationID));
  const all = [...elsewhere, ...skipped];
  tx.setSetting(SKIPPED, all.length > 0 ? JSON.stringify(all) : null);
  return JSON.stringify(all) !== JSON.stringify(before);
}

/**
 * Of how many locations the document of the visit tells: those entered here, and those that other screens have noted. Without any it would
 * be empty.
 */
export async function countNoted(app: App, { locations }: Tracking): Promise<number> {
  const noted = await app.data.transaction((tx) => readNoted(app, tx, bfruLocationTrackHeader));
  const entered = locations.filter(isEntered);
  return new Set([...noted, ...entered].map(({ LocationID }) => LocationID)).size;
}

const placeOf = ({ item, location }: TrackedItem) => ({
  LocationID: location.LocationID,
  ItemID: item.ItemID,
});
const keyOf = ({ ItemID, LocationID }: { ItemID: number; LocationID: number }) => `${LocationID} ${ItemID}`;
const hasEntry = (item: TrackedItem): boolean => Object.keys(enteredIn(item)).length > 0;
const isDisplayChecked = ({ display }: TrackedLocation): boolean =>
  display.LocationDisplayStatusID !== null ||
  display.LocationDisplayNote !== null ||
  display.pictures.length > 0 ||
  display.rentals.some(
    (rental) =>
      rental.RentalLocationDisplayStatusID !== null ||
      rental.RentalAreaNote !== null ||
      rental.pictures.length > 0,
  );
/** What is known of the storeroom alone says nothing of a location that nobody has looked at. */
const isEntered = (location: TrackedLocation): boolean =>
  (location.LocationTrackStartTime !== null && location.items.some(hasEntry)) ||
  location.NumberOfLocations !== null ||
  isDisplayChecked(location);

async function noteLocation(
  noted: VisitTracking,
  location: TrackedLocation,
  save: DocumentSave,
): Promise<void> {
  const { items, LocationID, LocationTrackEndTime, LocationTrackStartTime } = location;
  await noted.note(LocationID, {
    LocationTrackStartTime: LocationTrackStartTime ?? save.date,
    LocationTrackEndTime: LocationTrackEndTime ?? save.date,
    LocationTrackFillingStartTime: location.LocationTrackFillingStartTime,
    NumberOfLocations: location.NumberOfLocations,
    ...(items.some(hasDates) && { HasExpiryTracking: 1 }),
  });
}

/** When it was looked at, and when it was filled. */
async function logLocation(
  { action }: App,
  tx: Transaction,
  { location, noted, save }: { location: TrackedLocation; noted: VisitTracking; save: DocumentSave },
): Promise<void> {
  const { LocationID, LocationTrackFillingStartTime: filling } = location;
  const { LocationTrackNumber, LocationTrackTypeID } = noted.name;
  const document = [LocationID, LocationTrackTypeID, LocationTrackNumber, save.date] as const;
  const end = location.LocationTrackEndTime ?? save.date;
  if (filling) await save.demand(action.onLocationFilling(tx, ...document, filling, end));
  const start = location.LocationTrackStartTime ?? save.date;
  await save.demand(action.onLocationSTAfter(tx, ...document, start, end));
}

async function noteDisplay(
  noted: VisitTracking,
  LocationID: number,
  { LocationDisplayNote, LocationDisplayStatusID, pictures, rentals }: DisplayCheck,
): Promise<void> {
  const LocationTrackDisplayID = crypto.randomUUID();
  const of = { LocationID, LocationTrackDisplayID };
  const whole = { LocationDisplayStatusID, LocationDisplayNote };
  await noted.replace(bfruLocationTrackDisplayArea, { LocationID }, [
    { ...of, RentalAreaID: WHOLE, ...whole, RentalLocationDisplayStatusID: null, RentalAreaNote: null },
    ...rentals.map(({ RentalAreaID, RentalAreaNote, RentalLocationDisplayStatusID }) => ({
      ...of,
      RentalAreaID,
      ...whole,
      RentalLocationDisplayStatusID,
      RentalAreaNote,
    })),
  ]);
  await noted.replace(
    bfruLocationTrackDisplayAreaReason,
    { LocationID },
    rentals.flatMap(({ ReasonUseACID, RentalAreaID }) =>
      ReasonUseACID === null ? [] : [{ ...of, RentalAreaID, ReasonUseACID }],
    ),
  );
  const before = await noted.read(bfruLocationTrackDisplayAreaPictures, LocationID);
  const taken = [{ RentalAreaID: WHOLE, pictures }, ...rentals].flatMap(
    ({ pictures: [, ...own], RentalAreaID }) => own.map((picture) => ({ RentalAreaID, picture })),
  );
  await noted.replace(
    bfruLocationTrackDisplayAreaPictures,
    { LocationID },
    taken.map(({ picture, RentalAreaID }) => ({
      LocationID,
      RentalAreaID,
      PictureID: picture.PictureID,
      PictureTakeTime: picture.PictureTakeTime,
    })),
  );
  await noted.replacePicturesData(
    LocationID,
    before.map(({ PictureID }) => PictureID),
    taken.map(({ picture }) => ({ ...picture, PictureActionID: PictureAction.other })),
  );
}
