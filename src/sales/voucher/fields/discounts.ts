/** The discounts of a line, each as a rate and as an amount. */
import type { Translations } from '../../../base/translations.ts';
import { type Discount, enterDiscount, hasLineDiscount } from '../../model/entries/discountRules.ts';
import type { Line } from '../../model/lines.ts';
import type { PricedPart } from '../../model/voucherKinds.ts';
import { field, titleOf, type VoucherField } from '../fields.ts';
import type { InvoiceController } from '../InvoiceController.ts';

/** By a rate, and by an amount. */
const titles: Record<Discount, readonly [Translations, Translations]> = {
  ItemDiscount: [
    ['Discount %', 'الخصم %', 'Remise %'],
    ['Discount amount', 'مبلغ الخصم', 'Montant de la remise'],
  ],
  CashDiscount: [
    ['Cash discount %', 'الخصم النقدي %', 'Escompte %'],
    ['Cash discount amount', 'مبلغ الخصم النقدي', "Montant de l'escompte"],
  ],
};

/**
 * Reads the header anew at each call, so a change of invoice type shows or hides the discounts
 * without making the fields again.
 */
function isOffered(
  { app, voucher }: InvoiceController,
  part: PricedPart,
  discount: Discount,
  line: Line,
): boolean {
  const { invoiceType, allowDelayedChecks } = voucher.header;
  // A price below 0 stands for no price, and then there is nothing to discount. A price of 0
  // passes.
  if (line[part].ItemPriceUnit1 < 0) return false;
  if (discount === 'ItemDiscount') return hasLineDiscount(app, voucher, part);
  // Orders and returns with a price always offer the cash discount. An invoice does so only if it
  // is not a free one and delayed checks are not allowed.
  return part !== 'Invoice' || (invoiceType !== 'freeInvoice' && !allowDelayedChecks);
}

/**
 * Gives the two fields of one discount on one part. They differ in name, title and the isAmount
 * flag, and both end in enterDiscount.
 */
const discounts = (part: PricedPart, discount: Discount): VoucherField[] => {
  const [byRate, byAmount] = titles[discount];
  // The entry is made when a value is confirmed and not when the field is, since the voucher of
  // the screen may have changed in between.
  const confirm = (screen: InvoiceController, isAmount: boolean) => (line: Line, value: number) =>
    enterDiscount({ ...screen.entry(line, value), part, discount, isAmount }, screen.asker);
  return [
    field(part, (screen, kind) => ({
      fieldName: `${part}${discount}Per`,
      fieldType: 'percent',
      title: titleOf(byRate, part, kind),
      isOffered: (line) => isOffered(screen, part, discount, line),
      confirm: confirm(screen, false),
    })),
    // Without a quantity there is nothing that an amount could be a part of.
    field(part, (screen, kind) => ({
      fieldName: `${part}${discount}Val`,
      fieldType: 'money',
      title: titleOf(byAmount, part, kind),
      isOffered: (line) => line[part].ItemQtyPriceVal > 0 && isOffered(screen, part, discount, line),
      confirm: confirm(screen, true),
    })),
  ];
};

const parts = ['Invoice', 'Order', 'Return'] as const;

/**
 * Twelve fields: two discounts on three parts, by rate and by amount. All line discounts stand
 * before the cash discounts.
 */
export default [
  ...parts.flatMap((part) => discounts(part, 'ItemDiscount')),
  ...parts.flatMap((part) => discounts(part, 'CashDiscount')),
];
