/*
 * Plays random stocktakings against a test company and compares what is stored with what was
 * entered. Each round reads the van, enters quantities, settles what is missing and writes the
 * count, then reads the van again. Rounds build on each other: the van that one leaves is what the
 * next one counts. One seeded generator makes the choices, so a run is repeated with the same
 * `SEED` and `ROUNDS`.
 */
import { expect, test } from 'vitest';
import { SALESMAN_ACCOUNT } from '../../../sandbox/demo/owners.ts';
import { eInvoicing } from '../../../sandbox/eInvoicing.ts';
import { startTestApp } from '../../../tests/app.ts';
import { Random } from '../../../tests/faults/random.ts';
import type { CountedPlace } from './Count.ts';
import { settlingMode } from './modes.ts';
import { readAddress, readCount } from './queries.ts';
import { type CountDraft, type MadeInvoice, shortagesOf, writeCount } from './writeCount.ts';

// ROUNDS=500 npx vitest run settleCount
const { ROUNDS = '6', SEED = '1' } = process.env;

/**
 * Keeps the fields that are compared, in a fixed order, so that equal places also give equal JSON
 * when they are sorted below.
 */
const held = ({ ExistCWQty, ExistQty, ItemBatch, ItemStatusID }: CountedPlace) => ({
  ExistCWQty,
  ExistQty,
  ItemBatch,
  ItemStatusID,
});

/** What he has to pay for, by the count alone: the weight that is missing, or what missing pieces usually weigh. */
const LACKING = `
  SELECT ItemID, ItemStatusID, sum(iif(VanQty > StocktakingItemQty, VanQty - StocktakingItemQty,
    max(0, VanCWQty - StocktakingItemCWQty) * coalesce(ItemCWNominalQty, 0))) AS lacking
  FROM bfruStocktakingDetail JOIN bfrdItem USING (ItemID) WHERE StocktakingNumber = ?
  GROUP BY ItemID, ItemStatusID HAVING lacking > 0 ORDER BY ItemID, ItemStatusID`;
/**
 * Has the same columns and order as `LACKING`, so the two results can be compared row by row.
 */
const PAID = `
  SELECT ItemID, ItemStatusID, sum(InvoiceItemQty) AS lacking
  FROM bfruInvoiceDetail JOIN bfruStockTakingDocuments ON DocumentType = InvoiceType AND DocumentNumber = InvoiceNumber
  WHERE StockTakingNumber = ? GROUP BY ItemID, ItemStatusID ORDER BY ItemID, ItemStatusID`;

test('whatever was found, the van holds it afterwards, less what has gone back, and what is missing is paid for', async () => {
  const t = await startTestApp({ user: 'sami' });
  t.company.change(eInvoicing(1));
  await t.run(() => t.app.sync.fullSync());
  const { app } = t;
  // The company may have more sales in its books than loads.
  const owed = 'UPDATE bfrdOwnerItemQty SET OwnerItemQty = -5 WHERE ItemStatusID = 2 AND OwnerItemQty > 0';
  // A negative sum is what `readCount` looks for in the books, so goods in state 2 that the van
  // does not hold can show up with a quantity below zero.
  await app.data.transaction((tx) => tx.executeSql(owed));
  const random = new Random(Number(SEED));
  for (let round = 0; round < Number(ROUNDS); round++) {
    // These are the modes that settle; a count of whole items is not played here.
    const mode = settlingMode(random.pick([3, 6, 7, 8]));
    const read = () => app.data.transaction((tx) => readCount(app, tx, mode));
    const { owner } = await app.data.transaction((tx) => readAddress(app, tx));
    const count = await read();
    for (const line of count.lines) {
      if (!random.isOnceIn(line.IsCWItem ? 2 : 12)) continue;
      for (const place of line.places) {
        if (random.isOnceIn(3)) continue;
        const isPiece = line.ItemTypeID !== 1;
        // A place at 10 may get 8, 9, 10 or 13. One at -5 gets 0, as even -5 + 3 is below zero.
        const ItemQty = isPiece
          ? random.below(2)
          : Math.max(0, place.ExistQty + random.pick([-2, -1, 0, 0, 3]));
        count.enterAt(line, place, { ItemQty });
        // A weight needs at least one piece, hence the lower bound of 1.
        if (line.IsCWItem && ItemQty > 0 && random.isOnceIn(2))
          count.enterAt(line, place, {
            StockItemCWQty: Math.max(1, place.ExistCWQty + random.pick([-1, 0, 1])),
          });
        // Comes after the quantity, since no more can go back than was found.
        if (mode?.typesUnload && random.isOnceIn(4))
          count.enterAt(line, place, { UnloadQty: random.below(ItemQty + 1) });
      }
    }
    const short = shortagesOf(count);
    const draft: CountDraft = {
      app,
      count,
      mode,
      notes: new Map(),
      owner,
      header: { ToOwnerID: null, ReasonUseACID: null, CardName: 'Huda' },
    };
    let invoice: MadeInvoice;
    const at = app.core.getDate();
    // The invoice has to exist before the count is written, because `writeCount` is handed its
    // documents. With nothing missing, `invoice` stays undefined.
    if (short.length > 0) {
      const settled = { CustomerID: SALESMAN_ACCOUNT, short };
      const itemIds = count.entered.map(({ ItemID }) => ItemID);
      const { total } = await app.vouchers.quoteSettlement(settled, itemIds);
      const made = await app.vouchers.settle({ ...settled, at, total });
      expect(made).toMatchObject({ ok: true });
      if (made.ok) invoice = made.documents;
    }
    const saved = await app.tolka.saveDocument(async (tx, save) => {
      const vou = await save.takeNumber('STOCKTAKING');
      await writeCount(tx, save, draft, { signed: {}, vou }, invoice);
      return vou;
    }, at);
    // With 10 expected and 7 found, both give 3. With the full weight but 4 of 5 pieces at 250
    // each, both give 250.
    expect(await t.rows(PAID, saved!.VouNumber)).toEqual(await t.rows(LACKING, saved!.VouNumber));
    const after = await read();
    for (const line of count.lines) {
      // A checked place with 7 found and 2 going back should hold 5; an unchecked one keeps what
      // it had. Places at or below zero are left out on both sides.
      const expected = line.allPlaces
        .map((place) =>
          held(
            place.IsChecked
              ? {
                  ...place,
                  ExistQty: place.ItemQty - place.UnloadQty,
                  ExistCWQty: place.StockItemCWQty - place.UnloadItemCWQty,
                }
              : place,
          ),
        )
        .filter(({ ExistQty }) => ExistQty > 0);
      const now = after
        .line(line.ItemID)!
        .allPlaces.map(held)
        .filter(({ ExistQty }) => ExistQty > 0);
      // The order of places does not matter, so both sides are sorted alike. The item's name is
      // there to tell which item failed.
      const byName = (one: object, other: object) => (JSON.stringify(one) < JSON.stringify(other) ? -1 : 1);
      expect([line.ItemNameLan1, now.sort(byName)]).toEqual([line.ItemNameLan1, expected.sort(byName)]);
    }
  }
  await t.run(() => t.app.sync.fullUpload());
  expect(await t.company.taxAuthority.audit()).toEqual([]);
});
