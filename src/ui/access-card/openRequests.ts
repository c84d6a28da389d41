/**
 * Online requests that the supervisors can see. One that nobody waits for any more is taken back, or he would decide about
 * something that has long been settled: also when the network is away just then, and after the app was killed.
 */
import type { App } from '../../app.ts';
import type { Outcome } from '../../data/outcomes.ts';
import type { RequestOptions } from '../../data/sync/companyService.ts';

export interface OpenRequest {
  ACRequestID: number;
  /** The request code; with a decision, the answer code. */
  acKey: string;
}

/** How a request stands: "N" it waits, "A" it was approved, "R" and "D" refused, "C" taken back. */
export interface RequestState {
  ACRequestStatusID: string;
  SupervisorACCode?: string | null;
}

/** Nobody need wait for it any more. */
export const isSettled = ({ ACRequestStatusID }: RequestState): boolean => /^[ACDR]$/.test(ACRequestStatusID);

const SETTING = 'openACRequests';
const RETRY = 60_000;

const openRequests = ({ core }: App): readonly OpenRequest[] => core.getObjectSetting(SETTING, []);

export const noteRequest = (app: App, request: OpenRequest): void =>
  app.core.setSetting(SETTING, JSON.stringify([...openRequests(app), request]));

export function forgetRequest(app: App, { ACRequestID }: OpenRequest): void {
  const others = openRequests(app).filter((other) => other.ACRequestID !== ACRequestID);
  app.core.setSetting(SETTING, JSON.stringify(others));
}

/** Takes a request back, or decides about it. Answers how it stood when this arrived. */
export function updateRequest(
  app: App,
  { ACRequestID, acKey }: OpenRequest,
  acRequestStatusId: 'A' | 'C' | 'R',
  options: RequestOptions = {},
): Promise<Outcome<{ data?: RequestState[] }>> {
  const hhUserId = app.core.getIntSetting('HHUserID', 0);
  const fields = { hhUserId, acRequestId: ACRequestID, acKey, acRequestStatusId };
  return app.sync.request('UpdateSupervisorACRequest', fields, { silent: true, ...options });
}

export const cancelRequest = (app: App, request: OpenRequest, followsUp = false) =>
  updateRequest(app, request, 'C', { timeout: 5000, followsUp });

/** Goes on until the company has heard of it. Nobody waits for that. */
export async function withdraw(app: App, requests = openRequests(app)): Promise<void> {
  const left: OpenRequest[] = [];
  for (const request of requests) {
    const outcome = await cancelRequest(app, request, true);
    if (!outcome.ok && outcome.reason === 'noConnection') left.push(request);
    else forgetRequest(app, request);
  }
  if (left.length > 0) setTimeout(() => void app.core.run(() => withdraw(app, left)), RETRY);
}
