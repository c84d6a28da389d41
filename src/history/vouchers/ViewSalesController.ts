/**
 * What the salesman has sold, taken back, been paid and been asked for, on this device: found by customer, number, kind and day, opened, printed,
 * changed and cancelled. In a visit it is what was done with this customer.
 */
import { grouped } from '../../base/arrays.ts';
import { addDays } from '../../base/dates.ts';
import { fold } from '../../base/fold.ts';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import { type DocumentTest, SavedListController } from '../../documents/saved/SavedListController.ts';
import type { SavedDocument } from '../../documents/saved/savedKind.ts';
import { savedKinds } from '../../documents/saved/savedKinds.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';

interface ListedCustomer {
  CustomerID: number;
  CustomerDesc: string;
}

export class ViewSalesController extends SavedListController {
  readonly kinds = savedKinds('sales');
  protected override readonly mostDays = this.tolka.getSetting('KeepVoucherOnMobileForDays', 1);
  override fromDate = addDays(this.core.getDate(), -this.mostDays);
  SelectedCustomerID: readonly number[] = [];
  filterText = '';

  /** That of the visit; 0 for those of all customers. */
  get CustomerID(): number {
    return this.isInVisit ? this.core.getIntSetting('VisitCustomerID', 0) : 0;
  }

  get isInVisit(): boolean {
    return this.menu.menuLevel === JourneyLevel.Customer;
  }

  protected override listed(documents: SavedDocument[]): SavedDocument[] {
    const { CustomerID } = this;
    const own = CustomerID ? documents.filter((one) => one.CustomerID === CustomerID) : documents;
    return numberedApart(own);
  }

  protected override get tests(): readonly DocumentTest[] {
    const { filterText, SelectedCustomerID: chosen } = this;
    const number = fold(filterText);
    return [
      ...super.tests,
      ...(chosen.length > 0 ? [({ CustomerID }: SavedDocument) => chosen.includes(CustomerID!)] : []),
      ...(number ? [({ VoucherNumber }: SavedDocument) => fold(VoucherNumber).includes(number)] : []),
    ];
  }

  /** Those whom a document is about, as they first appear. */
  get customers(): readonly ListedCustomer[] {
    const all = this.voucherStore.allRows
      .filter(({ CustomerID }) => CustomerID !== null)
      .map((row) => ({ CustomerID: row.CustomerID!, CustomerDesc: this.lan(row, 'PartyDesc') }));
    return [...new Map(all.map((one) => [one.CustomerID, one])).values()];
  }

  onVoucherListFilterTap = async ({ key, element }: KeyTap): Promise<void> => {
    if (key !== 'Customer') return;
    const chosen = await this.tolka.showSearchableMenuList({
      anchor: element,
      rows: this.customers,
      value: this.SelectedCustomerID,
      valueField: 'CustomerID',
      displayField: 'CustomerDesc',
      isMultiSelection: true,
    });
    if (!chosen) return;
    this.SelectedCustomerID = chosen;
    this.show();
  };

  onVoucherListFilterChange = ({ value }: LabelChange): void => {
    this.filterText = value;
    this.show();
  };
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
