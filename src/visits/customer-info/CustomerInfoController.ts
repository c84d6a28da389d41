/**
 * The card of one customer: what he owes, what was last done with him and by whom, and how to reach him. Merchandisers see
 * their own kinds of documents. Of customers out of use, and of a colleague's, the device knows less and shows that.
 */
import type { AppType } from '../../app.ts';
import { type CustomerDashboard, getCustomerDashboardValue } from '../../core/product/customerDashboard.ts';
import { uncountedAmount } from '../../core/product/ledger.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { ordersOnCredit } from '../../ui/figures/credit.ts';
import { type LastDocument, lastDocuments, lastVisit, lastVouchers } from './lastDocuments.ts';
import { getInactiveCustomer, getKnownCustomer, getLastVoucher, type KnownCustomer } from './queries.ts';

/** A customer as far as he is known: a colleague's comes from the company, with fewer columns. */
export type CardCustomer = Partial<KnownCustomer> & Pick<KnownCustomer, 'CustomerID'>;

export interface CustomerInfoConfig {
  /** The visited customer unless said otherwise. */
  CustomerID?: number;
  /** A customer whom the device does not know. */
  customer?: CardCustomer;
  /** What the company has told of his last documents, where that is newer than what the device knows. */
  dashboard?: CustomerDashboard;
}

/** The kind of card that each app shows. Others have none. */
const CARDS: Partial<Record<AppType, 'sales' | 'merchandising'>> = {
  Tolka: 'sales',
  TolkaPlus: 'sales',
  KySupervisor: 'sales',
  KyMerchandising: 'merchandising',
};

export class CustomerInfoController extends ScreenController<CustomerInfoConfig> {
  customerData!: CardCustomer;
  /** The part of his balance that the company does not know yet. */
  CustomerInProcessBalance = 0;
  LastVisit: Pick<LastDocument, 'date' | 'by'> | undefined;
  documents: readonly LastDocument[] = [];

  async initPanel({ CustomerID, customer }: CustomerInfoConfig) {
    const { core, data } = this;
    const id = CustomerID ?? customer?.CustomerID ?? core.getIntSetting('VisitCustomerID', 0);
    if (!CARDS[core.hhType]) return this.refuse();
    const isFound = await core.busy('LoadingItem', () =>
      data.transaction((tx) => this.#read(tx, id, customer)),
    );
    if (!isFound) return this.refuse('customerNotHere');
    this.changeLanguage();
    return undefined;
  }

  /** The open card is asked for again, maybe for another customer. */
  refreshPanel(config: CustomerInfoConfig) {
    this.config = config;
    return this.initPanel(config);
  }

  changeLanguage(): void {
    const { CustomerNumber: subtitle = '' } = this.customerData;
    this.titlebar = {
      title: this.lan(this.customerData, 'CustomerDesc'),
      subtitle,
      ...(this.#canEdit && { option2: 'editCustomer', icons: { editCustomer: 'edit' } }),
    };
  }

  /** Whether the customer has a record here that the user may correct. */
  get #canEdit(): boolean {
    return (
      !this.config.customer &&
      this.customerData.CustomerBalance !== undefined &&
      this.menu.offers('tolka-customeredit')
    );
  }

  onTitlebarButtonTap(key: string): unknown {
    const { CustomerID } = this.customerData;
    return key === 'editCustomer' && this.core.addPanel('tolka-customeredit', { CustomerID });
  }

  async onPanelChange(): Promise<void> {
    const { CustomerID } = this.customerData;
    // What somebody else has read of him stays as it was told.
    if (this.config.customer) return;
    await this.data.transaction((tx) => this.#read(tx, CustomerID, undefined));
    this.changeLanguage();
  }

  async #read(tx: Transaction, id: number, given: CardCustomer | undefined): Promise<boolean> {
    const { core, tolka } = this;
    const known = given ?? (await getKnownCustomer(tx, id)) ?? (await getInactiveCustomer(tx, id));
    if (!known) return false;
    this.customerData = known;
    this.CustomerInProcessBalance = await uncountedAmount(
      tx,
      { table: 'bfrdCustomer', key: { CustomerID: id } },
      'CustomerBalance',
    );
    if (CARDS[core.hhType] === 'merchandising') {
      this.documents = lastVouchers(await getLastVoucher(tx, id));
      return true;
    }
    const ownerData = await tolka.getOwner(tx);
    const customerDashboardData = this.config.dashboard ?? (await getCustomerDashboardValue(tx, id));
    this.LastVisit = lastVisit(this, customerDashboardData, ownerData);
    this.documents = lastDocuments(this, customerDashboardData, ownerData);
    return true;
  }

  /** Whether the card tells what he owes: that is for those who sell to him, and collect. */
  get hasAccount(): boolean {
    return CARDS[this.core.hhType] === 'sales' && this.customerData.CustomerBalance !== undefined;
  }

  /** The amount for which he may still buy; nothing for a customer without credit. */
  get creditLeft(): number | undefined {
    const { CustomerBalance = 0, CustomerCreditLimit: limit } = this.customerData;
    return limit ? limit - CustomerBalance - ordersOnCredit(this, this.customerData) : undefined;
  }
}
