/*
 * Saves a price check of three items in one shop. The prices are entered before saveDocument
 * begins, and the check is then written together with what newShopCheck has prepared.
 */
import type { App } from '../../../src/app.ts';
import { PriceCheck } from '../../../src/merch/price-check/PriceCheck.ts';
import { itemRow, type OfferedItem } from '../../../src/merch/price-check/priceRows.ts';
import { writePriceCheck } from '../../../src/merch/price-check/savedPrices.ts';
import { documentKind } from '../documentKind.ts';
import { newShopCheck } from '../newShopCheck.ts';
import type { Random } from '../random.ts';

async function save(app: App, random: Random): Promise<void> {
  const items = [1, 2, 3].map((ItemID) => ({ ItemID, ItemUnitListID: 1, NumberOfUnits: 1 }) as OfferedItem);
  const check = new PriceCheck(items.map(itemRow));
  // One price for each row, from 0 to 19, so a price of zero occurs too.
  for (const row of check.rows) check.enter(row, [random.below(20)]);
  await app.tolka.saveDocument(async (_, save) => {
    const document = await newShopCheck(save, 'PRICING', random);
    // The spread passes on what newShopCheck returned, its vou among it, so the prices are written
    // under the number that is returned below.
    await writePriceCheck(app, save, { ...document, check, level: 0, note: '' });
    return document.vou;
  });
}

export default documentKind(save);
