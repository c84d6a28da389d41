/** Who buys at the counter: the company looks for him, or takes him up as a new one. */
import { html, type TemplateResult } from 'lit';
import type { Titlebar } from '../../../core/screens/screen.ts';
import { tellWhy } from '../../../data/outcomes.ts';
import { asRows } from '../../../data/sync/asRows.ts';
import { icon } from '../../../kit/icon.ts';
import { type KeyTap, type LabelChange, type LabelKeyup, label } from '../../../kit/label.ts';
import { list, type RecordTap } from '../../../kit/list.ts';
import { code } from '../../../kit/number.ts';
import { blank, clearKey, initials } from '../../../kit/parts.ts';
import { marked } from '../../../kit/search.ts';
import { type EndCustomer, endCustomers } from '../../model/header.ts';
import texts from '../endCustomers/texts.ts';
import { VoucherPage } from '../VoucherPage.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';

declare global {
  interface VoucherPages {
    endCustomers: EndCustomersPage;
  }
}

/**
 * The page holds no buyers of its own: the list is empty until the company answers a search, and
 * each answer replaces it. A buyer is then put on the voucher by chooseEndCustomer or opened on
 * the endCustomer page.
 */
export default class EndCustomersPage extends VoucherPage {
  /**
   * Shared by the field, the search, the marking of names in the rows and the registration of a
   * new buyer.
   */
  searchtext = '';
  POSCustomerStore: readonly EndCustomer[] = [];

  titlebar(): Titlebar {
    return { title: texts.whoBuys };
  }

  /** Has the company look for buyers. Without an answer, what was found before stays. */
  async getPOSCustomerOnline(SearchText: string): Promise<void> {
    const { core, sync } = this.screen;
    const standard = ['dbVersion'] as const;
    const asked = await sync.request<{ data: unknown }>('GetPOSCustomer', { SearchText }, { standard });
    if (!asked.ok) return tellWhy(core, asked);
    // An answer without buyers empties the list too, which makes NewCustomer the main button.
    this.POSCustomerStore = asRows(endCustomers, asked.reply.data, ['POSCustomerID']);
    if (this.POSCustomerStore.length === 0) await core.showMessage('NoResult');
  }

  // Handlers --------------------------------------------------------------------------------------------------------

  onPOSCustomersListItemTap = ({ key, record }: RecordTap<EndCustomer>): unknown => {
    // Opens the details without putting the buyer on the voucher. A tap anywhere else in the row
    // chooses him at once.
    if (key === 'CustomerInfo') return this.screen.pages.endCustomer.showCustomer(record);
    return chooseEndCustomer(this.screen, record);
  };

  onNewPOSCustomerLabelTap = async ({ key }: KeyTap): Promise<void> => {
    // Hands over what was typed, so that a number or name that was not found need not be entered
    // again.
    if (key === 'NewCustomer') this.screen.pages.endCustomer.register(this.searchtext);
    if (key === 'Search') await this.getPOSCustomerOnline(this.searchtext);
    // Null takes the buyer off the voucher, and the salesman still goes on to the items.
    if (key === 'Nobody') await chooseEndCustomer(this.screen, null);
  };

  /**
   * Only keeps the text. The company is asked on Enter, on the Search key or after a scan, not at
   * each letter.
   */
  onSearchChange = ({ value }: LabelChange): void => {
    this.searchtext = value;
  };

  onSearchKeyup = ({ event }: LabelKeyup): unknown =>
    event.key === 'Enter' ? this.getPOSCustomerOnline(this.searchtext) : undefined;

  readBarcode(scan: string): Promise<void> {
    // The scan is put into the search field as well, so it can be seen, corrected or carried over
    // to a new buyer.
    this.searchtext = scan;
    return this.getPOSCustomerOnline(scan);
  }

  // View ------------------------------------------------------------------------------------------------------------

  view(): TemplateResult {
    const { POSCustomerStore, screen } = this;
    const search = this.text(texts.search);
    // The key for nobody is offered only when there is a buyer to take off.
    const isChosen = screen.voucher.header.selectedPOSCustomerDetail !== null;
    return html`
      <div class="body">
        ${list({
          rows: POSCustomerStore,
          row: (customer) => this.#row(customer),
          key: ({ POSCustomerID }) => POSCustomerID!,
          tap: this.onPOSCustomersListItemTap,
          name: ({ POSCustomerName }) => POSCustomerName,
          blank: blank('user', this.text(texts.lookForHim), this.text(texts.lookForHimHint)),
        })}
      </div>
      <footer class="foot" ${label({
        tap: this.onNewPOSCustomerLabelTap,
        input: this.onSearchChange,
        keyup: this.onSearchKeyup,
      })}>
        <div class="entry">
          <input type="search" key="searchtext" .value=${this.searchtext} placeholder=${search}
            aria-label=${search} enterkeyhint="search" />
          ${clearKey(this.searchtext)}
          <button class="tool" key="Search" aria-label=${search}>${icon('search')}</button>
        </div>
        <div class="acts">
          ${isChosen ? html`<button class="btn" key="Nobody">${this.text(texts.nobody)}</button>` : ''}
          <button class="btn ${POSCustomerStore.length === 0 ? 'main' : ''}" key="NewCustomer">${icon('addUser')}${this.text(texts.newCustomer)}</button>
        </div>
      </footer>`;
  }

  #row({ POSCustomerMobileNo, POSCustomerName: name }: EndCustomer): TemplateResult {
    // The info button stands beside the row's button and not within it, because HTML does not
    // allow one button inside another.
    return html`<div class="branch" style="--depth: 0">
      <button class="row" key="Record">
        <span class="lead" aria-hidden="true">${initials(name)}</span>
        <span class="name">${marked(name, this.searchtext)}</span>
        <span class="meta">${code(POSCustomerMobileNo)}</span>
      </button>
      <button class="tool" key="CustomerInfo" aria-label=${this.text(texts.detailsOf, name)}>${icon('info')}</button>
    </div>`;
  }
}

/** Puts the buyer's name on the voucher. Its items come next. */
export async function chooseEndCustomer(screen: VoucherScreen, customer: EndCustomer | null): Promise<void> {
  // Null is passed on as it is. A buyer is copied, so the voucher does not share an object with
  // the list or the form, and choosing the same one twice gives two different objects.
  // addPOSCustomerOnline depends on this when it checks whether its buyer is still the chosen one.
  screen.voucher.change({ selectedPOSCustomerDetail: customer && { ...customer } });
  // The naming waits until the move to the items is done.
  await screen.lead('items');
  screen.nameVoucher();
}

/** Whether the visited customer is the account of a counter, at which anybody buys. */
export const isPOSCustomer = ({ tolka, voucher }: VoucherScreen): boolean =>
  tolka.getSetting('POSCustomerID', 0) === voucher.terms.CustomerID;
