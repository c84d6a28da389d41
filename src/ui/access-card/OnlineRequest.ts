/**
 * A request to the supervisors over the network, from its sending to their decision. It stays with the company while the
 * connection is lost. When nobody waits for it any more it is taken back, or a supervisor would decide about something that has long been
 * settled: also when the network is away just then, and after the app was killed.
 */
import type { App } from '../../app.ts';
import type { Failure, Outcome } from '../../data/outcomes.ts';
import type { Fields, RequestOptions } from '../../data/sync/companyService.ts';

/** In milliseconds, between one question whether it is decided and the next. */
const PAUSE = 10_000;

const isUnreached = (outcome: Outcome): boolean => !outcome.ok && outcome.reason === 'noConnection';

/** Is told of what a supervisor has decided: with his answer code he has approved it. */
type OnDecision = (code: string | undefined) => unknown;

export class OnlineRequest {
  state: 'none' | 'sending' | 'waiting' = 'none';
  /** The company did not answer when it was last asked. */
  isOffline = false;

  #app: App;
  #onDecision: OnDecision;
  #request: OpenRequest | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #isLeft = false;

  constructor(app: App, onDecision: OnDecision) {
    this.#app = app;
    this.#onDecision = onDecision;
  }

  /** Answers why it could not be sent. */
  async send(acKey: string, fields: Fields): Promise<Failure | undefined> {
    if (this.state !== 'none') return undefined;
    this.state = 'sending';
    const outcome = await this.#app.sync.request<{ data?: { ACRequestID: number }[] }>(
      'CreateACCodeRequest',
      { ...fields, acCustomField1: acKey },
      { silent: true },
    );
    const ACRequestID = outcome.ok ? Number(outcome.reply.data?.[0]?.ACRequestID) : 0;
    if (!ACRequestID) {
      this.state = 'none';
      this.isOffline = isUnreached(outcome);
      return outcome.ok ? { ok: false, reason: 'refused', message: 'ServerNotAvailable' } : outcome;
    }
    // Those of an app that was killed.
    this.#app.core.run(() => withdraw(this.#app));
    this.#request = { ACRequestID, acKey };
    noteRequest(this.#app, this.#request);
    this.state = 'waiting';
    this.isOffline = false;
    if (this.#isLeft) this.leave();
    else this.#app.core.run(() => this.#ask());
    return undefined;
  }

  /** Takes it back, unless it was decided in the meantime: then that holds. Answers why it could not. */
  async cancel(): Promise<Failure | undefined> {
    const request = this.#request;
    if (!request) return undefined;
    const outcome = await cancelRequest(this.#app, request);
    if (!outcome.ok) return outcome;
    if (this.#request !== request) return undefined;
    if (outcome.reply.data?.[0]?.ACRequestStatusID === 'A') await this.#ask();
    else this.#end();
    return undefined;
  }

  /** The dialog has closed. */
  leave(): void {
    this.#isLeft = true;
    const request = this.#request;
    if (!request) return;
    this.#end(false);
    this.#app.core.run(() => withdraw(this.#app, [request]));
  }

  #end(isSettled = true): void {
    clearTimeout(this.#timer);
    if (this.#request && isSettled) forgetRequest(this.#app, this.#request);
    this.#request = undefined;
    this.state = 'none';
  }

  async #ask(): Promise<void> {
    const request = this.#request;
    if (!request) return;
    clearTimeout(this.#timer);
    const fields = { acRequestId: request.ACRequestID };
    const outcome = await this.#app.sync.request<{ data?: RequestState[] }>('GetACRequestStatus', fields, {
      timeout: 5000,
      silent: true,
      // After a failure another of the company's addresses may answer.
      followsUp: !this.isOffline,
    });
    if (this.#request !== request) return;
    this.isOffline = isUnreached(outcome);
    const state = outcome.ok ? outcome.reply.data?.[0] : undefined;
    if (state && isRequestSettled(state)) {
      this.#end();
      await this.#onDecision(state.ACRequestStatusID === 'A' ? (state.SupervisorACCode ?? '') : undefined);
      return;
    }
    this.#timer = setTimeout(() => void this.#app.core.run(() => this.#ask()), PAUSE);
  }
}

// Requests that the supervisors can see --------------------------------------------------------------------------------

interface OpenRequest {
  ACRequestID: number;
  /** The request code; with a decision, the answer code. */
  acKey: string;
}

/** How a request stands: "N" it waits, "A" it was approved, "R" and "D" refused, "C" taken back. */
interface RequestState {
  ACRequestStatusID: string;
  SupervisorACCode?: string | null;
}

/** Whether nobody need wait for it any more. */
export const isRequestSettled = ({ ACRequestStatusID }: RequestState): boolean =>
  /^[ACDR]$/.test(ACRequestStatusID);

/** The device setting in which they outlive a killed app. */
const SETTING = 'openACRequests';
/** In milliseconds, until the company is told once more. */
const RETRY = 60_000;

const openRequests = ({ core }: App): readonly OpenRequest[] => core.getObjectSetting(SETTING, []);

const noteRequest = (app: App, request: OpenRequest): void =>
  app.core.setSetting(SETTING, JSON.stringify([...openRequests(app), request]));

function forgetRequest(app: App, { ACRequestID }: OpenRequest): void {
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

const cancelRequest = (app: App, request: OpenRequest, followsUp = false) =>
  updateRequest(app, request, 'C', { timeout: 5000, followsUp });

/** Takes requests back, until the company has heard of it. Nobody waits for that. */
async function withdraw(app: App, requests = openRequests(app)): Promise<void> {
  const left: OpenRequest[] = [];
  for (const request of requests) {
    const outcome = await cancelRequest(app, request, true);
    if (!outcome.ok && outcome.reason === 'noConnection') left.push(request);
    else forgetRequest(app, request);
  }
  if (left.length > 0) setTimeout(() => void app.core.run(() => withdraw(app, left)), RETRY);
}
