import { restoreAmount } from '../entries/voucherDiscount.ts';
import type { Voucher } from '../Voucher.ts';

/** Enters what was offered. What is no item any more is left out; answers its ids. */
export function fillFromQuotation(voucher: Voucher): number[] {
  const { lines, quotation } = voucher.quotation!;
  const missing = lines.flatMap((quoted) => {
    const line = voucher.line(quoted.ItemID);
    if (!line) return quoted.ItemID;
    voucher.enter(line, 'Order', {
      ItemQty: quoted.OrderItemQty,
      BonusQty: quoted.OrderItemBonusCustomQty,
      ItemCWQty: quoted.OrderItemCWQty,
      ItemBonusCWQty: quoted.OrderItemBonusCustomCWQty,
    });
    return [];
  });
  if (missing.length === 0) restoreAmount(voucher, quotation);
  return missing;
}
