/** What was found of the company's goods in customers' shops, and what these have sold. */
import { savedKind } from '../../documents/saved/savedKind.ts';
import { distributionLook } from '../distributionLook.ts';

/**
 * Describes two kinds of saved document that lie in one header table, so both share a row query, a
 * look and a view. The query counts distinct items, not detail lines: three serials of one item
 * are three lines, but give an ItemCount of 1.
 */
export default savedKind({
  lists: ['merch'],
  codes: ['DISTRIBUTION', 'SALESOUTCHK'],
  rows: `SELECT DistType AS VoucherType, DistNumber AS VoucherNumber, DistSerial AS VoucherSerial, NULL AS VoucherBarcode,
    DistDate AS VoucherDate, DistStatusID AS StatusID, _IsUploaded, CustomerID AS PartyID, (SELECT count(DISTINCT d.ItemID)
      FROM bfruDistributionDetail d WHERE d.DistType = h.DistType AND d.DistNumber = h.DistNumber) AS ItemCount
    FROM bfruDistributionHeader h`,
  party: 'customer',
  look: distributionLook,
  view: ({ core }, { VoucherNumber, VoucherType }) =>
    core.addPanel('sales-viewdistribution', { DistType: VoucherType, DistNumber: VoucherNumber }),
  edit({ core }, { CustomerID, VoucherCode, VoucherNumber }) {
    // Both kinds reopen in the same panel, so the feature code and the name of the number key must
    // change together: DISTRIBUTION gives 'D' with DistributionNumber, the other code 'SO' with
    // SalesOutNumber.
    const saved =
      VoucherCode === 'DISTRIBUTION'
        ? { featureCode: 'D', DistributionNumber: VoucherNumber }
        : { featureCode: 'SO', SalesOutNumber: VoucherNumber };
    return core.addPanel('sales-invoice', { ...saved, CustomerID: CustomerID! });
  },
  cancel: {},
});
