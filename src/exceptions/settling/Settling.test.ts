/*
 * Plays the settling of exceptions through the whole app: a test signs in as a salesman or
 * merchandiser, taps through group, exception, action, reason and confirmation, then looks at the
 * local tables, the screen and what the company has received. Work is uploaded when the user
 * leaves the screen, so a test taps backButton before it asks for uploads. Where two phones are
 * involved they share one company and exchange their work only through it.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { ExceptionReason } from '../../data/tables/exceptionActions.ts';
import { type ExceptionResult, TaskStatus } from '../../data/tables/exceptions.ts';
import type { MerchandisingExceptionController } from './MerchandisingExceptionController.ts';
import { type ExceptionAction, settleException } from './settleException.ts';

const SCREEN = 'exceptionmanagement-merchandisingexception';
const RETURNS = 'Many returns from a customer';

/** Opens the first exception of this kind. */
async function openException(t: TestApp, name: string): Promise<void> {
  // Needs the list of groups in sight. The same text finds the group first and then the exception
  // in it.
  await t.tap('group', name);
  await t.tap('exception', name);
}

/**
 * Joins the task to its tracking result on the id and also on an equal state, so a row comes back
 * only where both tables agree. The dates are reduced to 1 or 0, as their values change from run
 * to run.
 */
const stateOf = (t: TestApp, id: number) =>
  t.rows(`SELECT TaskStatusID AS state, TaskNote AS note, r.HHUserID AS merchandiser, r.ToHHUserID AS salesman,
      TaskCompletedDate IS NOT NULL AS isCompleted, TaskCancelledDate IS NOT NULL AS isCancelled
    FROM bfrdUserTask t JOIN bfrdExceptionTrackingResult r ON ExceptionResultID = RefExceptionResultID AND ExceptionStatusID = TaskStatusID
    WHERE ExceptionResultID = ${id}`);

test('a salesman settles an exception with a reason, a note and a picture, and finds that again after the next download', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open(SCREEN);
  await openException(t, RETURNS);
  expect(t.shown()).toContain('Maya Karam I need more details');
  // No action is chosen yet, and that is checked before the reason.
  await t.tap('confirm');
  expect(t.message()).toBe('selectAction');
  await t.tap('ok');
  await t.tap('Resolve');
  // Picked without another tap, because choosing an action opens its list of reasons at once.
  await t.pick('Goods exchanged');
  await t.type('addNote', 'Fresh ones come on Thursday');
  await t.tap('takePicture');
  await t.takePicture();

  // Each action has its own reasons.
  await t.tap('Close');
  // In small letters this shuts the list of reasons and leaves Close chosen without one.
  await t.tap('close');
  await t.tap('confirm');
  expect(t.message()).toBe('selectActionReason');
  await t.tap('ok');
  await t.tap('Resolve');
  // The reason has to be picked again, since each change of action clears it. Note and picture are
  // carried over, as the checks below show.
  await t.pick('Goods exchanged');
  await t.tap('confirm');
  await t.tap('yes');

  const settled = {
    state: 2,
    note: 'Fresh ones come on Thursday',
    salesman: 1,
    isCompleted: 1,
    isCancelled: 0,
  };
  // An array in toMatchObject must match in length too, so this also proves that there is just one
  // task.
  expect(await stateOf(t, 5001)).toMatchObject([settled]);
  // Nothing is left at this customer.
  expect(t.shown()).toContain('By colleague New 2');
  // The work is stored on the device but has not gone out yet.
  expect(await t.app.sync.waitingWork()).toMatchObject({ documents: 1 });

  // It goes out as soon as he leaves.
  await t.tap('backButton');
  // The row holds nothing but PictureID, so it can be spread into what both uploads are expected
  // to contain.
  const [picture] = await t.rows('SELECT PictureID FROM bfruPicturesData');
  const shown = { ...picture, ExceptionResultID: 5001, ExceptionStatusID: 2 };
  expect(await t.company.uploaded('bfruExceptionTrackingResultPictures')).toMatchObject([shown]);
  expect(await t.company.uploaded('bfruPicturesData')).toMatchObject([{ ...picture, PictureActionID: 10 }]);
  expect(t.app.core.images.waiting).toEqual([]);
  expect(await stateOf(t, 5001)).toMatchObject([settled]);
  await t.open(SCREEN);
  // The list begins with the open exceptions, and this one is no longer among them.
  await t.tap('status_2');
  await openException(t, RETURNS);
  await t.tap('isExpand');
  // His own action stands before the older one of Maya Karam.
  expect(t.shown()).toMatch(/Sami Haddad Goods exchanged Fresh ones come on Thursday Resolved .* Maya Karam/);
});

test('what is entered outlives a killed app; when it is given up the company gets no picture of it', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open(SCREEN);
  await openException(t, RETURNS);
  await t.tap('Ignore');
  await t.pick('Agreed so before');
  await t.type('addNote', 'As every spring');
  await t.tap('takePicture');
  await t.takePicture();
  // The settings are saved before the restart, and the reason and picture must be back after
  // signing in.
  await t.run(() => t.app.data.saveSettings());
  await t.restart();
  await t.signIn('sami');
  expect(t.shown()).toMatch(/Agreed so before .* Picture/);
  const [picture] = t.app.core.images.waiting;
  // An upload in the middle of the form must leave its picture waiting, since nothing has been
  // confirmed.
  await t.run(() => t.app.sync.fullUpload({ uploadImage: 1 }));
  expect(t.app.core.images.waiting).toEqual([picture]);

  await t.tap('backButton');
  expect(t.message()).toBe('cancelInvoice');
  // The answer no keeps him in the form, and the cancel button then asks again.
  await t.tap('no');
  await t.tap('cancel');
  await t.tap('yes');
  expect(t.shown()).toContain(RETURNS);
  await t.tap('backButton');
  // The first step back leaves the customer's exceptions, the second the screen itself.
  await t.tap('backButton');
  expect(t.app.core.images.waiting).toEqual([]);
  expect(await t.company.uploaded('bfruExceptionTrackingResultReason')).toEqual([]);
  // The exception is still in its first state, as nothing was settled.
  expect(await stateOf(t, 5001)).toMatchObject([{ state: 1 }]);
});

// The third column is the row of filters with its counts: of three exceptions one has moved to its
// new state and two are still new.
test.each([
  ['Resolve', 'Goods exchanged', 'New 2 Resolved 1 All 3'],
  ['SendToInitiator', 'Not my customer', 'New 2 Sent back 1 All 3'],
])(
  'an app that is killed right after the save does not ask for the same again: %s',
  async (key, reason, left) => {
    const t = await startTestApp({ user: 'sami' });
    await t.open(SCREEN);
    await openException(t, RETURNS);
    // Another action is chosen first, so that what is saved in the end differs from what the form
    // held at the beginning.
    await t.tap('Ignore');
    await t.pick('Agreed so before');
    await t.tap('takePicture');
    await t.takePicture();
    await t.tap(key);
    await t.pick(reason);
    const { editor } = t.app.core.activePanel as MerchandisingExceptionController;
    // Called directly to stop where the kill happens: the save is done, but the steps that follow
    // it in the controller, dropping the pictures and closing the form, are not. After the restart
    // the kept form must be recognised as settled and let go.
    await t.run(() => settleException(t.app, editor.form!.values as ExceptionAction));
    await t.restart();
    await t.signIn('sami');
    expect(t.shown()).toContain(left);
  },
);

test('who acts takes the place of his side, also when he changes his mind', async () => {
  const t = await startTestApp({ user: 'maya', role: 'merchandiser', hhType: 'KyMerchandising' });
  await t.open(SCREEN);
  // Expects the group to be open already, unlike the helper of the same name in the next test.
  const settle = async (action: string, reason: string) => {
    await t.tap('exception', 'Many returns of an item');
    await t.tap(action);
    await t.pick(reason);
    await t.tap('confirm');
    await t.tap('yes');
  };
  // Divides the list by colleague, so the group is named after the salesman and not after a shop.
  await t.tap('viewType_2');
  await t.tap('group', 'Sami Haddad');
  await settle('SendToInitiator', 'Not my customer');
  // Sent back is neither completed nor cancelled. The merchandiser on the result is now the one
  // who acted, while the salesman stays.
  expect(await stateOf(t, 5004)).toMatchObject([
    { state: 4, merchandiser: 2, salesman: 1, isCompleted: 0, isCancelled: 0 },
  ]);
  // What was sent back no longer passes the filter for new ones, so it has to be looked for under
  // its own state.
  await t.tap('status_4');
  await settle('Close', 'Noticed twice');
  // Whoever looks for what is done does not mind how.
  await t.tap('status_2');
  expect(t.shown()).toContain('Sami Haddad 1 Many returns of an item');
  await t.tap('backButton');
  // He acted twice before leaving, yet the company gets one task, with the last state and no note.
  expect(await t.company.uploaded('bfruUserTask', 'merchandiser')).toMatchObject([
    { TaskStatusID: 5, TaskNote: null, TaskHHUserID: 2, TaskToHHUserID: 1 },
  ]);
  // The same holds for the reasons: only that of the second action goes out.
  expect(await t.company.uploaded('bfruExceptionTrackingResultReason', 'merchandiser')).toMatchObject([
    { ReasonUseACID: 9 },
  ]);
});

test('what a salesman sends back is new to the merchandiser of the shop, who reads why', async () => {
  const sami = await startTestApp({ user: 'sami' });
  const { company } = sami;
  const settle = async (t: TestApp, action: string, reason: string) => {
    await t.open(SCREEN);
    await t.tap('group', 'Old Palace Grocery');
    await t.tap('exception');
    // Read before he acts, so the caller can check what the other side had written.
    const read = t.shown();
    await t.tap(action);
    await t.pick(reason);
    await t.tap('confirm');
    await t.tap('yes');
    // Leaving uploads the work, and only then can the other phone download it.
    await t.tap('backButton');
    return read;
  };
  await settle(sami, 'SendToInitiator', 'Not my customer');
  const device = { identifier: 'phone of Maya' };
  // Gets the same company but a device of its own, so the two apps share no local tables.
  const maya = await startTestApp({
    user: 'maya',
    role: 'merchandiser',
    hhType: 'KyMerchandising',
    company,
    device,
  });
  // It goes to and fro as often as they like.
  await settle(maya, 'SendToInitiator', 'I need more details');
  await settle(sami, 'SendToInitiator', 'Not my customer');
  // What is checked is the text from before her action, where the salesman's last reason must
  // stand.
  expect(await settle(maya, 'Resolve', 'Settled with the customer')).toContain(
    'Sami Haddad Not my customer Sent back',
  );
  await sami.open(SCREEN);
  await sami.tap('status_2');
  await sami.tap('group', 'Old Palace Grocery');
  await sami.tap('exception');
  expect(sami.shown()).toContain('Maya Karam Settled with the customer Resolved');
});

test('what came to the company last holds on all phones, with its own reason', async () => {
  const first = await startTestApp({ user: 'sami' });
  const device = { identifier: 'second phone' };
  const second = await startTestApp({ user: 'sami', company: first.company, device });
  // The order matters: the second phone acts and uploads first, so the work of the first one
  // reaches the company last and has to win.
  for (const [t, action, reason] of [
    [second, 'Ignore', 'Agreed so before'],
    [first, 'Resolve', 'Goods exchanged'],
  ] as const) {
    // The first one has not heard of the other.
    t.isOnline = t === second;
    await t.open(SCREEN);
    await openException(t, RETURNS);
    await t.tap(action);
    await t.pick(reason);
    await t.tap('confirm');
    await t.tap('yes');
    // The network is back before he leaves, so that leaving can upload what was settled without
    // it.
    t.isOnline = true;
    await t.tap('backButton');
  }
  await second.open(SCREEN);
  await second.tap('status_2');
  await openException(second, RETURNS);
  // The heading is followed directly by the reason of the later upload, so the second phone does
  // not show its own first.
  expect(second.shown()).toContain('What was done before Sami Haddad Goods exchanged Resolved');
});

test('without a network it tells how old its exceptions are; in a visit it begins with those of the customer', async () => {
  const t = await startTestApp({ user: 'sami' });
  // During a visit the screen opens with the exceptions of customer 3, without the list of groups
  // before them.
  await t.visitCustomer(3);
  t.isOnline = false;
  await t.open(SCREEN);
  // Opening without a network is no error: the refresh is not even tried, and the age of the data
  // is shown instead.
  expect(t.message()).toBeUndefined();
  expect(t.shown()).toMatch(/Not refreshed What you see is from: .* Many returns from a customer/);
  // Whoever asks for a refresh himself is told that it failed.
  await t.tap('RefreshException');
  expect(t.message()).toBe('SyncExeption');
  await t.tap('ok');
  t.isOnline = true;
  // With this setting at 0 the refresh is refused for another reason, although the network is
  // back.
  t.app.core.setSetting('VisitCustomerIsCompleted', 0);
  await t.tap('RefreshException');
  expect(t.message()).toBe('OperationNotAllowedForNewCustomers');
  await t.tap('ok');
  // One step is enough to leave the screen, as no list of groups lies beneath.
  await t.tap('backButton');
  expect(t.shown()).toContain('Leave the customer');
});

test('what has changed while an exception is open is seen there, and a reason that is gone is chosen anew', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open(SCREEN);
  await openException(t, RETURNS);
  await t.tap('Resolve');
  await t.pick('Goods exchanged');
  // Changes two things at the company: the open exception is closed there, and the reason with id
  // 2, the one just picked, disappears.
  t.company.change((data) => {
    const [exception] = data.get('bfrdExceptionTrackingResult') as ExceptionResult[];
    exception!.ExceptionStatusID = TaskStatus.closed;
    data.set(
      'bfrdExceptionReason',
      (data.get('bfrdExceptionReason') as ExceptionReason[]).filter(
        ({ ReasonUseACID }) => ReasonUseACID !== 2,
      ),
    );
  });
  // The download makes the open screen read its exceptions and reasons again, while the form keeps
  // what was typed.
  await t.run(() => t.app.sync.startPartialDownload({ SynchBatchID: 2 }));
  expect(t.shown()).toContain('Many returns from a customer Closed');
  await t.tap('confirm');
  // The form still holds the old id, but it is looked up among the present reasons and not found.
  expect(t.message()).toBe('selectActionReason');
  await t.tap('ok');
  await t.tap('takeAction');
  // The list takes its rows from the present reasons each time, so the same form offers the new
  // choice.
  expect(t.shown()).not.toContain('Goods exchanged');
  await t.pick('Shelves filled up');
  await t.tap('confirm');
  // Reaching the question is enough; it is not answered, so nothing is settled.
  expect(t.message()).toBe('ConfirmMerchException');
});

test('whoever only looks what could be done is not held back', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open(SCREEN);
  await openException(t, RETURNS);
  // The action is written into the form's starting values as well, so an action alone does not
  // count as a change that leaving would lose.
  await t.tap('Resolve');
  await t.tap('close');
  await t.tap('backButton');
  expect(t.message()).toBeUndefined();
});

test('an exception that the company has withdrawn meanwhile is not settled', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.open(SCREEN);
  await openException(t, RETURNS);
  await t.tap('Resolve');
  await t.pick('Goods exchanged');
  // Deleted behind the screen's back: it still shows the exception from memory and lets him
  // confirm, so the save itself has to notice.
  await t.rows('DELETE FROM bfrdExceptionTrackingResult WHERE ExceptionResultID = 5001');
  await t.tap('confirm');
  await t.tap('yes');
  expect(t.message()).toBe('ExceptionIsGone');
  // The refusal must leave no task behind that would be uploaded later.
  expect(await t.rows('SELECT 1 FROM bfruUserTask')).toEqual([]);
});
