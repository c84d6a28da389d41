/** What customers have ordered, and what they were offered: the goods with their prices, and the days that count. */
import { toDMYString } from '../base/dates.ts';
import { texts } from '../base/translations.ts';
import type { ScreenController } from '../core/screens/ScreenController.ts';
import type { UnitItem } from '../core/utils/units.ts';
import type { PaperLook } from '../documents/saved/paperLook.ts';
import type { PrintRow } from '../printing/printData.ts';
import { goodsLine, goodsLook, quantityOf } from './goodsLook.ts';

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

const dayOf = (header: PrintRow, name: string): string => toDMYString(header[name] as Date | null);

/** How many there are of each unit, with what is free, the largest first: "4 ct 3 pk · 3 kg 300 g". What is sold by weight stands apart. */
function quantityIn({ utils }: ScreenController, lines: readonly PrintRow[]): string {
  const textOf = (some: readonly PrintRow[]): string => {
    const units = new Map<string, { count: number; place: number }>();
    for (const line of some) {
      const quantity = quantityOf(line, 'ItemSoldQty') + quantityOf(line, 'ItemBonus');
      for (const [at, unit] of utils.splitUnits(line as unknown as UnitItem, quantity).entries()) {
        const { count, place } = units.get(unit.short) ?? { count: 0, place: 0 };
        units.set(unit.short, { count: count + unit.count, place: Math.max(place, at) });
      }
    }
    return [...units]
      .filter(([, { count }]) => count > 0)
      .sort(([, one], [, other]) => other.place - one.place)
      .map(([unit, { count }]) => `${count} ${unit}`)
      .join(' ');
  };
  const byWeight = lines.filter(({ IsCWItem }) => IsCWItem);
  return [textOf(lines.filter(({ IsCWItem }) => !IsCWItem)), textOf(byWeight)].filter(Boolean).join(' · ');
}

export const orderLook: PaperLook = {
  ...look,
  parts: [
    {
      list: LINES,
      line(screen, row) {
        const line = goodsLine(screen, row);
        // Goods by weight say it beside their pieces.
        const kilos = row.IsCWItem ? 0 : Number(row.ItemSmartWeight ?? 0);
        const weight = [screen.text(names.weight), screen.utils.number(kilos, 2, 'kg')] as const;
        return { ...line, cells: [...line.cells!, ...(kilos ? [weight] : [])] };
      },
    },
  ],
  facts: (screen, header, paper) => [
    [screen.text(names.quantity), quantityIn(screen, paper[LINES]!)],
    [screen.text(names.delivery), dayOf(header, 'OrderDeliveryDate')],
    [screen.text(names.validFrom), dayOf(header, 'QuotationFromDate')],
    [screen.text(names.validTo), dayOf(header, 'QuotationToDate')],
    // Its own number stands in the title bar.
    ...look.facts!(screen, { ...header, OrderNumber: null }, paper),
  ],
};
