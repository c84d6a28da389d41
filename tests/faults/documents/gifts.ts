/*
 * Saves a voucher with 1 to 5 pieces of a gift item, under one of two feature codes. The gifts
 * still left are worked out from the limits on the device and the date of the app, and given to
 * the voucher before anything is entered.
 */
import { giftsLeft } from '../../../src/core/product/gifts.ts';
import type { GiftItemLimit } from '../../../src/data/tables/customerItems.ts';
import { testVoucher } from '../../../src/sales/model/testVoucher.ts';
import { documentKind } from '../documentKind.ts';
import { saveAgreed } from '../saveAgreed.ts';
import { GIFT_ITEM } from '../smallCompany.ts';

/** Given away for nothing, alone or beside what is sold. */
export default documentKind(async (app, random) => {
  const limits = await app.data.transaction((tx) =>
    tx.getData<GiftItemLimit, []>({ text: 'SELECT * FROM bfrdCustomerGiftItemLimits' }),
  );
  const { voucher } = testVoucher(app, [{}, {}, {}], { featureCode: random.pick(['GT', 'I']) });
  voucher.gifts = giftsLeft(limits, app.core.getDate());
  // A gift issue holds the gift alone and becomes a free invoice; otherwise item 1 is sold beside
  // it.
  if (voucher.kind.isGiftIssue) voucher.change({ invoiceType: 'freeInvoice' });
  else voucher.enter(voucher.line(1)!, 'Invoice', { ItemQty: 1 + random.below(5) });
  voucher.enter(voucher.line(GIFT_ITEM)!, 'Invoice', { ItemQty: 1 + random.below(5) });
  return saveAgreed(app, voucher);
});
