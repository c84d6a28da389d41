/**
 * Random questionnaires, recounted beside the model as somebody does on paper: a list of what was asked, with what was said to it. Whatever
 * is answered, corrected, cleared, gone on with after a kill, saved and opened again, the model asks, counts and saves the same.
 */
import { expect, test } from 'vitest';
import { Random } from '../../../tests/faults/random.ts';
import type { App } from '../../app.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { SurveyChoice, SurveyFlow } from '../../data/tables/surveys.ts';
import { Questionnaire } from './Questionnaire.ts';
import { type Answer, AnswerType, type Question, readDate } from './questions.ts';
import { readAnswers, writeReport } from './savedReports.ts';

// To search for longer: ROUNDS=20000 npx vitest run anyQuestionnaire. To repeat a failure: SEED=… with its number.
const { ROUNDS = '200', SEED = '1' } = process.env;

/** What may be said to a question of each kind, and how conditions compare it. A choice has its place from 1 to 3. */
const KINDS = {
  text: { "it's": "'it''s'", 'b OR c': "'b OR c'" },
  integer: { 0: '0', 7: '7' },
  decimal: { 0.5: '0.5', 7: '7' },
  date: { '20260302000000000': '20260302', '20260731000000000': '20260731' },
  choice: { 1: '1', 2: '2', 3: '3' },
  choices: { 1: '1', 2: '2', 3: '3' },
  checklist: { 1: '1', 2: '2', 3: '3' },
} as const;
/**
 * The keys of `KINDS` are the answers as the paper holds them; their values are the same answers
 * as a condition writes them.
 */
type Kind = keyof typeof KINDS;
const isChosen = (kind: Kind) => ['choice', 'choices', 'checklist'].includes(kind);

/** On paper: the kind, the usual answer, whether pictures are needed, which choices are right. */
interface Asked {
  /**
   * Counted from 1 without gaps, so `asked[id - 1]` finds the question of an id. Much of what
   * follows relies on this.
   */
  id: number;
  kind: Kind;
  /**
   * One key of `KINDS[kind]`, or an empty string where nothing is supposed.
   */
  usual: string;
  needsPicture: boolean;
  /**
   * Places from 1 to 3. Kinds without choices have none, so they never score.
   */
  right: readonly number[];
}
interface Condition {
  about: number;
  isSame: boolean;
  value: string;
}
interface Row {
  from: number;
  to: number;
  /** Joined by AND, or by OR. */
  conditions: readonly Condition[];
  isAny: boolean;
}

/**
 * Everything comes from `random`, so the same seed gives the same questionnaire. Adding, dropping
 * or moving one draw changes what every seed stands for.
 */
function makeQuestionnaire(random: Random) {
  const asked = Array.from({ length: 1 + random.below(6) }, (_, index): Asked => {
    const kind = random.pick(Object.keys(KINDS) as Kind[]);
    // `defaultAnswer` supposes nothing where several can be chosen, so the paper must not have a
    // usual answer there either.
    const canHave = !['choices', 'checklist'].includes(kind) && random.isOnceIn(4);
    return {
      id: index + 1,
      kind,
      usual: canHave ? random.pick(Object.keys(KINDS[kind])) : '',
      needsPicture: random.isOnceIn(6),
      right: [1, 2, 3].filter(() => isChosen(kind) && random.isOnceIn(3)),
    };
  });
  // Without rows there is no way through the questions, and all of them are asked from the start.
  const rows = Array.from({ length: random.isOnceIn(5) ? 0 : random.below(9) }, (): Row => {
    const from = random.pick(asked).id;
    return {
      from,
      // Some lead to a question that does not exist.
      to: random.isOnceIn(9) ? 99 : random.pick(asked).id,
      isAny: random.isOnceIn(2),
      conditions: Array.from({ length: random.below(3) }, () => {
        // Usually the condition looks at the question that the row leads from. Otherwise it may
        // name one that has not been asked, which `Paper.holds` has to settle too.
        const about = random.isOnceIn(4) ? random.pick(asked) : asked[from - 1]!;
        return {
          about: about.id,
          isSame: random.isOnceIn(2),
          value: random.pick(Object.keys(KINDS[about.kind])),
        };
      }),
    };
  });
  return { asked, rows };
}

/**
 * Place 2 of question 3 gets the id 32. Places stay below 10, so no two choices of a questionnaire
 * share an id.
 */
const choiceId = (id: number, place: string | number) => id * 10 + Number(place);

/**
 * The weight is the id, so that a wrong sum in the score shows which question was counted. The
 * usual choice is given by its value, such as `v2`, which `defaultAnswer` looks for first.
 */
const questionOf = ({ id, kind, needsPicture, right, usual }: Asked) =>
  ({
    MSIssueID: id,
    MSCustomFieldTypeID: AnswerType[kind],
    MSCustomFieldID: null,
    MSCustomFieldDefault: isChosen(kind) && usual ? `v${usual}` : usual,
    MSIssueIsMust: 0,
    MSIssueWeight: id,
    MSIssuePictureModeID: needsPicture ? 2 : 1,
    MSIssuePictureMinVal: 1,
    choices: (isChosen(kind) ? [1, 2, 3] : []).map(
      (place) =>
        ({
          MSChoiceID: choiceId(id, place),
          MSChoiceVal: `v${place}`,
          MSChoiceNumVal: right.includes(place) ? 1 : 0,
        }) as SurveyChoice,
    ),
  }) as unknown as Question;

function flowOf(asked: readonly Asked[], { conditions, from, isAny, to }: Row): SurveyFlow {
  const text = ({ about, isSame, value }: Condition) => {
    const { kind } = asked[about - 1]!;
    const compared = (KINDS[kind] as Record<string, string>)[value]!;
    // Choices are compared by id and not by place, because `operandOf` gives the id of the last
    // chosen one.
    return `@p${about} ${isSame ? '=' : '<>'} ${isChosen(kind) ? choiceId(about, compared) : compared}`;
  };
  // A row without conditions gets an empty expression, which `Paper.after` takes as a way that is
  // open to everybody.
  const Expression = conditions.map(text).join(isAny ? ' OR ' : ' AND ');
  return { MSGroupID: 1, FlowSequence: 0, IssueID: String(from), NextIssueID: String(to), Expression };
}

/** The list on paper. */
class Paper {
  readonly asked: readonly Asked[];
  readonly rows: readonly Row[];
  /** The ids of what was asked, in order. */
  list: number[];
  /** What was said: values, or places of choices. Nothing was said where it is empty; else the usual answer counts. */
  said = new Map<number, readonly string[]>();
  /**
   * Ids only: one picture is enough here, as each question that needs any asks for one.
   */
  photographed = new Set<number>();

  constructor(asked: readonly Asked[], rows: readonly Row[]) {
    this.asked = asked;
    this.rows = rows.filter(({ from }) => asked[from - 1]);
    // The way begins where the first row leads from, which need not be question 1.
    this.list = this.hasWay ? [rows[0]!.from] : asked.map(({ id }) => id);
  }

  get hasWay(): boolean {
    return this.rows.length > 0;
  }
  /**
   * An empty list in `said` is not replaced by the usual answer, since `??` only steps in where
   * the id was never set. That keeps "cleared" apart from "not touched".
   */
  answer(id: number): readonly string[] {
    const { usual } = this.asked[id - 1]!;
    return this.said.get(id) ?? (usual ? [usual] : []);
  }
  /**
   * A question outside `before` equals nothing, so `=` fails and `<>` holds for it. Of several
   * choices the last one is compared: with 1 and 3 chosen, only 3 is the same.
   */
  holds({ about, isSame, value }: Condition, before: readonly number[]): boolean {
    return (before.includes(about) && this.answer(about).at(-1) === value) === isSame;
  }
  /** What follows the last of these. */
  after(before: readonly number[]): number | undefined {
    // There must be at least one; `list` never becomes empty, because its first question is never
    // taken out.
    const last = before.at(-1)!;
    // The first row that fits decides alone. If it leads to question 99, or back to one already
    // asked, the way ends there, even if a later row would lead on.
    const row = this.rows.find(({ conditions, from, isAny }) => {
      if (from !== last) return false;
      // A checklist decides nothing, so its first row is taken whatever its conditions say.
      if (this.asked[last - 1]!.kind === 'checklist' || conditions.length === 0) return true;
      const held = conditions.filter((one) => this.holds(one, before)).length;
      return isAny ? held > 0 : held === conditions.length;
    });
    return row && this.asked[row.to - 1] && !before.includes(row.to) ? row.to : undefined;
  }
  get next(): number | undefined {
    return this.hasWay ? this.after(this.list) : undefined;
  }
  /**
   * Looks at the whole list and not just its last question, but an unanswered question needs no
   * picture yet.
   */
  get lacksPicture(): boolean {
    return this.list.some(
      (id) => this.asked[id - 1]!.needsPicture && this.answer(id).length > 0 && !this.photographed.has(id),
    );
  }
  goOn(): void {
    if (this.next && !this.lacksPicture) this.list.push(this.next);
  }
  /** Answers what is taken out by it. */
  say(id: number, values: readonly string[]): readonly number[] {
    // The new answer has to stand before the way is followed again, because `after` reads it.
    this.said.set(id, values);
    if (!this.hasWay) return [];
    // Finds the first question that no longer follows from those before it. If the list is 1, 3, 2
    // and question 1 now leads to 2, the cut is at index 1: only 1 stays, and 3 and 2 go, though 2
    // may be asked next.
    const end = this.list.findIndex(
      (_, at) => at > 0 && this.after(this.list.slice(0, at)) !== this.list[at],
    );
    const out = end < 0 ? [] : this.list.splice(end);
    // A usual answer that nobody touched is no loss, nor is a cleared one. This must be read
    // before the loop below forgets them.
    const lost = out.filter((one) => this.said.get(one)?.length || this.photographed.has(one));
    // If one of them is asked again later, it starts afresh with its usual answer.
    for (const one of out) {
      this.said.delete(one);
      this.photographed.delete(one);
    }
    return lost;
  }
  get answered(): readonly number[] {
    return this.list.filter((id) => this.answer(id).length > 0);
  }
  get progress(): number {
    const { answered, asked, list, next, rows } = this;
    // A way that has reached its end is complete, however many questions it passed by.
    if (this.hasWay && !next && answered.includes(list.at(-1)!)) return 100;
    // On a way, only questions that some row leads from count, and the one that the last row leads
    // to. With two of three answered the result is 66, rounded down.
    const counted = asked.filter(
      ({ id }) => !this.hasWay || rows.some(({ from }) => from === id) || rows.at(-1)!.to === id,
    );
    return Math.floor((100 * answered.length) / counted.length);
  }
  /**
   * One right choice is enough, even beside wrong ones.
   */
  isRight(id: number): boolean {
    return this.asked[id - 1]!.right.some((place) => this.answer(id).includes(String(place)));
  }
  /**
   * Right answers to questions 2 and 3 give 200 + 300 = 500.
   */
  get score(): number {
    return this.answered.filter((id) => this.isRight(id)).reduce((sum, id) => sum + 100 * id, 0);
  }
  /** A row for each answer, or for each choice. */
  get saved(): readonly string[] {
    // Two choices of one question give two rows with the same place; an unanswered question gives
    // none but still takes up its place.
    return this.list.flatMap((id, place) =>
      this.answer(id).map(
        (value) => `${place} ${id} ${isChosen(this.asked[id - 1]!.kind) ? `v${value}` : value}`,
      ),
    );
  }
}

/** Saves it as the app does, and reads it again. */
async function save(survey: Questionnaire) {
  // What was inserted, by the name of its table.
  const tables: Record<string, Record<string, unknown>[]> = {};
  const saving = {
    date: '20260302080000000',
    madeBy: {},
    demand: async () => {},
    insert: async (table: { name: string }, rows: Record<string, unknown>[]) => {
      tables[table.name] = rows;
    },
  } as unknown as DocumentSave;
  const tx = {
    executeSql: async () => 1,
    // Finds the rows by the table name in the statement and ignores its conditions and order. That
    // suffices while a single report is held, with its rows inserted in order.
    getData: async ({ text }: { text: string }) =>
      Object.entries(tables).find(([name]) => text.includes(name))?.[1] ?? [],
  } as unknown as Transaction;
  const app = { action: { onConfirmMarketSurvey: () => {} } } as unknown as App;
  // Passing the number keeps `writeReport` from calling `takeNumber`, which `saving` does not
  // have.
  const vou = { VouTypeID: 1, VouNumber: 'S1', CurrentSerial: 1 } as NumberedVoucher;
  const report = await writeReport(app, tx, saving, { survey, MSGroupID: 1, CustomerID: 1, vou });
  const rows = tables.bfruMSReportDetail!;
  return { rows, answers: await readAnswers(tx, { ...report, MSGroupID: 1 }) };
}

// Each round has a seed of its own: SEED=5 with ROUNDS=3 runs 5, 6 and 7.
test.each(Array.from({ length: Number(ROUNDS) }, (_, round) => Number(SEED) + round))(
  'what is asked, counted and saved is what a list on paper says (SEED=%i)',
  async (seed) => {
    const random = new Random(seed);
    const { asked, rows } = makeQuestionnaire(random);
    const given = { questions: asked.map(questionOf), flow: rows.map((row) => flowOf(asked, row)) };
    const paper = new Paper(asked, rows);
    let survey = new Questionnaire(given);
    const questionBy = (id: number) => given.questions[id - 1]!;

    const steps = {
      say: () => {
        const id = random.pick(paper.list);
        const { kind } = asked[id - 1]!;
        const many = kind === 'choices' || kind === 'checklist';
        const all = Object.keys(KINDS[kind]);
        // An answer may be cleared outright, or come out empty because no choice was drawn. The
        // filter keeps the order in which choices are offered, on which the last one depends.
        const values = random.isOnceIn(6)
          ? []
          : many
            ? all.filter(() => random.isOnceIn(2))
            : [random.pick(all)];
        const answer: Answer =
          isChosen(kind) || values.length === 0
            ? { value: undefined, choices: values.map((place) => choiceId(id, place)) }
            : { value: values[0] };
        // Has to be asked before `enter` changes the survey. `paper.say` then changes the paper,
        // so it may run only once for each answer.
        const wouldCut = survey.wouldCut(questionBy(id), answer);
        expect(wouldCut, 'asks before answers are lost').toBe(paper.say(id, values).length > 0);
        survey.enter(questionBy(id), answer);
        // A single choice at the end of the way moves on without `goOn`. The list is looked at
        // after the cut that `say` may have made.
        if (kind === 'choice' && paper.list.at(-1) === id && paper.hasWay) paper.goOn();
      },
      photograph: () => {
        const id = random.pick(paper.list);
        if (paper.answer(id).length === 0) return;
        paper.photographed.add(id);
        survey.enter(questionBy(id), {
          pictures: [{ PictureID: `P${id}`, PictureTakeTime: '', PictureNotes: '' }],
        });
      },
      goOn: () => {
        paper.goOn();
        survey.goOn();
      },
      restart: () => {
        // Through JSON, `value: undefined` disappears, so a cleared answer comes back as `{
        // choices: [] }` and must still count as cleared.
        survey = new Questionnaire(given, JSON.parse(JSON.stringify(survey.kept)));
      },
      reopen: async () => {
        if (survey.missing) return;
        const { answers } = await save(survey);
        survey = Questionnaire.reopened(given, answers);
        // What was left open stays open, and what lies behind the last answer was not asked yet.
        for (const id of paper.list) paper.said.set(id, paper.answer(id));
        // How many questions reach up to the last answered one: with the last answer at index 1 it
        // is 2. With no answer it is 0, and the first question is kept all the same.
        const left = paper.list.findLastIndex((id) => paper.answer(id).length > 0) + 1;
        if (paper.hasWay) for (const id of paper.list.splice(Math.max(left, 1))) paper.said.delete(id);
      },
    };
    for (let step = 0; step < 25; step++) {
      const name = random.pickBy({ say: 12, photograph: 3, goOn: 8, restart: 1, reopen: 1 });
      await steps[name]();
      // Compared after every step, so that a failure names the step at which the two parted.
      const counted = [
        survey.path.map(({ MSIssueID }) => MSIssueID),
        survey.next?.MSIssueID,
        survey.Progress,
      ];
      expect(counted, `${step} ${name}`).toEqual([paper.list, paper.next, paper.progress]);
      expect(survey.WeightProgress).toBe(paper.score);
    }
    // Dates are saved as the company writes them, so `readDate` turns them back into what the
    // paper holds. Other values pass through it unchanged.
    const saved = (await save(survey)).rows.map(
      ({ MSChoiceVal, MSIssueID, MSIssueReportSequence }) =>
        `${MSIssueReportSequence} ${MSIssueID} ${readDate(String(MSChoiceVal))}`,
    );
    expect(saved).toEqual(paper.saved);
  },
);
