/** Goods that points have paid for in part bring these points back, to the transactions in which they were earned. */
import type { DocumentSave } from '../../../../core/product/saveDocument.ts';
import { round } from '../../../../core/utils/numbers.ts';
import type { Transaction } from '../../../../data/database/types.ts';
import type { PointTransaction } from '../../../../data/tables/loyaltyProgrammes.ts';
import { getCustomerloyaltyPointTransactionBalance } from '../../../promotions/pointBalance.ts';
import { pointsOn } from '../../earlierSales.ts';
import type { Voucher } from '../../Voucher.ts';
import type { CommitStep, Draft } from '../saveVoucher.ts';

const returnPoints: CommitStep = async (tx, save, draft) => {
  if (!draft.stamp.numbers.return) return;
  for (const [invoice, value] of paidWithPoints(draft.voucher)) {
    await returnTo(tx, save, draft, invoice, value);
  }
};
export default returnPoints;

/** By the numbers of the invoices that the goods come back from. */
function paidWithPoints({ filled, rfi, terms, totals }: Voucher): [invoice: string, value: number][] {
  if (rfi) return [[rfi.InvoiceHeader.InvoiceNumber, totals.ReturnLoyaltyDiscountVal]];
  const sales = filled.flatMap((line) => line.Return.sales);
  return [...new Set(sales.map(({ InvoiceNumber }) => InvoiceNumber))].map((invoice) => [
    invoice,
    terms.toMoney(pointsOn(sales.filter(({ InvoiceNumber }) => InvoiceNumber === invoice))),
  ]);
}

async function returnTo(
  tx: Transaction,
  save: DocumentSave,
  { app, stamp, voucher }: Draft,
  invoice: string,
  total: number,
): Promise<void> {
  const document = stamp.numbers.return!;
  const { CustomerID, toMoney } = voucher.terms;
  let left = total;
  if (left <= 0) return;
  const used = await getCustomerloyaltyPointTransactionBalance(app, tx, CustomerID, invoice);
  const returned: PointTransaction[] = [];
  for (const earned of used.TransactionRefRecord) {
    const value = toMoney(Math.min(left, -earned.RemPointValue));
    if (value <= 0) continue;
    left = toMoney(left - value);
    returned.push({
      PointTransactionID: crypto.randomUUID(),
      CustomerID,
      LoyaltyProgramID: earned.LoyaltyProgramID,
      LoyaltyProgramTierID: earned.LoyaltyProgramTierID,
      LoyaltyProgramTierPointValue: earned.LoyaltyProgramTierPointValue,
      DocumentTypeID: document.VouTypeID,
      DocumentNumber: document.VouNumber,
      PointQty: round(value / earned.LoyaltyProgramTierPointValue, 6),
      PointValue: value,
      PointExpiryDate: earned.PointExpiryDate,
      PointTransactionDate: stamp.date,
      PointTransactionFiscDate: stamp.fiscDate,
      RefPointTransactionID: earned.PointTransactionID,
      RefPointTransactionDate: earned.PointTransactionDate,
    });
  }
  const { HHUserID } = stamp.madeBy;
  await save.insertData({
    bfruLoyaltyProgramPointTransaction: returned.map((one) => ({ ...one, HHUserID })),
    bfrdLoyaltyProgramCustomerPointBalance: returned,
  });
}
