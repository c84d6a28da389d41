/** What a day came to, by the counters of the day and the names that people read. */
import type { Text } from '../../base/translations.ts';
import texts from './texts.ts';

type Of<Key extends string> = readonly [key: Key, name: Text, isCount?: true];

/** What was sold stands there in any case, the others when there is something. */
export const sales = [
  ['TodaySales', texts.sold],
  ['TodayReturn', texts.returned],
  ['TodayTotalNetSales', texts.net],
  ['NumberOfSalesTrans', texts.sales, true],
] as const satisfies readonly Of<string>[];

const transfers = [
  ['CashTransferIn', texts.cashIn],
  ['CashTransferOut', texts.cashOut],
  ['StockTransferIn', texts.stockIn],
  ['StockTransferOut', texts.stockOut],
] as const satisfies readonly Of<string>[];

export const figuresOfDay = [...sales, ...transfers] as const;

/** What the company has counted since the last closing. */
export const afterClosing = [
  ['AfterClosingDateSales', texts.sold],
  ['AfterClosingDateReturn', texts.returned],
  ['AfterClosingDateTotalNetSales', texts.net],
  ['AfterClosingDateNumberOfSalesTrans', texts.sales, true],
  ['AfterClosingDateCashTransferIn', texts.cashIn],
  ['AfterClosingDateCashTransferOut', texts.cashOut],
  ['AfterClosingDateStockTransferIn', texts.stockIn],
  ['AfterClosingDateStockTransferOut', texts.stockOut],
] as const satisfies readonly Of<string>[];

export type DayFigures = Partial<Record<(typeof figuresOfDay | typeof afterClosing)[number][0], number>>;
