/** However goods come back, nobody gets more than he has paid, and nobody less. */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../../tests/app.ts';
import type { InvoiceHeader } from '../../../data/tables/invoices.ts';
import type { ReturnHeader } from '../../../data/tables/returns.ts';
import { screenOf } from '../testScreen.ts';

type Quantities = Readonly<Record<number, number>>;

const enter = (t: TestApp, part: 'Invoice' | 'Return', quantities: Quantities) =>
  t.run(() => {
    const { voucher } = screenOf(t);
    // Object.entries gives the ids as strings, while line() is called with numbers.
    for (const [id, ItemQty] of Object.entries(quantities))
      voucher.enter(voucher.line(Number(id))!, part, { ItemQty });
  });

async function save(t: TestApp): Promise<void> {
  const screen = screenOf(t);
  // The number of pages differs with promotions and states, so this taps on until the confirmation
  // appears: Good where it is offered, otherwise Next. The limit of eight keeps an unexpected
  // message from looping forever.
  for (let taps = 0; taps < 8 && t.message() !== 'ConfirmVoucher'; taps++) {
    await (t.keyed.some((one) => one.textContent?.includes('Good')) ? t.pick('Good') : t.tap('Next'));
  }
  await t.tap('yes');
  // A different screen, or none, shows that the voucher was closed. Otherwise the callers could
  // read an older row as the new one.
  expect(t.app.core.getViewController('sales-invoice')).not.toBe(screen);
}

async function sell(t: TestApp, quantities: Quantities): Promise<InvoiceHeader> {
  await t.open('sales-invoice');
  await enter(t, 'Invoice', quantities);
  await save(t);
  // The highest Id is the sale just made, which matters where a test sells twice.
  return (await t.rows<InvoiceHeader>('SELECT * FROM bfruInvoiceHeader ORDER BY Id DESC'))[0]!;
}

async function bringBack(t: TestApp, featureCode: string, quantities: Quantities): Promise<ReturnHeader> {
  await t.open('sales-invoice', { featureCode });
  await enter(t, 'Return', quantities);
  await save(t);
  return (await t.rows<ReturnHeader>('SELECT * FROM bfruReturnHeader ORDER BY Id DESC'))[0]!;
}

/** A box of water, which costs less than its pieces, and teas with 5 % off both. */
const basket = { 1013: 12, 6011: 12, 6012: 6 };

/**
 * Each entry puts the app into a state after the sale, in which the invoice is known from one
 * source.
 */
const known = {
  'to this device alone, without a network': async (t: TestApp) => {
    // Stays offline for the return as well, so nothing can be asked of the company.
    t.isOnline = false;
  },
  'by a download': async (t: TestApp) => {
    await t.run(() => t.app.sync.fullSync());
  },
  'to the company': async (t: TestApp) => {
    await t.run(() => t.app.sync.fullSync());
    // After the upload both headers are deleted, the downloaded and the own one, which leaves the
    // company as the source.
    await t.app.data.transaction((tx) => tx.executeSql('DELETE FROM bfrdInvoiceHistory', []));
    await t.app.data.transaction((tx) => tx.executeSql('DELETE FROM bfruInvoiceHeader', []));
  },
};
type Known = keyof typeof known;

// Crosses the three sources with two ways to return, which makes six cases.
test.each(
  (Object.keys(known) as Known[]).flatMap((where) =>
    ['MULR', 'R'].map((featureCode) => [featureCode, where] as const),
  ),
)('%s: what is known %s comes back for what was paid', async (featureCode, where) => {
  const t = await startTestApp({ user: 'sami', settings: { returnFromInvoiceReference: 2 } });
  await t.visitCustomer();
  const { InvoiceTotalVal, InvoiceTotalDiscountVal } = await sell(t, basket);
  // Makes sure the promotion did apply. Without a discount the comparison below would not test how
  // it is taken back.
  expect(InvoiceTotalDiscountVal).toBeGreaterThan(0);
  await known[where](t);
  expect(await bringBack(t, featureCode, basket)).toMatchObject({ ReturnTotalVal: InvoiceTotalVal });
});

/** Whoever buys tea for 100 at once gets 5 % off. */
test('what two invoices have not earned is not taken off a return from both', async () => {
  const t = await startTestApp({ user: 'sami', settings: { returnFromInvoiceReference: 2 } });
  await t.visitCustomer();
  // Lets the promotion count in returns too. The 24 teas together could then seem to have earned a
  // discount that neither sale of 12 got.
  await t.app.data.transaction((tx) => tx.executeSql('UPDATE bfrdPromotion SET ProApplyInReturn = 1', []));
  const invoices = [await sell(t, { 6011: 12 }), await sell(t, { 6011: 12 })];
  const paid = invoices.reduce((sum, { InvoiceTotalVal }) => sum + InvoiceTotalVal, 0);
  expect((await bringBack(t, 'R', { 6011: 24 })).ReturnTotalVal).toBeCloseTo(paid, 6);
});

test.each<[string, Quantities[]]>([
  ['at once', [{ 6011: 12, 6012: 6 }]],
  ['one after the other', [{ 6011: 12 }, { 6012: 2 }, { 6012: 4 }]],
])('a promotion that holds for returns too is taken back once: %s', async (_, parts) => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await t.app.data.transaction((tx) => tx.executeSql('UPDATE bfrdPromotion SET ProApplyInReturn = 1', []));
  const { InvoiceTotalVal } = await sell(t, { 6011: 12, 6012: 6 });
  let total = 0;
  // The parts add up to the sale, 2 + 4 = 6 of the second tea, so a discount taken back twice
  // would show in the total.
  for (const part of parts) total += (await bringBack(t, 'MULR', part)).ReturnTotalVal;
  expect(total).toBeCloseTo(InvoiceTotalVal, 6);
});

test.each(['before', 'after'])(
  'what has come back from one invoice is left out when the rest comes back from all of them, %s a download',
  async (when) => {
    const t = await startTestApp({ user: 'sami' });
    await t.visitCustomer();
    const { InvoiceNumber, InvoiceTotalVal } = await sell(t, basket);
    await t.open('sales-invoice', { featureCode: 'F' });
    await t.tap('invoice', InvoiceNumber);
    // Leaves 7 of the water and 5 of the first tea, which is exactly what the next return brings.
    // The second tea comes back as 2 and then 4.
    await enter(t, 'Return', { 1013: 5, 6011: 7 });
    await save(t);
    if (when === 'after') await t.run(() => t.app.sync.fullSync());
    await bringBack(t, 'MULR', { 1013: 7, 6011: 5, 6012: 2 });
    // Synchronises again, so that the return without a chosen invoice is also counted by the
    // company before the last part.
    if (when === 'after') await t.run(() => t.app.sync.fullSync());
    await t.open('sales-invoice', { featureCode: 'F' });
    await t.tap('invoice', InvoiceNumber);
    await enter(t, 'Return', { 6012: 4 });
    await save(t);
    const returned = await t.rows<ReturnHeader>('SELECT * FROM bfruReturnHeader');
    const total = returned.reduce((sum, { ReturnTotalVal }) => sum + ReturnTotalVal, 0);
    expect(total).toBeCloseTo(InvoiceTotalVal, 6);
  },
);
