/** What a salesman has asked a warehouse for: goods to load, or to take back. */
import { sumOf } from '../../base/arrays.ts';
import { toTolkaDate } from '../../base/dates.ts';
import { anyName, namesAs, sql } from '../../data/sql.ts';
import { goodsLine, type PrintedGoods, people, vanOf } from '../goods.ts';
import { named, typeNames } from '../headers.ts';
import { totalUnitText } from '../lines.ts';
import type { PrintRow } from '../printData.ts';
import { printedDocument } from '../printedDocument.ts';

interface Header extends PrintRow {
  RequestDate: string;
  StockRequestNumber: string;
}

type Key = [type: number, number: string];

const HEADER = sql<Header, Key>`
  SELECT h.SRType AS StockRequestTypeID, h.SRNumber AS StockRequestNumber, h.SRDate AS RequestDate, h.SRStatus, h.SRLoadDate,
    h.StoreID, ${named('s.StoreDesc', 'WHName')}
  FROM bfruSRHeader h LEFT JOIN bfrdStore s ON s.StoreID = h.StoreID
  WHERE h.SRType = ? AND h.SRNumber = ?`;

/** What has no price counts nothing. */
const LINES = sql<
  PrintedGoods & { ItemPriceUnit1: number; ItemStatusID: number | null },
  [...Key, classId: number]
>`
  SELECT i.*, d.SRQty AS ItemQtyInt, d.SRCWQty AS ItemCWQtyInt, d.ItemStatusID, ${anyName('s.ItemStatusDesc')} AS ItemStatus,
    ${namesAs('s.ItemStatusDesc', 'ItemStatusDesc')}, max(coalesce(p.PListSellPrice1, 0), 0) AS ItemPriceUnit1
  FROM bfruSRDetail d
  JOIN bfrdItem i ON i.ItemID = d.ItemID
  LEFT JOIN bfrdItemStatus s ON s.ItemStatusID = coalesce(d.ItemStatusID, 0)
  LEFT JOIN bfrdPriceList p ON p.ItemID = d.ItemID AND p.ClassID = ?3
  WHERE d.SRType = ?1 AND d.SRNumber = ?2 ORDER BY d.Id`;

export default printedDocument({
  codes: ['STOCKREQUEST', 'STOCKUNLOADRQST'],
  layout: 11,
  needs: ['StockRequestHeader', 'StockRequestDetail'],
  async read(reader) {
    const { app, isDraft, tx, VoucherNumber, VoucherType } = reader;
    const { core, tolka, utils } = app;
    const header = await tx.getRecord(HEADER, VoucherType, VoucherNumber);
    const lines = await tx.getData(
      LINES,
      VoucherType,
      VoucherNumber,
      tolka.getSetting('VanStockValClass', 0),
    );
    if (!header) return { StockRequestHeader: [], StockRequestDetail: [] };
    return {
      StockRequestHeader: [
        {
          ...header,
          ...(await typeNames(reader, 'StockRequestType', VoucherType)),
          ...(await people(app, tx, 'OwnerName')),
          ...(await vanOf(app, tx)),
          StockRequestNumber: isDraft ? '' : header.StockRequestNumber,
          StockRequestDate: toTolkaDate(header.RequestDate),
          RequestDate: toTolkaDate(header.RequestDate),
          SourceName: '',
          PrintDate: core.getDate(),
          TotalQty: sumOf(lines, ({ ItemQtyInt }) => ItemQtyInt),
          TotalQtyStr: totalUnitText(app, lines, 'ItemQtyInt'),
          SRTotalValue: utils.toMoney(
            sumOf(lines, ({ ItemPriceUnit1, ItemQtyInt }) => ItemQtyInt * ItemPriceUnit1),
          ),
        },
      ],
      StockRequestDetail: lines.map((line) => ({
        ...goodsLine(app, line),
        // Drafts say it by its number there. Its names have fields of their own.
        ...(isDraft && { ItemStatus: line.ItemStatusID ?? 0 }),
      })),
    };
  },
  log: {
    saved: 'stockRequest',
    draft: 'stockRequestDraft',
    type: 'StockRequestTypeID',
    number: 'StockRequestNumber',
  },
});
