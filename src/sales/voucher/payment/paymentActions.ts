/** What else can be done while the customer pays for a voucher. */
import type { App } from '../../../app.ts';
import texts from '../../../ui/payment/texts.ts';
import { UnitQuantity } from '../../../ui/unit-quantity/UnitQuantity.ts';
import type { Voucher } from '../../model/Voucher.ts';
import { dueOf, settlementOf } from '../../model/voucherPayment.ts';
import { printReceiptDraft } from '../papers.ts';
import { customerInfo } from '../summaryActions.ts';
import type { VoucherAction } from '../VoucherPage.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';

/** In the order of their keys. */
export const paymentActions = (): readonly VoucherAction[] => [
  allowance,
  receiptDetails,
  printReceiptDraft,
  customerInfo,
];

/** The values of `SupportCustomAllowance`. */
const Allowance = { always: 1, forCash: 2 };

/** What the customer is let off as he pays, where the company gives something away. */
const allowance: VoucherAction = {
  key: 'InvoiceCustomAllowance',
  icon: 'discount',
  text: texts.allowance,
  // Depends on the setting and on the voucher, so the answer can differ from one voucher to the
  // next.
  isOffered: ({ app, voucher }) => mayGiveAllowance(app, voucher),
  tap: askAllowance,
};

/**
 * This constant and `allowance` stand below `paymentActions`, which therefore has to be a
 * function: a list built while the module loads would read them before they have a value. The
 * handlers they name are function declarations and can be used before their place in the file.
 */
const receiptDetails: VoucherAction = {
  key: 'Option',
  icon: 'edit',
  text: texts.details,
  tap: askReceiptDetails,
};

/** The number of the receipt on paper, and a note. */
export async function askReceiptDetails({ tolka, voucher }: VoucherScreen): Promise<void> {
  // The present number and note are passed along, so they can be corrected instead of typed again.
  const answer = await tolka.showOptions({
    labelTitle: texts.details,
    RTVRefNumber: voucher.header.ReceiptRefNo,
    RTVRefNotes: voucher.header.ReceiptNote,
  });
  // Leaving without an answer changes nothing, unlike confirming empty fields.
  if (!answer) return;
  // Empty fields become null.
  voucher.change({ ReceiptRefNo: answer.RTVRefNumber || null, ReceiptNote: answer.RTVRefNotes || null });
}

function mayGiveAllowance({ tolka }: App, voucher: Voucher): boolean {
  const { header } = voucher;
  // Checked before the setting, so that even the mode for all invoices gives nothing on a voucher
  // with a settlement.
  if (settlementOf(voucher)) return false;
  const mode = tolka.getSetting('SupportCustomAllowance', 0);
  // Mode 1 holds for every invoice type, mode 2 for cash invoices alone; the default 0 fails both
  // tests.
  return mode === Allowance.always || (mode === Allowance.forCash && header.invoiceType === 'cashInvoice');
}

function askAllowance(screen: VoucherScreen): Promise<boolean> {
  const { utils, voucher } = screen;
  const keypad = new UnitQuantity<{ readonly InvoiceCustomAllowance: number }>(screen, {
    title: () => screen.text(texts.allowance),
    fieldList: [
      {
        fieldName: 'InvoiceCustomAllowance',
        fieldType: 'money',
        title: texts.allowance,
        confirm: (_, value) => {
          const due = dueOf(voucher);
          // Only more than the amount due is refused: with 80 due, 80 passes. The refusal names
          // the limit and comes before the change, so a refused value never reaches the voucher.
          if (value > due) return screen.refuse('ExceedTotalSelectedInvoices', utils.moneyText(due));
          voucher.change({ InvoiceCustomAllowance: value });
          return true;
        },
      },
    ],
  });
  return keypad.ask(voucher.header);
}
