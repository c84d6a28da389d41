/** What was counted in the van, beside what it holds when the paper is printed. */
import { toTolkaDate } from '../../base/dates.ts';
import { namesAs, type Statement, sql } from '../../data/sql.ts';
import { type PrintedGoods, people } from '../goods.ts';
import { named, typeNames } from '../headers.ts';
import { namesOf, unitText } from '../lines.ts';
import type { PrintRow } from '../printData.ts';
import { printedDocument } from '../printedDocument.ts';

interface Header extends PrintRow {
  StocktakingDate: string;
  IsByStatus: 0 | 1;
}

type Key = [type: number, number: string];

/** Who has the van next may be the salesman himself. */
const HEADER = sql<Header, Key>`
  SELECT h.StocktakingType AS StockTakingTypeID, h.StocktakingNumber, h.StocktakingNumber AS StockTakingNumber, h.StocktakingDate,
    h.IsByStatus, h.CardName, ${namesAs('r.ReasonUseACDesc', 'ReasonUseACDesc')},
    ${[1, 2, 3, 4].map((n) => `coalesce(t.ToOwnerDescLan${n}, o.OwnerDescLan${n}) AS ToSalesmanNameLan${n}`).join(', ')},
    coalesce(t.ToOwnerDescLan1, o.OwnerDescLan1) AS ToSalesmanName
  FROM bfruStocktakingHeader h
  LEFT JOIN bfrdToOwner t ON t.ToOwnerID = h.ToOwnerID
  LEFT JOIN bfrdOwner o ON o.OwnerID = h.ToOwnerID
  LEFT JOIN bfrdReasonUseAC r ON r.ReasonUseACID = h.ReasonUseACID
  WHERE h.StocktakingType = ? AND h.StocktakingNumber = ?`;

interface Line extends PrintedGoods {
  ItemStatusID: number;
  ItemBatch: string;
}

const STATUS = `${named('s.ItemStatusDesc', 'ItemStatus')}, ${namesAs('s.ItemStatusDesc', 'ItemStatusDesc')}`;

const LINES = sql<Line & { VanQty: number }, Key>`
  SELECT i.*, d.StocktakingItemQty AS ItemQtyInt, d.StocktakingItemCWQty AS ItemCWQtyInt, d.UnloadItemQty, d.VanQty, d.ItemNote,
    d.ItemStatusID, d.ItemBatch, ${STATUS}
  FROM bfruStocktakingDetail d JOIN bfrdItem i ON i.ItemID = d.ItemID
  LEFT JOIN bfrdItemStatus s ON s.ItemStatusID = d.ItemStatusID
  WHERE d.StocktakingType = ? AND d.StocktakingNumber = ? ORDER BY d.Id`;

/** Goods in batches are held together in each state. */
const heldBy = (columns: string): Statement<Line, []> => sql`
  SELECT i.*, sum(q.OwnerItemQty) AS ItemQtyInt, q.ItemStatusID, q.ItemBatch, ${STATUS}
  FROM bfrdOwnerItemQty q JOIN bfrdItem i ON i.ItemID = q.ItemID AND i.ItemIsService = 0
  LEFT JOIN bfrdItemStatus s ON s.ItemStatusID = q.ItemStatusID
  WHERE q.OwnerItemQty > 0 GROUP BY ${columns} ORDER BY i.SalesSequence, i.ItemID, s.ItemStatusSequence, q.Id`;
const HELD_IN_STATES = heldBy('q.ItemID, q.ItemStatusID, q.ItemBatch');
const HELD = heldBy('q.ItemID');

/** The value of `VanStocktakingPrintMode` with which the paper lists what nobody has counted as well. */
const ALL_GOODS = 1;

export default printedDocument({
  codes: ['STOCKTAKING'],
  layout: 12,
  needs: ['StockTakingHeader', 'StockTakingDetail'],
  async read(reader) {
    const { app, tx, VoucherNumber, VoucherType } = reader;
    const header = await tx.getRecord(HEADER, VoucherType, VoucherNumber);
    if (!header) return { StockTakingHeader: [], StockTakingDetail: [] };
    const counted = await tx.getData(LINES, VoucherType, VoucherNumber);
    const held = await tx.getData(header.IsByStatus ? HELD_IN_STATES : HELD);
    const keyOf = ({ ItemBatch, ItemID, ItemStatusID }: Line) =>
      header.IsByStatus ? [ItemID, ItemStatusID, ItemBatch].join() : String(ItemID);
    const inVan = new Map(held.map((line) => [keyOf(line), line.ItemQtyInt]));
    const seen = new Set(counted.map(keyOf));
    const isWhole = app.tolka.getSetting('VanStocktakingPrintMode', 0) === ALL_GOODS;
    const uncounted = isWhole ? held.filter((line) => !seen.has(keyOf(line))) : [];
    const printed = (line: Line, ItemQty: number | null) => {
      const there = inVan.get(keyOf(line));
      return {
        ...line,
        ...namesOf(app, line),
        ItemQty,
        ItemQtyInt: ItemQty ?? 0,
        ItemQtyStr: unitText(app, line, ItemQty ?? 0),
        VanStockAtPrintTime: there ?? 0,
        VanStockAtPrintTimeStr: there === undefined ? '' : unitText(app, line, there),
      };
    };
    return {
      StockTakingHeader: [
        {
          ...header,
          ...(await typeNames(reader, 'StockTakingType', VoucherType)),
          ...(await people(app, tx, 'SalesmanName')),
          StocktakingDate: toTolkaDate(header.StocktakingDate),
          PrintDate: app.core.getDate(),
        },
      ],
      StockTakingDetail: [
        ...counted.map((line) => printed(line, line.ItemQtyInt)),
        ...uncounted.map((line) => printed(line, null)),
      ],
    };
  },
  log: {
    saved: 'stocktaking',
    draft: 'stocktaking',
    type: 'StockTakingTypeID',
    number: 'StockTakingNumber',
  },
});
