/** Who has joined a loyalty programme, or reached a higher tier of it, is known with the next download. */
import {
  bfrdLoyaltyProgramCustomer,
  type LoyaltyProgramCustomer,
} from '../../src/data/tables/loyaltyProgrammes.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';

export default effect((data, { uploaded }) => {
  const members = tableOf<LoyaltyProgramCustomer>(data, bfrdLoyaltyProgramCustomer.name);
  for (const joined of uploaded<LoyaltyProgramCustomer>('bfruLoyaltyProgramCustomer')) {
    const { CustomerID, LoyaltyProgramID } = joined;
    const known = members.find(
      (one) => one.CustomerID === CustomerID && one.LoyaltyProgramID === LoyaltyProgramID,
    );
    if (known) Object.assign(known, joined);
    else members.push({ ...joined });
  }
});
