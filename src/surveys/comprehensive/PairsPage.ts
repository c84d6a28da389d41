/**
 * One item with all competitors, or one competitor with all items: a tap says whether goods stand beside each other, and what the company
 * wants to know then appears below. The next item is one tap away, so that nobody goes back to the list along a shelf.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { PictureKind, showAlbum } from '../../core/images/album.ts';
import type { Item } from '../../data/tables/items.ts';
import { itemPicture, showItemPicture } from '../../documents/itemPicture.ts';
import { albumOf, picturesIn } from '../../documents/pictures.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, type LabelChange, label } from '../../kit/label.ts';
import { type ListSeek, list, type RecordTap } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank, searchOrScan } from '../../kit/parts.ts';
import { marked, searchBy } from '../../kit/search.ts';
import type { ComprehensiveMarketSurveyController } from './ComprehensiveMarketSurveyController.ts';
import { Found, type Pair, type Rival } from './ComprehensiveSurvey.ts';
import { PairChecks } from './PairChecks.ts';
import texts from './texts.ts';

/** A competitor beside the item, or an item beside the competitor. */
export interface Line extends Pair {
  /**
   * Tells which kind of list this is: code looks for `ItemID` in here, not in the line, as every
   * line has an `ItemID` of its own.
   */
  other: Rival | Item;
}
/** A list that is no longer than this needs no search. */
const MANY = 15;

/**
 * Shows one part at a time and keeps no answers: they are read from the survey at each drawing and
 * written to it at each tap. `show` has to set the part before there are any lines.
 */
export class PairsPage {
  readonly #screen: ComprehensiveMarketSurveyController;
  /** The item, or the competitor. */
  part: Partial<Pair> = {};
  /**
   * Built once for each part and then kept, because the keypad and its checks recognise a line by
   * identity. Rebuilding them while a number is being typed would lose its place.
   */
  lines: readonly Line[] = [];
  searchtext = '';
  #seek: ListSeek<Line> = {};
  readonly checks: PairChecks;

  constructor(screen: ComprehensiveMarketSurveyController) {
    this.#screen = screen;
    this.checks = new PairChecks(screen, this);
  }

  // What is shown ---------------------------------------------------------------------------------------------------

  show(part: Partial<Pair>): void {
    // With { ItemID: 12 } there is a line for each competitor looked for beside item 12; with {
    // CompetitorID: 3 } one for each item of the place that he is looked for beside. If both are
    // given, the item decides.
    const { place, survey } = this.#screen;
    const { LocationID } = place;
    const { CompetitorID = 0, ItemID } = part;
    this.part = part;
    // Search text and scroll target belong to the list before and would hide or seek lines that
    // the new one may not have.
    this.searchtext = '';
    this.#seek = {};
    this.lines =
      ItemID === undefined
        ? survey.itemsOf(CompetitorID, place).map((item) => ({
            LocationID,
            ItemID: item.ItemID,
            CompetitorID,
            other: item,
          }))
        : survey.competitorsOf(ItemID).map((rival) => ({
            LocationID,
            ItemID,
            CompetitorID: rival.CompetitorID,
            other: rival,
          }));
  }

  /** Brings it into view, with all that is asked about it. */
  follow(line: Line): void {
    this.#seek = { record: line };
  }
  /** Finds a pair, whatever was looked for. */
  seek(wanted: Pick<Pair, 'ItemID'> | Pick<Pair, 'CompetitorID'>): boolean {
    // Exactly one id is expected, and its name says which field to compare: { ItemID: 12 } becomes
    // 'ItemID' and 12.
    const [[name, id]] = Object.entries(wanted) as [[keyof Pair, number]];
    // Looks through all lines, also those the search hides. When it finds none, the search and the
    // scroll position stay as they are.
    const line = this.lines.find((one) => one[name] === id);
    if (!line) return false;
    // Without this the line could be found and still be filtered out of the list.
    this.searchtext = '';
    this.follow(line);
    return true;
  }

  nameOf({ other }: Line): string {
    return this.#screen.lan(other, 'ItemID' in other ? 'ItemName' : 'CompetitorName');
  }
  /**
   * Matches the name in the language of the screen and the number, of whichever kind the other
   * side is.
   */
  readonly #search = searchBy<Line>((line) => [
    this.nameOf(line),
    'ItemID' in line.other ? line.other.ItemNumber : line.other.CompetitorNumber,
  ]);
  /**
   * The keypad steps through these lines too, so during a search it leads only to numbers that can
   * be seen.
   */
  get shown(): readonly Line[] {
    return this.searchtext ? this.#search(this.searchtext)(this.lines) : this.lines;
  }
  onSearch = ({ value }: LabelChange): void => {
    this.searchtext = value;
  };

  // Answers ---------------------------------------------------------------------------------------------------------

  onPairTap = async ({ key, record: line }: RecordTap<Line>): Promise<void> => {
    const { survey } = this.#screen;
    // Gives undefined for the keys of pictures and checks. Both findings are above zero, so a
    // plain truth test tells them apart.
    const finding = { there: Found.there, notThere: Found.notThere }[key];
    if (finding) {
      const { keypad } = this.checks;
      // What is typed about another one counts, and the next digits are not meant for it.
      if (keypad.itemRecord && keypad.itemRecord.line !== line && !(await keypad.leave())) return;
      // Closed for the same line as well: a new finding can ask other checks, and the one being
      // typed may no longer be among them.
      keypad.close();
      // The same key once more takes it back.
      survey.find(line, survey.answerOf(line).found === finding ? Found.open : finding);
      // What is asked now may lie below the edge.
      this.follow(line);
    } else if (key === 'pictures') await this.#askPictures(line);
    else await this.checks.tap(line, key);
  };

  async #askPictures(line: Line): Promise<void> {
    const { app, CustomerID, survey } = this.#screen;
    const { pictures } = survey.answerOf(line);
    await showAlbum(app, {
      kind: PictureKind.document,
      pictures: albumOf(pictures),
      CustomerID,
      // Each change in the album replaces all pictures of the pair at once, so there is nothing
      // left to save when it closes.
      onChange: (album) => survey.setPictures(line, picturesIn(album)),
    });
  }

  // The keys below --------------------------------------------------------------------------------------------------

  onFootTap = async ({ key }: KeyTap): Promise<void> => {
    // For "othersNo" the open lines are collected once, before the first is answered, so the loop
    // is not disturbed by the findings it makes.
    const { device, survey } = this.#screen;
    if (key === 'barcode') await device.showBarcodeScanner();
    else if (key === 'othersNo') for (const line of this.#open) survey.find(line, Found.notThere);
    else if (key === 'next') await this.#screen.showNextPart();
  };
  /**
   * Taken from all lines, not from those shown: with 11 competitors, 3 there and 1 not there, the
   * other 7 are answered at once, even if a search hides some. Pairs already answered are left
   * alone.
   */
  get #open(): readonly Line[] {
    return this.lines.filter((line) => this.#screen.survey.answerOf(line).found === Found.open);
  }

  // View ------------------------------------------------------------------------------------------------------------

  view(): TemplateResult {
    const screen = this.#screen;
    // Answering all the rest with no is offered for an item only. In the list of a competitor each
    // item has to be answered by itself.
    const isOfItem = this.part.ItemID !== undefined;
    return html`
      <div class="body">
        ${this.#question()}
        ${list({
          rows: this.shown,
          key: ({ CompetitorID, ItemID }) => `${ItemID} ${CompetitorID}`,
          row: (line) => this.#row(line),
          tap: this.onPairTap,
          seek: this.#seek,
          blank: blank('search', screen.text('nothingFound')),
        })}
      </div>
      <footer class="foot" ${label({ tap: this.onFootTap, input: this.onSearch })}>
        ${
          this.lines.length > MANY
            ? searchOrScan('searchtext', screen.text(texts.search), this.searchtext, screen.text(texts.scan))
            : nothing
        }
        <div class="acts">
          <div class="figure"><span>${screen.text(texts.answered)}</span>${screen.progressOf(this.part)}</div>
          ${
            isOfItem && this.#open.length > 0
              ? html`<button class="btn" key="othersNo">${screen.text(texts.othersNo)}</button>`
              : nothing
          }
          <button class="btn main" key="next">${screen.text(screen.nextPart ? texts.next : texts.done)}</button>
        </div>
      </footer>`;
  }

  /** With the picture of the item: it is easily taken for the one beside it. */
  #question(): TemplateResult {
    const screen = this.#screen;
    // For a competitor `ItemID` is undefined and matches no item, which leads to the plain
    // heading.
    const item = screen.place.items.find(({ ItemID }) => ItemID === this.part.ItemID);
    if (!item) return html`<h2 class="head">${screen.text(texts.ofCompetitor)}</h2>`;
    return html`<div class="row" ${label({ tap: () => showItemPicture(screen.app, item) })}>
      ${itemPicture(screen, item)}
      <h2 class="name"><b>${screen.text(texts.besideItem)}</b></h2>
      <span class="meta">${item.ItemNumber}</span>
    </div>`;
  }

  #row(line: Line): TemplateResult {
    const screen = this.#screen;
    // The key for pictures shows once there is a finding or a picture. Taking a finding back keeps
    // the pictures, and they have to stay within reach.
    const { found, pictures } = screen.survey.answerOf(line);
    const name = this.nameOf(line);
    // The keys are the names that `onPairTap` turns into findings. They repeat in every row, since
    // the tap brings its line along, and the label adds the name so that they can be told apart
    // when read aloud.
    const answer = (key: string, text: string, finding: number) =>
      html`<button class="chip" key=${key} aria-pressed=${found === finding} aria-label=${`${name}: ${text}`}>${text}</button>`;
    return html`<div>
      <div class="row">
        <span class="name">${marked(name, this.searchtext)}</span>
        <span class="end answers" role="group" aria-label=${name}>
          ${
            found === Found.open && pictures.length === 0
              ? nothing
              : html`<button class="chip" key="pictures" aria-label=${`${name}: ${screen.text(texts.pictures)}`}>
                  ${icon('camera')}${pictures.length > 0 ? num(pictures.length) : nothing}
                </button>`
          }
          ${answer('there', screen.text(texts.yes), Found.there)} ${answer('notThere', screen.text(texts.no), Found.notThere)}
        </span>
      </div>
      ${this.checks.view(line)}
    </div>`;
  }
}
