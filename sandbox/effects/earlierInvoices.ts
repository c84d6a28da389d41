/**
 * What was sold on the road belongs to a customer's earlier invoices from the next download on, less what has come back from them:
 * they tell what he may still return, and what that is worth.
 */
import type { EarlierInvoice, EarlierLine } from '../../src/data/tables/earlierInvoices.ts';
import { bfrdInvoiceDetailHistory, bfrdInvoiceHistory } from '../../src/data/tables/earlierInvoices.ts';
import { type CompanyData, tableOf, withColumns } from '../data.ts';
import { effect } from '../effect.ts';
import type { Uploaded } from '../records.ts';

const FIRST_ID = 90_001;
const CANCELLED = 'C';

export default effect((data, { uploaded, owner }) => {
  const lines = uploaded('bfruInvoiceDetail');
  for (const [index, header] of uploaded('bfruInvoiceHeader').entries()) {
    if (header.InvoiceStatusID === CANCELLED) continue;
    const added = { InvoiceID: FIRST_ID + index, LiableOwnerID: owner.id, IsNetPrice: 1 };
    tableOf<EarlierInvoice>(data, 'bfrdInvoiceHistory').push(
      withColumns(bfrdInvoiceHistory, { ...header, ...added }),
    );
    tableOf<EarlierLine>(data, 'bfrdInvoiceDetailHistory').push(
      ...lines
        .filter(
          (line) => line.InvoiceType === header.InvoiceType && line.InvoiceNumber === header.InvoiceNumber,
        )
        .map((line) => withColumns<EarlierLine>(bfrdInvoiceDetailHistory, { ...line, ...added })),
    );
  }
  for (const header of uploaded('bfruReturnHeader')) {
    if (header.ReturnStatusID === CANCELLED || !header.ReturnInvoiceNumber) continue;
    const isOf = (line: Uploaded) =>
      line.ReturnType === header.ReturnType && line.ReturnNumber === header.ReturnNumber;
    takeBack(data, header, uploaded('bfruReturnDetail').filter(isOf));
  }
});

const money = (value: number): number => Math.round(value * 100) / 100;

/** Of several invoices the newest first. */
function takeBack(
  data: CompanyData,
  { CustomerID, ReturnInvoiceNumber }: Uploaded,
  returned: Uploaded[],
): void {
  const numbers = String(ReturnInvoiceNumber).split(',');
  const invoices = tableOf<EarlierInvoice>(data, 'bfrdInvoiceHistory')
    .filter((invoice) => invoice.CustomerID === CustomerID && numbers.includes(invoice.InvoiceNumber))
    .sort((a, b) => b.InvoiceDate.localeCompare(a.InvoiceDate));
  const lines = tableOf<EarlierLine>(data, 'bfrdInvoiceDetailHistory');
  for (const { ItemID, ReturnItemQty } of returned) {
    let left = Number(ReturnItemQty);
    for (const invoice of invoices) {
      for (const line of lines.filter(
        (one) => one.InvoiceID === invoice.InvoiceID && one.ItemID === ItemID,
      )) {
        const quantity = Math.min(left, line.InvoiceItemQty);
        left -= quantity;
        invoice.InvoiceTotalVal = money(invoice.InvoiceTotalVal - reduce(line, quantity));
      }
    }
  }
}

/** Answers what the part was worth. */
function reduce(line: EarlierLine, quantity: number): number {
  const before = line.InvoiceItemTotalVal;
  const share = line.InvoiceItemQty ? 1 - quantity / line.InvoiceItemQty : 1;
  line.InvoiceItemQty -= quantity;
  for (const value of VALUES) line[value] = money(line[value] * share);
  return before - line.InvoiceItemTotalVal;
}

const VALUES = [
  'InvoiceItemQtyPriceVal',
  'InvoiceCashDiscountVal',
  'InvoiceItemDiscountVal',
  'InvoiceItemPromotionDiscountVal',
  'InvoiceItemLoyaltyDiscountVal',
  'InvoiceDiscountVal',
  'InvoiceItemTotalDiscountVal',
  'InvoiceItemTaxVal',
  'InvoiceItemTotalVal',
] as const satisfies (keyof EarlierLine)[];
