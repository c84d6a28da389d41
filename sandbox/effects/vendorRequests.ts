/** Goods that were taken back for the vendor, or not, wait at no customer any more. */
import type { VendorRequestHeader, VendorRequestStatus } from '../../src/data/tables/vendorRequests.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';
import { CANCELLED } from '../records.ts';

export default effect((data, { uploaded }) => {
  const told = uploaded<VendorRequestStatus>('bfruReturnToVendorStatus');
  const closed = new Set(
    told
      .filter(({ ReturnToVendorStatusID }) => ReturnToVendorStatusID !== CANCELLED)
      .map(({ ReturnToVendorID }) => ReturnToVendorID),
  );
  data.set(
    'bfrdReturnToVendorHeader',
    tableOf<VendorRequestHeader>(data, 'bfrdReturnToVendorHeader').filter(
      ({ ReturnToVendorID }) => !closed.has(ReturnToVendorID),
    ),
  );
});
