/*
 * Runs price changes on a voucher line through `enterPrices` and checks three things: what the
 * asker is told, in which order, and which prices the line ends up with. The first test walks a
 * table of cases, each on a voucher of its own, under the different modes of
 * `EnableUserDefineItemPrice`. The other two look at rounding: a total that has to come out exact,
 * and the number of decimals that e-invoices accept. In each test a small `settle` stands in for
 * the user and decides whether an objection stops the entry.
 */
import { expect, test } from 'vitest';
import type { Objection } from '../../../ui/asking/agree.ts';
import { startVoucher, type TestItem } from '../testVoucher.ts';
import type { PricedPart } from '../voucherKinds.ts';
import { enterPrices } from './linePrices.ts';

interface Case {
  /**
   * Goes into `EnableUserDefineItemPrice`. Left out it is 1: no approval where the item's price
   * may be changed, and a refusal beyond the limits.
   */
  mode?: number;
  item?: TestItem;
  part?: PricedPart;
  /**
   * What is typed for each unit, the smallest first, so [2, 24] is 2 a piece and 24 a carton.
   */
  typed: (number | null)[];
  /**
   * The objections in the order they come up: the approval code where there is one, otherwise the
   * message. Left out, nothing may be said at all.
   */
  told?: string[];
  /** Of the first two units; those of the price list where nothing was taken. */
  prices?: number[];
}

/**
 * The carton is twelve times the piece: 12 × 1.25 = 15. Cases that are refused expect these prices
 * again, because nothing is entered after a refusal.
 */
const LISTED = [1.25, 15];
const fixed = { AllowChangePrice: 0 } as const;
/**
 * Both limits are for one piece, and a carton is measured by the price of its pieces: 11.99 / 12
 * is about 0.9992 and too low, while 12 and 24 are exactly at the limits and are taken.
 */
const limits = { PListMinSellPrice1: 1, PListMaxSellPrice1: 2 };
/**
 * With these the carton does not follow the piece: 13 stays 13 beside 1.25, where twelve pieces
 * would make 15. A piece of that carton costs about 1.08, which is within the limits.
 */
const ownPrices = { PLModeID: 2, PListSellPrice2: 14 };

/** Pieces at 1.25 and cartons of twelve. The price may be changed unless said otherwise. */
const cases: Record<string, Case> = {
  'as it was': { mode: 2, typed: LISTED },
  'a carton gives the price of its pieces': { typed: [1.333333, 16], prices: [16 / 12, 16] },
  'a piece gives the price of its carton': { typed: [2, 24], prices: [2, 24] },
  'each unit has its own': { item: { prices: ownPrices }, typed: [1.25, 13], prices: [1.25, 13] },
  'a carton below the limit': { typed: [0.999167, 11.99], told: ['PriceLessThanMin'] },
  'at the limits': { typed: [1, 12], prices: [1, 12] },
  'above the limit': { typed: [2.01, 24.12], told: ['PriceOverThanMax'] },
  'with an approval': { item: fixed, typed: [2, 24], told: ['CHNGITMPRICE'], prices: [2, 24] },
  'always with an approval': { mode: 2, typed: [2, 24], told: ['CHNGITMPRICE'], prices: [2, 24] },
  'whatever the limits': { mode: 3, typed: [0.5, 6], prices: [0.5, 6] },
  'beyond the limits with an approval': {
    mode: 4,
    typed: [3, 36],
    told: ['EXDITMPRCMINMAX'],
    prices: [3, 36],
  },
  'beyond the limits with two': {
    mode: 6,
    typed: [3, 36],
    told: ['CHNGITMPRICE', 'EXDITMPRCMINMAX'],
    prices: [3, 36],
  },
  'a return by the limits of sales': { part: 'Return', typed: [0.9, 10.8], told: ['PriceLessThanMin'] },
  blocked: { item: { prices: null }, typed: [1, 12], told: ['ItemIsBlock'], prices: [-1, -1] },
};

// The name of a case is the title of its test. The defaults here are what a case means when it
// leaves something out, so changing one changes many cases at once.
test.each(Object.entries(cases))(
  '%s',
  async (_, { mode = 1, item = {}, part = 'Invoice', typed, told: expected = [], prices = LISTED }) => {
    // Null has to stay null, since it makes the blocked item, whose prices are -1; merged with the
    // limits it would become a price list. The return price equals the selling price, so that a
    // return also begins at `LISTED`. The case's own prices come last and win.
    const own = item.prices === null ? null : { ...limits, PListReturnPrice1: 1.25, ...item.prices };
    const settings = { EnableUserDefineItemPrice: mode };
    // The order of the spread matters: `fixed` has to override `AllowChangePrice`, and the merged
    // price list has to replace the one that `item` brings along.
    const { app, voucher, lines } = await startVoucher([{ AllowChangePrice: 1, ...item, prices: own }], {
      settings,
    });
    const line = lines[0]!;
    const told: string[] = [];
    // `push` gives the new length, which is above 0, so the first half only records. The answer is
    // the second half: an objection that an approval can settle is granted, and a plain refusal
    // stands. That is how mode 6 gets to its second approval.
    const settle = async ({ approval, message }: Objection) =>
      told.push(approval ?? message) > 0 && !!approval;
    await enterPrices({ app, voucher, line, part, value: typed }, { settle });
    // The order counts too: the approval for changing a price comes before the one for going
    // beyond the limits.
    expect(told).toEqual(expected);
    // The comparison is exact. For a carton at 16 the piece has to be 16 / 12 and not the 1.333333
    // that was typed, so this also shows that the price is worked out from the carton.
    expect([line[part].ItemPriceUnit1, line[part].ItemPriceUnit2]).toEqual(prices);
  },
);

// Guards against counting with the rounded price of a piece: 1200 × 0.833333 is 999.9996, while
// 1200 × 10 / 12 is 1000.
test('1,200 pieces at 10 the dozen cost 1,000', async () => {
  const { app, voucher, lines } = await startVoucher([{ AllowChangePrice: 1 }]);
  const line = lines[0]!;
  // Grants nothing, so the new price is only entered if no check objects to it.
  const settle = async () => false;
  await enterPrices({ app, voucher, line, part: 'Invoice', value: [0.833333, 10] }, { settle });
  // The quantity comes after the price, and the amount of the line has to follow from both.
  voucher.enter(line, 'Invoice', { ItemQty: 1200 });
  expect(line.InvoiceItemQtyPriceVal).toBe(1000);
});

// In mode 2 the price of the piece counts as well: 1.125 has three decimals and is refused,
// although 13.5 for the carton would fit. In mode 3 the carton at 10 is taken, although its piece
// comes to 0.8333 and so on.
test.each([
  [2, [1.125, 13.5], false],
  [2, [1.12, 13.44], true],
  [2, [3, 36], true],
  [3, [0.833333, 10], true],
])('e-invoices have two decimals in a price: mode %i, %j', async (ZatcaPriceRoundModeID, value, isTaken) => {
  // The limits of the table above are not passed here; with them, 3 a piece would be refused for
  // being over 2, and the row would say nothing about decimals.
  const { app, voucher, lines } = await startVoucher([{ AllowChangePrice: 1, ItemEInvoicingUnitID: 2 }]);
  const zatcaSetting = {
    ZatcaStartDate: '20200101000000000',
    ZatcaMaxPriceFraction: 2,
    ZatcaPriceRoundModeID,
  };
  // Has to be in place before the prices are entered, because the check for e-invoices runs inside
  // `enterPrices`, as the last of its checks.
  Object.assign(app.tolka, { zatcaSetting });
  const told: string[] = [];
  // The new length is never below 0, so this records the message and refuses whatever is asked.
  const settle = async ({ message }: Objection) => told.push(message) < 0;
  // Here the result itself is checked: false means that an objection stood and the prices were not
  // entered.
  expect(await enterPrices({ app, voucher, line: lines[0]!, part: 'Invoice', value }, { settle })).toBe(
    isTaken,
  );
  // A price that is taken must pass without a word, and a refused one must fail for its decimals
  // alone, not for an approval or a limit that came first.
  expect(told).toEqual(isTaken ? [] : ['ExceedZatcaMaxPriceFraction']);
});
