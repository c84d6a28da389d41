/** How much comes back from one of the customer's invoices. The line is the sum of them, in the state that the salesman has chosen. */
import { messages } from '../../../base/translations.ts';
import { type PlacedQuantities, trackingOf } from '../../../documents/places.ts';
import { type Asker, agree, type Check } from '../../../ui/asking/agree.ts';
import type { Line } from '../lines.ts';
import { type EarlierSale, nameOf } from '../returns/earlierSales.ts';
import type { Voucher } from '../Voucher.ts';
import type { Entry } from './lineChecks.ts';
import type { ReturnEntry } from './returnChecks.ts';
import { enterReturnedQuantity } from './returnedQuantity.ts';

messages({
  ExceedRemainingValue: [
    'This invoice has only {0} left',
    'المتبقي في هذه الفاتورة {0} فقط',
    'Il ne reste que {0} sur cette facture',
  ],
});

/** The value is what comes back of this sale. */
export interface SaleEntry extends Entry {
  sale: EarlierSale;
}
type SaleCheck = Check<ReturnEntry & SaleEntry>;

/** How much of it comes back so far. */
export const returnedOf = ({ Return }: Line, sale: EarlierSale): number =>
  Return.sales.find((part) => nameOf(part) === nameOf(sale))?.ItemQty ?? 0;

const isLeft: SaleCheck = ({ app, line, sale, value }) =>
  value > sale.ItemQty
    ? { message: 'ExceedRemainingValue', params: [app.utils.unitText(line, sale.ItemQty)] }
    : undefined;

/** What had no price is worth nothing when it comes back. */
const hadPrice: SaleCheck = ({ app, line, sale }) =>
  sale.ItemPrice === 0
    ? { message: 'ItemIsBlock', params: [line.ItemNumber, app.core.lan(line, 'ItemName')] }
    : undefined;

export async function enterReturnedSale(entry: SaleEntry, asker: Asker<ReturnEntry>): Promise<boolean> {
  const { line, sale, value, voucher } = entry;
  if (!(await agree([isLeft, hadPrice], { ...entry, use: 'ItemQty' }, asker))) return false;
  const before = Object.fromEntries(line.Return.sales.map((part) => [nameOf(part), part.ItemQty]));
  const change = value - returnedOf(line, sale);
  const place = chosenState(voucher, line);
  const quantity = (place ?? line.Return).ItemQty + change;
  const returned: ReturnEntry = { ...entry, use: 'ItemQty', place, value: quantity };
  if (!(await enterReturnedQuantity(returned, asker))) return false;
  voucher.chooseSales(line, { ...before, [nameOf(sale)]: value });
  return true;
}

/** Batches and serials are told later, each with its state. */
const chosenState = ({ header }: Voucher, line: Line): PlacedQuantities | undefined => {
  const { places } = line.Return;
  if (trackingOf(line) !== 'Status') return undefined;
  return places.find(({ ItemStatusID }) => ItemStatusID === header.ReturnStatusID) ?? places[0];
};

/** All that has come back from invoices is in another state. */
export function changeReturnedState(voucher: Voucher, ReturnStatusID: number): void {
  voucher.change({ ReturnStatusID });
  for (const line of voucher.filled.filter(({ rfmi }) => rfmi)) {
    const { ItemQty, places } = line.Return;
    const state = chosenState(voucher, line);
    if (!state) continue;
    for (const place of places) if (place.ItemQty > 0) voucher.take(line, 'Return', place, { ItemQty: 0 });
    voucher.take(line, 'Return', state, { ItemQty });
  }
}
