/**
 * The day is closed with the company: the checks that it wants, the step in the log with whoever has allowed what is missing,
 * and then everything goes out and comes anew.
 */
import './texts.ts';
import type { App } from '../../app.ts';
import { toDateTolkaString } from '../../base/dates.ts';
import { Scope } from '../../data/tables/sync.ts';
import { Approvals, type Held } from '../../ui/access-card/Approvals.ts';
import { agree } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { tellEnd } from '../../ui/synchronization/tellEnd.ts';
import { endChecks } from './endChecks.ts';

/** What has been allowed and saved already. It holds until the day is closed, or over. */
const allowed = new WeakMap<App, { day: string; held: Held }>();

export async function endDay(app: App): Promise<void> {
  const { action, core, data, device, sync, tolka } = app;
  const day = toDateTolkaString(core.getDate());
  const before = allowed.get(app);
  const approvals = new Approvals(app, before?.day === day ? before.held : []);
  if (!(await agree(endChecks, { app }, new UserAsker(app, approvals)))) return;

  await data.transaction(async (tx) => {
    await action.onEODSync(tx, 'EODSync');
    await approvals.save(tx);
    // Even when the company cannot be reached now, the salesman goes on tomorrow.
    tx.setSetting('DateIsChanged', 0);
  });
  allowed.set(app, { day, held: approvals.saved });
  tolka.MustEndJourney = 0;

  const scope = takesPictures(app) ? Scope.SyncWithMedia : Scope.Sync;
  const ended = await sync.runScope(scope, { isEODSynch: true });
  if (!ended.ok) return sync.explain(ended, { name: 'EODSync' });
  allowed.delete(app);
  core.run(() => sync.UpdateHHUserLogSyncVerification());
  await tellEnd(app, ended.refused, scope, { because: 'dayIsClosed' });
  await device.geideaPaymentGatewayReconciliation(3);
  core.setSetting('geideaNearpayStartReconciliation', 3);
  await device.geideaNearpayPaymentGatewayReconciliation(3);
}

/** With these values of `HHEndOfDayPolicy` pictures wait for another synchronisation. */
const WITHOUT_PICTURES = [3, 4, 5, 6, 7, 8];

const takesPictures = ({ tolka }: App): boolean =>
  !WITHOUT_PICTURES.includes(tolka.getSetting('HHEndOfDayPolicy', 0));
