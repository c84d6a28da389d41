import type { App } from '../../../src/app.ts';
import { madeInVisit } from '../../../src/core/product/saveDocument.ts';
import type { FixtureItem } from '../../../src/data/tables/fixtures.ts';
import { newFixture } from '../../../src/merch/fixture-check/FixtureCheck.ts';
import { writeFixtureCheck } from '../../../src/merch/fixture-check/savedFixtures.ts';
import { documentKind } from '../documentKind.ts';
import type { Random } from '../random.ts';

async function save(app: App, random: Random): Promise<void> {
  const item = { ItemID: 1, ItemTypeID: 6, ItemUnitListID: 1 } as FixtureItem;
  const fixtures = ['A', 'B', 'C'].slice(random.below(3)).map((serial) => newFixture(item, serial));
  await app.tolka.saveDocument(async (tx, save) => {
    const vou = await save.takeNumber('FIXTURECHECK');
    const { date, fiscDate } = save;
    const check = { vou, CustomerID: 1 + random.below(5), date, fiscDate, madeBy: madeInVisit(save) };
    await writeFixtureCheck(tx, save, { ...check, fixtures, note: '' });
    return vou;
  });
}

export default documentKind(save);
