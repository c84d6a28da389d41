/*
 * Runs the help over the customer list in a started test app. One test steps through it, switches
 * it off and calls it from the menu; the other collects all that it says at a desk.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';

/** What is explained has to be in view, and here nothing has a size. */
function showsElements(): void {
  const size = vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect');
  size.mockReturnValue({ left: 0, top: 0, width: 100, height: 40 } as DOMRect);
  onTestFinished(() => size.mockRestore());
}

test('screens explain themselves until the user has had enough of it', async () => {
  showsElements();
  const t = await startTestApp({ user: 'sami' });

  t.app.core.setSetting('showHelpNextTime', 1);
  const open = async () => {
    await t.open('tolka-customerlist');
    // The help looks for its spots every 100 ms, so it has had several tries by then.
    await t.wait(500);
  };
  await open();
  expect(t.shown()).toContain('Tap a customer');
  await t.tap('helpNext');
  expect(t.shown()).toContain('Hold your finger');
  await t.tap('helpNext');
  expect(t.shown()).toContain('starts the visit');
  await t.tap('helpBack');
  expect(t.shown()).toContain('Hold your finger');
  await t.tap('helpNextTime');
  await t.tap('helpClose');

  t.app.core.removePanel();
  await open();
  expect(t.app.core.modalPanels).toEqual([]);

  // The setting is 0 by now, which keeps the help from opening by itself but not from the menu.
  await t.tap('options');
  await t.tap('setting');
  await t.tap('helpButton');
  await t.wait(500);
  expect(t.shown()).toContain('Tap a customer');
});

test('at a desk it speaks of keyboard and mouse', async () => {
  showsElements();
  const t = await startTestApp({ user: 'sami', device: { deviceType: 'Desktop' } });
  await t.open('tolka-customerlist');
  const told = [];
  // `isDone` turns true when the help closes, which ends the loop. "Got it" stands only on the
  // last message, where the main key is `helpClose` instead of `helpNext`.
  for (const asked = await t.run(() => t.app.core.showHelpPanel()); !asked.isDone; ) {
    await t.wait(500);
    told.push(t.shown());
    await t.tap(t.shown().includes('Got it') ? 'helpClose' : 'helpNext');
  }
  expect(told.join()).toMatch(/Click a customer .* right mouse button .* Ctrl\+Enter/);
  expect(told.join()).not.toMatch(/finger|tap /i);
});
