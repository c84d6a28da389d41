/** Takes what the devices have made, and tells them what has arrived. */
import { operations } from '../operation.ts';

export default operations(({ records, changed }) => ({
  InsertUploadRecords: async ({ datajson = '' }, owner) => {
    for (const { SyncUpdateID, SyncUpdateData } of JSON.parse(datajson)) {
      await (await records).take(owner.id, SyncUpdateID, JSON.parse(SyncUpdateData));
    }
    changed();
    return { success: true };
  },
  CheckUploadRecords: async ({ syncupdateids = '[]' }, owner) => ({
    success: true,
    data: (await records).has(owner.id, JSON.parse(syncupdateids)),
  }),
}));
