import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { toTolkaString } from '../../base/dates.ts';

test('the clock follows the company server, with the deviation that the company wants', async () => {
  const t = await startTestApp({ settings: { DeviationFromServerTimeInMinute: 2 } });
  const { core } = t.app;
  core.setSetting('serverDate', null);
  expect(core.getDate()).toEqual(new Date());
  core.clock.setServerTime(toTolkaString(new Date(Date.now() + 5 * 60_000)));
  expect(core.getDate().getTime() - Date.now()).toBe(7 * 60_000);
});

test('a clock set back is noticed, also after a restart; the server may set it back', async () => {
  const t = await startTestApp();
  const now = new Date();
  t.app.core.getDate();
  await t.wait(61_000);
  await t.restart();
  t.setClock(new Date(now.getTime() - 60 * 60_000));
  expect(t.app.core.clock.isSetBack()).toBe(true);
  t.app.core.clock.setServerTime(toTolkaString(new Date()));
  expect(t.app.core.clock.isSetBack()).toBe(false);
});
