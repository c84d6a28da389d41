/** The customer pays on his own phone: he is sent a code, and the salesman types it here. Then the money is taken. */
import { messages } from '../../base/texts.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { sql } from '../../data/sql.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { VerificationField } from '../../ui/verification-field/VerificationField.ts';
import { confirmPayment, type GatewayAnswer, requestPayment } from '../online/gateway.ts';
import type { GatewayRequest, Taken } from '../online/services.ts';

messages({
  PaymentCodeNotConfirmed: [
    'The payment was not confirmed',
    'لم تُؤكد عملية الدفع',
    "Le paiement n'a pas été confirmé",
  ],
  'PaymentCodeNotConfirmed.more': ['{0}', '{0}', '{0}'],
});

export interface GatewayPaymentConfig {
  halaPaymentInfo?: GatewayRequest;
  tamaraPaymentInfo?: GatewayRequest;
  /** Who pays: it need not be the customer who is visited. */
  CustomerID: number;
  /** Keeps what the gateway can be asked again with, before it is asked to take the money. */
  remember: (confirmation: object) => Promise<void>;
}

const MOBILES = sql<Pick<Customer, 'CustomerMobile1' | 'CustomerMobile2'>, [customerId: number]>`
  SELECT CustomerMobile1, CustomerMobile2 FROM bfrdCustomer WHERE CustomerID = ?`;

export class GatewayPaymentController extends ScreenController<GatewayPaymentConfig, Taken> {
  request!: GatewayRequest;
  mobiles: { number: string }[] = [];
  mobileNumber = '';
  /** Once a code was sent. */
  field: VerificationField | undefined;
  isExpired = false;

  #requested: Extract<GatewayAnswer, { ok: true }> | undefined;
  /** The money may have been taken, and nobody has heard of it. */
  #isUnknown = false;

  async initPanel({ CustomerID, halaPaymentInfo, tamaraPaymentInfo }: GatewayPaymentConfig): Promise<void> {
    this.request = (halaPaymentInfo ?? tamaraPaymentInfo)!;
    const customer = await this.data.transaction((tx) => tx.getRecord(MOBILES, CustomerID));
    const numbers = [customer?.CustomerMobile1, customer?.CustomerMobile2].filter((one) => one) as string[];
    this.mobiles = numbers.map((number) => ({ number }));
    this.mobileNumber = numbers[0] ?? '';
  }

  onPaymentListItemTap({ record }: RecordTap<{ number: string }>): void {
    this.mobileNumber = record.number;
  }
  onConfirmPaymentLabelChange({ value }: LabelChange): void {
    this.mobileNumber = value;
  }

  async onConfirmPaymentLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'request' || key === 'resend') await this.#request();
    if (key === 'cancel') this.#leave();
  }

  async #request(): Promise<void> {
    if (!this.mobileNumber.trim()) return this.refuseField('mobileNumber', 'emptyCustomerMobileNumber');
    const asked = await requestPayment(this.app, { ...this.request, mobileNumber: this.mobileNumber });
    if (!asked.ok) return this.core.showMessage(asked.message);
    this.#requested = asked;
    this.isExpired = false;
    if (this.field) return this.field.reset(true);
    this.field = new VerificationField(this, {
      complete: (code) => this.#confirm(code),
      timeout: () => {
        this.isExpired = true;
      },
    });
  }

  async #confirm(paymentOtp: string): Promise<void> {
    const { paymentAmount, paymentGatewayID, paymentUrl, token } = this.request;
    const confirmation = {
      ...{ paymentUrl, paymentGatewayID, paymentAmount, paymentOtp },
      mobileNumber: this.mobileNumber,
      paymentResponse: this.#requested!.result,
      paymentRequestID: this.#requested!.paymentRequestID,
    };
    await this.config.remember(confirmation);
    const confirmed = await confirmPayment(this.app, { ...confirmation, token });
    this.#isUnknown = !confirmed.ok && !confirmed.isKnown;
    this.field!.setVerified(confirmed.ok);
    if (confirmed.ok) return this.close({ status: 'approved', reply: confirmed.result });
    await this.core.showMessage('PaymentCodeNotConfirmed', [this.text(confirmed.message)]);
    // The same code can be sent once more.
    if (this.#isUnknown) this.field!.reset(false);
  }

  #leave(): void {
    this.field?.clearTimer();
    this.close(this.#isUnknown ? undefined : { status: 'refused' });
  }
  onBackButtonTap(): true {
    this.#leave();
    return true;
  }
}
