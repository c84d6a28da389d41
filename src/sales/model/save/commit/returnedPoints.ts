/** Points that have paid for goods come back with them. */
import { pointRows, returnedPoints } from '../pointTransactions.ts';
import type { CommitStep } from '../saveVoucher.ts';

const returnPoints: CommitStep = async (tx, save, draft) =>
  save.insertData(pointRows(await returnedPoints(tx, draft), draft.stamp.madeBy.HHUserID));
export default returnPoints;
