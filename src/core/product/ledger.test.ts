import { expect, test } from 'vitest';
import type { App } from '../../app.ts';
import type { SaveObject, Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { contentOf, lastPosting, openRows, settlePostings } from '../../data/sync/upload/deviceRows.ts';
import { dayWork } from './dayCounters.ts';
import { moneyInHand } from './heldMoney.ts';
import { post, postAgain, unpost } from './ledger.ts';
import { overspent, owed, paid, spentNotes } from './money.ts';
import { POSTED } from './posting.ts';
import { download, startRules } from './testRules.ts';

const CUSTOMER = 7;
const DATE = '20260302080000000';
const invoice = { VouTypeID: 5, VouNumber: 'CRD1' };
const receipt = { VouTypeID: 2, VouNumber: 'REC1' };
const later = { VouTypeID: 2, VouNumber: 'REC2' };
const debt = {
  InvoiceType: 5,
  InvoiceNumber: 'CRD1',
  CustomerID: CUSTOMER,
  InvoiceDate: DATE,
  InvoiceDueDate: DATE,
  InvoiceTotalVal: 100,
  InvoicePaidVal: 40,
  PaymentStatusID: 'N',
};
const payment = (PaymentType: number, PaymentVal: number, PaymentNumber = '') => ({
  PaymentType,
  PaymentVal,
  PaymentNumber,
  CurrencyID: 1,
});
const payments = [payment(1, 25), payment(69, 15, 'ADV1')];

/** As the company knows it: the customer owes 10, and has paid 50 in advance. */
const company: SaveObject = {
  bfrdCustomer: [{ CustomerID: CUSTOMER, CustomerBalance: 10 }],
  bfrdAdvanceNote: [{ CustomerID: CUSTOMER, AdvanceNoteNumber: 'ADV1', AdvanceNoteRemainingVal: 50 }],
  bfrdInvoiceAging: [],
  bfrdRemainingCashSettlement: [{ CurrencyID: 1, TotalCashValue: 5, TotalChecksValue: 0 }],
  bfrdDashboard: [
    { DashboardKey: 'TodaySales', DashboardValue: '3', DashboardValueType: 'float', CustomerID: null },
  ],
};

/** The same with the sale. */
const companyWithSale: SaveObject = {
  bfrdCustomer: [{ CustomerID: CUSTOMER, CustomerBalance: 70 }],
  bfrdAdvanceNote: [{ CustomerID: CUSTOMER, AdvanceNoteNumber: 'ADV1', AdvanceNoteRemainingVal: 35 }],
  bfrdInvoiceAging: [{ ...debt, NewPaymentVal: 0 }],
  bfrdRemainingCashSettlement: [{ CurrencyID: 1, TotalCashValue: 30, TotalChecksValue: 0 }],
  bfrdDashboard: [
    { DashboardKey: 'TodaySales', DashboardValue: '103', DashboardValueType: 'float', CustomerID: null },
  ],
};
const NOW = new Date(2026, 2, 2, 12);

const inOne = <Answer>(app: App, work: (tx: Transaction) => Promise<Answer>) => app.data.transaction(work);

/** 100 sold on credit, of which 25 are paid in cash, and 15 with what was paid in advance. */
async function sell(): Promise<App> {
  const app = await startRules(company);
  app.core.getDate = () => NOW;
  await inOne(app, async (tx) => {
    await tx.insertData({
      bfruInvoiceHeader: [{ InvoiceType: 5, InvoiceNumber: 'CRD1', InvoiceStatusID: 'A' }],
      bfruInvoiceAging: [debt],
      bfruReceiptHeader: [{ ReceiptType: 2, ReceiptNumber: 'REC1', ReceiptStatusID: 'A' }],
    });
    await post(tx, [
      ...owed(app, { ...debt, InvoiceNearDueDate: null }),
      ...moneyInHand(DATE, receipt, payments),
      ...spentNotes(receipt, CUSTOMER, payments),
      ...dayWork(DATE, { invoice, receipt }, { sold: 100, payments }),
    ]);
  });
  return app;
}

/** The customer pays 20 of it later. */
const collect = (app: App) =>
  inOne(app, async (tx) => {
    await tx.insertData({
      bfruReceiptHeader: [{ ReceiptType: 2, ReceiptNumber: 'REC2', ReceiptStatusID: 'A' }],
    });
    const collected = [{ InvoiceType: 5, InvoiceNumber: 'CRD1', InvoiceTotalPaidVal: 20 }];
    await post(tx, [...paid(app, later, CUSTOMER, collected), ...moneyInHand(DATE, later, [payment(1, 20)])]);
  });

/** Documents on their way to the company, with what they had posted by then. */
const send = (app: App, ...tables: string[]) =>
  inOne(app, async (tx) => {
    const rows = (await openRows(tx)).filter(({ table }) => tables.includes(table));
    return { content: contentOf(rows), last: await lastPosting(tx) };
  });
const receive = (app: App, { content, last }: Awaited<ReturnType<typeof send>>) =>
  inOne(app, (tx) => settlePostings(tx, content, last));
const uploaded = async (app: App, ...tables: string[]) => receive(app, await send(app, ...tables));

async function renew(app: App, now = NOW, rows = company): Promise<void> {
  app.core.getDate = () => now;
  await download(app, rows);
  await inOne(app, (tx) => postAgain(app, tx, POSTED));
}

/** What he owes by his balance and by his invoices, has in advance, and the salesman in hand; what was sold today. */
async function books(app: App): Promise<number[]> {
  const sums = [
    'SELECT TOTAL(CustomerBalance) FROM bfrdCustomer',
    'SELECT TOTAL(InvoiceTotalVal - InvoicePaidVal - NewPaymentVal) FROM bfrdInvoiceAging',
    'SELECT TOTAL(AdvanceNoteRemainingVal) FROM bfrdAdvanceNote',
    'SELECT TOTAL(TotalCashValue) FROM bfrdRemainingCashSettlement',
    "SELECT TOTAL(DashboardValue) FROM bfrdDashboard WHERE DashboardKey = 'TodaySales'",
  ];
  const [row] = await inOne(app, (tx) =>
    tx.getData<object, []>({
      text: `SELECT ${sums.map((sum, index) => `(${sum}) AS s${index}`).join(', ')}`,
    }),
  );
  return Object.values(row!);
}

const AS_SENT = [10, 0, 50, 5, 3];
const SOLD = [70, 60, 35, 30, 103];

test('what the company has not received counts again after each download', async () => {
  const app = await sell();
  expect(await books(app)).toEqual(SOLD);
  for (const _ of [1, 2]) await renew(app);
  expect(await books(app)).toEqual(SOLD);
  // The figures of the day begin anew, all else stays.
  await renew(app, new Date(2026, 2, 3, 8));
  expect(await books(app)).toEqual([...SOLD.slice(0, 4), 3]);
  await uploaded(app, 'bfruInvoiceHeader', 'bfruInvoiceAging', 'bfruReceiptHeader');
  await renew(app);
  expect(await books(app)).toEqual(AS_SENT);
});

test('a payment that the company has counts again as long as it lacks the invoice', async () => {
  const app = await sell();
  await collect(app);
  await uploaded(app, 'bfruReceiptHeader');
  await renew(app);
  expect(await books(app)).toEqual([50, 40, 50, 5, 103]);
  // In time the receipts leave the device.
  await inOne(app, (tx) => tx.executeSql('DELETE FROM bfruReceiptHeader'));
  for (const _ of [1, 2]) await renew(app);
  expect(await books(app)).toEqual([50, 40, 50, 5, 103]);
});

test('a cancelled sale has never been, unless others have built on it', async () => {
  const app = await sell();
  expect(await inOne(app, (tx) => unpost(app, tx, [invoice, receipt]))).toBe(true);
  expect(await books(app)).toEqual(AS_SENT);
  await renew(app);
  expect(await books(app)).toEqual(AS_SENT);

  const other = await sell();
  await collect(other);
  const before = await books(other);
  expect(await inOne(other, (tx) => unpost(other, tx, [invoice, receipt]))).toBe(false);
  expect(await books(other)).toEqual(before);
  expect(await inOne(other, (tx) => unpost(other, tx, [later]))).toBe(true);
  expect(await inOne(other, (tx) => unpost(other, tx, [invoice, receipt]))).toBe(true);
  expect(await books(other)).toEqual(AS_SENT);
});

test('a sale that was cancelled on its way to the company is taken off its data until it hears of that', async () => {
  const app = await sell();
  const tables = ['bfruInvoiceHeader', 'bfruInvoiceAging', 'bfruReceiptHeader'];
  const sent = await send(app, ...tables);
  await inOne(app, (tx) => unpost(app, tx, [invoice, receipt]));
  await receive(app, sent);
  for (const _ of [1, 2]) await renew(app, NOW, companyWithSale);
  expect(await books(app)).toEqual(AS_SENT);
  await uploaded(app, ...tables);
  await renew(app);
  expect(await books(app)).toEqual(AS_SENT);
});

test('what the company has cancelled itself is gone before its next data come, with whatever was paid for it', async () => {
  const app = await sell();
  await collect(app);
  await uploaded(app, 'bfruInvoiceHeader', 'bfruInvoiceAging', 'bfruReceiptHeader');
  await inOne(app, (tx) => unpost(app, tx, [invoice, receipt], { isCancelledThere: true }));
  // The money for nothing is still in the salesman's hand.
  const left = [10, 0, 50, 25, 3];
  expect(await books(app)).toEqual(left);
  const cash = [{ CurrencyID: 1, TotalCashValue: 25, TotalChecksValue: 0 }];
  await renew(app, NOW, { ...company, bfrdRemainingCashSettlement: cash });
  expect(await books(app)).toEqual(left);
  await inOne(app, (tx) => unpost(app, tx, [later]));
  expect(await books(app)).toEqual(AS_SENT);
});

test('more than there is of an advance payment is noticed', async () => {
  const app = await sell();
  const spend = (value: number, number = 'ADV1') =>
    inOne(app, async (tx) => {
      const spent = spentNotes(later, CUSTOMER, [payment(69, value, number)]);
      await post(tx, spent);
      return overspent(tx, spent);
    });
  expect([await spend(35), await spend(0.01), await spend(1, 'gone')]).toEqual([false, true, true]);
});

test('work of a version without a ledger counts like any other', async () => {
  const app = await startRules(company);
  await inOne(app, (tx) =>
    tx.insertData({
      bfruInvoiceHeader: [
        {
          InvoiceType: 5,
          InvoiceNumber: 'CRD1',
          InvoiceStatusID: 'A',
          InvoiceTotalVal: 100,
          InvoiceDate: debt.InvoiceDate,
        },
      ],
      bfruInvoiceAging: [debt],
      bfruReceiptHeader: [
        {
          ReceiptType: 2,
          ReceiptNumber: 'REC1',
          ReceiptStatusID: 'A',
          ReceiptDate: debt.InvoiceDate,
          CustomerID: CUSTOMER,
          DocumentType: 5,
          DocumentNumber: 'CRD1',
        },
      ],
      bfruReceiptDetail: payments.map((one) => ({ ReceiptType: 2, ReceiptNumber: 'REC1', ...one })),
      bfruReceiptInvoice: [
        {
          ReceiptType: 2,
          ReceiptNumber: 'REC1',
          InvoiceType: 5,
          InvoiceNumber: 'CRD1',
          InvoiceTotalPaidVal: 40,
        },
      ],
    }),
  );
  await inOne(app, (tx) => app.tolka.countWaitingWork(tx));
  expect(await books(app)).toEqual(AS_SENT);
  await renew(app);
  expect(await books(app)).toEqual(SOLD);
});

test('what an earlier ledger did not keep is added to it once, and what the company has by then is not counted again', async () => {
  const app = await startRules(company);
  const technician = { bfrdCustomerUser: [{ CustomerUserID: 1, NoOfRedeemedCoupons: 20 }] };
  const redemption = (CouponRedeemNumber: string, _IsUploaded: 0 | 1) => ({
    CouponRedeemType: 30,
    CouponRedeemNumber,
    CouponRedeemStatusID: 'A',
    _IsUploaded,
    CustomerUserID: 1,
    NoOfCoupons: 3,
  });
  await inOne(app, async (tx) => {
    tx.setSetting('hasLedger', 1);
    await tx.insertData({
      bfruCouponRedeemHeader: [redemption('CPN1', 1), redemption('CPN2', 0)],
      bfruReceiptHeader: [{ ReceiptType: 2, ReceiptNumber: 'REC1', _IsUploaded: 1 }],
    });
    await post(tx, moneyInHand(DATE, receipt, payments));
  });
  for (const _ of [1, 2]) {
    await download(app, { ...company, ...technician });
    await inOne(app, (tx) =>
      app.tolka.countWaitingWork(tx, ['bfrdCustomerUser', 'bfrdRemainingCashSettlement']),
    );
  }
  expect(await books(app)).toEqual(AS_SENT);
  const coupons = sql<{ NoOfRedeemedCoupons: number }>`SELECT NoOfRedeemedCoupons FROM bfrdCustomerUser`;
  expect(await inOne(app, (tx) => tx.getData(coupons))).toEqual([{ NoOfRedeemedCoupons: 17 }]);
});

test('what the salesman held before there was a list of it is on it', async () => {
  const app = await startRules(company);
  const received = { ReceiptType: 2, ReceiptStatusID: 'A', ReceiptDate: DATE };
  await inOne(app, async (tx) => {
    tx.setSetting('hasLedger', 2);
    await tx.insertData({
      bfruReceiptHeader: ['REC1', 'REC2'].map((ReceiptNumber, _IsUploaded) => ({
        ...received,
        ReceiptNumber,
        _IsUploaded,
      })),
      bfruReceiptDetail: ['REC1', 'REC2'].map((ReceiptNumber) => ({
        ...payment(3, 25, '7'),
        ReceiptType: 2,
        ReceiptNumber,
        CurrConvRate: 1,
      })),
    });
  });
  const held = () =>
    inOne(app, async (tx) => {
      await app.tolka.countWaitingWork(tx);
      return (await app.tolka.getSettlementVouchersData(tx)).map(({ VoucherNumber }) => VoucherNumber);
    });
  // The company sends the others.
  expect([await held(), await held()]).toEqual([['REC1'], ['REC1']]);
});

test('which returns the downloaded data count is taken over from an earlier version', async () => {
  const app = await startRules();
  const returns = [1, 1, 0, 1].map((_IsUploaded, index) => ({
    ReturnType: 3,
    ReturnNumber: `RET${index + 1}`,
    ReturnStatusID: 'A',
    _IsUploaded,
    ReturnDate: debt.InvoiceDate,
    ReturnTotalVal: 5,
  }));
  await inOne(app, async (tx) => {
    await tx.insertData({ bfruReturnHeader: returns });
    tx.setSetting('CountedReturns', JSON.stringify({ since: 3, left: ['3/RET2', '3/RET3'] }));
  });
  await inOne(app, (tx) => app.tolka.countWaitingWork(tx));
  const counted = sql<{
    ReturnNumber: string;
  }>`SELECT ReturnNumber FROM bfruReturnHeader WHERE _IsCounted = 1`;
  expect(await inOne(app, (tx) => tx.getData(counted))).toEqual([{ ReturnNumber: 'RET1' }]);
});
