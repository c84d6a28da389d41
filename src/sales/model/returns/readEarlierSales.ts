/** What a customer has bought before, less what he has given back and the company does not count yet. */
import { exact } from '../../../core/utils/numbers.ts';
import type { Transaction } from '../../../data/database/types.ts';
import { sql } from '../../../data/sql.ts';
import type { EarlierInvoice, EarlierLine } from '../../../data/tables/earlierInvoices.ts';
import { byItem } from '../places.ts';
import { returnableQty, soldLine } from './earlierInvoice.ts';
import type { EarlierSale } from './earlierSales.ts';
import { type ReturnedGoods, readReturnedGoods } from './returnedBefore.ts';

type SoldBefore = EarlierLine & Pick<EarlierInvoice, 'InvoiceType' | 'InvoiceNumber' | 'InvoiceDate'>;

const SOLD = sql<SoldBefore, [customerId: number]>`
  SELECT d.*, h.InvoiceType, h.InvoiceNumber, h.InvoiceDate
  FROM bfrdInvoiceHistory h JOIN bfrdInvoiceDetailHistory d ON d.InvoiceID = h.InvoiceID
  WHERE h.CustomerID = ? ORDER BY h.InvoiceDate DESC, d.Id`;

/** The newest first. */
export async function readEarlierSales(tx: Transaction, customerId: number): Promise<EarlierSale[]> {
  const sales = [...byItem(await tx.getData(SOLD, customerId))].flatMap(([, lines]) => salesOf(lines));
  return salesLeft(sales, await readReturnedGoods(tx, customerId));
}

/** Without what has come back. Where a return names several invoices, the newest has it. */
export function salesLeft(sales: readonly EarlierSale[], returned: readonly ReturnedGoods[]): EarlierSale[] {
  const left = sales.map((sale) => ({ ...sale }));
  const items = byItem(left);
  for (const { InvoiceNumber, InvoiceType, ItemID, ReturnItemQty } of returned) {
    const numbers = InvoiceNumber.split(',');
    const isNamed = (sale: EarlierSale) =>
      numbers.includes(sale.InvoiceNumber) && (InvoiceType ?? sale.InvoiceType) === sale.InvoiceType;
    let back = ReturnItemQty;
    for (const sale of items.get(ItemID)?.filter(isNamed) ?? []) {
      const quantity = Math.min(back, sale.ItemQty);
      sale.ItemQty -= quantity;
      back -= quantity;
    }
  }
  return left.filter(({ ItemQty }) => ItemQty > 0);
}

/** An invoice may have an item on several lines, one for each state that it was sold in. */
function salesOf(lines: readonly SoldBefore[]): EarlierSale[] {
  const invoices = [...new Set(lines.map(({ InvoiceID }) => InvoiceID))];
  return invoices.map((id) => {
    const ofInvoice = lines.filter(({ InvoiceID }) => InvoiceID === id);
    const { InvoiceDate, InvoiceID, InvoiceNumber, InvoiceType, IsNetPrice, ItemID } = ofInvoice[0]!;
    const sold = soldLine(ofInvoice, IsNetPrice !== 0);
    const { CashDiscountPer, InvoiceItemPrice, ItemDiscountPer, ItemTaxPer } = sold;
    const ItemQty = returnableQty(sold);
    return {
      ...{ ItemID, InvoiceID, InvoiceType, InvoiceNumber, InvoiceDate, ItemQty },
      pointsVal: ItemQty > 0 ? exact((sold.InvoiceItemLoyaltyDiscountVal ?? 0) / ItemQty) : 0,
      ItemPrice: InvoiceItemPrice,
      ...{ ItemDiscountPer, CashDiscountPer, ItemTaxPer },
    };
  });
}
