/**
 * Customers with their distances, for a salesman who puts the positions of several of them right. Whether he may is settled
 * before the screen opens, and an approval that he needed for it holds for all of them.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { screen } from '../../core/screens/screen.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { loadMap } from '../../kit/map/map.ts';
import { Approvals } from '../../ui/access-card/Approvals.ts';
import { PlaceChoice, placeOf } from '../../ui/place/PlaceChoice.ts';
import { placeKeys, placeMap } from '../../ui/place/placeView.ts';
import { CustomerScreen } from '../lists/CustomerScreen.ts';
import { customerChips, customerRows } from '../lists/customerRows.ts';
import { type CustomerFilter, orderOptions } from '../lists/findCustomers.ts';
import { type ListedCustomer, listedCustomers } from '../lists/queries.ts';
import { askForCorrection, savePosition } from '../position/PositionPage.ts';
import texts from './texts.ts';

/** The filters that this list offers, by the keys of their taps. */
const FILTERS: readonly (readonly [key: string, filter: CustomerFilter])[] = [
  ['TodayRout', 'InRouteCustomers'],
  ['Unvisited', 'UnvisitedCustomers'],
  ['Visited', 'VisitedCustomers'],
  ['NearbyCustomers', 'NearbyCustomers'],
  ['TodayWork', 'TodayWork'],
  ['AllCustomers', 'AllCustomers'],
];

/** Values of `ChangeCustomerGpsLocation`. Here they mean something else than where single customers are corrected. */
const NOBODY = 1;
/**
 * With this value or the next one, `saveUpdateLocation` marks the correction as used at once; with
 * any other it saves it without that mark.
 */
const USED_AT_ONCE = 3;
const WITH_APPROVAL = 4;

/**
 * Control runs from the list to the map and back: a tap on a customer fills `customerData` and
 * `choice` and opens the page `position`, and saving clears `choice` and closes that page. The
 * view reads the same two fields, so they have to be set before the page opens.
 */
export class CustomerGpsController extends CustomerScreen {
  readonly orders = orderOptions('customerName', 'customerNumber', 'distance');
  override OrderID = 1;
  /** Who allowed the corrections, for as long as the screen is open. */
  readonly accessCard = new Approvals(this.app);

  /** The customer on the map. */
  customerData: ListedCustomer | undefined;
  /** The new position of that customer. */
  choice: PlaceChoice | undefined;

  /**
   * Each refusal comes before the first page is opened. The approval is asked for last, once it is
   * certain that there are customers to correct, so nobody is asked in vain.
   */
  async initPanel() {
    const mode = this.tolka.getSetting('ChangeCustomerGpsLocation', 0);
    if (mode === NOBODY) return this.refuse('NoPrivilegeToAccess');
    const customers = await this.core.busy('LoadingCustomer', () => this.data.transaction(listedCustomers));
    if (customers.length === 0) return this.refuse('noCustomer');
    if (mode === WITH_APPROVAL && !(await askForCorrection(this.accessCard))) return this.refuse();

    this.openPage({ name: 'list' });
    this.loadCustomers(customers);
    // The last known position serves at first. The search for a fresh one is started below without
    // being awaited, so the list can be used meanwhile.
    this.setLocation(this.device.lastPosition);
    this.isLoading = false;
    this.run(() => this.findLocation());
    return undefined;
  }

  async onCustomerLabelTap({ key, element }: KeyTap): Promise<void> {
    // The empty array stands in when no filter has this key, as with `CustomerListOrder`;
    // destructuring `undefined` would throw.
    const [, filter] = FILTERS.find(([name]) => name === key) ?? [];
    if (filter) this.customerListFilter(filter);
    if (key === 'CustomerListOrder') await this.chooseOrder(element);
  }

  // The position of one customer ------------------------------------------------------------------------------------

  async onCustomerListItemTap({ record }: RecordTap<ListedCustomer>): Promise<void> {
    // The map has to be there before anything changes: if it fails to load, the list stays open
    // and the earlier fields are untouched.
    if (!(await loadMap())) return this.core.showMessage('googleMapNotLoaded');
    this.customerData = record;
    this.choice = new PlaceChoice(this, placeOf(record));
    this.openPage({
      name: 'position',
      titlebar: { title: 'editCustomerLocation', subtitle: this.lan(record, 'CustomerDesc') },
      // Leaving is free while nothing has moved, and also once `choice` is cleared. Otherwise the
      // user is asked, and only an answer of exactly `true` lets him go.
      confirmContainer: async () =>
        !this.choice?.isMoved || (await this.core.showConfirmMessage('cancelInvoice')) === true,
    });
  }

  /**
   * The keys on the page lead to these methods. Arrow functions keep `this` bound to the
   * controller, and a key that is not listed here does nothing.
   */
  #keys: Record<string, () => unknown> = {
    reset: () => this.onResetLocationButtonTap(),
    current: () => this.onUpdateLocationButtonTap(),
    save: () => this.saveUpdateLocation(),
  };

  onCustomerMapLabelTap({ key }: KeyTap): unknown {
    return this.#keys[key]?.();
  }

  onResetLocationButtonTap(): void {
    this.choice?.reset();
  }

  async onUpdateLocationButtonTap(): Promise<void> {
    await this.choice?.takeCurrent();
  }

  /** Saves the new position. Without another one there is nothing to save. */
  async saveUpdateLocation(): Promise<void> {
    const { accessCard: approvals, app, choice, customerData: customer } = this;
    // A place that is missing or not new skips the saving, but the page still closes below.
    if (choice?.place && choice.isNew && customer) {
      // The setting is read again for this one customer, as it may differ from the general value
      // that opened the screen. For example, 4 in general and 3 for him still gives a correction
      // that is used at once, while the fallback 0 does not.
      const mode = this.tolka.getCustomerSetting('ChangeCustomerGpsLocation', customer.CustomerID, 0);
      const isUsedAtOnce = mode === USED_AT_ONCE || mode === WITH_APPROVAL;
      const correction = { customer, place: choice.place, approvals, isUsedAtOnce, keepsEarlier: true };
      // When the saving does not succeed, the page stays open with the choice intact, so the user
      // can try again or leave.
      if (!(await savePosition(app, correction))) return;
      // His own location is handed over again after the save, because the customer's end of the
      // distance has changed even if the salesman has not moved.
      this.setLocation(this.currentLocation);
    }
    // Clearing the choice comes before closing: `confirmContainer` then finds nothing moved and
    // has no reason to ask about a position that is already saved.
    this.choice = undefined;
    await this.closePage();
  }
}

function customerGpsView(screen: CustomerGpsController): TemplateResult {
  const { choice, core, customerData } = screen;
  // All three are checked because `saveUpdateLocation` clears `choice` before the page has closed;
  // in between, the list is drawn instead of a map without a place.
  if (choice && customerData && screen.page?.name === 'position') {
    return html`<div class="body">${placeMap(screen, choice, placeOf(customerData))}</div>
      <footer class="foot" ${label({ tap: screen.onCustomerMapLabelTap })}>
        ${placeKeys(screen)}
        <button class="btn main" key="save">${screen.text(texts.save)}</button>
      </footer>`;
  }
  // The filter chips give way while a search is active. Customers for whom `placeOf` finds no
  // place are marked, so that the salesman sees whom he still has to put on the map.
  return html`${core.searchIsActive ? nothing : customerChips(screen, FILTERS, screen.onCustomerLabelTap)}
    ${customerRows(screen, {
      tap: screen.onCustomerListItemTap,
      state: (customer) =>
        placeOf(customer)
          ? nothing
          : html`<span class="state warn">${icon('pin')}${screen.text(texts.unplaced)}</span>`,
    })}`;
}

declare global {
  interface Screens {
    'tolka-customergps': CustomerGpsController;
  }
}

export default screen({
  type: 'customergps',
  controller: CustomerGpsController,
  view: customerGpsView,
  titlebar: { title: texts.title, option2: 'titlebarSearch' },
});
