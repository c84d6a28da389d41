/** Requests of technicians that wait on this device until they are redeemed. They come before going on. */
import type { App } from '../../app.ts';
import { planned } from '../../base/planned.ts';

export const hasPendingRequests = ({ core }: App): boolean =>
  !['', '[]'].includes(core.getSetting('pendingFoilRequest', '').trim());

export async function showPendingRequests({ core }: App): Promise<void> {
  await core.showMessage('havePendingRequest');
  await core.addPanel(planned('foil-redemption'));
}
