/**
 * How many salesmen wait for the answer of who is signed in. The company tells it when it is asked, and the list of their requests, which
 * follows the company by itself, notes it here as well.
 */
import type { App } from '../../app.ts';
import type { Outcome } from '../../data/outcomes.ts';
import { asRows } from '../../data/sync/asRows.ts';
import type { RequestOptions } from '../../data/sync/companyService.ts';
import { int, text } from '../../data/tables/table.ts';
import { type Kept, keepFigures, keptFigures } from './keptFigures.ts';

const PENDING = 'TolkaAcPendingRequest';

interface PendingRequests {
  /** Those that want something allowed. */
  acCounter: number;
  /** Those whose loads are to be approved. */
  alCounter: number;
}

export const pendingRequests = (app: App): Promise<Kept<PendingRequests> | undefined> =>
  keptFigures(app, PENDING);

const counts = { columns: { AccessCardRequestCount: int, AutoLoadRequestCount: int } };
const requests = { columns: { ACRequestStatusID: text } };

export async function askPendingRequests(app: App, options?: RequestOptions): Promise<Outcome<object>> {
  if (app.core.hhType !== 'KySupervisor') {
    const asked = await app.sync.request<{ data?: unknown }>('GetAvailableRequestedACs', {}, options);
    if (asked.ok) await keepApprovals(app, asRows(requests, asked.reply.data, ['ACRequestStatusID']));
    return asked;
  }
  const fields = { DashboardType: 1 };
  const asked = await app.sync.request<{ data?: unknown }>('GetSupervisorDashboadData', fields, options);
  if (asked.ok) {
    const [told] = asRows(counts, asked.reply.data, []);
    await keepFigures(app, PENDING, {
      acCounter: told?.AccessCardRequestCount ?? 0,
      alCounter: told?.AutoLoadRequestCount ?? 0,
    } satisfies PendingRequests);
  }
  return asked;
}

/** Of all requests those wait that are new. */
export async function keepApprovals(app: App, all: readonly { ACRequestStatusID: string }[]): Promise<void> {
  const acCounter = all.filter(({ ACRequestStatusID }) => ACRequestStatusID === 'N').length;
  const alCounter = (await pendingRequests(app))?.alCounter ?? 0;
  await keepFigures(app, PENDING, { acCounter, alCounter } satisfies PendingRequests);
}

/** Of the list of loads, which she has just read. */
export async function keepLoads(app: App, alCounter: number): Promise<void> {
  const acCounter = (await pendingRequests(app))?.acCounter ?? 0;
  await keepFigures(app, PENDING, { acCounter, alCounter } satisfies PendingRequests);
}
