/**
 * How many there are of each unit, the largest first: "4 ct 3 pk · 3 kg 300 g". Cartons of one item and boxes of another are no common number,
 * and what is sold by weight stands apart.
 */
import type { ScreenController } from '../core/screens/ScreenController.ts';
import type { UnitItem } from '../core/utils/units.ts';
import type { PrintRow } from '../printing/printData.ts';

export function unitsIn(
  screen: ScreenController,
  lines: readonly PrintRow[],
  quantityOf: (line: PrintRow) => number,
): string {
  const textOf = (some: readonly PrintRow[]): string =>
    screen.utils.unitSumText(some as readonly (PrintRow & UnitItem)[], quantityOf);
  const inPieces = lines.filter(({ IsCWItem }) => !IsCWItem);
  const byWeight = lines.filter(({ IsCWItem }) => IsCWItem);
  return [textOf(inPieces), textOf(byWeight)].filter(Boolean).join(' · ');
}
