/** Writes that a day is closed, with what was counted of each payment. */
import type { App } from '../../app.ts';
import { CASH, heldLineKey, heldLines } from '../../core/product/heldMoney.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import { DayStatus, getDayToClose, writeWorkingDay } from '../../core/product/workingDay.ts';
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

export async function writeClosedDay(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  { day, lines, Note, totals }: CountedDay,
): Promise<WorkingDay> {
  const { action, core, tolka } = app;
  const { WorkingDayID, WorkingDayNumber, WorkingDayType } = day;
  if ((await getDayToClose(tx, core.getDate()))?.WorkingDayID !== WorkingDayID)
    save.refuse('closedWorkingDay');
  if (!(await isStillHeld(app, tx, lines))) save.refuse('heldMoneyHasChanged');

  const base = await tolka.getBaseCurrencyData(tx);
  const countOf = (line: CountedPayment) => ({
    WorkingDayID,
    CurrencyID: base?.CurrencyID ?? 0,
    CurrConvRate: base?.ExchangeRate ?? 1,
    PaymentAmount: line.TotalPaymentCountedValue,
    OriginalPaymentAmount: line.TotalCurrencyValue,
  });
  await save.insert(
    bfruOwnerWorkingDayCashPaymentCounted,
    lines
      .filter(({ PaymentType }) => PaymentType === CASH)
      .map((line) => ({ WorkingDayCashPaymentCountedID: crypto.randomUUID(), ...countOf(line) })),
  );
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

/** Money may have come or gone since it was counted. */
async function isStillHeld(
  { tolka }: App,
  tx: Transaction,
  lines: readonly CountedPayment[],
): Promise<boolean> {
  const held = heldLines(await tolka.getSettlementVouchersData(tx));
  const known = new Map(lines.map((line) => [heldLineKey(line), line.TotalCurrencyValue]));
  return (
    held.length === known.size &&
    held.every((line) => known.get(heldLineKey(line)) === line.TotalCurrencyValue)
  );
}
