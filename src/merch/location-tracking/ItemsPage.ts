/** The items on one shelf: a tap counts them. What else is noted of the shelf, its picture and its plan have keys of their own. */
import { html, type TemplateResult } from 'lit';
import { namesOf } from '../../base/names.ts';
import { PictureAction, PictureKind } from '../../core/images/album.ts';
import { sql } from '../../data/sql.ts';
import type { PictureRank } from '../../data/tables/locations.ts';
import type { LocationTrackHeader } from '../../data/tables/locationTrackings.ts';
import { itemsWithCode } from '../../documents/ItemList.ts';
import { MoreKeys, type ScreenAction } from '../../documents/MoreKeys.ts';
import { type KeyTap, type LabelChange, label } from '../../kit/label.ts';
import { list, type RecordTap } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank, cells, searchOrScan } from '../../kit/parts.ts';
import { marked, searchBy } from '../../kit/search.ts';
import { Form, type FormField } from '../../ui/form/Form.ts';
import { formFields } from '../../ui/form/formFields.ts';
import { PictureGrid } from '../../ui/pictures/PictureGrid.ts';
import { PICTURE_RANKS } from '../../ui/pictures/pictureRanks.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { KeypadField } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { Stage } from '../tracking/shop.ts';
import { showPlan } from '../tracking/showPlan.ts';
import { type NotedPicture, saveTracking } from '../tracking/VisitTracking.ts';
import type {
  CheckedLine,
  EnteredLine,
  LocationCheck,
  QuantityField,
  ShelfDetails,
} from './LocationCheck.ts';
import type { LocationTrackingController } from './LocationTrackingController.ts';
import texts from './texts.ts';

/**
 * The keys do several jobs in `open`: each is the name of a form field, the key of its label in
 * `texts` and the value column of its rows. The column to show is derived from it too, so a key
 * added here needs a table that has a matching column ending in `Desc`.
 */
const choices = {
  LocationStatusID: sql<object>`SELECT * FROM bfrdLocationStatus ORDER BY LocationStatusID`,
  LocationUsageID: sql<object>`SELECT * FROM bfrdLocationUsage ORDER BY LocationUsageID`,
  PhysicalRankID: sql<object>`SELECT * FROM bfrdPhysicalRank ORDER BY PhysicalRankID`,
} as const;

/** The value of `LocationTypeID` of a shelf that has to look as planned. */
const WITH_PLAN = 4;

/**
 * One instance serves the screen for all its shelves; `open` puts a `LocationCheck` into it, and
 * entries change that check until it is confirmed or given up. Much of the class reads
 * `this.check!` and so relies on `open` having run.
 */
export class ItemsPage {
  readonly #screen: LocationTrackingController;
  /**
   * The shelf being looked at, or undefined while none is open. The controller's `unsaved` reads
   * it to know what to keep and whether anything would be lost, so setting or clearing it changes
   * what a restart brings back.
   */
  check: LocationCheck | undefined;
  details: Form<ShelfDetails> | undefined;
  ranks: readonly PictureRank[] = [];
  searchtext = '';
  readonly more: MoreKeys<LocationTrackingController>;
  readonly keypad: UnitQuantity<CheckedLine>;
  readonly pictures: PictureGrid<NotedPicture>;

  /**
   * Runs while the controller's own fields are still being set: `screen.items` and
   * `screen.unsaved` do not exist yet. They may therefore be touched in the callbacks, but not in
   * the constructor itself.
   */
  constructor(screen: LocationTrackingController) {
    this.#screen = screen;
    this.more = new MoreKeys(screen, () => shelfKeys);
    this.keypad = this.#makeKeypad();
    this.pictures = new PictureGrid<NotedPicture>(screen, {
      pictures: () => this.check?.pictures ?? [],
      // Puts a new list into the check instead of changing the old one, because `pictures` and
      // `savedPictures` start out as the same array.
      change: (pictures) => {
        this.check!.pictures = pictures;
        screen.unsaved.keep();
      },
      // `PictureActionID` comes after the spread so that it wins over what `newPicture` gives. The
      // controller picks the pictures of a check by the same `pictureOf`, so with another action
      // the picture would be absent when the shelf is opened again at this stage.
      make: (PictureID) => ({
        ...this.pictures.newPicture(PictureID),
        PictureActionID: this.pictureOf(this.check!.isAfter),
        PictureGroupIndex: 1,
      }),
      imageType: () => PictureKind.location,
      ranks: () => this.ranks,
      most: () => screen.tolka.getSetting('MaximumNumberOfMerchandisingPictures', 1),
      // Compares with what the visit had when the shelf was opened; pictures added since then do
      // not count as saved.
      isSaved: ({ PictureID }) => this.check!.savedPictures.some((saved) => saved.PictureID === PictureID),
    });
  }

  #makeKeypad(): UnitQuantity<CheckedLine> {
    const screen = this.#screen;
    const quantity = (
      fieldName: QuantityField,
      isOffered: (isAfter: boolean) => boolean,
    ): KeypadField<CheckedLine> => ({
      fieldName,
      fieldType: 'unitQty',
      title: texts[fieldName],
      itemData: 'item',
      // Asked anew through the current check, since one keypad serves shelves before and after
      // filling.
      isOffered: () => isOffered(this.check!.isAfter),
      // Goes through `enter` because a count before filling also settles whether the item is
      // there: 5 sets `ItemIsAvailable` to 1, and 0 sets it to 2. The other two quantities leave
      // it alone.
      confirm: (line: CheckedLine, value: number) => {
        this.check!.enter(line, fieldName, value);
        screen.unsaved.keep();
        return true;
      },
    });
    // `QtyBefore` stands in the list twice under conditions that exclude each other, which is how
    // its place changes. After filling the order is after, before, shortage. Before filling it is
    // shortage, before where shortages are counted, and before, shortage where they are not.
    const keypad: UnitQuantity<CheckedLine> = new UnitQuantity<CheckedLine>(screen, {
      fieldList: [
        quantity('QtyAfter', (isAfter) => isAfter),
        quantity('QtyBefore', (isAfter) => isAfter || !screen.countsShortages),
        quantity('QtyShortage', () => true),
        quantity('QtyBefore', (isAfter) => !isAfter && screen.countsShortages),
        {
          fieldName: 'ItemNumberOfFaces',
          fieldType: 'int',
          title: texts.faces,
          confirm: (line: CheckedLine, faces: number) => {
            line.ItemNumberOfFaces = faces;
            screen.unsaved.keep();
            return true;
          },
        },
      ],
      title: ({ item }) => screen.lan(item, 'ItemName'),
      itemStore: {
        // Has to be a getter: while the keypad is being made there is neither `screen.items` nor
        // an open check. Read late, it also gives the keypad the same searched list that the page
        // shows.
        get rows() {
          return screen.items.lines;
        },
      },
      // Null and 0 both show as not pressed. A note that has been written takes the place of the
      // label of its key.
      keys: ({ ItemFillingNotes, ItemPriceMatches, ItemPriceTagging }) => [
        { key: 'PriceTagging', text: screen.text(texts.priceTag), isPressed: ItemPriceTagging === 1 },
        { key: 'PriceMatches', text: screen.text(texts.priceRight), isPressed: ItemPriceMatches === 1 },
        { key: 'FillingNotes', text: ItemFillingNotes || screen.text(texts.note) },
      ],
      onUnitQuantityTap: (key, line) => this.#note(key, line),
    });
    return keypad;
  }

  /**
   * The two price keys turn null or 0 into 1, and 1 into 0, so a tap does not lead back to null,
   * the state of not having been asked. Any other key is taken as the note.
   */
  async #note(key: string, line: CheckedLine): Promise<void> {
    if (key === 'PriceTagging') line.ItemPriceTagging = line.ItemPriceTagging ? 0 : 1;
    else if (key === 'PriceMatches') line.ItemPriceMatches = line.ItemPriceMatches ? 0 : 1;
    else {
      const asked = {
        labelTitle: this.#screen.lan(line.item, 'ItemName'),
        Notes: line.ItemFillingNotes ?? '',
      };
      const answer = await this.#screen.tolka.showMoreInfo(asked);
      // Without an answer the old note stays. An answer with empty text removes it, stored as null
      // like a note that was never written.
      if (answer) line.ItemFillingNotes = answer.Notes || null;
    }
    this.#screen.unsaved.keep();
  }

  /** Why the picture of a stage is taken. */
  pictureOf(isAfter: boolean): number {
    return isAfter ? PictureAction.afterFilling : PictureAction.beforeFilling;
  }

  /**
   * Takes a fresh check or one restored after a restart. The check has to hold its final details
   * by then, because the form is filled from a copy of them, and the page is opened last, when the
   * ranks and the form are ready.
   */
  async open(check: LocationCheck): Promise<void> {
    const screen = this.#screen;
    this.check = check;
    this.searchtext = '';
    await screen.data.transaction(async (tx) => {
      this.ranks = await tx.getKept(PICTURE_RANKS);
      // Makes one list field from a key of `choices`. For `LocationStatusID` the rows show the
      // column `LocationStatusDesc`, because `ID` is replaced by `Desc`.
      const field = async (name: keyof typeof choices): Promise<FormField<ShelfDetails>> => ({
        name,
        type: 'list',
        label: texts[name],
        isNullable: true,
        valueField: name,
        rows: [...(await tx.getKept(choices[name]))],
        displayField: name.replace('ID', 'Desc'),
      });
      const fields = [
        await field('LocationStatusID'),
        await field('LocationUsageID'),
        await field('PhysicalRankID'),
      ];
      // Decides both whether the tick is offered and whether null becomes 1. That 1 stands in the
      // form alone at first; it reaches the check when `#keepDetails` runs, so a shelf whose
      // details were not opened keeps its null.
      const isPlanned = check.location.LocationTypeID === WITH_PLAN;
      this.details = new Form<ShelfDetails>(
        screen,
        [
          ...fields,
          ...(isPlanned
            ? [{ name: 'isVisibleChecked', type: 'check', label: texts.asPlanned } as const]
            : []),
          { name: 'LocationTrackNotes', type: 'note', label: texts.note, isNullable: true },
        ],
        // Who opens the page says that it looks as planned, unless he takes the tick away.
        { ...check.details, ...(isPlanned && { isVisibleChecked: check.details.isVisibleChecked ?? 1 }) },
      );
    });
    const title = check.isAfter ? texts.after : texts.before;
    screen.openPage({
      name: 'items',
      titlebar: { title, subtitle: screen.lan(check.location, 'LocationDesc') },
      confirmContainer: () => this.#mayLeave(),
    });
  }

  /**
   * With a check open, the user may refuse to give it up, and then nothing is changed. Otherwise
   * the pictures are given up while the check is still set, because the grid's callbacks read it.
   * Clearing it before `keep` means that no shelf is kept to be reopened. After a confirmed save
   * the check is already undefined, so neither the question nor `giveUp` comes.
   */
  async #mayLeave(): Promise<boolean> {
    if (this.check && !(await this.#screen.unsaved.mayGiveUp())) return false;
    if (this.check) this.pictures.giveUp();
    this.check = undefined;
    this.#screen.unsaved.keep();
    return true;
  }

  // The items -------------------------------------------------------------------------------------------------------

  readonly #search = searchBy<CheckedLine>(({ item }) => [...namesOf(item, 'ItemName'), item.ItemNumber]);
  /**
   * The rows of both the page and the keypad. An empty search text gives all lines of the check in
   * their own order.
   */
  get lines(): readonly CheckedLine[] {
    const { lines } = this.check!;
    return this.searchtext ? this.#search(this.searchtext)(lines) : lines;
  }

  async readBarcode(code: string): Promise<void> {
    // Spreads each item flat so that `itemsWithCode` finds its columns at the top, and hangs the
    // line on it to get back from a match to the entry. All lines are searched, not just those the
    // search text leaves.
    const lines = this.check!.lines.map((line) => ({ ...line.item, line }));
    const [found] = await itemsWithCode(this.#screen.app, code, lines);
    if (!found) return this.#screen.core.showMessage('InvalidBarcode', [code]);
    // Cleared before the keypad opens, since its rows are the searched lines and the scanned item
    // might not be among them.
    this.searchtext = '';
    // While the keypad has a target, a code that belongs to a unit passes that unit on. In other
    // cases the line is just shown.
    if (this.keypad.target && found.unit) await this.keypad.showItemRecord(found.item.line, found.unit);
    else await this.keypad.show(found.item.line);
  }

  /** There, not there, and there again. */
  onItemListItemTap = ({ key, record }: RecordTap<CheckedLine>): unknown => {
    if (key !== 'ItemIsAvailable') return this.keypad.show(record);
    // Goes from 0 to 1, then 3 - 1 = 2, then 3 - 2 = 1. It does not return to 0, so a line once
    // answered stays answered for the check on all items.
    record.ItemIsAvailable = record.ItemIsAvailable ? 3 - record.ItemIsAvailable : 1;
    return this.#screen.unsaved.keep();
  };

  onFootTap = async (tap: KeyTap): Promise<void> => {
    if (tap.key === 'barcode') await this.#screen.device.showBarcodeScanner();
    else if (tap.key === 'confirmButton') await this.#confirm();
    else await this.more.tap(tap);
  };
  onFootChange = ({ key, value }: LabelChange): void => {
    if (key === 'searchtext') this.searchtext = value;
  };

  // Pages beside it -------------------------------------------------------------------------------------------------

  showDetails(): void {
    // Keeps the form on leaving even when no field was touched; this is how the tick set
    // beforehand on a planned shelf gets into the check.
    const confirmContainer = () => {
      this.#keepDetails();
      return true;
    };
    this.#screen.openPage({ name: 'details', titlebar: { title: texts.details }, confirmContainer });
  }
  onDetailsTap = async (tap: KeyTap): Promise<void> => {
    if (tap.key === 'ok') return void (await this.#screen.closePage());
    await this.details!.onTap(tap);
    this.#keepDetails();
  };
  onDetailsChange = (change: LabelChange): void => {
    this.details!.onChange(change);
    this.#keepDetails();
  };
  /**
   * Copies the values, so the check holds a plain object apart from the form and has to be given a
   * new copy after each change.
   */
  #keepDetails(): void {
    this.check!.details = { ...this.details!.values };
    this.#screen.unsaved.keep();
  }

  onPicturesTap = async (tap: KeyTap): Promise<void> => {
    // The grid gets the tap first; `ok` closes the page if the grid did not take it.
    if (!(await this.pictures.tap(tap)) && tap.key === 'ok') await this.#screen.closePage();
  };

  /** Some customers allow none. */
  async #mayTakePictures(): Promise<boolean> {
    const { core, customer, data } = this.#screen;
    const id = core.getIntSetting('VisitCustomerID', 0);
    const visited = await data.transaction((tx) => customer.getCustomer(tx, id));
    // Only an explicit 0 forbids pictures. A customer that is not found, or has no value there,
    // allows them.
    return visited?.AllowTakingPhotos !== 0;
  }

  async showPictures(): Promise<void> {
    if (!(await this.#mayTakePictures())) return this.#screen.core.showMessage('CameraNotAllowed');
    this.#screen.openPage({ name: 'picture', titlebar: { title: texts.pictures } });
  }

  // Saving ----------------------------------------------------------------------------------------------------------

  async #confirm(): Promise<void> {
    const screen = this.#screen;
    const check = this.check!;
    // The right to take pictures is passed in so that a picture is not demanded from a customer
    // where none may be taken.
    const missing = check.missing({
      mayTakePictures: await this.#mayTakePictures(),
      wantsAllItems: screen.tolka.getSetting('CheckAllLocationItems', 0) === 1,
    });
    if (missing) return screen.core.showMessage(missing);
    if (!(await screen.core.showConfirmMessage('ConfrimLocationTracking'))) return;
    // When saving did not go through, the check and its page stay as they are, and the user can
    // confirm again.
    if (!(await this.#save(check))) return;
    // Until the list is read, this page is still seen.
    await screen.confirmed();
    // Has to come before `closePage`. The check still counts as changed after saving, so
    // `#mayLeave` would otherwise ask about giving it up and then give up the pictures just saved.
    this.check = undefined;
    await screen.closePage();
  }

  async #save(check: LocationCheck): Promise<boolean> {
    const { app, asker } = this.#screen;
    const { details, isAfter, location, pictures, savedPictures, startedAt } = check;
    const { LocationID } = location;
    // Taken out of the details because the header has no such column: the answer goes into one of
    // two columns, depending on the stage.
    const { isVisibleChecked, ...noted } = details;
    // A check before filling writes the stage `before`. `enter` in the controller refuses such a
    // check on a finished shelf, so this does not set a finished one back.
    const header: Partial<LocationTrackHeader> = {
      ...noted,
      [isAfter ? 'IsVisiblePlanogramAfter' : 'IsVisiblePlanogramBefore']: isVisibleChecked,
      LocationTrackStageID: isAfter ? Stage.done : Stage.before,
      LocationTrackStartTime: startedAt,
    };
    // The count after filling is left out altogether in a check before filling, not written as
    // null. Entered and known lines both pass through here, so `noteItems` gets two lists with the
    // same columns.
    const lineOf = (line: EnteredLine) => ({
      LocationID,
      ItemID: line.ItemID,
      ItemQtyBeforeFilling: line.QtyBefore,
      ItemQtyShortage: line.QtyShortage,
      ...(isAfter && { ItemQtyAfterFilling: line.QtyAfter }),
      ItemIsAvailable: line.ItemIsAvailable,
      ItemNumberOfFaces: line.ItemNumberOfFaces,
      ItemPriceMatches: line.ItemPriceMatches,
      ItemPriceTagging: line.ItemPriceTagging,
      ItemUnitId: line.ItemUnitId,
      ItemFillingNotes: line.ItemFillingNotes,
    });
    // Header, items and pictures are noted in one callback on the same tracking. Undefined as the
    // result means that it was not saved.
    const saved = await saveTracking(app, asker.approvals, async (tracking) => {
      await tracking.note(LocationID, header);
      await tracking.noteItems(check.entered.map(lineOf), check.known.map(lineOf));
      await tracking.replacePictures(LocationID, savedPictures, pictures);
    });
    return saved !== undefined;
  }

  // View ------------------------------------------------------------------------------------------------------------

  view(): TemplateResult {
    const screen = this.#screen;
    // The names have to match those given to `openPage`; any other page name falls through to the
    // items.
    if (screen.page?.name === 'details') return this.#detailsView();
    if (screen.page?.name === 'picture') return this.#picturesView();
    return html`
      <div class="body">${list({
        rows: this.lines,
        key: ({ item }) => item.ItemID,
        row: (line) => this.#row(line),
        tap: this.onItemListItemTap,
        seek: this.keypad.seek,
        blank: blank('search', screen.text('nothingFound')),
      })}</div>
      <footer class="foot" ${label({ tap: this.onFootTap, input: this.onFootChange })}>
        ${searchOrScan('searchtext', screen.text(texts.search), this.searchtext, screen.text(texts.scan))}
        ${this.more.tiles()}
        <div class="acts">
          ${this.more.moreKey()}
          <button class="btn main" key="confirmButton">${screen.text(texts.save)}</button>
        </div>
      </footer>`;
  }

  #detailsView = (): TemplateResult => html`
    <div class="body" ${label({ tap: this.onDetailsTap, input: this.onDetailsChange })}>${formFields(this.details!)}</div>
    <footer class="foot" ${label({ tap: this.onDetailsTap })}>
      <button class="btn main" key="ok">${this.#screen.text('done')}</button>
    </footer>`;

  #picturesView = (): TemplateResult => html`
    <div class="body">${this.pictures.tiles()}</div>
    <footer class="foot" ${label({ tap: this.onPicturesTap })}><div class="acts">
      ${this.pictures.keys()}<button class="btn main" key="ok">${this.#screen.text('done')}</button>
    </div></footer>`;

  #row(line: CheckedLine): TemplateResult {
    const screen = this.#screen;
    const { item, ItemIsAvailable } = line;
    const name = screen.lan(item, 'ItemName');
    // A dash stands for not counted, which differs from a count of 0. Where `unitCounts` gives
    // nothing, 0 is shown.
    const quantity = (field: QuantityField) =>
      [
        screen.text(texts[field]),
        line[field] === null ? '–' : (screen.utils.unitCounts(item, line[field]) ?? num(0)),
      ] as const;
    // The value is the index: null or 0 shows `isThere`, 1 shows `there`, 2 shows `notThere`.
    const state = [texts.isThere, texts.there, texts.notThere][ItemIsAvailable ?? 0]!;
    // The open line is recognised as the same object, not by its item. Lines are therefore changed
    // in place and not replaced.
    return html`<div class="row ${line === this.keypad.itemRecord ? 'on' : ''}" key="item">
      <button class="name" key="item">${marked(name, this.searchtext)}</button>
      <button class="end chip" key="ItemIsAvailable" aria-pressed=${ItemIsAvailable === 1}
        aria-label=${`${name}: ${screen.text(state)}`}>${screen.text(state)}</button>
      ${cells([quantity('QtyBefore'), quantity('QtyShortage'), ...(this.check!.isAfter ? [quantity('QtyAfter')] : [])])}
    </div>`;
  }
}

/**
 * The tiles and further keys of the foot, which `onFootTap` reaches through `more` after its own
 * two keys. Each action gets the controller and finds this page through `items`.
 */
const shelfKeys: readonly ScreenAction<LocationTrackingController>[] = [
  {
    key: 'extraDetailsButton',
    icon: 'edit',
    text: texts.details,
    tap: ({ items }) => items.showDetails(),
  },
  {
    key: 'cameraButton',
    icon: 'camera',
    text: texts.pictures,
    tap: ({ items }) => items.showPictures(),
  },
  {
    key: 'planogramButton',
    icon: 'list',
    text: texts.plan,
    tap: (screen) => showPlan(screen, screen.items.check!.location),
  },
];
