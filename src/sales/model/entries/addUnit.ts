/**
 * A unit more of an item, whether somebody taps it, scans it or types its code. At a counter that is all there is to do for most goods:
 *
 *   const [found] = voucher.linesWithCode(code);
 *   if ((await addUnit({ app, voucher, ...found }, asker)) === 'asks') await keypad.show(found.line);
 */
import { queue } from '../../../base/async.ts';
import { messages } from '../../../base/translations.ts';
import { normalPack, normalUnits, type UnitNumber } from '../../../core/utils/units.ts';
import { isToldOneByOne, trackingOf } from '../../../documents/places.ts';
import { type Asker, agree, type Check } from '../../../ui/asking/agree.ts';
import type { Voucher } from '../Voucher.ts';
import type { Entry } from './lineEntry.ts';
import { enterReturnedQuantity } from './returnedQuantity.ts';
import { enterSoldQuantity } from './soldQuantity.ts';

export interface OneMore extends Pick<Entry, 'app' | 'voucher' | 'line'> {
  /** The one that was scanned. Else it is that in which the item is usually sold, or comes back. */
  unit?: UnitNumber | undefined;
}

/** Whether it is on the voucher. `asks`: somebody has to tell first which batch or serial it is. */
type Added = 'added' | 'refused' | 'asks';

/** Above this mode the app chooses batches, which it cannot see on the counter. */
const CHOSEN_BATCHES = 2;

const isDefined: Check<OneMore> = ({ app, line }) =>
  !isToldOneByOne(line) && line.BatchTrackingModeID > CHOSEN_BATCHES
    ? { message: 'wrongDefinition', params: [app.core.lan(line, 'ItemName')] }
    : undefined;

/** One unit after the other: a scan that comes while a supervisor is asked for the one before counts on top of it. */
const turns = new WeakMap<Voucher, ReturnType<typeof queue>>();

export function addUnit(more: OneMore, asker: Asker<object>): Promise<Added> {
  const { voucher } = more;
  const inTurn = turns.get(voucher) ?? queue();
  turns.set(voucher, inTurn);
  return inTurn(() => add(more, asker));
}

async function add(more: OneMore, asker: Asker<object>): Promise<Added> {
  const { app, line, voucher } = more;
  const comesBack = voucher.kind.parts[0] === 'Return';
  const { ItemQty, places } = line[comesBack ? 'Return' : 'Invoice'];
  if (!(await agree([isDefined], more, asker))) return 'refused';
  const place = places.find(({ isUsual }) => isUsual);
  // Which batch comes back is told with all others, before the return is saved.
  const isClear = place || line.ItemIsService || (comesBack && trackingOf(line) === 'Batch');
  if (!isClear) return 'asks';
  const value = (place?.ItemQty ?? ItemQty) + packOf(more, comesBack);
  const entry = { app, voucher, line, place, value, use: 'ItemQty', isCountedAnew: true } as const;
  const isTaken = comesBack
    ? await enterReturnedQuantity(entry, asker)
    : await enterSoldQuantity(entry, asker);
  return isTaken ? 'added' : 'refused';
}

/** So many of the smallest unit. */
function packOf({ line, unit }: OneMore, comesBack: boolean): number {
  if (unit) return normalUnits(line).packs[unit - 1] || 1;
  return normalPack(line, comesBack ? line.DefaultReturnUnit : line.DefaultSalesUnit);
}

messages({
  wrongDefinition: [
    '{0} cannot go over the counter: the company has to change how its batches are told',
    'لا يمكن بيع {0} أو إرجاعه هنا: على الشركة تعديل طريقة تحديد تشغيلاته',
    "{0} ne peut pas passer en caisse : l'entreprise doit modifier la gestion de ses lots",
  ],
});
