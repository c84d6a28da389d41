/**
 * A customer pays invoices that he owes. The salesman chooses them, says how the customer pays, and confirms: in his shop, or from the list of
 * all that is owed.
 */
import { toTolkaString } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { Right } from '../../core/product/privileges.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Titlebar } from '../../core/screens/screen.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import { CustomerCode } from '../../documents/CustomerCode.ts';
import { askPayment } from '../../documents/charge.ts';
import { MoreKeys } from '../../documents/MoreKeys.ts';
import { dropUnusedPictures } from '../../documents/pictures.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy, words } from '../../kit/search.ts';
import { agree } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { type OfferedPaymentType, paidWithoutCash } from '../../ui/payment/paymentFacts.ts';
import { WaysToPay } from '../../ui/payment/WaysToPay.ts';
import { Collection, nameOf, type OpenInvoice } from './Collection.ts';
import { askReceiptDetails, invoiceActions, paymentActions } from './collectionActions.ts';
import { isAllowanceApproved } from './collectionChecks.ts';
import { InvoiceShares } from './InvoiceShares.ts';
import { PromotionPages } from './promotions/PromotionPages.ts';
import { readOffers } from './promotions/readOffers.ts';
import { getInProcessInvoices, type InProcessInvoice, readOpenInvoices } from './queries.ts';
import { chargedCollection, saveCollection } from './saveCollection.ts';
import texts from './texts.ts';

/**
 * Without CustomerID, the customer of the current visit is meant. An invoice is recognised by
 * number and type together, so one without the other ticks nothing by name.
 */
export interface CollectionConfig {
  /** Outside of a visit: whose invoices, and which of them was tapped. */
  CustomerID?: number;
  isFromCollectionPlan?: boolean;
  InvoiceNumber?: string;
  InvoiceType?: number;
  /** -1 for none. */
  LineOfBusinessID?: number;
}

/** The values of `CollectionPolicy`. */
const Policy = { allOfThem: 1, ownShares: 3, onlyOne: 4 };

/**
 * Shared by the main list and the inner pages, so that a search finds invoices by their number
 * everywhere.
 */
const invoiceSearch = searchBy<{ readonly InvoiceNumber: string }>(({ InvoiceNumber }) => [InvoiceNumber]);

/**
 * Leads from the open invoices to a saved receipt. initPanel reads the customer's debts and builds
 * the collection, which holds what was entered and computes the amounts from it. Next reads the
 * promotions and shows their page if there are some, then the payment. Confirm asks for approvals,
 * a paper receipt number or the shares of each invoice where needed, and then saves. The pages
 * share the one collection, and whatever changes it has to go through change(), which keeps the
 * entries for a restart.
 */
export class CollectionController extends ScreenController<CollectionConfig> {
  readonly asker = new UserAsker(this.app);
  /**
   * This and the next fields are set by initPanel after its checks. A refused screen has none of
   * them, which is why onPanelChange and onRemovePanel look for the collection first.
   */
  collection!: Collection;
  ways!: WaysToPay;
  code!: CustomerCode;
  vou!: NumberedVoucher;
  readonly invoiceStore = new RecordStore<OpenInvoice>();
  /**
   * Read once on opening; onPanelChange does not renew it.
   */
  #inProcess: readonly InProcessInvoice[] = [];
  /** What is searched for on an inner page with invoices. */
  typed = '';
  /** The one with a page of its own. */
  shown: OpenInvoice | undefined;
  readonly promotions = new PromotionPages(this);
  readonly shares = new InvoiceShares(this);
  readonly moreOfInvoices = new MoreKeys<CollectionController>(this, () => invoiceActions);
  readonly moreOfPayment = new MoreKeys<CollectionController>(this, () => paymentActions);
  /**
   * Functions are passed because the collection does not exist yet at this point. Ticked invoices
   * alone are not missed when the screen is left; an entered payment or a choice among promotions
   * is.
   */
  readonly unsaved = new UnsavedWork(this, {
    entered: () => this.collection.entered,
    isMissed: () => this.#isPaid || Object.keys(this.collection.entered.choices).length > 0,
    question: () => (this.#isPaid ? 'CancelCollectionPayment' : 'CancelCollectionPro'),
  });

  right = (): Right => ({ makes: ['RECEIPT'] });

  async initPanel(config: CollectionConfig): Promise<unknown> {
    const { app, asker, core, customer, data, tolka } = this;
    const CustomerID = config.CustomerID ?? core.getIntSetting('VisitCustomerID', 0);
    const { LineOfBusinessID = -1 } = config;
    // A line of business selects the number series: -1 or a missing value becomes null, while 2
    // stays 2.
    const LOBID = LineOfBusinessID === -1 ? null : LineOfBusinessID;
    const entered = this.unsaved.takeUp();
    // One transaction reads everything, so that the customer, his invoices and the number series
    // belong to the same state of the data.
    const read = await core.busy('LoadingItem', () =>
      data.transaction(async (tx) => {
        const payer = await customer.getCustomer(tx, CustomerID);
        return {
          payer,
          numbered: await tolka.getOwnerVou(tx, 'RECEIPT', LOBID),
          invoices: payer ? await readOpenInvoices(app, tx, payer) : [],
          inProcess: await getInProcessInvoices(tx, CustomerID),
          withoutCash: (await paidWithoutCash(tx, CustomerID)).includes('RECEIPT'),
        };
      }),
    );
    const { numbered, payer } = read;
    if (!payer) return this.refuse('notAtCustomer');
    if (!numbered.ok) return this.refuse(numbered.message);
    this.vou = numbered.vou;
    this.#inProcess = read.inProcess;
    this.code = new CustomerCode(app, CustomerID);
    this.collection = new Collection(app, {
      customer: payer,
      invoices: read.invoices,
      withoutCash: read.withoutCash,
      LOBID,
      isFromCollectionPlan: config.isFromCollectionPlan ? 1 : 0,
      // A function, so that the asker's approvals are looked up when they are needed and not fixed
      // on opening.
      approvals: () => asker.approvals,
      entered,
    });
    // Set before the first invoices are ticked, so that this choice is kept as well.
    this.collection.onChange = this.unsaved.keep;
    this.invoiceStore.load(read.invoices);
    // A collection that was taken up brings its own ticks, which must not be replaced.
    if (!entered) this.#tickFirst(config);
    this.ways = new WaysToPay(this, this.collection);
    await this.ways.read();
    this.openPage({
      name: 'invoices',
      titlebar: { ...this.definition.titlebar!, subtitle: this.lan(payer, 'CustomerDesc') },
    });
    return true;
  }

  /** Whoever only comes back names no invoice. */
  refreshPanel(config: CollectionConfig): Promise<void> {
    const visited = this.core.getIntSetting('VisitCustomerID', 0);
    // The function names what makes two openings the same: customer, line of business and invoice.
    // Whether the invoice counts is decided by the new config for both sides, so a return without
    // one matches on the first two alone.
    return this.unsaved.giveWay(
      config,
      ({ CustomerID = visited, InvoiceNumber, InvoiceType, LineOfBusinessID = -1 }) => [
        CustomerID,
        LineOfBusinessID,
        config.InvoiceNumber && [InvoiceType, InvoiceNumber],
      ],
    );
  }

  /** The invoice that was tapped before, the only one there is, or all where nobody may choose. */
  #tickFirst({ InvoiceNumber, InvoiceType }: CollectionConfig): void {
    const { invoices } = this.collection;
    const ticked =
      this.policy === Policy.allOfThem || invoices.length === 1
        ? invoices
        : invoices.filter((one) => one.InvoiceNumber === InvoiceNumber && one.InvoiceType === InvoiceType);
    // Where the named invoice is not open, nothing is changed, and nothing is kept either.
    if (ticked.length > 0) this.collection.change({ ticked: ticked.map(nameOf) });
  }

  get policy(): number {
    return this.tolka.getCustomerSetting('CollectionPolicy', this.collection.customer.CustomerID, 0);
  }
  /** He says himself how much goes to which invoice, where the money does not pay for all of them. */
  get sharesHimself(): boolean {
    // With 1,000 for two invoices of 3,175.75 he may divide the money. Any allowance or discount
    // rules it out, because shares give each invoice plain money and no allowance. With one
    // invoice, or with enough for all, there is nothing to divide.
    const { entered, receipt, ticked, TotalSelectedInvoice } = this.collection;
    const isLetOff = receipt.SystemAllowance + entered.InvoiceCustomAllowance > 0;
    const isDiscounted = ticked.some(({ promotionDiscount }) => promotionDiscount > 0);
    const isPart = TotalSelectedInvoice > receipt.ReceiptTotalVal;
    return this.policy === Policy.ownShares && !isLetOff && !isDiscounted && isPart && ticked.length > 1;
  }

  /** Of an inner page. */
  #title(title: Text): Titlebar {
    return { title, subtitle: this.lan(this.collection.customer, 'CustomerDesc') };
  }

  /** Other documents have changed what the customer owes, or a download has. */
  async onPanelChange(): Promise<void> {
    const { collection } = this;
    if (!collection) return;
    const { app, data } = this;
    // The invoices come first: the ticked ones are picked from this list by name, so a debt paid
    // meanwhile drops out of the amounts, and the offers, shares and payments below are based on
    // what is left.
    collection.invoices = await data.transaction((tx) => readOpenInvoices(app, tx, collection.customer));
    this.invoiceStore.load(collection.invoices);
    // Before Next was tapped there are no offers, and none are fetched here.
    if (collection.offers.length > 0) await this.#readOffers();
    if (this.page?.name === 'shares') this.shares.update();
    await this.ways.read();
  }

  // The open invoices -----------------------------------------------------------------------------------------------

  geTitlebarSearchData(text: string): void {
    // One search field serves several pages: the promotions, the inner pages, which filter by
    // typed, and the main list. The list's old filter is cleared first, so that a shorter text
    // brings invoices back.
    this.promotions.search(text);
    this.typed = text;
    this.invoiceStore.clearFilter(true);
    this.invoiceStore.search(invoiceSearch(words(text)));
  }

  onInvoiceListTap = ({ key, record }: RecordTap<OpenInvoice>): void => {
    if (key === 'InvoiceInfo') {
      this.shown = record;
      this.openPage({ name: 'invoice', titlebar: this.#title(texts.invoice) });
    } else this.#tick(record);
    // The ticks live in the collection and not in the records, so the list has to be told to draw
    // them again.
    this.invoiceStore.refresh();
  };

  #tick(invoice: OpenInvoice): void {
    const { collection, policy } = this;
    if (policy === Policy.allOfThem) return;
    const name = nameOf(invoice);
    const isOn = collection.isTicked(invoice);
    const others = collection.entered.ticked.filter((one) => one !== name);
    // Under onlyOne a tap replaces the choice, and a second tap on the same invoice leaves it
    // chosen. Otherwise a tap toggles: with A and B ticked, tapping A leaves B, and tapping C adds
    // it at the end.
    const ticked = policy === Policy.onlyOne ? [name] : isOn ? others : [...others, name];
    collection.change({ ticked });
  }

  get isAllSelected(): boolean {
    const { invoices, ticked } = this.collection;
    // Comparing lengths is enough, since the ticked invoices are a subset of the open ones. An
    // empty list does not count as selected.
    return invoices.length > 0 && ticked.length === invoices.length;
  }

  selectAll(): void {
    const { collection, isAllSelected } = this;
    collection.change({ ticked: isAllSelected ? [] : collection.invoices.map(nameOf) });
    this.invoiceStore.refresh();
  }

  onCollectionDetailsLabelTap = async (tap: KeyTap): Promise<void> => {
    if (tap.key === 'Next') await this.onNextButtonTap();
    else if (tap.key === 'SelectAll') this.selectAll();
    else await this.moreOfInvoices.tap(tap);
  };

  async onNextButtonTap(): Promise<void> {
    const { collection, core, tolka } = this;
    if (collection.ticked.length === 0) return core.showMessage('selectInvoice');
    // A warning and not a refusal: once the message is closed, the collection goes on.
    if (tolka.getSetting('AlertFiFoOnCollection', 0) !== 0 && this.#leavesOlder)
      await core.showMessage('CollectionIsNotFifo');
    // The offers depend on the ticked invoices and are read anew each time. On failure the user
    // stays with the invoices and has been told why.
    if (!(await core.busy('Loading', () => this.#readOffers()))) return;
    if (collection.taken.length > 0) this.promotions.open();
    else await this.showPayment();
  }

  /** What the payment of these invoices earns. Where that cannot be calculated, the user knows why. */
  async #readOffers(): Promise<boolean> {
    const { app, collection, core } = this;
    const read = await readOffers(app, collection.customer, collection.ticked);
    // A failed reading leaves the former offers in place. The message is not waited for, so the
    // caller gets its answer at once.
    if (read.ok) collection.offers = read.offers;
    else void core.showMessage(read.message, read.params);
    return read.ok;
  }

  /** The way back from there leads to the invoices. */
  async showPayment(): Promise<void> {
    await this.ways.start();
    // The promotions page is closed before the payment opens, otherwise Back would lead to it.
    if (this.page?.name === 'promotions') await this.closePage();
    this.openPage({ name: 'payment', titlebar: this.#title(texts.payment) });
  }

  get #leavesOlder(): boolean {
    const { collection } = this;
    // Relies on the invoices being sorted with the oldest first. With the first unticked and the
    // second ticked, the answer is true; the other way round it is false, and so it is when all
    // are ticked, where the index is -1.
    const first = collection.invoices.findIndex((invoice) => !collection.isTicked(invoice));
    return first >= 0 && collection.invoices.slice(first).some((invoice) => collection.isTicked(invoice));
  }

  showInProcessInvoices(): unknown {
    if (this.#inProcess.length === 0) return this.core.showMessage('noInProcessInvoice');
    return this.openSearched('inProcess', texts.inProcess);
  }
  get inProcess(): readonly InProcessInvoice[] {
    return this.found(this.#inProcess);
  }

  /** An inner page on which invoices are looked for. */
  openSearched(name: string, title: Text): void {
    // Emptied so that the text searched for on another page does not hide rows here.
    this.typed = '';
    this.openPage({ name, titlebar: { ...this.#title(title), option2: 'titlebarSearch' } });
  }
  found<Row extends { readonly InvoiceNumber: string }>(rows: readonly Row[]): readonly Row[] {
    return invoiceSearch(words(this.typed))(rows);
  }

  // The payment -----------------------------------------------------------------------------------------------------

  onPaymentTypeListTap = ({ record }: RecordTap<OfferedPaymentType>): Promise<void> =>
    askPayment(this.ways, record, () => chargedCollection(this.collection, this.vou));

  onPaymentDataLabelTap = async (tap: KeyTap): Promise<void> => {
    // Everything but Confirm belongs to the keys under "more".
    if (tap.key !== 'Confirm') return void (await this.moreOfPayment.tap(tap));
    const { asker, collection, core } = this;
    const { ConfirmLogStr } = collection.entered;
    // Each tap adds its time to the log, also when the collection is not saved afterwards. Earlier
    // shares are dropped, so the checks below see the money settled in the usual order and the
    // customer divides it afresh.
    collection.change({ ConfirmLogStr: `${ConfirmLogStr}C-${toTolkaString(core.getDate())},`, shares: null });
    // Approval comes first; without it nothing further is asked. A missing paper receipt number
    // leads to its form and ends this attempt, so Confirm has to be tapped again.
    if (!(await agree([isAllowanceApproved], { collection }, asker))) return;
    if (await this.ways.lacksPaperReceipt(collection.entered.ReceiptRefNumber))
      return askReceiptDetails(this);
    if (this.sharesHimself) return this.shares.open();
    await this.onConfirmPaymentButtonTap();
  };

  async onConfirmPaymentButtonTap(): Promise<void> {
    await saveCollection(this);
    // Where it was not saved, money that a terminal has taken may be there to be spent now.
    if (this.core.activePanel === this) await this.onPanelChange();
  }

  // The way out -----------------------------------------------------------------------------------------------------

  get #isPaid(): boolean {
    // An entered 0 counts too; only a line without a value does not.
    return this.ways.payments.some(({ Value }) => Value !== undefined);
  }
  onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();

  /** The collection is given up: what the customer has paid for it stays his. */
  async onRemovePanel(): Promise<void> {
    // Nothing was entered where initPanel refused to open, so there is nothing to clear up.
    if (!this.collection) return;
    const { customer, entered } = this.collection;
    await dropUnusedPictures(
      this.app,
      entered.pictures.map(({ PictureID }) => PictureID),
    );
    await this.app.sales.settlePayments(customer.CustomerID);
  }
}
