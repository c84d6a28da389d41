/** Goods that were fetched from a customer, or refused, wait there no more. */
import type { Customer } from '../../src/data/tables/customers.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';
import { closedRequests, isOf } from '../returnRequests.ts';

export default effect((data, { uploaded }) => {
  const closed = [...closedRequests(uploaded)];
  for (const customer of tableOf<Customer>(data, 'bfrdCustomer')) {
    const done = closed.filter((number) => isOf(number, customer)).length;
    if (done === 0) continue;
    customer.PendingReturnRequestCount = Math.max(0, customer.PendingReturnRequestCount - done);
  }
});
