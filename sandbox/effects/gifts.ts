/** What customers were given counts towards their limits. */
import type { GiftItemLimit } from '../../src/data/tables/customerItems.ts';
import type { InvoiceDetail, InvoiceHeader } from '../../src/data/tables/invoices.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';

export default effect((data, { uploaded }) => {
  const keyOf = ({ InvoiceType, InvoiceNumber }: InvoiceHeader | InvoiceDetail) =>
    `${InvoiceType} ${InvoiceNumber}`;
  const valid = new Map(
    uploaded<InvoiceHeader>('bfruInvoiceHeader')
      .filter(({ InvoiceStatusID }) => InvoiceStatusID === 'A')
      .map((invoice) => [keyOf(invoice), invoice]),
  );
  const limits = tableOf<GiftItemLimit>(data, 'bfrdCustomerGiftItemLimits');
  for (const line of uploaded<InvoiceDetail>('bfruInvoiceDetail')) {
    const invoice = valid.get(keyOf(line));
    const limit = limits.find(
      ({ CustomerID, ItemID }) => CustomerID === invoice?.CustomerID && ItemID === line.ItemID,
    );
    // Dates are compared as text. An invoice from the very start of the period counts, an earlier
    // one does not.
    if (!invoice || !limit || invoice.InvoiceDate < limit.ItemGiftLimitPeriodStartDate) continue;
    // Both quantities use up the limit: 20 with a bonus of 2 adds 22. The row in the table is
    // changed itself, so several lines of one item add up.
    limit.ItemIssuedGiftQuantity += line.InvoiceItemQty + line.InvoiceItemBonusCustomQty;
  }
});
