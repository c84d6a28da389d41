import '../../../../ui/payment/texts.ts';
import { messages } from '../../../../base/translations.ts';
import { advanceNoteRows } from '../../../../core/product/advanceNotes.ts';
import { dayWork } from '../../../../core/product/dayCounters.ts';
import type { Posting } from '../../../../core/product/ledger.ts';
import {
  moneyInHand,
  movedPoints,
  overspent,
  owed,
  paid,
  spentNotes,
} from '../../../../core/product/money.ts';
import type { ReceiptDetail } from '../../../../data/tables/receipts.ts';
import { debtOf, settlementOf, voucherPayment } from '../../voucherPayment.ts';
import type { CommitStep, Draft } from '../draft.ts';
import { type PointMove, returnedPoints, spentPoints } from '../voucherPoints.ts';

/** What a voucher changes in debts, in the salesman's hand, in what the customer has with the company, and in the figures of the day. */

export const postMoney: CommitStep = async (tx, save, draft) => {
  await leaveDebt(tx, save, draft);
  await settleReturn(tx, save, draft);
  await takePayments(tx, save, draft);
  await movePoints(tx, save, draft);
  await countDay(tx, save, draft);
};

/** What is not paid at once the customer owes from now on, and has to pay by the terms agreed with him. */
const leaveDebt: CommitStep = async (_, save, { voucher, stamp }) => {
  const { invoice } = stamp.numbers;
  const InvoiceTotalVal = voucher.totals.InvoiceItemTotalVal;
  const left = debtOf(voucher);
  if (!invoice || left <= 0) return;
  const { InvoiceDueDate, InvoiceNearDueDate } = stamp.standing;
  const debt = {
    InvoiceType: invoice.VouTypeID,
    InvoiceNumber: invoice.VouNumber,
    CustomerID: voucher.terms.CustomerID,
    InvoiceDate: stamp.date,
    InvoiceDueDate,
    InvoiceTotalVal,
    InvoicePaidVal: voucher.terms.toMoney(InvoiceTotalVal - left),
    PaymentStatusID: 'N',
  };
  await save.insertData({ bfruInvoiceAging: [debt] });
  await save.post(owed({ ...debt, InvoiceNearDueDate }));
};

/** What a return has paid of the customer's open invoices he owes no longer, and what is left of it he can pay with. */
const settleReturn: CommitStep = async (_, save, { stamp, voucher }) => {
  const settlement = settlementOf(voucher);
  const { receipt, return: document } = stamp.numbers;
  if (!settlement || !document) return;
  const { CustomerID } = voucher.terms;
  const invoices = settlement.invoices.map(({ allowance, InvoiceSettleVal, ...invoice }) => ({
    ...invoice,
    InvoiceTotalPaidVal: InvoiceSettleVal + allowance,
  }));
  if (receipt) await save.post(paid(receipt, CustomerID, invoices));
  if (settlement.kept === 0) return;
  const vou = await save.takeNumberAlong('ADVANCENOTE');
  const { note, rows } = advanceNoteRows(stamp, vou, { CustomerID, value: settlement.kept, document });
  await save.insertData(rows);
  await save.post([note]);
};

/** What the salesman has received he holds until he hands it over. What was paid in advance may have been spent meanwhile. */
const takePayments: CommitStep = async (tx, save, { rows, stamp, voucher }) => {
  const { receipt } = stamp.numbers;
  if (!receipt) return;
  const payments = (rows.bfruReceiptDetail ?? []) as ReceiptDetail[];
  const spent = spentNotes(receipt, voucher.terms.CustomerID, payments);
  await save.post([...moneyInHand(receipt, payments), ...spent]);
  if (await overspent(tx, spent)) save.refuse('ExceedCustomerBalance');
};

/** Points that were paid with are used up. Those that have paid for returned goods come back with them. */
const movePoints: CommitStep = async (tx, save, draft) => {
  const { moves, worth } = await spentPoints(tx, draft);
  if (worth !== undefined)
    save.refuse('PaymentExceedsCustomerPointBalance', draft.app.utils.moneyText(worth));
  await postPoints(save, draft, moves);
  await postPoints(save, draft, await returnedPoints(tx, draft));
};

async function postPoints(
  save: Parameters<CommitStep>[1],
  { stamp }: Draft,
  moves: readonly PointMove[],
): Promise<void> {
  const { HHUserID } = stamp.madeBy;
  await save.insertData({ bfruLoyaltyProgramPointTransaction: moves.map((one) => ({ ...one, HHUserID })) });
  await save.post(moves.map(movedPoints));
}

/** What was sold, taken back and collected today, for home and the reports of the day. */
const countDay: CommitStep = async (_, save, { rows, stamp, voucher: { kind, totals } }) => {
  const counted: Posting[] = dayWork(stamp.date, stamp.numbers, {
    sold: kind.isGiftDelivery ? 0 : totals.InvoiceItemTotalVal,
    returned: kind.isReturnRequest ? 0 : totals.ReturnItemTotalVal,
    payments: (rows.bfruReceiptDetail ?? []) as ReceiptDetail[],
  });
  await save.post(counted);
};

/** The receipt tells of the money that a terminal has taken: from now on nobody looks for it. */

messages({
  PaymentIsSpent: [
    'This payment belongs to another document already',
    'هذه الدفعة مسجلة في مستند آخر',
    'Ce paiement appartient déjà à un autre document',
  ],
  'PaymentIsSpent.more': [
    'Tap it on the payment page to take it off there. What the customer has paid in advance he can pay with.',
    'اضغط عليها في صفحة الدفع لإزالتها. ويمكن للعميل الدفع مما دفعه مقدمًا.',
    "Touchez-le sur la page de paiement pour l'enlever. Le client peut payer avec ses acomptes.",
  ],
});

export const spendPayments: CommitStep = async (tx, save, { app, stamp, voucher }) => {
  const { receipt } = stamp.numbers;
  for (const { attempt } of voucherPayment(voucher).lines) {
    if (!receipt || !attempt) continue;
    if (!(await app.sales.spendPayment(tx, attempt, receipt))) save.refuse('PaymentIsSpent');
  }
};
