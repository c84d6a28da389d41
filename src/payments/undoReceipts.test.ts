/*
 * Checks what becomes of an invoice's payment when the payment is delayed after the sale, and when
 * that has to be refused. Each test starts a device with a small company of its own, sells for
 * 11.50, and then compares sums read straight from the database. A refusal is told by its name,
 * while a delay that went through gives undefined. The steps within a test build on each other, as
 * every sum depends on what was saved before it.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../sandbox/company.ts';
import { MortalDevice } from '../../tests/faults/MortalDevice.ts';
import { saveAgreed } from '../../tests/faults/saveAgreed.ts';
import { CustomerID, smallCompany } from '../../tests/faults/smallCompany.ts';
import { toTolkaString } from '../base/dates.ts';
import { heldLines, moneyHandedOn } from '../core/product/heldMoney.ts';
import { post } from '../core/product/ledger.ts';
import { testVoucher } from '../sales/model/testVoucher.ts';
import { CASH, GEIDEA, HALA, LOYALTY_POINTS } from '../ui/payment/paymentKinds.ts';
import type { PaymentLine } from '../ui/payment/paymentOf.ts';
import { writeDelay } from './cash-invoices/delayPayment.ts';
import { collectAll } from './testCollection.ts';

/**
 * Nothing is shared between tests: each call creates the company anew and downloads its data
 * before anything is sold.
 */
async function start() {
  const device = new MortalDevice({ company: createCompany({ data: smallCompany }) });
  await device.start();
  const { app } = device;
  await app.sync.firstDownload();
  const sum = async (query: string) => {
    // The query lands between SELECT and AS, so a whole SELECT has to be passed in parentheses;
    // otherwise `AS v` would name its table and not the value.
    const [row] = await app.data.transaction((tx) =>
      tx.getData<{ v: number }, []>({ text: `SELECT ${query} AS v` }),
    );
    return row!.v;
  };
  return {
    app,
    sum,
    /** A cash invoice for 11.50. */
    async sell(...payments: Partial<PaymentLine>[]) {
      const { voucher, lines } = testVoucher(app);
      voucher.enter(lines[0]!, 'Invoice', { ItemQty: 8 });
      const { CurrencyID } = voucher.terms;
      // `...one` comes last, so a test names only what differs: `{ Value: 4.5 }` is a cash
      // payment, and a `PaymentTypeID` of its own replaces `CASH`.
      voucher.change({
        payments: payments.map((one) => ({ PaymentTypeID: CASH, CurrencyID, Checked: 1, ...one })),
      });
      return (await saveAgreed(app, voucher))!.numbers.invoice!;
    },
    /** Nothing, or what the user was told. */
    delay: ({ VouNumber: InvoiceNumber, VouTypeID: InvoiceType }: { VouTypeID: number; VouNumber: string }) =>
      app.tolka
        .saveDocument(async (tx, save) => {
          await writeDelay(app, tx, save, { InvoiceType, InvoiceNumber });
          return true;
        })
        .then(
          () => undefined,
          (error) => String(error).match(/Refused: (\w+)/)?.[1],
        ),
  };
}

/**
 * TOTAL gives 0 where SUM would give null, so these sums can be compared even when a table has no
 * rows.
 */
const OWED = 'TOTAL(InvoiceTotalVal - InvoicePaidVal - NewPaymentVal) FROM bfrdInvoiceAging';
const IN_ADVANCE = 'TOTAL(AdvanceNoteRemainingVal) FROM bfrdAdvanceNote';
const POINTS = 'TOTAL(PointValue) FROM bfrdLoyaltyProgramCustomerPointBalance';

test('points that have paid an invoice come back, once', async () => {
  const { app, delay, sell, sum } = await start();
  const before = await sum(`(SELECT ${POINTS})`);
  // 7 in points and 4.50 in cash make up the 11.50 of the invoice.
  const sale = await sell({ PaymentTypeID: LOYALTY_POINTS, Value: 7 }, { Value: 4.5 });
  expect(await sum(`(SELECT ${POINTS})`)).toBe(before - 7);
  await delay(sale);
  expect([await sum(`(SELECT ${POINTS})`), await sum(`(SELECT ${OWED})`)]).toEqual([before, 11.5]);
  // The delay has already given the 7 back. Were they returned again on cancelling, the balance
  // would be `before + 7`; the debt of 11.50 goes to 0.
  await app.sales.cancelVoucher(sale);
  expect([await sum(`(SELECT ${POINTS})`), await sum(`(SELECT ${OWED})`)]).toEqual([before, 0]);
});

test('money of a card stays where it is, and that of a gateway becomes an advance payment', async () => {
  const { app, delay, sell, sum } = await start();
  expect(await delay(await sell({ PaymentTypeID: GEIDEA, Value: 11.5 }))).toBe('InvoicePaidByCard');
  const attempt = {
    VoucherPaymentTransactionID: 'one',
    PaymentUniqueID: 'one',
    CustomerID,
    PaymentType: HALA,
    VoucherType: 3,
    VoucherNumber: '',
    PaymentVal: 11.5,
    PaymentTransactionStatusID: 2,
    PaymentRequestDate: '20270101120000000',
    PaymentResponseBody: '{}',
    _IsSettled: 0,
  };
  // Stored ahead of the sale, whose payment line refers to it by `attempt: 'one'`.
  await app.data.transaction((tx) => tx.insertData({ bfruVoucherPaymentTransaction: [attempt] }));
  expect(await delay(await sell({ PaymentTypeID: HALA, Value: 11.5, attempt: 'one' }))).toBeUndefined();
  // Whether this call itself fails is left open; the sums below tell what it has done.
  await app.sales.settlePayments(0).catch(() => {});
  expect(await sum(`(SELECT ${IN_ADVANCE})`)).toBe(11.5);
  // The advance payment is not set off against the invoice: 11.50 is owed while 11.50 stands in
  // advance.
  expect(await sum(`(SELECT ${OWED})`)).toBe(11.5);
});

test('an invoice stays paid once its cash was handed over', async () => {
  const { app, delay, sell } = await start();
  // Sold one after the other, which leaves 23 in cash. Handing on 11.50 below leaves 11.50.
  const [first, second] = [await sell({ Value: 11.5 }), await sell({ Value: 11.5 })];
  const deposit = { table: 'bfruCashHandInHeader', type: 1, number: 'deposit' };
  await app.data.transaction(async (tx) => {
    const [line] = heldLines(await app.tolka.getSettlementVouchersData(tx));
    await post(tx, moneyHandedOn(toTolkaString(app.core.getDate()), deposit, [{ line: line!, value: 11.5 }]));
  });
  // He still holds as much as one of them.
  expect([await delay(first), await delay(second)]).toEqual([undefined, 'PaidCashIsGone']);
  await expect(app.sales.mayCancel(second)).rejects.toThrow('PaidCashIsGone');
});

test('an invoice stays paid where the customer has spent on another phone what its payment had left over', async () => {
  const { app, delay, sell, sum } = await start();
  const sale = await sell({ Value: 11.5 });
  await delay(sale);
  // 20 pays the 11.50 that the delay made owing, and 8.50 is left over.
  await collectAll(app, CustomerID, 20);
  expect([await sum(`(SELECT ${OWED})`), await sum(`(SELECT ${IN_ADVANCE})`)]).toEqual([0, 8.5]);
  const spend = 'UPDATE bfrdAdvanceNote SET AdvanceNoteRemainingVal = AdvanceNoteRemainingVal ';
  // Stands in for the other phone: of the 8.50 only 3.50 remain, so the receipt can't be taken
  // back whole.
  await app.data.transaction((tx) => tx.executeSql(`${spend} - 5`));
  expect(await delay(sale)).toBe('CancelVoucherNotAllowed');
  // With 8.50 there again the same delay goes through, which also shows that the refused one left
  // nothing behind. The invoice is owed anew, and the advance payment goes with its receipt.
  await app.data.transaction((tx) => tx.executeSql(`${spend} + 5`));
  expect(await delay(sale)).toBeUndefined();
  expect([await sum(`(SELECT ${OWED})`), await sum(`(SELECT ${IN_ADVANCE})`)]).toEqual([11.5, 0]);
});
