/**
 * Pictures of a shelf before it is filled, and after. Those of one filling belong together. Each is saved as soon as it is taken: the camera of
 * a phone may end the app.
 */
import { html, type TemplateResult } from 'lit';
import { grouped } from '../../base/arrays.ts';
import { texts } from '../../base/translations.ts';
import { PictureAction, PictureKind } from '../../core/images/album.ts';
import type { Right } from '../../core/product/privileges.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import type { PictureRank } from '../../data/tables/locations.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { PictureGrid } from '../../ui/pictures/PictureGrid.ts';
import { PICTURE_RANKS } from '../../ui/pictures/pictureRanks.ts';
import { type AtLocation, LocationPager } from '../tracking/LocationPager.ts';
import { type NotedPicture, readPictures, saveTracking } from '../tracking/VisitTracking.ts';

const words = texts({
  title: ['Pictures of filling', 'صور التعبئة', 'Photos du remplissage'],
  filling: ['Filling {0}', 'التعبئة {0}', 'Remplissage {0}'],
  before: ['Before', 'قبل', 'Avant'],
  after: ['After', 'بعد', 'Après'],
  takeBefore: ['Picture before filling', 'صورة قبل التعبئة', 'Photo avant remplissage'],
  takeAfter: ['Picture after filling', 'صورة بعد التعبئة', 'Photo après remplissage'],
});

const { afterFilling, beforeFilling } = PictureAction;
type Side = typeof beforeFilling | typeof afterFilling;
const SIDES = [
  [beforeFilling, words.before],
  [afterFilling, words.after],
] as const;
/**
 * Pictures with another action are left out when they are read, so #save passes them neither as
 * old nor as new ones.
 */
const isOfFilling = ({ PictureActionID }: { PictureActionID: number }): boolean =>
  PictureActionID === beforeFilling || PictureActionID === afterFilling;

/**
 * Both numbers are required here, as all filtering below goes by them; initPanel fills in the
 * group where a picture has none.
 */
type RefillPicture = NotedPicture & { LocationID: number; PictureGroupIndex: number };

/**
 * The pictures are read once, in initPanel. After that the list in memory is what counts:
 * ofLocation, fillings and the grids filter it anew whenever they are asked, and #save puts a new
 * list in its place once the change is stored.
 */
export class LocationTrackingRefillController extends ScreenController<AtLocation> {
  readonly pager = new LocationPager(this);
  ranks: readonly PictureRank[] = [];
  /** Of all locations. */
  pictures: readonly RefillPicture[] = [];
  /**
   * By location, filling and side, so that drawing again finds the same grid with whatever state
   * it holds.
   */
  readonly #grids = new Map<string, PictureGrid<RefillPicture>>();

  right = (): Right => ({ makes: ['LOCATIONTRACK'] });

  async initPanel({ LocationID }: AtLocation): Promise<unknown> {
    // The pager comes first, because ofLocation and gridOf read its current location.
    if (!(await this.pager.load(LocationID))) return this.refuse('NoLocations');
    await this.data.transaction(async (tx) => {
      this.ranks = await tx.getKept(PICTURE_RANKS);
      // A picture without a group is counted to filling 1; otherwise it would match no grid and
      // stay invisible.
      this.pictures = (await readPictures(this.app, tx))
        .filter(isOfFilling)
        .map((picture) => ({ ...picture, PictureGroupIndex: picture.PictureGroupIndex ?? 1 }));
    });
    return undefined;
  }

  get ofLocation(): readonly RefillPicture[] {
    const { LocationID } = this.pager.location;
    return this.pictures.filter((one) => one.LocationID === LocationID);
  }
  /** The numbers of its fillings, with that of the next one. */
  get fillings(): readonly number[] {
    const known = [...grouped(this.ofLocation, ({ PictureGroupIndex }) => PictureGroupIndex).keys()];
    // Pictures in groups 1 and 3 give 1, 3 and 4: gaps are not filled, and the last number is free
    // for a new filling. Without pictures the 0 keeps Math.max from giving -Infinity, and the
    // result is 1 alone.
    return [...known.sort((a, b) => a - b), Math.max(0, ...known) + 1];
  }

  gridOf(filling: number, side: Side): PictureGrid<RefillPicture> {
    // The location is fixed when the grid is made, so a picture that arrives after the pager has
    // moved on still goes to the right one.
    const { LocationID } = this.pager.location;
    const name = `${LocationID} ${filling} ${side}`;
    const known = this.#grids.get(name);
    if (known) return known;
    const isIts = (one: RefillPicture) => one.PictureGroupIndex === filling && one.PictureActionID === side;
    const grid: PictureGrid<RefillPicture> = new PictureGrid<RefillPicture>(this, {
      // Asked through a function, since #save replaces the array and a copy taken here would go
      // stale.
      pictures: () => this.pictures.filter((one) => one.LocationID === LocationID && isIts(one)),
      // The grid hands over its own pictures alone. Those of the other side and the other fillings
      // are put back in, because #save replaces everything of the location and would drop them.
      change: (pictures) =>
        this.#save(LocationID, [
          ...this.pictures.filter((one) => one.LocationID === LocationID && !isIts(one)),
          ...pictures,
        ]),
      // This refers to the grid that is just being constructed, which works as long as the
      // constructor does not call it.
      make: (PictureID) => ({
        ...grid.newPicture(PictureID),
        LocationID,
        PictureActionID: side,
        PictureGroupIndex: filling,
      }),
      imageType: () => PictureKind.location,
      ranks: () => this.ranks,
      most: () => this.tolka.getSetting('MaximumNumberOfMerchandisingPictures', 1),
      // The limit holds for one side over all fillings of the location: three pictures before
      // filling 1 and one before filling 2 count as 4.
      count: () => this.ofLocation.filter(({ PictureActionID }) => PictureActionID === side).length,
      // Each change goes through #save at once, so the grid has no pictures that wait for a later
      // saving.
      isSaved: () => true,
      takeText: side === beforeFilling ? words.takeBefore : words.takeAfter,
    });
    this.#grids.set(name, grid);
    return grid;
  }

  /**
   * The old pictures of the location go along with the new ones for the replacement. LocationID is
   * taken off each picture, as it is passed on its own.
   */
  async #save(LocationID: number, pictures: readonly RefillPicture[]): Promise<void> {
    const saved = await saveTracking(this.app, undefined, (tracking) =>
      tracking.replacePictures(
        LocationID,
        this.pictures.filter((one) => one.LocationID === LocationID),
        pictures.map(({ LocationID: _, ...picture }) => picture),
      ),
    );
    // Memory follows the store: if nothing was saved, the old list stays and the view keeps
    // showing what is noted. Other locations are carried over untouched.
    if (saved) this.pictures = [...this.pictures.filter((one) => one.LocationID !== LocationID), ...pictures];
  }

  readBarcode = (code: string): Promise<void> => this.pager.scan(code);

  async onFootTap({ key }: KeyTap): Promise<void> {
    // The pager gets the key first; the screen closes on one that it does not take.
    if (!this.pager.tap(key)) await this.core.removePanel(this);
  }
}

/**
 * Both sides are offered for each filling, also for the new one at the end. The name of a side and
 * its tiles appear once it has a picture; until then its keys stand alone.
 */
const refillView = (refill: LocationTrackingRefillController): TemplateResult => html`
  <div class="body">
    ${refill.pager.head()}
    ${refill.fillings.map(
      (filling) => html`<section>
        <h3 class="head">${refill.text(words.filling, filling)}</h3>
        ${SIDES.map(([side, name]) => {
          const grid = refill.gridOf(filling, side);
          return html`<div class="pack" ${label({ tap: (tap: KeyTap) => grid.tap(tap) })}>
            <div class="acts">${grid.pictures.length > 0 ? html`<b class="name">${refill.text(name)}</b>` : ''}${grid.keys()}</div>
          </div>
          ${grid.pictures.length > 0 ? grid.tiles() : ''}`;
        })}
      </section>`,
    )}
  </div>
  <footer class="foot" ${label({ tap: refill.onFootTap })}>
    <div class="acts">${refill.pager.keys()}<button class="btn main" key="Complete">${refill.text('done')}</button></div>
  </footer>`;

declare global {
  interface Screens {
    'merch-locationtrackingrefill': LocationTrackingRefillController;
  }
}

export default screen({
  type: 'locationtrackingrefill',
  controller: LocationTrackingRefillController,
  view: refillView,
  titlebar: { title: words.title, isForVisit: true },
});
