/** What a salesman has taken of goods that a warehouse had prepared, beside what was ordered and what stood ready. */
import { sumOf } from '../../base/arrays.ts';
import { toTolkaDate } from '../../base/dates.ts';
import { anyName, namesAs, sql } from '../../data/sql.ts';
import { type PrintedGoods, people } from '../goods.ts';
import { typeNames } from '../headers.ts';
import { namesOf, totalUnitText } from '../lines.ts';
import type { PrintRow } from '../printData.ts';
import { printedDocument } from '../printedDocument.ts';

interface Header extends PrintRow {
  StockIODate: string;
  StockIOPrepareDate: string | null;
  StockIOApproveDate: string | null;
}

interface Line extends PrintedGoods {
  StockIOItemQty: number;
  PASItemQty: number;
  OwnerItemQty: number;
}

type Key = [type: number, number: string];

/** A load comes from somebody, an unload goes to him: a store, or another salesman. */
const HEADER = sql<Header, Key>`
  SELECT h.StockIONumber AS AutoLoadNumber, h.StockIODate, h.StockIOPrepareDate, h.StockIOApproveDate,
    coalesce(s.StoreID, '') AS LoadFromStoreID, coalesce(${anyName('s.StoreDesc')}, '') AS LoadFromStoreDescLan1,
    coalesce(o.ToOwnerID, -1) AS LoadFromOwnerID, coalesce(o.ToOwnerDescLan1, '') AS LoadFromOwnerDescLan1,
    coalesce(o.ToOwnerDescLan2, '') AS LoadFromOwnerDescLan2
  FROM bfruStockIOHeader h
  LEFT JOIN bfrdStore s ON s.StoreID = iif(h.StockIOType = 32, h.TransferorStoreID, h.RecipientStoreID)
  LEFT JOIN bfrdToOwner o ON o.ToOwnerID = iif(h.StockIOType = 32, h.TransferorOwnerID, h.RecipientOwnerID)
  WHERE h.StockIOType = ? AND h.StockIONumber = ?`;

const LINES = sql<Line, Key>`
  SELECT i.*, d.ItemBatch, d.OwnerItemQty AS ItemQtyInt, d.StockIOItemQty, d.StockIOBonusQty, d.PASItemQty, d.PASBonusQty,
    d.OwnerItemQty, d.OwnerItemCWQty AS ItemCWQtyInt, d.OwnerBonusQty, d.ItemStatusID, ${anyName('s.ItemStatusDesc')} AS ItemStatus,
    ${namesAs('s.ItemStatusDesc', 'ItemStatusDesc')}
  FROM bfruStockIODetail d
  JOIN bfrdItem i ON i.ItemID = d.ItemID
  JOIN bfrdItemStatus s ON s.ItemStatusID = d.ItemStatusID
  WHERE d.StockIOType = ? AND d.StockIONumber = ? ORDER BY d.Id`;

const TOTALS = ['StockIOItemQty', 'PASItemQty', 'OwnerItemQty'] as const;

export default printedDocument({
  codes: ['STOCKIOLOAD', 'STOCKIOUNLOAD'],
  layout: 5,
  needs: ['AutoLoadHeader', 'AutoLoadDetail'],
  async read(reader) {
    const { app, tx, VoucherNumber, VoucherType } = reader;
    const header = await tx.getRecord(HEADER, VoucherType, VoucherNumber);
    const lines = await tx.getData(LINES, VoucherType, VoucherNumber);
    if (!header) return { AutoLoadHeader: [], AutoLoadDetail: [] };
    const { AutoLoadType, ...names } = await typeNames(reader, 'AutoLoadType', VoucherType);
    const totals = TOTALS.flatMap((column) => [
      [`Total${column}`, sumOf(lines, (line) => line[column])],
      [`Total${column}Str`, totalUnitText(app, lines, column)],
    ]);
    return {
      AutoLoadHeader: [
        {
          ...header,
          ...names,
          AutoLoadTypeID: AutoLoadType,
          ...(await people(app, tx, 'OwnerName')),
          StockIODate: toTolkaDate(header.StockIODate),
          StockIOPrepareDate: toTolkaDate(header.StockIOPrepareDate) ?? header.StockIOPrepareDate,
          StockIOApproveDate: toTolkaDate(header.StockIOApproveDate) ?? header.StockIOApproveDate,
          PrintDate: app.core.getDate(),
          ...Object.fromEntries(totals),
        },
      ],
      AutoLoadDetail: lines.map((line) => ({ ...line, ...namesOf(app, line) })),
    };
  },
});
