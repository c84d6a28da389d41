/**
 * Documents that were made with customers, in one list: in a visit those of this customer, else of all, narrowed by customers and by number. Where
 * there is room, the marked document is read beside the list.
 */
import { fold } from '../base/fold.ts';
import { JourneyLevel } from '../core/menu/menuEntries.ts';
import { readShownPictures, showPictures, type VoucherPicture } from '../documents/pictures.ts';
import { type OpenedDocument, openDocument } from '../documents/saved/OpenedDocument.ts';
import { type DocumentTest, SavedListController } from '../documents/saved/SavedListController.ts';
import { kindOf, type SavedDocument } from '../documents/saved/savedKind.ts';
import type { KeyTap, LabelChange } from '../kit/label.ts';

interface ListedCustomer {
  CustomerID: number;
  CustomerDesc: string;
}

/** So long, in milliseconds, a document has to be marked until its paper is read: whoever runs through the list does not wait for each. */
const REST = 200;

export abstract class CustomerDocumentsController<
  Config extends object = object,
> extends SavedListController<Config> {
  SelectedCustomerID: readonly number[] = [];
  filterText = '';
  /** Those whom a document is about, as they first appear: one document of each. */
  #customers: ReadonlyMap<number, SavedDocument> = new Map();

  /** Whose documents are listed: that of the visit; 0 for those of all customers. */
  get CustomerID(): number {
    return this.isInVisit ? this.core.getIntSetting('VisitCustomerID', 0) : 0;
  }

  get isInVisit(): boolean {
    return this.menu.menuLevel === JourneyLevel.Customer;
  }

  protected override listed(documents: SavedDocument[]): SavedDocument[] {
    const { CustomerID } = this;
    const own = CustomerID ? documents.filter((one) => one.CustomerID === CustomerID) : documents;
    const customers = new Map<number, SavedDocument>();
    for (const one of own)
      if (one.CustomerID !== null && !customers.has(one.CustomerID)) customers.set(one.CustomerID, one);
    this.#customers = customers;
    return own;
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
    const pictures = await this.data.transaction((tx) =>
      readShownPictures(this.app, tx, VoucherType, VoucherNumber),
    );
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
