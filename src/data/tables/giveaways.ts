/**
 * Rewards for the points that technicians collect: cash out of a box of its own, or gifts from the van. A salesman pays them; `core/product/notedPayouts.ts`
 * tells how.
 */
import { dateTime, decimal, int, type Row, table, text } from './table.ts';

/** What has come into the box, as the company knows it; below 0 what was paid since, each payment by its request. */
export const bfrdOwnerFoilCashBox = table('bfrdOwnerFoilCashBox', {
  FoilCashBoxValue: decimal,
  _RequestID: text.null,
});

/** What has come in and, below 0, what was given. */
export const bfrdOwnerFoilItemStockQty = table('bfrdOwnerFoilItemStockQty', {
  ItemID: int,
  ItemStockQty: int,
  /** For which request it was given, where the company does not know it yet. */
  _RequestID: text.null,
});
export type GiveawayStock = Row<typeof bfrdOwnerFoilItemStockQty>;

const payout = {
  VouSerial: int,
  VouNumber: text,
  VouType: int,
  VouDate: dateTime,
  Notes: text.null,
  ReferenceNumber: text.null,
  ReferenceDate: dateTime.null,
  /** Names the request at the loyalty service. */
  RequestID: text,
  /** The technician, as that service names him. */
  ReferenceUserID: text,
  HHUserID: int,
};

/** Cash that a technician has got, below 0. */
export const bfruOwnerFoilCashBox = table(
  'bfruOwnerFoilCashBox',
  {
    CashierID: int.null,
    CashBoxOfficeID: int.null,
    ...payout,
    FoilCashBoxValue: decimal,
    CurrencyID: int,
    ReferenceCustomerID: int,
  },
  ['VouType', 'VouNumber'],
);
export type CashPayout = Row<typeof bfruOwnerFoilCashBox>;

/** Gifts that he has got. */
export const bfruOwnerFoilStockHeader = table('bfruOwnerFoilStockHeader', payout, ['VouType', 'VouNumber']);
export type GiftPayout = Row<typeof bfruOwnerFoilStockHeader>;

export const bfruOwnerFoilStockDetail = table(
  'bfruOwnerFoilStockDetail',
  { ItemID: int, VouNumber: text, VouType: int, VouDate: dateTime, ItemStockQty: int },
  ['VouType', 'VouNumber', 'ItemID'],
  { document: ['VouType', 'VouNumber'] },
);
export type GiftPayoutLine = Row<typeof bfruOwnerFoilStockDetail>;
