/** Work that takes long lets go of the thread now and then, so that taps are answered meanwhile. */

/** In milliseconds: nobody feels a delay that is shorter. */
const AT_ONCE = 8;

/** Await what it makes between the parts of the work. */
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

/** Until there is nothing to draw and nothing to answer. Not every browser tells. */
export const idle = (): Promise<unknown> =>
  new Promise((resolve) => {
    if ('requestIdleCallback' in globalThis) requestIdleCallback(resolve);
    else setTimeout(resolve, 500);
  });
