/** What else can be done while the customer pays. */
import texts from '../../../ui/payment/texts.ts';
import type { VoucherAction } from '../actions.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { customerInfo } from '../summaryActions.ts';
import { askAllowance, mayGiveAllowance } from './allowance.ts';

/** The number of the receipt on paper, and a note. */
export async function askReceiptDetails({ tolka, voucher }: InvoiceController): Promise<void> {
  // Opens with what the voucher already holds, so asking twice shows the earlier entry.
  const answer = await tolka.showOptions({
    labelTitle: texts.details,
    RTVRefNumber: voucher.header.ReceiptRefNo,
    RTVRefNotes: voucher.header.ReceiptNote,
  });
  // Without an answer both details stay as they were.
  if (!answer) return;
  // An emptied field is stored as null, not as an empty string, so clearing the number really
  // removes it.
  voucher.change({ ReceiptRefNo: answer.RTVRefNumber || null, ReceiptNote: answer.RTVRefNotes || null });
}

const actions: readonly VoucherAction[] = [
  {
    key: 'InvoiceCustomAllowance',
    icon: 'discount',
    text: texts.allowance,
    isOffered: ({ app, voucher }) => mayGiveAllowance(app, voucher),
    tap: askAllowance,
  },
  { key: 'Option', icon: 'edit', text: texts.details, tap: askReceiptDetails },
  customerInfo,
];

/**
 * An action without `isOffered` is always there. The others are asked at each call, so the list
 * follows the voucher, and the order above is kept.
 */
export const paymentActionsOf = (screen: InvoiceController): VoucherAction[] =>
  actions.filter(({ isOffered }) => isOffered?.(screen) ?? true);
