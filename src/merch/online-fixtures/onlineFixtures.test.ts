import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { findFixtureOnline } from './findFixtureOnline.ts';

const lookUp = (t: TestApp, serial: string) =>
  t.run(() => findFixtureOnline(t.app.core.activePanel!, serial));

async function inShop(): Promise<TestApp> {
  const t = await startTestApp({ user: 'maya', role: 'merchandiser', hhType: 'KyMerchandising' });
  await t.visitCustomer();
  return t;
}

test('a fixture that the company knows elsewhere is answered once it is reported, of several the one looked at', async () => {
  const t = await inShop();
  const alone = await lookUp(t, 'fr304');
  expect(t.shown()).toContain('Corner Seat Café');
  expect(t.shown()).toContain('Ar Rawdah, East Riyadh, Riyadh, Saudi Arabia');
  await t.tap('cancel');
  expect([alone.isDone, alone.answer]).toEqual([true, undefined]);

  const oneOfTwo = await lookUp(t, '100045');
  await t.tap('fixture', 'Al Andalus Grocery');
  await t.tap('Report');
  expect(oneOfTwo.answer).toMatchObject({
    ItemID: 9003,
    ItemBatch: '100045',
    ItemTypeID: 6,
    CustomerID: 302,
  });
});

test.each([
  ['nobody has it', 'NoSerialFound', undefined],
  ['there is no network', 'ServerNotAvailable', undefined],
  ['the company refuses', 'ServerNotAvailable', { success: false, messageCode: 'Busy' }],
  ['rows come that are none', 'NoSerialFound', { success: true, data: [{ ItemID: 'x' }] }],
])('when %s, he is told', async (what, message, reply) => {
  const t = await inShop();
  const { fetch } = t.company;
  if (reply)
    t.company.fetch = async (input, init) =>
      String(input).endsWith('/GetOnlineFixtures') ? Response.json(reply) : fetch(input, init);
  t.isOnline = what !== 'there is no network';
  const asked = await lookUp(t, 'X1');
  expect(t.message()).toBe(message);
  await t.tap('ok');
  expect([asked.isDone, asked.answer]).toEqual([true, undefined]);
});
