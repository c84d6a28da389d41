/** Who may not simply ask for fridges and stands: for one customer a supervisor decides on it, and another one gets nothing more. */
import { bfrdCustomerSetting } from '../../src/data/tables/settings.ts';
import { rows } from '../data.ts';
import { customerOnRoute } from './customers.ts';
import { demo } from './demo.ts';

const NEVER = '2';
const WITH_APPROVAL = '3';

export default demo(({ days }) => {
  const setting = (place: number, Value: string) => ({
    CustomerID: customerOnRoute(days, place),
    SettingCode: 'AllowMakeFixtureRequestInMobile',
    Value,
    ValueType: 'int',
  });
  return [rows(bfrdCustomerSetting, [setting(3, WITH_APPROVAL), setting(4, NEVER)])];
});
