/**
 * What the company wants to know of a pair: keys that stand below it, each with its answer. A tap asks for it as its kind wants: on the
 * keypad, in a list, as a text, or with a tick.
 */
import { html, nothing, type TemplateResult } from 'lit';
import type { CompetitorCheck } from '../../data/tables/comprehensiveSurveys.ts';
import { icon } from '../../kit/icon.ts';
import { num } from '../../kit/number.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { KeypadField } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import type { ComprehensiveMarketSurveyController } from './ComprehensiveMarketSurveyController.ts';
import { CheckType } from './ComprehensiveSurvey.ts';
import type { Line, PairsPage } from './PairsPage.ts';
import texts from './texts.ts';

/** A number that is typed. */
interface TypedCheck {
  /**
   * `#typeNext` and `#checkKey` compare line and check by identity, so these have to be the very
   * objects that the page and the survey hand out, not copies.
   */
  line: Line;
  check: CompetitorCheck;
  /**
   * Null while there is no answer. Zero is a value of its own here.
   */
  value: number | null;
}

const LONGEST_TEXT = 200;
/**
 * Put before the `CheckID` to name a key, such as "check12". This keeps it apart from "there",
 * "notThere" and "pictures", which the page handles itself before it passes a tap on.
 */
const CHECK = 'check';
/**
 * Decides three things at once: which fields the keypad has, whether a check is typed on it at
 * all, and which answers are shown as numbers. A new numeric kind has to be entered here.
 */
const padTypes = {
  [CheckType.integer]: 'int',
  [CheckType.decimal]: 'float',
  [CheckType.money]: 'money',
} as const;

/**
 * Holds no answers: the survey is asked through the screen at each use, and what is typed is
 * written to it at once. The page passes itself in, for its names, its shown lines and its
 * scrolling.
 */
export class PairChecks {
  readonly #screen: ComprehensiveMarketSurveyController;
  readonly #page: PairsPage;
  readonly keypad: UnitQuantity<TypedCheck>;

  constructor(screen: ComprehensiveMarketSurveyController, page: PairsPage) {
    this.#screen = screen;
    this.#page = page;
    this.keypad = new UnitQuantity<TypedCheck>(screen, {
      fieldList: Object.entries(padTypes).map(
        ([type, fieldType]): KeypadField<TypedCheck> => ({
          fieldName: 'value',
          fieldType,
          title: texts.answer,
          // All three fields edit the same `value`, and this lets through just the one that suits
          // the check. `Object.entries` turns the kinds into strings, hence the `Number`.
          isOffered: ({ check }) => check.CheckValueTypeID === Number(type),
          confirm: (typed: TypedCheck, value: number) => {
            // A deleted price arrives as 0, and no goods cost nothing.
            const isNone = fieldType === 'money' && value === 0;
            // The record is kept in step with the survey. A price of 5.25 is stored as '5.25', a
            // price of 0 opens the check again, and an integer 0 is stored as '0'.
            typed.value = isNone ? null : value;
            const answer = isNone ? undefined : { ChoiceID: 0, ChoiceVal: String(value) };
            screen.survey.answer(typed.line, typed.check, answer);
            return true;
          },
        }),
      ),
      title: ({ check, line }) => `${page.nameOf(line)} · ${screen.lan(check, 'CheckName')}`,
      showNextRecord: (typed, step) => this.#typeNext(typed, step),
      // Offered only when there is something to take back. Integers and decimals need it, since
      // their 0 is an answer like any other.
      keys: ({ value }) => (value === null ? [] : [{ key: 'NoAnswer', text: screen.text(texts.noAnswer) }]),
      onUnitQuantityTap: (_, { check, line }) => {
        screen.survey.answer(line, check, undefined);
        this.keypad.close();
      },
    });
  }

  async tap(line: Line, key: string): Promise<void> {
    const checks = this.#screen.survey.shownChecks(line);
    // Searched among the checks shown now, so a key that belongs to no check asked about this pair
    // does nothing.
    const check = checks.find(({ CheckID }) => key === `${CHECK}${CheckID}`);
    if (check) await this.ask(line, check);
  }

  async ask(line: Line, check: CompetitorCheck): Promise<void> {
    const { core, survey } = this.#screen;
    // Kinds outside `CheckType` fall through to the last branch and work as a switch: the first
    // tap stores '1', the next one removes it.
    const { CheckID, CheckValueTypeID: type } = check;
    const before = survey.answerOf(line).checks[CheckID];
    const title = `${this.#page.nameOf(line)} · ${this.#screen.lan(check, 'CheckName')}`;
    if (type in padTypes) await this.#type({ line, check, value: before ? Number(before.ChoiceVal) : null });
    else if (type === CheckType.text) {
      const input = await core.showInput('survey', {
        inputLabelText: title,
        inputMaxLength: LONGEST_TEXT,
        value: before?.ChoiceVal ?? '',
      });
      const typed = input?.trim();
      // Undefined means that no text came back, and the old answer stays. An emptied text, or one
      // of spaces only, takes the answer away.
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
    // Stands at the end of the list only when there is an answer to remove. Its `ChoiceID` 0 is
    // what turns the choice into "no answer" below.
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
    // Scrolls to the line as well when `#typeNext` leads on, so that the number being typed does
    // not stay out of view.
    this.#page.follow(typed.line);
    await this.keypad.show(typed);
  }

  /** Leads on to the next number, such as the price of the next competitor. */
  #typeNext({ check, line }: TypedCheck, step: 1 | -1): unknown {
    const { survey } = this.#screen;
    // All typed numbers of the shown lines in one row. If A and B each ask for a price, a text and
    // a count, it holds A's price, A's count, B's price, B's count, and a step on from A's count
    // reaches B's price.
    const numbers = this.#page.shown.flatMap((one) =>
      survey
        .shownChecks(one)
        .filter(({ CheckValueTypeID }) => CheckValueTypeID in padTypes)
        .map((number) => ({ line: one, check: number })),
    );
    // A line that the search hides is not in the row and gives -1; a step forward then starts at
    // the first number shown.
    const at = numbers.findIndex((one) => one.line === line && one.check === check);
    const next = numbers[at + step];
    // Past either end there is no next one and nothing happens. Going through `ask` loads the
    // answer that the next check already has.
    return next && this.ask(next.line, next.check);
  }

  // View ------------------------------------------------------------------------------------------------------------

  view(line: Line): TemplateResult | typeof nothing {
    // Empty while the pair is open, so the keys appear with the finding and change with it.
    const checks = this.#screen.survey.shownChecks(line);
    if (checks.length === 0) return nothing;
    const row = (some: readonly CompetitorCheck[]) =>
      html`<div>${some.map((check) => this.#checkKey(line, check))}</div>`;
    return html`<div class="checks" role="group" aria-label=${this.#page.nameOf(line)}>${inRows(checks).map(row)}</div>`;
  }

  #checkKey(line: Line, check: CompetitorCheck): TemplateResult {
    const screen = this.#screen;
    const name = screen.lan(check, 'CheckName');
    const typed = this.keypad.itemRecord;
    // Marks the key whose number the keypad is holding, since the keypad stands apart from the
    // line.
    const isTyped = typed?.line === line && typed.check === check;
    return html`<button class="chip ${isTyped ? 'on' : ''}" key=${`${CHECK}${check.CheckID}`}>
      ${
        screen.survey.isMissing(line, check)
          ? html`<span class="state warn">${icon('warn')}${screen.text(texts.needed)}</span>`
          : this.#answerText(line, check)
      }<small>${name}</small>
    </button>`;
  }

  /**
   * Reached by checks that have an answer or need none: `#checkKey` shows the warning for a must
   * without one, so the dash stands for optional checks only.
   */
  #answerText(line: Line, check: CompetitorCheck): unknown {
    const { choices, survey, utils } = this.#screen;
    const answer = survey.answerOf(line).checks[check.CheckID];
    if (!answer) return '–';
    const type = check.CheckValueTypeID;
    if (type === CheckType.text) return answer.ChoiceVal;
    if (type === CheckType.money) return utils.money(Number(answer.ChoiceVal));
    if (type in padTypes) return num(answer.ChoiceVal);
    const choice = choices.get(check.CheckID)?.find(({ ChoiceID }) => ChoiceID === answer.ChoiceID);
    // A reminder has no choice to name and shows a tick. So does an answer whose choice is not in
    // the list.
    return choice ? this.#screen.lan(choice, 'ChoiceDesc') : icon('check');
  }
}

/** Three side by side, and none alone: seven are three, two and two. */
function inRows<One>(all: readonly One[]): (readonly One[])[] {
  if (all.length <= 3) return [all];
  // Four is the one length at which taking three would leave one alone. Longer rows come down to
  // it or avoid it: five are 3 and 2, eight are 3, 3 and 2, ten are 3, 3, 2 and 2.
  const first = all.length === 4 ? 2 : 3;
  return [all.slice(0, first), ...inRows(all.slice(first))];
}
