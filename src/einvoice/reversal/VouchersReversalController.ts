/** What the visited customer has bought and given back. A return that should not have been is reversed here, and he has the goods again. */
import { pointText } from '../../core/product/loyaltyPoints.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { RecordTap } from '../../kit/list.ts';
import { RETURNS } from '../completeInvoice.ts';
import '../messages.ts';
import { type ListedVoucher, readVouchers } from './customerVouchers.ts';
import { codeOf, type Refund, readRefund, reverseReturn } from './reverseReturn.ts';
import texts from './texts.ts';

/** The value of `AllowVoucherReversal` with which nothing is reversed. */
const FORBIDDEN = 2;
/** The states of vouchers that do not count any more. */
const ENDED = ['C', 'D'];

const isReturn = ({ VoucherCode }: ListedVoucher): boolean => VoucherCode === 'RETURN';

export class VouchersReversalController extends ScreenController {
  VoucherStore: readonly ListedVoucher[] = [];

  async initPanel() {
    const { core } = this;
    if (this.#isForbidden) return this.refuse('NotAllowed');
    // The company may have made invoices that this device does not know.
    if (core.getIntSetting('OwnerMustSynch', 0) === 1) return this.refuse('mustDownloadNotSentVous');
    await this.#load();
    return this.VoucherStore.length > 0 ? undefined : this.refuse('NoVoucher');
  }

  /** New data may say so while the list is open. */
  get #isForbidden(): boolean {
    return this.tolka.getCustomerSetting('AllowVoucherReversal', this.CustomerID, 0) === FORBIDDEN;
  }

  get CustomerID(): number {
    return this.core.getIntSetting('VisitCustomerID', 0);
  }

  async #load(): Promise<void> {
    this.VoucherStore = await this.data.transaction((tx) => readVouchers(tx, this.CustomerID));
  }

  /** Something was saved or cancelled elsewhere, or new data have come. */
  onPanelChange(): Promise<void> {
    return this.#load();
  }

  /** What was sold comes back by a return. */
  isReversible = (voucher: ListedVoucher): boolean =>
    isReturn(voucher) &&
    !voucher.IsDeliveryNote &&
    !voucher.IsReversed &&
    !ENDED.includes(voucher.VoucherStatusID);

  onVouchersListItemTap = async ({ key, record }: RecordTap<ListedVoucher>): Promise<void> => {
    const { core, tolka } = this;
    if (key === 'Revers') await this.#reverse(record);
    if (key !== 'View') return;
    if (await tolka.getVouPri(record.VoucherCode, tolka.VouPrivilegView)) await this.viewVoucher(record);
    else await core.showMessage('NoPrivilegeToAccess');
  };

  async viewVoucher(voucher: ListedVoucher): Promise<void> {
    const { VoucherNumber, VoucherType } = voucher;
    if (RETURNS.includes(VoucherType)) {
      const featureCode = voucher.InvNumber ? 'IR' : 'R';
      const config = { ReturnType: VoucherType, ReturnNumber: VoucherNumber, featureCode };
      await this.core.addPanel('sales-viewreturn', config);
    } else {
      const config = { InvoiceType: VoucherType, InvoiceNumber: VoucherNumber };
      await this.core.addPanel('sales-viewinvoice', config);
    }
  }

  async #reverse(voucher: ListedVoucher): Promise<void> {
    const { app, core, data } = this;
    const { VoucherNumber, VoucherTotalVal } = voucher;
    if (this.#isForbidden) return core.showMessage('NotAllowed');
    if (voucher.IsReversed) return core.showMessage('AlreadyReversed');
    if (ENDED.includes(voucher.VoucherStatusID)) return core.showMessage('CanceldVouchre', [VoucherNumber]);
    const refund = await data.transaction((tx) => readRefund(app, tx, voucher));
    const params = [VoucherNumber, this.utils.amountText(VoucherTotalVal), this.#consequences(refund)];
    const paper = await app.printing.offer(codeOf(refund));
    if ((await core.showConfirmMessage('reverseReturn', params, { choice: paper })) !== true) return;
    const invoice = await reverseReturn(app, voucher);
    await this.#load();
    if (!invoice) return;
    core.tell('returnReversed', [VoucherNumber, invoice.VouNumber]);
    if (!paper?.isOn) return;
    const isUncleared = await data.transaction((tx) => app.einvoice.isUncleared(tx, invoice));
    await app.printing.printVoucher(invoice, { IsDeliveryNote: isUncleared ? 1 : 0 });
  }

  /** What becomes of the money that the customer got for the goods. */
  #consequences({ cash, notes, owed, points }: Refund): string {
    const kept = notes.reduce((sum, { value }) => sum + value, 0);
    return [
      cash > 0 && this.text(texts.takeCash, this.utils.amountText(cash)),
      kept > 0 && this.text(texts.takeNote, this.utils.amountText(kept)),
      owed > 0 && this.text(texts.owes, this.utils.amountText(owed)),
      points > 0 && this.text(texts.takePoints, pointText(this.utils, points)),
    ]
      .filter(Boolean)
      .join(' ');
  }
}
