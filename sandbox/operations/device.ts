/** Whose a device is, and who may sign in on it. */
import { toTolkaString } from '../../src/base/dates.ts';
import { tableOf } from '../data.ts';
import { COMPANY_ID, owners } from '../demo/owners.ts';
import { type Fields, type Owner, operations } from '../operation.ts';

export default operations(({ roleOf, masterData, now, records }) => {
  /** What a device says of itself, kept with its work. */
  const note = async (table: string, { id }: Owner, fields: Fields) => {
    // `at` comes after the fields, so the company's clock replaces a field of that name from the
    // device.
    const row = Object.entries({ ...fields, at: toTolkaString(now()) });
    // Names and values come from the same entries and so stay in the same order; a missing value
    // becomes null.
    const told = { f: row.map(([name]) => name), d: [row.map(([, value]) => value ?? null)] };
    // A new id each time, so a later report is kept beside the earlier ones and doesn't replace
    // them.
    await (await records).take(id, crypto.randomUUID(), { [table]: told });
    return { success: true };
  };

  return {
    Connect: ({ deviceid = '' }) => {
      // An unknown device is answered with success too, but with owner 0.
      const role = roleOf(deviceid);
      return {
        success: true,
        ownerId: role ? owners[role].OwnerID : 0,
        companyId: COMPANY_ID,
        branchId: 1,
        serverDate: toTolkaString(now()),
      };
    },
    UpdateDeviceInfo: (fields, owner) => note('DeviceInfo', owner, fields),
    UpdateHHUserLogSyncVerification: (fields, owner) => note('WholeUserLog', owner, fields),
    GetOwnerHHUsers: async (_, owner) => ({
      success: true,
      data: tableOf(await masterData(owner), 'bfrdHHUser'),
    }),
  };
});
