/**
 * A merchandiser walks through a shop, shelf by shelf: she counts what she finds, fetches what is missing, fills it in, and confirms all of it
 * at the end. What she sees of it is one of several pages over the same tracking, each a file of its own beside this one.
 */
import type { TemplateResult } from 'lit';
import { leavePictures } from '../../core/images/album.ts';
import type { Right } from '../../core/product/privileges.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Titlebar } from '../../core/screens/screen.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { readLocations } from '../../documents/shop.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import type { DisplayCheck } from '../tracking/displays.ts';
import { Picking } from '../tracking/Picking.ts';
import type { Tracking } from '../tracking/Tracking.ts';
import { countNoted, noteSkipped, noteTracking, readTracking } from '../tracking/trackingDocument.ts';
import { confirmTracking } from '../tracking/VisitTracking.ts';
import { DisplayPage } from './DisplayPage.ts';
import { FillingPage } from './FillingPage.ts';
import { PickingPage } from './PickingPage.ts';
import { ShelvesPage } from './ShelvesPage.ts';
import texts from './texts.ts';
import { UnmarkedPage } from './UnmarkedPage.ts';

/** A page over the tracking. */
export interface TrackingPage {
  titlebar?: Titlebar;
  /** Called each time that it is gone to. */
  open?(): void;
  /** Whether it may be left. */
  confirmContainer?: () => boolean;
  view(): TemplateResult;
  readBarcode?(code: string): unknown;
}

/** The values of `LocationTrackingScreenMode` with which items get a state in place of a count. */
const WITH_STATES = [2, 6];

export class LocationTrackingSmartController extends ScreenController {
  readonly asker = new UserAsker(this.app);
  tracking!: Tracking;
  /** The displays as they were confirmed last. */
  #noted: readonly DisplayCheck[] = [];
  LocationTrackingScreenMode = 1;
  readonly unsaved = new UnsavedWork(this, {
    entered: () => ({}),
    isMissed: (): boolean => Object.keys(this.unsaved.parts).length > 0,
    question: () => 'confirmCancelLocatioTrackingSmartChanges',
  });

  readonly pages = {
    shelves: new ShelvesPage(this),
    display: new DisplayPage(this),
    unmarked: new UnmarkedPage(this),
    picking: new PickingPage(this),
    filling: new FillingPage(this),
  } satisfies Record<string, TrackingPage>;

  right = (): Right => ({ makes: ['LOCATIONTRACK'] });

  async initPanel(): Promise<unknown> {
    const { app, core, data, tolka, unsaved } = this;
    if (tolka.isHoliday()) return this.refuse('NoPrivilegeToAccess');
    this.LocationTrackingScreenMode = tolka.getSetting('LocationTrackingScreenMode', 1);
    unsaved.takeUp();
    const CustomerID = core.getIntSetting('VisitCustomerID', 0);
    const rules = {
      whatCounts: tolka.getCustomerSetting('CheckAllLocationItems', CustomerID, 0),
      whatIsMarked: tolka.getSetting('CheckAllLocationItems', 0),
      hasStates: this.hasStates,
    };
    const read = () => data.transaction((tx) => readTracking(app, tx, { rules, keep: unsaved.keepPart }));
    this.tracking = await core.busy('loadingLocations', read);
    if (this.tracking.locations.length === 0) return this.refuse('NoLocations');
    this.#noted = this.tracking.locations.map(({ display }) => display);
    this.tracking.restore(unsaved.parts);
    await this.pages.shelves.load();
    const card = this.runtime?.c;
    this.show('shelves');
    // A killed app brings back where she was.
    if (card === 'picking' || card === 'filling') this.show('picking');
    if (card === 'filling') this.show('filling');
    return undefined;
  }

  /** Whether items get a state in place of a count. */
  get hasStates(): boolean {
    return WITH_STATES.includes(this.LocationTrackingScreenMode);
  }

  // Pages -----------------------------------------------------------------------------------------------------------

  get shown(): TrackingPage {
    return this.pages[this.page?.name as keyof typeof this.pages];
  }

  show(name: keyof typeof this.pages): void {
    const page: TrackingPage = this.pages[name];
    page.open?.();
    const { confirmContainer, titlebar = this.definition.titlebar } = page;
    this.openPage({ name, titlebar, ...(confirmContainer && { confirmContainer }) });
    this.core.saveRuntimeCard(this, name);
  }

  async backToShelves(): Promise<void> {
    while (this.containerList.length > 0) await this.closePage();
    this.core.saveRuntimeCard(this, 'shelves');
  }

  readBarcode(code: string): unknown {
    return this.shown.readBarcode?.(code);
  }

  /** The share of a shelf may have been measured meanwhile. */
  async onPanelChange(): Promise<void> {
    const { core, data, tracking } = this;
    const read = (tx: Transaction) => readLocations(tx, core.getIntSetting('VisitCustomerID', 0));
    for (const { LocationID, LocationSharingPercent } of await data.transaction(read)) {
      const location = tracking.locations.find((one) => one.LocationID === LocationID);
      if (location) Object.assign(location, { LocationSharingPercent });
    }
  }

  // The end ---------------------------------------------------------------------------------------------------------

  /** First the company may want to know more of what was not counted. */
  async confirm(): Promise<void> {
    if (this.tracking.unmarked.length > 0) this.show('unmarked');
    else await this.save();
  }

  async save(): Promise<void> {
    const { app, asker, tracking } = this;
    // A killed app does not come back to the page of a display, which could not be left without it.
    if (await this.pages.display.askMissing()) return;
    // What is ticked stands on its shelf, also where she has left the page of the filling without confirming it.
    const picking = new Picking(tracking);
    picking.fill(picking.marked);
    const noted = await countNoted(app, tracking);
    if (noted === 0) return this.#leaveOut();
    await confirmTracking(this, {
      asker,
      total: () => this.text(texts.locations, noted),
      write: (visit, tx, save) => noteTracking(app, tracking, visit, tx, save),
      menuCode: 'merch-locationtrackingsmart',
      events: ['LOCATIONTRACK'],
    });
  }

  /** Shelves that are left out make no document. */
  async #leaveOut(): Promise<void> {
    const { app, core, data, tracking } = this;
    if (await data.transaction((tx) => noteSkipped(app, tracking, tx))) await core.removePanel(this);
    else await core.showMessage('NothingToConfirm');
  }

  onBackButtonTap = async (): Promise<boolean> => {
    if (await this.unsaved.stays()) return true;
    if (this.containerList.length === 0) this.#leavePictures();
    return false;
  };

  /** The displays keep the pictures with which they were confirmed, and no others. */
  #leavePictures(): void {
    const albumsOf = ({ pictures, rentals }: DisplayCheck) => [
      pictures,
      ...rentals.map((one) => one.pictures),
    ];
    for (const [index, { display }] of this.tracking.locations.entries()) {
      const before = albumsOf(this.#noted[index]!);
      for (const [album, now] of albumsOf(display).entries())
        leavePictures(this.app, before[album] ?? [], now);
    }
  }
}
