/*
 * Checks which objection a salesman meets first when he starts a journey. Each case describes a
 * day by settings, table rows and device values; an app is built from them, the facts are read
 * once, and both lists of checks run in order until one objects. Several cases start from one day
 * on which much is undone and mend it step by step, which pins the order of the checks. The clock
 * stands still at 8:00, and the dates and working times in the cases count from there.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { settings, startRules } from '../../core/product/testRules.ts';
import { basicChecks, readStartFacts, startChecks } from './startChecks.ts';

/** A Monday, 8:00. */
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 2, 8, 0) }));
afterEach(() => void vi.useRealTimers());

interface Day {
  settings?: Record<string, string | number>;
  rows?: Record<string, object[]>;
  device?: Record<string, string | number>;
}

/** The first demand that is not met, as the salesman hears it. */
async function refusalOn({ settings: rules = {}, rows = {}, device = {} }: Day) {
  // `rows` is spread last, so a `bfrdSetting` given there replaces the one made from `settings`.
  // The test of working times therefore puts its switch into the same list.
  const app = await startRules({ bfrdSetting: settings(rules), ...rows });
  // The defaults satisfy `hasVan` and make user 1 the owner of the log rows below; a case may
  // override either.
  for (const [key, value] of Object.entries({ VanID: 7, HHUserID: 1, ...device }))
    app.core.setSetting(key, value);
  Object.assign(app, {
    device: { batteryStatus: { level: 30 }, lastPosition: { latitude: 24.5, longitude: 46.8 } },
  });
  // Must follow the settings above: the facts count the journeys of the `HHUserID` set there.
  const facts = await readStartFacts(app);
  // The facts contain `app`, which is all the basic checks need, so one object serves both lists.
  for (const check of [...basicChecks, ...startChecks]) {
    const refusal = await check(facts);
    if (refusal) return refusal;
  }
  return undefined;
}

/**
 * Adds up to 200 + 50 + 100 = 350, so a limit of 349 refuses and 350 does not.
 */
const cash = {
  bfrdRemainingCashSettlement: [
    { CurrencyID: 1, TotalCashValue: 200, TotalChecksValue: 50 },
    { CurrencyID: 2, TotalCashValue: 100, TotalChecksValue: 0 },
  ],
};
/**
 * Leaves 10 - 5 - 2 = 3 unpaid; a new payment of 5 settles it. The invoice is two days old, so it
 * is not yet due where 3 days are allowed.
 */
const debt = {
  InvoiceType: 4,
  InvoiceNumber: '1',
  InvoiceDate: '20260228103000000',
  InvoiceTotalVal: 10,
  InvoicePaidVal: 5,
  NewPaymentVal: 2,
};
const journey = { HHUserID: 1, HHActionID: 11, HHLogDate: '20260302070000000' };
/**
 * The longitude equals the device's, so only latitude counts: 24.501 is about 111 m away, 24.51
 * about 1.1 km, against a margin of 300.
 */
const branch = (BranchLatitude: number | null) => ({
  bfrdCompany: [{ BranchLatitude, BranchLongitude: 46.8 }],
});

/**
 * Breaks six demands at once, among them 5 pieces held where 6 are required, and a battery at 30
 * where 40 is the least.
 */
const worst: Day = {
  settings: {
    JourneyLOMode: 2,
    LoadScreenMode: 2,
    CheckItemMinQty: 1,
    InCompanyRestrictionsForOverdueUnpaidPayments: 2,
    MinBatteryLevel: 40,
  },
  rows: {
    bfrdStockIOHeader: [{ StockIONumber: '1', StockIOStatusID: 'N' }],
    bfrdLoadRequestHeader: [{ LoadRequestType: 70, LoadRequestNumber: '1', LoadRequestStatusID: 'N' }],
    bfruSRHeader: [{ SRType: 78, SRNumber: '1', SRStatus: 'N' }],
    bfrdItem: [{ ItemID: 1, EnforceMinQty: 1, MinQty: 6 }],
    bfrdOwnerItemQty: [{ ItemID: 1, ItemStatusID: 0, ItemBatch: '', OwnerItemQty: 5 }],
    bfrdInvoiceAging: [debt],
  },
};
/**
 * Drops whole tables but keeps the settings, so the demands stay in force and the next unmet one
 * speaks.
 */
const without = (...tables: string[]): Day => ({
  ...worst,
  rows: Object.fromEntries(Object.entries(worst.rows!).filter(([table]) => !tables.includes(table))),
});

test.each<[string, Day, string | undefined]>([
  ['nothing is demanded', { rows: { ...worst.rows, ...cash } }, undefined],
  ['there is no van', { device: { VanID: -1 } }, 'InvalidOwnerVan'],

  ['all is undone: what a tap can mend comes first', worst, 'unloadRequestsNotSent'],
  [
    'what a colleague has asked for on this device is his matter',
    {
      settings: { JourneyLOMode: 2 },
      rows: { bfruSRHeader: [{ SRType: 78, SRNumber: '1', SRStatus: 'N', _OwnerID: 999 }] },
    },
    undefined,
  ],
  ['then the warehouse', without('bfruSRHeader'), 'loadRequestsNotAnswered'],
  ['then the loading', without('bfruSRHeader', 'bfrdLoadRequestHeader'), 'stockVouchersNotConfirmed'],
  [
    'then the stock',
    without('bfruSRHeader', 'bfrdLoadRequestHeader', 'bfrdStockIOHeader'),
    'itemsBelowMinimum',
  ],
  ['then the money', { ...worst, rows: { bfrdInvoiceAging: [debt] } }, 'unpaidInvoicesOverdue'],
  [
    'then the battery, where the money has come',
    { ...worst, rows: { bfrdInvoiceAging: [{ ...debt, NewPaymentVal: 5 }] } },
    'batteryTooLow',
  ],

  [
    'unpaid invoices are not due yet',
    {
      ...worst,
      settings: {
        ...worst.settings,
        JourneyLOMode: 1,
        CheckItemMinQty: 0,
        MinBatteryLevel: 30,
        UnpaidPaymentsDueDays: 3,
      },
    },
    undefined,
  ],
  [
    'cash of all currencies is over the limit',
    { settings: { SalesmanMaxCompanyCashVal: 349 }, rows: cash },
    'tooMuchCash',
  ],
  ['cash is just at the limit', { settings: { SalesmanMaxCompanyCashVal: 350 }, rows: cash }, undefined],

  [
    'he is at the branch',
    { settings: { StartJourneyGPSMode: 2, GpsErrorMargin: 300 }, rows: branch(24.501) },
    undefined,
  ],
  [
    'he is elsewhere',
    { settings: { StartJourneyGPSMode: 2, GpsErrorMargin: 300 }, rows: branch(24.51) },
    'notAtBranch',
  ],
  [
    'nobody noted where the branch is',
    { settings: { StartJourneyGPSMode: 2, GpsErrorMargin: 300 }, rows: branch(null) },
    'notAtBranch',
  ],

  [
    'he had a journey today',
    { settings: { StartJourneyMode: 1 }, rows: { bfruHHUserLog: [journey] } },
    'journeyDoneToday',
  ],
  [
    'he only came back to fill up',
    { settings: { StartJourneyMode: 1 }, rows: { bfruHHUserLog: [journey] }, device: { IsReplenishment: 1 } },
    undefined,
  ],
  [
    'it was yesterday, or another',
    {
      settings: { StartJourneyMode: 1 },
      rows: {
        bfruHHUserLog: [
          { ...journey, HHLogDate: '20260301235959000' },
          { ...journey, HHUserID: 2 },
        ],
      },
    },
    undefined,
  ],
])('when %s', async (_, day, message) => {
  expect((await refusalOn(day))?.message).toBe(message);
});

// At 8:00, second 28,800, a start at 08:01 is 60 seconds too late. From 20:00 to 09:00 the time
// runs past midnight, and being before the end is enough; an end at 07:59 is second 28,740,
// already over.
test.each([
  ['07:00', '15:00', undefined],
  ['08:01', '15:00', 'outOfWorkingTime'],
  ['20:00', '09:00', undefined],
  ['20:00', '07:59', 'outOfWorkingTime'],
])('a working time from %s to %s', async (start, end, message) => {
  const time = (SettingCode: string, at: string) => ({
    SettingCode,
    Value: `1900-01-01T${at}:00`,
    ValueType: 'time',
  });
  const bfrdSetting = [
    ...settings({ DisableStartEndJOutOfWorkTime: 1 }),
    time('StartWorkingTime', start),
    time('EndWorkingTime', end),
  ];
  const refusal = await refusalOn({ rows: { bfrdSetting } });
  expect(refusal?.message).toBe(message);
  // The limits must come back as they were given, after their way through seconds and `timeOfDay`.
  if (refusal) expect(refusal.params).toEqual([start, end]);
});
