/**
 * Every shelf of a shop is looked at twice: before it is filled, and after. What was found is saved shelf by shelf; who leaves too early is asked
 * why.
 */
import { sumOf } from '../../base/arrays.ts';
import { toTolkaString } from '../../base/dates.ts';
import { MenuState } from '../../core/menu/menuEntries.ts';
import type { Right } from '../../core/product/privileges.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import {
  bfruLocationTrackFillingDetail,
  bfruLocationTrackHeader,
  type LocationTrackHeader,
  type LocationTrackLine,
} from '../../data/tables/locationTrackings.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import { agree, type Check } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { locationSearch, readShop, type ShopLocation, Stage, TrackMode } from '../tracking/shop.ts';
import { findTracking, type NotedPicture, readNoted, readPictures } from '../tracking/VisitTracking.ts';
import { ItemsPage } from './ItemsPage.ts';
import { LocationCheck } from './LocationCheck.ts';

/** The value of `LocationEntryMode` with which nobody has to scan a shelf first. */
const BY_TAP = 1;

/**
 * A shelf with what was noted of it in this visit. Both added fields are worked out in `#read`, so
 * they are as old as the last reading.
 */
export interface StagedLocation extends ShopLocation {
  stage: number;
  isMissingItems: boolean;
}

interface Facts {
  screen: LocationTrackingController;
}
/**
 * Counts shelves of one mode that are not finished; one looked at only before filling still
 * counts. With stages open, before and done in that mode the result is 2.
 */
const open = ({ screen }: Facts, mode: number) =>
  screen.locations.filter((one) => one.LocationTrackModeID === mode && one.stage !== Stage.done).length;

/** What is asked of whoever leaves, in this order. */
const leavingChecks: readonly Check<Facts>[] = [
  (facts) => {
    const count = open(facts, TrackMode.optional);
    return count > 0 ? { message: 'WarrningTRKLOCMessage', params: [count], isQuestion: true } : undefined;
  },
  ({ screen }) => {
    // Without the setting the limit is infinite, so this check does not stop anybody. A deviation
    // exactly at the limit passes too.
    const deviation = screen.deviation;
    const most = screen.tolka.getSetting('LocationTrackingPercentage', Number.POSITIVE_INFINITY);
    return deviation > most
      ? { message: 'ItemBeforeLessThanAfter', approval: 'BREAKLOCPERCENT', covers: { percent: deviation } }
      : undefined;
  },
  (facts) => {
    const count = open(facts, TrackMode.must);
    return count > 0
      ? {
          message: 'BREAKTRKLOCMessage',
          params: [count],
          approval: 'BREAKTRKLOC',
          covers: { shelves: count },
        }
      : undefined;
  },
];

/**
 * `#read` fills the headers, lines, pictures and shelves together; `#checkOf` builds a check from
 * them, `items` edits and saves it, and `confirmed` reads again. Between readings these fields do
 * not follow what is entered.
 */
export class LocationTrackingController extends ScreenController {
  readonly asker = new UserAsker(this.app);
  locations: readonly StagedLocation[] = [];
  #headers: readonly LocationTrackHeader[] = [];
  #lines: readonly LocationTrackLine[] = [];
  #pictures: readonly (NotedPicture & { LocationID: number })[] = [];
  searchtext = '';
  /** Whether a shelf was confirmed since the screen was opened. */
  #hasBegun = false;
  /**
   * Created before `unsaved` exists, so the page reaches `unsaved` in its callbacks and not while
   * it is being built.
   */
  readonly items = new ItemsPage(this);
  /**
   * `entered` is what `initPanel` gets back from `takeUp`. It holds `hasBegun` as well, so that
   * the questions on leaving still come after a restart. Just an open check with changes counts as
   * work that would be missed.
   */
  readonly unsaved = new UnsavedWork(this, {
    entered: () => ({ check: this.items.check?.kept, hasBegun: this.#hasBegun }),
    isMissed: (): boolean => this.items.check?.isChanged === true,
    question: () => 'cancelLocationTrackingItem',
  });

  right = (): Right => ({ makes: ['LOCATIONTRACK'] });

  /**
   * A kept check can be rebuilt only after the shelves have been read, because it needs its
   * location. If its shelf is no longer among them, it is dropped and the list of shelves stays
   * open.
   */
  async initPanel(): Promise<unknown> {
    const { check: kept, hasBegun = false } = this.unsaved.takeUp() ?? {};
    this.#hasBegun = hasBegun;
    await this.core.busy('loadingLocations', () => this.data.transaction((tx) => this.#read(tx)));
    if (this.locations.length === 0) return this.refuse('NoLocation');
    this.openPage({ name: 'locations', titlebar: this.definition.titlebar });
    const location = this.locations.find(({ LocationID }) => LocationID === kept?.LocationID);
    if (!kept || !location) return undefined;
    const check = this.#checkOf(location, kept.isAfter);
    // Restored before `open`, which fills the form from the details. The check still compares
    // itself with what was just read, so restored entries that differ from it count as changes.
    check.restore(kept);
    await this.items.open(check);
    return undefined;
  }

  async #read(tx: Transaction): Promise<void> {
    const { app, core } = this;
    const shop = await readShop(tx, core.getIntSetting('VisitCustomerID', 0));
    // These three have to be set before the shelves are mapped, as `#checkOf` reads them.
    this.#headers = await readNoted(app, tx, bfruLocationTrackHeader);
    this.#lines = await readNoted(app, tx, bfruLocationTrackFillingDetail);
    this.#pictures = await readPictures(app, tx);
    this.locations = shop.map((location) => {
      const header = this.#headers.find(({ LocationID }) => LocationID === location.LocationID);
      const stage = header?.LocationTrackStageID ?? Stage.open;
      // Built just to judge missing items; the stage it is made for makes no difference to that,
      // since `isMissingItems` looks at the availability, which both stages write to the same
      // column.
      const before = this.#checkOf(location, false);
      return {
        ...location,
        stage,
        isMissingItems: stage !== Stage.open && before.isMissingItems(this.countsShortages),
      };
    });
  }

  /**
   * Lines are shared by both stages, but pictures are narrowed to the action of the stage, so a
   * check before filling does not see those taken after it.
   */
  #checkOf(location: ShopLocation, isAfter: boolean): LocationCheck {
    const isIts = (one: { LocationID: number }) => one.LocationID === location.LocationID;
    const action = this.items.pictureOf(isAfter);
    return new LocationCheck(location, isAfter, {
      header: this.#headers.find(isIts),
      lines: this.#lines.filter(isIts),
      pictures: this.#pictures.filter((one) => isIts(one) && one.PictureActionID === action),
      now: toTolkaString(this.core.getDate()),
    });
  }

  /**
   * True unless the setting is 1. It changes the order of the keypad fields and what counts as
   * missing: with shortages, an item marked 2; without them, anything other than 1.
   */
  get countsShortages(): boolean {
    return this.tolka.getSetting('QtyBeforeOrShortageQty', 0) !== 1;
  }

  /** By how many percent what stands there after filling differs from before, on shelves that were looked at twice. */
  get deviation(): number {
    const done = this.locations
      .filter(({ stage }) => stage === Stage.done)
      .map(({ LocationID }) => LocationID);
    // Only lines of finished shelves count, since the others have no full pair of counts yet.
    const lines = this.#lines.filter(({ LocationID }) => done.includes(LocationID));
    const before = sumOf(lines, ({ ItemQtyBeforeFilling }) => ItemQtyBeforeFilling ?? 0);
    const after = sumOf(lines, ({ ItemQtyAfterFilling }) => ItemQtyAfterFilling ?? 0);
    // 40 before and 50 after give 25, and so do 40 and 30, as the sign is dropped. The sums run
    // over all finished shelves, so a surplus on one can cancel a shortfall on another. With
    // nothing counted before, the result is 0, which avoids dividing by zero.
    return before === 0 ? 0 : (100 * Math.abs(before - after)) / before;
  }

  // Going to a shelf ------------------------------------------------------------------------------------------------

  readonly #search = locationSearch(this);
  get found(): readonly StagedLocation[] {
    return this.#search(this.searchtext)(this.locations);
  }
  onLocationSearchFieldChange({ value }: LabelChange): void {
    this.searchtext = value;
  }
  async onLocationFootTap({ key }: KeyTap): Promise<void> {
    if (key === 'barcode') await this.device.showBarcodeScanner();
  }

  /** Filling begins when all shelves that have to be looked at have been. */
  async enter(location: StagedLocation, isAfter: boolean, isScanned = false): Promise<void> {
    const { approvals } = this.asker;
    // Filling is too early if this shelf was not looked at, whatever its mode, or if any
    // compulsory shelf is still untouched.
    const isTooEarly =
      location.stage === Stage.open ||
      this.locations.some((one) => one.LocationTrackModeID === TrackMode.must && one.stage === Stage.open);
    if (isAfter && isTooEarly) return this.core.showMessage('CheckBeforeFirst');
    if (!isAfter && location.stage === Stage.done) return this.core.showMessage('CheckBeforeNotAllowed');
    // Where the setting is absent a shelf has to be scanned. A tap then needs an approval for this
    // shelf, which is asked after the stage rules so that nobody approves an entry that is refused
    // anyway.
    const mayTap = this.tolka.getSetting('LocationEntryMode', 0) === BY_TAP;
    const asked = { messageCode: 'EnterLocationBarcode' };
    if (!isScanned && !mayTap && !(await approvals.ask('BREAKETRLOC', asked, location.LocationID))) return;
    await this.items.open(this.#checkOf(location, isAfter));
  }

  async readBarcode(code: string): Promise<void> {
    // On the page of items a code means an item, on the list a shelf. On the other pages it is
    // ignored.
    if (this.page?.name === 'items') return this.items.readBarcode(code);
    if (this.page?.name !== 'locations') return;
    const location = this.locations.find(({ LocationBarcode }) => LocationBarcode === code);
    if (!location) return this.core.showMessage('InvalidBarcode', [code]);
    // The stage chooses the check: an untouched shelf opens for before filling, any other for
    // after. `enter` still applies its rules.
    await this.enter(location, location.stage !== Stage.open, true);
  }

  /** A shelf was confirmed. */
  async confirmed(): Promise<void> {
    // From now on, leaving the screen goes through the checks. The reading that follows brings the
    // new stage of the shelf into the list and into the deviation.
    this.#hasBegun = true;
    await this.data.transaction((tx) => this.#read(tx));
  }

  // Leaving ---------------------------------------------------------------------------------------------------------

  async onBackButtonTap(): Promise<boolean> {
    // The answer true holds the user on the screen, false lets the going back take its course.
    // With a page still on top, or no shelf confirmed, nothing is asked.
    if (this.containerList.length > 0) return false;
    if (!this.#hasBegun) return false;
    const { asker, data, menu } = this;
    if (!(await agree(leavingChecks, { screen: this }, asker))) return true;
    if (this.locations.some(({ isMissingItems }) => isMissingItems)) {
      const reason = await asker.approvals.askReasons('LOCATIONNOITM');
      if (!reason) return true;
    }
    // An approval can let somebody leave with compulsory shelves unfinished, so this is counted
    // again and the menu then shows the work as not completed.
    const isDone = open({ screen: this }, TrackMode.must) === 0;
    await data.transaction(async (tx) => {
      // The approvals are saved under the key of the visit's tracking. Without a tracking they are
      // skipped, but the state of the menu is stored all the same.
      const tracking = await findTracking(this.app, tx);
      if (tracking) {
        const { LocationTrackDate: date, LocationTrackNumber: number, LocationTrackTypeID: type } = tracking;
        await asker.approvals.save(tx, { type, number, date });
      }
      menu.storeOperationState(
        tx,
        'merch-locationtracking',
        isDone ? MenuState.Finished : MenuState.NotCompleted,
      );
    });
    // Comes after the transaction, so that the menu reads the state just stored.
    await menu.reloadMenuStatus();
    return false;
  }
}
