/**
 * What the customer can earn. It is read while the salesman looks for the first item: the list marks what takes part in a
 * promotion, and the way to the summary does not wait for it.
 */
import type { Line } from '../../model/lines.ts';
import { promotionsOnLine, replacedBy } from '../../model/promotions/calculatePromotion.ts';
import type { Voucher } from '../../model/Voucher.ts';
import type { PricedPart } from '../../model/voucherKinds.ts';
import type { CustomerPromotions } from '../../promotions/CustomerPromotions.ts';
import type { Promotion } from '../../promotions/engine/promotion.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';

/** Those that are being read, or were read. A download brings others. */
const asked = new WeakMap<Voucher, Promise<CustomerPromotions>>();
const known = new WeakMap<Voucher, CustomerPromotions>();
/** Those of which the list can show the items without asking programs while it is drawn. */
const listed = new WeakMap<Voucher, CustomerPromotions>();

/** The customer's promotions. While they are still being read, the screen waits. */
export async function promotionsOf(screen: VoucherScreen): Promise<CustomerPromotions> {
  return known.get(screen.voucher) ?? screen.core.busy('Loading', () => read(screen));
}

/** Begins to read them ahead. Where that fails, whoever needs them later asks again, and hears what is wrong. */
export async function readPromotionsAhead(screen: VoucherScreen): Promise<void> {
  const { core, voucher } = screen;
  if (!voucher.kind.hasPromotions) return;
  try {
    const promotions = await read(screen);
    await promotions.askConcerns();
    listed.set(voucher, promotions);
    core.redraw();
  } catch (error) {
    core.messages.logDefect(error);
  }
}

/** Reads them again: the voucher takes the place of another document now, or a download has come. */
export function renewPromotions(screen: VoucherScreen): void {
  asked.delete(screen.voucher);
  known.delete(screen.voucher);
  void readPromotionsAhead(screen);
}

async function read({ app, voucher }: VoucherScreen): Promise<CustomerPromotions> {
  const promotions =
    asked.get(voucher) ?? app.promotion.initPromotion(voucher.terms.CustomerID, replacedBy(voucher));
  asked.set(voucher, promotions);
  try {
    const read = await promotions;
    if (asked.get(voucher) === promotions) known.set(voucher, read);
  } catch (error) {
    asked.delete(voucher);
    throw error;
  }
  return promotions;
}

/** The promotions in which an item takes part, as far as they are known. */
export function promotionsOn({ app, voucher }: VoucherScreen, { ItemID }: Line): readonly Promotion[] {
  const promotions = listed.get(voucher);
  return promotions
    ? promotionsOnLine(app, voucher, promotions, ItemID, voucher.kind.parts[0] as PricedPart)
    : [];
}
