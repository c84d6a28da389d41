/*
 * Saves a return of one to three items, or a mere request for one in about a third of the runs.
 * Half of the vouchers offer earlier sales to return from. Each line gets a quantity, and the
 * approval that a request may need is prepared before saving.
 */
import type { EarlierSale } from '../../../src/sales/model/returns/soldBefore.ts';
import { testVoucher } from '../../../src/sales/model/testVoucher.ts';
import { Approvals } from '../../../src/ui/access-card/Approvals.ts';
import { testApproval } from '../../../src/ui/access-card/testApproval.ts';
import { documentKind } from '../documentKind.ts';
import { saveAgreed } from '../saveAgreed.ts';

/** Goods that come back, and fill the van, or are only to come back. */
export default documentKind((app, random) => {
  // Some from several invoices: each of them has its line.
  const isFromInvoices = random.isOnceIn(2);
  // The choice holds for the whole voucher. If it applies, the first item has sales in INV1, INV2
  // and INV3, the second likewise.
  const items = Array.from({ length: 1 + random.below(3) }, (_, index) =>
    isFromInvoices ? { rfmi: [1, 2, 3].map((invoice) => saleOf(index + 1, invoice)) } : {},
  );
  const { voucher, lines } = testVoucher(app, items, {
    featureCode: 'R',
    isReturnRequest: random.isOnceIn(3),
  });
  for (const line of lines) voucher.enter(line, 'Return', { ItemQty: 1 + random.below(20) });
  const approvals = new Approvals(app, [['ReturnRequest reasons', testApproval('ReturnRequest')]]);
  return saveAgreed(app, voucher, approvals);
});

/**
 * The price equals the number of the invoice, so the three sales of an item cost 1, 2 and 3 and
 * can be told apart.
 */
const saleOf = (ItemID: number, InvoiceID: number): EarlierSale => ({
  ItemID,
  InvoiceID,
  InvoiceType: 4,
  InvoiceNumber: `INV${InvoiceID}`,
  InvoiceDate: '20260301100000000',
  ItemQty: 7,
  ItemPrice: InvoiceID,
  ItemDiscountPer: 0,
  CashDiscountPer: 0,
  ItemTaxPer: 0.15,
});
