/** Some companies hold an online session for each visit, so that a customer is served by one salesman at a time. */
import './messageBoxes.ts';
import type { App } from '../../app.ts';
import { getPosition, isKnown } from '../../data/device/findPosition.ts';
import { postRequest } from '../../data/sync/companyService.ts';
import type { VisitedCustomer } from './CustomerController.ts';

/** Values of `CustomerSessionMode`. */
const NO_SESSION = 1;
const ONLINE_ONLY = [4, 7];

/** True when the visit may go on: with its session, without one where none is kept, or as the user decides. */
export async function openCustomerSession(app: App, { CustomerID }: VisitedCustomer): Promise<boolean> {
  const { core, tolka } = app;
  const mode = tolka.getSetting('CustomerSessionMode', NO_SESSION);
  if (mode === NO_SESSION) return true;
  // The company wants to know where the session opens.
  await getPosition(app);

  for (;;) {
    const answer = await requestSession(app, CustomerID, mode);
    if (answer === 'open') return true;
    if (answer === 'diverted') return false;
    const asked = await core.showNewMessageBox({
      tplMessage: answer === 'taken' ? 'ActiveSessionMessage' : 'InvalidConnectionMessage',
      LabelData: { CanWorkOffline: ONLINE_ONLY.includes(mode) ? 0 : 1 },
    });
    if (asked?.key === 'button2') return true;
    if (asked?.key !== 'button1') return false;
  }
}

async function requestSession(
  app: App,
  CustomerID: number,
  CustomerSessionMode: number,
): Promise<'open' | 'taken' | 'diverted' | 'failed'> {
  const { core, device, sync } = app;
  const connected = await sync.connect({ silent: true });
  if (!connected.ok) return connected.reason === 'diverted' ? 'diverted' : 'failed';
  await app.sales.sendWaitingClosings();

  const { lastPosition } = device;
  const { longitude, latitude } = isKnown(lastPosition) ? lastPosition : { longitude: null, latitude: null };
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
  const answer = await postRequest(app, 'OpenCustomerSession', fields, {
    standard: ['OwnerID', 'CompanyID', 'dbVersion'],
  });
  if (!answer.ok) return 'failed';
  return answer.text === 'There is an open session' ? 'taken' : 'open';
}
