/** Whom the other salesmen serve, and which of them were taken over. */
import { customerOf } from './demo/customers.ts';
import { shopsOfOthers } from './demo/shops.ts';
import { otherSalesmen } from './demo/workingDay.ts';

const FIRST_ID = 301;

/** The records under which the company keeps who was taken over. */
export const TAKEN_OVER = 'StandbyCustomer';

/** Each salesman serves one district. */
export function customersOfOthers(ownerId?: number) {
  const districts = [...new Set(shopsOfOthers.map(({ area }) => area.id))];
  return shopsOfOthers
    .map((shop, index) => ({ shop, customer: customerOf(shop, FIRST_ID + index) }))
    .filter(({ shop }) => {
      const salesman = otherSalesmen[districts.indexOf(shop.area.id)];
      return ownerId === undefined || salesman?.OwnerID === ownerId;
    })
    .map(({ customer }) => customer);
}
