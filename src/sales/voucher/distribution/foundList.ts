/**
 * How the goods of a shop are listed: with a box to tick for those that are there, beside which a tap opens their count. For whoever knows goods
 * by their looks they are pictures.
 */
import type { ItemListConfig } from '../../../documents/ItemList.ts';
import { ItemTiles } from '../../../documents/ItemTiles.ts';
import type { Line } from '../../model/lines.ts';
import { openLine } from '../openLine.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';
import { isFound, isOnlySeen, tickFound } from './foundGoods.ts';

export const foundTick = (screen: VoucherScreen): ItemListConfig<Line, VoucherScreen>['tick'] => ({
  isOn: isFound,
  tap: (line) => tickFound(screen, line),
  isAlone: !isOnlySeen(screen),
});

export const foundTiles = (screen: VoucherScreen): ItemTiles<Line> =>
  new ItemTiles<Line>(screen, {
    items: () => screen.itemList,
    tile: (line) => ({
      quantity: screen.utils.unitText(line, line.DistributionTotalQty) || (isFound(line) ? '✓' : ''),
    }),
    tap: (line) => openLine(screen, line),
  });
