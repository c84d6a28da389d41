/** Pictures that were taken in the field. */
import { operations } from '../operation.ts';

export default operations(({ records }) => ({
  /** What must be seen at once is told before its picture comes. */
  UploadEmergencyImage: ({ customerid, pictureid, picturetaketime }) =>
    customerid && pictureid && picturetaketime
      ? { success: true }
      : { success: false, messageCode: 'InvalidData' },

  SyncUploadPicture: async ({ pictureid, picturetype }, owner, file) => {
    if (!pictureid || file.length === 0) return { success: false, messageCode: 'InvalidData' };
    await (await records).keep(owner.id, `picture-${pictureid}-${picturetype}`, file);
    return { success: true };
  },
}));
