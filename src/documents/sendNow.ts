import type { App } from '../app.ts';

/**
 * Sends a document as soon as it is saved, with all that waits: a step for `follow` of `confirmDocument`, which tells what has come of it when the
 * others are done. The document is saved, whatever that is, so only a failure stands in the way. The log of the company's engineers knows the
 * upload by `name`.
 */
export const sendNow =
  ({ core, sync }: App, name: string) =>
  async (): Promise<() => unknown> => {
    const sent = await sync.fullUpload({ uploadImage: 1 });
    return () => (sent.ok ? core.tell('finishUpload') : sync.explain(sent, { name }));
  };
