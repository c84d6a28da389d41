/** Parts of a survey to choose from, each with how far it has come: the locations of a shop, or the competitors. */
import { html, nothing, type TemplateResult } from 'lit';
import { MoreKeys } from '../../documents/MoreKeys.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, type LabelChange, label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank, scale, searchOrScan } from '../../kit/parts.ts';
import { marked, searchBy } from '../../kit/search.ts';
import type { ComprehensiveMarketSurveyController } from './ComprehensiveMarketSurveyController.ts';
import type { Pair } from './ComprehensiveSurvey.ts';
import { surveyActions } from './surveyActions.ts';
import texts from './texts.ts';

/**
 * The list knows its rows only through these functions, so one class serves any row type; the
 * result of partOf is what the survey is asked about.
 */
interface ProgressListConfig<Row extends object> {
  rows: () => readonly Row[];
  nameOf: (row: Row) => string;
  /**
   * May be left out or give null; such a row shows an empty text in that place and is found by its
   * name alone.
   */
  numberOf?: (row: Row) => string | null;
  /** The part of the survey that it stands for. */
  partOf: (row: Row) => Partial<Pair>;
  /**
   * Called with the tapped row; what it returns is passed on to the list as the result of the tap.
   */
  open: (row: Row) => unknown;
}

/**
 * Holds no rows and no progress of its own: view reads both again at each drawing, from the config
 * and the survey. Only the search text is kept here.
 */
export class ProgressList<Row extends object> {
  readonly #screen: ComprehensiveMarketSurveyController;
  readonly #config: ProgressListConfig<Row>;
  readonly #more: MoreKeys<ComprehensiveMarketSurveyController>;
  /**
   * Written by onSearch and read in three places: the filter of the list, the search box, and the
   * marking of hits in each row.
   */
  searchtext = '';

  constructor(screen: ComprehensiveMarketSurveyController, config: ProgressListConfig<Row>) {
    this.#screen = screen;
    this.#config = config;
    this.#more = new MoreKeys(screen, () => surveyActions);
  }

  /**
   * This initializer runs before the constructor body has set the config, so the config is read
   * inside the callback, when a search is made. Destructuring it here would fail.
   */
  readonly #search = searchBy<Row>((row) => [this.#config.nameOf(row), this.#config.numberOf?.(row)]);

  onSearch = ({ value }: LabelChange): void => {
    this.searchtext = value;
  };
  /**
   * Two keys of the foot are handled here; any other tap goes to the rarer keys, which share the
   * same footer.
   */
  onFootTap = async (tap: KeyTap): Promise<void> => {
    if (tap.key === 'Confirm') await this.#screen.goOn();
    else if (tap.key === 'barcode') await this.#screen.device.showBarcodeScanner();
    else await this.#more.tap(tap);
  };

  view(above: unknown = nothing): TemplateResult {
    const screen = this.#screen;
    const { open, partOf, rows } = this.#config;
    // An empty search text skips the filter and shows all rows. The key of a row is made of the
    // values of its part, so 3 and 7 give "3 7"; two rows with equal parts would get the same key.
    return html`<div class="body">${above}${list({
      rows: this.searchtext ? this.#search(this.searchtext)(rows()) : rows(),
      key: (row) => Object.values(partOf(row)).join(' '),
      row: (row) => this.#row(row),
      tap: ({ record }) => open(record),
      blank: blank('search', screen.text('nothingFound')),
    })}</div>
    <footer class="foot" ${label({ tap: this.onFootTap, input: this.onSearch })}>
      ${searchOrScan('searchtext', screen.text(texts.search), this.searchtext, screen.text(texts.scan))}
      ${this.#more.tiles()}
      <div class="acts">
        ${this.#more.moreKey()}
        <div class="figure"><span>${screen.text(texts.answered)}</span>${screen.progressOf(screen.wholePart)}</div>
        <button class="btn main" key="Confirm">${screen.text(screen.goOnText)}</button>
      </div>
    </footer>`;
  }

  /**
   * Once something is answered, the counts of found and missing take the place of the number of
   * the row.
   */
  #row(row: Row): TemplateResult {
    const screen = this.#screen;
    const { nameOf, numberOf, partOf } = this.#config;
    // With all at 8, there at 3 and notThere at 1, the scale stands at 100 * 4 / 8 = 50. With all
    // at 0 it is 0, which avoids a division by zero.
    const { all, needed, notThere, there } = screen.survey.progress(partOf(row));
    // A part in which nothing is asked is not shown as done, whatever the survey answers for it.
    const isDone = all > 0 && screen.survey.isDone(partOf(row));
    const found = [screen.text(texts.found, there), screen.text(texts.missing, notThere)].join(' · ');
    return html`<button class="row ${isDone ? 'past' : ''}" key="open">
      <span class="name">${marked(nameOf(row), this.searchtext)}</span>
      <span class="end">${screen.progressOf(partOf(row))}</span>
      <span class="meta">
        ${
          there + notThere > 0
            ? html`<span class="state">${isDone ? icon('check') : nothing}${found}</span>`
            : marked(numberOf?.(row) ?? '', this.searchtext)
        }
        ${needed > 0 ? screen.neededText(needed) : nothing}
      </span>
      ${scale(screen.text(texts.answered), all > 0 ? (100 * (there + notThere)) / all : 0, { isSaid: true })}
    </button>`;
  }
}
