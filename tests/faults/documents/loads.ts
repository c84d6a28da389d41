/*
 * Saves one stock document a run, either a manual load or a manual unload of a single item. The
 * owner and the places of that item in the van are read in a transaction of their own, then a
 * quantity goes onto the one line. The number is taken and the document written within the same
 * saveDocument call. An unload that finds no place with enough ends without saving.
 */
import { Goods } from '../../../src/documents/Goods.ts';
import { readVanPlaces } from '../../../src/documents/vanPlaces.ts';
import type { StockItem } from '../../../src/stock/document/queries.ts';
import type { StockDraft } from '../../../src/stock/document/StockDocumentController.ts';
import { manualLoad, manualUnload } from '../../../src/stock/document/stockKinds.ts';
import { documentKind } from '../documentKind.ts';
import { EARNED_ITEM } from '../smallCompany.ts';

/** He loads by hand, or unloads a little of what the van holds. */
export default documentKind(async (app, random) => {
  const kind = random.pick([manualLoad, manualUnload]);
  const { owner, places } = await app.data.transaction(async (tx) => ({
    owner: await app.tolka.getOwner(tx),
    places: (await readVanPlaces(tx)).get(EARNED_ITEM) ?? [],
  }));
  const item = { ItemID: EARNED_ITEM, ItemTypeID: 1, BatchTrackingModeID: 1, ItemUnitListID: 1 } as StockItem;
  // Places are handed over for an unload alone, so a load finds none below and takes the branch
  // without a place.
  const goods = new Goods([item], { placesOf: () => (kind === manualUnload ? places : []) });
  const [line] = goods.lines;
  // More than 100 must be there while at most 9 are taken, so the unload stays far below what the
  // place held when it was read.
  const sound = line!.places.find(({ ExistQty }) => ExistQty > 100);
  if (sound) goods.enterAt(line!, sound, { ItemQty: 1 + random.below(9) });
  else if (kind === manualLoad) goods.enter(line!, { ItemQty: 1 + random.below(50) });
  else return;
  const header = { StoreID: 1, RequestDate: null, LoadRefNumber: null, PaymentNote: null };
  const draft = { app, kind, goods, header, van: { owner } } as unknown as StockDraft;
  await app.tolka.saveDocument(async (tx, save) => {
    const vou = await save.takeNumber(kind.code);
    await kind.write(tx, save, draft, { vou, signed: {} });
    return vou;
  });
});
