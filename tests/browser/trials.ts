/**
 * Tries walks under other circumstances than those of the day:
 *
 *   SLOW=5 TODAY=2027-12-31T23:50 HAND=sliding npx vitest run --project browser sync
 *
 * makes the pages five times slower, sets the clocks of the device and of the company, and has a thumb slide on each key of a keypad.
 */
import type { BrowserContext } from 'playwright-core';
import type { Hand } from './fingers.ts';

const { SLOW, TODAY, HAND } = process.env;
export const hand = (HAND ?? 'quick') as Hand;
const later = TODAY ? new Date(TODAY).getTime() - Date.now() : 0;

export const now = (): Date => new Date(Date.now() + later);

/** Runs in the page before the app. */
const setClock = (ahead: number): void => {
  const Clock = Date;
  const time = () => Clock.now() + ahead;
  globalThis.Date = class extends Clock {
    static override now = time;
    constructor(...moment: [number]) {
      super(...(moment.length > 0 ? moment : ([time()] as [number])));
    }
  } as DateConstructor;
};

export async function prepareTrial(context: BrowserContext): Promise<void> {
  if (later) await context.addInitScript(setClock, later);
  // Only Chromium can be slowed down.
  if (!SLOW || context.browser()?.browserType().name() === 'firefox') return;
  context.on('page', async (page) => {
    const devtools = await context.newCDPSession(page);
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: Number(SLOW) });
  });
}
