/**
 * What a customer has bought before, as the company knows it. It is asked where the device does not know enough: what he bought long
 * ago, or from a colleague.
 */
import { exact } from '../../core/utils/numbers.ts';
import type { EarlierSale } from '../model/earlierSales.ts';
import type { InvoiceController } from './InvoiceController.ts';

interface SaleRow
  extends Pick<
    EarlierSale,
    'ItemID' | 'InvoiceID' | 'InvoiceType' | 'InvoiceNumber' | 'InvoiceDate' | 'ItemQty'
  > {
  /** Else its price is spread over free goods, and has its discounts in it. */
  isNetPrice: boolean | 0 | 1;
  ItemPrice: number;
  ItemPriceDistributed: number;
  ItemQtyPriceVal: number;
  ItemDiscountPer: number;
  CashDiscountVal: number;
  ItemTaxPer: number;
}

/** All that he may still return. */
export const getAvailableItemForReturn = (screen: InvoiceController): Promise<boolean> =>
  ask(screen, 'GetAvailableItemForReturn', {}, ['hhVersion', 'dbVersion', 'companyId', 'ownerId']);

/** The sales that these returned goods come from. */
export const getReturnFromMultiInvoiceOnline = (screen: InvoiceController): Promise<boolean> => {
  const { filled, header } = screen.voucher;
  const returnItems = filled
    .filter(({ ReturnItemQty }) => ReturnItemQty > 0)
    .map(({ ItemID, ReturnItemQty }) => ({ ItemID, ItemQty: ReturnItemQty }));
  const fields = { returnItems: JSON.stringify(returnItems), lineOfBusinessID: header.LOBID ?? -1 };
  return ask(screen, 'GetMultiInvoiceItemForReturn', fields, [
    'hhVersion',
    'dbVersion',
    'companyId',
    'ownerId',
  ]);
};

async function ask(
  { core, sync, voucher }: InvoiceController,
  operation: string,
  fields: Record<string, string | number>,
  standard: readonly ('hhVersion' | 'dbVersion' | 'companyId' | 'ownerId')[],
): Promise<boolean> {
  const customerId = voucher.terms.CustomerID;
  const asked = await core.busy('Loading', () =>
    sync.request<{ data: SaleRow[] }>(operation, { customerId, ...fields }, { standard }),
  );
  if (asked.ok) voucher.refer(asked.reply.data.map(saleOf));
  return asked.ok;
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
