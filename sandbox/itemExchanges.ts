/** Exchanges of goods that the company keeps until both salesmen are agreed, and what they move in the two vans. */
import {
  ExchangeStatus,
  type ExchangeStatusID,
  type ItemExchange,
  type ItemExchangeLine,
} from '../src/data/tables/itemExchanges.ts';
import type { Item } from '../src/data/tables/items.ts';
import type { OwnerItemBatchQty, OwnerItemQty, VanStockMove } from '../src/data/tables/stock.ts';
import { type CompanyData, tableOf } from './data.ts';
import type { Records } from './records.ts';

export const HEADERS = 'bfruItemExchangeHeader';
export const LINES = 'bfruItemExchangeDetail';

/** What two phones have agreed on by themselves has an id of its own. */
export const isKept = ({ ExchUniqueID }: ItemExchange): boolean => !ExchUniqueID;

const { accepted, cancelled, offered, rejected, sentBack, withdrawn } = ExchangeStatus;

/** Who may take an exchange from which states to another. */
const STEPS: Partial<Record<string, { by: 'giver' | 'taker'; from: readonly ExchangeStatusID[] }>> = {
  [accepted]: { by: 'taker', from: [offered] },
  [rejected]: { by: 'taker', from: [offered] },
  [sentBack]: { by: 'taker', from: [offered] },
  [withdrawn]: { by: 'giver', from: [offered] },
  [cancelled]: { by: 'giver', from: [sentBack, withdrawn] },
  [offered]: { by: 'giver', from: [sentBack, withdrawn] },
};

export function maySet(exchange: ItemExchange, status: string, ownerId: number): boolean {
  const step = STEPS[status];
  const by = ownerId === exchange.TransferorOwnerID ? 'giver' : 'taker';
  return step?.by === by && step.from.includes(exchange.ItemExchangeStatusID as ExchangeStatusID);
}

export const linesOf = (records: Records, ownerId: number, exchange: ItemExchange): ItemExchangeLine[] =>
  (records.rows(LINES, ownerId) as unknown as ItemExchangeLine[]).filter(
    (line) =>
      line.ItemExchangeNumber === exchange.ItemExchangeNumber &&
      line.ItemExchangeType === exchange.ItemExchangeType &&
      line.ItemQty > 0,
  );

type Place = Pick<VanStockMove, 'ItemStatusID' | 'ItemBatch' | 'BatchID'> & { left: number };

/**
 * What leaves the van of him who gives: goods in a state that he lacks are taken from his sound ones. Nothing when the van does not hold them
 * any more.
 */
export function movesOut(data: CompanyData, lines: readonly ItemExchangeLine[]): VanStockMove[] | undefined {
  const batches = tableOf<OwnerItemBatchQty>(data, 'bfrdOwnerItemBatchQty');
  const whole = tableOf<OwnerItemQty>(data, 'bfrdOwnerItemQty');
  const held = new Map<number, Place[]>();
  for (const { ItemID } of lines) {
    const inBatches = batches.filter((place) => place.ItemID === ItemID);
    const places: (OwnerItemQty | OwnerItemBatchQty)[] = inBatches.length
      ? inBatches
      : whole.filter((place) => place.ItemID === ItemID);
    held.set(
      ItemID,
      places.map((place) => ({
        ItemStatusID: place.ItemStatusID,
        ItemBatch: place.ItemBatch,
        left: place.OwnerItemQty,
        BatchID: 'BatchID' in place ? place.BatchID : 0,
      })),
    );
  }
  const moves: VanStockMove[] = [];
  for (const { ItemBatch, ItemCWQty, ItemID, ItemQty, ItemStatusID } of lines) {
    const places = held.get(ItemID)!;
    const isMeant = (place: Place) => place.ItemBatch === ItemBatch && place.ItemStatusID === ItemStatusID;
    const first = places.filter(isMeant);
    const others = places.filter(
      (place) => !isMeant(place) && place.ItemStatusID === 0 && ItemStatusID !== 0,
    );
    let wanted = ItemQty;
    for (const place of [...first, ...others]) {
      const taken = Math.min(wanted, place.left);
      if (taken <= 0) continue;
      place.left -= taken;
      wanted -= taken;
      const MoveCWQty = taken === ItemQty ? -ItemCWQty : 0;
      const { left, ...from } = place;
      moves.push(moveOf({ ...from, ItemID, MoveQty: -taken, MoveCWQty }));
    }
    if (wanted > 0) return undefined;
  }
  return moves;
}

/** The colleague gets them in the state that both have agreed on. */
export const movesIn = (data: CompanyData, lines: readonly ItemExchangeLine[]): VanStockMove[] =>
  lines.map(({ ItemBatch, ItemCWQty, ItemID, ItemQty, ItemStatusID }) => {
    const batch = tableOf<OwnerItemBatchQty>(data, 'bfrdOwnerItemBatchQty').find(
      (place) => place.ItemID === ItemID && place.ItemBatch === ItemBatch,
    );
    const BatchID = batch?.BatchID ?? 0;
    return moveOf({ ItemID, ItemStatusID, ItemBatch, BatchID, MoveQty: ItemQty, MoveCWQty: ItemCWQty });
  });

const moveOf = (move: Omit<VanStockMove, 'MoveID' | '_VouTypeID' | '_VouNumber'>): VanStockMove => ({
  ...move,
  MoveID: crypto.randomUUID(),
  _VouTypeID: null,
  _VouNumber: null,
});

/** Numbered pieces that a colleague has handed over: his phone knows which ones, and that of the other one does not. */
export function piecesFor(
  data: CompanyData,
  ownerId: number,
  uploadedBy: <Row extends object>(owner: number, table: string) => Row[],
  others: readonly number[],
): OwnerItemQty[] {
  const items = new Map(tableOf<Item>(data, 'bfrdItem').map((item) => [item.ItemID, item.ItemTypeID]));
  return others.flatMap((other) => {
    const given = uploadedBy<ItemExchange>(other, HEADERS).filter(
      (exchange) =>
        !isKept(exchange) &&
        exchange.IsSender === 1 &&
        exchange.RecipientOwnerID === ownerId &&
        exchange.ItemExchangeStatusID === accepted,
    );
    const numbers = new Set(given.map(({ ItemExchangeNumber }) => ItemExchangeNumber));
    return uploadedBy<ItemExchangeLine>(other, LINES)
      .filter(
        ({ ItemExchangeNumber, ItemID }) =>
          numbers.has(ItemExchangeNumber) && [6, 8].includes(items.get(ItemID)!),
      )
      .map(({ ItemBatch, ItemBatchTo, ItemID, ItemQty, ItemStatusID }) => ({
        ItemID,
        ItemStatusID,
        ItemBatch,
        ItemBatchTo,
        OwnerItemQty: ItemQty,
        OwnerItemCWQty: 0,
      }));
  });
}
