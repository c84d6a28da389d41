import { testVoucher } from '../../../src/sales/model/testVoucher.ts';
import { documentKind } from '../documentKind.ts';
import { saveAgreed } from '../saveAgreed.ts';

/** Orders, requests, quotations, and what was found in a shop: they leave the van as it is. */
export default documentKind((app, random) => {
  const featureCode = random.pick(['O', 'QO', 'CO', 'QUO', 'D', 'SO']);
  const items = Array.from({ length: 1 + random.below(4) }, () => ({}));
  const { voucher, lines } = testVoucher(app, items, { featureCode });
  for (const line of lines) {
    const quantity = 1 + random.below(20);
    if (voucher.kind.isOrder) voucher.enter(line, 'Order', { ItemQty: quantity });
    else voucher.enter(line, 'Distribution', { ShelfQty: quantity, IsExist: 1 });
  }
  return saveAgreed(app, voucher);
});
