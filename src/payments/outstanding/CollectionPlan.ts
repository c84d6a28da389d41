/**
 * What the salesmen of a supervisor have to collect. The company tells it when she asks; until then the plan is as it was told last,
 * also without a network.
 */
import type { App } from '../../app.ts';
import type { Translations } from '../../base/translations.ts';
import { askFigures, keptFigures } from '../../core/product/keptFigures.ts';
import type { Done } from '../../data/outcomes.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import { asRows } from '../../data/sync/asRows.ts';
import {
  bit,
  dateTime,
  decimal,
  inLanguages,
  int,
  type Row,
  type Table,
  text,
} from '../../data/tables/table.ts';
import {
  type CheckListTab,
  type FilterRow,
  showDynamicFilter,
} from '../../ui/dynamic-filter/showDynamicFilter.ts';
import type { ListedInvoice } from './queries.ts';
import texts from './texts.ts';

// What the company tells, in three lists.

/** The salesmen. */
const SupOwnrs = { columns: { OwnerID: int, ...inLanguages('OwnerDesc') } };
/** Their customers, each as often as salesmen look after him. */
const DCP = { columns: { CustomerID: int, ...inLanguages('CustomerDesc') } };
/** What these owe, an invoice as often as salesmen may collect it. */
const SupOSInv = {
  columns: {
    ...{ OwnerID: int, CustomerID: int, CustomerNumber: text, ...inLanguages('CustomerDesc') },
    ...{ InTodayRoute: bit, InvoiceType: int, InvoiceNumber: text, InvoiceDate: dateTime },
    ...{ InvoiceDueDate: dateTime, InvoiceNearDueDate: dateTime.null, LineOfBusinessID: int.null },
    RemainingVal: decimal,
  },
};
type RowOf<Told extends { columns: Table['columns'] }> = Row<Table<Told['columns']>>;

interface Told {
  data: unknown;
  data1: unknown;
  data2: unknown;
}
const PLAN = 'SupOSInv';

/** Those who are checked in the filter; nothing where it leaves out nobody. */
type Selection = ReadonlySet<number | string> | undefined;

export class CollectionPlan {
  readonly #app: App;
  #salesmen: RowOf<typeof SupOwnrs>[] = [];
  #customers: RowOf<typeof DCP>[] = [];
  #invoices: RowOf<typeof SupOSInv>[] = [];
  #selectedOwners: Selection;
  #selectedCustomers: Selection;
  /** When the company has told it; nothing before it ever has. */
  updatedAt: string | undefined;

  constructor(app: App) {
    this.#app = app;
  }

  get FilterIsChanged(): boolean {
    return this.#selectedOwners !== undefined || this.#selectedCustomers !== undefined;
  }

  /** What the filter leaves, each invoice once. */
  get invoices(): ListedInvoice[] {
    const found = new Map<string, ListedInvoice>();
    for (const invoice of this.#invoices) {
      const { CustomerID, InvoiceNumber, InvoiceType, OwnerID } = invoice;
      if (this.#selectedOwners?.has(OwnerID) === false) continue;
      if (this.#selectedCustomers?.has(CustomerID) === false) continue;
      const name = `${InvoiceType} ${InvoiceNumber}`;
      if (!found.has(name)) found.set(name, { ...invoice, customer: invoice });
    }
    return [...found.values()];
  }

  /** As it was told last. */
  async read(): Promise<void> {
    const kept = await keptFigures<Told>(this.#app, PLAN);
    this.#salesmen = asRows(SupOwnrs, kept?.data, ['OwnerID']);
    this.#customers = asRows(DCP, kept?.data1, ['CustomerID']);
    this.#invoices = asRows(SupOSInv, kept?.data2, ['CustomerID', 'InvoiceNumber']);
    this.updatedAt = this.#salesmen.length > 0 ? kept?.toldAt : undefined;
  }

  /** As it is now. What was filtered before is shown whole again. */
  async refresh(): Promise<Done> {
    const operation = 'GetSupervisorDashboardCustomerCredit';
    const asked = await askFigures<Told>(this.#app, { kpiName: PLAN, operation });
    if (!asked.ok) return asked;
    this.#selectedOwners = undefined;
    this.#selectedCustomers = undefined;
    await this.read();
    return { ok: true };
  }

  /** Lets the supervisor choose whose invoices she sees. Answers whether she has. */
  async askFilter(): Promise<boolean> {
    const salesmen = this.#tab(texts.salesTeam, this.#salesmen, 'Owner', this.#selectedOwners);
    if (salesmen.FilterStore.totalCount === 0) {
      await this.#app.core.showMessage('NoDefinedDataToFilter');
      return false;
    }
    const customers = this.#tab(texts.customers, this.#customers, 'Customer', this.#selectedCustomers);
    const FilterList = customers.FilterStore.totalCount > 0 ? [salesmen, customers] : [salesmen];
    if (!(await showDynamicFilter(this.#app, { FilterList }))) return false;
    this.#selectedOwners = checkedIn(salesmen);
    this.#selectedCustomers = checkedIn(customers);
    return true;
  }

  /** Those of a kind, each once. */
  #tab(
    [english, arabic, french]: Translations,
    rows: readonly object[],
    kind: 'Owner' | 'Customer',
    selected: Selection,
  ): CheckListTab {
    const entries = new Map<number, FilterRow>();
    for (const row of rows as Record<string, number & string>[]) {
      const FilterID = row[`${kind}ID`]!;
      if (entries.has(FilterID)) continue;
      entries.set(FilterID, {
        FilterID,
        FilterDescLan1: row[`${kind}DescLan1`]!,
        FilterDescLan2: row[`${kind}DescLan2`]!,
        FilterDescLan3: row[`${kind}DescLan3`]!,
        isChecked: selected?.has(FilterID) === false ? 0 : 1,
      });
    }
    return {
      ...{ FilterDescLan1: english, FilterDescLan2: arabic, FilterDescLan3: french },
      ...{ Selected: kind === 'Owner' ? 1 : 0, filterType: 1 },
      FilterStore: new RecordStore(entries.values()),
    };
  }
}

const checkedIn = ({ FilterStore }: CheckListTab): Selection =>
  FilterStore.count === FilterStore.totalCount
    ? undefined
    : new Set(FilterStore.rows.map(({ FilterID }) => FilterID));
