/** One customer of today's route has an amount of discount to use up. */
import { bfrdCustomerSetting } from '../../src/data/tables/settings.ts';
import { rows } from '../data.ts';
import { customerOnRoute } from './customers.ts';
import { demo } from './demo.ts';

/** His place on the route. */
export const BALANCE_PLACE = 12;

export default demo(({ days }) => {
  const own = { CustomerID: customerOnRoute(days, BALANCE_PLACE) };
  return [
    rows(bfrdCustomerSetting, [
      { ...own, SettingCode: 'InvoiceClassDiscountMode', Value: '5', ValueType: 'int' },
      { ...own, SettingCode: 'DiscountBalance', Value: '20.00', ValueType: 'decimal' },
    ]),
  ];
});
