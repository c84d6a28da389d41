/** Customers whom the company has taken out of use for the salesman: to look at, to print, and to visit all the same. */
import { html, type TemplateResult } from 'lit';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import type { InactiveCustomer } from '../../data/tables/customers.ts';
import { type IconName, icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { list, type RecordTap } from '../../kit/list.ts';
import { loadMap } from '../../kit/map/map.ts';
import { blank } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import { initialsOf } from '../../ui/item-category/itemCategories.ts';
import { ownPlace, placeOf } from '../../ui/place/PlaceChoice.ts';
import { mayWork, startVisit } from '../customer/visitCustomer.ts';
import { customerMap } from '../lists/customerMap.ts';
import { askOrder, customerSearch, orderOptions, sortCustomers } from '../lists/findCustomers.ts';
import { listTexts } from '../lists/texts.ts';
import { inactiveCustomers, printedCustomers } from './queries.ts';
import texts from './texts.ts';

/**
 * Goes to `printPaper` as the layout and reaches the print panel as `LayoutDocID`.
 */
const LAYOUT = 39;

/**
 * One store feeds both views: the list draws it and the map takes its current rows, so a search or
 * a new order made in one still holds in the other. Taps arrive with a key, which is looked up in
 * one of two tables: `#screenKeys` for the screen's own buttons, `#customerKeys` for whatever
 * concerns one customer. A key that is in neither does nothing.
 */
export class InactiveCustomersController extends ScreenController {
  readonly customerStore = this.data.createStore<InactiveCustomer>();
  /**
   * The position in this array is the `OrderID`: 0 sorts by name, 1 by number. Swapping the two
   * would change the order in which the screen opens.
   */
  readonly orders = orderOptions('customerName', 'customerNumber');
  OrderID = 0;
  /** 0 while a map shows the customers. */
  isList: 0 | 1 = 1;
  /**
   * Kept beside the store's own search because the rows mark this text in names and numbers.
   */
  typed = '';

  /**
   * Customers are read before anything is shown, since an empty table refuses the screen with a
   * message. The query returns them by `Id`, so they are sorted once after loading.
   */
  async initPanel() {
    const customers = await this.core.busy('LoadingItem', () => this.data.transaction(inactiveCustomers));
    if (customers.length === 0) return this.refuse('noCustomer');
    this.customerStore.load(customers);
    this.#reorder(this.OrderID);
    // The map shows where the user is. Nobody waits for it.
    this.run(() => this.device.getPosition({ silent: true }));
    return undefined;
  }

  get currentLocation() {
    return ownPlace(this);
  }

  /**
   * Names differ by language and so does their sorting, so the present order is applied again.
   */
  changeLanguage(): void {
    this.#reorder(this.OrderID);
  }

  #reorder(orderId: number): void {
    this.OrderID = orderId;
    sortCustomers(this.customerStore, this.orders[orderId]!.order, this.core.LangTag);
  }

  /**
   * The earlier search is cleared first, so each text is looked for among all customers. Otherwise
   * going from "cafe" back to "ca" would search only what "cafe" had left.
   */
  geTitlebarSearchData(text: string): void {
    this.typed = text;
    this.customerStore.clearFilter(true);
    this.customerStore.search(customerSearch[this.core.LangTag](text));
  }

  // Taps ------------------------------------------------------------------------------------------------------------

  #screenKeys: Record<string, (element?: Element) => unknown> = {
    // Works as a switch: while the list shows, `isList` is 1 and the map is asked for; from the
    // map it leads back.
    CustomerListButton: () => this.#showMap(this.isList === 1),
    OrderBy: (element) => this.#chooseOrder(element),
    Print: () => this.printInactiveCustomers(),
  };

  #customerKeys: Record<string, (customer: InactiveCustomer) => unknown> = {
    customer: (customer) => this.showCustomerListItemTapHold({ key: 'customer', record: customer }),
    about: (customer) => this.showCustomerListItemTapHold({ key: 'about', record: customer }),
    // A customer without a usable place gives nothing to navigate to, and the tap ends there.
    navigate: (customer) => {
      const place = placeOf(customer);
      return place && this.device.navigate(place);
    },
    VisitCustomer: (customer) => this.#visit(customer),
  };

  onInactiveCustomersLabelTap({ key, element }: KeyTap): unknown {
    return this.#screenKeys[key]?.(element);
  }
  /**
   * Title bar buttons share the table of the footer keys but bring no element, so a handler must
   * cope with `undefined`.
   */
  onTitlebarButtonTap(key: string): unknown {
    return this.onInactiveCustomersLabelTap({ key });
  }
  onCustomerListItemTap({ key, record }: RecordTap<InactiveCustomer>): unknown {
    return this.#customerKeys[key]?.(record);
  }

  /** Opens the card of a customer in the apps of salesmen. Others have nothing to learn of customers out of use. */
  showCustomerListItemTapHold({ record: { CustomerID } }: RecordTap<InactiveCustomer>): unknown {
    // In any other app this is false, and neither a tap nor a hold opens a panel.
    const hasCard = ['Tolka', 'TolkaPlus'].includes(this.core.hhType);
    return hasCard && this.core.addPanel('tolka-customerinfo', { CustomerID });
  }

  /**
   * The map has to load before `isList` changes: if it fails, the user gets a message and keeps
   * the list. Going back to the list loads nothing.
   */
  async #showMap(isMap: boolean): Promise<void> {
    if (isMap && !(await loadMap())) return this.core.showMessage('googleMapNotLoaded');
    this.isList = isMap ? 0 : 1;
    // The icon shows where the next tap leads, not what is on screen: "list" over the map, "pin"
    // over the list.
    this.titlebar = {
      ...this.definition.titlebar,
      icons: { CustomerListButton: isMap ? 'list' : 'pin' },
    };
  }

  /**
   * Without a choice the order stays as it was.
   */
  async #chooseOrder(anchor: Element | undefined): Promise<void> {
    const chosen = await askOrder(this, anchor);
    if (chosen) this.#reorder(chosen.OrderID);
  }

  async #visit(customer: InactiveCustomer): Promise<void> {
    if (!(await mayWork(this))) return;
    // The list's query reads no route or visit columns, so a visit gets them from here: not on
    // today's route, not visited yet. The customer is spread last, so a field of the same name in
    // his record would win.
    const state = { InTodayRoute: 0, IsVisited: 0, IsConfirmed: 1, IsStandby: 0 } as const;
    await startVisit(this, { ...state, ...customer });
  }

  /**
   * Reads the table afresh instead of taking the store's rows. The paper therefore lists all
   * inactive customers with all their columns, by name and then number, whatever is searched or
   * sorted on screen.
   */
  printInactiveCustomers(): Promise<void> {
    return this.app.printing.printPaper({
      layout: LAYOUT,
      needs: ['CustomerInactive'],
      read: async ({ tx }) => ({ CustomerInactive: await printedCustomers(tx) }),
    });
  }
}

type Screen = InactiveCustomersController;

/**
 * Map colours are hex digits without a leading "#", as in `customerMap`.
 */
const CUSTOMER = '3498db';
const OWN = 'c24242';

/**
 * Draws the map or the list, depending on `isList`. Both pass taps on a customer to the same
 * handler, so a marker's "VisitCustomer" and a row's "customer" meet in one table.
 */
function inactiveCustomersView(screen: Screen): TemplateResult {
  const { currentLocation: me, customerStore, isList } = screen;
  if (!isList) {
    return customerMap(screen, {
      customers: customerStore.rows,
      me,
      ownColor: OWN,
      looks: () => ({ color: CUSTOMER }),
      tap: screen.onCustomerListItemTap,
    });
  }
  // The name must be a key of `#screenKeys`, or the button does nothing.
  const key = (name: string, sign: IconName, text: string) =>
    html`<button class="btn" key=${name}>${icon(sign)}${text}</button>`;
  return html`<div class="body">
      ${list({
        store: customerStore,
        row: customerRow(screen),
        key: ({ CustomerID }) => CustomerID,
        tap: screen.onCustomerListItemTap,
        taphold: screen.showCustomerListItemTapHold,
        blank: blank('search', screen.text(listTexts.nobodyFound)),
      })}
    </div>
    <footer class="foot" ${label({ tap: screen.onInactiveCustomersLabelTap })}>
      <div class="acts">
        ${key('OrderBy', 'sort', screen.lan(screen.orders[screen.OrderID]!, 'OrderDesc'))}
        ${key('Print', 'print', screen.text('print'))}
      </div>
    </footer>`;
}

/**
 * Takes the screen first and the customer later, because the list calls its `row` with a customer
 * alone.
 */
const customerRow =
  (screen: Screen) =>
  (customer: InactiveCustomer): TemplateResult => {
    const name = screen.lan(customer, 'CustomerDesc');
    // Arabic letters would join and no longer look like initials.
    const CustomerLogo = [...initialsOf(name)].join('\u200c');
    return html`<button class="row" key="customer">
    <b class="lead" aria-hidden="true">${CustomerLogo}</b>
    <span class="name">${marked(name, screen.typed)}</span>
    <span class="meta">${marked(customer.CustomerNumber, screen.typed)}</span>
  </button>`;
  };

declare global {
  interface Screens {
    'tolka-inactivecustomers': InactiveCustomersController;
  }
}

/**
 * The title bar starts with "pin" to agree with `isList` being 1 at first; `#showMap` replaces the
 * icon from the first switch on.
 */
export default screen({
  type: 'inactivecustomers',
  controller: InactiveCustomersController,
  view: inactiveCustomersView,
  titlebar: {
    title: texts.title,
    option2: 'CustomerListButton',
    option3: 'titlebarSearch',
    icons: { CustomerListButton: 'pin' },
  },
});
