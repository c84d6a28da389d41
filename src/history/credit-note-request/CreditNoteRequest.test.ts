/*
 * Runs requests for credit notes through the whole app against a sandbox company, tapping keys as
 * a user does and reading the screen and the tables. `open` leads to the customer and the request,
 * `confirm` finishes it, and `left` opens a further one to see what could still be asked for. The
 * sums rest on one invoice of 510.60, of which the water is 41.40 and the nectar 358.80. Tests
 * change the company's settings, the connection or the tables midway, to see that a request is
 * checked again when it is confirmed.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { eInvoicing } from '../../../sandbox/eInvoicing.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';

const INVOICE = 'INV04061';

/** At Old Palace Grocery, who wants money back. */
async function open(options: Parameters<typeof startTestApp>[0] = {}): Promise<TestApp> {
  // The options come last, so a test can replace the user too.
  const t = await startTestApp({ user: 'sami', ...options });
  await t.visitCustomer('Old Palace Grocery');
  await t.open('sales-creditnoterequest');
  return t;
}

/**
 * Reads the amount before the last button. Where the screen does not end that way the result is
 * NaN, which equals no expected sum.
 */
const total = (t: TestApp) => Number(/([\d.]+) SAR (?:Next|Request)$/.exec(t.shown())?.[1]);

async function giveReason(t: TestApp): Promise<void> {
  // The key of a reason is not known beforehand, so it is looked up by its text.
  const reason = t.keyed.find(({ textContent }) => textContent?.includes('Goods not delivered'));
  await t.tap(reason!.getAttribute('key')!);
  await t.tap('ok');
}

/**
 * For a request whose reasons have not been given yet. Once they are, `Confirm` leads straight on,
 * and the tests tap the keys themselves.
 */
async function confirm(t: TestApp): Promise<void> {
  await t.tap('Next');
  await t.tap('Confirm');
  await giveReason(t);
  await t.tap('yes');
}

/** What the next request could come to: for the water alone, and for everything. */
async function left(t: TestApp): Promise<number[]> {
  await t.open('sales-creditnoterequest');
  await t.tap('invoice', INVOICE);
  await t.tap('Checked', 'Still water 600 ml');
  const water = total(t);
  await t.tap('SelectAll');
  const all = total(t);
  // All are ticked now, so this clears them. Otherwise something would still be entered when the
  // screen is left, and the app might ask `cancelOrder`.
  await t.tap('SelectAll');
  await t.tap('backButton');
  await t.tap('backButton');
  return [water, all];
}

test('half of the nectar is asked back: from then on there is so much less to ask for, whatever the company has heard of', async () => {
  const company = createCompany();
  company.change(eInvoicing(1));
  const t = await open({ company });
  // Without a connection the company cannot have heard of the request: the first look at what is
  // left relies on the device alone.
  t.isOnline = false;
  await t.tap('invoice', INVOICE);
  // The percentage comes before the tick, which applies it: half of 358.80 is 179.40.
  await t.tap('CNPer');
  for (const key of ['5', '0', 'ok']) await t.tap(key);
  await t.tap('Checked', 'Mango nectar 1 L');
  expect(total(t)).toBe(179.4);
  await confirm(t);
  expect(await t.rows('SELECT * FROM bfruCreditNoteRequest')).toMatchObject([
    {
      CreditNoteRequestNumber: 'CNR00001',
      CreditNoteRequestTotalValue: 179.4,
      CreditNoteRequestPercentage: 50,
    },
  ]);
  // 510.60 - 179.40 = 331.20. The same is expected before sending, after the upload and after a
  // full sync: the request must neither be forgotten on the way nor be taken off twice.
  expect(await left(t)).toEqual([41.4, 331.2]);
  t.isOnline = true;
  await t.run(() => t.app.sync.fullUpload());
  expect(await left(t)).toEqual([41.4, 331.2]);
  await t.run(() => t.app.sync.fullSync());
  expect(await left(t)).toEqual([41.4, 331.2]);

  await t.open('sales-viewsales');
  await t.tap('View');
  expect(t.shown()).toMatch(/INV04061 Reason Goods not delivered Mango nectar 1 L 179.40 SAR .* 179.40 SAR$/);
  await t.tap('backButton');
  await t.tap('Delete');
  await t.tap('yes');
  await t.approve('CREDITNOTEREQ');
  // With the request deleted its 179.40 can be asked for again, before the company is told and
  // after.
  expect(await left(t)).toEqual([41.4, 510.6]);
  await t.run(() => t.app.sync.fullSync());
  expect(await left(t)).toEqual([41.4, 510.6]);
});

test('for goods that have come back nobody asks money too, until their return is cancelled', async () => {
  const t = await open();
  // A full return of the same invoice takes away everything that money could be asked for.
  await t.open('sales-invoice', { featureCode: 'F' });
  await t.approve('ALLOWRETURN');
  await t.tap('invoice', INVOICE);
  for (const key of ['FullReturn', 'ok', 'Next', 'Next', 'yes']) await t.tap(key);
  expect(await left(t)).toEqual([0, 0]);
  await t.run(() => t.app.sync.fullSync());
  expect(await left(t)).toEqual([0, 0]);

  await t.open('sales-viewsales');
  await t.tap('Delete');
  await t.tap('yes');
  await t.approve('XRETURN');
  expect(await left(t)).toEqual([41.4, 510.6]);
});

/**
 * `reasons` is null where none was stored, so expecting a string proves that there is at least
 * one.
 */
const requests = (t: TestApp) =>
  t.rows(`SELECT InvoiceID, CreditNoteRequestTotalValue AS total, DigitalSignature AS signed,
    (SELECT group_concat(ReasonUseACID) FROM bfruCreditNoteRequestReasons r
      WHERE r.CreditNoteRequestNumber = h.CreditNoteRequestNumber) AS reasons
    FROM bfruCreditNoteRequest h ORDER BY Id`);

test('without an invoice a supervisor decides, and it is for an amount', async () => {
  const t = await open({ settings: { CreditNoteRequestOpenScreen: 3 } });
  await t.approve('ALLOWCNRequest');
  await t.tap('DirectRequest');
  await t.approve('ALLOWDrctCNRst');
  // Closes the entry of the amount, which opens by itself, so that confirming meets a request
  // without one.
  await t.tap('cancel');
  await t.tap('ConfirmDirect');
  expect(t.message()).toBe('InsertCorrectCNRValue');
  await t.tap('ok');
  await t.tap('TotalCreditNoteRequestVal');
  for (const key of ['2', '5', 'ok']) await t.tap(key);

  // The app is killed: what was typed and allowed is there again.
  await t.restart();
  await t.signIn('sami');
  await t.tap('ConfirmDirect');
  await giveReason(t);
  await t.tap('yes');
  // Nobody is asked for the two approvals again after the restart.
  expect(await requests(t)).toMatchObject([{ InvoiceID: null, total: 25, reasons: expect.any(String) }]);
  // Two approvals were given, and two different transactions are stored.
  expect(await t.rows('SELECT DISTINCT ACTransID FROM bfruACReason')).toHaveLength(2);
  await t.open('sales-viewsales');
  await t.tap('View');
  expect(t.shown()).toMatch(/Goods not delivered To be credited 25.00 SAR$/);
});

test('who has signed and said why for one invoice does so anew for another one', async () => {
  const t = await open();
  // Switches the signature on in the device's own table, before the first request is confirmed.
  await t.app.data.transaction((tx) =>
    tx.executeSql("UPDATE bfrdOwnerVou SET UseDigitalSignature = 1 WHERE VouTypeCode = 'CREDITNOTEREQ'"),
  );
  const ask = async (invoice: string) => {
    await t.scan(invoice);
    await t.tap('SelectAll');
    await t.tap('Next');
    await t.tap('Confirm');
    await giveReason(t);
  };
  await ask(INVOICE);
  await t.tap('cancel');
  // On a second thought the same reasons hold.
  await t.tap('Confirm');
  // No reason was asked for this time: the whole sum is there right after `Confirm`.
  expect(t.shown()).toContain('510.60');
  await t.tap('cancel');
  await t.tap('backButton');
  await t.tap('backButton');
  expect(t.message()).toBe('cancelOrder');
  await t.tap('yes');
  // `ask` gives a reason again, which would fail if those for the first invoice still held.
  await ask('INV04060');
  await t.sign('for 1173');
  // A single row: the first invoice, given up before it was signed, has left no request.
  expect(await requests(t)).toMatchObject([{ InvoiceID: 70060, total: 1173, signed: 'for 1173' }]);
});

test('an invoice that only the company knows is found there, less what was asked back and had not been sent', async () => {
  const t = await open();
  await t.tap('invoice', INVOICE);
  await t.tap('Checked', 'Still water 600 ml');
  await confirm(t);
  // From here on the device has no trace of the invoice, though its own request for the water is
  // still there.
  for (const table of [
    'bfrdInvoiceHistory',
    'bfrdInvoiceDetailHistory',
    'bfrdInvoiceCreditNoteRequestHistory',
  ])
    await t.app.data.transaction((tx) => tx.executeSql(`DELETE FROM ${table}`));
  await t.open('sales-creditnoterequest');
  expect(t.shown()).not.toContain(INVOICE);
  await t.tap('OnlineSearch');
  await t.tap('Search');
  expect(t.message()).toBe('NoResult');
  await t.tap('ok');
  // The number alone is not enough: the search finds the invoice after its first day has been
  // changed too.
  await t.scan(INVOICE);
  for (const key of ['ChangeFromDate', 'Month_Down', 'Ok', 'Search']) await t.tap(key);
  // What is on the invoice is fetched when it is tapped. Without a connection that fails with a
  // message, and the same tap works later.
  t.isOnline = false;
  await t.tap('invoice', INVOICE);
  expect(t.message()).toBe('SyncExeption');
  await t.tap('ok');
  t.isOnline = true;
  await t.tap('invoice', INVOICE);
  // The company's answer does not know of the request for the water, so the device has to take it
  // off: 510.60 - 41.40 = 469.20.
  expect(t.shown()).toContain('Paid 41.40 Nothing left');
  await t.tap('SelectAll');
  expect(total(t)).toBe(469.2);
});

test('what others have asked for meanwhile is not asked for again; parts of a cent are no matter', async () => {
  const t = await open();
  // `left` is put into the SQL as it stands, so it may be a number or a term with the column
  // itself. It changes the rows of all items.
  const leave = (left: string) =>
    t.app.data.transaction((tx) =>
      tx.executeSql(
        `UPDATE bfrdInvoiceCreditNoteRequestHistory SET ItemCreditNoteRequestRemainVal = ${left}`,
      ),
    );
  // The water is left with 41.396, which is still shown and asked for as 41.40.
  await leave('ItemCreditNoteRequestRemainVal - 0.004');
  await t.tap('invoice', INVOICE);
  await t.tap('Checked', 'Still water 600 ml');
  // Changed under the open request, which was entered for 41.40. The refusal comes at the end,
  // after reason and `yes`.
  await leave('10');
  await confirm(t);
  expect(t.message()).toBe('requestedMeanwhile');
  await t.tap('ok');
  // Less than 41.40 by 0.004, yet it passes, as amounts are compared as money. The reason given
  // before still holds.
  await leave('41.396');
  await t.tap('Confirm');
  await t.tap('yes');
  expect(await requests(t)).toMatchObject([{ total: 41.4 }]);
});

test.each(['the device', 'only the company'])(
  'a request that is open under a return asks no money for what has come back, where %s knows the invoice',
  async (knownTo) => {
    const t = await open();
    // The other tables of the invoice stay. Without this one the device cannot say what is left,
    // so the company has to answer.
    if (knownTo !== 'the device')
      await t.app.data.transaction((tx) => tx.executeSql('DELETE FROM bfrdInvoiceCreditNoteRequestHistory'));
    await t.tap('invoice', INVOICE);
    await t.tap('Checked', 'Still water 600 ml');
    // The return is made on top of the request, which stays open below with the remainders it has
    // read before.
    await t.open('sales-invoice', { featureCode: 'F' });
    await t.approve('ALLOWRETURN');
    await t.tap('invoice', INVOICE);
    for (const key of ['FullReturn', 'ok', 'Next', 'Next', 'yes']) await t.tap(key);
    // Once sent, the return must still count against the request, whatever was read when the
    // invoice was opened.
    await t.run(() => t.app.sync.fullUpload());
    await confirm(t);
    expect(t.message()).toBe('requestedMeanwhile');
    expect(await requests(t)).toEqual([]);
  },
);

test('nobody asks money back for an invoice that was cancelled while the request was open', async () => {
  const t = await open();
  await t.tap('invoice', INVOICE);
  await t.tap('Checked', 'Still water 600 ml');
  // Type and number are copied from the history, so that the cancelled document is the same
  // invoice as the one that is open.
  await t.app.data.transaction((tx) =>
    tx.executeSql(`INSERT INTO bfruInvoiceHeader (InvoiceType, InvoiceNumber, InvoiceStatusID)
      SELECT InvoiceType, InvoiceNumber, 'C' FROM bfrdInvoiceHistory WHERE InvoiceNumber = '${INVOICE}'`),
  );
  await confirm(t);
  expect(t.message()).toBe('CanceldVouchre');
  expect(await requests(t)).toEqual([]);
});

test('what needed no approval when he began needs it when the company has changed its mind', async () => {
  const t = await open({ settings: { CreditNoteRequestInvoiceNumber: 0 } });
  await t.tap('DirectRequest');
  // The entry of the amount is open at once: with this setting no approval comes before it.
  for (const key of ['2', '5', 'ok']) await t.tap(key);
  t.company.setSetting('CreditNoteRequestInvoiceNumber', 1);
  await t.run(() => t.app.sync.fullSync());
  // The new setting is read at confirmation. The approval is asked for now, before the reason, and
  // the 25 typed earlier is kept.
  await t.tap('ConfirmDirect');
  await t.approve('ALLOWDrctCNRst');
  await giveReason(t);
  await t.tap('yes');
  expect(await requests(t)).toMatchObject([{ total: 25 }]);
});
