/*
 * Checks what a layout gets to print for one stored line: quantities by unit, prices, values and
 * whether goods were sold or free. The cases share one base line and each lays a few changes over
 * it, so a new number in the base shifts the results of many. The last test splits lines with free
 * goods before it puts them in the unit of sale.
 */
import { expect, test } from 'vitest';
import { startRules } from '../core/product/testRules.ts';
import { inSellingUnit, printedLine, type StoredLine, withBonusLines } from './lines.ts';

/** Pieces, boxes of 6, cartons of 4 boxes; 2 for a piece, and 15 % tax. */
const stored: StoredLine = {
  ItemID: 1,
  ItemNameLan1: 'Water',
  ItemNameShortLan1: 'Wtr',
  ItemWeight: 500,
  NumberOfUnits: 3,
  ItemUnitID1: 1,
  ItemUnitID2: 2,
  ItemUnitID3: 3,
  ItemPackSize12: 6,
  ItemPackSize23: 4,
  DefaultSalesUnit: 2,
  ItemTaxExciseUnitID: null,
  ItemSoldQty: 31,
  ItemBonus: 6,
  ItemSmartSoldQTY: 31,
  ItemSmartBonus: 6,
  ItemPrice: 2,
  ItemTotalValueWithoutBonus: 61,
  ItemOwnDiscount: 1,
  ItemCashDiscount: 1,
  ItemNetDiscount: 2,
  ItemTaxPercent: 0.15,
  ItemTaxExciseItemVal: 0,
  ItemTaxExciseBonusVal: 4,
  ItemTaxExciseBonusActualVal: 4,
  ItemTaxExciseTotalVal: 4,
  ItemTaxBonusVal: 1.8,
  ItemNetTax: 11.4,
  ItemStampVal: 0,
  ItemNetValue: 75.4,
  OriginalPListSellPrice1: 2,
  OriginalPListSellPrice2: 11,
  OriginalPListSellPrice3: null,
  OriginalPListSellPrice4: null,
};

/**
 * The numbers 1 to 3 are those that the base line names as its units. Only the first language has
 * a name, so the others are printed empty.
 */
const units = ['piece', 'box', 'carton'].map((name, index) => ({
  ItemUnitID: index + 1,
  ItemUnitDescLan1: name,
  ItemUnitPrefix: name[0],
  ItemUnitShort: name[0],
}));

// 31 pieces are a carton of 24, a box of 6 and one piece, and 48, 11 and 2 make the stored 61. The
// carton has no listed price, so it costs 24 times 2. Where 7 pieces are worth 12 and not the
// listed 13, the missing 1 comes off the box, which then costs 10. Where 8 are worth 14.67, that
// is 8 sixths of 11, so the box keeps its price.
test.each([
  [{}, { ItemSoldQtyDesc: '1/1/1', ItemBonusDesc: '1/0', ItemSmartBonusDesc: '0/1/0', SituationID: 0 }],
  // Whole boxes, also where they make cartons.
  [{}, { SoldQtyUnit1: 1, SoldQtyUnit2: 5, ItemSmartWeight: 15.5, ItemSmartUnitLan1: 'carton' }],
  [{ ItemBonus: 0 }, { SituationID: 1, SituationDescLan1: 'Sold', SituationDescLan2: 'مباع' }],
  [{ ItemSoldQty: 0 }, { SituationID: 2, SituationDescLan3: 'Gratuit' }],
  [
    { ItemSoldQty: 0, ItemBonus: 0 },
    { SituationID: undefined, SituationDescLan1: 'Bonus' },
  ],
  [{ NumberOfUnits: 1 }, { SoldQtyUnit1: 31, SoldQtyUnit2: 0, ItemSoldQtyDesc: '31' }],
  [{ ItemNameShortLan1: null, ItemNameShortLan2: 'ماء' }, { ItemShortName: 'ماء' }],
  [{}, { PListSellPrice2: 11, PListSellPrice3: 48, PListSellPrice4: -1, ItemSmartPrice: 48 }],
  [
    { ItemPrice: 3, ItemTotalValueWithoutBonus: 93 },
    { PListSellPrice2: 18, OriginalPListSellPrice2: 11, ItemBonusValue: 18 },
  ],
  [
    { OriginalPListSellPrice1: null, OriginalPListSellPrice2: null, ItemTotalValueWithoutBonus: 62 },
    { OriginalPListSellPrice2: -1, PListSellPrice2: 12 },
  ],
  // What a piece of an order costs on average.
  [{ ItemPrice: 61 / 31 }, { PListSellPrice1: 2, PListSellPrice2: 11, PListSellPrice3: 48 }],
  // Somebody has typed 10 for the box.
  [
    { ItemSoldQty: 7, ItemTotalValueWithoutBonus: 12 },
    { PListSellPrice1: 2, PListSellPrice2: 10 },
  ],
  // Or 12, which is what its pieces cost one by one.
  [
    { NumberOfUnits: 2, ItemSoldQty: 7, ItemTotalValueWithoutBonus: 14 },
    { PListSellPrice1: 2, PListSellPrice2: 12 },
  ],
  // Of two boxes that came back, four pieces are in another state.
  [{ ItemSoldQty: 8, ItemTotalValueWithoutBonus: 14.67 }, { PListSellPrice2: 11 }],
  [{}, { ItemTotalValue: 73, ItemNonCashDiscount: 1, ItemDiscountPer: 0.033, ItemTotalValueMinusDisc: 134 }],
  [
    // Three pieces that weigh 2,150 grams.
    { IsCWItem: 1, CWNumberOfUnits: 1, NumberOfUnits: 1, ItemSoldQty: 2150, ItemSmartSoldQTY: 3 },
    { ItemSmartSoldQTYDesc: '3', ItemSoldQtyDesc: '2150', ItemSmartWeight: 2.15 },
  ],
])('a line with %j says %j', async (line, expected) => {
  const app = await startRules({ bfrdItemUnit: units });
  expect(printedLine(app, { ...stored, ...line })).toMatchObject(expected);
});

test('free goods stand before what is paid for, with their own taxes, and both come to what the line does', async () => {
  const app = await startRules({ bfrdItemUnit: units });
  // Of the tax, 4 × 0.15 + 1.8 = 2.4 belongs to the free goods, and 11.4 − 2.4 = 9 stays with the
  // sold ones. The second line has nothing free and stays whole. The split must come first, since
  // inSellingUnit knows a free line by its sold quantity of 0.
  const lines = withBonusLines(app, [stored, { ...stored, ItemBonus: 0 }]).map(inSellingUnit);
  expect(lines).toMatchObject([
    { SituationID: 2, ItemTotalQty: 6, ItemNetTax: 2.4, ItemNetValue: 2.4, ItemTotalValue: 12 },
    { SituationID: 0, ItemTotalQty: 31, ItemNetTax: 9, ItemNetValue: 73, ItemTotalValue: 61 },
    { SituationID: 1, ItemTotalQty: 31, ItemNetTax: 11.4 },
  ]);
  // The item sells by the box, so each price is that of a box, also on the free line, while the
  // whole numbers count pieces.
  expect(
    lines.map((line) => [line.SalesBonusQtyString, line.SalesBonusQtyInt, line.SalesBonusUnitPrice]),
  ).toEqual([
    ['0/1/0', 6, 11],
    ['1/1/1', 31, 11],
    ['1/1/1', 31, 11],
  ]);
  expect(lines[0]).toMatchObject({ SalesBonusUnitDescLan1: 'box' });
});
