/**
 * Whose goods stand beside each item in a shop. There is one answer for each location, item and competitor; a survey of the whole shop has
 * the location 0. Items with their competitors and competitors with their items are two views of these answers, and what nobody has looked
 * at costs nothing. It knows no screen:
 *
 *   const survey = new ComprehensiveSurvey({ places, competitors, pairs, checks });
 *   const pair = { LocationID: 0, ItemID: 12, CompetitorID: 3 };
 *   survey.find(pair, Found.there);
 *   survey.shownChecks(pair); // the price, which has to be answered, and a promotion
 *   survey.answer(pair, price, { ChoiceID: 0, ChoiceVal: '5.25' });
 *   survey.progress({ ItemID: 12 }); // { there: 1, notThere: 0, needed: 0, all: 11 }
 */
import type { Picture } from '../../core/images/album.ts';
import type { Competitor, CompetitorCheck, CompetitorItem } from '../../data/tables/comprehensiveSurveys.ts';
import type { Item } from '../../data/tables/items.ts';

/** Whether a competitor's goods stand beside an item. */
export const Found = { open: 0, there: 1, notThere: 2 } as const;
export type Finding = (typeof Found)[keyof typeof Found];

/** The values of `CheckValueTypeID`. Others are reminders: they are ticked off, and the company does not hear of them. */
export const CheckType = { text: 1, integer: 2, decimal: 3, money: 4, choice: 5 } as const;
const REPORTED: readonly number[] = Object.values(CheckType);
/** The value of `CheckModeID` of what has to be answered. */
const MUST = 2;
/** The values of `CheckShowModeID` that ask about it. */
const SHOWN: Record<Finding, readonly number[]> = {
  [Found.open]: [],
  [Found.there]: [1, 3],
  [Found.notThere]: [2, 3],
};
/** More than these nobody answers about a single pair. */
const MOST_CHECKS = 9;

/** The company itself, among its competitors. */
export const OURS = 0;

/** What is asked about. */
export interface Pair {
  LocationID: number;
  ItemID: number;
  CompetitorID: number;
}
export interface CheckAnswer {
  /** 0 where nothing is chosen from. */
  ChoiceID: number;
  ChoiceVal: string;
}
export interface PairAnswer {
  found: Finding;
  /** By their `CheckID`. They stay when the finding changes: what does not belong to it is not shown, and not saved. */
  checks: Readonly<Record<number, CheckAnswer>>;
  pictures: readonly Picture[];
}
const NOTHING: PairAnswer = { found: Found.open, checks: {}, pictures: [] };

export interface Progress {
  there: number;
  notThere: number;
  /** How many answers about them the company still wants. */
  needed: number;
  /** How many can be answered. */
  all: number;
}

/** A competitor as far as the survey has to know him. */
export type Rival = Pick<
  Competitor,
  'CompetitorID' | 'CompetitorNumber' | 'AssignToAllItems' | `CompetitorNameLan${1 | 2 | 3 | 4}`
>;
export interface SurveyedPlace {
  LocationID: number;
  items: readonly Item[];
}
interface Asked {
  places: readonly SurveyedPlace[];
  competitors: readonly Rival[];
  /** Beside which items those are looked for that are not assigned to all. */
  pairs: readonly CompetitorItem[];
  checks: readonly CompetitorCheck[];
}

const keyOf = ({ LocationID, ItemID, CompetitorID }: Pair): string =>
  `${LocationID} ${ItemID} ${CompetitorID}`;
function pairOf(key: string): Pair {
  const [LocationID = 0, ItemID = 0, CompetitorID = 0] = key.split(' ').map(Number);
  return { LocationID, ItemID, CompetitorID };
}

export class ComprehensiveSurvey {
  readonly places: readonly SurveyedPlace[];
  readonly competitors: readonly Rival[];
  /** Told of each change, with the name of the pair; nothing when its answer is gone. */
  onChange: (key: string, answer: PairAnswer | undefined) => void = () => {};

  readonly #checks: readonly CompetitorCheck[];
  /** The items of each competitor that has some of its own. */
  readonly #own = new Map<number, Set<number>>();
  readonly #answers = new Map<string, PairAnswer>();
  /** What is counted of each part of the survey that somebody may ask for. */
  readonly #counts = new Map<string, Omit<Progress, 'all'>>();
  readonly #sizes = new Map<string, number>();
  /** The items of each location of which something was found or missed: lists ask for all of them at once. */
  readonly #begun = new Map<number, Set<number>>();

  constructor({ checks, competitors, pairs, places }: Asked) {
    this.places = places;
    this.competitors = competitors;
    this.#checks = checks;
    for (const { AssignToAllItems, CompetitorID } of competitors)
      if (!AssignToAllItems) this.#own.set(CompetitorID, new Set());
    for (const { CompetitorID, ItemID } of pairs) this.#own.get(CompetitorID)?.add(ItemID);
  }

  // Who is looked for where -----------------------------------------------------------------------------------------

  #isPaired(CompetitorID: number, ItemID: number): boolean {
    return this.#own.get(CompetitorID)?.has(ItemID) ?? true;
  }
  competitorsOf(ItemID: number): readonly Rival[] {
    return this.competitors.filter(({ CompetitorID }) => this.#isPaired(CompetitorID, ItemID));
  }
  itemsOf(CompetitorID: number, { items }: SurveyedPlace): readonly Item[] {
    return this.#own.has(CompetitorID)
      ? items.filter(({ ItemID }) => this.#isPaired(CompetitorID, ItemID))
      : items;
  }

  // Answers ---------------------------------------------------------------------------------------------------------

  answerOf(pair: Pair): PairAnswer {
    return this.#answers.get(keyOf(pair)) ?? NOTHING;
  }
  /** Whether nothing was found, missed or photographed yet. */
  get isEmpty(): boolean {
    return [...this.#answers.values()].every(
      ({ found, pictures }) => found === Found.open && pictures.length === 0,
    );
  }
  get answered(): readonly (readonly [Pair, PairAnswer])[] {
    return [...this.#answers].map(([key, answer]) => [pairOf(key), answer]);
  }

  find(pair: Pair, found: Finding): void {
    this.#change(pair, { found });
  }
  /** Without an answer the check is open again. */
  answer(pair: Pair, { CheckID }: CompetitorCheck, answer: CheckAnswer | undefined): void {
    const { [CheckID]: _, ...others } = this.answerOf(pair).checks;
    this.#change(pair, { checks: answer ? { ...others, [CheckID]: answer } : others });
  }
  setPictures(pair: Pair, pictures: readonly Picture[]): void {
    this.#change(pair, { pictures });
  }

  #change(pair: Pair, change: Partial<PairAnswer>): void {
    const answer = { ...this.answerOf(pair), ...change };
    const isEmpty =
      answer.found === Found.open && answer.pictures.length === 0 && Object.keys(answer.checks).length === 0;
    this.#put(keyOf(pair), isEmpty ? undefined : answer);
    this.onChange(keyOf(pair), isEmpty ? undefined : answer);
  }

  #put(key: string, answer: PairAnswer | undefined): void {
    this.#count(key, -1);
    if (answer) this.#answers.set(key, answer);
    else this.#answers.delete(key);
    this.#count(key, 1);
  }

  /**
   * What a killed app has left, by the names that `onChange` has told. Nobody is asked any more about what the company has dropped since.
   */
  restore(kept: Readonly<Record<string, object>>): void {
    const known = new Map(
      this.places.map(({ items, LocationID }) => [LocationID, new Set(items.map(({ ItemID }) => ItemID))]),
    );
    const competitors = new Set(this.competitors.map(({ CompetitorID }) => CompetitorID));
    for (const [key, answer] of Object.entries(kept)) {
      const { CompetitorID, ItemID, LocationID } = pairOf(key);
      const isAsked = known.get(LocationID)?.has(ItemID) && this.#isPaired(CompetitorID, ItemID);
      if (isAsked && competitors.has(CompetitorID)) this.#put(key, answer as PairAnswer);
    }
  }

  /** Nothing is found any more, at one place or at all. Answers about it stay, for those who find it again. */
  reset(LocationID?: number): readonly Picture[] {
    const dropped: Picture[] = [];
    for (const [pair, { pictures }] of this.answered) {
      if (LocationID !== undefined && pair.LocationID !== LocationID) continue;
      dropped.push(...pictures);
      this.#change(pair, { found: Found.open, pictures: [] });
    }
    return dropped;
  }

  // Checks ----------------------------------------------------------------------------------------------------------

  shownChecks(pair: Pair): readonly CompetitorCheck[] {
    const modes = SHOWN[this.answerOf(pair).found];
    if (modes.length === 0) return [];
    return this.#checks
      .filter(({ CheckShowModeID, CompetitorID }) => {
        const isAboutHim = CompetitorID === null || CompetitorID === pair.CompetitorID;
        return isAboutHim && modes.includes(CheckShowModeID);
      })
      .slice(0, MOST_CHECKS);
  }
  isMissing(pair: Pair, { CheckID, CheckModeID }: CompetitorCheck): boolean {
    return CheckModeID === MUST && !this.answerOf(pair).checks[CheckID];
  }
  /** What the company gets to know of the pair. */
  reported(pair: Pair): readonly (readonly [CompetitorCheck, CheckAnswer])[] {
    const { checks } = this.answerOf(pair);
    return this.shownChecks(pair).flatMap((check) => {
      const answer = checks[check.CheckID];
      return answer && REPORTED.includes(check.CheckValueTypeID) ? [[check, answer] as const] : [];
    });
  }
  /** The first pair that still lacks an answer, among those that matter. */
  firstMissing(matters: (pair: Pair) => boolean = () => true): [Pair, CompetitorCheck] | undefined {
    for (const [pair] of this.answered) {
      const check = matters(pair) && this.shownChecks(pair).find((one) => this.isMissing(pair, one));
      if (check) return [pair, check];
    }
    return undefined;
  }

  // How far it has come ---------------------------------------------------------------------------------------------

  #count(key: string, by: 1 | -1): void {
    const found = this.#answers.get(key)?.found ?? Found.open;
    if (found === Found.open) return;
    const pair = pairOf(key);
    const { CompetitorID, ItemID, LocationID } = pair;
    const needed = this.shownChecks(pair).filter((check) => this.isMissing(pair, check)).length;
    const parts = [{}, { LocationID }, { LocationID, ItemID }, { LocationID, CompetitorID }];
    for (const part of parts.map(nameOfPart)) {
      const count = this.#counts.get(part) ?? { there: 0, notThere: 0, needed: 0 };
      count.needed += by * needed;
      count[found === Found.there ? 'there' : 'notThere'] += by;
      this.#counts.set(part, count);
    }
    const begun = this.#begun.get(LocationID) ?? new Set();
    const { notThere = 0, there = 0 } = this.#counts.get(nameOfPart({ LocationID, ItemID })) ?? {};
    if (there + notThere > 0) begun.add(ItemID);
    else begun.delete(ItemID);
    this.#begun.set(LocationID, begun);
  }

  isBegun({ LocationID }: SurveyedPlace, ItemID: number): boolean {
    return this.#begun.get(LocationID)?.has(ItemID) ?? false;
  }

  /** Of the whole survey, a location, or an item or a competitor there. */
  progress(part: Partial<Pair>): Progress {
    const { needed = 0, notThere = 0, there = 0 } = this.#counts.get(nameOfPart(part)) ?? {};
    return { there, notThere, needed, all: this.#sizeOf(part) };
  }

  /** Whether nothing is left to do there. */
  isDone(part: Partial<Pair>): boolean {
    const { all, needed, notThere, there } = this.progress(part);
    return there + notThere === all && needed === 0;
  }

  #sizeOf(part: Partial<Pair>): number {
    if (part.ItemID !== undefined) return this.competitorsOf(part.ItemID).length;
    const name = nameOfPart(part);
    const known = this.#sizes.get(name);
    if (known !== undefined) return known;
    const places = this.places.filter(({ LocationID }) => LocationID === (part.LocationID ?? LocationID));
    const competitors = this.competitors.filter(
      ({ CompetitorID }) => CompetitorID === (part.CompetitorID ?? CompetitorID),
    );
    let size = 0;
    for (const place of places)
      for (const { CompetitorID } of competitors) size += this.itemsOf(CompetitorID, place).length;
    this.#sizes.set(name, size);
    return size;
  }
}

const nameOfPart = ({ LocationID = -1, ItemID = -1, CompetitorID = -1 }: Partial<Pair>): string =>
  keyOf({ LocationID, ItemID, CompetitorID });
