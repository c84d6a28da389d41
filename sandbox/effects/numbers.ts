/** A replaced device goes on numbering where the last one ended. */
import type { OwnerVou } from '../../src/data/tables/vouchers.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';

/**
 * Raises each counter to the next serial found for its voucher type, and the LOGSERIAL counter
 * also past the uploaded logs. A counter is never lowered.
 */
export default effect((data, { uploaded, nextSerials }) => {
  for (const vou of tableOf<OwnerVou>(data, 'bfrdOwnerVou')) {
    vou.CurrentSerial = Math.max(vou.CurrentSerial, nextSerials.get(vou.VouTypeID) ?? 0);
    if (vou.VouTypeCode !== 'LOGSERIAL') continue;
    for (const { HHLogSerial } of uploaded('bfruHHUserLog')) {
      // A counter of 12 and a log serial of 20 give 21.
      vou.CurrentSerial = Math.max(vou.CurrentSerial, Number(HHLogSerial) + 1);
    }
  }
});
