/** What the company's goods cost in customers' shops. */
import { endSaved } from '../../documents/saved/endSaved.ts';
import { savedKind } from '../../documents/saved/savedKind.ts';
import { priceLook } from '../price-check/priceLook.ts';

/**
 * Turns the general voucher keys into the column names that the pricing panels take. Viewing and
 * editing share it, so both open the same document.
 */
const nameOf = ({ VoucherNumber, VoucherType }: { VoucherNumber: string; VoucherType: number }) => ({
  PricingType: VoucherType,
  PricingNumber: VoucherNumber,
});

/** How many items, or categories, somebody has looked at. All others have a line as well. */
const lookedAt = (table: string) => `
  (SELECT count(*) FROM ${table} d WHERE d.PricingNumber = h.PricingNumber AND d.PricingType = h.PricingType
    AND NOT (d.PricingUnit1 IS -1 AND d.PricingUnit4 IS -1))`;

/**
 * The two counts are added up, so items and categories weigh the same: 10 item lines of which 7
 * hold -1 in both units, and 2 category lines of which 1 does, give 3 + 1 = 4. SQLite's IS
 * compares NULL as a value, so a line with a NULL unit is still counted. The alias h must stay, as
 * the inner queries refer to it.
 */
export default savedKind({
  lists: ['merch'],
  codes: ['PRICING'],
  rows: `
    SELECT PricingType AS VoucherType, PricingNumber AS VoucherNumber, PricingSerial AS VoucherSerial, NULL AS VoucherBarcode,
      PricingDate AS VoucherDate, PricingStatusID AS StatusID, _IsUploaded, CustomerID AS PartyID,
      ${lookedAt('bfruPricingDetail')} + ${lookedAt('bfruPricingCategoryDetail')} AS ItemCount
    FROM bfruPricingHeader h`,
  party: 'customer',
  hasNoPaper: true,
  look: priceLook,
  view: ({ core }, document) => core.addPanel('merch-viewpricing', nameOf(document)),
  edit: ({ core }, document) => core.addPanel('merch-pricing', nameOf(document)),
  cancel: { write: endSaved({ prefix: 'Pricing', stamp: '_LastPricingDate' }) },
});
