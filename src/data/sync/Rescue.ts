/**
 * The user can delete what his browser has stored while the app is open. It would go on then, and save into files that nobody
 * will find again. So all work is sent at once, and the app begins anew as soon as he is at home.
 */
import type { App } from '../../app.ts';
import { Scope } from '../tables/sync.ts';
import { isFree } from './schedule.ts';

const LOOK_EVERY_MS = 60_000;

export class Rescue {
  #app: App;
  #isAtWork = false;
  #isTold = false;
  /** Pictures for the company whose files went with the data. */
  readonly #lostPictures = new Set<string>();

  constructor(app: App) {
    this.#app = app;
  }

  /** Begins at the start of the app, once. */
  watch(): void {
    setInterval(() => this.#app.core.run(() => this.look()), LOOK_EVERY_MS);
  }

  /** Called every minute, and with each document that is saved. */
  async look(): Promise<void> {
    if (this.#isAtWork || (await this.#app.data.isThere())) return;
    this.#isAtWork = true;
    try {
      await this.#rescue();
    } finally {
      this.#isAtWork = false;
    }
  }

  async #rescue(): Promise<void> {
    const { conversations, core, device, platform, sync } = this.#app;
    // The user may close the app before the company can be reached.
    await device.keepDeviceId();
    await this.#noteLostPictures();
    // What cannot be sent gets its second copy, which is there after a new start. That needs a network as well.
    const sent = await sync.runScope(Scope.UploadWithPictures);
    if (!sent.ok || !(await sync.connect({ silent: true })).ok) {
      if (!this.#isTold) void core.showMessage('dataDeleted');
      this.#isTold = true;
      return;
    }
    // A message that cannot be sent must not keep him in an app that forgets what he does.
    await conversations.sendWaiting().catch((error) => core.messages.logDefect(error));
    if (!isFree(this.#app)) return;
    const lost = await this.#losses();
    if (lost.length === 0) await core.showMessage('beginsAnew');
    else await core.showMessage('beginsAnewWithLoss', [this.#app.utils.series(lost)]);
    platform.device.restart();
  }

  async #noteLostPictures(): Promise<void> {
    const { core, device } = this.#app;
    const listed = await device.getFiles('images');
    const present = new Set(listed.ok ? listed.names : []);
    for (const id of await core.images.readyToSend()) if (!present.has(id)) this.#lostPictures.add(id);
  }

  /** What is neither with the company nor there after the new start, in the user's words. */
  async #losses(): Promise<string[]> {
    const { conversations, core, tolka } = this.#app;
    const counts = {
      lostPictures: this.#lostPictures.size + core.images.refused.length,
      lostWork: core.screens.runtime.countAside + tolka.inProcessInvoices.Invoices.length,
      lostMessages: await conversations.unsent(),
    };
    return Object.entries(counts).flatMap(([key, count]) => (count > 0 ? [core.getText(key, [count])] : []));
  }
}
