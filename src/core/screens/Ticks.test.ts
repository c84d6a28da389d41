/*
 * Puts a method that throws, and later one that never settles, on the active screen and counts its
 * calls while the per-second tick runs.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';

test('a tick that fails is told once, and one that takes its time is not run twice', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => log.mockRestore());
  const t = await startTestApp({ user: 'sami' });
  const { core } = t.app;
  let seconds = 0;
  core.activePanel!.refreshIntervalPerSecound = () => {
    seconds++;
    throw new Error('The countdown is broken');
  };
  await t.wait(5_000);
  expect([seconds, t.message()]).toEqual([5, 'UnexpectedError']);
  await t.tap('ok');
  await t.wait(5_000);
  // Five more ticks have thrown by now, but the screen is remembered as failed, so neither a
  // second message nor a second log row follows.
  expect(t.message()).toBeUndefined();
  expect(await t.rows('SELECT HHExceptionMessage FROM bfruhhExceptionLog')).toEqual([
    { HHExceptionMessage: 'Error: The countdown is broken' },
  ]);

  core.activePanel!.refreshIntervalPerSecound = () => {
    seconds++;
    return new Promise(() => {});
  };
  core.ticks.refreshInteval = false;
  seconds = 0;
  await t.wait(3_000);
  expect(seconds).toBe(0);
  core.ticks.refreshInteval = true;
  await t.wait(3_000);
  // The first call never settles, so the screen stays marked as at work and the next two ticks
  // skip it.
  expect(seconds).toBe(1);
});
