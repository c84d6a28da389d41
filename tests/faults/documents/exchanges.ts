/*
 * Plays one step of an exchange of goods with a colleague: an open exchange that he sent is
 * answered, goods are taken, or goods are offered. Answers and taking go through the ledger, while
 * an offer is put together here and saved with its own number. What is offered now can be picked
 * and answered in a later run.
 */
import { ExchangeStatus } from '../../../src/data/tables/itemExchanges.ts';
import type { Given } from '../../../src/documents/handshake/Handshake.ts';
import { readVanPlaces } from '../../../src/documents/vanPlaces.ts';
import type { StockItem } from '../../../src/stock/document/queries.ts';
import { exchangedGoods, goodsOf, insertExchange, moveOut } from '../../../src/stock/exchange/exchange.ts';
import { goodsLedger } from '../../../src/stock/exchange/goodsLedger.ts';
import { openExchanges } from '../../../src/stock/exchange/queries.ts';
import { documentKind } from '../documentKind.ts';
import { EARNED_ITEM } from '../smallCompany.ts';

const colleague = (ToOwnerID: number) => ({
  ToOwnerID,
  ToOwnerDescLan1: null,
  ToOwnerDescLan2: null,
  ToOwnerDescLan3: null,
  ToOwnerDescLan4: null,
});

/** What may become of an exchange, by how it stands. */
const NEXT: Record<string, readonly Given[]> = {
  [ExchangeStatus.offered]: ['given', 'back', 'withdrawn'],
  [ExchangeStatus.cancelled]: ['given', 'back', 'released'],
  [ExchangeStatus.withdrawn]: ['given', 'back'],
};

/** He takes goods of a colleague, or offers him some. Of those before, one is answered. */
export default documentKind(
  async (app, random) => {
    const { core, data, tolka } = app;
    const own = colleague(core.getIntSetting('ownerId', 0));
    const partner = colleague(106);
    const ledger = goodsLedger(app, { own, partner, StoreID: 7 });
    // Only exchanges in which he is the sender are kept, as the answers in NEXT are for those.
    const { open, van } = await data.transaction(async (tx) => ({
      open: (await openExchanges(app, tx)).filter(({ IsSender }) => IsSender),
      van: await readVanPlaces(tx),
    }));
    const earlier = random.pick(open);
    // Two times in three an open exchange is answered; the rest of the runs, and those with none
    // open, start a new one.
    if (earlier && random.below(3) > 0)
      return ledger.settle(earlier.ExchUniqueID, random.pick(NEXT[earlier.ItemExchangeStatusID]!));
    const id = `exchange ${random.next()}`;
    const ItemQty = 1 + random.below(9);
    if (random.below(2) === 0)
      return ledger.take({ id, lines: [{ ItemID: EARNED_ITEM, ItemTypeID: 1, ItemQty, ItemStatusID: 0 }] });
    const item = {
      ItemID: EARNED_ITEM,
      ItemTypeID: 1,
      BatchTrackingModeID: 1,
      ItemUnitListID: 1,
    } as StockItem;
    const terms = { van, states: [], adjusts: 0, accepted: 0, noBatch: '0' };
    const goods = exchangedGoods([item], terms, () => {});
    const [line] = goods.lines;
    // The quantity is at most 9, so a place with more than 100 pieces surely covers it. Without
    // such a place no offer is made.
    const place = line!.places.find(({ ExistQty }) => ExistQty > 100);
    if (!place) return undefined;
    goods.enterAt(line!, place, { ItemQty });
    return tolka.saveDocument(async (tx, save) => {
      const vou = await save.takeNumber('ITEMEXCHANGE');
      const record = { id, status: ExchangeStatus.offered, giver: own, taker: partner, isSender: true };
      // The exchange and the goods leaving the van are written in the same save and under the same
      // number, from the same entered lines. Were they saved apart, an end between the two could
      // leave an offer whose goods never left.
      await insertExchange(
        save,
        vou,
        { ...record, StoreID: 7, Note: null, RefNo: null },
        goodsOf(goods.entered),
      );
      await moveOut(app, tx, save, vou, goods.entered);
      return vou;
    });
  },
  undefined,
  { changesEarlier: 1 },
);
