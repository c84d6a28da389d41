import { render } from 'lit';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { toTolkaString } from '../../base/dates.ts';
import { asMoney, sql } from '../../data/sql.ts';
import { settings, startRules } from '../product/testRules.ts';
import { MinIntValue, type UnitItem } from './units.ts';

const now = new Date(2025, 2, 15, 10, 30);

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now }));
afterEach(() => void vi.useRealTimers());

const withSettings = (values: Record<string, string | number>) =>
  startRules({ bfrdSetting: settings(values) });

test.each([
  [{}, 1234.5, '1,234.500', '1,234.500000'],
  [{ MoneyRound: 2, FloatRound: 4 }, 1.005, '1.01', '1.005000'],
  [{ MoneyRound: 0, FloatRound: 8 }, -2.5, '-3', '-2.50000000'],
  [{ MoneyRound: 'x' }, 1, '1.000', '1.000000'],
])('numbers under %j', async (values, amount, money, float) => {
  const { utils } = await withSettings(values);
  expect([utils.toMoneyStr(amount), utils.toFloatFormat(amount)]).toEqual([money, float]);
  expect(utils.toMoney(amount)).toBe(Number(money.replace(',', '')));
});

test.each([0, 2, 3])('with %i decimals queries round as the app does', async (MoneyRound) => {
  const { data, utils } = await withSettings({ MoneyRound });
  const coin = 10 ** -MoneyRound;
  const parts = [0, 0.4, 0.499, 0.5, 0.501, 1];
  const amounts = [0, 1, 69, 1234, 9_999_999].flatMap((whole) =>
    parts.flatMap((part) => [whole + part * coin, -whole - part * coin * 0.8]),
  );
  const rounded = await data.transaction((tx) => tx.getData(ROUNDED, JSON.stringify(amounts)));
  expect(rounded.map(({ money }) => money)).toEqual(amounts.map((amount) => utils.toMoney(amount) + 0));
});
const ROUNDED = sql<
  { money: number },
  [amounts: string]
>`SELECT ${asMoney('value')} AS money FROM json_each(?)`;

test('in views a number is one piece that reads from left to right, money with its currency', async () => {
  const { core, utils } = await withSettings({ MoneyRound: 2 });
  core.setSetting('CurrencySymbol', 'SAR');
  const item = { NumberOfUnits: 2, ItemPackSize12: 12 };
  const place = document.createElement('p');
  render([utils.money(-1234.5), ' ', utils.toMoneyStyle(7), ' ', utils.quantity(item, -30)], place);
  expect(place.textContent).toBe('-1,234.50 SAR 7.00 -2/6');
  expect([...place.children].map(({ className }) => className)).toEqual(['num', 'num', 'num']);
  core.locale.LangCode = 'fr';
  expect([utils.moneyText(1234.5), utils.toMoneyStr(1234.5)]).toEqual(['1\u202f234,50', '1,234.50']);
});

test('amounts in words name the currency of the company', async () => {
  const { utils } = await withSettings({ MoneyText: 2 });
  expect(utils.getMoneyText(1.05, 'en')).toBe('One S.R and Five S.H ');
});

test('rates are read as percent', async () => {
  const { utils } = await withSettings({ MoneyRound: 2 });
  expect([utils.toPercentStr(0.07), utils.toPercentStr(1 / 3)]).toEqual(['7%', '33.33%']);
});

describe('quantities', () => {
  const item: UnitItem = {
    NumberOfUnits: 2,
    ItemUnitID1: 1,
    ItemUnitID2: 2,
    ItemPackSize12: 12,
    DefaultSalesUnit: 2,
    DefaultReturnUnit: 1,
  };

  test('unit by unit, with the names of the units', async () => {
    const { core, utils } = await startRules({
      bfrdItemUnit: [
        { ItemUnitID: 1, ItemUnitDescLan1: 'Piece', ItemUnitDescLan2: 'حبة', ItemUnitShort: 'pc' },
        { ItemUnitID: 3, ItemUnitDescLan1: 'Carton', ItemUnitDescLan2: 'كرتون', ItemUnitShort: 'ct' },
      ],
    });
    const item = { NumberOfUnits: 2, ItemUnitID1: 1, ItemUnitID2: 3, ItemPackSize12: 12 };
    expect(utils.splitUnits(item, 30)).toEqual([
      { ItemUnitID: 1, name: 'Piece', short: 'pc', pack: 1, count: 6 },
      { ItemUnitID: 3, name: 'Carton', short: 'ct', pack: 12, count: 2 },
    ]);
    core.locale.LangCode = 'ar';
    expect(utils.splitUnits(item).map(({ short }) => short)).toEqual(['حبة', 'كرتون']);
  });

  test('in words', async () => {
    const { utils } = await withSettings({ UnitSeparator: '-' });
    expect([30, 0, null, MinIntValue].map((quantity) => utils.toUnitQty(item, quantity))).toEqual([
      '2-6',
      '0-0',
      '-',
      'Unlimited',
    ]);
    expect(utils.toUnitQuantity({ ...item, SoldQty: 13 }, 'SoldQty')).toBe('1-1');
    expect(utils.toItemUnitQtyString([0, -2, 0, 0])).toBe('-2-0');
  });

  test.each([
    [0, 'Sell', 30, true, 30, 30],
    [1, 'Sell', 30, false, 24, 36],
    [2, 'Sell', 24, true, 24, 24],
    [1, 'Return', 30, true, 30, 30],
    [1, 'Load', 30, true, 30, 30],
    [1, undefined, 30, true, 30, 30],
    [0, 'Sell', 1.5, false, 1, 2],
  ] as const)('policy %i, %s %d', async (EnforceMinUnitPolicy, kind, quantity, allowed, down, up) => {
    const { utils } = await withSettings({ EnforceMinUnitPolicy });
    expect(utils.checkEnforceMinUnitPolicy(item, quantity, kind)).toBe(allowed);
    expect(utils.getEnforceMinUnitPolicy(item, quantity, kind, true)).toBe(down);
    expect(utils.getEnforceMinUnitPolicy(item, quantity, kind, false)).toBe(up);
  });
});

test.each([
  ['en', '1.4M', '128.4K'],
  ['ar', '1.4 مليون', '128.4 ألف'],
  ['fr', '1,4 M', '128,4 k'],
] as const)('large numbers are short in %s', async (language, million, thousand) => {
  const { core, utils } = await startRules();
  core.locale.LangCode = language;
  const short = [1_440_000, 128_400].map((value) => utils.shortNumberText(value, 1).replace(/\s/g, ' '));
  expect(short).toEqual([million, thousand]);
});

test('work after midnight belongs to the working day that is still open', async () => {
  const { tolka, utils } = await startRules();
  const opened = new Date(2025, 2, 14, 8);
  expect(utils.toFiscDate(now)).toEqual(new Date(2025, 2, 15));
  tolka.workingDay = { WorkingDayDate: toTolkaString(opened), WorkingDayOpenDate: toTolkaString(opened) };
  expect(utils.toFiscDate(now)).toEqual(new Date(2025, 2, 14));
  expect(utils.toFiscDate(new Date(2025, 2, 13, 9))).toEqual(new Date(2025, 2, 13));
  expect(utils.toFiscDate(new Date(2025, 2, 20))).toEqual(new Date(2025, 2, 20));
});

test('how old the data of a label is, in the user’s language', async () => {
  const { core, utils } = await startRules();
  const yesterday = toTolkaString(new Date(2025, 2, 14, 20, 5));
  expect(utils.getTimeStamp('')).toBe('Please refresh');
  expect(utils.getTimeStamp(yesterday)).toMatch(/^Yesterday 8:05\sPM$/);
  expect(utils.getTimeStamp('20240315103000000')).toBe('15/03/2024');
  expect(utils.RefreshOldDate(toTolkaString(now))).toEqual({ text: '', age: 1 });
  core.locale.LangCode = 'fr';
  expect(utils.getTimeStamp(yesterday)).toBe('Hier 20:05');
  expect(utils.RefreshOldDate(yesterday)).toEqual({ text: '20:05', age: 3 });
  core.locale.LangCode = 'ar';
  expect(utils.toLocalizationString(yesterday)).toMatch(/^14\/03\/2025 8:05\sم$/);
  expect(utils.getMonthDescriptionTranslations('Lan2', 0)).toBe('يناير');
});
