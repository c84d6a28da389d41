/** Writes that a day is closed, with what was counted of each payment. */
import type { App } from '../../app.ts';
import {
  CASH,
  cashPayments,
  heldLineKey,
  heldLines,
  type SettlementVoucher,
} from '../../core/product/heldMoney.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import { DayStatus, getDayToClose, writeWorkingDay } from '../../core/product/workingDay.ts';
import { round } from '../../core/utils/numbers.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import {
  bfruOwnerWorkingDayCashPaymentCounted,
  bfruOwnerWorkingDayNonCashPaymentCounted,
  type WorkingDay,
} from '../../data/tables/workingDay.ts';
import type { CountedPayment, MoneyCount } from '../money/MoneyCount.ts';

export interface CountedDay {
  day: WorkingDay;
  lines: readonly CountedPayment[];
  totals: MoneyCount['totals'];
  Note: string | null;
}

/**
 * The refusals come before the first insert, and everything is read and written through the one
 * `tx`. The payments are written before the day itself, and `onCloseWorkingDay` comes last, with
 * the same counted total and date that the row of the day holds.
 */
export async function writeClosedDay(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  { day, lines, Note, totals }: CountedDay,
): Promise<WorkingDay> {
  const { action, core, tolka } = app;
  const { WorkingDayID, WorkingDayNumber, WorkingDayType } = day;
  // The day is looked up anew, for it may no longer be the one to close since the counting began.
  // When there is none, undefined differs from the ID and is refused as well.
  if ((await getDayToClose(tx, core.getDate()))?.WorkingDayID !== WorkingDayID)
    save.refuse('closedWorkingDay');
  const held = await tolka.getSettlementVouchersData(tx);
  if (!isStillHeld(held, lines)) save.refuse('heldMoneyHasChanged');

  const base = await tolka.getBaseCurrencyData(tx);
  const countOf = (line: Amounts) => ({
    WorkingDayID,
    CurrencyID: base?.CurrencyID ?? 0,
    CurrConvRate: base?.ExchangeRate ?? 1,
    PaymentAmount: line.TotalPaymentCountedValue,
    OriginalPaymentAmount: line.TotalCurrencyValue,
  });
  // Cash is counted once for a currency but written once for each payment: a line that stands for
  // three payments gives three rows, and one without payments gives none.
  await save.insert(
    bfruOwnerWorkingDayCashPaymentCounted,
    lines
      .filter(({ PaymentType }) => PaymentType === CASH)
      .flatMap((line) => countedCash(line, cashPayments(held, line.CurrencyID)))
      .map((line) => ({ WorkingDayCashPaymentCountedID: crypto.randomUUID(), ...countOf(line) })),
  );
  // Other payments were counted one by one, so a line gives one row and keeps the numbers of its
  // voucher and payment.
  await save.insert(
    bfruOwnerWorkingDayNonCashPaymentCounted,
    lines
      .filter(({ PaymentType }) => PaymentType !== CASH)
      .map((line) => ({
        WorkingDayNonCashPaymentCountedID: crypto.randomUUID(),
        VouType: line.VoucherType,
        VouNumber: line.VoucherNumber,
        PaymentType: line.PaymentType,
        PaymentNumber: line.PaymentNumber,
        ...countOf(line),
      })),
  );
  const closed: WorkingDay = {
    ...day,
    WorkingDayStatusID: DayStatus.closed,
    WorkingDayCloseDate: save.date,
    WorkingDayNote: Note,
    WorkingDayCloseBySystemHHUserID: core.getIntSetting('HHUserID', 0),
    WorkingDayCloseAmount: totals.TotalPaymentCountedValue,
    WorkingDayCloseDifferenceAmount: totals.TotalPaymentVariencesValue,
  };
  await writeWorkingDay(app, tx, save, closed);
  const { TotalPaymentCountedValue: counted } = totals;
  await save.demand(action.onCloseWorkingDay(tx, WorkingDayNumber, WorkingDayType, counted, save.date));
  return closed;
}

type Amounts = Pick<CountedPayment, 'TotalCurrencyValue' | 'TotalPaymentCountedValue'>;

/** He counts the cash of a currency as a whole, and the company hears of each payment: what is missing lacks on the last ones. */
function countedCash({ TotalPaymentCountedValue: counted }: Amounts, payments: readonly number[]): Amounts[] {
  // Of payments of 50, 40 and 60 with 120 counted, 50, 40 and 30 are found. With 200 counted the
  // last gets 110: it takes whatever is left, so that the rows still add up to what was counted.
  let left = counted;
  return payments.map((value, index) => {
    const found = index === payments.length - 1 ? left : Math.min(left, value);
    // Without rounding, 0.3 less 0.1 would leave 0.19999999999999998 for the next payment.
    left = round(left - found, 6);
    return { TotalCurrencyValue: value, TotalPaymentCountedValue: found };
  });
}

/** Money may have come or gone since it was counted. */
function isStillHeld(payments: readonly SettlementVoucher[], lines: readonly CountedPayment[]): boolean {
  const held = heldLines(payments);
  // Equal size and a match for each held line together show that nothing came and nothing went. A
  // line that was not counted finds undefined here, which equals no amount.
  const known = new Map(lines.map((line) => [heldLineKey(line), line.TotalCurrencyValue]));
  return (
    held.length === known.size &&
    held.every((line) => known.get(heldLineKey(line)) === line.TotalCurrencyValue)
  );
}
