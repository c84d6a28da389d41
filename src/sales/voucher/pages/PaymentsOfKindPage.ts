/** The payments of one kind, such as cheques. */
import type { TemplateResult } from 'lit';
import type { Titlebar } from '../../../core/screens/screen.ts';
import type { PaymentLines } from '../../../ui/payment/PaymentLines.ts';
import { paymentLinesView } from '../../../ui/payment/PaymentLinesView.ts';
import { VoucherPage } from '../VoucherPage.ts';

/**
 * Shows the single payments of the kind opened on the payment page. It holds no state: title,
 * leaving and view go to that page's `PaymentLines`, and reloading goes to the page itself.
 */
declare global {
  interface VoucherPages {
    paymentsOfKind: PaymentsOfKindPage;
  }
}

export default class PaymentsOfKindPage extends VoucherPage {
  get #lines(): PaymentLines {
    // Looked up at each use, so both pages work on the same lines.
    return this.screen.pages.payment.ways.lines;
  }
  titlebar(): Titlebar {
    return this.#lines.titlebar();
  }
  confirmLeave(): Promise<boolean> {
    return this.#lines.confirmLeave();
  }
  reload(): Promise<void> {
    return this.screen.pages.payment.reload();
  }
  view(): TemplateResult {
    return paymentLinesView(this.#lines);
  }
}
