import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';

const WATER = 'Still water 600 ml';

type Phones = { sami: TestApp; omar: TestApp };

/** Two phones in one company. */
async function two(
  settings: Record<string, string | number> = {},
): Promise<{ sami: TestApp; omar: TestApp }> {
  const company = createCompany();
  for (const [code, value] of Object.entries(settings)) company.setSetting(code, value);
  const phone = (user: string, role: 'salesman' | 'colleague') =>
    startTestApp({ user, role, company, device: { identifier: `${user}-phone` } });
  return { sami: await phone('sami', 'salesman'), omar: await phone('omar', 'colleague') };
}

const held = async (t: TestApp): Promise<number> => {
  const [row] = await t.rows<{ held: number }>(
    'SELECT sum(OwnerItemQty) AS held FROM bfrdOwnerItemQty JOIN bfrdItem USING (ItemID) WHERE ItemNameLan1 = ?',
    WATER,
  );
  return row!.held;
};

/** Sami enters 24 of the water and hands it over; Omar sees it. */
async function handOver({ omar, sami }: Phones): Promise<void> {
  await sami.open('store-itemexchange');
  await sami.tap('Radio', 'Omar Khalil');
  await sami.tap('GoodsIssuing');
  await omar.open('store-itemexchange');
  await omar.tap('Radio', 'Sami Haddad');
  await omar.tap('GoodsReceiving');
  await sami.enter(WATER, 24);
  await sami.tap('Next');
  await sami.tap('Send');
  await sami.wait(2000);
  await omar.wait(2000);
  expect(omar.shown()).toContain(WATER);
}

test('the network fails as Omar confirms: he confirms again, and has the water once', async () => {
  const phones = await two();
  const { omar, sami } = phones;
  await handOver(phones);

  // Without a network nothing is taken.
  await omar.tap('Confirm');
  omar.isOnline = false;
  await omar.tap('yes');
  expect(omar.message()).toBe('exchangeOffline');
  await omar.tap('ok');
  omar.isOnline = true;
  // It fails when the goods are his, and Sami has to hear of it.
  omar.company.fail('ItemExchangeSend', 'drop', { times: 100 });
  await omar.tap('Confirm');
  await omar.tap('yes');
  expect(omar.shown()).toContain('Sami does not know yet');
  await omar.tap('Confirm');
  expect([await held(sami), await held(omar)]).toEqual([14, 62]);

  // Both phones are killed, and come back to where they were.
  for (const phone of [sami, omar]) await phone.stop();
  for (const phone of [sami, omar]) await phone.start();
  await sami.signIn('sami');
  await omar.signIn('omar');
  omar.company.start();
  await omar.wait(2000);
  expect(omar.shown()).toContain('In your van now: 1 item from Sami');
  await sami.wait(2000);
  expect(sami.shown()).toContain('Omar has taken 1 item');
  await sami.tap('ok');
  await omar.tap('ok');
  expect([await held(sami), await held(omar)]).toEqual([14, 62]);
  const exchanges = await sami.rows('SELECT ItemExchangeStatusID AS status FROM bfruItemExchangeHeader');
  expect(exchanges).toEqual([{ status: 'A' }]);

  // What both have sent is what the company brings back.
  for (const phone of [sami, omar]) await phone.run(() => phone.app.sync.fullSync());
  expect([await held(sami), await held(omar)]).toEqual([14, 62]);
});

test.each([
  [
    'Omar rejects it',
    async ({ omar }: Phones) => {
      await omar.tap('Reject');
      await omar.tap('yes');
    },
    'rejectionByRecMsg',
    undefined,
  ],
  [
    'Sami takes it back',
    async ({ sami }: Phones) => {
      await sami.tap('Cancel');
      await sami.tap('yes');
    },
    undefined,
    'canceledBySenMsg',
  ],
])('%s: the water stays where it was', async (_, act, toSami, toOmar) => {
  const phones = await two();
  const { omar, sami } = phones;
  await handOver(phones);
  await act(phones);
  for (const phone of [omar, sami, omar]) await phone.wait(2000);
  expect([sami.message(), omar.message()]).toEqual([toSami, toOmar]);
  expect([await held(sami), await held(omar)]).toEqual([38, 38]);
});
