/** The customer confirms what he buys with a code that is sent to his phone, where the company wants it. */
import type { App } from '../../../../app.ts';
import { messages } from '../../../../base/translations.ts';
import type { Customer } from '../../../../data/tables/customers.ts';
import type { HHUser } from '../../../../data/tables/users.ts';
import type { Figures } from '../../../../ui/access-card/Approvals.ts';
import type { Check, Objection } from '../../../../ui/asking/agree.ts';
import { agreedOn, describeVoucher, needsCode, pointsOf } from '../../customer/customerCode.ts';
import type { Voucher } from '../../Voucher.ts';
import { debtOf } from '../../voucherPayment.ts';
import type { Draft } from '../draft.ts';

messages({
  OTPConfirmMessage: [
    'The customer cannot confirm by phone. Go on without a code?',
    'لا يمكن للعميل التأكيد عبر الهاتف. هل تريد المتابعة بدون رمز؟',
    'Le client ne peut pas confirmer par téléphone. Continuer sans code ?',
  ],
});

/** What is known by now of the customer and his answer. */
interface Confirmation {
  customer: Customer;
  user: HHUser | undefined;
  /** What he has confirmed. */
  confirmed?: string;
  /** A supervisor is to allow it without a code. */
  isSkipped?: boolean;
}
/**
 * The check runs anew after each step, so what was read and answered has to outlive a run. The
 * entry belongs to one voucher object and goes when that goes.
 */
const known = new WeakMap<Voucher, Confirmation>();

/** By `SkipModeForOTPMobileOperations`, for customers without a mobile number. */
const Skip = { refused: [1], asked: [2, 4], approved: [3, 5] };

/**
 * Each run takes the next open step: read the customer, then accept an answer that still holds,
 * then ask for approval, refuse, or open the panel for the code.
 */
const isConfirmed: Check<Draft> = (draft) => {
  const { app, voucher } = draft;
  const setting = (code: string) => app.tolka.getCustomerSetting(code, voucher.terms.CustomerID, 1);
  if (!needsCode(voucher, setting('RequireOTPForMobileOperations'))) return undefined;
  const confirmation = known.get(voucher);
  if (!confirmation) return { message: 'Loading', fetch: () => readCustomer(app, voucher) };
  // The texts are compared whole, so a confirmation lapses as soon as agreedOn gives another one
  // for the voucher.
  if (confirmation.confirmed === agreedOn(voucher)) return undefined;
  const mode = setting('SkipModeForOTPMobileOperations');
  // This comes before the look at the mobile number, because a customer who has one may be skipped
  // in the panel as well.
  if (confirmation.isSkipped) return approval(draft, confirmation);
  // Without a number, mode 1 refuses, 2 and 4 ask the user, 3 and 5 need an approval. Any other
  // mode falls through to the panel, which then gets an empty number.
  if (!confirmation.customer.CustomerMobile1) {
    if (Skip.refused.includes(mode)) return { message: 'emptyCustomerMobileNumber' };
    if (Skip.asked.includes(mode)) return { message: 'OTPConfirmMessage', isQuestion: true };
    if (Skip.approved.includes(mode)) return approval(draft, confirmation);
  }
  return { message: 'Loading', fetch: () => confirm(draft, confirmation) };
};
export default isConfirmed;

async function readCustomer({ customer, data, tolka }: App, voucher: Voucher): Promise<boolean> {
  const read = await data.transaction(async (tx) => ({
    customer: await customer.getCustomer(tx, voucher.terms.CustomerID),
    user: await tolka.getHHUser(tx),
  }));
  // Only a customer who was found is remembered. Otherwise the answer is false, and the next run
  // reads again. The user may be missing, which detailsOf allows for.
  if (read.customer) known.set(voucher, read as Confirmation);
  return read.customer !== undefined;
}

const approval = (draft: Draft, confirmation: Confirmation): Objection => ({
  message: 'OTPConfirmMessage',
  approval: 'SKIPOTPMOBILE',
  covers: figuresOf(draft),
  details: { ACCustomField9: JSON.stringify(detailsOf(draft, confirmation)) },
});

/** What the customer would have confirmed. */
const figuresOf = ({ voucher }: Draft): Figures => ({
  ordered: voucher.totals.OrderItemTotalVal,
  sold: voucher.totals.InvoiceItemTotalVal,
  returned: voucher.totals.ReturnItemTotalVal,
  points: pointsOf(voucher),
  owed: debtOf(voucher),
});

function detailsOf({ stamp, voucher }: Draft, { customer, user }: Confirmation) {
  // Four fields are taken out so that they can be put back in their own places below. What remains
  // in operation is passed on as it is.
  const { LoyaltyPaymentValue, VoucherNumber, VoucherType, VoucherValue, ...operation } = describeVoucher(
    voucher,
    stamp,
  );
  // JSON.stringify drops undefined values, so null keeps the user's keys in the text even when no
  // user was read.
  return {
    HHUserID: user?.HHUserID ?? null,
    HHUserName: user?.HHUserName ?? null,
    HHUserDescLan1: user?.HHUserDescLan1 ?? null,
    HHUserDescLan2: user?.HHUserDescLan2 ?? null,
    HHUserDescLan3: user?.HHUserDescLan3 ?? null,
    HHUserDescLan4: user?.HHUserDescLan4 ?? null,
    CustomerNumber: customer.CustomerNumber,
    CustomerNameDescLan1: customer.CustomerDescLan1,
    CustomerNameDescLan2: customer.CustomerDescLan2,
    CustomerNameDescLan3: customer.CustomerDescLan3,
    CustomerNameDescLan4: customer.CustomerDescLan4,
    ...operation,
    VoucherValue,
    StatusDescLan1: 'No Mobile Number',
    StatusDescLan2: 'لا يوجد رقم هاتف',
    StatusDescLan3: 'No Mobile Number',
    StatusDescLan4: 'No Mobile Number',
    VoucherType,
    VoucherNumber,
    LoyaltyPaymentValue,
  };
}

async function confirm(draft: Draft, confirmation: Confirmation): Promise<boolean> {
  const { app, stamp, voucher } = draft;
  const { customer } = confirmation;
  const { LoyaltyPaymentValue, VoucherNumber, VoucherType, VoucherValue } = describeVoucher(voucher, stamp);
  // Taken before the panel opens, so that the answer is tied to what was shown. If the voucher
  // changes meanwhile, the comparison in isConfirmed fails and he is asked again.
  const shown = agreedOn(voucher);
  // Each placeholder is replaced once, at its first place in the format. The default format gives
  // the voucher type, a colon and the amount.
  const answer = await app.core.addPanelModal('sales-salesVoucherRequestVerificationOTP', {
    mobileNumber: customer.CustomerMobile1 ?? '',
    CustomerID: customer.CustomerID,
    NotificationMessageBody: app.tolka
      .getSetting('MobileOperationsOTPMessageFormat', '{VoucherType}: {Value}')
      .replace('{VoucherType}', VoucherType)
      .replace('{Value}', app.utils.moneyText(VoucherValue)),
    operation: VoucherType,
    voucherNumber: VoucherNumber,
    voucherValue: VoucherValue,
    loyaltyPaymentValue: LoyaltyPaymentValue,
  });
  // Stores the text and not a mere yes, since isConfirmed compares it with the voucher of that
  // moment.
  if (answer === 'confirmed') confirmation.confirmed = shown;
  // The panel only notes the wish to skip. The next run turns it into an approval, and the mark
  // stays for this voucher.
  if (answer === 'skipped') confirmation.isSkipped = true;
  // A panel closed without an answer gives false and leaves the confirmation as it was.
  return answer !== undefined;
}
