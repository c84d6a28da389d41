/** Which of his earlier invoices the customer gives goods back from: one that the device knows, or the company does. */
import { html, nothing, type TemplateResult } from 'lit';
import { messages } from '../../../base/translations.ts';
import type { Titlebar } from '../../../core/screens/screen.ts';
import type { ShippingAddress } from '../../../data/tables/customerItems.ts';
import { type KeyTap, type LabelChange, type LabelKeyup, label } from '../../../kit/label.ts';
import { list, type RecordTap } from '../../../kit/list.ts';
import { blank, searchOrScan } from '../../../kit/parts.ts';
import { fetchInvoice, searchInvoices } from '../../earlier-invoices/companyInvoices.ts';
import { InvoiceFilter } from '../../earlier-invoices/InvoiceFilter.ts';
import { dayChips, invoiceRow } from '../../earlier-invoices/InvoicePickingView.ts';
import texts from '../../earlier-invoices/texts.ts';
import { readOffered } from '../../model/offerItems.ts';
import type { ItemToOffer } from '../../model/queries.ts';
import {
  type ListedInvoice,
  ListMode,
  listModeOf,
  listReturnable,
  readEarlierInvoice,
} from '../../model/returns/readSoldBefore.ts';
import type { ReferencedInvoice } from '../../model/returns/soldBefore.ts';
import { type VoucherAction, VoucherPage } from '../VoucherPage.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';

/**
 * Lists a customer's earlier invoices and turns the one that is picked into the content of a
 * return. The rows in `invoices` come from the device through `refreshInvoicePickerList` or from
 * the company through `getInvoicePickerOnline`, and whichever ran last has replaced the other's.
 * Day, text and address filters work on these rows in memory through `shown`, while the chosen
 * items go into the query itself, so a change of items needs a new read. A tap, or Enter on a
 * single match, leads to `onInvoicePickerListItemTap`, which fetches the whole invoice, hands it
 * to the screen and moves on to the items page. The item chooser and its chip at the end are
 * exported for other pages with the same filter.
 */
declare global {
  interface VoucherPages {
    invoicePicker: InvoicePickerPage;
  }
}

// Each entry holds the text in English, Arabic and French, in that order. The key is the one that
// `nothingLeft` names.
messages({
  InvoiceIsReturned: [
    'There is nothing left to return on this invoice',
    'لم يبقَ في هذه الفاتورة ما يمكن إرجاعه',
    'Il ne reste rien à retourner sur cette facture',
  ],
});

export default class InvoicePickerPage extends VoucherPage {
  /**
   * The object stays the same for the life of the page, but its fields are changed in place by the
   * handlers and by a scan.
   */
  readonly filter = new InvoiceFilter();
  /** Items, of which one has to be on the invoice. */
  filteredItems: readonly number[] = [];
  /** Where the goods went that a customer asks to give back. */
  ShippingAddressID: number | undefined;
  /**
   * Replaced as a whole by each read and never changed in place. Use `shown` for what the user
   * sees.
   */
  invoices: readonly ListedInvoice[] = [];
  /** For goods whose invoice nobody finds. */
  protected readonly otherWay: VoucherAction | undefined;
  /**
   * Typed as a plain string and open to subclasses, so that another kind of page can give its own
   * message for an invoice that leaves no rows.
   */
  protected readonly nothingLeft: string = 'InvoiceIsReturned';

  titlebar(): Titlebar {
    return { title: texts.whichInvoice };
  }

  get #customerId(): number {
    return this.screen.voucher.terms.CustomerID;
  }

  /**
   * Worked out anew at each use from the voucher's kind. Listing, searching and fetching all go by
   * it, so an invoice is looked up in the same way as it was listed.
   */
  get #mode(): ListMode {
    return listModeOf(this.screen.app, this.screen.voucher.kind);
  }

  /**
   * Both filters have to let an invoice through. While no address is chosen, the second one lets
   * all pass; with address 7 chosen, an invoice for address 9 drops out. The list is computed at
   * each call, so a changed filter needs no new read.
   */
  get shown(): ListedInvoice[] {
    const address = this.ShippingAddressID;
    return this.invoices
      .filter(this.filter.shows)
      .filter(({ ShippingAddressID }) => address === undefined || ShippingAddressID === address);
  }

  // What is listed --------------------------------------------------------------------------------------------------

  /** Such returns begin with the invoice. */
  async comesFirst(): Promise<boolean> {
    const { config, voucher } = this.screen;
    // The list is for returns from an invoice, and is passed over when the configuration has `rfi`
    // set or the voucher already holds a fetched request.
    const isAsked = voucher.kind.isReturnFromInvoice && !config.rfi && !voucher.header.fetchedRequest;
    // Read before the answer is given, so that the rows are there when the caller shows the page.
    if (isAsked) await this.refreshInvoicePickerList();
    return isAsked;
  }

  /** Another one may have been sold, or come back. */
  async reload(): Promise<void> {
    // Once the filter counts as answered, the rows are the company's. Reading the device again
    // would throw them away, so they are kept.
    if (!this.filter.isAnswered) await this.refreshInvoicePickerList();
  }

  async refreshInvoicePickerList(): Promise<void> {
    const { app, core, data } = this.screen;
    // The read runs in one transaction with the current customer, mode and items. `invoices` is
    // assigned after it has succeeded, so a failing read leaves the former list in place.
    this.invoices = await core.busy('LoadingItem', () =>
      data.transaction((tx) => listReturnable(app, tx, this.#customerId, this.#mode, this.filteredItems)),
    );
    // Marks the rows as the device's own, which lets `reload` read them again.
    this.filter.noteAnswer(false);
  }

  /** The company's findings take the place of what the device knows. */
  async getInvoicePickerOnline(): Promise<void> {
    const { app, core, voucher } = this.screen;
    const { filterDate, filterText, toFilterDate } = this.filter;
    // The plain history is asked for in device mode alone; the other modes use the operation for
    // return requests.
    const operation =
      this.#mode === ListMode.device ? 'GetInvoiceHistory' : 'GetInvoiceHistoryForReturnRequest';
    // The filter is sent along, so the company searches by it too. Items 12 and 40 go out as
    // "12,40"; with no items the join gives an empty text, which `||` turns into null. A voucher
    // without a line of business sends -1.
    const found = await core.busy('LoadingItem', () =>
      searchInvoices(app, operation, this.#customerId, {
        filterText: filterText.trim(),
        fromDate: filterDate,
        toDate: toFilterDate,
        selectedItem: this.filteredItems.join() || null,
        lineOfBusinessID: voucher.header.LOBID ?? -1,
      }),
    );
    // Without an answer the former rows stay, and the filter is not marked as answered. An empty
    // list is an answer too and does replace them.
    if (!found) return;
    this.invoices = found;
    this.filter.noteAnswer(true);
  }

  // The invoice -----------------------------------------------------------------------------------------------------

  /** Whether goods may still come back from it. */
  protected mayPick(_invoice: ListedInvoice): Promise<boolean> | boolean {
    // Here each invoice may be picked. A subclass can refuse with a plain boolean or with a
    // promise, since the tap handler awaits the result either way.
    return true;
  }

  /**
   * An arrow function in a field, because it is handed to the list as a callback and still has to
   * find its page. `readBarcode` does not call it, but Enter in the search field does, with a tap
   * made up for the purpose.
   */
  onInvoicePickerListItemTap = async ({ record }: RecordTap<ListedInvoice>): Promise<void> => {
    const { core } = this.screen;
    // Asked before the details are fetched, so a refusal costs neither a read nor a request.
    if (!(await this.mayPick(record))) return;
    const invoice = await core.busy('LoadingItem', () => this.getInvoicePickerDetail(record));
    if (!invoice) return;
    // There are three outcomes. If the screen takes nothing from the invoice, a message says so;
    // if it does but the item store has no rows, the message in `nothingLeft` appears; otherwise
    // the items page opens. The rows can be counted only after `returnFrom` has finished.
    if (!(await this.screen.returnFrom(invoice))) await core.showMessage('NoLoadedItems');
    else if (this.screen.itemStore.rows.length === 0) await core.showMessage(this.nothingLeft);
    else this.screen.show('items');
  };

  /** The whole invoice: from the device where that may know it, else from the company. */
  async getInvoicePickerDetail(header: ListedInvoice): Promise<ReferencedInvoice | undefined> {
    const { app, data, kind } = this.screen;
    // In company mode the device is not consulted at all, and the operation differs from the one
    // used as a fallback below.
    if (this.#mode === ListMode.company) {
      return fetchInvoice(app, 'GetInvoiceForReturnRequest', this.#customerId, header, kind.isReturnRequest);
    }
    const known = await data.transaction((tx) =>
      readEarlierInvoice(app, tx, this.#customerId, this.#mode, header, kind.isReturnRequest),
    );
    // The company is asked only when the device gave null or undefined.
    return known ?? fetchInvoice(app, 'GetInvoice', this.#customerId, header, kind.isReturnRequest);
  }

  // Handlers --------------------------------------------------------------------------------------------------------

  onInvoicePickerLabelTap = async ({ key, element }: KeyTap): Promise<void> => {
    // The checks stand side by side rather than as a chain. A key that matches none of them still
    // reaches the filter at the end, which is how the day chips are served.
    const { core, device } = this.screen;
    if (key === 'onlineSearch') {
      // An empty filter would put no limit on the search, so the user gets a message instead of a
      // request.
      if (this.filter.isEmpty) await core.showMessage('Warnning');
      else await this.getInvoicePickerOnline();
    }
    if (key === 'barcode') await device.showBarcodeScanner();
    if (key === 'itemsFilter') await this.#chooseItems();
    if (key === 'ShippingAddress') await this.#chooseAddress();
    // Without another way the optional key is undefined and matches no tapped key, so `tap` is not
    // called on a missing action.
    if (key === this.otherWay?.key) await this.otherWay.tap(this.screen, element);
    await this.filter.onTap(this.screen, key, element);
  };

  onInvoicePickerLabelChange = ({ key, value }: LabelChange): void => {
    // Kept as typed. Blanks around it are cut where the text is sent or tested, not here, so the
    // field does not change under the user's fingers.
    if (key === 'filterText') this.filter.filterText = value;
  };

  /** Enter takes the only one that is left, or asks the company when there is none. */
  onInvoicePickerLabelKeyup = async ({ key, event }: LabelKeyup): Promise<void> => {
    if (key !== 'filterText' || event.key !== 'Enter' || !this.filter.filterText.trim()) return;
    // With no row left `only` is undefined and the company is asked; with one row `others` is
    // empty and that invoice opens; with two or more nothing happens, because the choice is the
    // user's.
    const [only, ...others] = this.shown;
    if (!only) await this.getInvoicePickerOnline();
    else if (others.length === 0) await this.onInvoicePickerListItemTap({ key: 'invoice', record: only });
  };

  /** Only requests are parted by addresses: what is taken back at once lies at the visited one. */
  get #choosesAddress(): boolean {
    const { context, voucher } = this.screen;
    // The chip needs all three: a return request, a header whose address is still -1, and at least
    // one address to choose from.
    return (
      voucher.kind.isReturnRequest && voucher.header.ShippingAddressID === -1 && context.addresses.length > 0
    );
  }

  async #chooseAddress(): Promise<void> {
    const { context, tolka } = this.screen;
    const chosen = await tolka.showSearchableMenuList({
      rows: context.addresses,
      valueField: 'ShippingAddressID',
      displayField: 'ShippingAddressDesc',
      title: this.text(texts.address),
      value: this.ShippingAddressID,
    });
    // Closing the menu without a choice keeps the former address. No read follows, since `shown`
    // applies the address to the rows already held.
    if (chosen) this.ShippingAddressID = (chosen as ShippingAddress).ShippingAddressID;
  }

  async #chooseItems(): Promise<void> {
    const chosen = await chooseItems(this.screen, this.filteredItems);
    // An empty array is truthy and passes, so unticking all items clears the filter; undefined
    // leaves it alone. The read that follows is needed because the items are part of the query.
    if (!chosen) return;
    this.filteredItems = chosen;
    await this.refreshInvoicePickerList();
  }

  /**
   * The paper that the customer shows, whenever it was sold and whatever is on it. Where the device does not know it, the company
   * may.
   */
  async readBarcode(scan: string): Promise<void> {
    // The items are cleared before the read, as they would otherwise keep the scanned invoice out
    // of the list. The read also brings back the device's rows where the company's were shown.
    this.filteredItems = [];
    await this.refreshInvoicePickerList();
    const known = this.invoices.find((one) => [one.InvoiceNumber, one.InvoiceBarcode].includes(scan));
    Object.assign(this.filter, { filterDate: null, toFilterDate: null });
    // The paper may carry a barcode that differs from the number. If "998877" belongs to invoice
    // "A-15", the search text becomes "A-15"; an unknown scan is searched for as it is.
    this.filter.filterText = known?.InvoiceNumber ?? scan;
    if (!known) await this.getInvoicePickerOnline();
  }

  // View ------------------------------------------------------------------------------------------------------------

  view(): TemplateResult {
    // The same handlers serve the chips and the foot, while the list has a tap handler of its own.
    const { filter, otherWay, screen } = this;
    const on = label({
      tap: this.onInvoicePickerLabelTap,
      input: this.onInvoicePickerLabelChange,
      keyup: this.onInvoicePickerLabelKeyup,
    });
    // Taken once for the whole drawing, since the getter filters anew at each call. It fills the
    // list and also decides whether asking the company is the main button, which it is when no row
    // is left.
    const { shown } = this;
    const address = screen.context.addresses.find(
      ({ ShippingAddressID }) => ShippingAddressID === this.ShippingAddressID,
    );
    return html`
      <div class="chips" role="group" aria-label=${this.text(texts.filters)} ${on}>
        ${dayChips(screen, filter)}
        ${itemsChip(screen, this.filteredItems)}
        ${
          this.#choosesAddress
            ? html`<button class="chip" key="ShippingAddress" aria-pressed=${address !== undefined}>${
                address ? screen.lan(address, 'ShippingAddressDesc') : this.text(texts.address)
              }</button>`
            : nothing
        }
      </div>
      <div class="body">
        ${list({
          rows: shown,
          row: invoiceRow(screen, filter.filterText),
          key: ({ InvoiceNumber, InvoiceType }) => `${InvoiceType}/${InvoiceNumber}`,
          tap: this.onInvoicePickerListItemTap,
          blank: blank('invoice', this.text(texts.noInvoices), this.text(texts.noInvoicesHint)),
        })}
      </div>
      <footer class="foot" ${on}>
        ${searchOrScan('filterText', this.text(texts.search), filter.filterText, this.text(texts.scan))}
        <div class="acts">
          ${
            otherWay
              ? html`<button class="btn" key=${otherWay.key}>${this.text(otherWay.text)}</button>`
              : nothing
          }
          <button class="btn ${shown.length === 0 ? 'main' : ''}" key="onlineSearch">${this.text(texts.askCompany)}</button>
        </div>
      </footer>`;
  }
}

// What goods come back from is found by its items too --------------------------------------------------------------

const BARCODES = ['ItemUnitBarcode1', 'ItemUnitBarcode2', 'ItemUnitBarcode3', 'ItemUnitBarcode4'] as const;

/** One of the items that he chooses has to be on the invoice or the request. Nothing when he leaves them as they are. */
export async function chooseItems(
  screen: VoucherScreen,
  chosen: readonly number[],
): Promise<readonly number[] | undefined> {
  const { data, tolka, voucher } = screen;
  // Offers the items that this customer may see in returns, not those of the invoices listed.
  const items = await data.transaction((tx) => readOffered(tx, voucher.terms.CustomerID, 'ViewInReturn'));
  const answer = await tolka.showSearchableMenuList({
    rows: items,
    valueField: 'ItemID',
    displayField: 'ItemName',
    title: screen.text(texts.items),
    value: chosen,
    isMultiSelection: true,
    more: (row) => (row as ItemToOffer).ItemNumber,
    // A scan in the menu can match any of the four barcodes of an item.
    barcodes: (row) => BARCODES.map((column) => (row as ItemToOffer)[column]),
  });
  // With several choices allowed the menu's answer is used as a list of item ids and not as a row,
  // hence the cast.
  return answer as unknown as readonly number[] | undefined;
}

/**
 * Takes just the length of the list. With three items the chip is pressed and shows a bold 3; with
 * none it shows the bare word. Its key has to be handled by the page that draws it.
 */
export const itemsChip = (screen: VoucherScreen, { length }: readonly number[]): TemplateResult =>
  html`<button class="chip" key="itemsFilter" aria-pressed=${length > 0}>
    ${screen.text(texts.items)}${length > 0 ? html` <b>${length}</b>` : nothing}
  </button>`;
