/*
 * Walks one user's home through the life of exceptions and tasks: open, not yet due, due, settled
 * and fetched again. Each step changes rows by SQL, reloads home and reads the shown text. The
 * steps build on each other, since each starts from the rows that the one before has left.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';
import { toTolkaString } from '../../../base/dates.ts';

test('what was noticed is counted by its importance, and is overdue from the moment that it is due', async () => {
  const t = await startTestApp({ user: 'huda' });
  const { core, data } = t.app;
  // The statements share one transaction, and home is refreshed only after it ends, so the next
  // expectation reads the new rows.
  const change = async (...changes: string[]) => {
    await data.transaction(async (tx) => {
      for (const sql of changes) await tx.executeSql(sql);
    });
    await t.run(() => core.activePanel!.refreshHome?.());
  };
  expect(t.shown()).toContain('Exceptions 13 3 overdue 3 of high importance My tasks 5 1 due');
  await change('UPDATE bfrdException SET ExceptionResolutionPeriod = 0');
  const dueAt = (time: number) => {
    const due = toTolkaString(new Date(time));
    return change(
      `UPDATE bfrdExceptionTrackingResult SET ExecutionDate = '${due}'`,
      `UPDATE bfrdUserTask SET TaskToDate = '${due}'`,
    );
  };
  await dueAt(core.getDate().getTime() + 60_000);
  expect(t.shown()).toContain('Exceptions 13 3 of high importance My tasks 5 Target');
  // Due exactly now already counts as overdue, while a minute ahead did not: 0 of 13 become 13 of
  // 13.
  await dueAt(core.getDate().getTime());
  expect(t.shown()).toMatch(/Exceptions 13 13 overdue .* My tasks 5 5 due/);

  await change('UPDATE bfrdExceptionTrackingResult SET ExceptionStatusID = 5');
  await change('UPDATE bfrdUserTask SET TaskStatusID = 2');
  expect(t.shown()).toContain('Exceptions 0 My tasks 0 Target');

  // The company knows better.
  await t.tap('Expand', 'Exceptions');
  // The refresh undoes the settling above: 3 high, 6 medium and 4 low make the 13 again.
  await t.tap('RefreshExceptions');
  expect(t.shown()).toMatch(/Exceptions 13 3 overdue High 3 Medium 6 Low 4 Just now/);
});
