/** Whether the display at a location is as agreed, and each area on it that the company pays for: with notes, pictures, and why it is not. */
import { html, nothing, type TemplateResult } from 'lit';
import { countPictures, PictureKind, showAlbum } from '../../core/images/album.ts';
import { sql } from '../../data/sql.ts';
import type { ReasonUseAC } from '../../data/tables/accessCards.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { fact } from '../../kit/parts.ts';
import type { DisplayCheck, DisplayState, RentalCheck } from '../tracking/displays.ts';
import { TrackMode } from '../tracking/shop.ts';
import type { TrackedLocation } from '../tracking/Tracking.ts';
import type { LocationTrackingSmartController, TrackingPage } from './LocationTrackingSmartController.ts';
import texts from './texts.ts';

/** Why an area that is paid for may be wrong. */
const REASONS = sql<ReasonUseAC>`SELECT * FROM bfrdReasonUseAC WHERE ACTransID = 257 ORDER BY ReasonUseACID`;

/**
 * A state is one of these two, or null while nobody has judged the display or area.
 */
const CORRECT = 1;
const WRONG = 2;
/** The values of `MustCheckLocationDimensionsAndRentals` that demand pictures: of all, or of the areas alone. */
const PICTURES_OF_ALL = 8;
const PICTURES_OF_AREAS = 9;

/** The display itself, or one of the areas on it, as the page shows it. */
interface Part {
  /** Before its keys. */
  id: string;
  name: string;
  /**
   * Null when not judged, and then no picture is demanded.
   */
  state: DisplayState;
  note: string | null;
  pictures: DisplayCheck['pictures'];
  /**
   * The text of the reason and not its ID. The display itself has none.
   */
  reason?: string | undefined;
  /**
   * Changes only what is given. A key left out stays as it was, while null clears a state, a note
   * or a reason, so the two must not be confused.
   */
  change: (changed: {
    state?: DisplayState;
    note?: string | null;
    pictures?: DisplayCheck['pictures'];
    ReasonUseACID?: number | null;
  }) => void;
}

/**
 * One page serves all locations: show puts a location in, the parts are worked out from it, and
 * each key changes the tracking through #change. The page keeps no copy of what is entered. What
 * the company demands is checked on leaving the page and, through askMissing, over all changed
 * locations.
 */
export class DisplayPage implements TrackingPage {
  readonly titlebar = { title: texts.display, isForVisit: true };
  readonly #screen: LocationTrackingSmartController;
  /**
   * Set by show, and needed by the view, the keys and confirmContainer. None of them may run
   * before it.
   */
  location!: TrackedLocation;
  reasons: readonly ReasonUseAC[] = [];
  /** Some customers allow none: then none is demanded. */
  #mayTakePictures = true;

  constructor(screen: LocationTrackingSmartController) {
    this.#screen = screen;
  }

  /** The page of a location. */
  async show(location: TrackedLocation): Promise<void> {
    this.location = location;
    // Loaded before the page appears, as the names of the reasons are looked up while drawing.
    await this.#load();
    this.#screen.show('display');
  }

  async #load(): Promise<void> {
    const { core, customer, data } = this.#screen;
    await data.transaction(async (tx) => {
      this.reasons = await tx.getKept(REASONS);
      const visited = await customer.getCustomer(tx, core.getIntSetting('VisitCustomerID', 0));
      // Only a plain 0 forbids pictures. If the customer is not found or the field is empty, they
      // may be taken and so can be demanded.
      this.#mayTakePictures = visited?.AllowTakingPhotos !== 0;
    });
  }

  /** Shows the first display of which something is missing that the company demands, and says what. False when all is there. */
  async askMissing(): Promise<boolean> {
    const { tracking } = this.#screen;
    // Has to come before the search, since #missingOf depends on whether pictures may be taken.
    await this.#load();
    // Locations that were not changed are passed over, even if something is missing there.
    const location = tracking.locations.find((one) => tracking.isChanged(one) && this.#missingOf(one));
    if (!location) return false;
    await this.show(location);
    // Called for its message alone. The location is known to lack something, so the answer is not
    // needed.
    this.confirmContainer();
    return true;
  }

  /** It cannot be left while something is missing that the company demands. Who cannot give it takes the state back. */
  confirmContainer = (): boolean => {
    // True lets the page be left. The message is shown without waiting for it, because the answer
    // has to be given at once.
    const message = this.#missingOf(this.location);
    if (message) void this.#screen.core.showMessage(...message);
    return message === undefined;
  };

  /**
   * Gives the first thing missing, the display before its areas, and for each area the reason
   * before the picture. With a demand of 8 the display and the areas need pictures, with 9 only
   * the areas. A reason for a wrong area is needed under any demand, and also where the location
   * is not a must.
   */
  #missingOf({
    display,
    LocationTrackModeID,
  }: TrackedLocation): [message: string, params: string[]] | undefined {
    const screen = this.#screen;
    const CustomerID = screen.core.getIntSetting('VisitCustomerID', 0);
    const demand = screen.tolka.getCustomerSetting('MustCheckLocationDimensionsAndRentals', CustomerID, 1);
    const isMust = LocationTrackModeID === TrackMode.must;
    // A state of null lacks nothing, which is why taking the state back opens the way out.
    const lacks = (state: DisplayState, pictures: DisplayCheck['pictures']) =>
      isMust && this.#mayTakePictures && state !== null && countPictures(pictures) === 0;
    if (demand === PICTURES_OF_ALL && lacks(display.LocationDisplayStatusID, display.pictures))
      return ['DisplayPictureMust', []];
    for (const rental of display.rentals) {
      const { pictures, ReasonUseACID, RentalDetails, RentalLocationDisplayStatusID: state } = rental;
      if (state === WRONG && ReasonUseACID === null) return ['MustReason', [RentalDetails ?? '']];
      if ([PICTURES_OF_ALL, PICTURES_OF_AREAS].includes(demand) && lacks(state, pictures))
        return ['RentalPictureMust', [RentalDetails ?? '']];
    }
    return undefined;
  }

  // What is checked -------------------------------------------------------------------------------------------------

  get #parts(): Part[] {
    const screen = this.#screen;
    const { display } = this.location;
    return [
      {
        id: 'display',
        name: screen.lan(this.location, 'LocationDesc'),
        state: display.LocationDisplayStatusID,
        note: display.LocationDisplayNote,
        pictures: display.pictures,
        // State and note are compared with undefined because null is a value to be stored. For
        // pictures a plain test is enough, as an empty list passes it too.
        change: ({ note, pictures, state }) =>
          this.#change({
            ...(state !== undefined && { LocationDisplayStatusID: state }),
            ...(note !== undefined && { LocationDisplayNote: note }),
            ...(pictures && { pictures }),
          }),
      },
      ...display.rentals.map((rental) => this.#rentalPart(rental)),
    ];
  }

  #rentalPart(rental: RentalCheck): Part {
    const { pictures, ReasonUseACID, RentalAreaID, RentalAreaNote, RentalDetails } = rental;
    // Without a reason the ID is null, nothing is found, and the part has no text to show.
    const reason = this.reasons.find((one) => one.ReasonUseACID === ReasonUseACID);
    return {
      id: String(RentalAreaID),
      name: RentalDetails ?? '',
      note: RentalAreaNote,
      pictures,
      state: rental.RentalLocationDisplayStatusID,
      reason: reason && this.#screen.lan(reason, 'ReasonUseACDesc'),
      // After state, note and pictures are taken out, the rest can hold only the reason. The
      // clearing of the reason comes last so that it wins: an area that is wrong for a reason and
      // is then tapped as correct ends with state 1 and no reason, and taking the state back
      // clears it as well.
      change: ({ note, pictures: taken, state, ...changed }) => {
        const next = {
          ...rental,
          ...changed,
          ...(state !== undefined && { RentalLocationDisplayStatusID: state }),
          ...(note !== undefined && { RentalAreaNote: note }),
          ...(taken && { pictures: taken }),
          // What is as agreed needs no reason.
          ...(state !== undefined && state !== WRONG && { ReasonUseACID: null }),
        };
        const { rentals } = this.location.display;
        // The list is read at the moment of the change and only this area is replaced, so changes
        // to the other areas stay.
        this.#change({ rentals: rentals.map((one) => (one.RentalAreaID === RentalAreaID ? next : one)) });
      },
    };
  }

  /**
   * Makes a new display with the changed fields laid over the old ones, and leaves it to the
   * tracking to note the change.
   */
  #change(changed: Partial<DisplayCheck>): void {
    const { location } = this;
    this.#screen.tracking.changeLocation(location, { display: { ...location.display, ...changed } });
  }

  // Keys ------------------------------------------------------------------------------------------------------------

  onPartTap = async ({ element, key }: KeyTap): Promise<void> => {
    // A key such as "17_wrong" gives the part 17 and the action wrong. An ID must therefore hold
    // no underscore itself.
    const [id, what] = key.split('_');
    const part = this.#parts.find((one) => one.id === id);
    if (!part) return;
    // Undefined for the other actions, which then fall through to the branches below.
    const tapped = { correct: CORRECT, wrong: WRONG }[what!] as DisplayState | undefined;
    // A second tap on the pressed state takes it back: with state 2, tapping wrong gives null,
    // while tapping correct gives 1.
    if (tapped) part.change({ state: part.state === tapped ? null : tapped });
    else if (what === 'note') await this.#askNote(part);
    else if (what === 'reason') await this.#askReason(part, element);
    else if (what === 'TakePicture') await this.#showPictures(part);
  };

  async #askNote({ change, name, note }: Part): Promise<void> {
    const answer = await this.#screen.tolka.showMoreInfo({ labelTitle: name, Notes: note ?? '' });
    // An emptied note is stored as null. Without an answer the old note stays.
    if (answer) change({ note: answer.Notes || null });
  }
  async #askReason({ change, name, reason }: Part, anchor: Element | undefined): Promise<void> {
    const { core } = this.#screen;
    // The part carries only the text of its reason, so the ID to mark in the menu is found again
    // by that text.
    const value = this.reasons.find((one) => core.lan(one, 'ReasonUseACDesc') === reason)?.ReasonUseACID;
    const rows = [...this.reasons];
    const chosen = await core.showMenuList({
      anchor,
      rows,
      value,
      title: name,
      valueField: 'ReasonUseACID',
      displayField: 'ReasonUseACDesc',
    });
    if (chosen) change({ ReasonUseACID: chosen.ReasonUseACID });
  }
  async #showPictures({ change, pictures }: Part): Promise<void> {
    const CustomerID = this.#screen.core.getIntSetting('VisitCustomerID', 0);
    const taken = await showAlbum(this.#screen.app, { kind: PictureKind.display, pictures, CustomerID });
    // An empty list counts as an answer, so removing the last picture is kept. Only no answer at
    // all leaves the pictures alone.
    if (taken) change({ pictures: taken });
  }

  onFootTap = async (): Promise<void> => {
    await this.#screen.closePage();
  };

  // View ------------------------------------------------------------------------------------------------------------

  view(): TemplateResult {
    const screen = this.#screen;
    const { LocationDepth, LocationHeight, LocationNumberOfShelves, LocationWidth } = this.location;
    // Sides that are not known are left out: a width of 120, no height and a depth of 40 give 120
    // × 40. With no side known the whole block goes, the number of boards included. The text is
    // held left to right so that Arabic does not turn the order round.
    const size = [LocationWidth, LocationHeight, LocationDepth].filter((one) => one !== null);
    return html`
      <div class="body">
        ${
          size.length > 0
            ? html`<dl class="facts pack">
                ${fact(screen.text(texts.size), html`<bdi dir="ltr">${size.join(' × ')}</bdi>`)}
                ${fact(screen.text(texts.boards), LocationNumberOfShelves)}
              </dl>`
            : nothing
        }
        ${this.#parts.map((part, index) => this.#part(part, index > 0))}
      </div>
      <footer class="foot" ${label({ tap: this.onFootTap })}>
        <button class="btn main" key="Confirm">${screen.text('done')}</button>
      </footer>`;
  }

  /**
   * Only an area that is wrong offers a reason, and the chip shows the chosen one in place of the
   * question.
   */
  #part({ id, name, note, pictures, reason, state }: Part, isRental: boolean): TemplateResult {
    const screen = this.#screen;
    // The key joins part and action in the form that onPartTap splits again. Chips that are not
    // switches pass no isPressed, and nothing then leaves the attribute out instead of saying
    // false.
    const chip = (what: string, text: unknown, isPressed?: boolean) =>
      html`<button class="chip" key=${`${id}_${what}`} aria-pressed=${isPressed ?? nothing}>${text}</button>`;
    const count = countPictures(pictures);
    return html`<section class="pack" ${label({ tap: this.onPartTap })}>
      <h2 class="head">${name}</h2>
      <div class="chips">
        ${chip('correct', screen.text(texts.correct), state === CORRECT)}
        ${chip('wrong', screen.text(texts.wrong), state === WRONG)}
        ${isRental && state === WRONG ? chip('reason', reason ?? screen.text(texts.why)) : nothing}
      </div>
      <div class="chips">
        ${chip('TakePicture', html`${icon('camera')}${count > 0 ? count : screen.text(texts.pictures)}`)}
        ${chip('note', note || html`${icon('edit')}${screen.text(texts.note)}`)}
      </div>
    </section>`;
  }
}
