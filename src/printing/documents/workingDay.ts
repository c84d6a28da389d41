/** What a working day came to: its sales, and the money that the salesman had then. */
import { toTolkaDate } from '../../base/dates.ts';
import { cashOnHand } from '../../core/product/heldMoney.ts';
import { countersOfDay } from '../../core/product/workingDay.ts';
import { namesAs, sql } from '../../data/sql.ts';
import type { HeldPayment } from '../../data/tables/journey.ts';
import type { WorkingDay } from '../../data/tables/workingDay.ts';
import { typeNames } from '../headers.ts';
import type { PrintRow } from '../printData.ts';
import { printedDocument } from '../printedDocument.ts';

const DAY = sql<WorkingDay & PrintRow, [type: number, number: string, ownerId: number]>`
  SELECT d.*, ${namesAs('o.OwnerDesc', 'SalesmanName')}, ${namesAs('u.HHUserDesc', 'HHUserDesc')}
  FROM bfrdOwnerWorkingDay d LEFT JOIN bfrdOwner o ON o.OwnerID = ?3
  LEFT JOIN bfrdHHUser u ON u.HHUserID = d.WorkingDayCloseBySystemHHUserID
  WHERE d.WorkingDayType = ?1 AND d.WorkingDayNumber = ?2`;

/** What there should have been when it was closed. Since then it may have gone to the bank. */
const COUNTED = sql<Pick<HeldPayment, 'PaymentType' | 'TotalCurrencyValue'>, [dayId: string]>`
  SELECT 1 AS PaymentType, OriginalPaymentAmount AS TotalCurrencyValue
  FROM bfrdOwnerWorkingDayCashPaymentCounted WHERE WorkingDayID = ?1 AND OriginalPaymentAmount <> 0
  UNION ALL SELECT PaymentType, OriginalPaymentAmount FROM bfrdOwnerWorkingDayNonCashPaymentCounted WHERE WorkingDayID = ?1`;

const FIGURES = [
  'TodayTotalNetSales',
  'TodayReturn',
  'TodaySales',
  'NumberOfSalesTrans',
  'CashTransferIn',
  'CashTransferOut',
  'StockTransferIn',
  'StockTransferOut',
];

export default printedDocument({
  codes: ['WORKINGDAY'],
  layout: 210,
  needs: ['CloseWorkingDayHeader'],
  async read(reader) {
    const { app, tx, VoucherNumber, VoucherType } = reader;
    const day = await tx.getRecord(DAY, VoucherType, VoucherNumber, app.core.getIntSetting('ownerId', 0));
    if (!day) return { CloseWorkingDayHeader: [], SalesData: [], CashOnHandData: [] };
    const [opened, closed] = [day.WorkingDayOpenDate, day.WorkingDayCloseDate].map(toTolkaDate);
    return {
      CloseWorkingDayHeader: [
        {
          ...(await typeNames(reader, 'WorkingDayType', VoucherType)),
          ...day,
          WorkingDayDate: toTolkaDate(day.WorkingDayDate),
          OpenDate: opened,
          CloseDate: closed,
          WorkingDayOpenDate: opened,
          WorkingDayCloseDate: closed,
        },
      ],
      SalesData: [await countersOfDay(app, tx, FIGURES, day)],
      CashOnHandData: [cashOnHand(await tx.getData(COUNTED, day.WorkingDayID))],
    };
  },
  isDirect: true,
  isCounted: true,
  log: {
    saved: 'closeWorkingDay',
    type: 'WorkingDayType',
    number: 'WorkingDayNumber',
    date: 'CloseDate',
  },
});
