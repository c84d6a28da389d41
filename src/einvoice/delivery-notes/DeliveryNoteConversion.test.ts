/*
 * Runs the whole app in a sandbox, with a simulated company behind it, and checks how delivery
 * notes become invoices: their numbers, their places in the e-invoice chain, and what the salesman
 * is told. Most tests begin with start, which opens a visit, then sell, convert on the conversion
 * screen, and read the device's own tables. Failures are made on the company's side, by dropping,
 * delaying or refusing requests or by replacing its fetch. The helpers share state through the app
 * alone, so the order of taps counts: opening the conversion screen already uploads the sales that
 * wait, and notices stay open until read closes them.
 */
import { expect, test } from 'vitest';
import { type Company, createCompany } from '../../../sandbox/company.ts';
import { tableOf } from '../../../sandbox/data.ts';
import { POINTS_PLACE } from '../../../sandbox/demo/loyaltyProgrammes.ts';
import { eInvoicing } from '../../../sandbox/eInvoicing.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { ZatcaSetting, ZatcaVoucher } from '../../data/tables/einvoice.ts';
import { tables } from '../../data/tables/index.ts';
import { endDay } from '../../dayclose/end-of-day/endDay.ts';
import { screenOf } from '../../sales/voucher/testScreen.ts';
import type { DeliveryNoteConversionController } from './DeliveryNoteConversionController.ts';

/** Each customer has a tax number: his goods come with a delivery note. */
async function start(
  changes: Partial<ZatcaSetting> = {},
  company: Company = createCompany(),
): Promise<TestApp> {
  // The changes of a test come last, so they win over the mode that is set here.
  company.change(eInvoicing(1, { ZatcaGenerateModeID: 2, ...changes }));
  // The ID in the middle gives each customer a number of his own: ID 101 would become
  // 300000010100003.
  company.change((data) => {
    for (const customer of tableOf<Customer>(data, 'bfrdCustomer'))
      customer.CustomerVatNumber = `3000000${customer.CustomerID}00003`;
  });
  const t = await startTestApp({ user: 'sami', company });
  // The visit decides what the conversion screen lists: it asks for the notes of the visited
  // customer, and for those of all once a test has left the visit.
  await t.visitCustomer();
  return t;
}

/**
 * One sale of a single item to the visited customer. It leaves a delivery note, or an invoice at
 * once if a test has taken away his tax number.
 */
async function sell(t: TestApp): Promise<void> {
  await t.open('sales-invoice');
  await t.tap('item', 'Still water 200 ml');
  for (const key of ['1', 'ok', 'Next', 'Next', 'yes']) await t.tap(key);
}

/** Closes the notices, and tells which there were. */
async function read(t: TestApp): Promise<string[]> {
  // Closing one notice can bring up the next, so the message is asked for anew after each tap. The
  // keys come back in the order of showing, and an empty list means that nothing was said.
  const keys: string[] = [];
  for (let key = t.message(); key; key = t.message()) {
    keys.push(key);
    await t.tap('ok');
  }
  return keys;
}

/**
 * Needs at least one note to convert. A list with a single note has no key to select all, so that
 * note is tapped itself. Notices that follow the last tap stay open for the test to read.
 */
async function convertAll(t: TestApp): Promise<void> {
  await t.open('sales-deliverynoteconversion');
  const isOne = !t.keyed.some((one) => one.getAttribute('key') === 'selectAll');
  await t.tap(isOne ? 'note' : 'selectAll');
  await t.tap('Confirm');
  await t.tap('yes');
}

/**
 * Sorted by place in the chain, not by number or time of sale: a later number can stand before an
 * earlier one.
 */
const records = (t: TestApp) =>
  t.rows<ZatcaVoucher>('SELECT * FROM bfruZatcaVoucher ORDER BY VoucherCounter');
/**
 * Sorted by row, which is the order of sale. A conversion renames the row where it stands, so a
 * note and its invoice are found at the same index.
 */
const invoices = (t: TestApp) =>
  t.rows('SELECT InvoiceNumber, IsDeliveryNote FROM bfruInvoiceHeader ORDER BY Id');

test('what was delivered to a business becomes invoices, and the next sale goes on behind them', async () => {
  const t = await start();
  await sell(t);
  await sell(t);
  expect(await invoices(t)).toMatchObject([{ InvoiceNumber: 'DLV00001' }, { InvoiceNumber: 'DLV00002' }]);
  await t.open('sales-viewsales');
  expect(t.shown()).toMatch(/Cash invoice DLV00002 · 8:00 AM delivery note/);

  await convertAll(t);
  expect(await read(t)).toEqual([]);
  // The newest comes first, as the list of what is invoiced is sorted downwards by date and
  // number.
  expect(t.shown()).toMatch(/INV00008 .* Cleared .* INV00007 .* Cleared/);
  expect(await invoices(t)).toEqual([
    { InvoiceNumber: 'INV00007', IsDeliveryNote: 0 },
    { InvoiceNumber: 'INV00008', IsDeliveryNote: 0 },
  ]);
  expect(await records(t)).toMatchObject([
    { VoucherNumber: 'INV00007', VoucherCounter: 1, ZatcaStatusID: 2 },
    { VoucherNumber: 'INV00008', VoucherCounter: 2, ZatcaStatusID: 2 },
  ]);

  // Without a tax number the customer gets an invoice at once. It has to continue both series that
  // the conversion has moved on: number 9 after 7 and 8, and place 3 after 1 and 2.
  await t.run(() => t.app.core.removePanel());
  await t.app.data.transaction((tx) => tx.executeSql('UPDATE bfrdCustomer SET CustomerVatNumber = NULL'));
  await sell(t);
  expect((await records(t)).at(-1)).toMatchObject({ VoucherNumber: 'INV00009', VoucherCounter: 3 });
});

/** Where a text stands in the databases of the device, but for the log of what was done and what has gone out. */
async function placesOf(t: TestApp, text: string): Promise<string[]> {
  // Pairs each table with each of its columns, so that a column added later is searched too.
  const columns = tables.flatMap(({ columns, name }) =>
    Object.keys(columns).map((column) => ({ table: name, column })),
  );
  const found: string[] = [];
  for (const { column, table } of [...columns, { table: 'DeletedRow', column: 'Content' }]) {
    if (table === 'bfruHHUserLog' || table === 'sysSyncUpdate') continue;
    // Names of tables and columns cannot be bound as parameters, so they are written into the
    // statement; the text is bound. instr also finds a number in the middle of a longer content,
    // such as a stored record, and one row is enough to name the place.
    const rows = await t.rows(`SELECT 1 FROM ${table} WHERE instr("${column}", ?) > 0 LIMIT 1`, text);
    if (rows.length > 0) found.push(`${table}.${column}`);
  }
  return found;
}

/**
 * Items that the sales below enter straight into the voucher, without tapping through the list.
 */
const NECTAR = 1041;
const JUICE = 1032;
const COFFEE = 6041;
const WATER = 1014;

/** Sells with promotions and points, in cash or on credit, and takes something back. */
async function sellEverything(t: TestApp, customer: string): Promise<void> {
  await t.visitCustomer(customer);
  await t.open('sales-invoice', { featureCode: 'IR' });
  const { voucher } = screenOf(t);
  for (const ItemID of [NECTAR, JUICE, COFFEE])
    voucher.enter(voucher.line(ItemID)!, 'Invoice', { ItemQty: 12 });
  // This part is what comes back: the 5 pieces that the last test finds as damaged on the printed
  // credit note.
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['1', 'field1', 'unit1', '5', 'ok', 'Next', 'yes']) await t.tap(key);
  // The return has to name the invoice that it is about.
  await t.type('ReferenceInvoice', 'INV00001');
  for (const key of ['ok', 'Next', 'Next', '3', 'yes']) await t.tap(key);
}

async function payWithPoints(t: TestApp): Promise<void> {
  // The visit is opened by name, while the place of the customer who collects points is given as a
  // sequence, so the name is looked up first.
  const who = 'SELECT CustomerDescLan1 AS name FROM bfrdCustomer WHERE CustomerSequence = ?';
  const [collector] = await t.rows<{ name: string }>(who, POINTS_PLACE);
  await t.visitCustomer(collector!.name);
  await t.open('sales-invoice');
  const { voucher } = screenOf(t);
  await t.run(() => voucher.enter(voucher.line(WATER)!, 'Invoice', { ItemQty: 6 }));
  for (const key of ['Next', 'LoyaltyDiscountVal', '1', 'ok', 'Next', 'Next', 'yes']) await t.tap(key);
}

test('all that a sale has left behind names the invoice then, the books stay as they are, and the day can end', async () => {
  // With this mode the day cannot end while delivery notes are left, which the first try below
  // shows.
  const t = await start({ ZatcaEODDeliveryNoteClearModeID: 2 });
  await sellEverything(t, 'Siteen Street Grocery');
  await t.run(() => t.app.customer.exitCustomer());
  await payWithPoints(t);
  await t.run(() => t.app.customer.exitCustomer());
  await sellEverything(t, 'Al Hilal Grocery');
  await t.run(() => t.app.customer.exitCustomer());
  // Makes the empty result further down mean something: before the conversion the old numbers
  // stand in at least 18 columns.
  expect((await placesOf(t, 'DLV0')).length).toBeGreaterThan(17);
  // Leaves out the number of the invoice, which is meant to change. Sorted by date and row, the
  // sums can be compared as they are before and after.
  const owed = () =>
    t.rows(
      'SELECT InvoiceTotalVal, InvoicePaidVal + NewPaymentVal AS Paid FROM bfrdInvoiceAging ORDER BY InvoiceDate, Id',
    );
  const debts = await owed();
  await t.run(() => endDay(t.app));
  expect(await read(t)).toEqual(['EODNotAllowedDN']);

  // Outside of a visit the notes of all customers are listed.
  await convertAll(t);
  expect(t.shown()).toMatch(/Al Hilal Grocery .* CRD00012 02\/03\/2026 Cleared/);
  expect(await placesOf(t, 'DLV0')).toEqual([]);
  // The new number has to arrive in the stored postings and in the inner columns too, not just
  // where a screen shows it.
  expect(await placesOf(t, 'CRD00012')).toEqual(
    expect.arrayContaining(['sysPosting.Record', 'bfruReturnHeader._InvoiceNumber']),
  );
  expect(await owed()).toEqual(debts);
  await t.run(() => endDay(t.app));
  expect(await read(t)).toEqual(['finishSync']);
  // Looked at once more, since ending the day must neither move the debts nor bring an old number
  // back.
  expect(await owed()).toEqual(debts);
  expect(await placesOf(t, 'DLV0')).toEqual([]);
});

test('while the company does not take a return, it could give its number to another one', async () => {
  const t = await start();
  // Refused before it is made, so the return stays on the device as not uploaded.
  t.company.refuse('RET00005', 'NotWanted');
  for (const customer of ['Siteen Street Grocery', 'Al Hilal Grocery']) {
    await sellEverything(t, customer);
    await t.run(() => t.app.customer.exitCustomer());
    await read(t);
  }
  await t.open('sales-deliverynoteconversion');
  await t.tap('selectAll');
  await t.tap('Confirm');
  // Returns are among the chosen notes, so the count of what is unsent includes the table of
  // returns, and the refused one stops the conversion before the question is asked.
  expect(await read(t)).toEqual(['PleaseSyncUnsentVouchers']);
  // A colleague who had the device before has numbers of his own.
  for (const table of ['bfruReturnHeader', 'bfruZatcaVoucher'])
    await t.rows(`UPDATE ${table} SET _OwnerID = 999`);
  // The rows are still not uploaded, but with another owner they no longer count. The notes are
  // still chosen, and this time the tap gets as far as the question.
  await t.tap('Confirm');
  expect(t.message()).toBe('convertNotes');
});

/** Something happens over the next request for this operation, which the company has heard or not. No answer comes. */
function interrupt(t: TestApp, operation: string, isHeard: boolean, happens: () => Promise<never>): void {
  // The real fetch is kept, to pass on all other requests and to be put back.
  const { fetch } = t.company;
  t.company.fetch = async (input, init) => {
    if (!String(input).endsWith(operation)) return fetch(input, init);
    // Put back before anything else happens, so that just one request is hit and a repetition gets
    // through.
    t.company.fetch = fetch;
    // The company does its work, and its answer is thrown away. Otherwise it learns nothing of the
    // request.
    if (isHeard) await fetch(input, init);
    return happens();
  };
}

/** Each invoice has a number and a place in the chain of its own, and was cleared once. */
async function expectInOrder(t: TestApp, count: number): Promise<void> {
  const made = await records(t);
  // The records are sorted by counter, so this holds only for 1, 2, 3 and so on, without a gap or
  // a double.
  expect(made.map(({ VoucherCounter }) => VoucherCounter)).toEqual(made.map((_, index) => index + 1));
  expect(made.every(({ ZatcaStatusID }) => ZatcaStatusID === 2)).toBe(true);
  const numbers = new Set(made.map(({ VoucherNumber }) => VoucherNumber));
  expect(numbers.size).toBe(count);
  // Both tables must have the same numbers, so a delivery note that is left over fails here.
  expect(new Set((await invoices(t)).map(({ InvoiceNumber }) => InvoiceNumber))).toEqual(numbers);
  // Counts what has arrived at the company: an invoice sent twice under one number would show
  // here, though not in the set of numbers.
  const known = await t.company.uploaded('TaxInvoice');
  expect(known).toHaveLength(count);
}

test('wherever the phone dies, each delivery has one invoice in the end', async () => {
  const t = await start();
  // The two requests of a conversion, each cut off once before the company has heard it and once
  // after.
  const deaths = [
    ['ConvertSelectedDeliveryNote', false],
    ['ConvertSelectedDeliveryNote', true],
    ['PostInvoiceXml', false],
    ['PostInvoiceXml', true],
  ] as const;
  // One delivery for each death, so that the later rounds still have work.
  for (const _ of deaths) await sell(t);
  for (const [operation, isHeard] of deaths) {
    // A promise that does not settle leaves the app waiting in the middle of the request until the
    // restart.
    interrupt(t, operation, isHeard, () => new Promise(() => {}));
    await t.open('sales-deliverynoteconversion');
    // It may die over what the last life has left.
    for (const key of ['note', 'Confirm', 'yes'])
      if (t.keyed.some((one) => one.getAttribute('key') === key)) await t.tap(key);
    await t.restart();
    await t.signIn('sami');
  }
  // A last run without an interruption takes up whatever the four lives have left undone.
  await convertAll(t);
  await read(t);
  await expectInOrder(t, deaths.length);
});

test('an answer that is lost is found with the next download, and its number is nobody else’s', async () => {
  const t = await start();
  await sell(t);
  // The company has made the invoice, and the device goes offline at that moment, so it cannot ask
  // at once what has become of its note.
  interrupt(t, 'ConvertSelectedDeliveryNote', true, async () => {
    t.isOnline = false;
    throw new TypeError('fetch failed');
  });
  await convertAll(t);
  expect(await read(t)).toEqual(['conversionUnanswered']);
  await t.run(() => t.app.core.removePanel());
  await t.app.data.transaction((tx) => tx.executeSql('UPDATE bfrdCustomer SET CustomerVatNumber = NULL'));
  await sell(t);
  // The unanswered request may have used up INV00007, as it has here, so the sale skips that
  // number and takes the next.
  expect(await invoices(t)).toMatchObject([{ InvoiceNumber: 'DLV00001' }, { InvoiceNumber: 'INV00008' }]);

  t.isOnline = true;
  const all = { isResendAllPendingInvoice: true };
  const sent = await t.run(() => t.app.einvoice.resendPendingZatcaInvoices(all));
  // Being online again is not enough: until a download has told what became of the note, the
  // sending is not reported as done.
  expect(sent.answer).toMatchObject({ ok: false });
  await t.run(() => t.app.sync.fullSync());
  await t.run(() => t.app.einvoice.resendPendingZatcaInvoices(all));
  await read(t);
  expect(await invoices(t)).toEqual([
    { InvoiceNumber: 'INV00007', IsDeliveryNote: 0 },
    { InvoiceNumber: 'INV00008', IsDeliveryNote: 0 },
  ]);
  // The chain follows the order in which the device makes its e-invoices. INV00008 was made while
  // the other was still unknown, so it has place 1 and INV00007 place 2.
  expect(await records(t)).toMatchObject([
    { VoucherNumber: 'INV00008', VoucherCounter: 1 },
    { VoucherNumber: 'INV00007', VoucherCounter: 2, ZatcaStatusID: 2 },
  ]);
});

test('an answer about another note counts for nothing, and the invoice is found when the company tells of it', async () => {
  const t = await start();
  await sell(t);
  await sell(t);
  const { fetch } = t.company;
  let first: string | undefined;
  t.company.fetch = async (input, init) => {
    // The request goes through first, so the company really invoices the second note too; only the
    // answer is exchanged.
    const answer = await fetch(input, init);
    if (!String(input).endsWith('ConvertSelectedDeliveryNote')) return answer;
    // A body can be read just once, so its text is kept and each answer is built anew from it. The
    // second request thus hears about the first note.
    first ??= await answer.text();
    return new Response(first);
  };
  // The list is read once on opening and again after the conversion. The second reading is
  // dropped, since it would find the invoice at once.
  t.company.fail('GetDeliveryNotes', 'drop', { after: 1 });
  await convertAll(t);
  expect(await read(t)).toEqual(['conversionUnanswered']);
  expect(await invoices(t)).toMatchObject([{ InvoiceNumber: 'INV00007' }, { InvoiceNumber: 'DLV00002' }]);
  await t.run(() => t.app.core.removePanel());
  // Opening the screen reads the list again, and this time the device finds the second invoice by
  // it.
  await t.open('sales-deliverynoteconversion');
  expect(await invoices(t)).toMatchObject([{ InvoiceNumber: 'INV00007' }, { InvoiceNumber: 'INV00008' }]);
  await expectInOrder(t, 2);
});

test('a company that makes the invoices itself from now on is asked for none', async () => {
  const t = await start();
  await sell(t);
  await t.open('sales-deliverynoteconversion');
  await t.tap('note');
  // Only the company is changed here; the open screen learns of it with the sync. The tap on
  // Confirm checks the setting again, before anything is uploaded or asked.
  t.company.change(eInvoicing(1, { ZatcaGenerateModeID: 2, ZatcaDNConvertingModeID: 1 }));
  await t.run(() => t.app.sync.fullSync());
  await t.tap('Confirm');
  expect(await read(t)).toEqual(['NotAllowedToConvert']);
});

test('a note is invoiced or cancelled, not both: the second waits for the answer to the first', async () => {
  const t = await start();
  await sell(t);
  await sell(t);
  // The company has to know both notes before one of them can be cancelled there.
  await t.run(() => t.app.sync.fullUpload());
  const cancel = async (VouNumber: string) => {
    await t.run(() => t.app.sales.cancelVoucher({ VouTypeID: 4, VouNumber }));
    return read(t);
  };
  t.company.fail('CanclelVoucher', 'drop');
  expect(await cancel('DLV00001')).toEqual(['CancellationUnanswered']);
  // The company makes the invoice and its answer is lost; the reading of the list that would
  // reveal it is dropped as well.
  t.company.fail('ConvertSelectedDeliveryNote', 'lose');
  t.company.fail('GetDeliveryNotes', 'drop', { after: 1 });
  await convertAll(t);
  // One notice for each note: the first still waits for its cancellation, the second now for its
  // invoice.
  expect(await read(t)).toEqual(['CancellationUnanswered', 'conversionUnanswered']);
  await t.run(() => t.app.core.removePanel());
  // The other way round: a note whose conversion is unanswered cannot be cancelled.
  expect(await cancel('DLV00002')).toEqual(['WaitingVoucherNotCancable']);
  await t.run(() => t.app.sync.fullSync());
  await t.run(() => t.app.einvoice.resendPendingZatcaInvoices());
  const states = await t.rows('SELECT InvoiceNumber, InvoiceStatusID FROM bfruInvoiceHeader ORDER BY Id');
  // Each note has ended in one way only. The cancelled one has used up no invoice number, so the
  // other has the first, INV00007.
  expect(states).toEqual([
    { InvoiceNumber: 'DLV00001', InvoiceStatusID: 'C' },
    { InvoiceNumber: 'INV00007', InvoiceStatusID: 'A' },
  ]);
});

test('an e-invoice that cannot be made yet is made later, and the next sale has the next number', async () => {
  const t = await start();
  await sell(t);
  const { zatcaSetting } = t.app.tolka;
  const template = zatcaSetting!.InvoiceXmlTemplate;
  // Without the template no XML can be made, although the company has already given the number.
  // The record is kept with status 5 for a later try.
  zatcaSetting!.InvoiceXmlTemplate = null;
  await convertAll(t);
  expect(await read(t)).toEqual(['invalidZatca']);
  expect(await records(t)).toMatchObject([{ VoucherNumber: 'INV00007', ZatcaStatusID: 5 }]);
  zatcaSetting!.InvoiceXmlTemplate = template;
  await t.run(() => t.app.core.removePanel());
  await sell(t);
  // Open e-invoices are sent before new notes are converted, so the first gets its turn ahead of
  // the second and the chain stays whole.
  await convertAll(t);
  await read(t);
  await expectInOrder(t, 2);
});

test('what a colleague has invoiced on another phone is told, and has its new name here too', async () => {
  const t = await start();
  await sell(t);
  // Opened before the colleague converts, so this list still shows the note when it is tapped
  // further down.
  await t.open('sales-deliverynoteconversion');
  const other = await startTestApp({
    user: 'sami',
    company: t.company,
    device: { identifier: 'another-device' },
  });
  await other.visitCustomer();
  await convertAll(other);
  await read(other);
  // This phone did not make the sale, so what it shows and prints has to come from the company.
  await other.tap('Open', 'INV00007');
  expect(other.shown()).toMatch(
    /INV00007 .* Reported to the tax authority .* Still water 200 ml .* Total 6\.76/,
  );
  await other.tap('Print');
  expect(other.shown()).toMatch(/Tax invoice .* INV00007 .* Still water 200 ml .* Total 6.76/);

  await t.tap('note');
  await t.tap('Confirm');
  await t.tap('yes');
  expect(t.shown()).toContain('The company has not invoiced DLV00001');
  await t.tap('ok');
  // The failed try still brings the new name: the list is read again afterwards, and the device's
  // own row is renamed by it.
  expect(await invoices(t)).toEqual([{ InvoiceNumber: 'INV00007', IsDeliveryNote: 0 }]);
  expect(t.shown()).toContain('Everything is invoiced');
  await t.tap('converted');
  expect(t.shown()).toMatch(/INV00007 .* Cleared/);
  // The second phone has not sent an e-invoice of its own for the same delivery.
  expect(await t.company.uploaded('TaxInvoice')).toHaveLength(1);
});

test('what the tax authority would reject stays a delivery note; the others are invoiced', async () => {
  const t = await start({ ApplyZatcaValidation: 1 });
  for (let sale = 0; sale < 3; sale++) await sell(t);
  await t.open('sales-deliverynoteconversion');
  // Refused only after the screen has opened, as opening uploads the sales and this one has to
  // reach the company first.
  t.company.refuse('DLV00002', 'No such street');
  for (const key of ['selectAll', 'Confirm', 'yes']) await t.tap(key);
  expect(t.shown()).toContain('DLV00002: No such street');
  await read(t);
  // The refused note takes no number: the third delivery has INV00008, right behind the first.
  expect(await invoices(t)).toMatchObject([
    { InvoiceNumber: 'INV00007' },
    { InvoiceNumber: 'DLV00002' },
    { InvoiceNumber: 'INV00008' },
  ]);
});

test('where the company hears of vouchers first, nothing more is uploaded for what it has invoiced itself', async () => {
  const t = await start({ ZatcaUploadMobileVouchersBeforeSendingModeID: 2 });
  await sell(t);
  await t.open('sales-deliverynoteconversion');
  // Set after the opening, which has uploaded the sale. From here on each such upload would fail,
  // so status 2 shows that the conversion needed none.
  t.company.fail('InsertUploadRecords', 'drop', { times: 9 });
  for (const key of ['note', 'Confirm', 'yes']) await t.tap(key);
  expect(await records(t)).toMatchObject([{ VoucherNumber: 'INV00007', ZatcaStatusID: 2 }]);
});

test('of each that the tax authority rejects the salesman hears once', async () => {
  const t = await start();
  // The numbers can be ordered for rejection beforehand, since the first three conversions get 7,
  // 8 and 9.
  for (const number of ['INV00007', 'INV00008', 'INV00009']) {
    await sell(t);
    t.company.taxAuthority.order({ kind: 'reject', message: 'No such street', number });
  }
  await convertAll(t);
  // One notice with the count, instead of three in a row.
  expect(t.shown()).toContain('The tax authority has rejected 3 e-invoices');
});

test('what a customer lacks is seen in the list, and told before anything is invoiced', async () => {
  const t = await start({}, withoutStreets());
  await sell(t);
  await t.open('sales-deliverynoteconversion');
  expect(t.shown()).toContain('Siteen Street Grocery: the address is not complete');
  for (const key of ['note', 'Confirm', 'yes']) await t.tap(key);
  expect(t.message()).toBe('ZatcaValidateMandatory');
  expect(await invoices(t)).toMatchObject([{ InvoiceNumber: 'DLV00001' }]);
  // Agreeing leads to the customer's record, where the street can be filled in.
  await t.tap('yes');
  await t.type('Street', 'King Street');
  for (const key of ['ok', 'backButton']) await t.tap(key);
  // The company has not been asked again: on return the screen lays the corrected record of the
  // device over the listed notes.
  expect(t.shown()).not.toContain('not complete');
  // The note need not be tapped again, as what could not be invoiced stays chosen.
  for (const key of ['Confirm', 'yes']) await t.tap(key);
  expect(await invoices(t)).toMatchObject([{ InvoiceNumber: 'INV00007' }]);
});

function withoutStreets(): Company {
  const company = createCompany();
  company.change((data) => {
    // Only the street is missing; start adds the tax number afterwards, so the sale is still a
    // delivery note.
    for (const customer of tableOf<Customer>(data, 'bfrdCustomer')) customer.Street = null;
  });
  return company;
}

test('without a network the last lists stay, and say how they stand', async () => {
  const t = await start();
  await sell(t);
  t.isOnline = false;
  await t.open('sales-deliverynoteconversion');
  expect(t.shown()).toContain('Only the company can make invoices of delivery notes');
  t.isOnline = true;
  await t.tap('refreshAndShow');
  expect(t.shown()).toContain('DLV00001');
  // The refresh fails on the other list, and a failed reading replaces nothing. Going back reads
  // nothing either, so the note is still there, beside the offer to try again.
  t.isOnline = false;
  await t.tap('converted');
  await t.tap('refreshAndShow');
  await t.tap('new');
  expect(t.shown()).toMatch(/Try again DLV00001/);
});

test('who stops in between finishes the invoice at hand; the others stay delivery notes', async () => {
  const t = await start();
  for (let sale = 0; sale < 3; sale++) await sell(t);
  await t.open('sales-deliverynoteconversion');
  // The first request is answered at once and the second takes nine seconds, which leaves time to
  // stop while it is under way.
  t.company.fail('ConvertSelectedDeliveryNote', 'delay:9000', { after: 1 });
  for (const key of ['selectAll', 'Confirm', 'yes']) await t.tap(key);
  expect(t.shown()).toContain('DLV00002: 2 of 3');
  await t.tap('abort');
  // The answer to the second request has to arrive before the result is looked at. The third is
  // not asked for any more.
  await t.wait(9000);
  await read(t);
  expect(await invoices(t)).toMatchObject([
    { InvoiceNumber: 'INV00007' },
    { InvoiceNumber: 'INV00008' },
    { InvoiceNumber: 'DLV00003' },
  ]);
});

test('what others have taken back is found by its number and day, and printed from what the company has', async () => {
  const t = await start();
  await sellEverything(t, 'Siteen Street Grocery');
  // The other phone can only list and print what the company has been told.
  await t.run(() => t.app.sync.fullSync());
  const other = await startTestApp({
    user: 'sami',
    company: t.company,
    device: { identifier: 'another-device' },
  });
  // No visit is open on this phone, so the notes of all customers are listed.
  await convertAll(other);
  await read(other);
  await other.tap('titlebarSearch');
  // The search looks at the number too, and small letters find RET00005.
  await other.type('searchField', 'ret');
  expect(other.shown()).not.toContain('INV00007');
  await other.tap('Print');
  expect(other.shown()).toMatch(/Credit note .* RET00005 .* Still water 600 ml Damaged 5 Piece .* 5.75/);

  await other.tap('backButton');
  const screen = other.app.core.activePanel as DeliveryNoteConversionController;
  const choose = async (key: string, day: Date) => {
    await other.tap(key);
    // Closes the date picker with a day, as if it had been chosen there.
    await other.run(() => other.app.core.getActiveModal()!.close({ date: day }));
  };
  // Months count from 0, so this is 1 March 2026. The documents are of 2 March, and nothing is
  // left.
  await choose('toDate', new Date(2026, 2, 1));
  expect(screen.convertedDNStore.totalCount).toBe(0);
  await choose('fromDate', new Date(2026, 2, 2));
  // From 2 March until the end of 1 March is no range. It is refused, and the earlier filter stays
  // until it is cleared.
  expect(other.message()).toBe('invalidSelectedDate');
  await other.tap('ok');
  await other.tap('clearTo');
  await choose('fromDate', new Date(2026, 2, 2));
  // The first day itself is included: the invoice and the return, both of 2 March, are listed.
  expect(screen.convertedDNStore.totalCount).toBe(2);
});
