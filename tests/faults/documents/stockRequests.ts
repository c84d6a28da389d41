/*
 * Saves a request for goods or a request to have some taken back. The draft is put together first:
 * items, places and quantities depend on the direction, and the value is worked out from what was
 * entered. After that the number is taken and the kind writes its own document in the same
 * transaction. Building the draft is exported, so it can be used without saving.
 */
import type { App } from '../../../src/app.ts';
import { Goods } from '../../../src/documents/Goods.ts';
import type { StockPlace } from '../../../src/documents/places.ts';
import type { StockItem } from '../../../src/stock/document/queries.ts';
import type { StockDraft } from '../../../src/stock/document/StockDocumentController.ts';
import { type StockKind, stockRequest, unloadRequest } from '../../../src/stock/document/stockKinds.ts';
import { loadValue } from '../../../src/stock/document/writeLoad.ts';
import { documentKind } from '../documentKind.ts';
import type { Random } from '../random.ts';
import { ITEMS_TO_FETCH, STOCK_PRICE } from '../smallCompany.ts';

const state = (ItemStatusID: number): StockPlace => ({
  ItemStatusID,
  ItemBatch: '0',
  BatchID: 0,
  ExistQty: 50,
  ExistCWQty: 0,
  ItemStatusDescLan1: null,
  ItemStatusDescLan2: null,
  ItemStatusDescLan3: null,
  ItemStatusDescLan4: null,
});
/**
 * The same two places serve every item, one in state 0 and one in state 2, so a single unload
 * request can hold goods of both.
 */
const PLACES = [state(0), state(2)];
const itemOf = (ItemID: number) =>
  ({ ItemID, ItemTypeID: 1, BatchTrackingModeID: 1, ItemPriceUnit1: STOCK_PRICE }) as StockItem;
/** The warehouse deals with nothing of it before the end. */
const RequestDate = '29990101000000000';

/** Goods, or some that are to be taken back, as somebody has entered them. */
export async function draftOf(app: App, kind: StockKind, random: Random) {
  const isOut = kind === unloadRequest;
  const items = (isOut ? ITEMS_TO_FETCH : [1, 2, 3]).map(itemOf);
  // Only goods that leave the van have places to be taken from. For a stock request the list is
  // empty.
  const goods = new Goods(items, { placesOf: () => (isOut ? PLACES : []) });
  for (const line of goods.lines) {
    // At most 50, which is just what each place holds, so an unload never asks for more than is
    // there.
    const ItemQty = 1 + random.below(50);
    // A stock request names no place. Anything else is entered at one of the line's places and so
    // relies on the list given above.
    if (kind === stockRequest) goods.enter(line, { ItemQty });
    else goods.enterAt(line, random.pick(line.places), { ItemQty });
  }
  const owner = await app.data.transaction((tx) => app.tolka.getOwner(tx));
  // Has to come after the loop, since the value is calculated from the quantities entered. The
  // cast is needed because only some of the draft's fields are filled.
  return {
    app,
    kind,
    goods,
    warehouse: { isShown: false },
    isEdit: false,
    van: { owner },
    OrderStockValue: loadValue(goods.entered),
    header: { StoreID: 1, RequestDate, LoadRefNumber: null, PaymentNote: null },
  } as unknown as StockDraft;
}

/** He asks for goods, or to have some taken back: what is not sound by a request of its own. */
export default documentKind(async (app: App, random: Random) => {
  const kind = random.pick([stockRequest, unloadRequest]);
  const draft = await draftOf(app, kind, random);
  await app.tolka.saveDocument(async (tx, save) => {
    const vou = await save.takeNumber(kind.code);
    // Given the same draft, transaction and number whichever kind was picked; what is written
    // depends on the kind alone.
    await kind.write(tx, save, draft, { vou, signed: {} });
    return vou;
  });
});
