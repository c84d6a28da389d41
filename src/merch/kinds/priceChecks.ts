/** What the company's goods cost in customers' shops. */
import { endSaved } from '../../documents/saved/endSaved.ts';
import { savedKind } from '../../documents/saved/savedKind.ts';
import { priceLook } from '../price-check/priceLook.ts';

const nameOf = ({ VoucherNumber, VoucherType }: { VoucherNumber: string; VoucherType: number }) => ({
  PricingType: VoucherType,
  PricingNumber: VoucherNumber,
});

export default savedKind({
  lists: ['merch'],
  codes: ['PRICING'],
  rows: `
    SELECT PricingType AS VoucherType, PricingNumber AS VoucherNumber, PricingSerial AS VoucherSerial, NULL AS VoucherBarcode,
      PricingDate AS VoucherDate, PricingStatusID AS StatusID, _IsUploaded, CustomerID AS PartyID,
      (SELECT count(*) FROM (
        SELECT PricingType, PricingNumber, PricingUnit1, PricingUnit4 FROM bfruPricingDetail
        UNION ALL SELECT PricingType, PricingNumber, PricingUnit1, PricingUnit4 FROM bfruPricingCategoryDetail) d
        WHERE d.PricingType = h.PricingType AND d.PricingNumber = h.PricingNumber
          AND NOT (PricingUnit1 IS -1 AND PricingUnit4 IS -1)) AS ItemCount
    FROM bfruPricingHeader h`,
  party: 'customer',
  hasNoPaper: true,
  look: priceLook,
  view: ({ core }, document) => core.addPanel('merch-viewpricing', nameOf(document)),
  edit: ({ core }, document) => core.addPanel('merch-pricing', nameOf(document)),
  cancel: { write: endSaved({ prefix: 'Pricing', stamp: '_LastPricingDate' }) },
});
