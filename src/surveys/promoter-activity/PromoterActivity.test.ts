/*
 * Drives the promoter activity screen through the whole app, as a user would: by taps on keys,
 * typing, scans and restarts. Each test starts an app of its own, then checks the texts on screen,
 * the message that is open, or the rows that the test company has received. The helpers follow the
 * order of a talk: open an activity, enter a visitor, prove the number, save. Uploaded rows can be
 * looked at only after a synchronisation or an upload has run.
 */
import { expect, test } from 'vitest';
import { tableOf } from '../../../sandbox/data.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { PromoterActivity } from '../../data/tables/promoterActivity.ts';
import type { PromoterActivityController } from './PromoterActivityController.ts';

const GUM = 'Mint, not smoke';
const KITS = 'Trial kits';

/**
 * Goes the way through a customer visit, and ends where the first visitor can be entered. The
 * activity is tapped by its name, as its key alone would not tell which one.
 */
async function atActivity(name = GUM): Promise<TestApp> {
  const t = await startTestApp({ user: 'maya' });
  await t.visitCustomer();
  await t.open('merch-promoteractivity');
  await t.tap('activity', name);
  return t;
}

/**
 * One tap after the other, because a key may appear only through the tap before it.
 */
async function tapAll(t: TestApp, ...keys: string[]): Promise<void> {
  for (const key of keys) await t.tap(key);
}

/** Somebody who changes to our gum, but for the code. */
async function meet(t: TestApp, mobile: string, name = 'Ali'): Promise<void> {
  await t.tap('state_2');
  await t.type('VisitorMobile', mobile);
  await t.type('VisitorName', name);
  await tapAll(t, 'NationalityID_2', 'AgeRangeID_1', 'other_4', 'own_1', 'gift_7');
}

/**
 * The test company accepts 1234 as the code. The first test shows that it refuses 9999.
 */
async function prove(t: TestApp): Promise<void> {
  await t.tap('sendCode');
  await t.type('verificationField', '1234');
}

/**
 * Submitting only opens a question, and `yes` answers it. Where a test expects a refusal it taps
 * `submit` alone.
 */
const save = (t: TestApp) => tapAll(t, 'submit', 'yes');
const uploaded = (t: TestApp) => t.company.uploaded('bfruPromoterActivitySurvey');

test('a visitor proves his number, is saved, and the next one is there at once', async () => {
  const t = await atActivity();
  await meet(t, '0501234567');
  // Everything but the code is entered, so this message can only come from the number that is not
  // yet proved.
  await t.tap('submit');
  expect(t.message()).toBe('PleaseValidateMobileNumber');
  await t.tap('ok');
  await t.tap('sendCode');
  // A refused code leaves the field open, and the right one is typed without sending another.
  await t.type('verificationField', '9999');
  expect(t.shown()).toContain('This is not the right code');
  await t.type('verificationField', '1234');
  await save(t);
  // The count has risen and the first question is back, without opening the activity again.
  expect(t.shown()).toMatch(/How did the talk go\? Loyal 0 Changes 1 .* Visitors today 1/);

  // Who has no mouse goes on from there.
  const focused = () => document.activeElement?.getAttribute('key');
  expect(focused()).toBe('PromoterActivityStateID');
  await t.tap('state_4');
  expect(focused()).toBe('state_4');
  await tapAll(t, 'ReasonUseACID_42', 'PromoterActivityVisitorTypeID_2');
  await save(t);
  await t.run(() => t.app.sync.fullSync());
  // The second visitor gave neither number nor name, so these arrive as null and not as those of
  // the visitor before. The 42 and the 2 are the ends of the keys tapped above.
  expect(await uploaded(t)).toMatchObject([
    { VisitorMobile: '0501234567', VisitorName: 'Ali', VerificationStatus: 1, NationalityID: 2 },
    {
      VisitorMobile: null,
      VisitorName: null,
      GenderID: null,
      ReasonUseACID: 42,
      PromoterActivityVisitorTypeID: 2,
    },
  ]);
  // All three belong to the first visitor: `other_4`, `own_1` and `gift_7`. The second one chose
  // no products.
  expect((await t.company.uploaded('bfruPromoterActivitySurveyItem')).length).toBe(3);
  // They are counted after a download as well.
  await t.open('merch-promoteractivity');
  expect(t.shown()).toContain('Visitors today 2');
});

test('whoever has taken part often enough does so no more, whether the company or this device knows it', async () => {
  const t = await atActivity();
  await meet(t, '0501');
  await prove(t);
  await save(t);
  await t.run(() => t.app.sync.fullUpload());
  await meet(t, '0501', '');
  await t.tap('sendCode');
  // The name known for this number is kept back until the code proves that the number is the
  // visitor's. Only then does it fill the field that was left empty.
  expect(t.shown()).not.toContain('Ali');
  await t.type('verificationField', '1234');
  expect((t.keyed.find((one) => one.getAttribute('key') === 'VisitorName') as HTMLInputElement).value).toBe(
    'Ali',
  );
  await save(t);
  await meet(t, '0501');
  // One survey of this number was uploaded and one still waits on the device. `NumberCode` adds
  // both, 1 + 1 = 2, and that is too often for a third.
  await t.tap('sendCode');
  // She is told before she hands out anything.
  expect(t.shown()).toContain('This number has taken part often enough');
  await t.tap('submit');
  expect(t.message()).toBe('VisitorMobileHasExecutedManyTimes');
});

test('how often a number has taken part is counted for each activity, also where no code is sent', async () => {
  const t = await atActivity();
  // This state needs no code. The helper ends with `submit`, so that the caller can either confirm
  // or look for the refusal.
  const stay = async () => {
    await t.tap('state_3');
    await t.type('VisitorMobile', '0501');
    await t.type('VisitorName', 'Ali');
    await tapAll(t, 'NationalityID_1', 'AgeRangeID_1', 'other_11', 'ReasonUseACID_31', 'submit');
  };
  // Two surveys use up what the number may do in the first activity. If they counted for the other
  // one too, the first `stay` there would already be refused.
  for (const _ of [1, 2]) {
    await meet(t, '0501');
    await prove(t);
    await save(t);
  }
  await t.tap('backButton');
  await t.tap('activity', KITS);
  for (const _ of [1, 2]) {
    await stay();
    await t.tap('yes');
    await t.run(() => t.app.sync.fullUpload());
  }
  await stay();
  expect(t.message()).toBe('VisitorMobileHasExecutedManyTimes');
});

test('the next visitor is asked what the company wants by now, and nobody is counted for another activity', async () => {
  const t = await atActivity();
  t.company.change((data) => {
    // The activity no longer demands a gift. The second tap on `gift_7` takes away the one that
    // `meet` has chosen, and submitting must still get as far as the final question.
    tableOf<PromoterActivity>(data, 'bfrdPromoterActivity')[0]!.GiveawayMandatoryModeID = null;
  });
  await t.run(() => t.app.sync.fullSync());
  await meet(t, '0501');
  await t.tap('gift_7');
  await prove(t);
  await t.tap('submit');
  expect(t.message()).toBe('submitSurvey');
  await t.tap('no');

  // The activity disappears while a visitor is half entered. After the restart the remaining
  // activity is open, and its counts start at 0.
  t.company.change((data) => tableOf(data, 'bfrdPromoterActivity').shift());
  await t.run(() => t.app.sync.fullSync());
  await t.restart();
  await t.signIn('maya');
  expect(t.shown()).toMatch(/Trial kits .* Loyal 0/);
});

test('a search without a finding says so, not that there are no promotions', async () => {
  const t = await atActivity();
  await tapAll(t, 'backButton', 'titlebarSearch');
  await t.type('searchField', 'zzz');
  expect(t.shown()).toContain('Nothing found');
  // Capitals make no difference: TRIAL finds "Trial kits".
  await t.type('searchField', 'TRIAL');
  await t.tap('activity', KITS);
  expect(t.shown()).toContain('How did the talk go?');
});

test('taps in haste save a visitor once', async () => {
  const t = await atActivity();
  await tapAll(t, 'state_4', 'ReasonUseACID_41');
  const screen = t.app.core.getViewController('merch-promoteractivity') as PromoterActivityController;
  // The controller is called directly, since taps wait for one another. Both calls start before
  // the question is answered, and a single `yes` must save a single visitor.
  await t.run(() => Promise.all([screen.onConfirmSurvey(), screen.onConfirmSurvey()]));
  await t.tap('yes');
  expect(t.shown()).toContain('Visitors today 1');
});

test('a code that is answered late counts for nobody else', async () => {
  const t = await atActivity();
  await meet(t, '0501');
  // The answer takes 20 seconds, and meanwhile another visitor with another number is entered.
  // After 60 seconds it has long arrived, but its request is not the current one, so no field for
  // a code may appear.
  t.company.fail('OtpRequest', 'delay:20000');
  await t.tap('sendCode');
  await tapAll(t, 'state_1', 'yes');
  await t.type('VisitorMobile', '0502');
  await t.wait(60_000);
  expect(t.keyed.map((one) => one.getAttribute('key'))).not.toContain('verificationField');
});

test('a killed app loses nothing: the code holds as long as it did', async () => {
  const t = await atActivity();
  await meet(t, '0501');
  t.company.fail('OtpRequest', 'delay:20000');
  await t.tap('sendCode');
  expect(t.shown()).toContain('Sending');
  // The app ends before the company has answered. No time of sending is stored then, so the code
  // has to be asked for again.
  await t.restart();
  await t.signIn('maya');
  await t.tap('sendCode');
  await t.wait(30_000);
  await t.restart();
  await t.signIn('maya');
  // The time left is reckoned from the stored moment of sending, so a restart does not give the
  // code a fresh term.
  expect(t.shown()).toMatch(/What does the code say\? 01:[0-2]/);
  await t.type('verificationField', '1234');
  // The proof is stored with the visitor, so saving after another restart asks for no new code.
  await t.restart();
  await t.signIn('maya');
  await save(t);
  await t.restart();
  await t.signIn('maya');
  expect(t.shown()).toMatch(/Loyal 0 Changes 1/);

  // Somebody else may stand there now: what was entered is asked about before it goes.
  await tapAll(t, 'state_4', 'ReasonUseACID_41', 'state_4');
  expect(t.message()).toBe('changeVisitorState');
  await tapAll(t, 'no', 'backButton');
  expect(t.message()).toBe('cancelOrder');
});

test('products have quantities and serials, which a dialog that is left does not change', async () => {
  const t = await atActivity(KITS);
  await tapAll(t, 'state_1', 'own_9');
  await t.scan('S1');
  // The same serial is refused the second time, and the upload at the end holds S1 only once.
  await t.scan('S1');
  expect(t.message()).toBe('ItemBatchExists');
  await tapAll(t, 'ok', 'addSerial');
  expect(t.message()).toBe('ExceedSerial');
  await t.tap('ok');
  await t.scan('S2');
  await t.tap('ok');
  await t.tap('addOurItem');
  // Five more go beyond the highest quantity. Confirming is refused, and `cancel` brings back what
  // stood there before the dialog.
  for (let more = 0; more < 5; more++) await t.tap('add', 'month');
  await t.tap('ok');
  expect(t.message()).toBe('QtyExceedMaxQty');
  await tapAll(t, 'ok', 'cancel');
  expect(t.shown()).toContain('Trial kit for a month 2');

  await t.type('VisitorMobile', '0501');
  await t.type('VisitorName', 'Ali');
  await tapAll(t, 'NationalityID_1', 'AgeRangeID_1', 'submit');
  expect(t.message()).toBe('mustTackePicture');
  await tapAll(t, 'ok', 'capture');
  await t.takePicture();
  await t.tap('submit');
  // The checks come one at a time: first the missing picture, then two serials for too small a
  // quantity. One more piece makes room for both, and the survey can be saved.
  expect(t.message()).toBe('SerialExceedItemQty');
  await tapAll(t, 'ok', 'addOurItem');
  await t.tap('add', 'month');
  await t.tap('ok');
  await save(t);
  await t.run(() => t.app.sync.fullUpload());
  expect(
    (await t.company.uploaded('bfruPromoterActivitySurveySerial')).map(({ ItemBatch }) => ItemBatch),
  ).toEqual(['S1', 'S2']);
  expect(await t.company.uploaded('bfruPromoterActivitySurveyPicture')).toHaveLength(1);
});
