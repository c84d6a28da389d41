/**
 * The survey, recounted beside the model: a plain table with a place for every pair there is. Whatever is answered, corrected, reset and
 * taken up again, the company gets what this table says, and lists show how much of it is answered.
 */
import { expect, test } from 'vitest';
import { Random } from '../../../tests/faults/random.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { CompetitorCheck } from '../../data/tables/comprehensiveSurveys.ts';
import type { Item } from '../../data/tables/items.ts';
import { ComprehensiveSurvey, Found, type Pair, type PairAnswer } from './ComprehensiveSurvey.ts';
import { writeComprehensiveSurvey } from './writeComprehensiveSurvey.ts';

// To search for longer: ROUNDS=3000 npx vitest run ComprehensiveSurvey. To repeat a failure: SEED=… with its number.
const { ROUNDS = '30', SEED = '1' } = process.env;

const ITEMS = [1, 2, 3, 4];
/**
 * Item 3 lies on both shelves, so some pairs differ in nothing but their location, and an answer
 * kept without it would end up in the wrong line.
 */
const SHELVES = { 10: [1, 2, 3], 20: [3, 4] } as const;
/** The second one has goods beside the items 2 and 3 only. */
const RIVALS = [0, 1, 2];
/**
 * Used for the table and for the pairs given to the model alike, so both agree on which pairs
 * exist. Rival 2 is also the one that is not assigned to all items.
 */
const isPaired = (rival: number, item: number) => rival !== 2 || item === 2 || item === 3;

// Number, kind of answer, when it is asked (1 there, 2 not there, 3 always), whether it is a must, about whom.
const CHECKS = [
  [1, 4, 1, true, null],
  [2, 5, 1, false, 1],
  [3, 1, 2, false, null],
  [4, 6, 3, false, null],
  [5, 2, 3, true, 2],
] as const;

const makeSurvey = () =>
  new ComprehensiveSurvey({
    places: Object.entries(SHELVES).map(([id, items]) => ({
      LocationID: Number(id),
      items: items.map((ItemID) => ({ ItemID }) as Item),
    })),
    competitors: RIVALS.map((CompetitorID) => ({
      CompetitorID,
      CompetitorNumber: null,
      AssignToAllItems: CompetitorID === 2 ? 0 : 1,
      CompetitorNameLan1: null,
      CompetitorNameLan2: null,
      CompetitorNameLan3: null,
      CompetitorNameLan4: null,
    })),
    pairs: ITEMS.filter((item) => isPaired(2, item)).map((ItemID) => ({ CompetitorID: 2, ItemID })),
    checks: CHECKS.map(
      ([CheckID, CheckValueTypeID, CheckShowModeID, isMust, CompetitorID]) =>
        ({
          CheckID,
          CheckValueTypeID,
          CheckShowModeID,
          CheckModeID: isMust ? 2 : 1,
          CompetitorID,
        }) as CompetitorCheck,
    ),
  });

interface Entry extends Pair {
  found: number;
  values: Record<number, string>;
  pictures: string[];
}
/**
 * Gives 13 entries: shelf 10 has 2 + 3 + 3 pairs, shelf 20 has 3 + 2. The steps of the test change
 * these entries in place.
 */
const makeTable = (): Entry[] =>
  Object.entries(SHELVES).flatMap(([id, items]) =>
    items.flatMap((ItemID) =>
      RIVALS.filter((rival) => isPaired(rival, ItemID)).map((CompetitorID) => ({
        LocationID: Number(id),
        ItemID,
        CompetitorID,
        found: 0,
        values: {},
        pictures: [],
      })),
    ),
  );

const placeOf = ({ CompetitorID, ItemID, LocationID }: Pair) => [LocationID, ItemID, CompetitorID].join('/');
/**
 * The modes 1 and 2 equal the findings they belong to, so comparing them is enough, and an open
 * pair (0) is asked nothing. Check 5, for instance, is asked about competitor 2 alone, whether his
 * goods are there or not.
 */
const isAsked = ({ CompetitorID, found }: Entry, [, , when, , about]: (typeof CHECKS)[number]) =>
  (about === null || about === CompetitorID) && (when === 3 ? found > 0 : when === found);

/** What the company has to get of a pair: "10/1/2 there 1=5.25". */
function linesOf(entry: Entry): string[] {
  if (entry.found === 0) return [];
  // Values typed for a check that is not asked now stay in the entry but are left out here, as is
  // check 4, whose kind 6 is a reminder.
  const told = CHECKS.filter((check) => isAsked(entry, check) && check[1] <= 5 && entry.values[check[0]]);
  const start = `${placeOf(entry)} ${entry.found}`;
  // A finding without any answer to report still makes one line, with check 0 and no value: goods
  // of competitor 1 missing beside item 4 give "20/4/1 2 0=".
  return told.length > 0 ? told.map(([id]) => `${start} ${id}=${entry.values[id]}`) : [`${start} 0=`];
}

async function saved(survey: ComprehensiveSurvey): Promise<Record<string, Record<string, unknown>[]>> {
  const tables: Record<string, Record<string, unknown>[]> = {};
  const save = {
    madeBy: { HHUserID: 1 },
    insert: async (table: { name: string }, rows: Record<string, unknown>[]) => {
      // Rows are filed by the name of their table; a second insert into the same table would
      // replace the first.
      tables[table.name] = rows;
    },
  } as unknown as DocumentSave;
  const vou = { VouTypeID: 1, VouNumber: 'CMP1', CurrentSerial: 1 } as NumberedVoucher;
  await writeComprehensiveSurvey(save, { vou, CustomerID: 5, survey, note: '', pictures: [] });
  return tables;
}

// Each round is a test of its own, with the seeds 1 to 30 by default. The seed in the title of a
// failed test, given as SEED, makes the first round repeat it.
test.each(Array.from({ length: Number(ROUNDS) }, (_, round) => Number(SEED) + round))(
  'what is saved and shown is what was found (SEED=%i)',
  async (seed) => {
    const random = new Random(seed);
    const table = makeTable();
    // Outlives the survey objects, as storage outlives a killed app. It is filled through
    // `onChange` alone.
    const kept: Record<string, PairAnswer> = {};
    const open = () => {
      const survey = makeSurvey();
      // The clone keeps the new survey from sharing objects with the old one, so that it can know
      // only what was told through `onChange`.
      survey.restore(structuredClone(kept));
      survey.onChange = (key, answer) => {
        if (answer) kept[key] = answer;
        else delete kept[key];
      };
      return survey;
    };
    let survey = open();

    const steps = {
      find: (entry: Entry) => {
        // Open is drawn too, so findings are taken back while the answers in `values` stay, just
        // as the model keeps them.
        entry.found = random.below(3);
        survey.find(entry, entry.found as 0 | 1 | 2);
      },
      answer: (entry: Entry) => {
        // Drawn from all checks, also from those not asked at the moment. Such an answer has to be
        // kept quietly, and to count once the finding asks for it.
        const [CheckID] = random.pick(CHECKS);
        const value = random.isOnceIn(4) ? '' : String(random.below(90) + 1);
        entry.values[CheckID] = value;
        survey.answer(
          entry,
          { CheckID } as CompetitorCheck,
          value ? { ChoiceID: 0, ChoiceVal: value } : undefined,
        );
      },
      photograph: (entry: Entry) => {
        entry.pictures = [...entry.pictures, `P${random.below(1e9)}`];
        const more = { PictureTakeTime: '', PictureNotes: null, PictureRankID: null } as const;
        // `setPictures` replaces what the pair had, so the whole list is handed over each time,
        // not just the new picture.
        const pictures = entry.pictures.map(
          (PictureID) => ({ ...more, PictureID, IsSelected: 0, _IsAttachment: 0 }) as const,
        );
        survey.setPictures(entry, pictures);
      },
      reset: ({ LocationID }: Entry) => {
        const isWhole = random.isOnceIn(3);
        survey.reset(isWhole ? undefined : LocationID);
        // `values` is left alone on purpose: the model keeps the answers on a reset, and they
        // count again when the pair is found again.
        for (const entry of table)
          if (isWhole || entry.LocationID === LocationID) Object.assign(entry, { found: 0, pictures: [] });
      },
      restart: () => {
        // The new survey has to build its counts from `kept` alone, so the progress checked below
        // also covers `restore`.
        survey = open();
      },
    };
    // The weights add up to 30, so 60 steps make about 24 findings, 24 answers, 6 pictures, 2
    // resets and 4 restarts, spread over 13 entries. A restart ignores the entry it is given.
    for (let step = 0; step < 60; step++)
      steps[random.pickBy({ find: 12, answer: 12, photograph: 3, reset: 1, restart: 2 })](random.pick(table));

    const { bfruMSComprehensiveDetail: details, bfruMSComprehensivePicturesData: pictures } =
      await saved(survey);
    const told = details!.map(
      (row) => `${placeOf(row as unknown as Pair)} ${row.CompetitorIsExist} ${row.CheckID}=${row.ChoiceVal}`,
    );
    // Both sides are sorted, since the order in which rows are saved does not matter here.
    expect(told.sort()).toEqual(table.flatMap(linesOf).sort());
    // Pictures are expected whatever the finding is: a photographed pair that is still open has no
    // line among the details, yet its pictures are saved.
    expect(pictures!.map((row) => `${placeOf(row as unknown as Pair)} ${row.PictureID}`).sort()).toEqual(
      table.flatMap((entry) => entry.pictures.map((id) => `${placeOf(entry)} ${id}`)).sort(),
    );

    const { CompetitorID, ItemID, LocationID } = random.pick(table);
    // These are the four kinds of part the model counts. The empty one matches every entry, as it
    // has no id to compare.
    for (const part of [{}, { LocationID }, { LocationID, ItemID }, { LocationID, CompetitorID }]) {
      const own = table.filter((entry) =>
        Object.entries(part).every(([name, id]) => entry[name as keyof Pair] === id),
      );
      const count = (found: number) => own.filter((entry) => entry.found === found).length;
      // Only musts count. Competitor 2 beside item 2, there and without answers, needs 2 (checks 1
      // and 5); not there, he needs 1 (check 5).
      const needed = own.flatMap((entry) =>
        CHECKS.filter((check) => check[3] && isAsked(entry, check) && !entry.values[check[0]]),
      ).length;
      const counted = { there: count(Found.there), notThere: count(Found.notThere), needed, all: own.length };
      expect(survey.progress(part), JSON.stringify(part)).toEqual(counted);
    }
    const lacking = table.filter((entry) =>
      CHECKS.some((check) => check[3] && isAsked(entry, check) && !entry.values[check[0]]),
    );
    const [missing] = survey.firstMissing() ?? [];
    // Which pair comes first depends on the order in which the model holds its answers, so it only
    // has to be one of those lacking something. When none is told, the lookup fails, which is
    // right only if nothing is lacking.
    expect(lacking.map(placeOf).includes(missing ? placeOf(missing) : ''), 'it misses what is open').toBe(
      lacking.length > 0,
    );
  },
);
