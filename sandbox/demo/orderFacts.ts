/** Orders tell what the customer bought last; requests for stock, what the salesman who brings it has left. */
import { bfrdSetting } from '../../src/data/tables/settings.ts';
import { rows, setting } from '../data.ts';
import { demo } from './demo.ts';

export default demo(() => [
  rows(bfrdSetting, [
    setting('ShowCustomerLastSalesInfoOnSalesOrder', 1),
    setting('CustomerStockRequestScreenMode', 2),
  ]),
]);
