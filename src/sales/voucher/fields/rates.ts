/** The extra charge for broken packs, and the tax. */
import { texts } from '../../../base/translations.ts';
import { enterRate } from '../../model/entries/linePrices.ts';
import type { Line } from '../../model/lines.ts';
import type { PricedPart } from '../../model/voucherKinds.ts';
import { field, titleOf, type VoucherField } from '../fields.ts';

const own = texts({
  charge: ['Extra charge %', 'الرسوم الإضافية %', 'Supplément %'],
  tax: ['Tax %', 'الضريبة %', 'Taxe %'],
});

/** Where every piece is sold as it is, no pack can be broken. */
const hasPacks = ({ ItemUnitID1, selling }: Line): boolean =>
  selling !== undefined && selling.PListSmallSellingUnit !== ItemUnitID1;

/**
 * Needs no titleOf: the charge exists only for sales and orders, and only the names of return
 * values are ever extended.
 */
const charge = (part: 'Invoice' | 'Order'): VoucherField =>
  field(part, (screen) => ({
    fieldName: `${part}ExtrachargePer`,
    fieldType: 'percent',
    title: own.charge,
    isOffered: hasPacks,
    confirm: (line, value) =>
      enterRate({ ...screen.entry(line, value), part, rate: 'ExtrachargePer' }, screen.asker),
  }));

/**
 * Returns are taxed too. Where they share a voucher with sales, titleOf adds the word for return,
 * so that the two taxes can be told apart.
 */
const tax = (part: PricedPart): VoucherField =>
  field(part, (screen, kind) => ({
    fieldName: `${part}ItemTaxPer`,
    fieldType: 'percent',
    title: titleOf(own.tax, part, kind),
    // Without a price there is no amount to tax. A price of 0 still offers the field.
    isOffered: (line) => line[part].ItemPriceUnit1 >= 0,
    // Goes the same way as the extra charge, and only the name of the rate tells enterRate which
    // of the two is meant.
    confirm: (line, value) =>
      enterRate({ ...screen.entry(line, value), part, rate: 'ItemTaxPer' }, screen.asker),
  }));

export default [charge('Invoice'), charge('Order'), tax('Invoice'), tax('Order'), tax('Return')];
