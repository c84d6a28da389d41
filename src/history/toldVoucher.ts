/** Vouchers that this device does not have: the company has told what they say, and nobody prints or changes them here. */
import type { Read } from '../documents/saved/SavedViewerController.ts';
import type { PrintRow } from '../printing/printData.ts';

interface Told {
  /** What its columns begin with in the company's tables, and on its paper. */
  start: 'Invoice' | 'Return' | 'Order';
  word: 'Invoice' | 'Return' | 'OrderTaking';
  /** The lists of its paper. */
  lists: readonly [header: string, lines: string];
  header: PrintRow;
  lines: readonly PrintRow[];
}

/** The same in the words of its paper, which the viewer reads. */
export function toldVoucher({ header, lines, lists, start, word }: Told): Read {
  const [headerList, lineList] = lists;
  const CustomerID = header.CustomerID as number | null;
  const namesOf = (name: string, from: string) =>
    Object.fromEntries([1, 2, 3, 4].map((n) => [`${name}Lan${n}`, header[`${from}Lan${n}`] ?? null]));
  const document = {
    VoucherCode: String(header.VouTypeCode),
    VoucherType: Number(header[`${start}Type`]),
    VoucherNumber: String(header[`${start}Number`]),
    // The lines say it to the minute.
    VoucherDate: String(lines[0]?.[`${start}Date`] ?? ''),
    VoucherValue: Number(header[`${start}TotalVal`]),
    ...{ StatusID: 'A', _IsUploaded: 1, PartyID: CustomerID, CustomerID },
    ...namesOf('VouTypeName', 'VouTypeName'),
    ...namesOf('PartyDesc', 'CustomerDesc'),
  } as Read['document'];
  const paper = {
    [headerList]: [
      {
        ...header,
        [`${word}TotalValueWithoutBonus`]: header[`${start}QtyPriceVal`],
        [`${word}TotalDiscount`]: header[`${start}TotalDiscountVal`],
        [`${word}TotalTax`]: header[`${start}TaxVal`],
        [`${word}NetValue`]: header[`${start}TotalVal`],
      },
    ],
    [lineList]: lines.map((line) => ({
      ...line,
      ItemSoldQty: line[`${start}ItemQty`],
      ItemBonus: line[`${start}ItemBonusTotalQty`],
      ItemSmartSoldQTY: line[`${start}ItemCWQty`],
      ItemSmartBonus: line[`${start}ItemBonusTotalCWQty`],
      ItemPrice: line[`${start}ItemPrice`],
      ItemNetDiscount: line[`${start}ItemTotalDiscountVal`] ?? 0,
      ItemNetTax: line[`${start}ItemTaxVal`],
      ItemNetValue: line[`${start}ItemTotalVal`],
    })),
  };
  return { document, paper, isTold: true };
}
