/*
 * Changes tasks through saveDocument on test devices, syncs them with a sandbox company, and
 * compares the local tasks, or the exception behind one, with what should remain. The steps build
 * on one another: a change copies the rest of its row from the local task, so what a sync has
 * brought by then decides what the next change sends.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { ChangedUserTask } from '../../data/tables/exceptions.ts';
import { changeUserTasks, completeUserTask, ignoreUserTask } from './userTasks.ts';

const [FIRST, SECOND] = [8006, 8007];

test('each change of a task reaches the company, also the next one after its upload, and undoes none of hers', async () => {
  const t = await startTestApp({ user: 'huda' });
  const plan = (TaskScheduleDate: string) =>
    t.run(() =>
      t.app.tolka.saveDocument(async (tx, save) => {
        await changeUserTasks(tx, save, [FIRST, SECOND], { TaskScheduleDate });
        return true;
      }),
    );
  const known = () =>
    t.rows(`SELECT UserTaskID AS id, TaskStatusID AS state, TaskScheduleDate AS day FROM bfrdUserTask
      WHERE UserTaskID IN (${FIRST}, ${SECOND})`);

  await plan('20260303080000000');
  await t.run(() =>
    t.app.tolka.saveDocument(async (tx, save) => {
      // Only an open task can be completed, and planning has left this one at state 1. No date is
      // passed, so the planned day is copied along from the local row.
      await completeUserTask(tx, save, FIRST);
      return true;
    }),
  );
  await t.run(() => t.app.sync.fullSync({ syncDownloadGuid: 'first' }));
  expect(await known()).toEqual([
    { id: FIRST, state: 2, day: '20260303080000000' },
    { id: SECOND, state: 1, day: '20260303080000000' },
  ]);

  // The company wants it done again.
  t.company.change((data) => {
    for (const task of data.get('bfrdUserTask') as ChangedUserTask[]) task.TaskStatusID = 1;
  });
  // This has to come before the next plan: otherwise the local row would still say 2 for the first
  // task, and the new date would go up together with that old state.
  await t.run(() => t.app.sync.fullSync({ syncDownloadGuid: 'second' }));
  await plan('20260304080000000');
  await t.run(() => t.app.sync.fullSync({ syncDownloadGuid: 'third' }));
  expect(await known()).toEqual([
    { id: FIRST, state: 1, day: '20260304080000000' },
    { id: SECOND, state: 1, day: '20260304080000000' },
  ]);
});

test('who plans his task opens no exception again that a colleague has settled', async () => {
  const t = await startTestApp({ user: 'huda' });
  const behind = `ExceptionResultID = (SELECT RefExceptionResultID FROM bfrdUserTask WHERE UserTaskID = ${FIRST})`;
  await t.rows(`UPDATE bfrdExceptionTrackingResult SET ExceptionStatusID = 5 WHERE ${behind}`);
  await t.run(() =>
    t.app.tolka.saveDocument(async (tx, save) => {
      await changeUserTasks(tx, save, [FIRST], { TaskScheduleDate: '20260303080000000' });
      return true;
    }),
  );
  // The planned task is still open, state 1, and putChangedTasks passes on only states other than
  // open, so 5 is not overwritten with 1.
  expect(
    await t.rows(`SELECT ExceptionStatusID AS state FROM bfrdExceptionTrackingResult WHERE ${behind}`),
  ).toEqual([{ state: 5 }]);
});

test('what was settled on one device stays so, whatever the other one does before it hears of it, or after', async () => {
  const company = createCompany();
  const devices = [];
  for (const identifier of ['first', 'second'])
    devices.push(await startTestApp({ user: 'huda', company, device: { identifier } }));
  const [one, other] = devices as [TestApp, TestApp];
  const save = (t: TestApp, write: (...to: Parameters<typeof completeUserTask>) => Promise<void>) =>
    t.run(() =>
      t.app.tolka.saveDocument(async (tx, save) => {
        await write(tx, save, FIRST);
        return true;
      }),
    );
  const sync = (t: TestApp, syncDownloadGuid: string) =>
    t.run(() => t.app.sync.fullSync({ syncDownloadGuid }));
  const known = (t: TestApp) =>
    t.rows(
      `SELECT TaskStatusID AS state, TaskScheduleDate AS day FROM bfrdUserTask WHERE UserTaskID = ${FIRST}`,
    );

  await save(one, completeUserTask);
  await sync(one, 'first');
  const day = '20260304080000000';
  // This device has not synced since the completion, so its change carries state 1 beside the new
  // day. The company must take the day and keep 2.
  await save(other, (tx, save, id) => changeUserTasks(tx, save, [id], { TaskScheduleDate: day }));
  await sync(other, 'second');
  expect(await known(other)).toEqual([{ state: 2, day }]);
  // Changes nothing: the sync has brought state 2, and endUserTask writes only while the local
  // task is open.
  await save(other, ignoreUserTask);
  await sync(one, 'third');
  expect([await known(one), await known(other)]).toEqual([[{ state: 2, day }], [{ state: 2, day }]]);
});
