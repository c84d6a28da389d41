/** The open voucher, as the pages on which payments are entered see it. */
import type { Customer } from '../../../data/tables/customers.ts';
import type { Approvals } from '../../../ui/access-card/Approvals.ts';
import type { PaidDocument } from '../../../ui/payment/paymentFacts.ts';
import type { Payment, PaymentLine, PaymentTerms } from '../../../ui/payment/paymentOf.ts';
import { codeOf } from '../../model/save/voucherDocuments.ts';
import { paymentTerms, settlementOf, voucherPayment } from '../../model/voucherPayment.ts';
import type { InvoiceController } from '../InvoiceController.ts';

export class VoucherToPay implements PaidDocument {
  #screen: InvoiceController;

  constructor(screen: InvoiceController) {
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
