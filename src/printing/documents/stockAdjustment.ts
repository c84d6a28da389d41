/** What has come into the van or left it without being bought or sold, such as goods that were made into gifts. */
import { toTolkaDate } from '../../base/dates.ts';
import { namesAs, sql } from '../../data/sql.ts';
import { inAll, typeNames } from '../headers.ts';
import { type NamedItem, namesOf } from '../lines.ts';
import type { PrintRow } from '../printData.ts';
import { printedDocument } from '../printedDocument.ts';

interface Header extends PrintRow {
  StockAdjustmentTypeID: number;
  StockAdjustmentDate: string;
}

type Key = [type: number, number: string];

const HEADER = sql<Header, [...Key, ownerId: number]>`
  SELECT h.StockAdjustmentRequestType AS StockAdjustmentTypeID, h.StockAdjustmentRequestNumber AS StockAdjustmentNumber,
    h.StockAdjustmentRequestDate AS StockAdjustmentDate, h.StockAdjustmentRequestNote AS StockAdjustmentNote,
    coalesce(nullif(h.StockAdjustmentRequestReferenceNumber, ''), '-') AS StockAdjustmentReferenceNumber,
    h.StockAdjustmentRequestCustomReason AS StockAdjustmentReason,
    o.OwnerRefNo, o.OwnerDescLan1 AS SalesmanName, ${namesAs('o.OwnerDesc', 'SalesmanName')},
    h.HHUserID, ${namesAs('u.HHUserDesc', 'HHUserDesc')}
  FROM bfruStockAdjustmentRequestHeader h
  LEFT JOIN bfrdOwner o ON o.OwnerID = ?3
  LEFT JOIN bfrdHHUser u ON u.HHUserID = h.HHUserID
  WHERE h.StockAdjustmentRequestType = ?1 AND h.StockAdjustmentRequestNumber = ?2`;

const LINES = sql<NamedItem & { AdjustedQty: number }, Key>`
  SELECT i.*, d.ItemQty AS AdjustedQty, d.ItemStatusID, ${namesAs('s.ItemStatusDesc', 'ItemStatusDesc')}
  FROM bfruStockAdjustmentRequestDetail d
  LEFT JOIN bfrdItem i ON i.ItemID = d.ItemID
  LEFT JOIN bfrdItemStatus s ON s.ItemStatusID = d.ItemStatusID
  WHERE d.StockAdjustmentRequestType = ? AND d.StockAdjustmentRequestNumber = ? ORDER BY d.Id`;

export default printedDocument({
  codes: ['STOCKADJUSTMENT'],
  layout: 209,
  needs: ['StockAdjustmentHeader', 'StockAdjustmentDetail'],
  async read(reader) {
    const { app, tx, VoucherNumber, VoucherType } = reader;
    const ownerId = app.core.getIntSetting('ownerId', 0);
    const header = await tx.getRecord(HEADER, VoucherType, VoucherNumber, ownerId);
    const lines = await tx.getData(LINES, VoucherType, VoucherNumber);
    const complete = async (stored: Header) => ({
      ...stored,
      ...(await typeNames(reader, 'StockAdjustmentType', stored.StockAdjustmentTypeID)),
      StockAdjustmentDate: toTolkaDate(stored.StockAdjustmentDate),
    });
    return {
      StockAdjustmentHeader: header ? [await complete(header)] : [],
      StockAdjustmentDetail: lines.map(({ AdjustedQty, ...line }) => ({
        ...line,
        ...namesOf(app, line),
        ItemQty: Math.abs(AdjustedQty),
        // Layouts compare these words, and say them in their own language.
        ...inAll('AdjustmentTypeDesc', () => (AdjustedQty < 0 ? 'Out' : 'In')),
      })),
    };
  },
  isDirect: true,
  isCounted: true,
  log: {
    saved: 'stockAdjustment',
    draft: 'stockAdjustmentDraft',
    type: 'StockAdjustmentTypeID',
    number: 'StockAdjustmentNumber',
    date: 'StockAdjustmentDate',
  },
});
