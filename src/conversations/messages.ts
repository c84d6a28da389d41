/** What the company tells of its people, of their conversations and of what is written there. */
import { objectIn } from '../base/encodings.ts';
import { inLanguages, int, type Row, type Table, text } from '../data/tables/table.ts';

export const userColumns = {
  UserID: int,
  ...inLanguages('UserName'),
  /** What he does in the company. */
  ...inLanguages('UserDesc'),
};
export type User = Row<Table<typeof userColumns>>;

export const typeColumns = { NotificationTypeID: int, ...inLanguages('NotificationTypeDesc') };
export type MessageType = Row<Table<typeof typeColumns>>;

/** The last message stands with its conversation. */
export const conversationColumns = {
  NotificationSession: text,
  /** Somebody in it. */
  UserID: int,
  /** Who else is in it: "12,15,". */
  ChatUserIDs: text.null,
  SenderID: int,
  NotificationBody: text.null,
  NotificationDate: text.null,
  UnRead: int,
};
export type ConversationRow = Row<Table<typeof conversationColumns>>;

export const messageColumns = {
  NotificationID: text,
  SenderID: int,
  NotificationBody: text.null,
  NotificationTypeID: int,
  NotificationDate: text.null,
};
export type MessageRow = Row<Table<typeof messageColumns>>;

export interface Conversation {
  NotificationSession: string;
  /** All but the user himself. */
  people: readonly number[];
}

/** Whoever is named in either place is in it. */
export function peopleIn(
  { ChatUserIDs, UserID }: Pick<ConversationRow, 'ChatUserIDs' | 'UserID'>,
  me: number,
) {
  // However they are parted: whoever is overlooked would read what is meant for one alone.
  const ids = [UserID, ...(ChatUserIDs?.match(/\d+/g) ?? []).map(Number)];
  return [...new Set(ids)].filter((id) => id > 0 && id !== me);
}

/** A conversation with exactly these people: what is meant for one of them must not reach a group. */
export const findConversation = <Known extends Conversation>(
  all: readonly Known[],
  people: readonly number[],
): Known | undefined =>
  all.find((one) => one.people.length === people.length && people.every((id) => one.people.includes(id)));

export const receiversOf = ({ people }: Conversation): string => people.map((id) => `${id},`).join('');

// What a message says -------------------------------------------------------------------------------------------------

export interface Content {
  MessageText: string;
  /** The picture itself, as an address that needs no network: "data:image/jpeg;base64,…". */
  ImageSrc: string | null;
}

/** Nobody writes more by hand, and what is longer would hold up every tap while it is in sight. */
export const LONGEST = 10_000;
const readable = (text: string): string => (text.length > LONGEST ? `${text.slice(0, LONGEST)}…` : text);

/** A text alone is the `data` of its body, which any program can show. With a picture both are named there. */
export const bodyOf = ({ ImageSrc, MessageText }: Content): string =>
  JSON.stringify({ data: ImageSrc ? { MessageText, ImageSrc } : MessageText });

/** Nothing else is loaded, and nothing that could run. */
const isPicture = (address: unknown): address is string =>
  typeof address === 'string' && /^data:image\/(jpeg|png|webp|gif);base64,[\w+/=]+$/.test(address);

/** Other programs write here too. Of a form that is not known nothing is told: both parts are empty. */
export function contentOf(body: string | null): Content {
  const written = objectIn<{ data?: unknown }>(body ?? '');
  // Not wrapped at all, as somebody may write by hand.
  const data = written ? written.data : body;
  if (typeof data === 'string' || typeof data === 'number')
    return { MessageText: readable(String(data)), ImageSrc: null };
  const { ImageSrc, MessageText } = (data ?? {}) as Record<keyof Content, unknown>;
  return {
    MessageText: typeof MessageText === 'string' ? readable(MessageText) : '',
    ImageSrc: isPicture(ImageSrc) ? ImageSrc : null,
  };
}
