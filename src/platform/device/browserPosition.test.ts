/*
 * Checks with faked time that `readPosition` gives undefined by itself when neither callback is
 * ever called: its 15,000 plus 10,000 milliseconds end within the 60,000 advanced.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { readPosition } from './browserPosition.ts';

test('nobody waits for a position for ever when the browser’s question is left unanswered', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('navigator', { geolocation: { getCurrentPosition: () => {} } });
  onTestFinished(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });
  const found = vi.fn();
  void readPosition().then(found);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(found).toHaveBeenCalledWith(undefined);
});
