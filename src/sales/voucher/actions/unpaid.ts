/** A cash invoice may be left unpaid for the moment, where the company allows that, or a supervisor. */
import { messages } from '../../../base/translations.ts';
import { agree, type Check } from '../../../ui/asking/agree.ts';
import { dueOf } from '../../model/voucherPayment.ts';
import type { VoucherAction } from '../actions.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import texts from '../texts.ts';

messages({
  ALLOWDELCSHINV: [
    'This cash invoice is to be paid later',
    'سيتم دفع هذه الفاتورة النقدية لاحقًا',
    'Cette facture au comptant sera payée plus tard',
  ],
});

/** The values of `AllowPaymentDelayForCashInvoices`. */
const Delay = { allowed: 2, approved: 3 };

/** Once for the voucher, however often he changes his mind. */
const mayDelay: Check<InvoiceController> = ({ tolka, voucher }) =>
  tolka.getSetting('AllowPaymentDelayForCashInvoices', 0) === Delay.approved
    ? {
        message: 'ALLOWDELCSHINV',
        approval: 'ALLOWDELCSHINV',
        covers: 'all',
        details: { ACCustomField9: JSON.stringify({ HeaderNetValue: dueOf(voucher) }) },
      }
    : undefined;

const unpaid: VoucherAction = {
  key: 'UnpaidInvoice',
  icon: 'due',
  text: texts.payLater,
  isOn: ({ voucher }) => voucher.header.UnpaidInvoice === 1,
  isOffered: ({ tolka, voucher: { header, kind } }) =>
    kind.isInvoice &&
    header.invoiceType === 'cashInvoice' &&
    Object.values(Delay).includes(tolka.getSetting('AllowPaymentDelayForCashInvoices', 0)),
  async tap(screen) {
    const { asker, voucher } = screen;
    if (!(await agree([mayDelay], screen, asker))) return;
    voucher.change({ UnpaidInvoice: voucher.header.UnpaidInvoice === 1 ? 0 : 1 });
  },
};
export default unpaid;
