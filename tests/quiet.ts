/**
 * Waits until the app has nothing left to do but wait for its user or for time to pass.
 *
 * Tests hold the clock, and the database and the company answer inside the process, so all work is done within a few
 * turns of the event loop. Only what runs beside it has to be waited for by name: loading modules, and cryptography.
 */
import { vi } from 'vitest';

const TURNS = 4;

const nextTurn = setImmediate;
let running = 0;

for (const name of ['digest', 'importKey', 'deriveBits', 'sign', 'encrypt', 'decrypt'] as const) {
  const work = crypto.subtle[name] as (...args: unknown[]) => Promise<unknown>;
  Object.defineProperty(crypto.subtle, name, {
    value: async (...args: unknown[]) => {
      running++;
      try {
        return await work.apply(crypto.subtle, args);
      } finally {
        running--;
      }
    },
  });
}

export async function quiet(): Promise<void> {
  await vi.dynamicImportSettled();
  for (let still = 0; still < TURNS; still++) {
    await new Promise((resolve) => nextTurn(resolve));
    if (running > 0) still = 0;
  }
}
