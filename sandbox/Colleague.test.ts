/*
 * Hands money over between a salesman and the simulated colleague, once for each mood, by tapping
 * through the screen until the expected sentence appears. After a sync it compares the salesman's
 * money and the number of vouchers that the company holds.
 */
import { expect, test } from 'vitest';
import { moneyOf, twoWithMoney } from '../src/dayclose/cash-transfer/testMoney.ts';
import type { Mood } from './Colleague.ts';

test.each<[Mood, string, number[], number]>([
  ['accepts', 'Youssef has taken 799.55 SAR', [0, 0], 2],
  ['rejects', 'Youssef has not taken the money', [460.05, 339.5], 1],
  ['leaves', 'Youssef has left the transfer', [460.05, 339.5], 0],
  ['silent', 'Waiting for Youssef', [460.05, 339.5], 0],
  ['gives', 'You have 475.50 SAR from Youssef now', [610.05, 665], 2],
])('a colleague who %s', async (mood, told, money, vouchers) => {
  const { sami } = await twoWithMoney();
  sami.company.colleague.mood = mood;
  await sami.open('sales-cashtransfer');
  await sami.tap('Radio', 'Youssef Amer');
  await sami.tap(mood === 'gives' ? 'TransferIn' : 'TransferOut');
  for (let second = 0; second < 30 && !sami.shown().includes(told); second++) {
    const keys = sami.keyed.map((one) => one.getAttribute('key'));
    const next = ['yes', 'Confirm', 'Send'].find((key) => keys.includes(key));
    // A colleague who leaves does so only while nothing is offered to him; money that was sent he
    // would still accept, so nothing is confirmed here.
    if (next && mood !== 'leaves') await sami.tap(next);
    await sami.wait(1000);
  }
  expect(sami.shown()).toContain(told);
  await sami.run(() => sami.app.sync.fullSync());
  expect(await moneyOf(sami)).toEqual(money);
  expect(await sami.company.uploaded('bfruCashTransferHeader')).toHaveLength(vouchers);
});
