/** One shelf that is looked at before it is filled, or after: what is there of each item, and how the shelf itself is. It knows no screen. */
import type { LocationTrackHeader, LocationTrackLine } from '../../data/tables/locationTrackings.ts';
import type { ShopLocation } from '../tracking/shop.ts';
import { mustExist } from '../tracking/Tracking.ts';
import type { NotedPicture } from '../tracking/VisitTracking.ts';

type Noted = Pick<
  LocationTrackLine,
  | 'ItemIsAvailable'
  | 'ItemNumberOfFaces'
  | 'ItemPriceMatches'
  | 'ItemPriceTagging'
  | 'ItemUnitId'
  | 'ItemFillingNotes'
>;

/** An item on the shelf. What nobody has counted is null. */
export interface CheckedLine extends Noted {
  readonly item: ShopLocation['items'][number]['item'];
  readonly place: ShopLocation['items'][number]['place'];
  QtyBefore: number | null;
  QtyAfter: number | null;
  QtyShortage: number | null;
}

/** What is noted of the shelf itself. */
export interface ShelfDetails {
  LocationStatusID: number | null;
  LocationUsageID: number | null;
  PhysicalRankID: number | null;
  LocationTrackNotes: string | null;
  /** Whether it looks as planned; null where nobody was asked. */
  isVisibleChecked: 0 | 1 | null;
}

/** What is entered of an item, as plain data. */
export type EnteredLine = Omit<CheckedLine, 'item' | 'place'> & { ItemID: number };

export type QuantityField = 'QtyBefore' | 'QtyAfter' | 'QtyShortage';

/** What outlives a killed app. */
interface KeptCheck {
  LocationID: number;
  isAfter: boolean;
  startedAt: string;
  lines: readonly EnteredLine[];
  known: readonly EnteredLine[];
  details: ShelfDetails;
  pictures: readonly NotedPicture[];
  savedPictures: readonly NotedPicture[];
}

/** The value of `LocationTypeID` of a shelf whose state and use the company wants to know after filling. */
const OWN_FIXTURE = 3;
/** The values of `LocationPictureTrackMode`. */
const PICTURE_AFTER = [1, 3];
const PICTURE_BEFORE = [2, 3];

export class LocationCheck {
  readonly location: ShopLocation;
  readonly isAfter: boolean;
  readonly lines: readonly CheckedLine[];
  details: ShelfDetails;
  pictures: readonly NotedPicture[];
  /** What the document of the visit had of it when the shelf was opened. */
  known: readonly EnteredLine[];
  savedPictures: readonly NotedPicture[];
  /** When somebody came to it first in this visit. */
  startedAt: string;
  readonly #before: string;

  constructor(
    location: ShopLocation,
    isAfter: boolean,
    noted: {
      header?: LocationTrackHeader | undefined;
      lines: readonly LocationTrackLine[];
      pictures: readonly NotedPicture[];
      now: string;
    },
  ) {
    const { header, lines } = noted;
    this.location = location;
    this.isAfter = isAfter;
    this.pictures = noted.pictures;
    this.savedPictures = noted.pictures;
    this.startedAt = header?.LocationTrackStartTime ?? noted.now;
    const visible = isAfter ? header?.IsVisiblePlanogramAfter : header?.IsVisiblePlanogramBefore;
    this.details = {
      LocationStatusID: header?.LocationStatusID ?? null,
      LocationUsageID: header?.LocationUsageID ?? null,
      PhysicalRankID: header?.PhysicalRankID ?? null,
      LocationTrackNotes: header?.LocationTrackNotes ?? null,
      isVisibleChecked: visible ?? null,
    };
    const known = new Map(lines.map((line) => [line.ItemID, line]));
    this.lines = location.items.map(({ item, place }) => {
      const line = known.get(item.ItemID);
      return {
        item,
        place,
        QtyBefore: line?.ItemQtyBeforeFilling ?? null,
        QtyAfter: line?.ItemQtyAfterFilling ?? null,
        QtyShortage: line?.ItemQtyShortage ?? null,
        ItemIsAvailable: line?.ItemIsAvailable ?? 0,
        ItemNumberOfFaces: line?.ItemNumberOfFaces ?? null,
        ItemPriceMatches: line?.ItemPriceMatches ?? null,
        ItemPriceTagging: line?.ItemPriceTagging ?? null,
        ItemUnitId: line?.ItemUnitId ?? item.ItemUnitID1,
        ItemFillingNotes: line?.ItemFillingNotes ?? null,
      };
    });
    this.known = this.entered;
    this.#before = JSON.stringify(this.kept);
  }

  get entered(): readonly EnteredLine[] {
    return this.lines.map(({ item, place: _, ...line }) => ({ ItemID: item.ItemID, ...line }));
  }
  /** Whether anything was entered that is not saved. */
  get isChanged(): boolean {
    return JSON.stringify(this.kept) !== this.#before;
  }

  get kept(): KeptCheck {
    return {
      LocationID: this.location.LocationID,
      isAfter: this.isAfter,
      startedAt: this.startedAt,
      details: this.details,
      pictures: this.pictures,
      savedPictures: this.savedPictures,
      lines: this.entered,
      known: this.known,
    };
  }
  restore({ details, known, lines, pictures, savedPictures, startedAt }: KeptCheck): void {
    Object.assign(this, { details, known, pictures, savedPictures, startedAt });
    const entered = new Map(lines.map(({ ItemID, ...line }) => [ItemID, line]));
    for (const line of this.lines) Object.assign(line, entered.get(line.item.ItemID));
  }

  /** What was counted is there; a count of nothing is none. */
  enter(line: CheckedLine, field: QuantityField, value: number): void {
    line[field] = value;
    if (field === 'QtyBefore') line.ItemIsAvailable = value > 0 ? 1 : 2;
  }

  /** What has to be there and is not. Where shortages are counted, that is what was marked so. */
  isMissingItems(countsShortages: boolean): boolean {
    return this.lines.some((line) => {
      if (!mustExist({ location: this.location, place: line.place })) return false;
      return countsShortages ? line.ItemIsAvailable === 2 : line.ItemIsAvailable !== 1;
    });
  }

  /** What the company still wants to know of the shelf; nothing when it may be confirmed. */
  missing({
    mayTakePictures,
    wantsAllItems,
  }: {
    mayTakePictures: boolean;
    wantsAllItems: boolean;
  }): string | undefined {
    const { LocationPictureTrackMode, LocationTypeID } = this.location;
    const modes = this.isAfter ? PICTURE_AFTER : PICTURE_BEFORE;
    if (mayTakePictures && this.pictures.length === 0 && modes.includes(LocationPictureTrackMode ?? 0))
      return 'MustGetPicture';
    const { LocationStatusID, LocationUsageID } = this.details;
    if (
      this.isAfter &&
      LocationTypeID === OWN_FIXTURE &&
      (LocationStatusID === null || LocationUsageID === null)
    )
      return 'CheckFixtureStatus';
    if (wantsAllItems && this.lines.some(({ ItemIsAvailable }) => !ItemIsAvailable))
      return 'MustCheckAllItem';
    return undefined;
  }
}
