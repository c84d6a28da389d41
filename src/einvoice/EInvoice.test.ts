/*
 * Runs e-invoicing through the whole app against a practice company: documents are entered by
 * tapping keys, then messages, the screen or rows of the device's database are compared. The
 * shared start sets up company, app and customer; two helpers walk the invoice screen up to its
 * question or past it, others read back the stored records and unpack them. Trouble is arranged on
 * the company's side as dropped, delayed, refused or replaced answers, and has to be in place
 * before the step that meets it. A new company numbers its first invoice INV00007 and counts
 * e-invoices from 1, which many expectations rest on.
 */
import { expect, test, vi } from 'vitest';
import { createCompany } from '../../sandbox/company.ts';
import { setting, tableOf } from '../../sandbox/data.ts';
import { eInvoicing, unregistered } from '../../sandbox/eInvoicing.ts';
import { startTestApp, type TestApp } from '../../tests/app.ts';
import { hash256 } from '../base/encodings.ts';
import { MenuState } from '../core/menu/menuEntries.ts';
import type { ZatcaSetting, ZatcaVoucher } from '../data/tables/einvoice.ts';
import type { Setting } from '../data/tables/settings.ts';
import type { InvoiceController } from '../sales/voucher/InvoiceController.ts';
import type { EInvoiceSet } from './eInvoiceSet.ts';
import { pack, unpack } from './packed.ts';

/** A customer with a tax number is a business, whose invoices are cleared at once. */
async function start(
  mode: number,
  changes: Partial<ZatcaSetting> = {},
  CustomerVatNumber = '300000000000003',
  ...others: Parameters<ReturnType<typeof createCompany>['change']>[0][]
) {
  // E-invoicing is switched on first, so that the other changes find its data and may alter it.
  // All of them are made before the app starts.
  const company = createCompany();
  for (const change of [eInvoicing(mode, changes), ...others]) company.change(change);
  const t = await startTestApp({ user: 'sami', company });
  await t.visitCustomer();
  // An empty number is stored as NULL. Such a customer gets simplified invoices, type 2 in the
  // records, while the default number leads to type 1. The statement has no condition, so it holds
  // for every customer.
  await t.app.data.transaction((tx) =>
    tx.executeSql('UPDATE bfrdCustomer SET CustomerVatNumber = ?', [CustomerVatNumber || null]),
  );
  return t;
}

/**
 * Stops after the second Next, where the app either asks for confirmation or says what stands in
 * the way. Nothing is confirmed yet, so a test can look at either.
 */
async function enterSale(t: TestApp): Promise<void> {
  await t.open('sales-invoice');
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['1', 'ok', 'Next', 'Next']) await t.tap(key);
}

/**
 * The first yes confirms the sale. The keys after it answer whatever is asked next: 'no' and
 * 'backButton' decline another try and leave the screen that follows.
 */
async function sell(t: TestApp, ...keys: string[]): Promise<void> {
  await enterSale(t);
  for (const key of ['yes', ...keys]) await t.tap(key);
}

test('a device that is not registered is registered from the invoice that needs it', async () => {
  // A change after that of e-invoicing, since it takes back the registration. The customer has no
  // tax number here, so simplified invoices need a registered device too.
  const t = await start(1, {}, '', unregistered);
  await enterSale(t);
  expect(t.message()).toBe('OwnerNotCertified');
  await t.tap('yes');
  await t.type('Otp', '123456');
  await t.tap('Ok');
  // The goods that were entered are still there: the sale goes on with Next and is not entered
  // again.
  expect(t.app.core.activePanel?.panelCode).toBe('sales-invoice');
  for (const key of ['Next', 'yes']) await t.tap(key);
  expect(await records(t)).toHaveLength(1);
});

test('what the record of a business lacks is completed before its invoice is made', async () => {
  const t = await start(1);
  // Taken away after the start, so the customer keeps the tax number of a business but has an
  // incomplete address.
  await t.app.data.transaction((tx) => tx.executeSql('UPDATE bfrdCustomer SET Street = NULL'));
  await enterSale(t);
  expect(t.message()).toBe('ZatcaValidateMandatory');
  await t.tap('yes');
  await t.type('Street', 'Olaya Street');
  await t.tap('ok');
  // Back from the customer's record to the invoice, which has stayed open beneath it.
  await t.tap('backButton');
  expect(t.app.core.activePanel?.panelCode).toBe('sales-invoice');
  for (const key of ['Next', 'yes']) await t.tap(key);
  expect(t.app.core.messages.told?.text).toMatch('Saved and cleared');
});

/** What a service beside the practice company answers. */
function answerAt({ company }: TestApp, address: string, body: string, status = 200): void {
  // The function in place is kept and asked for every other address. Calls can therefore be
  // stacked, and the one made last is tried first.
  const { fetch } = company;
  company.fetch = async (input, init) =>
    String(input).includes(address) ? new Response(body, { status }) : fetch(input, init);
}

/**
 * In the order they were made, so the position in the array can be compared with the counter.
 */
const records = (t: TestApp) => t.rows<ZatcaVoucher>('SELECT * FROM bfruZatcaVoucher ORDER BY Id');

/** What the hash was taken of: without what was added to it afterwards. */
const hashedPart = (xml: string): string =>
  xml
    .replace(/^<\?xml.*\?>\n/, '')
    .replace(/<ext:UBLExtensions>.*<\/ext:UBLExtensions>/s, '')
    .replace(/<cac:AdditionalDocumentReference><cbc:ID>QR<.*?<\/cac:AdditionalDocumentReference>/s, '');

// Two sales are needed to see the chain: the second document has to carry the hash of the first.
test('each e-invoice is signed, follows the one before it, and is cleared', async () => {
  const t = await start(1);
  await sell(t);
  expect(t.app.core.messages.told?.text).toMatch('Saved and cleared');
  await sell(t);

  const [first, second] = await records(t);
  expect([first, second]).toMatchObject([
    { VoucherNumber: 'INV00007', VoucherCounter: 1, ZatcaStatusID: 2, IsCompleted: 1, ZatcaVoucherTypeID: 1 },
    { VoucherNumber: 'INV00008', VoucherCounter: 2, ZatcaStatusID: 2, IsCompleted: 1 },
  ]);
  const xml = unpack(first!.PreVoucherXml!);
  // The hash is taken again from the stored document, after removing its first line, the
  // extensions and the reference with the QR code. If anything else were changed after hashing,
  // the two would differ.
  expect(first!.VoucherHash).toBe(await hash256(hashedPart(xml), 1));
  // This is the link between them: the hash of the first stands in the second as an embedded
  // object.
  expect(unpack(second!.PreVoucherXml!)).toContain(
    `>${first!.VoucherHash}</cbc:EmbeddedDocumentBinaryObject>`,
  );
  // Nothing is said that is empty.
  expect(xml).not.toMatch(/BillingReference|schemeID=""/);
  expect(xml).toContain('<cbc:ID>S</cbc:ID><cbc:Percent>15</cbc:Percent>');
});

// The first run replaces the filter by itself and so leaves the template as it is; the second
// removes it. Names have to come out the same both ways: escaped, and not escaped twice.
test.each([' | escape', ''])('names are texts and nothing else, in a template with "%s"', async (filter) => {
  const t = await start(1);
  const setting = t.app.tolka.zatcaSetting!;
  const template = unpack(setting.InvoiceXmlTemplate!).replaceAll(' | escape', filter);
  // Changed in the setting that the running app holds, not in its database, so it applies to the
  // next sale at once.
  Object.assign(setting, { InvoiceXmlTemplate: pack(template) });
  await t.app.data.transaction((tx) =>
    tx.executeSql('UPDATE bfrdItem SET ItemNameLan1 = ItemNameLan1 || ?', [' & "cola" <b/>\u0001']),
  );
  await sell(t);
  const [{ PreVoucherXml }] = (await records(t)) as [ZatcaVoucher];
  // The ampersand and the brackets are escaped, the quotes may stay in a text, and the control
  // character, which XML does not allow, is gone.
  expect(unpack(PreVoucherXml!)).toContain('>Still water 600 ml &amp; "cola" &lt;b/&gt;</cbc:Name>');
});

test('a name that was pasted with line ends is the same in the document and in its QR code', async () => {
  const t = await start(1);
  // A space in front, then a carriage return, two line feeds and a control character between the
  // words, and a tab at the end. One space between the words is all that may be left.
  await change(
    t,
    "UPDATE bfrdCompany SET CompanyDescLan1 = ' Tolka' || char(13, 10, 10, 1) || 'Foods' || char(9)",
  );
  await sell(t);
  expect(t.app.core.messages.told?.text).toMatch('Saved and cleared');
  const [{ PreVoucherXml }] = (await records(t)) as [ZatcaVoucher];
  expect(unpack(PreVoucherXml!)).toContain('>Tolka Foods</cbc:RegistrationName>');
});

test('whoever and whatever has a name in the second language only is named by it', async () => {
  const t = await start(1);
  // SQL reads the old values for the whole statement, so the second name receives the first
  // although that is emptied in the same breath.
  const move = (table: string, field: string) =>
    `UPDATE ${table} SET ${field}Lan2 = ${field}Lan1, ${field}Lan1 = ''`;
  await change(
    t,
    move('bfrdCompany', 'CompanyDesc'),
    move('bfrdCustomer', 'CustomerDesc'),
    move('bfrdItem', 'ItemName'),
  );
  await sell(t);
  const [made] = (await records(t)) as [ZatcaVoucher];
  // The set for printing still calls the field Lan1, but it holds the name that was found in the
  // second language.
  const { InvoiceDetail, InvoiceHeader } = setOf(made);
  expect([InvoiceHeader[0], InvoiceDetail[0]]).toMatchObject([
    { CompanyDescLan1: 'Green Valley Foods', CustomerDescLan1: 'Siteen Street Grocery' },
    { ItemNameLan1: 'Still water 600 ml' },
  ]);
});

// Only the way to the tax field differs between the two screens; the rest of the test is shared.
test.each<[string, toTax: (t: TestApp) => Promise<void>]>([
  ['sales-invoice', (t) => t.tap('otherFields').then(() => t.pick('Tax %'))],
  ['sales-order', (t) => t.tap('ItemPage').then(() => t.tap('ItemTaxPer'))],
])('what is exempt takes no tax on %s', async (code, toTax) => {
  const t = await start(1, {}, '', (data) => {
    // Appended to the table, because `set` with the new row alone would lose the company's other
    // settings.
    data.set('bfrdSetting', [...tableOf(data, 'bfrdSetting'), setting('EnableUserDefineItemTax', 1)]);
  });
  // All tax categories become exempt and the items get a rate of 0, so any rate typed by hand
  // contradicts them.
  await change(t, "UPDATE bfrdTaxCategory SET TaxCategoryCode = 'E'", 'UPDATE bfrdItem SET ItemTax1 = 0');
  await t.open(code);
  await t.tap('item', 'Still water 600 ml');
  await toTax(t);
  // A rate of 5 is refused as soon as it is entered, before the document goes on.
  for (const key of ['5', 'ok']) await t.tap(key);
  expect([t.message(), t.shown()]).toEqual([
    'ItemIsExempt',
    expect.stringContaining('Still water 600 ml is exempt from tax'),
  ]);
});

test('what the authority does not answer is saved all the same, and waits; what it rejects is told', async () => {
  const t = await start(1);
  // Two requests are dropped, enough for this sale to end without an answer.
  t.company.fail('PostInvoiceXml', 'drop', { times: 2 });
  await sell(t);
  expect(t.message()).toBe('invalidZatcaRequestAndRetry');
  // No further try: the invoice stays saved and waits, with status 1.
  await t.tap('no');
  // The goods are the customer's already: he gets a delivery note.
  expect(t.shown()).toContain('Delivery note');
  await t.tap('backButton');
  expect(await records(t)).toMatchObject([{ ZatcaStatusID: 1, IsCompleted: 0 }]);

  // The number is known beforehand, as the first sale took INV00007.
  t.company.refuse('INV00008', 'No such street');
  await sell(t, 'yes');
  expect(t.shown()).toMatch(/has rejected INV00008 .* No such street BR-01/);
  await t.tap('ok');
  // By now the first has been cleared as well, status 2, while the second keeps its place in the
  // chain and the error code of its rejection.
  expect(await records(t)).toMatchObject([
    { VoucherCounter: 1, ZatcaStatusID: 2 },
    { VoucherCounter: 2, ZatcaErrorCode: '400' },
  ]);
});

test('what comes back is on a delivery note as well, as long as its credit note is not cleared', async () => {
  const t = await start(1);
  // Arranged before the screen is opened; the credit note is the first document to be sent and
  // meets both failures.
  t.company.fail('PostInvoiceXml', 'drop', { times: 2 });
  await t.open('sales-invoice', { featureCode: 'R' });
  const { voucher } = t.app.core.getViewController('sales-invoice') as InvoiceController;
  // The invoice that the goods come from is set on the voucher directly, which spares the test the
  // question for it.
  await t.run(() => voucher.change({ ReferenceInvoice: 'INV00001' }));
  await t.tap('item', 'Still water 600 ml');
  // The last 'no' declines another try, and only then does the paper show what it is called.
  for (const key of ['1', 'ok', 'Next', 'Next', '1', 'yes', 'no']) await t.tap(key);
  expect(t.shown()).toContain('Return note');
});

// biome-ignore format: to be read as a table
test.each<[string, mode: number, body: string, status?: number]>([
  ['nothing',                          1, 'null'],
  ['nothing, from a gateway that signs', 2, 'null'],
  ['an error page',                    2, '<html>Bad request</html>', 400],
  ['no document',                      2, '{"clearedInvoice":null}'],
  ['no document that can be read',     2, '{"clearedInvoice":"<html>"}'],
])('a gateway that answers %s has cleared nothing: the invoice is saved once, waits, and its salesman knows', async (_, mode, body, status = 200) => {
  const t = await start(mode);
  // The same answer is given at the addresses of both kinds of gateway, so one test serves both
  // modes. The token is answered properly, so that the invoice request itself is what goes wrong.
  answerAt(t, '/PostInvoiceXml', body, status);
  answerAt(t, '/token-auth/', '{"token":"1"}');
  answerAt(t, '/generate_einvoice/', body, status);
  await sell(t);
  expect(t.message()).toBe('invalidZatcaRequestAndRetry');
  await t.tap('no');
  // The question is answered and no other follows; the sale goes on to printing although nothing
  // is cleared.
  expect([t.message(), t.app.core.activePanel?.panelCode]).toEqual([undefined, 'core-print']);
  // Exactly one record: the useless answer has neither removed it nor made a second.
  expect(await records(t)).toMatchObject([{ VoucherNumber: 'INV00007', ZatcaStatusID: 1, LastUpdateDate: null }]);
});

test('an app that is killed while the authority thinks has sold once, and says at its start what is not cleared', async () => {
  const t = await start(1);
  // Twenty seconds keep the request open, so the restart falls between saving and the answer.
  t.company.fail('PostInvoiceXml', 'delay:20000');
  await sell(t);
  // The record is there before the authority has answered; otherwise the restart would lose the
  // sale.
  expect(await records(t)).toHaveLength(1);
  await t.restart();
  // Told before anybody has signed in.
  expect([t.message(), t.shown()]).toEqual(['voucherNotCleared', expect.stringContaining('INV00007')]);
  await t.tap('ok');
  await t.signIn('sami');
  expect(t.app.core.activePanel?.panelCode).toBe('tolka-home');
  // For the menu the sale is done, so the salesman is not sent to make it again.
  expect(t.app.menu.menuStore.find(({ MenuCode }) => MenuCode === 'sales-invoice')?.MenuOperationState).toBe(
    MenuState.Finished,
  );
});

test('an app that is killed over a rejection tells of it, and asks with the next sale what is to become of the first', async () => {
  // With mode 3 the salesman is asked whether a rejected invoice is to be cancelled.
  const t = await start(1, { ZatcaRejectedVoucherCancellationModeID: 3 });
  t.company.taxAuthority.order({ kind: 'reject', message: 'No such street' });
  await sell(t);
  expect(t.shown()).toMatch(/rejected INV00007.*No such street/);
  await t.restart();
  // Nothing was answered before the restart, so the same words have to appear again, even before
  // the sign-in.
  expect(t.shown()).toMatch(/rejected INV00007.*No such street/);
  await t.tap('ok');
  await t.signIn('sami');
  await sell(t);
  expect(t.shown()).toMatch(/rejected INV00007.*No such street/);
  // Agrees to cancel the first. The new sale is not touched by that: the states end as C and A.
  await t.tap('ok');
  expect(await t.rows('SELECT InvoiceStatusID AS state FROM bfruInvoiceHeader ORDER BY Id')).toEqual([
    { state: 'C' },
    { state: 'A' },
  ]);
  // Sending again finds nothing that is still open, so there is nothing to say.
  await t.run(() => t.app.einvoice.resendPendingZatcaInvoices());
  expect(t.message()).toBeUndefined();
});

test('what a business has bought without a network is cleared after the next upload, without a word; until then home counts it', async () => {
  const t = await start(1);
  // Without a network the sale ends in the question for another try, which 'no' declines;
  // 'backButton' then leads home, where the count stands.
  t.isOnline = false;
  await sell(t, 'no', 'backButton');
  expect(t.shown()).toContain('E-invoices not cleared: 1');
  t.isOnline = true;
  await t.run(() => t.app.sync.fullUpload());
  // No message, as nobody has asked for this: the upload clears what waited on its own.
  expect([t.message(), await records(t)]).toMatchObject([undefined, [{ ZatcaStatusID: 2 }]]);
  expect(t.shown()).not.toContain('not cleared');
});

test('a rejection that comes after an upload is told on home, and followed once it was heard', async () => {
  const t = await start(1, { ZatcaRejectedVoucherCancellationModeID: 3 });
  t.isOnline = false;
  await sell(t, 'no', 'backButton');
  t.isOnline = true;
  // Ordered after the sale, so that the rejection meets the upload and not the sale itself.
  t.company.taxAuthority.order({ kind: 'reject', message: 'No such street' });
  await t.run(() => t.app.sync.fullUpload());
  expect([t.message(), t.shown()]).toEqual([undefined, expect.stringContaining('E-invoices rejected: 1')]);
  // Two entries with similar words: "E-invoices rejected" counts what the salesman has not heard
  // of yet, "Rejected e-invoices" what he has. Here only the first may be there.
  expect(t.shown()).not.toContain('Rejected e-invoices');
  await t.tap('rejected');
  expect(t.shown()).toMatch(/rejected INV00007.*No such street/);
  // He declines to cancel, so the invoice stays rejected and moves from the first entry to the
  // second.
  await t.tap('cancel');
  expect(t.shown()).not.toContain('E-invoices rejected');
  expect(t.shown()).toMatch(/Rejected e-invoices\s*1/);
});

test('where the company has to hear of an invoice first and does not, the salesman knows that it is not cleared', async () => {
  const t = await start(1, { ZatcaUploadMobileVouchersBeforeSendingModeID: 2 });
  // Nine failures, so that trying again within this sale does not get the records through after
  // all.
  t.company.fail('InsertUploadRecords', 'drop', { times: 9 });
  await sell(t);
  // The sale ends at home with the message, not at the question for another try.
  expect([t.message(), t.app.core.activePanel?.panelCode]).toEqual(['voucherNotCleared', 'tolka-home']);
});

test('simplified invoices wait for the company, and count in the same chain', async () => {
  const t = await start(1, {}, '');
  // No message at all: to wait is the usual course for these, not a failure.
  await sell(t);
  expect(t.message()).toBeUndefined();
  expect(await records(t)).toMatchObject([{ ZatcaVoucherTypeID: 2, ZatcaStatusID: 1, VoucherCounter: 1 }]);
});

test('an e-invoice that would be refused is not saved, and leaves no gap', async () => {
  const t = await start(1, { ApplyZatcaValidation: 1 });
  // The refusal is found by a check before the sale is confirmed, so the keys below stop short of
  // 'yes'.
  t.company.refuse('INV00007', 'No such street');
  await t.open('sales-invoice');
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['1', 'ok', 'Next', 'Next']) await t.tap(key);
  expect(t.shown()).toMatch(/would not take this invoice .* No such street BR-01/);
  expect(await t.rows('SELECT 1 FROM bfruInvoiceHeader')).toEqual([]);
  // Without a text the refusal is lifted again.
  t.company.refuse('INV00007');
  for (const key of ['ok', 'Next', 'yes']) await t.tap(key);
  // The first attempt has used up neither the number nor the counter: the invoice is INV00007 and
  // 1, as if it had never been tried.
  expect(await records(t)).toMatchObject([{ VoucherNumber: 'INV00007', VoucherCounter: 1 }]);
});

test('with a damaged certificate nothing is sold, and the salesman knows whom to tell', async () => {
  // One error in the console is expected here and swallowed. A second one would still be printed.
  vi.spyOn(console, 'error').mockReturnValueOnce();
  const t = await start(1);
  await change(t, "UPDATE bfrdCertificate SET PublicKey = '?'");
  await t.open('sales-invoice');
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['1', 'ok', 'Next', 'Next']) await t.tap(key);
  // The message comes instead of the confirmation, and no invoice was written.
  expect([t.message(), await t.rows('SELECT 1 FROM bfruInvoiceHeader')]).toEqual(['invalidZatca', []]);
});

test('in Jordan the system numbers them, and knows some rates only', async () => {
  // The item is the one that is cleared at 15 percent in mode 1; with mode 3 its rate stops the
  // sale before it can be confirmed.
  const t = await start(3);
  await t.open('sales-invoice');
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['1', 'ok', 'Next', 'Next']) await t.tap(key);
  expect(t.message()).toBe('fotaraTaxMessage');
});

test('a price with more decimals than e-invoices have stops the sale before anything is signed', async () => {
  // Two decimals are allowed, and the price of 1.255 set below has three.
  const t = await start(1, { ZatcaMaxPriceFraction: 2, ZatcaPriceRoundModeID: 2 });
  await t.app.data.transaction((tx) =>
    tx.executeSql('UPDATE bfrdPriceList SET PListSellPrice1 = 1.255 WHERE PListSellPrice1 > 0'),
  );
  await t.open('sales-invoice');
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['1', 'ok', 'Next', 'Next']) await t.tap(key);
  expect(t.message()).toBe('ExceedZatcaMaxPriceFraction');
  // The message names the item, so that the salesman knows which price is meant.
  expect(t.shown()).toContain('Still water 600 ml');
});

test.each([
  [2, 'TaxedExport'],
  [3, 'TaxedInternally'],
])('who buys without tax gets no taxed goods: direction %i', async (direction, message) => {
  const t = await start(1);
  // The goods are taxed as usual; only the customer's direction makes the sale impossible.
  await t.app.data.transaction((tx) =>
    tx.executeSql('UPDATE bfrdCustomer SET CustomerSalesDirectionID = ?', [direction]),
  );
  await t.open('sales-invoice');
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['1', 'ok', 'Next', 'Next']) await t.tap(key);
  expect(t.message()).toBe(message);
  await t.tap('ok');

  // Now the goods are made free of tax too. The category and the items have to change together:
  // the items point to category 3, which the first statement creates out of the standard one.
  await t.app.data.transaction(async (tx) => {
    await tx.executeSql(
      "UPDATE bfrdTaxCategory SET TaxCategoryID = 3, TaxCategoryCode = 'Z' WHERE TaxCategoryCode = 'S'",
    );
    await tx.executeSql(
      'UPDATE bfrdItem SET ItemTax1 = 0, ItemTax2 = 0, ItemTax3 = 0, Tax1TaxCategoryID = 3',
    );
    await tx.executeSql('UPDATE bfrdCustomer SET Tax2Applicable = 0, Tax3Applicable = 0');
  });
  const screen = t.app.core.getViewController('sales-invoice') as InvoiceController;
  // The open screen still holds the items and the customer as they were read before. Without this
  // it would go on refusing.
  await t.run(() => screen.renew());
  // One Next is enough, since the item is already entered and the screen stands where it was
  // stopped.
  await t.tap('Next');
  expect(t.message()).toBe('ConfirmVoucher');
});

test('where the company makes the invoices of businesses, their goods come with a delivery note', async () => {
  // The company then makes the e-invoice itself, so the device writes no record for one.
  const t = await start(1, { ZatcaGenerateModeID: 2 });
  await sell(t);
  const notes = 'SELECT InvoiceNumber, IsDeliveryNote FROM bfruInvoiceHeader ORDER BY Id';
  expect(await t.rows(notes)).toEqual([{ InvoiceNumber: 'DLV00001', IsDeliveryNote: 1 }]);
  expect(await records(t)).toEqual([]);
  await sell(t);
  // Delivery notes have numbers of their own, which count on: DLV00001, then DLV00002.
  expect(await t.rows(notes)).toMatchObject([{}, { InvoiceNumber: 'DLV00002' }]);
});

test('gifts are on an invoice, and a credit note takes their value from the invoice that paid for them', async () => {
  // Set up by hand, because this test visits a customer of its own, one who has a gift to come.
  const company = createCompany();
  company.change(eInvoicing(1));
  const t = await startTestApp({ user: 'sami', company });
  await t.visitCustomer('Museum Café');
  await t.open("sales-invoice.{featureCode:'V'}");
  await t.tap('OrderGiftDeliveryItem', 'GFT30004');
  await t.pick('Sugar 1 kg');
  for (const key of ['Next', 'Next', 'yes']) await t.tap(key);

  const [invoice, note] = await records(t);
  // One sale gives two e-documents in the same chain: the invoice first, then the credit note.
  expect([invoice, note]).toMatchObject([{ VoucherCounter: 1 }, { VoucherType: 80, VoucherCounter: 2 }]);
  const values =
    'SELECT InvoiceTotalVal AS Val FROM bfruInvoiceHeader UNION ALL SELECT ReturnTotalVal FROM bfruReturnHeader';
  const [given, credited] = await t.rows<{ Val: number }>(values);
  // Both have the same value, so the gift costs the customer nothing. As they must be equal, the
  // order in which the two rows come does not matter.
  expect(credited).toEqual(given);
  const { InvoiceHeader } = JSON.parse(unpack(note!.VoucherPrintData!)) as EInvoiceSet;
  // 381 is the code of a credit note in e-invoices, and its total is the value of the invoice.
  expect(InvoiceHeader[0]).toMatchObject({ InvoiceTypeCode: '381', InvoiceTotalAmount: given!.Val });
});

test('where goods come back at what was really paid, e-invoices tell that price for free goods too', async () => {
  const t = await start(1);
  t.company.setSetting('ReturnFromInvoicePricingMode', 2);
  // The setting was changed at the company, and reaches the device only with a sync.
  await t.run(() => t.app.sync.fullSync());
  await t.open('sales-invoice');
  const { voucher } = t.app.core.getViewController('sales-invoice') as InvoiceController;
  // Twelve of item 1031 bring two free ones of item 1032, which is why two lines are expected
  // below although one is entered.
  await t.run(() => voucher.enter(voucher.line(1031)!, 'Invoice', { ItemQty: 12 }));
  for (const key of ['Next', 'Next', 'Next', 'yes']) await t.tap(key);
  const [made] = await records(t);
  const { InvoiceDetail, InvoiceHeader } = JSON.parse(unpack(made!.VoucherPrintData!)) as EInvoiceSet;
  // No line has a discount, not even the free one: the reduction is already in the prices.
  expect(InvoiceDetail.map((line) => [line.ItemID, line.ItemQty, line.ItemTotalDiscountAmount])).toEqual([
    [1031, 12, 0],
    [1032, 2, 0],
  ]);
  const [sold] = await t.rows<{ InvoiceTotalVal: number }>('SELECT * FROM bfruInvoiceHeader');
  // Equal to within 0.05 only, as the paid amount is spread over prices that are rounded.
  expect(InvoiceHeader[0].InvoiceTotalAmount).toBeCloseTo(sold!.InvoiceTotalVal, 1);
});

/**
 * The data from which the invoice is printed, as it was kept with its record.
 */
const setOf = ({ VoucherPrintData }: ZatcaVoucher) => JSON.parse(unpack(VoucherPrintData!)) as EInvoiceSet;
/**
 * All statements share one transaction and run in the order given, so a later one sees what an
 * earlier one has done.
 */
const change = (t: TestApp, ...statements: string[]) =>
  t.app.data.transaction(async (tx) => {
    for (const statement of statements) await tx.executeSql(statement);
  });

test('rates keep their decimals; beside the QR code stands what the customer and the company want there', async () => {
  const t = await start(1, {}, '');
  await change(
    t,
    'UPDATE bfrdItem SET ItemTax1 = 0.075, ItemTax2 = 0, ItemTax3 = 0',
    `UPDATE bfrdCustomer SET QRCodeJSONData = '{"Gate":"7","CompanyCityName":"?"}'`,
    `UPDATE bfrdCompany SET CompanyQRCodeJSONData = '{"Gate":"1","Slogan":"Fresh"}'`,
  );
  await sell(t);
  const [made] = (await records(t)) as [ZatcaVoucher];
  // The rate is kept as a fraction, 0.075, and told in percent in the document, with its decimal.
  expect(unpack(made.PreVoucherXml!)).toContain('<cbc:Percent>7.5</cbc:Percent>');
  const { EInvoiceQRCode, InvoiceDetail } = setOf(made);
  expect(InvoiceDetail[0]).toMatchObject({ ItemTaxPercent: 0.075 });
  // Gate is given by both, and the customer's 7 wins over the company's 1. Slogan comes from the
  // company alone. The city that the customer's data claims does not replace the real one.
  expect(EInvoiceQRCode[0]).toMatchObject({ Gate: '7', Slogan: 'Fresh', CompanyCityName: 'Riyadh' });
});

/** What an item is entered with, by its id. */
type Entered = Record<number, { ItemQty?: number; BonusQty?: number; ExtrachargePer?: number }>;

// biome-ignore format: to be read as a table
test.each<[string, mode: number, entered: Entered, price: number]>([
  ['excise, which is as much as the drink',             1, { 13011: { ItemQty: 24 } }, 12],
  ['an extra charge',                                   1, { 1013: { ItemQty: 12, ExtrachargePer: 0.1 } }, 1.078333],
  ['free goods, spread over all prices',                2, { 1013: { ItemQty: 12, BonusQty: 12 } }, 0.49],
])('an e-invoice comes to what the customer pays, with %s', async (_, mode, entered, ItemPrice) => {
  const t = await start(1);
  // Put straight into the settings that the app holds, without a sync. It has to be there before
  // the invoice is opened.
  (t.app.tolka.setting as Map<string, Setting>).set('ReturnFromInvoicePricingMode', setting('ReturnFromInvoicePricingMode', mode) as Setting);
  await t.open('sales-invoice');
  const { voucher } = t.app.core.getViewController('sales-invoice') as InvoiceController;
  await t.run(() => {
    // The keys of an object are texts, while lines are found by number, hence the conversion.
    for (const [id, entries] of Object.entries(entered)) voucher.enter(voucher.line(Number(id))!, 'Invoice', entries);
  });
  for (const key of ['Next', 'Next', 'yes']) await t.tap(key);
  expect(t.app.core.messages.told?.text).toMatch('Saved and cleared');
  const { InvoiceDetail, InvoiceHeader } = setOf((await records(t))[0]!);
  const [sold] = await t.rows<{ InvoiceTotalVal: number }>('SELECT * FROM bfruInvoiceHeader');
  // With the extra charge, 12 pieces at 1.078333 make 12.94; a price rounded to 1.08 would make
  // 12.96, more than the customer pays. With free goods, 24 pieces share what 12 cost, so 0.49 is
  // half the price.
  expect([InvoiceDetail[0]!.ItemPrice, InvoiceHeader[0].InvoiceTotalAmount]).toEqual([ItemPrice, sold!.InvoiceTotalVal]);
});

test('an order that could never be invoiced is not taken, as far as the salesman can tell; one that can leaves nothing behind', async () => {
  const t = await start(1);
  // Without further keys it stops where the order would be confirmed, or where it is refused.
  const order = async (...keys: string[]) => {
    await t.open("sales-invoice.{featureCode:'O'}");
    await t.tap('item', 'Still water 600 ml');
    for (const key of ['1', 'ok', 'Next', 'Next', ...keys]) await t.tap(key);
  };
  await order('yes');
  // The order is saved, but what was made to try it as an invoice is not kept: there is no
  // e-invoice record.
  expect([await records(t), await t.rows('SELECT 1 FROM bfruOrderHeader')]).toEqual([
    [],
    [expect.anything()],
  ]);
  // A rate of 0 while the category is still the standard one: such an invoice would not be
  // accepted.
  await change(t, 'UPDATE bfrdItem SET ItemTax1 = 0, ItemTax2 = 0, ItemTax3 = 0');
  await order();
  expect(t.message()).toBe('allowanceVATCategoryCode');
  // Without a certificate the device cannot tell whether the invoice would pass, so the same order
  // now goes through to its confirmation.
  await change(t, 'UPDATE bfrdOwner SET CertificateID = NULL');
  for (const key of ['ok', 'Next']) await t.tap(key);
  expect(t.message()).toBe('ConfirmVoucher');
});

test.each([
  ['by itself', 2, 'Cancelled: the tax authority has rejected INV00007', 'ok', 'C'],
  ['when the salesman wants it', 3, 'Cancel it?', 'ok', 'C'],
  ['not when he does not', 3, 'Cancel it?', 'cancel', 'A'],
  ['not where nobody wants it', 1, 'The tax authority has rejected INV00007', 'ok', 'A'],
])('what the authority rejects is cancelled: %s', async (_, mode, words, key, state) => {
  // Mode 2 cancels by itself, 3 asks first and 1 leaves the invoice alone.
  const t = await start(1, { ZatcaRejectedVoucherCancellationModeID: mode });
  t.company.taxAuthority.order({ kind: 'reject', message: 'No such street' });
  await sell(t);
  // What the authority said is shown in every case, whether or not anything is cancelled.
  expect(t.shown()).toContain(words);
  expect(t.shown()).toContain('No such street');
  await t.tap(key);
  // C is cancelled, A is still valid. Under mode 3 the key alone makes the difference.
  expect(await t.rows('SELECT InvoiceStatusID FROM bfruInvoiceHeader')).toEqual([{ InvoiceStatusID: state }]);
});

test('an invoice and what came back with it are told in one box, each with its own remarks to copy', async () => {
  const copied: string[] = [];
  // `push` returns the new length, so this is true each time, as if the device had copied the
  // text.
  const copyText = async (text: string) => copied.push(text) > 0;
  const t = await start(1, { ZatcaRejectedVoucherCancellationModeID: 2 });
  Object.assign(t.app.platform.device, { copyText });
  // Bound to the number of the return, so the invoice of the same visit is cleared.
  t.company.taxAuthority.order({ kind: 'reject', number: 'RET00004', message: 'No such street' });
  await t.open('sales-invoice', { featureCode: 'IR' });
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['1', 'field1', 'unit1', '5', 'ok', 'Next', 'yes']) await t.tap(key);
  // What comes back needs the invoice it was sold with before it can go on.
  await t.type('ReferenceInvoice', 'INV00001');
  for (const key of ['ok', 'Next', '1', 'yes']) await t.tap(key);
  expect(t.shown()).toMatch(/INV00007 .* Cleared RET00004 .* Rejected No such street/);
  // Counted from 0: the invoice is 0, the return is 1. Only the remarks of the return may be
  // copied.
  await t.tap('MultiErrorCopy_1');
  expect(copied).toEqual([' code: BR-01 \n Error: No such street \n']);
  // Where the invoice counts, the sale stays, whatever the company wants.
  expect(await t.rows('SELECT ReturnStatusID FROM bfruReturnHeader')).toEqual([{ ReturnStatusID: 'A' }]);
});
