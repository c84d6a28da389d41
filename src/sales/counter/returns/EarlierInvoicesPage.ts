/** Where goods come back from an invoice, the cashier finds it first: by its day, its number, or a scan of the receipt. */
import { addDays, toTolkaDate, toTolkaString } from '../../../base/dates.ts';
import { namesFrom } from '../../../base/names.ts';
import type { Titlebar } from '../../../core/screens/screen.ts';
import { sql } from '../../../data/sql.ts';
import { type Approval, Approvals } from '../../../ui/access-card/Approvals.ts';
import type { ListedInvoice } from '../../model/returns/readSoldBefore.ts';
import { invoiceKeyOf } from '../../model/returns/soldBefore.ts';
import InvoicePickerPage from '../../voucher/pages/InvoicePickerPage.ts';
import type { VoucherAction } from '../../voucher/VoucherPage.ts';
import type { POSInvoiceController } from '../POSInvoiceController.ts';
import { withoutInvoice } from './otherReturns.ts';
import texts from './texts.ts';

/** The operation with which goods come back after their time. */
const LATE = 'EXDRETVADTIM';

/** Where the company sets no time for returns, the list begins with the invoices of a month. */
const USUAL_DAYS = 30;

/** The `ZatcaStatusID` of an invoice that the tax authority has cleared. */
const CLEARED = 2;

export class EarlierInvoicesPage extends InvoicePickerPage {
  protected override readonly otherWay = withoutInvoice as VoucherAction;
  protected override readonly nothingLeft = 'InvoiceIsTotalyReturned';
  /** Each counts for one invoice. A return takes over that of its own. */
  readonly #late = new Approvals(this.screen.app);

  get counter(): POSInvoiceController {
    return this.screen as POSInvoiceController;
  }

  override titlebar(): Titlebar {
    return { ...this.counter.pages.items.titlebar(), title: texts.whichInvoice };
  }
  onTitlebarButtonTap(key: string): unknown {
    return this.counter.pages.items.onTitlebarButtonTap(key);
  }

  /** How many days long goods come back without an approval; 0 where the company sets no end. */
  get #validDays(): number {
    return this.screen.tolka.getSetting('ReturnFromInvoiceValidDays', 0);
  }

  /** Shows the days from which most goods come back. */
  open(): void {
    const today = this.screen.core.getDate();
    this.filter.filterText = '';
    this.filter.filterDate = toTolkaString(addDays(today, -(this.#validDays || USUAL_DAYS)));
    this.filter.toFilterDate = toTolkaString(today);
  }

  // Whether goods may still come back --------------------------------------------------------------------------------

  protected override async mayPick(invoice: ListedInvoice): Promise<boolean> {
    if (await this.#isUncleared(invoice)) {
      await this.screen.core.showMessage('cannotReturnInvoice', [invoice.InvoiceNumber]);
      return false;
    }
    return !this.#isTooOld(invoice) || this.#isApproved(invoice);
  }

  /** What a business has bought is no invoice before the tax authority has cleared it, so nothing can refer to it. */
  async #isUncleared({ InvoiceNumber, InvoiceType, ZatcaStatusID }: ListedInvoice): Promise<boolean> {
    const { app, customerData, data, tolka } = this.screen;
    if (!tolka.isEInvoicing() || tolka.zatcaSetting?.ApplyZatcaValidation !== 1) return false;
    const vou = { VouNumber: InvoiceNumber, VouTypeID: InvoiceType };
    if (await data.transaction((tx) => app.einvoice.isUncleared(tx, vou))) return true;
    const buyer = {
      CustomerTaxNumber: customerData.CustomerVatNumber,
      CustomerIdentificationSchemaTypeID: null,
    };
    return Boolean(ZatcaStatusID) && ZatcaStatusID !== CLEARED && app.einvoice.isB2BCustomer(buyer, 0);
  }

  #isTooOld({ InvoiceDate }: ListedInvoice): boolean {
    const sold = toTolkaDate(InvoiceDate);
    return this.#validDays > 0 && sold !== undefined && addDays(sold, this.#validDays) < this.screen.now();
  }

  /** That a supervisor has allowed goods of this invoice to come back late. */
  lateApproval(invoiceKey: string): Approval | undefined {
    return this.#late.get(LATE, invoiceKey);
  }

  /** Once for each invoice. */
  async #isApproved(invoice: ListedInvoice): Promise<boolean> {
    const { asker, data, tolka, voucher } = this.counter;
    // It was taken up from hold.
    if (asker.approvals.get(LATE, invoiceKeyOf(invoice))) return true;
    const user = await data.transaction((tx) => tolka.getHHUser(tx));
    const minutes = (this.counter.now().getTime() - toTolkaDate(invoice.InvoiceDate)!.getTime()) / 60_000;
    const approval = await this.#late.ask(
      LATE,
      {
        covers: 'all',
        reasons: 'ifWanted',
        ACCustomField3: voucher.terms.CustomerID,
        ACCustomField4: null,
        ACCustomField6: invoice.InvoiceNumber,
        ACCustomField8: invoice.InvoiceTotalVal,
        ACCustomField9: JSON.stringify({
          ...namesFrom(user, 'HHUserDesc'),
          ExceededTime: Math.floor(minutes),
        }),
      },
      invoiceKeyOf(invoice),
    );
    return approval !== undefined;
  }

  // The receipt ------------------------------------------------------------------------------------------------------

  /** It says whose invoice it is: who buys on an account of his own gives back on it. */
  override async readBarcode(scan: string): Promise<void> {
    const { counter } = this;
    const found = await counter.data.transaction((tx) => tx.getRecord(BUYER, scan));
    if (found && found.CustomerID !== counter.voucher.terms.CustomerID)
      await counter.begin(undefined, found.CustomerID);
    await super.readBarcode(scan);
  }
}

const BUYER = sql<{ CustomerID: number }, [scan: string]>`
  SELECT CustomerID FROM bfruInvoiceHeader WHERE ?1 IN (InvoiceNumber, InvoiceBarcode) AND InvoiceStatusID = 'A'
  UNION SELECT CustomerID FROM bfrdInvoiceHistory WHERE InvoiceNumber = ?1`;
