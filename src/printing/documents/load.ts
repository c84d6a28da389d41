/** Goods that went between a warehouse and the van. Both ways are printed alike, with quantities above 0. */
import { namesAs, sql } from '../../data/sql.ts';
import { type LoadHeader, loadHeader, type PrintedGoods, smallestFirst, unitSeparator } from '../goods.ts';
import { named } from '../headers.ts';
import { namesOf, totalUnitText, unitNames, unitText } from '../lines.ts';
import type { PrintRow } from '../printData.ts';
import { type PaperReader, type PrintedDocument, printedDocument } from '../printedDocument.ts';

interface Line extends PrintedGoods {
  ItemCWQtyInt: number;
  ItemWeight: number | null;
}

type Key = [type: number, number: string];

/** The warehouse is at the other end of the van's own store. */
const HEADER = sql<LoadHeader, [...Key, vanStoreId: number]>`
  SELECT h.LoadType AS LoadTypeID, h.LoadNumber, h.LoadDate, h.LoadBarcode, h.VanID, h.LoadStatusID,
    (SELECT sum(abs(LoadItemQty + LoadItemBonusQty)) FROM bfruLoadDetail
      WHERE LoadType = h.LoadType AND LoadNumber = h.LoadNumber) AS TotalQty,
    s.StoreID, ${named('s.StoreDesc', 'WHName')}
  FROM bfruLoadHeader h
  LEFT JOIN bfrdStore s ON s.StoreID = (
    SELECT iif(TransferorStoreID = ?3, RecipientStoreID, TransferorStoreID) FROM bfruLoadDetail
    WHERE LoadType = h.LoadType AND LoadNumber = h.LoadNumber LIMIT 1)
  WHERE h.LoadType = ?1 AND h.LoadNumber = ?2`;

const LINES = sql<Line, Key>`
  SELECT i.*, d.ItemBatch, abs(d.LoadItemQty) AS ItemQtyInt, abs(d.LoadItemCWQty) AS ItemCWQtyInt,
    d.ItemStatusID, ${named('s.ItemStatusDesc', 'ItemStatus')}, ${namesAs('s.ItemStatusDesc', 'ItemStatusDesc')}
  FROM bfruLoadDetail d
  JOIN bfrdItem i ON i.ItemID = d.ItemID
  LEFT JOIN bfrdItemStatus s ON s.ItemStatusID = d.ItemStatusID
  WHERE d.LoadType = ? AND d.LoadNumber = ? ORDER BY d.Id`;

async function read(reader: PaperReader) {
  const { app, tx, VoucherNumber, VoucherType } = reader;
  const vanStore = (await app.tolka.getOwner(tx))?.StoreID ?? 0;
  const header = await tx.getRecord(HEADER, VoucherType, VoucherNumber, vanStore);
  const lines = await tx.getData(LINES, VoucherType, VoucherNumber);
  if (!header) return { LoadOrderHeader: [], LoadOrderDetail: [] };
  return {
    LoadOrderHeader: [{ ...(await loadHeader(reader, header)), TotalQtyStr: totalOf(reader, lines) }],
    LoadOrderDetail: lines.map((line) => ({
      ...line,
      ...namesOf(app, line),
      ...unitsOf(line, (field, unit) => unitNames(app, field, unit)),
      LoadItemQty: line.ItemQtyInt,
      LoadItemCWQty: line.ItemCWQtyInt,
      ItemSmartWeight: (line.ItemQtyInt * (line.IsCWItem ? 1 : (line.ItemWeight ?? 0))) / 1000,
      ItemSmartQTYDesc: unitText(app, line, line.IsCWItem ? line.ItemCWQtyInt : line.ItemQtyInt, true),
    })),
  };
}

/** Saved papers begin with the smallest unit. So do drafts of loads, where the separator also stands at the end; those of unloads do not. */
function totalOf({ app, isDraft, VoucherCode }: PaperReader, lines: readonly Line[]): string {
  if (!isDraft) return smallestFirst(app, lines);
  return VoucherCode === 'LOADORDER'
    ? smallestFirst(app, lines) + unitSeparator(app)
    : totalUnitText(app, lines, 'ItemQtyInt');
}

/** The names of all its units, as only these layouts call them. */
const unitsOf = (line: Line, names: (field: string, unit: number | null | undefined) => PrintRow): PrintRow =>
  Object.assign(
    {},
    ...([1, 2, 3, 4] as const).flatMap((n) => [
      names(`ItemUnit${n}Desc`, line[`ItemUnitID${n}`]),
      names(`ItemCWUnit${n}Desc`, line[`ItemCWUnitID${n}`]),
    ]),
  );

const paper = (code: string, log: Pick<NonNullable<PrintedDocument['log']>, 'saved' | 'draft'>) =>
  printedDocument({
    codes: [code],
    layout: 4,
    needs: ['LoadOrderHeader', 'LoadOrderDetail'],
    read,
    isDirect: true,
    log: { ...log, type: 'LoadTypeID', number: 'LoadNumber', date: 'LoadDate' },
  });

export default [
  paper('LOADORDER', { saved: 'loadOrder', draft: 'manualLoadDraft' }),
  paper('UNLOADORDER', { saved: 'unloadOrder', draft: 'manualUnloadDraft' }),
  paper('STOREADJUSTMENT', { saved: 'loadOrder' }),
];
