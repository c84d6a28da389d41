/*
 * Random vouchers are put through the same steps as real ones, and the e-invoices made of them are
 * compared with the rows that would be saved. Each round draws its settings, items, quantities and
 * perhaps a promotion from one seed, stamps the voucher, and makes documents and rows from that
 * same stamp. Every document is then unpacked, held against the rules for Saudi Arabia, and its
 * total compared with the saved one. All rounds share one device, whose settings are overwritten
 * each time.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../../sandbox/company.ts';
import { setting } from '../../../../sandbox/data.ts';
import { eInvoicing } from '../../../../sandbox/eInvoicing.ts';
import { brokenRules, RULES, readInvoice } from '../../../../sandbox/taxAuthority/taxInvoice.ts';
import { Random } from '../../../../tests/faults/random.ts';
import { smallCompany } from '../../../../tests/faults/smallCompany.ts';
import { TestDevice } from '../../../data/sync/testDevice.ts';
import type { Setting } from '../../../data/tables/settings.ts';
import type { ItemTaxes } from '../../../einvoice/eInvoiceStart.ts';
import { unpack } from '../../../einvoice/packed.ts';
import { earned } from '../../promotions/testPromotions.ts';
import type { Line } from '../lines.ts';
import { type TestItem, testVoucher } from '../testVoucher.ts';
import type { Voucher } from '../Voucher.ts';
import { eInvoicesOf } from './eInvoices.ts';
import { readStamp } from './stamp.ts';
import { voucherRows } from './voucherRows.ts';

// To search for longer: ROUNDS=10000 npx vitest run save/eInvoices. To repeat a failure: SEED=… with its number.
const { ROUNDS = '300', SEED = '1' } = process.env;

/** Pieces by the carton may be cheaper, prices may have more decimals than the money, and some goods cost nothing in the end. */
function anyItem(random: Random, rates: readonly number[]): TestItem {
  // The divisor decides the decimals: 1235 becomes 123.5, 12.35 or 1.235, and the last is finer
  // than money of two decimals.
  const price = (1 + random.below(5000)) / random.pick([10, 100, 1000]);
  // Pack size and carton price are drawn apart: 24 pieces at 6 or 20 times the price are cheaper
  // by the carton, 6 pieces at 20 times are dearer.
  return {
    ItemPackSize12: random.pick([6, 24]),
    ItemEInvoicingUnitID: random.pick([1, 2]),
    ItemTax1: random.pick(rates),
    ItemTaxExciseUnitID: 1,
    ItemTaxExciseVal: random.pick([0, 0, 0.37]),
    prices: {
      PLModeID: random.pick([1, 2]),
      PListSellPrice1: price,
      PListSellPrice2: price * random.pick([6, 20]),
      PListReturnPrice1: price,
      PListReturnPrice2: price * 6,
      PListOtherDiscountPer: random.pick([0, 0, 0.1, 0.033, 1]),
    },
  };
}

/** A promotion takes something off each line, or pays it back. */
function discount(random: Random, { terms }: Voucher, lines: readonly Line[]) {
  // Taken from what the line's own discounts leave: 200 less 20 is 180, of which 0.1 gives 18.
  const entries = lines.map(({ ItemID, Invoice: { ItemQtyPriceVal, ItemTotalDiscountVal } }) => ({
    Items: [ItemID],
    Discount: terms.toMoney((ItemQtyPriceVal - ItemTotalDiscountVal) * random.pick([0.1, 0.37])),
  }));
  return earned(entries, { ProApplyDiscountAsCreditNote: random.pick([0, 1, 1]) });
}

/** What is taxed at no rate is exempt. */
const taxesOf = ({ ItemID, ItemTax1 }: Line): [number, ItemTaxes] => [
  ItemID,
  {
    ItemID,
    ItemTax1,
    Tax1TaxCategoryID: ItemTax1 ? 1 : 2,
    Tax1CategoryCode: ItemTax1 ? 'S' : 'E',
  } as ItemTaxes,
];

test('whatever is sold, given or comes back, its e-invoices add up by the rules of the authority, to what is saved', async () => {
  const company = createCompany({ data: smallCompany });
  company.change(eInvoicing(1));
  const { app } = await TestDevice.start({ company });
  await app.sync.firstDownload();
  const settings = app.tolka.setting as Map<string, Setting>;
  const set = (code: string, value: number) => settings.set(code, setting(code, value) as Setting);
  // The environment gives strings, and without Number the sum would join them. By default seeds 1
  // to 300 run; SEED=57 with ROUNDS=1 repeats just that round.
  for (let seed = Number(SEED); seed < Number(SEED) + Number(ROUNDS); seed++) {
    // All draws of a round come from this one in turn, so a draw added or moved changes what the
    // later ones give for a known seed.
    const random = new Random(seed);
    const decimals = random.pick([0, 2, 2, 3]);
    set('MoneyRound', decimals);
    set('ReturnFromInvoicePricingMode', random.pick([1, 2]));
    Object.assign(app.tolka.zatcaSetting!, { ZatcaPriceRoundModeID: random.pick([1, 2, 3]) });
    const part = random.pick(['Invoice', 'Invoice', 'Return'] as const);
    // With a single rate all lines are taxed alike, which net pricing asks for. With four they
    // mostly differ, and free goods and discounts stay on their lines.
    const rates = random.pick([[0.15], [0.15, 0.05, 0.1, 0]]);
    const { lines, voucher } = testVoucher(
      app,
      Array.from({ length: 1 + random.below(5) }, () => anyItem(random, rates)),
      { featureCode: part === 'Invoice' ? 'I' : 'R' },
    );
    for (const line of lines)
      voucher.enter(line, part, { ItemQty: 1 + random.below(30), BonusQty: random.pick([0, 0, 3, 30]) });
    if (part === 'Invoice' && random.below(3) === 0)
      voucher.earn({ Invoice: [discount(random, voucher, lines)] });

    const stamped = await readStamp(app, voucher);
    if (!stamped.ok) throw new Error(stamped.message);
    const { stamp } = stamped;
    // The taxes of the items are made up here too, so the start gets them in place of its own.
    const start = { ...stamp.eInvoice!, taxes: new Map(lines.map(taxesOf)) };
    const made = await app.einvoice.make(start, eInvoicesOf(app, voucher, stamp));
    if (!made.ok) throw new Error(made.message);
    const { bfruInvoiceHeader = [], bfruReturnHeader = [] } = voucherRows(voucher, stamp) as Record<
      string,
      Record<string, number>[]
    >;
    // Invoices first, then what gives money back, as eInvoicesOf orders its documents: below they
    // are matched by index.
    const saved = [
      ...bfruInvoiceHeader.map(({ InvoiceTotalVal }) => InvoiceTotalVal!),
      ...bfruReturnHeader.map(({ ReturnTotalVal }) => ReturnTotalVal!),
    ];
    // The loop runs over the documents that were made, so one too few would pass unseen without
    // this.
    expect(made.eInvoices).toHaveLength(saved.length);
    for (const [index, { PreVoucherXml }] of made.eInvoices.entries()) {
      const document = unpack(PreVoucherXml!);
      const invoice = readInvoice(document);
      // No amount may have three decimals or more, save the price of a piece: 12.34 passes, 12.345
      // does not.
      expect(document, `seed ${seed}`).not.toMatch(
        /<cbc:(?!PriceAmount)\w*Amount currencyID="[^"]*">\d*\.\d{3}/,
      );
      expect(brokenRules(RULES.saudi, invoice).errors, `seed ${seed}`).toEqual([]);
      // The authority counts in cents: other money is rounded once for each line, or for each rate.
      const off = Math.abs(Number(invoice.total) - saved[index]!);
      // Without decimals, four rates allow 2.004 and one rate 0.501, just over the half that
      // rounding can move. With three decimals, five lines allow 0.06. With two, the totals have
      // to agree.
      const most = { 0: 0.501 * rates.length, 2: 0.001, 3: 0.01 * (1 + lines.length) }[decimals]!;
      expect(off, `seed ${seed}: ${invoice.total}`).toBeLessThan(most);
    }
  }
}, 3_600_000);
