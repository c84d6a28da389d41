/*
 * Prints receipts, payment slips, advance notes and credit notes on a test device, and compares
 * what the papers say with the rows that were saved. `sell` brings a sale up to its payment; from
 * there a test either enters payments drawn from a seed or pays by card. What was saved is read
 * with plain SQL and not with the statements of `receipts.ts`, so that a mistake there cannot hide
 * on both sides. `paperOf` gives the request that a print leads to, and the tests look into its
 * `printData`. The order of the taps matters, as each one needs the screen that the one before has
 * opened.
 */
import { expect, test, vi } from 'vitest';
import { startTestApp, type TestApp, type TestAppOptions } from '../../tests/app.ts';
import { Random } from '../../tests/faults/random.ts';
import { sumOf } from '../base/arrays.ts';
import { TestPrinter } from '../platform/device/standIns.ts';
import type { InvoiceController } from '../sales/voucher/InvoiceController.ts';
import { screenOf, tapAll } from '../sales/voucher/testScreen.ts';
import { CASH, CHEQUE, CREDIT_CARD, WIRE_TRANSFER } from '../ui/payment/paymentKinds.ts';
import type { PaymentLine } from '../ui/payment/paymentOf.ts';
import type { PrintRequest, PrintRow } from './printData.ts';
import { paperOf } from './testPaper.ts';

// To search for longer: ROUNDS=200 npx vitest run printing/receipts. To repeat a failure: SEED=… with its number.
const { ROUNDS = '6', SEED = '1' } = process.env;

const [RIYAL, DOLLAR] = [1, 2];

/** A customer who may buy on credit has services for 230 before him, and is about to pay. */
async function sell(t: TestApp): Promise<InvoiceController> {
  // The order makes every round sell to the same customer, so what he owes grows from round to
  // round on the shared device.
  const customers =
    'SELECT CustomerID FROM bfrdCustomer WHERE PaymentMethodID = 3 ORDER BY CustomerID LIMIT 1';
  const [customer] = await t.rows<{ CustomerID: number }>(customers);
  await t.open('sales-invoice', customer!);
  const screen = screenOf(t);
  const line = screen.itemStore.find(({ ItemNameLan1 }) => ItemNameLan1 === 'Dispenser cleaning')!;
  // Price and discounts are given here so that the amount does not hang on the price list: 4 at 50
  // are 200, and what comes on top makes it the 230 that the tests count on.
  const price = { ItemPriceUnit1: 50, ItemDiscountPer: 0, CashDiscountPer: 0 };
  await t.run(() => screen.voucher.enter(line, 'Invoice', { ItemQty: 4, ...price }));
  await tapAll(t, 'Next', 'Payment');
  return screen;
}

/** Up to what there is to pay, in any number of parts. */
function payments(random: Random, toPay: number): PaymentLine[] {
  const due = { CheckDate: '20260401000000000', BankID: 1, BankBranchID: 11, CheckOwner: 'Omar' };
  const ways = [
    { PaymentTypeID: CASH, CurrencyID: RIYAL },
    { PaymentTypeID: CASH, CurrencyID: DOLLAR, ExchangeRate: 0.2667 },
    { PaymentTypeID: CHEQUE, CurrencyID: RIYAL, Number: '881', ...due },
    { PaymentTypeID: CHEQUE, CurrencyID: RIYAL, Number: '882', ...due },
    { PaymentTypeID: CREDIT_CARD, CurrencyID: RIYAL, Number: '42', CreditCardTypeID: 1, BankAccountID: 2 },
    { PaymentTypeID: WIRE_TRANSFER, CurrencyID: RIYAL, Number: '7', BankAccountID: 3 },
  ];
  // All lines share what is left. With 230 due and two draws of 0.5, the first line gets 115 and
  // the second 57.5. The dollar line takes its part in the same way: its `Value` is not converted.
  let left = toPay;
  // `filter` goes through all the ways before `map` draws the first amount. Another way in the
  // list, or another order of the draws, changes what a given seed stands for.
  return ways
    .filter(() => random.isOnceIn(2))
    .map((way) => {
      // Rounded to cents before it is taken off, so that the next line shares out exactly what
      // this one has left.
      const Value = Math.round(random.next() * left * 100) / 100;
      left -= Value;
      return { ...way, Value, Checked: 1 };
    });
}

/** What was saved last, read without any of what papers are made with. */
async function saved(t: TestApp) {
  // The newest row is the receipt in question only as long as nothing else was saved in between,
  // so this is called right after a save.
  const [receipt] = await t.rows<{ ReceiptType: number; ReceiptNumber: string; CustomerID: number }>(
    'SELECT * FROM bfruReceiptHeader ORDER BY Id DESC LIMIT 1',
  );
  // Ordered by `Id`, as the statements for the papers are: the lists are compared row by row.
  const of = (table: string, columns: string) =>
    t.rows(`SELECT ${columns} FROM ${table} WHERE ReceiptNumber = ? ORDER BY Id`, receipt!.ReceiptNumber);
  // `TOTAL` gives 0 where `SUM` would give null, so a customer without invoices owes 0 here.
  const owed = 'SELECT TOTAL(InvoiceTotalVal - InvoicePaidVal - NewPaymentVal) AS Owed FROM bfrdInvoiceAging';
  return {
    record: {
      VoucherCode: 'RECEIPT',
      VoucherType: receipt!.ReceiptType,
      VoucherNumber: receipt!.ReceiptNumber,
    },
    header: (await of('bfruReceiptHeader', 'ReceiptTotalVal, ReceiptTotalAllowance'))[0]!,
    payments: await of('bfruReceiptDetail', 'PaymentType, PaymentVal, CurrencyID, CurrConvRate'),
    invoices: await of('bfruReceiptInvoice', 'InvoiceNumber, InvoiceTotalVal, InvoiceTotalPaidVal'),
    owed: (await t.rows<{ Owed: number }>(`${owed} WHERE CustomerID = ?`, receipt!.CustomerID))[0]!.Owed,
  };
}

// Each round prints the same sale twice, as a draft before the save and from its saved rows after
// it. The saved paper is held against the tables, and the draft against the saved paper.
test('whatever a customer pays with, his receipt says to the cent what was saved, and so does its draft', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  // Seeds are counted apart from papers: a seed that is skipped does not use up a round.
  for (let seed = Number(SEED), printed = 0; printed < Number(ROUNDS); seed++) {
    const random = new Random(seed);
    // Drawn before the payments, and taken off what they may reach: with an allowance of 5 they
    // share out at most 225.
    const InvoiceCustomAllowance = random.pick([0, 0.55, 5]);
    const paid = payments(random, 230 - InvoiceCustomAllowance);
    // No way may have been picked, or only amounts of 0. Then there would be no payment to
    // compare.
    if (sumOf(paid, ({ Value }) => Value!) === 0) continue;
    const screen = await sell(t);
    await t.run(() => screen.voucher.change({ payments: paid, InvoiceCustomAllowance }));
    await t.tap('PrintDraft');
    // Taken while the print screen is the active panel; the next taps leave it.
    const draft = (t.app.core.activePanel!.config as PrintRequest).printData;
    await tapAll(t, 'backButton', 'Confirm', 'yes');

    const { header, invoices, owed, payments: lines, record } = await saved(t);
    const paper = (await paperOf(t, () => t.app.printing.print(record)))!.printData;
    // Gives the fields of the paper the names of their columns again. `CheckValue` is the amount
    // of every payment, not only of cheques.
    const told = {
      header: paper.ReceiptHeader!.map((row) => ({
        ReceiptTotalVal: row.ReceiptTotalValue,
        ReceiptTotalAllowance: row.TotalAllowance,
      }))[0],
      payments: paper.ReceiptDetail!.map((row) => ({
        PaymentType: row.PaymentType,
        PaymentVal: row.CheckValue,
        CurrencyID: row.CurrencyID,
        CurrConvRate: row.CurrConvRate,
      })),
      invoices: paper.ReceiptInvoice!.map(({ InvoiceNumber, InvoiceTotalVal, InvoiceTotalPaidVal }) => ({
        InvoiceNumber,
        InvoiceTotalVal,
        InvoiceTotalPaidVal,
      })),
    };
    expect(told, `SEED=${seed}`).toEqual({ header, payments: lines, invoices });
    const [{ CurrentOutstandingInvoices, TotalCash, TotalChecks }] = paper.ReceiptHeader as [PrintRow];
    // Riyals and dollars both count as cash here, and both cheques as cheques; card and transfer
    // are in neither sum. Adding cents as floating point numbers may leave a tiny rest, which
    // `toMoney` rounds away.
    const paidBy = (type: number) =>
      t.app.utils.toMoney(
        sumOf(
          paid.filter((one) => one.PaymentTypeID === type),
          ({ Value }) => Value!,
        ),
      );
    expect([CurrentOutstandingInvoices, TotalCash, TotalChecks].map(Number)).toEqual([
      t.app.utils.toMoney(owed),
      paidBy(CASH),
      paidBy(CHEQUE),
    ]);

    // But for what nobody knows before the save.
    expect(draft.ReceiptDetail).toHaveLength(lines.length);
    // The two get their debt in different ways. If 100 of 230 is paid, the draft adds the 130 left
    // of the invoice being entered to what was open before, while the saved receipt finds them
    // among the open invoices.
    const [toldBefore, toldAfter] = [draft, paper].map(({ ReceiptHeader, ReceiptInvoice }) => {
      const { ReceiptTotalValue, ReceiptTotalValueLan2, TotalAllowance, ...header } = ReceiptHeader![0]!;
      const { InvoiceNumber, InvoiceTotalVal, InvoiceTotalPaidVal, InvoiceRemainingVal } =
        ReceiptInvoice![0]!;
      // Only what has to agree is listed. The number of the receipt, the credit limit and the due
      // date of the invoice, for instance, are filled differently in a draft.
      return [
        ReceiptTotalValue,
        ReceiptTotalValueLan2,
        TotalAllowance,
        header.TotalCash,
        header.CurrentOutstandingInvoices,
        InvoiceNumber,
        InvoiceTotalVal,
        InvoiceTotalPaidVal,
        InvoiceRemainingVal,
      ];
    });
    expect(toldBefore).toEqual(toldAfter);
    // It warns of money that arrives later, also where the company does not wait for it.
    const arrivesLater = paid.some(
      ({ PaymentTypeID, Value = 0 }) => PaymentTypeID === WIRE_TRANSFER && Value > 0,
    );
    expect(draft.ReceiptHeader![0]!.InDirectPaymentDescLan1 !== '').toBe(arrivesLater);
    printed++;
  }
});

/** Services for 230, paid with a card on this phone. */
async function payByCard(settings: TestAppOptions['settings']) {
  const t = await startTestApp({ user: 'sami', settings });
  await t.visitCustomer();
  await sell(t);
  await t.tap('PaymentType', 'Card on this phone');
  await tapAll(t, 'rest', 'ok', 'Confirm', 'yes', 'ok');
  // The device is new, so this is the only payment at a terminal, and its id is what ties the slip
  // to the receipt.
  const [payment] = await t.rows<{ id: string }>(
    'SELECT VoucherPaymentTransactionID AS id FROM bfruVoucherPaymentTransaction',
  );
  const { record } = await saved(t);
  return { t, id: payment!.id, record };
}

// The last column holds the taps that answer the question about the slip; only the second setting
// asks one.
test.each([
  ['never', 1, []],
  ['when the salesman wants it', 2, ['yes']],
  ['always', 3, []],
])('the slip of a card payment follows a direct print %s', async (_, EPaymentPrintingBehaviour, answers) => {
  const { t, id, record } = await payByCard({ EPaymentPrintingBehaviour });
  const paid = { ...record, voucherPaymentTransactionID: id };
  // A paper that is shown first brings no slip along. One printed at once has `follow` under every
  // setting, and whether a slip comes is decided when that is called.
  expect(await paperOf(t, () => t.app.printing.print(paid))).not.toHaveProperty('follow');
  const paper = await paperOf(t, () => t.app.printing.print(paid, true));
  // Replaced only after the receipt was asked for, so that its last call can be nothing but the
  // slip.
  const addPanel = vi.spyOn(t.app.core, 'addPanel').mockResolvedValue(undefined);
  await t.run(() => paper!.follow!());
  await tapAll(t, ...answers);
  const slip = addPanel.mock.lastCall?.[1] as PrintRequest | undefined;
  if (EPaymentPrintingBehaviour === 1) return expect(slip).toBeUndefined();
  // `PaymentVal` is a number of the device, `amount_authorized_value` a text from the answer of
  // the terminal, where `value` stands inside `amount_authorized`.
  expect(slip).toMatchObject({
    LayoutDocID: 212,
    isDirectPrint: true,
    isOriginal: 1,
    printData: {
      ePaymentData: [
        { PaymentVal: 230, VoucherNumber: record.VoucherNumber, amount_authorized_value: '230.00' },
      ],
    },
  });
  // Else it would take copies away from the receipt.
  expect(slip!.VouNumber).not.toBe(paper!.VouNumber);
  // No print screen has opened, so the test reports the success itself; one row in the log must
  // come of it.
  await t.app.data.transaction(async (tx) => slip!.callback!(tx, true));
  expect(await t.rows('SELECT 1 FROM bfruHHUserLog WHERE HHActionID = 240')).toHaveLength(1);
});

test('an invoice and a receipt that are printed as they are saved bring the slip of their card payment along', async () => {
  const bluetooth = new TestPrinter();
  const settings = { EPaymentPrintingBehaviour: 3 };
  const t = await startTestApp({ user: 'sami', device: { bluetooth }, settings });
  t.app.core.setSetting('PrinterID', 2);
  await t.visitCustomer();
  await sell(t);
  // Nothing is paid yet.
  await t.tap('PrintDraft');
  expect(t.message()).toBe('CantPrintOnlineAndBalance');
  await t.tap('ok');
  await t.tap('PaymentType', 'Card on this phone');
  // `choice` is the tap that `payByCard` does without: it has the document printed as it is saved.
  await tapAll(t, 'rest', 'ok', 'Confirm', 'choice', 'yes', 'ok');
  // Printing goes on after the last tap, and the pieces would be counted too early without the
  // wait.
  await t.wait(1000);
  expect(bluetooth.pieces).toHaveLength(2);

  await t.open('sales-collection', { CustomerID: 104 });
  await t.tap('SelectInvoice', 'CRD031');
  await t.tap('Next');
  await t.tap('PaymentType', 'Card on this phone');
  await tapAll(t, 'rest', 'ok', 'Confirm', 'choice', 'yes', 'ok');
  await t.wait(1000);
  // The printer keeps all its pieces: two from the invoice and its slip, two more from the receipt
  // and its slip.
  expect(bluetooth.pieces).toHaveLength(4);
});

test('what a terminal has answered stands on receipt and slip, and keeps neither back where it cannot be read', async () => {
  const { t, id, record } = await payByCard({});
  // Prints the slip by itself, found by `VoucherPaymentTransactionID`. With a small first letter,
  // as in the test of direct prints, the field belongs to a receipt that a slip may follow.
  const slipOnly = { ...record, VoucherCode: 'E-Payments', VoucherPaymentTransactionID: id };
  const told = async () => {
    const receipt = await paperOf(t, () => t.app.printing.print(record));
    const slip = await paperOf(t, () => t.app.printing.print(slipOnly));
    expect(slip).not.toHaveProperty('isOriginal');
    return [
      receipt!.printData.ReceiptDetail![0]!.amount_authorized_value,
      slip!.printData.ePaymentData![0]!.amount_authorized_value,
    ];
  };
  expect(await told()).toEqual(['230.00', '230.00']);
  // The answer is stored twice, and each paper reads its own copy: the receipt that of its payment
  // line, the slip that of the transaction. One becomes JSON that breaks off, the other no JSON at
  // all.
  await t.app.data.transaction(async (tx) => {
    await tx.executeSql("UPDATE bfruReceiptDetail SET MomknPaymentInfo = '{ amount'");
    await tx.executeSql("UPDATE bfruVoucherPaymentTransaction SET PaymentResponseBody = '<html>'");
  });
  expect(await told()).toEqual([undefined, undefined]);
  // A payment that was refused has a slip as well.
  const refused = { approved_receipts: [], declined_receipt: [{ amount_authorized: { value: '230.00' } }] };
  // Only the copy of the slip can be read again, so the receipt still lacks the amount.
  await t.app.data.transaction((tx) =>
    tx.executeSql('UPDATE bfruVoucherPaymentTransaction SET PaymentResponseBody = ?', [
      JSON.stringify({ result: refused }),
    ]),
  );
  expect(await told()).toEqual([undefined, '230.00']);

  // An unreadable answer costs one field, but a debt that cannot be read costs the whole receipt,
  // and the user is told. This comes last because the replaced method would stop every later
  // receipt in this test.
  vi.spyOn(t.app.customer, 'getCustomerOutstandingInvoice').mockRejectedValue(new Error('busy'));
  expect(await paperOf(t, () => t.app.printing.print(record))).toBeUndefined();
  expect(t.message()).toBe('InvalidPrint');
});

test('an advance note says what was paid, by the names of receipts', async () => {
  const t = await startTestApp({ user: 'sami' });
  const key = { AdvanceNoteType: 69, AdvanceNoteNumber: 'ADV7' };
  const note = { CustomerID: 1, AdvanceNotePaymentVal: 150, AdvanceNoteStatusID: 'P', Note: 'For June' };
  const paid = { ...key, CustomerID: 1, CurrencyID: RIYAL, CurrConvRate: 1 };
  const bfruAdvanceNoteDetail = [
    {
      ...paid,
      PaymentType: CASH,
      PaymentNumber: 'ADV7',
      PaymentVal: 50,
      DepositBankID: null,
      PaymentNote: null,
    },
    {
      ...paid,
      PaymentType: CHEQUE,
      PaymentNumber: '881',
      PaymentVal: 100,
      DepositBankID: 2,
      PaymentNote: 'A',
    },
  ];
  // The rows are written directly, without a screen. The status "P" alone brings the warning onto
  // this saved note, though it was paid with cash and a cheque.
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruAdvanceNoteHeader: [{ ...key, ...note, AdvanceNoteDate: '20260302080000000' }],
      bfruAdvanceNoteDetail,
    }),
  );
  const record = { VoucherCode: 'ADVANCENOTE', VoucherType: 69, VoucherNumber: 'ADV7' };
  expect(await paperOf(t, () => t.app.printing.print(record, true))).toMatchObject({
    LayoutDocID: 40,
    isDirectPrint: true,
    isOriginal: 1,
    VouNumber: 'ADV7',
    printData: {
      ReceiptHeader: [
        {
          ReceiptTotalValue: 150,
          TotalCash: 50,
          TotalChecks: 100,
          TotalAllowance: 0,
          ReceiptNote: 'For June',
          InDirectPaymentDescLan1: 'Counts once the money has arrived',
        },
      ],
      ReceiptDetail: [
        { PaymentTypeLan1: 'Cash', CheckValue: 50 },
        { CheckNumber: '881', CheckValue: 100, DepositBankName: 'Palm Bank', PaymentNote: 'A' },
      ],
    },
  });
});

test('a credit note is printed as it is handed over, with a code of its own', async () => {
  const t = await startTestApp({
    user: 'sami',
    settings: { QRCodeFormat: '{VoucherNumber} {VoucherNetValue:0.00}', QRCodeValue: 2 },
  });
  // Serves as the record that names the document and as the header that is printed: the paper must
  // repeat it field by field.
  const note = {
    VoucherCode: 'CREDITNOTE',
    VoucherType: 90,
    VoucherNumber: 'CN3',
    CreditNoteNumber: 'CN3',
    CreditNoteValueBeforeVAT: 20,
    CreditNoteValueWithVAT: 23,
    CreditNoteVATValue: 3,
    CustomerNameLan1: 'Al Hilal',
    CustomerNameLan2: 'الهلال',
    CustomerNameLan3: 'Al Hilal',
    CustomerVatNumber: null,
    InvoiceReferenceNumber: 'INV3',
    CustomReason: 'Damaged',
    CreditNoteDate: new Date(),
  };
  const paper = await paperOf(t, () => t.app.printing.print(note));
  expect(paper).not.toHaveProperty('isOriginal');
  expect(paper).toMatchObject({ LayoutDocID: 211, printData: { CreditNoteHeader: [note] } });
  // The code takes the value with tax, 20 + 3, and the format writes it with two decimals:
  // `23.00`.
  expect(paper!.printData.ECNQRCode).toMatchObject([{ VoucherTotalTax: 3, QRCodeData: 'CN3 23.00' }]);
});
