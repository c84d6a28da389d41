/**
 * Lets one window at a time work with the databases. A second one says so, and can take over:
 *
 *   const isOurs = await takeWindow({ onLost: () => storage.close() });
 *
 * `steal` asks the window that has the data to let go. It gets the time to end its commit; a window that does not
 * answer loses them all the same. `onLost` runs in the window that has lost the data.
 */
const NAME = 'tolka-data';

/** A page that was reloaded or closed a moment ago may still hold the data: so often they are asked for again. */
const TRIES = 6;
const PAUSE_MS = 100;
const PATIENCE_WHEN_STEALING_MS = 5_000;

interface WindowOptions {
  steal?: boolean;
  onLost: () => Promise<void> | void;
}

/** Takes the data for this window. Answers whether they are ours now. */
export async function takeWindow({ steal = false, onLost }: WindowOptions): Promise<boolean> {
  // Browsers lock only for pages that came over a safe connection.
  if (!navigator.locks) return true;
  const channel = new BroadcastChannel(NAME);
  let isOurs = false;
  let letGo!: () => void;
  const untilLost = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  const lose = async () => {
    if (!isOurs) return;
    isOurs = false;
    channel.close();
    await onLost();
    letGo();
  };
  const request = (options: LockOptions) =>
    new Promise<boolean>((resolve) => {
      const hold = (lock: Lock | null) => {
        if (!lock) return resolve(false);
        isOurs = true;
        resolve(true);
        return untilLost;
      };
      navigator.locks.request(NAME, options, hold).catch(() => {
        resolve(false);
        return lose();
      });
    });

  channel.onmessage = lose;
  if (steal) channel.postMessage('let go');
  const patience = () => AbortSignal.timeout(PATIENCE_WHEN_STEALING_MS);
  const taken = steal
    ? (await request({ signal: patience() })) || (await request({ steal: true }))
    : await whenFree(() => request({ ifAvailable: true }));
  if (!taken) channel.close();
  return taken;
}

/**
 * Asks again until the data are free. Only an answer counts, not the time that it takes: a busy device would seem to have another
 * window.
 */
async function whenFree(request: () => Promise<boolean>): Promise<boolean> {
  for (let left = TRIES; left > 0; left--) {
    if (await request()) return true;
    await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
  }
  return false;
}
