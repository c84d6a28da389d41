import { expect, test } from 'vitest';
import { Random } from '../../../../tests/faults/random.ts';
import { round } from '../../../core/utils/numbers.ts';
import type { EarlierLine } from '../../../data/tables/earlierInvoices.ts';
import { startVoucher, testVoucher } from '../testVoucher.ts';
import { returnableQty, soldLines } from './earlierInvoice.ts';
import { type ReturnedGoods, withoutReturned } from './returnedBefore.ts';

const money = (value: number) => round(value, 2);

const sold = (line: Partial<EarlierLine>) =>
  ({
    ...{ ItemID: 1, IsNetPrice: 1, InvoiceItemQty: 0, InvoiceItemCWQty: 0, InvoiceItemPrice: 1 },
    ...{ InvoiceItemBonusCustomQty: 0, InvoiceItemBonusProQty: 0, InvoiceItemBonusTotalQty: 0 },
    ...{ InvoiceItemQtyPriceVal: 0, InvoiceItemDiscountVal: 0, InvoiceItemLoyaltyDiscountVal: 0 },
    ...{ InvoiceItemPromotionDiscountVal: 0, InvoiceDiscountVal: 0, InvoiceCashDiscountVal: 0 },
    ...{ InvoiceItemTotalDiscountVal: 0, InvoiceItemTaxPer: 0, InvoiceItemTaxVal: 0, InvoiceItemTotalVal: 0 },
    ...line,
  }) as EarlierLine;

/** What the invoice says of its only item. */
const soldLine = (InvoiceDetail: EarlierLine[]) =>
  soldLines({ InvoiceHeader: { InvoiceType: 4, IsNetPrice: 1 }, InvoiceDetail }).get(1)!;

const back = (goods: Partial<ReturnedGoods>) =>
  ({
    ...{
      ItemID: 1,
      ReturnItemQty: 0,
      ReturnItemBonusCustomQty: 0,
      ReturnItemBonusProQty: 0,
      ReturnItemCWQty: 0,
    },
    ...goods,
  }) as ReturnedGoods;

const spread = { IsNetPrice: 0, InvoiceItemQty: 10, InvoiceItemBonusCustomQty: 1, InvoiceItemBonusProQty: 1 };

test.each<[string, Partial<EarlierLine>[], Partial<ReturnedGoods>, object[]]>([
  [
    'an item on two lines',
    [{ InvoiceItemQty: 4 }, { InvoiceItemQty: 6 }],
    { ReturnItemQty: 5 },
    [{ InvoiceItemQty: 0 }, { InvoiceItemQty: 5 }],
  ],
  [
    'free goods beside paid ones',
    [{ InvoiceItemQty: 10, InvoiceItemBonusCustomQty: 2, InvoiceItemBonusTotalQty: 2 }],
    { ReturnItemQty: 3, ReturnItemBonusCustomQty: 1 },
    [{ InvoiceItemQty: 7, InvoiceItemBonusCustomQty: 1, InvoiceItemBonusTotalQty: 1 }],
  ],
  [
    'free goods that come back as paid ones, since the price was spread over them',
    [{ ...spread, InvoiceItemBonusTotalQty: 2, InvoiceItemTotalVal: 24 }],
    { ReturnItemQty: 11 },
    [{ InvoiceItemQty: 0, InvoiceItemBonusTotalQty: 1, InvoiceItemTotalVal: 2 }],
  ],
  ['another item', [{ InvoiceItemQty: 4 }], { ItemID: 2, ReturnItemQty: 4 }, [{ InvoiceItemQty: 4 }]],
])('less what has come back: %s', (_, lines, goods, left) => {
  expect(withoutReturned(lines.map(sold), [back(goods)], money)).toMatchObject(left);
});

test('in however many parts goods come back, they are worth what was paid, to the cent', () => {
  for (let seed = 1; seed <= 300; seed++) {
    const random = new Random(seed);
    const value = random.below(10_000) / 100;
    let lines = [sold({ InvoiceItemQty: 1 + random.below(30), InvoiceItemQtyPriceVal: value })];
    let total = 0;
    for (;;) {
      const line = soldLine(lines);
      if (returnableQty(line) === 0) break;
      const ReturnItemQty = 1 + random.below(returnableQty(line));
      total += money(line.InvoiceItemPrice * ReturnItemQty);
      lines = withoutReturned(lines, [back({ ReturnItemQty })], money);
    }
    expect(total, `seed ${seed}`).toBeCloseTo(value, 6);
  }
});

test('in however many parts goods come back, their taxes are those that were paid, to the cent', async () => {
  const { app } = await startVoucher([], { settings: { MoneyRound: 2 } });
  for (let seed = 1; seed <= 300; seed++) {
    const random = new Random(seed);
    const InvoiceItemQty = 1 + random.below(30);
    const InvoiceItemPrice = random.below(300) / 100;
    const InvoiceItemQtyPriceVal = money(InvoiceItemPrice * InvoiceItemQty);
    const InvoiceItemTaxVal = money(InvoiceItemQtyPriceVal * 0.15);
    const paid = InvoiceItemQtyPriceVal + InvoiceItemTaxVal;
    const values = { InvoiceItemQtyPriceVal, InvoiceItemTaxVal, InvoiceItemTotalVal: money(paid) };
    let left = [sold({ InvoiceItemQty, InvoiceItemPrice, InvoiceItemTaxPer: 0.15, ...values })];
    let total = 0;
    for (;;) {
      const rfi = soldLine(left);
      if (returnableQty(rfi) === 0) break;
      const { lines, voucher } = testVoucher(app, [{ rfi }], { featureCode: 'F' });
      const ReturnItemQty = 1 + random.below(returnableQty(rfi));
      voucher.enter(lines[0]!, 'Return', { ItemQty: ReturnItemQty });
      const { ItemTaxVal: ReturnItemTaxVal, ItemTotalVal: ReturnItemTotalVal } = lines[0]!.Return;
      total += ReturnItemTotalVal;
      left = withoutReturned(left, [back({ ReturnItemQty, ReturnItemTaxVal, ReturnItemTotalVal })], money);
    }
    expect(total, `seed ${seed}`).toBeCloseTo(paid, 6);
  }
});

test('who exchanges goods for the same neither pays nor gets a cent', async () => {
  const { app } = await startVoucher([], { settings: { MoneyRound: 2 } });
  for (let InvoiceItemQty = 1; InvoiceItemQty <= 12; InvoiceItemQty++) {
    const InvoiceItemQtyPriceVal = money(1.25 * InvoiceItemQty);
    const InvoiceItemTaxVal = money(InvoiceItemQtyPriceVal * 0.15);
    const InvoiceItemTotalVal = money(InvoiceItemQtyPriceVal + InvoiceItemTaxVal);
    const values = { InvoiceItemQtyPriceVal, InvoiceItemTaxVal, InvoiceItemTotalVal };
    const line = sold({ InvoiceItemQty, InvoiceItemPrice: 1.25, InvoiceItemTaxPer: 0.15, ...values });
    for (let ItemQty = 1; ItemQty <= InvoiceItemQty; ItemQty++) {
      const { lines, voucher } = testVoucher(app, [{ rfi: soldLine([line]) }], { featureCode: 'IF' });
      voucher.enter(lines[0]!, 'Return', { ItemQty });
      voucher.enter(lines[0]!, 'Invoice', { ItemQty });
      expect(voucher.totals.TotaLValue, `${ItemQty} of ${InvoiceItemQty}`).toBe(0);
    }
  }
});
