import { expect, test } from 'vitest';
import { startTestApp, type TestApp, type TestAppOptions } from '../../../tests/app.ts';

async function open(settings: TestAppOptions['settings'] = {}) {
  const t = await startTestApp({ user: 'sami', settings });
  await t.visitCustomer();
  await t.open('sales-advancedpayment');
  const CustomerID = t.app.core.getIntSetting('VisitCustomerID', 0);
  return { t, CustomerID };
}
const tapAll = async (t: TestApp, ...keys: string[]) => {
  for (const key of keys) await t.tap(key);
};
const payCash = async (t: TestApp, amount: string) => {
  await t.tap('PaymentType', 'Cash');
  await t.tap('Value', 'riyal');
  await tapAll(t, ...amount, 'ok', 'OK');
};
const books = async (t: TestApp, CustomerID: number) =>
  (
    await t.rows<{ held: number; advance: number; balance: number }>(
      `SELECT (SELECT TOTAL(TotalCashValue) FROM bfrdRemainingCashSettlement) AS held,
        (SELECT TOTAL(AdvanceNoteRemainingVal) FROM bfrdAdvanceNote WHERE CustomerID = ?1) AS advance,
        (SELECT CustomerPLBalance FROM bfrdCustomer WHERE CustomerID = ?1) AS balance`,
      CustomerID,
    )
  )[0]!;

test('money in advance is in the hand of the salesman, and the customer can pay with it', async () => {
  const { CustomerID, t } = await open();
  const before = await books(t, CustomerID);
  await t.tap('Confirm');
  expect(t.message()).toBe('TotalAdvanceNoteLessOREqualZero');
  await t.tap('ok');
  await payCash(t, '300');
  await tapAll(t, 'Confirm', 'yes');
  const after = { ...before, held: before.held + 300, advance: before.advance + 300 };
  expect(await books(t, CustomerID)).toEqual(after);
  await t.run(() => t.app.sync.fullSync());
  expect(await books(t, CustomerID)).toEqual(after);
  expect(await t.company.uploaded('bfruAdvanceNoteDetail')).toMatchObject([
    { PaymentType: 1, PaymentVal: 300 },
  ]);
});

test('what the company owes him is spent once', async () => {
  const { CustomerID, t } = await open();
  await t.app.data.transaction((tx) =>
    tx.executeSql('UPDATE bfrdCustomer SET CustomerPLBalance = 150 WHERE CustomerID = ?', [CustomerID]),
  );
  await t.run(() => t.app.core.removePanel(t.app.core.activePanel!));
  await t.open('sales-advancedpayment');
  await t.tap('PaymentType', 'Customer balance');
  await tapAll(t, '1', '5', '1', 'ok');
  expect(t.message()).toBe('ExceedCustomerBalance');
  await tapAll(t, 'ok', 'rest', 'ok', 'Confirm', 'yes');
  expect(await books(t, CustomerID)).toMatchObject({ balance: 0 });
});

test('a salesman who carries too much cash asks for an approval', async () => {
  const { t } = await open({ SalesmanMaxFieldCashVal: 100 });
  await payCash(t, '500');
  await t.tap('Confirm');
  await t.approve('NEGLECTSETTELE');
  await t.tap('yes');
  expect(await t.rows('SELECT AdvanceNotePaymentVal FROM bfruAdvanceNoteHeader')).toEqual([
    { AdvanceNotePaymentVal: 500 },
  ]);
});
