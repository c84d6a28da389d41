/**
 * What customers owe, by how old it is: first the customers of an interval, then the invoices of one of them. At a customer's it begins with
 * his. The intervals are the company's, and come with whatever opens the screen.
 */
import { sumOf } from '../../base/arrays.ts';
import { readObject } from '../../base/encodings.ts';
import { namesOf } from '../../base/names.ts';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import { type AgingInterval, belongsTo } from '../../core/product/creditAging.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { exact } from '../../core/utils/numbers.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { intervalName } from '../../ui/figures/creditAging.ts';
import { AgingIntervals, type FilledInterval } from './AgingIntervals.ts';
import { type AgedInvoice, type Debtor, getCreditAging, getDebtors } from './queries.ts';
import texts from './texts.ts';

interface CreditAgingConfig {
  creditAgingKPIConfig?: {
    creditAgingKPIDetails: {
      /** How the company wants it: a JSON object with `AgingCalculation` and `NumberOfFractionDigits`. */
      ParamJson?: string | null;
      IntervalPeriod: AgingInterval[];
    };
  };
}

/** A customer with what he owes of one interval. */
export interface AgedCustomer extends Debtor {
  /**
   * In the list of customers these are his invoices of that interval alone. At a visit
   * `refreshPanel` puts all his outstanding ones here, and `#showCustomer` divides them.
   */
  intervalCreditAgingData: AgedInvoice[];
  intervalCreditAgingValue: number;
}

export const CUSTOMERS = 'creditAgingContainer';
export const INVOICES = 'customerCreditAgingContainer';

const customerSearch = searchBy<Debtor>((one) => [...namesOf(one, 'CustomerDesc'), one.CustomerNumber]);
const invoiceSearch = searchBy<AgedInvoice>(({ InvoiceNumber }) => [InvoiceNumber]);

/**
 * Two `AgingIntervals` hold what is seen: one has customers as rows, the other the invoices of
 * `header`. The name of the open page decides which of them taps and searches go to. `initPanel`
 * has to store the intervals before `refreshPanel` runs, because `#fill` goes through them.
 */
export class CreditAgingDetailsController extends ScreenController<CreditAgingConfig> {
  readonly selectedInterval = new AgingIntervals<AgedCustomer>();
  readonly selectedInvoiceInterval = new AgingIntervals<AgedInvoice>();
  /** Whose invoices are shown. */
  header: AgedCustomer | undefined;
  /**
   * Kept because choosing another interval clears the filter, after which the same text is
   * searched for again.
   */
  typed = '';

  #intervals: readonly AgingInterval[] = [];
  AgingCalculation = 0;
  /** Of the amounts here. */
  decimals = 0;

  async initPanel(config: CreditAgingConfig) {
    const details = config.creditAgingKPIConfig?.creditAgingKPIDetails;
    if (!details?.IntervalPeriod?.length) return this.refuse('MissingData');
    this.#intervals = details.IntervalPeriod;
    const { AgingCalculation, NumberOfFractionDigits } = readObject(details.ParamJson);
    this.AgingCalculation = Number(AgingCalculation);
    // A wanted 0 counts, as `??` falls back to `moneyRound` just for null or undefined.
    this.decimals = Number(NumberOfFractionDigits ?? this.utils.moneyRound);
    return this.refreshPanel();
  }

  /** Reads anew what is owed: he may have paid since. */
  async refreshPanel(): Promise<void> {
    const { core, customer, data } = this;
    // At a visit the invoices of that customer are shown directly; otherwise the customers come
    // first.
    const isVisit = core.getIntSetting('menuLevel', JourneyLevel.Company) === JourneyLevel.Customer;
    const visited = core.getIntSetting('VisitCustomerID', 0);
    await core.busy('LoadingItem', async () => {
      if (isVisit) {
        const [invoices, debtor] = await data.transaction(
          async (tx) =>
            [
              await customer.getCustomerOutstandingInvoice(tx, visited),
              await customer.getCustomer(tx, visited),
            ] as const,
        );
        if (debtor) this.#showCustomer(withInvoices(debtor, invoices));
      } else {
        const [invoices, debtors] = await data.transaction(
          async (tx) => [await getCreditAging(tx), await getDebtors(tx)] as const,
        );
        // Closes page after page until none is left to close. `#showCustomers` opens the list only
        // where no page is open, so it relies on this.
        while (await this.closePage());
        this.#showCustomers(invoices, debtors);
      }
    });
  }

  /** Whose invoices are looked at, and of which days, stays. */
  async onPanelChange(): Promise<void> {
    // Taken before the refresh, which may close the page. There is nothing to restore if no
    // invoices were open, or if the refresh has shown them itself, as at a visit. Otherwise the
    // customer is looked up by his ID, since the refresh has made new records; if he is no longer
    // in the interval, the list stays.
    const { header, page, selectedInterval } = this;
    await this.refreshPanel();
    if (page?.name !== INVOICES || this.page?.name === INVOICES || !header) return;
    const now = selectedInterval.store.allRows.find(({ CustomerID }) => CustomerID === header.CustomerID);
    if (now) this.#showCustomer(now, selectedInterval.intervalFilterID);
  }

  /**
   * Serves both pages: `rowsOf` makes customers of the invoices or leaves them as they are. The
   * value is summed from the invoices, not from the rows, so 30 and 20 owed by one customer give
   * one row and a value of 50.
   */
  #fill<Row>(
    invoices: readonly AgedInvoice[],
    rowsOf: (invoices: AgedInvoice[]) => Row[],
  ): FilledInterval<Row>[] {
    // Read once, so that all intervals are measured from the same moment.
    const now = this.now();
    return this.#intervals.map((interval) => {
      const own = invoices.filter(belongsTo(interval, this.AgingCalculation, now));
      return { ...interval, rows: rowsOf(own), value: owedOf(own) };
    });
  }

  #showCustomers(invoices: readonly AgedInvoice[], debtors: readonly Debtor[]): void {
    const known = new Map(debtors.map((debtor) => [debtor.CustomerID, debtor]));
    const intervals = this.#fill(invoices, (own) => {
      // A `Map` keeps the order of insertion, so customers appear in the order of their first
      // invoice within the interval.
      const byCustomer = new Map<number, AgedInvoice[]>();
      for (const invoice of own) {
        const his = byCustomer.get(invoice.CustomerID);
        if (his) his.push(invoice);
        else byCustomer.set(invoice.CustomerID, [invoice]);
      }
      return [...byCustomer].map(([CustomerID, his]) => withInvoices(known.get(CustomerID)!, his));
    });
    // Asks for the interval shown until now, so that a refresh stays there. If it has no rows any
    // more, `fill` goes to the first one that has.
    this.selectedInterval.fill(intervals, this.selectedInterval.intervalFilterID);
    if (!this.page) this.openPage({ name: CUSTOMERS });
  }

  /**
   * `wanted` is the interval he was chosen from. It is left out at a visit, where empty intervals
   * are shown as well.
   */
  #showCustomer(header: AgedCustomer, wanted?: number): void {
    this.header = header;
    const intervals = this.#fill(header.intervalCreditAgingData, (own) => own);
    // Of what he has chosen in the list he sees those invoices alone: of other days nothing is said here.
    const shown = wanted === undefined ? intervals : intervals.filter(({ rows }) => rows.length > 0);
    this.selectedInvoiceInterval.fill(shown, wanted);
    const subtitle = this.lan(header, 'CustomerDesc');
    const titlebar = { title: texts.customerCreditAging, subtitle, option2: 'titlebarSearch' };
    // If the page is open already, as after a refresh during a visit, replacing the title bar is
    // enough.
    if (this.page?.name === INVOICES) this.titlebar = titlebar;
    else this.openPage({ name: INVOICES, titlebar });
  }

  // What is said of them --------------------------------------------------------------------------------------------

  nameOf(interval: AgingInterval): string {
    return intervalName(this, interval, this.AgingCalculation);
  }

  /** With as many decimals as the company wants here. */
  money(value: number) {
    return this.utils.number(value, this.decimals, this.core.getSetting('CurrencySymbol'));
  }

  // Handlers --------------------------------------------------------------------------------------------------------

  get #shown(): AgingIntervals<AgedCustomer> | AgingIntervals<AgedInvoice> {
    return this.page?.name === INVOICES ? this.selectedInvoiceInterval : this.selectedInterval;
  }

  onIntervalFilterLabelTap({ key }: KeyTap): void {
    // The key carries the ID of the interval: 'interval2' gives 2.
    this.#shown.choose(Number(key.replace('interval', '')));
    this.geTitlebarSearchData(this.typed);
  }

  onCustomerListItemTap({ record }: RecordTap<AgedCustomer>): void {
    this.#showCustomer(record, this.selectedInterval.intervalFilterID);
  }

  geTitlebarSearchData(text: string): void {
    this.typed = text;
    this.#shown.store.clearFilter(true);
    // Branches on the page instead of using `#shown`, since customers are searched by name or
    // number and invoices by their number, each with a search typed for its own records.
    if (this.page?.name === INVOICES) this.selectedInvoiceInterval.store.search(invoiceSearch(text));
    else this.selectedInterval.store.search(customerSearch(text));
  }
}

/**
 * `exact` is applied once to the sum, not to each amount.
 */
const owedOf = (invoices: readonly AgedInvoice[]): number =>
  exact(sumOf(invoices, ({ RemainingVal }) => RemainingVal));

/**
 * Copies the debtor instead of adding to him, because he may be in several intervals: with 30 in
 * one and 50 in another he needs two records, each with its own invoices and value.
 */
const withInvoices = (debtor: Debtor, intervalCreditAgingData: AgedInvoice[]): AgedCustomer => ({
  ...debtor,
  intervalCreditAgingData,
  intervalCreditAgingValue: owedOf(intervalCreditAgingData),
});
