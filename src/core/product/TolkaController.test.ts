/*
 * Runs the company's settings, the salesman's data, the van, the route of the day and the date
 * check against a started app. Each test hands `startRules` the table rows that the company would
 * send, sets what the device itself knows through `core.setSetting`, then asks `tolka`. Methods
 * that read tables get a transaction. The clock stands still at one moment unless a test moves it,
 * since routes, visits and the date check all depend on the current day.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { download, settings, startRules } from './testRules.ts';

/**
 * Months count from 0, so this is 15 March 2025, and the rows dated 14 March below belong to the
 * day before.
 */
const today = new Date(2025, 2, 15, 10, 30);

// Only `Date` is faked. Real timers keep running, so asynchronous work that waits for one still
// finishes.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: today }));
afterEach(() => void vi.useRealTimers());

describe('the company’s settings', () => {
  // The type decides how the text is read. A time becomes seconds since midnight, here 30615, and
  // its date part is ignored. Text keeps its leading zero. A datetime gives undefined, and an int
  // that is no number gives NaN, which `toEqual` accepts as equal to NaN.
  test.each([
    ['2', 'int', 2],
    ['2.75', 'decimal', 2.75],
    ['1900-01-01T08:30:15', 'time', 8 * 3600 + 30 * 60 + 15],
    ['2025-01-01', 'datetime', undefined],
    ['07', 'nvarchar', '07'],
    ['many', 'int', Number.NaN],
  ])('%s of type %s', async (Value, ValueType, expected) => {
    const { tolka } = await startRules({ bfrdSetting: [{ SettingCode: 'Limit', Value, ValueType }] });
    expect(tolka.getSetting('Limit')).toEqual(expected);
  });

  // A stored 0 is a value and must not give way to the default. The default also sets the type of
  // the answer: with a number, the text 5 becomes 5 and adding 1 gives 6, where a string would
  // give 51; with a string, 0 becomes '0'.
  test('the default is for what the company has not sent, and tells the form', async () => {
    const { tolka } = await startRules({ bfrdSetting: settings({ Zero: 0, Text: '5' }) });
    expect(tolka.getSetting('Zero', 3)).toBe(0);
    expect(tolka.getSetting('Absent', 3)).toBe(3);
    expect(tolka.getSetting('Absent')).toBeUndefined();
    expect(tolka.getSetting('Text', 0) + 1).toBe(6);
    expect(tolka.getSetting('Zero', '')).toBe('0');
  });

  // Customer 7 has two rows and the first one holds. Customer 8 has none, so he gets the company's
  // 100.
  test('a customer may have a value of his own', async () => {
    const own = { SettingCode: 'Margin', CustomerID: 7, ValueType: 'int' };
    const { tolka } = await startRules({
      bfrdSetting: settings({ Margin: 100 }),
      bfrdCustomerSetting: [
        { ...own, Value: '20' },
        { ...own, Value: '30' },
      ],
    });
    expect(tolka.getCustomerSetting('Margin', 7, 0)).toBe(20);
    expect(tolka.getCustomerSetting('Margin', 8, 0)).toBe(100);
    expect(tolka.getCustomerSetting('Other', 7)).toBeUndefined();
  });

  test('a smart KPI of the signed-in user holds before that of all', async () => {
    const { core, tolka } = await startRules({
      bfrdSmartKpi: [
        { SmartKpiID: 22, HHUserID: null, ParamJson: 'all' },
        { SmartKpiID: 22, HHUserID: 5, ParamJson: 'his' },
        { SmartKpiID: 35, HHUserID: 5, ParamJson: 'his' },
      ],
    });
    // The user is switched before each reading. User 6 has no row of his own for 22 and gets the
    // one for all; 35 exists for user 5 alone, so he gets nothing there.
    const of = (user: number, number: number) => {
      core.setSetting('HHUserID', user);
      return tolka.getSmartKpiDetails(number)?.ParamJson;
    };
    expect([of(5, 22), of(6, 22), of(6, 35)]).toEqual(['his', 'all', undefined]);
  });
});

test('the salesman, his user and his money', async () => {
  const app = await startRules({
    bfrdOwner: [
      { OwnerID: 31, OwnerTypeID: 8 },
      { OwnerID: 32, OwnerTypeID: 1 },
    ],
    bfrdHHUser: [{ HHUserID: 5, HHUserName: 'lina' }],
    bfrdCurrency: [{ CurrencyID: 2, CurrencySymbol: 'JOD', CurrencyLastConvRate: 1.5 }],
    bfrdOwnerPrinter: [{ PrinterID: 1 }, { PrinterID: 2 }],
    bfrdSetting: settings({ BaseCurrencyID: 2 }),
    bfrdSystemColor: [{ ColorID: 1, ColorValue: '#117755' }],
    bfrdLineOfBusiness: [{ LOBID: 2, TaxNo: '302' }],
    bfrdOwnerLOBCertificate: [
      { LOBID: 2, CertificateID: 9 },
      { LOBID: 2, CertificateID: 10 },
    ],
  });
  const { core, data, tolka } = app;
  // No owner is chosen yet, so the owner type cannot match, while the colour already comes from
  // the company's row.
  expect([tolka.isOwnerType(tolka.POS), tolka.MainColor]).toEqual([false, '#117755']);
  core.setSetting('ownerId', 31);
  core.setSetting('HHUserID', 5);
  core.setSetting('PrinterID', 2);
  // An empty colour table brings the built-in colour back, and the owner chosen above now counts
  // as type 8.
  await download(app, { bfrdSystemColor: [] });
  expect([tolka.isOwnerType(tolka.POS), tolka.MainColor]).toEqual([true, '#3498DB']);
  await data.transaction(async (tx) => {
    expect(await tolka.getHHUser(tx)).toMatchObject({ HHUserName: 'lina' });
    // `ExchangeRate` is no column of the row above: its 1.5 comes from `CurrencyLastConvRate`.
    expect(await tolka.getBaseCurrencyData(tx)).toMatchObject({ CurrencySymbol: 'JOD', ExchangeRate: 1.5 });
    expect(await tolka.getOwnerPrinter(tx)).toMatchObject({ PrinterID: 2 });
    expect(await tolka.getLOBCompany(tx, 2)).toMatchObject({ TaxNo: '302' });
    expect(await tolka.getLOBCompany(tx, null)).toBeUndefined();
    // Of the line's two certificates the one expected is both the later row and the one with the
    // higher ID.
    expect(await tolka.getOwnerLOBZatca(tx, 2)).toMatchObject({ CertificateID: 10 });
  });
});

// A short code may stand for a fixed colour, as 3 does, while 000 merely gains its #. Text that is
// no colour must not come through, since it could carry further style rules with it, and null must
// not throw.
test.each([
  ['3', '#fbaf5d'],
  ['000', '#000'],
  ['#3cb878', '#3cb878'],
  ['red;background:url(x)', ''],
  [null, ''],
])('colour code %s is %s', async (code, color) => {
  const { tolka } = await startRules();
  expect(tolka.getHexColor(code)).toBe(color);
});

describe('the van', () => {
  const vans = [
    { VanID: 3, IsDefaultVan: 0, VanSpeedMeter: 10 },
    { VanID: 4, IsDefaultVan: 1, VanSpeedMeter: 500 },
  ];
  const reading = (HHActionID: number, van: string, text: string, hour: number) => ({
    HHActionID,
    HHLogCustomCharField1: van,
    HHLogCustomCharField2: text,
    HHLogDate: toTolkaString(new Date(2025, 2, 14, hour)),
  });
  // Only the first row is the right answer for van 4. The second is older, the third belongs to
  // another van although it is later, and the last, later still, is of an action that is no meter
  // reading.
  const logged = [
    reading(34, '4', '640', 17),
    reading(12, '4', '560', 8),
    reading(34, '3', '99', 18),
    reading(13, '4', '7', 19),
  ];

  // The expected pair is the van and its previous reading. Where the log has nothing for the
  // default van, the 500 of its own row is used. A van of -1 means that none is set.
  test.each([
    ['scanned later', 1, vans, logged, ['-1', undefined]],
    ['the default one, with its last logged reading', 2, vans, logged, ['4', '640']],
    ['the default one, never driven', 4, vans, [], ['4', '500']],
    ['left as it is', 3, vans, logged, ['9', undefined]],
    ['none', 2, [], logged, ['-1', undefined]],
  ])('%s', async (_, ReadVanBarcodeMode, bfrdOwnerVan, bfruHHUserLog, expected) => {
    const { core, data, tolka } = await startRules({
      bfrdOwnerVan,
      bfruHHUserLog,
      bfrdSetting: settings({ ReadVanBarcodeMode }),
    });
    // Van 9 is in no table, so finding it afterwards shows that the mode left the setting alone.
    core.setSetting('VanID', 9);
    await data.transaction((tx) => tolka.setVanSetting(tx));
    expect([core.getSetting('VanID'), core.getSetting('PreviousSpeedMeter')]).toEqual(expected);
  });
});

test('the route of the day reaches the device’s settings and the customers', async () => {
  const plan = (RouteID: number, RouteDate: number, CustomerID: number, CustomerSequence: number) => ({
    RouteID,
    RouteDate,
    CustomerID,
    CustomerSequence,
  });
  const customer = (CustomerID: number, InTodayRoute: number) => ({
    CustomerID,
    InTodayRoute,
    CustomerSequence: 9,
    IsVisited: 0,
  });
  const visit = (id: string, date: Date) => ({
    HHActionID: 13,
    HHLogCustomCharField1: id,
    HHLogDate: toTolkaString(date),
  });
  // Customer 1 was planned and visited yesterday only. Customers 2 and 3 are planned today on
  // different routes, and of these only 3 has been visited today.
  const { core, data, tolka } = await startRules({
    bfrdRoute: [plan(70, 20250314, 1, 1), plan(71, 20250315, 2, 1), plan(72, 20250315, 3, 2)],
    bfrdCustomer: [customer(1, 1), customer(2, 0), customer(3, 0)],
    bfruHHUserLog: [visit('1', new Date(2025, 2, 14, 12)), visit('3', today)],
  });
  const customers = await data.transaction(async (tx) => {
    await tolka.updateCustomerRouteAfterSync(tx);
    await tolka.setRoute(tx);
    await tolka.updateUnvisitedCustomers(tx);
    // `today` is 71 whichever customer is asked for, while `customer` is the route that he himself
    // is on today, or 0 if he is on none.
    expect(await tolka.getRoute(tx, 3)).toEqual({ today: 71, customer: 72 });
    expect(await tolka.getRoute(tx, 1)).toEqual({ today: 71, customer: 0 });
    return tx.getData<{ [column: string]: number }, []>({
      text: 'SELECT InTodayRoute, CustomerSequence, IsVisited FROM bfrdCustomer ORDER BY CustomerID',
    });
  });
  // Customer 1 leaves today's route but keeps his old sequence of 9, and yesterday's visit does
  // not mark him as visited. `Object.values` follows the order of the columns in the SELECT.
  expect(customers.map(Object.values)).toEqual([
    [0, 9, 0],
    [1, 1, 0],
    [1, 2, 1],
  ]);
  expect([core.getSetting('TodayRouteID'), core.getSetting('RouteID')]).toEqual(['71', '71']);
});

describe('the device’s date', () => {
  const hour = 3_600_000;
  // Replaces the question to the user: true takes the server's time, undefined is a question left
  // without a yes.
  const answer = (app: App, takesServerTime: boolean | undefined) =>
    vi.spyOn(app.core, 'showConfirmMessage').mockResolvedValue(takesServerTime);

  test('a new day is noticed once', async () => {
    const { core, tolka } = await startRules();
    // The very first check has no earlier day to compare with, so it stores today without
    // reporting a change.
    expect(await tolka.checkChangeDate()).toBe(true);
    expect(core.getSetting('DateIsChanged')).toBeUndefined();
    vi.setSystemTime(today.getTime() + 24 * hour);
    expect(await tolka.checkChangeDate()).toBe(true);
    expect(core.getSetting('DateIsChanged')).toBe('1');
    // Were the day noticed again, the next check would set this back to 1.
    core.setSetting('DateIsChanged', 0); // the end of the day
    await tolka.checkChangeDate();
    expect(core.getSetting('DateIsChanged')).toBe('0');
  });

  test('a clock set back holds taps until it is right again', async () => {
    const app = await startRules();
    const question = answer(app, undefined);
    // This check has to come first: without a remembered time, a clock that goes back could not be
    // noticed.
    await app.tolka.checkChangeDate();
    vi.setSystemTime(today.getTime() - 24 * hour);
    expect(await app.tolka.checkChangeDate()).toBe(false);
    vi.setSystemTime(today.getTime() + hour);
    expect(await app.tolka.checkChangeDate()).toBe(true);
    // The second tap finds the clock right again and passes without a question.
    expect(question).toHaveBeenCalledOnce();
  });

  test('the server’s time lets the tap go on, and the question’s own taps are free', async () => {
    const app = await startRules();
    await app.tolka.checkChangeDate();
    vi.setSystemTime(today.getTime() - 24 * hour);
    const taps: boolean[] = [];
    // A tap made while the question is open has to pass at once. Otherwise it would ask again, and
    // the user could never answer.
    answer(app, true).mockImplementation(async () => {
      taps.push(await app.tolka.checkChangeDate());
      return true;
    });
    const connect = async () => {
      app.core.clock.setServerTime(toTolkaString(today));
      return { ok: true };
    };
    // `DateGuard` takes `sync` from the app at the moment it asks, so this replacement is found
    // even though the app is already running.
    Object.assign(app, { sync: { connect } });
    expect(await app.tolka.checkChangeDate()).toBe(true);
    expect(taps).toEqual([true]);
    // The device's own clock is still a day behind; the right date comes from the server time.
    // Exact equality holds because the faked clock does not move.
    expect(app.core.getDate()).toEqual(today);
  });
});
