/**
 * The route list: whom the salesman may visit, who is next, and the start of a visit. The same screen serves as a
 * picker of customers, and to look at the route outside a journey.
 */
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import type { Titlebar } from '../../core/screens/screen.ts';
import type { SearchHit } from '../../core/screens/TitlebarState.ts';
import { isKnown } from '../../data/device/findPosition.ts';
import { acceptTap, type KeyTap, type LabelChange } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { loadMap } from '../../kit/map/map.ts';
import { placeOf } from '../../ui/place/PlaceChoice.ts';
import { mayWork, startVisit } from '../customer/visitCustomer.ts';
import type { EndJourneyConfig } from '../end-journey/EndJourneyController.ts';
import { CustomerScreen } from '../lists/CustomerScreen.ts';
import {
  type CustomerFilter,
  customerHits,
  findByBarcode,
  hasDelivery,
  isCustomerFilter,
  orderOptions,
} from '../lists/findCustomers.ts';
import { type ListedCustomer, listedCustomers } from '../lists/queries.ts';
import { PositionPage } from '../position/PositionPage.ts';
import { printedRoute } from './queries.ts';
import texts from './texts.ts';

export interface CustomerListConfig {
  /** Does not ask the device where it is: no distances are shown. */
  ignorePosition?: boolean;
  /** 1 to pick a customer. The list is a dialog then, and he is its answer. */
  isSideImage?: 0 | 1;
  /** The customers to pick from, in place of those on this device. */
  customers?: readonly ListedCustomer[];
  /** 1 keeps the list from lying on a screen of sales. */
  isOffSite?: 0 | 1;
  /** The list opens by itself, with the journey. */
  ScreenAfterStartJourney?: boolean;
  /** "myRoute" to look at the route: a tap tells about the customer. */
  option?: 'myRoute';
}

/** The company's print layout for a route. */
const ROUTE_LAYOUT = 15;

export class CustomerListController extends CustomerScreen<CustomerListConfig, ListedCustomer> {
  override CustomerListFilterValue: CustomerFilter = 'TodayWork';
  readonly orders = orderOptions(
    'customerName',
    'distance',
    'visitSequence',
    'customerNumber',
    'customerNumber2',
  );

  /** The customer last chosen. */
  customerData: ListedCustomer | undefined;
  /** 0 while a map shows the customers. */
  isList: 0 | 1 = 1;
  /** The page with the position of a customer, while it is open. */
  position: PositionPage | undefined;
  /** Whether the foot of a phone shows its rarer keys. */
  showsMore = false;
  /** When the last visit was asked for: `acceptTap` refuses a second tap that follows at once. */
  lastTapDate: Date | undefined;

  get isPicker(): boolean {
    return this.config.isSideImage === 1;
  }
  get viewRoute(): boolean {
    return this.config.option === 'myRoute';
  }

  // Opening and loading ---------------------------------------------------------------------------------------------

  initPanel(config: CustomerListConfig): void {
    this.OrderID = this.#firstOrder();
    this.refreshPanel(config);
  }

  /**
   * The order at first, which the company chooses. Where it numbers the visits by itself, the list follows these numbers. Who is
   * picked is mostly near.
   */
  #firstOrder(): number {
    if (this.isPicker && isKnown(this.device.lastPosition))
      return this.orders.findIndex(({ order }) => order === 'distance');
    if (this.tolka.getSetting('UseAutoCustomerSequence', 0) === 1) {
      return this.orders.findIndex(({ order }) => order === 'visitSequence');
    }
    const chosen = this.tolka.getSetting('DefaultSortingInJourneyPlanAndRouteScreens', 0);
    return chosen in this.orders ? chosen : 0;
  }

  /** The open screen is asked for again: it may have become a picker, or be one no more. */
  refreshPanel(config: CustomerListConfig): void {
    this.config = config;
    this.PanelRestrictioncode = config.isOffSite === 1 ? 'sales' : undefined;
    this.containerList = [];
    this.page = undefined;
    this.openPage({ name: 'list', titlebar: this.#titlebar });
    if (this.isPicker) this.CustomerListFilterValue = 'AllCustomers';
    // The screen is seen at once; its rows follow.
    this.run(() => this.refreshCustomerList());
  }

  get #titlebar(): Titlebar {
    const { titlebar } = this.definition;
    return {
      ...titlebar,
      ...(this.isPicker && { title: texts.pickerTitle }),
      hideBack: this.#isHome,
      icons: { CustomerListButton: this.isList ? 'pin' : 'list' },
    };
  }

  /** Reads the customers anew. Those known so far stay in view meanwhile. */
  async refreshCustomerList(): Promise<void> {
    const { ignorePosition } = this.config;
    const customers = this.config.customers ?? (await this.data.transaction(listedCustomers));
    const chosen = this.customerData?.CustomerID;
    this.customerData = customers.find(({ CustomerID }) => CustomerID === chosen);
    this.loadCustomers(customers);
    this.setLocation(ignorePosition ? undefined : this.device.lastPosition);
    if (this.isLoading) this.seek = { record: this.current };
    this.isLoading = false;
    if (!ignorePosition) this.run(() => this.findLocation());
  }

  onPanelChange(): Promise<void> {
    return this.refreshCustomerList();
  }

  // What is shown ---------------------------------------------------------------------------------------------------

  /** The customer on whom the foot acts: the chosen one while he is shown, else who comes next in what is listed. */
  get current(): ListedCustomer | undefined {
    const { rows } = this.customerStore;
    if (this.customerData && rows.includes(this.customerData)) return this.customerData;
    if (this.CustomerListSearchValue || this.isPicker) return rows[0];
    const next = this.isByDistance ? rows.find(({ IsVisited }) => !IsVisited) : nextOnRoute(rows);
    return next ?? rows[0];
  }

  #choose(customer: ListedCustomer | undefined): void {
    this.customerData = customer;
    this.seek = { record: customer };
  }

  override customerListFilter(filter: CustomerFilter): void {
    this.customerData = undefined;
    super.customerListFilter(filter);
  }

  /** The title bar searches the list. Who was chosen in it stays in view after its end. */
  override geTitlebarSearchData(text: string): void {
    if (text) this.showsMore = false; // what is found needs the room
    super.geTitlebarSearchData(text);
    if (text === '') this.seek = { record: this.customerData };
  }

  /** Wide screens show a search field in the foot. */
  onCustomerLabelChange({ key, value }: LabelChange): void {
    if (key !== 'customerSearch') return;
    this.CustomerListFilterValue = 'AllCustomers';
    this.geTitlebarSearchData(value);
  }

  /** The title bar offers what it finds in a panel, where the map has no rows to narrow. */
  getSearchData(text: string): SearchHit[] {
    return customerHits(this.customerStore.rows, text, this.core.LangTag);
  }

  onSearch(key: string): void {
    this.#choose(this.customerStore.find(({ CustomerID }) => String(CustomerID) === key));
  }

  // Taps ------------------------------------------------------------------------------------------------------------

  /** What the keys do that are about the whole list, in the title bar, above the rows and in the foot. */
  #screenKeys: Record<string, (element?: Element) => unknown> = {
    CustomerListButton: () => this.#showMap(this.isList === 1),
    CustomerListOrder: (element) => this.chooseOrder(element),
    more: () => {
      this.showsMore = !this.showsMore;
    },
    barcode: () => this.device.showBarcodeScanner(),
    Print: () => this.#printRoute(),
    Sync: () => this.#synchronise(),
    DataSynchronization: () => this.#synchronise(),
    NewCustomer: () => this.core.addPanel('tolka-customernew'),
    StandBy: () => this.core.addPanel('merch-standbycustomers'),
    SideImage: () => this.core.addPanel('merch-sideimage'),
    EndJourney: () => this.core.addPanelModal('tolka-endjourney'),
  };

  /** What the keys do that are about one customer, in his row, on the map and in the foot. */
  #customerKeys: Record<string, (customer: ListedCustomer) => unknown> = {
    VisitCustomer: (customer) => acceptTap(this) && this.#visit(customer),
    SelectCustomer: (customer) => this.close(customer),
    customer: (customer) => this.isPicker && this.close(customer),
    Delivery: (customer) => this.#showOrders(customer),
    // The same in the foot, where "Delivery" is a filter.
    PendingOrders: (customer) => this.#showOrders(customer),
    StockRequest: ({ CustomerID }) =>
      this.core.addPanel(
        `sales-invoice.{featureCode:'CO',isOffSite:0,isOffSiteFlag:1,CustomerID:${CustomerID}}`,
      ),
    location: (customer) => this.showCustomerLocation(customer),
    gps: (customer) => this.showCustomerLocation(customer),
    about: (customer) => this.showCustomerListItemTapHold({ key: 'about', record: customer }),
    navigate: (customer) => this.#navigateTo(customer),
  };

  async onCustomerLabelTap({ key, element }: KeyTap): Promise<void> {
    if (isCustomerFilter(key)) this.customerListFilter(key);
    // In the foot these are about the current customer, as if they stood in his row.
    else if (key in this.#customerKeys && this.current)
      await this.onCustomerListItemTap({ key, record: this.current });
    else await this.#screenKeys[key]?.(element);
  }

  onTitlebarButtonTap(key: string): Promise<void> {
    return this.onCustomerLabelTap({ key });
  }

  /** Shows what waits in the van for a customer. */
  #showOrders(customer: ListedCustomer): unknown {
    const { CustomerID } = customer;
    return (
      hasDelivery(customer) &&
      acceptTap(this) &&
      this.core.addPanel('sales-orderdeliverydetails', { CustomerID })
    );
  }

  /** Whatever else a tap on a customer does, the foot is about him from now on. */
  async onCustomerListItemTap({ key, record }: RecordTap<ListedCustomer>): Promise<void> {
    this.customerData = record;
    await this.#customerKeys[key]?.(record);
    if (this.viewRoute) await this.showCustomerListItemTapHold({ key, record });
  }

  /** A finger that rests on a customer asks who he is. */
  async showCustomerListItemTapHold({ key, record }: RecordTap<ListedCustomer>): Promise<void> {
    // Merchandisers who start a visit want to work, and who picks a customer wants him.
    if (this.isPicker || (key === 'VisitCustomer' && this.core.hhType === 'KyMerchandising')) return;
    await this.core.addPanel('tolka-customerinfo', { CustomerID: record.CustomerID });
  }

  async #showMap(isMap: boolean): Promise<void> {
    if (isMap && !(await loadMap())) return this.core.showMessage('googleMapNotLoaded');
    this.isList = isMap ? 0 : 1;
    this.titlebar = this.#titlebar;
  }

  async showCustomerLocation(customer: ListedCustomer): Promise<void> {
    if (!(await loadMap())) return this.core.showMessage('googleMapNotLoaded');
    this.position = new PositionPage(this, customer);
    this.openPage(this.position);
  }

  #navigateTo(customer: ListedCustomer): unknown {
    const place = placeOf(customer);
    return place && this.device.navigate(place);
  }

  async #synchronise(): Promise<void> {
    this.menu.setMenuWidth(0);
    await this.core.addPanelModal('core-synchronization');
    await this.refreshCustomerList();
  }

  #printRoute(): Promise<void> {
    return this.app.printing.printPaper({
      layout: ROUTE_LAYOUT,
      needs: ['TodayRouteHeader', 'TodayRouteDetail'],
      read: ({ app, tx }) => printedRoute(app, tx),
      log: { saved: 'todaysRoute' },
    });
  }

  // Visits ----------------------------------------------------------------------------------------------------------

  async #visit(customer: ListedCustomer, isBarcode = false): Promise<void> {
    if (await this.#mayWork()) await startVisit(this, { ...customer, isBarcode });
  }

  /**
   * Whether a visit may begin. Where the route is only looked at, that does not depend on an earlier day that was left open.
   */
  #mayWork(): Promise<boolean> {
    return this.viewRoute ? this.tolka.checkChangeDate() : mayWork(this);
  }

  async readBarcode(scan: string): Promise<void> {
    this.customerListFilter('AllCustomers');
    const end = this.#endOfJourney(scan);
    if (end) return void (await this.core.addPanelModal('tolka-endjourney', end));
    if (!this.isPicker && !(await this.#mayWork())) return;
    const customer = findByBarcode(this.app, this.customerStore.rows, scan);
    if (!customer) return this.core.showMessage('CustomerNotFound');
    if (this.isPicker) return this.close(customer);
    this.#choose(customer);
    await this.#visit(customer, true);
  }

  /** Where the list opens by itself, printed codes end the journey, or interrupt it to fill up the van. */
  #endOfJourney(scan: string): EndJourneyConfig | undefined {
    if (!this.menu.showsRouteList || this.isPicker || !scan) return undefined;
    const is = (setting: string) => scan === this.tolka.getSetting(setting, '');
    if (is('EndJourneyBarcode')) return { EndJourneyBarcode: scan };
    return is('StartReplenishmentBarcode') ? { ReplenishmentBarcode: scan } : undefined;
  }

  /** Whether nothing lies behind the list: on a journey it is home where it opens by itself. */
  get #isHome(): boolean {
    const { followsPlan, menuLevel, showsRouteList } = this.menu;
    return menuLevel === JourneyLevel.Travelling && !this.isPicker && (followsPlan || showsRouteList);
  }

  onBackButtonTap(): boolean {
    return this.#isHome && this.containerList.length === 0;
  }
}

/** The first of these customers on today's route who has not been visited. */
function nextOnRoute(customers: readonly ListedCustomer[]): ListedCustomer | undefined {
  let next: ListedCustomer | undefined;
  for (const customer of customers) {
    if (customer.InTodayRoute === 0 || customer.IsVisited === 1) continue;
    if (!next || customer.CustomerSequence < next.CustomerSequence) next = customer;
  }
  return next;
}
