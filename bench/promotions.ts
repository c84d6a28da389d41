/** An invoice of 50 lines at a customer who can earn 200 promotions. */
import type { App } from '../src/app.ts';
import { openVoucher } from '../src/sales/model/openVoucher.ts';
import { calculatePromotion } from '../src/sales/model/promotions/calculatePromotion.ts';
import { kindOf } from '../src/sales/model/voucherKinds.ts';

const CUSTOMER = 101;
const LINES = 50;

/** Calculates what the invoice earns, as on the way to its summary. */
export async function earning(app: App): Promise<() => Promise<unknown>> {
  const { voucher } = (await openVoucher(app, kindOf('I'), CUSTOMER))!;
  const promotions = await app.promotion.initPromotion(CUSTOMER);
  const promoted = [...voucher.lines].filter(({ ItemID }) => promotions.promotionsOn(ItemID).length > 0);
  for (const line of promoted.slice(0, LINES)) voucher.enter(line, 'Invoice', { ItemQty: 24 });
  return async () => {
    const earned = await calculatePromotion(app, voucher, promotions);
    if (!earned.ok || !earned.promotions.Invoice?.length)
      throw new Error('The invoice should earn promotions');
  };
}
