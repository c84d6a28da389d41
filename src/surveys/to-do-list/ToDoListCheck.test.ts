import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { addDays } from '../../base/dates.ts';
import { bfrdSupervisorSurveyToDoList, TaskState } from '../../data/tables/toDoTasks.ts';
import { newTask, saveTask } from './saveTask.ts';
import type { ToDoListCheckController } from './ToDoListCheckController.ts';

async function atTasks() {
  const t = await startTestApp({ user: 'huda' });
  await t.open('survey-todolistcheck');
  return t;
}

/**
 * Takes the way a user takes: the last tap answers the question that Save asks, and the list of
 * the day is shown again after it.
 */
async function add(t: TestApp, task: string): Promise<void> {
  await t.tap('Add');
  await t.type('ToDoTask', task);
  await t.tap('Save');
  await t.tap('yes');
}

/**
 * Reads the table from which the screen takes its list, so a row found here has also reached what
 * is shown. Deleted tasks are included, with isRemoved 1.
 */
const known = (t: TestApp, where: string) =>
  t.rows(`SELECT ToDoTaskID, ToDoTask, ToDoTaskIsCompleted AS state, ToDoTaskIsRemoved AS isRemoved
    FROM ${bfrdSupervisorSurveyToDoList.name} WHERE ${where} ORDER BY ToDoTaskID`);

test('a task is written down, done and undone, and reaches the company in its last state', async () => {
  const t = await atTasks();
  await t.tap('Add');
  // Empty text is refused before the question is asked, so one tap is enough to get the message.
  await t.tap('Save');
  expect(t.message()).toBe('EmptyToDoTask');
  await t.tap('ok');
  await t.type('ToDoTask', 'Ring the bakery');
  await t.tap('Save');
  await t.tap('no');
  expect(await known(t, "ToDoTask LIKE 'Ring%'")).toEqual([]);
  // The answer "no" has left the page open with its text, so nothing is typed again.
  await t.tap('Save');
  await t.tap('yes');
  await t.tap('task', 'Ring the bakery');
  await t.type('ToDoTask', 'Ring the baker');
  // Done saves the changed text along with the state, and asks nothing.
  await t.tap('Done');
  expect(t.shown()).toContain('Ring the baker');

  // What is done keeps its text and stays in the list; what came of it can still be noted.
  await t.tap('task', 'Ring the baker');
  expect(t.keyed.map((one) => one.getAttribute('key'))).not.toContain('ToDoTask');
  expect(t.keyed.map((one) => one.getAttribute('key'))).not.toContain('Delete');
  await t.type('taskNote', 'Nobody answers');
  await t.tap('Reject');

  const task = { ToDoTaskID: 7, ToDoTask: 'Ring the baker', state: TaskState.notDone, isRemoved: 0 };
  // The task was saved three times, as open, done and not done, but under one number, so one
  // document waits.
  expect(await t.app.sync.waitingWork()).toMatchObject({ documents: 1 });
  // A download that comes before the upload must not put an older state over the local one.
  await t.run(() => t.app.sync.download({ syncDownloadGuid: 'not uploaded' }));
  expect(await known(t, 'ToDoTaskID > 6')).toEqual([task]);
  await t.run(() => t.app.sync.fullSync({ syncDownloadGuid: 'uploaded' }));
  expect(await known(t, 'ToDoTaskID > 6')).toEqual([task]);
  expect(await t.company.uploaded('bfruSupervisorSurveyToDoList')).toMatchObject([
    { ToDoTaskID: 7, ToDoTaskNote: 'Nobody answers', ToDoTaskIsCompleted: TaskState.notDone, HHUserID: 3 },
  ]);
});

test('what was typed outlives a killed app, until it is saved or given up', async () => {
  const t = await atTasks();
  // Another day than today shows that the day comes back with the typed text: after the save the
  // list is still that of tomorrow.
  await t.tap('NextDate');
  await t.tap('Add');
  await t.type('ToDoTask', 'Ring the bakery');
  await t.restart();
  await t.signIn('huda');
  expect(t.shown()).toContain('New task');
  await t.tap('backButton');
  expect(t.message()).toBe('cancelInvoice');
  await t.tap('no');
  await t.tap('Save');
  await t.tap('yes');
  expect(t.shown()).toContain('tomorrow');
  await t.restart();
  await t.signIn('huda');
  // Nothing was left unsaved this time, so the screen has started with today.
  await t.tap('NextDate');
  expect(t.shown()).toContain('Ring the bakery');

  // In haste, the page may be closing.
  await t.tap('Add');
  // Either tap may fail once the page is gone, hence allSettled. What counts is that the late Save
  // does not complain about an empty task.
  await Promise.allSettled([t.tap('cancel'), t.tap('Save')]);
  expect(t.message()).toBeUndefined();
});

test('tasks of all days share their numbers, of which a deleted one keeps its own', async () => {
  const t = await atTasks();
  await t.tap('NextDate');
  await add(t, 'First');
  await t.tap('task', 'First');
  await t.tap('Delete');
  await t.tap('yes');
  expect(t.shown()).not.toContain('First');
  await t.tap('NextDate');
  await add(t, 'Second');
  // The second task is planned for another day, yet it gets 8: the numbers run over all days, and
  // the deleted 7 still counts.
  expect(await known(t, 'ToDoTaskID > 6')).toMatchObject([
    { ToDoTaskID: 7, isRemoved: 1 },
    { ToDoTaskID: 8, isRemoved: 0 },
  ]);
});

test('a new task is there once, also when the app dies right after the save', async () => {
  const t = await atTasks();
  const { editor } = t.app.core.activePanel as ToDoListCheckController;
  // Without closing, the app stops just after the save. What was typed must be dropped by the save
  // itself, or the restart would open the task again and a second Save would add it twice.
  editor.close = async () => {};
  await add(t, 'Call the bank');
  await t.restart();
  await t.signIn('huda');
  expect(t.app.core.activePanel!.page!.name).toBe('day');
  expect(await known(t, 'ToDoTaskID > 6')).toHaveLength(1);
});

test('an empty task is filled in by the next one of its day, unless it was deleted', async () => {
  const t = await atTasks();
  const now = t.app.core.getDate();
  const empty = newTask(now, now);
  // They get the numbers 7, 8 and 9: an empty one of today, a deleted one of today and an empty
  // one of tomorrow.
  for (const task of [empty, { ...empty, ToDoTaskIsRemoved: 1 } as const, newTask(addDays(now, 1), now)])
    await t.run(() => saveTask(t.app, task));
  // The tasks were saved past the controller, so it has to read them again before Add can find the
  // empty one.
  await t.run(() => t.app.core.onPanelChange('tasks', {}));
  await add(t, 'First');
  await add(t, 'Second');
  // The first fills in number 7. No empty task of today is left for the second, which gets 10.
  expect(await known(t, "ToDoTask <> '' AND ToDoTaskID > 6")).toMatchObject([
    { ToDoTaskID: 7, ToDoTask: 'First' },
    { ToDoTaskID: 10, ToDoTask: 'Second' },
  ]);
});

test('what an earlier owner of the device has left to be sent is neither shown nor replaced', async () => {
  const t = await atTasks();
  await add(t, 'Hers');
  // Turns the waiting row into one of another owner, as if the device had changed hands before the
  // upload.
  await t.rows('UPDATE bfruSupervisorSurveyToDoList SET _OwnerID = 101, HHUserID = 1');
  await t.run(() => t.app.sync.download({ syncDownloadGuid: 'of the next owner' }));
  expect(await known(t, 'ToDoTaskID > 6')).toEqual([]);
  await t.run(() =>
    saveTask(t.app, { ...newTask(new Date(), new Date()), ToDoTaskID: 7, ToDoTask: 'Of the next owner' }),
  );
  expect(await known(t, 'ToDoTaskID > 6')).toMatchObject([{ ToDoTask: 'Of the next owner' }]);
  await t.run(() => t.app.sync.fullUpload());
  // Both rows have the number 7, and still neither has taken the place of the other.
  expect(await t.company.uploaded('bfruSupervisorSurveyToDoList')).toHaveLength(2);
});

test('what lies behind is only read, also when a day ends while one of its tasks is open', async () => {
  const t = await atTasks();
  await t.tap('task', 'overdue');
  // Months count from 0, so this is just after midnight in March. The day on the screen is over
  // from now on, while the task is still open.
  t.setClock(new Date(2026, 2, 3, 0, 1));
  await t.tap('Done');
  expect(t.message()).toBe('CantDeleteEditedTasks');
  await t.tap('ok');
  await t.tap('backButton');
  expect(t.shown()).toContain('This day is over');
  // The list stays readable, but its boxes can no longer be tapped.
  await expect(t.tap('Checked', 'overdue')).rejects.toThrow('disabled');
  expect(await known(t, "ToDoTask LIKE '%overdue%'")).toMatchObject([{ state: TaskState.open }]);
});
