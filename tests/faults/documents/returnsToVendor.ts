/*
 * Saves a return to the vendor for three items, each with a damaged quantity and with expired
 * quantities under two dates. The goods are entered completely before saveDocument starts. Then
 * the shop check supplies the number, and the return is written in the same transaction.
 */
import type { App } from '../../../src/app.ts';
import { NO_DETAILS } from '../../../src/documents/DeliveryDetails.ts';
import { writeVendorReturn } from '../../../src/merch/return-to-vendor/savedReturn.ts';
import {
  type VendorItem,
  type VendorReason,
  VendorReturn,
} from '../../../src/merch/return-to-vendor/VendorReturn.ts';
import { documentKind } from '../documentKind.ts';
import { newShopCheck } from '../newShopCheck.ts';
import type { Random } from '../random.ts';

/** Some goods are damaged, others past one of two dates. */
async function save(app: App, random: Random): Promise<void> {
  // The order matters: the loop below takes the first reason of an item as damaged and the second
  // as expired.
  const reasons = [2, 4].map(
    (mode) =>
      ({ ItemStatusID: mode, ItemStatusReasonID: mode, ItemStatusReasonDateModeID: mode }) as VendorReason,
  );
  const items = [1, 2, 3].map((ItemID) => ({ ItemID }) as VendorItem);
  const goods = new VendorReturn({
    items,
    reasons,
    priceOf: () => 1.5,
    toMoney: (value) => app.utils.toMoney(value),
  });
  for (const item of items) {
    const [damaged, expired] = goods.reasonsOf(item);
    // From 0 to 4 pieces, so a reason may also be left with nothing.
    goods.enter(damaged!, random.below(5));
    // Each date gets an entry of its own under the expired reason, with 0 to 2 pieces.
    for (const ExpiryDate of ['20260201000000000', '20260208000000000'])
      goods.enter(goods.addDate(expired!, { ExpiryDate })!, random.below(3));
  }
  await app.tolka.saveDocument(async (tx, save) => {
    const document = await newShopCheck(save, 'RETURNTOVENDOR', random);
    await writeVendorReturn(tx, save, {
      ...document,
      signed: {},
      goods,
      details: NO_DETAILS,
      reasons: undefined,
      LOBID: null,
      saved: undefined,
    });
    return document.vou;
  });
}

export default documentKind(save);
