import { readDelivery, waitingOrders } from '../../../src/sales/model/delivery/readDelivery.ts';
import { kindOf } from '../../../src/sales/model/kinds.ts';
import { saveVoucher } from '../../../src/sales/model/save/saveVoucher.ts';
import { testVoucher } from '../../../src/sales/model/testVoucher.ts';
import { Approvals } from '../../../src/ui/access-card/Approvals.ts';
import { documentKind } from '../documentKind.ts';

/** An order that waits in the van becomes an invoice, and waits no more. */
export default documentKind(async (app, random) => {
  const delivery = await app.data.transaction(async (tx) => {
    const order = random.pick(await waitingOrders(tx, kindOf('Y'), 0));
    return order && readDelivery(tx, order);
  });
  if (!delivery) return undefined;
  const { voucher, lines } = testVoucher(app, [{}, {}], { featureCode: 'Y' });
  voucher.deliver(delivery);
  for (const line of lines) voucher.enter(line, 'Invoice', { ItemQty: 1 + random.below(20) });
  return saveVoucher(app, voucher, { approvals: new Approvals(app), settle: async () => true });
});
