/** Two earlier invoices of each customer, of a few items each. */
import {
  bfrdInvoiceBatchDetailHistory,
  bfrdInvoiceDetailHistory,
  bfrdInvoiceHistory,
  bfrdInvoiceSerialDetailHistory,
  bfrdOutstandingInvoiceDetail,
  type OutstandingLine,
} from '../../src/data/tables/earlierInvoices.ts';
import { rows, withColumns } from '../data.ts';
import { items } from './catalogue.ts';
import { everyCustomer } from './customers.ts';
import type { Days } from './days.ts';
import { demo } from './demo.ts';
import { owners } from './owners.ts';

/**
 * Makes the invoice history by arithmetic instead of from a written list, so the same day and
 * catalogue give the same invoices each time. For each customer earlierInvoices builds two headers
 * with their lines, choosing items and quantities from the positions of customer, visit and line.
 * The default export spreads these over the history tables, joins line and header for the
 * outstanding ones, and adds batch rows where an item is kept in batches.
 */
const LINES = 4;
const TAX = 0.15;
const CASH = 4;
/**
 * Spread before the line and the header in the outstanding rows, so it only fills columns that
 * neither of them has.
 */
const NOTHING_BACK = { ReturnItemQty: 0, ReturnItemBonusCustomQty: 0, ReturnItemBonusProQty: 0 };
const NO_OTHER_TAXES = {
  InvoiceItemTaxExciseItemVal: 0,
  InvoiceItemTaxExciseBonusVal: 0,
  InvoiceItemTaxBonusVal: 0,
  InvoiceItemStampVal: 0,
};
const money = (value: number) => Math.round(value * 100) / 100;

/** Those that are counted in pieces, and were paid for. */
const sold = items.filter(({ free, grams, serials, coupons }) => !(free || grams || serials || coupons));

export const earlierInvoices = (days: Days) =>
  everyCustomer.flatMap((CustomerID, customer) =>
    [4, 18].map((age, visit) => {
      // Two numbers are set aside for each customer, so none is used twice: the customer at
      // position 3 has 70006 and 70007, printed as INV04006 and INV04007. The lower one is the
      // newer, from 4 days ago; the other is 18 days old.
      const InvoiceID = 70_000 + 2 * customer + visit;
      const lines = Array.from({ length: LINES }, (_, line) => {
        const item = sold[(customer * 7 + visit * 3 + line * 11) % sold.length]!;
        const InvoiceItemQty = 12 * (line + 1);
        // Rounded before the tax is taken from it, and the tax is rounded too, so the line total
        // is the sum of the two amounts that the line shows.
        const InvoiceItemQtyPriceVal = money(item.price * InvoiceItemQty);
        const InvoiceItemTaxVal = money(InvoiceItemQtyPriceVal * TAX);
        return {
          InvoiceID,
          ItemID: item.ItemID,
          ItemNumber: String(item.ItemID),
          ItemBatch: '0',
          IsNetPrice: 1,
          InvoiceItemQty,
          InvoiceItemCWQty: 0,
          InvoiceItemBonusCustomQty: 0,
          InvoiceItemBonusProQty: 0,
          InvoiceItemBonusTotalQty: 0,
          InvoiceItemPrice: item.price,
          InvoiceItemQtyPriceVal,
          InvoiceCashDiscountVal: 0,
          InvoiceItemDiscountVal: 0,
          InvoiceItemPromotionDiscountVal: 0,
          InvoiceItemLoyaltyDiscountVal: 0,
          InvoiceDiscountVal: 0,
          InvoiceItemTotalDiscountVal: 0,
          InvoiceItemTaxPer: TAX,
          InvoiceItemTaxVal,
          InvoiceItemTotalVal: money(InvoiceItemQtyPriceVal + InvoiceItemTaxVal),
          ...NO_OTHER_TAXES,
        };
      });
      // The total adds up line totals that are already rounded, so the header agrees with its
      // lines to the cent.
      const header = {
        InvoiceID,
        InvoiceType: CASH,
        InvoiceNumber: `INV0${4_000 + 2 * customer + visit}`,
        InvoiceDate: days.at(-age, 10),
        CustomerID,
        InvoiceTotalVal: money(lines.reduce((sum, line) => sum + line.InvoiceItemTotalVal, 0)),
        LiableOwnerID: owners.salesman.OwnerID,
        IsNetPrice: 1,
      };
      return { header, lines };
    }),
  );

export default demo(({ days }) => {
  const invoices = earlierInvoices(days);
  const lines = invoices.flatMap((invoice) => invoice.lines);
  // A set of item numbers, because a line knows its ItemID but not whether the item has batches.
  // Lines outside it get no batch row; the others put their whole quantity in one batch.
  const inBatches = new Set(items.filter(({ batches }) => batches).map(({ ItemID }) => ItemID));
  return [
    rows(
      bfrdInvoiceHistory,
      invoices.map(({ header }) => header),
    ),
    rows(bfrdInvoiceDetailHistory, lines),
    rows(bfrdInvoiceSerialDetailHistory, []),
    rows(
      bfrdOutstandingInvoiceDetail,
      invoices.flatMap(({ header, lines: sold }) =>
        sold.map((line) =>
          withColumns<OutstandingLine>(bfrdOutstandingInvoiceDetail, { ...NOTHING_BACK, ...line, ...header }),
        ),
      ),
    ),
    rows(
      bfrdInvoiceBatchDetailHistory,
      lines
        .filter(({ ItemID }) => inBatches.has(ItemID))
        .map(({ InvoiceID, ItemID, InvoiceItemQty }) => ({
          InvoiceID,
          ItemID,
          BatchID: ItemID * 10,
          InvoiceItemQty,
          InvoiceItemBatchQty: InvoiceItemQty,
          InvoiceItemProQty: 0,
          InvoiceItemBonusCustomQty: 0,
        })),
    ),
  ];
});
