/** Customers join loyalty programmes at once, whoever their salesman is. Who is a member already stays one. */
import { toTolkaString } from '../../src/base/dates.ts';
import type { OpenProgramme } from '../../src/core/product/loyaltyPoints.ts';
import {
  bfruLoyaltyProgramCustomer,
  type LoyaltyProgramTier,
} from '../../src/data/tables/loyaltyProgrammes.ts';
import { tableOf } from '../data.ts';
import { operations, received } from '../operation.ts';

/**
 * Checks a wish to join against the tiers in the owner's master data, then stores one row for each
 * programme that the customer is not in yet. A single unknown pair of programme and tier refuses
 * the whole request before anything is written. The column names come from the table's own
 * definition and name the values of each row by position.
 */
const columns = Object.keys(bfruLoyaltyProgramCustomer.columns);

export default operations(({ records, masterData, changed, now }) => ({
  customerLoyaltyRegistration: async ({ customerid, loyaltyprograms = '[]' }, owner) => {
    const data = await masterData(owner);
    const tiers = tableOf<LoyaltyProgramTier>(data, 'bfrdLoyaltyProgramTier');
    const wanted = JSON.parse(loyaltyprograms) as OpenProgramme[];
    const isKnown = ({ LoyaltyProgramID, LoyaltyProgramTierID }: OpenProgramme) =>
      tiers.some(
        (tier) =>
          tier.LoyaltyProgramID === LoyaltyProgramID && tier.LoyaltyProgramTierID === LoyaltyProgramTierID,
      );
    // The empty list needs its own test, since every() is true for it.
    if (wanted.length === 0 || !wanted.every(isKnown))
      return { success: false, messageCode: 'NoLoyaltyProgram' };

    const taken = await records;
    const members = taken.rows(bfruLoyaltyProgramCustomer.name);
    // Only the programme is compared: a member of programme 3 at tier 1 who asks for tier 2 gets
    // no new row, and the reply is the same as for one who joined.
    const joins = wanted.filter(
      ({ LoyaltyProgramID }) =>
        !members.some(
          (one) => one.LoyaltyProgramID === LoyaltyProgramID && one.CustomerID === Number(customerid),
        ),
    );
    const date = toTolkaString(now());
    // The values must stand in the order of the table's columns, as nothing else ties them to
    // their names.
    const d = joins.map(({ LoyaltyProgramID, LoyaltyProgramTierID }) => [
      Number(customerid),
      LoyaltyProgramID,
      LoyaltyProgramTierID,
      date,
      1,
      null,
    ]);
    await taken.take(owner.id, crypto.randomUUID(), { [bfruLoyaltyProgramCustomer.name]: { f: columns, d } });
    changed();
    return received();
  },
}));
