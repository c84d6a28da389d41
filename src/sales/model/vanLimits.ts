/** How much can be sold out of the van, or out of the shop that stands in its place. */
import type { Line } from './lines.ts';
import { sellsOnline } from './onlineSales.ts';
import type { Voucher } from './Voucher.ts';

/** Whether no more can be sold than it holds. What sells nothing leaves it alone. */
export const keepsToVan = (voucher: Voucher): boolean =>
  voucher.kind.parts.includes('Invoice') && !sellsOnline(voucher) && !voucher.terms.counter?.sellsBelowZero;

/** So much of an item can leave as it is entered. Where nobody is asked for places, goods of other states do not make up for those that are missing. */
export function thereOf({ Invoice, VanQty }: Line): number {
  const usual = Invoice.places.find(({ isUsual }) => isUsual);
  return usual ? Math.min(VanQty, usual.ExistQty + Invoice.TotalQty - usual.TotalQty) : VanQty;
}

/** Whether more is sold and given than there is. */
export const isOverVan = (line: Line): boolean => !line.ItemIsService && line.InvoiceTotalQty > thereOf(line);
