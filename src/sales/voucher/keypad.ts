/** The keypad that stands in the place of the foot while quantities are typed. */
import { padValue } from '../../ui/pad/pad.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import { inOrder } from '../model/inOrder.ts';
import type { VoucherKind } from '../model/kinds.ts';
import type { Line } from '../model/lines.ts';
import type { VoucherField } from './fields.ts';
import type { InvoiceController } from './InvoiceController.ts';

/** What can be typed, in the order of the keypad. */
const fields = inOrder(
  ['InvoiceItemQty', 'InvoiceBonusQty', 'InvoiceItemCWQty', 'InvoiceItemBonusCWQty'],
  import.meta.glob<{ default: VoucherField }>('./fields/*.ts', { eager: true }),
);

export const lineKeypad = (screen: InvoiceController, kind: VoucherKind): UnitQuantity<Line> =>
  new UnitQuantity<Line>(screen, {
    fieldList: fields.filter(({ part }) => kind.parts.includes(part)).map(({ make }) => make(screen)),
    itemStore: screen.itemStore,
    about: ({ ItemNumber }) => ItemNumber,
  });

/** The total as it will be with what is being typed: it follows each digit. */
export function typedTotal({ keypad, voucher }: InvoiceController): number {
  const { place } = keypad;
  const value = place && keypad.pad.isTyped ? padValue(keypad.pad) : undefined;
  const name = place?.fieldName.slice('Invoice'.length);
  const isQuantity = place?.feature === 'home' && typeof value === 'number' && name === 'ItemQty';
  const totals = isQuantity
    ? voucher.totalsWith(place.itemRecord, 'Invoice', { ItemQty: value })
    : voucher.totals;
  return totals.TotaLValue;
}
