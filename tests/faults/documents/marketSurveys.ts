/*
 * Saves a market survey for one of the customers 1 to 5. The survey is read in the same
 * transaction that saves it, gets one finding for each competitor, and is written under the number
 * taken at the start.
 */
import type { App } from '../../../src/app.ts';
import { Found } from '../../../src/surveys/comprehensive/MarketSurvey.ts';
import { readMarketSurvey } from '../../../src/surveys/comprehensive/readMarketSurvey.ts';
import { writeMarketSurvey } from '../../../src/surveys/comprehensive/writeMarketSurvey.ts';
import { documentKind } from '../documentKind.ts';
import type { Random } from '../random.ts';

async function save(app: App, random: Random): Promise<void> {
  const CustomerID = 1 + random.below(5);
  await app.tolka.saveDocument(async (tx, save) => {
    const vou = await save.takeNumber('COMPSURVEY');
    const { places, survey } = await readMarketSurvey(tx, { CustomerID, isByLocation: false, scope: 1 });
    // The cast claims that there is a first place. Without one, taking it apart would throw and
    // the document would not be written.
    const [{ items, LocationID }] = places as [(typeof places)[0]];
    // Each competitor is asked about once, at the first place: a random item was found there or
    // was not.
    for (const { CompetitorID } of survey.competitors)
      survey.find(
        { LocationID, ItemID: random.pick(items).ItemID, CompetitorID },
        random.pick([Found.there, Found.notThere]),
      );
    await writeMarketSurvey(save, { vou, CustomerID, survey, note: '', pictures: [] });
    return vou;
  });
}

export default documentKind(save);
