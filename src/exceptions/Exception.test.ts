/*
 * Drives the exception screens in a whole test app as the supervisor huda, by tapping keys and
 * comparing the text that is shown. Six of the eight tests begin with start(), which leaves the
 * list of customers and salesmen open; the desktop one and the one within a visit start the app
 * themselves. Where a test changes the data, the screen has to read again before the new state is
 * seen. The expected names, days and counts come from the test data, so both change together.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../tests/app.ts';

/** She has two exceptions of Al Hilal to see, one that is resolved, and one that is closed. */
async function start() {
  const t = await startTestApp({ hhType: 'KySupervisor', role: 'supervisor', user: 'huda' });
  await t.tap('Expand', 'Exceptions');
  await t.tap('ExceptionsDetails');
  return t;
}

test('home leads to those who have open exceptions, the oldest first; what is important or late is said of all of them', async () => {
  const t = await start();
  // On this page the chips count customers and salesmen, not exceptions. "1 more" counts only what
  // the level New lets through: two of Al Hilal's four.
  expect(t.shown()).toMatch(
    /New 12 Resolved 1 All 14 Al Hilal Grocery 9 days ago Many returns of an item 1 more Was due \S+ \S+ \S+ Important/,
  );
  await t.tap('OrderBy');
  await t.pick('Most important first');
  // The same customer still leads, but the exception that stands for him is now the one of 5 days
  // ago, as the order holds within a customer too.
  expect(t.shown()).toMatch(/All 14 Al Hilal Grocery 5 days ago Many returns from a customer 1 more/);
});

test('an open exception is seen although a newer one of the same customer is closed or sent back', async () => {
  const t = await start();
  // The date it sorts by is never updated, so each round of the loop hits the same row.
  const newest = `(SELECT ExceptionResultID FROM bfrdExceptionTrackingResult WHERE CustomerID = (SELECT CustomerID FROM bfrdCustomer
    WHERE CustomerDescLan1 = 'Al Hilal Grocery') ORDER BY ExecutionDate DESC LIMIT 1)`;
  for (const status of [2, 3, 4, 5]) {
    await t.app.data.transaction((tx) =>
      tx.executeSql(
        `UPDATE bfrdExceptionTrackingResult SET ExceptionStatusID = ${status} WHERE ExceptionResultID = ${newest}`,
      ),
    );
    // The update goes past the screen, which still holds the rows it read before. This makes it
    // read them again.
    await t.run(() => t.app.core.activePanel!.onPanelChange!('', {}));
    // "1 more" is gone, as only the older exception is still open, yet the customer still counts
    // among the 12.
    expect(t.shown()).toMatch(/New 12 .* Al Hilal Grocery 9 days ago Many returns of an item Was due/);
  }
});

test('a customer with all that was noticed about him, and one exception with its figures and its task', async () => {
  const t = await start();
  await t.tap('More', 'Al Hilal');
  // Within a customer the chips count single exceptions: 2 of his 4 are new.
  expect(t.shown()).toMatch(/Al Hilal Grocery New 2 Resolved 1 All 4 Many returns of an item 9 days ago/);
  // The chips have the values of Level as keys. The list that follows must hold both a resolved
  // exception and the open one that is tapped next.
  await t.tap('3');
  expect(t.shown()).toMatch(/Empty shelves at the last check .* Resolved/);
  await t.tap('exception', 'Many returns of an item');
  expect(t.shown()).toMatch(/Plain yoghurt 500 g 26 % .* Nothing sold .* Who does it Omar Khalil/);

  // Of Youssef there is but one, which a single tap leads to.
  await t.tap('backButton');
  await t.tap('backButton');
  await t.tap('More', 'Youssef Amer');
  // The key to the task is drawn only if the task is the user's own and still open.
  expect(t.shown()).toMatch(/Of the sales target 72 % .* Go to the task/);

  // The company has withdrawn it.
  t.company.change((data) => void data.set('bfrdExceptionTrackingResult', []));
  // The download makes the screen read again. It no longer finds the open exception, closes that
  // page and falls back to the list.
  await t.run(() => t.app.sync.startPartialDownload({ SynchBatchID: 2 }));
  expect(t.shown()).toContain('Exceptions New 0 Resolved 0 All 0 Nothing has been noticed');
});

test('on a desktop an exception stands beside the others about the same customer, and the arrow keys lead to the next one', async () => {
  const device = { deviceType: 'Desktop' } as const;
  const t = await startTestApp({ hhType: 'KySupervisor', role: 'supervisor', user: 'huda', device });
  await t.open('exceptionmanagement-exception');
  await t.tap('More', 'Al Hilal');
  // A function, so that the text is read afresh after each key press.
  const beside = () => document.querySelector('.stays')!.textContent;
  expect(beside()).toContain('Many returns of an item');
  // The key press has to reach the list, so a row of it gets the focus first.
  document.querySelector<HTMLElement>('[key=exception]')!.focus();
  await t.press('ArrowDown');
  expect(beside()).toContain('Many returns from a customer');
  await t.tap('Customer');
  expect(t.app.core.activePanel!.panelCode).toBe('tolka-customerinfo');
});

test('what is searched or filtered is so on all pages, until she wants to see all', async () => {
  const t = await start();
  await t.tap('titlebarSearch');
  await t.type('searchField', 'hilal');
  expect(t.shown()).toMatch(/New 1 Resolved 0 All 1 Al Hilal/);
  await t.tap('searchCancelButton');
  await t.tap('smartFilter');
  // All rows start ticked, so tapping Medium and Low takes these two away and leaves the high
  // ones.
  await t.tap('row', 'Medium');
  await t.tap('row', 'Low');
  await t.tap('ApplyFilter');
  // The 1 after the title is the badge of the filter: two unticked rows of one list are one
  // condition.
  expect(t.shown()).toMatch(/^Exceptions 1 New 3 /);
  // The filter leaves one exception of this customer, so the tap leads straight to it and one step
  // back is enough.
  await t.tap('More', 'Al Hilal');
  expect(t.shown()).toMatch(/Many returns from a customer .* Returned this month 26 %/);
  await t.tap('backButton');
  await t.tap('ShowAll');
  expect(t.shown()).toContain('New 12');
});

test('the company names what has become of exceptions and tasks, on all screens alike', async () => {
  const t = await start();
  await t.rows("UPDATE bfrdTaskStatus SET TaskStatusLan1 = 'Completed' WHERE TaskStatusLan1 = 'Resolved'");
  for (const screen of [
    'exceptionmanagement-exception',
    'exceptionmanagement-merchandisingexception',
    'taskmanagement-task',
  ] as const) {
    await t.open(screen);
    // A digit after the name means the chip with its count, not just a state in some row.
    expect(t.shown()).toMatch(/Completed \d/);
    expect(t.shown()).not.toContain('Resolved');
  }
});

test('the shelves of a report: their plans and how they were found, as long as the company can be asked', async () => {
  const t = await start();
  await t.tap('More', 'Al Hilal');
  await t.tap('2');
  await t.tap('exception');
  t.isOnline = false;
  await t.tap('Shelves');
  expect(t.message()).toBe('ServerNotAvailable');
  await t.tap('ok');
  t.isOnline = true;
  await t.tap('Shelves');
  await t.tap('BeforeAfter', 'Stand at the till');
  expect(t.message()).toBe('NoBAImages');
  await t.tap('ok');
  await t.tap('BeforeAfter', 'Main shelf');
  expect(t.shown()).toMatch(/Al Hilal Grocery .* Before After/);
  const { files } = t.app.platform.storage;
  expect(await files.list('images')).toHaveLength(2);
  await t.tap('Back');
  // The pictures are kept only while they are looked at: going back deletes both files.
  expect(await files.list('images')).toEqual([]);
  expect(t.app.core.images.waiting).toEqual([]);
});

test('in the shop of another customer, an exception leads to its task, and that to its own shop', async () => {
  const t = await startTestApp({ hhType: 'KySupervisor', role: 'supervisor', user: 'huda' });
  await t.visitCustomer();
  const [task] = await t.rows<{ CustomerID: number }>(
    'SELECT TargetCustomerID AS CustomerID FROM bfrdUserTask WHERE HHUserID = 3 AND TargetCustomerID > 0 AND TaskStatusID = 1',
  );
  // The customer that is handed over outweighs the one being visited.
  await t.open('exceptionmanagement-exception', { customerRecord: task });
  await t.tap('exception', 'Many returns from a customer');
  await t.tap('Task');
  await t.tap('CompleteTask');
  await t.tap('yes');
  // Completing the task has moved the visit to the task's customer, and the exceptions that lay
  // below are closed.
  expect(t.app.core.getIntSetting('VisitCustomerID')).toBe(task!.CustomerID);
  expect(t.app.core.getViewController('exceptionmanagement-exception')).toBeUndefined();
});
