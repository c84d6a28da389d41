/**
 * What a customer has bought before, as the company knows it. It is asked where the device does not know enough: what he bought
 * long ago, or from a colleague.
 */
import { sumOf } from '../../../base/arrays.ts';
import { type ReturnedGoods, readWaitingGoods } from '../../../core/product/returnedBefore.ts';
import { exact } from '../../../core/utils/numbers.ts';
import { asRows } from '../../../data/sync/asRows.ts';
import { bit, dateTime, decimal, int, type Row, type Table, text } from '../../../data/tables/table.ts';
import { newestFirst, readOwnSales, type SoldBefore, salesLeft } from '../../model/returns/readSoldBefore.ts';
import { invoiceKeyOf } from '../../model/returns/soldBefore.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';

const sales = {
  columns: {
    ItemID: int,
    InvoiceID: int,
    InvoiceType: int,
    InvoiceNumber: text,
    InvoiceDate: dateTime,
    ItemQty: int,
    /** Else its price is spread over free goods, and has its discounts in it. */
    isNetPrice: bit,
    ItemPriceDistributed: decimal,
    /** What was paid for this quantity, and its taxes. */
    ItemQtyPriceVal: decimal,
    ItemDiscountVal: decimal,
    CashDiscountVal: decimal,
    ItemTaxExciseVal: decimal,
    ItemTaxPer: decimal,
    ItemTaxVal: decimal,
    ItemTotalVal: decimal,
  },
};
type SaleRow = Row<Table<(typeof sales)['columns']>>;

/** Asks for all that the customer may still return. */
export const getAvailableItemForReturn = async (screen: VoucherScreen): Promise<boolean> =>
  ask(screen, 'GetAvailableItemForReturn', {}, await waitingReturns(screen));

/** Asks for the sales that the goods on the voucher come from. */
export async function getReturnFromMultiInvoiceOnline(screen: VoucherScreen): Promise<boolean> {
  const { filled, header } = screen.voucher;
  const waiting = await waitingReturns(screen);
  const isBack = (item: number) => sumOf(waiting, (row) => (row.ItemID === item ? row.ReturnItemQty : 0));
  const returnItems = filled
    .filter(({ ReturnItemQty }) => ReturnItemQty > 0)
    .map(({ ItemID, ReturnItemQty }) => ({ ItemID, ItemQty: ReturnItemQty + isBack(ItemID) }));
  const fields = { returnItems: JSON.stringify(returnItems), lineOfBusinessID: header.LOBID ?? -1 };
  return ask(screen, 'GetMultiInvoiceItemForReturn', fields, waiting);
}

/** Goods that have come back, of which the company has not heard yet. */
const waitingReturns = ({ data, voucher }: VoucherScreen): Promise<ReturnedGoods[]> =>
  data.transaction((tx) => readWaitingGoods(tx, voucher.terms.CustomerID, voucher.kind.isReturnRequest));

async function ask(
  { app, core, data, sync, voucher }: VoucherScreen,
  operation: string,
  fields: Record<string, string | number>,
  waiting: readonly ReturnedGoods[],
): Promise<boolean> {
  const customerId = voucher.terms.CustomerID;
  const asked = await core.busy('Loading', () =>
    sync.request<{ data: unknown[] }>(
      operation,
      { customerId, ...fields },
      { standard: ['hhVersion', 'dbVersion', 'companyId', 'ownerId'] },
    ),
  );
  if (!asked.ok) return false;
  const found = asRows(sales, asked.reply.data, [
    'ItemID',
    'InvoiceID',
    'InvoiceNumber',
    'ItemQty',
    'ItemTotalVal',
  ]);
  const told = new Set(found.map(invoiceKeyOf));
  const own = await data.transaction((tx) => readOwnSales(app, tx, customerId, 0));
  const others = own.filter((sale) => !told.has(invoiceKeyOf(sale)));
  voucher.refer(newestFirst([...salesLeft(app, found.map(lineOf), waiting), ...others]));
  return true;
}

/** A sale as a line of its invoice. What is missing between its values is what promotions took off, or the customer's points. */
function lineOf(row: SaleRow): SoldBefore {
  const { ItemID, InvoiceID, InvoiceType, InvoiceNumber, InvoiceDate, ItemQty } = row;
  const discounts = row.ItemDiscountVal + row.CashDiscountVal;
  const net = row.ItemTotalVal - row.ItemTaxVal;
  const promoted = exact(row.ItemQtyPriceVal + row.ItemTaxExciseVal - discounts - net);
  return {
    ItemID,
    InvoiceID,
    InvoiceType,
    InvoiceNumber,
    InvoiceDate,
    ItemNumber: '',
    ItemBatch: '',
    IsNetPrice: row.isNetPrice,
    InvoiceItemQty: ItemQty,
    InvoiceItemCWQty: 0,
    InvoiceItemBonusCustomQty: 0,
    InvoiceItemBonusProQty: 0,
    InvoiceItemBonusTotalQty: 0,
    InvoiceItemPrice: ItemQty > 0 ? row.ItemQtyPriceVal / ItemQty : 0,
    InvoicePriceDistributed: row.ItemPriceDistributed,
    InvoiceItemQtyPriceVal: row.ItemQtyPriceVal,
    InvoiceCashDiscountVal: row.CashDiscountVal,
    InvoiceItemDiscountVal: row.ItemDiscountVal,
    InvoiceItemPromotionDiscountVal: Math.max(0, promoted),
    InvoiceItemLoyaltyDiscountVal: 0,
    InvoiceDiscountVal: 0,
    InvoiceItemTotalDiscountVal: discounts + Math.max(0, promoted),
    InvoiceItemTaxPer: row.ItemTaxPer,
    InvoiceItemTaxVal: row.ItemTaxVal,
    InvoiceItemTotalVal: row.ItemTotalVal,
    InvoiceItemTaxExciseItemVal: row.ItemTaxExciseVal,
    InvoiceItemTaxExciseBonusVal: 0,
    InvoiceItemTaxBonusVal: 0,
    InvoiceItemStampVal: 0,
  };
}
