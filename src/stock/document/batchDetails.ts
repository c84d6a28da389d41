/** The batches from which goods go back, with all that the company knows of them. */
import { html, nothing } from 'lit';
import { RecordStore } from '../../data/RecordStore.ts';
import { sql } from '../../data/sql.ts';
import type { ItemBatch } from '../../data/tables/stock.ts';
import type { GoodsPlace } from '../../documents/Goods.ts';
import { icon } from '../../kit/icon.ts';
import { showItemQtyDetails } from '../../ui/item-qty-details/showItemQtyDetails.ts';
import type { StockDocumentController } from './StockDocumentController.ts';
import type { StockLine } from './stockKinds.ts';
import texts from './texts.ts';

const BATCH = sql<ItemBatch, [batchId: number]>`SELECT * FROM bfrdItemBatch WHERE BatchID = ?`;

export const batchesOf = ({ places }: StockLine): readonly GoodsPlace[] =>
  places.filter(({ BatchID, ItemQty }) => BatchID > 0 && ItemQty > 0);

export const batchesKey = (screen: StockDocumentController, line: StockLine) =>
  batchesOf(line).length > 0
    ? html`<button class="state" key="BatchDetails">${icon('info')}${screen.text(texts.batches)}</button>`
    : nothing;

/** The arrows lead to the other items in batches. */
export async function showBatches(screen: StockDocumentController, line: StockLine): Promise<void> {
  const inBatches = screen.summary.rows.filter((one) => batchesOf(one).length > 0);
  const rows = await screen.data.transaction((tx) =>
    Promise.all(
      inBatches.map(async (one) => {
        const batches = batchesOf(one).map(async (place) => ({
          ...(await tx.getRecord(BATCH, place.BatchID)),
          ...place,
        }));
        return { ...one, itemQtyDetails: new RecordStore<GoodsPlace>(await Promise.all(batches)) };
      }),
    ),
  );
  await showItemQtyDetails(screen, {
    itemRecord: rows.find(({ ItemID }) => ItemID === line.ItemID)!,
    itemStore: { rows },
    quantity: ({ ItemQty }: GoodsPlace) => ItemQty,
  });
}
