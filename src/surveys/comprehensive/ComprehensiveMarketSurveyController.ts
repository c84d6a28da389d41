/**
 * A merchandiser notes whose goods stand beside each of the company's items: in the whole shop (`CMS`), or at each of its locations
 * (`LCMS`). She goes by items or by competitors, as the shelves suggest. What she finds is kept pair by pair, since there may be thousands.
 */
import { html, nothing, type TemplateResult } from 'lit';
import type { Text } from '../../base/translations.ts';
import type { Picture } from '../../core/images/album.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { Right } from '../../core/product/privileges.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { CheckChoice, CompetitorCheck } from '../../data/tables/comprehensiveSurveys.ts';
import type { Item } from '../../data/tables/items.ts';
import { confirmDocument } from '../../documents/confirmDocument.ts';
import { ItemList, type ItemRow, listKeys, ORDER_OF_SALE } from '../../documents/ItemList.ts';
import { showItemPicture } from '../../documents/itemPicture.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import { icon } from '../../kit/icon.ts';
import type { KeyTap } from '../../kit/label.ts';
import { num } from '../../kit/number.ts';
import type { ComprehensiveSurvey, Pair, Rival } from './ComprehensiveSurvey.ts';
import { PairsPage } from './PairsPage.ts';
import { ProgressList } from './ProgressList.ts';
import { type Place, readComprehensiveSurvey, surveyKinds } from './readComprehensiveSurvey.ts';
import { dropPictures, surveyActions } from './surveyActions.ts';
import texts from './texts.ts';
import { writeComprehensiveSurvey } from './writeComprehensiveSurvey.ts';

/** The values of `ComprehensiveMarketSurveyMode` with which nothing is demanded of categories that she has left out. */
const ONLY_LISTED = [3, 4];

/**
 * Works on up to three pages: `locations` (only for `LCMS`), then `items`, then `pairs`. A
 * `Partial<Pair>` says what is meant at each step, and an id that it lacks means all of them: with
 * a location and an item, it covers that item beside every competitor. `initPanel` has to set
 * `survey` and `items` before a page opens, and `enter` sets `place`, which is undefined on the
 * page of locations until one has been entered.
 */
export class ComprehensiveMarketSurveyController extends ScreenController {
  CustomerID = 0;
  vou!: NumberedVoucher;
  survey!: ComprehensiveSurvey;
  places: readonly Place[] = [];
  choices: ReadonlyMap<number, readonly CheckChoice[]> = new Map();
  /** Where she is. */
  place!: Place;
  /** What is listed there. */
  side: 'items' | 'competitors' = 'items';
  note = '';
  /** Of the shop as a whole. */
  pictures: readonly Picture[] = [];

  readonly unsaved = new UnsavedWork(this, {
    // `open` remembers which part was shown last, so that a restart can lead back to it. The
    // answers are not among these values: they are kept one by one through `keepPart`.
    entered: () => ({ note: this.note, pictures: this.pictures, open: this.pairs.part }),
    isMissed: (): boolean => !this.survey.isEmpty || this.note !== '' || this.pictures.length > 0,
    question: () => 'cancelChanges',
  });

  /**
   * Made in `initPanel`, unlike the two lists below, because its button text is fixed on creation
   * and depends on `kind`. The others read the survey only inside their callbacks.
   */
  items!: ItemList<Item, ComprehensiveMarketSurveyController>;
  readonly competitors = new ProgressList<Rival>(this, {
    rows: () => this.survey.competitors,
    nameOf: (rival) => this.lan(rival, 'CompetitorName'),
    numberOf: ({ CompetitorNumber }) => CompetitorNumber,
    partOf: ({ CompetitorID }) => this.#partOf({ CompetitorID }),
    open: ({ CompetitorID }) => this.showPart(this.#partOf({ CompetitorID })),
  });
  readonly locations = new ProgressList<Place>(this, {
    rows: () => this.places,
    nameOf: (place) => this.lan(place, 'LocationDesc'),
    partOf: ({ LocationID }) => ({ LocationID }),
    open: (place) => this.enter(place),
  });
  readonly pairs = new PairsPage(this);

  right = (): Right => ({ makes: ['COMPSURVEY'] });

  /**
   * Any feature code but `LCMS` counts as a survey of the whole shop.
   */
  get kind() {
    return surveyKinds[this.featureCode === 'LCMS' ? 'LCMS' : 'CMS'];
  }

  /**
   * Refuses early, in order of what the next step needs: a customer, then a document number, then
   * something to ask about. Only after that is unsaved work taken up and a page opened.
   */
  async initPanel(): Promise<unknown> {
    const { core, data, tolka } = this;
    this.CustomerID = core.getIntSetting('VisitCustomerID', 0);
    if (this.CustomerID === 0) return this.refuse('notAtCustomer');
    const numbered = await data.transaction((tx) => tolka.getOwnerVou(tx, 'COMPSURVEY'));
    if (!numbered.ok) return this.refuse(numbered.message);
    this.vou = numbered.vou;
    const { isByLocation, scope } = this.kind;
    const asked = {
      CustomerID: this.CustomerID,
      isByLocation,
      scope: tolka.getCustomerSetting(scope, this.CustomerID, 1),
    };
    const read = await core.busy('LoadingItem', () =>
      data.transaction((tx) => readComprehensiveSurvey(tx, asked)),
    );
    const { places, survey } = read;
    // Fills `places` and `survey`, on which everything below relies through `this`.
    Object.assign(this, read);
    if (places.length === 0) return this.refuse('NoLocation');
    // One empty location among others does not end the survey. `enter` turns it away when she taps
    // it.
    if (places.every(({ items }) => items.length === 0)) return this.refuse('NoItemAssigned');
    if (survey.competitors.length === 0) return this.refuse('NoCompetitors');
    const kept = this.unsaved.takeUp();
    this.note = kept?.note ?? '';
    this.pictures = kept?.pictures ?? [];
    // Restoring comes before `onChange` is set, so answers that are only being put back do not
    // reach `keepPart` as new ones.
    survey.restore(this.unsaved.parts);
    survey.onChange = this.unsaved.keepPart;
    // Has to come before `enter`, which clears the search of this list and loads it.
    this.items = this.#itemList();
    // A shop as a whole is a single place, so there is nothing to choose and its items open at
    // once.
    if (isByLocation) this.openPage({ name: 'locations', titlebar: this.titlebar });
    else await this.enter(places[0]!);
    // No location among the kept values means that no part had been opened yet, and she stays on
    // the first page.
    if (kept?.open.LocationID !== undefined) await this.#goTo(kept.open);
    return undefined;
  }

  #itemList(): ItemList<Item, ComprehensiveMarketSurveyController> {
    return new ItemList<Item, ComprehensiveMarketSurveyController>(this, {
      // Read anew on each call, so the same list serves every location once `place` has changed.
      all: () => this.place.items,
      isEntered: ({ ItemID }) => this.survey.isBegun(this.place, ItemID),
      keypad: { fieldList: [] },
      open: ({ ItemID }) => this.showPart(this.#partOf({ ItemID })),
      hold: (item) => showItemPicture(this.app, item),
      row: (item) => this.#itemRow(item),
      figure: () => [this.text(texts.answered), this.progressOf(this.#partOf({}))],
      next: () => this.goOn(),
      nextText: this.kind.isByLocation ? texts.done : texts.save,
      // The list itself never holds her back. What is missing is looked for in `confirm`.
      mayGoOn: () => true,
      firstOrder: ORDER_OF_SALE,
      actions: () => itemActions,
    });
  }

  /**
   * A row stays bare until one of its pairs is answered. Then it shows how many are, and either a
   * warning with the number of checks still needed or how many competitors were found. With one
   * pair answered of one and its price missing, it reads `1 / 1` and 1 needed.
   */
  #itemRow({ ItemID }: Item): ItemRow {
    const part = this.#partOf({ ItemID });
    const { needed, notThere, there } = this.survey.progress(part);
    if (there + notThere === 0) return { quantity: nothing };
    const isDone = this.survey.isDone(part);
    return {
      quantity: this.progressOf(part),
      isOut: isDone,
      stock:
        needed > 0
          ? this.neededText(needed)
          : html`<span class="state">${isDone ? icon('check') : nothing}${this.text(texts.found, there)}</span>`,
    };
  }

  neededText(count: number): TemplateResult {
    return html`<span class="state warn">${icon('warn')}${this.text(texts.stillNeeded, count)}</span>`;
  }

  /** What the number in the foot tells of: the location that is open, or the whole survey. */
  get wholePart(): Partial<Pair> {
    // Only the page of items may ask for `place` here, as on the page of locations there may be
    // none yet.
    return this.page?.name === 'items' ? this.#partOf({}) : {};
  }
  /**
   * Completes a part with the location that is open. A location given in `part` wins, because it
   * is spread last.
   */
  #partOf(part: Partial<Pair>): Partial<Pair> {
    return { LocationID: this.place.LocationID, ...part };
  }
  progressOf(part: Partial<Pair>): TemplateResult {
    // Goods that are not there are an answer as well: 2 there and 3 not there of 5 give `5 / 5`.
    const { all, notThere, there } = this.survey.progress(part);
    return num(`${there + notThere} / ${all}`);
  }

  // Ways through the survey -----------------------------------------------------------------------------------------

  /** Goes to a location, or into the shop as a whole. */
  async enter(place: Place): Promise<unknown> {
    // Checked before anything changes, so that a refusal leaves the former location in place.
    if (place.items.length === 0) return this.core.showMessage('NoItemAssigned');
    this.place = place;
    // A search or a choice of categories made at one location would hide items at the next.
    // `place` is set before `load`, since the list takes its items from there.
    this.items.searchtext = '';
    this.items.categories = undefined;
    this.competitors.searchtext = '';
    await this.items.load();
    const title = this.kind.isByLocation ? this.lan(place, 'LocationDesc') : undefined;
    return this.openPage({ name: 'items', titlebar: title ? { ...this.titlebar, title } : this.titlebar });
  }

  onSideTap = ({ key }: KeyTap): void => {
    if (key === 'items' || key === 'competitors') this.side = key;
  };

  /** Opens an item with its competitors, or a competitor with his items. */
  async showPart(part: Partial<Pair>): Promise<unknown> {
    if (this.survey.progress(part).all === 0) return this.core.showMessage('NoItemAssignedCompetitor');
    this.pairs.show(part);
    // Has to follow `show`: what is kept includes `pairs.part`, and a restart would otherwise lead
    // to the part before this one.
    this.unsaved.keep();
    // What she has looked for is found: from here she goes on along the shelf.
    if (this.items.searchtext) await this.items.lookFor('');
    // Callers pass parts taken from the lists or from a scan, and `#goTo` looks first whether the
    // record still exists, so there is one.
    const record = this.#recordOf(part, this.place)!;
    const title = this.lan(record, part.ItemID === undefined ? 'CompetitorName' : 'ItemName');
    // Back in the list, she finds where she was.
    if (part.ItemID !== undefined) this.items.keypad.seek = { record: record as Item };
    // Going from one part to the next changes only the title of the page that is open already,
    // instead of opening another one for each item.
    if (this.page?.name === 'pairs') this.titlebar = { title };
    else this.openPage({ name: 'pairs', titlebar: { title } });
    return undefined;
  }

  /** Nothing when the company has dropped it since. */
  #recordOf({ CompetitorID, ItemID }: Partial<Pair>, { items }: Place): Item | Rival | undefined {
    // Where a pair has both ids, the item decides.
    return ItemID === undefined
      ? this.survey.competitors.find((one) => one.CompetitorID === CompetitorID)
      : items.find((one) => one.ItemID === ItemID);
  }

  /** The next item in the list that is not finished, or the next competitor. */
  get nextPart(): Partial<Pair> | undefined {
    // Looks only behind the open row and does not start again at the top: with A open, B finished
    // and C not, it gives C, and from C nothing. If the open item is no longer in the list,
    // `findIndex` gives -1 and the search begins with the first row. Items come in the order of
    // the list, without those filtered out; competitors come from the whole survey.
    const { CompetitorID, ItemID } = this.pairs.part;
    const after = <Row>(
      rows: readonly Row[],
      isIt: (row: Row) => boolean,
      partOf: (row: Row) => Partial<Pair>,
    ) => {
      const next = rows.slice(rows.findIndex(isIt) + 1).find((row) => !this.survey.isDone(partOf(row)));
      return next && partOf(next);
    };
    return ItemID === undefined
      ? after(
          this.survey.competitors,
          (one) => one.CompetitorID === CompetitorID,
          (one) => this.#partOf({ CompetitorID: one.CompetitorID }),
        )
      : after(
          this.items.store.rows,
          (one) => one.ItemID === ItemID,
          (one) => this.#partOf({ ItemID: one.ItemID }),
        );
  }
  async showNextPart(): Promise<void> {
    const next = this.nextPart;
    if (next) await this.showPart(next);
    else await this.closePage();
  }

  /** Leads to a pair, or to all of an item or a competitor, from wherever she is. */
  async #goTo({ LocationID, ...part }: Partial<Pair>): Promise<void> {
    // A location or an item that no longer exists ends the way here, and she stays on the page she
    // is on.
    const place = this.places.find((one) => one.LocationID === LocationID);
    if (!place || !this.#recordOf(part, place)) return;
    // Entering clears search and categories, so it is left out when the list of this very place is
    // open already.
    if (this.page?.name !== 'items' || this.place !== place) await this.enter(place);
    const { CompetitorID, ItemID } = part;
    // A full pair opens by its item, and the competitor is then sought on that page. Only a part
    // without an item opens the competitor.
    await this.showPart(this.#partOf(ItemID === undefined ? { CompetitorID } : { ItemID }));
    if (ItemID !== undefined && CompetitorID !== undefined) this.pairs.seek({ CompetitorID });
  }

  /** A location, an item in the list, or one beside which a competitor is looked for. */
  async readBarcode(code: string): Promise<unknown> {
    const { core, items, page, pairs } = this;
    if (page?.name === 'locations') {
      const place = this.places.find(({ LocationBarcode }) => LocationBarcode === code);
      return place ? this.enter(place) : core.showMessage('InvalidBarcode', [code]);
    }
    // An entry on the keypad has to be settled first. If it cannot be left, the scan is dropped
    // and she stays with that entry.
    if (pairs.checks.keypad.target && !(await pairs.checks.keypad.leave())) return undefined;
    pairs.checks.keypad.close();
    const found = await items.scan(code);
    if (!found) return items.refuseScan(code);
    const { ItemID } = found.item;
    const isOfCompetitor = page?.name === 'pairs' && pairs.part.ItemID === undefined;
    // On the page of a competitor the scanned item is sought among his. If it is not found there,
    // the item opens with all its competitors.
    return (isOfCompetitor && pairs.seek({ ItemID })) || this.showPart(this.#partOf({ ItemID }));
  }

  // Saving ----------------------------------------------------------------------------------------------------------

  /** Whether one of several locations is open: from there it goes back to all of them. */
  get isAtLocation(): boolean {
    // False on the page of pairs as well, not only on that of all locations.
    return this.kind.isByLocation && this.page?.name === 'items';
  }
  get goOnText(): Text {
    return this.isAtLocation ? texts.done : texts.save;
  }
  async goOn(): Promise<void> {
    if (this.isAtLocation) await this.closePage();
    else await this.confirm();
  }

  async confirm(): Promise<void> {
    const { action, core, CustomerID, kind, note, pictures, survey } = this;
    // Counts over all locations, not only the one that was open last. A single answer, even that
    // something is not there, is enough to go on.
    const { notThere, there } = survey.progress({});
    if (there + notThere === 0) return core.showMessage('MustCheckItems');
    const missing = survey.firstMissing(this.#demands());
    if (missing) return this.#leadTo(...missing);
    const total = () => this.text('answerCount', there + notThere);
    await confirmDocument(this, {
      vou: this.vou,
      total,
      question: { message: kind.question, params: [total()] },
      menuCode: kind.menuCode,
      // Document, action and stamp share one save, and the number is the one handed in here, not
      // read from `this.vou`.
      write: async (tx, save, { vou }) => {
        await writeComprehensiveSurvey(save, { vou, CustomerID, survey, note, pictures });
        await save.demand(action.onConfirmCMS(tx, vou.VouTypeID, vou.VouNumber, save.date));
        await save.stampCustomer(CustomerID, kind.stamp);
      },
    });
  }

  /**
   * Of which pairs the company wants everything to be answered: whoever searches for one item after the other has left none of them out.
   */
  #demands(): (pair: Pair) => boolean {
    // Without a setting the mode is 4, which is among `ONLY_LISTED`, so items in categories that
    // she has unchecked are not demanded. A survey by locations demands everything in any mode, as
    // the choice of categories belongs to one location and is cleared on entering the next.
    const mode = this.tolka.getCustomerSetting('ComprehensiveMarketSurveyMode', this.CustomerID, 4);
    const hidden = this.items.categories?.unchecked;
    if (this.kind.isByLocation || !hidden || !ONLY_LISTED.includes(mode)) return () => true;
    // Built from all items of the place rather than from the rows listed, which a search may have
    // shortened.
    const shown = this.place.items.filter(({ CategoryID }) => !hidden.has(CategoryID));
    const listed = new Set(shown.map(({ ItemID }) => ItemID));
    return ({ ItemID }) => listed.has(ItemID);
  }

  async #leadTo(pair: Pair, check: CompetitorCheck): Promise<void> {
    const rival = this.survey.competitors.find(({ CompetitorID }) => CompetitorID === pair.CompetitorID)!;
    // Names the competitor and the check first, and moves to the pair only once the message is
    // closed.
    await this.core.showMessage('CheckMustChecks', [
      this.lan(rival, 'CompetitorName'),
      this.lan(check, 'CheckName'),
    ]);
    await this.#goTo(pair);
  }

  // Leaving ---------------------------------------------------------------------------------------------------------

  onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();

  /** Saved or not: pictures that belong to no document are dropped. */
  onRemovePanel(): Promise<void> {
    // `survey` is undefined where `initPanel` refused before reading it, for instance with no
    // customer, and this runs for such a screen too.
    const found = this.survey?.answered.flatMap(([, { pictures }]) => pictures) ?? [];
    return dropPictures(this, [...this.pictures, ...found]);
  }
}

/**
 * Takes a function, not the list itself, since `items` exists only once a controller has run
 * `initPanel`.
 */
const keys = listKeys<ComprehensiveMarketSurveyController>(({ items }) => items);
/**
 * Declared below the class that uses it. That works because `#itemList` reads it inside a
 * callback, when the module has long been loaded.
 */
const itemActions = [keys.entered, keys.categories, keys.orderBy, ...surveyActions];
