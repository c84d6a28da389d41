import { expect, onTestFinished, test, vi } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';

test('screens explain themselves until the user has had enough of it', async () => {
  const t = await startTestApp({ user: 'sami' });
  const size = vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect');
  size.mockReturnValue({ left: 0, top: 0, width: 100, height: 40 } as DOMRect);
  onTestFinished(() => size.mockRestore());

  t.app.core.setSetting('showHelpNextTime', 1);
  const open = async () => {
    await t.open('tolka-customerlist');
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
});
