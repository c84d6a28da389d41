/** Whose a device is, and who may sign in on it. */
import { toTolkaString } from '../../src/base/dates.ts';
import { tableOf } from '../data.ts';
import { COMPANY_ID, owners } from '../demo/owners.ts';
import { operations } from '../operation.ts';

export default operations(({ roleOf, masterData, now }) => ({
  Connect: ({ deviceid = '' }) => {
    const role = roleOf(deviceid);
    return {
      success: true,
      ownerId: role ? owners[role].OwnerID : 0,
      companyId: COMPANY_ID,
      branchId: 1,
      serverDate: toTolkaString(now()),
    };
  },
  UpdateDeviceInfo: () => ({ success: true }),
  GetOwnerHHUsers: async (_, owner) => ({
    success: true,
    data: tableOf(await masterData(owner), 'bfrdHHUser'),
  }),
}));
