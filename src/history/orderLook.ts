/** What customers have ordered, and what they were offered: the goods with their prices, and the days that count. */
import { toDMYString } from '../base/dates.ts';
import { texts } from '../base/translations.ts';
import type { PaperLook } from '../documents/saved/paperLook.ts';
import type { PrintRow } from '../printing/printData.ts';
import { unitsIn } from './countedUnits.ts';
import { goodsLine, goodsLook, quantityOf } from './goodsLook.ts';

/**
 * Starts from the look that `goodsLook` gives for an order's header and lines, then replaces its
 * parts and its facts. A line keeps what `goodsLine` makes of it and may gain a cell for its
 * weight. The facts put the quantity and the days first, then those of the shared look.
 */
const names = texts({
  quantity: ['Quantity', 'الكمية', 'Quantité'],
  delivery: ['Delivery', 'التسليم', 'Livraison'],
  validFrom: ['Valid from', 'ساري من', 'Valable du'],
  validTo: ['Valid until', 'ساري حتى', "Valable jusqu'au"],
  weight: ['Weight', 'الوزن', 'Poids'],
});

const HEADER = 'OrderTakingHeader';
const LINES = 'OrderTakingDetail';
const look = goodsLook('OrderTaking', HEADER, LINES);

/**
 * The cast converts nothing: the header must already hold a Date or null under this name.
 */
const dayOf = (header: PrintRow, name: string): string => toDMYString(header[name] as Date | null);

export const orderLook: PaperLook = {
  ...look,
  parts: [
    {
      list: LINES,
      line(screen, row) {
        const line = goodsLine(screen, row);
        // Goods by weight say it beside their pieces.
        const kilos = row.IsCWItem ? 0 : Number(row.ItemSmartWeight ?? 0);
        // The text is made even for 0 kilos; the next line leaves the cell out then, as it does
        // for IsCWItem rows.
        const weight = [screen.text(names.weight), screen.utils.number(kilos, 2, 'kg')] as const;
        return { ...line, cells: [...line.cells!, ...(kilos ? [weight] : [])] };
      },
    },
  ],
  // Sold and bonus quantities are added line by line, so 10 sold and 2 free count as 12. The
  // header is copied before its number is blanked, which leaves the caller's row untouched.
  facts: (screen, header, paper) => [
    [
      screen.text(names.quantity),
      unitsIn(
        screen,
        paper[LINES]!,
        (line) => quantityOf(line, 'ItemSoldQty') + quantityOf(line, 'ItemBonus'),
      ),
    ],
    [screen.text(names.delivery), dayOf(header, 'OrderDeliveryDate')],
    [screen.text(names.validFrom), dayOf(header, 'QuotationFromDate')],
    [screen.text(names.validTo), dayOf(header, 'QuotationToDate')],
    // Its own number stands in the title bar.
    ...look.facts!(screen, { ...header, OrderNumber: null }, paper),
  ],
};
