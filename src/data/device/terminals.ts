/**
 * Payment terminals add up what was paid at them: after a payment, when a journey ends or when the day is closed, as the
 * company wants it. No terminal is joined to the app yet, so one that should do so now tells that it cannot.
 */
import type { App } from '../../app.ts';

/** 1 after a payment, 2 at the end of a journey, 3 at the end of the day. */
export type ReconciliationMethod = 1 | 2 | 3;

export async function reconcileGeidea(app: App, method: ReconciliationMethod): Promise<void> {
  const isDue = app.core.getIntSetting('geideaStartReconciliation', 0) !== 0;
  if (isDue && isWanted(app.tolka.geideaSetting, method)) await app.core.showMessage('geideaNotSupported');
}

export async function reconcileNearpay(app: App, method: ReconciliationMethod): Promise<void> {
  const { core, tolka } = app;
  const isDue = core.getIntSetting('geideaNearpayStartReconciliation', 0) !== 0;
  const isSignedIn = core.getSetting('nearpaySessionID') !== undefined;
  if (isDue && isSignedIn && isWanted(tolka.geideaNearpaySetting, method)) {
    await core.showMessage('GeideaNearpayNotSupported');
  }
}

const isWanted = (setting: Record<string, unknown> | undefined, method: ReconciliationMethod): boolean =>
  Number(setting?.ReconciliationMethod) === method;
