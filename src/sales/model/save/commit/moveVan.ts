/** What is sold leaves the van, and what comes back is in it. It may hold less by now than when the voucher was filled. */
import { refuseDoubled, type StockMove, shortItem } from '../../../../core/product/vanStock.ts';
import type { StockPlace } from '../../../../documents/places.ts';
import { sellsOnline } from '../../onlineSales.ts';
import type { Voucher } from '../../Voucher.ts';
import type { PricedPart } from '../../voucherKinds.ts';
import type { PlainStep } from '../draft.ts';

export const moveVan: PlainStep = async (tx, save, { app, stamp, voucher }) => {
  // What a customer asks to give back stays with him.
  const returned = voucher.kind.isReturnRequest ? [] : movesOf(voucher, 'Return', 1);
  const converted = sellsOnline(voucher) ? [] : conversionsOf(voucher);
  const invoiced = sellsOnline(voucher) ? [] : movesOf(voucher, 'Invoice', -1);
  const moves = [
    ['return', returned],
    ['adjustment', converted],
    ['invoice', invoiced],
  ] as const;
  for (const [role, moved] of moves)
    if (moved.length > 0) await app.tolka.moveVanStock(tx, stamp.numbers[role]!, moved);
  await refuseDoubled(tx, save, returned);
  const sold = [...converted, ...invoiced];
  if (sold.length === 0 || voucher.terms.counter?.sellsBelowZero) return;
  const short = await shortItem(tx, sold);
  if (short) save.refuse('VanHoldsLess', app.core.lan(short, 'ItemName'));
};

/** Goods for sale become gifts before they are given away. */
const conversionsOf = ({ delivery }: Voucher): StockMove[] =>
  (delivery?.conversions ?? []).flatMap(({ mapping, parts }) =>
    parts.flatMap(({ from, to, giftQty, sellingQty }) => [
      moveAt(mapping.SellingItemID, from, -sellingQty),
      moveAt(mapping.GiftItemID, to, giftQty),
    ]),
  );
const moveAt = (
  ItemID: number,
  { ItemStatusID, ItemBatch, BatchID }: StockPlace,
  Qty: number,
): StockMove => ({
  ItemID,
  ItemStatusID,
  ItemBatch,
  BatchID,
  Qty,
});

const movesOf = (voucher: Voucher, part: PricedPart, sign: 1 | -1): StockMove[] =>
  voucher.filled
    .filter(({ ItemIsService }) => !ItemIsService)
    .flatMap(({ ItemID, [part]: { places } }) =>
      places
        .filter(({ TotalQty }) => TotalQty > 0)
        .map(({ ItemStatusID, ItemBatch, BatchID, TotalQty, TotalCWQty }) => ({
          ItemID,
          ItemStatusID,
          ItemBatch,
          BatchID,
          Qty: sign * TotalQty,
          CWQty: sign * TotalCWQty,
        })),
    );
