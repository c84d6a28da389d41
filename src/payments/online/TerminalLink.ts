/** The way to a terminal app: a command is taken at once, and what comes of it is told later. The company hears of each step. */
import type { App } from '../../app.ts';
import { messageOf } from '../../data/outcomes.ts';
import type { TerminalRequest } from './services.ts';

/** The terminal would not take a command, in its own words, or cannot go on. */
export class TerminalRefusal extends Error {
  readonly params: readonly unknown[];

  constructor(message: string, params: readonly unknown[] = []) {
    super(message);
    this.params = params;
  }
}

/** It broke off: nobody knows what came of the command. */
export class TerminalSilence extends Error {}

export interface TerminalNames {
  PaymentType: number;
  notSupported: string;
  /** The answer that comes when the terminal app breaks off. */
  error: string;
}

/** Whoever has the session can take money: it stays out of the log. */
const SESSION = /("session_uuid"\s*:\s*")[^"]*/g;

export class TerminalLink {
  readonly app: App;
  readonly request: TerminalRequest;
  #names: TerminalNames;
  /** What is waited for. */
  #waiting = new Map<string, { hear(text: string[]): void; fail(error: Error): void }>();

  constructor(app: App, names: TerminalNames, request: TerminalRequest) {
    this.app = app;
    this.request = request;
    this.#names = names;
  }

  /** Hands over a command. */
  async tell(step: string, command: string, given: readonly unknown[]): Promise<void> {
    const { cardTerminals } = this.app.device;
    if (!cardTerminals) throw new TerminalRefusal(this.#names.notSupported);
    try {
      await cardTerminals.send(command, given);
      this.log(step, 'Success');
    } catch (refusal) {
      this.log(step, 'refused', messageOf(refusal));
      throw new TerminalRefusal(messageOf(refusal));
    }
  }

  /** The texts of the answer. It may never come. */
  async ask(step: string, command: string, given: readonly unknown[], answer = command): Promise<string[]> {
    const { core, device } = this.app;
    const { error } = this.#names;
    const answered = new Promise<string[]>((hear, fail) => this.#waiting.set(answer, { hear, fail }));
    // It may fail before anybody looks at it.
    answered.catch(() => {});
    device.cardTerminals?.listen({
      [answer]: (...texts) => {
        this.log(`answer ${answer}`, texts.length > 1 ? texts[0] : undefined, texts.at(-1));
        core.run(() => this.#waiting.get(answer)?.hear(texts));
      },
      [error]: (words) => {
        this.log(`answer ${error}`, 'Error', words);
        core.run(() => {
          for (const { fail } of this.#waiting.values()) fail(new TerminalSilence(words));
        });
      },
    });
    await this.tell(step, command, given);
    return answered;
  }

  log(step: string, status?: string, response?: string): void {
    void this.app.sales.paymentTypeLogInsert({
      paymentType: this.#names.PaymentType,
      paymentRequestHeader: step,
      paymentRequestJson: JSON.stringify(this.request),
      paymentResponseStatus: status,
      paymentResponseJson: response?.replace(SESSION, '$1'),
      voucherPaymentTransactionID: this.request.transactionPaymentUniqueID,
    });
  }
}
