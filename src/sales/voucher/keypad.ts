/** The keypad that stands in the place of the foot while quantities are typed. */
import { padValue } from '../../ui/pad/pad.ts';
import { HOME } from '../../ui/unit-quantity/Place.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import { weightWith } from '../model/entries/catchWeight.ts';
import { inOrder } from '../model/inOrder.ts';
import type { PricedPart, VoucherKind } from '../model/kinds.ts';
import type { Line } from '../model/lines.ts';
import { amountOf } from '../model/totals.ts';
import type { VoucherField } from './fields.ts';
import type { InvoiceController } from './InvoiceController.ts';

/** What can be typed, in the order of the keypad. */
const fields = inOrder<VoucherField | readonly VoucherField[]>(
  ['invoiceQuantities', 'returnQuantities', 'orderQuantities'],
  import.meta.glob<{ default: VoucherField | readonly VoucherField[] }>('./fields/*.ts', { eager: true }),
).flat();

export const lineKeypad = (screen: InvoiceController, kind: VoucherKind): UnitQuantity<Line> =>
  new UnitQuantity<Line>(screen, {
    fieldList: fields.filter(({ part }) => kind.parts.includes(part)).map(({ make }) => make(screen)),
    itemStore: screen.itemStore,
    about: ({ ItemNumber }) => ItemNumber,
  });

/** The total as it will be with what is being typed: it follows each digit. */
export function typedTotal(screen: InvoiceController): number {
  const { keypad, voucher } = screen;
  const { place } = keypad;
  const value = place?.feature === HOME && keypad.pad.isTyped ? padValue(keypad.pad) : undefined;
  const [, part, name] = FIELD.exec(place?.fieldName ?? '') ?? [];
  if (!place || !part || typeof value !== 'number') return amountOf(voucher.kind, voucher.totals);
  const line = place.itemRecord;
  const entries =
    name === 'ItemCWQty'
      ? { ItemQty: weightWith(screen.entry(line, value), line[part as PricedPart].ItemQty) }
      : { [name!]: value };
  return amountOf(voucher.kind, voucher.totalsWith(line, part as PricedPart, entries));
}

const FIELD = /^(Invoice|Return|Order)(ItemQty|BonusQty|ItemCWQty)$/;
