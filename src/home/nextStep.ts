/**
 * The next step of the day, which home puts under the thumb: what waits for this user, here and now. The first rule that fits holds, if
 * his menu has that step and it can be done; where none does, it is the first entry that can be done.
 */
import type { App } from '../app.ts';
import type { Text } from '../base/translations.ts';
import { DELIVERIES, JourneyLevel, type MenuEntry, MenuState, MenuTab } from '../core/menu/menuEntries.ts';
import { hasTravelled, isDayClosed, isDayLeftOpen } from '../core/product/endOfDay.ts';
import { pendingRequests } from '../core/product/pendingRequests.ts';
import { readWaiting, type Waiting } from '../core/product/waitingOrders.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import type { Customer as Shop } from '../data/tables/customers.ts';
import { SALES } from './blocks/HomeBlock.ts';
import texts from './texts.ts';

/** What the rules look at. */
export interface Situation extends Waiting {
  level: number;
  /** He sells, from a van or at a counter. Others do several things at a customer's. */
  isSeller: boolean;
  /** She checks salesmen, their vans and their customers. */
  isSurveyor: boolean;
  hasClockedOut: boolean;
  isDayLeftOpen: boolean;
  isDayClosed: boolean;
  hasTravelled: boolean;
  /** The working day of a counter; none for who has no counter. */
  workingDay?: 'left open' | 'not begun' | 'open' | 'closed';
  /** The company has put another in the place of the customer that a counter sells to. */
  hasNewCounterCustomer: boolean;
  /** With this company a day has one journey. */
  hasOneJourney: boolean;
  /** Questions of her salesmen that a supervisor has not answered. */
  requests: number;
  /** How many customers today's route has, and who of them is next. */
  planned: number;
  nextShop?: string | undefined;
  /** In this visit something was sold, ordered, taken back or paid. */
  hasDealt: boolean;
}

/** At the company, with nothing special: as home begins. */
export const CALM: Situation = {
  level: JourneyLevel.Company,
  isSeller: false,
  isSurveyor: false,
  hasClockedOut: false,
  isDayLeftOpen: false,
  isDayClosed: false,
  hasTravelled: false,
  hasOneJourney: false,
  requests: 0,
  planned: 0,
  hasDealt: false,
  orders: 0,
  gifts: 0,
  returns: 0,
  hasNewCounterCustomer: false,
};

interface Rule {
  /** The code of the menu entry; none where there is nothing left to do. */
  step?: string;
  when: (now: Situation) => unknown;
  /** Said with the step. It names what `when` has found, such as a number. */
  because?: Text;
}

const { Company, Customer, Travelling } = JourneyLevel;

/** Without an open working day nothing is sold there. */
const AT_COUNTER: readonly Rule[] = [
  {
    step: 'sales-closeworkingday',
    when: (now) => now.workingDay === 'left open',
    because: texts.dayIsLeftOpen,
  },
  { when: (now) => now.workingDay === 'closed', because: texts.dayIsClosed },
  { step: 'sales-openworkingday', when: (now) => now.workingDay === 'not begun' },
];

/** They stand in front of a customer, who waits as well. */
const ANSWER: Rule = {
  step: 'supervisor-accesscardrequest',
  when: (now) => now.requests,
  because: texts.requestsWait,
};

const RULES: Readonly<Record<number, readonly Rule[]>> = {
  [Company]: [
    { when: (now) => now.hasClockedOut, because: texts.hasClockedOut },
    ...AT_COUNTER,
    { step: 'sales-closeworkingday', when: (now) => now.workingDay === 'open' },
    { step: 'tolka-EODSynch', when: (now) => now.isDayLeftOpen, because: texts.dayIsLeftOpen },
    { when: (now) => now.isDayClosed, because: texts.dayIsClosed },
    ANSWER,
    { step: 'tolka-EODSynch', when: (now) => now.hasTravelled },
    { when: (now) => now.hasTravelled && now.hasOneJourney, because: texts.journeyIsDone },
  ],
  [Travelling]: [
    ANSWER,
    { step: 'tolka-customerlist', when: (now) => now.nextShop, because: texts.nextShop },
    { step: 'tolka-endjourney', when: (now) => now.planned, because: texts.allVisited },
  ],
  [Customer]: [
    { step: 'core-synchronization', when: (now) => now.hasNewCounterCustomer, because: texts.newCustomer },
    ...AT_COUNTER,
    { step: DELIVERIES, when: (now) => now.orders, because: texts.ordersWait },
    { step: "sales-invoice.{featureCode:'V'}", when: (now) => now.gifts, because: texts.giftsWait },
    { step: "sales-invoice.{featureCode:'R'}", when: (now) => now.returns, because: texts.returnsWait },
    { step: 'exitCustomer', when: (now) => now.isSeller && now.hasDealt },
  ],
};

/** What is never done comes next to nothing. */
const WITHOUT_END: readonly string[] = ['survey-todolistcheck'];

export interface NextStep {
  /** None when nothing is left to do. */
  entry?: MenuEntry | undefined;
  /** Where it is one of several that belong together. */
  folder?: MenuEntry | undefined;
  because?: Text | undefined;
  found?: unknown;
}

/** What a level offers without a look into folders, in the order of the menu. */
export const mainEntries = (menu: readonly MenuEntry[], level: number): MenuEntry[] =>
  menu.filter(
    ({ MenuLevel, MenuType, ParentMenuId }) =>
      MenuLevel === level && MenuType === MenuTab.Main && ParentMenuId === 0,
  );

export function nextStep(now: Situation, menu: readonly MenuEntry[]): NextStep | undefined {
  const states: MenuState[] = [MenuState.Enabled, MenuState.NotCompleted];
  // At a counter the next customer wants the same.
  if (now.level === Customer && now.workingDay) states.push(MenuState.Finished);
  const possible = menu.filter(
    ({ MenuIsFolder, MenuLevel, MenuOperationState: state }) =>
      MenuLevel === now.level && !MenuIsFolder && states.includes(state as MenuState),
  );
  for (const { because, step, when } of RULES[now.level] ?? []) {
    const found = when(now);
    const entry = step ? possible.find(({ MenuCode }) => MenuCode === step) : undefined;
    if (found && (entry || !step)) return { entry, because, found };
  }
  const main = mainEntries(menu, now.level);
  if (!now.isSurveyor) {
    const entry = main.find((one) => possible.includes(one));
    return entry && { entry };
  }
  // Others choose from their folders. Hers hold checks, which are all to be done.
  const over = now.hasTravelled ? [...WITHOUT_END, 'tolka-startjourney'] : WITHOUT_END;
  return main
    .flatMap((one): NextStep[] =>
      one.MenuIsFolder
        ? possible
            .filter(({ ParentMenuId }) => ParentMenuId === one.MenuId)
            .map((entry) => ({ entry, folder: one }))
        : possible.includes(one)
          ? [{ entry: one }]
          : [],
    )
    .find(({ entry }) => !over.includes(entry!.MenuCode));
}

// What is so now ------------------------------------------------------------------------------------------------------

const NEXT_SHOP = sql<Pick<Shop, `CustomerDescLan${1 | 2 | 3 | 4}`>>`
  SELECT CustomerDescLan1, CustomerDescLan2, CustomerDescLan3, CustomerDescLan4 FROM bfrdCustomer
  WHERE InTodayRoute = 1 AND IsVisited = 0 ORDER BY CustomerSequence, Id LIMIT 1`;
const PLANNED = sql<{ planned: number }>`SELECT COUNT(*) AS planned FROM bfrdCustomer WHERE InTodayRoute = 1`;
const DEALT = sql<{ hasDealt: 0 | 1 }, [visit: number]>`SELECT
  EXISTS (SELECT 1 FROM bfruInvoiceHeader WHERE HHLogVisitNo = ?1 AND InvoiceStatusID = 'A') OR
  EXISTS (SELECT 1 FROM bfruOrderHeader WHERE HHLogVisitNo = ?1 AND OrderStatusID = 'A') OR
  EXISTS (SELECT 1 FROM bfruReturnHeader WHERE HHLogVisitNo = ?1 AND ReturnStatusID = 'A') OR
  EXISTS (SELECT 1 FROM bfruReceiptHeader WHERE HHLogVisitNo = ?1 AND ReceiptStatusID = 'A') AS hasDealt`;

/** Requests are counted when the company was asked last, so that nobody waits for it. */
export const knownRequests = async (app: App): Promise<number> =>
  (await pendingRequests(app))?.acCounter ?? 0;

export async function readSituation(
  app: App,
  tx: Transaction,
  { level, requests }: Pick<Situation, 'level' | 'requests'>,
): Promise<Situation> {
  const { core, tolka } = app;
  const now: Situation = {
    ...CALM,
    level,
    isSeller: SALES.includes(core.hhType),
    isSurveyor: tolka.isOwnerType(tolka.SV_SERVAY),
    hasClockedOut: tolka.isOwnerType(tolka.SV_SERVAY) && app.survey.hasClockedOut,
    requests,
    isDayLeftOpen: isDayLeftOpen(app),
    isDayClosed: isDayClosed(app),
    hasTravelled: hasTravelled(app),
    hasNewCounterCustomer: core.getIntSetting('ChangedPosCustomerID', 0) === 1,
    hasOneJourney: tolka.getSetting('StartJourneyMode', 0) === 1,
  };
  if (tolka.isOwnerType(tolka.POS)) now.workingDay = await readWorkingDay(app, tx);
  if (level === Travelling) {
    const shop = await tx.getRecord(NEXT_SHOP);
    now.nextShop = shop && core.lan(shop, 'CustomerDesc');
    now.planned = (await tx.getRecord(PLANNED))!.planned;
  }
  if (level === Customer) {
    Object.assign(now, await readWaiting(app, tx, core.getIntSetting('VisitCustomerID', 0)));
    now.hasDealt = (await tx.getRecord(DEALT, core.getIntSetting('LogVisitID', 0)))!.hasDealt === 1;
  }
  return now;
}

async function readWorkingDay({ core, tolka }: App, tx: Transaction): Promise<Situation['workingDay']> {
  const today = core.getDate();
  if ((await tolka.getNonClosedWorkingDays(tx, today)).length > 0) return 'left open';
  if (await tolka.getOpenWorkingDay(tx, today)) return 'open';
  return (await tolka.getCloseWorkingDay(tx, today)) ? 'closed' : 'not begun';
}
