/*
 * Drives the advance payment page in a running test app, mostly by tapping its keys, and checks
 * the messages, the local tables and what the company was sent. Each test starts with `open`,
 * which visits a customer and opens the page. Amounts go in digit by digit, and a save is
 * `Confirm` followed by `yes`. Two tests hand payments straight to `advance.pay`, which takes
 * several lines at once.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp, type TestAppOptions } from '../../../tests/app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { readCustomerCard } from '../../ui/payment/customerStanding.ts';
import type { AdvancedPaymentController } from './AdvancedPaymentController.ts';

/**
 * The visit has to come first: the controller looks up `VisitCustomerID` and refuses the page
 * where it finds no customer.
 */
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
/**
 * The amount is spread into single keys, so '300' taps 3, 0 and 0. 'ok' and 'OK' are two different
 * keys.
 */
const payCash = async (t: TestApp, amount: string) => {
  await t.tap('PaymentType', 'Cash');
  await t.tap('Value', 'riyal');
  await tapAll(t, ...amount, 'ok', 'OK');
};
/**
 * `held` adds up the whole table, while `advance` and `balance` belong to the one customer. TOTAL
 * gives 0 where there are no rows, so the figures can be added to even before the first payment.
 */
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
  // A sync must neither count the 300 again nor lose them, so the same figures are expected after
  // it.
  await t.run(() => t.app.sync.fullSync());
  expect(await books(t, CustomerID)).toEqual(after);
  expect(await t.company.uploaded('bfruAdvanceNoteDetail')).toMatchObject([
    { PaymentType: 1, PaymentVal: 300 },
  ]);
});

test('what the company owes him is spent once', async () => {
  const { CustomerID, t } = await open();
  // This goes past the page, which has read its facts already, so `onPanelChange` has to be called
  // by hand below.
  await t.app.data.transaction((tx) =>
    tx.executeSql('UPDATE bfrdCustomer SET CustomerPLBalance = 150 WHERE CustomerID = ?', [CustomerID]),
  );
  // New data have come while the page is open.
  await t.run(() => t.app.core.activePanel!.onPanelChange!('synchronization', {}));
  await t.tap('PaymentType', 'Customer balance');
  // 151 is one more than the 150 he has.
  await tapAll(t, '1', '5', '1', 'ok');
  expect(t.message()).toBe('ExceedCustomerBalance');
  // `rest` puts in the 150 that are left, and saving takes them off: 150 - 150 = 0.
  await tapAll(t, 'ok', 'rest', 'ok', 'Confirm', 'yes');
  expect(await books(t, CustomerID)).toMatchObject({ balance: 0 });
});

test('a cheque in advance takes of the limit for cheques until it falls due', async () => {
  const { t } = await open();
  const { advance } = t.app.core.activePanel as AdvancedPaymentController;
  const limit = () =>
    t.app.data.transaction(
      async (tx) => (await readCustomerCard(t.app, tx, advance.customer)).CurrentCheckLimit,
    );
  const before = await limit();
  const cheque = { PaymentTypeID: 2, CurrencyID: 1, Checked: 1, BankID: 1 } as const;
  const dated = (CheckDate: string, number: string) => ({ ...cheque, CheckDate, Number: number, Value: 200 });
  const today = toTolkaString(t.app.core.getDate());
  // Both cheques are of 200, but the one dated today is due already. Only the one of 2099 lowers
  // the limit, so it falls by 200 and not by 400.
  await t.run(() => advance.pay([dated(today, '1'), dated('20990101000000000', '2')]));
  await tapAll(t, 'Confirm', 'yes');
  expect(await limit()).toBe(before - 200);
});

test('money that arrives later makes a note of its own, and no payment of 0 stands in the way of another', async () => {
  const { t } = await open({ DealingWithIndirectPaymentTypes: 1, AllowMixPaymentType: 0 });
  // Mixing is switched off, yet Hala is accepted next, because a payment of 0 does not count as a
  // way of paying.
  await payCash(t, '0');
  await t.tap('PaymentType', 'Hala');
  await tapAll(t, '5', '0', 'ok');
  expect(t.shown()).toContain('Hala 50.00');
  await t.tap('PaymentType', 'Cash');
  expect(t.message()).toBe('MixPaymentTypeNotAllowed');
  await t.tap('ok');

  await t.app.data.transaction((tx) =>
    tx.executeSql("UPDATE bfrdSetting SET Value = '1' WHERE SettingCode = 'AllowMixPaymentType'"),
  );
  // The setting was changed in the table only, so it is read in again. Mixing is now allowed in
  // general, and the refusal that follows comes from the separate rule for indirect payments.
  await t.run(() => t.app.data.transaction((tx) => t.app.tolka.initTolka(tx)));
  await t.tap('PaymentType', 'Bank transfer');
  expect(t.message()).toBe('MixInDirectPaymentNotAllowed');
});

test('nothing is paid in a currency whose rate nobody knows', async () => {
  const { t } = await open();
  await t.app.data.transaction((tx) => tx.executeSql('UPDATE bfrdCurrency SET CurrencyLastConvRate = 0'));
  await t.run(() => t.app.core.activePanel!.onPanelChange!('synchronization', {}));
  await t.tap('PaymentType', 'Cash');
  await t.tap('ValueInSelected', 'dollar');
  await tapAll(t, '5', 'ok');
  expect(t.message()).toBe('ZeroExchangeRate');
});

test('whoever carries too much asks for an approval: of cards first, then of transfers and cash', async () => {
  const settings = { SalesmanMaxCreditcardvaluelimit: 100, SalesmanMaxBankTransferWTLimit: 100 };
  const { t } = await open({ ...settings, SalesmanMaxFieldCashVal: 100 });
  // The page may be gone after a save, so it is opened again where another panel is active.
  const pay = async (Value: number, ...kinds: number[]) => {
    if (t.app.core.activePanel?.type !== 'advancedpayment') await t.open('sales-advancedpayment');
    const { advance } = t.app.core.activePanel as AdvancedPaymentController;
    const line = (PaymentTypeID: number) =>
      ({ PaymentTypeID, CurrencyID: 1, Checked: 1, Value, Number: '7' }) as const;
    await t.run(() => advance.pay(kinds.map(line)));
    await t.tap('Confirm');
  };
  // 60 of each kind stays below each limit of 100, so nothing has to be approved.
  await pay(60, 1, 3, 5);
  await t.tap('yes');
  // What does not count is not carried.
  await pay(60, 4);
  await t.tap('yes');
  // With the first round each kind now comes to 60 + 60 = 120, over its limit of 100, so three
  // approvals are due.
  await pay(60, 1, 3, 5);
  for (const operation of ['EXDMAXCCLMT', 'EXDMAXWTLMT', 'NEGLECTSETTELE']) await t.approve(operation);
  await t.tap('yes');
  // Three kinds of 60 make a note of 180, and the single one between them a note of 60.
  expect(await t.rows('SELECT AdvanceNotePaymentVal AS v FROM bfruAdvanceNoteHeader')).toEqual(
    [180, 60, 180].map((v) => ({ v })),
  );
});

test('whoever pays by wallet may pay another sum than was typed, and sees what is not sent yet', async () => {
  const { t } = await open();
  await t.tap('PaymentType', 'Wallet');
  // `AmountValue` opens the amount again before `Pay` was tapped, so the 300 can still become 250.
  await tapAll(t, '3', '0', '0', 'ok', 'AmountValue');
  // Nobody was asked for the 300.
  expect(t.shown()).not.toContain('Not known yet');
  await tapAll(t, '2', '5', '0', 'ok');
  expect(t.shown()).toContain('250.00');
  await tapAll(t, 'Pay', 'Confirm', 'yes');
  expect(await t.company.uploaded('PaymentLedger')).toMatchObject([{ Amount: 250 }]);
  expect(await t.rows('SELECT PaymentVal FROM bfruAdvanceNoteDetail')).toEqual([{ PaymentVal: 250 }]);

  await t.open('sales-advancedpayment');
  await t.tap('PaymentType', 'Wallet');
  await tapAll(t, '1', '0', 'ok');
  // The `s` flag lets the dot match line breaks, as the words and the amount may stand on
  // different lines.
  expect(t.shown()).toMatch(/not sent yet.*250.00/s);
});
