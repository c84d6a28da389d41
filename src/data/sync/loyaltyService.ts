/**
 * The loyalty service of the technicians: it knows them, their rewards and their pictures. It has an address, a sign-in and a form of answers of
 * its own, and tells by the HTTP status alone whether it has done what it was asked for.
 */
import { gzipSync, strToU8 } from 'fflate';
import type { App } from '../../app.ts';
import { toWinDateFormat } from '../../base/dates.ts';
import { base64Of } from '../../base/encodings.ts';
import { textOf } from './compressed.ts';

export interface LoyaltyRequest {
  /** The path below the address of the service, such as "Sync/ExecuteRoutine". */
  operation: string;
  /** The sign-in of the user at that service, as it lies on the device. */
  token?: string | undefined;
  params?: object;
  /** How often it is asked again, unasked, when the service has failed. */
  retryCount?: number;
}

export type LoyaltyAnswer = { ok: true; body: unknown } | { ok: false; status?: number };

export interface Routine {
  routineName: string;
  routineParams: object;
  token: string;
}

export type RoutineAnswer<Row> = { ok: true; data: Row[] } | { ok: false };

/** The names of the columns with their places, and the rows as bare values. */
interface ResultTable {
  f: Record<string, number>;
  d: unknown[][];
}

/** What an update is about: it names the tables that are in it. */
export const UpdateType = { technicians: 5, requests: 7 } as const;

/** A picture of a technician. */
export interface Resource {
  ResourceID: string;
  /** In Base64. */
  ResourceData: string;
  ContentType?: string;
}

/** How long the service may take to answer, in milliseconds. */
const TIMEOUT = 30_000;
const BEFORE_RETRY = 5000;
const BETWEEN_POLLS = 1000;
const RETRIES = 3;
const SERVICE_FAILED = 500;

const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/** The moment as the service reads it. */
export const loyaltyTime = (date: Date): string => toWinDateFormat(date, 'yyyy-MM-ddTHH:mm:ss');

/** Where the service itself fails, it is asked again, and after that the user is whether to go on. */
export async function eFoilRequest(app: App, request: LoyaltyRequest): Promise<LoyaltyAnswer> {
  const { retryCount = 0 } = request;
  for (let retries = 0; ; retries++) {
    const answer = await send(app, request);
    if (answer.ok || answer.status !== SERVICE_FAILED || retryCount === 0) return answer;
    if (retries >= retryCount) {
      if ((await app.core.showConfirmMessage('retryRequest')) !== true) return answer;
      retries = 0;
    }
    await wait(BEFORE_RETRY);
  }
}

async function send(app: App, { operation, params = {}, token }: LoyaltyRequest): Promise<LoyaltyAnswer> {
  const { core, data, platform, tolka } = app;
  const TerminalID = core.getSetting('TerminalID');
  const body = TerminalID && !Array.isArray(params) ? { ...params, TerminalID } : params;
  try {
    const signIn = await data.vault.open(token);
    const response = await platform.fetch(`${tolka.getSetting('FoilServiceURL', '')}${operation}`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', ...(signIn && { Authorization: `bearer ${signIn}` }) },
      body: JSON.stringify(body),
      signal: AbortSignal.timeout(TIMEOUT),
    });
    if (!response.ok) return { ok: false, status: response.status };
    const text = textOf(new Uint8Array(await response.arrayBuffer()));
    return { ok: true, body: text && JSON.parse(text) };
  } catch {
    return { ok: false };
  }
}

/** Runs one of the service's routines and answers its rows. */
export async function getRoutine<Row extends object>(
  app: App,
  { routineName: RoutineName, routineParams: RoutineParams, token }: Routine,
): Promise<RoutineAnswer<Row>> {
  const params = { RoutineName, RoutineParams };
  const answer = await eFoilRequest(app, { operation: 'Sync/ExecuteRoutine', params, token });
  if (!answer.ok) return { ok: false };
  const { data0 } = (answer.body || {}) as { data0?: ResultTable };
  return { ok: true, data: data0 ? rowsOf<Row>(data0) : [] };
}

const rowsOf = <Row>({ f, d }: ResultTable): Row[] =>
  d.map(
    (values) => Object.fromEntries(Object.entries(f).map(([name, place]) => [name, values[place]])) as Row,
  );

/** Changes records of the service. True once it has done so; otherwise nobody knows, and it may still do it. */
export async function uploadUpdate(
  app: App,
  token: string,
  SyncUpdateTypeID: number,
  tables: Readonly<Record<string, readonly object[]>>,
): Promise<boolean> {
  const SyncRequestID = crypto.randomUUID();
  const ask = (operation: string, params: object = { SyncRequestID }) =>
    eFoilRequest(app, { operation, params, token, retryCount: RETRIES });
  const sent = await ask('Sync/RequestUploadUpdate', {
    SyncRequestID,
    SyncUpdateID: crypto.randomUUID(),
    SyncUpdateData: base64Of(gzipSync(strToU8(JSON.stringify(tables)))),
    SyncUpdateTypeID,
  });
  if (!sent.ok) return false;
  for (;;) {
    const answer = await ask('Sync/GetSyncRequest');
    const state = answer.ok && (answer.body as { SyncRequestStatusID?: number }).SyncRequestStatusID;
    if (state === State.done || state === State.failed) {
      await ask('Sync/FinishSyncRequest');
      return state === State.done;
    }
    if (state !== State.atWork) return false;
    await wait(BETWEEN_POLLS);
  }
}

const State = { atWork: 1, done: 2, failed: 3 };

/** Sends pictures, one after the other, until one is refused. */
export async function uploadResource(
  app: App,
  token: string,
  resources: readonly Resource[],
): Promise<boolean> {
  for (const { ContentType = 'image/apng', ResourceData, ResourceID } of resources) {
    const params = { ResourceID, ResourceData, ContentType };
    if (!(await eFoilRequest(app, { operation: 'Sync/UploadResource', params, token })).ok) return false;
  }
  return true;
}
