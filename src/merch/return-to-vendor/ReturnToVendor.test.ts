/*
 * Drives the return-to-vendor screen the way a user does, by tapping keys, picking rows and typing
 * digits, and then checks the texts shown, the message on screen and the rows in the database. The
 * helpers follow the course of the screen: inShop opens the item list, find opens an item, list
 * enters a quantity for a reason and comes back to the list, and save goes over the summary to the
 * final question. That question is left to the test, which answers it, signs or has it approved.
 * Tests that share a company or prepare tables before the screen opens start the app themselves.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';

const JUICE = 'Orange juice 1 L';
const WATER = 'Still water 600 ml';

/**
 * Ends with the item list open. Whatever the screen reads while it opens has to be in the tables
 * before that, so such a test cannot begin here.
 */
async function inShop(settings: Record<string, number> = {}): Promise<TestApp> {
  const t = await startTestApp({ user: 'maya', settings });
  await t.visitCustomer();
  await t.open('merch-returntovendor');
  return t;
}

/**
 * The tap picks a row from the list that the search has narrowed, and leads to the page with the
 * reasons for that item.
 */
async function find(t: TestApp, name: string): Promise<void> {
  await t.type('searchtext', name);
  await t.tap('item', name);
}

/**
 * Taps the digits one by one, so 12 becomes a 1 and then a 2. A quantity of 0 is one tap on 0,
 * which is how a test empties a reason again.
 */
async function type(t: TestApp, quantity: number): Promise<void> {
  for (const digit of String(quantity)) await t.tap(digit);
}

/** An item, a reason, digits, next. */
async function list(t: TestApp, name: string, reason: string, quantity: number): Promise<void> {
  // The digits go to the reason that was tapped last, so the reason has to come before the
  // quantity. The closing ok returns to the list, which lets calls follow one another.
  await find(t, name);
  await t.tap('ReturnItemQty', reason);
  await type(t, quantity);
  await t.tap('ok');
}

/**
 * Next gets to the summary if the checks there agree. The key then raises the question with the
 * total, and nothing is stored until the test has answered it.
 */
async function save(t: TestApp, key = 'Confirm'): Promise<void> {
  await t.tap('Next');
  await t.tap(key);
}

/**
 * One array for a reason of an item, in the order of the SELECT: item, reason, quantity, value.
 * [1033, 1, 4, 24] is 4 pieces at 6.
 */
const goods = async (t: TestApp) =>
  (
    await t.rows(`
      SELECT ItemID, ItemStatuReasonID, ReturnToVendorItemQty, ReturnToVendorTotalValue FROM bfruReturnToVendorDetail`)
  ).map(Object.values);

test('what Maya lists for the vendor, and sends at once, is taken in by the salesman who comes next', async () => {
  // Both apps are given this same company, so what Maya uploads can reach Sami.
  const company = createCompany();
  const maya = await startTestApp({ user: 'maya', company });
  await maya.visitCustomer();
  await maya.open('merch-returntovendor');
  await find(maya, JUICE);
  await maya.tap('ReturnItemQty', 'Broken in transport');
  await type(maya, 4);
  await maya.tap('ReturnItemQty', 'Damaged packing');
  await type(maya, 3);
  await maya.tap('ok');
  await find(maya, WATER);
  await maya.tap('ReturnItemQty', 'Past its date');
  // Picks the first of the month shown. It comes back in the upload below as 20260301.
  await maya.tap('d_1');
  await maya.tap('Ok');
  await type(maya, 12);
  // The app ends while 12 stands in the keypad without an ok. The juice is not entered again
  // afterwards, so what was confirmed has to come back by itself.
  await maya.restart();
  await maya.signIn('maya');
  // The quantity in the keypad was not confirmed.
  await find(maya, WATER);
  // No date is picked this time, yet the upload has to carry 1 March: the date outlives the
  // restart, the unconfirmed number does not.
  await maya.tap('ReturnItemQty', 'Past its date');
  await type(maya, 12);
  await maya.tap('ok');
  await save(maya, 'ConfirmAndSend');
  // Three reasons but two items: 4 + 3 juice at 6 make 42, and 12 water at 1 make 12, together 54.
  expect(maya.shown()).toContain('2 items · 54.00');
  await maya.tap('yes');
  expect(maya.app.core.messages.told?.text).toBe('Your work is sent');
  const document = { ReturnToVendorType: 94, ReturnToVendorNumber: 'RTV00001' };
  expect(await company.uploaded('bfruReturnToVendorHeader')).toMatchObject([
    { ...document, ReturnToVendorStatusID: 'A', DocumentNumber: null },
  ]);
  expect(await company.uploaded('bfruReturnToVendorStatusReasonDetail')).toMatchObject([
    { ...document, ItemStatuReasonExpireDate: '20260301000000000', ReturnToVendorItemQty: 12 },
  ]);
  expect(await goods(maya)).toEqual([
    [1033, 1, 4, 24],
    [1033, 2, 3, 18],
    [1013, 3, 12, 12],
  ]);

  // A device identifier of his own makes this a second phone beside Maya's.
  const sami = await startTestApp({ user: 'sami', company, device: { identifier: 'phone-of-sami' } });
  await sami.visitCustomer();
  await sami.open('sales-invoice', { featureCode: 'R' });
  expect(sami.shown()).toContain('RTV00001');
  for (const key of ['request', 'ok', 'Next', 'Next', 'yes']) await sami.tap(key);
  const returned = await sami.rows(
    'SELECT ItemID, ItemStatusID, ReturnItemQty FROM bfruReturnDetail ORDER BY ItemID DESC',
  );
  // His return tells goods apart by state, not by reason: the 4 and the 3 juice share state 2 and
  // become one line of 7.
  expect(returned.map(Object.values)).toEqual([
    [1033, 2, 7],
    [1013, 3, 12],
  ]);
  // Once taken in, the return must be gone from the downloaded ones after a sync, or it would be
  // offered to him again.
  await sami.run(() => sami.app.sync.fullSync());
  expect(
    await sami.rows("SELECT 1 FROM bfrdReturnToVendorHeader WHERE ReturnToVendorNumber = 'RTV00001'"),
  ).toEqual([]);
});

test('the dates that the vendor wants to know are asked for, and have to make up what goes back', async () => {
  const t = await inShop();
  await find(t, JUICE);
  // An optional one takes over what was typed before.
  await t.tap('ReturnItemQtyAdd', 'Damaged packing');
  // The second tap makes it 2 pieces, and that is the quantity the new date has to show.
  await t.tap('ReturnItemQtyAdd', 'Damaged packing');
  await t.tap('AddDate');
  // The suggested day, 2 March, is accepted as the day of making. The 20th is then picked for the
  // end.
  await t.tap('Ok');
  await t.tap('d_20');
  await t.tap('Ok');
  await t.tap('cancel');
  expect(t.shown()).toContain('Until 20/03/2026 2 pc Made 02/03/2026');
  // Takes the two pieces off again on one side only, so date and reason no longer agree. Confirm
  // is refused, and the date has to be deleted first.
  await t.tap('ReturnItemQtyMinus', 'Damaged packing');
  await t.tap('ReturnItemQtyMinus', 'Damaged packing');
  await t.tap('Confirm');
  expect(t.message()).toBe('SelectedAndRequiredQtyNotMatch');
  await t.tap('ok');
  await t.tap('Delete');

  await t.tap('ReturnItemQty', 'Past its date');
  await t.tap('Ok');
  await type(t, 5);
  // The second date is accepted as suggested, like the first, so it is the same day and is
  // refused. The first ok closes the message, the next one the page, and the 5 pieces stay.
  await t.tap('AddDate', 'Add a date');
  await t.tap('Ok');
  expect(t.message()).toBe('ExpiryDateExists');
  await t.tap('ok');
  await t.tap('ok');
  expect(t.shown()).toContain(`${JUICE} 5 pc`);

  // Whoever leaves the page with the back key changes nothing.
  await t.tap('item', JUICE);
  // Would make it 6 pieces. After the yes to the question the list still has to say 5.
  await t.tap('ReturnItemQtyAdd', 'Not in the delivery');
  await t.tap('backButton');
  expect(t.message()).toBe('cancelReturnedItem');
  await t.tap('yes');
  expect(t.shown()).toContain(`${JUICE} 5 pc`);

  // A code that nobody knows leads nowhere.
  await t.tap('item', JUICE);
  await t.scan('unknown');
  expect(t.message()).toBe('InvalidBarcode');
  await t.tap('ok');
  expect(t.shown()).toContain('Past its date');
});

test('a corrected return keeps its number, its shop, its pictures and its proof of delivery, until the company has it', async () => {
  const t = await inShop();
  // Read during the visit, because the visit is over by the time the return is corrected.
  const CustomerID = t.app.core.getIntSetting('VisitCustomerID', 0);
  await list(t, JUICE, 'Broken', 4);
  await save(t);
  await t.tap('yes');
  // The proof of delivery and the picture are put in by hand, so the correction is measured
  // against values that it did not write itself.
  await t.rows("UPDATE bfruReturnToVendorHeader SET DocumentType = 107, DocumentNumber = 'POD00001'");
  await t.rows(
    `INSERT INTO bfruVoucherPicturesData (VoucherTypeID, VoucherNumber, PictureID, HHUserID, PictureTakeTime, CustomerID, IsAttachment)
      VALUES (94, 'RTV00001', 'p1', 1, '20260302080000000', ?, 0)`,
    CustomerID,
  );
  const [before] = await t.rows('SELECT * FROM bfruReturnToVendorHeader');
  // From here the shop can no longer come from the visit; it has to come from the saved return.
  await t.run(() => t.app.customer.exitCustomer());

  const saved = { ReturnToVendorType: 94, ReturnToVendorNumber: 'RTV00001' };
  await t.open('merch-returntovendor', saved);
  // Who starts over begins with what was saved.
  await list(t, JUICE, 'Broken', 0);
  // The juice stands at 0 now. Starting over has to bring back the saved 4, not an empty list.
  await t.tap('Reset');
  await t.tap('yes');
  expect(t.shown()).toContain(`${JUICE} 4 pc`);
  await list(t, JUICE, 'Broken', 2);
  await save(t);
  await t.tap('yes');
  // The correction replaces the line: one row remains, 2 pieces at 6.
  expect(await goods(t)).toEqual([[1033, 1, 2, 12]]);
  // The whole header is compared, so a column that the correction loses or changes by mistake
  // shows up here.
  const [after] = await t.rows('SELECT * FROM bfruReturnToVendorHeader');
  // It is another save.
  expect({ ...after, Id: before!.Id, _Saves: before!._Saves }).toEqual(before);
  expect(await t.rows('SELECT PictureID FROM bfruVoucherPicturesData')).toEqual([{ PictureID: 'p1' }]);
  expect(
    await t.rows(`SELECT HHLogCustomCharField1 AS customer, HHLogCustomIntField2 AS isChanged FROM bfruHHUserLog
      WHERE HHActionID = 344`),
  ).toEqual([0, 1].map((isChanged) => ({ customer: String(CustomerID), isChanged })));

  // The return is uploaded while its correction is open. The save has to be refused then, and the
  // 2 pieces stay instead of becoming 9.
  await t.open('merch-returntovendor', saved);
  await list(t, JUICE, 'Broken', 9);
  await t.run(() => t.app.sync.fullUpload());
  await save(t);
  await t.tap('yes');
  expect(t.message()).toBe('VoucherIsUploaded');
  expect(await goods(t)).toEqual([[1033, 1, 2, 12]]);
});

test('what the company has dropped since stays on a corrected return: an item, and the dates for a reason', async () => {
  const t = await inShop();
  await list(t, JUICE, 'Broken', 4);
  await find(t, WATER);
  for (const [key, row] of [['ReturnItemQty', 'Past its date'], ['d_1'], ['Ok']] as const)
    await t.tap(key, row);
  await type(t, 12);
  await t.tap('ok');
  await find(t, 'Laban 200 ml');
  await t.tap('ReturnItemQty', 'Broken');
  await type(t, 3);
  await t.tap('ok');
  await save(t);
  await t.tap('yes');
  const before = await goods(t);
  const dates = () =>
    t.rows('SELECT ItemID, ReturnToVendorItemQty FROM bfruReturnToVendorStatusReasonDetail');

  // Item and reason disappear between the save and the correction, so neither can be read from the
  // product tables when the return is opened again.
  await t.rows('DELETE FROM bfrdItem WHERE ItemID = 1033');
  await t.rows("DELETE FROM bfrdItemStatusReason WHERE ItemStatusReasonNameLan1 LIKE 'Past%'");
  await t.open('merch-returntovendor', { ReturnToVendorType: 94, ReturnToVendorNumber: 'RTV00001' });
  expect(t.message()).toBe('FormerItemsStay');
  await t.tap('ok');
  await list(t, 'Laban 200 ml', 'Broken', 2);
  await save(t);
  await t.tap('yes');
  // Only item and quantity are compared. The Laban, item 2041, goes from 3 to 2, while juice and
  // water keep what they had.
  expect((await goods(t)).map(([id, , quantity]) => [id, quantity])).toEqual(
    before.map(([id, , quantity]) => [id, id === 2041 ? 2 : quantity]),
  );
  expect(await dates()).toEqual([{ ItemID: 1013, ReturnToVendorItemQty: 12 }]);
});

test('an approval covers less than was asked for, not more; who has signed signs again for other goods', async () => {
  const t = await inShop({ ReturnToVendorReasonMode: 3 });
  await t.rows("UPDATE bfrdOwnerVou SET UseDigitalSignature = 1 WHERE VouTypeCode = 'RETURNTOVENDOR'");
  await list(t, JUICE, 'Broken', 4);
  await save(t);
  await t.approve('RTVREASON', 'They fell down');
  await t.sign('for four');
  expect(
    await t.rows('SELECT ReturnToVendorCustomReason, DigitalSignature FROM bfruReturnToVendorHeader'),
  ).toEqual([{ ReturnToVendorCustomReason: 'They fell down', DigitalSignature: 'for four' }]);

  const correct = async (quantity: number) => {
    await t.open('merch-returntovendor', { ReturnToVendorType: 94, ReturnToVendorNumber: 'RTV00001' });
    await list(t, JUICE, 'Broken', quantity);
    await save(t);
  };
  // 3 is less than the 4 that were approved, so no approval is expected and the reason stays. The
  // signature was for 4 and is asked for again.
  await correct(3);
  await t.sign('for three');
  expect(
    await t.rows('SELECT ReturnToVendorCustomReason, DigitalSignature FROM bfruReturnToVendorHeader'),
  ).toEqual([{ ReturnToVendorCustomReason: 'They fell down', DigitalSignature: 'for three' }]);
  // 5 is more than 4, so a second approval is needed. Two rows result: one for 4, one for 5, none
  // for 3.
  await correct(5);
  await t.approve('RTVREASON');
  await t.sign();
  expect(await t.rows('SELECT 1 FROM bfruACReason')).toHaveLength(2);
});

test('a return holds goods of one line of business, and its total is that of the prices of the moment', async () => {
  const t = await startTestApp({
    user: 'maya',
    settings: { ItemLineOfBusinessMode: 1 },
  });
  await t.visitCustomer();
  const CustomerID = t.app.core.getIntSetting('VisitCustomerID', 0);
  // With two lines there is a choice to make when the screen opens.
  for (const LOBID of [1, 2]) {
    await t.rows(
      'INSERT INTO bfrdLineOfBusiness (LOBID, LOBDescLan1, isActive, LOBOrder) VALUES (?1, ?2, 1, ?1)',
      LOBID,
      `Line ${LOBID}`,
    );
    await t.rows(
      'INSERT INTO bfrdCustomerLineOfBusiness (CustomerID, LOBID) VALUES (?, ?)',
      CustomerID,
      LOBID,
    );
  }
  await t.rows('UPDATE bfrdItem SET LineOfBusinessID = IIF(ItemID = 1033, 2, 1)');
  await t.open('merch-returntovendor');
  await t.pick('Line 2');
  await t.type('searchtext', WATER);
  expect(t.shown()).toContain('No item found');
  await list(t, JUICE, 'Broken', 4);
  await save(t);
  // The price changes between the question and the yes. She agreed to 4 × 6 = 24, but it would be
  // 4 × 7 = 28, so she has to confirm once more.
  await t.rows('UPDATE bfrdPriceList SET PListReturnPrice1 = 7 WHERE ItemID = 1033');
  await t.tap('yes');
  expect(t.message()).toBe('totalHasChanged');
  await t.tap('ok');
  await t.tap('Confirm');
  await t.tap('yes');
  expect(await goods(t)).toEqual([[1033, 1, 4, 28]]);
  expect(await t.rows('SELECT LOBID FROM bfruReturnToVendorHeader')).toEqual([{ LOBID: 2 }]);
});

test('a picture stays with the goods when the camera ends the app; one that is given up goes', async () => {
  const t = await inShop();
  const take = async () => {
    for (const key of ['Option', 'VoucherImages', 'TakePicture']) await t.tap(key);
    await t.takePicture();
  };
  await list(t, JUICE, 'Broken in transport', 4);
  await take();
  // The picture taken before the restart, to be recognised after it.
  const [picture] = t.app.core.images.waiting;
  await t.restart();
  await t.signIn('maya');
  await take();
  // Leaves the details without keeping them: the second picture goes, the first one still waits.
  for (const key of ['Back', 'cancel']) await t.tap(key);
  expect(t.app.core.images.waiting).toEqual([picture]);
  await save(t);
  await t.tap('yes');
  expect(await t.rows('SELECT PictureID FROM bfruVoucherPicturesData')).toEqual([{ PictureID: picture }]);
});
