/** Who allowed what stands with the document that it was allowed for. */
import type { CommitStep } from '../saveVoucher.ts';

const saveApprovals: CommitStep = async (tx, _, { approvals, stamp }) => {
  const [vou] = Object.values(stamp.numbers);
  await approvals.save(tx, vou && { type: vou.VouTypeID, number: vou.VouNumber, date: stamp.date });
};
export default saveApprovals;
