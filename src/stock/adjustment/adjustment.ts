/**
 * What a stock adjustment is made of: of each item, what leaves the van and what comes into it, each with the states of the goods. It knows no
 * screen. A draft says the same as a confirmed one, but moves nothing.
 */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { DocumentName } from '../../core/product/posting.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import { moveBack, refuseDoubled, type StockMove, shortItem } from '../../core/product/vanStock.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { isOwn } from '../../data/sync/upload/queries.ts';
import type { ItemStatus } from '../../data/tables/stock.ts';
import type { StockAdjustment, StockAdjustmentLine } from '../../data/tables/stockAdjustments.ts';
import { adjustmentRows } from '../../documents/adjustmentRows.ts';
import type { NumberedDocument } from '../../documents/confirmDocument.ts';
import { Goods, type GoodsLine, type GoodsPlace, inStates, statesOf } from '../../documents/Goods.ts';
import { isToldOneByOne, type StockPlace } from '../../documents/places.ts';
import { broughtIn, takenFromVan } from '../../documents/vanMoves.ts';
import { type PlacesOfItems, quantityAt, readVanPlaces } from '../../documents/vanPlaces.ts';
import type { LoadDraft } from '../document/limits.ts';
import type { StockItem } from '../document/queries.ts';

/** How an adjustment stands. The company gets all of them. */
export const Status = { draft: 'D', confirmed: 'A', cancelled: 'C' } as const;
const UPLOADED = 1;

/** Goods leave the van, or come into it. */
export const WAYS = ['out', 'into'] as const;
export type Way = (typeof WAYS)[number];
const SIGN: Record<Way, 1 | -1> = { out: -1, into: 1 };

export type AdjustedLine = GoodsLine<StockItem>;

/** An item with what is adjusted of it either way. */
export interface AdjustedItem extends StockItem, Readonly<Record<Way, AdjustedLine>> {}

/** Goods of an item in one state, or one numbered piece of it. */
export interface AdjustedPlace {
  way: Way;
  item: AdjustedItem;
  place: GoodsPlace;
}

interface AdjustableGoods {
  van: PlacesOfItems;
  /** All in which goods can be, the sound ones first. */
  states: readonly ItemStatus[];
  /** The state of what leaves the van, unless somebody says another one. */
  usualOut: number;
  /** Stands as the batch of goods that have none. */
  noBatch: string;
  onChange: () => void;
}

export class AdjustedGoods {
  readonly out: Goods<StockItem>;
  readonly into: Goods<StockItem>;
  readonly items: readonly AdjustedItem[];
  readonly #byId: ReadonlyMap<number, AdjustedItem>;
  readonly #states: readonly StockPlace[];
  readonly #usual: Record<Way, number | undefined>;

  constructor(items: readonly StockItem[], { noBatch, onChange, states, usualOut, van }: AdjustableGoods) {
    this.#usual = { out: usualOut, into: states[0]?.ItemStatusID };
    this.#states = states.map((state) => ({
      ...state,
      ItemBatch: noBatch,
      BatchID: 0,
      // Whatever is found has room.
      ExistQty: Number.POSITIVE_INFINITY,
      ExistCWQty: Number.POSITIVE_INFINITY,
    }));
    this.out = new Goods(items.map(inStates), {
      placesOf: ({ ItemID }) => statesOf(van.get(ItemID) ?? [], noBatch),
      onChange,
    });
    // Of numbered pieces nobody knows which ones will be found.
    this.into = new Goods(items.map(inStates), {
      placesOf: (item) => (isToldOneByOne(item) ? [] : this.#states),
      onChange,
    });
    this.items = items.map((item) =>
      Object.assign(item, { out: this.out.line(item.ItemID)!, into: this.into.line(item.ItemID)! }),
    );
    this.#byId = new Map(this.items.map((item) => [item.ItemID, item]));
  }

  /** What is adjusted, in the order in which it was entered. */
  get entered(): readonly AdjustedItem[] {
    const lines = WAYS.flatMap((way) => this[way].entered);
    return [...new Set(lines.map(({ ItemID }) => this.item(ItemID)!))];
  }

  item(ItemID: number): AdjustedItem | undefined {
    return this.#byId.get(ItemID);
  }

  get places(): readonly AdjustedPlace[] {
    return WAYS.flatMap((way) =>
      this.entered.flatMap((item) =>
        item[way].places
          .filter(({ ItemQty }) => ItemQty > 0)
          .map((place): AdjustedPlace => ({ way, item, place })),
      ),
    );
  }

  /** Who types a quantity means the goods that he has spoken of; else those in the usual state, as long as there are enough of them. */
  enter(way: Way, { [way]: line }: AdjustedItem, ItemQty: number): void {
    const goods = this[way];
    const told = line.places.filter((place) => place.ItemQty > 0);
    const place =
      told.length === 1 ? told[0] : line.places.find(({ ItemStatusID }) => ItemStatusID === this.#usual[way]);
    goods.together(() => {
      goods.enter(line, { ItemQty });
      if (place && !isToldOneByOne(line) && ItemQty <= place.ExistQty)
        goods.enterAt(line, place, { ItemQty }, { keepsTotal: true });
    });
  }

  /** Enters what a draft says, also of goods that the van does not have any more: somebody has to decide about them. */
  restore(lines: readonly StockAdjustmentLine[]): void {
    for (const { ItemBatch, ItemID, ItemQty, ItemStatusID } of lines) {
      const goods = ItemQty < 0 ? this.out : this.into;
      const line = goods.line(ItemID);
      const state = this.#states.find((one) => one.ItemStatusID === ItemStatusID);
      if (!line || !state) continue;
      const isPiece = isToldOneByOne(line);
      const inState = line.places.filter((place) => place.ItemStatusID === ItemStatusID);
      const named = inState.find((place) => place.ItemBatch === ItemBatch);
      const known = named ?? (isPiece ? undefined : inState[0]);
      const piece = { ...state, ItemBatch, ExistQty: isPiece && ItemQty > 0 ? 1 : 0, ExistCWQty: 0 };
      goods.enterAt(line, known ?? piece, { ItemQty: Math.abs(ItemQty) });
    }
  }

  /** How much the van holds in this state when the adjustment counts. */
  heldThen({ into, out }: AdjustedItem, { ItemStatusID }: StockPlace): number {
    const inState = (line: AdjustedLine) =>
      line.places.filter((place) => place.ItemStatusID === ItemStatusID);
    return (
      sumOf(inState(out), ({ ExistQty, ItemQty }) => ExistQty - ItemQty) +
      sumOf(inState(into), ({ ItemQty }) => ItemQty)
    );
  }

  /** Goods that are to leave the van and are not there. */
  get missing(): AdjustedPlace | undefined {
    return this.places.find(({ place, way }) => way === 'out' && place.ItemQty > place.ExistQty);
  }
}

// Saved ---------------------------------------------------------------------------------------------------------------

export interface AdjustmentHeader {
  /** Why, in his own words. */
  reason: string | null;
  LoadRefNumber: string | null;
  PaymentNote: string | null;
}

export interface AdjustmentDraft extends LoadDraft {
  goods: AdjustedGoods;
  header: AdjustmentHeader;
  status: (typeof Status)['draft' | 'confirmed'];
  /** It was saved as a draft before. */
  isSaved: boolean;
  /** It is only printed: nothing moves. */
  isForPaper?: true;
}

const HEADER = sql<
  StockAdjustment & { _IsUploaded: number | null; IsOwn: 0 | 1 },
  [type: number, number: string]
>`
  SELECT *, ${isOwn()} AS IsOwn FROM bfruStockAdjustmentRequestHeader
  WHERE StockAdjustmentRequestType = ? AND StockAdjustmentRequestNumber = ?`;
const LINES = sql<StockAdjustmentLine, [type: number, number: string]>`
  SELECT * FROM bfruStockAdjustmentRequestDetail
  WHERE StockAdjustmentRequestType = ? AND StockAdjustmentRequestNumber = ? ORDER BY Id`;

const nameOf = ({ VouNumber, VouTypeID }: DocumentName) => ({
  StockAdjustmentRequestType: VouTypeID,
  StockAdjustmentRequestNumber: VouNumber,
});

export const readAdjustmentLines = (tx: Transaction, { VouNumber, VouTypeID }: DocumentName) =>
  tx.getData(LINES, VouTypeID, VouNumber);

interface SavedDraft {
  vou: NumberedVoucher;
  header: AdjustmentHeader;
  lines: readonly StockAdjustmentLine[];
}

/** Nothing when the company has it by now, or when a colleague has begun it. `numbered` is the next one of its kind. */
export async function readDraft(
  tx: Transaction,
  name: DocumentName,
  numbered: NumberedVoucher,
): Promise<SavedDraft | undefined> {
  const saved = await tx.getRecord(HEADER, name.VouTypeID, name.VouNumber);
  if (
    saved?.StockAdjustmentRequestStatusID !== Status.draft ||
    saved._IsUploaded === UPLOADED ||
    !saved.IsOwn
  )
    return undefined;
  const CurrentSerial = saved.StockAdjustmentRequestSerial;
  return {
    vou: {
      ...numbered,
      ...name,
      CurrentSerial,
      VouSerial: String(CurrentSerial),
      VouBarcode: saved.StockAdjustmentRequestBarcode ?? name.VouNumber,
    },
    header: {
      reason: saved.StockAdjustmentRequestCustomReason || null,
      LoadRefNumber: saved.StockAdjustmentRequestReferenceNumber,
      PaymentNote: saved.StockAdjustmentRequestNote,
    },
    lines: await readAdjustmentLines(tx, name),
  };
}

/** Goods that leave and come in at the same place are one line: the company knows only how much has changed there. */
function changesOf({ places }: AdjustedGoods): readonly (AdjustedPlace & { change: number })[] {
  const changes = new Map<string, AdjustedPlace & { change: number }>();
  for (const one of places) {
    const { item, place, way } = one;
    const key = `${item.ItemID}/${place.ItemStatusID}/${place.ItemBatch}`;
    const change = (changes.get(key)?.change ?? 0) + SIGN[way] * place.ItemQty;
    changes.set(key, { ...one, change });
  }
  return [...changes.values()].filter(({ change }) => change !== 0);
}

export async function writeAdjustment(
  tx: Transaction,
  save: DocumentSave,
  draft: AdjustmentDraft,
  { vou }: NumberedDocument,
): Promise<void> {
  const { app, goods, header, isSaved, status, van } = draft;
  const name = nameOf(vou);
  if (isSaved) {
    if (!(await readDraft(tx, vou, vou))) save.refuse('VoucherIsUploaded');
    await tx.deleteData({ bfruStockAdjustmentRequestHeader: name, bfruStockAdjustmentRequestDetail: name });
  }
  const changes = changesOf(goods);
  if (changes.length === 0) save.refuse('stockAdjustmentItemsMessage');
  const held = await readVanPlaces(tx);
  const lines = changes.map(({ change, item, place }) => ({
    ItemID: item.ItemID,
    ItemUnitListID: item.ItemUnitListID,
    ItemStatusID: place.ItemStatusID,
    ItemBatch: place.ItemBatch,
    ItemQty: change,
    OriginalItemQty: quantityAt(
      (held.get(item.ItemID) ?? []).filter(({ ItemStatusID }) => ItemStatusID === place.ItemStatusID),
    ),
  }));
  await save.insertData(
    adjustmentRows(vou, save, lines, {
      StoreID: van.owner?.StoreID ?? null,
      StockAdjustmentRequestStatusID: status,
      StockAdjustmentRequestNote: header.PaymentNote,
      StockAdjustmentRequestReferenceNumber: header.LoadRefNumber,
      StockAdjustmentRequestCustomReason: header.reason ?? '',
    }),
  );
  if (status === Status.draft || draft.isForPaper) return;
  const moving = changes.map(({ change, item, place }) => ({
    isOut: change < 0,
    line: item.out,
    place: {
      ...place,
      ItemQty: Math.abs(change),
      ItemCWQty: Math.round((place.ItemCWQty * Math.abs(change)) / place.ItemQty),
    },
  }));
  const moves: StockMove[] = [
    ...takenFromVan(
      held,
      moving.filter(({ isOut }) => isOut),
    ),
    ...moving.filter(({ isOut }) => !isOut).map(broughtIn),
  ];
  await app.tolka.moveVanStock(tx, vou, moves);
  await refuseImpossible(app, tx, save, moves, held);
}

/** The van never holds less than nothing, nor a piece twice. */
async function refuseImpossible(
  { core, utils }: App,
  tx: Transaction,
  save: DocumentSave,
  moves: readonly StockMove[],
  held: PlacesOfItems,
): Promise<void> {
  await refuseDoubled(tx, save, moves);
  const short = await shortItem(tx, moves);
  if (!short) return;
  const states = moves.filter(({ ItemID, Qty }) => ItemID === short.ItemID && Qty < 0);
  const there = (held.get(short.ItemID) ?? []).filter((place) =>
    states.some(({ ItemStatusID }) => ItemStatusID === place.ItemStatusID),
  );
  const quantity =
    utils.unitText(
      short,
      sumOf(there, ({ ExistQty }) => ExistQty),
    ) || '0';
  save.refuse('QtyOverVan', `${quantity} ${core.lan(short, 'ItemName')}`);
}

/** Takes it back with all that it has moved. A draft has moved nothing. */
export async function cancelAdjustment(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  name: DocumentName,
): Promise<void> {
  const saved = await tx.getRecord(HEADER, name.VouTypeID, name.VouNumber);
  if (!saved || saved.StockAdjustmentRequestStatusID === Status.cancelled) return;
  if (!saved.IsOwn) save.refuse('VoucherOfColleague', name.VouNumber);
  if (saved._IsUploaded === UPLOADED) save.refuse('VoucherIsUploaded');
  if (saved.DocumentNumber) save.refuse('CancelVoucherNotAllowed');
  await tx.updateData({
    bfruStockAdjustmentRequestHeader: [
      { pk: nameOf(name), dt: { StockAdjustmentRequestStatusID: Status.cancelled } },
    ],
  });
  const held = await readVanPlaces(tx);
  await refuseImpossible(app, tx, save, await moveBack(app, tx, name), held);
  await save.demand(app.action.onCancelSTD(tx, name.VouTypeID, name.VouNumber, save.date));
}

export const isMadeForAnother = async (tx: Transaction, { VouNumber, VouTypeID }: DocumentName) =>
  !!(await tx.getRecord(HEADER, VouTypeID, VouNumber))?.DocumentNumber;
