/*
 * Runs the whole app against a simulated company and checks what the user reads after each tap.
 * The first group drives the synchronisation screen through success, refusal, failure, stopping
 * and a changed counter customer. The second lets a scheduled upload fall due by moving the clock
 * and lastScheduleDate, then checks when it runs and what each violation mode allows. The order
 * inside a test matters: a refusal, a failure or a lost network has to be set before the step that
 * meets it.
 */
import { describe, expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { rows } from '../../../sandbox/data.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { saveReceipt } from '../../core/product/testRules.ts';
import { bfrdSynchSchedule, Scope } from '../../data/tables/sync.ts';

/**
 * Saves one receipt as a document, which then waits for the company until a synchronisation sends
 * it.
 */
const receipt = (t: TestApp) =>
  t.run(() =>
    t.app.tolka.saveDocument(async (_, save) => {
      await saveReceipt(save);
      return true;
    }),
  );

describe('the synchronisation screen', () => {
  test('says in one sentence where both sides stand, and what comes next', async () => {
    const t = await startTestApp({ user: 'sami' });
    await t.tap('core-synchronization');
    expect(t.shown()).toMatch(
      /^Your company has all your documents, and your data are from 8:00 AM\. There is nothing/,
    );
    await t.tap('cancel');

    await receipt(t);
    await receipt(t);
    // The refusal shows only once the receipt has been sent, so the screen still counts 2 waiting
    // documents before the synchronisation and 1 refused after it.
    t.company.refuse('REC00018', 'Customer is closed');
    await t.tap('core-synchronization');
    expect(t.shown()).toContain('Your company is waiting for 2 of your documents');
    await t.tap('sync');
    expect(t.shown()).toContain('Refused by the company: 1 What it refused is safe');
    await t.tap('yes');
    expect(t.shown()).toContain('Customer is closed');
    await t.tap('backButton');

    // Without a reason the refusal is lifted, and the same receipt gets through with the next run.
    t.company.refuse('REC00018');
    await t.tap('core-synchronization');
    await t.tap('sync');
    expect(t.message()).toBe('finishSync');
    expect(await t.company.uploaded('WholeUserLog')).toHaveLength(2);
  });

  test('does not take what was refused for what waits', async () => {
    const t = await startTestApp({ user: 'sami' });
    t.company.refuse('Wrong', 'InvalidData');
    await t.run(() =>
      t.app.data.transaction((tx) => tx.insertData({ bfruConfig: [{ ConfigCode: 'Wrong' }] })),
    );
    // The upload runs before the receipt exists, so the refused record and the waiting receipt are
    // two different things. If the refused one also counted as waiting, the sentence would say 2
    // instead of 1.
    await t.run(() => t.app.sync.fullUpload());
    await receipt(t);
    await t.tap('core-synchronization');
    expect(t.shown()).toContain('refused 1 of your documents and is still waiting for 1');
  });

  test('stays open after a failure, which it explains, and goes on where it ended', async () => {
    const t = await startTestApp({ user: 'sami' });
    await receipt(t);
    // This cut comes after the upload: the receipt has arrived, and the state that is read again
    // after the failure says so.
    t.company.fail('GetSyncStream', 'cut');
    await t.tap('core-synchronization');
    await t.tap('sync');
    expect(t.message()).toBe('InvalidConnection');
    await t.tap('ok');
    expect(t.shown()).toContain('Your company has all your documents');
    t.company.fail('SyncDownload', 'refuse:storageFull');
    await t.tap('sync');
    expect(t.shown()).toMatch(
      /^The synchronisation did not finish This device is full\. What was saved before is safe\./,
    );
    await t.tap('ok');
    // The finally block of fullSync has to switch this back on after a failure too, not just after
    // a success.
    expect(t.app.core.ticks.refreshInteval).toBe(true);
    await t.tap('sync');
    expect(t.message()).toBe('finishSync');
  });

  test('answers at once when it is stopped, and ends after the step at hand without a word', async () => {
    const t = await startTestApp({ user: 'sami' });
    // The delay keeps the download open long enough to stop it. The screen says that it is
    // stopping until the 4000 ms are over, then shows the standing again with no message in front.
    t.company.fail('SyncDownload', 'delay:4000');
    await t.tap('core-synchronization');
    await t.tap('sync');
    expect(t.shown()).toContain('Getting your data');
    await t.tap('abort');
    expect(t.shown()).toMatch(/Stopping$/);
    await t.wait(4000);
    expect(t.shown()).toMatch(/^Your company has all your documents/);
  });

  test('a cashier whose counter customer has changed signs in again', async () => {
    const t = await startTestApp({ role: 'cashier' });
    const signIn = async () => {
      await t.tap('userName');
      await t.pick('Carla');
      await t.type('password', '5555');
      await t.tap('login');
    };
    await signIn();
    // The customer changes after the sign-in, so fullSync still reads the former one as visited
    // and finds 101 only when the run has ended.
    t.company.setSetting('POSCustomerID', 101);
    await t.run(() => t.app.core.addPanelModal('core-synchronization'));
    await t.tap('sync');
    // Closes the notice of success. tellEnd waits for that, and only then does
    // followCounterCustomer ask its question.
    await t.tap('ok');
    expect(t.message()).toBe('posCustomerChanged');
    await t.tap('yes');
    expect(t.app.core.activePanel?.panelCode).toBe('core-login');
    await signIn();
    expect(t.app.core.getIntSetting('VisitCustomerID')).toBe(101);
  });
});

describe('the schedule of the company', () => {
  // Months count from 0, so this is 2 March 2026.
  const at = (hour: number) => new Date(2026, 2, 2, hour);

  /** The app closed in the morning after the upload of 8:00, and is opened again at 15:00. */
  async function openInTheAfternoon(SyncViolationModeID: number): Promise<TestApp> {
    const company = createCompany();
    const schedule = rows(
      bfrdSynchSchedule,
      [8, 14].map((hour) => ({
        ScheduleSynchID: hour,
        SynchScopeID: Scope.Upload,
        SynchTime: toTolkaString(at(hour)),
        SyncViolationModeID,
      })),
    );
    company.change((data) => void data.set(schedule.table.name, schedule.rows));
    const t = await startTestApp({ company });
    // The 8:00 run counts as done, so at 15:00 only the one of 14:00 is due.
    t.app.core.setSetting('lastScheduleDate', at(8));
    await t.wait();
    t.setClock(at(15));
    await t.restart();
    return t;
  }
  const next = (t: TestApp) => t.run(() => t.app.sync.dueRun());

  test('what was missed runs as soon as the salesman is at home, once', async () => {
    const t = await openInTheAfternoon(0);
    await t.signIn('sami');
    expect(t.message()).toBe('finishUpload');
    await t.tap('ok');
    // Two of the checks that come every minute pass here. No second message means that the first
    // success has moved lastScheduleDate.
    await t.wait(120_000);
    expect(t.message()).toBeUndefined();
    expect(await t.company.uploaded('bfruHHUserLog')).not.toEqual([]);
  });

  test('one that fails is tried again or skipped, which a supervisor may have to allow', async () => {
    // Mode 1 lets the salesman skip only with an approval.
    const t = await openInTheAfternoon(1);
    t.isOnline = false;
    await t.signIn('sami');
    expect(t.shown()).toMatch(
      /it did not work The company .* This device has no network.* Skip it Try again$/,
    );
    // Trying again without a network fails once more and brings the same question back, where
    // button1 then asks for the approval.
    await t.tap('button2');
    await t.tap('button1');
    await t.tap('cancel'); // nobody allows it
    expect(t.shown()).toContain('Skip it');
    await t.tap('button1');
    await t.approve('SYNCVIOLATION');
    expect(t.app.core.getActiveModal()).toBeUndefined();
    // Skipping stores the present time as lastScheduleDate, so nothing is due any more. The
    // approval is saved in the same transaction, which leaves one row.
    expect((await next(t)).answer).toBeUndefined();
    expect(await t.rows('SELECT Id FROM bfruACReason')).toHaveLength(1);
  });

  test('one that may not be skipped is there again after a restart, until it has run', async () => {
    const t = await openInTheAfternoon(2);
    t.isOnline = false;
    await t.signIn('sami');
    // The character before the last button must not be a t, which rules out the text "Skip it" in
    // front of it.
    expect(t.shown()).toMatch(/[^t] Try again$/);
    // The question is left unanswered. Since lastScheduleDate has not moved, the run is due again
    // after the restart.
    await t.restart();
    await t.signIn('sami');
    expect(t.shown()).toMatch(/Try again$/);
    t.isOnline = true;
    await t.tap('button2');
    expect(t.message()).toBe('finishUpload');
  });

  test('it waits while the salesman is busy elsewhere', async () => {
    const t = await openInTheAfternoon(0);
    // Takes the 14:00 run out of the way, so that signing in starts nothing.
    t.app.core.setSetting('lastScheduleDate', at(15));
    await t.signIn('sami');
    await t.open('tolka-customerlist');
    // At 8:30 on the next day the 8:00 run is due, but the checks of the next two minutes find the
    // salesman in the customer list and leave it. Going back starts it without waiting for another
    // minute.
    t.setClock(new Date(2026, 2, 3, 8, 30));
    await t.wait(120_000);
    expect(t.app.core.getActiveModal()).toBeUndefined();
    await t.tap('backButton');
    expect(t.message()).toBe('finishUpload');
  });
});
