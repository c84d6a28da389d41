import { expect, test } from 'vitest';
import { createCompany } from '../../../../sandbox/company.ts';
import { setting } from '../../../../sandbox/data.ts';
import { eInvoicing } from '../../../../sandbox/eInvoicing.ts';
import { brokenRules, RULES, readInvoice } from '../../../../sandbox/taxAuthority/taxInvoice.ts';
import { Random } from '../../../../tests/faults/random.ts';
import { smallCompany } from '../../../../tests/faults/smallCompany.ts';
import { TestDevice } from '../../../data/sync/testDevice.ts';
import type { Setting } from '../../../data/tables/settings.ts';
import { unpack } from '../../../einvoice/packed.ts';
import { type TestItem, testVoucher } from '../testVoucher.ts';
import { eInvoicesOf } from './eInvoices.ts';
import { readStamp } from './stamp.ts';

// To search for longer: ROUNDS=10000 npx vitest run save/eInvoices. To repeat a failure: SEED=… with its number.
const { ROUNDS = '200', SEED = '1' } = process.env;

/** Pieces by the carton may be cheaper, and prices may have more decimals than the money. */
function anyItem(random: Random): TestItem {
  const price = (1 + random.below(5000)) / random.pick([10, 100, 1000]);
  return {
    ItemPackSize12: random.pick([6, 24]),
    ItemEInvoicingUnitID: random.pick([1, 2]),
    ItemTaxExciseUnitID: 1,
    ItemTaxExciseVal: random.pick([0, 0, 0.37]),
    prices: {
      PLModeID: random.pick([1, 2]),
      PListSellPrice1: price,
      PListSellPrice2: price * random.pick([6, 20]),
      PListReturnPrice1: price,
      PListReturnPrice2: price * 6,
      PListOtherDiscountPer: random.pick([0, 0.1, 0.033]),
    },
  };
}

test('whatever is sold or comes back, its e-invoice adds up by the rules of the authority, to what the customer pays or gets', async () => {
  const company = createCompany({ data: smallCompany });
  company.change(eInvoicing(1));
  const { app } = await TestDevice.start({ company });
  await app.sync.firstDownload();
  const settings = app.tolka.setting as Map<string, Setting>;
  for (let seed = Number(SEED); seed < Number(SEED) + Number(ROUNDS); seed++) {
    const random = new Random(seed);
    const decimals = random.pick([2, 3]);
    settings.set('MoneyRound', setting('MoneyRound', decimals) as Setting);
    settings.set(
      'ReturnFromInvoicePricingMode',
      setting('ReturnFromInvoicePricingMode', random.pick([1, 2])) as Setting,
    );
    Object.assign(app.tolka.zatcaSetting!, { ZatcaPriceRoundModeID: random.pick([1, 2, 3]) });
    const part = random.pick(['Invoice', 'Invoice', 'Return'] as const);
    const { lines, voucher } = testVoucher(
      app,
      Array.from({ length: 1 + random.below(5) }, () => anyItem(random)),
      { featureCode: part === 'Invoice' ? 'I' : 'R' },
    );
    for (const line of lines)
      voucher.enter(line, part, { ItemQty: 1 + random.below(30), BonusQty: random.pick([0, 0, 3]) });

    const stamped = await readStamp(app, voucher);
    if (!stamped.ok) throw new Error(stamped.message);
    const { stamp } = stamped;
    const made = await app.einvoice.make(stamp.eInvoice!, eInvoicesOf(app, voucher, stamp));
    if (!made.ok) throw new Error(made.message);
    const document = unpack(made.eInvoices[0]!.PreVoucherXml!);
    const invoice = readInvoice(document);
    expect(document, `seed ${seed}`).not.toMatch(
      /<cbc:(?!PriceAmount)\w*Amount currencyID="[^"]*">\d*\.\d{3}/,
    );
    expect(brokenRules(RULES.saudi, invoice).errors, `seed ${seed}`).toEqual([]);
    // What has less than cents is rounded once for each line.
    const off = Math.abs(Number(invoice.total) - voucher.totals[`${part}ItemTotalVal`]);
    expect(off, `seed ${seed}: ${invoice.total}`).toBeLessThan(
      decimals === 2 ? 0.001 : 0.01 * (1 + lines.length),
    );
  }
}, 3_600_000);
