/** Requests of the technicians that wait at the loyalty service. */
import type { App } from '../../app.ts';
import { toWinDateFormat } from '../../base/dates.ts';
import { getRoutine } from '../../data/sync/loyaltyService.ts';
import { allTechnicians, loyaltyUser } from './queries.ts';

export interface PendingRequest {
  CustomerID: number;
  RequestCount: number;
}

/** One row for each customer; nothing when the service does not answer. */
export function getPendingRequestData(app: App): Promise<PendingRequest[] | undefined> {
  const { core, data } = app;
  return core.busy('PendingRequests', async () => {
    const { user, technicians } = await data.transaction(async (tx) => ({
      user: await loyaltyUser(tx),
      technicians: await allTechnicians(tx),
    }));
    if (!user?.Token) return undefined;
    const T = technicians.map(({ ReferenceUserID }) => ReferenceUserID).join(', ');
    const answer = await getRoutine<PendingRequest>(app, {
      token: user.Token,
      routineName: 'General.CustomerPendingRequestGetByTechnician',
      routineParams: {
        ExtraParm: JSON.stringify({ T }),
        RequestDate: toWinDateFormat(core.getDate(), 'yyyy-MM-ddTHH:mm:ss'),
      },
    });
    return answer.ok ? answer.data : undefined;
  });
}

/** Tells how many requests wait, and leads to them. */
export async function RequestNumberNotification(
  app: App,
  requests: readonly PendingRequest[],
): Promise<void> {
  const { core, menu } = app;
  const count = requests.reduce((sum, { RequestCount }) => sum + RequestCount, 0);
  if (count === 0) return;
  if (await core.showConfirmMessage('RequestNumber', [count, requests.length])) {
    await core.addPanel('foil-customerpendingrequest', { menuLevel: menu.menuLevel });
  }
}
