/*
 * Plays approvals through from both ends: a supervisor's app and a salesman's app run against one
 * simulated company, and the tests tap, type and read what is shown. A request travels from his
 * app over the company to her list, and her decision goes back the same way, or both are carried
 * as codes typed by hand. Neither side sees the other's step until its clock has been moved on
 * with wait. Smaller tests cover the list, its search and filters, the lists that come with a
 * request, and the figures of the statistics.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { tableOf } from '../../../sandbox/data.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { ACParameter } from '../../data/tables/accessCards.ts';
import type { AccessCardController } from '../../ui/access-card/AccessCardController.ts';
import { type ApprovalDetails, Approvals } from '../../ui/access-card/Approvals.ts';
import type { AccessCardRequestController } from './AccessCardRequestController.ts';
import { type AccessCardRequest, sentRequests } from './readRequests.ts';
import { readStatistics } from './statistics.ts';

/** Her device and his, at one company. */
async function together(settings = {}) {
  // Both apps must get this same object, or his requests would never reach her list.
  const company = createCompany();
  const device = { identifier: 'her-device' };
  const huda = await startTestApp({ user: 'huda', company, device, settings });
  await huda.open('supervisor-accesscardrequest');
  const sami = await startTestApp({ user: 'sami', company });
  // Resolves to an object whose answer is filled in later, so a test keeps it and reads the answer
  // after the decision has arrived.
  const ask = (operation: string, details: ApprovalDetails = {}) =>
    sami.run(() => new Approvals(sami.app).ask(operation, details));
  return { huda, sami, ask };
}

/**
 * The cast gives access to the store and the generator, for what cannot be read from the shown
 * text.
 */
const screenOf = ({ app }: TestApp) =>
  app.core.getViewController('supervisor-accesscardrequest') as AccessCardRequestController;

async function openHers(): Promise<TestApp> {
  const huda = await startTestApp({ user: 'huda' });
  await huda.open('supervisor-accesscardrequest');
  return huda;
}

/** The code that is to be read out: in groups, and behind them digit by digit for screen readers. */
const codeOn = (t: TestApp): string => /((?:\d{3} )+\d{2,4}) \d \d/.exec(t.shown())![1]!.replaceAll(' ', '');

/**
 * Goes through a string character by character and through an array item by item, so keys with
 * longer names, such as 'dot' and 'ok', can be given in an array. The taps are awaited one after
 * the other to keep their order.
 */
async function typeDigits(t: TestApp, code: Iterable<string>): Promise<void> {
  for (const digit of code) await t.tap(digit);
}

test('the practice company asks her for something at any hour, also right after midnight', async () => {
  const huda = await startTestApp({ user: 'huda' });
  // Months count from 0, so this is 3 March, one minute past midnight. The clock is set before
  // opening because the screen asks for its requests as it opens.
  huda.setClock(new Date(2026, 2, 3, 0, 1));
  await huda.open('supervisor-accesscardrequest');
  expect(huda.shown()).toContain('Omar Khalil');
});

test('what he asks appears on her list, she allows it there, and his work goes on', async () => {
  const { ask, huda, sami } = await together();
  const asked = await ask('EXDCUSTCREDIT', { ACCustomField8: 1500 });
  await sami.tap('request');
  // Her list asks the company every 10 seconds, so the request is there only after the wait that
  // follows.
  expect(huda.shown()).not.toContain('Sami Haddad');
  await huda.wait(10_000);
  await huda.tap('request', 'Sami Haddad');
  expect(huda.shown()).toMatch(/Sami Haddad .* Exceed the customer's credit Credit wanted 1,500\.00 SAR/);

  await huda.tap('confirm');
  // The first tap only asks whether she means it; nothing is decided before 'yes'.
  expect(huda.message()).toBe('ConfirmSendKey');
  await huda.tap('yes');
  expect(huda.shown()).not.toContain('Sami Haddad');
  // His app learns of the decision with time as well, so the answer is not looked at earlier.
  await sami.wait(10_000);
  expect(asked.answer).toMatchObject({ UserID: 103, IsOnline: 1 });
});

test('without a network they read the codes to each other', async () => {
  const { ask, huda, sami } = await together();
  huda.isOnline = false;
  sami.isOnline = false;
  // Long enough for her list to ask again and fail, which brings up the notice.
  await huda.wait(20_000);
  expect(huda.shown()).toContain('cannot be reached');
  const asked = await ask('EXDCUSTCREDIT', { ACCustomField8: 1500 });

  await huda.tap('generatorButton');
  // The code on his screen is typed into hers, and below the code on her screen into his: this
  // replaces the network in both directions.
  await typeDigits(huda, codeOn(sami));
  await huda.tap('generate');
  expect(huda.shown()).toContain("Sami Haddad Exceed the customer's credit");
  await huda.tap('ACParam1');
  // One less than the 1500 he asked for. The code is accepted as typed on her side, but his app
  // turns it down because the value does not cover his need.
  await typeDigits(huda, '1499');
  await huda.tap('ok');
  await typeDigits(sami, codeOn(huda));
  await sami.tap('ok');
  expect(sami.message()).toBe('InvalidAC'); // less than he needs
  await sami.tap('ok');

  // She changes the value without typing his code again; the new value gives a new code, and
  // exactly 1500 is enough.
  await huda.tap('ACParam1');
  await typeDigits(huda, '1500');
  await huda.tap('ok');
  await typeDigits(sami, codeOn(huda));
  await sami.tap('ok');
  expect(asked.answer).toMatchObject({ UserID: 103, IsOnline: 1 });
});

test('codes that have letters are typed on the keyboard of the phone', async () => {
  const { ask, huda, sami } = await together({ ACEncryptKeyGroup: 'K5830M729416' });
  const asked = await ask('BRKVISITSEQ');
  await huda.tap('generatorButton');
  // With this key group the keypad of digits is not offered, so the code goes through a text
  // field.
  expect(huda.shown()).not.toContain('7 8 9');
  // Taken from his controller, since codeOn finds only codes made of digits. Her answer is read
  // from the generator for the same reason.
  await huda.type('acKey', (sami.app.core.modalPanels[0] as AccessCardController).Code!);
  await huda.tap('generate');
  await sami.tap('letters');
  await sami.type('AcCodeValue', screenOf(huda).generator.answer!);
  await sami.tap('ok');
  expect(asked.answer).toMatchObject({ UserID: 103 });
});

test('who has taken his request back is not marked with her decision', async () => {
  const { ask, huda, sami } = await together();
  await ask('BRKVISITSEQ');
  await sami.tap('request');
  await huda.wait(10_000);
  await huda.tap('request', 'Sami Haddad');
  await huda.tap('reject');
  // His second tap on the button takes the request back while her question is still open, so her
  // 'yes' comes too late.
  await sami.tap('request');
  await huda.tap('yes');
  expect(huda.message()).toBe('ACAlredyCanceled');
  await huda.tap('ok');
  // Filter 2 holds the states R and D. The request must not be there, since her refusal did not
  // count; filter 0 shows it with the rest, as taken back.
  await huda.tap('2');
  expect(huda.shown()).not.toContain('Sami Haddad');
  await huda.tap('0');
  expect(huda.shown()).toContain('Visit out of turn Sami Haddad Taken back');
});

test('an impatient thumb is asked once, and one request is decided', async () => {
  const { ask, huda, sami } = await together();
  await ask('BRKVISITSEQ');
  await sami.tap('request');
  await huda.wait(10_000);
  await huda.tap('request', 'Sami Haddad');
  const [reject] = huda.keyed.filter((one) => one.getAttribute('key') === 'reject');
  // Clicks directly, without waiting between them, so the second and third arrive while the first
  // is still being decided and are dropped.
  for (let taps = 0; taps < 3; taps++) reject!.click();
  await huda.wait();
  await huda.tap('yes');
  // Had each click asked its own question, another one would still be open here.
  expect(huda.message()).toBeUndefined();
  expect(screenOf(huda).requestStore.allRows.map((request) => request.ACRequestStatusID)).toContain('R');
});

test('she cannot allow more than she may, but refuse it', async () => {
  const { ask, huda, sami } = await together();
  // More than her limit for credit. Confirming is stopped by that limit, while refusing does not
  // depend on the value.
  await ask('EXDCUSTCREDIT', { ACCustomField8: 60_000 });
  await sami.tap('request');
  await huda.wait(10_000);
  await huda.tap('request', 'Sami Haddad');
  await huda.tap('confirm');
  expect(huda.message()).toBe('InvalidACParam');
  await huda.tap('ok');
  await huda.tap('reject');
  await huda.tap('yes');
  await sami.wait(10_000);
  expect(sami.message()).toBe('RequestIsRejected');
});

test('of a weight out of tolerance she sees what it should be', async () => {
  const { ask, huda, sami } = await together();
  // The range is given in pieces and shown in units: with 12 pieces to a pack, 19 is 1 pk 7 pc and
  // 21 is 1 pk 9 pc. The tolerance 0.05 is shown as 5%.
  await ask('BRKITMTOL', { ACCustomField4: 1011, ACCustomField6: 0.05, ACCustomField8: '19-21' });
  await sami.tap('request');
  await huda.wait(10_000);
  await huda.tap('request', 'Sami Haddad');
  expect(huda.shown()).toMatch(/Expected weight 1 pk 7 pc – 1 pk 9 pc Tolerance 5%/);
});

test('she reads of whom it is, though he was added today, and how much in units', async () => {
  const { ask, huda, sami } = await together();
  // Changes the customer in his data alone. Her own data has no such name from this test, so what
  // she reads must have come with the request.
  await sami.app.data.transaction((tx) =>
    tx.executeSql(
      "UPDATE bfrdCustomer SET CustomerID = -5, CustomerDescLan1 = 'New Kiosk' WHERE CustomerID = 101",
    ),
  );
  // The quantity is written as cartons, packs and pieces; the middle 0 is left out, which gives 3
  // ct 2 pc.
  const details = { ACCustomField3: -5, ACCustomField4: 1011, ACCustomField9: '{"Qty":"3/0/2"}' };
  await ask('CHNGITMPRICE', details);
  await sami.tap('request');
  await huda.wait(10_000);
  expect(huda.shown()).toContain('Sami Haddad · New Kiosk');
  await huda.tap('request', 'Sami Haddad');
  expect(huda.shown()).toMatch(/New Kiosk .* Quantity 3 ct 2 pc/);
});

test('a discount is held to that of the item, times its quantity', async () => {
  const { ask, huda, sami } = await together({ EnableUserDefineClassDiscount: 3 });
  // Sets the figures for the limit in her data: a tenth of the price 5 is 0.50 for one, and 24 of
  // them give 12.00.
  await huda.app.data.transaction((tx) =>
    tx.executeSql(
      'UPDATE bfrdPriceList SET PListOtherDiscountPer = 0.1, PListSellPrice1 = 5 WHERE ItemID = 1011',
    ),
  );
  await ask('CHNGITMDISCOUNT', { AcParams: [1011, 24] });
  await sami.tap('request');
  await huda.wait(10_000);
  await huda.tap('request', 'Sami Haddad');
  expect(huda.shown()).toContain('Up to 12.00');
});

// Each row gives a title, the code of the parameter, whether she has a network, and the text
// expected. A code that the company does not know must end in a refusal, not in a value without
// limits.
test.each([
  ['those of the company for this request', 'CustomerCredit', true, 'Up to 2,000.00'],
  ['without a network its usual ones', 'CustomerCredit', false, '1.00 to 50,000.00'],
  ['none where there should be some', 'unknown', true, 'You cannot allow this value'],
])('limits that only the company can work out: %s', async (_which, code, isOnline, shown) => {
  const company = createCompany();
  // The parameter is changed before her app starts, so that the app begins with it.
  company.change((data) => {
    const [credit] = tableOf<ACParameter>(data, 'bfrdACParameter');
    if (credit) Object.assign(credit, { ACParameterCode: code, ACParameterOnline: 1 });
  });
  const huda = await startTestApp({ user: 'huda', company });
  await huda.open('supervisor-accesscardrequest');
  const [{ ACKeyCode }] = screenOf(huda).requestStore.rows as [AccessCardRequest];
  // The network goes only after the list has been read, since the code to type is taken from its
  // first row.
  huda.isOnline = isOnline;
  await huda.tap('generatorButton');
  await huda.type('acKey', ACKeyCode);
  await huda.tap('generate');
  expect(huda.shown()).toContain(shown);
});

test('the codes of a ninth of the month, as they are read over the phone', async () => {
  const huda = await openHers();
  huda.setClock(new Date(2026, 2, 9, 8));
  await huda.tap('generatorButton');
  // Typed with the spaces of a code that is read in groups; they must not matter.
  await huda.type('acKey', '077 237 324 61');
  await huda.tap('generate');
  await huda.tap('ACParam1');
  // These keys enter the value 149.5 and close the keypad.
  await typeDigits(huda, ['1', '4', '9', 'dot', '5', 'ok']);
  // A fixed number, so any change in how the code is made from the request, the value and the day
  // shows up here.
  expect(codeOn(huda)).toBe('19353117169051');
});

test('a request without its code is none', () => {
  const sent = { ACRequestID: 1, ACKeyCode: '07723732461', ACRequestStatusID: 'N', OwnerDescLan1: true };
  // Of four entries one is left: the one without a code, the null and the string are dropped. Its
  // owner's name was true instead of text and becomes null, but does not cost the request its
  // place.
  const read = sentRequests([sent, { ...sent, ACKeyCode: null }, null, 'x']);
  expect(read).toMatchObject([{ ACRequestID: 1, OwnerDescLan1: null }]);
});

// What comes with a request -------------------------------------------------------------------------------------------

test('every request can be looked through before it is decided', async () => {
  const huda = await openHers();
  const screen = screenOf(huda);
  const seen: Record<string, string> = {};
  for (const record of screen.requestStore.rows) {
    // Calls the handler with the record itself, as several rows could share the same text.
    await huda.run(() => screen.onRequestListItemTap({ key: 'request', record }));
    if (Object.keys(record.lists).length > 0) {
      await huda.tap('more');
      // Kept by ACTransID, so of two requests of the same kind the later one is looked at.
      seen[record.ACTransID] = huda.shown();
      await huda.tap('ok');
    }
    await huda.run(() => screen.closePage());
  }
  // Compares only the kinds named here: a missing one fails the test, a further one does not.
  expect(seen).toMatchObject({
    2: expect.stringMatching(
      /^Request Item ↑ Black tea .* Value 2,880\.00 SAR .* Quantity 9 ct 6 pk Invoice 3,192\.00 SAR/,
    ),
    11: expect.stringMatching(/Number ↑ .* Quantity 2 ct Value 72\.00 SAR/),
    26: expect.stringMatching(
      /Value ↑ .* Status Damaged Quantity 3 pk Value 27\.00 SAR .* Quantity 7 pk Value 162/,
    ),
    49: expect.stringMatching(/Quantity ↑ .* Minimum load/),
    70: expect.stringMatching(/Item ↑ .* Before 0\.00 SAR Wanted 5\.76 SAR .* Invoice then/),
    237: expect.stringMatching(/Items 4 Value 3,192\.00 SAR/),
    238: expect.stringMatching(/Items 4 Value 3,192\.00 SAR/),
    243: expect.stringMatching(/Item ↑ .* Status Good Quantity/),
    266: expect.stringMatching(/Ordered 3 ct Delivered 1 ct 2 pk/),
    273: expect.stringMatching(/Quantity ↑ .* On the van/),
    276: expect.stringMatching(/Due ↑ INV04100 .* INV04102 .* Overdue 3/),
    283: expect.stringMatching(/Item ↑ .* Minimum .* Orders from/),
  });
});

test('its list is ordered and searched', async () => {
  const huda = await openHers();
  await huda.tap('request', 'Returned goods');
  await huda.tap('more');
  await huda.tap('OrderBy');
  await huda.pick('Status ↓');
  expect(huda.shown()).toMatch(/Status ↓ .* Expired .* Damaged .* Damaged/);
  await huda.tap('titlebarSearch');
  // The Arabic word finds the row that is shown in English as Expired, so the search covers both
  // languages.
  await huda.type('searchField', 'منتهي');
  expect(huda.shown()).toMatch(/Expired/);
  expect(huda.shown()).not.toMatch(/Damaged/);
});

// The list ------------------------------------------------------------------------------------------------------------

test('on a tablet no request stays open beside a list that does not hold it', async () => {
  const device = { deviceType: 'Tablet' as const };
  const huda = await startTestApp({ user: 'huda', device });
  await huda.open('supervisor-accesscardrequest');
  await huda.tap('request');
  // Filter 0 still holds the open request, so it stays; filter 1 shows approved ones only, and a
  // waiting request has to be left.
  await huda.tap('0'); // all of them
  expect(huda.shown()).toContain('Credit wanted');
  await huda.tap('1'); // those that she has allowed
  expect(huda.shown()).not.toContain('Credit wanted');
});

test('requests are searched by who and what, in any case, among those of the filter', async () => {
  const huda = await openHers();
  await huda.tap('titlebarSearch');
  // The open bracket must be searched for as plain text; read as a pattern it would be an error.
  await huda.type('searchField', 'WALID order (');
  expect(huda.shown()).toContain('No request found');
  await huda.type('searchField', 'WALID order');
  // One word is found in the name of the owner and the other in that of the operation, so a search
  // may span both.
  expect(screenOf(huda).requestStore.rows).toMatchObject([{ ACTransID: 283 }]);
  await huda.type('searchField', 'maya');
  expect(huda.shown()).toContain('No request found'); // hers has been decided
  await huda.tap('searchCancelButton');
  // The waiting filter is still on after the search has ended, and it leaves out the three
  // requests that are not waiting.
  expect(screenOf(huda).requestStore.count).toBe(screenOf(huda).requestStore.allRows.length - 3);
});

test('the app of the approvals begins with them, and never leaves them', async () => {
  const t = await startTestApp({ hhType: 'KyAC', user: 'huda' });
  expect(t.shown()).toMatch(/^Approvals .* Waiting 14/);
  const { titlebar } = t.app.core.screens;
  await t.tap('generatorButton');
  // The first step back leads from the generator to the list; the second finds nothing behind the
  // list and stays there.
  await t.run(() => titlebar.onBackButtonTap());
  expect(t.shown()).toContain('Waiting 14');
  await t.run(() => titlebar.onBackButtonTap());
  expect(t.shown()).toContain('Waiting 14');
});

test('statistics: the first ones, their share of today, and the busy hours', async () => {
  const count = (MonthlyACCount: number) => ({ DailyACCount: 1, MonthlyACCount });
  const { byCode, hours, online, owners } = readStatistics({
    data: [
      { PeakHour: 9, ACCount: 10 },
      { PeakHour: 10, ACCount: 6 },
      { PeakHour: 11, ACCount: 2 },
    ],
    data1: [
      { IsOnline: 1, ...count(8) },
      { IsOnline: 0, ...count(4) },
      { IsOnline: 1, ...count(2) },
    ],
    data2: Array.from({ length: 20 }, (_, index) => count(index)),
  });
  // Rows are added up by IsOnline: 8 and 2 make 10 for the month and 2 for today, while the single
  // row by code keeps 4 and 1.
  expect([online, byCode]).toEqual([
    { DailyACCount: 2, MonthlyACCount: 10 },
    { DailyACCount: 1, MonthlyACCount: 4 },
  ]);
  // Twenty owners with 0 to 19 requests come in rising order; the five highest are kept, highest
  // first.
  expect(owners.map(({ MonthlyACCount }) => MonthlyACCount)).toEqual([19, 18, 17, 16, 15]);
  // With nothing counted for the month the share must be 0, not the result of a division by zero.
  expect(readStatistics({ data2: [count(0)] }).owners).toMatchObject([{ DailyACPer: 0 }]);
  // Only three hours were sent; the others are filled in, so the day is complete.
  expect(hours).toHaveLength(24);
  expect(hours.slice(8, 12).map(({ color }) => color)).toEqual(['#ccc', '#b92d0078', '#B92D00', '#92CBC5']);

  const huda = await openHers();
  await huda.tap('statisticsButton');
  expect(huda.shown()).toMatch(/Online 133 This month Today: 2 .* Who asks most Omar Khalil/);
  // Tapping the heading folds the owners away, and the name goes with them.
  await huda.tap('ACOwners');
  expect(huda.shown()).not.toContain('Omar Khalil');
});
