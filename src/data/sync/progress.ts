/** How long work tells where it is. */
import type { App } from '../../app.ts';

/**
 * Covers the app while a step runs. Inside a longer run the step only changes the text of the mask that is there, so
 * that the way to stop the run stays in reach.
 */
export async function showStep<Result>(
  { core }: App,
  key: string,
  work: () => Promise<Result>,
  params: readonly unknown[] = [],
): Promise<Result> {
  const mask = core.messages.work;
  if (!mask) return core.busy(key, work, { params });
  const before = { key: mask.key, params: mask.params };
  core.setMask(key, params);
  try {
    return await work();
  } finally {
    Object.assign(mask, before);
    core.redraw();
  }
}

/** As a whole number: 100 only when all is done. */
export const percentOf = (part: number, whole: number): number => Math.floor((100 * part) / whole);
