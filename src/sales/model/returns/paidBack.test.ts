/**
 * Whatever was charged for goods, in whatever parts they come back, and whether from one invoice or from all of them at once: together
 * that brings what was paid, to the cent.
 */
import { expect, test } from 'vitest';
import { Random } from '../../../../tests/faults/random.ts';
import { type ReturnedGoods, withoutReturned } from '../../../core/product/returnedBefore.ts';
import { settings, startRules } from '../../../core/product/testRules.ts';
import type { EarlierLine } from '../../../data/tables/earlierInvoices.ts';
import { byItem } from '../../../documents/places.ts';
import type { Line } from '../lines.ts';
import { invoiceRows } from '../save/rows/invoiceRows.ts';
import { returnRows } from '../save/rows/returnRows.ts';
import type { Stamp } from '../save/stamp.ts';
import { type TestItem, testVoucher } from '../testVoucher.ts';
import type { Voucher } from '../Voucher.ts';
import { type SoldBefore, salesLeft } from './readSoldBefore.ts';
import { type ReferencedInvoice, returnableQty, soldLines } from './soldBefore.ts';

// To search for longer: ROUNDS=20000 npx vitest run paidBack. To repeat a failure: SEED=… with its number.
const { ROUNDS = '150', SEED = '1' } = process.env;

/**
 * Holds a number for the given role only. Type 4 is also the InvoiceType that fromOne writes into
 * its header, so the two have to change together.
 */
const stampOf = (role: 'invoice' | 'return', VouNumber: string) =>
  ({
    date: '20260302100000000',
    fiscDate: '',
    madeBy: { YearID: 2026 },
    noBatch: '-',
    numbers: { [role]: { VouTypeID: role === 'invoice' ? 4 : 10, VouNumber } },
  }) as object as Stamp;

/** A carton may cost less than its pieces, and excise be counted by either. */
function randomItem(random: Random): TestItem {
  const price = random.below(2000) / 100;
  // Zero is among the choices for each tax rate, excise and discount, so rounds meet them alone,
  // combined and not at all.
  return {
    ItemTax1: random.pick([0, 0.05, 0.155]),
    ItemTaxExciseVal: random.pick([0, 0.37]),
    ItemTaxExciseUnitID: random.pick([1, 2]),
    ItemTaxExcisePer: random.pick([0, 0.5]),
    prices: {
      PLModeID: 2,
      PListSellPrice1: price,
      PListSellPrice2: price * random.pick([12, 10]),
      PListCashDiscountPer: random.pick([0, 0.033]),
      PListOtherDiscountPer: random.pick([0, 0.125]),
    },
    places: [{ ExistQty: 1000 }],
  };
}

/** Answers what was paid, without the stamps: they stay with the company. */
function sell(voucher: Voucher, random: Random): number {
  for (const line of voucher.lines) {
    // At least one piece of each item is sold. The lookups by item further down use `!` and count
    // on finding a line.
    const ItemQty = 1 + random.below(random.pick([5, 100]));
    voucher.enter(line, 'Invoice', { ItemQty, BonusQty: random.pick([0, 0, 7]) });
  }
  // Read once all quantities are in, because the discount is a seventh of the whole. A seventh
  // seldom comes out in whole cents, which leaves a remainder to be placed somewhere.
  const { InvoiceItemQtyPriceVal } = voucher.totals;
  if (random.isOnceIn(3))
    voucher.change({ InvoiceDiscountVal: voucher.terms.toMoney(InvoiceItemQtyPriceVal / 7) });
  // The totals are read anew here, so that the discount just given counts in what was paid.
  return voucher.totals.InvoiceItemTotalVal - voucher.totals.InvoiceItemStampTaxVal;
}

/** Whatever is rounded on the way, a piece brings its share of what its line has cost. */
function expectShare({ ItemID, Return }: Line, sold: readonly SoldBefore[], where: string): void {
  const { InvoiceItemBonusTotalQty, InvoiceItemQty, InvoiceItemStampVal, InvoiceItemTotalVal } = sold.find(
    (line) => line.ItemID === ItemID,
  )!;
  // With free pieces on the line, dividing by the paid quantity alone does not give the worth of
  // one piece.
  if (InvoiceItemBonusTotalQty > 0) return;
  // Number makes zero of a stamp that is null. A line of 10 pieces that cost 23 with a stamp of 1
  // has a share of 22 * 3 / 10 = 6.60 for 3 pieces, and a return between 6.54 and 6.66 passes.
  const share = ((InvoiceItemTotalVal - Number(InvoiceItemStampVal)) * Return.ItemQty) / InvoiceItemQty;
  expect(Math.abs(Return.ItemTotalVal - share), `${where}: ${Return.ItemTotalVal} for ${share}`).toBeLessThan(
    0.06,
  );
}

test('goods come back for what was paid', async () => {
  const app = await startRules({ bfrdSetting: settings({ MoneyRound: 2 }) });
  const toMoney = (value: number) => app.utils.toMoney(value);
  // The settings are strings and must become numbers before they are added: '1' and '150' would
  // otherwise join to '1150'. By default the seeds run from 1 to 150.
  for (let seed = Number(SEED); seed < Number(SEED) + Number(ROUNDS); seed++) {
    // All choices of a round are drawn from this one sequence, so adding or moving a draw changes
    // what a known seed tests.
    const random = new Random(seed);
    const items = [randomItem(random), randomItem(random)];
    const terms = {
      stampTaxValue: random.pick([0, 1]),
      isTaxBonusApplicable: random.isOnceIn(2),
      isTaxExciseBonusPaidByCustomer: random.isOnceIn(2),
    };
    const isAtCounter = random.isOnceIn(2);
    // 0: its prices are spread over free goods, which come back like the others.
    const IsNetPrice = random.pick([0, 1, 1]);
    // Grows by what each sale was paid and shrinks by what each return brings, across both
    // invoices.
    let owed = 0;
    const sold = ['INV1', 'INV2'].map((number) => {
      const { voucher } = testVoucher(app, items, { isAtCounter, terms });
      owed += sell(voucher, random);
      const { bfruInvoiceDetail } = invoiceRows(voucher, stampOf('invoice', number))!;
      return bfruInvoiceDetail!.map((row) => ({
        ...row,
        InvoicePriceDistributed: null,
        IsNetPrice,
      })) as object[] as SoldBefore[];
    });
    // Gathers the rows of all returns in this round. Each later return works out what is left from
    // the untouched sales and this list.
    const returned: ReturnedGoods[] = [];

    /** Some of it, or all that is left. */
    const bringBack = (
      voucher: Voucher,
      isLast: boolean,
      most: (ItemID: number) => [number, free: number],
    ) => {
      for (const line of voucher.lines) {
        // A part may be anything from nothing to all that is left; the last one takes everything.
        const [ItemQty, BonusQty] = most(line.ItemID).map((left) => (isLast ? left : random.below(left + 1)));
        voucher.enter(line, 'Return', { ItemQty, BonusQty });
      }
      owed -= voucher.totals.ReturnItemTotalVal;
      // The number comes from the count of rows so far, so a return that added rows gives the next
      // one a different number.
      const rows = returnRows(voucher, stampOf('return', `RET${returned.length}`))!;
      returned.push(...(rows.bfruReturnDetail as ReturnedGoods[]));
    };
    const fromAll = () => {
      const sales = byItem(salesLeft(app, sold.flat(), returned));
      const offered = items.map((item, index) => ({ ...item, rfmi: sales.get(index + 1) ?? [] }));
      const { voucher } = testVoucher(app, offered, { featureCode: 'MULR', terms });
      // Offers the pieces left on both invoices together, but no free ones; those are left for the
      // returns from a single invoice.
      bringBack(voucher, false, (id) => [
        sales.get(id)?.reduce((sum, { ItemQty }) => sum + ItemQty, 0) ?? 0,
        0,
      ]);
    };
    const fromOne = (lines: readonly SoldBefore[], isLast: boolean) => {
      const { InvoiceNumber } = lines[0]!;
      // Only rows that name exactly this invoice are taken off, so a return drawn from both has to
      // write a separate row for each.
      const InvoiceDetail: EarlierLine[] = withoutReturned(
        lines,
        returned.filter((goods) => goods.InvoiceNumber === InvoiceNumber),
        toMoney,
      );
      const InvoiceHeader = { InvoiceType: 4, InvoiceNumber, IsNetPrice };
      const left = soldLines({ InvoiceHeader, InvoiceDetail });
      const offered = items.map((item, index) => ({ ...item, rfi: left.get(index + 1) }));
      const { voucher } = testVoucher(app, offered, { featureCode: 'F', isAtCounter, terms });
      voucher.rfi = { InvoiceHeader, InvoiceDetail } as object as ReferencedInvoice;
      // Where IsNetPrice is 0, free pieces come back among the ordinary ones, so none are asked
      // for separately.
      bringBack(voucher, isLast, (id) => [
        returnableQty(left.get(id)!),
        IsNetPrice ? left.get(id)!.InvoiceItemBonusCustomQty : 0,
      ]);
      // Measured against the invoice as it was sold, not against what earlier returns left of it.
      // Returns from both invoices are not checked this way, as a piece may have cost something
      // different on each.
      for (const line of voucher.filled) expectShare(line, lines, `seed ${seed}`);
    };

    for (let part = random.below(6); part > 0; part--) {
      if (random.isOnceIn(2)) fromAll();
      else fromOne(random.pick(sold), false);
    }
    // Must follow the random parts: it empties each invoice, and only then can the balance be
    // expected to reach zero.
    for (const lines of sold) fromOne(lines, true);
    // Six decimals forgive the noise of floating point sums but not a single cent.
    expect(owed, `seed ${seed}`).toBeCloseTo(0, 6);
  }
});
