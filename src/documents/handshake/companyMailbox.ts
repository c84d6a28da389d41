/** The mailbox that the company service keeps for two salesmen who hand something over: one for goods, one for money. */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { type Fields, parseReply, postRequest } from '../../data/sync/companyService.ts';
import type { ExchangePartner } from '../../data/tables/itemExchanges.ts';
import type { Mailbox, Message } from './Handshake.ts';

/** What differs between the things that are handed over. */
export interface MailboxKind<Line> {
  exchangeType: string;
  send: string;
  receive: string;
  cancel: string;
  /** Whoever reads or clears the mailbox says more than whose it is. */
  asksWith?: Fields;
  /** The values of a line in their order. */
  columns: readonly (keyof Line & string)[];
  /** The line as it was received, or nothing when it cannot be one. */
  read: (line: Record<keyof Line & string, unknown>) => Line | undefined;
}

type Names = Readonly<Record<`Lan${1 | 2 | 3 | 4}`, string | null>>;

export const namesOf = (one: Pick<ExchangePartner, `ToOwnerDescLan${1 | 2 | 3 | 4}`>): Names => ({
  Lan1: one.ToOwnerDescLan1,
  Lan2: one.ToOwnerDescLan2,
  Lan3: one.ToOwnerDescLan3,
  Lan4: one.ToOwnerDescLan4,
});

/** Who is at this end, and who at the other. */
export interface Parties {
  own: number;
  partner: number;
  /** The names of him who gives, whoever of the two writes. */
  giver: () => Names;
  /** The store that his van stands for. */
  storeID: number;
}

/** By whom a message was written, besides his number. */
export interface Writer {
  HHUserID: number;
  RouteID: number;
}

export interface CompanyMailbox<Line> extends Mailbox<Line> {
  /** The partner, as soon as he has written. */
  writer: Writer | undefined;
}

export function companyMailbox<Line extends object>(
  app: App,
  kind: MailboxKind<Line>,
  { giver, own, partner, storeID }: Parties,
): CompanyMailbox<Line> {
  const { core, sync } = app;
  let isConnected = false;
  /** Its answer; nothing when nobody has answered. */
  const post = async (operation: string, fields: Fields): Promise<string | undefined> => {
    isConnected ||= (await sync.connect({ silent: true })).ok;
    if (!isConnected) return undefined;
    const answer = await postRequest(app, operation, fields, { standard: ['dbVersion', 'companyId'] });
    // The next request looks for another address.
    isConnected = answer.ok;
    return answer.ok ? answer.text : undefined;
  };
  const between = (senderId: number, receiverId: number) => ({
    senderId,
    receiverId,
    ...kind.asksWith,
    exchangeGuid: crypto.randomUUID(),
  });

  return {
    writer: undefined,
    async send({ id, lines, state }) {
      const names = giver();
      const setting = (name: string) => core.getIntSetting(name, 0);
      const answer = await post(kind.send, {
        exchangeType: kind.exchangeType,
        senderId: own,
        senderDescLan1: plain(names.Lan1),
        senderDescLan2: plain(names.Lan2),
        senderDescLan3: plain(names.Lan3),
        senderDescLan4: plain(names.Lan4),
        receiverId: partner,
        exchangeDate: toTolkaString(core.getDate()),
        opTypeID: state,
        exchangeValue: lines.flatMap((line) => kind.columns.map((column) => plain(line[column]))).join(),
        storeID,
        HHUserID: setting('HHUserID'),
        RouteID: setting('RouteID'),
        VanID: setting('VanID'),
        ExchUniqueID: id,
      });
      return answer !== undefined;
    },
    async read(whose) {
      const [from, to] = whose === 'partner' ? [partner, own] : [own, partner];
      const answer = await post(kind.receive, between(from, to));
      if (answer === undefined) return false;
      const message = messageIn(answer, kind, from, to);
      if (whose === 'partner') this.writer ??= message?.writer;
      return message;
    },
    clear: () => post(kind.cancel, between(own, partner)),
  };
}

/** The fields of a message are told apart by commas. */
const plain = (value: unknown): string => String(value ?? '').replaceAll(',', ' ');

const PAYLOAD = 'data:';
/** So many fields stand before it. */
const HEAD = 14;

/** What stands in an answer: the parties, their names, the state, the id and the lines. Nothing when none was waiting, or when it is none of theirs. */
export function messageIn<Line>(
  text: string,
  { columns, read }: Pick<MailboxKind<Line>, 'columns' | 'read'>,
  from: number,
  to: number,
): (Message<Line> & { writer: Writer }) | undefined {
  const fields = text.split(',', HEAD);
  const [, , sender, addressee, , user, , route] = fields;
  const [state, id = ''] = fields.slice(12);
  if (!state || Number(sender) !== from || Number(addressee) !== to) return undefined;
  const payload = text.slice(fields.join().length + 1 + PAYLOAD.length);
  const sent =
    parseReply<{ lines: readonly Readonly<Record<string, unknown>>[] }>(`{"lines":${payload}}`)?.lines ?? [];
  const lines = sent.map((line) => {
    // Where the company names the values in its own way, their order tells.
    const isNamed = columns.every((column) => column in line);
    const values = isNamed ? columns.map((column) => line[column]) : Object.values(line);
    return read(Object.fromEntries(columns.map((column, index) => [column, values[index]])) as never);
  });
  const isWhole = lines.every((line) => line !== undefined);
  return {
    id,
    state: Number(state),
    lines: isWhole ? (lines as Line[]) : [],
    writer: { HHUserID: Number(user), RouteID: Number(route) },
  };
}
