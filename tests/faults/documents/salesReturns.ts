import { saveVoucher } from '../../../src/sales/model/save/saveVoucher.ts';
import { testVoucher } from '../../../src/sales/model/testVoucher.ts';
import { Approvals } from '../../../src/ui/access-card/Approvals.ts';
import { documentKind } from '../documentKind.ts';

/** Goods that come back, and fill the van. */
export default documentKind((app, random) => {
  const items = Array.from({ length: 1 + random.below(3) }, () => ({}));
  const { voucher, lines } = testVoucher(app, items, { featureCode: 'R' });
  for (const line of lines) voucher.enter(line, 'Return', { ItemQty: 1 + random.below(20) });
  return saveVoucher(app, voucher, { approvals: new Approvals(app), settle: async () => true });
});
