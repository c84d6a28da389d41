/** The loyalty programme of the technicians, who collect coupons at the customers they work for. */
import { inLanguages, int, type Row, table, text } from './table.ts';

/** The technicians of a customer. */
export const bfrdCustomerUser = table('bfrdCustomerUser', {
  CustomerUserID: int,
  ...inLanguages('CustomerUserName'),
  /** What the loyalty service names them by. */
  ReferenceUserID: text,
  CustomerID: int,
  /** The coupons that they have handed in, and that nobody has redeemed yet. */
  NoOfRedeemedCoupons: int.null,
});
export type CustomerUser = Row<typeof bfrdCustomerUser>;

/** The tokens with which the salesman may use the loyalty service. */
export const bfrdUserToken = table('bfrdUserToken', { UserID: int, Token: text });
