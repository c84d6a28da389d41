import type { App } from '../../../src/app.ts';
import { Goods } from '../../../src/documents/Goods.ts';
import type { StockPlace } from '../../../src/documents/places.ts';
import type { StockItem } from '../../../src/stock/document/queries.ts';
import type { StockDraft } from '../../../src/stock/document/StockDocumentController.ts';
import { stockRequest, unloadRequest } from '../../../src/stock/document/stockKinds.ts';
import { loadValue } from '../../../src/stock/document/writeLoad.ts';
import { documentKind } from '../documentKind.ts';
import type { Random } from '../random.ts';
import { STOCK_PRICE } from '../smallCompany.ts';

const state = (ItemStatusID: number): StockPlace => ({
  ...{ ItemStatusID, ItemBatch: '0', BatchID: 0, ExistQty: 50, ExistCWQty: 0 },
  ...{ ItemStatusDescLan1: null, ItemStatusDescLan2: null, ItemStatusDescLan3: null },
  ItemStatusDescLan4: null,
});
const PLACES = [state(0), state(2)];
const ITEMS = [1, 2, 3].map(
  (ItemID) => ({ ItemID, ItemTypeID: 1, BatchTrackingModeID: 1, ItemPriceUnit1: STOCK_PRICE }) as StockItem,
);
/** The warehouse deals with nothing of it before the end. */
const RequestDate = '29990101000000000';

/** He asks for goods, or to have some taken back: what is not sound by a request of its own. */
export default documentKind(async (app: App, random: Random) => {
  const kind = random.pick([stockRequest, unloadRequest]);
  const goods = new Goods(ITEMS, { placesOf: () => (kind === unloadRequest ? PLACES : []) });
  for (const line of goods.lines) {
    const ItemQty = random.below(50);
    if (kind === stockRequest) goods.enter(line, { ItemQty });
    else goods.enterAt(line, random.pick(line.places), { ItemQty });
  }
  if (goods.entered.length === 0) return;
  await app.tolka.saveDocument(async (tx, save) => {
    const vou = await save.takeNumber(kind.code);
    const draft = {
      ...{ app, kind, goods, vou, isEdit: false, warehouseStock: new Map() },
      ...{ van: { owner: await app.tolka.getOwner(tx) }, OrderStockValue: loadValue(goods.entered) },
      header: { StoreID: 1, RequestDate, LoadRefNumber: null, PaymentNote: null },
    };
    await kind.write(tx, save, draft as unknown as StockDraft, { vou, signed: {} });
    return vou;
  });
});
