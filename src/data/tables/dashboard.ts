/** The counters that the home screen shows and the day's work moves. */
import { int, type Row, table, text } from './table.ts';

export const bfrdDashboard = table('bfrdDashboard', {
  DashboardKey: text,
  DashboardValue: text.null,
  DashboardValueType: text,
  CustomerID: int.null,
});
export type Dashboard = Row<typeof bfrdDashboard>;
