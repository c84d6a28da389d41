/**
 * What all terminal apps that take cards have in common, and the way to them: a command is taken at once, and what comes of it is told later.
 * The company hears of each step.
 */
import type { App } from '../../app.ts';
import { toInt } from '../../core/utils/numbers.ts';
import { messageOf } from '../../data/outcomes.ts';
import type { PaymentOutcome, TerminalRequest } from './services.ts';
import './terminalMessages.ts';

/** The terminal would not take a command, in its own words, or cannot go on. */
export class TerminalRefusal extends Error {
  readonly params: readonly unknown[];

  constructor(message: string, params: readonly unknown[] = []) {
    super(message);
    this.params = params;
  }
}

/** The terminal app broke off: nobody knows what came of the command. */
export class TerminalSilence extends Error {}

/** How a terminal app is made ready, how it takes money, and how it is asked what became of it. */
export interface Terminal {
  PaymentType: number;
  /** What the log says of a command that was taken. */
  accepted?: string;
  notSupported: string;
  /** The answer that comes when the terminal app breaks off. */
  error: string;
  /** The member of `app.tolka` in which its parameters lie. */
  setting: 'geideaSetting' | 'geideaNearpaySetting';
  /** The message that it has broken off. */
  interrupted: string;
  /** What is told of a payment that was not made, and of one that nobody knows of however often it was asked about. */
  endings: Readonly<Record<'Aborted' | 'Declined' | 'Failed' | 'NotExist', string>>;
  silent: string;
  prepare(link: TerminalLink): Promise<void>;
  purchase(link: TerminalLink): Promise<PaymentOutcome>;
  find(link: TerminalLink): Promise<PaymentOutcome>;
  /** What documents tell of a payment, in an answer that is about more. */
  receiptIn(answer: string, paymentUniqueID: string): string;
}

/** What the company has set for the terminal. */
export const parametersOf = ({ setting }: Pick<Terminal, 'setting'>, { app }: Pick<TerminalLink, 'app'>) =>
  (app.tolka[setting] ?? {}) as Record<string, unknown>;

/** How often a terminal that falls silent is asked, and what becomes of the document then. */
export const attemptsOf = (terminal: Terminal, link: Pick<TerminalLink, 'app'>) => {
  const parameters = parametersOf(terminal, link);
  const number = (name: string, otherwise: number) => toInt(String(parameters[name] ?? otherwise));
  return {
    NumberOfAttempts: number('NumberOfAttempts', 3),
    AttemptIdleTimeInSecond: number('AttemptIdleTimeInSecond', 30),
    /** 1: the document is wanted although the terminal has fallen silent. */
    ConfirmVoucherAfterTrials: number('ConfirmVoucherAfterTrials', 1),
  };
};

/** Whoever has the session can take money: it stays out of the log. */
const SESSION = /("session_uuid"\s*:\s*")[^"]*/g;

/** An answer, and what it says of the command in a word. */
export interface TerminalAnswer {
  status?: string | undefined;
  text: string;
}

const plainAnswer = (texts: readonly string[]): TerminalAnswer => ({
  status: texts.length > 1 ? texts[0] : undefined,
  text: texts.at(-1) ?? '',
});

interface AnswerOptions {
  /** The name by which it is told, where that is not the command's. */
  answer?: string;
  /** Nothing where it speaks of another payment: such an answer came too late for its own question. */
  read?(texts: readonly string[]): TerminalAnswer | undefined;
}

export class TerminalLink {
  readonly app: App;
  readonly request: TerminalRequest;
  #terminal: Terminal;
  /** The answers that are waited for. */
  #waiting = new Map<string, { hear(answer: TerminalAnswer): void; fail(error: Error): void }>();

  constructor(app: App, terminal: Terminal, request: TerminalRequest) {
    this.app = app;
    this.request = request;
    this.#terminal = terminal;
  }

  /** Hands over a command. Some are answered by being taken: `taken` is what that means. */
  async tell(step: string, command: string, given: readonly unknown[], taken?: string): Promise<void> {
    const { cardTerminals } = this.app.device;
    if (!cardTerminals) throw new TerminalRefusal(this.#terminal.notSupported);
    try {
      await cardTerminals.send(command, given);
      this.log(step, taken ? 'Success' : this.#terminal.accepted, taken);
    } catch (refusal) {
      this.log(step, 'refused', messageOf(refusal));
      throw new TerminalRefusal(messageOf(refusal));
    }
  }

  /** What it answers, which may never come. */
  async ask(
    step: string,
    command: string,
    given: readonly unknown[],
    { answer = command, read = plainAnswer }: AnswerOptions = {},
  ): Promise<TerminalAnswer> {
    const { core, device } = this.app;
    const { error } = this.#terminal;
    const answered = new Promise<TerminalAnswer>((hear, fail) => this.#waiting.set(answer, { hear, fail }));
    // It may fail before anybody looks at it.
    answered.catch(() => {});
    device.cardTerminals?.listen({
      [answer]: (...texts) => {
        const told = read(texts);
        if (!told) return;
        this.log(`answer ${answer}`, told.status, told.text);
        core.run(() => this.#waiting.get(answer)?.hear(told));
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
      paymentType: this.#terminal.PaymentType,
      paymentRequestHeader: step,
      paymentRequestJson: JSON.stringify(this.request),
      paymentResponseStatus: status,
      paymentResponseJson: response?.replace(SESSION, '$1'),
      voucherPaymentTransactionID: this.request.transactionPaymentUniqueID,
    });
  }
}
