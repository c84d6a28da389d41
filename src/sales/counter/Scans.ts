/** The codes that are scanned or typed at the counter. They come faster than anything can be asked: each waits for its turn, and has one. */
import { queue } from '../../base/async.ts';
import type { POSInvoiceController } from './POSInvoiceController.ts';

export class Scans {
  /** What is being counted just now. */
  counting: Promise<unknown> = Promise.resolve();
  #waiting: string[] = [];
  #takingOff: Promise<unknown> = Promise.resolve();
  #inTurn = queue();
  #screen: POSInvoiceController;

  constructor(screen: POSInvoiceController) {
    this.#screen = screen;
  }

  /** Ends when it has counted, here or at the next counter. */
  take(code: string): Promise<void> {
    this.#waiting.push(code);
    // The customer signs for all that he takes.
    const { core, saving } = this.#screen;
    const dialog = core.getActiveModal();
    if (saving && dialog?.type === 'signature') core.closeModal(dialog);
    return this.#inTurn(() => this.#next());
  }

  /** Whatever puts another invoice on the screen: codes that came before it still go on the first one, and those after it on the next. */
  between<Result>(turn: () => Promise<Result>): Promise<Result> {
    return this.#inTurn(turn);
  }

  /** While goods are taken off, which a supervisor may have to allow, others wait: they are not among them. */
  whileTakenOff<Result>(work: () => Promise<Result>): Promise<Result> {
    const done = work();
    this.#takingOff = done.catch(() => {});
    return done;
  }

  /** Until all that came before is on its invoice, and that one on the screen. */
  settled(): Promise<void> {
    return this.#inTurn(() => {});
  }

  async #next(): Promise<void> {
    // Where the invoice is being saved, this one goes on the next; or on this one, if it is not saved after all.
    await this.#screen.saving?.catch(() => {});
    await this.#takingOff;
    const code = this.#waiting.shift();
    if (code === undefined) return;
    const counted = this.#screen.count(code);
    this.counting = counted.catch(() => {});
    await counted;
  }

  /** Those that still wait go to another counter. */
  handOver(): string[] {
    return this.#waiting.splice(0);
  }
}
