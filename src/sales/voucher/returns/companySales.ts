/**
 * What a customer has bought before, as the company knows it. It is asked where the device does not know enough: what he bought long
 * ago, or from a colleague.
 */
import { sumOf } from '../../../base/sumOf.ts';
import { exact } from '../../../core/utils/numbers.ts';
import { asRows } from '../../../data/sync/asRows.ts';
import { bit, dateTime, decimal, int, type Row, type Table, text } from '../../../data/tables/table.ts';
import type { EarlierSale } from '../../model/returns/earlierSales.ts';
import { salesLeft } from '../../model/returns/readEarlierSales.ts';
import { type ReturnedGoods, readWaitingGoods } from '../../model/returns/returnedBefore.ts';
import type { InvoiceController } from '../InvoiceController.ts';

const sales = {
  columns: {
    ...{
      ItemID: int,
      InvoiceID: int,
      InvoiceType: int,
      InvoiceNumber: text,
      InvoiceDate: dateTime,
      ItemQty: int,
    },
    /** Else its price is spread over free goods, and has its discounts in it. */
    isNetPrice: bit,
    ...{ ItemPrice: decimal, ItemPriceDistributed: decimal, ItemQtyPriceVal: decimal },
    ...{ ItemDiscountPer: decimal, CashDiscountVal: decimal, ItemTaxPer: decimal },
  },
};
type SaleRow = Row<Table<(typeof sales)['columns']>>;

/** All that he may still return. */
export const getAvailableItemForReturn = async (screen: InvoiceController): Promise<boolean> =>
  ask(screen, 'GetAvailableItemForReturn', {}, await waitingReturns(screen));

/** The sales that these returned goods come from. */
export async function getReturnFromMultiInvoiceOnline(screen: InvoiceController): Promise<boolean> {
  const { filled, header } = screen.voucher;
  const waiting = await waitingReturns(screen);
  const isBack = (item: number) => sumOf(waiting, (row) => (row.ItemID === item ? row.ReturnItemQty : 0));
  const returnItems = filled
    .filter(({ ReturnItemQty }) => ReturnItemQty > 0)
    .map(({ ItemID, ReturnItemQty }) => ({ ItemID, ItemQty: ReturnItemQty + isBack(ItemID) }));
  const fields = { returnItems: JSON.stringify(returnItems), lineOfBusinessID: header.LOBID ?? -1 };
  return ask(screen, 'GetMultiInvoiceItemForReturn', fields, waiting);
}

/** What has come back and the company has not heard of. */
const waitingReturns = ({ data, voucher }: InvoiceController): Promise<ReturnedGoods[]> =>
  data.transaction((tx) => readWaitingGoods(tx, voucher.terms.CustomerID));

async function ask(
  { core, sync, voucher }: InvoiceController,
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
  const found = asRows(sales, asked.reply.data, ['ItemID', 'InvoiceID', 'InvoiceNumber', 'ItemQty']);
  voucher.refer(salesLeft(found.map(saleOf), waiting));
  return true;
}

function saleOf({ isNetPrice, ...row }: SaleRow): EarlierSale {
  const { ItemID, InvoiceID, InvoiceType, InvoiceNumber, InvoiceDate, ItemQty, ItemTaxPer } = row;
  const sale = { ItemID, InvoiceID, InvoiceType, InvoiceNumber, InvoiceDate, ItemQty, ItemTaxPer };
  if (!isNetPrice) {
    return { ...sale, ItemPrice: row.ItemPriceDistributed, ItemDiscountPer: 0, CashDiscountPer: 0 };
  }
  const CashDiscountPer = row.ItemQtyPriceVal ? exact(row.CashDiscountVal / row.ItemQtyPriceVal) : 0;
  return { ...sale, ItemPrice: row.ItemPrice, ItemDiscountPer: row.ItemDiscountPer, CashDiscountPer };
}
