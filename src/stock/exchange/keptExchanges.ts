/** Exchanges that the company keeps until both salesmen are agreed: what it answers, and what each of the two can do with one. */
import type { App } from '../../app.ts';
import type { Text } from '../../base/translations.ts';
import type { Outcome } from '../../data/outcomes.ts';
import { sql } from '../../data/sql.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { ExchangeStatus, type ExchangeStatusID } from '../../data/tables/itemExchanges.ts';
import { bfrdItem, type Item } from '../../data/tables/items.ts';
import { dateTime, inLanguages, int, type Row, table, text } from '../../data/tables/table.ts';
import words from '../../documents/handshake/texts.ts';
import type { IconName } from '../../kit/icon.ts';
import texts from './texts.ts';

const exchange = table('ItemExchange', {
  ItemExchangeID: text,
  ItemExchangeNumber: text,
  ItemExchangeType: int,
  ItemExchangeStatusID: text,
  ItemExchangeDate: dateTime,
  ItemExchangeNote: text.null,
  ItemExchangeRefNo: text.null,
  TransferorOwnerID: int,
  ...inLanguages('TransferorOwnerDesc'),
  RecipientOwnerID: int,
  ...inLanguages('RecipientOwnerDesc'),
  ...inLanguages('VouTypeName'),
  /** Whether he has sent it himself. */
  isSender: int,
});
export type KeptExchange = Row<typeof exchange>;

const { ItemBatch, ItemQty, ItemStatusID } = { ItemBatch: text.null, ItemQty: int, ItemStatusID: int };
const line = table('ItemExchangeLine', {
  ...bfrdItem.columns,
  ItemExchangeStatusID: text,
  isSender: int,
  ItemBatch,
  ItemQty,
  ItemStatusID,
  ...inLanguages('ItemStatusDesc'),
});
export type KeptLine = Row<typeof line>;

/** Each company makes its keys in its own way: some are numbers. */
const withTextKeys = (rows: unknown): unknown =>
  Array.isArray(rows)
    ? (rows as (Partial<KeptExchange> | null)[]).map((row) => ({
        ...row,
        ItemExchangeID: String(row?.ItemExchangeID ?? ''),
      }))
    : rows;

type Answer<Value> = { ok: true; value: Value } | (Outcome & { ok: false });

export async function readExchanges(
  { sync }: App,
  range: { fromDate: string; toDate: string; isDefaultDate: 0 | 1 },
): Promise<Answer<KeptExchange[]>> {
  const answer = await sync.request<{ data: unknown }>('GetItemExchange', range, { silent: true });
  if (!answer.ok) return answer;
  const needed = ['ItemExchangeID', 'ItemExchangeNumber', 'ItemExchangeStatusID'] as const;
  return { ok: true, value: asRows(exchange, withTextKeys(answer.reply.data), needed) };
}

const ITEMS = sql<Item, [ids: string]>`
  SELECT * FROM bfrdItem WHERE ItemID IN (SELECT value FROM json_each(?))`;

/** The company need not name the units of its items: this device knows them. */
export async function readLines({ data, sync }: App, ItemExchangeID: string): Promise<Answer<KeptLine[]>> {
  const answer = await sync.request<{ data: unknown }>(
    'GetItemExchangeDetail',
    { ItemExchangeID },
    { silent: true },
  );
  if (!answer.ok) return answer;
  const needed = ['ItemID', 'ItemQty', 'ItemExchangeStatusID'] as const;
  const told = Array.isArray(answer.reply.data) ? (answer.reply.data as (Partial<KeptLine> | null)[]) : [];
  const ids = JSON.stringify(told.map((one) => one?.ItemID));
  const items = await data.transaction((tx) => tx.getHash('ItemID', ITEMS, ids));
  const whole = told.map((one) => ({ ...items.get(one?.ItemID ?? 0), ...one }));
  return { ok: true, value: asRows(line, whole, needed) };
}

/** The items that a colleague carries; nothing when nobody can say, or the company does not tell them by their keys. */
export async function readItemsOf({ sync }: App, ownerId: number): Promise<ReadonlySet<number> | undefined> {
  const answer = await sync.request<{ data: unknown }>('GetOwnerItem', { ownerId }, { silent: true });
  if (!answer.ok) return undefined;
  const items = asRows({ columns: { ItemID: int } }, answer.reply.data, ['ItemID']);
  return items.length > 0 ? new Set(items.map(({ ItemID }) => ItemID)) : undefined;
}

// What can be done ----------------------------------------------------------------------------------------------------

const { accepted, cancelled, offered, rejected, sentBack, withdrawn } = ExchangeStatus;

export interface ExchangeAction {
  key: 'Confirm' | 'Reject' | 'SendBack' | 'WithDraw' | 'CancelVoucher' | 'ReSend';
  icon: IconName;
  text: Text;
  /** The state that it leads to. */
  status: ExchangeStatusID;
  isSender: 0 | 1;
  from: readonly string[];
}

/** The main one of each state comes last. */
export const exchangeActions: readonly ExchangeAction[] = [
  { key: 'Reject', icon: 'ban', text: words.reject, status: rejected, isSender: 0, from: [offered] },
  { key: 'SendBack', icon: 'undo', text: texts.sendBack, status: sentBack, isSender: 0, from: [offered] },
  { key: 'Confirm', icon: 'check', text: words.accept, status: accepted, isSender: 0, from: [offered] },
  { key: 'WithDraw', icon: 'undo', text: texts.takeBack, status: withdrawn, isSender: 1, from: [offered] },
  {
    key: 'CancelVoucher',
    icon: 'ban',
    text: texts.cancel,
    status: cancelled,
    isSender: 1,
    from: [sentBack, withdrawn],
  },
  {
    key: 'ReSend',
    icon: 'edit',
    text: texts.sendAgain,
    status: offered,
    isSender: 1,
    from: [sentBack, withdrawn],
  },
];

export const actionsOf = ({ isSender, ItemExchangeStatusID }: KeptExchange): readonly ExchangeAction[] =>
  exchangeActions.filter(
    (action) => action.isSender === isSender && action.from.includes(ItemExchangeStatusID),
  );

export const stateTexts: Readonly<Record<string, Text>> = {
  [offered]: texts.isOffered,
  [accepted]: texts.isAccepted,
  [cancelled]: texts.isCancelled,
  [sentBack]: texts.isSentBack,
  [withdrawn]: texts.isWithdrawn,
  [rejected]: texts.isRejected,
};
