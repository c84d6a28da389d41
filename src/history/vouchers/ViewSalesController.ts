/**
 * What the salesman has sold, taken back, been paid and been asked for, on this device: found by customer, number, kind and day, opened, printed,
 * changed and cancelled. In a visit it is what was done with this customer. Where there is room, the marked document is read beside the list.
 */
import { grouped } from '../../base/arrays.ts';
import { addDays } from '../../base/dates.ts';
import { fold } from '../../base/fold.ts';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import { readPictures, showPictures, type VoucherPicture } from '../../documents/pictures.ts';
import { askCorrections, correct } from '../../documents/saved/corrections.ts';
import { type OpenedDocument, openDocument } from '../../documents/saved/OpenedDocument.ts';
import { type DocumentTest, SavedListController } from '../../documents/saved/SavedListController.ts';
import { kindOf, type SavedDocument } from '../../documents/saved/savedKind.ts';
import { savedKinds } from '../../documents/saved/savedKinds.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';

interface ListedCustomer {
  CustomerID: number;
  CustomerDesc: string;
}

/** So long, in milliseconds, a document has to be marked until its paper is read: whoever runs through the list does not wait for each. */
const REST = 200;

export class ViewSalesController extends SavedListController {
  readonly kinds = savedKinds('sales');
  protected override readonly mostDays = this.tolka.getSetting('KeepVoucherOnMobileForDays', 1);
  override fromDate = addDays(this.core.getDate(), -this.mostDays);
  SelectedCustomerID: readonly number[] = [];
  filterText = '';
  /** Those whom a document is about, as they first appear: one document of each. */
  #customers: ReadonlyMap<number, SavedDocument> = new Map();

  /** That of the visit; 0 for those of all customers. */
  get CustomerID(): number {
    return this.isInVisit ? this.core.getIntSetting('VisitCustomerID', 0) : 0;
  }

  get isInVisit(): boolean {
    return this.menu.menuLevel === JourneyLevel.Customer;
  }

  override async initPanel(): Promise<unknown> {
    if (await this.customer.isPreActivitySurveyDue()) return this.refuse('MustFillCustomerPreActivitySurvey');
    const refused = await super.initPanel();
    if (!refused) this.core.run(() => this.#correct());
    return refused;
  }

  /** The company may have heard more of the tax authority than this device. Nobody waits for that. */
  async #correct(): Promise<void> {
    await askCorrections(this.app, this.CustomerID, this.voucherStore.allRows);
    correct(this.app, this.voucherStore.allRows);
    this.voucherStore.refresh();
  }

  protected override listed(documents: SavedDocument[]): SavedDocument[] {
    const { CustomerID } = this;
    const own = CustomerID ? documents.filter((one) => one.CustomerID === CustomerID) : documents;
    const customers = new Map<number, SavedDocument>();
    for (const one of own)
      if (one.CustomerID !== null && !customers.has(one.CustomerID)) customers.set(one.CustomerID, one);
    this.#customers = customers;
    correct(this.app, own);
    return numberedApart(own);
  }

  // What is shown ---------------------------------------------------------------------------------------------------

  protected override get tests(): readonly DocumentTest[] {
    const { filterText, SelectedCustomerID: chosen } = this;
    const number = fold(filterText);
    return [
      ...super.tests,
      ...(chosen.length > 0 ? [({ CustomerID }: SavedDocument) => chosen.includes(CustomerID!)] : []),
      ...(number ? [({ VoucherNumber }: SavedDocument) => fold(VoucherNumber).includes(number)] : []),
    ];
  }

  protected override widen(document: SavedDocument): void {
    this.SelectedCustomerID = [];
    this.filterText = '';
    super.widen(document);
  }

  /** In a visit there is nobody to choose. */
  get hasCustomers(): boolean {
    return !this.isInVisit && this.#customers.size > 1;
  }

  override async onVoucherLabelHeaderTap(tap: KeyTap): Promise<void> {
    if (tap.key === 'Customer') await this.#chooseCustomers(tap.element);
    else await super.onVoucherLabelHeaderTap(tap);
  }

  async #chooseCustomers(anchor: Element | undefined): Promise<void> {
    const chosen = await this.tolka.showSearchableMenuList({
      anchor,
      rows: [...this.#customers].map(
        ([CustomerID, document]): ListedCustomer => ({
          CustomerID,
          CustomerDesc: this.lan(document, 'PartyDesc'),
        }),
      ),
      value: this.SelectedCustomerID,
      valueField: 'CustomerID',
      displayField: 'CustomerDesc',
      isMultiSelection: true,
    });
    if (!chosen) return;
    this.SelectedCustomerID = chosen;
    this.endSearch();
    this.show();
  }

  override onVoucherLabelHeaderChange({ value }: LabelChange): void {
    this.filterText = value;
    this.endSearch();
    this.show();
  }

  // The marked document, beside the list ----------------------------------------------------------------------------

  /** A phone has no room for it. */
  get isReadBeside(): boolean {
    return this.core.deviceType !== 'Phone';
  }

  /** Nothing until its paper is read. */
  opened: OpenedDocument | undefined;
  pictures: readonly VoucherPicture[] = [];
  #rest: ReturnType<typeof setTimeout> | undefined;

  protected override mark(document: SavedDocument | undefined): void {
    super.mark(document);
    if (!this.isReadBeside || this.opened?.document === this.voucher) return;
    this.opened = undefined;
    this.pictures = [];
    clearTimeout(this.#rest);
    this.#rest = setTimeout(() => this.core.run(() => this.#open()), REST);
  }

  async #open(): Promise<void> {
    const { voucher } = this;
    const kind = voucher && kindOf(this.kinds, voucher);
    if (!kind) return;
    const opened = await openDocument(this, kind, voucher);
    const { VoucherNumber, VoucherType } = voucher;
    const pictures = await this.data.transaction((tx) => readPictures(tx, VoucherType, VoucherNumber));
    if (this.voucher === voucher) Object.assign(this, { opened, pictures });
  }

  override async onVoucherLabelBottomTap(tap: KeyTap): Promise<void> {
    const { app, pictures, voucher } = this;
    if (tap.key === 'AttachImage') await showPictures(app, pictures, voucher!.CustomerID);
    else await super.onVoucherLabelBottomTap(tap);
  }

  changeLanguage(): void {
    this.opened?.show();
  }

  onRemovePanel(): void {
    clearTimeout(this.#rest);
  }
}

const E_PAYMENT = 'E-Payments';

/** Several payments at a terminal for one document have its number: the first of them is its "-1". */
function numberedApart(documents: SavedDocument[]): SavedDocument[] {
  const payments = grouped(
    documents.filter(({ VoucherCode }) => VoucherCode === E_PAYMENT),
    ({ VoucherNumber }) => VoucherNumber,
  );
  for (const [number, alike] of payments)
    if (alike.length > 1)
      for (const [index, payment] of alike.entries()) payment.VoucherNumber = `${number}-${index + 1}`;
  return documents;
}
