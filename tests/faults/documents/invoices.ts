import { saveVoucher } from '../../../src/sales/model/save/saveVoucher.ts';
import { testVoucher } from '../../../src/sales/model/testVoucher.ts';
import { Approvals } from '../../../src/ui/access-card/Approvals.ts';
import { documentKind } from '../documentKind.ts';

/** As salesmen make them: with a receipt, and what the van and the log of the day have of it. */
export default documentKind((app, random) => {
  const items = Array.from({ length: 1 + random.below(4) }, () => ({}));
  const { voucher, lines } = testVoucher(app, items);
  for (const line of lines) voucher.enter(line, 'Invoice', { ItemQty: 1 + random.below(20) });
  return saveVoucher(app, voucher, { approvals: new Approvals(app), settle: async () => true });
});
