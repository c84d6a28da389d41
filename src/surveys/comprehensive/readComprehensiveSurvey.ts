/** What is asked in a shop: the company's items with those of its competitors beside them, and the checks about both. */
import { grouped } from '../../base/arrays.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type {
  CheckChoice,
  Competitor,
  CompetitorCheck,
  CompetitorItem,
} from '../../data/tables/comprehensiveSurveys.ts';
import type { Item } from '../../data/tables/items.ts';
import type { Location } from '../../data/tables/locations.ts';
import { readLocations, SHOP_ITEMS } from '../../documents/shop.ts';
import { ComprehensiveSurvey, OURS, type Rival, type SurveyedPlace } from './ComprehensiveSurvey.ts';
import texts from './texts.ts';

const MENU_CODE = 'merch-comprehensivemarketsurvey';
/** The two surveys, by the `featureCode` that their screen is opened with: that of a whole shop, and that of its locations. */
export const surveyKinds = {
  CMS: {
    isByLocation: false,
    scope: 'ComprehensiveMarketSurveyScope',
    question: 'CMSConfirmMessage',
    stamp: 'LastMSComprehensive',
    menuCode: MENU_CODE,
  },
  LCMS: {
    isByLocation: true,
    scope: 'LocationComprehensiveMarketSurveyScope',
    question: 'LCMSConfirmMessage',
    stamp: 'LastLMSComprehensive',
    menuCode: `${MENU_CODE}.{featureCode:'LCMS'}`,
  },
} as const;

const COMPETITORS = sql<Competitor>`SELECT * FROM bfrdCompetitor ORDER BY CompetitorOrder, CompetitorID`;
const PAIRS = sql<CompetitorItem>`SELECT * FROM bfrdCompetitorItem`;
const CHECKS = sql<CompetitorCheck>`SELECT * FROM bfrdCompetitorCheck ORDER BY CheckSequence, CheckID`;
const CHOICES = sql<CheckChoice>`SELECT * FROM bfrdCompetitorCheckChoice ORDER BY ChoiceSequence, ChoiceID`;
const PLACED_ITEMS = sql<Item & { LocationID: number }, [customerId: number]>`
  SELECT i.*, p.LocationID FROM bfrdLocationItem p
  JOIN bfrdLocation l ON l.LocationID = p.LocationID JOIN bfrdItem i ON i.ItemID = p.ItemID
  WHERE l.CustomerID = ? ORDER BY i.SalesSequence, i.ItemID`;

/** The whole shop, or one of its locations. */
export type Place = SurveyedPlace & Partial<Location>;

/** Whose goods are looked for, as the company has set it: all, or only ours. With any other value it is only those of competitors. */
const Scope = { all: 1, ours: 2 } as const;

const [inEnglish, inArabic, inFrench] = texts.ourProduct;
const ourselves: Rival = {
  CompetitorID: OURS,
  CompetitorNumber: null,
  AssignToAllItems: 1,
  CompetitorNameLan1: inEnglish,
  CompetitorNameLan2: inArabic,
  CompetitorNameLan3: inFrench,
  CompetitorNameLan4: inEnglish,
};

interface ShopSurvey {
  survey: ComprehensiveSurvey;
  places: readonly Place[];
  /** What can be chosen, by the check that asks for it. */
  choices: ReadonlyMap<number, readonly CheckChoice[]>;
}

export async function readComprehensiveSurvey(
  tx: Transaction,
  { CustomerID, isByLocation, scope }: { CustomerID: number; isByLocation: boolean; scope: number },
): Promise<ShopSurvey> {
  const others = scope === Scope.ours ? [] : await tx.getKept(COMPETITORS);
  const places = isByLocation ? await readPlaces(tx, CustomerID) : [await readShop(tx)];
  const survey = new ComprehensiveSurvey({
    places,
    competitors: scope === Scope.all || scope === Scope.ours ? [ourselves, ...others] : others,
    pairs: await tx.getKept(PAIRS),
    checks: await tx.getKept(CHECKS),
  });
  return { survey, places, choices: grouped(await tx.getKept(CHOICES), ({ CheckID }) => CheckID) };
}

/** Lists mark their records: these are copies of what others have read as well. */
async function readShop(tx: Transaction): Promise<Place> {
  return { LocationID: 0, items: (await tx.getKept(SHOP_ITEMS)).map((item) => ({ ...item })) };
}

async function readPlaces(tx: Transaction, customerId: number): Promise<readonly Place[]> {
  const items = grouped(await tx.getData(PLACED_ITEMS, customerId), ({ LocationID }) => LocationID);
  const locations = await readLocations(tx, customerId);
  return locations.map((location) => ({ ...location, items: items.get(location.LocationID) ?? [] }));
}
