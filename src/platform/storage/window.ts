/**
 * Lets one window at a time work with the databases. A second one says so, and can take over:
 *
 *   const isOurs = await takeWindow({ onLost: () => storage.close() });
 *
 * `steal` asks the window that has the data to let go. It gets the time to end its commit; a window that does not
 * answer loses them all the same. `onLost` runs in the window that has lost the data.
 */
const NAME = 'tolka-data';

/** A page that was reloaded or closed a moment ago may still hold the data. */
const PATIENCE_MS = 500;
const PATIENCE_WHEN_STEALING_MS = 5_000;

export interface WindowOptions {
  steal?: boolean;
  onLost: () => Promise<void> | void;
}

/** Answers whether the data are ours now. */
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
      const hold = () => {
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
  const patience = AbortSignal.timeout(steal ? PATIENCE_WHEN_STEALING_MS : PATIENCE_MS);
  const taken = (await request({ signal: patience })) || (steal && (await request({ steal: true })));
  if (!taken) channel.close();
  return taken;
}
