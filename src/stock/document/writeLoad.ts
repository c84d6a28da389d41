/**
 * Writes goods that go between a warehouse and the van: the rows that the company gets, with quantities below 0 for what leaves the van, and
 * what moves in the van's stock.
 */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import { refuseDoubled, type StockMove, shortItem } from '../../core/product/vanStock.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { bfruLoadDetail, bfruLoadHeader, type Load } from '../../data/tables/loads.ts';
import { SOUND } from '../../data/tables/stock.ts';
import type { NumberedDocument } from '../../documents/confirmDocument.ts';
import type { GoodsItem, GoodsPlace } from '../../documents/Goods.ts';
import { isToldOneByOne } from '../../documents/places.ts';
import { broughtIn, type MovingGoods, takenFromVan } from '../../documents/vanMoves.ts';
import { readVanPlaces } from '../../documents/vanPlaces.ts';
import type { StockItem } from './queries.ts';
import type { StockDraft } from './StockDocumentController.ts';
import type { StockLine } from './stockKinds.ts';

/** Goods of an item at a place. */
export interface LoadedGoods extends MovingGoods {
  line: GoodsItem & Pick<StockItem, 'ItemUnitListID' | 'ItemCWUnitID1'>;
  /** The place of the item on the document. */
  LoadItemSequence: number;
  place: GoodsPlace;
  /** Of all that the document has of the item. */
  pieces: number;
}

export interface LoadHeader extends Partial<Pick<Load, 'DocumentNumber' | 'DocumentType' | 'LoadNote'>> {
  /** Into the van, or out of it. */
  isIn: boolean;
  /** The store that the van stands for, and the one at the other end. */
  vanStore: number | null;
  StoreID: number | null;
}

export async function writeLoad(
  tx: Transaction,
  save: DocumentSave,
  draft: StockDraft,
  { signed, vou }: NumberedDocument,
): Promise<void> {
  const { app, goods, header, kind, van } = draft;
  const isIn = kind.way === 'in';
  const noBatch = app.tolka.getSetting('ItemBatchStaticValue', '');
  const loaded = goods.lines.flatMap((line, LoadItemSequence) =>
    line.ItemQty > 0
      ? placesOf(line, noBatch).map((place) => ({ line, LoadItemSequence, place, pieces: line.ItemCWQty }))
      : [],
  );
  const load: LoadHeader = {
    isIn,
    vanStore: van.owner?.StoreID ?? null,
    StoreID: header.StoreID,
    LoadNote: header.PaymentNote || null,
    DocumentNumber: header.LoadRefNumber || null,
  };
  await insertLoad(save, { signed, vou }, load, loaded);
  if (!draft.isForPaper) await moveLoad(app, tx, save, vou, isIn, loaded);
}

/** The rows that the company gets. */
export async function insertLoad(
  save: DocumentSave,
  { signed, vou }: NumberedDocument,
  { isIn, StoreID, vanStore, ...header }: LoadHeader,
  loaded: readonly LoadedGoods[],
): Promise<void> {
  const sign = isIn ? 1 : -1;
  const { HHUserID, RouteID, VanID } = save.madeBy;
  const load = {
    LoadType: vou.VouTypeID,
    LoadNumber: vou.VouNumber,
    HHUserID,
    VanID,
    LoadStatusID: 'A',
    LoadDate: save.date,
    LoadFiscDate: save.fiscDate,
  };
  await save.insert(bfruLoadHeader, [
    {
      ...load,
      LoadSerial: vou.CurrentSerial,
      LoadBarcode: vou.VouBarcode,
      RouteID,
      LoadPrintout: 0,
      ...signed,
      ...header,
    },
  ]);
  await save.insert(
    bfruLoadDetail,
    loaded.map(({ line, LoadItemSequence, pieces, place }) => ({
      ...load,
      ItemID: line.ItemID,
      ItemUnitListID: line.ItemUnitListID,
      LoadItemSequence,
      TransferorStoreID: isIn ? StoreID : vanStore,
      RecipientStoreID: isIn ? vanStore : StoreID,
      ItemBatch: place.ItemBatch,
      ItemBatchTo: place.ItemBatchTo || place.ItemBatch,
      ItemStatusID: place.ItemStatusID,
      LoadItemQty: sign * place.ItemQty,
      LoadItemCWQty: sign * pieces + 0,
      LoadItemBonusQty: 0,
      LoadItemBonusCWQty: 0,
      LoadItemSupervisorCWQty: 0,
      LoadItemWHMCWQty: 0,
      ItemCWUnitID: line.IsCWItem ? (line.ItemCWUnitID1 ?? 0) : 0,
      ItemCWNominalQty: line.IsCWItem ? (line.ItemCWNominalQty ?? 0) : 0,
    })),
  );
}

/** What changes in the van. It may hold less by now than when the goods were entered. */
export async function moveLoad(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  vou: NumberedVoucher,
  isIn: boolean,
  loaded: readonly LoadedGoods[],
): Promise<void> {
  const moves: StockMove[] = isIn ? loaded.map(broughtIn) : takenFromVan(await readVanPlaces(tx), loaded);
  await app.tolka.moveVanStock(tx, vou, moves);
  const short = isIn ? undefined : await shortItem(tx, moves);
  if (short) save.refuse('VanHoldsLess', app.core.lan(short, 'ItemName'));
  await refuseDoubled(tx, save, moves);
  await save.demand(app.action.ConfirmLoad(tx, vou.VouTypeID, vou.VouNumber, save.date));
}

/** What has no place to be told lies, sound, where goods without a batch do. */
const placesOf = (line: StockLine, ItemBatch: string): readonly GoodsPlace[] =>
  line.places.length > 0 || isToldOneByOne(line)
    ? line.places.filter(({ ItemQty }) => ItemQty > 0)
    : [
        {
          ItemStatusID: SOUND,
          ItemBatch,
          BatchID: 0,
          ExistQty: 0,
          ExistCWQty: 0,
          ItemStatusDescLan1: null,
          ItemStatusDescLan2: null,
          ItemStatusDescLan3: null,
          ItemStatusDescLan4: null,
          ItemQty: line.ItemQty,
          ItemCWQty: line.ItemCWQty,
        },
      ];

/** The value of the goods, by what each counts against the limit of the van. */
export const loadValue = (lines: readonly StockLine[]): number =>
  sumOf(lines, ({ ItemPriceUnit1, ItemQty }) => ItemQty * Math.max(0, ItemPriceUnit1));
export const loadSize = (lines: readonly StockLine[]): number =>
  sumOf(lines, ({ ItemQty, ItemSize }) => ItemQty * ItemSize);
