/*
 * Plays whole surveys through the screen, as a merchandiser would, and then looks at what is
 * shown, stored and uploaded. Each test starts an app of its own, so none depends on rows that
 * another has left. Between them they cover the survey of a whole shop and that of its locations,
 * work taken up after a restart, and answers that are missing, blank or deleted.
 */
import { expect, test } from 'vitest';
import { dueWork } from '../../../sandbox/demo/visits.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';

const CODE = 'merch-comprehensivemarketsurvey';
const WATER = 'Still water 600 ml';

/**
 * Settings given here replace the defaults for one test only. Without them the survey runs with
 * the controller's own fallbacks or what the test data brings.
 */
const startMaya = (settings: Record<string, number> = {}) => startTestApp({ user: 'maya', settings });

async function openItem(t: TestApp, name: string): Promise<void> {
  await t.type('searchtext', name);
  await t.tap('item', name);
}

test('what a merchandiser finds offline outlives the app, and reaches the company once it is saved', async () => {
  // The connection is cut before the survey is opened and comes back only after it is confirmed,
  // so everything in between has to work from the device.
  const t = await startMaya();
  await t.visitCustomer();
  t.isOnline = false;
  await t.open(CODE);
  await t.tap('Next');
  expect(t.message()).toBe('MustCheckItems');
  await t.tap('ok');
  await openItem(t, WATER);
  await t.tap('there', 'Our product');
  await t.tap('there', 'Golden Palm');
  await t.tap('check3', 'Golden Palm');
  await t.pick('Lower price');
  await t.tap('pictures', 'Golden Palm');
  await t.tap('TakePicture');
  await t.takePicture();
  await t.restart();
  await t.signIn('maya');

  // She is where she was.
  expect(t.shown()).toMatch(/Golden Palm .*Lower price Promotion/);
  // Two competitors were marked as there before the restart. This answers the three that remain,
  // which makes 2 + 3 = 5 of 5.
  await t.tap('othersNo');
  expect(t.shown()).toContain('5 / 5');
  await t.tap('backButton');
  // What she looks for next takes nothing away of what is asked.
  await t.type('searchtext', 'Mango');
  // All five are answered by now, yet two were found on the shelf and still lack what has to be
  // noted about them.
  await t.tap('Next');
  expect(t.message()).toBe('CheckMustChecks');
  await t.tap('ok');
  // The keypad leads on: to the faces of our product, and to the price of the next one.
  await t.tap('check1', 'Our product');
  // `down` moves on to the next number wanted, across competitors too: 1 and 2 go to checks 1 and
  // 2 of our product, 3 to check 1 of Golden Palm.
  for (const key of ['1', 'down', '2', 'down', '3', 'ok']) await t.tap(key);
  await t.tap('backButton');
  await t.tap('more');
  await t.tap('Note');
  await t.type('Notes', 'Prices rise');
  await t.tap('ok');
  await t.tap('Next');
  expect(t.message()).toBe('CMSConfirmMessage');
  await t.tap('yes');

  t.isOnline = true;
  await t.run(() => t.app.sync.fullSync());
  const CustomerID = t.app.core.getIntSetting('VisitCustomerID', 0);
  const name = { MSComprehensiveType: 1027, MSComprehensiveNumber: 'CMP00001', CustomerID };
  expect(await t.company.uploaded('bfruMSComprehensiveHeader')).toMatchObject([
    { ...name, MSComprehensiveNote: 'Prices rise' },
  ]);
  const details = await t.company.uploaded('bfruMSComprehensiveDetail');
  // A competitor who is there (1) has a row for each check that was answered. One who is not (2)
  // has a single row with check 0 and no value. So five answers become 2 + 2 + 3 = 7 rows.
  expect(details.map((row) => [row.CompetitorID, row.CompetitorIsExist, row.CheckID, row.ChoiceVal])).toEqual(
    [
      [0, 1, 1, '1'],
      [0, 1, 2, '2'],
      [1, 1, 1, '3'],
      [1, 1, 3, 'Lower price'],
      [2, 2, 0, ''],
      [3, 2, 0, ''],
      [5, 2, 0, ''],
    ],
  );
  expect(await t.company.uploaded('bfruMSComprehensivePicturesData')).toMatchObject([
    { ...name, CompetitorID: 1 },
  ]);
  // The customer visited is the only one that carries the stamp.
  expect(await t.rows('SELECT CustomerID FROM bfrdCustomer WHERE LastMSComprehensive IS NOT NULL')).toEqual([
    { CustomerID },
  ]);
  expect(await t.rows('SELECT HHLogTransNumber FROM bfruHHUserLog WHERE HHActionID = 391')).toHaveLength(1);
});

test('all shelves are saved at once, and none of them with an answer missing', async () => {
  const t = await startMaya();
  await t.visitCustomer(dueWork.locations);
  await t.open(`${CODE}.{featureCode:'LCMS'}`);
  // On the page of locations a scan is compared with the barcodes of locations, not of items.
  await t.scan('8800000000028');
  await openItem(t, 'Still water 600 ml');
  await t.tap('there', 'Northern Star');
  await t.tap('backButton');
  await t.tap('Next');
  await t.tap('open', 'Main shelf');
  // The second location is worked from the other side: a competitor is opened, and his items are
  // listed.
  await t.tap('competitors');
  await t.tap('open', 'Golden Palm');
  await t.tap('notThere', 'Orange juice 200 ml');
  await t.tap('backButton');
  await t.tap('Confirm');
  // One answer of 70 is enough to go on. Pairs without an answer hold nothing up; only a pair that
  // was found and lacks a needed check does.
  expect(t.shown()).toMatch(/Main shelf 1 \/ 70/);
  await t.tap('Confirm');
  // It leads to the shelf where the price is missing.
  expect(t.message()).toBe('CheckMustChecks');
  await t.tap('ok');
  await t.tap('check1', 'Northern Star');
  await t.tap('4');
  await t.tap('notThere', 'Golden Palm');
  await t.tap('backButton');
  // The first tap only closes the location. The second, on the page of all locations, asks whether
  // to save.
  await t.tap('Confirm');
  await t.tap('Confirm');
  await t.tap('yes');
  const saved =
    'SELECT LocationID, CompetitorID, CompetitorIsExist, ChoiceVal FROM bfruMSComprehensiveDetail ORDER BY LocationID';
  expect(await t.rows(saved)).toEqual([
    { LocationID: 1, CompetitorID: 1, CompetitorIsExist: 2, ChoiceVal: '' },
    { LocationID: 2, CompetitorID: 2, CompetitorIsExist: 1, ChoiceVal: '4' },
    { LocationID: 2, CompetitorID: 1, CompetitorIsExist: 2, ChoiceVal: '' },
  ]);
  expect(
    await t.rows('SELECT CustomerID FROM bfrdCustomer WHERE LastLMSComprehensive IS NOT NULL'),
  ).toHaveLength(1);
});

test('an item that the company drops while the app is closed takes no other answer along', async () => {
  const t = await startMaya();
  await t.visitCustomer();
  await t.open(CODE);
  for (const name of ['Orange juice 1 L', WATER]) {
    await openItem(t, name);
    await t.tap('notThere', 'Golden Palm');
    // The water stays open when the app closes. After the restart its page cannot be opened again,
    // as the item is gone, and she has to land in the list instead.
    if (name !== WATER) await t.tap('backButton');
  }
  await t.run(() =>
    t.app.data.transaction((tx) => tx.executeSql('DELETE FROM bfrdItem WHERE ItemNameLan1 = ?', [WATER])),
  );
  await t.restart();
  await t.signIn('maya');
  expect(t.shown()).toMatch(/Orange juice 1 L 1 \/ 5 .* Answered 1 \//);
});

test('a scan leads to its item, and starting over leaves nothing found', async () => {
  // With this scope our own product is the only one asked about, so each item has one pair.
  const t = await startMaya({ ComprehensiveMarketSurveyScope: 2 });
  await t.visitCustomer();
  await t.open(CODE);
  const [water] = await t.rows('SELECT ItemUnitBarcode1 FROM bfrdItem WHERE ItemNameLan1 = ?', WATER);
  await t.scan(String(water!.ItemUnitBarcode1));
  expect(t.shown()).toMatch(/Our product/);
  expect(t.shown()).not.toContain('Golden Palm');
  // Blanks are no answer.
  await t.tap('notThere', 'Our product');
  await t.tap('check6', 'Our product');
  await t.type('inputValue', '  ');
  await t.tap('OK');
  expect(t.shown()).toContain('– Remark');
  await t.tap('there', 'Our product');
  await t.tap('check2', 'Our product');
  await t.tap('4');
  await t.tap('ok');
  // A price that is deleted is none.
  await t.tap('check1', 'Our product');
  for (const key of ['5', 'delete', 'ok']) await t.tap(key);
  await t.tap('backButton');
  // One of one is answered, but the price was emptied again and counts as needed.
  expect(t.shown()).toMatch(/600 ml 1 \/ 1 1013 1 needed/);
  await t.tap('Next');
  expect(t.message()).toBe('CheckMustChecks');
  await t.tap('ok');
  await t.tap('backButton');
  // The company wants no answers about what she leaves out.
  await t.tap('more');
  await t.tap('Category');
  await t.tap('Category_1');
  await t.tap('ok');
  // The water still lacks its price, but its category is now left out. The same tap that was
  // refused before therefore leads to the question.
  await t.tap('Next');
  expect(t.message()).toBe('CMSConfirmMessage');
  await t.tap('no');
  await t.tap('backButton');
  expect(t.message()).toBe('cancelChanges');
  await t.tap('no');
  await t.tap('more');
  await t.tap('Reset');
  await t.tap('yes');
  // All items are there again, and nothing is lost any more.
  expect(t.shown()).toMatch(/Still water 600 ml 1013 .* Answered 0 \//);
  // After the reset nothing would be missed, so leaving asks no question.
  await t.tap('backButton');
  expect(t.message()).toBeUndefined();
});
