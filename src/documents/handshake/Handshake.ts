/**
 * Hands something from one device to another, such as goods from van to van. The two never meet: each leaves messages for the other with the
 * company. A message can be lost, late or repeated, and either app killed at any moment; in the end exactly one of the two has what was handed over.
 *
 * It knows no screen and no network. `mailbox` carries the messages, and `ledger` keeps what must outlive the app:
 *
 *   const handshake = new Handshake({ mailbox, ledger });
 *   handshake.offer({ id, lines });  // after the ledger has noted it
 *   await handshake.turn();          // once a second, on both devices
 *   await handshake.accept();        // the other one, who sees `theirs`
 *
 * Where the two should know of each other before anything is chosen, both say first what they want: `handshake.meet('giver')` on one device, and
 * `handshake.meet('taker')` on the other. They see each other when both are there (`isMet`).
 *
 * Three rules make it safe. Who gives notes his offer before it is sent, and only the answer of his partner ends it: he repeats it until then.
 * Who receives keeps his answer before he sends it, and says the same whenever he is asked again. And what was taken is taken, however late
 * the other one hears of it.
 */
import { queue } from '../../base/async.ts';

/** What a message says, by the numbers that the company service knows. */
export const Signal = {
  /** He has left, or does not want it. */
  left: 0,
  /** He has something to give. */
  calls: 1,
  /** He is there, and ready to take it. */
  isThere: 2,
  /** With lines: take these. Without: they are taken. */
  handed: 3,
} as const;

export interface Offer<Line> {
  /** Empty where a message is about no offer. */
  id: string;
  lines: readonly Line[];
}

export interface Message<Line> extends Offer<Line> {
  state: number;
}

export interface Mailbox<Line> {
  /** False when nobody knows whether it has arrived. */
  send(message: Message<Line>): Promise<boolean>;
  /** The oldest message of the partner, or the oldest own one that he has not read. It is gone then. False when nobody answers. */
  read(whose: 'partner' | 'own'): Promise<Message<Line> | undefined | false>;
  /** Takes back whatever the partner has not read. */
  clear(): Promise<unknown>;
}

/**
 * How an own offer stands. While it is "offered" nobody has the goods; "withdrawn" says that he wants them back. They are his again when it is
 * "released", since his partner has never read it, or "back" by the partner's answer.
 */
export type Given = 'offered' | 'withdrawn' | 'released' | 'back' | 'given';
/** What he has answered to an offer of his partner. */
export type Answered = 'taken' | 'refused';

export interface Ledger<Line> {
  /** Nothing of what was neither offered nor answered here. */
  find(id: string): Promise<Given | Answered | undefined>;
  /** An own offer stands in another way now. Even what has come back can turn out to be given. */
  settle(id: string, standing: Given): Promise<unknown>;
  /** Takes what the partner offers. False when it could not be saved, which the user knows. */
  take(offer: Offer<Line>): Promise<boolean>;
  refuse(id: string): Promise<unknown>;
  /** The partner was told what has become of his offer. */
  answered(id: string): Promise<unknown>;
}

interface OwnOffer<Line> extends Offer<Line> {
  standing: Given;
}

/** What was still open between the two when the app was closed. */
export interface Unfinished<Line> {
  own?: readonly OwnOffer<Line>[];
  /** Taken, and the partner may not know. */
  taken?: readonly Offer<Line>[];
}

/** After so many turns without an answer an offer is told again. */
export const PATIENCE = 10;

/** What somebody wants who waits for the other one. */
export type Role = 'giver' | 'taker';

export class Handshake<Line> {
  /** What his partner gives, until he has answered. */
  theirs: Offer<Line> | undefined;
  /** How the last one has ended: his own is given or back, his partner has left, or both want to give. */
  end: 'given' | 'back' | 'left' | 'bothGive' | undefined;
  /** Who gives and who takes have found each other. */
  isMet = false;
  isOnline = true;

  readonly #mailbox: Mailbox<Line>;
  readonly #ledger: Ledger<Line>;
  /** His own offers without an answer. */
  readonly #open: Map<string, OwnOffer<Line>>;
  /** Offers that his partner may have read: those that were told, unless they have come back unread each time. */
  readonly #seen: Set<string>;
  /** What he wants back and nobody has read: his again as soon as the other one has been told. */
  readonly #unread = new Set<string>();
  /** Offers that lie in the mailbox, as far as he knows. */
  readonly #told = new Set<string>();
  readonly #answers: Map<string, Answered>;
  readonly #inTurn = queue();
  #turnsSinceTold = 0;
  #role: Role | undefined;
  /** Whoever calls is told each time that he is there. */
  #isCalled = false;

  constructor(
    { ledger, mailbox }: { mailbox: Mailbox<Line>; ledger: Ledger<Line> },
    { own = [], taken = [] }: Unfinished<Line> = {},
  ) {
    this.#mailbox = mailbox;
    this.#ledger = ledger;
    this.#open = new Map(own.map((offer) => [offer.id, offer]));
    this.#seen = new Set(this.#open.keys());
    this.#answers = new Map(taken.map(({ id }) => [id, 'taken']));
  }

  /** What he gives, as long as it is not his again. */
  get own(): OwnOffer<Line> | undefined {
    return [...this.#open.values()].find(({ standing }) => standing !== 'released');
  }

  /** His partner may not know yet what he has answered. */
  get hasToAnswer(): boolean {
    return this.#answers.size > 0;
  }

  /** Looks for his partner, who has to want the opposite. */
  meet(role: Role): void {
    this.#role = role;
    this.#turnsSinceTold = 0;
  }

  /** He does not look for him any more. What was offered to him meanwhile he does not want. */
  leave(): Promise<void> {
    return this.#inTurn(async () => {
      if (!this.#role) return;
      this.isOnline = true;
      await this.#hearAll();
      this.#part();
      await this.#mailbox.clear();
      if (this.theirs) await this.#refuse(this.theirs);
      else this.isOnline = await this.#mailbox.send({ id: '', state: Signal.left, lines: [] });
    });
  }

  #part(): void {
    this.#role = undefined;
    this.#isCalled = false;
    this.isMet = false;
  }

  offer(offer: Offer<Line>): void {
    this.#part();
    this.#open.set(offer.id, { ...offer, standing: 'offered' });
    this.#turnsSinceTold = 0;
  }

  /** Says what is to be said, and hears what there is. */
  turn(): Promise<void> {
    return this.#inTurn(async () => {
      this.isOnline = true;
      const hasToTell = this.#open.size > 0 || this.#isCalling;
      if (hasToTell && this.#turnsSinceTold++ % PATIENCE === 0) await this.#tell();
      if (this.isOnline) await this.#hearAll();
      if (this.isOnline) await this.#answer();
    });
  }

  /** Takes the offer that he has seen, unless his partner has left meanwhile, or offers something else. */
  accept(id = this.theirs?.id): Promise<'taken' | 'left' | 'offline' | 'notSaved'> {
    return this.#inTurn(async () => {
      this.isOnline = true;
      await this.#hearAll();
      if (!this.isOnline) return 'offline';
      const offer = this.theirs;
      if (!offer || offer.id !== id) return 'left';
      if (!(await this.#ledger.take(offer))) return 'notSaved';
      await this.#reply(offer, 'taken');
      return 'taken';
    });
  }

  refuse(id = this.theirs?.id): Promise<void> {
    return this.#inTurn(async () => {
      const offer = this.theirs;
      if (!offer || offer.id !== id) return;
      this.isOnline = true;
      await this.#refuse(offer);
    });
  }

  async #refuse(offer: Offer<Line>): Promise<void> {
    await this.#ledger.refuse(offer.id);
    await this.#reply(offer, 'refused');
  }

  /** Wants his own offer back. When his partner has never read it, it is his again at once; else the partner has to answer. */
  withdraw(): Promise<void> {
    return this.#inTurn(async () => {
      const { own } = this;
      if (!own) return;
      await this.#settle(own.id, 'withdrawn');
      this.isOnline = true;
      await this.#takeBack();
      if (!this.#seen.has(own.id)) this.#unread.add(own.id);
      this.#turnsSinceTold = 1;
      await this.#tell();
    });
  }

  get #isCalling(): boolean {
    return this.#role === 'giver' && !this.isMet;
  }

  // Said ------------------------------------------------------------------------------------------------------------

  /** Takes back what his partner has not read. He may have read an earlier one of the same offer, and be out of reach since. */
  async #takeBack(): Promise<void> {
    const unread = new Set<string>();
    for (;;) {
      const back = await this.#mailbox.read('own');
      if (back === false) this.isOnline = false;
      if (!back) break;
      if (back.lines.length > 0) unread.add(back.id);
    }
    for (const id of this.#told) if (!unread.has(id)) this.#seen.add(id);
    this.#told.clear();
  }

  async #tell(): Promise<void> {
    // Nobody has to read it twice.
    if (this.#told.size > 0) await this.#takeBack();
    await this.#mailbox.clear();
    for (const { id, lines, standing } of this.#open.values()) {
      const message =
        standing === 'offered' ? { id, lines, state: Signal.handed } : { id, lines: [], state: Signal.left };
      if (standing === 'offered') this.#told.add(id);
      this.isOnline = await this.#mailbox.send(message);
      if (!this.isOnline) {
        this.#turnsSinceTold = 0;
        return;
      }
      // Whoever accepts it now hears of that first.
      if (this.#unread.delete(id)) await this.#settle(id, 'released');
    }
    if (this.#isCalling) this.isOnline = await this.#mailbox.send({ id: '', state: Signal.calls, lines: [] });
  }

  #reply({ id }: Offer<Line>, answer: Answered): Promise<void> {
    this.#part();
    this.theirs = undefined;
    this.#answers.set(id, answer);
    return this.#answer();
  }

  async #answer(): Promise<void> {
    if (this.#isCalled) {
      this.isOnline = await this.#mailbox.send({ id: '', state: Signal.isThere, lines: [] });
      if (!this.isOnline) return;
      this.#isCalled = false;
    }
    for (const [id, answer] of this.#answers) {
      const state = answer === 'taken' ? Signal.handed : Signal.left;
      this.isOnline = await this.#mailbox.send({ id, state, lines: [] });
      if (!this.isOnline) return;
      this.#answers.delete(id);
      await this.#ledger.answered(id);
    }
  }

  // Heard -----------------------------------------------------------------------------------------------------------

  async #hearAll(): Promise<void> {
    for (;;) {
      const message = await this.#mailbox.read('partner');
      if (message === false) this.isOnline = false;
      if (!message) return;
      await this.#hear(message);
    }
  }

  /** Before anything is offered. What comes late, or from an earlier time, says nothing. */
  #meets(state: number): void {
    if (state === Signal.calls && this.#role === 'taker') {
      this.#isCalled = true;
      this.isMet = true;
    } else if (this.#isCalling && state === Signal.isThere) {
      this.isMet = true;
    } else if (this.#isCalling && state === Signal.calls) {
      this.#part();
      this.end = 'bothGive';
    } else if (this.isMet && state === Signal.left && !this.theirs) {
      this.#part();
      this.end = 'left';
    }
  }

  async #hear({ id, lines, state }: Message<Line>): Promise<void> {
    if (!id) return this.#meets(state);
    const standing = await this.#ledger.find(id);
    const isHanded = state === Signal.handed;
    if (standing === 'taken' || standing === 'refused') {
      // He has not heard the answer.
      this.#answers.set(id, standing);
    } else if (standing) {
      if (standing !== 'given') await this.#settle(id, isHanded ? 'given' : 'back');
    } else if (isHanded) {
      // An offer stays as he has seen it, whatever is told again under its name.
      if (lines.length > 0 && this.theirs?.id !== id) this.theirs = { id, lines };
    } else {
      // Whatever still comes of it is too late.
      await this.#ledger.refuse(id);
      this.#answers.set(id, 'refused');
      if (this.theirs?.id !== id) return;
      this.theirs = undefined;
      this.end = 'left';
    }
  }

  async #settle(id: string, standing: Given): Promise<void> {
    const before = this.own;
    await this.#ledger.settle(id, standing);
    const offer = this.#open.get(id);
    if (standing === 'given' || standing === 'back') this.#open.delete(id);
    else if (offer) this.#open.set(id, { ...offer, standing });
    if (before?.id === id && !this.own) this.end = standing === 'given' ? 'given' : 'back';
  }
}
