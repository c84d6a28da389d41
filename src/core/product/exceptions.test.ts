/*
 * Checks how exceptions are read through their tasks: when they fall due, which task stands for
 * one, and whom it is said to be about. Each test fills the tables through `noticed`, may then
 * change rows or settings, and reads within a transaction. The clock matters only to the first
 * test, which sets it itself.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { TaskStatus } from '../../data/tables/exceptions.ts';
import { readExceptions, readOpenExceptions } from './exceptions.ts';
import { settings, startRules } from './testRules.ts';

// Only `Date` is replaced. Timers stay real, so that asynchronous work can't hang on a clock that
// nobody moves.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

/** July 2025 begins on a Tuesday. */
const july = (day: number, time = '100000000') => `202507${String(day).padStart(2, '0')}${time}`;

/**
 * Each tuple makes one result of the same rule, with three days to settle it, and one task for
 * each id at its end; without ids the result has no task. The status goes to the result and its
 * tasks alike.
 */
async function noticed(...ids: [id: number, day: number, status: number, ...taskIds: number[]][]) {
  return startRules({
    bfrdSetting: settings({ WeekEnd1: 'Friday', WeekEnd2: 'Saturday' }),
    bfrdException: [
      { ExceptionID: 1, ExceptionTemplateID: 6, ExceptionImportanceID: 1, ExceptionResolutionPeriod: 3 },
    ],
    bfrdExceptionTrackingResult: ids.map(([ExceptionResultID, day, ExceptionStatusID]) => ({
      ExceptionResultID,
      ExceptionID: 1,
      ExceptionTrackingPeriodID: 1,
      ExecutionDate: july(day),
      ExceptionStatusID,
    })),
    bfrdUserTask: ids.flatMap(([RefExceptionResultID, day, TaskStatusID, ...taskIds]) =>
      taskIds.map((UserTaskID) => ({
        UserTaskID,
        HHUserID: 1,
        TaskTypeID: 1,
        PriorityID: 1,
        TaskStatusID,
        TaskCreationDate: july(day),
        TaskToDate: july(day),
        TargetUserID: 7,
        RefExceptionResultID,
      })),
    ),
  });
}

test('days off give more time to settle it, to the minute, and what is settled is never late', async () => {
  const { completed, open } = TaskStatus;
  const app = await noticed([1, 1, open, 11], [2, 2, open, 12], [3, 1, completed, 13]);
  const lateOnes = async (now: Date) => {
    vi.setSystemTime(now);
    const rows = await app.data.transaction((tx) => readExceptions(app, tx));
    return rows.filter(({ isOverdue }) => isOverdue).map(({ ExceptionResultID }) => ExceptionResultID);
  };
  // From Tuesday the 1st the three working days are the 2nd, 3rd and 6th, as Friday and Saturday
  // are off. Noticed at 10:00, it is late from 10:00 on the 6th, that minute included.
  expect(await lateOnes(new Date(2025, 6, 6, 9, 59))).toEqual([]);
  expect(await lateOnes(new Date(2025, 6, 6, 10))).toEqual([1]);
  // Result 3 was due together with result 1, but is completed and so stays out.
  expect(await lateOnes(new Date(2025, 6, 7, 10))).toEqual([2, 1]);
  const due = await app.data.transaction((tx) => readExceptions(app, tx));
  expect(due.map(({ ExceptionDueDate }) => ExceptionDueDate)).toEqual([july(7), july(6), july(6)]);
});

test('one that several people see to is one, and one that nobody sees to is none', async () => {
  const app = await noticed([1, 1, TaskStatus.open, 11, 12], [2, 1, TaskStatus.open]);
  const open = await app.data.transaction((tx) => readOpenExceptions(app, tx));
  // `overdue` is not compared, as it depends on the day the test runs.
  expect(open).toMatchObject({ all: 1, high: 1 });
  const [row] = await app.data.transaction((tx) => readExceptions(app, tx));
  // Both tasks are of the same user, so the higher id wins. With neither a customer nor an owner's
  // row, the target falls back to `TargetUserID`.
  expect([row!.UserTaskID, row!.Target]).toEqual([12, 'S7']);

  // The user's own task is the next step.
  await app.data.transaction((tx) =>
    tx.executeSql('UPDATE bfrdUserTask SET HHUserID = 2 WHERE UserTaskID = 11'),
  );
  app.core.setSetting('HHUserID', 2);
  const [own] = await app.data.transaction((tx) => readExceptions(app, tx));
  expect(own!.UserTaskID).toBe(11);
});

test('a customer who is not on this device is known by his number, and never by the name of his salesman', async () => {
  const app = await noticed([1, 1, TaskStatus.open, 11]);
  await app.data.transaction(async (tx) => {
    await tx.executeSql('UPDATE bfrdUserTask SET TargetCustomerID = 42');
    // Gives salesman 7 a name that could be shown by mistake, while customer 42 gets no row to
    // take a name from.
    await tx.insertData({ bfrdExceptionToOwner: [{ ToUserID: 7, ToOwnerID: 70, ToOwnerDescLan1: 'Sami' }] });
  });
  const [row] = await app.data.transaction((tx) => readExceptions(app, tx));
  expect([row!.Target, row!.TargetDescLan1]).toEqual(['C42', '#42']);
});
