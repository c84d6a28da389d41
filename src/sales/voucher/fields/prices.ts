/** What an item costs on this voucher. */
import { texts } from '../../../base/translations.ts';
import { enterPrices } from '../../model/entries/linePrices.ts';
import { hasTiedPrices } from '../../model/unitPrices.ts';
import type { PricedPart } from '../../model/voucherKinds.ts';
import { field, titleOf, type VoucherField } from '../fields.ts';

const own = texts({
  price: ['Price', 'السعر', 'Prix'],
});

const price = (part: PricedPart): VoucherField =>
  field(part, (screen, kind) => ({
    fieldName: `${part}ItemPriceUnit`,
    fieldType: 'unitPrice',
    title: titleOf(own.price, part, kind),
    focusUnitFieldName: part === 'Return' ? 'DefaultReturnUnit' : 'DefaultSalesUnit',
    // A price of 0 can be changed here, but a negative one means that the item has none, and the
    // field is not offered.
    isOffered: (line) => line[part].ItemPriceUnit1 >= 0,
    // Asked for each line and part, as the prices of the units may be tied on one line and free on
    // another.
    isTied: (line) => hasTiedPrices(line, part),
    confirm: (line, value) => enterPrices({ ...screen.entry(line, value), part }, screen.asker),
  }));

export default [price('Invoice'), price('Order'), price('Return')];
