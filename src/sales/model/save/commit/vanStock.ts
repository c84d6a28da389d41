/** What is sold leaves the van. It may hold less by now than when the voucher was filled. */
import { sql } from '../../../../data/sql.ts';
import type { CommitStep } from '../saveVoucher.ts';

/** The ids come as a JSON list. */
const SHORT_ITEM = sql<{ ItemNameLan1: string | null; ItemNumber: string }, [itemIds: string]>`
  SELECT i.* FROM bfrdOwnerItemQty q JOIN bfrdItem i ON i.ItemID = q.ItemID
  WHERE q.OwnerItemQty < 0 AND q.ItemID IN (SELECT value FROM json_each(?)) LIMIT 1`;

const leaveVan: CommitStep = async (tx, save, { app, voucher }) => {
  const moves = voucher.filled
    .filter(({ ItemIsService }) => !ItemIsService)
    .flatMap(({ ItemID, Invoice }) =>
      Invoice.places
        .filter(({ TotalQty }) => TotalQty > 0)
        .map((place) => ({
          ItemID,
          ItemStatusID: place.ItemStatusID,
          ItemBatch: place.ItemBatch,
          BatchID: place.BatchID,
          Qty: -place.TotalQty,
        })),
    );
  if (moves.length === 0) return;
  await app.tolka.moveVanStock(tx, moves);
  const short = await tx.getRecord(SHORT_ITEM, JSON.stringify(moves.map(({ ItemID }) => ItemID)));
  if (short) save.refuse('VanHoldsLess', app.core.lan(short, 'ItemName'));
};
export default leaveVan;
