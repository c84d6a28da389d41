import { testVoucher } from '../../../src/sales/model/testVoucher.ts';
import { documentKind } from '../documentKind.ts';
import { saveAgreed } from '../saveAgreed.ts';

/** As salesmen make them: with a receipt, and what the van and the log of the day have of it. */
export default documentKind((app, random) => {
  const items = Array.from({ length: 1 + random.below(4) }, () => ({}));
  const { voucher, lines } = testVoucher(app, items);
  for (const line of lines) voucher.enter(line, 'Invoice', { ItemQty: 1 + random.below(20) });
  return saveAgreed(app, voucher);
});
