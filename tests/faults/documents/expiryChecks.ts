/*
 * Notes one to three expiry dates for each of three items, with random numbers of valid and
 * damaged pieces, and saves them for one of five customers. The check is filled completely before
 * its number is taken.
 */
import type { App } from '../../../src/app.ts';
import type { Item } from '../../../src/data/tables/items.ts';
import { ExpiryCheck } from '../../../src/merch/expiry-damage/ExpiryCheck.ts';
import { writeExpiryCheck } from '../../../src/merch/expiry-damage/writeExpiryCheck.ts';
import { documentKind } from '../documentKind.ts';
import type { Random } from '../random.ts';

async function save(app: App, random: Random): Promise<void> {
  const check = new ExpiryCheck([1, 2, 3].map((ItemID) => ({ ItemID }) as Item));
  for (const item of check.items)
    for (let day = 1 + random.below(3); day < 4; day++) {
      // Months count from 0, so 5 is June. A start at day 1 gives the 1st, 2nd and 3rd, a start at
      // 3 only the 3rd; no item is without a date.
      const goods = check.addDate(item, new Date(2026, 5, day))!;
      Object.assign(goods, { ValidQty: random.below(20), DamageQty: random.below(3) });
    }
  await app.tolka.saveDocument(async (tx, save) => {
    const vou = await save.takeNumber('EXPIRYDAMAGE');
    await writeExpiryCheck(app, tx, save, {
      vou,
      CustomerID: 1 + random.below(5),
      ExpiryTrackNotes: '',
      found: check.found,
    });
    return vou;
  });
}

export default documentKind(save);
