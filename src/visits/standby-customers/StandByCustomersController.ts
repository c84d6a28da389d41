/**
 * Customers of a colleague, whom the salesman may visit in his place. The company lists them, and hands over the one who is
 * visited: he comes with a synchronisation, so this screen needs a network.
 */
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { isKnown, type Position } from '../../data/device/findPosition.ts';
import { endedBy, type Failure } from '../../data/outcomes.ts';
import type { ToOwner } from '../../data/tables/owner.ts';
import { acceptTap, type KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { loadMap } from '../../kit/map/map.ts';
import { Approvals } from '../../ui/access-card/Approvals.ts';
import { placeOf } from '../../ui/place/PlaceChoice.ts';
import { type Area, AreaTree } from '../areas/AreaTree.ts';
import { mayWork, startVisit } from '../customer/visitCustomer.ts';
import {
  askOrder,
  customerSearch,
  findByBarcode,
  measureDistances,
  orderOptions,
  sortCustomers,
} from '../lists/findCustomers.ts';
import { PositionPage } from '../position/PositionPage.ts';
import {
  addSelectedOwnerStandbyCustomer,
  getOwnerStandbyCustomersGeos,
  getSelectedSalesmanCustomers,
  otherSalesmen,
  type StandbyCustomer,
} from './standbyService.ts';
import texts from './texts.ts';

/** What of the colleague's customers is listed. */
export const Filter = { Everyone: 0, InAreas: 1 } as const;

/** A value of `AllowVisitStandbyCustomers`. */
const WITH_APPROVAL = 2;

export class StandByCustomersController extends ScreenController {
  toOwnerStore: readonly ToOwner[] = [];
  SelectedSalesmanData: ToOwner | undefined;
  /** The customers of the chosen colleague; nothing until they have been fetched. */
  customers: readonly StandbyCustomer[] | undefined;
  /** The customers that are listed. */
  readonly customerStore = this.data.createStore<StandbyCustomer>();

  SelectedSalesmanCustomerFilter: (typeof Filter)[keyof typeof Filter] = Filter.Everyone;
  /** The areas in which these customers lie; nothing until they have been fetched. */
  areas: AreaTree | undefined;
  /** Areas were marked, which are forgotten when the screen closes. */
  isChanged = false;
  filterText = '';
  readonly orders = orderOptions(
    'customerName',
    'customerNumber',
    'distance',
    'visitSequence',
    'customerNumber2',
  );
  OrderID = 4;

  currentLocation: Position | undefined;
  /** The customer last chosen. */
  customerData: StandbyCustomer | undefined;
  position: PositionPage | undefined;
  /** When the last visit was asked for: `acceptTap` refuses a second tap that follows at once. */
  lastTapDate: Date | undefined;
  /** Approvals to visit these customers, where that needs one. Saved with the visit. */
  readonly approvals = new Approvals(this.app);

  async initPanel() {
    const { app, approvals, data, tolka } = this;
    const needsApproval = tolka.getSetting('AllowVisitStandbyCustomers', 0) === WITH_APPROVAL;
    if (needsApproval && !(await approvals.ask('VSTSTANDBYCUS'))) return this.refuse();
    this.toOwnerStore = await data.transaction((tx) => otherSalesmen(app, tx));
    this.openPage({ name: 'customers' });
    this.run(() => this.#findLocation());
    return undefined;
  }

  /** Finds where the user is. It takes its time, which nobody has to wait for. */
  async #findLocation(): Promise<void> {
    const found = await this.device.getPosition({ silent: true });
    if (!found?.ok || !isKnown(found.position)) return;
    this.currentLocation = found.position;
    this.applyFilterAreaList();
  }

  // What is shown ---------------------------------------------------------------------------------------------------

  get SelectedAreasData(): readonly Area[] {
    return this.areas?.checked ?? [];
  }

  /** The customer on whom the foot acts. */
  get current(): StandbyCustomer | undefined {
    const { customerData, customerStore } = this;
    return customerData && customerStore.rows.includes(customerData) ? customerData : customerStore.rows[0];
  }

  applyFilterAreaList(): void {
    const { core, currentLocation, customers = [], customerStore, filterText, orders } = this;
    const isEveryone = this.SelectedSalesmanCustomerFilter === Filter.Everyone;
    const areas = new Set(this.SelectedAreasData.map(({ GeoID }) => GeoID));
    measureDistances(customers, currentLocation);
    customerStore.clearFilter(true);
    customerStore.load(customers.filter(({ GeoID }) => isEveryone || areas.has(GeoID)));
    sortCustomers(customerStore, orders[this.OrderID]!.order, core.LangTag);
    if (filterText) customerStore.search(customerSearch[core.LangTag](filterText));
  }

  geTitlebarSearchData(text: string): void {
    this.filterText = text;
    this.applyFilterAreaList();
  }

  changeLanguage(): void {
    this.applyFilterAreaList();
  }

  // Taps ------------------------------------------------------------------------------------------------------------

  #keys: Record<string, (element?: Element) => unknown> = {
    SelectMerch: (element) => this.#chooseSalesman(element),
    TodayRoute: () => this.#turnTo(Filter.Everyone),
    Area: () => this.#turnTo(Filter.InAreas),
    SelectArea: () => this.selectArea(),
    AddArea: () => this.showSelectAreaScreen(),
    GetTodayRouteCustomers: () => this.#fetchCustomers(),
    GetAreaCustomers: () => this.#fetchCustomers(),
    CustomerOrderData: (element) => this.reorderCustomerList(element),
    ListMapOption: () => this.#showMap(),
  };

  async onStandbyCustomersHeaderLabelTap({ key, element }: KeyTap): Promise<void> {
    const area = key.startsWith('Filter_') && this.areas?.find(Number(key.split('_')[1]));
    if (area) {
      this.isChanged = true;
      this.areas?.remove(area);
      return this.applyFilterAreaList();
    }
    const { current } = this;
    if (key in this.#customerKeys && current) {
      return this.onStandbyTodayRouteCustomersListItemTap({ key, record: current });
    }
    await this.#keys[key]?.(element);
  }

  #customerKeys: Record<string, (customer: StandbyCustomer) => unknown> = {
    VisitCustomer: (customer) => acceptTap(this) && this.visitSelectedCustomer(customer),
    gps: (customer) => this.showCustomerLocation(customer),
    about: (customer) => this.showCustomerListItemTapHold({ record: customer }),
    navigate: (customer) => {
      const place = placeOf(customer);
      return place && this.device.navigate(place);
    },
  };

  async onStandbyTodayRouteCustomersListItemTap({ key, record }: RecordTap<StandbyCustomer>): Promise<void> {
    this.customerData = record;
    await this.#customerKeys[key]?.(record);
  }

  async showCustomerListItemTapHold({ record }: Pick<RecordTap<StandbyCustomer>, 'record'>): Promise<void> {
    await this.core.addPanel('tolka-customerinfo', { customer: record });
  }

  /** Lets the user choose a colleague. What was fetched of one says nothing of another. */
  async #chooseSalesman(anchor: Element | undefined): Promise<void> {
    const chosen = await this.tolka.showSearchableMenuList({
      anchor,
      rows: this.toOwnerStore,
      value: this.SelectedSalesmanData?.ToOwnerID,
      valueField: 'ToOwnerID',
      displayField: 'ToOwnerDesc',
      title: this.text(texts.salesman),
    });
    if (!chosen || chosen.ToOwnerID === this.SelectedSalesmanData?.ToOwnerID) return;
    this.SelectedSalesmanData = chosen;
    this.customers = undefined;
    this.areas = undefined;
    this.applyFilterAreaList();
  }

  #turnTo(filter: typeof this.SelectedSalesmanCustomerFilter): void {
    this.SelectedSalesmanCustomerFilter = filter;
    this.applyFilterAreaList();
  }

  async reorderCustomerList(anchor: Element | undefined): Promise<void> {
    const chosen = await askOrder(this, anchor);
    if (!chosen) return;
    this.OrderID = chosen.OrderID;
    this.applyFilterAreaList();
  }

  async #showMap(): Promise<void> {
    if (!(await loadMap())) return this.core.showMessage('googleMapNotLoaded');
    this.openPage({ name: 'map' });
  }

  async showCustomerLocation(customer: StandbyCustomer): Promise<void> {
    if (!(await loadMap())) return this.core.showMessage('googleMapNotLoaded');
    this.position = new PositionPage(this, customer, { isFixed: true });
    this.openPage(this.position);
  }

  // What the company tells ------------------------------------------------------------------------------------------

  #tell(failure: Failure): Promise<void> {
    return this.sync.explain(endedBy(failure), { otherwise: 'standbyRefused' });
  }

  async #fetchCustomers(): Promise<void> {
    const { app, SelectedSalesmanData: salesman } = this;
    if (!salesman) return;
    const outcome = await getSelectedSalesmanCustomers(app, salesman);
    if (!outcome.ok) return this.#tell(outcome);
    // He may have chosen another one while the answer was on its way.
    if (this.SelectedSalesmanData !== salesman) return;
    this.customers = outcome.reply.data;
    this.applyFilterAreaList();
  }

  // Areas -----------------------------------------------------------------------------------------------------------

  async selectArea(): Promise<void> {
    if (await this.RefreshGeoAreas()) this.showSelectAreaScreen();
  }

  /** Fetches the areas anew, without marks. */
  async RefreshGeoAreas(): Promise<boolean> {
    const { app, SelectedSalesmanData: salesman, tolka } = this;
    if (!salesman) return false;
    const outcome = await getOwnerStandbyCustomersGeos(app, salesman);
    if (!outcome.ok) await this.#tell(outcome);
    if (!outcome.ok || this.SelectedSalesmanData !== salesman) return false;
    this.areas = new AreaTree(outcome.reply.data, tolka.getSetting('HHGeoLevels', 1));
    this.applyFilterAreaList();
    return true;
  }

  showSelectAreaScreen(): void {
    this.openPage({ name: 'areas', titlebar: { title: texts.selectArea } });
  }

  onSelectAreaListItemTap({ record }: Pick<RecordTap<Area>, 'record'>): void {
    this.isChanged = true;
    this.areas?.toggle(record);
    this.applyFilterAreaList();
  }

  async onSelectAreaHeaderLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'RefreshGeoAreas') await this.RefreshGeoAreas();
    if (key === 'Confirm') await this.closePage();
  }

  async onBackButtonTap(): Promise<boolean> {
    if (this.containerList.length > 0 || !this.isChanged) return false;
    if (await this.core.showConfirmMessage('cancelOrder')) this.core.removePanel(this);
    return true;
  }

  // The visit -------------------------------------------------------------------------------------------------------

  async readBarcode(scan: string): Promise<void> {
    const customer = findByBarcode(this.app, this.customerStore.rows, scan);
    if (!customer) return this.core.showMessage('CustomerNotFound');
    this.customerData = customer;
    // Nobody is handed over who cannot be visited now.
    if (this.menu.menuLevel === JourneyLevel.Travelling) await this.visitSelectedCustomer(customer, true);
  }

  /** Takes a customer over for a visit: the company adds him to the salesman's own, and the next download brings him. */
  async visitSelectedCustomer(
    { CustomerID }: Pick<StandbyCustomer, 'CustomerID'>,
    isBarcode = false,
  ): Promise<void> {
    const { app, approvals, core, data, SelectedSalesmanData: salesman, sync } = this;
    if (!salesman || !(await mayWork(this))) return;
    const added = await addSelectedOwnerStandbyCustomer(app, salesman, CustomerID);
    if (!added.ok) return this.#tell(added);
    const synced = await sync.fullSync({ IncludeMedia: 0, uploadImage: 0 });
    if (!synced.ok) return sync.explain(synced);
    const customer = await data.transaction((tx) => this.customer.getCustomer(tx, CustomerID));
    if (!customer) return core.showMessage('standbyNotThere');
    await startVisit(this, { ...customer, IsStandby: 1, isBarcode }, approvals);
  }
}
