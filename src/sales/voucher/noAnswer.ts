/** Tells the user why the company has not answered. Who is asked to sign in again knows already. */
import type { App } from '../../app.ts';
import type { Failure } from '../../data/sync/outcomes.ts';

export async function tellNoAnswer({ core }: App, { message, params, reason }: Failure): Promise<void> {
  if (reason === 'notAssigned') await core.showMessage(message, params);
  else if (reason !== 'diverted') await core.showMessage('ServerNotAvailable');
}
