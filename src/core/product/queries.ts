import { sql } from '../../data/sql.ts';
import { LEFT_TO_PAY } from '../../data/tables/customers.ts';
import type { SmartKpi } from '../../data/tables/dashboard.ts';
import type { ItemUnit } from '../../data/tables/items.ts';
import type {
  Company,
  LineOfBusiness,
  Owner,
  OwnerLOBCertificate,
  OwnerPrinter,
  OwnerVan,
} from '../../data/tables/owner.ts';
import type { Currency, CustomerSetting, Holiday, Setting, SystemColor } from '../../data/tables/settings.ts';
import type { HHUser, HHUserPrivilegeVou } from '../../data/tables/users.ts';
import type { WorkingDay } from '../../data/tables/workingDay.ts';

export const SETTINGS = sql<Setting>`SELECT SettingCode, Value, ValueType FROM bfrdSetting WHERE Value IS NOT NULL`;
export const CUSTOMER_SETTINGS = sql<CustomerSetting>`
  SELECT SettingCode, CustomerID, Value, ValueType FROM bfrdCustomerSetting WHERE Value IS NOT NULL ORDER BY Id`;
export const SMART_KPIS = sql<SmartKpi>`SELECT * FROM bfrdSmartKpi ORDER BY Id`;
export const HOLIDAYS = sql<Holiday>`SELECT * FROM bfrdHoliday`;
export const SYSTEM_COLORS = sql<SystemColor>`SELECT ColorID, ColorValue FROM bfrdSystemColor ORDER BY Id`;

export const ITEM_UNITS = sql<ItemUnit>`SELECT * FROM bfrdItemUnit`;

export const OPEN_WORKING_DAY = sql<Pick<WorkingDay, 'WorkingDayDate' | 'WorkingDayOpenDate'>>`
  SELECT WorkingDayDate, WorkingDayOpenDate FROM bfrdOwnerWorkingDay
  WHERE WorkingDayStatusID = 'O' ORDER BY WorkingDayOpenDate DESC`;

export const OWNER = sql<Owner, [ownerId: number]>`SELECT * FROM bfrdOwner WHERE OwnerID = ?`;
export const COMPANY = sql<Company>`SELECT * FROM bfrdCompany`;
export const LOB_COMPANY = sql<LineOfBusiness, [lineOfBusiness: number | null]>`
  SELECT * FROM bfrdLineOfBusiness WHERE LOBID = ?`;
export const OWNER_LOB_ZATCA = sql<OwnerLOBCertificate, [lineOfBusiness: number | null]>`
  SELECT * FROM bfrdOwnerLOBCertificate WHERE LOBID = ? ORDER BY CertificateID DESC`;
export const HH_USER = sql<HHUser, [userId: number]>`SELECT * FROM bfrdHHUser WHERE HHUserID = ?`;
/** The default printer before the others. */
export const OWNER_PRINTER = sql<OwnerPrinter, [printerId: number]>`
  SELECT * FROM bfrdOwnerPrinter ORDER BY PrinterID = ? DESC, Id`;
export const CURRENCY = sql<Currency & { ExchangeRate: number }, [currencyId: number]>`
  SELECT *, CurrencyLastConvRate AS ExchangeRate FROM bfrdCurrency WHERE CurrencyID = ?`;

/** Cash and cheques that were not handed over: each currency apart, but valued in the company's own, as on the receipts. */
export const CASH_ON_HAND = sql<{ CurrentCashSettlement: number | null }>`
  SELECT SUM(TotalCashValue + TotalChecksValue) AS CurrentCashSettlement FROM bfrdRemainingCashSettlement`;

/** What a user may do with a kind of voucher, where the company has said so. */
export const VOUCHER_PRIVILEGE = sql<
  Pick<
    HHUserPrivilegeVou,
    'VouType' | 'Privilege' | 'HolidayPrivilege' | 'StartTime' | 'EndTime' | 'Sequence'
  >,
  [userId: number, code: string]
>`
  SELECT p.VouType, p.Privilege, p.HolidayPrivilege, p.StartTime, p.EndTime, p.Sequence
  FROM bfrdOwnerVou v JOIN bfrdHHUserPrivilegeVou p ON p.VouType = v.VouTypeID AND p.HHUserID = ?
  WHERE v.VouTypeCode = ?`;

const PAYS_ON_CREDIT = '3';
/** The oldest invoice due by now that was to be paid at once, of a customer who pays on credit. */
export const INVOICE_DUE_AT_ONCE = sql<{ InvoiceDueDate: string }, [now: string]>`
  SELECT i.InvoiceDueDate
  FROM bfrdInvoiceAging i
  JOIN bfrdCustomer c ON c.CustomerID = i.CustomerID AND c.PaymentMethodID = ${PAYS_ON_CREDIT}
  JOIN bfrdPaymentTerm t ON t.PaymentTermID = c.PaymentTermID AND t.StartDueID = 1 AND t.PaymentTermDueDays = 0
  WHERE i.PaymentStatusID IS NOT 'T' AND i.InvoiceDueDate <= ? AND ${LEFT_TO_PAY} > 0
  ORDER BY i.InvoiceDueDate LIMIT 1`;

export const OWNER_VANS = sql<OwnerVan>`SELECT * FROM bfrdOwnerVan ORDER BY IsDefaultVan DESC, Id`;
/** The newest odometer reading: what was logged at the start or end of a journey goes before what the company knows. */
export const SPEED_METER = sql<{ SpeedMeter: string | number }, [vanId: number]>`
  SELECT SpeedMeter FROM (
    SELECT 1 AS Logged, HHLogDate, HHLogCustomCharField2 AS SpeedMeter FROM bfruHHUserLog
    WHERE HHActionID IN (12, 34) AND CAST(HHLogCustomCharField1 AS INTEGER) = ?1
    UNION ALL
    SELECT 0, '', VanSpeedMeter FROM bfrdOwnerVan WHERE VanID = ?1
  ) ORDER BY Logged DESC, HHLogDate DESC LIMIT 1`;

export const ROUTES_OF_DAY = sql<{ RouteID: number; CustomerID: number }, [day: number]>`
  SELECT RouteID, CustomerID FROM bfrdRoute WHERE RouteDate = ? ORDER BY Id`;
/** Customers keep what the company sent where it plans no routes. */
export const PLAN_CUSTOMERS_OF_DAY = sql<never, [day: number]>`
  UPDATE bfrdCustomer SET
    InTodayRoute = EXISTS (
      SELECT 1 FROM bfrdRoute WHERE RouteDate = ?1 AND CustomerID = bfrdCustomer.CustomerID),
    CustomerSequence = COALESCE(
      (SELECT CustomerSequence FROM bfrdRoute WHERE RouteDate = ?1 AND CustomerID = bfrdCustomer.CustomerID),
      CustomerSequence)
  WHERE EXISTS (SELECT 1 FROM bfrdRoute)`;
export const FORGET_EARLIER_VISITS = sql<never, [today: string]>`
  UPDATE bfrdCustomer SET IsVisited = 0 WHERE IsVisited = 1 AND coalesce(_LastVisitDate, '') < ?`;
/** Visits (action 13) that the company did not know of when it made the download. */
export const MARK_VISITED_CUSTOMERS = sql<never, [from: string]>`
  UPDATE bfrdCustomer SET IsVisited = 1 WHERE CustomerID IN (
    SELECT CAST(HHLogCustomCharField1 AS INTEGER) FROM bfruHHUserLog WHERE HHActionID = 13 AND HHLogDate >= ?)`;
