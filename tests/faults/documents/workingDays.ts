/*
 * Closes the working day if there is one to close, and opens a new one otherwise, so that one run
 * does only one of the two. Both ways save through saveWorkingDay. Closing also needs the held
 * money, which is read beforehand in the same transaction as the day.
 */
import { sumOf } from '../../../src/base/arrays.ts';
import { toTolkaString } from '../../../src/base/dates.ts';
import { heldLines } from '../../../src/core/product/heldMoney.ts';
import {
  DayStatus,
  getDayToClose,
  saveWorkingDay,
  writeWorkingDay,
} from '../../../src/core/product/workingDay.ts';
import { writeClosedDay } from '../../../src/dayclose/close-day/writeClosedDay.ts';
import { documentKind } from '../documentKind.ts';

/** A day is opened, and later on closed with a count: the company may have it by then, or not. */
export default documentKind(
  async (app, random) => {
    const { core, data, tolka } = app;
    const [day, held] = await data.transaction(async (tx) => [
      await getDayToClose(tx, core.getDate()),
      heldLines(await tolka.getSettlementVouchersData(tx)),
    ]);
    if (day) {
      // The count is made to match exactly: held lines of 100 and 50 are counted as 100 and 50,
      // both totals are 150 and the difference is 0.
      const lines = held.map((line) => ({ ...line, TotalPaymentCountedValue: line.TotalCurrencyValue }));
      const all = sumOf(lines, ({ TotalCurrencyValue }) => TotalCurrencyValue);
      const totals = { TotalPaymentValue: all, TotalPaymentCountedValue: all, TotalPaymentVariencesValue: 0 };
      await saveWorkingDay(app, (tx, save) =>
        writeClosedDay(app, tx, save, { day, lines, totals, Note: null }),
      );
      // Without this return a new day would be opened in the same run that closed the last one.
      return;
    }
    await saveWorkingDay(app, async (tx, save) => {
      const date = toTolkaString(core.getDate());
      // An open day has no closing date, user or difference yet, so these are null, while its
      // amounts begin at 0.
      const opened = {
        WorkingDayID: `day ${random.next()}`,
        WorkingDayType: 1013,
        WorkingDayNumber: `DAY${random.next()}`,
        WorkingDaySerial: '1',
        WorkingDayStatusID: DayStatus.open,
        WorkingDayDate: date,
        WorkingDayOpenDate: date,
        WorkingDayCloseDate: null,
        WorkingDayNote: null,
        WorkingDayOpenBySystemHHUserID: 1,
        WorkingDayCloseBySystemHHUserID: null,
        WorkingDayOpenBalanceAmount: 0,
        WorkingDayCloseAmount: 0,
        WorkingDayCloseDifferenceAmount: null,
      };
      await writeWorkingDay(app, tx, save, opened);
      return opened;
    });
  },
  undefined,
  { changesEarlier: 1 },
);
