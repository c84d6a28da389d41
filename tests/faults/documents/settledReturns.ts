import { testVoucher } from '../../../src/sales/model/testVoucher.ts';
import { documentKind } from '../documentKind.ts';
import { saveAgreed } from '../saveAgreed.ts';
import { settle } from '../settlement.ts';

/** Goods of which the value pays what the customer owes, is kept for him, or is paid out. At times he buys others with them. */
export default documentKind(async (app, random) => {
  const featureCode = random.pick(['R', 'IR']);
  const { voucher, lines } = testVoucher(app, [{}, {}], { featureCode });
  await settle(app, voucher, random);
  voucher.enter(lines[0]!, 'Return', { ItemQty: 1 + random.below(30) });
  if (featureCode === 'IR') voucher.enter(lines[1]!, 'Invoice', { ItemQty: 1 + random.below(20) });
  return saveAgreed(app, voucher);
});
