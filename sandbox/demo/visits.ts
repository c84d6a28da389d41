/**
 * Work that is due at a few customers of today's route before the salesman may leave them, each of another kind. All
 * others can be left as he likes.
 */
import { bfrdCustomerSetting } from '../../src/data/tables/settings.ts';
import { rows } from '../data.ts';
import { customerOnRoute } from './customers.ts';
import { demo } from './demo.ts';

/** Customers by their places on today's route, and what is due there. */
export const dueWork = {
  survey: 11,
  order: 12,
  fixtures: 13,
  locations: 14,
  distribution: 15,
  preActivity: 9,
} as const;

const IN_EACH_VISIT = 3;

export default demo(({ days }) => {
  const at = (work: keyof typeof dueWork) => customerOnRoute(days, dueWork[work]);
  const setting = (CustomerID: number, SettingCode: string, value: number) => ({
    CustomerID,
    SettingCode,
    Value: String(value),
    ValueType: 'int',
  });
  return [
    rows(bfrdCustomerSetting, [
      // His shop lies in a mall, where positions are rough.
      setting(customerOnRoute(days, 1), 'GpsErrorMargin', 1000),
      setting(at('order'), 'MustMakeOrder', IN_EACH_VISIT),
      setting(at('fixtures'), 'MustMakeFixtureCheck', IN_EACH_VISIT),
      setting(at('locations'), 'CheckAllLocationItems', 1),
      // Nothing is sold to him before somebody has seen what he has left.
      setting(at('distribution'), 'DistributionBeforeInvoice', 1),
    ]),
  ];
});
