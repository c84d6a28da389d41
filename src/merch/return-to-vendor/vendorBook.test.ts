/**
 * An account book of what goes back to the vendor: random goods are listed, and corrected, at random prices. What a merchandiser agrees to, what is
 * stored and what the paper says must be what the book says.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { Random } from '../../../tests/faults/random.ts';
import type { PriceListEntry } from '../../data/tables/prices.ts';
import type { ReturnToVendorController } from './ReturnToVendorController.ts';

// To search for longer: ROUNDS=500 npx vitest run vendorBook. To repeat a failure: SEED=… with its number.
const { ROUNDS = '6', SEED = '1' } = process.env;

const CLASSES = [1, 2, 3];
const DAYS = ['20260301000000000', '20260315000000000'];
const saved = { ReturnToVendorType: 94, ReturnToVendorNumber: 'RTV00001' };

/** Prices with more decimals than money has, and some below 0. The customer has further classes, of which the last one wins. */
async function setPrices(t: TestApp, random: Random): Promise<(itemId: number) => number> {
  const CustomerID = t.app.core.getIntSetting('VisitCustomerID', 0);
  const further = CLASSES.filter(() => random.isOnceIn(2));
  await t.rows('DELETE FROM bfrdCustomerClassDuration');
  for (const ClassID of further)
    await t.rows(
      `INSERT INTO bfrdCustomerClassDuration (CustomerID, ClassID, SalesFromDate, SalesToDate)
        VALUES (?, ?, '20260101000000000', '20261231000000000')`,
      CustomerID,
      ClassID,
    );
  await t.rows(
    'UPDATE bfrdPriceList SET PListReturnPrice1 = (ItemID * 7 + ClassID * 13 + ?) % 4000 / 999.0 - 0.2',
    random.below(4000),
  );
  const prices = await t.rows<PriceListEntry>('SELECT * FROM bfrdPriceList');
  const [own] = await t.rows('SELECT ClassID FROM bfrdCustomer WHERE CustomerID = ?', CustomerID);
  return (itemId) => {
    let found = 0;
    for (const classId of [own!.ClassID, ...further]) {
      const price = prices.find(({ ClassID, ItemID }) => ClassID === classId && ItemID === itemId);
      if (price && price.PListReturnPrice1 >= 0) found = price.PListReturnPrice1;
    }
    return found;
  };
}

const money = (value: number) => Math.round(Number((value * 100).toPrecision(14))) / 100;

test('what goes back to the vendor is worth on the screen, in the data and on paper what its lines are worth', async () => {
  const t = await startTestApp({
    user: 'maya',
    settings: { PriceListOverItem: 1, MoneyRound: 2 },
  });
  await t.visitCustomer();
  // The same reason may stand under two states.
  await t.rows(`INSERT INTO bfrdItemStatusReason (ItemStatusReasonID, ItemStatusID, ItemStatusReasonNameLan1, ItemStatusReasonDateModeID)
    VALUES (1, 3, 'Broken in transport', 2)`);

  for (let seed = Number(SEED); seed < Number(SEED) + Number(ROUNDS); seed++) {
    const random = new Random(seed);
    const priceOf = await setPrices(t, random);
    await t.open('merch-returntovendor', seed === Number(SEED) ? {} : saved);
    const screen = t.app.core.activePanel as unknown as ReturnToVendorController;
    const { goods } = screen;
    goods.restore([]);
    const expected: number[][] = [];
    for (const item of goods.items.slice(0, 5))
      for (const line of goods.reasonsOf(item).filter(() => random.isOnceIn(3))) {
        const quantities = line.dates ? DAYS.map(() => 1 + random.below(20)) : [1 + random.below(40)];
        for (const [at, quantity] of quantities.entries())
          goods.enter(line.dates ? goods.addDate(line, { ExpiryDate: DAYS[at]! })! : line, quantity);
        const { ItemStatusID, ItemStatusReasonID } = line.reason;
        const quantity = quantities.reduce((sum, one) => sum + one, 0);
        const value = money(quantity * priceOf(item.ItemID));
        expected.push([item.ItemID, ItemStatusID, ItemStatusReasonID, quantity, value]);
      }
    const total = money(expected.reduce((sum, line) => sum + line.at(-1)!, 0));

    await t.run(() => screen.confirmRTV(false));
    expect(t.shown().replaceAll(',', ''), `seed ${seed}`).toContain(` ${total.toFixed(2)}`);
    await t.tap('yes');
    const stored =
      await t.rows(`SELECT ItemID, ItemStatusID, ItemStatuReasonID, ReturnToVendorItemQty, ReturnToVendorTotalValue
      FROM bfruReturnToVendorDetail ORDER BY Id`);
    expect(stored.map(Object.values), `seed ${seed}`).toEqual(expected);
    const paper = await t.app.printing.read({
      VoucherCode: 'RETURNTOVENDOR',
      VoucherType: 94,
      VoucherNumber: 'RTV00001',
    });
    expect(paper?.ReturnToVendorHeader, `seed ${seed}`).toMatchObject([{ ReturnToVendorNetValue: total }]);
  }
}, 3_600_000);
