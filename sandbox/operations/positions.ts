/** Where the salesmen are, from devices that tell it at once. The same rows may come again with other work. */
import { operations, received } from '../operation.ts';
import type { Uploaded } from '../records.ts';

export default operations(({ records }) => ({
  UploadGpsRecord: async ({ jsondata = '' }, owner) => {
    const { insertDate, ...row } = JSON.parse(jsondata) as Uploaded;
    if (!insertDate) return { success: false, messageCode: 'InvalidData' };
    const content = { ...row, GpsLogDate: insertDate };
    await (await records).take(owner.id, crypto.randomUUID(), {
      bfruGpsLog: { f: Object.keys(content), d: [Object.values(content)] },
    });
    return received();
  },
}));
