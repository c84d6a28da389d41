/** The invoices that the visited customer still has to get. The company lists them; one is opened to say what he has got of it. */
import type { Text } from '../../base/translations.ts';
import type { Right } from '../../core/product/privileges.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { type Failure, tellWhy } from '../../data/outcomes.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { ListOrder } from '../../ui/pick-list/ListOrder.ts';
import { orderNames } from '../../ui/pick-list/orderNames.ts';
import {
  fetchInvoices,
  fetchLines,
  type InvoiceToDeliver,
  proofOf,
  readProofs,
} from './invoicesToDeliver.ts';

/** By the numbers that the company knows these orders by. */
const orders: readonly { name: Text; field: keyof InvoiceToDeliver; way: 'ASC' | 'DESC' }[] = [
  { name: orderNames.newest, field: 'InvoiceDate', way: 'DESC' },
  { name: orderNames.oldest, field: 'InvoiceDate', way: 'ASC' },
  { name: orderNames.numberDown, field: 'InvoiceNumber', way: 'DESC' },
  { name: orderNames.numberUp, field: 'InvoiceNumber', way: 'ASC' },
  { name: orderNames.valueDown, field: 'InvoiceTotalVal', way: 'DESC' },
  { name: orderNames.valueUp, field: 'InvoiceTotalVal', way: 'ASC' },
];

const invoiceSearch = searchBy<InvoiceToDeliver>(({ InvoiceNumber }) => [InvoiceNumber]);

export class InvoiceDeliveryController extends ScreenController {
  readonly CustomerID = this.core.getIntSetting('VisitCustomerID', 0);
  readonly invoicesStore = new RecordStore<InvoiceToDeliver>();
  readonly order = new ListOrder(
    this,
    orders.map(({ name }) => name),
  );
  typed = '';
  isLoading = false;
  /** When the company has told what there is; nothing until then. */
  askedAt: Date | undefined;
  /** Why it has not, the last time. */
  failure: Failure | undefined;

  right = (): Right => ({ makes: ['PROOFOFDLVRY'] });

  initPanel(): unknown {
    if (!this.CustomerID) return this.refuse('notAtCustomer');
    this.run(() => this.getInvoicesForDelivery());
    return true;
  }

  /** What was listed stays where the company does not answer. */
  async getInvoicesForDelivery(): Promise<void> {
    if (this.isLoading) return;
    this.isLoading = true;
    const found = await fetchInvoices(this.app, this.CustomerID).finally(() => {
      this.isLoading = false;
    });
    this.failure = found.ok ? undefined : found;
    if (!found.ok) return;
    this.askedAt = this.now();
    this.#show(found.value);
  }

  #show(invoices: readonly InvoiceToDeliver[]): void {
    this.invoicesStore.load(invoices);
    this.#narrow();
  }
  #narrow(): void {
    const { invoicesStore: store, order, typed } = this;
    const { field, way } = orders[order.OrderID]!;
    store.clearFilter(true);
    store.sort([field], way);
    if (typed) store.search(invoiceSearch(typed));
  }

  /** One was delivered. Whoever has brought several goes on with the next. */
  async onPanelChange(): Promise<void> {
    const { allRows } = this.invoicesStore;
    if (allRows.length === 0) return;
    const proofs = await this.data.transaction(readProofs);
    const open = allRows.filter((invoice) => !proofOf(proofs, invoice));
    if (open.length === 0) this.core.removePanel(this);
    else this.#show(open);
  }

  /** How old the list is, is drawn anew. */
  refreshInterval(): void {
    this.core.redraw();
  }

  geTitlebarSearchData(text: string): void {
    this.typed = text;
    this.#narrow();
  }

  /** Opens the invoice whose paper he holds. */
  async readBarcode(code: string): Promise<void> {
    const found = this.invoicesStore.allRows.find(({ InvoiceNumber }) => InvoiceNumber === code);
    if (found) await this.open(found);
    else await this.core.showMessage('InvalidBarcode', [code]);
  }

  async onInvoicesLabelLabelTap({ element, key }: KeyTap): Promise<void> {
    if (key === 'Refresh') {
      await this.getInvoicesForDelivery();
      if (this.failure) await tellWhy(this.core, this.failure);
    } else if (key === 'OrderBy') {
      await this.order.ask(element);
      this.#narrow();
    }
  }

  onInvoicesListItemTap({ record }: RecordTap<InvoiceToDeliver>): Promise<void> {
    return this.open(record);
  }

  async open(invoice: InvoiceToDeliver): Promise<void> {
    const { app, core } = this;
    const found = await core.busy('Loading', () => fetchLines(app, invoice));
    if (!found.ok) return tellWhy(core, found);
    if (found.value.length === 0) return core.showMessage('InvoiceNotTold', [invoice.InvoiceNumber]);
    await core.addPanel('sales-invoicedeliverydetails', { invoice, lines: found.value });
  }
}
