/**
 * How much of each shelf is the company's. Some companies count the faces of all brands, category by category; others measure how much room the
 * goods take. What is measured is saved shelf by shelf.
 */
import type { Right } from '../../core/product/privileges.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { ItemBrand, Location, LocationBrand, SharingUnit } from '../../data/tables/locations.ts';
import {
  bfruLocationTrackHeader,
  bfruLocationTrackSharing,
  bfruLocationTrackSharingUnitDetail,
} from '../../data/tables/locationTrackings.ts';
import { readLocations } from '../../documents/shop.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import { agree, type Check } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import type { AtLocation } from '../tracking/LocationPager.ts';
import { locationSearch } from '../tracking/shop.ts';
import { readNoted, saveTracking, type VisitTracking } from '../tracking/VisitTracking.ts';
import { FacesPage } from './FacesPage.ts';
import { MeasuresPage } from './MeasuresPage.ts';
import { DIMENSIONS, type Measures, unitMeasures } from './shares.ts';
import texts from './texts.ts';

/** A brand on a shelf, with what was counted of it. */
export interface SharingBrand extends LocationBrand, ItemBrand {
  LocationSharingFaces: number | null;
}

export interface SharedLocation extends Location {
  readonly units: readonly SharingUnit[];
  readonly brands: readonly SharingBrand[];
  measures: Measures;
  /** Whether it was saved in this visit. */
  HaveLocationTrack: boolean;
}

const BRANDS = sql<LocationBrand & ItemBrand, [customerId: number]>`
  SELECT p.*, b.ItemBrandNameLan1, b.ItemBrandNameLan2, b.ItemBrandNameLan3, b.ItemBrandNameLan4, b.ItemBrandIsCompetitor
  FROM bfrdLocationItemBrand p JOIN bfrdItemBrand b ON b.ItemBrandID = p.ItemBrandID
    JOIN bfrdLocation l ON l.LocationID = p.LocationID
  WHERE l.CustomerID = ? ORDER BY p.CategoryID, b.ItemBrandIsCompetitor, p.ItemBrandID`;
const UNITS = sql<SharingUnit>`
  SELECT * FROM bfrdLocationCategoryShelfSharingUnit WHERE ShelfSharingUnitIsActive = 1 ORDER BY ShelfSharingUnitNumber`;

/** The value of `ShareOfShelfScreenMode` with which faces are counted. */
const FACES = 1;
/** The values of `LocationSharingModeID`. */
const SharingMode = { none: 1, must: 2, optional: 3 } as const;

/** Which shelves are wanted. */
export const filters = {
  All: { text: texts.all, shows: () => true },
  MustTrack: { text: texts.must, shows: (mode: number | null) => mode === SharingMode.must },
  OptionalTracking: { text: texts.optional, shows: (mode: number | null) => mode === SharingMode.optional },
  NoTracking: { text: texts.notWanted, shows: (mode: number | null) => mode === SharingMode.none },
} as const;

interface Facts {
  screen: ShelfSharingController;
}
const isOptionalDone: Check<Facts> = ({ screen }) =>
  screen.open(SharingMode.optional).length > 0
    ? {
        message: 'WarrningTRKLOCMessage',
        params: [screen.open(SharingMode.optional).length],
        isQuestion: true,
      }
    : undefined;
/** What has to be measured may stay open, if a supervisor allows it. Some companies want a reason with it. */
const isMustDone: Check<Facts> = ({ screen }) => {
  const shelves = screen.open(SharingMode.must).length;
  if (shelves === 0) return undefined;
  return {
    message: 'BREAKTR',
    approval: 'ACNoSharing',
    covers: { shelves },
    details: { reasons: 'ifWanted' },
  };
};

export class ShelfSharingController extends ScreenController<AtLocation> {
  readonly asker = new UserAsker(this.app);
  locations: readonly SharedLocation[] = [];
  readonly faces = new FacesPage(this);
  readonly measures = new MeasuresPage(this);
  /** What was entered and is not saved yet, by the numbers of the locations. */
  readonly unsaved = new UnsavedWork(this, {
    entered: () => ({
      shelves: this.locations
        .filter(({ LocationID }) => this.changed.has(LocationID))
        .map(({ brands, LocationID, measures }) => ({
          LocationID,
          measures,
          faces: brands.map(({ LocationSharingFaces }) => LocationSharingFaces),
        })),
    }),
    isMissed: (): boolean => this.changed.size > 0,
    question: () => 'CancelShelfSharing',
  });
  readonly changed = new Set<number>();
  searchtext = '';
  Filter: keyof typeof filters = 'All';

  right = (): Right => ({ makes: ['LOCATIONTRACK'] });

  async initPanel({ LocationID }: AtLocation): Promise<unknown> {
    const { core, data, tolka } = this;
    if (tolka.isHoliday()) return this.refuse('NoPrivilegeToAccess');
    const all = await core.busy('loadingLocations', () => data.transaction((tx) => this.#read(tx)));
    this.locations = all.filter((one) => LocationID === undefined || one.LocationID === LocationID);
    if (this.locations.length === 0) return this.refuse('NoLocations');
    for (const { faces, LocationID, measures } of this.unsaved.takeUp()?.shelves ?? []) {
      const location = this.locations.find((one) => one.LocationID === LocationID);
      if (!location) continue;
      location.measures = measures;
      for (const [index, brand] of location.brands.entries())
        brand.LocationSharingFaces = faces[index] ?? null;
      this.changed.add(LocationID);
    }
    this.openPage({ name: 'locations', titlebar: this.definition.titlebar });
    return undefined;
  }

  get countsFaces(): boolean {
    return this.tolka.getSetting('ShareOfShelfScreenMode', FACES) === FACES;
  }

  async #read(tx: Transaction): Promise<SharedLocation[]> {
    const { app, core } = this;
    const CustomerID = core.getIntSetting('VisitCustomerID', 0);
    const units = await tx.getKept(UNITS);
    const brands = await tx.getData(BRANDS, CustomerID);
    const headers = await readNoted(app, tx, bfruLocationTrackHeader);
    const faces = await readNoted(app, tx, bfruLocationTrackSharing);
    const measured = await readNoted(app, tx, bfruLocationTrackSharingUnitDetail);
    return (await readLocations(tx, CustomerID)).map((location) => {
      const { LocationCategoryID, LocationID } = location;
      const header = headers.find((one) => one.LocationID === LocationID);
      const ofUnits = measured.filter((one) => one.LocationID === LocationID);
      return {
        ...location,
        units: units.filter((one) => one.LocationCategoryID === LocationCategoryID),
        brands: brands
          .filter((one) => one.LocationID === LocationID)
          .map((brand) => ({
            ...brand,
            LocationSharingFaces:
              faces.find(
                (one) =>
                  one.LocationID === LocationID &&
                  one.CategoryID === brand.CategoryID &&
                  one.ItemBrandID === brand.ItemBrandID,
              )?.LocationSharingFaces ?? null,
          })),
        measures: Object.fromEntries([
          ...DIMENSIONS.map((name) => [name, header?.[name] ?? null]),
          ...ofUnits.flatMap((unit) => {
            const [actual, total] = unitMeasures(unit.LocationSharingUnitID);
            return [
              [actual, unit.LocationSharingUnitQty],
              [total, unit.LocationSharingTotalUnitQty],
            ];
          }),
        ]) as Measures,
        HaveLocationTrack: (header?.LocationSharingPercent ?? null) !== null,
      };
    });
  }

  keep({ LocationID }: SharedLocation): void {
    this.changed.add(LocationID);
    this.unsaved.keep();
  }

  /** Saves the share of a location, with what it was measured by. */
  async save(
    location: SharedLocation,
    share: number,
    write: (tracking: VisitTracking) => Promise<unknown>,
  ): Promise<boolean> {
    const { action, app, core } = this;
    const { LocationID } = location;
    const saved = await saveTracking(app, this.asker.approvals, async (tracking, tx, save) => {
      await write(tracking);
      const dt = { LocationSharingPercent: share };
      await tx.updateData({ bfrdLocation: [{ pk: { LocationID }, dt }] });
      await save.stampCustomer(core.getIntSetting('VisitCustomerID', 0), 'LastShareOfShelf');
      const { LocationTrackNumber, LocationTrackTypeID } = tracking.name;
      await save.demand(
        action.onConfirmLocationsharing(tx, LocationID, LocationTrackTypeID, LocationTrackNumber, save.date),
      );
    });
    if (!saved) return false;
    Object.assign(location, { HaveLocationTrack: true, LocationSharingPercent: share });
    this.changed.delete(LocationID);
    this.unsaved.keep();
    return true;
  }

  // The shelves -----------------------------------------------------------------------------------------------------

  readonly #search = locationSearch(this);
  get found(): readonly SharedLocation[] {
    const wanted = this.locations.filter((one) => filters[this.Filter].shows(one.LocationSharingModeID));
    return this.#search(this.searchtext)(wanted);
  }
  onSearchChange({ value }: LabelChange): void {
    this.searchtext = value;
  }
  onFilterTap({ key }: KeyTap): void {
    if (key in filters) this.Filter = key as keyof typeof filters;
  }
  onFootTap(tap: KeyTap): unknown {
    return this.countsFaces ? this.faces.onFootTap(tap) : this.measures.onFootTap(tap);
  }

  /** Shelves with this duty whose share is still to be measured. */
  open(mode: number): readonly SharedLocation[] {
    return this.locations.filter((one) => one.LocationSharingModeID === mode && !one.HaveLocationTrack);
  }

  /** What is still to be counted may stay so, if somebody allows it. One shelf alone is nobody's whole round. */
  async onBackButtonTap(): Promise<boolean> {
    if (this.containerList.length > 0) return false;
    if (await this.unsaved.stays()) return true;
    if (!this.countsFaces || this.config.LocationID !== undefined) return false;
    if (!(await agree([isOptionalDone, isMustDone], { screen: this }, this.asker))) return true;
    await this.data.transaction((tx) => this.asker.approvals.save(tx));
    return false;
  }
}
