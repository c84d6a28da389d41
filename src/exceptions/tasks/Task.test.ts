/*
 * Drives the task list through a started test app, by tapping keys and reading what is shown, and
 * checks the database where the screen cannot tell. Most cases begin as the supervisor huda,
 * either in the company or on a journey, and go through planning a day, answering a survey,
 * changing customers and narrowing the list. They rest on the demo data: the row numbers, the
 * names and the counts on the chips all come from there, so a change of that data shows here
 * first.
 */
import { expect, test } from 'vitest';
import { dueWork } from '../../../sandbox/demo/visits.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { addDays, toTolkaString } from '../../base/dates.ts';

/** One is about the sixth customer of the route, three are about salesmen. */
const CUSTOMERS = 8002;
/**
 * Still new when a test begins: open, made today and without a planned day. That is why planning
 * or settling it lowers the count of New from 1 to 0.
 */
const OMARS = 8007;

/**
 * The settings are merged in before the panel opens. Without a FilterID the list begins with New,
 * since that chip counts 1 here.
 */
async function atTasks(settings = {}): Promise<TestApp> {
  const t = await startTestApp({ user: 'huda', role: 'supervisor', hhType: 'KySupervisor', settings });
  await t.open('taskmanagement-task');
  return t;
}

/**
 * Cuts the row of chips out of all the shown text, from New to the number behind All. Where no
 * chips are drawn the match is null and the test fails at once.
 */
const chips = (t: TestApp) => /New .* All \d+/.exec(t.shown())![0];
/**
 * Writes behind the back of the screen, then reports a change so that the panel reads its tasks
 * again. Without the second step the chips would still count the old rows.
 */
const change = async (t: TestApp, set: string, id: number) => {
  await t.rows(`UPDATE bfrdUserTask SET ${set} WHERE UserTaskID = ${id}`);
  await t.run(() => t.app.core.onPanelChange('test', {}));
};

// A task may be under several chips, so the numbers need not add up to All.
test('a task is new on its first day, then waits for the day that it was planned for, and is due by the minute', async () => {
  const t = await atTasks();
  expect(chips(t)).toBe('New 1 Today 1 Due 1 Resolved 1 All 6');
  const now = t.app.core.getDate();
  await change(t, `TaskScheduleDate = '${toTolkaString(now)}'`, OMARS);
  expect(chips(t)).toBe('New 0 Today 2 Due 1 Resolved 1 All 6');
  // The end is a minute ahead, so nothing more is due yet. At exactly that minute it is, because
  // the end itself counts as due. A redraw is enough then: the counts are worked out from the
  // clock, not from a new reading.
  await change(t, `TaskToDate = '${toTolkaString(new Date(now.getTime() + 60_000))}'`, OMARS);
  expect(chips(t)).toContain('Due 1');
  t.setClock(new Date(now.getTime() + 60_000));
  await t.run(() => t.app.core.redraw());
  expect(chips(t)).toContain('Due 2');
  await change(t, 'TaskStatusID = 2', OMARS);
  expect(chips(t)).toBe('New 0 Today 1 Due 1 Resolved 2 All 6');
});

/**
 * The fixed order lets two readings be compared as whole arrays.
 */
const days = (t: TestApp) =>
  t.rows<{ id: number; day: string | null }>(
    'SELECT UserTaskID AS id, TaskScheduleDate AS day FROM bfrdUserTask WHERE HHUserID = 3 ORDER BY UserTaskID',
  );

test('who plans a task plans all that are open, and is told how many before; or that one alone', async () => {
  const t = await atTasks();
  await t.tap('SchedualTask', 'Omar Khalil');
  expect(t.shown()).toContain('All 5 open tasks');
  const today = t.app.core.getDate();
  await t.tap('Day_Down'); // leads to no day that is over
  // One step up from today, where the picker starts for a task without a planned day.
  await t.tap('Day_Up');
  await t.tap('Ok');
  const tomorrow = toTolkaString(addDays(today, 1)).slice(0, 8);
  const planned = (await days(t)).filter(({ day }) => day?.startsWith(tomorrow));
  // All five open ones, also those that the list under New did not show. The sixth is settled and
  // stays as it was.
  expect(planned.map(({ id }) => id)).toEqual([CUSTOMERS, 8006, OMARS, 8008, 8101]);
  // Planning leaves Due alone, as that depends on the end of a task and not on its planned day.
  expect(chips(t)).toBe('New 0 Today 0 Due 1 Resolved 1 All 6');

  // New is empty by now, so the task has to be looked for under All.
  await t.tap('All');
  await t.tap('SchedualTask', 'Omar Khalil');
  // Planning all is preset here, so this tap switches it off and only one task moves back to
  // today.
  await t.tap('ScheduleAlltasks');
  await t.tap('Today');
  await t.tap('Ok');
  expect(chips(t)).toBe('New 0 Today 1 Due 1 Resolved 1 All 6');
  await t.run(() => t.app.sync.fullUpload());
  // Six changes were saved, five and then one, but each task goes up once.
  expect(await t.company.uploaded('bfruUserTask')).toHaveLength(5);
});

// With the value 2 the picker starts at the next business day, so today has to be tapped. The
// clock then moves on a day before Ok, which puts the chosen day at -1.
test('a day that has ended while it was chosen plans nothing', async () => {
  const t = await atTasks({ AllowScheduleAllTasks: 0, DefaultTaskScheduledDate: 2 });
  const before = await days(t);
  await t.tap('SchedualTask');
  const today = t.app.core.getDate();
  await t.tap('Today');
  t.setClock(addDays(today, 1));
  await t.tap('Ok');
  expect(t.message()).toBe('SelectCorrectDate');
  expect(await days(t)).toEqual(before);
});

// Answering ---------------------------------------------------------------------------------------------------------------

/** What is told of a customer when he is visited. */
const closeNotices = async (t: TestApp) => {
  // There may be several messages in a row, or none, and a dialog can come after them.
  while (t.message()) await t.tap('ok');
  if (t.app.core.getActiveModal()) await t.tap('button1');
};
/**
 * Takes the first choice on the page and fills in the text question numbered one higher: a key
 * such as Radio_401_4011 leads to Text_402. It works only for surveys that are numbered like this.
 */
const answer = async (t: TestApp) => {
  const keys = t.keyed.map((one) => one.getAttribute('key')!);
  const choice = keys.find((key) => key.startsWith('Radio_'))!;
  await t.tap(choice);
  await t.type(`Text_${Number(choice.split('_')[1]) + 1}`, 'Nothing');
  await t.tap('Confirm');
  await t.tap('yes');
};
/**
 * The customer that the survey on top is about, or 0 when it is about a salesman.
 */
const about = (t: TestApp) => (t.app.core.activePanel!.config as { CustomerID?: number }).CustomerID;
const isDone = async (t: TestApp, id: number) =>
  (await t.rows(`SELECT 1 FROM bfrdUserTask WHERE UserTaskID = ${id} AND TaskStatusID = 2`)).length === 1;

test('in the company a task about a salesman is answered, and one for a shop waits for the journey', async () => {
  const t = await atTasks();
  await t.tap('All');
  await t.tap('CompleteTask', 'so much comes back');
  expect(t.message()).toBe('ShouldStartJourney');
  await t.tap('ok');
  await t.tap('task', 'Omar Khalil');
  // Any share from 60 to 69 % will do.
  expect(t.shown()).toMatch(/Behind the sales target .* 6\d ?% /);
  await t.tap('CompleteTask');
  expect(about(t)).toBe(0);
  await answer(t);
  expect(await isDone(t, OMARS)).toBe(true);
  expect(chips(t)).toBe('New 0 Today 1 Due 1 Resolved 2 All 6');
  // The same questions about somebody else: his answers are none of those.
  await t.tap('All');
  await t.tap('CompleteTask', 'Tariq Salem');
  expect(t.shown()).toMatch(/^Survey Tariq Salem Talk about the month 0 %/);
});

test('on the road a task leads to its customer, and back to the list when it is done', async () => {
  const t = await startTestApp({ user: 'huda', role: 'supervisor', hhType: 'KySupervisor' });
  await t.startJourney();
  await t.open('taskmanagement-task');
  await t.tap('All');
  await t.tap('CompleteTask', 'so much comes back');
  await closeNotices(t);
  const [task] = await t.rows<{ id: number }>(
    `SELECT TargetCustomerID AS id FROM bfrdUserTask WHERE UserTaskID = ${CUSTOMERS}`,
  );
  // The menu, the visit and the survey have to agree on the same customer.
  expect([t.app.menu.menuLevel, t.app.core.getIntSetting('VisitCustomerID'), about(t)]).toEqual([
    3,
    task!.id,
    task!.id,
  ]);
  await answer(t);
  expect(await isDone(t, CUSTOMERS)).toBe(true);
  expect(t.app.core.activePanel!.panelCode).toBe('taskmanagement-task');
});

test('in another shop she is asked first, and nothing that is open there is left behind', async () => {
  const t = await startTestApp({ user: 'huda', role: 'supervisor', hhType: 'KySupervisor' });
  await t.visitCustomer();
  const visited = () => t.app.core.getIntSetting('VisitCustomerID');
  const first = visited();
  await t.open('merch-pricing');
  await t.open('taskmanagement-task');
  await t.tap('All');
  await t.tap('CompleteTask', 'so much comes back');
  // An open panel of the present visit stops the change before anything is asked, and the visit
  // stays.
  expect([t.message(), visited()]).toEqual(['closeOpenPanel', first]);
  await t.tap('ok');
  // Takes away the pricing panel, which lies below the tasks. Only then does the question about
  // the other customer come.
  await t.run(() => t.app.core.removePanel(t.app.core.panels[1]));

  await t.tap('CompleteTask', 'so much comes back');
  expect(t.message()).toBe('completeDiffCustomerTask');
  await t.tap('no');
  expect([t.app.core.activePanel!.panelCode, visited()]).toEqual(['taskmanagement-task', first]);
  await t.tap('CompleteTask', 'so much comes back');
  await t.tap('yes');
  await closeNotices(t);
  expect([t.app.menu.menuLevel, about(t)]).toEqual([3, visited()]);
  expect(visited()).not.toBe(first);
});

test('nobody leaves a customer for one to whom he cannot go', async () => {
  const t = await startTestApp({ user: 'huda', role: 'supervisor', hhType: 'KySupervisor' });
  await t.visitCustomer();
  const visited = t.app.core.getIntSetting('VisitCustomerID');
  // No customer is expected under this number, so the visit must be refused before the present one
  // is given up.
  await t.rows(`UPDATE bfrdUserTask SET TargetCustomerID = 99999 WHERE UserTaskID = ${CUSTOMERS}`);
  await t.open('taskmanagement-task', { UserTaskID: CUSTOMERS });
  await t.tap('CompleteTask');
  expect([t.message(), t.app.core.getIntSetting('VisitCustomerID')]).toEqual(['cannotVisit', visited]);
});

test('on the road the exceptions that have led to a task make room for it', async () => {
  const t = await startTestApp({ user: 'huda', role: 'supervisor', hhType: 'KySupervisor' });
  await t.startJourney();
  await t.open('exceptionmanagement-exception');
  await t.open('taskmanagement-task', { UserTaskID: CUSTOMERS });
  await t.tap('CompleteTask');
  await closeNotices(t);
  // Had nothing been removed there would be at least three panels: the exceptions, the tasks and
  // the survey.
  expect([t.app.menu.menuLevel, t.app.core.panels.length]).toEqual([3, 2]);
});

test('an exception leads to its task, and the search finds whom it is about', async () => {
  const t = await startTestApp({ user: 'huda', role: 'supervisor', hhType: 'KySupervisor' });
  await t.open('taskmanagement-task', { UserTaskID: OMARS });
  expect(t.shown()).toContain('Task Omar Khalil Talk with him');
  await t.tap('backButton');
  // The search works within the chosen chip, so All is needed to have both names in reach.
  await t.tap('All');
  await t.tap('titlebarSearch');
  await t.type('searchField', 'tariq');
  expect(t.shown()).toContain('Tariq Salem');
  expect(t.shown()).not.toContain('Omar Khalil');
});

test('on a desktop the marked task stands beside the list with its keys, and the arrow keys lead to the next one', async () => {
  const device = { deviceType: 'Desktop' } as const;
  const t = await startTestApp({ user: 'huda', role: 'supervisor', hhType: 'KySupervisor', device });
  await t.open('taskmanagement-task');
  await t.tap('All');
  await t.tap('task', 'Youssef Amer');
  const beside = () => document.querySelector('.stays')!.textContent;
  // The page is still the list, because a marked task is drawn beside it and opens no page of its
  // own.
  expect([t.app.core.activePanel!.page!.name, beside()]).toEqual([
    'list',
    expect.stringContaining('Youssef Amer'),
  ]);
  // The arrow keys start from the row that has the focus, here the first one.
  document.querySelector<HTMLElement>('[key=task]')!.focus();
  await t.press('ArrowDown');
  expect(beside()).toContain('Bring the new price list');
  await expect(t.tap('CompleteTask')).rejects.toThrow('no "CompleteTask"');
  await t.press('ArrowDown');
  await t.press('Control+Enter');
  expect(t.shown()).toMatch(/^Survey Youssef Amer/);
});

test('the filter narrows all states alike, until everything is wanted again', async () => {
  const t = await atTasks();
  await t.tap('smartFilter');
  await t.tap('row', 'Medium');
  await t.tap('ApplyFilter');
  expect(chips(t)).toBe('New 0 Today 1 Due 1 Resolved 0 All 2');
  await t.tap('Due');
  expect(t.shown()).toContain('Ask why so much comes back');
  // This clears the filter but leaves Due chosen, as ShowAll is not one of the states.
  await t.tap('ShowAll');
  expect(chips(t)).toBe('New 1 Today 1 Due 1 Resolved 1 All 6');
});

test('what is settled by now is not begun, and what needs no answers offers none', async () => {
  const t = await atTasks();
  // No change is reported here, so the list still offers the task as open. The refusal must
  // therefore come from looking at it afresh.
  await t.rows(`UPDATE bfrdUserTask SET TaskStatusID = 5 WHERE UserTaskID = ${OMARS}`);
  await t.tap('CompleteTask', 'Omar Khalil');
  expect(t.message()).toBe('TaskAlready');
  await t.tap('ok');
  await t.tap('All');
  await t.tap('task', 'price list');
  await expect(t.tap('CompleteTask')).rejects.toThrow('no "CompleteTask"');
});

test('whoever has to clock in does so first', async () => {
  const t = await startTestApp({ user: 'nadia', role: 'surveyor', hhType: 'KySupervisor' });
  await t.open('taskmanagement-task');
  expect(t.message()).toBe('DoClockIn');
});

test('questions that come before all other work there come before those of a task', async () => {
  const t = await startTestApp({ user: 'maya', role: 'merchandiser', hhType: 'KyMerchandising' });
  await t.startJourney();
  // Without a WHERE this moves all tasks to the one customer who has questions that come first.
  await t.rows(`UPDATE bfrdUserTask SET TargetCustomerID = (SELECT CustomerID FROM bfrdCustomer WHERE InTodayRoute = 1
    AND CustomerSequence = ${dueWork.preActivity})`);
  await t.open('taskmanagement-task');
  await t.tap('All');
  await t.tap('CompleteTask');
  await closeNotices(t);
  expect(t.shown()).toContain('Is the shop open as usual?');
  await t.tap('Radio_301_3011');
  await t.tap('Radio_302_3021');
  await t.tap('Confirm');
  await t.tap('yes');
  await closeNotices(t);
  // The first tap led only to those other questions, so the task has to be begun once more.
  await t.tap('CompleteTask');
  await answer(t);
  expect(chips(t)).toContain('Resolved 1');
});
