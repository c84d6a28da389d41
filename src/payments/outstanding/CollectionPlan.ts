/** What the salesmen of a supervisor have to collect, as the company has told it last, and whose invoices of it she sees. */
import type { App } from '../../app.ts';
import { readTeam } from '../../core/product/askTeam.ts';
import {
  askCollectionPlan,
  isOf,
  type PlanCustomer,
  type PlanInvoice,
  planCustomers,
  planInvoices,
  type Whose,
} from '../../core/product/collectionPlan.ts';
import type { Outcome } from '../../data/outcomes.ts';
import { askWhose } from '../../ui/dynamic-filter/askWhose.ts';
import type { ListedInvoice } from './queries.ts';

export class CollectionPlan {
  readonly #app: App;
  #customers: readonly PlanCustomer[] = [];
  #invoices: readonly PlanInvoice[] = [];
  /** Whose invoices she sees until she chooses others: in a shop, those of its customer. */
  readonly #usual: Whose;
  #whose: Whose;
  /** When the company has told it; nothing before it ever has. */
  updatedAt: string | undefined;

  constructor(app: App) {
    this.#app = app;
    const visited = app.core.getIntSetting('VisitCustomerID', 0);
    this.#usual = visited ? { customers: [visited] } : {};
    this.#whose = this.#usual;
  }

  get FilterIsChanged(): boolean {
    return this.#whose.owners !== undefined || this.#whose.customers !== undefined;
  }

  /** What the filter leaves, each invoice once. */
  get invoices(): ListedInvoice[] {
    const found = new Map<string, ListedInvoice>();
    for (const invoice of this.#invoices.filter(isOf(this.#whose))) {
      const name = `${invoice.InvoiceType} ${invoice.InvoiceNumber}`;
      if (!found.has(name)) found.set(name, { ...invoice, customer: invoice });
    }
    return [...found.values()];
  }

  /** As it was told last. */
  async read(): Promise<void> {
    const told = await planCustomers(this.#app);
    this.#customers = told?.customers ?? [];
    this.#invoices = told ? await planInvoices(this.#app) : [];
    this.updatedAt = told?.toldAt;
  }

  /** As it is now. What she has filtered before is shown whole again. */
  async refresh(): Promise<Outcome<object>> {
    const asked = await askCollectionPlan(this.#app);
    if (!asked.ok) return asked;
    this.#whose = this.#usual;
    await this.read();
    return asked;
  }

  /** Lets the supervisor choose whose invoices she sees. Answers whether she has. */
  async askFilter(): Promise<boolean> {
    const listed = { salesmen: await readTeam(this.#app), customers: this.#customers };
    const whose = await askWhose(this.#app, listed, this.#whose);
    if (whose) this.#whose = whose;
    return whose !== undefined;
  }
}
