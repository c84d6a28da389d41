/** How much of an item is sold. */
import { type Asker, agree, type Check } from '../asking.ts';
import {
  type Entry,
  hasPrice,
  isForSale,
  isNotTooMuch,
  isSoldOnCredit,
  isWholePack,
  notOnlyPromoted,
} from './lineChecks.ts';

/** What is given free of charge leaves the same van. */
const isInVan: Check<Entry> = ({ line, value }) =>
  !line.ItemIsService && value + line.InvoiceBonusQty > line.VanQty ? { message: 'QtyOverVan' } : undefined;

const checks = [
  notOnlyPromoted,
  isForSale,
  isSoldOnCredit,
  hasPrice('Invoice'),
  isInVan,
  isWholePack,
  isNotTooMuch,
] as const;

export async function enterSoldQuantity(entry: Entry, asker: Asker<Entry>): Promise<boolean> {
  if (!(await agree(checks, entry, asker))) return false;
  entry.voucher.enter(entry.line, 'Invoice', { ItemQty: entry.value });
  return true;
}
