/** What is sold leaves the van, and what comes back is in it. It may hold less by now than when the voucher was filled. */
import type { StockMove } from '../../../../core/product/vanStock.ts';
import { sql } from '../../../../data/sql.ts';
import type { StockPlace } from '../../../../documents/places.ts';
import { sellsOnline } from '../../onlineSales.ts';
import type { Voucher } from '../../Voucher.ts';
import type { PricedPart } from '../../voucherKinds.ts';
import type { CommitStep } from '../draft.ts';

const of = (column: keyof StockMove): string => `json_extract(sold.value, '$.${column}')`;

/**
 * Of a state or a batch there may be too little although the van has enough of the item. What the company counts below nothing
 * elsewhere is no matter of this document. The moves come as a JSON list.
 */
const SHORT_ITEM = sql<{ ItemNameLan1: string | null; ItemNumber: string }, [moves: string]>`
  SELECT i.* FROM json_each(?) sold JOIN bfrdItem i ON i.ItemID = ${of('ItemID')} WHERE
    EXISTS (SELECT 1 FROM bfrdOwnerItemQty q WHERE q.OwnerItemQty < 0 AND q.ItemID = i.ItemID
      AND q.ItemStatusID = ${of('ItemStatusID')} AND (${of('BatchID')} > 0 OR q.ItemBatch = ${of('ItemBatch')}))
    OR EXISTS (SELECT 1 FROM bfrdOwnerItemBatchQty q WHERE q.OwnerItemQty < 0 AND q.ItemID = i.ItemID
      AND q.ItemStatusID = ${of('ItemStatusID')} AND q.BatchID = ${of('BatchID')})
  LIMIT 1`;

export const moveVan: CommitStep = async (tx, save, { app, stamp, voucher }) => {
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
  const sold = [...converted, ...invoiced];
  if (sold.length === 0) return;
  const short = await tx.getRecord(SHORT_ITEM, JSON.stringify(sold));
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
  ...{ ItemID, ItemStatusID, ItemBatch, BatchID, Qty },
});

const movesOf = (voucher: Voucher, part: PricedPart, sign: 1 | -1): StockMove[] =>
  voucher.filled
    .filter(({ ItemIsService }) => !ItemIsService)
    .flatMap(({ ItemID, [part]: { places } }) =>
      places
        .filter(({ TotalQty }) => TotalQty > 0)
        .map(({ ItemStatusID, ItemBatch, BatchID, TotalQty, TotalCWQty }) => ({
          ...{ ItemID, ItemStatusID, ItemBatch, BatchID },
          Qty: sign * TotalQty,
          CWQty: sign * TotalCWQty,
        })),
    );
