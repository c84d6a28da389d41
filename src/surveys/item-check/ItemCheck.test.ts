/*
 * Drives the two item checks, distribution and freshness, through the whole app: each test starts
 * an app, visits a customer, taps keys as a user would and then reads the saved rows or the shown
 * text. The helpers at the top open a screen, tick an item and read the results. Each test starts
 * an app of its own, so the tests share no answers.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { recordTypes } from '../checks/recordTypes.ts';

const [WATER, JUICE] = ['Still water 200 ml', 'Orange juice 1 L'];

/**
 * The settings have to be given at the start of the app; the visit begins only after ClockIn is
 * marked as finished.
 */
async function inShop(settings: Record<string, number> = {}): Promise<TestApp> {
  const t = await startTestApp({ user: 'nadia', settings });
  t.app.survey.setFinishTask('ClockIn', 1);
  await t.visitCustomer();
  return t;
}
const openGoods = (t: TestApp) =>
  t.open("survey-qusselectitem.{option:'Distribution'}", { option: 'Distribution' });
const openFreshness = (t: TestApp) =>
  t.open("survey-qusselectitemoption.{option:'Freshness'}", { option: 'Freshness' });

/**
 * The search narrows the list to the item before the taps and is emptied afterwards, so that later
 * steps see all rows. The first tap makes an untouched item present, the second absent, the third
 * present again.
 */
async function tick(t: TestApp, name: string, times = 1): Promise<void> {
  await t.type('searchtext', name);
  for (let time = 0; time < times; time++) await t.tap('CheckBox', name);
  await t.type('searchtext', '');
}
/**
 * Dates are cut to their first eight characters, the day, so the time of a run does not matter.
 * The order by Id lets tests compare lists in a fixed order.
 */
const found = (t: TestApp) =>
  t.rows(
    `SELECT i.ItemNameLan1 AS name, CustomBit1 AS present, CustomInt1 AS quantity, substr(CustomDate1, 1, 8) AS expires, CustomNumeric1 AS state
    FROM bfruSupervisorSurveyResults r JOIN bfrdItem i ON i.ItemID = r.MainEntityValue ORDER BY r.Id`,
  );

// Juice is ticked three times and so is present before the restart, which must not lose it. Water
// is ticked twice, so absent, until entering 24 makes it present. The rest is missed in one go, as
// the save is refused while a required item is open.
test('what is found in a shop outlives a killed app, and nothing is saved before all that the company wants to know', async () => {
  const t = await inShop();
  await openGoods(t);
  await tick(t, JUICE, 3);
  await t.tap('Next');
  expect(t.message()).toBe('MustCheckItem');
  await t.tap('ok');
  await t.tap('absent'); // on the keypad of that item
  await t.restart();
  await t.signIn('nadia');
  await tick(t, WATER, 2);
  await t.enter(WATER, 24); // there is some after all
  await t.tap('cameraButton');
  await t.tap('TakePicture');
  await t.takePicture();
  await t.tap('backButton');
  await t.tap('missRest');
  await t.tap('yes');
  await t.tap('Next');

  const today = { expires: '20260302', state: 0 };
  const results = await found(t);
  // The items missed with missRest have rows as well, so only the present ones are compared.
  expect(results.filter(({ present }) => present)).toEqual([
    { name: WATER, present: 1, quantity: 24, ...today },
    { name: JUICE, present: 1, quantity: 0, ...today },
  ]);
  expect(t.app.survey.getFinishTask('FieldItemExist')).toBe(true);
  expect(
    await t.rows(
      'SELECT MainEntityID FROM bfruSupervisorSurveyResults WHERE SurveyRecordTypeID = ? AND PictureID IS NOT NULL',
      recordTypes.FieldItemExistImage.id,
    ),
  ).toHaveLength(1);
});

// With the level set to 2, all saved rows must have the same MainEntityID, 5, whichever category
// they are about.
test('where the company asks for categories, these are looked for', async () => {
  const t = await inShop({ DistributionItemCategoryLevel: 2 });
  await openGoods(t);
  await t.tap('refreshButton');
  expect(t.shown()).toContain('Last time');
  await t.tap('CheckBox');
  await t.tap('missRest');
  await t.tap('yes');
  await t.tap('Next');
  expect(await t.rows('SELECT DISTINCT MainEntityID FROM bfruSupervisorSurveyResults')).toEqual([
    { MainEntityID: 5 },
  ]);
});

// Only Drinks is ticked, so Next asks about Food instead of saving. Closing that question answers
// nothing: the count stays at 1 of 3.
test('a category that has to be looked for is not there before she says so', async () => {
  const t = await inShop({ DistributionItemCategoryLevel: 1 });
  await openGoods(t);
  await t.tap('CheckBox', 'Drinks');
  await t.tap('Next');
  expect(t.shown()).toContain('Is Food there?');
  await t.tap('ok');
  expect(t.shown()).toContain('1 / 3');
});

// Ticking gives the item state 1 and today as its date. Four taps go 1, 2, 3, 4 and back to 1, and
// the fifth makes it 2, the state that is expected at the end.
test('an item that is there has a date and a state, and each can be changed with a tap', async () => {
  const t = await inShop();
  await openFreshness(t);
  await t.type('searchtext', WATER);
  await t.tap('CheckBox', WATER);
  for (let time = 0; time < 4; time++) await t.tap('ItemStatus', WATER); // once round
  await t.tap('ItemStatus', WATER);
  await t.type('searchtext', '');
  await t.tap('item', WATER);
  // Going back and forth must end on the same item, since the date picked next has to land on the
  // water.
  await t.tap('before'); // the last one follows the first
  await t.tap('after');
  expect(t.shown()).toContain('Expiry date Today');
  await t.tap('ExpiryDate');
  await t.tap('d_9');
  await t.tap('Ok');
  await t.tap('done');
  await t.tap('Next');
  await t.tap('yes');
  // One row only: items that were not looked at are not saved here. The ninth was picked in the
  // month of the test's today, 20260302, which gives 20260309.
  expect(await found(t)).toEqual([{ name: WATER, present: 1, quantity: 0, expires: '20260309', state: 2 }]);
  expect(t.app.survey.getFinishTask('FieldItemExpiry')).toBe(false);
});
