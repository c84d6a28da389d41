/** The customer's signature on a voucher. It holds for what he has seen: whatever is changed afterwards he signs anew. */
import { PRICED_PARTS } from '../entered.ts';
import type { Voucher } from '../Voucher.ts';

export const isSigned = (voucher: Voucher): boolean =>
  voucher.header.signature?.signedFor === contentsOf(voucher);

/** The goods and what they cost. */
export const contentsOf = ({ filled, header }: Voucher): string =>
  JSON.stringify([
    header.invoiceType,
    ...filled.map((line) => [
      line.ItemID,
      ...PRICED_PARTS.flatMap((part) => [line[part].TotalQty, line[part].ItemTotalVal]),
    ]),
  ]);
