import type { WorkerMessage, WorkerReply } from '../../src/platform/storage/openStorage.ts';

declare global {
  /** In the page: waits until the app has drawn what was asked of it, and has nothing left to do but wait for its user or for time to pass. */
  function settled(): Promise<void>;
}

/** Runs in the page before the app, and makes `settled`. */
export function watchWork(): void {
  /** What follows an answer, such as the next question or a drawing, has begun within so many frames. */
  const STILL = 5;
  /** Calls of the storage that it has not answered yet. */
  const open = new Set<number>();
  let latest = 0;
  const { postMessage } = Worker.prototype;
  Worker.prototype.postMessage = function (this: Worker, message: WorkerMessage) {
    if (message === 'open')
      this.addEventListener('message', ({ data }: MessageEvent<WorkerReply>) => {
        if (!('part' in data)) open.delete(data.id);
      });
    else if (message.method) {
      latest = message.id;
      open.add(latest);
    }
    postMessage.call(this, message);
  };

  const nextFrame = () => new Promise((resolve) => requestAnimationFrame(resolve));
  const isAtWork = () =>
    open.size > 0 || document.querySelector('#app[aria-busy=true], #app > .busy') !== null;
  globalThis.settled = async () => {
    let before = latest;
    for (let still = 0; still < STILL; still++) {
      await nextFrame();
      if (isAtWork() || latest !== before) still = -1;
      before = latest;
    }
  };
}
