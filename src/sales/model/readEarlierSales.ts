/** What a customer has bought before, less what he has given back since the company last counted. */
import type { Transaction } from '../../data/database/types.ts';
import { sql } from '../../data/sql.ts';
import type { EarlierInvoice, EarlierLine } from '../../data/tables/earlierInvoices.ts';
import { returnableQty, soldLine } from './earlierInvoice.ts';
import { type EarlierSale, salesFor } from './earlierSales.ts';
import { byItem } from './places.ts';

type SoldBefore = EarlierLine & Pick<EarlierInvoice, 'InvoiceType' | 'InvoiceNumber' | 'InvoiceDate'>;

const SOLD = sql<SoldBefore, [customerId: number]>`
  SELECT d.*, h.InvoiceType, h.InvoiceNumber, h.InvoiceDate
  FROM bfrdInvoiceHistory h JOIN bfrdInvoiceDetailHistory d ON d.InvoiceID = h.InvoiceID
  WHERE h.CustomerID = ? ORDER BY h.InvoiceDate DESC, d.Id`;

interface Returned {
  ItemID: number;
  ItemQty: number;
  /** Of several invoices, all their numbers. */
  ReturnInvoiceNumber: string;
}

const RETURNED = sql<Returned, [customerId: number, lastSync: string]>`
  SELECT d.ItemID, SUM(d.ReturnItemQty) AS ItemQty, h.ReturnInvoiceNumber
  FROM bfruReturnHeader h JOIN bfruReturnDetail d ON d.ReturnType = h.ReturnType AND d.ReturnNumber = h.ReturnNumber
  WHERE h.CustomerID = ? AND h.ReturnStatusID = 'A' AND h.ReturnDate > ? AND h.ReturnInvoiceNumber IS NOT NULL
  GROUP BY h.ReturnType, h.ReturnNumber, d.ItemID ORDER BY h.ReturnDate`;

/** The newest first. */
export async function readEarlierSales(tx: Transaction, customerId: number): Promise<EarlierSale[]> {
  const [sold, returned] = await Promise.all([
    tx.getData(SOLD, customerId),
    tx.getData(RETURNED, customerId, tx.getSetting('lastSync') ?? ''),
  ]);
  let sales = [...byItem(sold)].flatMap(([, lines]) => salesOf(lines));
  for (const { ItemID, ItemQty, ReturnInvoiceNumber } of returned) {
    const numbers = ReturnInvoiceNumber.split(',');
    const concerned = sales.filter((sale) => sale.ItemID === ItemID && numbers.includes(sale.InvoiceNumber));
    const gone = new Map(salesFor(concerned, ItemQty).map((sale) => [sale.InvoiceID, sale.ItemQty]));
    sales = sales.map((sale) =>
      sale.ItemID === ItemID ? { ...sale, ItemQty: sale.ItemQty - (gone.get(sale.InvoiceID) ?? 0) } : sale,
    );
  }
  return sales.filter(({ ItemQty }) => ItemQty > 0);
}

/** An invoice may have an item on several lines, one for each state that it was sold in. */
function salesOf(lines: readonly SoldBefore[]): EarlierSale[] {
  const invoices = [...new Set(lines.map(({ InvoiceID }) => InvoiceID))];
  return invoices.map((id) => {
    const ofInvoice = lines.filter(({ InvoiceID }) => InvoiceID === id);
    const { InvoiceDate, InvoiceID, InvoiceNumber, InvoiceType, IsNetPrice, ItemID } = ofInvoice[0]!;
    const sold = soldLine(ofInvoice, IsNetPrice !== 0);
    const { CashDiscountPer, InvoiceItemPrice, ItemDiscountPer, ItemTaxPer } = sold;
    return {
      ...{ ItemID, InvoiceID, InvoiceType, InvoiceNumber, InvoiceDate },
      ItemQty: returnableQty(sold),
      ItemPrice: InvoiceItemPrice,
      ...{ ItemDiscountPer, CashDiscountPer, ItemTaxPer },
    };
  });
}
