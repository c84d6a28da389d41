/** What a voucher comes to, as one text. Who has agreed to it is asked anew when it changes. */
import type { Voucher } from '../Voucher.ts';
import { PRICED_PARTS } from '../voucherKinds.ts';

/** The goods and what they cost. */
export const contentsOf = ({ filled, header }: Voucher): string =>
  JSON.stringify([
    header.invoiceType,
    ...filled.map((line) => [
      line.ItemID,
      ...PRICED_PARTS.flatMap((part) => [line[part].TotalQty, line[part].ItemTotalVal]),
    ]),
  ]);
