/**
 * The code with which a customer confirms a document: it is sent to his phone, where the company wants it. It holds for what he saw.
 *
 *   const isCoded: Check<Draft> = (draft) => code.objection(codedDocument(draft)); // one CustomerCode for each open document
 */
import type { App } from '../app.ts';
import { namesFrom } from '../base/names.ts';
import { messages } from '../base/translations.ts';
import type { Customer } from '../data/tables/customers.ts';
import type { HHUser } from '../data/tables/users.ts';
import type { Figures } from '../ui/access-card/Approvals.ts';
import type { Objection } from '../ui/asking/agree.ts';

messages({
  OTPConfirmMessage: [
    'The customer cannot confirm by phone. Go on without a code?',
    'لا يمكن للعميل التأكيد عبر الهاتف. هل تريد المتابعة بدون رمز؟',
    'Le client ne peut pas confirmer par téléphone. Continuer sans code ?',
  ],
  'OTPConfirmMessage.yes': ['Go on', 'متابعة', 'Continuer'],
});

/** A document, as its customer and the company are told of it. */
export interface CodedDocument {
  /** Whatever changes it he confirms anew. */
  agreedOn: string;
  /** How much of it a supervisor allows without a code. */
  figures: Figures;
  /** What he reads that it costs him: its value, unless he gives something else for it. */
  told?: number;
  /** As the company's records name it, whatever language the app speaks. */
  OperationDescLan1: string;
  OperationDescLan2: string;
  OperationDescLan3: string;
  OperationDescLan4: string;
  VoucherType: string;
  VoucherNumber: string;
  VoucherValue: number;
  LoyaltyPaymentValue: number;
}

/** The values of `SkipModeForOTPMobileOperations`, for customers without a mobile number. */
const Skip = { refused: [1], asked: [2, 4], approved: [3, 5] };

export class CustomerCode {
  #app: App;
  #customerId: number;
  #customer: Customer | undefined;
  #user: HHUser | undefined;
  #confirmed: string | undefined;
  /** A supervisor is to allow it without a code. */
  #isSkipped = false;

  constructor(app: App, customerId: number) {
    this.#app = app;
    this.#customerId = customerId;
  }

  /** What stands in the way of a document that needs a code. */
  objection(document: CodedDocument): Objection | undefined {
    const customer = this.#customer;
    if (!customer) return { message: 'Loading', fetch: () => this.#readCustomer() };
    if (this.#confirmed === document.agreedOn) return undefined;
    if (this.#isSkipped) return this.#approval(document, customer);
    const mode = this.#app.tolka.getCustomerSetting('SkipModeForOTPMobileOperations', this.#customerId, 1);
    if (!customer.CustomerMobile1) {
      if (Skip.refused.includes(mode)) return { message: 'emptyCustomerMobileNumber' };
      if (Skip.asked.includes(mode)) return { message: 'OTPConfirmMessage', isQuestion: true };
      if (Skip.approved.includes(mode)) return this.#approval(document, customer);
    }
    return { message: 'Loading', fetch: () => this.#confirm(document, customer) };
  }

  async #readCustomer(): Promise<boolean> {
    const { customer, data, tolka } = this.#app;
    await data.transaction(async (tx) => {
      this.#customer = await customer.getCustomer(tx, this.#customerId);
      this.#user = await tolka.getHHUser(tx);
    });
    return this.#customer !== undefined;
  }

  #approval({ agreedOn, figures, told, ...operation }: CodedDocument, customer: Customer): Objection {
    const details = {
      HHUserID: this.#user?.HHUserID ?? null,
      HHUserName: this.#user?.HHUserName ?? null,
      ...namesFrom(this.#user, 'HHUserDesc'),
      CustomerNumber: customer.CustomerNumber,
      ...namesFrom(customer, 'CustomerDesc', 'CustomerNameDesc'),
      ...operation,
      StatusDescLan1: 'No Mobile Number',
      StatusDescLan2: 'لا يوجد رقم هاتف',
      StatusDescLan3: 'No Mobile Number',
      StatusDescLan4: 'No Mobile Number',
    };
    return {
      message: 'OTPConfirmMessage',
      approval: 'SKIPOTPMOBILE',
      covers: figures,
      details: { ACCustomField9: JSON.stringify(details) },
    };
  }

  async #confirm(document: CodedDocument, customer: Customer): Promise<boolean> {
    const { core, tolka, utils } = this.#app;
    const {
      agreedOn,
      LoyaltyPaymentValue,
      VoucherNumber,
      VoucherType,
      VoucherValue,
      told = VoucherValue,
    } = document;
    const answer = await core.addPanelModal('sales-salesVoucherRequestVerificationOTP', {
      mobileNumber: customer.CustomerMobile1 ?? '',
      CustomerID: customer.CustomerID,
      NotificationMessageBody: tolka
        .getSetting('MobileOperationsOTPMessageFormat', '{VoucherType}: {Value}')
        .replace('{VoucherType}', VoucherType)
        .replace('{Value}', utils.moneyText(told)),
      operation: VoucherType,
      voucherNumber: VoucherNumber,
      voucherValue: VoucherValue,
      loyaltyPaymentValue: LoyaltyPaymentValue,
    });
    if (answer === 'confirmed') this.#confirmed = agreedOn;
    if (answer === 'skipped') this.#isSkipped = true;
    return answer !== undefined;
  }
}
