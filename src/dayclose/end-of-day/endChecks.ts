/** What must hold before a day is closed with the company, in the order in which the salesman is told of it. */
import type { App } from '../../app.ts';
import type { Figures } from '../../ui/access-card/approval.ts';
import type { Objection, SlowCheck } from '../../ui/asking/agree.ts';
import { isStockTaken, notUploadedNotes } from './queries.ts';

type DayCheck = SlowCheck<{ app: App }>;

/** What the supervisor sees of the matter: who asks, and how much of it there is. */
const detailsOf = ({ core }: App, counts: Figures): Pick<Objection, 'covers' | 'details'> => ({
  covers: counts,
  details: {
    ACCustomField4: core.getIntSetting('HHUserID', 0),
    ACCustomField9: JSON.stringify(counts),
    CheckOnlineACReasonFirst: 1,
  },
});

/** The values of `ZatcaEODDeliveryNoteClearModeID` that ask for invoices. */
const Notes = { refuse: 2, approve: 3 } as const;

const deliveryNotesInvoiced: DayCheck = async ({ app }) => {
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
};

/** The values of `HHEndOfDayPolicy` with which a day ends with a stocktaking. */
const WITH_STOCKTAKING = [2, 4, 7, 8];

/** One of a day that is closed already says nothing of this one. */
const stockTaken: DayCheck = async ({ app: { core, data, tolka } }) => {
  if (!WITH_STOCKTAKING.includes(tolka.getSetting('HHEndOfDayPolicy', 0))) return undefined;
  const isTaken = await data.transaction((tx) => isStockTaken(tx, core.getSetting('LastEODSync', '')));
  return isTaken ? undefined : { message: 'MustDoStocktaking', approval: 'BRKENDDAYSTOCK' };
};

/** The value of `ZatcaEODValidationModeID` with which a supervisor may allow it. */
const WITH_APPROVAL = 2;

const eInvoicesTaken: DayCheck = async ({ app }) => {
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
};

export const endChecks: readonly DayCheck[] = [deliveryNotesInvoiced, stockTaken, eInvoicesTaken];
