/** A second tap right after the first one, which may still be at work, is a slip of the finger. */

/** More than these must have passed, in whole seconds, until a tap counts again. */
const SECONDS_BETWEEN_TAPS = 3;

/**
 * Asked where a tap starts something that must not start twice:
 *
 *   if (!acceptTap(this)) return;
 */
export function acceptTap(
  screen: { lastTapDate: Date | undefined; now(): Date },
  seconds = SECONDS_BETWEEN_TAPS,
): boolean {
  const now = screen.now();
  const passed = Math.floor((now.getTime() - (screen.lastTapDate?.getTime() ?? 0)) / 1000);
  // A clock that was set back must not hold taps until the old time comes round again.
  if (passed >= 0 && passed <= seconds) return false;
  screen.lastTapDate = now;
  return true;
}
