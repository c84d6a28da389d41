/*
 * Checks what of a screen's unsaved work survives a restart. Each test registers the same bare
 * screen, saves the settings, restarts the app and reads what the new runtime has loaded from
 * them.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import type { ScreenController } from './ScreenController.ts';

const KEPT = 'tolka-kept';
const screen = { panelCode: KEPT, definition: { enableRuntime: true } } as ScreenController;

test('a value that has no text takes no other with it', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => log.mockRestore());
  const t = await startTestApp();
  const { core, data } = t.app;
  const { runtime } = core.screens;
  runtime.opened(screen, undefined);
  core.addRuntime(screen, 'line 1', { Qty: 5 });
  core.addRuntime(screen, 'itself', { app: t.app });
  core.addRuntime(screen, 'line 2', { Qty: 6 });
  await data.saveSettings();
  runtime.add(screen, 'line 1', undefined);
  await data.saveSettings();

  await t.restart();
  const restarted = t.app.core.screens.runtime;
  restarted.toRestore();
  expect(restarted.entry(screen)?.d).toEqual({ 'line 2': { Qty: 6 } });
  expect(log).toHaveBeenCalledTimes(1);
});

// The opener and the store fail as class instances, the callback has no text, and the array is
// plain but holds the opener.
test('a screen comes back with what of its configuration outlives the app', async () => {
  const t = await startTestApp();
  const { core, data } = t.app;
  const opener = core.activePanel;
  const record = { CustomerID: 7, Lines: [1, 2] };
  const live = { opener, store: data.createStore([record]), callback: () => {}, itself: [opener] };
  core.screens.runtime.opened(screen, { featureCode: 'A', record, ...live } as object);
  core.addRuntime(screen, 'line', { Qty: 5 });
  await data.saveSettings();

  // A match tolerates further keys, so the list of keys proves that the live ones are gone.
  await t.restart();
  const [restored] = t.app.core.screens.runtime.toRestore();
  expect(restored).toMatchObject({ code: KEPT, config: { featureCode: 'A', record } });
  expect(Object.keys(restored!.config)).toEqual(['featureCode', 'record']);
});
