/**
 * Random vouchers, worked out a second time in fractions, where nothing is lost. The app calculates with binary numbers, which
 * cannot hold a price like 0.1: this is where a wrong cent would show.
 */
import { describe, expect, test } from 'vitest';
import { Random } from '../../../tests/faults/random.ts';
import type { App } from '../../app.ts';
import { settings, startRules } from '../../core/product/testRules.ts';
import type { Header } from './header.ts';
import type { Line } from './lines.ts';
import { type TestItem, testVoucher } from './testVoucher.ts';
import type { Voucher } from './Voucher.ts';
import type { PricedPart } from './voucherKinds.ts';

// To search for longer: ROUNDS=100000 npx vitest run exact. To repeat a failure: SEED=… with its number.
const { ROUNDS = '400', SEED = '1' } = process.env;

// Fractions ------------------------------------------------------------------------------------------------------------

class Fraction {
  /**
   * The sign of a fraction stands here alone, since the constructor keeps `under` above zero for
   * any divisor but 0. `rounded` and the comparison in `#discount` look at nothing else to tell
   * what is negative.
   */
  readonly over: bigint;
  readonly under: bigint;

  /**
   * Fractions are not reduced. Their numbers grow with each step, which bigint can hold. A divisor
   * of 0 is not refused here: it throws only when `rounded` or `toNumber` divides by it.
   */
  constructor(over: bigint, under = 1n) {
    [this.over, this.under] = under < 0n ? [-over, -under] : [over, under];
  }

  /** The decimal number that people read. */
  static of(value: number): Fraction {
    // `toString` gives the shortest decimal that reads back as the same binary number, so 0.1
    // becomes exactly 1/10. Very small and very large numbers come with an exponent: 1.5e-7 has
    // the digits 1.5 and the exponent -7.
    const [digits = '', exponent = '0'] = value.toString().split('e');
    const [whole = '', decimals = ''] = digits.split('.');
    // Decimal places after the exponent is counted in: 1.5e-7 has 1 + 7 = 8, which gives 15 /
    // 10^8. For 1e21 it is -21, so the power of ten goes on top instead.
    const places = decimals.length - Number(exponent);
    const all = BigInt(whole + decimals);
    return places < 0 ? new Fraction(all * 10n ** BigInt(-places)) : new Fraction(all, 10n ** BigInt(places));
  }

  plus({ over, under }: Fraction): Fraction {
    return new Fraction(this.over * under + over * this.under, this.under * under);
  }
  minus({ over, under }: Fraction): Fraction {
    return this.plus(new Fraction(-over, under));
  }
  times({ over, under }: Fraction): Fraction {
    return new Fraction(this.over * over, this.under * under);
  }
  by({ over, under }: Fraction): Fraction {
    return this.times(new Fraction(under, over));
  }
  /** Half up, and half down below zero. */
  rounded(decimals: number): Fraction {
    const factor = 10n ** BigInt(decimals);
    const size = this.over < 0n ? -this.over : this.over;
    // This adds one half and cuts off the rest, all in whole numbers. 1.005 to 2 decimals is (2 ·
    // 1005 · 100 + 1000) / 2000 = 101, so 1.01. The sign is taken off before and put back after,
    // because bigint division cuts towards zero.
    const rounded = (2n * size * factor + this.under) / (2n * this.under);
    return new Fraction(this.over < 0n ? -rounded : rounded, factor);
  }
  /** Of an amount of money. */
  toNumber(): number {
    // Cuts to thousandths, which is enough for the 2 and 3 decimals tested here. Reading the text
    // "12340e-3" gives the same binary number as writing 12.34, so results can be compared without
    // a tolerance.
    return Number(`${(this.over * 1000n) / this.under}e-3`);
  }
}

/**
 * It can be used without its class because `of` does not touch `this`.
 */
const f = Fraction.of;
const NOTHING = f(0);
const sum = (values: readonly Fraction[]): Fraction =>
  values.reduce((total, one) => total.plus(one), NOTHING);

// A voucher of any kind ------------------------------------------------------------------------------------------------

const parts: Record<string, readonly [PricedPart, ...PricedPart[]]> = {
  I: ['Invoice'],
  R: ['Return'],
  O: ['Order'],
  IR: ['Invoice', 'Return'],
};
/**
 * Zero stands here twice so that vouchers without a given discount or charge come up more often.
 */
const rates = [0, 0, 0.05, 0.1, 0.125, 0.033, 0.2];

function randomItem(random: Random): TestItem {
  const NumberOfUnits = 1 + random.below(4);
  const mils = 1 + random.below(40_000);
  // Whole thousandths are multiplied first and divided once, so the price is the binary number
  // nearest to its decimal. Multiplying 1.234 by 8 instead could leave a tail of digits, which
  // `Fraction.of` would take for part of the price.
  const price = (packs: number): number => (mils * packs) / 1000;
  // Prices of larger units do not follow the pack sizes: with 10 in a box, a box costs as much as
  // 8 single ones. A quantity split into the wrong packs therefore shows in its value.
  return {
    NumberOfUnits,
    ItemUnitID1: 1,
    ItemUnitID2: 2,
    ItemUnitID3: 3,
    ItemUnitID4: 4,
    ItemPackSize12: 2 + random.below(11),
    ItemPackSize23: 2 + random.below(5),
    ItemPackSize34: 3,
    ItemTax1: random.pick([0, 0.05, 0.15, 0.155]),
    ItemTaxExciseUnitID: 1 + random.below(2),
    ItemTaxExciseVal: random.pick([0, 0, 0.25, 1.1]),
    ItemTaxExcisePer: random.pick([0, 0, 0.5]),
    prices: {
      PLModeID: 1 + random.below(2),
      PListSellPrice1: price(1),
      PListSellPrice2: price(8),
      PListSellPrice3: price(20),
      PListReturnPrice1: price(1),
      PListReturnPrice2: price(8),
      PListReturnPrice3: price(20),
      PListSellPrice4: price(50),
      PListReturnPrice4: price(50),
      PListCashDiscountPer: random.pick(rates),
      PListOtherDiscountPer: random.pick(rates),
      PListExtrachargePer: random.pick(rates),
      PListSmallSellingUnit: 1 + random.below(NumberOfUnits),
    },
  };
}

/**
 * A seed stands for one voucher only as long as the draws keep their number and order. One more
 * draw anywhere, also in `randomItem`, gives other vouchers for the same seeds.
 */
function randomVoucher(app: App, random: Random): Voucher {
  const featureCode = random.pick(Object.keys(parts));
  const items = Array.from({ length: 1 + random.below(12) }, () => randomItem(random));
  const { voucher, lines } = testVoucher(app, items, {
    featureCode,
    terms: {
      stampTaxValue: random.pick([0, 0, 1, 2.5]),
      isTaxExciseApplicable: random.isOnceIn(2),
      isTaxExciseBonusPaidByCustomer: random.isOnceIn(2),
      isTaxBonusApplicable: random.isOnceIn(3),
      isTaxFreeInvoiceApplicable: random.isOnceIn(2),
      isTaxFreeInvoicePaidByCustomer: random.isOnceIn(2),
      isEInvoicing: random.pick([() => true, () => false]),
    },
  });
  for (const line of lines) {
    for (const part of parts[featureCode]!) {
      const BonusQty = random.isOnceIn(3) ? random.below(6) : 0;
      // The differing upper bounds bring both quantities below the smallest selling unit, which
      // bear the extra charge, and ones that fill several cartons.
      voucher.enter(line, part, { ItemQty: random.below(random.pick([5, 50, 2000])), BonusQty });
      // As screens do: what was computed then must not stand in the way.
      if (random.isOnceIn(2)) void voucher.totals;
    }
  }
  const header: Partial<Header> = {};
  if (random.isOnceIn(5)) header.invoiceType = 'freeInvoice';
  if (random.isOnceIn(5)) header.allowDelayedChecks = true;
  // Only the first part can get a discount on the whole: for `IR` that is the invoice. Returns
  // have no such fields in the header.
  const [part] = parts[featureCode]!;
  if (part !== 'Return' && random.isOnceIn(2)) {
    // The goods must be entered by now, since the amount is drawn as a part of their value.
    const { [`${part}ItemQtyPriceVal` as const]: value } = voucher.totals;
    if (random.isOnceIn(2)) header[`${part}DiscountPer`] = random.pick(rates);
    else header[`${part}DiscountVal`] = app.utils.toMoney(value * random.next() * 0.5);
  }
  voucher.change(header);
  return voucher;
}

// Worked out again -----------------------------------------------------------------------------------------------------

class Reckoning {
  readonly decimals: number;
  readonly voucher: Voucher;
  readonly isFree: boolean;

  constructor(voucher: Voucher, decimals: number) {
    this.voucher = voucher;
    this.decimals = decimals;
    // Read once, so a reckoning must be made after the last change of the header.
    this.isFree = voucher.header.invoiceType === 'freeInvoice';
  }

  /**
   * Where this is called is part of what is tested: an amount rounded earlier, later or once more
   * can differ by a cent.
   */
  #money = (value: Fraction): Fraction => value.rounded(this.decimals);

  #priceOf(line: Line, part: PricedPart, quantity: number): Fraction {
    const prices = ([1, 2, 3, 4] as const).map((unit) => f(line[part][`ItemPriceUnit${unit}`]));
    // In this mode the packs do not matter: 57 pieces at 1 are worth 57, even where a carton would
    // be cheaper.
    if (line.selling!.PLModeID === 1) return this.#money(prices[0]!.times(f(quantity)));
    const packs = packsOf(line);
    let rest = quantity;
    let value = NOTHING;
    // From the largest unit the item has down to single ones. With packs of 1, 10 and 40 at prices
    // 1, 8 and 20, 57 pieces are one carton, one box and 7 singles: 20 + 8 + 7 = 35. Only the sum
    // is rounded.
    for (let unit = line.NumberOfUnits - 1; unit >= 0; unit--) {
      const count = Math.floor(rest / packs[unit]!);
      value = value.plus(prices[unit]!.times(f(count)));
      rest -= count * packs[unit]!;
    }
    return this.#money(value);
  }

  #excise(line: Line, quantity: number, value: Fraction): Fraction {
    if (!this.voucher.terms.isTaxExciseApplicable) return NOTHING;
    // An excise unit that the item does not have counts as single pieces.
    const pack =
      line.ItemTaxExciseUnitID! <= line.NumberOfUnits ? packsOf(line)[line.ItemTaxExciseUnitID! - 1]! : 1;
    // Broken packs count in part here, unlike in the price. For 57 pieces in boxes of 10 at 0.25 a
    // box it is 1.425.
    const ofUnits = f(quantity).times(f(line.ItemTaxExciseVal)).by(f(pack));
    return this.#money(ofUnits.plus(value.times(f(line.ItemTaxExcisePer))));
  }

  /** What the line is worth, with what it bears of the discount and the stamp tax on the whole. */
  line(line: Line, part: PricedPart): Record<string, Fraction> {
    const { terms, header } = this.voucher;
    // Quantities and rates are taken from the voucher itself, so only the amounts that follow from
    // them are tested. The stamp tax is taken over as well; `checkShares` looks at its sum.
    const { ItemQty, BonusQty, ItemTaxPer, CashDiscountPer, ExtrachargePer, ...values } = line[part];
    const isFree = this.isFree && part === 'Invoice';
    const tax = f(ItemTaxPer);
    const ItemQtyPriceVal = this.#priceOf(line, part, ItemQty);
    const bonus = this.#priceOf(line, part, BonusQty);

    const hasCashDiscount = !isFree && !(part === 'Invoice' && header.allowDelayedChecks);
    const cash = hasCashDiscount ? this.#money(ItemQtyPriceVal.times(f(CashDiscountPer))) : NOTHING;
    const smallest = packsOf(line)[line.selling!.PListSmallSellingUnit - 1]!;
    // The extra charge is for buying less than the smallest selling unit: 7 pieces bear it where
    // that unit is a box of 10, and 10 do not.
    const charged = part === 'Return' || isFree || ItemQty >= smallest ? NOTHING : ItemQtyPriceVal;
    const ExtrachargeVal = this.#money(f(ExtrachargePer).times(charged));
    const excise = this.#excise(line, ItemQty, ItemQtyPriceVal).plus(
      terms.isTaxExciseBonusPaidByCustomer ? this.#excise(line, BonusQty, bonus) : NOTHING,
    );
    const ItemDiscountVal = this.#discount(line, part, ItemQtyPriceVal, cash);
    const HeaderDiscountVal = this.#headerDiscount(
      line,
      part,
      ItemQtyPriceVal.minus(ItemDiscountVal).plus(excise),
    );
    const discounts = sum([cash, ItemDiscountVal, HeaderDiscountVal]);
    // On a free invoice the discount equals the value and there is no charge, so just the excise
    // is left here. The tax on the goods themselves then comes in through `taxedFree`.
    const net = ItemQtyPriceVal.plus(ExtrachargeVal).minus(discounts).plus(excise);
    const taxedFree = sum([
      terms.isTaxBonusApplicable ? bonus : NOTHING,
      isFree && terms.isTaxFreeInvoiceApplicable ? ItemQtyPriceVal : NOTHING,
    ]);
    const ItemTaxBonusVal = this.#money(taxedFree.times(tax));
    // The tax on free goods is contained in this one. For a net of 31.50 at 0.15 without free
    // goods it is 4.725, rounded to 4.73 with 2 decimals.
    const ItemTaxVal = this.#money(net.times(tax).plus(ItemTaxBonusVal));
    const paid = isFree && !terms.isTaxFreeInvoicePaidByCustomer ? NOTHING : net.plus(ItemTaxVal);
    const ItemTotalVal = paid.plus(f(values.ItemStampVal));
    return {
      ItemQtyPriceVal,
      ExtrachargeVal,
      ItemTaxExciseTotalVal: excise,
      ItemTotalDiscountVal: discounts,
      ItemTaxBonusVal,
      ItemTaxVal,
      ItemTotalVal,
    };
  }

  /** One on the whole invoice takes the place of the line's own. How an amount is shared out is checked below. */
  #discount(line: Line, part: PricedPart, value: Fraction, cash: Fraction): Fraction {
    const { header } = this.voucher;
    if (part === 'Invoice' && this.isFree) return value;
    // The voucher's own share is taken over here; `checkShares` makes sure that the shares add up.
    // An amount of 0 counts as none given and goes on to the rates.
    if (part === 'Invoice' && header.InvoiceDiscountVal) return f(line.InvoiceItemDiscountVal);
    const rate = (part === 'Invoice' && header.InvoiceDiscountPer) || line.selling!.PListOtherDiscountPer;
    const discount = this.#money(value.times(f(rate)));
    // Both discounts together may not exceed the value: of 10 with a cash discount of 6, another
    // of 5 is cut to 4.
    const most = value.minus(cash);
    return discount.minus(most).over > 0n ? most : discount;
  }

  /** On orders it is taken of what the customer would pay, and its tax is taken off with it. */
  #headerDiscount(line: Line, part: PricedPart, net: Fraction): Fraction {
    const { OrderDiscountPer, OrderDiscountVal } = this.voucher.header;
    if (part !== 'Order') return NOTHING;
    if (OrderDiscountVal) return f(line.OrderHeaderDiscountVal);
    const tax = f(line.OrderItemTaxPer);
    // For a net of 100, a tax of 0.15 and a rate of 0.1, the customer would pay 115 and gets 11.50
    // off. Divided by 1.15 that is 10 before tax, and the tax falls by the other 1.50.
    const share = this.#money(net.plus(this.#money(net.times(tax))).times(f(OrderDiscountPer)));
    return this.#money(share.by(tax.plus(f(1))));
  }

  /** Tax and total. The tax authority adds up the lines of each rate before it taxes them. */
  totals(lines: Line[], part: PricedPart, values: Record<string, Fraction>[]): [Fraction, Fraction] {
    const total = (name: string, of = values) => sum(of.map((line) => line[name]!));
    if (part === 'Order' || !this.voucher.terms.isEInvoicing()) {
      return [total('ItemTaxVal'), total('ItemTotalVal')];
    }
    const taxesOf = (isIt: (line: Record<string, Fraction>) => boolean) =>
      [...new Set(lines.map((line) => line[part].ItemTaxPer))].map((rate) => {
        // `values` and `lines` must have the same order, as the index links each result to its
        // line.
        const ofRate = values.filter((line, index) => lines[index]![part].ItemTaxPer === rate && isIt(line));
        const net = sum(
          ['ItemQtyPriceVal', 'ExtrachargeVal', 'ItemTaxExciseTotalVal'].map((name) => total(name, ofRate)),
        );
        const taxed = net.minus(total('ItemTotalDiscountVal', ofRate));
        // Three lines of 0.10 at 0.15 bear 0.02 each, 0.06 in all, but taxed together 0.045, so
        // 0.05.
        return this.#money(taxed.times(f(rate)).plus(total('ItemTaxBonusVal', ofRate)));
      });
    if (part === 'Return') {
      const isPaidBack = (line: Record<string, Fraction>) => line.ItemTotalVal!.toNumber() > 0;
      // What taxing by rate changes, counted only over lines with money to pay back. It goes into
      // the tax and the total alike, so that they still fit together; the other lines keep their
      // own tax.
      const rounding = sum(taxesOf(isPaidBack)).minus(total('ItemTaxVal', values.filter(isPaidBack)));
      return [total('ItemTaxVal').plus(rounding), total('ItemTotalVal').plus(rounding)];
    }
    const taxes = taxesOf(() => true);
    const isPaid = !this.isFree || this.voucher.terms.isTaxFreeInvoicePaidByCustomer;
    // The tax of the lines is replaced by that of the rates. Where the customer does not pay it,
    // the totals of the lines never held it, so nothing may be taken off.
    const untaxed = total('ItemTotalVal').minus(isPaid ? total('ItemTaxVal') : NOTHING);
    return [sum(taxes), isPaid ? untaxed.plus(sum(taxes)) : untaxed];
  }
}

/**
 * Single pieces in each unit: sizes of 10, 4 and 3 give 1, 10, 40 and 120. There are four entries
 * even for items with fewer units, so callers must mind `NumberOfUnits`.
 */
const packsOf = ({ ItemPackSize12, ItemPackSize23, ItemPackSize34 }: Line): number[] => {
  const box = ItemPackSize12!;
  const carton = box * ItemPackSize23!;
  return [1, box, carton, carton * ItemPackSize34!];
};

describe.each([2, 3])('with %i decimals', (decimals) => {
  test('every voucher is worth what it is worth on paper', async () => {
    const app = await startRules({ bfrdSetting: settings({ MoneyRound: decimals }) });
    // The settings come as text, and without `Number` the sum would join "1" and "400". A failure
    // names its own seed, which can then be run alone with ROUNDS=1.
    for (let seed = Number(SEED); seed < Number(SEED) + Number(ROUNDS); seed++) {
      const voucher = randomVoucher(app, new Random(seed));
      check(voucher, decimals, `seed ${seed}`);
    }
  }, 3_600_000);
});

function check(voucher: Voucher, decimals: number, seed: string): void {
  const reckoning = new Reckoning(voucher, decimals);
  for (const part of voucher.kind.parts as PricedPart[]) {
    // With `IR` a line may have goods in just one of the parts.
    const lines = voucher.filled.filter((line) => line[part].TotalQty > 0);
    const expected = lines.map((line) => reckoning.line(line, part));
    for (const [index, line] of lines.entries()) {
      // Whatever `Reckoning.line` returns is compared, so an amount added there is tested without
      // a change here.
      const names = Object.keys(expected[index]!) as (keyof Line['Invoice'])[];
      const found = Object.fromEntries(names.map((name) => [name, line[part][name]]));
      const wanted = Object.fromEntries(names.map((name) => [name, expected[index]![name]!.toNumber()]));
      expect(found, `${seed}, ${part} of item ${line.ItemID}`).toEqual(wanted);
    }
    const { [`${part}ItemTaxVal` as const]: tax, [`${part}ItemTotalVal` as const]: total } = voucher.totals;
    const wanted = reckoning.totals(lines, part, expected);
    expect([tax, total], `${seed}, tax and total`).toEqual(wanted.map((value) => value.toNumber()));
    checkShares(voucher, lines, part, `${seed}, ${part}`);
  }
}

/** What is shared out arrives, and takes no more of a line than it is worth. */
function checkShares(
  { header, terms, totals }: Voucher,
  lines: Line[],
  part: PricedPart,
  seed: string,
): void {
  // Stamp tax is due once on an invoice, and only if some line has a value.
  const isSold = part === 'Invoice' && lines.some((line) => line.InvoiceItemQtyPriceVal > 0);
  expect(totals[`${part}ItemStampTaxVal`], `${seed}: stamp tax`).toBe(isSold ? terms.stampTaxValue : 0);
  const isFree = header.invoiceType === 'freeInvoice';
  if (part === 'Invoice' && header.InvoiceDiscountVal && !isFree) {
    expect(totals.InvoiceItemDiscountVal, `${seed}: discount`).toBe(header.InvoiceDiscountVal);
  }
  for (const { [part]: line } of lines) {
    // None may be negative: the discount, what it leaves of the value, and the stamp tax.
    const shares = [line.ItemDiscountVal, line.ItemQtyPriceVal - line.ItemDiscountVal, line.ItemStampVal];
    expect(Math.min(...shares), `${seed}: shares`).toBeGreaterThanOrEqual(0);
  }
}
