/**
 * One item with all competitors, or one competitor with all items: a tap says whether goods stand beside each other, and what the company wants to
 * know then appears below. The next item is one tap away, so that nobody goes back to the list along a shelf.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { PictureKind, showAlbum } from '../../core/images/album.ts';
import type { CompetitorCheck } from '../../data/tables/comprehensiveSurveys.ts';
import type { Item } from '../../data/tables/items.ts';
import { albumOf, picturesIn } from '../../documents/pictures.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, type LabelChange, label } from '../../kit/label.ts';
import { type ListSeek, list, type RecordTap } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank, searchOrScan } from '../../kit/parts.ts';
import { marked, searchBy } from '../../kit/search.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { KeypadField } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import type { ComprehensiveMarketSurveyController } from './ComprehensiveMarketSurveyController.ts';
import { CheckType, Found, type Pair, type Rival } from './MarketSurvey.ts';
import texts from './texts.ts';

/** A competitor beside the item, or an item beside the competitor. */
interface Line extends Pair {
  other: Rival | Item;
}
/** A number that is typed. */
interface TypedCheck {
  line: Line;
  check: CompetitorCheck;
  value: number | null;
}

/** Whoever has fewer lines before him needs no search. */
const MANY = 15;
const LONGEST_TEXT = 200;
const CHECK = 'check';
const padTypes = {
  [CheckType.integer]: 'int',
  [CheckType.decimal]: 'float',
  [CheckType.money]: 'money',
} as const;

export class PairsPage {
  readonly #screen: ComprehensiveMarketSurveyController;
  /** The item, or the competitor. */
  part: Partial<Pair> = {};
  lines: readonly Line[] = [];
  searchtext = '';
  #seek: ListSeek<Line> = {};
  readonly keypad: UnitQuantity<TypedCheck>;

  constructor(screen: ComprehensiveMarketSurveyController) {
    this.#screen = screen;
    this.keypad = new UnitQuantity<TypedCheck>(screen, {
      fieldList: Object.entries(padTypes).map(
        ([type, fieldType]): KeypadField<TypedCheck> => ({
          fieldName: 'value',
          fieldType,
          title: texts.answer,
          isOffered: ({ check }) => check.CheckValueTypeID === Number(type),
          confirm: (typed: TypedCheck, value: number) => {
            typed.value = value;
            screen.survey.answer(typed.line, typed.check, { ChoiceID: 0, ChoiceVal: String(value) });
            return true;
          },
        }),
      ),
      title: ({ check, line }) => `${this.#nameOf(line)} · ${screen.lan(check, 'CheckName')}`,
      showNextRecord: (typed, step) => this.#typeNext(typed, step),
      keys: ({ value }) => (value === null ? [] : [{ key: 'NoAnswer', text: screen.text(texts.noAnswer) }]),
      onUnitQuantityTap: (_, { check, line }) => {
        screen.survey.answer(line, check, undefined);
        this.keypad.close();
      },
    });
  }

  // What is shown ---------------------------------------------------------------------------------------------------

  show(part: Partial<Pair>): void {
    const { place, survey } = this.#screen;
    const { LocationID } = place;
    const { CompetitorID = 0, ItemID } = part;
    this.part = part;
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

  /** Brings a pair into view, whatever was looked for. */
  seek(wanted: Pick<Pair, 'ItemID'> | Pick<Pair, 'CompetitorID'>): boolean {
    const [[name, id]] = Object.entries(wanted) as [[keyof Pair, number]];
    const line = this.lines.find((one) => one[name] === id);
    if (!line) return false;
    this.searchtext = '';
    this.#seek = { record: line };
    return true;
  }

  #nameOf({ other }: Line): string {
    return this.#screen.lan(other, 'ItemID' in other ? 'ItemName' : 'CompetitorName');
  }
  readonly #search = searchBy<Line>((line) => [
    this.#nameOf(line),
    'ItemID' in line.other ? line.other.ItemNumber : line.other.CompetitorNumber,
  ]);
  get #shown(): readonly Line[] {
    return this.searchtext ? this.#search(this.searchtext)(this.lines) : this.lines;
  }
  onSearch = ({ value }: LabelChange): void => {
    this.searchtext = value;
  };

  // Answers ---------------------------------------------------------------------------------------------------------

  onPairTap = async ({ key, record: line }: RecordTap<Line>): Promise<void> => {
    const { survey } = this.#screen;
    const finding = { there: Found.there, notThere: Found.notThere }[key];
    if (finding) {
      // The same key once more takes it back.
      survey.find(line, survey.answerOf(line).found === finding ? Found.open : finding);
      if (this.keypad.itemRecord?.line === line) this.keypad.close();
      // What is asked now may lie below the edge.
      this.#seek = { record: line };
    } else if (key === 'pictures') await this.#askPictures(line);
    else if (key.startsWith(CHECK)) {
      const id = Number(key.slice(CHECK.length));
      await this.#ask(line, survey.shownChecks(line).find(({ CheckID }) => CheckID === id)!);
    }
  };

  async #ask(line: Line, check: CompetitorCheck): Promise<void> {
    const { core, survey } = this.#screen;
    const { CheckID, CheckValueTypeID: type } = check;
    const before = survey.answerOf(line).checks[CheckID];
    const title = `${this.#nameOf(line)} · ${this.#screen.lan(check, 'CheckName')}`;
    if (type in padTypes) await this.#type({ line, check, value: before ? Number(before.ChoiceVal) : null });
    else if (type === CheckType.text) {
      const typed = await core.showInput('survey', {
        inputLabelText: title,
        inputMaxLength: LONGEST_TEXT,
        value: before?.ChoiceVal ?? '',
      });
      if (typed !== undefined)
        survey.answer(line, check, typed ? { ChoiceID: 0, ChoiceVal: typed } : undefined);
    } else if (type === CheckType.choice) await this.#choose(line, check, title);
    else survey.answer(line, check, before ? undefined : { ChoiceID: 0, ChoiceVal: '1' });
  }

  async #choose(line: Line, check: CompetitorCheck, title: string): Promise<void> {
    const { core, survey } = this.#screen;
    const before = survey.answerOf(line).checks[check.CheckID];
    const choices = (this.#screen.choices.get(check.CheckID) ?? []).map((choice) => ({
      ...choice,
      name: this.#screen.lan(choice, 'ChoiceDesc'),
    }));
    const none = { ChoiceID: 0, ChoiceVal: '', name: this.#screen.text(texts.noAnswer) };
    const chosen = await core.showMenuList({
      title,
      rows: before ? [...choices, none] : choices,
      value: before?.ChoiceID,
      valueField: 'ChoiceID',
      displayField: 'name',
    });
    if (!chosen) return;
    const { ChoiceID, ChoiceVal } = chosen;
    survey.answer(line, check, ChoiceID ? { ChoiceID, ChoiceVal: ChoiceVal ?? '' } : undefined);
  }

  async #type(typed: TypedCheck): Promise<void> {
    this.#seek = { record: typed.line };
    await this.keypad.show(typed);
  }

  /** Leads on to the next number, such as the price of the next competitor. */
  #typeNext({ check, line }: TypedCheck, step: 1 | -1): unknown {
    const { survey } = this.#screen;
    const numbers = this.#shown.flatMap((one) =>
      survey
        .shownChecks(one)
        .filter(({ CheckValueTypeID }) => CheckValueTypeID in padTypes)
        .map((number) => ({ line: one, check: number })),
    );
    const at = numbers.findIndex((one) => one.line === line && one.check === check);
    const next = numbers[at + step];
    return next && this.#ask(next.line, next.check);
  }

  async #askPictures(line: Line): Promise<void> {
    const { app, CustomerID, survey } = this.#screen;
    const { pictures } = survey.answerOf(line);
    await showAlbum(app, {
      kind: PictureKind.document,
      pictures: albumOf(pictures),
      CustomerID,
      onChange: (album) => survey.setPictures(line, picturesIn(album)),
    });
  }

  // The keys below --------------------------------------------------------------------------------------------------

  onFootTap = async ({ key }: KeyTap): Promise<void> => {
    const { device, survey } = this.#screen;
    if (key === 'barcode') await device.showBarcodeScanner();
    else if (key === 'othersNo') for (const line of this.#open) survey.find(line, Found.notThere);
    else if (key === 'next') await this.#screen.showNextPart();
  };
  get #open(): readonly Line[] {
    return this.lines.filter((line) => this.#screen.survey.answerOf(line).found === Found.open);
  }

  // View ------------------------------------------------------------------------------------------------------------

  view(): TemplateResult {
    const screen = this.#screen;
    const isOfItem = this.part.ItemID !== undefined;
    return html`
      <div class="body">
        <h2 class="head">${screen.text(isOfItem ? texts.besideItem : texts.ofCompetitor)}</h2>
        ${list({
          rows: this.#shown,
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

  #row(line: Line): TemplateResult {
    const screen = this.#screen;
    const { found, pictures } = screen.survey.answerOf(line);
    const name = this.#nameOf(line);
    const answer = (key: string, text: string, finding: number) =>
      html`<button class="chip" key=${key} aria-pressed=${found === finding} aria-label=${`${name}: ${text}`}>${text}</button>`;
    const checks = screen.survey.shownChecks(line);
    return html`<div>
      <div class="row">
        <span class="name">${marked(name, this.searchtext)}</span>
        <span class="end chips" role="group" aria-label=${name}>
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
      ${
        checks.length > 0
          ? html`<div class="checks">${inRows(checks).map(
              (row) => html`<div>${row.map((check) => this.#checkKey(line, check))}</div>`,
            )}</div>`
          : nothing
      }
    </div>`;
  }

  #checkKey(line: Line, check: CompetitorCheck): TemplateResult {
    const screen = this.#screen;
    const name = screen.lan(check, 'CheckName');
    const typed = this.keypad.itemRecord;
    const isTyped = typed?.line === line && typed.check === check;
    return html`<button class="chip ${isTyped ? 'on' : ''}" key=${`${CHECK}${check.CheckID}`}>
      ${
        screen.survey.isMissing(line, check)
          ? html`<span class="state warn">${icon('warn')}${screen.text(texts.needed)}</span>`
          : this.#answerText(line, check)
      }<small>${name}</small>
    </button>`;
  }

  #answerText(line: Line, check: CompetitorCheck): unknown {
    const { choices, survey, utils } = this.#screen;
    const answer = survey.answerOf(line).checks[check.CheckID];
    if (!answer) return '–';
    const type = check.CheckValueTypeID;
    if (type === CheckType.text) return answer.ChoiceVal;
    if (type === CheckType.money) return utils.money(Number(answer.ChoiceVal));
    if (type in padTypes) return num(answer.ChoiceVal);
    const choice = choices.get(check.CheckID)?.find(({ ChoiceID }) => ChoiceID === answer.ChoiceID);
    return choice ? this.#screen.lan(choice, 'ChoiceDesc') : icon('check');
  }
}

/** Three side by side, and none alone: seven are three, two and two. */
function inRows<One>(all: readonly One[]): (readonly One[])[] {
  if (all.length <= 3) return [all];
  const first = all.length === 4 ? 2 : 3;
  return [all.slice(0, first), ...inRows(all.slice(first))];
}
