/*
 * Saves a survey of two items at one place, with a random finding for each. The survey is filled
 * in memory before the save begins; inside the save newShopCheck supplies the number and the
 * customer, and the survey is written under these.
 */
import type { App } from '../../../src/app.ts';
import type { Item } from '../../../src/data/tables/items.ts';
import { ComprehensiveSurvey, Found } from '../../../src/surveys/comprehensive/ComprehensiveSurvey.ts';
import { writeComprehensiveSurvey } from '../../../src/surveys/comprehensive/writeComprehensiveSurvey.ts';
import { documentKind } from '../documentKind.ts';
import { newShopCheck } from '../newShopCheck.ts';
import type { Random } from '../random.ts';

/** Two items, each with our own goods or without them. */
async function save(app: App, random: Random): Promise<void> {
  const items = [1, 2].map((ItemID) => ({ ItemID }) as Item);
  const survey = new ComprehensiveSurvey({
    places: [{ LocationID: 0, items }],
    competitors: [],
    pairs: [],
    checks: [],
  });
  // The survey is given no competitors, so both findings are entered under CompetitorID 0, at the
  // same LocationID 0 that its only place has.
  for (const { ItemID } of items)
    survey.find({ LocationID: 0, ItemID, CompetitorID: 0 }, random.pick([Found.there, Found.notThere]));
  await app.tolka.saveDocument(async (_, save) => {
    const { CustomerID, vou } = await newShopCheck(save, 'COMPSURVEY', random);
    await writeComprehensiveSurvey(save, { vou, CustomerID, survey, note: '', pictures: [] });
    return vou;
  });
}

export default documentKind(save);
