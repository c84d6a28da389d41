/** Takes what the devices have made, and tells them what has arrived. */
import { operations, refusalOf } from '../operation.ts';
import type { Batch } from '../records.ts';

export default operations(({ records, refusals, changed }) => ({
  InsertUploadRecords: async ({ datajson = '' }, owner) => {
    for (const { SyncUpdateID, SyncUpdateData } of JSON.parse(datajson)) {
      const batch = JSON.parse(SyncUpdateData) as Batch;
      const messageCode = refusalOf(refusals, batch);
      if (messageCode) return { success: false, messageCode };
      await (await records).take(owner.id, SyncUpdateID, batch);
    }
    changed();
    return { success: true };
  },
  CheckUploadRecords: async ({ syncupdateids = '[]' }, owner) => ({
    success: true,
    data: (await records).has(owner.id, JSON.parse(syncupdateids)),
  }),
}));
