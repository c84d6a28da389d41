/** Writes a count of the van, and what settles it: what is missing is paid for, what goes back leaves the van, what is over comes into its books. */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { Owner } from '../../data/tables/owner.ts';
import {
  bfruStockTakingDocuments,
  bfruStocktakingDetail,
  bfruStocktakingHeader,
  type Stocktaking,
} from '../../data/tables/stocktakings.ts';
import { makeAgain, type NumberedDocument } from '../../documents/confirmDocument.ts';
import type { Amount } from '../../documents/Goods.ts';
import type { MadeSettlement, Shortage } from '../../sales/model/settlement.ts';
import { insertLoad, type LoadedGoods, moveLoad } from '../document/writeLoad.ts';
import type { Count, CountedPlace, CountLine } from './Count.ts';
import type { SettlingMode } from './modes.ts';
import { readCount } from './queries.ts';

export type CountHeader = Pick<Stocktaking, 'ToOwnerID' | 'ReasonUseACID' | 'CardName'>;

export interface CountDraft {
  app: App;
  count: Count;
  header: CountHeader;
  notes: ReadonlyMap<number, string>;
  owner: Owner | undefined;
  /** Nothing where the count changes nothing. */
  mode: SettlingMode | undefined;
}

/** The invoice over what is missing; none where nothing is. */
export type MadeInvoice = Extract<MadeSettlement, { ok: true }>['documents'] | undefined;

/** All places at which somebody has looked, with their lines. */
const countedPlaces = (count: Count): readonly { line: CountLine; place: CountedPlace }[] =>
  count.entered.flatMap((line) =>
    line.allPlaces.filter(({ IsChecked }) => IsChecked === 1).map((place) => ({ line, place })),
  );

export const shortagesOf = (count: Count): Shortage[] =>
  countedPlaces(count)
    .filter(({ place }) => place.ShortQty > 0)
    .map(({ line: { ItemID }, place }) => ({
      ItemID,
      place,
      ItemQty: place.ShortQty,
      ItemCWQty: -place.MinusCWQty,
    }));

/** The rows of the count alone. Its draft is printed from them as well. */
export async function insertCount(
  save: DocumentSave,
  { count, header, mode, notes, owner }: CountDraft,
  { vou }: NumberedDocument,
): Promise<void> {
  const { HHUserID, RouteID, VanID } = save.madeBy;
  const stocktaking = {
    StocktakingType: vou.VouTypeID,
    StocktakingNumber: vou.VouNumber,
    HHUserID,
    VanID,
    StocktakingStatusID: 'A',
    StocktakingDate: save.date,
    StocktakingFiscDate: save.fiscDate,
  };
  await save.insert(bfruStocktakingHeader, [
    {
      ...stocktaking,
      ...header,
      RouteID,
      StoreID: owner?.StoreID ?? null,
      StocktakingSerial: vou.CurrentSerial,
      StocktakingBarcode: vou.VouBarcode,
      IsByStatus: mode ? 1 : 0,
    },
  ]);
  await save.insert(
    bfruStocktakingDetail,
    countedPlaces(count).map(({ line, place }) => ({
      ...stocktaking,
      ItemID: line.ItemID,
      ItemUnitListID: line.ItemUnitListID,
      ItemStatusID: place.ItemStatusID,
      ItemBatch: place.ItemBatch,
      StocktakingItemQty: place.ItemQty,
      StocktakingItemCWQty: place.StockItemCWQty,
      UnloadItemQty: place.UnloadQty,
      UnloadItemCWQty: place.UnloadItemCWQty,
      VanQty: place.ExistQty,
      VanCWQty: place.ExistCWQty,
      ItemNote: notes.get(line.ItemID) || null,
    })),
  );
}

export async function writeCount(
  tx: Transaction,
  save: DocumentSave,
  draft: CountDraft,
  document: NumberedDocument,
  invoice: MadeInvoice,
): Promise<void> {
  const { app, count, mode } = draft;
  const { vou } = document;
  // What was sold or loaded since nobody has counted.
  const now = await readCount(app, tx, mode);
  const changed = count.entered.find((line) => line.held !== now.line(line.ItemID)?.held);
  if (changed) save.refuse('CountedGoodsMoved', app.core.lan(changed, 'ItemName'));
  await insertCount(save, draft, document);
  if (mode) await settle(tx, save, draft, vou, invoice);
  await save.demand(app.action.onConfirmStocktaking(tx, vou.VouTypeID, vou.VouNumber, save.date));
}

/** First comes what is over, since it may leave the van again at once. */
async function settle(
  tx: Transaction,
  save: DocumentSave,
  draft: CountDraft,
  vou: NumberedVoucher,
  invoice: MadeInvoice,
): Promise<void> {
  const { count } = draft;
  const surplus = await moveGoods(tx, save, draft, vou, true, goodsOf(count, surplusAt));
  if (invoice && !(await invoice.write(tx, save))) makeAgain();
  const unload = await moveGoods(tx, save, draft, vou, false, goodsOf(count, unloadedAt));
  const documents = [invoice?.vou, unload, surplus].filter((one) => one !== undefined);
  await save.insert(
    bfruStockTakingDocuments,
    documents.map(({ VouNumber, VouTypeID }) => ({
      StockTakingType: vou.VouTypeID,
      StockTakingNumber: vou.VouNumber,
      DocumentType: VouTypeID,
      DocumentNumber: VouNumber,
    })),
  );
}

/** Whatever was paid for although it is there comes back into the books as well, such as goods by weight of which only pieces are missing. */
const surplusAt = ({ ExtraCWQty, ExtraQty, MinusQty, ShortQty }: CountedPlace): Amount => ({
  ItemQty: ExtraQty + MinusQty + ShortQty,
  ItemCWQty: ExtraCWQty,
});
const unloadedAt = ({ UnloadItemCWQty, UnloadQty }: CountedPlace): Amount => ({
  ItemQty: UnloadQty,
  ItemCWQty: UnloadItemCWQty,
});

const goodsOf = (count: Count, amountAt: (place: CountedPlace) => Amount): LoadedGoods[] =>
  count.entered.flatMap((line, LoadItemSequence) => {
    const places = line.allPlaces
      .map((place) => ({ ...place, ...amountAt(place) }))
      .filter(({ ItemCWQty, ItemQty }) => ItemQty > 0 || ItemCWQty > 0);
    const pieces = sumOf(places, ({ ItemCWQty }) => ItemCWQty);
    return places.map((place) => ({ line, LoadItemSequence, place, pieces }));
  });

/** Between the van and a warehouse, as a document of its own that names the count; none where there is nothing to move. */
async function moveGoods(
  tx: Transaction,
  save: DocumentSave,
  { app, owner }: CountDraft,
  { VouNumber: DocumentNumber, VouTypeID: DocumentType }: NumberedVoucher,
  isIn: boolean,
  goods: readonly LoadedGoods[],
): Promise<NumberedVoucher | undefined> {
  if (goods.length === 0) return undefined;
  const vou = await save.takeNumberAlong(isIn ? 'STOREADJUSTMENT' : 'UNLOADORDER');
  const load = {
    isIn,
    DocumentNumber,
    DocumentType,
    vanStore: owner?.StoreID ?? null,
    StoreID: isIn ? null : (owner?.OwnerDefaultLoadWHID ?? null),
  };
  await insertLoad(save, { signed: {}, vou }, load, goods);
  await moveLoad(app, tx, save, vou, isIn, goods);
  return vou;
}
