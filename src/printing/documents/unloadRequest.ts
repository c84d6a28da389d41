/** What a salesman wants to unload: how much of each item in which state, and the batches that it comes from. */
import { grouped, sumOf } from '../../base/arrays.ts';
import { namesAs, sql } from '../../data/sql.ts';
import type { ItemBatch } from '../../data/tables/stock.ts';
import { type LoadHeader, loadHeader, type PrintedGoods } from '../goods.ts';
import { named } from '../headers.ts';
import { namesOf, totalUnitText, unitText } from '../lines.ts';
import { type PaperReader, printedDocument } from '../printedDocument.ts';

type Key = [type: number, number: string];

const HEADER = sql<LoadHeader, Key>`
  SELECT h.LoadRequestType AS LoadTypeID, h.LoadRequestNumber AS LoadNumber, h.LoadRequestDate AS LoadDate,
    h.LoadRequestBarcode AS LoadBarcode, h.VanID, s.StoreID, ${named('s.StoreDesc', 'WHName')}
  FROM bfruLoadRequestHeader h
  LEFT JOIN bfrdStore s ON s.StoreID = (
    SELECT RecipientStoreID FROM (SELECT LoadRequestType, LoadRequestNumber, RecipientStoreID FROM bfruLoadRequestDetail
      UNION ALL SELECT LoadRequestType, LoadRequestNumber, RecipientStoreID FROM bfruLoadRequestBatchDetail)
    WHERE LoadRequestType = h.LoadRequestType AND LoadRequestNumber = h.LoadRequestNumber LIMIT 1)
  WHERE h.LoadRequestType = ? AND h.LoadRequestNumber = ?`;

interface Line extends PrintedGoods {
  ItemStatusID: number;
  ItemBatch: string;
}

const goodsIn = <More = unknown>(table: string, more = '') => sql<Line & More, Key>`
  SELECT i.*, ${more} d.ItemBatch, d.ItemQty AS ItemQtyInt, d.ItemStatusID, ${named('s.ItemStatusDesc', 'ItemStatus')},
    ${namesAs('s.ItemStatusDesc', 'ItemStatusDesc')}
  FROM ${table} d JOIN bfrdItem i ON i.ItemID = d.ItemID
  LEFT JOIN bfrdItemStatus s ON s.ItemStatusID = d.ItemStatusID
  WHERE d.LoadRequestType = ? AND d.LoadRequestNumber = ? ORDER BY d.Id`;

const GOODS = goodsIn('bfruLoadRequestDetail');
const BATCHES = goodsIn<ItemBatch>(
  'bfruLoadRequestBatchDetail',
  `d.BatchID, d.BatchNumber, d.BatchBarcode, d.BatchGRNumber, d.LotNumber, d.ProductionDate, d.ExpiryDate, d.GRNDate, d.WHReceivedDate,
    d.BestBeforeDate, d.BatchCostPrice, d.BatchCode1, d.BatchCode2, d.BatchCode3, d.BatchCode4, d.BatchCode5, d.BatchCode6,
    (SELECT BatchCreationDate FROM bfrdItemBatch b WHERE b.BatchID = d.BatchID AND b.ItemID = d.ItemID) AS BatchCreationDate,`,
);

async function read(reader: PaperReader) {
  const { app, tx, VoucherNumber, VoucherType } = reader;
  const header = await tx.getRecord(HEADER, VoucherType, VoucherNumber);
  const goods = await tx.getData(GOODS, VoucherType, VoucherNumber);
  const batches = await tx.getData(BATCHES, VoucherType, VoucherNumber);
  if (!header) return { LoadOrderHeader: [], LoadOrderDetail: [], LoadOrderBatchDetail: [] };
  // Batches of one state are told together first.
  const states = [...grouped(batches, ({ ItemID, ItemStatusID }) => `${ItemID} ${ItemStatusID}`).values()];
  const lines = [
    ...goods,
    ...states.map((of) => ({ ...of[0]!, ItemBatch: '', ItemQtyInt: sumOf(of, (one) => one.ItemQtyInt) })),
  ];
  const printed = (line: Line) => ({
    ...line,
    ...namesOf(app, line),
    LoadItemQty: line.ItemQtyInt,
    LoadItemQtyStr: unitText(app, line, line.ItemQtyInt),
  });
  return {
    LoadOrderHeader: [
      {
        ...(await loadHeader(reader, header)),
        TotalQty: sumOf(lines, ({ ItemQtyInt }) => ItemQtyInt),
        TotalQtyStr: totalUnitText(app, lines, 'ItemQtyInt'),
      },
    ],
    LoadOrderDetail: lines.map(printed),
    LoadOrderBatchDetail: batches.map(printed),
  };
}

export default printedDocument({
  codes: ['UNLOADREQUEST'],
  layout: 49,
  needs: ['LoadOrderHeader', 'LoadOrderDetail', 'LoadOrderBatchDetail'],
  read,
  log: {
    saved: 'unloadOrder',
    draft: 'manualUnloadDraft',
    type: 'LoadTypeID',
    number: 'LoadNumber',
    date: 'LoadDate',
  },
});
