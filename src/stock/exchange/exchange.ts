/**
 * What goes from van to van: which states of an item can be given, how much of each, and what is saved of it. It knows no screen; both ways of
 * sending an exchange use it.
 */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { namesFrom } from '../../base/names.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import { type StockMove, shortItem } from '../../core/product/vanStock.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import {
  bfruItemExchangeDetail,
  bfruItemExchangeHeader,
  type ExchangePartner,
  type ExchangeStatusID,
  type ItemExchange,
  type ItemExchangeLine,
} from '../../data/tables/itemExchanges.ts';
import { type ItemStatus, SOUND } from '../../data/tables/stock.ts';
import { Goods, type GoodsLine, type GoodsPlace, piecesOf, statesOf } from '../../documents/Goods.ts';
import type { PlacedQuantity } from '../../documents/GoodsPlaces.ts';
import { placeIn, type StockPlace, trackingOf } from '../../documents/places.ts';
import { takenFrom } from '../../documents/vanMoves.ts';
import { type PlacesOfItems, quantityAt, readVanPlaces } from '../../documents/vanPlaces.ts';
import type { Check } from '../../ui/asking/agree.ts';
import type { StockItem } from '../document/queries.ts';

export type ExchangeLine = GoodsLine<StockItem>;

/** The values of `AllowAutoAdjustment`: whether goods may go as damaged, expired … that the van holds as sound ones. */
export const AutoAdjustment = { never: 0, approved: 1, always: 2 } as const;

const isSound = ({ ItemStatusID }: Pick<StockPlace, 'ItemStatusID'>): boolean => ItemStatusID === SOUND;

/** What an exchange may consist of. */
export interface ExchangeTerms {
  van: PlacesOfItems;
  /** All in which goods can be. */
  states: readonly ItemStatus[];
  /** One of `AutoAdjustment`. */
  adjusts: number;
  /** The only state that the colleague takes. */
  accepted: number | undefined;
  /** Stands as the batch of goods that have none. */
  noBatch: string;
}

export const exchangedGoods = (
  items: readonly StockItem[],
  terms: ExchangeTerms,
  onChange: () => void,
): Goods<StockItem> => new Goods(items, { placesOf: (item) => placesOf(item, terms), onChange });

function placesOf(
  item: StockItem,
  { accepted, adjusts, noBatch, states, van }: ExchangeTerms,
): readonly StockPlace[] {
  const held = van.get(item.ItemID) ?? [];
  const known = trackingOf(item) === 'Batch' ? held : statesOf(held, noBatch);
  const inState = (state: ItemStatus): StockPlace =>
    known.find(({ ItemStatusID }) => ItemStatusID === state.ItemStatusID) ??
    placeIn(state, { ItemBatch: noBatch });
  const places = isPooled(item, adjusts) ? states.map(inState) : known;
  return accepted === undefined ? places : places.filter(({ ItemStatusID }) => ItemStatusID === accepted);
}

/** Whether its other states may take from the sound goods. */
const isPooled = (item: StockItem, adjusts: number): boolean =>
  adjusts !== AutoAdjustment.never && trackingOf(item) === 'Status';

// How much ------------------------------------------------------------------------------------------------------------

/** What a place takes of the sound goods: all of it there, and elsewhere what its own do not suffice for. */
const soundTaken = (place: GoodsPlace): number =>
  isSound(place) ? place.ItemQty : Math.max(0, place.ItemQty - place.ExistQty);

/** So much can be given at a place. What several states lack comes from the same sound goods. */
export function mostAt(line: ExchangeLine, place: StockPlace, { adjusts, van }: ExchangeTerms): number {
  if (!isPooled(line, adjusts)) return place.ExistQty;
  const sound = quantityAt((van.get(line.ItemID) ?? []).filter(isSound));
  const others = line.places.filter(({ ItemStatusID }) => ItemStatusID !== place.ItemStatusID);
  const free = Math.max(0, sound - sumOf(others, soundTaken));
  return isSound(place) ? free : place.ExistQty + free;
}

export const fitsVan =
  (terms: () => ExchangeTerms): Check<PlacedQuantity<StockItem>> =>
  ({ app, line, place, value }) => {
    const most = mostAt(line, place, terms());
    return value > most
      ? { message: 'QtyOverVan', params: [app.utils.unitText(line, most) || '0'] }
      : undefined;
  };

/** Goods that the van holds in another state than they are given in. */
export interface Shortage {
  line: ExchangeLine;
  place: GoodsPlace;
  lack: number;
}
export const shortagesOf = (lines: readonly ExchangeLine[]): readonly Shortage[] =>
  lines.flatMap((line) =>
    line.places
      .filter((place) => !isSound(place) && place.ItemQty > place.ExistQty)
      .map((place) => ({ line, place, lack: place.ItemQty - place.ExistQty })),
  );

// Saved ---------------------------------------------------------------------------------------------------------------

/** One of the two salesmen. */
export type Colleague = Pick<ExchangePartner, 'ToOwnerID' | `ToOwnerDescLan${1 | 2 | 3 | 4}`>;

export interface ExchangeHeader {
  Note: string | null;
  RefNo: string | null;
}

export interface ExchangeRecord extends ExchangeHeader {
  id: string;
  status: ExchangeStatusID;
  giver: Colleague;
  taker: Colleague;
  isSender: boolean;
  StoreID: number | null;
}

type ExchangedGoods = Pick<
  ItemExchangeLine,
  'ItemID' | 'ItemUnitListID' | 'ItemStatusID' | 'ItemBatch' | 'ItemBatchTo' | 'ItemQty' | 'ItemCWQty'
>;

/** The rows that the company gets. */
export function exchangeRows(
  save: Pick<DocumentSave, 'date' | 'fiscDate' | 'madeBy'>,
  vou: Pick<NumberedVoucher, 'VouTypeID' | 'VouNumber' | 'VouBarcode' | 'CurrentSerial'>,
  record: ExchangeRecord,
  goods: readonly ExchangedGoods[],
) {
  const { giver, isSender, taker } = record;
  const { HHUserID, RouteID, VanID } = save.madeBy;
  const common = {
    ItemExchangeType: vou.VouTypeID,
    ItemExchangeNumber: vou.VouNumber,
    HHUserID,
    VanID,
    ItemExchangeStatusID: record.status,
    ItemExchangeDate: save.date,
    ItemExchangeFiscDate: save.fiscDate,
  };
  const header: ItemExchange = {
    ...common,
    ItemExchangeSerial: vou.CurrentSerial,
    ItemExchangeBarcode: vou.VouBarcode,
    RouteID,
    StoreID: record.StoreID,
    ExchUniqueID: record.id,
    IsSender: isSender ? 1 : 0,
    ...named('TransferorOwner', giver),
    ...named('RecipientOwner', taker),
    ItemExchangeNote: record.Note,
    ItemExchangeRefNo: record.RefNo,
    _IsAnswered: isSender ? null : 0,
  };
  return { header, lines: goods.map((line) => ({ ...common, ...line })) };
}

export async function insertExchange(save: DocumentSave, ...of: Tail<typeof exchangeRows>): Promise<void> {
  const { header, lines } = exchangeRows(save, ...of);
  await save.insert(bfruItemExchangeHeader, [header]);
  await save.insert(bfruItemExchangeDetail, lines);
}
type Tail<Of extends (...all: never) => unknown> =
  Parameters<Of> extends [unknown, ...infer Others] ? Others : never;

const named = <Party extends 'TransferorOwner' | 'RecipientOwner'>(party: Party, colleague: Colleague) =>
  ({
    [`${party}ID`]: colleague.ToOwnerID,
    ...namesFrom(colleague, 'ToOwnerDesc', `${party}Desc`),
  }) as Pick<ItemExchange, `${Party}ID` | `${Party}DescLan${1 | 2 | 3 | 4}`>;

/** A row for each place of the goods. */
export const goodsOf = (lines: readonly ExchangeLine[]): ExchangedGoods[] =>
  lines.flatMap(({ ItemID, ItemUnitListID, places }) =>
    places
      .filter(({ ItemQty }) => ItemQty > 0)
      .map(({ ItemBatch, ItemBatchTo = null, ItemCWQty, ItemQty, ItemStatusID }) => ({
        ItemID,
        ItemUnitListID,
        ItemStatusID,
        ItemBatch,
        ItemBatchTo,
        ItemQty,
        ItemCWQty,
      })),
  );

/** What leaves the van. It may hold less by now than when the goods were entered. */
export async function moveOut(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  vou: NumberedVoucher,
  lines: readonly ExchangeLine[],
): Promise<void> {
  const held = await readVanPlaces(tx);
  const moves = lines.flatMap((line) => leaving(held.get(line.ItemID) ?? [], line));
  await app.tolka.moveVanStock(tx, vou, moves);
  const short = await shortItem(tx, moves);
  if (short) save.refuse('VanHoldsLess', app.core.lan(short, 'ItemName'));
}

function leaving(held: readonly StockPlace[], line: ExchangeLine): StockMove[] {
  const given = line.places.filter(({ ItemQty }) => ItemQty > 0);
  // He has said which batches he gives.
  if (trackingOf(line) === 'Batch')
    return given.map(({ BatchID, ItemBatch, ItemCWQty, ItemQty, ItemStatusID }) => ({
      ItemID: line.ItemID,
      ItemStatusID,
      ItemBatch,
      BatchID,
      Qty: -ItemQty,
      CWQty: -ItemCWQty,
    }));
  const lacking = shortagesOf([line]);
  const lack = sumOf(lacking, (shortage) => shortage.lack);
  const asHeld = given.map((place) => {
    const change = isSound(place) ? lack : Math.min(0, place.ExistQty - place.ItemQty);
    return { ...place, ItemQty: place.ItemQty + change, ItemCWQty: place.ItemCWQty + piecesOf(line, change) };
  });
  const [first] = lacking;
  const sound = held.find(isSound);
  if (first && sound && !given.some(isSound))
    asHeld.push({ ...first.place, ...sound, ItemQty: lack, ItemCWQty: piecesOf(line, lack) });
  return asHeld.filter(({ ItemQty }) => ItemQty > 0).flatMap((place) => takenFrom(held, line, place));
}
