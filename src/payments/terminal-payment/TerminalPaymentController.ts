/**
 * Takes one payment on a terminal. Nobody leaves while it may still charge the card: where it falls silent, it is asked about the
 * payment, a few times at most. Whoever has opened the dialog keeps the attempt, and can ask again later.
 */
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { KeyTap } from '../../kit/label.ts';
import { GEIDEA, GEIDEA_NEARPAY } from '../../ui/payment/paymentKinds.ts';
import { terminalOf } from '../online/askAbout.ts';
import type { PaymentOutcome, ServiceEnd, TerminalRequest } from '../online/services.ts';
import { attemptsOf, type Terminal, TerminalLink, TerminalRefusal } from '../online/TerminalLink.ts';

export interface TerminalPaymentConfig {
  geideaPaymentInfo?: TerminalRequest;
  geideaNearpayPaymentInfo?: TerminalRequest;
}

const SECOND = 1000;

export class TerminalPaymentController extends ScreenController<TerminalPaymentConfig, ServiceEnd> {
  request!: TerminalRequest;
  terminal!: Terminal;
  /** How often it was asked what has become of the payment. */
  trialCount = 0;
  /** In seconds, until the terminal may be asked. */
  RemainingTime = 0;

  /** The terminal has been told to take the money. Until then nobody has to stay. */
  isAsked = false;

  #link!: TerminalLink;
  #timer: ReturnType<typeof setInterval> | undefined;
  #isOver = false;

  initPanel({ geideaNearpayPaymentInfo, geideaPaymentInfo }: TerminalPaymentConfig): void {
    this.request = (geideaPaymentInfo ?? geideaNearpayPaymentInfo)!;
    this.terminal = terminalOf(geideaPaymentInfo ? GEIDEA : GEIDEA_NEARPAY);
    this.#link = new TerminalLink(this.app, this.terminal, this.request);
    this.#wait();
    void this.#pay().catch((error) => this.core.messages.reportDefect(error));
  }

  get holdPaymentVerify(): boolean {
    return this.RemainingTime > 0;
  }
  get attempts() {
    return attemptsOf(this.terminal, this);
  }

  async #pay(): Promise<void> {
    try {
      await this.terminal.prepare(this.#link);
    } catch (error) {
      // The card was not asked for yet.
      return this.#refuse(error);
    }
    if (this.#isOver) return;
    this.isAsked = true;
    this.#wait();
    await this.#settle(() => this.terminal.purchase(this.#link));
  }

  /** An outcome ends the payment, whichever question it answers. */
  async #settle(ask: () => Promise<PaymentOutcome>): Promise<void> {
    let outcome: PaymentOutcome;
    try {
      outcome = await ask();
    } catch (error) {
      if (this.#isOver) return;
      // It was not asked for money. Whoever asked what became of the money has learned nothing.
      if (error instanceof TerminalRefusal && this.trialCount === 0) return this.#refuse(error);
      // It may have charged the card before it broke off.
      await this.#tellRefusal(error);
      return this.#end(undefined);
    }
    if (!outcome || this.#isOver) return this.core.redraw();
    const { reply, status } = outcome;
    if (status !== 'Approved') {
      await this.#tell(this.terminal.endings[status]);
      return this.#end({ status: status === 'NotExist' ? 'notFound' : 'refused', reply });
    }
    this.#end({ status: 'approved', reply });
  }

  async #refuse(error: unknown): Promise<void> {
    if (this.#isOver) return;
    await this.#tellRefusal(error);
    this.#end({ status: 'refused' });
  }

  #tellRefusal(error: unknown): Promise<void> {
    const isRefusal = error instanceof TerminalRefusal;
    return isRefusal ? this.#tell(error.message, error.params) : this.#tell(this.terminal.interrupted);
  }

  async #tell(message: string, params: readonly unknown[] = []): Promise<void> {
    clearInterval(this.#timer);
    await this.core.showMessage(message, params);
  }

  #end(taken: ServiceEnd | undefined): void {
    if (this.#isOver) return;
    this.#isOver = true;
    clearInterval(this.#timer);
    this.close(taken);
  }

  /** Counts down until the terminal may be asked, by the corrected clock like other times that people wait for. */
  #wait(): void {
    const { AttemptIdleTimeInSecond: seconds } = this.attempts;
    const start = this.now().getTime();
    clearInterval(this.#timer);
    this.RemainingTime = seconds;
    this.#timer = setInterval(() => {
      this.RemainingTime = Math.max(0, seconds - Math.floor((this.now().getTime() - start) / SECOND));
      if (this.RemainingTime === 0) clearInterval(this.#timer);
      this.core.redraw();
    }, SECOND);
  }

  async onPaymentLabelTap({ key }: KeyTap): Promise<void> {
    if (key !== 'paymentVerify' || this.holdPaymentVerify) return;
    if (!this.isAsked) return this.#end({ status: 'refused' });
    const { ConfirmVoucherAfterTrials, NumberOfAttempts } = this.attempts;
    if (this.trialCount < NumberOfAttempts) {
      this.trialCount++;
      this.#wait();
      void this.#settle(() => this.terminal.find(this.#link));
    } else if (ConfirmVoucherAfterTrials === 1) this.#end({ status: 'unanswered' });
    else {
      await this.#tell(this.terminal.silent);
      this.#end(undefined);
    }
  }

  /** The card may be charged at any moment. */
  onBackButtonTap(): true {
    return true;
  }
}
