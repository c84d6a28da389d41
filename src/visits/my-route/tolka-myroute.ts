/** The salesman's customers in four groups, to look at: today's route, who was visited, who was not yet, and all. */
import { html, type TemplateResult } from 'lit';
import { screen } from '../../core/screens/screen.ts';
import { type KeyTap, type LabelChange, label } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { ghosts, searchEntry, tabs } from '../../kit/parts.ts';
import { CustomerScreen } from '../lists/CustomerScreen.ts';
import { customerRows } from '../lists/customerRows.ts';
import { type CustomerFilter, findByBarcode, orderOptions } from '../lists/findCustomers.ts';
import { type ListedCustomer, listedCustomers } from '../lists/queries.ts';
import { listTexts } from '../lists/texts.ts';
import texts from './texts.ts';

/** The filters of the four groups, by the keys of their buttons. */
const GROUPS = {
  customerRouteButton: 'InRouteCustomers',
  customerVisitedButton: 'VisitedCustomers',
  customerUnvisitedButton: 'UnvisitedCustomers',
  customerAllButton: 'AllCustomers',
} as const satisfies Record<string, CustomerFilter>;
type Group = keyof typeof GROUPS;
/**
 * The tabs stand in the order in which GROUPS lists its keys.
 */
const groups = Object.keys(GROUPS) as Group[];

export class MyRouteController extends CustomerScreen {
  /**
   * With a single order there is nothing to choose, so the view draws no chip for it.
   */
  readonly orders = orderOptions('visitSequence');
  protected override readonly searchesAll = false;
  /** The customer whom a scan has found. */
  customerData: ListedCustomer | undefined;

  initPanel(): void {
    // The screen is seen at once; its rows follow.
    this.run(() => this.#readCustomers());
  }

  onPanelChange(): Promise<void> {
    return this.#readCustomers();
  }

  /**
   * The query gives every Distance as null, so the last known position is handed over after the
   * new rows are in. isLoading turns false last, which keeps the placeholders up until the rows
   * can be drawn.
   */
  async #readCustomers(): Promise<void> {
    this.loadCustomers(await this.data.transaction(listedCustomers));
    this.setLocation(this.device.lastPosition);
    this.isLoading = false;
  }

  async onCustomerFilterToggle({ key }: KeyTap): Promise<void> {
    const group = GROUPS[key as Group];
    // The handler covers the search field as well as the tabs, so a key outside GROUPS is passed
    // over. A tap on the open tab ends here too and costs no new read.
    if (!group || group === this.CustomerListFilterValue) return;
    this.customerListFilter(group);
    // Reads the database again, so visits noted since the last read count in the new group.
    await this.#readCustomers();
  }

  onCustomerSearchChange({ value }: LabelChange): void {
    this.geTitlebarSearchData(value);
  }

  readBarcode(scan: string): unknown {
    // Only the rows now shown are searched, so a customer of another group is not found. A failed
    // scan also clears the customer found before, and his row is no longer marked.
    this.customerData = findByBarcode(this.app, this.customerStore.rows, scan);
    if (!this.customerData) return this.core.showMessage('InvalidBarcode', [scan]);
    // The list is given the very record from the store; customerRow likewise marks the current
    // customer by identity, so a copy would not do.
    this.seek = { record: this.customerData };
    return undefined;
  }

  onCustomerListItemTap({ record: { CustomerID } }: RecordTap<ListedCustomer>): unknown {
    // Passes on the id alone, not the record.
    return this.core.addPanel('tolka-customerinfo', { CustomerID });
  }
}

function myRouteView(screen: MyRouteController): TemplateResult {
  if (screen.isLoading) return html`<div class="body">${ghosts(screen.text('LoadingCustomer'))}</div>`;
  // One label serves the tabs and the search field, while the rows below have their own tap. The
  // chosen tab is found backwards from the filter: VisitedCustomers gives customerVisitedButton.
  // This requires a filter that is in GROUPS, and taps set no other.
  return html`<div ${label({ tap: screen.onCustomerFilterToggle, input: screen.onCustomerSearchChange })}>
      ${tabs(
        screen.text(listTexts.filters),
        groups.find((key) => GROUPS[key] === screen.CustomerListFilterValue)!,
        groups.map((key) => ({ key, text: screen.text(texts[key]) })),
      )}
      <div class="chips">
        ${searchEntry('customerSearch', screen.text(listTexts.search), screen.CustomerListSearchValue)}
      </div>
    </div>
    ${customerRows(screen, { current: screen.customerData, tap: screen.onCustomerListItemTap })}`;
}

declare global {
  // Adds the screen to the shared interface, through which the test gets the controller's type by
  // name.
  interface Screens {
    'tolka-myroute': MyRouteController;
  }
}

export default screen({
  type: 'myroute',
  controller: MyRouteController,
  view: myRouteView,
  titlebar: { title: texts.title, option2: 'barcode' },
});
