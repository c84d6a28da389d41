/**
 * Goods on a shelf are turned round, so that the oldest are sold first. Pictures show it: the shelf before, emptied, and after. Each step is
 * confirmed before the next one begins, and stays as it was then.
 */
import { PictureAction, PictureKind } from '../../core/images/album.ts';
import type { Right } from '../../core/product/privileges.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Titlebar } from '../../core/screens/screen.ts';
import type { Location, PictureRank } from '../../data/tables/locations.ts';
import { readLocations } from '../../documents/shop.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { PictureGrid } from '../../ui/pictures/PictureGrid.ts';
import { PICTURE_RANKS } from '../../ui/pictures/pictureRanks.ts';
import type { AtLocation } from '../tracking/LocationPager.ts';
import { locationSearch } from '../tracking/shop.ts';
import { showPlan } from '../tracking/showPlan.ts';
import { type NotedPicture, readPictures, saveTracking } from '../tracking/VisitTracking.ts';
import texts from './texts.ts';

/** The steps in their order, each with what is asked before it is closed. */
export const steps = [
  {
    action: PictureAction.beforeRotation,
    key: 'Before',
    text: texts.before,
    question: 'confirmBeforeRotationLocked',
  },
  {
    action: PictureAction.emptied,
    key: 'Empty',
    text: texts.emptied,
    question: 'confirmEmptyRotationLocked',
  },
  {
    action: PictureAction.afterRotation,
    key: 'After',
    text: texts.after,
    question: 'confirmAfterRotationLocked',
  },
] as const;
/** Said to whoever wants to go on too early. */
const TOO_EARLY = ['GetBeforeRotationPictureFirst', 'GetEmptyRotationPictureFirst'] as const;
/**
 * Keeps pictures of other actions out of `saved`, so that they are not among the known ones that
 * `#save` hands over to be replaced.
 */
const isOfRotation = ({ PictureActionID }: { PictureActionID: number }): boolean =>
  steps.some(({ action }) => action === PictureActionID);

/**
 * `saved` mixes the pictures of several shelves, so each one carries its own. `#save` takes the id
 * off again before it hands them over.
 */
type RotationPicture = NotedPicture & { LocationID: number };

/**
 * Works on one shelf at a time. `#open` copies its pictures from `saved` to `pictures`, the grids
 * change that copy, and `#save` writes it and puts it back into `saved`. Progress and locks are
 * both derived from `saved`: a step is closed as soon as a picture of its action is there. Nothing
 * else records it, so `saved` may only change once the data is written.
 */
export class RotationController extends ScreenController<AtLocation> {
  readonly asker = new UserAsker(this.app);
  locations: readonly Location[] = [];
  ranks: readonly PictureRank[] = [];
  searchtext = '';
  /** What is saved, of all locations. */
  saved: readonly RotationPicture[] = [];
  /** The location in work, with its pictures. */
  location: Location | undefined;
  pictures: readonly RotationPicture[] = [];
  /**
   * The place in `steps` and in `grids`, which share their order: 0 to 2.
   */
  step = 0;

  /**
   * What `entered` gives comes back through `takeUp` in `initPanel`, so a field added here has to
   * be put back there too.
   */
  readonly unsaved = new UnsavedWork(this, {
    entered: () => ({ LocationID: this.location?.LocationID, pictures: this.pictures, step: this.step }),
    isMissed: (): boolean => this.isChanged,
    question: () => 'cancelChanges',
  });
  /**
   * The grids share one list of pictures. Each sees those of its own action, and a change swaps
   * these alone and leaves the other steps' pictures in place.
   */
  readonly grids = steps.map(({ action }, place): PictureGrid<RotationPicture> => {
    const isIts = (one: RotationPicture) => one.PictureActionID === action;
    const grid: PictureGrid<RotationPicture> = new PictureGrid<RotationPicture>(this, {
      pictures: () => this.pictures.filter(isIts),
      change: (pictures) => {
        this.pictures = [...this.pictures.filter((one) => !isIts(one)), ...pictures];
        this.unsaved.keep();
      },
      // `grid` is named as a constant because its own `make` needs it. That works since `make`
      // runs only once the grid exists.
      make: (PictureID) => ({
        ...grid.newPicture(PictureID),
        LocationID: this.location!.LocationID,
        PictureActionID: action,
      }),
      imageType: () => PictureKind.location,
      ranks: () => this.ranks,
      canChange: () => !this.isLocked(place),
      isSaved: ({ PictureID }) => this.saved.some((one) => one.PictureID === PictureID),
    });
    return grid;
  });

  right = (): Right => ({ makes: ['LOCATIONTRACK'] });

  async initPanel({ LocationID }: AtLocation): Promise<unknown> {
    const { app, core, data, tolka } = this;
    if (tolka.isHoliday()) return this.refuse('NoPrivilegeToAccess');
    await data.transaction(async (tx) => {
      this.locations = await readLocations(tx, core.getIntSetting('VisitCustomerID', 0));
      this.ranks = await tx.getKept(PICTURE_RANKS);
      this.saved = (await readPictures(app, tx)).filter(isOfRotation);
    });
    if (this.locations.length === 0) return this.refuse('NoLocation');
    const kept = this.unsaved.takeUp();
    // Work that was kept decides on the shelf before the one that the screen was opened for.
    const at = this.locations.find((one) => one.LocationID === (kept?.LocationID ?? LocationID));
    // Opened at a shelf, it knows no other.
    if (!LocationID) this.openPage({ name: 'locations', titlebar: this.definition.titlebar });
    if (!at) return undefined;
    if (!kept && !(await this.#mayRotate(at))) return this.refuse();
    this.#open(at);
    // This has to follow `#open`, which sets both fields from what is saved and would overwrite
    // the kept work.
    if (kept) Object.assign(this, { pictures: kept.pictures, step: kept.step });
    return undefined;
  }

  // The locations ---------------------------------------------------------------------------------------------------

  readonly #search = locationSearch(this);
  get found(): readonly Location[] {
    return this.#search(this.searchtext)(this.locations);
  }
  /** How far the goods there were turned round in this visit: 0 not at all. */
  stepsOf({ LocationID }: Location): number {
    // Counts steps, not pictures: four pictures of the shelf before and one of it emptied make 2.
    return steps.filter(({ action }) =>
      this.saved.some((one) => one.LocationID === LocationID && one.PictureActionID === action),
    ).length;
  }

  onLocationSearchFieldChange({ value }: LabelChange): void {
    this.searchtext = value;
  }
  async onLocationListItemTap({ record }: RecordTap<Location>): Promise<void> {
    if (await this.#mayRotate(record)) this.#open(record);
  }

  /** At some shelves a supervisor has to allow it. */
  async #mayRotate({ AllowItemRotation, LocationID }: Location): Promise<boolean> {
    // Only 0 forbids it. A shelf with any other value, or with none, needs no approval.
    if (AllowItemRotation !== 0) return true;
    const details = { messageCode: 'RotationNotAllowed' } as const;
    return (await this.asker.approvals.ask('BREAKROTATION', details, LocationID)) !== undefined;
  }

  #open(location: Location): void {
    this.location = location;
    this.pictures = this.saved.filter(({ LocationID }) => LocationID === location.LocationID);
    // The first step that is still open, as they are closed in order: 1 after one, 2 after two.
    // With all three closed the count is 3, which is no place in `steps`, so the last one is
    // shown.
    this.step = Math.min(this.stepsOf(location), steps.length - 1);
    const titlebar: Titlebar = { title: texts.title, subtitle: this.lan(location, 'LocationDesc') };
    this.openPage({ name: 'pictures', titlebar, confirmContainer: () => this.#mayLeave() });
  }

  // The steps -------------------------------------------------------------------------------------------------------

  /** What was confirmed stays as it was. */
  isLocked(step: number): boolean {
    const { action } = steps[step]!;
    const LocationID = this.location?.LocationID;
    // Looks at `saved` and not at `pictures`: a picture just taken does not close its step before
    // it is confirmed.
    return this.saved.some((one) => one.LocationID === LocationID && one.PictureActionID === action);
  }
  get isChanged(): boolean {
    const LocationID = this.location?.LocationID;
    const saved = this.saved.filter((one) => one.LocationID === LocationID);
    // The order counts as well as the content. `#save` puts the same pictures in the same order
    // into `saved`, so nothing counts as changed right after it.
    return JSON.stringify(saved) !== JSON.stringify(this.pictures);
  }

  async onStepTap({ key }: KeyTap): Promise<void> {
    const wanted = steps.findIndex((step) => step.key === key);
    // The first open step before the wanted one. With nothing saved, a tap on After finds 0 and
    // asks for the first pictures; with Before closed it finds 1. It is at most 1, so two messages
    // are enough. Going back to an earlier step is possible.
    const open = steps.findIndex((_, step) => step < wanted && !this.isLocked(step));
    if (wanted < 0) return;
    if (open >= 0) await this.core.showMessage(TOO_EARLY[open]!);
    else this.step = wanted;
  }

  async onFootTap(tap: KeyTap): Promise<void> {
    if (tap.key === 'planogramButton') await showPlan(this, this.location!);
    else if (tap.key !== 'Confirm') await this.grids[this.step]!.tap(tap);
    else if (this.grids[this.step]!.pictures.length === 0 || this.isLocked(this.step)) await this.#leave();
    else await this.#confirm();
  }

  /** Closes the step, and goes on to the next one. */
  async #confirm(): Promise<void> {
    const { question } = steps[this.step]!;
    // Saving begins only after a yes. If either fails, the step stays open with its pictures.
    if (!(await this.core.showConfirmMessage(question)) || !(await this.#save())) return;
    if (this.step < steps.length - 1) this.step++;
    else await this.#leave();
  }

  async #save(): Promise<boolean> {
    // This `action` is the controller's own, not the picture action of a step.
    const { action, app, asker, pictures } = this;
    const { LocationID } = this.location!;
    // The date of the last rotation is written only once there is a picture of the shelf
    // afterwards; the first two steps leave it alone.
    const isDone = pictures.some((one) => one.PictureActionID === PictureAction.afterRotation);
    const saved = await saveTracking(app, asker.approvals, async (tracking, tx, save) => {
      await tracking.note(LocationID, { HasRotation: 1 });
      const noted = pictures.map(({ LocationID: _, ...picture }) => picture);
      const known = this.saved.filter((one) => one.LocationID === LocationID);
      // Hands over the shelf's pictures of all steps, not only of the one being confirmed, next to
      // those known from before.
      await tracking.replacePictures(LocationID, known, noted);
      const turned = { pk: { LocationID }, dt: { LocationLastRotationDate: save.date } };
      if (isDone) await tx.updateData({ bfrdLocation: [turned] });
      const { LocationTrackNumber, LocationTrackTypeID } = tracking.name;
      const { date } = save;
      await save.demand(
        action.onLocationRotation(tx, LocationID, LocationTrackTypeID, LocationTrackNumber, date, date, date),
      );
    });
    if (!saved) return false;
    // Only now do the locks change, as the data is written. The shelf's former entries go first,
    // or pictures of earlier steps would be there twice.
    this.saved = [...this.saved.filter((one) => one.LocationID !== LocationID), ...pictures];
    this.unsaved.keep();
    return true;
  }

  async #leave(): Promise<void> {
    // `onBackButtonTap` gives true when the user stays. Otherwise an open page is closed, and the
    // panel itself is removed only if that gives false too.
    if (!(await this.onBackButtonTap()) && !(await this.closePage())) await this.core.removePanel(this);
  }

  async #mayLeave(): Promise<boolean> {
    // Asks before anything is cleared, so that a no leaves shelf and pictures untouched.
    if (!(await this.unsaved.mayGiveUp())) return false;
    for (const grid of this.grids) grid.giveUp();
    this.location = undefined;
    this.pictures = [];
    this.unsaved.keep();
    return true;
  }

  /** An inner page asks by itself. */
  async onBackButtonTap(): Promise<boolean> {
    // True holds the screen open. With an inner page open it is false at once, so that the
    // question is not put twice.
    return this.containerList.length === 0 && !(await this.#mayLeave());
  }
}
