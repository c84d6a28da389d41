/** What was sold on a day, by items or by their categories. The salesman chooses the day, and how goods are counted. */
import { sumOf } from '../../base/arrays.ts';
import { toDateTolkaString } from '../../base/dates.ts';
import { namesOf } from '../../base/names.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { compareValues, RecordStore } from '../../data/RecordStore.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import type { DailySales, DisplayMode, SoldCategory, SoldItem } from '../../payments/dailySales.ts';
import { ListOrder } from '../../ui/pick-list/ListOrder.ts';
import { getInvoiceAndReturnDates } from './queries.ts';
import texts from './texts.ts';

export const REPORT = 'dailySalesContainer';
export const FILTER = 'filterContainer';

/** What is shown: a day (yyyyMMdd), and the unit in which its goods are counted. */
export interface ReportFilter {
  InvoiceDate: string;
  displayID: DisplayMode;
}

/** The places of the orders that go by names and numbers, and of the first that goes by quantities. */
const [BY_NAME, BY_NUMBER, LOWEST_FIRST] = [0, 1, 2];

const itemSearch = searchBy<SoldItem>((item) => [
  ...namesOf(item, 'ItemName'),
  item.ItemNumber,
  String(item.ItemID),
]);
const categorySearch = searchBy<SoldCategory>((category) => [
  ...namesOf(category, 'CategoryDesc'),
  category.CategoryNumber,
  String(category.CategoryID),
]);

export class DailySalesReportController extends ScreenController {
  readonly invoiceItemStore = new RecordStore<SoldItem>();
  readonly invoiceCategoryStore = new RecordStore<SoldCategory>();
  readonly order = new ListOrder(this, [texts.Name, texts.Number, texts.lowest, texts.highest]);
  /** What is listed. */
  listed: 'Item' | 'Category' = 'Item';
  searchText = '';

  /** Today, and each day on which something was sold or came back, the newest first. */
  days: readonly string[] = [];
  selected!: ReportFilter;
  /** What is chosen on the filter page. It counts when it is applied. */
  edited!: ReportFilter;
  /** The list that is open there. */
  editedList: 'Date' | 'Display' = 'Date';

  // Reading ---------------------------------------------------------------------------------------------------------

  async initPanel(): Promise<void> {
    const today: ReportFilter = { InvoiceDate: this.todayDate, displayID: 2 };
    this.#show(today, await this.#read(today));
    this.openPage({ name: REPORT });
  }

  get todayDate(): string {
    return toDateTolkaString(this.utils.getToday());
  }

  async #read({ displayID, InvoiceDate }: ReportFilter) {
    const days = await this.data.transaction(getInvoiceAndReturnDates);
    return { days, ...(await this.app.sales.getDailySalesData(InvoiceDate, displayID)) };
  }

  #show(selected: ReportFilter, { categories, days, items }: DailySales & { days: string[] }): void {
    this.selected = selected;
    this.days = [...new Set([this.todayDate, ...days])].sort().reverse();
    this.invoiceItemStore.load(items);
    this.invoiceCategoryStore.load(categories);
    this.sortStore();
  }

  /** Something was sold or cancelled since. */
  async onPanelChange(): Promise<void> {
    const { selected } = this;
    const sales = await this.#read(selected);
    if (this.selected === selected) this.#show(selected, sales);
  }

  // What is shown ---------------------------------------------------------------------------------------------------

  /** What all items come to. */
  get overall() {
    const { allRows } = this.invoiceItemStore;
    return {
      sold: sumOf(allRows, ({ TotalQty }) => TotalQty),
      bonus: sumOf(allRows, ({ TotalBonusQty }) => TotalBonusQty),
      free: sumOf(allRows, ({ TotalFreeQty }) => TotalFreeQty),
    };
  }

  sortStore(): void {
    this.#sort(this.invoiceItemStore, 'ItemName', 'ItemNumber', ['NetSales', 'FreeQty', 'BonusQty']);
    this.#sort(this.invoiceCategoryStore, 'CategoryDesc', 'CategoryNumber', [
      'CategoryNetSales',
      'CategoryFreeQty',
      'CategoryBonusQty',
    ]);
  }

  #sort<Row extends object>(
    store: RecordStore<Row>,
    name: string,
    number: keyof Row & string,
    quantities: (keyof Row & string)[],
  ): void {
    const { OrderID } = this.order;
    if (OrderID === BY_NAME) store.sort((a, b) => compareValues(this.lan(a, name), this.lan(b, name)));
    else if (OrderID === BY_NUMBER) store.sort([number]);
    else store.sort(quantities, OrderID === LOWEST_FIRST ? 'ASC' : 'DESC');
  }

  /** Names have another order in another language. */
  changeLanguage(): void {
    this.sortStore();
  }

  geTitlebarSearchData(text: string): void {
    this.searchText = text;
    this.invoiceItemStore.clearFilter();
    this.invoiceCategoryStore.clearFilter();
    if (!text) return;
    if (this.listed === 'Item') this.invoiceItemStore.search(itemSearch(text));
    else this.invoiceCategoryStore.search(categorySearch(text));
  }

  /** Wide screens show a search field in the foot. */
  onSearchInput({ value }: LabelChange): void {
    this.geTitlebarSearchData(value);
  }

  #endSearch(): void {
    this.core.endSearch();
    this.geTitlebarSearchData('');
  }

  async onDailySalesReportLabelTap({ element, key }: KeyTap): Promise<void> {
    if (key === 'radioButton') this.#openFilter();
    if (key !== 'salesValue') return;
    this.#endSearch();
    if (await this.order.ask(element)) this.sortStore();
  }

  onItemCategoryLabelTap({ key }: KeyTap): void {
    this.#endSearch();
    if (key === 'Item' || key === 'Category') this.listed = key;
  }

  // The filter page -------------------------------------------------------------------------------------------------

  #openFilter(): void {
    this.edited = this.selected;
    this.editedList = 'Date';
    this.openPage({ name: FILTER, titlebar: { title: texts.Filter } });
  }

  onFilterHeaderLabelTap({ key }: KeyTap): void {
    if (key === 'Date' || key === 'Display') this.editedList = key;
  }

  onFilterListItemTap({ record }: RecordTap<Partial<ReportFilter>>): void {
    this.edited = { ...this.edited, ...record };
  }

  /** What cannot be read is not applied: the report goes on telling of the day that it names. */
  async onFilterBottomLabelTap({ key }: KeyTap): Promise<void> {
    const { edited } = this;
    if (key === 'Apply') this.#show(edited, await this.#read(edited));
    await this.closePage();
  }
}
