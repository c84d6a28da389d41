/** Some companies hold an online session for each visit, so that a customer is served by one salesman at a time. */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { getPosition } from '../../data/device/position.ts';
import { post } from '../../data/sync/companyService.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { CustomerCloseSession } from '../../data/tables/visits.ts';

/** Values of `CustomerSessionMode`. */
const NO_SESSION = 1;
const ONLINE_ONLY = [4, 7];
/** Why a session ends: its visit did. */
const LEFT_CUSTOMER = 1;

/** True when the visit may go on: with its session, without one where none is kept, or as the user decides. */
export async function openCustomerSession(app: App, { CustomerID }: Customer): Promise<boolean> {
  const { core, tolka } = app;
  const mode = tolka.getSetting('CustomerSessionMode', NO_SESSION);
  if (mode === NO_SESSION) return true;
  await getPosition(app);

  for (;;) {
    const answer = await requestSession(app, CustomerID, mode);
    if (answer === 'open') return true;
    if (answer === 'diverted') return false;
    if (answer === 'taken') {
      if (!(await core.showConfirmMessage('ActiveSessionMessage'))) return false;
      continue;
    }
    const worksOffline = !ONLINE_ONLY.includes(mode);
    const tryAgain = await core.showConfirmMessage('InvalidConnectionMessage', [], {
      noText: worksOffline ? 'goOnOffline' : 'cancel',
    });
    if (!tryAgain) return tryAgain === false && worksOffline;
  }
}

async function requestSession(
  app: App,
  CustomerID: number,
  CustomerSessionMode: number,
): Promise<'open' | 'taken' | 'diverted' | 'failed'> {
  const { core, sync } = app;
  const connected = await sync.connect({ silent: true });
  if (!connected.ok) return connected.reason === 'diverted' ? 'diverted' : 'failed';

  const { latitude, longitude } = positionOf(app);
  const fields = {
    HHUserID: core.getIntSetting('HHUserID', 0),
    CustomerID,
    SessionID: crypto.randomUUID(),
    SessionStatusID: 'O',
    CustomerSessionMode,
    OpenSessionLongitude: longitude,
    OpenSessionLatitude: latitude,
    CloseSessionLongitude: longitude,
    CloseSessionLatitude: latitude,
  };
  const answer = await post(app, 'OpenCustomerSession', fields, {
    standard: ['OwnerID', 'CompanyID', 'dbVersion'],
  });
  if (!answer.ok) return 'failed';
  return answer.text === 'There is an open session' ? 'taken' : 'open';
}

/** The row that ends the session of a visit, where one is kept. The company gets it with the next upload. */
export function closedSession(app: App, CustomerID: number): CustomerCloseSession[] {
  if (app.tolka.getSetting('CustomerSessionMode', NO_SESSION) === NO_SESSION) return [];
  const { latitude, longitude } = positionOf(app);
  return [
    {
      CloseSessionID: crypto.randomUUID(),
      CustomerID,
      SessionCloseModeID: LEFT_CUSTOMER,
      SessionEndDate: toTolkaString(app.core.getDate()),
      CloseSessionLongitude: longitude,
      CloseSessionLatitude: latitude,
    },
  ];
}

function positionOf({ device: { lastPosition } }: App) {
  const isKnown = lastPosition.latitude !== 999;
  return {
    latitude: isKnown ? lastPosition.latitude : null,
    longitude: isKnown ? lastPosition.longitude : null,
  };
}
