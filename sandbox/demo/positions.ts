/** Salesmen correct the positions of customers: here at once, there with an approval, and elsewhere not at all. */
import { bfrdCustomerSetting, bfrdSetting } from '../../src/data/tables/settings.ts';
import { rows, setting } from '../data.ts';
import { customerOnRoute } from './customers.ts';
import { demo } from './demo.ts';

const SETTING = 'ChangeCustomerGpsLocation';
const NOBODY = 1;
const EVERYBODY = 3;
const WITH_APPROVAL = 4;

export default demo(({ days }) => {
  const ofCustomer = (place: number, value: number) => ({
    CustomerID: customerOnRoute(days, place),
    ...setting(SETTING, value),
  });
  return [
    rows(bfrdSetting, [setting(SETTING, EVERYBODY)]),
    rows(bfrdCustomerSetting, [ofCustomer(3, WITH_APPROVAL), ofCustomer(4, NOBODY)]),
  ];
});
