/** Who brings goods that the company has invoiced, and what has to be said of them. */
import { bfrdDeliveryPerson } from '../../src/data/tables/invoiceDeliveries.ts';
import { bfrdSetting } from '../../src/data/tables/settings.ts';
import { inLan, rows, setting } from '../data.ts';
import { demo } from './demo.ts';

const people = [
  ['Salem Otaibi', 'سالم العتيبي', 'Salem Otaibi'],
  ['Bilal Hassan', 'بلال حسن', 'Bilal Hassan'],
  ['Rakesh Nair', 'راكيش ناير', 'Rakesh Nair'],
  ['Courier', 'شركة شحن', 'Transporteur'],
] as const;

export default demo(() => [
  rows(
    bfrdDeliveryPerson,
    people.map((names, index) => ({ DeliveryPersonID: index + 1, ...inLan('DeliveryPersonDesc', names) })),
  ),
  // He has to be named on a proof of delivery, but not on a return to the vendor.
  rows(bfrdSetting, [setting('DeliveryPersonSelectionMode', 3)]),
]);
