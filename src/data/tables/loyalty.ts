/** The loyalty programme of the technicians, who collect coupons at the customers they work for. */
import { bit, dateTime, inLanguages, int, type Row, table, text } from './table.ts';

/** What a salesman says of a technician. */
const person = {
  CustomerID: int,
  CustomerUserPictureId: text.null,
  UserID: int.null,
  /** The number of his identity card. */
  UserNumber: text.null,
  FoilStaffTypeID: int.null,
  ...inLanguages('UserName'),
  /** 1: he gets nothing for now. */
  UserIsHold: bit.null,
  UserMobileNumber: text.null,
};

/** The technicians of a customer. */
export const bfrdCustomerUser = table('bfrdCustomerUser', {
  CustomerUserID: int,
  ...inLanguages('CustomerUserName'),
  /** What the loyalty service names them by, if it knows them. */
  ReferenceUserID: text.null,
  ...person,
  UserCreationDate: dateTime.null,
  /** The coupons that they have handed in, and that nobody has redeemed yet. */
  NoOfRedeemedCoupons: int.null,
});
export type CustomerUser = Row<typeof bfrdCustomerUser>;

/** The tokens with which the salesman may use the loyalty service. They lie encrypted, and are opened as each request is sent. */
export const bfrdUserToken = table('bfrdUserToken', { UserID: int, Token: { ...text, isSealed: true } });

/** Technicians who were registered or changed here. `core/product/technicians.ts` shows them among those of the company. */
export const bfruCustomerUser = table(
  'bfruCustomerUser',
  { ReferenceUserID: text, ...person, UserLoginPassword: text },
  ['ReferenceUserID'],
);
export type ChangedTechnician = Row<typeof bfruCustomerUser>;

/** What technicians do, by which they collect points. */
export const bfrdFoilStaffType = table('bfrdFoilStaffType', {
  FoilStaffTypeID: int,
  ...inLanguages('FoilStaffDesc'),
  FoilStaffLoyaltyPointPrivilegeID: int.null,
});
export type StaffType = Row<typeof bfrdFoilStaffType>;
