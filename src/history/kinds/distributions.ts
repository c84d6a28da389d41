/** What was found of the company's goods in customers' shops, and what these have sold. */
import { savedKind } from '../../documents/saved/savedKind.ts';
import { distributionLook } from '../distributionLook.ts';

export default savedKind({
  lists: [],
  codes: ['DISTRIBUTION', 'SALESOUTCHK'],
  rows: `SELECT DistType AS VoucherType, DistNumber AS VoucherNumber, DistSerial AS VoucherSerial, NULL AS VoucherBarcode,
    DistDate AS VoucherDate, DistStatusID AS StatusID, _IsUploaded, CustomerID AS PartyID FROM bfruDistributionHeader`,
  tells: [],
  party: 'customer',
  look: distributionLook,
  view: ({ core }, { VoucherNumber, VoucherType }) =>
    core.addPanel('sales-viewdistribution', { DistType: VoucherType, DistNumber: VoucherNumber }),
});
