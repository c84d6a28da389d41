/**
 * The loyalty service beside the company, and the phones of the technicians who use it: they ask for rewards, and confirm what salesmen pay them.
 *
 *   await company.loyalty.ask('Jamil Tannous', 75);
 *   await company.loyalty.confirm('Jamil Tannous');
 */
import { decompressSync, gzipSync, strFromU8, strToU8 } from 'fflate';
import { toWinDateFormat } from '../../src/base/dates.ts';
import { bytesOfBase64 } from '../../src/base/encodings.ts';
import { inLan } from '../data.ts';
import { type CatalogueItem, items } from '../demo/catalogue.ts';
import { daysFrom } from '../demo/days.ts';
import { loyaltyId, owners } from '../demo/owners.ts';
import { PAYERS, technicians, theirCustomer, tokenOf } from '../demo/technicians.ts';
import type { Records, Uploaded } from '../records.ts';

const State = { open: 1, inProcess: 2, redeemed: 3, rejected: 5 };

/** What becomes of a request for a reward: a salesman takes it or gives it back, and the technician has the last word. */
const MOVES: Readonly<Record<number, readonly number[]>> = {
  [State.open]: [State.open, State.inProcess, State.rejected],
  [State.inProcess]: [State.inProcess, State.open],
};

const REQUESTS = 'LoyaltyRequest';
const RESOURCES = 'LoyaltyResource';

interface RewardRequest extends Uploaded {
  RequestID: string;
  RequestStatusID: number;
  SystemUserID: string;
  SystemUserName: string;
  ReferenceCustomerID: number;
  RequestValue: number;
  IsGiveaway: number;
  RequestDateTime: string;
  ModifiedOn: string;
  ResponseBySystemUserID: string | null;
}

type Answer = (body: Record<string, unknown>, asker: string) => unknown;

/** Says no by the HTTP status. */
class Refused extends Error {
  readonly status: number;

  constructor(status: number) {
    super(`Refused with ${status}`);
    this.status = status;
  }
}

export class LoyaltyService {
  readonly #records: Promise<Records>;
  readonly #now: () => Date;
  /** What has become of the updates that were sent, by their ids. */
  readonly #updates = new Map<string, boolean>();

  constructor(records: Promise<Records>, now: () => Date) {
    this.#records = records;
    this.#now = now;
  }

  /** Answers an operation, such as "Sync/ExecuteRoutine", to a salesman with his token. */
  async answer(operation: string, request: Request): Promise<Response> {
    const onPhone = this.#phone[operation];
    if (onPhone) {
      await onPhone((await request.json()) as Record<string, string>);
      return new Response('');
    }
    const token = request.headers.get('Authorization')?.replace(/^bearer /, '');
    const payer = PAYERS.find((role) => tokenOf(role) === token);
    const carryOut = this.#operations[operation];
    if (!payer) return new Response('', { status: 401 });
    if (!carryOut) return new Response('', { status: 404 });
    try {
      const reply = await carryOut(await request.json(), loyaltyId(owners[payer].OwnerID));
      if (reply instanceof Uint8Array) return new Response(reply as Uint8Array<ArrayBuffer>);
      return new Response(reply === undefined ? '' : JSON.stringify(reply));
    } catch (error) {
      return new Response('', { status: error instanceof Refused ? error.status : 500 });
    }
  }

  /** What the app of the technicians asks for. */
  readonly #phone: Readonly<Record<string, (body: Record<string, string>) => Promise<unknown>>> = {
    'Phone/Ask': ({ technician, value }) => this.ask(technician!, Number(value)),
    'Phone/Confirm': ({ technician }) => this.confirm(technician!),
  };

  readonly #operations: Readonly<Record<string, Answer>> = {
    'Sync/ExecuteRoutine': async ({ RoutineName, RoutineParams }) => {
      const run = this.#routines[String(RoutineName)];
      if (!run) throw new Refused(404);
      return gzipSync(strToU8(JSON.stringify({ data0: asTable(await run(RoutineParams as never)) })));
    },
    'Sync/RequestUploadUpdate': async ({ SyncRequestID, SyncUpdateData }, asker) => {
      const content = strFromU8(decompressSync(bytesOfBase64(String(SyncUpdateData))));
      this.#updates.set(String(SyncRequestID), await this.#update(JSON.parse(content), asker));
    },
    'Sync/GetSyncRequest': ({ SyncRequestID }) => {
      const isDone = this.#updates.get(String(SyncRequestID));
      if (isDone === undefined) throw new Refused(404);
      return { SyncRequestStatusID: isDone ? 2 : 3 };
    },
    'Sync/FinishSyncRequest': ({ SyncRequestID }) => void this.#updates.delete(String(SyncRequestID)),
    'Sync/UploadResource': async ({ ContentType, ResourceData, ResourceID }) =>
      (await this.#records).note(RESOURCES, [ResourceID], { ContentType, ResourceData } as Uploaded),
  };

  readonly #routines: Readonly<Record<string, (params: Record<string, unknown>) => Promise<object[]>>> = {
    'General.CustomerPendingRequestGetByTechnician': async ({ ExtraParm }) => {
      const { T } = JSON.parse(String(ExtraParm)) as { T: string };
      const asked = T.split(', ');
      return waitingByCustomer(
        (await this.requests()).filter(({ SystemUserID }) => asked.includes(SystemUserID)),
      );
    },
    'General.CustomerPendingRequestGet': async ({ RequestDate }) => {
      const day = String(RequestDate).slice(0, 10);
      const requests = await this.requests();
      return waitingByCustomer(requests.filter(({ RequestDateTime }) => RequestDateTime.startsWith(day)));
    },
    'General.RequestByCustomerGet': async ({ FromDate = '', isToday, ReferenceCustomerID }) => {
      const today = this.#time().slice(0, 10);
      const since = isToday ? today : String(FromDate);
      return (await this.requests()).filter(
        (request) =>
          request.ReferenceCustomerID === Number(ReferenceCustomerID) &&
          (!isToday || request.RequestDateTime >= today) &&
          (isWaiting(request) || request.ModifiedOn >= since),
      );
    },
    'General.RequestStatusGet': async ({ RequestID }) =>
      (await this.requests())
        .filter((request) => request.RequestID === RequestID)
        .map(({ RequestStatusID }) => ({ RequestStatusID })),
  };

  async #update(tables: Record<string, readonly Uploaded[]>, asker: string): Promise<boolean> {
    const known = new Map((await this.requests()).map((request) => [request.RequestID, request]));
    const changed: RewardRequest[] = [];
    for (const row of tables.General_Request ?? []) {
      const request = known.get(String(row.RequestID));
      const state = Number(row.RequestStatusID);
      const isOfAnother =
        request?.RequestStatusID === State.inProcess && request.ResponseBySystemUserID !== asker;
      if (!request || isOfAnother || !MOVES[request.RequestStatusID]?.includes(state)) return false;
      const ResponseBySystemUserID = state === State.open ? null : asker;
      changed.push({ ...request, RequestStatusID: state, ResponseBySystemUserID, ModifiedOn: this.#time() });
    }
    for (const request of changed) await this.#note(request);
    return true;
  }

  // The phones of the technicians -----------------------------------------------------------------------------------------

  /** All requests so far. Each morning one of them wants money, and the other one gifts. */
  async requests(): Promise<RewardRequest[]> {
    const noted = (await this.#records).rows(REQUESTS) as RewardRequest[];
    const [jamil, samir] = technicians;
    const [gift] = gifts;
    const morning = [this.#request(jamil.name[0], 75), this.#request(samir.name[0], 2, gift)];
    const day = this.#time().slice(0, 10);
    const usual = morning.map((request, index) => ({
      ...request,
      RequestID: loyaltyId(Number(day.replaceAll('-', '')) * 10 + index),
      RequestNumber: `RW${day.slice(5).replace('-', '')}-${index + 1}`,
      RequestDateTime: `${day}T07:${30 + index}:00`,
      ModifiedOn: `${day}T07:${30 + index}:00`,
    }));
    const isNoted = ({ RequestID }: RewardRequest) =>
      noted.some((request) => request.RequestID === RequestID);
    return [...usual.filter((request) => !isNoted(request)), ...noted];
  }

  /** A technician asks for cash, or for so many of a gift. */
  async ask(technician: string, value: number, gift?: CatalogueItem): Promise<string> {
    const request = this.#request(technician, value, gift);
    await this.#note(request);
    return request.RequestID;
  }

  /** He has got what a salesman pays him: one reward, or all that are on their way. */
  async confirm(technician: string, id?: string): Promise<void> {
    for (const request of await this.requests())
      if (
        request.SystemUserName === technician &&
        request.RequestStatusID === State.inProcess &&
        (id === undefined || request.RequestID === id)
      )
        await this.#note({ ...request, RequestStatusID: State.redeemed, ModifiedOn: this.#time() });
  }

  #request(technician: string, RequestValue: number, gift?: CatalogueItem): RewardRequest {
    const person = technicians.find(({ name }) => name[0] === technician);
    if (!person) throw new Error(`No technician is called "${technician}"`);
    const RequestID = crypto.randomUUID();
    const now = this.#time();
    return {
      RequestID,
      RequestNumber: `RW${RequestID.slice(0, 6).toUpperCase()}`,
      RequestDateTime: now,
      RequestValue,
      RequestStatusID: State.open,
      IsGiveaway: gift ? 1 : 0,
      GiveawayReferenceItemID: gift?.ItemID ?? null,
      GiveawayReferenceItemInfo: gift ? JSON.stringify(inLan('ItemName', gift.names)) : null,
      FoilTypeName: 'Fitter points',
      SystemUserID: person.guid,
      SystemUserName: person.name[0],
      SystemUserNameLocael: person.name[1],
      ReferenceCustomerID: theirCustomer(daysFrom(this.#now())),
      ResponseBySystemUserID: null,
      ModifiedOn: now,
    };
  }

  async #note(request: RewardRequest): Promise<void> {
    await (await this.#records).note(REQUESTS, [request.RequestID], request);
  }

  #time(): string {
    return toWinDateFormat(this.#now(), 'yyyy-MM-ddTHH:mm:ss');
  }
}

export const gifts = items.filter(({ free }) => free === 'gift');

const isWaiting = ({ RequestStatusID }: RewardRequest): boolean =>
  RequestStatusID === State.open || RequestStatusID === State.inProcess;

function waitingByCustomer(requests: readonly RewardRequest[]): object[] {
  const counts = new Map<number, number>();
  for (const request of requests.filter(isWaiting))
    counts.set(request.ReferenceCustomerID, (counts.get(request.ReferenceCustomerID) ?? 0) + 1);
  return [...counts].map(([ReferenceCustomerID, RequestCount]) => ({ ReferenceCustomerID, RequestCount }));
}

/** The names of the columns with their places, and bare values. */
function asTable(rows: readonly object[]) {
  const names = Object.keys(rows[0] ?? {});
  return { f: Object.fromEntries(names.map((name, place) => [name, place])), d: rows.map(Object.values) };
}
