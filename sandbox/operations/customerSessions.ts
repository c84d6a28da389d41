/** Who serves which customer just now: nobody else can visit him meanwhile. */
import { toTolkaString } from '../../src/base/dates.ts';
import type { CustomerCloseSession } from '../../src/data/tables/visits.ts';
import { operations } from '../operation.ts';

export default operations(({ now, records }) => {
  /** Since when, by the customers' ids. */
  const open = new Map<string, { owner: number; since: string }>();

  /** A visit that ended without a network is told with the other work. */
  const isOver = async (customer: string): Promise<boolean> => {
    const { owner, since } = open.get(customer)!;
    const told = (await records).rows('bfruCustomerCloseSession', owner) as unknown as CustomerCloseSession[];
    return told.some(
      ({ CustomerID, SessionEndDate }) =>
        SessionEndDate >= since && (!CustomerID || String(CustomerID) === customer),
    );
  };

  return {
    OpenCustomerSession: async ({ customerid = '' }, { id }) => {
      if (open.has(customerid) && !(await isOver(customerid)))
        return new Response('There is an open session');
      open.set(customerid, { owner: id, since: toTolkaString(now()) });
      return { success: true };
    },
    CloseCustomerSession: async ({ customerid }, { id }) => {
      for (const [customer, { owner }] of open)
        if (owner === id && (!Number(customerid) || customer === customerid)) open.delete(customer);
      return { success: true };
    },
  };
});
