/*
 * Drives the company-mediated exchange screen on two phones, one giving and one receiving, against
 * a company that can be told to fail. Each test enters goods on the giver's phone, sends them and,
 * where needed, lets the receiver answer, then compares messages, shown text and held stock. Both
 * vans begin with 38 of the water, so 24 accepted must end as 14 and 62. A request set to `lose`
 * reaches the company but its answer does not come back; one set to `drop` does not arrive at all.
 * Most cases turn on that difference.
 */
import { expect, test } from 'vitest';
import type { TestApp } from '../../../tests/app.ts';
import { type Phones, two } from '../../documents/handshake/testPhones.ts';
import { held, WATER } from './testPhones.ts';

/**
 * Goes from the list to the last page and stops before sending, so that a test can set up a
 * failure first. The partner's name is fixed, so it serves the giver's phone only.
 */
async function enter(t: TestApp, quantity: number): Promise<void> {
  await t.tap('AddExchange');
  await t.tap('Radio', 'Omar Khalil');
  await t.tap('Next');
  await t.enter(WATER, quantity);
  await t.tap('Next');
}

/**
 * The second tap answers the question `send` asks in the controller. Where a refusal or a
 * supervisor comes before that question, the tests tap Send themselves.
 */
async function send(t: TestApp): Promise<void> {
  await t.tap('Send');
  await t.tap('yes');
}

/**
 * Opening the screen anew reads the list again, so the receiver sees what was sent just before.
 * The `yes` confirms the chosen action.
 */
async function answer(t: TestApp, key: string): Promise<void> {
  await t.open('store-itemexchangev2');
  await t.tap('exchange');
  await t.tap(key);
  await t.tap('yes');
}

/**
 * The giver's van stands first, the receiver's second: [14, 62] means that 24 went over.
 */
const stock = async ({ omar, sami }: Phones) => [await held(sami), await held(omar)];

test('goods go through the company: they leave one van for the other when they are accepted, once', async () => {
  const phones = await two();
  const { omar, sami } = phones;
  await sami.open('store-itemexchangev2');
  await enter(sami, 24);
  // Its answer is lost, and he sends it again.
  sami.company.fail('InsertItemExchange', 'lose');
  // The company has the exchange although he is told it has not answered. The second sending must
  // find it there under its number and insert nothing.
  await send(sami);
  expect(sami.message()).toBe('ServerNotAvailable');
  await sami.tap('ok');
  await send(sami);
  expect(sami.shown()).toContain('to Omar Khalil waits for an answer');
  expect(await stock(phones)).toEqual([38, 38]);

  await answer(omar, 'Confirm');
  expect(omar.shown()).toContain('from Sami Haddad accepted');
  await sami.tap('Refresh');
  // A further full sync must not take the 24 a second time.
  await sami.run(() => sami.app.sync.fullSync());
  expect(await stock(phones)).toEqual([14, 62]);
});

// In both cases nothing usable is known of the colleague's goods. `refusalOf` must then let the
// item through; an empty set taken at its word would refuse it.
test.each([
  ['nothing', []],
  ['no keys', [{ ItemNumber: '1001' }]],
])('a company that tells %s of a colleague’s items forbids no exchange with him', async (_, data) => {
  const { sami } = await two();
  const { fetch } = sami.company;
  // Just this one request gets a made-up answer; the others go on to the company as before.
  sami.company.fetch = async (input, init) =>
    String(input).endsWith('/GetOwnerItem') ? Response.json({ success: true, data }) : fetch(input, init);
  await sami.open('store-itemexchangev2');
  await enter(sami, 24);
  await send(sami);
  expect(sami.shown()).toContain('to Omar Khalil waits for an answer');
});

test('who answers too late is told what has become of it', async () => {
  const { omar, sami } = await two();
  await sami.open('store-itemexchangev2');
  await enter(sami, 24);
  await send(sami);
  // He has the offer open before it is withdrawn, so his screen still shows a state that no longer
  // holds.
  await omar.open('store-itemexchangev2');
  await omar.tap('exchange');
  await sami.tap('exchange');
  await sami.tap('WithDraw');
  await sami.tap('yes');
  // No `yes` follows: the state is read again before the question is put, and the change is told
  // instead.
  await omar.tap('Confirm');
  expect([omar.message(), await held(omar)]).toEqual(['updateStatus', 38]);
  await omar.tap('ok');
  expect(omar.shown()).toContain('taken back');
});

test('what was sent back is changed and sent again, and a new exchange begins with nothing of it', async () => {
  const phones = await two();
  const { omar, sami } = phones;
  await sami.open('store-itemexchangev2');
  await enter(sami, 24);
  await sami.type('Note', 'For the fair');
  await send(sami);
  await answer(omar, 'SendBack');
  await sami.tap('exchange');
  await sami.tap('ReSend');
  // One pack less of the two that 24 make: this is the 1 pk looked for below.
  await sami.tap('ItemQtyMinus');
  await sami.tap('Next');
  await send(sami);
  await sami.tap('exchange');
  expect(sami.shown()).toMatch(/For the fair.*1 pk/);
  await sami.tap('backButton');
  await enter(sami, 3);
  expect(sami.shown()).not.toContain('For the fair');
});

test('a stock that could not be renewed is renewed when the app starts again', async () => {
  const phones = await two();
  const { omar, sami } = phones;
  await sami.open('store-itemexchangev2');
  await enter(sami, 24);
  await send(sami);
  // His acceptance arrives, but the stock cannot be fetched afterwards. His phone therefore stays
  // at 38 while the company already counts 62.
  omar.company.fail('StartPartialDownload', 'drop', { times: 3 });
  await answer(omar, 'Confirm');
  expect([omar.shown(), await held(omar)]).toEqual([expect.stringContaining('not up to date'), 38]);
  omar.company.start();
  await omar.restart();
  await omar.signIn('omar');
  await omar.wait(1000);
  expect(await held(omar)).toBe(62);
});

test('an exchange that has arrived unheard is not taken for the changed one', async () => {
  const { sami } = await two();
  await sami.open('store-itemexchangev2');
  await enter(sami, 24);
  sami.company.fail('InsertItemExchange', 'lose');
  await send(sami);
  await sami.tap('ok');
  await sami.tap('backButton');
  // Now 12 are entered while the company already holds the 24. The changed goods must not go out
  // as if they were those.
  await sami.enter(WATER, 12);
  await sami.tap('Next');
  await sami.tap('Send');
  expect(sami.message()).toBe('exchangeSentBefore');
  await sami.tap('ok');
  await sami.tap('exchange');
  expect(sami.shown()).toMatch(/2 pk/);

  // One that has never arrived is sent as it is now.
  await sami.tap('backButton');
  await enter(sami, 5);
  sami.company.fail('InsertItemExchange', 'drop', { times: 3 });
  await send(sami);
  await sami.tap('ok');
  sami.company.start();
  await sami.tap('backButton');
  await sami.enter(WATER, 7);
  await sami.tap('Next');
  await send(sami);
  // Neither the 12 nor the 5 may appear: the first was stopped because the 24 had arrived, the
  // second was replaced by 7 before it ever did.
  const sent = await sami.company.uploaded('bfruItemExchangeDetail');
  expect(sent.map(({ ItemQty }) => ItemQty)).toEqual([24, 7]);
});

test('a supervisor allows one exchange, and no more than she has seen of it', async () => {
  const { sami } = await two({ ItemExchangeMode: 3 });
  await sami.open('store-itemexchangev2');
  await enter(sami, 6);
  await sami.tap('Send');
  await sami.approve('ALLWITEMXCHANGE');
  await sami.tap('no');
  await sami.tap('backButton');
  // Five lie within the six she has allowed, so the sending question comes at once. The 24 further
  // down go beyond them and need her again.
  await sami.enter(WATER, 5);
  await sami.tap('Next');
  await sami.tap('Send');
  expect(sami.message()).toBe('SendItemExchange');
  await sami.tap('no');
  await sami.tap('backButton');
  await sami.enter(WATER, 24);
  await sami.tap('Next');
  await sami.tap('Send');
  await sami.approve('ALLWITEMXCHANGE');
  await sami.tap('yes');
  // Her leave was used up by the exchange just sent: even a single one needs her anew.
  await enter(sami, 1);
  await sami.tap('Send');
  await sami.approve('ALLWITEMXCHANGE');
});

test('he accepts, and the answer is lost: the goods are in his van all the same', async () => {
  const phones = await two();
  const { omar, sami } = phones;
  await sami.open('store-itemexchangev2');
  await enter(sami, 24);
  await send(sami);
  omar.company.fail('UpdateItemExchange', 'lose');
  await answer(omar, 'Confirm');
  expect(omar.message()).toBe('ServerNotAvailable');
  await omar.tap('ok');
  // The phone has heard nothing of its own success. The stock it expected before asking must still
  // be fetched after the restart.
  await omar.restart();
  await omar.signIn('omar');
  await omar.wait(1000);
  expect(await held(omar)).toBe(62);
});

test('an accepted exchange leaves the van of the giver with his next upload, wherever he is, and what it has adjusted is written once', async () => {
  const phones = await two({ AllowAutoAdjustment: 2, DefaultExchangeStatus: 2 });
  const { omar, sami } = phones;
  await sami.open('store-itemexchangev2');
  // As damaged ones, of which the van has none.
  await enter(sami, 3);
  await sami.tap('yes');
  await send(sami);
  await sami.tap('backButton');
  const adjusted = () =>
    sami.rows(
      'SELECT ItemStatusID AS state, ItemQty AS change FROM bfruStockAdjustmentRequestDetail ORDER BY state',
    );
  // While the offer is open, an upload changes neither the stock nor the states of the goods.
  await sami.run(() => sami.app.sync.fullUpload());
  expect([await held(sami), await adjusted()]).toEqual([38, []]);

  await answer(omar, 'Confirm');
  // The stock does not come at once.
  sami.company.fail('StartPartialDownload', 'drop', { times: 3 });
  await sami.run(() => sami.app.sync.fullUpload());
  sami.company.start();
  expect(await held(sami)).toBe(38);
  await sami.run(() => sami.app.sync.fullUpload());
  // The second upload finds the offer settled. Written twice, the adjustment would show four rows
  // instead of the pair of -3 and 3.
  await sami.run(() => sami.app.sync.fullUpload());
  expect([await held(sami), await adjusted()]).toEqual([
    35,
    [
      { state: 0, change: -3 },
      { state: 2, change: 3 },
    ],
  ]);
});

test('goods whose sending got no answer come back after the app was killed, and are no second exchange', async () => {
  const phones = await two();
  const { sami } = phones;
  await sami.open('store-itemexchangev2');
  await enter(sami, 24);
  await sami.restart();
  await sami.signIn('sami');
  // The draft leads him back to his goods, so nothing is entered again here.
  await sami.tap('Next');
  sami.company.fail('InsertItemExchange', 'lose');
  await send(sami);
  await sami.tap('ok');
  await sami.restart();
  await sami.signIn('sami');
  await sami.tap('Next');
  await send(sami);
  expect(sami.keyed.filter((one) => one.getAttribute('key') === 'exchange')).toHaveLength(1);
});
