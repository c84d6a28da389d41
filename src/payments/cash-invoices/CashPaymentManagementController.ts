/**
 * Whether cash invoices are paid, invoice by invoice: the salesman delays a payment that he has not got after all, and takes the money for what
 * was left unpaid.
 */
import { sumOf } from '../../base/arrays.ts';
import { diffDays, toTolkaDate } from '../../base/dates.ts';
import type { LangTag } from '../../core/locale/Locale.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy, words } from '../../kit/search.ts';
import { delayPayment } from './delayPayment.ts';
import { type CashInvoice, getInvoicesStore } from './queries.ts';

export interface ListedInvoice extends CashInvoice {
  /** It should have been paid by now. */
  isOverDueInv: boolean;
}

/**
 * The keys serve as filter names, as keys of the chips and as names of their texts. Their order
 * matters too: the view takes the totals apart by position, as paid, unpaid and all.
 */
const tests = {
  Paid: ({ InvoiceIsUnpaid }: CashInvoice) => InvoiceIsUnpaid === 0,
  UnPaid: ({ InvoiceIsUnpaid }: CashInvoice) => InvoiceIsUnpaid === 1,
  All: () => true,
};
export type InvoiceFilter = keyof typeof tests;
export const invoiceFilters = Object.keys(tests) as InvoiceFilter[];

/**
 * A customer without a description in the chosen language is found by the one in Lan1.
 */
const searchIn = (langTag: LangTag) =>
  searchBy<ListedInvoice>((invoice) => [
    invoice[`CustomerDesc${langTag}`] || invoice.CustomerDescLan1,
    invoice.CustomerNumber,
    invoice.InvoiceNumber,
  ]);
const invoiceSearch: Record<LangTag, ReturnType<typeof searchIn>> = {
  Lan1: searchIn('Lan1'),
  Lan2: searchIn('Lan2'),
  Lan3: searchIn('Lan3'),
};

/**
 * The store keeps every loaded invoice. Filter and search narrow the rows that are drawn, while
 * the totals are taken from all of them.
 */
export class CashPaymentManagementController extends ScreenController {
  readonly invoicesStore = new RecordStore<ListedInvoice>();
  cashPaymentManagementFilterValue: InvoiceFilter = 'Paid';
  searchText = '';

  /** The customer who is visited; on the road they are everybody's. */
  get isInShop(): boolean {
    return this.core.getIntSetting('VisitCustomerID', 0) !== 0;
  }

  async initPanel(): Promise<unknown> {
    // Refused before anything is loaded.
    if (this.tolka.isHoliday()) return this.refuse('NoPrivilegeToAccess');
    await this.core.busy('LoadingItem', () => this.refreshCashPaymentManagemen());
    return this.invoicesStore.totalCount > 0 || this.refuse('NoInvoices');
  }

  /** A payment was delayed, or another document has paid. */
  onPanelChange = (): Promise<void> => this.refreshCashPaymentManagemen();

  async refreshCashPaymentManagemen(): Promise<void> {
    const { core, data, tolka } = this;
    const customerId = core.getIntSetting('VisitCustomerID', 0);
    const invoices = await data.transaction((tx) => getInvoicesStore(tx, customerId));
    // Read once, so that all invoices are measured against the same moment.
    const now = this.now();
    // With 0 days, the default, an unpaid invoice is overdue on the day it was made; with 7 it is
    // from the seventh day on. A paid one never is.
    const days = tolka.getSetting('UnpaidPaymentsDueDays', 0);
    this.invoicesStore.load(
      invoices.map((invoice) => ({
        ...invoice,
        isOverDueInv:
          invoice.InvoiceIsUnpaid === 1 && diffDays(now, toTolkaDate(invoice.InvoiceDate)!) >= days,
      })),
    );
    // The loaded rows have to be narrowed again, or the list would no longer match the chip and
    // the search text that the user left.
    this.applyCashPaymentManagemenFilter();
  }

  // What is shown ---------------------------------------------------------------------------------------------------

  applyCashPaymentManagemenFilter(): void {
    const { cashPaymentManagementFilterValue: filter, core, invoicesStore, searchText } = this;
    // Starts from the full list each time, then narrows by payment and after that by the words
    // looked for. An empty text leaves the search out.
    invoicesStore.clearFilter(true);
    invoicesStore.filter(tests[filter]);
    if (searchText) invoicesStore.search(invoiceSearch[core.LangTag](words(searchText)));
  }

  geTitlebarSearchData(text: string): void {
    this.searchText = text;
    this.applyCashPaymentManagemenFilter();
  }

  /** Of all invoices, whatever is looked for. */
  totalOf(filter: InvoiceFilter): { count: number; value: number } {
    const { invoicesStore, utils } = this;
    const invoices = invoicesStore.allRows.filter(tests[filter]);
    // Rounds each invoice before adding and the sum once more, which removes remainders such as
    // 0.1 + 0.2 = 0.30000000000000004. The full value counts even when part is collected: an
    // invoice of 69 with 39 left adds 69 to UnPaid.
    const value = sumOf(invoices, ({ InvoiceTotalVal }) => utils.toMoney(InvoiceTotalVal));
    return { count: invoices.length, value: utils.toMoney(value) };
  }

  // Taps ------------------------------------------------------------------------------------------------------------

  onCashPaymentManagementLabelTap({ key }: KeyTap): void {
    this.cashPaymentManagementFilterValue = key as InvoiceFilter;
    this.applyCashPaymentManagemenFilter();
  }

  /**
   * Neither branch reloads the list; onPanelChange does that once something has changed. Other
   * keys do nothing.
   */
  onInvoicesListItemTap = async ({ key, record }: RecordTap<ListedInvoice>): Promise<void> => {
    if (key === 'MarkasPaid') {
      const { CustomerID, InvoiceNumber, InvoiceType } = record;
      await this.core.addPanel('sales-cashinvoicepayment', { CustomerID, InvoiceNumber, InvoiceType });
    } else if (key === 'MarkasUnpaid') await delayPayment(this.app, record);
  };
}
