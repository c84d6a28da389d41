/**
 * The day is closed with the company: the checks that it wants, the step in the log with whoever has allowed what is missing,
 * and then everything goes out and comes anew.
 */
import './texts.ts';
import type { App } from '../../app.ts';
import { toDateTolkaString } from '../../base/dates.ts';
import { Scope } from '../../data/tables/sync.ts';
import { Approvals, type Figures, type Held } from '../../ui/access-card/Approvals.ts';
import { agree, type Objection } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { tellEnd } from '../../ui/synchronization/scheduledSync.ts';
import { isStockTaken, notUploadedNotes } from './queries.ts';

/** What must hold before a day is closed, in the order in which the salesman is told of it. */
const endOfDayChecks = [deliveryNotesInvoiced, stockTaken, eInvoicesTaken];

/** Approvals that were given and saved when the company could not be reached. They hold for his day, until it is closed or over. */
const allowed = new WeakMap<App, { day: string; held: Held }>();

export async function endDay(app: App): Promise<void> {
  const { action, core, data, device, sync, tolka } = app;
  const day = `${core.getSetting('ownerId')} ${toDateTolkaString(core.getDate())}`;
  const before = allowed.get(app);
  const approvals = new Approvals(app, before?.day === day ? before.held : []);
  if (!(await agree(endOfDayChecks, { app }, new UserAsker(app, approvals)))) return;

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
  // Whoever reads that the day is closed may close the app as well.
  core.setSetting('geideaNearpayStartReconciliation', DAY_ENDED);
  core.run(() => device.geideaPaymentGatewayReconciliation(DAY_ENDED));
  core.run(() => device.geideaNearpayPaymentGatewayReconciliation(DAY_ENDED));
  await tellEnd(app, ended.refused, scope, { because: 'dayIsClosed' });
}

/** The value of `ReconciliationMethod` with which card terminals sum up their payments now. */
const DAY_ENDED = 3;

/** The values of `HHEndOfDayPolicy` with which pictures wait for another synchronisation. */
const WITHOUT_PICTURES = [3, 4, 5, 6, 7, 8];

const takesPictures = ({ tolka }: App): boolean =>
  !WITHOUT_PICTURES.includes(tolka.getSetting('HHEndOfDayPolicy', 0));

// The checks ----------------------------------------------------------------------------------------------------------

/** What a supervisor sees of such a matter: who asks, and how much of it there is. */
const detailsOf = ({ core }: App, counts: Figures): Pick<Objection, 'covers' | 'details'> => ({
  covers: counts,
  details: {
    ACCustomField4: core.getIntSetting('HHUserID', 0),
    ACCustomField9: JSON.stringify(counts),
  },
});

/** The values of `ZatcaEODDeliveryNoteClearModeID` that ask for invoices. */
const Notes = { refuse: 2, approve: 3 } as const;

async function deliveryNotesInvoiced({ app }: { app: App }): Promise<Objection | undefined> {
  const { core, data, sync, tolka } = app;
  const mode = tolka.zatcaSetting?.ZatcaEODDeliveryNoteClearModeID;
  if (mode !== Notes.refuse && mode !== Notes.approve) return undefined;
  const own = await data.transaction(notUploadedNotes);
  const known = await sync.request<{ data?: object[]; data1?: object[] }>(
    'GetDeliveryNotes',
    { CustomerID: core.getIntSetting('VisitCustomerID', 0) },
    { standard: ['dbVersion', 'CompanyID', 'OwnerID'] },
  );
  if (!known.ok) {
    const { message, params = [], reason } = known;
    return { message: reason === 'noConnection' ? 'InvalidConnection' : message, params };
  }
  const counts = {
    invoiceDNCount: own.invoiceDNCount + (known.reply.data?.length ?? 0),
    returnDNCount: own.returnDNCount + (known.reply.data1?.length ?? 0),
  };
  if (counts.invoiceDNCount + counts.returnDNCount === 0) return undefined;
  if (mode === Notes.refuse) return { message: 'EODNotAllowedDN' };
  return { message: 'EODNotAllowedDNACMessage', approval: 'EODWITHDNVOU', ...detailsOf(app, counts) };
}

/** The values of `HHEndOfDayPolicy` with which a day ends with a stocktaking. */
const WITH_STOCKTAKING = [2, 4, 7, 8];

/** The stock is taken for each day: one of a day that is closed already says nothing of this one. */
async function stockTaken({ app: { core, data, tolka } }: { app: App }): Promise<Objection | undefined> {
  if (!WITH_STOCKTAKING.includes(tolka.getSetting('HHEndOfDayPolicy', 0))) return undefined;
  const isTaken = await data.transaction((tx) => isStockTaken(tx, core.getSetting('LastEODSync', '')));
  return isTaken ? undefined : { message: 'MustDoStocktaking', approval: 'BRKENDDAYSTOCK' };
}

/** The value of `ZatcaEODValidationModeID` with which a supervisor may allow it. */
const WITH_APPROVAL = 2;

async function eInvoicesTaken({ app }: { app: App }): Promise<Objection | undefined> {
  const { core, data, sales, tolka } = app;
  const mode = tolka.zatcaSetting?.ZatcaEODValidationModeID ?? 0;
  if (mode === 0 || !tolka.isEInvoicing()) return undefined;
  const customerId = core.getIntSetting('VisitCustomerID', 0);
  const read = () => data.transaction((tx) => sales.getPendingZatcaRejectedVouchers(tx, customerId));
  const before = await read();
  if (before.length === 0) return undefined;
  // The company may have cancelled them meanwhile.
  await sales.checkVoucherStatus(before);
  const rejected = await read();
  if (rejected.length === 0) return undefined;
  const message = 'EODWithRejectedZATCAVouchers';
  if (mode !== WITH_APPROVAL) return { message };
  const invoices = rejected.filter(({ VoucherType }) => VoucherType === 'Invoice').length;
  const counts = {
    PendingRejectedInvoicesCount: invoices,
    PendingRejectedReturnsCount: rejected.length - invoices,
  };
  return { message, approval: 'EODWTHREJVOU', ...detailsOf(app, counts) };
}
