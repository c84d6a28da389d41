/** A customer who was taken over from another salesman is there after the next download. */
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';
import { customersOfOthers, TAKEN_OVER } from '../standbyCustomers.ts';

export default effect((data, { uploaded }) => {
  const takenOver = new Set(uploaded(TAKEN_OVER).map(({ CustomerID }) => CustomerID));
  const customers = tableOf(data, 'bfrdCustomer');
  for (const customer of customersOfOthers()) {
    if (takenOver.has(customer.CustomerID)) customers.push({ ...customer, IsStandby: 1 });
  }
});
