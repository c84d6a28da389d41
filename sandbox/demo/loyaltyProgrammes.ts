/** A programme in which the customers collect points, with its tiers, its members and what they have collected. */
import {
  bfrdLoyaltyProgram,
  bfrdLoyaltyProgramCustomer,
  bfrdLoyaltyProgramCustomerPointBalance,
  bfrdLoyaltyProgramTier,
} from '../../src/data/tables/loyaltyProgrammes.ts';
import { bfrdCustomerSetting, bfrdSetting } from '../../src/data/tables/settings.ts';
import { inLan, rows, setting } from '../data.ts';
import { customerOnRoute, everyCustomer } from './customers.ts';
import { demo } from './demo.ts';

/**
 * Builds two loyalty programmes with their tiers, and the members and point balances of the first.
 * Each member has one enrolment row and one balance row, both made from the same list. The places
 * on the route pick two customers for special cases: one gets a setting for discounts, the other a
 * balance that already reaches the next tier. The second programme gets a tier but no members.
 */
export const PROGRAMMES = { palm: 1, coffee: 2 };

/**
 * The ranges must join, 500 after 499, or a balance could fall between them. Silver has to stay
 * first and keep id 1, since the balances take its value by position and write its id as 1. Id 3
 * belongs to the other programme's tier. The extra points for an upgrade come from the id as well:
 * 0 for Silver, 20 for Gold.
 */
const TIERS = [
  { id: 1, name: ['Silver', 'الفضية', 'Argent'], from: 0, to: 499, value: 0.05, color: '64748b' },
  { id: 2, name: ['Gold', 'الذهبية', 'Or'], from: 500, to: 100_000, value: 0.06, color: 'a16207' },
] as const;

/** On today's route. */
export const POINTS_PLACE = 7;
/** He has the points for the next tier, and is in it with the next document that changes his points. */
export const RISING_PLACE = 11;

/** Tiers are held for a year, and points for reaching one expire with it. */
const running = {
  LoyaltyProgramIsActive: 1,
  LoyaltyProgramAcceptDecimal: 0,
  LoyaltyProgramTierPeriodTypeID: 3,
  LoyaltyProgramTierPeriodTypeValue: 1,
  LoyaltyProgramExpiryCalculationTypeID: 4,
} as const;

/** Every second customer is a member; one of them has left. */
const members = everyCustomer.filter((_, index) => index % 2 === 0);

/**
 * The last member is written as inactive but still gets a balance row like the others.
 */
export default demo(({ days }) => [
  rows(bfrdSetting, [setting('AllowCustomerLoyaltyRegistration', 1)]),
  // One customer turns his points into discounts.
  rows(bfrdCustomerSetting, [
    {
      CustomerID: customerOnRoute(days, POINTS_PLACE),
      SettingCode: 'InvoiceClassDiscountMode',
      Value: '6',
      ValueType: 'int',
    },
  ]),
  rows(bfrdLoyaltyProgram, [
    {
      LoyaltyProgramID: PROGRAMMES.palm,
      ...inLan('LoyaltyProgramDesc', ['Palm points', 'نقاط النخلة', 'Points Palmier']),
      ...running,
      LoyaltyProgramFromDate: days.at(-200),
      LoyaltyProgramTierPeriodStartDate: days.at(-200),
    },
    // Nobody has joined it yet.
    {
      LoyaltyProgramID: PROGRAMMES.coffee,
      ...inLan('LoyaltyProgramDesc', ['Coffee club', 'نادي القهوة', 'Club café']),
      ...running,
      LoyaltyProgramFromDate: days.at(-10),
      LoyaltyProgramTierPeriodStartDate: days.at(-10),
    },
  ]),
  rows(bfrdLoyaltyProgramTier, [
    {
      LoyaltyProgramTierID: 3,
      LoyaltyProgramID: PROGRAMMES.coffee,
      ...inLan('LoyaltyProgramTierDesc', ['Member', 'عضو', 'Membre']),
      LoyaltyProgramTierPointFrom: 0,
      LoyaltyProgramTierPointTo: 100_000,
      LoyaltyProgramTierIsActive: 1,
      LoyaltyProgramTierPointValue: 0.1,
      LoyaltyProgramTierUpgradeExtraPointValue: 0,
    },
    ...TIERS.map(({ id, name, from, to, value, color }) => ({
      LoyaltyProgramTierID: id,
      LoyaltyProgramID: PROGRAMMES.palm,
      ...inLan('LoyaltyProgramTierDesc', name),
      LoyaltyProgramTierPointFrom: from,
      LoyaltyProgramTierPointTo: to,
      LoyaltyProgramTierIsActive: 1 as const,
      LoyaltyProgramTierPointValue: value,
      LoyaltyProgramTierUpgradeExtraPointValue: 20 * (id - 1),
      LoyaltyProgramTierMinPointThresholdValue: 50,
      LoyaltyProgramTierColor: color,
    })),
  ]),
  rows(
    bfrdLoyaltyProgramCustomer,
    members.map((CustomerID, index) => ({
      CustomerID,
      LoyaltyProgramID: PROGRAMMES.palm,
      LoyaltyProgramTierID: 1,
      LoyaltyProgramCustomerEnrollmentDate: days.at(-100),
      LoyaltyProgramCustomerIsActive: index === members.length - 1 ? 0 : 1,
    })),
  ),
  rows(
    bfrdLoyaltyProgramCustomerPointBalance,
    members.map((CustomerID, index) => {
      // Only members get a row, so this place has to lead to a customer at an even position in the
      // list, or nobody is about to rise.
      const isRising = CustomerID === customerOnRoute(days, RISING_PLACE);
      // The others have between 50 and 170 points, well below the 500 of Gold. With 510 this one
      // is past that border, though his row still names the first tier.
      const PointQty = isRising ? 510 : 50 + 15 * (index % 9);
      // The customer's id, padded to twelve digits, ends the transaction id, which keeps it unique
      // as long as a member has one row. At 0.05 a point, 510 points are worth 25.5. They expire
      // on day 265, which is 365 days after the enrolment on day -100.
      return {
        PointTransactionID: `00000000-0000-4000-9000-${String(CustomerID).padStart(12, '0')}`,
        CustomerID,
        LoyaltyProgramID: PROGRAMMES.palm,
        LoyaltyProgramTierID: 1,
        LoyaltyProgramTierPointValue: TIERS[0].value,
        DocumentTypeID: 0,
        DocumentNumber: 'Customer Enrollment',
        PointQty,
        PointValue: PointQty * TIERS[0].value,
        PointExpiryDate: days.at(265),
        PointTransactionDate: days.at(-100),
        PointTransactionFiscDate: days.at(-100),
      };
    }),
  ),
]);
