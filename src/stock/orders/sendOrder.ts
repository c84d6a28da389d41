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
import { type OrderOwner, orderResult, type ReportedOrder, reportedOrder } from './orderRows.ts';

export type OrderResult = Row<Table<typeof orderResult>>;

/** The numbers of his orders before it was sent. It outlives a killed app. */
export type Unheard = readonly string[];

const SENT_BACK = 'B';

interface Sending {
  kind: OrderKind;
  owner: OrderOwner;
  fields: Fields;
  /** Of an earlier try that nobody has answered. */
  unheard: Unheard | undefined;
  /** Called before it leaves, and when its answer is there. */
  onSent: (unheard: Unheard | undefined) => void;
}

/** What the company has answered: the first row counts. Nothing when it has not, and she knows why. */
export async function sendOrder(app: App, sending: Sending): Promise<readonly OrderResult[] | undefined> {
  const { fields, kind, onSent, owner, unheard } = sending;
  const known = await askReport(app, owner, [-1, 1]);
  if (!known) return undefined;
  const arrived = unheard && known.find((order) => isNew(order, sending, unheard));
  if (arrived) {
    onSent(undefined);
    return [{ MessageCode: 'OrderHasArrived', SRNumber: arrived.SRNumber, ItemID: null }];
  }
  onSent(known.map(({ SRNumber }) => SRNumber));
  const answer = await app.sync.request<{ data?: unknown }>(kind.confirm, fields);
  if (answer.ok || answer.reason === 'refused') onSent(undefined);
  if (!answer.ok) return tellFailure(app, answer);
  const rows = asRows({ columns: orderResult }, answer.reply.data, ['MessageCode']);
  return rows.length > 0 ? rows : [{ MessageCode: 'OrderIsRefused', SRNumber: null, ItemID: null }];
}

/** One that came back keeps its number, and is with the warehouse again. */
const isNew = (order: ReportedOrder, { kind, owner }: Sending, before: Unheard): boolean =>
  order.SRTypeID === kind.type &&
  (kind.isBack
    ? order.SRNumber === owner.SRNumber && order.SRStatusID !== SENT_BACK
    : !before.includes(order.SRNumber));

/** His orders of these days, counted from today. */
export async function askReport(
  app: App,
  { OwnerID }: Pick<OrderOwner, 'OwnerID'>,
  [from, to]: readonly [from: number, to: number],
): Promise<ReportedOrder[] | undefined> {
  const today = app.core.getDate();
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
