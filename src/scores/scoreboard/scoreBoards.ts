/**
 * The scoreboards of supervisors: the same scores told by what was scored and by who was. What differs between the boards stands side by side in
 * `scoreBoards`.
 *
 *   const board = scoreBoards.scoreboard;
 *   const people = entriesOf(board, 'Person', await board.read(tx, today));
 *   const subjects = eachOf('Subject', people[0].scores); // what the best of them has reached in each
 */
import { grouped, sumOf } from '../../base/arrays.ts';
import { toDateTolkaString } from '../../base/dates.ts';
import type { InLanguages } from '../../base/names.ts';
import type { Text } from '../../base/translations.ts';
import { round } from '../../core/utils/numbers.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { namesAs, sql } from '../../data/sql.ts';
import type { Result } from '../scoreParts.ts';
import texts from './texts.ts';

/** What somebody has reached in one thing that the company looks at. */
export interface Score extends InLanguages<'Subject'>, InLanguages<'Person'> {
  SubjectID: number;
  PersonID: number;
  percent: number;
  /** What that adds to the whole, and the most that it could. */
  points: number;
  weight: number;
}

/** The two sides of a score, by which boards are listed. */
export type Side = 'Subject' | 'Person';
export const otherSide = (side: Side): Side => (side === 'Subject' ? 'Person' : 'Subject');

/** A row of a board: a subject or a person, with the scores that it has. */
export interface Entry extends Result {
  side: Side;
  scores: readonly [Score, ...Score[]];
}

export const idOf = ({ scores: [score], side }: Entry): number => score[`${side}ID`];

export interface ScoreBoard {
  read: (tx: Transaction, today: Date) => Promise<Score[]>;
  resultOf: Readonly<Record<Side, (scores: readonly Score[]) => Result>>;
  total: { name: Text; of: (scores: readonly Score[], subjects: readonly Result[]) => Result };
  /** The keys that choose what is listed. */
  keys: Readonly<Record<Side, string>>;
  lists: Readonly<Record<Side, Text>>;
  /** Above one of them alone. */
  titles: Readonly<Record<Side, Text>>;
}

// The scores ------------------------------------------------------------------------------------------------------------

/** Shares of 1 leave traces behind their decimals when they become percents, which would tip a half. */
const rounded = (value: string): string => `round(${value}, 6)`;

/** The value of `ExceptionTrackingPeriodID` of what is looked at month by month. */
const MONTHLY = 4;

/** What weighs most comes first. */
const OF_SALESMEN = sql<Score, [month: string]>`
  SELECT r.ExceptionID AS SubjectID, ${namesAs('e.ExceptionDesc', 'Subject')},
    r.UserID AS PersonID, ${namesAs('o.ToOwnerDesc', 'Person')},
    ${rounded('100 * r.ExceptionScore')} AS percent, ${rounded('r.ExceptionScoreWeight * r.ExceptionScore')} AS points,
    r.ExceptionScoreWeight AS weight
  FROM bfrdExceptionTrackingResult r
  JOIN bfrdException e ON e.ExceptionID = r.ExceptionID
  JOIN bfrdExceptionToOwner o ON o.ToUserID = r.UserID
  WHERE r.ExceptionTrackingPeriodID = ${String(MONTHLY)} AND r.ExecutionDate LIKE ? || '%' AND coalesce(r.CustomerID, 0) = 0
    AND r.ExceptionScore IS NOT NULL
  ORDER BY r.ExceptionScoreWeight DESC, r.ExceptionID, r.ExceptionResultID`;

const OF_MERCHANDISERS = sql<Score>`
  SELECT MSIssueID AS SubjectID, ${namesAs('MSIssueDesc', 'Subject')}, ToOwnerID AS PersonID, ${namesAs('ToOwnerDesc', 'Person')},
    ElementScore AS percent, WeightedElementScore AS points, ${rounded('100 * MSIssueWeight')} AS weight
  FROM bfrdScoreboard ORDER BY MSIssueSequence`;

/** What the company has found in the shops, with each download. On a merchandiser's device it is hers alone. */
export const readFieldChecks = (tx: Transaction): Promise<Score[]> => tx.getData(OF_MERCHANDISERS);

// What they come to -----------------------------------------------------------------------------------------------------

const whole = (value: number): number => round(value, 0);

export const meanOf = <Row>(rows: readonly Row[], value: (row: Row) => number): number =>
  rows.length === 0 ? 0 : whole(sumOf(rows, value) / rows.length);

const percentOf = ({ percent }: Result): number => percent;

/** What was reached, of all that could be. */
function collected(parts: readonly Result[]): Result {
  const points = sumOf(parts, (part) => whole(part.points ?? 0));
  const weight = sumOf(parts, (part) => part.weight ?? 0);
  return { points, weight, percent: weight === 0 ? 0 : (100 * points) / weight, isInPoints: true };
}

/** By the type of their screen. */
export const scoreBoards: Readonly<Record<string, ScoreBoard>> = {
  scoreboard: {
    read: (tx, today) => tx.getData(OF_SALESMEN, toDateTolkaString(today).slice(0, 6)),
    resultOf: {
      // It is the rounded mean that weighs: whoever reckons with what he sees comes to the same.
      Subject(scores) {
        const [percent, weight] = [meanOf(scores, percentOf), scores[0]?.weight ?? 0];
        return { percent, weight, points: whole((percent * weight) / 100) };
      },
      Person: collected,
    },
    total: { name: texts.thisMonth, of: (_, subjects) => collected(subjects) },
    keys: { Subject: 'ByException', Person: 'BySalesman' },
    lists: { Subject: texts.exceptions, Person: texts.salesmen },
    titles: { Subject: texts.exception, Person: texts.salesman },
  },
  fieldcheckscoreboard: {
    read: readFieldChecks,
    resultOf: {
      Subject: (scores) => ({
        percent: meanOf(scores, percentOf),
        points: meanOf(scores, ({ points }) => points),
        weight: scores[0]?.weight ?? 0,
      }),
      Person: (scores) => ({ percent: meanOf(scores, percentOf) }),
    },
    total: { name: texts.average, of: (scores) => ({ percent: meanOf(scores, percentOf) }) },
    keys: { Subject: 'ByElement', Person: 'ByMerchandiser' },
    lists: { Subject: texts.elements, Person: texts.merchandisers },
    titles: { Subject: texts.element, Person: texts.merchandiser },
  },
};

// Their rows ------------------------------------------------------------------------------------------------------------

const worth = ({ isInPoints, percent, points = 0 }: Result): number => (isInPoints ? points : percent);

/** People are listed from the best to the last one, subjects in the order of the company. */
const inOrder = (side: Side, entries: Entry[]): Entry[] =>
  side === 'Person' ? entries.sort((one, other) => worth(other) - worth(one)) : entries;

export const entriesOf = ({ resultOf }: ScoreBoard, side: Side, scores: readonly Score[]): Entry[] =>
  inOrder(
    side,
    [...grouped(scores, (score) => score[`${side}ID`]).values()].map((own) => ({
      side,
      scores: own as [Score, ...Score[]],
      ...resultOf[side](own),
    })),
  );

/** Each score alone, under the name of this side. */
export const eachOf = (side: Side, scores: readonly Score[]): Entry[] =>
  inOrder(
    side,
    scores.map((score) => {
      const { percent, points, weight } = score;
      return { side, scores: [score], percent, points: whole(points), weight };
    }),
  );
