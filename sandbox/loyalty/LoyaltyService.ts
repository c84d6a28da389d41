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
import { PAYERS, stranger, technicians, theirCustomer, tokenOf } from '../demo/technicians.ts';
import type { Records, Uploaded } from '../records.ts';

/**
 * An upload can set a request to open, inProcess or rejected; redeemed comes from confirm alone.
 */
const State = { open: 1, inProcess: 2, redeemed: 3, rejected: 5 };

/** What becomes of a request for a reward: a salesman takes it or gives it back, and the technician has the last word. */
const MOVES: Readonly<Record<number, readonly number[]>> = {
  [State.open]: [State.open, State.inProcess, State.rejected],
  [State.inProcess]: [State.inProcess, State.open],
};

/**
 * Names under which the records keep requests, uploaded resources and users. Rows noted there take
 * the place of the usual ones that requests() and users() make up.
 */
const REQUESTS = 'LoyaltyRequest';
const RESOURCES = 'LoyaltyResource';
const USERS = 'LoyaltyUser';

/** How long a code holds, in milliseconds, and how many wrong ones end it. */
const CODE_HOLDS = 120_000;
/**
 * The fifth wrong try deletes the code, so even the right one fails after that until a new code is
 * asked for.
 */
const MOST_TRIES = 5;

/** Whoever collects points. */
interface SystemUser extends Uploaded {
  SystemUserID: string;
  SystemUserName: string;
  MobileNumber: string;
  /**
   * 0 stands for no customer, as with the stranger.
   */
  ReferenceCustomerID: number;
  /** His customer as JSON. */
  ReferenceCustomerInfo: string;
  /**
   * 1 or 0; of the usual users, the first technician alone starts with 1.
   */
  IsSystemUserVerified: number;
  SystemUserVerificationDate: string | null;
  /**
   * 1 from a salesman's verification request until the person verifies or the wish is withdrawn;
   * while it is 0, verify does nothing.
   */
  PendingRequest: number;
}

/** Of a salesman's wish to have somebody verified. */
const WITHDRAWN = 4;

interface RewardRequest extends Uploaded {
  RequestID: string;
  RequestStatusID: number;
  SystemUserID: string;
  SystemUserName: string;
  ReferenceCustomerID: number;
  /**
   * An amount of cash, or the number of pieces when IsGiveaway is 1: 75 alone is money, 2 with a
   * gift means two pieces.
   */
  RequestValue: number;
  IsGiveaway: number;
  RequestDateTime: string;
  /**
   * Each change of state renews this, and RequestByCustomerGet finds settled requests by it.
   */
  ModifiedOn: string;
  /**
   * The loyalty id of the salesman who took or rejected the request; null while it is open, so
   * that any of them may take it.
   */
  ResponseBySystemUserID: string | null;
}

/**
 * Gets the parsed body and the loyalty id of the salesman. Undefined becomes an empty reply, bytes
 * go out as they are, and anything else goes as JSON.
 */
type Answer = (body: Record<string, unknown>, asker: string) => unknown;

/** Says no by the HTTP status. */
class Refused extends Error {
  readonly status: number;

  constructor(status: number) {
    super(`Refused with ${status}`);
    this.status = status;
  }
}

/**
 * Keeps users and requests in the company's records, while codes, results of updates and the old
 * answer live in this object and go with it. Salesmen come in through answer(), which finds the
 * operation by its name; ExecuteRoutine goes on to the routines, and uploads end in #update. The
 * public methods further down play the technicians and write to the same records, so each side
 * sees what the other did at its next read.
 */
export class LoyaltyService {
  readonly #records: Promise<Records>;
  readonly #now: () => Date;
  /** What has become of the updates that were sent, by their ids. */
  readonly #updates = new Map<string, boolean>();
  /** What technicians read to salesmen, by their mobile numbers. */
  readonly #codes = new Map<string, { code: string; tries: number; until: number }>();
  /** What the next list of requests tells, whatever has happened since. */
  #oldAnswer: RewardRequest[] | undefined;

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
    // The token tells which payer is asking. Without a match the reply is 401, even when the
    // operation is unknown too.
    const payer = PAYERS.find((role) => tokenOf(role) === token);
    const carryOut = this.#operations[operation];
    if (!payer) return new Response('', { status: 401 });
    if (!carryOut) return new Response('', { status: 404 });
    try {
      const reply = await carryOut(await request.json(), loyaltyId(owners[payer].OwnerID));
      if (reply instanceof Uint8Array) return new Response(reply as Uint8Array<ArrayBuffer>);
      return new Response(reply === undefined ? '' : JSON.stringify(reply));
    } catch (error) {
      // A Refused brings its own status, such as 404 for an unknown routine. Whatever else is
      // thrown, even by a body that is not JSON, becomes 500.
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
      // The outcome is stored only after the whole update has run. A refusal is stored as false
      // and told later as status 3; if the update throws, the id stays unknown and GetSyncRequest
      // answers 404.
      this.#updates.set(String(SyncRequestID), await this.#update(JSON.parse(content), asker));
    },
    'Sync/GetSyncRequest': ({ SyncRequestID }) => {
      const isDone = this.#updates.get(String(SyncRequestID));
      // False means refused, not unknown, hence the comparison with undefined.
      if (isDone === undefined) throw new Refused(404);
      return { SyncRequestStatusID: isDone ? 2 : 3 };
    },
    'Sync/FinishSyncRequest': ({ SyncRequestID }) => void this.#updates.delete(String(SyncRequestID)),
    // The message that carries a code.
    'Sync/GetSetting': () => ({
      13: 'Your code is {0}. Read it to the salesman if you want to work for his customer.',
    }),
    'Security/OtpRequest': async ({ Username }) => {
      const mobile = String(Username);
      if (!(await this.users()).some(({ MobileNumber }) => MobileNumber === mobile)) throw new Refused(404);
      // The remainder lies between 0 and 8999, so the code has four digits: 10250 leaves 1250,
      // which makes 2250.
      const code = String(1000 + (crypto.getRandomValues(new Uint16Array(1))[0]! % 9000));
      // A new code replaces the earlier one of that number, with its tries back at 0 and its full
      // time ahead.
      this.#codes.set(mobile, { code, tries: 0, until: this.#now().getTime() + CODE_HOLDS });
    },
    'Security/OtpRequestVerification': ({ Password, Username }) => {
      const sent = this.#codes.get(String(Username));
      if (!sent || sent.until < this.#now().getTime()) throw new Refused(403);
      const isRight = sent.code === Password;
      // A right code is deleted at once, so it works a single time. A wrong one is counted before
      // the comparison, so the fifth brings tries to 5 and ends it.
      if (isRight || ++sent.tries >= MOST_TRIES) this.#codes.delete(String(Username));
      if (!isRight) throw new Refused(403);
    },
    'Sync/UploadResource': async ({ ContentType, ResourceData, ResourceID }) =>
      (await this.#records).note(RESOURCES, [ResourceID], {
        ContentType,
        ResourceData,
        ResourceID,
      } as Uploaded),
    'Sync/GetResource': async ({ ResourceID }) => {
      const resource = (await this.#records).rows(RESOURCES).find((one) => one.ResourceID === ResourceID);
      if (!resource) throw new Refused(404);
      return resource;
    },
  };

  readonly #routines: Readonly<Record<string, (params: Record<string, unknown>) => Promise<object[]>>> = {
    'General.CustomerPendingRequestGetByTechnician': async ({ ExtraParm }) => {
      const { T } = JSON.parse(String(ExtraParm)) as { T: string };
      // The ids come as one text, parted by a comma and a blank: "a, b" asks for two technicians.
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
      // Times compare as text because their parts have fixed widths, the largest first. A bare day
      // sorts before the times within it, so today counts from midnight, and an empty FromDate
      // lets everything through.
      const since = isToday ? today : String(FromDate);
      const requests = this.#oldAnswer ?? (await this.requests());
      // The old answer serves one call, whichever customer that asks about; the next call reads
      // the records again.
      this.#oldAnswer = undefined;
      return requests.filter(
        (request) =>
          request.ReferenceCustomerID === Number(ReferenceCustomerID) &&
          (!isToday || request.RequestDateTime >= today) &&
          (isWaiting(request) || request.ModifiedOn >= since),
      );
    },
    'Security.SystemUserByMobileNumberGet': async ({ MobileNumber }) =>
      (await this.users()).filter((user) => user.MobileNumber === MobileNumber),
    'Security.SystemUserVerificationStatusGet': async ({ ReferenceCustomerID }) =>
      (await this.users()).filter((user) => user.ReferenceCustomerID === Number(ReferenceCustomerID)),
    'Security.SystemUserVerificationStatusUpdate': async ({
      ReferenceUserID,
      VerificationRequestStatusID,
    }) => {
      const user = (await this.users()).find(({ SystemUserID }) => SystemUserID === ReferenceUserID);
      // Withdrawing is the one change accepted here; another status or an unknown user gives 400.
      if (!user || VerificationRequestStatusID !== WITHDRAWN) throw new Refused(400);
      await this.#noteUser({
        ...user,
        IsSystemUserVerified: 0,
        SystemUserVerificationDate: null,
        PendingRequest: 0,
      });
      return [];
    },
    'General.RequestStatusGet': async ({ RequestID }) =>
      (await this.requests())
        .filter((request) => request.RequestID === RequestID)
        .map(({ RequestStatusID }) => ({ RequestStatusID })),
  };

  /**
   * Applies one upload and tells whether all of it was accepted. Users are noted row by row, but
   * requests only after all of them have passed, so a single bad one keeps the others from
   * changing. Users noted before a refusal stay noted.
   */
  async #update(tables: Record<string, readonly Uploaded[]>, asker: string): Promise<boolean> {
    for (const row of tables.Security_SystemUser ?? []) {
      // Read anew for each row, so that a mobile number noted by the row before counts as taken.
      const users = await this.users();
      const isTaken = users.some(
        (one) => one.MobileNumber === row.MobileNumber && one.SystemUserID !== row.SystemUserID,
      );
      if (isTaken) return false;
      const known = users.find(({ SystemUserID }) => SystemUserID === row.SystemUserID);
      const unverified = { IsSystemUserVerified: 0, SystemUserVerificationDate: null, PendingRequest: 0 };
      // Later spreads win: defaults for somebody new, then what is known, then what the row
      // brings. Fields that the row leaves out keep their values.
      await this.#noteUser({ ...unverified, ...known, ...row } as SystemUser);
    }
    for (const { SystemUserID } of tables.Security_SystemUserVerificationRequest ?? []) {
      const user = (await this.users()).find((one) => one.SystemUserID === SystemUserID);
      if (!user) return false;
      await this.#noteUser({ ...user, PendingRequest: 1 });
    }
    const known = new Map((await this.requests()).map((request) => [request.RequestID, request]));
    const changed: RewardRequest[] = [];
    for (const row of tables.General_Request ?? []) {
      const request = known.get(String(row.RequestID));
      const state = Number(row.RequestStatusID);
      // Once a salesman has taken a request, no other can change it until he gives it back.
      const isOfAnother =
        request?.RequestStatusID === State.inProcess && request.ResponseBySystemUserID !== asker;
      // Redeemed and rejected have no entry in MOVES, so the lookup gives undefined and the change
      // is refused: both are final.
      if (!request || isOfAnother || !MOVES[request.RequestStatusID]?.includes(state)) return false;
      // Giving a request back clears the salesman, so that another one can take it.
      const ResponseBySystemUserID = state === State.open ? null : asker;
      changed.push({ ...request, RequestStatusID: state, ResponseBySystemUserID, ModifiedOn: this.#time() });
    }
    for (const request of changed) await this.#note(request);
    return true;
  }

  // The phones of the technicians -----------------------------------------------------------------------------------------

  async users(): Promise<SystemUser[]> {
    // A noted user hides the usual one with the same id, so changes to a usual person last, while
    // untouched ones are made afresh at each call.
    const noted = (await this.#records).rows(USERS) as SystemUser[];
    const here = theirCustomer(daysFrom(this.#now()));
    const usual = [...technicians, stranger].map((person): SystemUser => {
      const isStranger = person === stranger;
      return {
        SystemUserID: person.guid,
        SystemUserName: person.name[0],
        MobileNumber: person.mobile,
        ReferenceCustomerID: isStranger ? 0 : here,
        ReferenceCustomerInfo: JSON.stringify({ CustomerDescLan1: isStranger ? stranger.company : '' }),
        IsSystemUserVerified: person === technicians[0] ? 1 : 0,
        SystemUserVerificationDate: person === technicians[0] ? this.#time() : null,
        PendingRequest: 0,
      };
    });
    const isNoted = ({ SystemUserID }: SystemUser) =>
      noted.some((user) => user.SystemUserID === SystemUserID);
    return [...usual.filter((user) => !isNoted(user)), ...noted];
  }

  async #noteUser(user: SystemUser): Promise<void> {
    await (await this.#records).note(USERS, [user.SystemUserID], user);
  }

  /** The code that his phone shows; nothing once it has ended. */
  codeOf(mobile: string): string | undefined {
    return this.#codes.get(mobile)?.code;
  }

  /** He says that it is he. */
  async verify(technician: string): Promise<void> {
    // Without a pending request, or with a name that nobody has, nothing happens.
    const user = (await this.users()).find(({ SystemUserName }) => SystemUserName === technician);
    if (user?.PendingRequest)
      await this.#noteUser({
        ...user,
        IsSystemUserVerified: 1,
        SystemUserVerificationDate: this.#time(),
        PendingRequest: 0,
      });
  }

  /** All requests so far. Each morning one of them wants money, and the other one gifts. */
  async requests(): Promise<RewardRequest[]> {
    const noted = (await this.#records).rows(REQUESTS) as RewardRequest[];
    const users = await this.users();
    // Both are found for certain, since users() holds every technician either as usual or as
    // noted.
    const [jamil, samir] = technicians.map(
      ({ guid }) => users.find(({ SystemUserID }) => SystemUserID === guid)!,
    );
    const [gift] = gifts;
    // The random ids and the present time that these two get here are overwritten below.
    const morning = [this.#request(jamil!, 75), this.#request(samir!, 2, gift)];
    const day = this.#time().slice(0, 10);
    // Ids come from the day and the place in the list, so each call on one day makes the same two,
    // and a noted change finds its request. The second has index 1: its id is made from the day's
    // digits times 10 plus 1, its number ends in -2, and its time is 07:31. On the next day, those
    // that were never noted give way to new ones.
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

  /** The next list of requests is answered by a part of the service that has heard of nothing since now. */
  async lag(): Promise<void> {
    // Only RequestByCustomerGet uses this; the counts and RequestStatusGet still tell the present
    // state.
    this.#oldAnswer = await this.requests();
  }

  /** A technician asks for cash, or for so many of a gift. */
  async ask(technician: string, value: number, gift?: CatalogueItem): Promise<string> {
    // Noted users are searched too, so somebody whom a salesman has registered can ask as well.
    const person = (await this.users()).find(({ SystemUserName }) => SystemUserName === technician);
    if (!person) throw new Error(`No technician is called "${technician}"`);
    const request = this.#request(person, value, gift);
    await this.#note(request);
    return request.RequestID;
  }

  /** He has got what a salesman pays him: one reward, or all that are on their way. */
  async confirm(technician: string, id?: string): Promise<void> {
    // Open requests are passed over, because a salesman must have taken one before it can be paid.
    // If none fits, nothing is noted.
    for (const request of await this.requests())
      if (
        request.SystemUserName === technician &&
        request.RequestStatusID === State.inProcess &&
        (id === undefined || request.RequestID === id)
      )
        await this.#note({ ...request, RequestStatusID: State.redeemed, ModifiedOn: this.#time() });
  }

  /**
   * Builds an open request without noting it; requests() relies on that, as it makes the morning
   * ones at each call. Without a gift it is for cash, and the gift's columns are null.
   */
  #request(person: SystemUser, RequestValue: number, gift?: CatalogueItem): RewardRequest {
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
      SystemUserID: person.SystemUserID,
      SystemUserName: person.SystemUserName,
      SystemUserNameLocael: technicians.find(({ guid }) => guid === person.SystemUserID)?.name[1] ?? null,
      ReferenceCustomerID: person.ReferenceCustomerID,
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

/**
 * The first of these is what the second morning request asks for.
 */
export const gifts = items.filter(({ free }) => free === 'gift');

const isWaiting = ({ RequestStatusID }: RewardRequest): boolean =>
  RequestStatusID === State.open || RequestStatusID === State.inProcess;

function waitingByCustomer(requests: readonly RewardRequest[]): object[] {
  const counts = new Map<number, number>();
  // Customers for whom nothing waits are left out, not told with 0. Waiting requests of customers
  // 7, 7 and 9 give the counts 2 and 1.
  for (const request of requests.filter(isWaiting))
    counts.set(request.ReferenceCustomerID, (counts.get(request.ReferenceCustomerID) ?? 0) + 1);
  return [...counts].map(([ReferenceCustomerID, RequestCount]) => ({ ReferenceCustomerID, RequestCount }));
}

/** The names of the columns with their places, and bare values. */
function asTable(rows: readonly object[]) {
  // Rows may differ in their keys, so the columns are all keys in the order they first appear, and
  // gaps become null. Rows with a = 1 and with b = 2 give a place 0 and b place 1, and the values
  // 1, null and null, 2.
  const names = [...new Set(rows.flatMap((row) => Object.keys(row)))];
  const valuesOf = (row: object) => names.map((name) => (row as Uploaded)[name] ?? null);
  return { f: Object.fromEntries(names.map((name, place) => [name, place])), d: rows.map(valuesOf) };
}
