/*
 * Saves a stock adjustment of a single item, or cancels an earlier one that can still be changed.
 * A first transaction picks the earlier one, and reads the owner and the van's places. The goods
 * are then entered outside any transaction and written by a separate save. Since time passes
 * between the two, each save looks up the earlier adjustment again before touching it.
 */
import type { Transaction } from '../../../src/data/database/Transaction.ts';
import type { ItemStatus } from '../../../src/data/tables/stock.ts';
import type { StockAdjustment } from '../../../src/data/tables/stockAdjustments.ts';
import { readVanPlaces } from '../../../src/documents/vanPlaces.ts';
import {
  AdjustedGoods,
  type AdjustmentDraft,
  cancelAdjustment,
  readDraft,
  Status,
  writeAdjustment,
} from '../../../src/stock/adjustment/adjustment.ts';
import type { StockItem } from '../../../src/stock/document/queries.ts';
import { documentKind } from '../documentKind.ts';
import { EARNED_ITEM } from '../smallCompany.ts';

/**
 * `IS NOT 1` also lets through rows whose `_IsUploaded` is NULL, which `<> 1` would drop.
 */
const CHANGEABLE = {
  text: `SELECT * FROM bfruStockAdjustmentRequestHeader
    WHERE DocumentNumber IS NULL AND _IsUploaded IS NOT 1 AND StockAdjustmentRequestStatusID <> 'C'`,
};
const readChangeable = (tx: Transaction) => tx.getData<StockAdjustment, []>(CHANGEABLE);

/** A few pieces have gone, or turned up. Some are kept as a draft first; of those before, one is confirmed or cancelled. */
export default documentKind(
  async (app, random) => {
    const { data, tolka } = app;
    const { earlier, owner, van } = await data.transaction(async (tx) => ({
      earlier: random.pick(await readChangeable(tx)),
      owner: await tolka.getOwner(tx),
      van: await readVanPlaces(tx),
    }));
    // Stays undefined when nothing can be changed; the run then goes on to a new adjustment.
    const name = earlier && {
      VouTypeID: earlier.StockAdjustmentRequestType,
      VouNumber: earlier.StockAdjustmentRequestNumber,
    };
    if (name && random.below(3) === 0) {
      await tolka.saveDocument(async (tx, save) => {
        // The company may have got it meanwhile.
        const isThere = (await readChangeable(tx)).some(
          (one) => one.StockAdjustmentRequestNumber === name.VouNumber,
        );
        if (isThere) await cancelAdjustment(app, tx, save, name);
        return true;
      });
      return;
    }
    const item = {
      ItemID: EARNED_ITEM,
      ItemTypeID: 1,
      BatchTrackingModeID: 1,
      ItemUnitListID: 1,
    } as StockItem;
    const sound = { ItemStatusID: 0 } as ItemStatus;
    const goods = new AdjustedGoods([item], {
      van,
      states: [sound],
      usualOut: 0,
      noBatch: '',
      onChange: () => {},
    });
    // The added 1 keeps the quantity above zero when `below(9)` gives 0.
    goods.enter(random.pick(['out', 'into']), goods.items[0]!, 1 + random.below(9));
    // Without a place to book on, or with goods missing, the run ends and saves nothing.
    if (goods.missing || goods.places.length === 0) return;
    const header = { reason: null, LoadRefNumber: null, PaymentNote: null };
    await tolka.saveDocument(async (tx, save) => {
      const { vou } = await save.demand(tolka.getOwnerVou(tx, 'STOCKADJUSTMENT'));
      const saved = name && (await readDraft(tx, name, vou));
      // A draft found again is confirmed in any case; only a new adjustment may stay a draft.
      const status = saved || random.below(2) === 0 ? Status.confirmed : Status.draft;
      const draft = { app, goods, header, isSaved: saved !== undefined, status, van: { owner } };
      // The draft keeps its number, so confirming it uses up no new one.
      const numbered = saved?.vou ?? (await save.takeNumber('STOCKADJUSTMENT'));
      await writeAdjustment(tx, save, draft as unknown as AdjustmentDraft, { vou: numbered, signed: {} });
      return numbered;
    });
  },
  undefined,
  { changesEarlier: 1 },
);
