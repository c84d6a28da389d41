/*
 * Plays whole exchanges between two phones, Sami giving and Omar taking, by tapping through the
 * screens and then reading messages, texts and the tables of each phone. `two` sets up the phones,
 * `meet` brings both to the same exchange, and `handOver` goes on until Omar sees the goods. Each
 * van starts with 38 of the water, so the expected figures follow from that: 24 given leaves 14,
 * and 24 taken makes 62. The waits let the phones hear of each other, so their order matters.
 * Networks that fail, killed apps and late answers are put between these steps.
 */
import { expect, test } from 'vitest';
import { owners } from '../../../sandbox/demo/owners.ts';
import type { TestApp } from '../../../tests/app.ts';
import { readCounters } from '../../core/product/dayCounters.ts';
import { killBoth, type Phones, two } from '../../documents/handshake/testPhones.ts';
import { goodsLedger } from './goodsLedger.ts';
import { held, WATER } from './testPhones.ts';

/**
 * Each chooses the other and the opposite direction; Sami issues and Omar receives.
 */
async function meet({ omar, sami }: Phones): Promise<void> {
  await sami.open('store-itemexchange');
  await sami.tap('Radio', 'Omar Khalil');
  await sami.tap('GoodsIssuing');
  await omar.open('store-itemexchange');
  await omar.tap('Radio', 'Sami Haddad');
  await omar.tap('GoodsReceiving');
}

/**
 * Reads one counter of the day from the phone's own database.
 */
const counterOf = (t: TestApp, key: 'StockTransferIn' | 'StockTransferOut') =>
  t.app.data.transaction(async (tx) => (await readCounters(tx, [key]))[key]);

/** Sami enters 24 of the water and hands it over; Omar sees it. */
async function handOver(phones: Phones): Promise<void> {
  // At the end the water has left Sami's stock but is not yet in Omar's, since he has not
  // confirmed.
  const { omar, sami } = phones;
  await meet(phones);
  await sami.enter(WATER, 24);
  await sami.tap('Next');
  await sami.tap('Send');
  await sami.wait(2000);
  await omar.wait(2000);
  expect(omar.shown()).toContain(WATER);
  // Both read the same quantity, in the units of the goods.
  for (const phone of [sami, omar]) expect(phone.shown()).toContain('1 item 2 pk');
}

// The water must move once, however often Omar confirms and whatever is cut off between.
test('the network fails as Omar confirms: he confirms again, and has the water once', async () => {
  const phones = await two();
  const { omar, sami } = phones;
  await handOver(phones);

  // Without a network nothing is taken.
  await omar.tap('Confirm');
  // The network goes while the question is open, so it is the answer and not the tap on `Confirm`
  // that meets the failure.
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
  // A second `Confirm` only tries to tell Sami again. It asks nothing and adds nothing: 38 + 24
  // stays 62, where taking twice would give 86.
  await omar.tap('Confirm');
  expect([await held(sami), await held(omar)]).toEqual([14, 62]);

  // Both phones are killed, and come back to where they were.
  await killBoth(phones);
  // From here on the news can get through, and Sami hears of it without another tap by Omar.
  omar.company.start();
  await omar.wait(2000);
  expect(omar.shown()).toContain('In your van now: 1 item from Sami');
  await sami.wait(2000);
  expect(sami.shown()).toContain('Omar has taken 1 item');
  await sami.tap('ok');
  await omar.tap('ok');
  expect([await held(sami), await held(omar)]).toEqual([14, 62]);
  // There is one exchange on Sami's phone, not one for each attempt.
  const exchanges = await sami.rows('SELECT ItemExchangeStatusID AS status FROM bfruItemExchangeHeader');
  expect(exchanges).toEqual([{ status: 'A' }]);

  // What went out at Sami's must equal what came in at Omar's, whatever the unit of the counters.
  const counted = async () => {
    const [out, into] = [await counterOf(sami, 'StockTransferOut'), await counterOf(omar, 'StockTransferIn')];
    return { out, isSame: out === into };
  };
  const before = await counted();
  expect(before).toEqual({ out: expect.any(Number), isSame: true });
  expect(before.out).toBeGreaterThan(0);
  // What both have sent is what the company brings back.
  for (const phone of [sami, omar]) await phone.run(() => phone.app.sync.fullSync());
  expect([await held(sami), await held(omar)]).toEqual([14, 62]);
  // Bringing the stock back from the company must not count the exchange a second time.
  expect(await counted()).toEqual(before);
});

// Each row gives a name, the act that ends the offer, and the messages that Sami and Omar then
// see. Whoever ends it gets no message himself.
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
  // Omar waits twice: news can go from him to Sami and from Sami to him, and both ways must be
  // done before the messages are compared.
  for (const phone of [omar, sami, omar]) await phone.wait(2000);
  expect([sami.message(), omar.message()]).toEqual([toSami, toOmar]);
  // Sami's 24 are back, 14 + 24, and Omar never had them.
  expect([await held(sami), await held(omar)]).toEqual([38, 38]);
});

test('Omar has never looked: what Sami takes back is in his van again at once', async () => {
  // Omar's phone is there, but he opens no exchange on it, so nobody has seen the offer.
  const { sami } = await two();
  await sami.open('store-itemexchange');
  await sami.tap('Radio', 'Omar Khalil');
  await sami.tap('GoodsIssuing');
  await sami.enter(WATER, 24);
  await sami.tap('Next');
  await sami.tap('Send');
  // The offer is left standing through twelve waits of a second, and the goods stay out of the van
  // all that time.
  for (let second = 0; second < 12; second++) await sami.wait(1000);
  expect(await held(sami)).toBe(14);
  await sami.tap('Cancel');
  await sami.tap('yes');
  // There is no wait before this: taking back needs no answer from Omar.
  expect(await held(sami)).toBe(38);
  expect(sami.shown()).not.toContain('Omar has seen it');
});

// Once Omar has seen the goods he might have taken them, so they return only after his phone has
// answered.
test('Omar has seen the goods and is out of reach: Sami can go on, and has them back when Omar is there again', async () => {
  const phones = await two();
  const { omar, sami } = phones;
  await handOver(phones);
  omar.isOnline = false;
  await sami.tap('Cancel');
  await sami.tap('yes');
  // The first `Cancel` gives nothing back yet; the stock stays at 14 and he is told why.
  expect([sami.shown(), await held(sami)]).toEqual([expect.stringContaining('Omar has seen it'), 14]);
  // The second one lets him leave the exchange, although it is still open.
  await sami.tap('Cancel');
  await sami.tap('yes');
  expect(sami.shown()).toContain('With whom?');
  omar.isOnline = true;
  await omar.wait(2000);
  expect(omar.message()).toBe('canceledBySenMsg');
  // The answer reaches Sami when he is back at the exchange with Omar, and only then are the 24
  // his again.
  await sami.tap('Radio', 'Omar Khalil');
  await sami.tap('GoodsIssuing');
  await sami.wait(2000);
  expect([sami.message(), await held(sami)]).toEqual(['rejectionByRecMsg', 38]);
});

test('damaged goods that the van holds as sound ones are adjusted when they are taken, and numbered pieces follow', async () => {
  // With these settings a typed quantity means state 2, while Sami's water is held in state 0.
  const phones = await two({ AllowAutoAdjustment: 2, DefaultExchangeStatus: 2 });
  const { omar, sami } = phones;
  await meet(phones);
  await sami.enter(WATER, 3);
  await sami.type('searchtext', 'Hot and cold');
  await sami.tap('item', 'Hot and cold dispenser');
  await sami.scan('WD-4712');
  await sami.tap('ok');
  await sami.tap('Next');
  // The van has no water in state 2, so all 3 are lacking and he is asked before the summary
  // opens.
  expect(sami.message()).toBe('proceedAutoAdj');
  await sami.tap('yes');
  await sami.tap('Send');
  await sami.wait(2000);
  await omar.wait(2000);
  await omar.tap('Confirm');
  await omar.tap('yes');
  await omar.tap('ok');
  await sami.wait(2000);
  await sami.tap('ok');

  // Rows of zero are left out, so a state that was used up does not appear.
  const states = (t: TestApp) =>
    t.rows(
      `SELECT ItemStatusID AS state, OwnerItemQty AS held FROM bfrdOwnerItemQty JOIN bfrdItem USING (ItemID)
       WHERE ItemNameLan1 = ? AND OwnerItemQty <> 0 ORDER BY ItemStatusID`,
      WATER,
    );
  // Counts the numbered pieces that are still in the van.
  const pieces = async (t: TestApp) =>
    (await t.rows("SELECT ItemBatch FROM bfrdOwnerItemQty WHERE ItemBatch LIKE 'WD-%' AND OwnerItemQty > 0"))
      .length;
  for (const phone of [sami, omar]) await phone.run(() => phone.app.sync.fullSync());
  await omar.run(() => omar.app.sync.fullSync());
  // Sami's 3 left the sound ones, 38 - 3 = 35, and nothing stays with him in state 2. Omar has
  // them as state 2 beside his own 38.
  expect([await states(sami), await states(omar)]).toEqual([
    [{ state: 0, held: 35 }],
    [
      { state: 0, held: 38 },
      { state: 2, held: 3 },
    ],
  ]);
  // Just the scanned piece changes vans, one less here and one more there.
  expect([await pieces(sami), await pieces(omar)]).toEqual([4, 6]);
  const adjusted = await sami.rows(
    'SELECT ItemStatusID AS state, ItemQty AS change FROM bfruStockAdjustmentRequestDetail ORDER BY state',
  );
  // The two changes cancel out: an adjustment moves goods between states and leaves the total
  // alone.
  expect(adjusted).toEqual([
    { state: 0, change: -3 },
    { state: 2, change: 3 },
  ]);
});

// The ledger is kept apart by who looks at it, even when both sides use one phone and the same id.
test('who takes goods on the phone from which they were offered has them, and the offer stays the other one’s', async () => {
  const phones = await two();
  await handOver(phones);
  const { sami } = phones;
  const [{ id } = { id: '' }] = await sami.rows<{ id: string }>(
    'SELECT ExchUniqueID AS id FROM bfruItemExchangeHeader',
  );
  const [giver, taker] = [owners.salesman, owners.colleague].map(({ OwnerID: ToOwnerID }) => ({
    ToOwnerID,
    ToOwnerDescLan1: null,
    ToOwnerDescLan2: null,
    ToOwnerDescLan3: null,
    ToOwnerDescLan4: null,
  }));
  // Sami's phone with the parts swapped: Omar is the owner here and Sami the partner.
  const ofOmar = goodsLedger(sami.app, { own: taker!, partner: giver!, StoreID: 1 });
  expect(await ofOmar.find(id)).toBeUndefined();
  await ofOmar.take({ id, lines: [{ ItemID: 1013, ItemTypeID: 1, ItemQty: 24, ItemStatusID: 0 }] });
  // The 24 come on top of the 14 that were left after the offer, which makes 38.
  expect([await ofOmar.find(id), await held(sami)]).toEqual(['taken', 38]);
  const ofSami = goodsLedger(sami.app, { own: giver!, partner: taker!, StoreID: 1 });
  // The taking is noted for Omar only; seen from Sami's side the same id is still an offer.
  expect(await ofSami.find(id)).toBe('offered');
});

// An answer that is still open must not pass from a cancelled offer to the one that follows it.
test('who is still asked whether he takes goods that are cancelled gets neither these nor the next ones', async () => {
  const phones = await two();
  const { omar, sami } = phones;
  await handOver(phones);
  // `yes` is not tapped, so the question stays open while Sami cancels and offers 5 others.
  await omar.tap('Confirm');
  await sami.tap('Cancel');
  await sami.tap('yes');
  await omar.wait(2000);
  await sami.wait(2000);
  await sami.open('store-itemexchange');
  await sami.tap('Radio', 'Omar Khalil');
  await sami.tap('GoodsIssuing');
  await sami.enter(WATER, 5);
  await sami.tap('Next');
  await sami.tap('Send');
  await omar.wait(2000);
  expect(omar.message()).toBe('canceledBySenMsg');
  await omar.tap('ok');
  // After the message is closed no question is left, and neither the 24 nor the 5 have come in.
  expect([omar.message(), await held(omar)]).toEqual([undefined, 38]);
});

test('who taps twice hands his goods over once', async () => {
  const phones = await two();
  const { sami } = phones;
  await meet(phones);
  await sami.enter(WATER, 5);
  await sami.tap('Next');
  const key = sami.keyed.find((one) => one.getAttribute('key') === 'Send')!;
  // Both clicks fall into one run, so the second comes before the first has been dealt with.
  await sami.run(() => {
    key.click();
    key.click();
  });
  // 38 - 5 is 33; handing over twice would leave 28.
  expect(await held(sami)).toBe(33);
});

test('goods that the list of items does not name any more are handed over all the same, and can be looked at', async () => {
  const phones = await two();
  const { omar, sami } = phones;
  await meet(phones);
  await sami.enter(WATER, 24);
  await sami.tap('Next');
  // Only the phone knows of it when it is killed.
  sami.company.fail('ItemExchangeSend', 'drop', { times: 9 });
  await sami.tap('Send');
  // The item is deleted on both phones after the goods have left the van, so what follows has to
  // do without its name.
  for (const phone of [sami, omar])
    await phone.app.data.transaction((tx) => tx.executeSql('DELETE FROM bfrdItem WHERE ItemID = 1013'));
  await killBoth(phones);
  sami.company.start();
  await sami.wait(2000);
  await omar.open('store-itemexchange');
  await omar.tap('Radio', 'Sami Haddad');
  await omar.tap('GoodsReceiving');
  await omar.wait(2000);
  await omar.tap('Confirm');
  await omar.tap('yes');
  await omar.tap('ok');
  const [exchange] = await omar.rows<{ ItemExchangeType: number; ItemExchangeNumber: string }>(
    'SELECT ItemExchangeType, ItemExchangeNumber FROM bfruItemExchangeHeader',
  );
  // The exchange is opened by its type and number, as they were written on Omar's phone.
  await omar.open('store-viewitemexchange', exchange!);
  // The number of the item stands in for the missing name, with the quantity after it.
  expect(omar.shown()).toMatch(/1013.*24/);
});

test('who has lost the right to exchange goods can still end what he has begun, and begins nothing new', async () => {
  const phones = await two();
  const { omar, sami } = phones;
  await handOver(phones);
  // The right is taken away while the offer is still open, and the restart below makes the app
  // begin without it.
  await sami.app.data.transaction((tx) =>
    tx.executeSql('UPDATE bfrdHHUserPrivilegeVou SET Privilege = 0, HolidayPrivilege = 0 WHERE VouType = 22'),
  );
  await killBoth(phones);
  await sami.tap('Cancel');
  await sami.tap('yes');
  await omar.open('store-itemexchange');
  await omar.tap('Radio', 'Sami Haddad');
  await omar.tap('GoodsReceiving');
  for (const phone of [omar, sami]) await phone.wait(12_000);
  expect(await held(sami)).toBe(38);
  // Messages left from the old exchange are closed first, or the last line might read one of
  // these.
  while (sami.app.core.getActiveModal()) await sami.tap('ok');
  await sami.open('store-itemexchange');
  expect(sami.message()).toBe('NoPrivilegeToAccess');
});

// Covers both sides of `Send`: before it the entries come back, and after it the open offer does.
test('what he has entered for a colleague is there again after the app was killed, until it is handed over', async () => {
  const phones = await two();
  const { sami } = phones;
  await meet(phones);
  await sami.enter(WATER, 24);
  await killBoth(phones);
  // Nothing is entered again after the restart, so `Next` and `Send` work on the restored 24, and
  // 14 are left.
  await sami.tap('Next');
  await sami.tap('Send');
  expect(await held(sami)).toBe(14);
  await killBoth(phones);
  // The entries must be gone once sent; otherwise he would come back to the items and could give
  // the same goods again.
  expect(sami.shown()).toContain('Waiting for Omar');
});
