/** What was sold this month and has come back stands in the month's sales of the next download, with the documents that it counts. */
import { toDateTolkaString } from '../../src/base/dates.ts';
import type { Item } from '../../src/data/tables/items.ts';
import { bfrdMonthSales, bfrdMonthVoucher, type MonthSales } from '../../src/data/tables/salesTargets.ts';
import { tableOf } from '../data.ts';
import { GIFT_ORDER } from '../demo/deliveries.ts';
import { DISCOUNT_NOTE, effect } from '../effect.ts';
import { CANCELLED, type Uploaded } from '../records.ts';

/**
 * Picks the uploaded invoices and returns of the current month, lists each as a counted voucher
 * and writes one sales row for each of its lines. KINDS pairs the start of the document's column
 * names with that of the target columns, so one loop serves both directions.
 */
const FREE_INVOICE = 9;
const KINDS = [
  ['Invoice', 'Sales'],
  ['Return', 'Return'],
] as const;

export default effect((data, { now, uploaded }) => {
  // The first six characters serve both as the prefix that fiscal dates must have and, as a
  // number, as SalesMonth.
  const month = toDateTolkaString(now).slice(0, 6);
  const SalesMonth = Number(month);
  const items = new Map(tableOf<Item>(data, 'bfrdItem').map((item) => [item.ItemID, item]));
  // Gift orders, free invoices and discount notes are left out, as are cancelled documents.
  const counts = (start: 'Invoice' | 'Return', document: Uploaded): boolean =>
    String(document[`${start}FiscDate`]).startsWith(month) &&
    document[`${start}StatusID`] !== CANCELLED &&
    document.OrderType !== GIFT_ORDER &&
    ![FREE_INVOICE, DISCOUNT_NOTE].includes(Number(document[`${start}Type`]));
  for (const [start, column] of KINDS) {
    const lines = uploaded(`bfru${start}Detail`);
    for (const document of uploaded(`bfru${start}Header`).filter((one) => counts(start, one))) {
      const [VouTypeID, VouNumber] = [Number(document[`${start}Type`]), String(document[`${start}Number`])];
      tableOf(data, bfrdMonthVoucher.name).push({ SalesMonth, VouTypeID, VouNumber });
      const isOf = (line: Uploaded) =>
        line[`${start}Type`] === VouTypeID && line[`${start}Number`] === VouNumber;
      for (const line of lines.filter(isOf)) {
        // Items sold by weight are counted by their CW quantity; an unknown item falls back to the
        // plain one.
        const isByWeight = items.get(Number(line.ItemID))?.IsCWItem === 1;
        const none = { SalesQty: 0, SalesValue: 0, SalesTaxValue: 0, ReturnQty: 0, ReturnValue: 0 };
        // The zeros must come before the computed columns, which overwrite three of them: a
        // returned line fills the Return columns and leaves the Sales ones at 0.
        tableOf<MonthSales>(data, bfrdMonthSales.name).push({
          SalesMonth,
          CustomerID: Number(document.CustomerID),
          ItemID: Number(line.ItemID),
          ...none,
          ReturnTaxValue: 0,
          [`${column}Qty`]: Number(line[`${start}Item${isByWeight ? 'CW' : ''}Qty`]),
          [`${column}Value`]: Number(line[`${start}ItemTotalVal`]),
          [`${column}TaxValue`]: Number(line[`${start}ItemTaxVal`]),
        });
      }
    }
  }
});
