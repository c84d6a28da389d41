/**
 * The screen on which all vouchers of a customer are made. It holds the open voucher and leads through its pages. What the
 * voucher knows is in `../model/`; what a page shows and does is in `pages/`; what both can ask of this screen is told in `VoucherScreen.ts`.
 */
import type { TemplateResult } from 'lit';
import type { Right } from '../../core/product/privileges.ts';
import { savedAs } from '../../core/product/savedVouchers.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Titlebar } from '../../core/screens/screen.ts';
import type { Customer } from '../../data/tables/customers.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import { agree } from '../../ui/asking/agree.ts';
import type { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { CustomerContext } from '../model/customerContext.ts';
import type { Entry } from '../model/entries/lineEntry.ts';
import { releaseShortPlaces } from '../model/entries/placedQuantity.ts';
import type { Line } from '../model/lines.ts';
import { openVoucher } from '../model/openVoucher.ts';
import type { ReferencedInvoice } from '../model/returns/soldBefore.ts';
import { isOfType, saleTypesOf } from '../model/saleTypes.ts';
import { codesOfKind } from '../model/save/voucherDocuments.ts';
import type { KeptVoucher, Voucher } from '../model/Voucher.ts';
import { keepsToVan } from '../model/vanLimits.ts';
import { type FeatureCode, kindOf, type VoucherKind } from '../model/voucherKinds.ts';
import { tellSavedBefore } from './afterSave.ts';
import { VoucherAsker } from './asking/VoucherAsker.ts';
import { changesSince, changeTexts, type SeenLines, seenLines, tellChanges } from './changesSince.ts';
import { followerOf } from './distribution/distributionFirst.ts';
import { earlierCheck } from './distribution/earlierCheck.ts';
import { dropVoucherPictures } from './distribution/foundGoods.ts';
import { fillFrom, readEarlierOnes, readStoredOrder, type StoredOrder } from './documents/storedOrder.ts';
import { lineKeypad } from './lineKeypad.ts';
import { titleView } from './list/lineView.ts';
import { readOrderFacts } from './list/orderFacts.ts';
import { voucherItems } from './list/voucherItems.ts';
import { knowsEarlierSales, opening } from './opening.ts';
import { earnsAsBefore } from './promotions/earnPromotions.ts';
import { PromotionPage } from './promotions/PromotionPage.ts';
import { readPromotionsAhead, renewPromotions } from './promotions/promotionsOf.ts';
import { readStock } from './stock/onlineStock.ts';
import texts from './texts.ts';
import type { VoucherPage } from './VoucherPage.ts';
import type { EarlierOne, InvoiceConfig, PageName, VoucherScreen } from './VoucherScreen.ts';
import { WholeDiscount } from './WholeDiscount.ts';
import { goOn } from './wayToSummary.ts';

type PageModule = { default: new (screen: VoucherScreen) => VoucherPage };
const pageModules = import.meta.glob<PageModule>('./pages/*Page.ts', { eager: true });

/** The number of the saved document that is changed, if it is one. */
const changedIn = ({ DistributionNumber, OrderNumber, SalesOutNumber }: InvoiceConfig): string | undefined =>
  OrderNumber ?? DistributionNumber ?? SalesOutNumber;

export class InvoiceController extends ScreenController<InvoiceConfig> implements VoucherScreen {
  voucher!: Voucher;
  customerData!: Customer;
  context!: CustomerContext;
  isStockKnown = true;
  readonly itemList = voucherItems(this);
  readonly itemStore = this.itemList.store;
  /** What can be typed on a line, with who takes it, stands in `keypadFields.ts`. */
  keypad!: UnitQuantity<Line>;
  readonly asker = new VoucherAsker(this);
  readonly wholeDiscount = new WholeDiscount(this);
  readonly unsaved = new UnsavedWork(this, {
    entered: () => {
      const { core, voucher } = this;
      return {
        voucher: voucher.kept,
        /** The lines as they were shown. They are asked for when it is stored. */
        get seen() {
          return seenLines({ core, voucher });
        },
      };
    },
    isMissed: (isChanged) => {
      if (!this.voucher) return false;
      const { filled, header, kind } = this.voucher;
      // Of a check of a shop that is corrected, what was saved is there again.
      if (kind.isInShop && header.edited) return isChanged;
      return filled.length > 0 || (kind.isInShop && Boolean(header.Notes));
    },
    question: () => {
      const { hasOwnScreen, isInShop } = this.kind;
      return isInShop ? 'CancelDistribution' : hasOwnScreen ? 'cancelOrder' : 'cancelInvoice';
    },
  });
  readonly pages: VoucherPages = this.createPages();

  /** Which voucher it makes. Screens of their own that make another one say so here. */
  get kind(): VoucherKind {
    const { featureCode, isReturnRequest } = this.config;
    return kindOf(this.follower ? 'D' : featureCode, isReturnRequest === 1);
  }
  /** Those of `pages/` by the names of their files: `SummaryPage.ts` is `summary`. */
  protected createPages(): VoucherPages {
    const pages = Object.entries(pageModules).map(([path, { default: Page }]) => {
      const name = path.slice('./pages/'.length, -'Page.ts'.length);
      return [name.charAt(0).toLowerCase() + name.slice(1), new Page(this)];
    });
    return {
      ...Object.fromEntries(pages),
      orderPromotion: new PromotionPage(this, 'Order'),
      invoicePromotion: new PromotionPage(this, 'Invoice'),
      returnPromotion: new PromotionPage(this, 'Return'),
    };
  }

  right(): Right {
    const codes = codesOfKind(this.kind);
    return changedIn(this.config) ? { changes: codes } : { makes: codes };
  }

  saving: Promise<void> | undefined;
  earlierOnes: readonly EarlierOne[] = [];
  follower: FeatureCode | undefined;

  // Opening ---------------------------------------------------------------------------------------------------------

  /** What a killed app has kept may be a document already: it was killed right after the save. The user hears of it. */
  protected async forgetsSaved(kept: KeptVoucher | undefined): Promise<boolean> {
    const number = kept?.id && savedAs(this.core, kept.id);
    if (number === undefined) return false;
    this.core.screens.runtime.closed(this);
    await tellSavedBefore(this.app, number);
    return true;
  }

  /** One voucher is asked for while another one is open here: nobody may take that for it. */
  async refreshPanel(config: InvoiceConfig): Promise<void> {
    if (changedIn(config) !== changedIn(this.config)) await this.core.showMessage('closeOpenPanel');
  }

  async initPanel(config: InvoiceConfig): Promise<unknown> {
    const unsaved = this.unsaved.takeUp();
    if (await this.forgetsSaved(unsaved?.voucher)) return this.refuse();
    this.follower = await followerOf(this, config, this.#customerId);
    // What is found in the shop is a document of its own.
    if (
      this.follower &&
      !(await this.data.transaction((tx) => this.tolka.hasRight(tx, this.right(), this.isBegun)))
    )
      return this.refuse('NoPrivilegeToAccess');
    const { kind } = this;
    if (kind.hasOwnScreen) return this.refuse('screenNotAvailable');
    // Money that was taken for vouchers which are nowhere any more. After a restart nobody has signed in yet.
    if (!this.config.silent) this.core.run(() => this.app.sales.settlePayments(0));
    this.keypad = lineKeypad(this, kind);
    // The order says whose voucher it is.
    if (kind.isDelivery && !unsaved?.voucher.lines.length && (await this.pages.deliveries.comesFirst())) {
      this.show('deliveries');
      return true;
    }
    if (!unsaved && config.OrderNumber) {
      const isOpen = await this.editOrder(config.OrderType ?? 0, config.OrderNumber);
      if (!isOpen) return this.refuse('VoucherNotEditable');
      this.show('items');
      return true;
    }
    const earlier = unsaved || !kind.isInShop ? undefined : await earlierCheck(this, this.#customerId);
    if (earlier?.ok === false) return this.refuse(earlier.message);
    if (!(await this.load(unsaved?.voucher ?? earlier?.kept)))
      return this.refuseUnknownCustomer(unsaved?.voucher.delivery?.order.CustomerID);
    if (!(await agree(opening, this, this.asker))) return this.refuse();
    this.tellSince(unsaved?.seen);
    this.earlierOnes = await readEarlierOnes(this.app, kind, this.#customerId);
    const first = await this.#firstPage();
    if (first) this.show(first);
    if (!first || this.voucher.filled.length > 0) this.show('items');
    return true;
  }

  async refuseUnknownCustomer(customerId = this.#customerId) {
    const names = await this.data.transaction((tx) => this.customer.getCustomerNames(tx, customerId));
    const name = names ? this.lan(names, 'CustomerDesc') : this.text(texts.thisCustomer);
    return this.refuse('CustomerIsInactive', name);
  }

  /** Tells what has changed since the app was killed: new data may have come. */
  protected tellSince(seen: SeenLines | undefined): void {
    const changes = seen && changesSince(this, seen);
    if (changes) void tellChanges(this, changes);
  }

  /** The page on which the voucher begins, if not with its items. */
  async #firstPage(): Promise<PageName | undefined> {
    for (const name of Object.keys(this.pages) as PageName[]) {
      if (await this.pages[name].comesFirst?.()) return name;
    }
    return undefined;
  }

  get #customerId(): number {
    return this.config.CustomerID ?? this.core.getIntSetting('VisitCustomerID', 0);
  }

  async editOrder(type: number, number: string): Promise<boolean> {
    const stored = await readStoredOrder(this.app, type, number);
    if (stored) await this.edit(stored);
    return stored !== undefined;
  }

  async edit(stored: StoredOrder): Promise<void> {
    const { edited } = this.voucher?.header ?? {};
    const { VouNumber, VouTypeID } = stored.kept.header.edited!;
    // What was allowed was for the order that it is about.
    if (edited?.VouNumber !== VouNumber || edited.VouTypeID !== VouTypeID) this.asker.approvals.restore();
    await this.load(stored.kept);
    await fillFrom(this, stored);
  }

  async returnFrom(rfi: ReferencedInvoice): Promise<boolean> {
    return (await this.load({ header: {}, lines: [], rfi })) && this.itemStore.totalCount > 0;
  }

  async load(entered?: KeptVoucher): Promise<boolean> {
    const opened = await this.#open(entered);
    if (!opened) return false;
    // What is typed there is about a line that goes.
    this.keypad.close();
    const { voucher } = opened;
    this.voucher = voucher;
    this.customerData = opened.customer;
    this.context = opened.context;
    voucher.onChange = () => {
      this.keep();
      this.pages.items.follow();
    };
    if (entered) this.voucher.restore(entered);
    this.isStockKnown = await readStock(this);
    await this.itemList.load();
    void readPromotionsAhead(this);
    void readOrderFacts(this);
    return true;
  }

  /** With each change. */
  protected keep(): void {
    this.unsaved.keep();
  }

  #open(entered: KeptVoucher | undefined) {
    const { isPreSalesOrder } = this.config;
    const customerId =
      entered?.delivery?.order.CustomerID ?? entered?.header.edited?.found?.CustomerID ?? this.#customerId;
    const rfi = entered?.rfi ?? this.config.rfi;
    // What a customer has asked to give back comes from an invoice, whatever the return began as.
    const kind = rfi?.InvoiceHeader.ReturnRequestID ? kindOf('F') : this.kind;
    return openVoucher(this.app, kind, customerId, rfi, isPreSalesOrder, entered);
  }

  /** The voucher is given up: what the customer has paid for it stays his. */
  async onRemovePanel(): Promise<void> {
    if (!this.voucher) return;
    await dropVoucherPictures(this.app, this.voucher);
    await this.app.sales.settlePayments(this.voucher.terms.CustomerID);
  }

  /** A download has brought other prices and another stock, or another voucher has changed what this one relies on. */
  async onPanelChange(): Promise<void> {
    // A document stays as it was saved, also while its screen waits for the company.
    if (this.voucher && savedAs(this.core, this.voucher.id) !== undefined) return;
    const changes = await this.renew();
    if (changes) await tellChanges(this, changes);
  }

  /**
   * Reads anew what the voucher relies on. It stays the same with all that is entered, also while this is on its way, as far as that
   * can still be sold. Answers what has changed for whoever has entered it.
   */
  async renew(): Promise<string[] | undefined> {
    const { core, itemList, keypad, voucher } = this;
    if (!voucher) return void (await this.current.reload?.());
    // Also those that he has only looked for.
    const lines = [...voucher.lines].map(({ ItemID }): [number, object] => [ItemID, {}]);
    const opened = await this.#open({ ...voucher.kept, lines });
    // Another one may have begun in the meantime.
    if (voucher !== this.voucher) return undefined;
    if (!opened)
      return void core.showMessage('CustomerNotInData', [this.lan(this.customerData, 'CustomerDesc')]);
    const before = seenLines(this);
    const type = this.#typeName;
    this.customerData = opened.customer;
    this.context = opened.context;
    voucher.renew(opened.voucher);
    if (keypad.itemRecord && !voucher.line(keypad.itemRecord.ItemID)) keypad.close();
    await agree([knowsEarlierSales], this, this.asker);
    await readStock(this);
    const changes = changesSince(this, before);
    if (this.#typeName !== type) {
      changes.push(this.text(changeTexts.type, this.#typeName, type));
      this.nameVoucher();
    }
    if (keepsToVan(voucher)) releaseShortPlaces(voucher);
    if (itemList.isEnteredOnly) itemList.showEntered();
    else await itemList.load();
    renewPromotions(this);
    void readOrderFacts(this);
    await this.#findWay(changes);
    return changes;
  }

  /** The user stays on his page, unless what he sees there is no more, or has to be looked at once more. */
  async #findWay(changes: string[]): Promise<void> {
    const { voucher } = this;
    const { line } = this.current as { line?: Line };
    if (line && voucher.line(line.ItemID) !== line) await this.closePage();
    if (changes.length > 0 && voucher.filled.length === 0) await this.lead('items');
    else if (!(await earnsAsBefore(this))) {
      changes.push(this.text('PromotionsChanged'));
      await goOn(this);
    }
    await this.current.reload?.();
  }

  // Pages -----------------------------------------------------------------------------------------------------------

  get current(): VoucherPage {
    return this.pages[this.page!.name as PageName];
  }

  show(name: PageName): void {
    const page: VoucherPage = this.pages[name];
    const titlebar = this.#titlebarOf(page);
    this.openPage({ name, titlebar, confirmContainer: () => page.confirmLeave?.() ?? true });
    page.open?.();
  }

  isOnWay(name: PageName): boolean {
    return this.page?.name === name || this.containerList.some((page) => page.name === name);
  }

  async lead(name: PageName): Promise<void> {
    if (!this.isOnWay(name)) this.show(name);
    while (this.page!.name !== name && (await this.closePage()));
  }

  arrive(): Promise<void> {
    return this.lead('summary');
  }

  /** How it is sold, where the salesman may choose that. */
  get #type() {
    const { header, kind } = this.voucher;
    return saleTypesOf(kind).find((one) => isOfType(header, one));
  }
  get #typeName(): string {
    return this.text(this.#type?.name ?? this.voucher.kind.name);
  }

  get #titlebar(): Titlebar {
    if (!this.voucher) return {};
    const type = this.#type;
    const { delivery, header, kind } = this.voucher;
    // What was there before has a number.
    const number = header.edited?.VouNumber ?? delivery?.order.OrderNumber;
    const buyer =
      header.selectedPOSCustomerDetail?.POSCustomerName || this.lan(this.customerData, 'CustomerDesc');
    // Where goods come back as well, both have to be told: that they do, and how the others are paid.
    if (type && kind.parts.length > 1)
      return { title: kind.name, subtitle: `${this.text(type.name)} · ${buyer}` };
    const name = (!delivery && type?.name) || kind.name;
    return { title: name, subtitle: number ? `${number} · ${buyer}` : buyer };
  }

  #titlebarOf(page: VoucherPage): Titlebar {
    const named = this.#titlebar;
    return { ...named, ...page.titlebar(named) };
  }

  nameVoucher(): void {
    const named = (titlebar: Titlebar | undefined, name: string): Titlebar => ({
      ...titlebar,
      ...this.#titlebarOf(this.pages[name as PageName]),
    });
    for (const page of this.containerList) page.titlebar = named(page.titlebar, page.name);
    this.titlebar = named(this.titlebar, this.page!.name);
  }

  async onBackButtonTap(): Promise<boolean> {
    return this.unsaved.stays();
  }

  geTitlebarSearchData(text: string): unknown {
    return this.current.geTitlebarSearchData?.(text);
  }
  onTitlebarButtonTap(key: string): unknown {
    return this.current.onTitlebarButtonTap?.(key);
  }
  readBarcode(scan: string): unknown {
    return this.current.readBarcode?.(scan);
  }
  changeLanguage(): void {
    if (!this.voucher) return;
    this.nameVoucher();
    for (const page of Object.values(this.pages) as VoucherPage[]) page.changeLanguage?.();
  }

  // What is typed ---------------------------------------------------------------------------------------------------

  entry<Value>(line: Line, value: Value): Entry<Value> {
    return { app: this.app, voucher: this.voucher, line, value };
  }

  titlebarTotal(): TemplateResult {
    return titleView(this);
  }
}
