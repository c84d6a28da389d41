/** What changes while a voucher is open: another one is saved, or a download arrives. */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { screenOf, tapAll } from './testScreen.ts';

const TOMATO_PASTE = 4061;
const WATER = 'Still water 600 ml';

async function visit(settings: Record<string, number> = {}): Promise<TestApp> {
  const t = await startTestApp({ user: 'sami', settings });
  await t.visitCustomer();
  return t;
}

// Ten are sold and both returns ask for ten. Both are filled in before either is saved, so each
// looks right when it is entered; only the check on moving on can stop the second.
test('goods that were sold once come back once, though two returns of them are open', async () => {
  const t = await visit();
  await t.open('sales-invoice');
  await tapAll(t, ['item', WATER], 'unit1', '1', '0', 'ok', 'Next', 'Next', 'yes');
  const fill = () => tapAll(t, ['invoice', 'INV00007'], ['item', WATER], '1', '0', 'ok', 'Next');
  await t.open('sales-invoice', { featureCode: 'F' });
  await fill();
  await t.open("sales-invoice.{featureCode:'F'}");
  await fill();
  await tapAll(t, 'Next', ['1', 'Good'], 'yes');

  // The other return is on the screen now, and its goods have come back already.
  await t.tap('Next');
  expect(t.message()).toBe('ReturnOverInvoices');
});

test('what a customer owes is settled once, though two returns are open', async () => {
  const t = await visit({ ReturnSettlementMode: 5 });
  // Rounded to money, so that the sum can be compared with 0 exactly.
  const owed = async () => {
    const [row] = await t.rows<{
      value: number;
    }>(`SELECT TOTAL(InvoiceTotalVal - InvoicePaidVal - NewPaymentVal) AS value
      FROM bfrdInvoiceAging WHERE CustomerID = 104 AND InvoiceTotalVal > 0`);
    return t.app.utils.toMoney(row!.value);
  };
  // The second code names a further screen of the same kind, which keeps both returns open at
  // once.
  for (const code of ['sales-invoice', "sales-invoice.{featureCode:'R'}"] as const) {
    await t.open(code, { featureCode: 'R', CustomerID: 104 });
    await tapAll(t, ['item', WATER], '2', '0', '0', '0', 'ok', 'Next');
  }
  const pay = () => tapAll(t, 'Next', ['1', 'Good'], 'Confirm', 'yes');
  await pay();
  // The first return settles a part and the second the rest. Were the same debt settled twice, the
  // sum would miss 0.
  expect(await owed()).toBeGreaterThan(0);
  await pay();
  expect(await owed()).toBe(0);
});

test('what promotions give is not lost when a download arrives while the customer pays', async () => {
  const t = await visit();
  await t.open('sales-invoice');
  const { voucher } = screenOf(t);
  await t.run(() => voucher.enter(voucher.line(TOMATO_PASTE)!, 'Invoice', { ItemQty: 24 }));
  // The customer picks his free goods by hand: ten of the sweet corn. This choice has to outlast
  // the download below.
  await tapAll(
    t,
    'Next',
    'choose',
    ['EditItemQty', 'Sweet corn'],
    'unit1',
    '1',
    '0',
    'ok',
    'confirm',
    'Next',
    'Payment',
  );
  await t.run(() => t.app.sync.fullSync());
  // They are calculated anew. He has seen already what comes of it.
  await tapAll(t, 'Confirm', 'yes');
  expect(await t.rows('SELECT TotalBonusQty FROM bfruProOutput')).toEqual([{ TotalBonusQty: 10 }]);
});
