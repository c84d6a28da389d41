/** Requests of the technicians that wait at the loyalty service. */
import { sumOf } from '../../base/arrays.ts';
import { planned } from '../../base/planned.ts';
import './messageBoxes.ts';
import type { App } from '../../app.ts';
import { toWinDateFormat } from '../../base/dates.ts';
import { allTechnicians, loyaltyUser } from './queries.ts';

export interface PendingRequest {
  CustomerID: number;
  RequestCount: number;
}

/** One row for each customer; nothing when the service does not answer, or the salesman has no part in the programme. */
export async function getPendingRequestData(
  app: App,
  { silent = false } = {},
): Promise<PendingRequest[] | undefined> {
  const { core, data, sync } = app;
  const { user, technicians } = await data.transaction(async (tx) => ({
    user: await loyaltyUser(tx),
    technicians: await allTechnicians(tx),
  }));
  if (!user?.Token) return undefined;
  const T = technicians.map(({ ReferenceUserID }) => ReferenceUserID).join(', ');
  const ask = () =>
    sync.getRoutine<PendingRequest>({
      token: user.Token,
      routineName: 'General.CustomerPendingRequestGetByTechnician',
      routineParams: {
        ExtraParm: JSON.stringify({ T }),
        RequestDate: toWinDateFormat(core.getDate(), 'yyyy-MM-ddTHH:mm:ss'),
      },
    });
  const answer = await (silent ? ask() : core.busy('PendingRequests', ask));
  return answer.ok ? answer.data : undefined;
}

/** Tells how many requests wait, and leads to them. */
export async function RequestNumberNotification(
  { core, menu }: App,
  requests: readonly PendingRequest[],
): Promise<void> {
  const RequestNumber = sumOf(requests, ({ RequestCount }) => RequestCount);
  if (RequestNumber === 0) return;
  const answer = await core.showNewMessageBox({
    tplMessage: 'RequestNumber',
    LabelData: { RequestNumber, CustomerNumber: requests.length },
    hideOnMaskTap: true,
  });
  if (answer?.key === 'ok')
    await core.addPanel(planned('foil-customerpendingrequest'), { menuLevel: menu.menuLevel });
}
