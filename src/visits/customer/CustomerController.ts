/**
 * Customers and their visits, for the whole app (`this.customer`). One line for each thing it offers; the modules
 * beside this file hold how it is done. What only visits need is loaded when it is first asked.
 */
import type { App } from '../../app.ts';
import { dayNumber } from '../../base/dates.ts';
import type { GeoPoint } from '../../base/geoPoint.ts';
import { type OfferedSurvey, preActivitySurveys } from '../../core/product/surveyGroups.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { Approvals } from '../../ui/access-card/Approvals.ts';
import { updateCustomerLocation } from '../position/customerPosition.ts';
import { rollOver } from './dashboard.ts';
import { keepNewCustomers } from './newCustomers.ts';
import { putOwnLocations } from './ownLocations.ts';
import {
  creditDue,
  getCustomer,
  getCustomerNames,
  getCustomerOutstandingInvoice,
  getTechnicians,
  isRotationDue,
  routeGap,
  type VisitedCustomer,
} from './queries.ts';
import type { PendingRequest } from './visitNotices.ts';

export class CustomerController {
  #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  // Visits ----------------------------------------------------------------------------------------------------------

  /**
   * Opens the visit, and saves with it what was approved for it so far. True once it is open; nothing when it does not
   * open, which the user has been told.
   */
  async visitCustomer(customer: VisitedCustomer, approvals?: Approvals): Promise<true | undefined> {
    const { visitCustomer } = await import('./visitCustomer.ts');
    return this.#app.core.busy('VisitCustomer', () => visitCustomer(this.#app, customer, approvals));
  }

  /**
   * Visits the customer that something on a screen is about, such as a task. True once the visit is open: the screen is too, and may lie below
   * what has to be answered there first.
   */
  async visitFrom(screen: ScreenController, customerId: number): Promise<true | undefined> {
    const { visitCustomerOf } = await import('./visitCustomer.ts');
    return visitCustomerOf(screen, customerId);
  }

  /** Whether he can be visited from somewhere else than the lists of customers. Where not, the user has been told. */
  async canVisit(customerId: number): Promise<boolean> {
    const { findCustomerOf } = await import('./visitCustomer.ts');
    return (await findCustomerOf(this.#app, customerId)) !== undefined;
  }

  async visitByBarcode(scan: string): Promise<void> {
    const { visitByBarcode } = await import('./visitCustomer.ts');
    return visitByBarcode(this.#app, scan);
  }

  /** Closes the open visit. True once it is closed; nothing when it stays open, which the user has been told. */
  async exitCustomer(byBarcode = false): Promise<true | undefined> {
    const { exitCustomer } = await import('./exitCustomer.ts');
    return this.#app.core.busy('LeaveCustomer', () => exitCustomer(this.#app, byBarcode));
  }

  /**
   * Tells after a sign-in whose visit or journey is still open, and ends it if the user wants. Does nothing when it is his
   * own.
   */
  async offerToLeave(): Promise<void> {
    const { offerToLeave } = await import('./colleague.ts');
    return offerToLeave(this.#app);
  }
  /** Whether another user than the one who is signed in has begun the open visit. */
  async isVisitOfColleague(): Promise<boolean> {
    const { getColleague } = await import('./colleague.ts');
    return (await getColleague(this.#app, 'LogVisitID')) !== undefined;
  }

  /** Tells what the customer owes, then what his technicians have collected. */
  async dueAndNearDueDateNotification(customer: Pick<Customer, 'CustomerID'>): Promise<void> {
    const { dueAndNearDueDateNotification } = await import('./visitNotices.ts');
    return dueAndNearDueDateNotification(this.#app, customer);
  }
  async showRedemptionMsg(): Promise<void> {
    const { showRedemptionMsg } = await import('./visitNotices.ts');
    return showRedemptionMsg(this.#app);
  }
  /** Whether coupons wait, and none was redeemed in this visit. */
  async hasForgottenCoupons(): Promise<boolean> {
    const { hasForgottenCoupons } = await import('./visitNotices.ts');
    return hasForgottenCoupons(this.#app);
  }
  async RequestNumberNotification(requests: readonly PendingRequest[]): Promise<void> {
    const { RequestNumberNotification } = await import('./visitNotices.ts');
    return RequestNumberNotification(this.#app, requests);
  }
  /** The technicians' requests that wait, a row for each customer; nothing when the loyalty service is silent. */
  async getPendingRequestData(): Promise<PendingRequest[] | undefined> {
    const { getPendingRequestData } = await import('./visitNotices.ts');
    return getPendingRequestData(this.#app);
  }

  // What is known of a customer -------------------------------------------------------------------------------------

  getCustomer(tx: Transaction, customerId: number): Promise<Customer | undefined> {
    return getCustomer(tx, customerId);
  }
  /** Whether the visited one has to answer questions before anything else is done with him. */
  async isPreActivitySurveyDue(): Promise<boolean> {
    const { core, data } = this.#app;
    const visited = core.getIntSetting('VisitCustomerID', 0);
    const due = await data.transaction((tx) => this.getCustomerPreActivitySurveyGroupData(tx, visited));
    return due.length > 0;
  }
  /** The names of a customer, also of one who is out of use: of him the device knows little more. */
  getCustomerNames(tx: Transaction, customerId: number) {
    return getCustomerNames(tx, customerId);
  }
  /** The invoices that are not paid in full, the oldest debt first. */
  getCustomerOutstandingInvoice(tx: Transaction, customerId: number) {
    return getCustomerOutstandingInvoice(tx, customerId);
  }
  /** What a customer should have paid by now; null when that is nothing. */
  getCustomerCreditDue(tx: Transaction, customerId: number): Promise<number | null> {
    return creditDue(tx, customerId, this.#app.core.getDate());
  }
  getTechnicians(tx: Transaction, customerId: number) {
    return getTechnicians(tx, customerId);
  }
  /** The places on today's route between the next customer and this one; -1 for a customer who is not on it. */
  getCustomerToleranceGap(tx: Transaction, customerId: number): Promise<number> {
    return routeGap(tx, customerId);
  }
  /** Whether goods at one of the customer's locations should have been turned round by now. */
  getMustDoItemRotation(tx: Transaction, customerId: number): Promise<boolean> {
    return isRotationDue(this.#app, tx, customerId);
  }
  /** The questionnaires that must be answered before any activity at the customer. */
  getCustomerPreActivitySurveyGroupData(tx: Transaction, customerId: number): Promise<OfferedSurvey[]> {
    return preActivitySurveys(this.#app, tx, customerId);
  }

  /** Shows what was done at the shelves of shops, and those that were made or changed here: as soon as they are saved, and after each download. */
  putOwnLocations(tx: Transaction): Promise<void> {
    return putOwnLocations(tx);
  }

  /** Keeps, after a download, the customers who were added on this device, whether or not the company knows them yet. */
  keepNewCustomers(tx: Transaction): Promise<void> {
    return keepNewCustomers(tx, dayNumber(this.#app.core.getDate()));
  }
  /** Gives a customer another position, in the transaction of whoever knows that this is allowed. */
  updateCustomerLocation(tx: Transaction, customer: Customer, place: GeoPoint): Promise<void> {
    return updateCustomerLocation(this.#app, tx, customer, place);
  }
  /** Begins the counters of the home screen anew, once on each new day, before `LastAccessDate` moves to it. */
  rollOverDashboard(tx: Transaction): Promise<void> {
    return rollOver(this.#app, tx);
  }
}
