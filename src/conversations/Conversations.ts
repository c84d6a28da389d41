/** What the company tells of its people and of what they write to each other. It is asked quietly; what it told last stays in sight. */
import type { App } from '../app.ts';
import { sumOf } from '../base/arrays.ts';
import { keepFigures, keptFigures } from '../core/product/keptFigures.ts';
import { askOwnerUser, askUnreadMessages, unreadMessages } from '../core/product/unreadMessages.ts';
import type { Failure, Outcome } from '../data/outcomes.ts';
import { asRows } from '../data/sync/asRows.ts';
import type { Fields, RequestOptions } from '../data/sync/companyService.ts';
import {
  bodyOf,
  type Content,
  type Conversation,
  type ConversationRow,
  contentOf,
  conversationColumns,
  type MessageType,
  messageColumns,
  peopleIn,
  receiversOf,
  typeColumns,
  type User,
  userColumns,
} from './messages.ts';

export interface Message extends Content {
  NotificationID: string;
  SenderID: number;
  NotificationTypeID: number;
  NotificationDate: string | null;
}

/** As the list shows it, with what was written last. */
export interface ListedConversation extends Conversation {
  last: Pick<Message, 'MessageText' | 'NotificationDate' | 'SenderID'> & { hasPicture: boolean };
  unread: number;
}

interface Told {
  users: readonly User[];
  types: readonly MessageType[];
  listed: readonly ListedConversation[];
}

const KEPT = 'Conversations';
/** Questions that name a user, and not whose device it is. */
const OF_USERS: RequestOptions = { standard: ['hhVersion', 'dbVersion', 'companyId'] };
/** So much of a text the list has at most: it shows a line of it, and a long one would hold up every drawing. */
const FIRST_WORDS = 200;
/** In milliseconds: over a bad connection a picture needs longer than all else, and would never arrive. */
const PICTURE_TIMEOUT = 180_000;

const lastOf = ({
  ImageSrc,
  MessageText,
  NotificationDate,
  SenderID,
}: Omit<Message, 'NotificationID' | 'NotificationTypeID'>) => ({
  MessageText: MessageText.slice(0, FIRST_WORDS),
  hasPicture: ImageSrc !== null,
  NotificationDate,
  SenderID,
});

const isSame = (a: ListedConversation['last'], b: ListedConversation['last']): boolean =>
  a.NotificationDate === b.NotificationDate && a.SenderID === b.SenderID && a.MessageText === b.MessageText;

const newestFirst = (all: readonly ListedConversation[]): ListedConversation[] =>
  all.toSorted((a, b) => (b.last.NotificationDate ?? '').localeCompare(a.last.NotificationDate ?? ''));

/** Some companies tell a group in several rows, one for each of the others: whoever stands in any of them reads what is written there. */
function asListed(rows: readonly ConversationRow[], me: number): ListedConversation[] {
  const all = new Map<string, ListedConversation>();
  for (const row of rows) {
    const { NotificationBody, NotificationSession, UnRead: unread } = row;
    const last = lastOf({ ...row, ...contentOf(NotificationBody) });
    const one = { NotificationSession, people: peopleIn(row, me), last, unread };
    const known = all.get(NotificationSession) ?? one;
    all.set(NotificationSession, {
      ...newestFirst([known, one])[0]!,
      people: [...new Set([...known.people, ...one.people])],
      unread: Math.max(known.unread, unread),
    });
  }
  return newestFirst([...all.values()]);
}

const OF_SOMEBODY_ELSE: Failure = { ok: false, reason: 'diverted', message: '' };

/**
 * Messages stand in the order in which the company has them: one that had to wait for a network comes after those that were read before it
 * came, whatever its time.
 */
export class Conversations {
  /** Everybody but the user himself. */
  users: Told['users'] = [];
  types: Told['types'] = [];
  /** The newest first. */
  listed: Told['listed'] = [];
  /** Why the company has not answered the last question. */
  failure: Failure | undefined;

  readonly #app: App;
  readonly #messages = new Map<string, readonly Message[]>();
  readonly #ownerId: number | undefined;
  #isConnected = false;
  #knowsPeople = false;
  /** How the company's count differed from the list, when it was looked at last. */
  #difference = '';

  constructor(app: App) {
    this.#app = app;
    this.#ownerId = app.core.getIntSetting('ownerId');
  }

  /** The number by which the others write to him; 0 where the company lets nobody do so. */
  get me(): number {
    return unreadMessages(this.#app)?.OwnerUserID ?? 0;
  }

  get isNobody(): boolean {
    return unreadMessages(this.#app)?.OwnerUserID === 0;
  }

  /** How many messages he has not read, by the list. */
  get unread(): number {
    return sumOf(this.listed, ({ unread }) => unread);
  }

  /** What was told when he was here last. */
  async takeUp(): Promise<void> {
    if (this.users.length > 0) return;
    const kept = await keptFigures<Told>(this.#app, KEPT);
    if (kept) Object.assign(this, { users: kept.users, types: kept.types, listed: kept.listed });
  }

  /** Messages may hold pictures: they are in memory as long as somebody reads them. */
  putAway(): void {
    this.#messages.clear();
    this.#knowsPeople = false;
  }

  /** The messages of a conversation, the newest last; nothing as long as they are unknown. */
  messagesOf({ NotificationSession }: Conversation): readonly Message[] | undefined {
    return this.#messages.get(NotificationSession);
  }

  // Questions -----------------------------------------------------------------------------------------------------------

  /** After a failure another of the company's addresses may answer. */
  get #quietly(): RequestOptions {
    return { silent: true, followsUp: this.#isConnected };
  }

  /** The device may have gone to another salesman while it was asked: then the answer is for neither. */
  #note<Asked extends Outcome>(asked: Asked): Asked | Failure {
    if (this.#app.core.getIntSetting('ownerId') !== this.#ownerId) return OF_SOMEBODY_ELSE;
    this.#isConnected = asked.ok || asked.reason === 'refused';
    this.failure = asked.ok || asked.reason === 'diverted' ? undefined : asked;
    return asked;
  }

  async #ask(
    operation: string,
    fields: Fields,
    options?: RequestOptions,
  ): Promise<Outcome<{ data?: unknown }>> {
    return this.#note(await this.#app.sync.request(operation, fields, { ...this.#quietly, ...options }));
  }

  /** Whether others know him by a number; the company is asked once. */
  async knowsHim(): Promise<boolean> {
    if (!this.me) this.#note(await askOwnerUser(this.#app, this.#quietly));
    return this.me > 0;
  }

  /** Who he is, who else there is, and which kinds of messages: once, as long as this screen is open. */
  async refreshPeople(): Promise<boolean> {
    if (this.#knowsPeople) return true;
    if (!this.#note(await askOwnerUser(this.#app, this.#quietly)).ok) return false;
    if (!this.me) return true;
    const users = await this.#ask('GetUsersStore', { UserID: this.me }, OF_USERS);
    if (!users.ok) return false;
    const types = await this.#ask('GetActionTypeList', {});
    if (!types.ok) return false;
    this.users = asRows({ columns: userColumns }, users.reply.data, ['UserID']).filter(
      ({ UserID }) => UserID !== this.me,
    );
    this.types = asRows({ columns: typeColumns }, types.reply.data, ['NotificationTypeID']);
    this.#knowsPeople = true;
    return true;
  }

  async refreshList(): Promise<void> {
    const before = this.listed;
    const [asked] = await Promise.all([
      this.#ask('GetNotificationsList', { UserID: this.me }),
      askUnreadMessages(this.#app, this.#quietly),
    ]);
    if (!asked.ok) return;
    // Something newer is known by now.
    if (this.listed !== before) return this.refreshList();
    const rows = asRows({ columns: conversationColumns }, asked.reply.data, ['NotificationSession']);
    this.listed = asListed(rows, this.me);
    await this.#keep();
  }

  #keep(): Promise<void> {
    const { listed, types, users } = this;
    return keepFigures(this.#app, KEPT, { listed, types, users } satisfies Told);
  }

  /** The list tells the last one as well, before it is asked for again. */
  #tell(conversation: Conversation, messages: readonly Message[], areSeen: boolean): void {
    this.#messages.set(conversation.NotificationSession, messages);
    const newest = messages.at(-1);
    if (newest) this.#list(conversation, newest, areSeen);
  }

  #list({ NotificationSession, people }: Conversation, newest: Message, areSeen: boolean): void {
    const before = this.#listedAs({ NotificationSession, people });
    const unread = areSeen ? 0 : (before?.unread ?? 0);
    const now = { people, ...before, NotificationSession, last: lastOf(newest), unread };
    this.listed = newestFirst([now, ...this.listed.filter((one) => one !== before)]);
  }

  /** Who is in it, as far as the company has told. */
  peopleOf(conversation: Conversation): readonly number[] {
    return (this.#listedAs(conversation) ?? conversation).people;
  }

  #listedAs({ NotificationSession }: Conversation): ListedConversation | undefined {
    return this.listed.find((one) => one.NotificationSession === NotificationSession);
  }

  /** Whether the list tells more than was read of this conversation. */
  hasMore(conversation: Conversation): boolean {
    const listed = this.#listedAs(conversation);
    const newest = this.messagesOf(conversation)?.at(-1);
    return listed !== undefined && (listed.unread > 0 || !newest || !isSame(listed.last, lastOf(newest)));
  }

  /** Those that the user sees when they come count as read. */
  async refreshMessages(conversation: Conversation, isSeen = () => false): Promise<Outcome> {
    const { NotificationSession } = conversation;
    const before = this.messagesOf(conversation);
    const asked = await this.#ask(
      'GetNotificationDetailsList',
      { UserID: this.me, NotificationSession },
      OF_USERS,
    );
    if (!asked.ok) return asked;
    // The answer may lack what was sent, or told, while it was on its way.
    if (this.messagesOf(conversation) !== before) return this.refreshMessages(conversation, isSeen);
    const rows = asRows({ columns: messageColumns }, asked.reply.data, ['NotificationID']);
    // One that was sent again since its answer was lost is the same.
    const once = new Map(rows.map((row) => [row.NotificationID, row]));
    const messages = [...once.values()].map(
      ({ NotificationBody, ...message }): Message => ({ ...message, ...contentOf(NotificationBody) }),
    );
    const areSeen = isSeen();
    this.#tell(conversation, messages, areSeen);
    if (areSeen && unreadMessages(this.#app)?.count !== 0 && messages.length > 0) {
      await this.#ask('ChangeIsReadedNotification', { NotificationSession, isReaded: true }, OF_USERS);
      await this.#askUnread();
    }
    return asked;
  }

  async #askUnread(): Promise<void> {
    this.#note(await askUnreadMessages(this.#app, this.#quietly));
  }

  /**
   * Whether the company counts other unread messages than the list here, which is dearer to ask for. A difference that stays when the list
   * has come again is the company's own.
   */
  async hasNews(): Promise<boolean> {
    await this.#askUnread();
    const counted = unreadMessages(this.#app)?.count ?? 0;
    const before = this.#difference;
    this.#difference = counted === this.unread ? '' : `${counted} ${this.unread}`;
    return this.#difference !== '' && this.#difference !== before;
  }

  async send(conversation: Conversation, message: Omit<Message, 'SenderID'>): Promise<Outcome> {
    const { NotificationDate, NotificationID, NotificationTypeID } = message;
    const { NotificationSession } = conversation;
    const fields = {
      SenderID: this.me,
      ReceiverID: receiversOf(conversation),
      NotificationBody: bodyOf(message),
      NotificationTypeID,
      NotificationID,
      NotificationDate,
      NotificationSession,
    };
    const options = message.ImageSrc ? { ...OF_USERS, timeout: PICTURE_TIMEOUT } : OF_USERS;
    const sent = await this.#ask('InsertNotificationDetailsList', fields, options);
    // That stands beside the message.
    if (!sent.ok && sent.reason === 'refused') this.failure = undefined;
    if (!sent.ok) return sent;
    const { ImageSrc, MessageText } = message;
    const own = {
      NotificationID,
      SenderID: this.me,
      NotificationTypeID,
      NotificationDate,
      MessageText,
      ImageSrc,
    };
    const known = this.messagesOf(conversation);
    const isNew = !this.#listedAs(conversation);
    if (known) this.#tell(conversation, [...known, own], false);
    else this.#list(conversation, own, false);
    // Whoever writes to him again goes on there, also without a network.
    if (isNew) await this.#keep();
    if (!known) await this.refreshMessages(conversation);
    return sent;
  }
}
