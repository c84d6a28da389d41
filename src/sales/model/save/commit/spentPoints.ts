/** Points that were paid with are used up, each with the transaction in which they were earned. */
import { round } from '../../../../core/utils/numbers.ts';
import type { PointTransaction } from '../../../../data/tables/loyaltyProgrammes.ts';
import { getSpendablePoints } from '../../../payment/points.ts';
import { voucherPayment } from '../../voucherPayment.ts';
import type { CommitStep } from '../saveVoucher.ts';

const spendPoints: CommitStep = async (tx, save, { app, stamp, voucher }) => {
  const { invoice } = stamp.numbers;
  const { CustomerID, toMoney } = voucher.terms;
  let left = voucherPayment(voucher).customerLoyaltyRemainingBalance;
  if (!invoice || left <= 0) return;
  const points = await getSpendablePoints(app, tx, CustomerID);
  const spent: Omit<PointTransaction, 'HHUserID'>[] = [];
  for (const earned of points) {
    const value = toMoney(Math.min(left, earned.ValueLeft));
    if (value <= 0) continue;
    left = toMoney(left - value);
    spent.push({
      PointTransactionID: crypto.randomUUID(),
      CustomerID,
      LoyaltyProgramID: earned.LoyaltyProgramID,
      LoyaltyProgramTierID: earned.LoyaltyProgramTierID,
      LoyaltyProgramTierPointValue: earned.LoyaltyProgramTierPointValue,
      DocumentTypeID: invoice.VouTypeID,
      DocumentNumber: invoice.VouNumber,
      PointQty: -round(value / earned.LoyaltyProgramTierPointValue, 6),
      PointValue: -value,
      PointExpiryDate: earned.PointExpiryDate,
      PointTransactionDate: stamp.date,
      PointTransactionFiscDate: stamp.fiscDate,
      RefPointTransactionID: earned.PointTransactionID,
      RefPointTransactionDate: earned.PointTransactionDate,
    });
  }
  if (left > 0) {
    const worth = points.reduce((sum, { ValueLeft }) => sum + ValueLeft, 0);
    save.refuse('PaymentExceedsCustomerPointBalance', app.utils.moneyText(worth));
  }
  const { HHUserID } = stamp.madeBy;
  await save.insertData({
    bfruLoyaltyProgramPointTransaction: spent.map((one) => ({ ...one, HHUserID })),
    bfrdLoyaltyProgramCustomerPointBalance: spent,
  });
};
export default spendPoints;
