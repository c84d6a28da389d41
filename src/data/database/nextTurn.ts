/**
 * Runs a function when the event loop turns next, after everything that only waits for answers that are already there.
 * The timers are taken while this module loads: tests that hold the clock do not hold the database.
 */
const { setImmediate, setTimeout } = globalThis;

export const nextTurn: (run: () => void) => void = setImmediate ?? ((run) => setTimeout(run, 0));
