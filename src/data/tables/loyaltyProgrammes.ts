/** Loyalty programmes: customers collect points in them, and reach tiers in which a point is worth more. */
import { bit, dateTime, decimal, guid, index, inLanguages, int, type Row, table, text } from './table.ts';

export const bfrdLoyaltyProgram = table('bfrdLoyaltyProgram', {
  LoyaltyProgramID: int,
  ...inLanguages('LoyaltyProgramDesc'),
  LoyaltyProgramIsActive: bit,
  LoyaltyProgramFromDate: dateTime,
  LoyaltyProgramToDate: dateTime.null,
  LoyaltyProgramAcceptDecimal: bit,
  // When points expire, and for how long a tier is held.
  LoyaltyProgramExpiryTypeID: int.null,
  LoyaltyProgramExpiryTypeValue: int.null,
  LoyaltyProgramExpiryCalculationTypeID: int.null,
  LoyaltyProgramTierPeriodTypeID: int.null,
  LoyaltyProgramTierPeriodTypeValue: int.null,
  LoyaltyProgramTierPeriodStartDate: dateTime.null,
});
export type LoyaltyProgram = Row<typeof bfrdLoyaltyProgram>;

/** A higher id is a higher tier. */
export const bfrdLoyaltyProgramTier = table('bfrdLoyaltyProgramTier', {
  LoyaltyProgramTierID: int,
  LoyaltyProgramID: int,
  ...inLanguages('LoyaltyProgramTierDesc'),
  /** The points that it takes, both ends included. */
  LoyaltyProgramTierPointFrom: decimal,
  LoyaltyProgramTierPointTo: decimal,
  LoyaltyProgramTierIsActive: bit,
  /** The value of one point in money. */
  LoyaltyProgramTierPointValue: decimal,
  LoyaltyProgramTierUpgradeExtraPointValue: decimal,
  /** How many points a customer of the tier must have before he can spend any. */
  LoyaltyProgramTierMinPointThresholdValue: decimal.null,
  LoyaltyProgramTierColor: text.null,
});
export type LoyaltyProgramTier = Row<typeof bfrdLoyaltyProgramTier>;

const membership = {
  CustomerID: int,
  LoyaltyProgramID: int,
  LoyaltyProgramTierID: int,
  LoyaltyProgramCustomerEnrollmentDate: dateTime,
  LoyaltyProgramCustomerIsActive: bit,
  LoyaltyProgramTierUpdateDate: dateTime.null,
};
export const bfrdLoyaltyProgramCustomer = table('bfrdLoyaltyProgramCustomer', membership);
export type LoyaltyProgramCustomer = Row<typeof bfrdLoyaltyProgramCustomer>;
export const bfruLoyaltyProgramCustomer = table('bfruLoyaltyProgramCustomer', membership, [
  'CustomerID',
  'LoyaltyProgramID',
]);

/** Points that came or went. What takes another transaction back, or uses it up, names it. */
const transaction = {
  PointTransactionID: guid,
  CustomerID: int,
  LoyaltyProgramID: int,
  LoyaltyProgramTierID: int,
  LoyaltyProgramTierPointValue: decimal,
  DocumentTypeID: int,
  DocumentNumber: text,
  PointQty: decimal,
  PointValue: decimal,
  PointExpiryDate: dateTime.null,
  PointTransactionDate: dateTime,
  PointTransactionFiscDate: dateTime,
  RefPointTransactionID: guid.null,
  RefPointTransactionDate: dateTime.null,
};
/** All points that a customer has, with what was added on the device since the download. */
export const bfrdLoyaltyProgramCustomerPointBalance = table(
  'bfrdLoyaltyProgramCustomerPointBalance',
  transaction,
);
export type PointTransaction = Row<typeof bfrdLoyaltyProgramCustomerPointBalance>;
export const bfruLoyaltyProgramPointTransaction = table(
  'bfruLoyaltyProgramPointTransaction',
  { ...transaction, HHUserID: int },
  ['PointTransactionID'],
  { document: ['DocumentTypeID', 'DocumentNumber'] },
);

export const indexes = [
  index(bfrdLoyaltyProgramCustomer, 'CustomerID'),
  index(bfrdLoyaltyProgramCustomerPointBalance, 'CustomerID', 'LoyaltyProgramID'),
];
