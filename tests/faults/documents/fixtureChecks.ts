/*
 * Saves a check of one to three fixtures of the same item, told apart by their serials. Number and
 * customer come from newShopCheck, within the same save that writes the fixtures.
 */
import type { App } from '../../../src/app.ts';
import type { FixtureItem } from '../../../src/data/tables/fixtures.ts';
import { newFixture } from '../../../src/merch/fixture-check/FixtureCheck.ts';
import { writeFixtureCheck } from '../../../src/merch/fixture-check/savedFixtures.ts';
import { documentKind } from '../documentKind.ts';
import { newShopCheck } from '../newShopCheck.ts';
import type { Random } from '../random.ts';

async function save(app: App, random: Random): Promise<void> {
  const item = { ItemID: 1, ItemTypeID: 6, ItemUnitListID: 1 } as FixtureItem;
  // Dropping 0 keeps A, B and C, dropping 2 leaves only C, so the list is never empty.
  const fixtures = ['A', 'B', 'C'].slice(random.below(3)).map((serial) => newFixture(item, serial));
  await app.tolka.saveDocument(async (tx, save) => {
    const check = await newShopCheck(save, 'FIXTURECHECK', random);
    await writeFixtureCheck(tx, save, { ...check, fixtures, note: '' });
    return check.vou;
  });
}

export default documentKind(save);
