/*
 * Takes a picture of an item in an order, gives the order up by either key, and expects the
 * picture among those to be deleted.
 */
import { expect, test } from 'vitest';
import { TO_DELETE } from '../../../core/images/Images.ts';
import { openVoucherScreen } from '../testScreen.ts';

/** An order of one item, with a picture. */
async function withPicture() {
  const {
    t,
    screen: { voucher, itemStore },
  } = await openVoucherScreen({ featureCode: 'O' });
  await t.run(() => voucher.enter(itemStore.rows[0]!, 'Order', { ItemQty: 6 }));
  for (const key of ['MoreInfo', 'VoucherImages', 'TakePicture']) await t.tap(key);
  await t.takePicture();
  for (const key of ['Back', 'ok']) await t.tap(key);
  // Read while the order still holds it, as the test looks for it after the order is given up.
  const [picture] = voucher.header.pictures;
  return { t, PictureID: picture!.PictureID };
}

test.each([['Reset'], ['backButton']])(
  'the picture of an order that is not made is not sent: %s',
  async (key) => {
    const { t, PictureID } = await withPicture();
    for (const tapped of [key, 'yes']) await t.tap(tapped);
    expect(t.app.core.images.getImages(TO_DELETE)).toEqual([PictureID]);
  },
);
