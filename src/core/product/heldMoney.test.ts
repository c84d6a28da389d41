/*
 * Posts receipts and a hand-in to the database of a test app, and compares what is held
 * afterwards, by lines and by sums. collected has to run first, as handOn takes its parts from the
 * lines that it leaves; COLLECTED and LEFT are what heldBy tells after each. receive and renew
 * play the company's side, which may know none, some or all of the documents. How cash is split
 * into payments is tested on plain lists.
 */
import { expect, test } from 'vitest';
import type { App } from '../../app.ts';
import type { SaveObject, Transaction } from '../../data/database/Transaction.ts';
import { contentOf, lastPosting, openRows, settlePostings } from '../../data/sync/upload/deviceRows.ts';
import {
  CASH,
  cashPayments,
  type HandedOn,
  type HeldLine,
  heldLines,
  moneyHandedOn,
  moneyInHand,
  ownValue,
  type SettlementVoucher,
} from './heldMoney.ts';
import { post, postAgain, unpost } from './ledger.ts';
import { POSTED, type Source } from './posting.ts';
import { download, startRules } from './testRules.ts';

const DATE = '20260302080000000';
const CHEQUE = 2;
const first = { VouTypeID: 2, VouNumber: 'REC1' };
const second = { VouTypeID: 2, VouNumber: 'REC2' };
const deposit: Source = { table: 'bfruCashHandInHeader', type: 1, number: 'deposit' };
const cash = (PaymentVal: number, PaymentNumber: string) => ({
  PaymentType: CASH,
  CurrencyID: 1,
  PaymentVal,
  PaymentNumber,
});
const cheque = (PaymentVal: number, BankID: number) => ({
  PaymentType: CHEQUE,
  CurrencyID: 1,
  PaymentVal,
  PaymentNumber: '10391_1',
  BankID,
});
/**
 * PaymentVal is in the base currency, and the rate leads to the payment's own: 375 * 100 / 375
 * makes 100 dollars.
 */
const dollars = {
  PaymentType: CASH,
  CurrencyID: 2,
  PaymentVal: 375,
  CurrConvRate: 100 / 375,
  PaymentNumber: '3',
};

/** Both sums of a company that has heard of nothing. */
const nothing: SaveObject = { bfrdCashSettlementVouchers: [], bfrdRemainingCashSettlement: [] };

const inOne = <Answer>(app: App, work: (tx: Transaction) => Promise<Answer>) => app.data.transaction(work);
const linesOf = (app: App): Promise<HeldLine[]> =>
  inOne(app, async (tx) => heldLines(await app.tolka.getSettlementVouchersData(tx)));

/** What he holds by its lines, and the sums of cash and cheques beside them. */
async function heldBy(app: App) {
  const [sums] = await inOne(app, (tx) =>
    tx.getData<{ cash: number; cheques: number }, []>({
      text: 'SELECT TOTAL(TotalCashValue) AS cash, TOTAL(TotalChecksValue) AS cheques FROM bfrdRemainingCashSettlement',
    }),
  );
  // A cheque that was handed on in full comes to 0, and such a line counts as not held.
  const lines = (await linesOf(app)).filter(({ TotalCurrencyValue }) => TotalCurrencyValue !== 0);
  return [
    ...lines.map(({ PaymentType, TotalCurrencyValue: value, VoucherNumber }) =>
      PaymentType === CASH ? value : `${VoucherNumber} ${value}`,
    ),
    sums,
  ];
}

/** Two customers have paid 100 and 60 in cash, and both with a cheque of the same number; one has paid in dollars as well. */
async function collected(): Promise<App> {
  const app = await startRules(nothing);
  await inOne(app, async (tx) => {
    await tx.insertData({
      bfruReceiptHeader: [first, second].map(({ VouNumber, VouTypeID }) => ({
        ReceiptType: VouTypeID,
        ReceiptNumber: VouNumber,
        ReceiptStatusID: 'A',
      })),
    });
    await post(tx, [
      ...moneyInHand(DATE, first, [cash(100, '1'), cheque(240, 1)]),
      ...moneyInHand(DATE, second, [cash(60, '2'), cheque(80, 2), dollars]),
    ]);
  });
  return app;
}
/**
 * The sums run over both currencies in the base currency: 100 + 60 + 375 = 535 in cash, and 240 +
 * 80 = 320 in cheques.
 */
const COLLECTED = [160, 375, 'REC1 240', 'REC2 80', { cash: 535, cheques: 320 }];

/** 100 in cash, 150 of the dollars and the second cheque. */
async function handOn(app: App): Promise<HandedOn[]> {
  // The list is sorted by PaymentType, so both lines of cash come before the cheques. The third
  // line, the cheque of REC1, is passed over and stays.
  const [riyals, foreign, , other] = await linesOf(app);
  const handed = [
    { line: riyals!, value: 100 },
    { line: foreign!, value: 150 },
    { line: other!, value: 80 },
  ];
  await inOne(app, async (tx) => {
    await tx.insertData({
      bfruCashHandInHeader: [{ CashHandInKindID: 1, CashHandInID: deposit.number, CashHandInStatusID: 'A' }],
    });
    await post(tx, moneyHandedOn(DATE, deposit, handed));
  });
  return handed;
}
/**
 * 160 - 100 and 375 - 150 remain, so cash falls by 250 to 285. The cheque of 80 is gone whole.
 */
const LEFT = [60, 225, 'REC1 240', { cash: 285, cheques: 240 }];

/** The company has received the rows of these tables. */
const receive = (app: App, ...tables: string[]) =>
  inOne(app, async (tx) => {
    const rows = (await openRows(tx)).filter(({ table }) => tables.includes(table));
    await settlePostings(tx, contentOf(rows), await lastPosting(tx));
  });
/**
 * A download brings the company's state, so the device's own postings have to be laid over it
 * afterwards.
 */
async function renew(app: App, rows: SaveObject): Promise<void> {
  await download(app, rows);
  await inOne(app, (tx) => postAgain(app, tx, POSTED));
}
/** The company's data as the device has them now. */
const asHere = (app: App) =>
  inOne(app, async (tx) => ({
    bfrdCashSettlementVouchers: await tx.getData<object, []>({
      text: 'SELECT * FROM bfrdCashSettlementVouchers',
    }),
    bfrdRemainingCashSettlement: await tx.getData<object, []>({
      text: 'SELECT * FROM bfrdRemainingCashSettlement',
    }),
  }));

test('cash of a currency is one line, and what is handed on of it is missing there alone', async () => {
  const app = await collected();
  expect(await heldBy(app)).toEqual(COLLECTED);
  const [, foreign] = await handOn(app);
  // 150 at the rate of 100 / 375 are 40 dollars, which leaves 60 of the 100.
  expect(ownValue(foreign!)).toBe(40);
  expect(await heldBy(app)).toEqual(LEFT);
  expect((await linesOf(app)).find(({ CurrencyID }) => CurrencyID === 2)?.TotalPaymentValue).toBe(60);
});

// In the third case 130 uses up the 100 and 30 of the 60, so 30 is left. In the last one 20 can't
// cover 50, and the shortage of 30 is the answer.
test.each([
  [
    [100, 60],
    [100, 60],
  ],
  [
    [100, -30, 60],
    [70, 60],
  ],
  [[100, 60, -130], [30]],
  [[0.1, 0.2, -0.3], [0]],
  [[20, -50], [-30]],
])('cash of %j comes from payments of %j', (values, left) => {
  const held = values.map((TotalCurrencyValue) => ({ PaymentType: CASH, CurrencyID: 1, TotalCurrencyValue }));
  const others = { PaymentType: CHEQUE, CurrencyID: 1, TotalCurrencyValue: 5 };
  expect(cashPayments([...held, others] as SettlementVoucher[], 1)).toEqual(left);
});

test('a cheque that is gone keeps its receipt; once it is back, that can be cancelled', async () => {
  const app = await collected();
  await handOn(app);
  // The hand-in builds on the cheque of this receipt, so taking the receipt back is refused and
  // nothing may change.
  expect(await inOne(app, (tx) => unpost(app, tx, [second]))).toBe(false);
  expect(await heldBy(app)).toEqual(LEFT);
  expect(await inOne(app, (tx) => unpost(app, tx, [{ VouTypeID: 1, VouNumber: deposit.number }]))).toBe(true);
  expect(await heldBy(app)).toEqual(COLLECTED);
  expect(await inOne(app, (tx) => unpost(app, tx, [second]))).toBe(true);
  // The second receipt took its 60, the dollars and the cheque of 80 with it.
  expect(await heldBy(app)).toEqual([100, 'REC1 240', { cash: 100, cheques: 240 }]);
});

test('a download brings back nothing that was handed on, whatever the company has heard of by then', async () => {
  const app = await collected();
  const before = await asHere(app);
  await handOn(app);
  const after = await asHere(app);
  await renew(app, nothing);
  expect(await heldBy(app)).toEqual(LEFT);
  await receive(app, 'bfruReceiptHeader');
  // The company knows the receipts by now, but not the hand-in: only that may still be taken off,
  // and no receipt may count twice.
  await renew(app, before);
  expect(await heldBy(app)).toEqual(LEFT);
  await receive(app, 'bfruCashHandInHeader');
  // Here it knows both, and taking the deposit off again would leave too little.
  await renew(app, after);
  expect(await heldBy(app)).toEqual(LEFT);
});
