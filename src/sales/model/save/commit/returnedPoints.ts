/** Goods that points have paid for in part bring these points back, to the transactions in which they were earned. */
import { round } from '../../../../core/utils/numbers.ts';
import type { PointTransaction } from '../../../../data/tables/loyaltyProgrammes.ts';
import { getCustomerloyaltyPointTransactionBalance } from '../../../promotions/pointBalance.ts';
import type { CommitStep } from '../saveVoucher.ts';

const returnPoints: CommitStep = async (tx, save, { app, stamp, voucher }) => {
  const { return: document } = stamp.numbers;
  const { CustomerID, toMoney } = voucher.terms;
  const invoice = voucher.rfi?.InvoiceHeader.InvoiceNumber;
  let left = voucher.totals.ReturnLoyaltyDiscountVal;
  if (!document || !invoice || left <= 0) return;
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
};
export default returnPoints;
