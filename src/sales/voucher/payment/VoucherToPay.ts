/** The open voucher, as the pages on which payments are entered see it. */
import type { Customer } from '../../../data/tables/customers.ts';
import { paidBy, takeMoney } from '../../../documents/charge.ts';
import type { Approvals } from '../../../ui/access-card/Approvals.ts';
import type { PaidDocument } from '../../../ui/payment/paymentFacts.ts';
import { WALLET } from '../../../ui/payment/paymentKinds.ts';
import { isAsked, type Payment, type PaymentLine, type PaymentTerms } from '../../../ui/payment/paymentOf.ts';
import type { WaysToPay } from '../../../ui/payment/WaysToPay.ts';
import { chargedVoucher } from '../../model/save/checks/customerChecks.ts';

import { readStamp } from '../../model/save/stamp.ts';
import { codeOf } from '../../model/save/voucherDocuments.ts';
import { paymentTerms, settlementOf, voucherPayment } from '../../model/voucherPayment.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';

export class VoucherToPay implements PaidDocument {
  #screen: VoucherScreen;

  constructor(screen: VoucherScreen) {
    this.#screen = screen;
  }

  get customer(): Customer {
    return this.#screen.customerData;
  }
  get code(): string {
    return codeOf(this.#screen.voucher, this.isPaidOut ? 'return' : 'invoice');
  }
  get LOBID(): number | null {
    return this.#screen.voucher.header.LOBID;
  }
  get isPaidOut(): boolean {
    return settlementOf(this.#screen.voucher) !== undefined;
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
    this.#screen.voucher.change({ payments });
  }
  get approvals(): Approvals {
    return this.#screen.asker.approvals;
  }
  get allowDelayedChecks(): boolean {
    return this.#screen.voucher.header.allowDelayedChecks;
  }
}

/** A wallet takes the money at once, not while the voucher is saved. */
export async function payByWallet({ app, core, voucher }: VoucherScreen, ways: WaysToPay): Promise<void> {
  const payment = ways.payments.find(isAsked);
  if (!payment?.Value) return;
  const stamped = await readStamp(app, voucher);
  if (!stamped.ok) return core.showMessage(stamped.message);
  const { date, numbers } = stamped.stamp;
  const invoice = numbers.invoice!;
  // There is no receipt before something is paid.
  const documents = { transactionDate: date, invoice, receipt: numbers.receipt ?? invoice };
  const charged = chargedVoucher(app, voucher, stamped.stamp);
  const taken = await takeMoney(app, charged, payment, documents);
  // What nobody knows yet stays in sight: the save looks for it again.
  if (taken !== 'unknown') ways.enter(WALLET, taken ? [paidBy(payment, taken)] : []);
}
