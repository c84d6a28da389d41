/** What the van holds now, in its states and batches: `app.printing.print(VAN_STOCK)`. */
import type { Transaction } from '../../data/database/Transaction.ts';
import { type Statement, sql } from '../../data/sql.ts';
import { inAll, languageColumns, named } from '../headers.ts';
import { type NamedItem, namesOf, totalUnitText, unitText } from '../lines.ts';
import { printedDocument } from '../printedDocument.ts';

interface HeldGoods extends NamedItem {
  ItemQtyInt: number;
}

/** Each place where goods lie, with as much as there is. Services lie nowhere. */
const heldIn = (table: string, columns: string): Statement<HeldGoods, [classId: number]> => sql`
  SELECT i.*, q.OwnerItemQty AS ItemQtyInt, q.ItemBatch, q.ItemStatusID, ${named('s.ItemStatusDesc', 'ItemStatus')},
    max(coalesce(p.PListSellPrice1, 0), 0) AS ItemPrice, ${columns}
  FROM ${table} q
  JOIN bfrdItem i ON i.ItemID = q.ItemID AND i.ItemIsService = 0
  LEFT JOIN bfrdItemStatus s ON s.ItemStatusID = q.ItemStatusID
  LEFT JOIN bfrdPriceList p ON p.ItemID = q.ItemID AND p.ClassID = ?
  LEFT JOIN bfrdItemBatch b ON b.ItemID = q.ItemID AND b.BatchNumber = q.ItemBatch
  WHERE q.OwnerItemQty > 0 ORDER BY i.SalesSequence, i.ItemID, s.ItemStatusSequence, q.Id`;

const GOODS = heldIn('bfrdOwnerItemQty', 'q.ItemBatchTo');
const BATCHES = heldIn('bfrdOwnerItemBatchQty', 'q.BatchID, b.ExpiryDate, b.ProductionDate');

const VAN = sql<{ VanNumber: string | null }, [vanId: number]>`
  SELECT VanNumber, ${languageColumns('VanDesc', 'VanDesc')} FROM bfrdOwnerVan WHERE VanID = ?`;

/** The salesman and his van, as the lists of goods name them. */
export const vanOf = (tx: Transaction, vanId: number) => tx.getRecord(VAN, vanId);

export default printedDocument({
  codes: ['VANSTOCK'],
  layout: 13,
  needs: ['VanStockHeader', 'VanStockDetail'],
  async read({ app, tx }) {
    const { core, tolka } = app;
    const classId = tolka.getSetting('VanStockValClass', 0);
    const [owner, van, goods, batches, { CurrentVanValue }] = await Promise.all([
      tolka.getOwner(tx),
      vanOf(tx, core.getIntSetting('VanID', 0)),
      tx.getData(GOODS, classId),
      tx.getData(BATCHES, classId),
      tolka.getCurrentVanSize(tx),
    ]);
    const printed = (line: HeldGoods) => ({
      ...line,
      ...namesOf(app, line),
      ItemQty: unitText(app, line, line.ItemQtyInt),
    });
    return {
      VanStockHeader: [
        {
          OwnerName: owner?.OwnerDescLan1,
          ...inAll('OwnerName', (n) => owner?.[`OwnerDescLan${n}`]),
          SupervisorName: owner?.SupervisorNameLan1,
          ...inAll('SupervisorName', (n) => owner?.[`SupervisorNameLan${n}`]),
          ...van,
          PrintDate: core.getDate(),
          TotalQty: goods.reduce((total, { ItemQtyInt }) => total + ItemQtyInt, 0),
          TotalQtyStr: totalUnitText(app, goods, 'ItemQtyInt'),
          VanStockValue: CurrentVanValue,
        },
      ],
      VanStockDetail: goods.map(printed),
      VanStockBatchDetail: batches.map(printed),
    };
  },
  log: { saved: 'vanStock' },
});
