import { expect, test } from 'vitest';
import type { Objection } from '../../../ui/asking/agree.ts';
import type { Header } from '../header.ts';
import type { Line, PartEntries } from '../lines.ts';
import type { Terms } from '../terms.ts';
import { startVoucher, type TestItem } from '../testVoucher.ts';
import type { PricedPart } from '../voucherKinds.ts';
import { type Discount, enterDiscount, enterVoucherDiscount } from './discountRules.ts';
import { enterRate } from './linePrices.ts';
import { quantityForTotal } from './soldQuantity.ts';

/** Notes what stands in the way, and gives every approval. */
function supervisor() {
  const told: string[] = [];
  // `push` returns the new length, so the first half is true each time and the answer hangs on
  // `approval`. An objection with an approval code is noted by that code and granted; one without
  // is noted by its message and refused.
  const settle = async ({ approval, message }: Objection) => told.push(approval ?? message) > 0 && !!approval;
  return { told, settle };
}

/**
 * A case gives either `amount` or `rate`. Without `told` nothing may be asked, and without `taken`
 * the discount has to be refused; `told` together with `taken` means that it was approved.
 */
interface Case {
  mode?: number;
  settings?: Record<string, number>;
  terms?: Partial<Terms>;
  item?: TestItem;
  part?: PricedPart;
  featureCode?: string;
  discount?: Discount;
  before?: Partial<PartEntries>;
  amount?: number;
  rate?: number;
  told?: string[];
  taken?: boolean;
}

/**
 * The cap is compared with "more than": in mode 4 a rate of 0.05 passes and 0.051 does not.
 */
const capped = { prices: { PListOtherDiscountPer: 0.05 } };
/**
 * This frees the cash discount from approval only together with `EnableUserDefineCashDiscount` 1;
 * either of them alone still asks.
 */
const free = { AllowChangeDiscount: 1 } as const;

/** 80 pieces for 100. */
const ofLines: Record<string, Case> = {
  'no more than all': { before: { CashDiscountPer: 0.1 }, rate: 0.9, taken: true },
  'more than all': { before: { CashDiscountPer: 0.1 }, rate: 0.901, told: ['DiscPerOver100'] },
  'an amount': { amount: 7.5, taken: true },
  'more than the goods cost': { amount: 100.001, told: ['DiscPerOver100'] },
  'up to the price list': { mode: 4, item: capped, rate: 0.05, taken: true },
  'beyond the price list': { mode: 4, item: capped, rate: 0.051, told: ['DiscPerOverLimit'] },
  approved: { mode: 2, rate: 0.1, told: ['CHNGITMDISCOUNT'], taken: true },
  fixed: { mode: 5, rate: 0.1, told: ['ChangeClassDiscNotAllowed'] },
  'fixed on invoices only': { mode: 6, part: 'Order', rate: 0.1, told: ['CHNGITMDISCOUNT'], taken: true },
  'more than the customer has left': {
    terms: { DiscountBalance: 9 },
    rate: 0.1,
    told: ['exceedDiscountBalance'],
  },
  'over both ceilings': {
    terms: { MaxClassDiscountVal: 5, MaxClassDiscountPer: 0.08 },
    rate: 0.1,
    told: ['BREAKVALDESCMAX', 'BREAKPERDESCMAX'],
    taken: true,
  },
  'for cash': { discount: 'CashDiscount', rate: 0.1, told: ['CHNGCSHDISCOUNT'], taken: true },
  'for cash, where the item allows it': {
    settings: { EnableUserDefineCashDiscount: 1 },
    discount: 'CashDiscount',
    item: free,
    amount: 5,
    taken: true,
  },
};

test.each(Object.entries(ofLines))('a discount on a line: %s', async (_, one) => {
  const {
    mode = 0,
    item = {},
    part = 'Invoice',
    discount = 'ItemDiscount',
    before,
    terms,
    taken = false,
  } = one;
  // Spread last, so that a case can add settings or override the mode.
  const settings = { EnableUserDefineClassDiscount: mode, ...one.settings };
  const { app, voucher, lines } = await startVoucher([item], { settings, terms, featureCode: part[0] });
  const line = lines[0]!;
  voucher.enter(line, part, { ItemQty: 80, ...before });
  const { told, settle } = supervisor();
  const isAmount = one.amount !== undefined;
  const value = one.amount ?? one.rate!;
  const entry = { app, voucher, line, part, discount, isAmount, value };
  // The entry is awaited before `told` is compared, and both names hold the same array, so what
  // was noted meanwhile is seen.
  expect([await enterDiscount(entry, { settle }), told]).toEqual([taken, one.told ?? []]);
  // The goods cost 100, so a rate of 0.1 has to give 10, while an amount of 7.5, kept as the rate
  // 0.075, has to come back as 7.5. A refused entry leaves 0.
  const wanted = isAmount ? value : 100 * value;
  expect(line[part][`${discount}Val`]).toBe(taken ? wanted : 0);
});

/**
 * Without `shares` both lines have to end with no discount, which is how a refusal shows here: the
 * result of the entry itself is not compared.
 */
interface WholeCase {
  mode?: number;
  part?: 'Invoice' | 'Order';
  terms?: Partial<Terms>;
  amount?: number;
  rate?: number;
  told?: string[];
  /** Of the two lines. */
  shares?: number[];
}

/** Goods for 60 and 40, of which the second has a cash discount of 5 %. */
const ofVouchers: Record<string, WholeCase> = {
  'a rate': { rate: 0.1, shares: [6, 4] },
  'an amount': { amount: 10, shares: [6, 4] },
  'more than the goods cost': { amount: 101, told: ['DiscPerOver100'] },
  'more than a line can bear': { rate: 0.96, told: ['DiscPerOver100'] },
  'an approval each time': { mode: 2, amount: 10, told: ['CHNGINVDISCOUNT'], shares: [6, 4] },
  'no rate where discounts are fixed': { mode: 6, rate: 0.1, told: ['ChangeClassDiscNotAllowed'] },
  'but an amount': { mode: 5, amount: 10, shares: [6, 4] },
  'beyond the price list of a line': { mode: 4, amount: 10, told: ['DiscPerOverLimit'] },
  'at the ceiling': {
    terms: { MaxClassDiscountVal: 10, MaxClassDiscountPer: 0.1 },
    amount: 10,
    shares: [6, 4],
  },
  'over the ceiling': {
    terms: { MaxClassDiscountPer: 0.1 },
    amount: 15,
    told: ['BREAKPERDESCMAX'],
    shares: [9, 6],
  },
  'on an order, with its tax': { part: 'Order', amount: 11.5, shares: [6, 4] },
};

/**
 * The cash discount limits the whole: 0.96 and 0.05 make 1.01 on the second line, so the rate is
 * refused although the first could bear it.
 */
const goods = [
  { prices: { PListSellPrice1: 60 } },
  { prices: { PListSellPrice1: 40, PListCashDiscountPer: 0.05 } },
];

test.each(Object.entries(ofVouchers))('a discount on the whole: %s', async (_, one) => {
  const { mode = 0, part = 'Invoice', terms, amount, rate, told: expected = [], shares = [0, 0] } = one;
  const settings = { EnableUserDefineClassDiscount: mode };
  const { app, voucher, lines } = await startVoucher(goods, { settings, terms, featureCode: part[0] });
  for (const line of lines) voucher.enter(line, part, { ItemQty: 1 });
  const { told, settle } = supervisor();
  const entry = { app, voucher, part, isAmount: amount !== undefined, value: amount ?? rate! };
  await enterVoucherDiscount(entry, { settle });
  expect(told).toEqual(expected);
  // On an invoice the whole discount replaces the lines' own and shows in their field; on an order
  // it is kept beside them. There 11.5 is taken of 115 with tax, a rate of 0.1, which leaves 6 and
  // 4 on the lines.
  const field = part === 'Order' ? 'HeaderDiscountVal' : 'ItemDiscountVal';
  expect(lines.map((line) => line[part][field])).toEqual(shares);
});

test('a discount on a line ends that on the invoice: the others keep what they have of it', async () => {
  const { app, voucher, lines } = await startVoucher(goods);
  for (const line of lines) voucher.enter(line, 'Invoice', { ItemQty: 1 });
  voucher.change({ InvoiceDiscountVal: 10 });
  const [first, second] = lines;
  const entry = { app, voucher, part: 'Invoice', discount: 'ItemDiscount', isAmount: false } as const;
  await enterDiscount({ ...entry, line: first!, value: 0.2 }, supervisor());
  const { InvoiceDiscountVal }: Header = voucher.header;
  // The invoice's 10 were 6 and 4. The first line now has 20 % of 60, and the second keeps its 4
  // because its rate is read before the header is cleared and entered again afterwards.
  expect([first!.InvoiceItemDiscountVal, second!.InvoiceItemDiscountVal, InvoiceDiscountVal]).toEqual([
    12, 4, 0,
  ]);
});

test('no line keeps more of a discount on the whole than its price list allows', async () => {
  const settings = { EnableUserDefineClassDiscount: 4 };
  const { app, voucher, lines } = await startVoucher([capped, capped], { settings });
  const { told, settle } = supervisor();
  const whole = { app, voucher, part: 'Invoice', isAmount: false } as const;
  // Accepted although far above the cap of 0.05, since no line has goods yet that would have to
  // bear it.
  await enterVoucherDiscount({ ...whole, value: 0.5 }, { settle });
  voucher.enter(lines[0]!, 'Invoice', { ItemQty: 10 });
  // The second line's 0.05 is within its own cap. The refusal comes from the first line, which now
  // has goods and would keep 0.5, and so the discount on the whole stays.
  await enterDiscount({ ...whole, discount: 'ItemDiscount', line: lines[1]!, value: 0.05 }, { settle });
  expect([told, voucher.header.InvoiceDiscountPer]).toEqual([['DiscPerOverLimit'], 0.5]);
});

test('a tax is approved as it is, an extra charge once for its item and not on the way back', async () => {
  const { app, voucher, lines } = await startVoucher([{ prices: { PListExtrachargePer: 0.02 } }]);
  const asked: unknown[] = [];
  // Grants whatever is asked, and notes what each approval would cover.
  const settle = async ({ approval, covers }: Objection) => asked.push([approval, covers]) > 0;
  const enter = (rate: 'ItemTaxPer' | 'ExtrachargePer', value: number) =>
    enterRate({ app, voucher, line: lines[0]!, part: 'Invoice', rate, value }, { settle });
  await enter('ItemTaxPer', 0.15);
  await enter('ItemTaxPer', 0.05);
  await enter('ExtrachargePer', 0.1);
  await enter('ExtrachargePer', 0.02);
  // Four entries, two questions: 0.15 for the tax and the price list's 0.02 for the charge pass
  // unasked. The tax is covered by how far it falls, 0.15 - 0.05 = 0.1.
  expect(asked).toEqual([
    ['CHNITMTAX', expect.objectContaining({ 'InvoiceItemTaxPer below': 0.1 })],
    ['CHNITMCHARGE', 'item'],
  ]);
  expect(lines[0]).toMatchObject({ InvoiceItemTaxPer: 0.05, InvoiceExtrachargePer: 0.02 });
});

test('a customer gets as much as his money buys, with excise and in packs that cost less', async () => {
  const { voucher, lines } = await startVoucher([
    { prices: { PListSellPrice1: 10 } },
    { prices: { PListSellPrice1: 10 }, ItemTaxExcisePer: 0.5 },
    { prices: { PListSellPrice1: 10, PListSellPrice2: 96, PLModeID: 2 } },
  ]);
  const [plain, sweet, packed] = lines as [Line, Line, Line];
  // With 15 % tax a piece at 10 costs 11.5, so 115 buys 10. Excise of half the price comes before
  // the tax: 15 * 1.15 = 17.25, and 172.5 buys 10 again.
  expect(quantityForTotal(voucher, plain, 115)).toBe(10);
  expect(quantityForTotal(voucher, sweet, 172.5)).toBe(10);
  // 1104 is 960 before tax, ten packs at 96; the answer is in pieces, 120. At 10 a piece it would
  // be only 96.
  expect(quantityForTotal(voucher, packed, 1104)).toBe(120);
  // With the whole price given away no quantity comes to the sum, so there is no answer rather
  // than an endless one.
  voucher.enter(plain, 'Invoice', { ItemDiscountPer: 1 });
  expect(quantityForTotal(voucher, plain, 115)).toBeUndefined();
});
