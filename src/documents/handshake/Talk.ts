/**
 * What two salesmen are told and asked while something goes from one phone to the other, whatever it is. `Handshake` sees to it that it ends up with
 * one of them; here each of them hears how it stands, answers, and leaves.
 *
 *   readonly talk = new Talk<Line>(this, { messages: { … }, … });
 *   refreshIntervalPerSecound = () => this.talk.turn();
 *   onBackButtonTap = () => this.talk.back();
 */
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Titlebar } from '../../core/screens/screen.ts';
import { tellWhy } from '../../data/outcomes.ts';
import type { Answered, Handshake, Offer, Unfinished } from './Handshake.ts';
import './texts.ts';

/** The names of its messages. Each gets what is handed over, such as "3 items", and the first name of the other one. */
export interface TalkMessages {
  /** Questions: whether he takes it, rejects it, or wants back what he has offered. */
  takes: string;
  rejects: string;
  withdraws: string;
  /** It has gone from one to the other: boxes on both phones. */
  given: string;
  taken: string;
  /** The other one has not taken it, or does not give it after all. */
  notTaken: string;
  cancelled: string;
  /** The other one has left before anything was offered to him. */
  gone?: string;
  /** What he has done himself. */
  withdrawn: string;
  rejected: string;
}

export interface TalkSubject<Line> {
  messages: TalkMessages;
  /** The first name of the other one. */
  name: () => string;
  /** What is handed over, in a few words. */
  total: () => string;
  /** The moment at which the company may want a synchronisation. */
  event: string;
  /** What has to be agreed on before it is his. */
  mayTake?: () => Promise<boolean>;
  /** Keeps more of his "no" than that he has said it. False when that could not be saved. */
  reject?: (offer: Offer<Line>) => Promise<boolean>;
  /** What else he can go on with, by the keys of the last box. */
  keys?: Readonly<Record<string, () => unknown>>;
  /** The page on which the two hear of each other. */
  titlebar: (isSender: boolean) => Titlebar;
  /** What the screen drops when he goes back to where he chooses a colleague. */
  forget: () => void;
  /** He stays there after he has taken something back. */
  staysAfterwards?: true;
}

export class Talk<Line> {
  /** Since he has handed something over, or waits for it. */
  handshake: Handshake<Line> | undefined;
  isSender = false;
  /** What he has said to the offer of the other one, who may not know yet. */
  answer: Answered | undefined;

  readonly #screen: ScreenController;
  readonly #subject: TalkSubject<Line>;
  /** What goes from one to the other, or went last. */
  #offer: Offer<Line> | undefined;
  #isTelling = false;
  /** As long as he is asked something: how many dialogs were open before. */
  #dialogsBefore: number | undefined;
  /** He has taken it back himself. */
  #isWithdrawn = false;

  constructor(screen: ScreenController, subject: TalkSubject<Line>) {
    this.#screen = screen;
    this.#subject = subject;
  }

  /** Whether the company answers, through which the two reach each other. */
  async isConnected(): Promise<boolean> {
    const { core, sync } = this.#screen;
    const connected = await core.busy('Loading', () => sync.connect({ silent: true }));
    if (!connected.ok) await tellWhy(core, connected);
    return connected.ok;
  }

  /** From now on the two phones hear of each other. */
  begin(handshake: Handshake<Line>, isSender: boolean, { taken = [] }: Unfinished<Line> = {}): void {
    this.handshake = handshake;
    this.isSender = isSender;
    this.#offer = handshake.own ?? (this.answer && taken[0]);
    // A killed app comes back here.
    this.#screen.core.addRuntime(this.#screen, 'talks', {});
    this.show();
  }
  show(): void {
    this.#screen.openPage({ name: 'talk', titlebar: this.#subject.titlebar(this.isSender) });
  }

  /** Both phones list the same, so that the two can be compared. They still do when it has gone over. */
  get lines(): readonly Line[] {
    const { handshake, isSender } = this;
    this.#offer = (isSender ? handshake?.own : handshake?.theirs) ?? this.#offer;
    return this.#offer?.lines ?? [];
  }

  /** Back to where he chooses a colleague. What is open between the two stays so; meanwhile he can deal with others. */
  startAnew(): void {
    const screen = this.#screen;
    this.handshake = undefined;
    this.#offer = undefined;
    this.answer = undefined;
    this.#isWithdrawn = false;
    this.#isTelling = false;
    this.#subject.forget();
    screen.core.addRuntime(screen, 'talks');
    screen.containerList = [];
    screen.page = undefined;
    screen.openPage({ name: 'partners', titlebar: screen.definition.titlebar });
  }

  /** Once a second, as long as he is here. */
  async turn(): Promise<void> {
    const { handshake } = this;
    const { core } = this.#screen;
    // After a restart he has to sign in first: how it has ended is told to nobody else.
    if (!handshake || core.activePanel?.panelCode === 'core-login') return;
    await handshake.turn();
    core.redraw();
    this.#screen.run(() => this.tellEnd());
  }

  async asks(question: string): Promise<boolean> {
    const { name, total } = this.#subject;
    const { core } = this.#screen;
    return (await this.#asked(() => core.showConfirmMessage(question, [total(), name()]))) === true;
  }

  /** The other one may end it before he, or his supervisor, has answered. */
  async #asked<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
    this.#dialogsBefore = this.#screen.core.modalPanels.length;
    try {
      return await ask();
    } finally {
      this.#dialogsBefore = undefined;
    }
  }

  /** Tells how it has ended, once. */
  async tellEnd(): Promise<unknown> {
    const { handshake } = this;
    const { core } = this.#screen;
    const { messages, name, staysAfterwards } = this.#subject;
    if (!handshake || this.#isTelling) return undefined;
    const isAnswered = this.answer !== undefined && !handshake.hasToAnswer;
    // Nothing is left to be asked.
    if (isAnswered || handshake.end)
      while (core.modalPanels.length > (this.#dialogsBefore ?? Number.POSITIVE_INFINITY))
        core.removePanelModal();
    if (isAnswered) {
      if (this.answer === 'taken') return this.#finish(messages.taken);
      core.tell(messages.rejected, [name()]);
      return core.removePanel(this.#screen);
    }
    const { end } = handshake;
    if (!end) return undefined;
    this.#isTelling = true;
    handshake.end = undefined;
    if (end === 'given') return this.#finish(messages.given);
    if (end === 'bothGive') {
      await core.showMessage('ExchangeBothSendError', [name()]);
      return this.startAnew();
    }
    if (end === 'back' && this.#isWithdrawn) {
      core.tell(messages.withdrawn);
      return staysAfterwards ? this.startAnew() : core.removePanel(this.#screen);
    }
    const { cancelled, gone = cancelled, notTaken } = messages;
    const leaves = this.isSender ? gone : cancelled;
    await core.showMessage(end === 'left' ? leaves : notTaken, [name()]);
    return core.removePanel(this.#screen);
  }

  /** Until he has read it, the phone answers the other one, who may not have heard everything. */
  async #finish(tplMessage: string): Promise<void> {
    const { core, sync } = this.#screen;
    const { event, keys = {}, name, total } = this.#subject;
    this.#isTelling = true;
    const LabelData: Ended = { keys: Object.keys(keys), total: total(), name: name() };
    const answer = await core.showNewMessageBox({ tplMessage, LabelData });
    core.removePanel(this.#screen);
    await keys[answer?.key ?? '']?.();
    core.run(() => sync.checkSyncEvent(event));
  }

  // What he answers ---------------------------------------------------------------------------------------------------

  async onTap(key: string): Promise<void> {
    if (key === 'Confirm') await this.#confirm();
    else if (key === 'Reject') await this.#reject(this.#subject.reject);
    else await this.back();
  }

  async #confirm(): Promise<void> {
    const { core } = this.#screen;
    const { mayTake, messages } = this.#subject;
    const handshake = this.handshake!;
    // It is in his books: only the other one has to hear of it.
    if (this.answer) {
      await core.busy('Loading', () => handshake.turn());
      return void (await this.tellEnd());
    }
    const seen = handshake.theirs?.id;
    if (!(await this.asks(messages.takes)) || (mayTake && !(await this.#asked(mayTake)))) return;
    const end = await core.busy('Loading', () => handshake.accept(seen));
    if (end === 'taken') this.answer = end;
    if (end === 'offline') await core.showMessage('exchangeOffline');
    else await this.tellEnd();
  }

  async #reject(keep: TalkSubject<Line>['reject']): Promise<void> {
    const { core } = this.#screen;
    const handshake = this.handshake!;
    const offer = handshake.theirs;
    if (!offer || !(await this.asks(this.#subject.messages.rejects)) || handshake.theirs?.id !== offer.id)
      return;
    const isKept = await core.busy('Loading', async () => {
      if (keep && !(await keep(offer))) return false;
      await handshake.refuse(offer.id);
      return true;
    });
    if (!isKept) return;
    this.answer = 'refused';
    await this.tellEnd();
  }

  // The way out -------------------------------------------------------------------------------------------------------

  /** The back key, once the two talk. */
  async back(): Promise<void> {
    const { handshake } = this;
    if (!handshake) return this.startAnew();
    if (handshake.own) return this.#withdraw(handshake);
    if (handshake.theirs) return this.#reject(undefined);
    if (this.answer) {
      if (await this.asks('leaveUntold')) this.startAnew();
      return;
    }
    await this.#screen.core.busy('Loading', () => handshake.leave());
    this.startAnew();
  }

  async #withdraw(handshake: Handshake<Line>): Promise<void> {
    if (handshake.own?.standing === 'withdrawn') {
      if (await this.asks('leaveExchange')) this.startAnew();
      return;
    }
    if (!(await this.asks(this.#subject.messages.withdraws)) || !handshake.own) return;
    this.#isWithdrawn = true;
    await this.#screen.core.busy('Loading', () => handshake.withdraw());
    await this.tellEnd();
  }
}

/** For the box at the end. */
export interface Ended {
  keys: readonly string[];
  total: string;
  name: string;
}
