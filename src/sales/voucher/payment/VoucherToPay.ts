/** The open voucher, as the pages on which payments are entered see it. */
import type { Customer } from '../../../data/tables/customers.ts';
import { payByWallet } from '../../../documents/charge.ts';
import type { Approvals } from '../../../ui/access-card/Approvals.ts';
import type { PaidDocument } from '../../../ui/payment/paymentFacts.ts';
import type { Payment, PaymentLine, PaymentTerms } from '../../../ui/payment/paymentOf.ts';
import type { WaysToPay } from '../../../ui/payment/WaysToPay.ts';
import { chargedVoucher } from '../../model/save/checks/customerChecks.ts';

import { readStamp } from '../../model/save/stamp.ts';
import { codeOf } from '../../model/save/voucherDocuments.ts';
import { paymentTerms, settlementOf, voucherPayment } from '../../model/voucherPayment.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';

/**
 * Holds nothing but the screen: each getter asks its current voucher anew, so what `pay` has just
 * changed is what the next read works from, and no copy has to be kept in step.
 */
export class VoucherToPay implements PaidDocument {
  #screen: VoucherScreen;

  constructor(screen: VoucherScreen) {
    this.#screen = screen;
  }

  get customer(): Customer {
    return this.#screen.customerData;
  }
  get code(): string {
    // The direction of the money picks the document: a voucher with a settlement goes by its
    // return code, any other by its invoice code.
    return codeOf(this.#screen.voucher, this.isPaidOut ? 'return' : 'invoice');
  }
  get LOBID(): number | null {
    return this.#screen.voucher.header.LOBID;
  }
  get isPaidOut(): boolean {
    // The mere presence of a settlement decides, not its amount. `code` and `givesChange` both
    // follow from this answer.
    return settlementOf(this.#screen.voucher) !== undefined;
  }
  get givesChange(): boolean {
    return !this.isPaidOut;
  }
  get isAtCounter(): boolean {
    return this.#screen.kind.isPointOfSale;
  }
  get terms(): PaymentTerms {
    return paymentTerms(this.#screen.voucher);
  }
  get payments(): readonly PaymentLine[] | null {
    return this.#screen.voucher.header.payments;
  }
  get payment(): Payment {
    return voucherPayment(this.#screen.voucher);
  }
  pay(payments: readonly PaymentLine[]): void {
    // Takes the whole list of payments, not one to be added; an empty list is a valid answer and
    // differs from the null that `payments` may return.
    this.#screen.voucher.change({ payments });
  }
  get approvals(): Approvals {
    return this.#screen.asker.approvals;
  }
  get allowDelayedChecks(): boolean {
    return this.#screen.voucher.header.allowDelayedChecks;
  }
}

/** Whoever pays by wallet is charged before the voucher is saved: with the numbers that it would get now. */
export async function payVoucherByWallet(
  { app, core, voucher }: VoucherScreen,
  ways: WaysToPay,
): Promise<void> {
  // The stamp comes first because the charge needs its date and numbers. If it can't be had, the
  // message is shown and nobody is charged.
  const stamped = await readStamp(app, voucher);
  if (!stamped.ok) return core.showMessage(stamped.message);
  const { date, numbers } = stamped.stamp;
  // Also stands in for the receipt number below: with invoice INV00007 and no receipt number, both
  // are sent as INV00007.
  const invoice = numbers.invoice!;
  await payByWallet(ways, {
    ...chargedVoucher(app, voucher, stamped.stamp),
    // There is no receipt before something is paid.
    numbers: { transactionDate: date, invoice, receipt: numbers.receipt ?? invoice },
  });
}
