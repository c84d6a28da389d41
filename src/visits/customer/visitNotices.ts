/**
 * What the salesman should know as a visit opens: what the customer owes, what his technicians have collected, and whose
 * requests wait at the loyalty service.
 */
import './texts.ts';
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { diffDays, toTolkaDate, toTolkaString, toWinDateFormat } from '../../base/dates.ts';
import type { NewMessageBoxController } from '../../core/messages/core-newmessagebox.ts';
import { question, templates } from '../../core/messages/question.ts';
import { loyaltyUser } from '../../core/product/notedPayouts.ts';
import type { Customer, OutstandingInvoice } from '../../data/tables/customers.ts';
import type { CustomerUser } from '../../data/tables/loyalty.ts';
import {
  allTechnicians,
  getCustomerOutstandingInvoice,
  getTechnicians,
  hasRedeemed,
  type VisitedCustomer,
} from './queries.ts';

// The keys are the names that showNewMessageBox is given as tplMessage below, and each LabelData
// must have the fields read here. The functions below compare the answer with 'button2' and 'ok',
// so those button keys have to change in both places.
templates({
  RedemptionProcess: (box: NewMessageBoxController<{ Technicians: number; Coupons: number }>) =>
    question(box, ['button1', 'button2'], [box.LabelData.Technicians, box.LabelData.Coupons]),
  RequestNumber: (box: NewMessageBoxController<{ RequestNumber: number; CustomerNumber: number }>) =>
    question(box, ['cancel', 'ok'], [box.LabelData.RequestNumber, box.LabelData.CustomerNumber]),
});

/**
 * The notices come one after another, since each step is awaited: debts, coupons, then requests. A
 * notice that stays open holds back the ones after it.
 */
export async function showVisitNotices(app: App, customer: VisitedCustomer): Promise<void> {
  const isWanted =
    app.tolka.getCustomerSetting('DueAndNearDueDateNotification', customer.CustomerID, 1) === 1;
  // Both branches end in the coupon notice, because dueAndNearDueDateNotification calls
  // showRedemptionMsg itself. Calling it once more after this line would ask the salesman twice.
  if (isWanted) await dueAndNearDueDateNotification(app, customer);
  else await showRedemptionMsg(app);
  const requests = await getPendingRequestData(app, { silent: true });
  // Undefined means there was no answer or no loyalty user. An empty list does pass, but its sum
  // is 0 and so shows nothing.
  if (requests) await RequestNumberNotification(app, requests);
}

// Debts ---------------------------------------------------------------------------------------------------------------

export async function dueAndNearDueDateNotification(
  app: App,
  { CustomerID }: Pick<Customer, 'CustomerID'>,
): Promise<void> {
  const { core, data, tolka, utils } = app;
  const { currency, invoices } = await data.transaction(async (tx) => ({
    currency: await tolka.getBaseCurrencyData(tx),
    invoices: await getCustomerOutstandingInvoice(tx, CustomerID),
  }));
  const { due, nearDue, nearDueDays } = duesOf(invoices, core.getDate());
  const total = (of: OutstandingInvoice[]) =>
    utils.moneyText(sumOf(of, ({ RemainingVal }) => utils.toMoney(RemainingVal)));

  // Without due or nearly due invoices there is no message, yet the coupons below still get their
  // turn.
  const message = noticeOf(due.length, nearDue.length);
  if (message) {
    // The three messages share this one list of values, so their texts depend on the order: near
    // due first, then due, the currency last.
    await core.showMessage(message, [
      nearDue.length,
      nearDueDays,
      total(nearDue),
      due.length,
      total(due),
      currency?.CurrencySymbol ?? '',
    ]);
  }
  await showRedemptionMsg(app);
}

function noticeOf(due: number, nearDue: number): string | undefined {
  if (due > 0 && nearDue > 0) return 'OutstandingInvoicesNotification';
  if (due > 0) return 'OverDueOutstandingInvoicesNotification';
  return nearDue > 0 ? 'NearDueOutstandingInvoicesNotification' : undefined;
}

/** Which invoices are due, which soon will be, and how far the latest of the near dates lies away. */
function duesOf(invoices: readonly OutstandingInvoice[], now: Date) {
  // Dates are compared as texts here, so the invoice columns must have the very form that
  // toTolkaString writes.
  const moment = toTolkaString(now);
  const due = invoices.filter(({ InvoiceDueDate }) => InvoiceDueDate <= moment);
  // A near date equal to the due date gives no early warning. With a near date on the 7th and a
  // due date on the 10th, an invoice is near due on the 8th and moves to the due ones once the
  // 10th is reached, never counting in both.
  const nearDue = invoices.filter(
    ({ InvoiceDueDate, InvoiceNearDueDate: near }) =>
      InvoiceDueDate > moment && near !== null && near < InvoiceDueDate && near <= moment,
  );
  // Missing dates become '', which sorts before any other text, so the last entry is the latest
  // date. Without invoices there is no last entry, and the days below come out as 0.
  const latest = invoices
    .map(({ InvoiceNearDueDate }) => InvoiceNearDueDate ?? '')
    .sort()
    .at(-1);
  const date = toTolkaDate(latest);
  return { due, nearDue, nearDueDays: date ? Math.abs(diffDays(now, date)) : 0 };
}

// Coupons -------------------------------------------------------------------------------------------------------------

/** Tells of coupons that the customer's technicians have handed in, and leads to them. */
export async function showRedemptionMsg({ core, data }: App): Promise<void> {
  const customerId = core.getIntSetting('VisitCustomerID', 0);
  const technicians = await data.transaction((tx) => getTechnicians(tx, customerId));
  const Coupons = couponsOf(technicians);
  if (Coupons === 0) return;
  const answer = await core.showNewMessageBox({
    tplMessage: 'RedemptionProcess',
    LabelData: { Technicians: technicians.length, Coupons },
  });
  // Any other button, or no answer at all, leaves the salesman where he is.
  if (answer?.key === 'button2') await core.addPanel('sales-coupontechnician');
}

/**
 * True when the technicians have coupons but hasRedeemed finds nothing for the current visit.
 * Without coupons the second query is not run.
 */
export function hasForgottenCoupons({ core, data }: App): Promise<boolean> {
  return data.transaction(async (tx) => {
    const technicians = await getTechnicians(tx, core.getIntSetting('VisitCustomerID', 0));
    return couponsOf(technicians) > 0 && !(await hasRedeemed(tx, core.getIntSetting('LogVisitID', 0)));
  });
}

/**
 * A technician without a number counts as 0, so null and 1 make 1.
 */
const couponsOf = (technicians: readonly CustomerUser[]): number =>
  sumOf(technicians, ({ NoOfRedeemedCoupons }) => NoOfRedeemedCoupons ?? 0);

// Requests of the technicians -----------------------------------------------------------------------------------------

export interface PendingRequest {
  ReferenceCustomerID: number;
  RequestCount: number;
}

/**
 * The requests that wait, a row for each customer, in a visit of its customer alone; nothing when the service does not answer, or the salesman has
 * no part in the programme.
 */
export async function getPendingRequestData(
  app: App,
  { silent = false } = {},
): Promise<PendingRequest[] | undefined> {
  const { core, data, sync } = app;
  // 0 stands for no open visit; the technicians of all customers are then asked about.
  const visited = core.getIntSetting('VisitCustomerID', 0);
  const { user, technicians } = await data.transaction(async (tx) => ({
    user: await loyaltyUser(tx),
    technicians: await (visited ? getTechnicians(tx, visited) : allTechnicians(tx)),
  }));
  // Ends before anything is sent, as the request needs this user's token.
  if (!user) return undefined;
  // The service does not know all of them.
  const T = technicians.flatMap(({ ReferenceUserID }) => ReferenceUserID || []).join(', ');
  // With no technician to ask about, the answer is known without the service: an empty list, which
  // callers can tell from the undefined of a failed request.
  if (!T) return [];
  // Kept as a function so that core.busy can start the request itself; a silent call starts it
  // directly.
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
  // Rows are one per customer, so their number is the number of customers: rows with 2 and 3
  // requests give 5 requests from 2 customers.
  const RequestNumber = sumOf(requests, ({ RequestCount }) => RequestCount);
  if (RequestNumber === 0) return;
  const answer = await core.showNewMessageBox({
    tplMessage: 'RequestNumber',
    LabelData: { RequestNumber, CustomerNumber: requests.length },
    hideOnMaskTap: true,
  });
  if (answer?.key === 'ok') await core.addPanel('foil-customerpendingrequest', { menuLevel: menu.menuLevel });
}
