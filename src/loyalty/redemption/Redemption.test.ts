/*
 * Plays the payout of technicians' rewards from a salesman's cash box and gifts, with a simulated
 * company and loyalty service behind the app. Many tests enter the shop, tap a request, 'pay' and
 * 'yes', let the technician confirm at the service, and wait until the screen shows it. The cash
 * box starts at 300.00 and the usual request is for 75.00, so 225 means paid once, 300 not paid or
 * taken back. Where fullSync follows, the rows uploaded to bfruOwnerFoilCashBox show whether the
 * company was told exactly once.
 */
import { expect, test, vi } from 'vitest';
import { TECHNICIANS_PLACE, tokenOf } from '../../../sandbox/demo/technicians.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import { rewardFunds } from '../../core/product/notedPayouts.ts';
import { UpdateType } from '../../data/sync/loyaltyService.ts';

/**
 * The visit has to begin before the screen opens: a request looked at without one offers no 'pay',
 * as a later test checks.
 */
async function inNinthShop() {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer(TECHNICIANS_PLACE);
  await t.open('foil-redemption');
  return t;
}
/**
 * How long the tests wait until a status changed at the service must have reached the open screen
 * without a tap.
 */
const TO_WAIT = 6000;

test('a reward is paid though the app is killed, keeps him in the shop until the technician has confirmed it, and reaches the company once', async () => {
  const t = await inNinthShop();
  expect(t.shown()).toMatch(/Cash box 300\.00 SAR .* Jamil Tannous 75\.00/);
  await t.tap('request', '75.00');
  // Set before 'pay', so that it meets the update that the payment sends. After the restart the
  // 225.00 can then only come from what the device itself has kept.
  t.company.fail('Sync/RequestUploadUpdate', 'drop');
  await t.tap('pay');
  await t.tap('yes');
  await t.restart();
  await t.signIn('sami');
  expect(t.message()).toBe('havePendingRequest');
  await t.tap('ok');
  expect(t.shown()).toMatch(/Cash box 225\.00 .* 75\.00 SAR .* To be confirmed/);
  // Leaving the shop brings the same message as signing in did. Once the confirmation has arrived,
  // the way back further down brings none.
  await t.run(() => t.app.menu.confirmExitCustomer());
  expect(t.message()).toBe('havePendingRequest');
  await t.tap('ok');

  await t.company.loyalty.confirm('Jamil Tannous');
  await t.wait(TO_WAIT);
  expect(t.shown()).toMatch(/Cash box 225\.00 .* Paid/);
  await t.tap('backButton');
  expect(t.message()).toBeUndefined();
  await t.run(() => t.app.sync.fullSync());
  expect(await t.company.uploaded('bfruOwnerFoilCashBox')).toMatchObject([
    { FoilCashBoxValue: -75, VouNumber: 'FRD00001', HHUserID: 1 },
  ]);
  // The uploaded payout must still count once: forgetting it after the synchronisation would show
  // 300.00, counting it twice 150.00.
  await t.open('foil-redemption');
  expect(t.shown()).toContain('Cash box 225.00');
});

test('what a technician has confirmed before midnight lets the salesman go on in the morning', async () => {
  const t = await inNinthShop();
  await t.tap('request', '75.00');
  await t.tap('pay');
  await t.tap('yes');
  await t.stop();
  // The app is stopped at this moment, so it can learn of the confirmation only when it starts
  // again, one day later.
  await t.company.loyalty.confirm('Jamil Tannous');
  vi.setSystemTime(Date.now() + 24 * 3_600_000);
  await t.start();
  await t.signIn('sami');
  await t.tap('ok');
  // Nothing is pending any more, yet the payout itself must survive the change of day: the row of
  // −75 is still there.
  expect(t.app.core.getSetting('pendingFoilRequest')).toBe('[]');
  expect(await t.rows('SELECT FoilCashBoxValue FROM bfruOwnerFoilCashBox')).toEqual([
    { FoilCashBoxValue: -75 },
  ]);
});

test('who takes money back that the technician has just confirmed is told that it is his', async () => {
  const t = await inNinthShop();
  await t.tap('request', '75.00');
  await t.tap('pay');
  await t.tap('yes');
  // The confirmation falls between 'abort' and 'yes'. When he answers, the question rests on a
  // status that no longer holds, so the money stays paid and the cash box at 225.00 instead of
  // going back to 300.00.
  await t.tap('abort');
  await t.company.loyalty.confirm('Jamil Tannous');
  await t.tap('yes');
  expect(t.message()).toBe('differentStatusRedeemed');
  await t.tap('ok');
  expect(t.shown()).toMatch(/Cash box 225\.00 .* Paid/);
});

test.each([
  ['To be confirmed', async () => {}],
  ['Paid', (t: TestApp) => t.company.loyalty.confirm('Jamil Tannous')],
])(
  'who pays what a colleague has paid just before him is told to take his money back, and has no paper of it: %s',
  async (_, then) => {
    const t = await inNinthShop();
    // The first request of the list has to be the one of 75.00 that is tapped below, or the two
    // payers would not meet.
    const taken = { RequestID: (await t.company.loyalty.requests())[0]!.RequestID, RequestStatusID: 2 };
    // The colleague's update goes to the service under his own token and not through this screen,
    // which therefore still offers the request for payment.
    await t.run(() =>
      t.app.sync.uploadUpdate(tokenOf('colleague'), UpdateType.requests, { General_Request: [taken] }),
    );
    await then(t);
    await t.tap('request', '75.00');
    await t.tap('pay');
    await t.tap('yes');
    expect(t.message()).toBe('differentStatusInProcess');
    expect(t.shown()).toContain('Take 75.00 SAR back from Jamil Tannous');
    await t.tap('ok');
    // The 75.00 go back into the cash box, and without a payout there must be no key to print one.
    expect(t.shown()).toContain('Cash box 300.00');
    expect(t.keyed.map((one) => one.getAttribute('key'))).not.toContain('print');
  },
);

test('what was paid stays paid, whatever the service says of it since', async () => {
  const t = await inNinthShop();
  await t.tap('request', '75.00');
  await t.tap('pay');
  await t.tap('yes');
  const request = (await t.company.loyalty.requests()).find(({ RequestValue }) => RequestValue === 75)!;
  const { RequestID } = request;
  // Overwrites the request at the service with another status and number, then expects the screen
  // unchanged. The cast lets values through that the type forbids, such as a status as text.
  const says = async (RequestStatusID: unknown, RequestNumber: unknown) => {
    const told = { ...request, RequestNumber, RequestStatusID } as never;
    await (await t.company.records).note('LoyaltyRequest', [RequestID], told);
    await t.wait(TO_WAIT);
    expect(t.shown()).toMatch(/Cash box 225\.00 .* 4711 .* To be confirmed/);
  };
  // A state that nobody knows, then numbers and texts the other way round.
  await says(4, '4711');
  await says('2', 4711);
  // What he has taken back before he paid it has arrived only now.
  const open = { RequestID, RequestStatusID: 1 };
  // Sent under the salesman's own token, this would open the request again if the app took the
  // service's word over its own payout.
  await t.app.sync.uploadUpdate(tokenOf('salesman'), UpdateType.requests, { General_Request: [open] });
  await t.wait(TO_WAIT);
  expect(t.shown()).toMatch(/Cash box 225\.00 .* To be confirmed/);
  // After all these odd answers the app must still be listening: a real confirmation turns the
  // payout to "Paid".
  await t.company.loyalty.confirm('Jamil Tannous');
  await t.wait(TO_WAIT);
  expect(t.shown()).toMatch(/Cash box 225\.00 .* Paid/);
});

test("a technician whom the loyalty service does not know is in nobody's way", async () => {
  const t = await startTestApp({ user: 'sami' });
  // Changed before the screen opens, so that it meets the missing id while it gathers the
  // requests. The other technician must still be served.
  await t.app.data.transaction((tx) =>
    tx.executeSql('UPDATE bfrdCustomerUser SET ReferenceUserID = NULL WHERE Id = 1'),
  );
  await t.visitCustomer(TECHNICIANS_PLACE);
  await t.open('foil-redemption');
  expect(t.shown()).toMatch(/Samir Fares .* Hand over/);
});

test('the company may write ids in capitals where the loyalty service does not', async () => {
  const t = await startTestApp({ user: 'sami' });
  // Both the owner's id and the technicians' are put in capitals. A comparison that heeds case
  // would find no request to tap here.
  await t.app.data.transaction(async (tx) => {
    for (const table of ['bfrdOwner', 'bfrdCustomerUser'])
      await tx.executeSql(`UPDATE ${table} SET ReferenceUserID = upper(ReferenceUserID)`);
  });
  await t.visitCustomer(TECHNICIANS_PLACE);
  await t.open('foil-redemption');
  await t.tap('request', '75.00');
  await t.tap('pay');
  await t.tap('yes');
  expect(t.shown()).toMatch(/Cash box 225\.00 .* To be confirmed/);
});

// The second column is put behind DELETE FROM, which is why it may carry a condition. The third is
// what the screen shows after the next sign-in, while the row is still lacking.
test.each([
  ['his sign-in', 'bfrdUserToken', /does not answer .* To be confirmed/],
  ['its number', "bfrdOwnerVou WHERE VouTypeCode = 'FREDEEM'", /75\.00 SAR .* Confirmed/],
])(
  'a payout that lacks %s is kept, and gets it by a synchronisation from where he stands',
  async (_, table, standing) => {
    const t = await inNinthShop();
    await t.tap('request', '75.00');
    await t.tap('pay');
    await t.tap('yes');
    await t.company.loyalty.confirm('Jamil Tannous');
    await t.app.data.transaction((tx) => tx.executeSql(`DELETE FROM ${table}`));
    await t.restart();
    await t.signIn('sami');
    while (t.message()) await t.tap('ok');
    expect(t.shown()).toMatch(standing);
    // A payout that cannot go on must wait quietly: no further message may come up while the
    // screen stays open.
    await t.wait(TO_WAIT);
    expect(t.message()).toBeUndefined();
    await t.tap('sync');
    await t.tap('sync');
    while (t.message()) await t.tap('ok');
    expect(t.shown()).toMatch(/Cash box 225\.00 .* Paid/);
    await t.run(() => t.app.sync.fullSync());
    // Another full synchronisation after the payout is settled must not upload it a second time.
    expect(await t.company.uploaded('bfruOwnerFoilCashBox')).toHaveLength(1);
  },
);

test('whom the loyalty service could not tell from others pays nobody', async () => {
  const t = await inNinthShop();
  // The id disappears only after the screen has opened, so the payment itself has to notice that
  // it is lacking, and must leave the cash box untouched.
  await t.app.data.transaction((tx) => tx.executeSql('UPDATE bfrdOwner SET ReferenceUserID = NULL'));
  await t.tap('request', '75.00');
  await t.tap('pay');
  await t.tap('yes');
  expect(t.message()).toBe('unauthorizedToken');
  await t.tap('ok');
  expect(t.shown()).toContain('Cash box 300.00');
});

test('what he has paid for a request that the service has lost he takes back, and goes on', async () => {
  const t = await inNinthShop();
  await t.tap('request', '75.00');
  // Several failures in a row, so that repeated attempts are lost as well and the service does not
  // hear of the payout.
  t.company.fail('Sync/RequestUploadUpdate', 'drop', { times: 9 });
  await t.tap('pay');
  await t.tap('yes');
  // The wishes of a morning end with their day.
  t.setClock(new Date(Date.now() + 24 * 3_600_000));
  await t.wait(TO_WAIT);
  expect(t.shown()).toMatch(/Cash box 225\.00 .* Unknown to the service .* Take back/);
  await t.tap('abort');
  await t.tap('yes');
  await t.wait(TO_WAIT);
  expect(t.shown()).toContain('Cash box 300.00');
  expect(t.app.core.getSetting('pendingFoilRequest')).toBe('[]');
});

test('a device that goes to a colleague keeps what he has paid until he has it again', async () => {
  const t = await inNinthShop();
  await t.tap('request', '75.00');
  await t.tap('pay');
  await t.tap('yes');
  // Connecting tells the device whose it is now, but does not bring that person's data. The full
  // synchronisation is a separate step, so that the time between the two can be checked.
  const goesTo = async (role: 'colleague' | 'salesman') => {
    t.company.assign(t.app.device.getDeviceId(), role);
    await t.run(() => t.app.sync.connect());
  };
  const cash = async () => (await t.app.data.transaction(rewardFunds)).cash;
  await goesTo('colleague');
  // Until the colleague's data come, he works on.
  expect(await cash()).toBe(225);
  await t.run(() => t.app.sync.fullSync());
  // The colleague's cash is not lowered by the 75 of the other. They are kept aside, though, since
  // the cash is 225 again once the salesman has the device back.
  expect(await cash()).toBe(300);
  await t.company.loyalty.confirm('Jamil Tannous');
  await goesTo('salesman');
  await t.run(() => t.app.sync.fullSync());
  expect(await cash()).toBe(225);
});

/** The second phone of a salesman. */
async function secondPhone({ company }: TestApp) {
  // The device must be assigned before the app starts under that identifier. Both phones share one
  // company, and so the same requests and uploads.
  company.assign('second', 'salesman');
  const second = await startTestApp({ isNew: true, company, device: { identifier: 'second' } });
  await second.tap('start');
  await second.signIn('sami');
  await second.visitCustomer(TECHNICIANS_PLACE);
  await second.open('foil-redemption');
  return second;
}

test('two phones of a salesman give rewards the same number: one of them gets another, and both reach the company', async () => {
  const first = await inNinthShop();
  const { company } = first;
  await company.loyalty.ask('Samir Fares', 10);
  const second = await secondPhone(first);
  await first.tap('request', '75.00');
  await first.tap('pay');
  await first.tap('yes');
  await company.loyalty.confirm('Jamil Tannous');
  // No full synchronisation has run since the first payout, so this phone does not know that the
  // number is taken and gives it out again.
  await second.tap('request', '10.00');
  await second.tap('pay');
  await second.tap('yes');
  await company.loyalty.confirm('Samir Fares');
  for (const t of [first, second]) await t.wait(TO_WAIT);
  // The first phone uploads first and keeps FRD00001. The second goes twice, as its payout needs
  // another number, and the first goes once more to learn of that payout. Both then hold 300 − 75
  // − 10 = 215.
  for (const t of [first, second, second, first]) await t.run(() => t.app.sync.fullSync());
  const told = await company.uploaded('bfruOwnerFoilCashBox');
  expect(told.map(({ FoilCashBoxValue, VouNumber }) => [VouNumber, FoilCashBoxValue])).toEqual([
    ['FRD00001', -75],
    ['FRD00002', -10],
  ]);
  for (const t of [first, second]) {
    expect((await t.app.data.transaction(rewardFunds)).cash).toBe(215);
    expect(await t.app.sync.refusedDocuments()).toEqual([]);
  }
});

test('two phones of a salesman tell of the same reward once', async () => {
  const first = await inNinthShop();
  const { company } = first;
  await first.tap('request', '75.00');
  await first.tap('pay');
  await first.tap('yes');
  const second = await secondPhone(first);
  // The second phone shows the payout as its own although it was made on the first, and before
  // either has run a full synchronisation.
  expect(second.shown()).toMatch(/Cash box 225\.00 .* To be confirmed/);
  await company.loyalty.confirm('Jamil Tannous');
  for (const t of [first, second]) await t.wait(TO_WAIT);
  for (const t of [first, second, first]) {
    await t.run(() => t.app.sync.fullSync());
    // Checked after every synchronisation, because a payout known to both phones could be counted
    // twice on the way, which would give 150.
    expect((await t.app.data.transaction(rewardFunds)).cash).toBe(225);
  }
  expect(await company.uploaded('bfruOwnerFoilCashBox')).toHaveLength(1);
  expect(await second.app.sync.refusedDocuments()).toEqual([]);
});

test('gifts are handed over and taken back; what is rejected is over', async () => {
  const t = await inNinthShop();
  await t.tap('request', 'Coffee mug');
  await t.tap('pay');
  await t.tap('yes');
  // The request is for two mugs: 34 − 2 = 32. Taking them back restores 34, and only then is the
  // request rejected.
  expect(t.shown()).toMatch(/Giveaways 32 .* To be confirmed/);
  await t.tap('abort');
  await t.tap('yes');
  expect(t.shown()).toMatch(/Giveaways 34 /);
  await t.tap('reject');
  await t.tap('yes');
  expect(t.shown()).toMatch(/Coffee mug .* Rejected/);
  // Sorted, so that the order in which the service lists the requests does not matter. One of the
  // two was never touched.
  expect((await t.company.loyalty.requests()).map((one) => one.RequestStatusID).sort()).toEqual([1, 5]);
});

test('nobody pays more than he has, nor before he is there', async () => {
  const t = await startTestApp({ user: 'sami' });
  // One more than the 300 in the cash box. Before the visit 'pay' is not offered at all; during it
  // the key is there, and the amount is refused only after 'yes'.
  await t.company.loyalty.ask('Samir Fares', 301);
  await t.tap('CustomerRequest');
  await t.tap('customer');
  await t.tap('request', '301.00');
  expect(t.keyed.map((one) => one.getAttribute('key'))).not.toContain('pay');
  await t.tap('backButton');
  await t.tap('backButton');
  await t.visitCustomer(TECHNICIANS_PLACE);
  await t.open('foil-redemption');
  await t.tap('request', '301.00');
  await t.tap('pay');
  await t.tap('yes');
  expect(t.message()).toBe('TooLittleCash');
});

test('without the loyalty service he sees what is still to be confirmed', async () => {
  const t = await inNinthShop();
  await t.tap('request', '75.00');
  await t.tap('pay');
  await t.tap('yes');
  // The connection is cut only after the payment. What the restarted app shows of it has to come
  // from the device.
  t.isOnline = false;
  t.company.fail('Sync/ExecuteRoutine', 'drop', { times: 9 });
  await t.restart();
  await t.signIn('sami');
  await t.tap('ok');
  expect(t.shown()).toMatch(/does not answer .* Cash box 225\.00 .* 75\.00/);
});

test('in a visit the list of all customers leads to his technicians at once, also when it was open before', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer(TECHNICIANS_PLACE);
  // The same screen is opened twice within one visit, and only the menu level differs. The second
  // opening must not keep the list that the first has left.
  const open = (menuLevel: number) => t.open('foil-customerpendingrequest', { menuLevel });
  await open(JourneyLevel.Travelling);
  expect(t.keyed.map((one) => one.getAttribute('key'))).not.toContain('pay');
  await open(JourneyLevel.Customer);
  // Here 'pay' is tapped without choosing a request first: the screen has led straight to one, the
  // 75.00 that the cash box then lacks.
  await t.tap('pay');
  await t.tap('yes');
  expect(t.shown()).toMatch(/Cash box 225\.00 .* To be confirmed/);
});
