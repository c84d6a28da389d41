/*
 * Takes money from receipts to a bank deposit or a collection by the company, and follows what the
 * salesman still holds. `collect` writes the receipts and posts them to the ledger, `open` then
 * shows the screen, and the cases tap through it as he would. What is left is read from the
 * device's tables, often again after a full synchronisation, since the company's figures must
 * agree with those the device worked out. Receipts have to exist before the screen opens, because
 * it sends them and reads the money while opening.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp, type TestAppOptions } from '../../../tests/app.ts';
import { moneyInHand, type ReceivedPayment } from '../../core/product/heldMoney.ts';
import { post } from '../../core/product/ledger.ts';
import { HandInKind } from '../../data/tables/cashTransfers.ts';

const cash = (PaymentVal: number, more = {}) => ({
  PaymentType: 1,
  PaymentNumber: '1',
  CurrencyID: 1,
  CurrConvRate: 1,
  BankID: null,
  PaymentVal,
  ...more,
});
/**
 * The number is the same unless given, so that two cheques can differ by their bank alone.
 */
const cheque = (PaymentVal: number, BankID: number, PaymentNumber = '10391_1') => ({
  ...cash(PaymentVal, { PaymentType: 2, PaymentNumber, BankID }),
});
const card = cash(50, { PaymentType: 4, PaymentNumber: '4417' });

/** A receipt for each customer who has paid. */
async function collect(t: TestApp, ...customers: ReceivedPayment[][]): Promise<void> {
  // Receipt and ledger entry belong together: the rows are what gets uploaded, the posting is what
  // makes the money count as held. The first customer is 101 with REC0, the second 102 with REC1.
  await t.app.data.transaction(async (tx) => {
    for (const [index, payments] of customers.entries()) {
      const number = { ReceiptType: 2, ReceiptNumber: `REC${index}` };
      const header = {
        ...number,
        ReceiptStatusID: 'A',
        ReceiptDate: '20260302090000000',
        CustomerID: 101 + index,
      };
      await tx.insertData({
        bfruReceiptHeader: [header],
        bfruReceiptDetail: payments.map((payment) => ({ ...number, ...payment })),
      });
      const receipt = { VouTypeID: 2, VouNumber: number.ReceiptNumber };
      await post(tx, moneyInHand(header.ReceiptDate, receipt, payments));
    }
  });
}

async function open(
  customers: ReceivedPayment[][],
  {
    code = 'sales-bankdeposit',
    settings,
  }: { code?: 'sales-bankdeposit' | 'sales-cashcollection' } & TestAppOptions = {},
) {
  const t = await startTestApp({ user: 'sami', settings });
  await collect(t, ...customers);
  await t.open(code);
  return t;
}
const tapAll = async (t: TestApp, ...keys: string[]) => {
  for (const key of keys) await t.tap(key);
};
async function chooseBranch(t: TestApp, name = 'Olaya'): Promise<void> {
  await t.tap('BankBranch');
  await t.pick(name);
}
/** What he holds: cash, then the other payments by their numbers. */
const held = async (t: TestApp) =>
  (
    await t.rows<{ number: string; value: number }>(
      `SELECT CASE PaymentType WHEN 1 THEN 'cash' ELSE PaymentNumber || ' ' || coalesce(BankID, '') END AS number,
        TOTAL(TotalCurrencyValue) AS value FROM bfrdCashSettlementVouchers GROUP BY 1 HAVING value <> 0 ORDER BY 1 DESC`,
    )
  ).map(({ number, value }) => `${number.trim()}: ${value}`);
/**
 * These totals are kept in a table of their own, so they are compared beside `held` to see that
 * both go down by the same amount.
 */
const sums = (t: TestApp) =>
  t.rows('SELECT TotalCashValue AS cash, TotalChecksValue AS cheques FROM bfrdRemainingCashSettlement');

test('of 160 in cash 100 are deposited: 60 are left, also after a synchronisation', async () => {
  const t = await open([[cash(100)], [cash(60)]]);
  // The company knows of the receipts by now.
  expect(await t.company.uploaded('bfruReceiptHeader')).toHaveLength(2);
  await tapAll(t, 'Deposited', '1', '0', '0', 'ok');
  await t.tap('Save');
  expect(t.message()).toBe('PleaseChooseBank');
  await t.tap('ok');
  // Only the branch is tapped. Its bank is filled in from it, which is why the header below has
  // `BankID` 1.
  await chooseBranch(t);
  await tapAll(t, 'Notes');
  await t.type('PaymentNote', 'bag 7');
  await tapAll(t, 'ok', 'Save');
  expect(t.shown()).toContain('Desert Bank · Olaya');
  await t.tap('yes');
  expect(t.app.core.activePanel!.type).toBe('home');
  // The state is checked three times: as the device left it, after one full synchronisation and
  // after a second. A deposit subtracted twice would leave less than 60.
  for (const _ of ['here', 'with new data', 'and again']) {
    expect(await held(t)).toEqual(['cash: 60']);
    expect(await sums(t)).toEqual([{ cash: 60, cheques: 0 }]);
    await t.run(() => t.app.sync.fullSync());
  }
  const [header] = await t.company.uploaded('bfruCashHandInHeader');
  expect(header).toMatchObject({
    CashHandInKindID: HandInKind.bank,
    BankID: 1,
    BankBranchID: 10,
    CashHandInTotalValue: 100,
    CashHandInNote: 'bag 7',
  });
});

test('of two cheques with one number the chosen one goes, and cards are not for the bank', async () => {
  const t = await open([[cheque(240, 1), card], [cheque(80, 2)]]);
  expect(t.shown()).not.toContain('4417');
  await chooseBranch(t);
  // Both rows read 10391_1, so the bank's name picks the one of 80.
  await t.tap('TotalCurrencyValue', 'Palm Bank');
  await tapAll(t, 'Save', 'yes');
  for (const _ of ['here', 'with new data']) {
    // The card was not offered for the deposit, but he still holds its 50.
    expect(await held(t)).toEqual(['4417: 50', '10391_1 1: 240']);
    expect(await sums(t)).toEqual([{ cash: 0, cheques: 240 }]);
    await t.run(() => t.app.sync.fullSync());
  }
  // REC1 brought in the cheque that has gone to the bank, so the receipt can no longer be
  // cancelled.
  expect(await t.run(() => t.app.sales.cancelVoucher({ VouTypeID: 2, VouNumber: 'REC1' }))).toMatchObject({});
  expect(t.message()).toBe('PaymentHandedOn');
});

test('foreign cash is counted in the own currency, and leaves by what is on its notes', async () => {
  // 375 in the own currency at a rate of 100 / 375 are 100 dollars. The 150 typed below are own
  // currency too, that is 150 × 100 / 375 = 40 dollars, which leaves 60 dollars worth 225.
  const dollars = cash(375, { CurrencyID: 2, CurrConvRate: 100 / 375 });
  const t = await open([[cash(100), dollars]]);
  await chooseBranch(t);
  await t.tap('Deposited', 'USD');
  await tapAll(t, '1', '5', '0', 'ok', 'Save', 'yes');
  await t.run(() => t.app.sync.fullSync());
  const left = await t.rows(
    `SELECT TOTAL(TotalPaymentValue) AS dollars, TOTAL(TotalCurrencyValue) AS value FROM bfrdCashSettlementVouchers WHERE CurrencyID = 2`,
  );
  expect(left).toEqual([{ dollars: 60, value: 225 }]);
});

test('nobody hands over more than he has, at the moment when it counts either', async () => {
  const t = await open([[cash(100)], [cash(60)]]);
  // 160.01 is a hundredth more than the 160 he holds.
  await tapAll(t, 'Deposited', '1', '6', '0', 'dot', '0', '1', 'ok');
  expect(t.message()).toBe('EnteredInvalidValue');
  await tapAll(t, 'ok', 'cancel', 'TotalCurrencyValue');
  await chooseBranch(t);
  await t.tap('Save');
  // A customer takes his payment back while the question is open.
  await t.app.data.transaction((tx) =>
    post(tx, moneyInHand('20260302090000000', { VouTypeID: 2, VouNumber: 'REC9' }, [cash(-60)])),
  );
  // The screen counted 160, but the ledger now has 100. The amount is checked again on
  // confirmation, and nothing is written.
  await t.tap('yes');
  expect(t.message()).toBe('HoldsLessCash');
  await t.tap('ok');
  expect(await t.rows('SELECT * FROM bfruCashHandInHeader')).toEqual([]);
  // The second attempt hands over the 100 that are left, so he ends with nothing.
  await tapAll(t, 'Save', 'yes');
  expect(await held(t)).toEqual([]);
});

test('a branch tells its bank, and another bank has other branches', async () => {
  const t = await open([[cash(100)]]);
  await chooseBranch(t, 'King Fahd Road');
  expect(t.shown()).toContain('Palm Bank');
  await t.tap('BankName');
  await t.pick('Desert Bank');
  // The branch chosen before belongs to Palm Bank, so changing the bank clears it; the list opened
  // next is narrowed to Desert Bank as well.
  expect(t.shown()).not.toContain('King Fahd Road');
  await t.tap('BankBranch');
  expect(t.shown()).not.toContain('King Fahd Road');
});

// `open` does not fit here, as the network has to go between collecting and opening. The receipt
// is still waiting, so the screen tries to send it, reports the failure and opens nevertheless.
test('without a network he deposits all the same', async () => {
  const t = await startTestApp({ user: 'sami' });
  await collect(t, [cash(100)]);
  t.isOnline = false;
  await t.open('sales-bankdeposit');
  expect(t.message()).toBe('InvalidConnection');
  await tapAll(t, 'ok', 'TotalCurrencyValue');
  await chooseBranch(t);
  await tapAll(t, 'Save', 'yes');
  t.isOnline = true;
  await t.run(() => t.app.sync.fullSync());
  expect(await held(t)).toEqual([]);
});

// With 1 the screen opens without a message; 2 and 9 refuse it and he stays at home.
test.each([
  [1, undefined, 'cashcollection'],
  [2, 'cashCollectionRestrictionMessage', 'home'],
  [9, 'cashCollectionRestrictionMessage', 'home'],
])(
  'with the restriction %s the company takes in money, or not',
  async (CashCollectionRestriction, message, screen) => {
    const t = await open([], { code: 'sales-cashcollection', settings: { CashCollectionRestriction } });
    expect([t.message(), t.app.core.activePanel!.type]).toEqual([message, screen]);
  },
);

test('a supervisor allows each collection, which takes payments of any kind', async () => {
  const t = await open([[cash(100), cheque(240, 1), card]], { code: 'sales-cashcollection' });
  await t.approve('ALLWCASHCOL');
  // Unlike the deposit, a collection offers the card, and it needs no bank.
  await t.tap('TotalCurrencyValue', '4417');
  await tapAll(t, 'Collection', 'yes');
  await t.run(() => t.app.sync.fullSync());
  expect(await held(t)).toEqual(['cash: 100', '10391_1 1: 240']);
  expect(await t.company.uploaded('bfruCashHandInHeader')).toMatchObject([
    { CashHandInKindID: HandInKind.company, BankID: null },
  ]);
  expect(await t.company.uploaded('bfruACReason')).toHaveLength(1);
  // The approval held for one collection, so opening the screen again asks for another.
  await t.open('sales-cashcollection');
  await t.approve('ALLWCASHCOL');
});

test('what was counted for the bank is there again after the app was killed, as long as he still holds it', async () => {
  const t = await open([[cash(100)], [cheque(40, 2)]]);
  await tapAll(t, 'Deposited', '7', '0', 'ok');
  await t.tap('TotalCurrencyValue', '10391');
  await chooseBranch(t);
  await t.restart();
  await t.signIn('sami');
  // Neither amounts nor branch are entered again. The 70 in cash, the cheque and the branch were
  // kept as he tapped, and saving them leaves 30.
  await tapAll(t, 'Save', 'yes');
  expect(await held(t)).toEqual(['cash: 30']);
  // It is saved: nothing of it comes back.
  await t.restart();
  await t.signIn('sami');
  expect(t.app.core.activePanel!.type).toBe('home');
});
