/** Asks which of his earlier invoices a customer means. The company tells all that is on it, so it has to be reached. */
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { type ListedInvoice, listKnownInvoices } from '../model/returns/readSoldBefore.ts';
import type { ReferencedInvoice } from '../model/returns/soldBefore.ts';
import { fetchInvoice, searchInvoices } from './companyInvoices.ts';
import { InvoiceFilter } from './InvoiceFilter.ts';

interface InvoicePickingConfig {
  customerData: Pick<Customer, 'CustomerID'>;
  /** The filter of the opener, which keeps what was searched for until the next time. */
  invoiceFilterInfo?: InvoiceFilter;
}

/**
 * Lists the invoices the device knows at first, and those of the company once a search there has
 * found some. It closes with the full invoice, which is fetched only when a row is tapped.
 */
export class InvoicePickingController extends ScreenController<InvoicePickingConfig, ReferencedInvoice> {
  filter = new InvoiceFilter();
  invoices: readonly ListedInvoice[] = [];

  async initPanel({ customerData, invoiceFilterInfo }: InvoicePickingConfig): Promise<void> {
    // The opener's filter is used itself and not copied, so what is typed here is still in it
    // after the screen has closed.
    this.filter = invoiceFilterInfo ?? this.filter;
    this.invoices = await this.core.busy('Loading', () =>
      this.data.transaction((tx) => listKnownInvoices(tx, customerData.CustomerID)),
    );
    this.filter.online = this.invoices.length === 0 ? 2 : 0;
    // A kept filter may still hold the answer to an earlier search. Without this reset it would
    // let every row through, though the list has just been read from the device.
    this.filter.noteAnswer(false);
  }

  get shown(): ListedInvoice[] {
    return this.invoices.filter(this.filter.shows);
  }

  onInvoiceFilterLabelTap = async ({ key, element }: KeyTap): Promise<void> => {
    if (key === 'onlineSearch') await this.#getOnlineInvoiceList();
    await this.filter.onTap(this, key, element);
  };

  onInvoiceFilterLabelChange = ({ key, value }: LabelChange): void => {
    if (key === 'filterText') this.filter.filterText = value;
  };

  async #getOnlineInvoiceList(): Promise<void> {
    // The text is trimmed for the question only, and the field keeps what was typed. This screen
    // offers no last day, so none is sent.
    const { filterDate, filterText } = this.filter;
    const search = { filterText: filterText.trim(), fromDate: filterDate, toDate: null, selectedItem: null };
    const found = await this.core.busy('Loading', () =>
      searchInvoices(this.app, 'GetInvoiceHistory', this.config.customerData.CustomerID, search),
    );
    // What is listed stays until there is something else.
    if (!found?.length) return;
    this.invoices = found;
    // From now on all found rows are shown until the text or a day changes. An invoice found by
    // its barcode would otherwise be hidden at once, since its number does not contain what was
    // typed.
    this.filter.noteAnswer(true);
  }

  onInvoiceListItemTap = async ({ record }: RecordTap<ListedInvoice>): Promise<void> => {
    const invoice = await this.core.busy('Loading', () =>
      fetchInvoice(this.app, 'GetInvoice', this.config.customerData.CustomerID, record),
    );
    // Without an invoice the screen stays open with its list, so the same row can be tapped again
    // once the company can be reached.
    if (invoice) this.close(invoice);
  };
}
