/**
 * What the salesman should know as a visit opens: what the customer owes, what his technicians have collected, and whose
 * requests wait.
 */
import { sumOf } from '../../base/arrays.ts';
import './messageBoxes.ts';
import type { App } from '../../app.ts';
import { diffDays, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { CustomerUser } from '../../data/tables/loyalty.ts';
import type { VisitedCustomer } from './CustomerController.ts';
import { getPendingRequestData, RequestNumberNotification } from './pendingRequests.ts';
import {
  getCustomerOutstandingInvoice,
  getTechnicians,
  hasRedeemed,
  type OutstandingInvoice,
} from './queries.ts';

/**
 * The notices are awaited one after another, so a later one starts only when the one before has
 * been dealt with. Either branch ends in showRedemptionMsg, because dueAndNearDueDateNotification
 * calls it itself; calling it again after the if would show the coupons twice.
 */
export async function showVisitNotices(app: App, customer: VisitedCustomer): Promise<void> {
  const isWanted =
    app.tolka.getCustomerSetting('DueAndNearDueDateNotification', customer.CustomerID, 1) === 1;
  if (isWanted) await dueAndNearDueDateNotification(app, customer);
  else await showRedemptionMsg(app);
  // Silent leaves out the busy indicator. Without a token or a successful answer the result is
  // undefined, and the visit opens with no word about requests.
  const requests = await getPendingRequestData(app, { silent: true });
  if (requests) await RequestNumberNotification(app, requests);
}

export async function dueAndNearDueDateNotification(
  app: App,
  { CustomerID }: Pick<Customer, 'CustomerID'>,
): Promise<void> {
  const { core, data, tolka, utils } = app;
  // Currency and invoices are read in one transaction, which is over before any message waits for
  // the user.
  const { currency, invoices } = await data.transaction(async (tx) => ({
    currency: await tolka.getBaseCurrencyData(tx),
    invoices: await getCustomerOutstandingInvoice(tx, CustomerID),
  }));
  const { due, nearDue, nearDueDays } = duesOf(invoices, core.getDate());
  const total = (of: OutstandingInvoice[]) =>
    utils.moneyText(sumOf(of, ({ RemainingVal }) => utils.toMoney(RemainingVal)));

  const message = noticeOf(due.length, nearDue.length);
  if (message) {
    // Whichever message was picked gets the same six values in this order, even where one group is
    // empty and its count is 0.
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
  // Dates are compared as text, which follows time only while both sides are written year first
  // with equally many digits. An invoice that falls due at this very moment already counts as due.
  const moment = toTolkaString(now);
  const due = invoices.filter(({ InvoiceDueDate }) => InvoiceDueDate <= moment);
  // Near due means that the near date has come and the due date has not. With a near date of 5
  // March and a due date of 15 March, an invoice counts here on 10 March and moves to the due ones
  // on the 15th. One without a near date skips this stage.
  const nearDue = invoices.filter(
    ({ InvoiceDueDate, InvoiceNearDueDate: near }) =>
      InvoiceDueDate > moment && near !== null && near < InvoiceDueDate && near <= moment,
  );
  const latest = invoices
    .map(({ InvoiceNearDueDate }) => InvoiceNearDueDate ?? '')
    .sort()
    .at(-1);
  const date = toTolkaDate(latest);
  // The sign is dropped, so a date three days back and one three days ahead both give 3; without
  // any date it is 0.
  return { due, nearDue, nearDueDays: date ? Math.abs(diffDays(now, date)) : 0 };
}

/** Coupons that the customer's technicians have handed in, and the way to them. */
export async function showRedemptionMsg({ core, data }: App): Promise<void> {
  // The customer comes from the setting, not from the caller, so VisitCustomerID must already hold
  // the visited customer when this runs.
  const customerId = core.getIntSetting('VisitCustomerID', 0);
  const technicians = await data.transaction((tx) => getTechnicians(tx, customerId));
  const Coupons = couponsOf(technicians);
  if (Coupons === 0) return;
  const answer = await core.showNewMessageBox({
    tplMessage: 'RedemptionProcess',
    LabelData: { Technicians: technicians.length, Coupons },
  });
  if (answer?.key === 'button2') await core.addPanel('sales-coupontechnician');
}

/**
 * Asks whether coupons are there but this visit has no redemption with status 'A'. The redemption
 * is looked up only when the coupon sum is above zero, and in the same transaction.
 */
export function hasForgottenCoupons({ core, data }: App): Promise<boolean> {
  return data.transaction(async (tx) => {
    const technicians = await getTechnicians(tx, core.getIntSetting('VisitCustomerID', 0));
    return couponsOf(technicians) > 0 && !(await hasRedeemed(tx, core.getIntSetting('LogVisitID', 0)));
  });
}

/**
 * A missing number counts as nothing: 2, null and 5 make 7.
 */
const couponsOf = (technicians: readonly CustomerUser[]): number =>
  sumOf(technicians, ({ NoOfRedeemedCoupons }) => NoOfRedeemedCoupons ?? 0);
