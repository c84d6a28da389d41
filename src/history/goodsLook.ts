/** How documents about goods with prices are told: invoices, returns, orders and quotations say the same, each under its own word. */
import type { TemplateResult } from 'lit';
import { texts } from '../base/translations.ts';
import type { ScreenController } from '../core/screens/ScreenController.ts';
import type { UnitItem } from '../core/utils/units.ts';
import type { Fact, PaperLine, PaperLook } from '../documents/saved/paperLook.ts';
import type { PrintRow } from '../printing/printData.ts';

const names = texts({
  free: ['{0} free', '{0} مجانًا', '{0} gratuit'],
  price: ['Price per {0}', 'سعر {0}', 'Prix par {0}'],
  discount: ['Discount', 'الخصم', 'Remise'],
  tax: ['Tax', 'الضريبة', 'Taxe'],
  goods: ['Goods', 'البضاعة', 'Marchandises'],
  charges: ['Extra charges', 'رسوم إضافية', 'Suppléments'],
  excise: ['Excise', 'الضريبة الانتقائية', 'Accise'],
  stamps: ['Stamps', 'الطوابع', 'Timbres'],
  total: ['Total', 'الإجمالي', 'Total'],
  reference: ['Reference', 'المرجع', 'Référence'],
  note: ['Note', 'ملاحظة', 'Note'],
  order: ['Order', 'الطلبية', 'Commande'],
  paidBy: ['Paid by', 'طريقة الدفع', 'Payée par'],
  madeWith: ['Together with', 'مع الفاتورة', 'Avec la facture'],
  soldWith: ['Sold with', 'بيعت مع', 'Vendu avec'],
  delivery: ['Delivery', 'التسليم', 'Livraison'],
});

/** What the columns of its paper begin with. */
type Word = 'Invoice' | 'Return' | 'OrderTaking';

/** Orders call the texts of quantities what others call the quantities. */
export const quantityOf = (row: PrintRow, name: 'ItemSoldQty' | 'ItemBonus'): number =>
  Number(row[`${name}Int`] ?? row[name] ?? 0);

/** How much of it. Goods by weight are counted in pieces as well. */
function quantities(screen: ScreenController, row: PrintRow): string {
  const { utils } = screen;
  const item = row as unknown as UnitItem;
  const [sold, free] = [quantityOf(row, 'ItemSoldQty'), quantityOf(row, 'ItemBonus')];
  const pieces = (count: unknown) => utils.unitText(item, Number(count ?? 0), true);
  const counts = [
    ...(sold && item.IsCWItem ? [pieces(row.ItemSmartSoldQTY)] : []),
    ...(sold || !free ? [utils.unitText(item, sold)] : []),
    ...(free
      ? [screen.text(names.free, item.IsCWItem ? pieces(row.ItemSmartBonus) : utils.unitText(item, free))]
      : []),
  ];
  return counts.join(' · ');
}

/** What the largest unit on the line costs. Price lists have a price for each unit; the company tells that of the smallest alone. */
function priceOf(screen: ScreenController, row: PrintRow): readonly [name: string, value: TemplateResult] {
  const { utils } = screen;
  const quantity = quantityOf(row, 'ItemSoldQty') || quantityOf(row, 'ItemBonus');
  const units = utils.splitUnits(row as unknown as UnitItem, quantity);
  const place = Math.max(
    0,
    units.findLastIndex(({ count }) => count > 0),
  );
  // The company may tell of an item without its units.
  const { name = '', pack = 1 } = units[place] ?? {};
  const listed = Number(row[`PListSellPrice${place + 1}`] ?? -1);
  return [screen.text(names.price, name), utils.money(listed < 0 ? Number(row.ItemPrice) * pack : listed)];
}

export function goodsLine(screen: ScreenController, row: PrintRow): PaperLine {
  const { utils } = screen;
  const discount = Number(row.ItemNetDiscount);
  return {
    name: screen.lan(row, 'ItemName') || String(row.ItemID),
    end: utils.money(Number(row.ItemNetValue)),
    meta: [quantities(screen, row)],
    cells: [
      priceOf(screen, row),
      ...(discount ? [[screen.text(names.discount), utils.money(discount)] as const] : []),
      [screen.text(names.tax), utils.money(Number(row.ItemNetTax))],
    ],
  };
}

/** With the state in which it came back. */
function returnedLine(screen: ScreenController, row: PrintRow): PaperLine {
  const line = goodsLine(screen, row);
  const state = screen.lan(row, 'ItemStatusDesc');
  return state ? { ...line, meta: [...(line.meta ?? []), state] } : line;
}

const series = (texts: readonly string[]): string => [...new Set(texts)].filter(Boolean).join(' · ');
const numberOf = ({ InvoiceNumber }: PrintRow): string => String(InvoiceNumber ?? '');

/** `headerList` and `list` are those of the paper. */
export const goodsLook = (word: Word, headerList: string, list: string): PaperLook => ({
  header: headerList,
  parts: [{ list, line: word === 'Return' ? returnedLine : goodsLine }],
  facts: (screen, header, { InvoiceHeader = [], ReceiptDetail = [] }) => [
    [screen.text(names.paidBy), series(ReceiptDetail.map((payment) => screen.lan(payment, 'PaymentType')))],
    [screen.text(names.order), header.OrderNumber as string | null],
    [screen.text(names.madeWith), word === 'Return' ? series(InvoiceHeader.map(numberOf)) : null],
    [screen.text(names.soldWith), word === 'Return' ? (header.InvoiceRefNumber as string | null) : null],
    [
      screen.text(names.reference),
      (header.OrderReferenceNumber ?? (word === 'Invoice' ? header.InvoiceRefNumber : null)) as string | null,
    ],
    [screen.text(names.note), (header.OrderNote ?? header[`${word}Note`]) as string | null],
  ],
  sums(screen, header) {
    const { utils } = screen;
    const sum = (name: (typeof names)[keyof typeof names], value: unknown, sign = 1): Fact => [
      screen.text(name),
      Number(value ?? 0) ? utils.money(sign * Number(value)) : null,
    ];
    const shown = [
      sum(names.discount, header[`${word}TotalDiscount`], -1),
      sum(names.charges, header[`${word}ExtraChargeVal`]),
      sum(names.excise, header[`${word}TaxExciseTotalVal`] ?? header.OrderTaxExciseTotalVal),
      sum(names.stamps, header[`${word}StampVal`]),
      sum(names.tax, header[`${word}TotalTax`]),
    ];
    // Where nothing is added or taken off, the total says it all.
    return shown.some(([, value]) => value)
      ? [sum(names.goods, header[`${word}TotalValueWithoutBonus`]), ...shown]
      : [];
  },
  total: (_, header) => [names.total, Number(header[`${word}NetValue`] ?? 0)],
});
