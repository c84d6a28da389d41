/**
 * What a customer has really paid for each unit of an invoice. The value of everything that was free, and every discount, is
 * spread over the goods that it came with, so that they can be returned at that price.
 */
import type { App } from '../../../app.ts';
import { sumOf } from '../../../base/arrays.ts';
import { toZatcaPricing } from '../../../core/utils/numbers.ts';
import { outputsOf, type PromotionOutput, ProType } from '../../promotions/engine/EarnedPromotion.ts';
import type { Line } from '../lines.ts';
import type { Voucher } from '../Voucher.ts';

export interface NetPrice {
  /** The line's share of the value of what the salesman has given away. */
  ManualBonusDiscount: number;
  /** All discounts, for each smallest unit that the customer gets. */
  UnitDiscountDistributed: number;
  /** What a piece has cost the customer after all discounts. */
  returnNetPrice: number;
}

/** An item with how much of it was sold, and given free. */
interface Goods {
  line: Line;
  sold: number;
  free: number;
}

export function calculateInvoicePromotion({ tolka }: App, voucher: Voucher): ReadonlyMap<Line, NetPrice> {
  const lines = voucher.filled.filter(({ InvoiceTotalQty }) => InvoiceTotalQty > 0);
  const bonus = sharesOf(
    lines.map((line) => ({ line, sold: line.InvoiceItemQty, free: line.InvoiceBonusQty })),
  );
  const promoted = outputsOf(voucher.promotions?.Invoice ?? [])
    .filter((output) => output.ProType !== ProType.Points)
    .map((output) => sharesOf(goodsOf(output, voucher)));
  return new Map(
    lines.map((line) => {
      const ManualBonusDiscount = bonus.get(line) ?? 0;
      const shares = promoted.reduce((sum, ofOutput) => sum + (ofOutput.get(line) ?? 0), ManualBonusDiscount);
      const UnitDiscountDistributed = (shares + line.InvoiceItemTotalDiscountVal) / line.InvoiceTotalQty;
      // Beside free goods a line may bear more than it is worth.
      const net = Math.max(0, priceOf(line) - UnitDiscountDistributed);
      const unit = tolka.getItemEInvoicingUnitQty(line);
      const returnNetPrice = toZatcaPricing(net * unit) / unit;
      return [line, { ManualBonusDiscount, UnitDiscountDistributed, returnNetPrice }];
    }),
  );
}

/** The price of a piece: a carton may be cheaper than its pieces. */
const priceOf = ({ InvoiceItemPriceUnit1, InvoiceItemQty, InvoiceItemQtyPriceVal }: Line): number =>
  InvoiceItemQty > 0 ? InvoiceItemQtyPriceVal / InvoiceItemQty : InvoiceItemPriceUnit1;

/** What an output has given, and the goods by which it was earned. */
function goodsOf({ promotionItemList, input }: PromotionOutput, voucher: Voucher): Goods[] {
  const goods = new Map<Line, Goods>();
  const add = (ItemID: number, free: number) => {
    const line = voucher.line(ItemID);
    if (!line?.InvoiceTotalQty) return;
    const known = goods.get(line) ?? { line, sold: line.InvoiceItemQty, free: 0 };
    goods.set(line, { ...known, free: known.free + free });
  };
  for (const { ItemID, ItemQty } of promotionItemList) if (ItemQty > 0) add(ItemID, ItemQty);
  if (goods.size === 0) return [];
  for (const { ItemId } of input) add(ItemId, 0);
  return [...goods.values()];
}

/** The value of what is free, shared out among all of the goods by what each is worth. */
function sharesOf(goods: readonly Goods[]): Map<Line, number> {
  const worth = ({ line, sold, free }: Goods) => priceOf(line) * (sold + free);
  const total = sumOf(goods, worth);
  const given = sumOf(goods, ({ line, free }) => priceOf(line) * free);
  return new Map(goods.map((one) => [one.line, total ? (worth(one) * given) / total : 0]));
}
