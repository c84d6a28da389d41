/**
 * What all screens share that list customers: a filter or a search that narrows them, their order, and how far away they are.
 * `customerRows.ts` draws it.
 */
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { isKnown, type Position } from '../../data/device/findPosition.ts';
import type { ListSeek } from '../../kit/list.ts';
import { searchAhead } from '../../kit/search.ts';
import {
  askOrder,
  type CustomerFilter,
  comparisons,
  countByFilter,
  customerFilter,
  customerSearch,
  measureDistances,
  type OrderOption,
  sortCustomers,
} from './findCustomers.ts';
import type { ListedCustomer } from './queries.ts';

export abstract class CustomerScreen<
  Config extends object = object,
  Answer = unknown,
> extends ScreenController<Config, Answer> {
  readonly customerStore = this.data.createStore<ListedCustomer>();
  /** True until the first customers are there. */
  isLoading = true;
  currentLocation: Position | undefined;

  CustomerListFilterValue: CustomerFilter = 'InRouteCustomers';
  /** How many customers each filter leaves. */
  counts = countByFilter([], this.now());
  /** What the list is searched for; empty outside a search. */
  CustomerListSearchValue = '';
  /** A search looks at all customers, whatever the filter. */
  protected readonly searchesAll: boolean = true;
  abstract readonly orders: readonly OrderOption[];
  OrderID = 0;
  seek: ListSeek<ListedCustomer> = {};

  protected loadCustomers(customers: Iterable<ListedCustomer>): void {
    this.customerStore.load(customers);
    this.setCustomerListFilter();
    void searchAhead(customerSearch[this.core.LangTag], this.customerStore.allRows);
  }

  /** Notes where the salesman stands. It decides how far the customers are, and so who is nearby and who comes first. */
  protected setLocation(position: Position | undefined): void {
    const { allRows } = this.customerStore;
    this.currentLocation = position && isKnown(position) ? position : undefined;
    measureDistances(allRows, this.currentLocation);
    this.counts = countByFilter(allRows, this.now());
    this.reorderCustomerList(this.OrderID);
  }

  /** Finding the position takes its time, which the list does not wait for. */
  protected async findLocation(): Promise<void> {
    const found = await this.device.getPosition({ silent: true });
    if (found?.ok) this.setLocation(found.position);
  }

  changeLanguage(): void {
    this.reorderCustomerList(this.OrderID);
  }

  reorderCustomerList(orderId: number): void {
    this.OrderID = orderId;
    sortCustomers(this.customerStore, this.orders[orderId]!.order, this.core.LangTag);
  }

  protected async chooseOrder(anchor: Element | undefined): Promise<void> {
    const chosen = await askOrder(this, anchor);
    if (chosen) this.reorderCustomerList(chosen.OrderID);
  }

  /** Whether the nearest come first: whoever asks who is nearby wants that, whatever the order of the other lists. */
  get isByDistance(): boolean {
    return this.CustomerListFilterValue === 'NearbyCustomers' && !this.CustomerListSearchValue;
  }

  /** Shows what the search finds, and without a search what the filter leaves. */
  setCustomerListFilter(): void {
    const { CustomerListFilterValue: filter, CustomerListSearchValue: text } = this;
    this.customerStore.clearFilter(true);
    if (!text || !this.searchesAll) this.customerStore.filter(customerFilter(filter, this.now()));
    if (text) this.customerStore.search(customerSearch[this.core.LangTag](text));
    if (this.isByDistance) this.customerStore.search((customers) => customers.toSorted(comparisons.distance));
  }

  customerListFilter(filter: CustomerFilter): void {
    this.core.endSearch();
    this.CustomerListFilterValue = filter;
    this.CustomerListSearchValue = '';
    this.seek = {};
    this.setCustomerListFilter();
  }

  geTitlebarSearchData(text: string): void {
    this.CustomerListSearchValue = text;
    this.setCustomerListFilter();
  }
}
