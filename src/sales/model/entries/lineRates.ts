/** The extra charge for broken packs, and the tax of a line. Both are rates; their amounts follow. */
import { type Asker, agree, type Check } from '../../../ui/asking/agree.ts';
import { startPrices } from '../items/startPrices.ts';
import type { PricedPart } from '../kinds.ts';
import { documentOf } from '../save/voucherDocuments.ts';
import { lineFigures } from './approvalDetails.ts';
import type { Entry } from './lineChecks.ts';
import './priceMessages.ts';

export interface RateEntry extends Entry {
  part: PricedPart;
  rate: 'ExtrachargePer' | 'ItemTaxPer';
}
type RateCheck = Check<RateEntry>;

/** The value of the settings that leaves it to the salesman: of extra charges where the item allows it. */
const FREE = 1;

/** What the price list says needs nobody's approval. */
const isChargeAllowed: RateCheck = ({ app, line, part, value, voucher }) => {
  const isListed = value === startPrices(line, part, voucher.terms).ExtrachargePer;
  const isFree =
    app.tolka.getSetting('EnableUserDefineExtraCharge', 0) === FREE && line.AllowChangeExtraCharge;
  return isListed || isFree
    ? undefined
    : { message: 'CHNITMCHARGE', approval: 'CHNITMCHARGE', covers: 'item', document: documentOf[part] };
};

/** Of however many. */
const isTaxAllowed: RateCheck = (entry) =>
  entry.app.tolka.getSetting('EnableUserDefineItemTax', 0) === FREE
    ? undefined
    : {
        message: 'CHNITMTAX',
        approval: 'CHNITMTAX',
        covers: lineFigures(entry, { ItemTaxPer: entry.value }, 0),
        document: documentOf[entry.part],
      };

const checks = { ExtrachargePer: [isChargeAllowed], ItemTaxPer: [isTaxAllowed] } as const;

export async function enterRate(entry: RateEntry, asker: Asker<RateEntry>): Promise<boolean> {
  const { line, part, rate, value, voucher } = entry;
  if (value === line[part][rate]) return true;
  if (!(await agree(checks[rate], entry, asker))) return false;
  voucher.enter(line, part, { [rate]: value });
  return true;
}
