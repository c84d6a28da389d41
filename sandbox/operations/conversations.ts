/**
 * What the company's people write to each other. Who is in a conversation reads it and writes there, nobody else. Colleagues without a
 * phone answer by themselves, after a moment.
 */
import { toTolkaString } from '../../src/base/dates.ts';
import {
  type ConversationRow,
  contentOf,
  type MessageRow,
  type MessageType,
  type User,
} from '../../src/conversations/messages.ts';
import { inLan, type Names } from '../data.ts';
import { earlierMessages, type Message, messageTypes, people } from '../demo/conversations.ts';
import { type Fields, type Owner, operations, type Reply } from '../operation.ts';

/** Some of these say which of the company's people asks, but not whose device it is. */
export const CONVERSATIONS = [
  'GetUsersStore',
  'GetNotificationDetailsList',
  'ChangeIsReadedNotification',
  'InsertNotificationDetailsList',
];

const MESSAGE = 'Message';
const READ = 'ReadMessages';
/** So many milliseconds a colleague needs for an answer; in a group one after another. */
const THINKS = 4000;

interface Read {
  UserID: number;
  NotificationSession: string;
  /** Everything until then. */
  at: string;
}

const refusal: Reply = { success: false, messageCode: 'NoPrivilegeToAccess' };

/** In the language in which he was asked. */
function answerTo(text: string, [english, arabic, french]: Names): string {
  if (/\p{Script=Arabic}/u.test(text)) return arabic;
  return /[àçéèêù]|\b(je|les?|la|vous|est|merci|bonjour)\b/i.test(text) ? french : english;
}

export default operations(({ now, records }) => {
  /** Who was told the messages of a conversation last, and until when: whoever says that he has read them does not say who he is. */
  const told = new Map<string, Read>();

  const stored = async <Row>(name: string): Promise<Row[]> =>
    (await records).rows(name).map(({ Content }) => JSON.parse(String(Content)));
  const store = async (name: string, id: string, row: object): Promise<void> => {
    await (await records).take(0, id, { [name]: { f: ['Content'], d: [[JSON.stringify(row)]] } });
  };

  /** All that has been written by now, the oldest first. */
  async function written(): Promise<Message[]> {
    const time = toTolkaString(now());
    const all = [...earlierMessages(now()), ...(await stored<Message>(MESSAGE))];
    return all.filter(({ at }) => at <= time).sort((a, b) => a.at.localeCompare(b.at));
  }

  /** Those that others have written and he has not read. */
  async function unread(user: number, messages: readonly Message[]): Promise<Message[]> {
    const reads = (await stored<Read>(READ)).filter(({ UserID }) => UserID === user);
    const isRead = ({ at, isOld, NotificationSession }: Message) =>
      isOld || reads.some((read) => read.NotificationSession === NotificationSession && read.at >= at);
    return messages.filter((one) => one.people.includes(user) && one.SenderID !== user && !isRead(one));
  }

  /** The user of this device, if he is the one who is named. */
  const asker = ({ id }: Owner, named: string | undefined): number | undefined =>
    people.find(({ OwnerID, UserID }) => OwnerID === id && UserID === Number(named))?.UserID;

  async function answerFor(message: Message): Promise<void> {
    const type = messageTypes[message.NotificationTypeID - 1] ?? messageTypes[0];
    const { MessageText } = contentOf(message.NotificationBody);
    const colleagues = people.filter(({ hasPhone, UserID }) => !hasPhone && message.people.includes(UserID));
    for (const [index, { UserID }] of colleagues.entries()) {
      const date = toTolkaString(new Date(now().getTime() + (index + 1) * THINKS));
      const NotificationID = `${message.NotificationID} ${UserID}`;
      await store(MESSAGE, NotificationID, {
        ...message,
        NotificationID,
        SenderID: UserID,
        NotificationTypeID: 1,
        NotificationBody: JSON.stringify({ data: answerTo(MessageText, type.answer) }),
        NotificationDate: date,
        at: date,
      });
    }
  }

  async function take(fields: Fields): Promise<Reply> {
    const { notificationbody, notificationdate, notificationid, notificationsession, notificationtypeid } =
      fields;
    const sender = Number(fields.senderid);
    const receivers = (fields.receiverid ?? '').split(',').filter(Boolean).map(Number);
    const all = [sender, ...receivers];
    const isKnown = (id: number) => people.some(({ UserID }) => UserID === id);
    const isWhole = notificationid && notificationsession && notificationbody && receivers.length > 0;
    if (!isWhole || !all.every(isKnown) || !messageTypes[Number(notificationtypeid) - 1])
      return { success: false, messageCode: 'InvalidData' };
    const before = (await written()).find((one) => one.NotificationSession === notificationsession);
    // Those who are in a conversation stay the same: nobody is let into what was said before, and nobody's words reach others.
    if (before && !(before.people.length === all.length && all.every((id) => before.people.includes(id))))
      return refusal;
    const at = toTolkaString(now());
    const message: Message = {
      NotificationID: notificationid,
      NotificationSession: notificationsession,
      SenderID: sender,
      people: all,
      NotificationBody: notificationbody,
      NotificationTypeID: Number(notificationtypeid),
      NotificationDate: notificationdate || at,
      at,
    };
    // One that comes again, since its answer was lost, is there once.
    await store(MESSAGE, notificationid, message);
    await answerFor(message);
    return { success: true };
  }

  return {
    GetOwnerUserId: (_, { id }) => ({
      success: true,
      data: people.filter(({ OwnerID }) => OwnerID === id).map(({ UserID }) => ({ OwnerUserID: UserID })),
    }),

    GetUsersStore: ({ userid }) => ({
      success: true,
      data: people
        .filter(({ UserID }) => UserID !== Number(userid))
        .map(
          ({ OwnerID: _, hasPhone: __, ...user }) =>
            ({ ...user, UserNameLan4: null, UserDescLan4: null }) satisfies User,
        ),
    }),

    GetActionTypeList: () => ({
      success: true,
      data: messageTypes.map(
        ({ names }, index) =>
          ({
            NotificationTypeID: index + 1,
            ...inLan('NotificationTypeDesc', names),
            NotificationTypeDescLan4: null,
          }) satisfies MessageType,
      ),
    }),

    GetNotificationsList: async ({ userid }, owner) => {
      const user = asker(owner, userid);
      if (!user) return refusal;
      const messages = (await written()).filter((one) => one.people.includes(user));
      const open = await unread(user, messages);
      const last = new Map(messages.map((one) => [one.NotificationSession, one]));
      const data = [...last.values()].map((message): ConversationRow => {
        const { NotificationBody, NotificationDate, NotificationSession, SenderID } = message;
        const others = message.people.filter((id) => id !== user);
        return {
          NotificationSession,
          UserID: others[0]!,
          ChatUserIDs: others.map((id) => `${id},`).join(''),
          SenderID,
          NotificationBody,
          NotificationDate,
          UnRead: open.filter((one) => one.NotificationSession === NotificationSession).length,
        };
      });
      return { success: true, data };
    },

    GetNotificationDetailsList: async ({ notificationsession = '', userid }) => {
      const UserID = Number(userid);
      const messages = (await written()).filter((one) => one.NotificationSession === notificationsession);
      if (messages.some((one) => !one.people.includes(UserID))) return refusal;
      const at = messages.at(-1)?.at;
      if (at) told.set(notificationsession, { UserID, NotificationSession: notificationsession, at });
      const data = messages.map(
        ({
          NotificationBody,
          NotificationDate,
          NotificationID,
          NotificationTypeID,
          SenderID,
        }): MessageRow => ({
          NotificationID,
          SenderID,
          NotificationBody,
          NotificationTypeID,
          NotificationDate,
        }),
      );
      return { success: true, data };
    },

    ChangeIsReadedNotification: async ({ isreaded, notificationsession = '' }) => {
      const read = told.get(notificationsession);
      if (read && isreaded === 'true')
        await store(READ, `read ${notificationsession} ${read.UserID} ${read.at}`, read);
      return { success: true };
    },

    InsertNotificationDetailsList: take,

    GetCountOfUnreadMessages: async ({ owneruserid }, owner) => {
      const user = asker(owner, owneruserid);
      if (!user) return refusal;
      return { success: true, data: [{ UnRead: (await unread(user, await written())).length }] };
    },
  };
});
