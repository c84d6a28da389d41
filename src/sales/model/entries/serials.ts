/** Serials on a voucher: found on the van as they are typed or scanned, and what a supervisor sees of those that were picked by hand. */
import { namesFrom } from '../../../base/names.ts';
import type { PlacedQuantities } from '../../../documents/places.ts';
import * as serials from '../../../documents/serials.ts';
import { type Asker, agree, type Check } from '../../../ui/asking/agree.ts';
import type { Line } from '../lines.ts';
import { VOUCHER_CUSTOMER } from '../queries.ts';
import type { Entry } from './lineEntry.ts';

export interface PickedEntry extends Entry, Pick<serials.PickedSerial, 'isByHand' | 'isTyped'> {
  place?: PlacedQuantities | undefined;
}

// Typed or scanned ----------------------------------------------------------------------------------------------------

export interface ReadSerial {
  line: Line;
  serial: string;
}

const readChecks: readonly Check<ReadSerial>[] = [
  ({ serial }) => (serial ? undefined : { message: 'PleaseEnterItemSerialFirst' }),
  (read) => (placeOf(read) ? undefined : { message: 'SerialNotOnVan', params: [read.serial] }),
];

const placeOf = ({ line, serial }: ReadSerial): PlacedQuantities | undefined =>
  line.Invoice.places.find(({ ItemBatch }) => ItemBatch === serial);

/** Where it lies; nothing when it is not there, which the user is told. */
export const findSerial = async (
  read: ReadSerial,
  asker: Asker<ReadSerial>,
): Promise<PlacedQuantities | undefined> =>
  (await agree(readChecks, read, asker)) ? placeOf(read) : undefined;

// Picked by hand ------------------------------------------------------------------------------------------------------

/** What the supervisor sees besides: who buys or brings it back. */
async function about({ app, voucher }: PickedEntry): Promise<object> {
  const customer = await app.data.transaction((tx) =>
    tx.getRecord(VOUCHER_CUSTOMER, voucher.terms.CustomerID),
  );
  return {
    CustomerNumber: customer?.CustomerNumber,
    ...namesFrom(customer, 'CustomerDesc'),
    ...(voucher.rfi ? returned : sold),
  };
}
const sold = serials.operation('Invoice', 'فاتورة');
const returned = serials.operation('Return from invoice', 'الترجيع من فاتورة');

export const isPickApproved: Check<PickedEntry> = serials.isPickApproved(about);
/** A whole invoice of them at once. */
export const mayTakeAll: Check<PickedEntry> = serials.mayTakeAll(about);
