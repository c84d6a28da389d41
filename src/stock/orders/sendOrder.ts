/**
 * Sends what a supervisor has decided, once. An order whose answer got lost may have arrived all the same: the company's report of his orders
 * tells, and is looked at before the order is sent again.
 */
import type { App } from '../../app.ts';
import { addDays, toTolkaString } from '../../base/dates.ts';
import { type Failure, tellWhy } from '../../data/outcomes.ts';
import { asRows } from '../../data/sync/asRows.ts';
import type { Fields } from '../../data/sync/companyService.ts';
import type { Row, Table } from '../../data/tables/table.ts';
import type { OrderKind } from './orderKinds.ts';
import { type OrderOwner, orderOwner, orderResult, type ReportedOrder, reportedOrder } from './orderRows.ts';
import './texts.ts';

export type OrderResult = Row<Table<typeof orderResult>>;

/** The numbers of his orders before it was sent. It outlives a killed app. */
export type Unheard = readonly string[];

const SENT_BACK = 'B';
const REJECTED = 'D';
/** From so many days ago until tomorrow: the clock of the company may be another one. */
const DAYS = [-14, 1] as const;

interface Sending {
  kind: OrderKind;
  owner: OrderOwner;
  fields: Fields;
  /** Of an earlier try that nobody has answered. */
  unheard: Unheard | undefined;
  /** Called before it leaves, and when nothing has come of it. One that was taken stays noted until that is saved on the device too. */
  onSent: (unheard: Unheard | undefined) => void;
}

/** What the company has answered: the first row counts. Nothing when it has not, and she knows why. */
export async function sendOrder(app: App, sending: Sending): Promise<readonly OrderResult[] | undefined> {
  const { fields, kind, onSent, unheard } = sending;
  const known = await askKnown(app, sending);
  if (!known) return undefined;
  const arrived = unheard && findArrived(known, sending, unheard);
  if (arrived) return [arrived];
  const before = known.map(({ SRNumber }) => SRNumber);
  onSent(before);
  const answer = await app.sync.request<{ data?: unknown }>(kind.confirm, fields);
  if (!answer.ok && answer.reason !== 'refused') return tellFailure(app, answer);
  const rows = answer.ok ? asRows({ columns: orderResult }, answer.reply.data, ['MessageCode']) : [];
  if (rows[0]?.MessageCode === kind.success) return rows;
  // What stands in its way may be an earlier try, which has arrived only now, or this one: browsers repeat by themselves what gets no answer.
  onSent(unheard);
  const late = findArrived((await askKnown(app, sending)) ?? [], sending, unheard ?? before);
  if (late) return [late];
  if (!answer.ok) return tellFailure(app, answer);
  return rows.length > 0 ? rows : [{ MessageCode: 'OrderIsRefused', SRNumber: null, ItemID: null }];
}

/** The order that nobody has answered, as if it were answered now. */
export function findArrived(
  known: readonly ReportedOrder[],
  about: Pick<Sending, 'kind' | 'owner'>,
  before: Unheard,
): OrderResult | undefined {
  const order = known.find((one) => one.SRStatusID !== REJECTED && isNew(one, about, before));
  return order && { MessageCode: 'OrderHasArrived', SRNumber: order.SRNumber, ItemID: null };
}

/** One that came back keeps its number, and is with the warehouse again. */
const isNew = (
  order: ReportedOrder,
  { kind, owner }: Pick<Sending, 'kind' | 'owner'>,
  before: Unheard,
): boolean =>
  order.SRTypeID === kind.type &&
  (kind.isBack
    ? order.SRNumber === owner.SRNumber && order.SRStatusID !== SENT_BACK
    : !before.includes(order.SRNumber));

/** His orders, and which of them are back: where the report does not say in what state they are, the list of those that came back does. */
export async function askKnown(
  app: App,
  { kind, owner }: Pick<Sending, 'kind' | 'owner'>,
): Promise<ReportedOrder[] | undefined> {
  const known = await askReport(app, owner);
  if (!known || !kind.isBack || known.every(({ SRStatusID }) => SRStatusID)) return known;
  const told = await app.sync.request<{ data?: unknown }>(kind.list, {}, { followsUp: true });
  if (!told.ok) return tellFailure(app, told);
  const back = new Set(
    asRows({ columns: orderOwner }, told.reply.data, ['SRNumber']).map(({ SRNumber }) => SRNumber),
  );
  return known.map((order) =>
    !order.SRStatusID && back.has(order.SRNumber) ? { ...order, SRStatusID: SENT_BACK } : order,
  );
}

/** His orders of the last weeks. */
export async function askReport(
  app: App,
  { OwnerID }: Pick<OrderOwner, 'OwnerID'>,
): Promise<ReportedOrder[] | undefined> {
  const today = app.core.getDate();
  const [from, to] = DAYS;
  const told = await app.sync.request<{ data?: unknown }>('GetSupervisorReportLoad', {
    selectedOwnerID: OwnerID,
    fromDate: toTolkaString(addDays(today, from)),
    toDate: toTolkaString(addDays(today, to)),
  });
  if (!told.ok) return tellFailure(app, told);
  return asRows({ columns: reportedOrder }, told.reply.data, ['SRNumber']);
}

/** The company may say by itself why it does not want something. */
export async function tellFailure({ core }: App, failure: Failure): Promise<undefined> {
  if (failure.reason === 'refused') await core.showMessage(failure.message, failure.params);
  else await tellWhy(core, failure);
}
