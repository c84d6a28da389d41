/*
 * Looks up serials in a running test app whose company is simulated, and checks both what the user
 * sees and what the caller gets back. Each test starts a visit, begins a lookup without waiting
 * for its answer, taps through the dialog or message, and only then reads the answer. The first
 * test goes through the dialog with one fixture and with two; the table after it covers the
 * lookups that end in a message.
 */
import { expect, test } from 'vitest';
import { tableOf } from '../../../sandbox/data.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { CustomerFixture } from '../../data/tables/fixtures.ts';
import { findFixtureOnline } from './findFixtureOnline.ts';

/**
 * What comes back tells through `isDone` and `answer` how the lookup ended. It is at hand while
 * the dialog is still open, so the tests can tap in between.
 */
const lookUp = (t: TestApp, serial: string) =>
  t.run(() => findFixtureOnline(t.app.core.activePanel!, serial));

async function inShop(): Promise<TestApp> {
  const t = await startTestApp({ user: 'maya' });
  await t.visitCustomer();
  return t;
}

test('a fixture that the company knows elsewhere is answered once it is reported, of several the one looked at', async () => {
  const t = await inShop();
  // Typed in small letters on purpose: the fixture is listed as FR-20108 and must be found all the
  // same.
  const alone = await lookUp(t, 'fr-20108');
  expect(t.shown()).toContain('Tahlia Corner Grocery');
  expect(t.shown()).toContain('Al Olaya, Central Riyadh, Riyadh, Saudi Arabia');
  await t.tap('cancel');
  expect([alone.isDone, alone.answer]).toEqual([true, undefined]);

  t.company.change((data) => {
    // Two makers have given the same serial.
    const fixtures = tableOf<CustomerFixture>(data, 'bfrdCustomerFixture');
    const one = fixtures.find(({ ItemBatch }) => ItemBatch === 'FR-20108')!;
    // The copy keeps the serial and the type but has its own customer and ItemID, so the answer
    // below proves which of the two was reported.
    fixtures.push({ ...one, CustomerID: 102, ItemID: 9003 });
  });
  const oneOfTwo = await lookUp(t, 'FR-20108');
  await t.tap('fixture', 'Olaya Star');
  await t.tap('Report');
  expect(oneOfTwo.answer).toMatchObject({
    ItemID: 9003,
    ItemBatch: 'FR-20108',
    ItemTypeID: 6,
    CustomerID: 102,
  });
});

// Each row gives the case, the message expected and the company's reply. Without a reply the
// simulated company answers by itself. In the last row 'x' is no number for ItemID, so no usable
// fixture is left and the outcome is the same as for an unknown serial.
test.each([
  ['nobody has it', 'NoSerialFound', undefined],
  ['there is no network', 'ServerNotAvailable', undefined],
  ['the company refuses', 'ServerNotAvailable', { success: false, messageCode: 'Busy' }],
  ['rows come that are none', 'NoSerialFound', { success: true, data: [{ ItemID: 'x' }] }],
])('when %s, he is told', async (what, message, reply) => {
  const t = await inShop();
  // Kept so that requests other than GetOnlineFixtures still get their usual answer.
  const { fetch } = t.company;
  if (reply)
    t.company.fetch = async (input, init) =>
      String(input).endsWith('/GetOnlineFixtures') ? Response.json(reply) : fetch(input, init);
  // The name of the case decides this, so the text here and in the table must stay the same.
  t.isOnline = what !== 'there is no network';
  const asked = await lookUp(t, 'X1');
  expect(t.message()).toBe(message);
  // The lookup waits for the message to be dismissed; before this tap it would not be done.
  await t.tap('ok');
  expect([asked.isDone, asked.answer]).toEqual([true, undefined]);
});
