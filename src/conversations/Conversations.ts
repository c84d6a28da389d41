/** What the company tells of its people and of what they write to each other. It is asked quietly; what it told last stays in sight. */
import type { App } from '../app.ts';
import { keepFigures, keptFigures } from '../core/product/keptFigures.ts';
import { askOwnerUser, askUnreadMessages, unreadMessages } from '../core/product/unreadMessages.ts';
import type { Failure, Outcome } from '../data/outcomes.ts';
import { asRows } from '../data/sync/asRows.ts';
import type { Fields, RequestOptions } from '../data/sync/companyService.ts';
import {
  bodyOf,
  type Content,
  type Conversation,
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

type Dated = { readonly NotificationDate: string | null };
const byDate = (a: Dated, b: Dated): number =>
  (a.NotificationDate ?? '').localeCompare(b.NotificationDate ?? '');

const lastOf = ({
  ImageSrc,
  MessageText,
  NotificationDate,
  SenderID,
}: Omit<Message, 'NotificationID' | 'NotificationTypeID'>) => ({
  MessageText,
  hasPicture: ImageSrc !== null,
  NotificationDate,
  SenderID,
});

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
  #isConnected = false;
  #knowsPeople = false;

  constructor(app: App) {
    this.#app = app;
  }

  /** The number by which the others write to him; 0 where the company lets nobody do so. */
  get me(): number {
    return unreadMessages(this.#app)?.OwnerUserID ?? 0;
  }

  /** What was told when he was here last. */
  async takeUp(): Promise<void> {
    const kept = await keptFigures<Told>(this.#app, KEPT);
    if (kept) Object.assign(this, { users: kept.users, types: kept.types, listed: kept.listed });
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

  #note<Asked extends Outcome>(asked: Asked): Asked {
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
    const [asked] = await Promise.all([
      this.#ask('GetNotificationsList', { UserID: this.me }),
      askUnreadMessages(this.#app, this.#quietly),
    ]);
    if (!asked.ok) return;
    this.#list(
      asRows({ columns: conversationColumns }, asked.reply.data, ['NotificationSession']).map((row) => ({
        NotificationSession: row.NotificationSession,
        people: peopleIn(row, this.me),
        last: lastOf({ ...row, ...contentOf(row.NotificationBody) }),
        unread: row.UnRead,
      })),
    );
    const { listed, types, users } = this;
    await keepFigures(this.#app, KEPT, { listed, types, users } satisfies Told);
  }

  #list(all: Told['listed']): void {
    this.listed = all.toSorted((a, b) => byDate(b.last, a.last));
  }

  /** The list tells the last one as well, before it is asked for again. */
  #tell({ NotificationSession, people }: Conversation, messages: readonly Message[], areSeen: boolean): void {
    this.#messages.set(NotificationSession, messages);
    const last = messages.at(-1);
    const before = this.listed.find((one) => one.NotificationSession === NotificationSession);
    const unread = areSeen ? 0 : (before?.unread ?? 0);
    const others = this.listed.filter((one) => one !== before);
    if (last) this.#list([{ NotificationSession, people, last: lastOf(last), unread }, ...others]);
  }

  /** Those that the user sees when they come count as read. */
  async refreshMessages(conversation: Conversation, isSeen = () => false): Promise<Outcome> {
    const { NotificationSession } = conversation;
    const asked = await this.#ask(
      'GetNotificationDetailsList',
      { UserID: this.me, NotificationSession },
      OF_USERS,
    );
    if (!asked.ok) return asked;
    const messages = asRows({ columns: messageColumns }, asked.reply.data, ['NotificationID'])
      .map(({ NotificationBody, ...message }): Message => ({ ...message, ...contentOf(NotificationBody) }))
      .sort(byDate);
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

  /** Whether somebody has written since the last question. Messages may hold pictures: they are asked for again only then. */
  async hasNews(): Promise<boolean> {
    const before = unreadMessages(this.#app)?.count;
    await this.#askUnread();
    return unreadMessages(this.#app)?.count !== before;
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
    const sent = await this.#ask('InsertNotificationDetailsList', fields, OF_USERS);
    // That stands beside the message.
    if (!sent.ok && sent.reason === 'refused') this.failure = undefined;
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
    if (sent.ok && known) this.#tell(conversation, [...known, own], false);
    else if (sent.ok) await this.refreshMessages(conversation);
    return sent;
  }
}
