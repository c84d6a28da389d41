/** The way to the company service: where it is, and whether it can be reached. */
import type { App } from '../../app.ts';
import { type Attempt, attempt, type Outcome } from '../outcomes.ts';
import { noConnection, parseReply, postRequest, refused } from './companyService.ts';
import { failedBy } from './failures.ts';
import { keepOwner, ownerOfData } from './upload/deviceRows.ts';

const CONNECT_TIMEOUT = 10_000;
const ADDRESSES = ['url1', 'url2', 'url3'];

export interface ConnectReply {
  ownerId: number;
  companyId: number;
  branchId: number;
  serverDate?: string | null;
}

/**
 * Every online feature connects right before its own request. That proves that the service is reachable, moves on to
 * another of its addresses when it is not, tells which salesman the device belongs to and sets the clock.
 */
export async function connect(app: App): Promise<Outcome<ConnectReply>> {
  const reply = await firstReply(app);
  if (!reply) return noConnection('InvalidConnection');
  if (!reply.success) return refused(reply);
  if (!Number(reply.ownerId)) {
    const params = [app.device.getDeviceId()];
    return { ok: false, reason: 'notAssigned', message: 'OwnerNotAssigned', params, reply };
  }

  if (reply.serverDate) await app.core.clock.followServer(reply.serverDate);
  const owner = await setOwner(app, reply.ownerId);
  if (!owner.ok) return noConnection(failedBy(app, 'connect', owner.message).message);
  app.core.setSetting('companyId', reply.companyId);
  app.core.setSetting('branchId', reply.branchId);

  if (isHome(app) && hasPendingRequests(app)) {
    // Not awaited: the mask of the caller's work must fall before the user can answer.
    app.core.run(async () => {
      await showPendingRequests(app);
      app.core.removePanelModal();
    });
    return { ok: false, reason: 'diverted', message: 'havePendingRequest', reply };
  }
  return { ok: true, reply };
}

/** Asks the address in use, then the configured ones in their order. Who answers stays in use. */
async function firstReply(app: App) {
  const { core, device, sync } = app;
  sync.url ||= core.getSetting('url1', '');
  if (!sync.url) return undefined;
  for (const next of [...ADDRESSES, undefined]) {
    const fields = { deviceId: device.getDeviceId() };
    const answer = await postRequest(app, 'Connect', fields, {
      timeout: CONNECT_TIMEOUT,
      standard: ['hhVersion', 'dbVersion'],
    });
    const reply = answer.ok ? parseReply<ConnectReply>(answer.text) : undefined;
    if (reply) return reply;
    const url = next && core.getSetting(next, '');
    if (!url || sync.isStopped) break;
    sync.url = url;
  }
  return undefined;
}

/** A device that goes to another salesman leaves the work that is on it with the one before him. */
const setOwner = ({ core, data }: App, ownerId: number): Promise<Attempt> =>
  attempt(async () => {
    if (core.getIntSetting('ownerId') === Number(ownerId)) return;
    await data.transaction(async (tx) => {
      const before = tx.getSetting('ownerId');
      if (before) await keepOwner(tx, await ownerOfData(tx));
      tx.setSetting('ownerId', ownerId);
    });
  });

const isHome = ({ core }: App): boolean => core.activePanel?.panelCode.startsWith('tolka-home') ?? false;

/** Whether requests of technicians wait on this device until they are redeemed. They come before going on. */
export const hasPendingRequests = ({ core }: App): boolean =>
  !['', '[]'].includes(core.getSetting(PAYOUTS, '').trim());
/** `core/product/notedPayouts.ts` tells what is in it. */
const PAYOUTS = 'pendingFoilRequest';

export async function showPendingRequests({ core }: App): Promise<void> {
  await core.showMessage('havePendingRequest');
  await core.addPanel('foil-redemption');
}
