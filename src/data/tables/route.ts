/** The journey plan: who is to be visited on which day, and in what order. */
import { index, inLanguages, int, type Row, table } from './table.ts';

export const bfrdRoute = table('bfrdRoute', {
  RouteID: int,
  /** The day as the number yyyyMMdd. */
  RouteDate: int,
  CustomerID: int,
  CustomerSequence: int,
  ...inLanguages('RouteDesc'),
});
export type Route = Row<typeof bfrdRoute>;

export const indexes = [index(bfrdRoute, 'RouteDate', 'CustomerID')];
