/*
 * Picks a waiting order and reads its delivery in one transaction, then loads this into a voucher
 * of the same feature code 'Y' and saves it.
 */
import { readDelivery, waitingOrders } from '../../../src/sales/model/sources/ordersInVan.ts';
import { testVoucher } from '../../../src/sales/model/testVoucher.ts';
import { kindOf } from '../../../src/sales/model/voucherKinds.ts';
import { documentKind } from '../documentKind.ts';
import { saveAgreed } from '../saveAgreed.ts';

/** An order that waits in the van becomes an invoice, and waits no more. */
export default documentKind(async (app, random) => {
  const delivery = await app.data.transaction(async (tx) => {
    const order = random.pick(await waitingOrders(app, tx, kindOf('Y'), 0));
    return order && readDelivery(tx, order);
  });
  if (!delivery) return undefined;
  const { voucher, lines } = testVoucher(app, [{}, {}], { featureCode: 'Y' });
  voucher.deliver(delivery);
  // The quantities of 1 to 20 are drawn without a look at the order, so more or less than it asks
  // for may be entered.
  for (const line of lines) voucher.enter(line, 'Invoice', { ItemQty: 1 + random.below(20) });
  return saveAgreed(app, voucher);
});
