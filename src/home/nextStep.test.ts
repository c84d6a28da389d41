/*
 * Checks which step home proposes by running nextStep on made-up menus and situations, with no app
 * or database behind it. The first table goes through the three levels of the journey with the
 * entries that menuOf builds from MENUS; the second follows a survey supervisor through her day,
 * with a folder of checks. Each row starts from CALM and names only what differs.
 */
import { expect, test } from 'vitest';
import { JourneyLevel, type MenuEntry, MenuState } from '../core/menu/menuEntries.ts';
import { CALM, nextStep, type Situation } from './nextStep.ts';

const { Company, Customer, Travelling } = JourneyLevel;

/**
 * Spelt exactly like the steps in the rules, because nextStep compares whole menu codes.
 */
const [ORDERS, GIFTS, RETURNS] = ['Y', 'V', 'R'].map((code) => `sales-invoice.{featureCode:'${code}'}`);

/** The menu of each level. What stands in a folder comes next only when it waits. */
const MENUS: Record<number, string[]> = {
  [Company]: ['tolka-startjourney', 'supervisor-accesscardrequest', 'tolka-EODSynch'],
  [Travelling]: ['tolka-customerlist', 'tolka-endjourney', 'supervisor-accesscardrequest'],
  [Customer]: [
    'sales-invoice',
    'merch-pricing',
    ORDERS!,
    RETURNS!,
    'exitCustomer',
    `folder ${GIFTS}`,
    'sales-openworkingday',
    'sales-closeworkingday',
    'core-synchronization',
  ],
};

/**
 * Builds the menu of all levels at once, as nextStep picks the level itself. Entries are enabled
 * unless states says otherwise, and states is keyed by the code without the folder prefix.
 */
const menuOf = (states: Partial<Record<string, number>>): MenuEntry[] =>
  Object.entries(MENUS).flatMap(([level, codes]) =>
    codes.map((code) => {
      // The prefix is only a mark of this test. An entry that had it gets parent 7, so mainEntries
      // passes over it, while a rule can still find it by its code.
      const MenuCode = code.replace('folder ', '');
      return {
        MenuCode,
        MenuLevel: Number(level),
        MenuType: 0,
        MenuIsFolder: 0,
        ParentMenuId: code === MenuCode ? 0 : 7,
        MenuOperationState: states[MenuCode] ?? MenuState.Enabled,
      } as MenuEntry;
    }),
  );

const { Disabled, Finished, Locked, NotCompleted } = MenuState;
const OF_MERCHANDISER = { isSeller: false, hasDealt: true };

// Each row gives a name, what differs in the situation, the expected code and the states that are
// not Enabled. A locked or disabled entry makes its rule fall through: the locked order leads on
// to sales-invoice. The merchandiser has dealt but is no seller, so the exit rule fails,
// sales-invoice is finished, and merch-pricing is the first main entry left.
test.each<[string, Partial<Situation>, string | undefined, Partial<Record<string, number>>?]>([
  ['in the morning', {}, 'tolka-startjourney'],
  ['yesterday was not closed', { isDayLeftOpen: true }, 'tolka-EODSynch'],
  ['salesmen wait for her', { requests: 3 }, 'supervisor-accesscardrequest'],
  ['back from the road', { hasTravelled: true }, 'tolka-EODSynch'],
  [
    'back, and he closes no days',
    { hasTravelled: true },
    'tolka-startjourney',
    { 'tolka-EODSynch': Disabled },
  ],
  [
    'back, and has had the one journey of his day',
    { hasTravelled: true, hasOneJourney: true },
    undefined,
    { 'tolka-EODSynch': Disabled },
  ],
  ['the day is closed', { isDayClosed: true, hasTravelled: true, requests: 3 }, undefined],

  ['a shop is next', { level: Travelling, planned: 5, nextShop: 'Al Waha' }, 'tolka-customerlist'],
  [
    'salesmen wait for her on her way to a shop',
    { level: Travelling, planned: 5, nextShop: 'Al Waha', requests: 1 },
    'supervisor-accesscardrequest',
  ],
  ['all are visited', { level: Travelling, planned: 5 }, 'tolka-endjourney'],
  ['nobody was planned', { level: Travelling }, 'tolka-customerlist'],

  ['nothing waits', { level: Customer }, 'sales-invoice'],
  [
    'an order waits before all else',
    { level: Customer, orders: 1, gifts: 1, returns: 1, hasDealt: true },
    ORDERS,
  ],
  ['more orders wait', { level: Customer, orders: 1 }, ORDERS, { [ORDERS!]: NotCompleted }],
  ['an order waits for another man', { level: Customer, orders: 1 }, 'sales-invoice', { [ORDERS!]: Locked }],
  ['a gift waits, deep in his menu', { level: Customer, gifts: 1, returns: 1 }, GIFTS],
  ['goods are to be taken back', { level: Customer, returns: 2 }, RETURNS],
  ['he has sold', { level: Customer, hasDealt: true }, 'exitCustomer', { 'sales-invoice': Finished }],
  ['no working day is open', { level: Customer, workingDay: 'not begun' }, 'sales-openworkingday'],
  ['the counter is open', { level: Customer, workingDay: 'open' }, 'sales-invoice'],
  [
    'the next customer is at the counter',
    { level: Customer, workingDay: 'open' },
    'sales-invoice',
    { 'sales-invoice': Finished },
  ],
  [
    "yesterday's money was not counted",
    { level: Customer, workingDay: 'left open' },
    'sales-closeworkingday',
  ],
  [
    'another customer stands for all at the counter',
    { level: Customer, workingDay: 'open', hasNewCounterCustomer: true },
    'core-synchronization',
  ],
  ['the counter is closed', { level: Customer, workingDay: 'closed' }, undefined],
  [
    'a merchandiser has more to do',
    { level: Customer, ...OF_MERCHANDISER },
    'merch-pricing',
    { 'sales-invoice': Finished },
  ],
])('%s', (_, now, expected, states = {}) => {
  // The row is spread last, so that a merchandiser can set isSeller back to false.
  const next = nextStep({ ...CALM, isSeller: true, ...now }, menuOf(states));
  expect(next?.entry?.MenuCode).toBe(expected);
  // Rows that expect no code still need a result: a rule without a step has said that nothing is
  // left to do. Plain undefined would mean that neither a rule nor the menu had an answer.
  expect(next).toBeDefined();
});

// The number says how many entries, counted in menu order without the folder, are finished. With 3
// finished she starts her journey; once she has travelled, that entry and the endless to-do list
// are passed over and clocking out comes next.
test.each<[string, finished: number, Partial<Situation>, string | undefined]>([
  ['comes in', 0, {}, 'survey-clockin'],
  ['has clocked in', 1, {}, 'uniforms in checks'],
  ['has asked one thing', 2, {}, 'loads in checks'],
  ['has asked all', 3, {}, 'tolka-startjourney'],
  ['is back with a check left', 2, { hasTravelled: true }, 'loads in checks'],
  ['is back, and has asked all', 3, { hasTravelled: true }, 'survey-clockout'],
  ['has clocked out', 3, { hasTravelled: true, hasClockedOut: true }, undefined],
])('a survey supervisor %s', (_, finished, now, expected) => {
  const folder = { MenuId: 9, MenuCode: 'checks', MenuIsFolder: 1 };
  const entries = [
    { MenuCode: 'survey-clockin' },
    folder,
    { MenuCode: 'uniforms', ParentMenuId: 9 },
    { MenuCode: 'loads', ParentMenuId: 9 },
    { MenuCode: 'tolka-startjourney' },
    { MenuCode: 'survey-todolistcheck' },
    { MenuCode: 'survey-clockout' },
  ];
  // The folder is no step of its own. So 2 finishes survey-clockin and uniforms, and leaves loads.
  const done = entries.filter((entry) => entry !== folder).slice(0, finished);
  const menu = entries.map(
    (entry) =>
      ({
        MenuLevel: Company,
        MenuType: 0,
        MenuIsFolder: 0,
        ParentMenuId: 0,
        MenuOperationState: done.includes(entry) ? Finished : MenuState.Enabled,
        ...entry,
      }) as MenuEntry,
  );
  const next = nextStep({ ...CALM, isSurveyor: true, ...now }, menu);
  // Written as entry in folder, such as loads in checks. A missing part is dropped, and where both
  // are missing the empty text becomes undefined.
  const codes = [next?.entry, next?.folder].flatMap((entry) => entry?.MenuCode ?? []);
  expect(codes.join(' in ') || undefined).toBe(expected);
});
