/*
 * Checks how the month's sums are put together, first on plain rows and then with a test app and
 * its simulated company. An invoice goes into the device's database, an upload sends it, asking
 * stores the company's answer with the device's own sums of that moment, and reading combines
 * these with the rows there now. The later tests measure against the month as first told, so they
 * depend on the differences and not on what the company starts with.
 */
import { expect, test, vi } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { askMonthSales, monthSums, netSales, readSales, type VoucherSum } from './monthSales.ts';

/**
 * Without tax it is half, so that a result taken from the wrong column would show.
 */
const sum = (VoucherType: number, ValueWithTax: number, VoucherCount = 1): VoucherSum => ({
  VoucherType,
  VoucherCount,
  ValueWithTax,
  ValueWithoutTax: ValueWithTax / 2,
});

test.each<{
  told: VoucherSum[];
  counted?: VoucherSum[];
  made?: VoucherSum[];
  shown: [number, number, number][];
}>([
  { told: [], shown: [] },
  // Sent before the company answered.
  { told: [sum(5, 10_000, 9)], counted: [sum(5, 500)], made: [sum(5, 500)], shown: [[5, 9, 10_000]] },
  // Another one has followed, and the first return.
  {
    told: [sum(5, 10_000, 9)],
    counted: [sum(5, 500)],
    made: [sum(5, 800, 2), sum(10, 70)],
    shown: [
      [5, 10, 10_300],
      [10, 1, 70],
    ],
  },
  // What was sent is cancelled by now.
  { told: [sum(4, 0.3, 2)], counted: [sum(4, 0.1)], made: [sum(4, 0, 0)], shown: [[4, 1, 0.2]] },
  { told: [sum(4, 50)], counted: [sum(4, 50)], made: [sum(4, 0, 0)], shown: [] },
])(
  'told $told, of which $counted are from here, with $made made here: $shown',
  ({ counted = [], made = [], shown, told }) => {
    // Told less counted plus made, by type: 10,000 - 500 + 800 gives 10,300, and 9 - 1 + 2 gives
    // 10 vouchers. A type whose count comes to 0 is dropped.
    const sums = monthSums(told, counted, made);
    // Compared exactly, so the rounding matters: 0.3 - 0.1 is a trace below 0.2 in floating point.
    expect(sums.map((one) => [one.VoucherType, one.VoucherCount, one.ValueWithTax])).toEqual(shown);
  },
);

// Only types 5 and 10 count; with returns alone the net is negative, and with neither there is no
// row.
test.each([
  { sums: [sum(5, 1_000), sum(10, 200)], net: 800 },
  { sums: [sum(5, 100), sum(1, 999), sum(92, 999)], net: 100 },
  { sums: [sum(10, 30)], net: -30 },
  { sums: [sum(5, 952_690.07), sum(10, 952_000)], net: 690.07 },
  { sums: [sum(1, 999)], net: undefined },
])('the net sales are $net', ({ net, sums }) => {
  expect(netSales(sums)?.ValueWithTax).toBe(net);
});

const CUSTOMER = 101;
/** An invoice, as its save leaves it. */
const sell = (t: TestApp, InvoiceNumber: string, InvoiceTotalVal: number) =>
  t.app.data.transaction((tx) =>
    tx.insertData({
      bfruInvoiceHeader: [
        {
          InvoiceType: 5,
          InvoiceNumber,
          InvoiceStatusID: 'A',
          CustomerID: CUSTOMER,
          InvoiceDate: '20260302080000000',
          InvoiceFiscDate: '20260302000000000',
          InvoiceTotalVal,
          InvoiceTaxVal: 0,
        },
      ],
    }),
  );

/**
 * Undefined both when no month is told and when it has no invoices.
 */
const monthOf = async (t: TestApp, customerId?: number) =>
  (await readSales(t.app, customerId)).month?.find(({ VoucherType }) => VoucherType === 5)?.ValueWithTax;

test('the month grows by what the company has not counted, and by nothing twice, whatever is sent, cancelled or deleted since', async () => {
  const t = await startTestApp({ user: 'sami' });
  await sell(t, 'A1', 500);
  expect(await readSales(t.app)).toEqual({
    today: [expect.objectContaining({ VoucherCount: 1, ValueWithTax: 500 })],
  });
  // Sent before asking, so that the told month already holds the 500 of A1.
  await t.run(() => t.app.sync.fullUpload());
  await t.run(() => askMonthSales(t.app));
  const told = (await monthOf(t))!;
  expect(told).toBeGreaterThan(500);

  await sell(t, 'A2', 300);
  expect(await monthOf(t)).toBeCloseTo(told + 300);
  await t.run(() => askMonthSales(t.app));
  expect(await monthOf(t)).toBeCloseTo(told + 300);
  // The stored answer still leaves A2 out of what was counted, so sending it must not change the
  // sum.
  await t.run(() => t.app.sync.fullUpload());
  expect(await monthOf(t)).toBeCloseTo(told + 300);

  // Cancelled, although the company has it.
  await t.rows(
    "UPDATE bfruInvoiceHeader SET InvoiceStatusID = 'C', _IsUploaded = 0 WHERE InvoiceNumber = 'A1'",
  );
  // A1 was counted with 500 and is now worth nothing here: 300 - 500 = -200.
  expect(await monthOf(t)).toBeCloseTo(told - 200);
  await t.run(() => askMonthSales(t.app));
  expect(await monthOf(t)).toBeCloseTo(told - 200);
  await t.run(() => t.app.sync.fullUpload());
  await t.run(() => askMonthSales(t.app));
  expect(await monthOf(t)).toBeCloseTo(told - 200);

  await sell(t, 'A3', 40);
  // This read is also a step: it notes A3 beside the stored answer, without which the 40 would be
  // gone after the deletion.
  expect(await monthOf(t)).toBeCloseTo(told - 160);
  // A later download leaves none of them on the device.
  await t.rows('DELETE FROM bfruInvoiceHeader');
  expect(await monthOf(t)).toBeCloseTo(told - 160);

  // Months count from 0, so this is April, and the answer stored for March no longer applies.
  vi.setSystemTime(new Date(2026, 3, 1, 9));
  expect(await monthOf(t)).toBeUndefined();
});

test('sales of which nobody knows whether they have arrived count once, and nothing is asked before that is known', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.run(() => askMonthSales(t.app));
  const told = (await monthOf(t))!;
  await sell(t, 'A1', 500);
  for (const fault of ['drop', 'lose'] as const) {
    t.company.fail('InsertUploadRecords', fault);
    await t.run(() => t.app.sync.fullUpload());
    // An answer that held A1 while the device noted it as uncounted would give told + 1,000.
    await t.run(() => askMonthSales(t.app));
    expect(await monthOf(t)).toBeCloseTo(told + 500);
  }
});

test('each customer has a month of his own, which stays when another one is asked for', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.run(() => askMonthSales(t.app, CUSTOMER));
  // The customer may have no invoices yet, which leaves no row to read.
  const told = (await monthOf(t, CUSTOMER)) ?? 0;
  await t.run(() => askMonthSales(t.app, CUSTOMER + 1));
  await sell(t, 'A1', 10);
  expect(await monthOf(t, CUSTOMER)).toBeCloseTo(told + 10);
  // Answers for customers do not stand in for the salesman's own, which was not asked for here.
  expect(await monthOf(t)).toBeUndefined();
});
