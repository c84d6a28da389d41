/** Takes what the devices have made, and tells them what has arrived. */
import { operations, refusalOf } from '../operation.ts';
import type { Batch } from '../records.ts';

export default operations(({ records, refusals, changed }) => ({
  InsertUploadRecords: async ({ datajson = '', deviceid }, owner) => {
    const taken = await records;
    // JSON within JSON: each entry carries its batch as text of its own. They are taken one after
    // the other, in the order sent.
    for (const { SyncUpdateID, SyncUpdateData } of JSON.parse(datajson)) {
      const batch = JSON.parse(SyncUpdateData) as Batch;
      const refusal = refusalOf({ refusals, records: taken }, batch, owner, deviceid);
      if (refusal) {
        // The first refusal ends the upload: batches before it stay taken, those after it are not
        // looked at.
        await taken.refuse(owner.id, batch, refusal, deviceid);
        changed();
        return { success: false, messageCode: refusal.messageCode, RefusedRows: [refusal] };
      }
      await taken.take(owner.id, SyncUpdateID, batch, deviceid);
    }
    changed();
    return { success: true };
  },
  // Lets a device ask by `SyncUpdateID` which of its batches have arrived.
  CheckUploadRecords: async ({ syncupdateids = '[]' }, owner) => ({
    success: true,
    data: (await records).has(owner.id, JSON.parse(syncupdateids)),
  }),
}));
