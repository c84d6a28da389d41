/** Customers pay through gateways on their own phones. Each dialog begins with the question to which number the request goes. */
import { html, type TemplateResult } from 'lit';
import { messages, texts } from '../../base/translations.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { sql } from '../../data/sql.ts';
import type { Customer } from '../../data/tables/customers.ts';
import { type KeyTap, type LabelChange, label } from '../../kit/label.ts';
import { list, type RecordTap } from '../../kit/list.ts';
import { code, num } from '../../kit/number.ts';
import { tick } from '../../kit/parts.ts';
import type { AttemptAtHand, GatewayRequest, ServiceEnd } from '../online/services.ts';

export interface GatewayPaymentConfig extends Pick<AttemptAtHand, 'remember'> {
  halaPaymentInfo?: GatewayRequest;
  tamaraPaymentInfo?: GatewayRequest;
  /** Who pays: it need not be the customer who is visited. */
  CustomerID: number;
}

const MOBILES = sql<Pick<Customer, 'CustomerMobile1' | 'CustomerMobile2'>, [customerId: number]>`
  SELECT CustomerMobile1, CustomerMobile2 FROM bfrdCustomer WHERE CustomerID = ?`;

export abstract class GatewayPaymentController extends ScreenController<GatewayPaymentConfig, ServiceEnd> {
  request!: GatewayRequest;
  mobiles: { number: string }[] = [];
  mobileNumber = '';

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
    if (key === 'cancel') await this.leave();
    if (key !== 'request' && key !== 'resend') return;
    if (!this.mobileNumber.trim()) return this.refuseField('mobileNumber', 'mobileNumberMissing');
    await this.send();
  }
  onBackButtonTap(): true {
    void this.core.run(() => this.leave());
    return true;
  }

  /** Asks the gateway to turn to the customer, for the first time or once more. */
  protected abstract send(): Promise<unknown>;
  protected abstract leave(): unknown;
}

messages({
  mobileNumberMissing: ['Enter the mobile number', 'أدخل رقم الجوال', 'Saisissez le numéro de mobile'],
});

const own = texts({
  mobileNumber: ['Mobile number', 'رقم الجوال', 'Numéro de mobile'],
});

export const gatewayAmountView = ({ core, request, utils }: GatewayPaymentController): TemplateResult =>
  html`<div class="figure hero"><span></span>${num(utils.moneyText(request.paymentAmount), core.getSetting('CurrencySymbol', ''))}</div>`;

export const gatewayRequestView = (
  dialog: GatewayPaymentController,
  { question, send }: { question: string; send: string },
): TemplateResult => html`<div class="body">
    <div class="pack">${gatewayAmountView(dialog)}<h2>${question}</h2></div>
    ${list({
      rows: dialog.mobiles,
      row: ({
        number,
      }) => html`<button class="row" key="mobile" aria-pressed=${number === dialog.mobileNumber}>
        ${tick(number === dialog.mobileNumber)}<span class="name">${code(number)}</span>
      </button>`,
      tap: dialog.onPaymentListItemTap,
    })}
  </div>
  <footer class="foot" ${label({ tap: dialog.onConfirmPaymentLabelTap, input: dialog.onConfirmPaymentLabelChange })}>
    <label class="field">${dialog.text(own.mobileNumber)}
      <span class="entry"><input key="mobileNumber" type="tel" inputmode="tel" autocomplete="off" .value=${dialog.mobileNumber} /></span>
    </label>
    <div class="acts">
      <button class="btn" key="cancel">${dialog.text('cancel')}</button>
      <button class="btn main" key="request" submitButton>${send}</button>
    </div>
  </footer>`;
