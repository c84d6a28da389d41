/**
 * The books of goods that go from van to van while both salesmen stand together. What is offered leaves the van at once, so that nobody sells it
 * meanwhile; it comes back when the colleague does not take it.
 */
import type { App } from '../../app.ts';
import { dayTransfer, type Transfer } from '../../core/product/dayCounters.ts';
import { type DocumentName, sourceIn } from '../../core/product/posting.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import { moveBack } from '../../core/product/vanStock.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { ExchangeStatus, type ExchangeStatusID, type ItemExchange } from '../../data/tables/itemExchanges.ts';
import type { Item } from '../../data/tables/items.ts';
import type { VanStockMove } from '../../data/tables/stock.ts';
import { piecesOf } from '../../documents/Goods.ts';
import type { MailboxKind } from '../../documents/handshake/companyMailbox.ts';
import type { Given, Ledger, Offer, Unfinished } from '../../documents/handshake/Handshake.ts';
import { isToldOneByOne } from '../../documents/places.ts';
import { valueOfGoods } from '../document/queries.ts';
import { adjustExchange } from './adjustExchange.ts';
import { type Colleague, insertExchange } from './exchange.ts';
import { exchangedLines, openExchanges } from './queries.ts';

/** Goods of an item in one state. More does not travel. */
export interface HandedGoods {
  ItemID: number;
  ItemTypeID: number;
  ItemQty: number;
  ItemStatusID: number;
}

export const goodsMailbox: MailboxKind<HandedGoods> = {
  exchangeType: 'itemExchange',
  send: 'ItemExchangeSend',
  receive: 'ItemExchangeReceive',
  cancel: 'ItemExchangeCancel',
  asksWith: { opTypeID: 0 },
  columns: ['ItemID', 'ItemTypeID', 'ItemQty', 'ItemStatusID'],
  read(line) {
    const numbers = Object.fromEntries(Object.entries(line).map(([name, value]) => [name, Number(value)]));
    const isSound = Object.values(numbers).every((value) => Number.isSafeInteger(value) && value >= 0);
    return isSound && numbers.ItemQty! > 0 ? (numbers as unknown as HandedGoods) : undefined;
  },
};

/** The places of an item in one state are one line. */
export function inStates(goods: readonly HandedGoods[]): HandedGoods[] {
  const lines = new Map<string, HandedGoods>();
  for (const { ItemID, ItemQty, ItemStatusID, ItemTypeID } of goods) {
    const key = `${ItemID}/${ItemStatusID}`;
    const before = lines.get(key)?.ItemQty ?? 0;
    lines.set(key, { ItemID, ItemTypeID, ItemQty: before + ItemQty, ItemStatusID });
  }
  return [...lines.values()];
}

const LETTERS: Readonly<Record<Given, ExchangeStatusID>> = {
  offered: ExchangeStatus.offered,
  withdrawn: ExchangeStatus.cancelled,
  released: ExchangeStatus.withdrawn,
  back: ExchangeStatus.rejected,
  given: ExchangeStatus.accepted,
};
const standingOf = (letter: string): Given =>
  (Object.keys(LETTERS) as Given[]).find((standing) => LETTERS[standing] === letter) ?? 'back';
const isInVan = (standing: Given): boolean => standing === 'released' || standing === 'back';

/** The phone may have been that of the other one before: what he has noted there is his. */
const BY_ID = sql<ItemExchange, [id: string, ownerId: number]>`
  SELECT * FROM bfruItemExchangeHeader
  WHERE ExchUniqueID = ? AND iif(IsSender = 1, TransferorOwnerID, RecipientOwnerID) = ?`;
const ITEM = sql<Item, [id: number]>`SELECT * FROM bfrdItem WHERE ItemID = ?`;
const MOVED_OUT = sql<VanStockMove, [type: number, number: string]>`
  SELECT * FROM bfruVanStockMove WHERE _VouTypeID = ? AND _VouNumber = ? AND MoveQty < 0 ORDER BY Id`;

/** The setting that names the offers which he has refused, the last ones. */
const REFUSED = 'RefusedExchanges';
const KEPT = 100;
const refusedIn = (from: { getSetting(key: string): string | undefined }): readonly string[] =>
  JSON.parse(from.getSetting(REFUSED) ?? '[]');

const nameOf = ({ ItemExchangeNumber, ItemExchangeType }: ItemExchange): DocumentName => ({
  VouTypeID: ItemExchangeType,
  VouNumber: ItemExchangeNumber,
});
const change = ({ ItemExchangeNumber, ItemExchangeType }: ItemExchange, dt: Partial<ItemExchange>) => ({
  pk: { ItemExchangeType, ItemExchangeNumber },
  dt,
});

export interface BetweenTwo {
  own: Colleague;
  partner: Colleague;
  StoreID: number | null;
}

export function goodsLedger(app: App, between: BetweenTwo): Ledger<HandedGoods> {
  const { core, data, tolka } = app;
  const find = (id: string) => data.transaction((tx) => tx.getRecord(BY_ID, id, between.own.ToOwnerID));
  return {
    async find(id) {
      const exchange = await find(id);
      if (exchange) return exchange.IsSender ? standingOf(exchange.ItemExchangeStatusID) : 'taken';
      return refusedIn(core).includes(id) ? 'refused' : undefined;
    },
    async settle(id, standing) {
      const isSaved = await tolka.saveDocument(async (tx, save) => {
        const exchange = await tx.getRecord(BY_ID, id, between.own.ToOwnerID);
        if (exchange) await settle(app, tx, save, exchange, standing);
        return true;
      });
      if (!isSaved) throw new Error(`The exchange ${id} could not become "${standing}"`);
    },
    take: async (offer) =>
      (await tolka.saveDocument(async (tx, save) => {
        await take(app, tx, save, offer, between);
        return true;
      })) ?? false,
    refuse: (id) =>
      data.transaction(async (tx) =>
        tx.setSetting(REFUSED, JSON.stringify([...refusedIn(tx), id].slice(-KEPT))),
      ),
    async answered(id) {
      const exchange = await find(id);
      if (exchange)
        await data.transaction((tx) =>
          tx.updateData({ bfruItemExchangeHeader: [change(exchange, { _IsAnswered: 1 })] }),
        );
    },
  };
}

async function settle(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  exchange: ItemExchange,
  standing: Given,
): Promise<void> {
  const before = standingOf(exchange.ItemExchangeStatusID);
  const dt = { ItemExchangeStatusID: LETTERS[standing] };
  await tx.updateData({
    bfruItemExchangeHeader: [change(exchange, dt)],
    bfruItemExchangeDetail: [change(exchange, dt)],
  });
  const name = nameOf(exchange);
  if (isInVan(standing) && !isInVan(before)) await moveBack(app, tx, name);
  // His colleague had taken it all the same: it is not here any more.
  if (isInVan(before) && !isInVan(standing)) {
    const moved = await tx.getData(MOVED_OUT, name.VouTypeID, name.VouNumber);
    const again = moved.map(({ MoveCWQty, MoveQty, ...place }) => ({
      ...place,
      Qty: MoveQty,
      CWQty: MoveCWQty,
    }));
    await app.tolka.moveVanStock(tx, name, again);
  }
  if (standing !== 'given' || before === 'given') return;
  await countTransfer(app, tx, save, name, 'StockTransferOut', await exchangedLines(tx, exchange));
  await adjustExchange(app, tx, save, exchange);
  await save.demand(app.action.ConfirmLoad(tx, name.VouTypeID, name.VouNumber, save.date));
}

/** Goods with numbers come from the company, once it knows which ones have left the other van. */
async function take(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  { id, lines }: Offer<HandedGoods>,
  { own, partner, StoreID }: BetweenTwo,
): Promise<void> {
  if (await tx.getRecord(BY_ID, id, own.ToOwnerID)) return;
  const vou = await save.takeNumber('ITEMEXCHANGE');
  const ItemBatch = app.tolka.getSetting('ItemBatchStaticValue', '');
  const goods = [];
  for (const { ItemID, ItemQty, ItemStatusID, ItemTypeID } of lines) {
    const item = await tx.getRecord(ITEM, ItemID);
    const ItemCWQty = item ? piecesOf(item, ItemQty) : 0;
    goods.push({
      ItemID,
      ItemTypeID,
      ItemStatusID,
      ItemBatch,
      ItemBatchTo: null,
      ItemQty,
      ItemCWQty,
      ItemUnitListID: item?.ItemUnitListID ?? 0,
    });
  }
  const status = ExchangeStatus.accepted;
  await insertExchange(
    save,
    vou,
    { id, status, giver: partner, taker: own, isSender: false, StoreID, Note: null, RefNo: null },
    goods.map(({ ItemTypeID, ...line }) => line),
  );
  await app.tolka.moveVanStock(
    tx,
    vou,
    goods
      .filter((line) => !isToldOneByOne(line))
      .map(({ ItemCWQty, ItemID, ItemQty, ItemStatusID }) => ({
        ItemID,
        ItemStatusID,
        ItemBatch,
        Qty: ItemQty,
        CWQty: ItemCWQty,
      })),
  );
  await countTransfer(app, tx, save, vou, 'StockTransferIn', goods);
  await save.demand(app.action.ConfirmLoad(tx, vou.VouTypeID, vou.VouNumber, save.date));
}

/** For the figures of the day. */
async function countTransfer(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  vou: DocumentName,
  transfer: Transfer,
  goods: readonly Pick<HandedGoods, 'ItemID' | 'ItemQty'>[],
): Promise<void> {
  const value = await valueOfGoods(app, tx, goods);
  await save.post([dayTransfer(save.date, sourceIn('bfruItemExchangeHeader')(vou), transfer, value)]);
}

/** What the app has to go on with between these two. */
export async function unfinishedWith(
  app: App,
  tx: Transaction,
  partnerId: number,
): Promise<Unfinished<HandedGoods>> {
  const open = (await openExchanges(app, tx)).filter((exchange) => partnerOf(exchange) === partnerId);
  const offers = [];
  for (const exchange of open) {
    const { ExchUniqueID: id, IsSender, ItemExchangeStatusID } = exchange;
    const lines = inStates(await exchangedLines(tx, exchange));
    offers.push({ id, lines, IsSender, standing: standingOf(ItemExchangeStatusID) });
  }
  return {
    own: offers.filter(({ IsSender }) => IsSender),
    taken: offers.filter(({ IsSender }) => !IsSender),
  };
}

export const partnerOf = ({ IsSender, RecipientOwnerID, TransferorOwnerID }: ItemExchange): number =>
  IsSender ? RecipientOwnerID : TransferorOwnerID;
