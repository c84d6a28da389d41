import type { App } from '../../../src/app.ts';
import { testVoucher } from '../../../src/sales/model/testVoucher.ts';
import { documentKind } from '../documentKind.ts';
import type { Random } from '../random.ts';
import { saveAgreed } from '../saveAgreed.ts';
import { settle } from '../settlement.ts';
import { PAID_TOGETHER } from './collections.ts';

/** Goods of which the value pays what the customer owes, is kept for him, or is paid out. At times he buys others with them. */
async function save(app: App, random: Random): Promise<unknown> {
  const featureCode = random.pick(['R', 'IR']);
  const { voucher, lines } = testVoucher(app, [{}, {}], { featureCode });
  await settle(app, voucher, random);
  voucher.enter(lines[0]!, 'Return', { ItemQty: 1 + random.below(30) });
  if (featureCode === 'IR') voucher.enter(lines[1]!, 'Invoice', { ItemQty: 1 + random.below(20) });
  return saveAgreed(app, voucher);
}

// Cash invoices of which the payment was delayed may be paid by it.
export default documentKind(save, undefined, { changesEarlier: PAID_TOGETHER });
