/** What the company decides for everyone: settings, days off, currencies and colours. */
import { dateTime, decimal, index, inLanguages, int, type Row, table, text } from './table.ts';

export const bfrdSetting = table('bfrdSetting', { SettingCode: text, Value: text, ValueType: text });
export type Setting = Row<typeof bfrdSetting>;

/** Values that hold for one customer in place of the company's. */
export const bfrdCustomerSetting = table('bfrdCustomerSetting', {
  SettingCode: text,
  CustomerID: int,
  Value: text,
  ValueType: text,
});
export type CustomerSetting = Row<typeof bfrdCustomerSetting>;

export const bfrdHoliday = table('bfrdHoliday', { HolidayDate: dateTime, ...inLanguages('HolidayDesc') });
export type Holiday = Row<typeof bfrdHoliday>;

export const bfrdCurrency = table('bfrdCurrency', {
  CurrencyID: int,
  ...inLanguages('CurrencyName'),
  CurrencySymbol: text,
  CurrencyNumber: text.null,
  /** How much of it makes one of the company's own. */
  CurrencyLastConvRate: decimal,
  /** How far the salesman may move the rate. */
  MaximumAllowedIncrease: decimal.null,
  MaximumAllowedDecrease: decimal.null,
});
export type Currency = Row<typeof bfrdCurrency>;

/** The first colour is the app's main colour. */
export const bfrdSystemColor = table('bfrdSystemColor', { ColorID: int, ColorValue: text });
export type SystemColor = Row<typeof bfrdSystemColor>;

export const indexes = [index(bfrdSetting, 'SettingCode')];
