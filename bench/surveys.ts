/** A comprehensive survey of 5,000 items and ten competitors, as a merchandiser notices it: opened, and answered pair by pair. */
import type { App } from '../src/app.ts';
import type { ComprehensiveMarketSurveyController } from '../src/surveys/comprehensive/ComprehensiveMarketSurveyController.ts';
import { Found } from '../src/surveys/comprehensive/ComprehensiveSurvey.ts';
import { drawn } from './drawn.ts';

const CODE = 'merch-comprehensivemarketsurvey';
/** The first pair on the page, with what is asked about it. */
const PAIR = 'li:has([key=there])';
const COMPETITORS = 10;
const ANSWERED = 2_000;

/** Each of them sells everything. */
export const meetCompetitors = ({ data }: App): Promise<void> =>
  data.transaction(async (tx) => {
    await tx.deleteData({ bfrdCompetitor: {} });
    const ids = Array.from({ length: COMPETITORS }, (_, index) => index + 1);
    await tx.insertData({
      bfrdCompetitor: ids.map((CompetitorID) => ({
        CompetitorID,
        CompetitorNameLan1: `Competitor ${CompetitorID}`,
        AssignToAllItems: 1,
        CompetitorOrder: CompetitorID,
      })),
    });
  });

/** From the tap to the rows on the screen. */
export const openSurvey = ({ core }: App): Promise<void> =>
  drawn('.list > li', () => core.run(() => core.addPanel(CODE)));

/** From an answer to what is asked then, and all of it ready to be stored, with thousands of answers before it. */
export async function answering(app: App): Promise<() => Promise<void>> {
  const { core, data } = app;
  await openSurvey(app);
  const screen = core.getViewController(CODE) as unknown as ComprehensiveMarketSurveyController;
  const { pairs, place, survey } = screen;
  const { LocationID } = place;
  for (const { ItemID } of place.items.slice(0, ANSWERED))
    survey.find({ LocationID, ItemID, CompetitorID: 1 }, Found.there);
  await data.saveSettings();
  await drawn(PAIR, () => core.run(() => screen.showPart({ LocationID, CompetitorID: 2 })));
  const [line] = pairs.lines;
  return () =>
    drawn(PAIR, () =>
      core.run(async () => {
        await pairs.onPairTap({ key: 'there', element: document.body, record: line! });
        await data.saveSettings();
      }),
    );
}
