/** Technicians who were registered or changed in the field are those of everybody. Who has moved works for his new customer. */
import type { ChangedTechnician, CustomerUser } from '../../src/data/tables/loyalty.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';

export default effect((data, { uploaded }) => {
  const technicians = tableOf<CustomerUser>(data, 'bfrdCustomerUser');
  // The password is taken out here, so that it does not get into the table that is downloaded.
  for (const { UserLoginPassword: _, ...changed } of uploaded<ChangedTechnician>('bfruCustomerUser')) {
    const name = changed.UserNameLan1;
    const names = {
      CustomerUserNameLan1: name,
      CustomerUserNameLan2: name,
      CustomerUserNameLan3: name,
      CustomerUserNameLan4: name,
    };
    const known = technicians.find(({ ReferenceUserID }) => ReferenceUserID === changed.ReferenceUserID);
    // A new one gets the highest id plus one, or 1 in an empty table. Those added earlier in this
    // loop are counted too.
    const CustomerUserID =
      known?.CustomerUserID ?? Math.max(0, ...technicians.map((one) => one.CustomerUserID)) + 1;
    // The order matters: defaults give way to what is known, that to what was sent. The id comes
    // last, so that no sent row can change it.
    const technician = {
      UserCreationDate: null,
      NoOfRedeemedCoupons: 0,
      ...known,
      ...changed,
      ...names,
      CustomerUserID,
    };
    if (known) Object.assign(known, technician);
    else technicians.push({ ...technician, UserID: CustomerUserID });
  }
});
