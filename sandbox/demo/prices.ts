/** Small shops pay the list price, supermarkets 6 % less. */
import { bfrdCustomerClassDuration, bfrdPriceClass, bfrdPriceList } from '../../src/data/tables/prices.ts';
import { inLan, rows } from '../data.ts';
import { type CatalogueItem, items } from './catalogue.ts';
import { everyCustomer } from './customers.ts';
import { demo } from './demo.ts';

/**
 * A price row carries this number twice, as ClassID and as PriceClassID.
 */
export const PRICE_CLASS = { shops: 1, supermarkets: 2, opening: 3 } as const;

/**
 * Rounds the binary value, so a decimal half may go down: 1.005 with two decimals gives 1, not
 * 1.01.
 */
const round = (value: number, decimals: number) => Number(value.toFixed(decimals));

/** A larger pack costs a little less than its pieces. Where there is a single kind of pack, its pieces give the price. */
function pricesOf({ price, packs, grams }: CatalogueItem, factor: number): number[] {
  const saving = packs.length > 1 ? 0.98 : 1;
  const prices = [round(price * factor, grams ? 4 : 2)];
  // Every step starts from the rounded price before it, so the saving adds up from pack to pack. A
  // piece at 2 in packs of 6 and then 4 gives 2, 11.76 and 46.1.
  for (const pack of packs) prices.push(round(prices.at(-1)! * pack * saving, 2));
  return prices;
}

function priceList(ClassID: number, factor: number, list = items) {
  return list.map((item, index) => {
    // There are columns for a piece and three packs. Missing packs become null, and a fourth pack
    // would be dropped silently.
    const [piece = 0, second = null, third = null, fourth = null] = pricesOf(item, factor);
    // The salesman may haggle over every fifth item.
    const isFree = index % 5 === 0;
    // Haggling and percentages go by the place in the list, not by the item's id, so a new item in
    // the middle shifts them for all that follow. The remainders never meet: an item has at most
    // one of these four. Items with a fixed price carry -1 instead of bounds.
    return {
      ClassID,
      PriceClassID: ClassID,
      ItemID: item.ItemID,
      PLModeID: item.packs.length > 1 ? 2 : 1,
      PListSellPrice1: piece,
      PListSellPrice2: second,
      PListSellPrice3: third,
      PListSellPrice4: fourth,
      PListReturnPrice1: piece,
      PListReturnPrice2: second,
      PListReturnPrice3: third,
      PListReturnPrice4: fourth,
      PListMinSellPrice1: isFree ? round(piece * 0.9, 4) : -1,
      PListMaxSellPrice1: isFree ? round(piece * 1.1, 4) : -1,
      PListCashDiscountPer: index % 10 === 3 ? 0.02 : 0,
      PListOtherDiscountPer: index % 10 === 7 ? 0.05 : 0,
      PListExtrachargePer: index % 20 === 9 ? 0.03 : 0,
      PListSmallSellingUnit: item.units.at(-1)!,
    };
  });
}

/**
 * The opening list is cut from the start of the catalogue, so its items keep their index, and with
 * it the same discounts as in the other two lists. It applies to the customers at index 5, 17, 29
 * and so on.
 */
export default demo(({ days }) => [
  rows(bfrdPriceClass, [
    { ClassID: PRICE_CLASS.shops, ...inLan('ClassDesc', ['Shops', 'المحلات', 'Commerces']) },
    { ClassID: PRICE_CLASS.supermarkets, ...inLan('ClassDesc', ['Supermarkets', 'الأسواق', 'Supermarchés']) },
    {
      ClassID: PRICE_CLASS.opening,
      ...inLan('ClassDesc', ['Opening offer', 'عرض الافتتاح', "Offre d'ouverture"]),
    },
  ]),
  rows(bfrdPriceList, [
    ...priceList(PRICE_CLASS.shops, 1),
    ...priceList(PRICE_CLASS.supermarkets, 0.94),
    // New shops get the first items of the catalogue for less.
    ...priceList(PRICE_CLASS.opening, 0.85, items.slice(0, 20)),
  ]),
  rows(
    bfrdCustomerClassDuration,
    everyCustomer
      .filter((_, index) => index % 12 === 5)
      .map((CustomerID) => ({
        CustomerID,
        ClassID: PRICE_CLASS.opening,
        SalesFromDate: days.at(-10),
        SalesToDate: days.at(20),
      })),
  ),
]);
