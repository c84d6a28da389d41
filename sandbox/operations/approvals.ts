/** What salesmen ask their supervisor to allow: their devices send requests here, and hers decides about them. */
import { toTolkaDate, toTolkaString } from '../../src/base/dates.ts';
import type { ACTransaction } from '../../src/data/tables/accessCards.ts';
import { readRequest, writeAnswer, writeRequest } from '../../src/ui/access-card/approvalCodes.ts';
import { tableOf } from '../data.ts';
import { type DemoRequest, demoRequests, earlierCounts } from '../demo/approvalRequests.ts';
import { codeKeys, operationOf } from '../demo/approvals.ts';
import { COMPANY_ID, manager, owners, type Person, team } from '../demo/owners.ts';
import { type Company, type Fields, type Owner, operations, type Reply } from '../operation.ts';

/**
 * Within this module the name hides the global Request. Columns that are not listed, such as
 * ACKeyCode and the custom fields, come in through the index signature as unknown, so they have to
 * be converted before use. ACRequestID is the request's place in its company's list, counted from
 * 1, which stays unique only because nothing is removed from that list.
 */
interface Request {
  ACRequestID: number;
  OwnerID: number;
  /** "N" while it waits, "A" approved, "R" refused, "C" taken back. */
  ACRequestStatusID: string;
  /**
   * Text that begins with the day in eight characters, followed by the hour in two. Filtering by
   * day, sorting by time and counting by hour all rely on that form.
   */
  ACRequestDate: string;
  ApproveTime: string | null;
  /** The answer code of who approved it. */
  SupervisorACCode: string | null;
  [detail: string]: unknown;
}

/**
 * Incoming names are in small letters, stored ones are not: accustomfield3 becomes ACCustomField3.
 * A field that was not sent becomes an empty string, so the seven columns are there in any case.
 */
const detailsOf = (fields: Fields) =>
  Object.fromEntries(
    [3, 4, 5, 6, 7, 8, 9].map((n) => [`ACCustomField${n}`, fields[`accustomfield${n}`] ?? '']),
  );

/**
 * The day of the month is part of the vector, so rules built on different days differ. A code has
 * to be written and read with rules of the same day.
 */
const rulesOf = (now: Date) => ({ ...codeKeys, vector: [0, COMPANY_ID, now.getDate(), codeKeys.key] });

/** Nobody decides about herself. */
const isHers = ({ OwnerID }: Request): boolean => OwnerID !== owners.supervisor.OwnerID;
/** The manager looks at her phone after a moment. */
const MANAGER_TAKES = 3_000;
/**
 * No timer runs for this: the request changes only when its status is asked for. It leaves the
 * salesmen's requests to the supervisor, skips what is already decided, and waits until the
 * request is 3,000 ms old; at 2,999 ms it still waits. An unreadable date counts as not yet seen.
 */
function askManager(request: Request, now: Date): void {
  const asked = toTolkaDate(request.ACRequestDate);
  const isSeen = asked !== undefined && now.getTime() - asked.getTime() >= MANAGER_TAKES;
  if (isHers(request) || request.ACRequestStatusID !== 'N' || !isSeen) return;
  const rules = rulesOf(now);
  // The answer has to be made from the challenge inside the request's own code. If the code cannot
  // be read, the request keeps its "N" instead of being approved without an answer.
  const { challenge } = readRequest(rules, String(request.ACKeyCode)) ?? {};
  if (challenge === undefined) return;
  request.ACRequestStatusID = 'A';
  request.ApproveTime = toTolkaString(now);
  request.SupervisorACCode = writeAnswer(rules, { userKey: manager.OwnerID, challenge, values: [] }) ?? null;
}

const UNKNOWN: Reply = { success: false, messageCode: 'InvalidData' };

/**
 * Gives new and demo requests the same shape. TransACKey is taken out so that it does not get into
 * the stored request, which is sent to devices as it stands. The status and dates come after the
 * operation's columns and would win over columns of the same name.
 */
const newRequest = (
  ACRequestID: number,
  ACKeyCode: string,
  { OwnerDescLan1, OwnerDescLan2, OwnerDescLan3, OwnerID }: Person,
  { TransACKey, ...operation }: Omit<ACTransaction, 'ACTransDescLan4'>,
  now: Date,
): Request => ({
  ACRequestID,
  ACKeyCode,
  OwnerID,
  OwnerDescLan1,
  OwnerDescLan2,
  OwnerDescLan3,
  ...operation,
  ACRequestStatusID: 'N',
  ACRequestDate: toTolkaString(now),
  ApproveTime: null,
  SupervisorACCode: null,
});

/** As the device of the one who asks would have sent it. */
function demoRequest(demo: DemoRequest, ACRequestID: number, now: Date): Request {
  const { by, customer = '', details, fields = {}, minutesAgo, operation, status = 'N' } = demo;
  const { TransACKey, ...others } = operationOf(operation);
  const rules = rulesOf(now);
  // The request's number serves as its challenge, filled up with zeros to the length the codes
  // expect: if that were 4, request 7 would get 0007.
  const challenge = String(ACRequestID).padStart(codeKeys.lengths.challenge, '0');
  const code = writeRequest(rules, { ownerKey: by.OwnerID, transKey: TransACKey, challenge, values: [] });
  // Somebody was up early: yesterday's requests are seen no more.
  const midnight = new Date(now).setHours(0, 0, 0, 0);
  // At 00:10 a request from 30 minutes ago would fall on yesterday, and ofToday would drop it; it
  // is moved to 00:00 instead.
  const moment = new Date(Math.max(midnight, now.getTime() - minutesAgo * 60_000));
  return {
    ...newRequest(ACRequestID, code, by, { TransACKey, ...others }, moment),
    ACCustomField3: String(customer),
    ACCustomField7: fields[7] ?? '',
    ACCustomField8: fields[8] ?? toTolkaString(moment),
    ACCustomField9: details ? JSON.stringify(details) : '',
    ACRequestStatusID: status,
  };
}

/** The requests of one company. */
class Requests {
  /**
   * Holds the requests of all days, in the order of their numbers. Others keep a reference to this
   * very array, so it may be added to but not replaced.
   */
  readonly all: Request[] = [];
  readonly #now: () => Date;
  /**
   * No day of the month is 0, so the first look adds the demo requests.
   */
  #demoDay = 0;

  constructor({ now }: Pick<Company, 'now'>) {
    this.#now = now;
  }

  /** Those of today, the newest first: no code outlives its day. The others begin their day before the first look at it. */
  ofToday(): Request[] {
    // The clock is read once, so that the demo requests and the filter below agree on the day even
    // around midnight.
    const moment = this.#now();
    if (this.#demoDay !== moment.getDate()) {
      this.#demoDay = moment.getDate();
      // Numbers go on from what devices have already sent: after 5 requests the first demo request
      // becomes number 6.
      const first = this.all.length + 1;
      this.all.push(...demoRequests(moment).map((one, index) => demoRequest(one, first + index, moment)));
    }
    const today = toTolkaString(moment).slice(0, 8);
    // filter makes a new array, so sorting leaves the order of the stored list alone. Requests
    // moved to midnight share their time; among those the higher number comes first.
    return this.all
      .filter(({ ACRequestDate }) => ACRequestDate.startsWith(today))
      .sort((a, b) => b.ACRequestDate.localeCompare(a.ACRequestDate) || b.ACRequestID - a.ACRequestID);
  }
}

/**
 * Keyed by the company object, so that its operations and waitingOwners work on one list, and the
 * list can go when the company does.
 */
const ofCompanies = new WeakMap<Company, Requests>();
function requestsOf(company: Company): Requests {
  const requests = ofCompanies.get(company) ?? new Requests(company);
  ofCompanies.set(company, requests);
  return requests;
}

/** Who waits for her answer, an entry for each request. */
export const waitingOwners = (company: Company): number[] =>
  requestsOf(company)
    .ofToday()
    .filter((request) => request.ACRequestStatusID === 'N' && isHers(request))
    .map(({ OwnerID }) => OwnerID);

export default operations((company) => {
  const { masterData, now } = company;
  const { all: requests } = requestsOf(company);
  const ofToday = () => requestsOf(company).ofToday();
  const find = ({ acrequestid }: Fields) =>
    requests.find(({ ACRequestID }) => ACRequestID === Number(acrequestid));
  // Only the one who asked can take a request back, not even the supervisor for him. Her own
  // requests are not hers to decide; askManager answers those.
  const mayDecide = (request: Request, status: string, owner: Owner): boolean =>
    status === 'C'
      ? request.OwnerID === owner.id
      : 'AR'.includes(status) && owner.role === 'supervisor' && isHers(request);

  return {
    CreateACCodeRequest: async (fields, owner) => {
      const ACKeyCode = fields.accustomfield1;
      const known = tableOf<ACTransaction>(await masterData(owner), 'bfrdACTransaction');
      const operation = known.find(({ ACTransID }) => ACTransID === Number(fields.actransid));
      if (!operation || !ACKeyCode) return UNKNOWN;
      // A device that has not heard that its request arrived sends it again.
      const sent = requests.find(
        (one) => one.OwnerID === owner.id && one.ACKeyCode === ACKeyCode && one.ACRequestStatusID === 'N',
      );
      // The repeated request gets the number of the first one, and no second entry appears. This
      // holds only while the first waits: once it is decided, the same code opens a new request.
      if (sent) return { success: true, data: [{ ACRequestID: sent.ACRequestID }] };

      // From here to the push nothing is awaited, so two requests arriving together cannot get the
      // same number.
      const ACRequestID = requests.length + 1;
      const request = newRequest(ACRequestID, ACKeyCode, owners[owner.role], operation, now());
      requests.push({ ...request, ...detailsOf(fields) });
      return { success: true, data: [{ ACRequestID }] };
    },

    GetACRequestStatus: (fields, owner) => {
      const request = find(fields);
      if (!request || request.OwnerID !== owner.id) return UNKNOWN;
      // Has to come before the status is read, so that the manager's approval is already in this
      // reply.
      askManager(request, now());
      const { ACRequestID, ACRequestStatusID, SupervisorACCode } = request;
      return { success: true, data: [{ ACRequestID, ACRequestStatusID, SupervisorACCode }] };
    },

    /** The first decision holds. The reply tells how the request stood until now. */
    UpdateSupervisorACRequest: (fields, owner) => {
      const { ackey = '', acrequeststatusid = '' } = fields;
      const request = find(fields);
      if (!request || !mayDecide(request, acrequeststatusid, owner)) return UNKNOWN;
      // Read before the change, because the reply carries the former status. A first "A" is
      // answered with "N"; an "R" after it is answered with "A" and changes nothing.
      const { ACRequestID, ACRequestStatusID } = request;
      if (ACRequestStatusID === 'N') {
        request.ACRequestStatusID = acrequeststatusid;
        request.ApproveTime = toTolkaString(now());
        if (acrequeststatusid === 'A') request.SupervisorACCode = ackey;
      }
      return { success: true, data: [{ ACRequestID, ACRequestStatusID }] };
    },

    // Decided requests of today are included, not only waiting ones.
    GetAvailableRequestedACs: (_, { role }) => ({
      success: true,
      data: role === 'supervisor' ? ofToday().filter(isHers) : [],
    }),

    /** What was allowed today and this month: by the hour, online or by a code, to whom, and what. */
    GetACStatistics: () => {
      const allowed = ofToday().filter(({ ACRequestStatusID }) => ACRequestStatusID === 'A');
      const earlier = earlierCounts();
      const hours = [...earlier.hours];
      // Counts by the hour of asking, not of approval: an hour of "09" adds one to hours[9]. The
      // copy above keeps these additions out of the array that earlierCounts returned.
      for (const { ACRequestDate } of allowed) hours[Number(ACRequestDate.slice(8, 10))]! += 1;
      // The month's figure comes without today's requests, so they are added: 40 earlier and 3
      // today give 3 for the day and 43 for the month.
      const counted = <Row extends object>(row: Row, month: number, isOf: (one: Request) => boolean) => {
        const DailyACCount = allowed.filter(isOf).length;
        return { ...row, DailyACCount, MonthlyACCount: month + DailyACCount };
      };
      return {
        success: true,
        data: hours.map((ACCount, PeakHour) => ({ PeakHour, ACCount })),
        data1: [
          counted({ IsOnline: 1 }, earlier.online, () => true),
          counted({ IsOnline: 0 }, earlier.byCode, () => false),
        ],
        data2: team.map((one, index) =>
          counted(one, earlier.owners[index] ?? 0, ({ OwnerID }) => OwnerID === one.OwnerID),
        ),
        data3: earlier.operations.map(([code, month]) => {
          const { ACTransDescLan1, ACTransDescLan2, ACTransDescLan3, ACTransID } = operationOf(code);
          return counted(
            { ACTransID, ACTransDescLan1, ACTransDescLan2, ACTransDescLan3 },
            month,
            (one) => one.ACTransID === ACTransID,
          );
        }),
      };
    },

    /** Limits that only the company can work out. */
    GetACParameters: ({ acparametercode }) => ({
      success: true,
      data: acparametercode === 'CustomerCredit' ? [{ MinValue: 0, MaxValue: 2_000 }] : [],
    }),
  };
});
