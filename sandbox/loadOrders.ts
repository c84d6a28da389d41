/**
 * Loads and unloads that go from hand to hand: a supervisor orders them, a warehouse accepts and picks them, and only then they stand ready for
 * the salesman. They are one list; each step of an order is a new row of it, and the last one counts.
 */
import { type PreparedGoods, PreparedKind, type PreparedLoad } from '../src/data/tables/preparedLoads.ts';
import type { Setting } from '../src/data/tables/settings.ts';
import type { StockRequest, StockRequestLine } from '../src/data/tables/stockRequests.ts';
import { type CompanyData, tableOf } from './data.ts';
import { owners, salesmen } from './demo/owners.ts';
import { demoOrders, demoRequests } from './demo/teamOrders.ts';
import type { Work } from './effect.ts';
import type { Company, Owner } from './operation.ts';
import type { Records, Uploaded } from './records.ts';
import { dealtWith, isForLoad, linesOf, preparedNumber } from './stockRequests.ts';

/** In whose hands an order is. */
export const OrderState = {
  /** The warehouse has still to accept it, */
  ordered: 'S',
  /** and to pick it. */
  accepted: 'P',
  /** It stands ready for the salesman. */
  picked: 'R',
  /** The warehouse wants the supervisor to look at it once more. */
  sentBack: 'B',
  rejected: 'D',
} as const;

export interface OrderedGoods extends Pick<PreparedGoods, 'ItemID' | 'ItemStatusID'> {
  ItemQty: number;
  /** The number of a piece, once it is picked. */
  ItemBatch?: string;
}

export interface LoadOrder {
  /** Whose van it is about. */
  OwnerID: number;
  StockIOType: (typeof PreparedKind)[keyof typeof PreparedKind];
  StockIONumber: string;
  /** The warehouse. */
  StoreID: number;
  state: (typeof OrderState)[keyof typeof OrderState];
  /** When it was ordered, and for which day. */
  SRDate: string;
  SRLoadDate: string;
  /** The numbers of the salesman's requests that it answers. */
  requests: readonly string[];
  goods: readonly OrderedGoods[];
  /** Who is picking it. */
  pickedBy?: number | undefined;
}

export const ORDERS = 'LoadOrder';

export function latestOf(rows: readonly Uploaded[], before: readonly LoadOrder[] = []): LoadOrder[] {
  const all = [...before, ...rows.map(({ Content }): LoadOrder => JSON.parse(String(Content)))];
  return [...new Map(all.map((order) => [order.StockIONumber, order])).values()];
}

/** Of everybody, with those of today's demo. */
export const allOrders = (taken: Records, now: Date): LoadOrder[] =>
  latestOf(taken.rows(ORDERS), demoOrders(now));

export const isOpen = ({ state }: LoadOrder): boolean =>
  state !== OrderState.picked && state !== OrderState.rejected;

const phones = new Set(Object.values(owners).map(({ OwnerID }) => OwnerID));
/** Whose goods are still on their way: they stand ready until the salesman has counted them. Who has no phone here never does. */
export function underWay(taken: Records, now: Date): LoadOrder[] {
  const counted = new Set(taken.rows('bfruStockIOHeader').map(({ StockIONumber }) => StockIONumber));
  const isReady = ({ OwnerID, state, StockIONumber }: LoadOrder) =>
    state === OrderState.picked && phones.has(OwnerID) && !counted.has(StockIONumber);
  return allOrders(taken, now).filter((order) => isOpen(order) || isReady(order));
}

export const isAtWarehouse = ({ state }: LoadOrder): boolean =>
  state === OrderState.ordered || state === OrderState.accepted;

/** The next step of an order. Nothing may be waited for between the look at what it relies on and this call. */
export async function putOrder(taken: Records, order: LoadOrder): Promise<void> {
  const row = { f: ['Content'], d: [[JSON.stringify(order)]] };
  await taken.take(order.OwnerID, crypto.randomUUID(), { [ORDERS]: row });
}

export function nextNumber(taken: Records, StockIOType: number): string {
  const made = latestOf(taken.rows(ORDERS)).filter((order) => order.StockIOType === StockIOType);
  return `${StockIOType === PreparedKind.load ? 'LD' : 'UL'}-${String(made.length + 1).padStart(5, '0')}`;
}

const APPROVAL = 'ApproveStockRequests';
const needsApproval = (data: CompanyData): boolean =>
  tableOf<Setting>(data, 'bfrdSetting').some(
    ({ SettingCode, Value }) => SettingCode === APPROVAL && Value === '1',
  );

/** What a salesman has asked for, by how far the company is with it. Where supervisors approve loads, requests for goods wait for them. */
export function askedBy(uploaded: Work['uploaded'], data: CompanyData, now: Date) {
  const orders = latestOf(uploaded(ORDERS));
  const settled = new Set(orders.flatMap(({ requests }) => requests));
  const answered = new Set(
    uploaded<PreparedLoad>('bfruStockIOHeader').map(({ StockIONumber }) => StockIONumber),
  );
  const isApproved = needsApproval(data);
  const isHeld = (request: StockRequest) =>
    isApproved && isForLoad(request) && !answered.has(preparedNumber(request.SRNumber));
  const open = uploaded<StockRequest>('bfruSRHeader').filter(({ SRNumber }) => !settled.has(SRNumber));
  const { prepared, waiting } = dealtWith(open, now, isHeld);
  return { orders, prepared, waiting, toApprove: waiting.filter(isHeld) };
}

/** What a salesman waits for until a supervisor has looked at it. */
export interface AskedLoad {
  OwnerID: number;
  requests: readonly Pick<StockRequest, 'SRNumber' | 'SRDate'>[];
  /** How much of each item. */
  wanted: ReadonlyMap<number, number>;
}

type Wanted = Pick<StockRequestLine, 'ItemID' | 'SRQty'>;

export function loadsToApprove(taken: Records, data: CompanyData, now: Date): AskedLoad[] {
  const settled = new Set(latestOf(taken.rows(ORDERS)).flatMap(({ requests }) => requests));
  return salesmen.flatMap(({ OwnerID }) => {
    const uploaded = <Row extends object>(table: string) => taken.rows(table, OwnerID) as Row[];
    const lines = uploaded<StockRequestLine>('bfruSRDetail');
    const requests: { request: AskedLoad['requests'][number]; goods: Wanted[] }[] = [
      ...askedBy(uploaded, data, now).toApprove.map((request) => ({
        request,
        goods: linesOf(request, lines),
      })),
      ...demoRequests(OwnerID, now).filter(({ request }) => !settled.has(request.SRNumber)),
    ];
    if (requests.length === 0) return [];
    const wanted = new Map<number, number>();
    for (const { ItemID, SRQty } of requests.flatMap(({ goods }) => goods))
      wanted.set(ItemID, (wanted.get(ItemID) ?? 0) + SRQty);
    return [{ OwnerID, requests: requests.map(({ request }) => request), wanted }];
  });
}

/** Whose loads wait for her. */
export async function ownersToApprove(company: Company, supervisor: Owner): Promise<number[]> {
  const data = await company.masterData(supervisor);
  return loadsToApprove(await company.records, data, company.now()).map(({ OwnerID }) => OwnerID);
}
