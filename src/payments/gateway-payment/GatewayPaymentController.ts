/** The customer pays on his own phone: he is sent a code, and the salesman types it here. Then the money is taken. */
import { messages } from '../../base/translations.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { sql } from '../../data/sql.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { VerificationField } from '../../ui/verification-field/VerificationField.ts';
import {
  type Confirmation,
  confirmPayment,
  type GatewayAnswer,
  requestPayment,
} from '../online/paymentGateway.ts';
import type { AttemptAtHand, GatewayRequest, ServiceEnd } from '../online/services.ts';
import '../online/terminalMessages.ts';

messages({
  PaymentCodeNotConfirmed: [
    'The payment was not confirmed',
    'لم تُؤكد عملية الدفع',
    "Le paiement n'a pas été confirmé",
  ],
  'PaymentCodeNotConfirmed.more': ['{0}', '{0}', '{0}'],
  PaymentCodeUnanswered: [
    'Nobody knows yet whether {0} was paid',
    'لم يتأكد بعد دفع مبلغ {0}',
    'On ne sait pas encore si {0} a été payé',
  ],
  'PaymentCodeUnanswered.more': [
    'Type the same code again. The customer is not charged twice.',
    'أدخل الرمز نفسه مرة أخرى. لن يُخصم المبلغ من العميل مرتين.',
    'Saisissez de nouveau le même code. Le client ne sera pas débité deux fois.',
  ],
});

export interface GatewayPaymentConfig extends Pick<AttemptAtHand, 'remember'> {
  halaPaymentInfo?: GatewayRequest;
  tamaraPaymentInfo?: GatewayRequest;
  /** Who pays: it need not be the customer who is visited. */
  CustomerID: number;
}

const MOBILES = sql<Pick<Customer, 'CustomerMobile1' | 'CustomerMobile2'>, [customerId: number]>`
  SELECT CustomerMobile1, CustomerMobile2 FROM bfrdCustomer WHERE CustomerID = ?`;

export class GatewayPaymentController extends ScreenController<GatewayPaymentConfig, ServiceEnd> {
  request!: GatewayRequest;
  mobiles: { number: string }[] = [];
  mobileNumber = '';
  /** Takes the code, once one was sent. */
  field: VerificationField | undefined;
  isExpired = false;

  #requested: Extract<GatewayAnswer, { ok: true }> | undefined;
  /** What the gateway was asked to take the money with, while nobody has heard whether it did. */
  #unanswered: Confirmation | undefined;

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
    if (!(await this.#isAnswered())) return;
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
    // The same code may be sent once more.
    if (this.#unanswered?.paymentOtp !== paymentOtp && !(await this.#isAnswered()))
      return this.field!.reset(false);
    const { paymentAmount, paymentGatewayID, paymentUrl } = this.request;
    const confirmation = {
      ...{ paymentUrl, paymentGatewayID, paymentAmount, paymentOtp },
      mobileNumber: this.mobileNumber,
      paymentResponse: this.#requested!.result,
      paymentRequestID: this.#requested!.paymentRequestID,
    };
    await this.config.remember(confirmation);
    const answer = await this.#take(confirmation);
    if (!answer.ok && answer.isKnown)
      await this.core.showMessage('PaymentCodeNotConfirmed', [this.text(answer.message)]);
  }

  /** Ends the payment when the money was taken. Without an answer the code may be right: it is to be typed once more. */
  async #take(confirmation: Confirmation): Promise<GatewayAnswer> {
    this.#unanswered = confirmation;
    const answer = await confirmPayment(this.app, { ...confirmation, token: this.request.token });
    if (!answer.ok && !answer.isKnown) {
      this.field!.reset(false);
      await this.core.showMessage('PaymentCodeUnanswered', [
        this.utils.moneyText(this.request.paymentAmount),
      ]);
      return answer;
    }
    this.#unanswered = undefined;
    this.field!.setVerified(answer.ok);
    if (answer.ok) this.close({ status: 'approved', reply: answer.result });
    return answer;
  }

  /** Another code is another payment: none is asked for before it is known that the last one took no money. */
  async #isAnswered(): Promise<boolean> {
    if (!this.#unanswered) return true;
    const answer = await this.#take(this.#unanswered);
    return !answer.ok && answer.isKnown;
  }

  #leave(): void {
    this.field?.clearTimer();
    this.close(this.#unanswered ? undefined : { status: 'refused' });
  }
  onBackButtonTap(): true {
    this.#leave();
    return true;
  }
}
