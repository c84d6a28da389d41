/** Serials are read from goods that come back: typed, or scanned. Any may come back that is not on the van. */

import { type PlacedQuantities, untaken } from '../../../documents/places.ts';
import { type Asker, agree, type Check } from '../../../ui/asking/agree.ts';
import type { Line } from '../lines.ts';
import { serialPlace, usualFirst } from '../returns/returnPlaces.ts';
import type { Voucher } from '../Voucher.ts';
import type { Entry } from './lineChecks.ts';
import { mayType } from './serials.ts';
import './returnMessages.ts';

export interface ReadReturn extends Pick<Entry, 'app'> {
  voucher: Voucher;
  line: Line;
  serial: string;
  /** By hand, which the company may not want. */
  isTyped?: boolean | undefined;
}

const isNew: Check<ReadReturn> = ({ line, serial, voucher }) =>
  voucher.vanSerials.get(line.ItemID)?.has(serial) || placeOf(line, serial)?.TotalQty
    ? { message: 'ItemBatchExists', params: [serial] }
    : undefined;

/** Where it is put: the place that the invoice names, else a new one in the usual state. */
export async function findReturnedSerial(
  read: ReadReturn,
  asker: Asker<ReadReturn>,
): Promise<PlacedQuantities | undefined> {
  const { line, voucher } = read;
  const serial = read.serial.trim();
  const [state] = usualFirst(voucher.states, line.DefaultReturnStatusID);
  if (!serial || !state || !(await agree([mayType, isNew], { ...read, serial }, asker))) return undefined;
  return placeOf(line, serial) ?? untaken(serialPlace(state, serial));
}

const placeOf = (line: Line, serial: string): PlacedQuantities | undefined =>
  line.Return.places.find(({ ItemBatch }) => ItemBatch === serial);
