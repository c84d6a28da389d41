/*
 * Saves a shelf check of three items in one shop. Every row gets a reading and about half of them
 * a picture before the document is begun, then check and shop data are written together.
 */
import type { App } from '../../../src/app.ts';
import type { Item } from '../../../src/data/tables/items.ts';
import { ShelfCheck } from '../../../src/merch/shelving/ShelfCheck.ts';
import { writeShelving } from '../../../src/merch/shelving/savedShelving.ts';
import { documentKind } from '../documentKind.ts';
import { newShopCheck } from '../newShopCheck.ts';
import type { Random } from '../random.ts';

async function save(app: App, random: Random): Promise<void> {
  const check = new ShelfCheck([1, 2, 3].map((ItemID) => ({ ItemID, ItemUnitListID: 1 }) as Item));
  for (const row of check.rows) {
    // Readings run from 0 to 19, so an empty shelf occurs too.
    check.read(row, random.below(20));
    // The random id stands for a picture; rows without one are saved as well.
    if (random.isOnceIn(2)) check.show(row, crypto.randomUUID());
  }
  await app.tolka.saveDocument(async (_, save) => {
    const document = await newShopCheck(save, 'SHELVING', random);
    await writeShelving(app, save, { ...document, check, note: '' });
    return document.vou;
  });
}

export default documentKind(save);
