/** Goods that went from van to van. Both salesmen have the same paper, each under his own number. */
import { toTolkaDate } from '../../base/dates.ts';
import { namesAs, sql } from '../../data/sql.ts';
import { goodsLine, type PrintedGoods } from '../goods.ts';
import { named, typeNames } from '../headers.ts';
import type { PrintRow } from '../printData.ts';
import { printedDocument } from '../printedDocument.ts';

interface Header extends PrintRow {
  ItemExchangeTypeID: number;
  ItemExchangeNumber: string;
  ItemExchangeDateTime: string;
}

type Key = [type: number, number: string];

const HEADER = sql<Header, Key>`
  SELECT ItemExchangeType AS ItemExchangeTypeID, ItemExchangeNumber, ItemExchangeDate AS ItemExchangeDateTime, ItemExchangeNote,
    ItemExchangeRefNo,    '' AS PrintStatus, TransferorOwnerID AS SenderID, RecipientOwnerID AS RecipientID,
    ${named('TransferorOwnerDesc', 'SenderName')}, ${named('RecipientOwnerDesc', 'RecipientName')}
  FROM bfruItemExchangeHeader WHERE ItemExchangeType = ? AND ItemExchangeNumber = ?`;

/** Of an item that only the colleague carries nothing but its id is known. */
const LINES = sql<PrintedGoods, Key>`
  SELECT i.*, d.ItemID, coalesce(i.ItemNumber, '' || d.ItemID) AS ItemNumber,
    coalesce(i.ItemNameLan1, '' || d.ItemID) AS ItemNameLan1, coalesce(i.NumberOfUnits, 1) AS NumberOfUnits,
    d.ItemQty AS ItemQtyInt, d.ItemCWQty AS ItemCWQtyInt, d.ItemBatch, d.ItemStatusID,
    ${named('s.ItemStatusDesc', 'ItemStatus')}, ${namesAs('s.ItemStatusDesc', 'ItemStatusDesc')}
  FROM bfruItemExchangeDetail d LEFT JOIN bfrdItem i ON i.ItemID = d.ItemID
  LEFT JOIN bfrdItemStatus s ON s.ItemStatusID = d.ItemStatusID
  WHERE d.ItemExchangeType = ? AND d.ItemExchangeNumber = ? ORDER BY d.Id`;

export default printedDocument({
  codes: ['ITEMEXCHANGE'],
  layout: 56,
  needs: ['ItemExchangeHeader', 'ItemExchangeDetail'],
  async read(reader) {
    const { app, isDraft, tx, VoucherNumber, VoucherType } = reader;
    const header = await tx.getRecord(HEADER, VoucherType, VoucherNumber);
    if (!header) return { ItemExchangeHeader: [], ItemExchangeDetail: [] };
    const lines = await tx.getData(LINES, VoucherType, VoucherNumber);
    return {
      ItemExchangeHeader: [
        {
          ...header,
          ...(await typeNames(reader, 'ItemExchangeType', VoucherType)),
          ...(isDraft && { ItemExchangeNumber: '' }),
          ItemExchangeDateTime: toTolkaDate(header.ItemExchangeDateTime),
        },
      ],
      ItemExchangeDetail: lines.map((line) => goodsLine(app, line)),
    };
  },
  held: {
    operation: 'GetItemExchangePrint',
    standard: ['dbVersion', 'companyId', 'ownerId'],
    read: async ({ app }, { data = [], data1 = [] }) => ({
      ItemExchangeHeader: data.map((header) => ({
        ...header,
        ItemExchangeDateTime: toTolkaDate(header.ItemExchangeDateTime as string),
      })),
      ItemExchangeDetail: (data1 as unknown as PrintedGoods[]).map((line) => goodsLine(app, line)),
    }),
  },
  isCounted: true,
  log: {
    saved: 'itemExchange',
    draft: 'itemExchangeDraft',
    type: 'ItemExchangeTypeID',
    number: 'ItemExchangeNumber',
    date: 'ItemExchangeDateTime',
  },
});
