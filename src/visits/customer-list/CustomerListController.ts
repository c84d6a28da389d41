/**
 * The route list: whom the salesman may visit, who is next, and the start of a visit. The same screen serves as a
 * picker of customers, and to look at the route outside a journey.
 */
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { SearchHit } from '../../core/screens/TitlebarState.ts';
import type { Position } from '../../data/device/DeviceController.ts';
import type { RecordStore } from '../../data/RecordStore.ts';
import type { LabelChange, LabelTap } from '../../kit/label.ts';
import type { ListTap } from '../../kit/list.ts';
import { findByBarcode } from '../customers/barcode.ts';
import { lastPosition, measureDistances, newPosition } from '../customers/distance.ts';
import {
  type CustomerFilter,
  countByFilter,
  customerFilter,
  hasDelivery,
  isCustomerFilter,
} from '../customers/filters.ts';
import type { ListedCustomer } from '../customers/ListedCustomer.ts';
import { orderOptions, sortCustomers } from '../customers/orders.ts';
import { customerSearch } from '../customers/search.ts';
import { mustEndDay } from '../journey/endOfDayRule.ts';
import { printTodayRoute } from './printTodayRoute.ts';
import { listedCustomers } from './queries.ts';
import texts from './texts.ts';

export interface CustomerListConfig {
  /** Leaves the device alone: no distances are shown. */
  ignorePosition?: boolean;
  /** 1 to pick a customer, who is handed to the callback. */
  isSideImage?: 0 | 1;
  sideImageCallback?: (customer: ListedCustomer) => unknown;
  /** To pick from, in place of the customers on this device. */
  sideImageOnlineCustomersStore?: RecordStore<ListedCustomer>;
  /** 1 keeps the list from lying on a screen of sales. */
  isOffSite?: 0 | 1;
  /** "myRoute" to look at the route: a tap tells about the customer. */
  option?: 'myRoute';
}

/** Until more than these have passed, a second tap is taken for a slip. */
const SECONDS_BETWEEN_TAPS = 3;
const BY_VISIT_SEQUENCE = 2;

export class CustomerListController extends ScreenController<CustomerListConfig> {
  readonly customerStore = this.data.createStore<ListedCustomer>();
  /** Until the first customers are there. */
  isLoading = true;
  currentLocation: Position | undefined;

  CustomerListFilterValue: CustomerFilter = 'TodayWork';
  /** How many customers each filter leaves. */
  counts = countByFilter([], this.now());
  readonly orders = orderOptions(
    'customerName',
    'distance',
    'visitSequence',
    'customerNumber',
    'customerNumber2',
  );
  OrderID = 0;
  /** What the list is searched for; empty outside a search. */
  CustomerListSearchValue = '';

  /** The customer last chosen. */
  customerData: ListedCustomer | undefined;
  /** Whom the list brings into view: the next customer when it opens, later who was scanned. */
  sought: ListedCustomer | undefined;
  /** Whether the foot shows its rarer keys. */
  showsMore = false;
  lastTapDate: Date | undefined;

  get isPicker(): boolean {
    return this.config.isSideImage === 1;
  }
  get viewRoute(): boolean {
    return this.config.option === 'myRoute';
  }
  get menuLevel(): number {
    return this.app.menu.menuLevel;
  }

  // Opening and loading -------------------------------------------------------------------------------------------

  initPanel(config: CustomerListConfig): void {
    this.OrderID = this.#firstOrder();
    this.refreshPanel(config);
  }

  /** The open screen is asked for again: it may have become a picker, or be one no more. */
  refreshPanel(config: CustomerListConfig): void {
    const { titlebar } = this.definition;
    this.config = config;
    this.titlebar = this.isPicker ? { ...titlebar, title: texts.pickerTitle } : titlebar;
    this.PanelRestrictioncode = config.isOffSite === 1 ? 'sales' : undefined;
    if (this.isPicker) this.CustomerListFilterValue = 'AllCustomers';
    // The screen is seen at once; its rows follow.
    this.run(() => this.refreshCustomerList());
  }

  changeLanguage(): void {
    this.reorderCustomerList(this.OrderID);
  }

  /** Reads the customers anew. Those known so far stay in view meanwhile. */
  async refreshCustomerList(): Promise<void> {
    const { ignorePosition, sideImageOnlineCustomersStore: online } = this.config;
    const customers = online?.allRows ?? (await this.data.transaction(listedCustomers));
    const chosen = this.customerData?.CustomerID;
    this.customerData = customers.find(({ CustomerID }) => CustomerID === chosen);
    this.customerStore.load(customers);
    this.reorderCustomerList(this.OrderID);
    this.#setLocation(ignorePosition ? undefined : lastPosition(this.app));
    this.setCustomerListFilter();
    if (this.isLoading) this.sought = this.current;
    this.isLoading = false;
    if (!ignorePosition) this.run(() => this.#findLocation());
  }

  /** Finding the position takes its time, which the list does not wait for. */
  async #findLocation(): Promise<void> {
    const position = await newPosition(this.app);
    if (position) this.#setLocation(position);
  }

  #setLocation(position: Position | undefined): void {
    this.currentLocation = position;
    measureDistances(this.customerStore.allRows, position);
    this.counts = countByFilter(this.customerStore.allRows, this.now());
    if (this.orders[this.OrderID]?.order === 'distance') this.reorderCustomerList(this.OrderID);
    else this.customerStore.refresh();
  }

  /** The company chooses. Where it numbers the visits by itself, the list follows these numbers. */
  #firstOrder(): number {
    if (this.tolka.getSetting('UseAutoCustomerSequence', 0) === 1) return BY_VISIT_SEQUENCE;
    const chosen = this.tolka.getSetting('DefaultSortingInJourneyPlanAndRouteScreens', 0);
    return chosen in this.orders ? chosen : 0;
  }

  // What is shown -------------------------------------------------------------------------------------------------

  /** On whom the foot acts: the chosen customer while he is shown, else the next one of those who are. */
  get current(): ListedCustomer | undefined {
    const { rows } = this.customerStore;
    if (this.customerData && rows.includes(this.customerData)) return this.customerData;
    return nextOnRoute(rows) ?? rows[0];
  }

  customerListFilter(filter: CustomerFilter): void {
    this.CustomerListFilterValue = filter;
    this.CustomerListSearchValue = '';
    this.#bringUp(undefined);
    this.setCustomerListFilter();
  }

  reorderCustomerList(orderId: number): void {
    this.OrderID = orderId;
    sortCustomers(this.customerStore, this.orders[orderId]!.order, this.core.LangTag);
  }

  /** Shows what the search finds among all customers; without a search, what the filter leaves. */
  setCustomerListFilter(): void {
    const { CustomerListFilterValue: filter, CustomerListSearchValue: text } = this;
    this.customerStore.clearFilter(true);
    this.customerStore.filter(
      text ? customerSearch(text, this.core.LangTag) : customerFilter(filter, this.now()),
    );
  }

  /** The search of the title bar. Who was chosen in it stays in view after its end. */
  geTitlebarSearchData(text: string): void {
    this.CustomerListSearchValue = text;
    this.setCustomerListFilter();
    if (text === '') this.sought = this.customerData;
  }

  /** The search field that wide screens show. */
  onCustomerLabelChange({ key, value }: Pick<LabelChange, 'key' | 'value'>): void {
    if (key !== 'customerSearch') return;
    this.CustomerListFilterValue = 'AllCustomers';
    this.geTitlebarSearchData(value);
  }

  /** Searches among those whom the filter leaves, by reference number too. */
  doCustomerListFilter(text: string): void {
    this.customerListFilter(this.CustomerListFilterValue);
    if (text) this.customerStore.filter(customerSearch(text, this.core.LangTag, true));
  }

  /** The search that offers its findings, for a view without rows to narrow. */
  getSearchData(text: string): SearchHit[] {
    return this.customerStore.rows.filter(customerSearch(text, this.core.LangTag)).map((customer) => ({
      key: String(customer.CustomerID),
      name: this.lan(customer, 'CustomerDesc'),
      meta: customer.CustomerNumber,
    }));
  }

  onSearch(key: string): void {
    this.#bringUp(this.customerStore.find(({ CustomerID }) => String(CustomerID) === key));
  }

  #bringUp(customer: ListedCustomer | undefined): void {
    this.customerData = customer;
    this.sought = customer;
  }

  // Taps ----------------------------------------------------------------------------------------------------------

  async onCustomerLabelTap({ key, element }: KeyTap): Promise<void> {
    const { core } = this;
    if (isCustomerFilter(key)) {
      core.endSearch();
      return this.customerListFilter(key);
    }
    switch (key) {
      case 'CustomerListOrder':
        return this.#chooseOrder(element);
      case 'CustomerListButton':
        return core.showMessage('screenNotAvailable');
      case 'more':
        this.showsMore = !this.showsMore;
        return;
      case 'barcode':
        return this.device.showBarcodeScanner();
      case 'Print':
        return printTodayRoute(this.app);
      case 'StandBy':
        await core.addPanel('merch-standbycustomers');
        return;
      case 'SideImage':
        await core.addPanel('merch-sideimage', { width: '100%', height: '100%' });
        return;
      case 'EndJourney':
        await core.addPanelModal('tolka-endjourney', { width: '90%' });
        return;
      case 'Sync':
      case 'DataSynchronization':
        this.app.menu.setMenuWidth(0);
        await core.addPanelModal('core-synchronization', { width: '90%' });
        return this.refreshCustomerList();
      case 'VisitCustomer':
      case 'SelectCustomer':
      case 'Delivery':
      case 'StockRequest':
      case 'location':
      case 'gps':
        // In the foot these are about the current customer, as if they stood in his row.
        if (this.current) await this.onCustomerListItemTap({ key, record: this.current });
    }
  }

  onTitlebarButtonTap(key: string): Promise<void> {
    return this.onCustomerLabelTap({ key });
  }

  async #chooseOrder(anchor: Element | undefined): Promise<void> {
    const chosen = await this.core.showMenuList({
      anchor,
      rows: this.orders,
      value: this.OrderID,
      valueField: 'OrderID',
      displayField: `OrderDesc${this.core.LangTag}`,
      title: this.text(texts.sortBy),
    });
    if (chosen) this.reorderCustomerList(chosen.OrderID);
  }

  async onCustomerListItemTap({ key, record }: CustomerTap): Promise<void> {
    const { core } = this;
    this.customerData = record;
    switch (key) {
      case 'VisitCustomer':
        if (!this.#isSlip()) await this.#visit(record);
        break;
      case 'SelectCustomer':
        this.run(() => this.config.sideImageCallback?.(record));
        core.removePanel(this);
        return;
      case 'Delivery':
        if (hasDelivery(record) && !this.#isSlip()) {
          await core.addPanel('sales-orderdeliverydetails', { CustomerID: record.CustomerID });
        }
        break;
      case 'StockRequest':
        await core.addPanel(
          `sales-invoice.{featureCode:'CO',isOffSite:0,isOffSiteFlag:1,CustomerID:${record.CustomerID}}`,
        );
        break;
      case 'location':
      case 'gps':
        await core.showMessage('screenNotAvailable');
        break;
    }
    if (this.viewRoute) await this.showCustomerListItemTapHold({ record });
  }

  /** A finger that rests on a customer asks who he is. */
  async showCustomerListItemTapHold({ record }: Pick<CustomerTap, 'record'>): Promise<void> {
    await this.core.addPanel('tolka-customerinfo', { CustomerID: record.CustomerID });
  }

  /** A second tap right after the first one, which may still be at work. */
  #isSlip(): boolean {
    const now = this.now();
    const passed = this.lastTapDate && Math.floor((now.getTime() - this.lastTapDate.getTime()) / 1000);
    // A clock that was set back must not hold the list until the old time comes round again.
    if (passed !== undefined && passed >= 0 && passed <= SECONDS_BETWEEN_TAPS) return true;
    this.lastTapDate = now;
    return false;
  }

  // Visits --------------------------------------------------------------------------------------------------------

  /** Starts the visit and makes room for it, unless something stands in the way, which the user is told. */
  async #visit(customer: ListedCustomer, isBarcode = false): Promise<void> {
    const { core, tolka } = this;
    if (this.menuLevel !== JourneyLevel.Travelling) return;
    if (!(await this.#mayWork())) return;
    if (core.panels.length > 2) return core.showMessage('closeOpenPanel');
    if (tolka.isOwnerType(tolka.SV_SERVAY) && core.activePanel !== this) return;

    Object.assign(customer, { acCode: null, isBarcode, isNew: false });
    if (!(await this.customer.visitCustomer(customer))) return;
    core.endSearch();
    core.removePanel(this);
  }

  async #mayWork(): Promise<boolean> {
    if (!(await this.tolka.checkChangeDate())) return false;
    return this.viewRoute || !(await mustEndDay(this.app));
  }

  async readBarcode(scan: string): Promise<void> {
    const { core, tolka } = this;
    core.endSearch();
    this.customerListFilter('AllCustomers');
    if (tolka.getSetting('ScreenAfterStartJourneyControl', 1) === 2) {
      const isEnd = scan === tolka.getSetting('EndJourneyBarcode', '');
      if (isEnd || scan === tolka.getSetting('StartReplenishmentBarcode', '')) {
        const config = isEnd ? { EndJourneyBarcode: scan } : { ReplenishmentBarcode: scan };
        await core.addPanelModal('tolka-endjourney', { width: '90%', ...config });
        return;
      }
    }
    if (!(await this.#mayWork())) return;
    const customer = findByBarcode(this.app, this.customerStore.rows, scan);
    if (!customer) return core.showMessage('CustomerNotFound');
    this.#bringUp(customer);
    await this.#visit(customer, true);
  }

  /** On a journey the list is home where it opens by itself. */
  onBackButtonTap(): boolean {
    const { tolka } = this;
    if (this.menuLevel !== JourneyLevel.Travelling) return false;
    const isPlan = tolka.getSetting('MerchandiserJourneyPlanMode', 1) === 2 && tolka.isOwnerType(tolka.MERCH);
    return isPlan || (tolka.getSetting('ScreenAfterStartJourneyControl', 1) === 2 && !this.isPicker);
  }
}

/** The title bar has keys too, but no element to tell. */
type KeyTap = Pick<LabelTap, 'key'> & Partial<LabelTap>;
type CustomerTap = Pick<ListTap<ListedCustomer>, 'key' | 'record'>;

/** The first of these customers on today's route who has not been visited. */
function nextOnRoute(customers: readonly ListedCustomer[]): ListedCustomer | undefined {
  let next: ListedCustomer | undefined;
  for (const customer of customers) {
    if (customer.InTodayRoute === 0 || customer.IsVisited === 1) continue;
    if (!next || customer.CustomerSequence < next.CustomerSequence) next = customer;
  }
  return next;
}
