/**
 * Whatever a company has set, a voucher is worth what its documents say, and comes back for what was paid: random vouchers, typed
 * through the fields of the keypad, saved, and returned as a whole.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { setting, tableOf } from '../../../sandbox/data.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { Random } from '../../../tests/faults/random.ts';
import { exact } from '../../core/utils/numbers.ts';
import type { Item } from '../../data/tables/items.ts';
import type { Setting } from '../../data/tables/settings.ts';
import { byItem, isToldOneByOne } from '../../documents/places.ts';
import { paperOf } from '../../printing/testPaper.ts';
import { missingPlace, takeInOrder } from '../model/entries/placedQuantity.ts';
import type { Line } from '../model/lines.ts';
import type { InvoiceController } from './InvoiceController.ts';
import { screenOf } from './testScreen.ts';

// To search for longer: ROUNDS=200 npx vitest run anySettings. To repeat a failure: SEED=… with its number.
const { ROUNDS = '8', SEED = '1' } = process.env;

const choices = {
  MoneyRound: [0, 2, 3],
  EnableUserDefineClassDiscount: [0, 1, 2, 3, 4, 5, 6],
  EnableUserDefineCashDiscount: [1, 2],
  EnableUserDefineItemPrice: [1, 2, 3, 4, 5, 6],
  EnableUserDefineItemTax: [1, 2],
  ExtraChargePolicy: [0, 2],
  AllowChangeCWQty: [1, 3, 5],
  TaxExciseBonusPaidBy: [1, 2],
  TaxBonusApplicable: [1, 2],
  TaxFreeInvoiceApplicable: [1, 2],
  TaxFreeInvoicePaidBy: [1, 2],
  ReturnFromInvoicePricingMode: [1, 2],
};

/** Excise by the piece, by the box and by the value, and taxes of all sorts. Everything comes back, services too, and however much. */
function taxOddly(item: Item): void {
  item.ViewInReturn = 1;
  item.IncludedInReturnLimitValidation = 0;
  item.ItemTaxExciseVal = item.ItemID % 7 === 0 ? 0.37 : 0;
  item.ItemTaxExcisePer = item.ItemID % 11 === 0 ? 0.5 : 0;
  item.ItemTaxExciseUnitID = item.ItemID % 2 ? item.ItemUnitID1 : item.ItemUnitID2;
  item.ItemTax1 = [0, 0.05, 0.15, 0.155][item.ItemID % 4]!;
}

const open = async (t: TestApp, featureCode: string): Promise<InvoiceController> => {
  await t.open('sales-invoice', { featureCode });
  return screenOf(t);
};

/** He agrees to everything, and so does his supervisor. What asks for a choice is left. */
async function agree(t: TestApp): Promise<void> {
  for (let dialog = t.app.core.getActiveModal(); dialog; dialog = t.app.core.getActiveModal()) {
    if (dialog.type === 'accesscard') {
      await t.approve((dialog.config as { ACTransCode: string }).ACTransCode);
    } else if (t.message()) {
      await t.tap(t.keyed.some((one) => one.getAttribute('key') === 'yes') ? 'yes' : 'ok');
    } else await t.run(() => dialog.close(undefined));
  }
}

async function type(t: TestApp, screen: InvoiceController, line: Line, random: Random): Promise<void> {
  const fields = screen.keypad.config.fieldList.filter(({ isOffered }) => isOffered?.(line) ?? true);
  const field = random.pick(random.isOnceIn(2) ? fields.slice(0, 2) : fields);
  const value = {
    unitQty:
      1 + random.below(Math.max(1, Math.min(field.available?.(line) ?? 60, line.IsCWItem ? 5000 : 80))),
    percent: random.pick([0, 0.025, 0.1, 0.333]),
    money: 1 + random.below(200),
  }[field.fieldType as string];
  if (value !== undefined) await t.run(() => field.confirm.call(screen, line, value as never));
  await agree(t);
}

/** Whether it was saved. Some promotions want a choice, and hold it up. */
async function save(t: TestApp, screen: InvoiceController): Promise<boolean> {
  const isOpen = () => t.app.core.getViewController('sales-invoice') === screen;
  for (let taps = 0; taps < 8 && isOpen(); taps++) {
    for (const line of screen.voucher.filled) {
      for (const part of ['Invoice', 'Return'] as const) {
        if (missingPlace(line, part)) takeInOrder(screen.voucher, line, part);
      }
    }
    await t.tap('Next');
    await agree(t);
  }
  return !isOpen();
}

type Row = Record<string, number>;

/** Everything that he had with the invoice. */
async function returnWhole(t: TestApp, invoice: number): Promise<InvoiceController> {
  const screen = await open(t, 'F');
  await t.tap('invoice', String(invoice));
  if (!t.keyed.some((one) => one.getAttribute('key') === 'FullReturn')) await t.tap('more');
  await t.tap('FullReturn');
  await agree(t);
  return screen;
}

/** What he has paid for, whatever invoices it was on: the newest comes first. */
async function returnPaid(t: TestApp, rows: readonly Row[]): Promise<InvoiceController> {
  const screen = await open(t, 'MULR');
  const { voucher } = screen;
  await t.run(() => {
    for (const [ItemID, sold] of byItem(rows as { ItemID: number }[])) {
      voucher.enter(voucher.line(ItemID)!, 'Return', { ItemQty: sum(sold as Row[], 'InvoiceItemQty') });
    }
  });
  return screen;
}

/** What was charged for small quantities stays with the company, and the taxes on free goods with the goods. */
const chargeOf = (row: Row) => row.InvoiceItemExtraChargeVal! * (1 + row.InvoiceItemTaxPer!);
const freeOf = (row: Row) =>
  row.InvoiceItemTaxBonusVal! + row.InvoiceItemTaxExciseBonusVal! * (1 + row.InvoiceItemTaxPer!);
const sum = (rows: readonly Row[], column: string): number =>
  exact(rows.reduce((total, row) => total + row[column]!, 0));

const FREE_INVOICE = 9;

/** What a paper comes to: by its header, by what makes its total, and by its lines. */
async function printedTotals(t: TestApp, document: 'Invoice' | 'Return', saved: Row) {
  const { [`${document}Number`]: VoucherNumber, [`${document}Type`]: VoucherType } = saved;
  const VoucherCode = document === 'Return' ? 'RETURN' : VoucherType === FREE_INVOICE ? 'FREEINV' : 'CASHINV';
  const record = { VoucherCode, VoucherType: VoucherType!, VoucherNumber: String(VoucherNumber) };
  const { printData } = (await paperOf(t, () => t.app.printing.print(record)))!;
  const [header] = (printData.tblHeader ?? printData[`${document}Header`]) as Row[];
  const lines = (printData.tblDetail ?? printData[`${document}Detail`]) as Row[];
  const apart = (printData[`${document}DetailWithBonusLine`] ?? lines) as Row[];
  for (const column of ADDED_UP)
    expect(sum(apart, column), `free goods apart: ${column}`).toBe(sum(lines, column));
  const total = header![`${document}NetValue`]!;
  const made = MAKE_TOTAL.reduce(
    (sum, column) => sum + header![document + column]!,
    -header![`${document}TotalDiscount`]!,
  );
  // The company may pay the taxes of what it gives away.
  return { header: total, made: total && exact(made), lines: sum(lines, 'ItemNetValue') };
}

const MAKE_TOTAL = ['TotalValueWithoutBonus', 'ExtraChargeVal', 'TaxExciseTotalVal', 'StampVal', 'TotalTax'];
/** What lines say of which the free goods stand apart comes to the same as before. */
const ADDED_UP = [
  'ItemTotalQty',
  'ItemTotalValue',
  'ItemTotalValueWithoutBonus',
  'ItemBonusValue',
  'ItemNetDiscount',
  'ItemTaxExciseTotalVal',
  'ItemNetTax',
  'ItemNetValue',
  'ItemNetValueWithBonus',
  'ItemSmartWeight',
];

test('a voucher is worth what its documents say, and comes back for what was paid', async () => {
  const company = createCompany();
  company.change((data) => tableOf<Item>(data, 'bfrdItem').forEach(taxOddly));
  const t = await startTestApp({ user: 'sami', company });
  await t.visitCustomer();
  let returned = 0;
  for (let seed = Number(SEED); seed < Number(SEED) + Number(ROUNDS); seed++) {
    const random = new Random(seed);
    const settings = t.app.tolka.setting as Map<string, Setting>;
    for (const [code, values] of Object.entries(choices)) {
      settings.set(code, setting(code, random.pick(values)) as Setting);
    }
    const screen = await open(t, 'I');
    const { voucher } = screen;
    if (random.isOnceIn(4)) voucher.change({ invoiceType: 'freeInvoice', Notes: 'A gift' });
    const lines = Array.from({ length: 1 + random.below(4) }, () => random.pick(screen.itemStore.rows));
    for (const line of [...lines, ...lines, ...lines]) await type(t, screen, line, random);
    const isSaved = voucher.filled.length > 0 && (await save(t, screen));
    if (!isSaved) {
      await t.run(() => t.app.core.removePanel(screen));
      continue;
    }

    const [header] = await t.rows<Row>('SELECT * FROM bfruInvoiceHeader ORDER BY Id DESC LIMIT 1');
    const rows = await t.rows<Row>(
      'SELECT * FROM bfruInvoiceDetail WHERE InvoiceNumber = ?',
      header!.InvoiceNumber!,
    );
    const paid = voucher.totals.InvoiceItemTotalVal;
    expect([header!.InvoiceTotalVal, sum(rows, 'InvoiceItemTotalVal')], `seed ${seed}`).toEqual([paid, paid]);
    const onPaper = { header: paid, made: paid, lines: paid };
    expect(await printedTotals(t, 'Invoice', header!), `seed ${seed}: invoice`).toEqual(onPaper);

    // Serials are read from the goods, unless their invoice names them.
    const isWhole =
      random.isOnceIn(2) || sum(rows, 'InvoiceItemQty') === 0 || voucher.filled.some(isToldOneByOne);
    const back = await (isWhole ? returnWhole(t, header!.InvoiceNumber!) : returnPaid(t, rows));
    // What promotions gave for it is taken back on the way.
    expect(await save(t, back), `seed ${seed}: returned`).toBe(true);
    const stays = (row: Row) => chargeOf(row) + (isWhole ? 0 : freeOf(row));
    const owed = Math.max(
      0,
      rows.reduce((left, row) => left - stays(row), paid),
    );
    const given = back.voucher.totals.ReturnItemTotalVal;
    const [taken] = await t.rows<Row>('SELECT * FROM bfruReturnHeader ORDER BY Id DESC LIMIT 1');
    const onReturn = { header: given, made: given, lines: given };
    expect(await printedTotals(t, 'Return', taken!), `seed ${seed}: return`).toEqual(onReturn);
    expect(given, `seed ${seed}: nobody gets more than he paid`).toBeLessThanOrEqual(paid);
    // A charge that stays may have been rounded with what comes back.
    expect(Math.abs(given - owed), `seed ${seed}: ${given} of ${owed}`).toBeLessThan(
      1.5 * 10 ** -t.app.utils.moneyRound,
    );
    returned++;
  }
  expect(returned).toBeGreaterThan(Number(ROUNDS) / 2);
}, 3_600_000);
