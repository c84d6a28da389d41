/** Work that takes its time: in parts, when nothing else is to do, not for ever, one after another, or once however often it is asked for. */

/** Nobody feels a delay that is shorter, in milliseconds. */
const AT_ONCE = 8;

/**
 * Long work lets go of the thread now and then, so that taps are answered meanwhile: `const pause = pauses()` before it, and
 * `await pause()` between its parts.
 */
export function pauses(): () => Promise<void> | undefined {
  let since = performance.now();
  return () => {
    if (performance.now() - since < AT_ONCE) return undefined;
    return new Promise((resolve) =>
      setTimeout(() => {
        since = performance.now();
        resolve();
      }),
    );
  };
}

/** Waits until there is nothing to draw and nothing to answer. Not every browser tells. */
export const idle = (): Promise<unknown> =>
  new Promise((resolve) => {
    if ('requestIdleCallback' in globalThis) requestIdleCallback(resolve);
    else setTimeout(resolve, 500);
  });

/** Sets a limit to work outside of the app that may never answer: the promise fails with these words after so many milliseconds. */
export function inTime<Result>(work: Promise<Result>, milliseconds: number, words: string): Promise<Result> {
  let timer: ReturnType<typeof setTimeout>;
  const silence = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(words)), milliseconds);
  });
  return Promise.race([work, silence]).finally(() => clearTimeout(timer));
}

/** Lets tasks wait for one another: each begins when those before it have ended, however they ended. */
export function queue() {
  let last: Promise<unknown> = Promise.resolve();
  return <Result>(task: () => Result | Promise<Result>): Promise<Result> => {
    const result = last.then(task);
    last = result.catch(() => {});
    return result;
  };
}

/** Keeps work from beginning again before it has ended, such as a save that is tapped twice. The second call answers nothing. */
export function oneAtATime() {
  let isUnderWay = false;
  return async <Result>(work: () => Promise<Result>): Promise<Result | undefined> => {
    if (isUnderWay) return undefined;
    isUnderWay = true;
    try {
      return await work();
    } finally {
      isUnderWay = false;
    }
  };
}
