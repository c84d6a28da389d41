/**
 * Sami and Omar tap whatever the screens of their exchanges offer, on two phones, while messages are lost and both apps are killed. In the end
 * they stand together once more: no water is on both vans, and none is lost.
 */
import { expect, test } from 'vitest';
import { ExchangeStatus } from '../src/data/tables/itemExchanges.ts';
import { killBoth, type Phones, two } from '../src/documents/handshake/testPhones.ts';
import type { TestApp } from './app.ts';
import { watchDefects } from './defects.ts';
import { Random } from './faults/random.ts';

// To search for longer: ROUNDS=20 npx vitest run tests/exchanges. To repeat a failure: SEED=… with its number.
const { ROUNDS = '1', SEED = '102', STEPS = '400' } = process.env;

const SCREENS = ['store-itemexchange', 'store-itemexchange', 'store-itemexchangev2'] as const;
const OPERATIONS = [
  ...['ItemExchangeSend', 'ItemExchangeReceive', 'ItemExchangeCancel', 'Connect'],
  ...['InsertItemExchange', 'UpdateItemExchange', 'GetItemExchange', 'StartPartialDownload'],
];
/** How often each key is tapped, where there is a choice. */
const KEYS: Readonly<Record<string, number>> = {
  ...{ GoodsIssuing: 3, GoodsReceiving: 3, Radio: 9, AddExchange: 1, exchange: 2, ItemQtyAdd: 2, Next: 4 },
  ...{ Send: 9, Confirm: 9, yes: 9, ok: 9, no: 1, Reject: 1, Cancel: 1, SendBack: 1, WithDraw: 1, ReSend: 2 },
  ...{ Refresh: 1, button1: 1, button2: 3, backButton: 1, 1: 3 },
};

/** He waits for the other one. */
const PATIENCE = '';

async function step(t: TestApp, random: Random): Promise<unknown> {
  const isInExchange = SCREENS.some((code) => t.app.core.activePanel?.panelCode === code);
  if (!isInExchange && !t.app.core.getActiveModal()) return t.open(random.pick(SCREENS));
  const offered = t.keyed.filter(
    (one) =>
      one.matches('button, [role=option]') &&
      !one.matches(':disabled') &&
      !one.textContent.includes('Youssef'),
  );
  const names = new Set(offered.map((one) => one.getAttribute('key') ?? ''));
  const weights = Object.fromEntries(Object.entries(KEYS).filter(([key]) => names.has(key)));
  if (Object.keys(weights).length === 0) return t.app.core.getActiveModal()?.close();
  const waits = !['Next', 'Send', 'Confirm', 'yes', 'ok', 'Radio', 'AddExchange'].some((one) =>
    names.has(one),
  );
  // Mostly they have agreed on who gives.
  const isOmar = t.app.device.getDeviceId().includes('omar');
  const agreed = names.has('GoodsIssuing') && { [isOmar ? 'GoodsReceiving' : 'GoodsIssuing']: 9 };
  const key = random.pickBy({ ...weights, ...agreed, [PATIENCE]: waits ? 40 : 1 });
  if (key === PATIENCE) return t.wait(3000);
  if (process.env.STORY) console.log(t.app.device.getDeviceId(), key, '|', t.shown().slice(0, 90));
  await t.wait(3000);
  const element = random.pick(offered.filter((one) => one.getAttribute('key') === key).slice(0, 3));
  return t.run(() => element.click());
}

const heldBy = async (t: TestApp): Promise<number> => {
  const [all] = await t.rows<{ held: number }>('SELECT sum(OwnerItemQty) AS held FROM bfrdOwnerItemQty');
  return all!.held;
};

/** Whoever still waits is answered. */
async function settle(phones: Phones): Promise<void> {
  const { omar, sami } = phones;
  await killBoth(phones);
  for (let round = 0; round < 6; round++)
    for (const [t, other] of [
      [sami, 'Omar Khalil'],
      [omar, 'Sami Haddad'],
    ] as const) {
      const screen = t.app.core.panels.find(({ panelCode }) => panelCode === 'store-itemexchange');
      if (screen) t.app.core.removePanel(screen);
      while (t.app.core.getActiveModal()) t.app.core.getActiveModal()!.close();
      await t.open('store-itemexchange');
      const offered = () => t.keyed.map((one) => one.getAttribute('key'));
      if (offered().includes('Radio')) {
        await t.tap('Radio', other);
        await t.tap('GoodsReceiving');
      }
      for (const phone of [t, t === sami ? omar : sami, t]) await phone.wait(12_000);
      // Where both give, one of them cancels.
      const answer = t.shown().includes('has to cancel first') ? 'Cancel' : 'Reject';
      if (offered().includes(answer)) {
        await t.tap(answer);
        await t.tap('yes');
      }
    }
}

/** Answers how many were agreed on. */
async function exchange(seed: number): Promise<number> {
  const random = new Random(seed);
  const phones = await two();
  const { omar, sami } = phones;
  const before = (await heldBy(sami)) + (await heldBy(omar));
  const defects = watchDefects(() => undefined);
  try {
    for (let count = 0; count < Number(STEPS); count++) {
      const t = random.pick([sami, omar]);
      const does = random.pickBy({ tap: 40, wait: 8, fault: 3, network: 2, kill: 1 });
      if (does === 'tap') await step(t, random);
      else if (does === 'wait') await t.wait(random.pick([1000, 3000]));
      else if (does === 'fault')
        t.company.fail(random.pick(OPERATIONS), random.pick(['drop', 'lose', 'cut']));
      else if (does === 'network') {
        t.isOnline = false;
        await step(t, random);
        t.isOnline = true;
      } else await killBoth(phones);
    }
    sami.company.start();
    await settle(phones);
    for (const phone of [sami, omar, sami]) await phone.run(() => phone.app.sync.fullSync());
    expect((await heldBy(sami)) + (await heldBy(omar)), `Seed ${seed}`).toBe(before);
    const all = await sami.company.uploaded('bfruItemExchangeHeader');
    expect(defects.found, `Seed ${seed}`).toEqual([]);
    return all.filter((one) => one.ItemExchangeStatusID === ExchangeStatus.accepted).length;
  } finally {
    defects.end();
  }
}

test('whatever two salesmen tap, their goods are on exactly one van', async () => {
  let agreed = 0;
  for (let round = 0; round < Number(ROUNDS); round++) agreed += await exchange(Number(SEED) + round);
  expect(agreed).toBeGreaterThan(0);
}, 3_600_000);
