/** The counters that the home screen shows and the day's work moves. */
import { bit, index, int, type Row, table, text } from './table.ts';

export const bfrdDashboard = table('bfrdDashboard', {
  DashboardKey: text,
  DashboardValue: text.null,
  DashboardValueType: text,
  /** The customer whose counters these are; none for the salesman's own. */
  CustomerID: int.null,
});
export type Dashboard = Row<typeof bfrdDashboard>;

/** How the company wants a block of the home screen, or a form: by the number of its indicator. */
export const bfrdSmartKpi = table('bfrdSmartKpi', {
  SmartKpiID: int,
  /** For whom it holds; empty for all who work with the salesman's device. */
  HHUserID: int.null,
  ParamJson: text.null,
  IsHidden: bit,
  IsCompanyLevel: bit,
  IsTravelingLevel: bit,
  IsCustomerLevel: bit,
});
export type SmartKpi = Row<typeof bfrdSmartKpi>;

/** The numbers of the indicators, `SmartKpiID`. */
export const SmartKpiNumber = {
  TimeGone: 1,
  Scoreboard: 2,
  Exceptions: 3,
  Tasks: 4,
  PendingRequests: 5,
  SalesmenStatus: 6,
  SalesByCategory: 7,
  WorkSummary: 8,
  SalesYTD: 9,
  SupervisorCollectionPlan: 10,
  Promotions: 11,
  SalesTarget: 12,
  CollectionPlan: 20,
  CreditAging: 21,
  YearlyTarget: 22,
  MTDSales: 23,
  Coverage: 24,
  LastSales: 25,
  LoyaltyPoints: 26,
  CustomerMTDSales: 27,
  MerchLastSales: 28,
  MerchCashOnHand: 29,
  TopFilling: 30,
  SelfAssessment: 31,
  LastSync: 32,
  SalesmanTarget: 33,
  ClientGauges: 34,
  NewCustomer: 35,
  EditedCustomer: 38,
} as const;

export const indexes = [index(bfrdDashboard, 'CustomerID')];
