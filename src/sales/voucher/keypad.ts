/*
 * Builds the keypad on which values are typed for the lines of a voucher. The groups of fields are
 * flattened once into one list. For each keypad that list is narrowed to the parts of the
 * voucher's kind, and what remains makes its fields for the screen. The settings are then spread
 * in layers, with the caller's own last, so that they win over the defaults.
 */
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { KeypadField, UnitQuantityConfig } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import type { Line } from '../model/lines.ts';
import type { VoucherKind } from '../model/voucherKinds.ts';
import { foundKeys } from './distribution/distribution.ts';
import discounts from './fields/discounts.ts';
import distributionQuantities from './fields/distributionQuantities.ts';
import invoiceQuantities from './fields/invoiceQuantities.ts';
import orderQuantities from './fields/orderQuantities.ts';
import prices from './fields/prices.ts';
import rates from './fields/rates.ts';
import returnQuantities from './fields/returnQuantities.ts';
import total from './fields/total.ts';
import type { VoucherField } from './fields.ts';
import type { InvoiceController } from './InvoiceController.ts';
import { readPriceHistory } from './priceHistory.ts';
import { promotionsOn } from './promotions/known.ts';

/** What can be typed, in the order of the keypad. */
const fields: readonly VoucherField[] = [
  invoiceQuantities,
  returnQuantities,
  orderQuantities,
  distributionQuantities,
  prices,
  discounts,
  rates,
  total,
].flat();

/** What is wanted, what is sold and what comes back are typed more often than anything else about them. */
const isMain = ({ fieldName }: KeypadField<Line>): boolean =>
  /^(InvoiceItemOrderedQty|(Invoice|Return)ItemQty)$/.test(fieldName ?? '');

function fieldsOf(screen: InvoiceController, kind: VoucherKind): KeypadField<Line>[] {
  const offered = fields
    .filter(({ part }) => kind.parts.includes(part))
    .map(({ make }) => make(screen, kind));
  // Both filters keep the order of the list, so the rest follows the main fields just as it was
  // listed.
  return [...offered.filter(isMain), ...offered.filter((field) => !isMain(field))];
}

/**
 * A caller's own `fieldList` is looked at first, so `fieldsOf` makes nothing in vain. A condition
 * that is false spreads nothing.
 */
export const lineKeypad = (
  screen: InvoiceController,
  kind: VoucherKind,
  own: Partial<UnitQuantityConfig<Line>> = {},
): UnitQuantity<Line> =>
  new UnitQuantity<Line>(screen, {
    fieldList: own.fieldList ?? fieldsOf(screen, kind),
    itemStore: screen.itemStore,
    ...(kind.isInShop && foundKeys(screen)),
    ...(kind.hasPriceHistory && { priceHistory: (line: Line) => readPriceHistory(screen, line) }),
    // Without promotions the item number stands alone, with no separator after it.
    about: (line) =>
      [line.ItemNumber, ...promotionsOn(screen, line).map((one) => screen.lan(one, 'ProDesc'))].join(' · '),
    ...own,
  });
