/**
 * All that customers owe: the salesman sees what is due, and collects it from here on his way. A supervisor sees the same of her whole
 * team, as the company has told it.
 */
import { toTolkaDate, toTolkaString } from '../../base/dates.ts';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchAhead, words } from '../../kit/search.ts';
import { CollectionPlan } from './CollectionPlan.ts';
import {
  type InvoiceFilter,
  invoiceFilters,
  invoiceOrders,
  invoiceSearch,
  invoiceTest,
  isInvoiceFilter,
  type OrderNumber,
  type Total,
  totalOf,
} from './findInvoices.ts';
import { type ListedInvoice, readInvoices } from './queries.ts';
import texts from './texts.ts';

/** The company's print layout for the list. */
const LAYOUT = 38;

/** The value of `CustomerSessionMode` with which customers are served without a session. */
const NO_SESSION = 1;

/** Whether a value of `AllowCreditCollectionThroughCollectionPlan` lets money be collected at a level of the day. */
const allows = (value: number, level: number): boolean =>
  value !== 0 && (level === JourneyLevel.Travelling || ![4, 5, 6].includes(value));

export class OutstandingInvoiceController extends ScreenController {
  /** What is owed. */
  readonly itemStore = new RecordStore<ListedInvoice>();
  /** What is paid with money that has not arrived yet. */
  readonly inProcessInvoiceStore = new RecordStore<ListedInvoice>();
  readonly plan = new CollectionPlan(this.app);

  OutstandingInvoiceFilterValue: InvoiceFilter = 'TotalInvoices';
  /** "Planned" for the customers of today's route only. */
  CustomerFilter: 'All' | 'Planned' = 'All';
  order: OrderNumber = 1;
  /** What the list is searched for. */
  searchText = '';
  /** What each filter leaves. */
  totals!: Record<InvoiceFilter, Total>;
  /** When the list was read: it decides what is due. */
  readAt = '';

  get isSupervisor(): boolean {
    return this.core.hhType === 'KySupervisor' || this.tolka.isOwnerType(this.tolka.SV);
  }
  /** In a shop the list is about its customer alone. */
  get isInShop(): boolean {
    return this.menu.menuLevel === JourneyLevel.Customer && !this.isSupervisor;
  }
  /** The company has never told what her team has to collect. */
  get isUnknown(): boolean {
    return this.isSupervisor && !this.plan.updatedAt;
  }
  get store(): RecordStore<ListedInvoice> {
    return this.OutstandingInvoiceFilterValue === 'InProcess' ? this.inProcessInvoiceStore : this.itemStore;
  }
  /** The filters that can find anything: the company tells a supervisor of open invoices only. */
  get filters(): readonly InvoiceFilter[] {
    return this.isSupervisor ? invoiceFilters.filter((filter) => filter !== 'InProcess') : invoiceFilters;
  }

  // Loading ---------------------------------------------------------------------------------------------------------

  async initPanel(): Promise<unknown> {
    if (await this.customer.isPreActivitySurveyDue()) return this.refuse('MustFillCustomerPreActivitySurvey');
    await this.refreshOutstanding();
    if (this.isSupervisor || this.itemStore.totalCount + this.inProcessInvoiceStore.totalCount > 0)
      return true;
    return this.refuse(this.isInShop ? 'noCollectionInvoice' : 'noPendingInvoice');
  }

  /** Reads the list anew, and shows all of it. */
  async refreshOutstanding(): Promise<void> {
    const { core, data, isInShop, plan } = this;
    const customerId = isInShop ? core.getIntSetting('VisitCustomerID', 0) : 0;
    const { inProcess, open } = await core.busy('LoadingItem', async () => {
      if (!this.isSupervisor) return data.transaction((tx) => readInvoices(tx, customerId));
      await plan.read();
      // What nobody has asked for yet is fetched at once. Without a network there is a key for it.
      if (!plan.updatedAt) await plan.refresh();
      return { open: plan.invoices, inProcess: [] };
    });
    this.OutstandingInvoiceFilterValue = 'TotalInvoices';
    this.CustomerFilter = 'All';
    this.order = 1;
    this.inProcessInvoiceStore.load(inProcess);
    this.#show(open);
  }

  #show(open: readonly ListedInvoice[]): void {
    this.readAt = toTolkaString(this.now());
    this.itemStore.load(open);
    if (this.isSupervisor) this.orderBy(this.order);
    this.#count();
    this.applyOutstandingInvoiceFilter();
    void searchAhead(invoiceSearch[this.core.LangTag], this.itemStore.allRows);
  }

  async onPanelChange(): Promise<void> {
    if (!this.isSupervisor) await this.refreshOutstanding();
  }

  // What is shown ---------------------------------------------------------------------------------------------------

  #isWanted = ({ customer }: ListedInvoice): boolean =>
    this.CustomerFilter === 'All' || customer.InTodayRoute === 1;

  #count(): void {
    const { readAt, utils } = this;
    const open = this.itemStore.allRows.filter(this.#isWanted);
    const count = (filter: InvoiceFilter): Total => {
      const isLeft = invoiceTest(filter);
      const left =
        filter === 'InProcess'
          ? this.inProcessInvoiceStore.allRows.filter(this.#isWanted)
          : open.filter((invoice) => isLeft(invoice, readAt));
      return totalOf(left, utils.moneyRound);
    };
    this.totals = {
      TotalInvoices: count('TotalInvoices'),
      DueInvoices: count('DueInvoices'),
      NearDueInvoices: count('NearDueInvoices'),
      InProcess: count('InProcess'),
    };
  }

  applyOutstandingInvoiceFilter(): void {
    const { OutstandingInvoiceFilterValue: filter, readAt, searchText, store } = this;
    const isLeft = invoiceTest(filter);
    store.clearFilter(true);
    store.filter((invoice) => this.#isWanted(invoice) && isLeft(invoice, readAt));
    if (searchText) store.search(invoiceSearch[this.core.LangTag](words(searchText)));
  }

  geTitlebarSearchData(text: string): void {
    this.searchText = text;
    this.applyOutstandingInvoiceFilter();
  }

  /** Wide screens show a search field in the foot. */
  onOutstandingInvoiceFilterInput({ key, value }: LabelChange): void {
    if (key === 'invoiceSearch') this.geTitlebarSearchData(value);
  }

  orderBy(order: OrderNumber): void {
    this.order = order;
    this.itemStore.sort(invoiceOrders[order]);
    this.inProcessInvoiceStore.sort(invoiceOrders[order]);
  }

  async #chooseOrder(anchor: Element | undefined): Promise<void> {
    const chosen = await this.core.showMenuList({
      anchor,
      rows: ([1, 2, 3, 4, 5] as const).map((order) => ({ order, name: this.text(texts[`order${order}`]) })),
      value: this.order,
      valueField: 'order',
      displayField: 'name',
      title: this.text(texts.sortBy),
    });
    if (chosen) this.orderBy(chosen.order);
  }

  // Taps ------------------------------------------------------------------------------------------------------------

  async onOutstandingInvoiceLabelTap({ element, key }: KeyTap): Promise<void> {
    if (isInvoiceFilter(key)) this.OutstandingInvoiceFilterValue = key;
    else if (key === 'All' || key === 'Planned') this.CustomerFilter = key;
    else if (key === 'orderBy') return this.#chooseOrder(element);
    else if (key === 'Print') return this.printOutstandingInvoices();
    else if (key === 'Refresh') return this.RefreshSupervisorCollectionPlan();
    else if (key === 'filterCollectionPlan') return this.ApplySupervisorCollectionPlanDynamicFilter();
    this.#count();
    this.applyOutstandingInvoiceFilter();
  }

  /** Whether a tap on the invoice does anything. In his shop a customer pays by the collection itself. */
  isCollected({ CustomerID }: ListedInvoice): boolean {
    const { isInShop, isSupervisor, menu, OutstandingInvoiceFilterValue: filter, tolka } = this;
    if (isInShop || isSupervisor || filter === 'InProcess') return false;
    if (tolka.getSetting('CustomerSessionMode', NO_SESSION) !== NO_SESSION) return false;
    return (
      allows(tolka.getSetting(PLAN, 0), menu.menuLevel) ||
      allows(tolka.getCustomerSetting(PLAN, CustomerID, 0), menu.menuLevel)
    );
  }

  async onItemListItemTap({ key, record }: RecordTap<ListedInvoice>): Promise<void> {
    if (key !== 'collectionScreen' || !this.isCollected(record)) return;
    const rule = this.tolka.getCustomerSetting(PLAN, record.CustomerID, 0);
    if (!allows(rule, this.menu.menuLevel)) return this.core.showMessage(`Not${PLAN}`);
    await this.openCollectionScreen(record);
  }

  async openCollectionScreen(invoice: ListedInvoice): Promise<void> {
    const { CustomerID, InvoiceNumber, InvoiceType, LineOfBusinessID } = invoice;
    await this.core.addPanel('sales-collection', {
      CustomerID,
      InvoiceNumber,
      InvoiceType,
      isFromCollectionPlan: true,
      LineOfBusinessID: LineOfBusinessID ?? -1,
    });
  }

  /** What is in view, on paper. */
  async printOutstandingInvoices(): Promise<void> {
    if (this.tolka.isHoliday()) return this.core.showMessage('NoPrivilegeToAccess');
    const { rows } = this.store;
    const { value: TotalRemainingVal } = totalOf(rows, this.utils.moneyRound);
    const OutstandingInvoiceTable = rows.map(({ customer, ...invoice }) => ({
      ...customer,
      ...invoice,
      InvoiceDate: toTolkaDate(invoice.InvoiceDate),
      InvoiceDueDate: toTolkaDate(invoice.InvoiceDueDate),
      TotalRemainingVal,
    }));
    await this.app.printing.printPaper({
      layout: LAYOUT,
      needs: ['OutstandingInvoiceTable'],
      read: async () => ({ OutstandingInvoiceTable }),
    });
  }

  // The supervisor's plan -------------------------------------------------------------------------------------------

  async RefreshSupervisorCollectionPlan(): Promise<void> {
    const told = await this.plan.refresh();
    if (!told.ok) return this.core.showMessage('InvalidConnection');
    this.#show(this.plan.invoices);
  }

  async ApplySupervisorCollectionPlanDynamicFilter(): Promise<void> {
    if (await this.plan.askFilter()) this.#show(this.plan.invoices);
  }
}

const PLAN = 'AllowCreditCollectionThroughCollectionPlan';
