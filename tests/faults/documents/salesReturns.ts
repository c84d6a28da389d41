import { saveVoucher } from '../../../src/sales/model/save/saveVoucher.ts';
import { testVoucher } from '../../../src/sales/model/testVoucher.ts';
import { Approvals } from '../../../src/ui/access-card/Approvals.ts';
import { testApproval } from '../../../src/ui/access-card/testApproval.ts';
import { documentKind } from '../documentKind.ts';

/** Goods that come back, and fill the van, or are only to come back. */
export default documentKind((app, random) => {
  const items = Array.from({ length: 1 + random.below(3) }, () => ({}));
  const { voucher, lines } = testVoucher(app, items, {
    featureCode: 'R',
    isReturnRequest: random.isOnceIn(3),
  });
  for (const line of lines) voucher.enter(line, 'Return', { ItemQty: 1 + random.below(20) });
  const approvals = new Approvals(app, [['ReturnRequest reasons', testApproval('ReturnRequest')]]);
  return saveVoucher(app, voucher, { approvals, settle: async () => true });
});
