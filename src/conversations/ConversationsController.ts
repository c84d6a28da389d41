/**
 * What people of the company write to each other, for the whole app (`app.conversations`): a message that was written without a network
 * goes out wherever its writer is by then.
 */
import type { App } from '../app.ts';
import type { Outbox } from './Outbox.ts';

export class ConversationsController {
  readonly #app: App;
  /** One for each user of the device, by the name under which it is kept: two would send his messages twice. */
  readonly #outboxes = new Map<string, Outbox>();

  constructor(app: App) {
    this.#app = app;
  }

  get #name(): string {
    const { core } = this.#app;
    return `Letter ${core.getIntSetting('ownerId', 0)} ${core.getIntSetting('HHUserID', 0)} `;
  }

  /** That of whoever uses the device now. */
  async outbox(): Promise<Outbox> {
    const { Outbox } = await import('./Outbox.ts');
    const name = this.#name;
    const outbox = this.#outboxes.get(name) ?? new Outbox(this.#app, name);
    this.#outboxes.set(name, outbox);
    return outbox;
  }

  /** How many of his messages the company does not have. Who has written none loads nothing for it. */
  async unsent(): Promise<number> {
    const name = this.#name;
    const hasWritten =
      this.#outboxes.has(name) || this.#app.core.settings.names.some((one) => one.startsWith(name));
    return hasWritten ? (await this.outbox()).unsent : 0;
  }

  async sendWaiting(): Promise<void> {
    if ((await this.unsent()) > 0) await (await this.outbox()).deliver();
  }
}
