/**
 * What the user has written and the company does not have yet, as far as anybody knows here: the entry of each conversation, and the
 * messages that are on their way. It outlives a killed app, and is his who has written it.
 */
import type { App } from '../app.ts';
import { sumOf } from '../base/arrays.ts';
import { oneAtATime } from '../base/async.ts';
import { toTolkaString } from '../base/dates.ts';
import { Conversations } from './Conversations.ts';
import type { Content, Conversation } from './messages.ts';

/** With each try it has the same number, by which the company knows it again. */
export interface Outgoing extends Content {
  NotificationID: string;
  NotificationDate: string;
  NotificationTypeID: number;
  /** For whom it was written. */
  people: readonly number[];
  /** It may have arrived: its answer was lost, or the app was killed. */
  isTried: boolean;
  /** Why the company does not want it, or why it was kept here. */
  refusal: string | null;
}

export interface Letter extends Conversation {
  /** What is in the entry. */
  entry: Content;
  /** In the order in which they were written. */
  sent: readonly Outgoing[];
}

/** More people are in the conversation now than those for whom a message was written: its writer decides. */
export const OTHERS_READ = 'othersRead';

const NOTHING: Content = { MessageText: '', ImageSrc: null };

export const isWritten = ({ ImageSrc, MessageText }: Content): boolean =>
  MessageText.trim() !== '' || ImageSrc !== null;

/** The entry holds one picture. */
export const hasRoomFor = ({ entry }: Letter, { ImageSrc }: Content): boolean =>
  ImageSrc === null || entry.ImageSrc === null;

export class Outbox {
  readonly company: Conversations;
  readonly #app: App;
  readonly #letters = new Map<string, Letter>();
  /** With this begin the names of the device settings that hold the letters. */
  readonly #prefix: string;
  readonly #alone = oneAtATime();
  /** One message is on its way, and the others follow it. */
  isSending = false;

  constructor(app: App, prefix: string) {
    const { core } = app;
    this.#app = app;
    this.company = new Conversations(app);
    this.#prefix = prefix;
    for (const name of core.settings.names) {
      const letter = name.startsWith(prefix) && core.getObjectSetting<Letter>(name);
      if (!letter) continue;
      // Nobody knows what the killed app has still sent.
      letter.sent = letter.sent.map((message) => ({ ...message, isTried: true }));
      this.#letters.set(letter.NotificationSession, letter);
    }
  }

  /** Those with something in them. */
  get letters(): Letter[] {
    return [...this.#letters.values()].filter(({ entry, sent }) => isWritten(entry) || sent.length > 0);
  }

  /** How many messages the company does not have, or does not want. */
  get unsent(): number {
    return sumOf(this.letters, ({ sent }) => sent.length);
  }

  /** What is written from now on goes to those who are in the conversation now. */
  of({ NotificationSession, people }: Conversation): Letter {
    const known = this.#letters.get(NotificationSession);
    const letter = known ?? { NotificationSession, people, entry: NOTHING, sent: [] };
    letter.people = people;
    this.#letters.set(NotificationSession, letter);
    return letter;
  }

  #change(letter: Letter, changes: Partial<Letter>): void {
    Object.assign(letter, changes);
    const isEmpty = !isWritten(letter.entry) && letter.sent.length === 0;
    this.#app.core.settings.setLater(this.#prefix + letter.NotificationSession, () =>
      isEmpty ? null : JSON.stringify(letter),
    );
  }

  write(letter: Letter, written: Partial<Content>): void {
    this.#change(letter, { entry: { ...letter.entry, ...written } });
  }

  /** What is in the entry becomes a message. */
  post(letter: Letter, NotificationTypeID: number): void {
    const { ImageSrc, MessageText } = letter.entry;
    const message: Outgoing = {
      NotificationID: crypto.randomUUID(),
      NotificationDate: toTolkaString(this.#app.core.getDate()),
      NotificationTypeID,
      people: letter.people,
      MessageText: MessageText.trim(),
      ImageSrc,
      isTried: false,
      refusal: null,
    };
    this.#change(letter, { entry: NOTHING, sent: [...letter.sent, message] });
  }

  /** One that the company does not want goes back into the entry, before what is written there. */
  takeBack(letter: Letter, message: Outgoing): void {
    const { ImageSrc, MessageText, NotificationID, refusal } = message;
    // It may be on its way again.
    if (refusal === null || !hasRoomFor(letter, message)) return;
    const text = [MessageText, letter.entry.MessageText].filter(Boolean).join('\n');
    this.write(letter, { MessageText: text, ImageSrc: letter.entry.ImageSrc ?? ImageSrc });
    this.#drop(letter, NotificationID);
  }

  tryAgain(letter: Letter, { NotificationID }: Outgoing): Promise<void> {
    this.#changeSent(letter, NotificationID, { refusal: null, people: letter.people });
    return this.deliver();
  }

  #changeSent(letter: Letter, id: string, changes: Partial<Outgoing>): void {
    const sent = letter.sent.map((one) => (one.NotificationID === id ? { ...one, ...changes } : one));
    this.#change(letter, { sent });
  }

  #drop(letter: Letter, id: string): void {
    this.#change(letter, { sent: letter.sent.filter((one) => one.NotificationID !== id) });
  }

  // On their way --------------------------------------------------------------------------------------------------------

  get isWaiting(): boolean {
    return this.#next() !== undefined;
  }

  #next(): readonly [Letter, Outgoing] | undefined {
    for (const letter of this.#letters.values()) {
      const message = letter.sent.find(({ refusal }) => refusal === null);
      if (message) return [letter, message];
    }
    return undefined;
  }

  /** Sends all that waits, one after another, until nobody answers. */
  async deliver(): Promise<void> {
    this.#settle();
    await this.#alone(async () => {
      try {
        if (!this.isWaiting || !(await this.company.knowsHim())) return;
        await this.company.takeUp();
        for (let next = this.#next(); next; next = this.#next()) if (!(await this.#send(...next))) return;
      } finally {
        this.isSending = false;
      }
    });
  }

  /** A company may refuse a message because it has it already. */
  #settle(): void {
    for (const letter of this.letters)
      for (const message of letter.sent)
        if (message.refusal !== null && this.#hasArrived(letter, message))
          this.#drop(letter, message.NotificationID);
  }

  /** Whether the company has answered. */
  async #send(letter: Letter, message: Outgoing): Promise<boolean> {
    const { NotificationID, isTried, people } = message;
    letter.people = this.company.peopleOf(letter);
    if (letter.people.some((id) => !people.includes(id))) {
      this.#changeSent(letter, NotificationID, { refusal: OTHERS_READ });
      return true;
    }
    this.isSending = true;
    const before = isTried ? await this.company.refreshMessages(letter) : undefined;
    if (before?.ok && this.#hasArrived(letter, message)) {
      this.#drop(letter, NotificationID);
      return true;
    }
    this.#changeSent(letter, NotificationID, { isTried: true });
    // A killed app has to know its number, or it would be written anew. On a full device it goes all the same.
    await this.#app.data.saveSettings().catch(() => {});
    const sent = before?.ok === false ? before : await this.company.send(letter, message);
    if (sent.ok) this.#drop(letter, NotificationID);
    else if (sent.reason === 'refused') this.#changeSent(letter, NotificationID, { refusal: sent.message });
    return sent.ok || sent.reason === 'refused';
  }

  #hasArrived(letter: Letter, { NotificationID }: Outgoing): boolean {
    const known = this.company.messagesOf(letter) ?? [];
    return known.some((one) => one.NotificationID === NotificationID);
  }
}
