/** Points that were paid with are used up. Another voucher may have spent them meanwhile. */
import { pointRows, spentPoints } from '../pointTransactions.ts';
import type { CommitStep } from '../saveVoucher.ts';

const spendPoints: CommitStep = async (tx, save, draft) => {
  const { moves, worth } = await spentPoints(tx, draft);
  if (worth !== undefined)
    save.refuse('PaymentExceedsCustomerPointBalance', draft.app.utils.moneyText(worth));
  await save.insertData(pointRows(moves, draft.stamp.madeBy.HHUserID));
};
export default spendPoints;
