/*
 * Checks that saved cash transfers are listed, viewed and printed rightly, in both directions.
 * `transfer` builds the header and lines of one transfer, `startWith` puts them into a test app
 * whose user is Sami, and the tests then go through the screens or ask for the paper directly. The
 * last test prints a draft, whose rows must not remain in the database.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { CASH } from '../../core/product/heldMoney.ts';
import type { CashTransfer, CashTransferLine } from '../../data/tables/cashTransfers.ts';
import { paperOf } from '../../printing/testPaper.ts';

const [SAMI, OMAR] = [101, 106];
const CHEQUE = 2;
const TYPE = 109;

type Rows = { bfruCashTransferHeader: CashTransfer[]; bfruCashTransferDetail: CashTransferLine[] };

/** 200 in cash and a cheque over 240. */
function transfer(CashTransferNumber: string, _IsSender: 0 | 1, CashTransferStatusID = 'A'): Rows {
  // Sami uses the device. With 1 he gives to Omar, with 0 he receives from him.
  const [TransferorOwnerID, RecipientOwnerID] = _IsSender ? [SAMI, OMAR] : [OMAR, SAMI];
  const own = {
    CashTransferType: TYPE,
    CashTransferNumber,
    CashTransferStatusID,
    TransferorOwnerID,
    TransferorUserID: 1,
    TransferorRouteID: 1,
    RecipientOwnerID,
    RecipientUserID: 2,
    RecipientRouteID: 2,
    CashTransferUniqueID: `of ${CashTransferNumber}`,
    CashTransferDate: '20260302073000000',
    CashTransferFiscDate: '20260302000000000',
  };
  // The lines repeat the key fields of the header, which is how they belong to it. Fields that
  // only a cheque needs start as null.
  const line = {
    ...own,
    CurrencyID: 1,
    CurrConvRate: 1,
    InterCurrConvRate: 1,
    CustomerID: null,
    BankID: null,
    BankBranchID: null,
    CheckDueDate: null,
    CheckReturnDate: null,
    CheckStatusID: null,
    CheckReturnReason: null,
    BankAccountID: null,
    CreditCardTypeID: null,
    CommissionRatio: 0,
    CommissionValue: 0,
  };
  // The cheque stands first here on purpose of the tests below, which expect cash first on screen
  // and paper. The lines add up to the header's total: 240 + 200 = 440.
  return {
    bfruCashTransferHeader: [
      {
        ...own,
        _IsSender,
        CashTransferSerial: 1,
        CashTransferTotalValue: 440,
        CashTransferRefNumber: null,
        CashTransferNote: 'For the bank',
      },
    ],
    bfruCashTransferDetail: [
      {
        ...line,
        PaymentType: CHEQUE,
        PaymentNumber: '004512_1',
        PaymentValue: 240,
        CheckDueDate: '20260401000000000',
        DocumentType: 3,
        DocumentNumber: 'REC1',
      },
      {
        ...line,
        PaymentType: CASH,
        PaymentNumber: '',
        PaymentValue: 200,
        DocumentType: 0,
        DocumentNumber: '',
      },
    ],
  };
}

/**
 * Gives both owners a fourth name unlike the other three, so a paper that mixes up the languages
 * is noticed.
 */
async function startWith(...saved: Rows[]): Promise<TestApp> {
  const t = await startTestApp({ user: 'sami' });
  await t.app.data.transaction(async (tx) => {
    for (const rows of saved) await tx.insertData(rows);
    await tx.executeSql("UPDATE bfrdOwner SET OwnerDescLan4 = 'Sami, 4'");
    await tx.executeSql("UPDATE bfrdOwnerExchange SET ToOwnerDescLan4 = 'Omar, 4' WHERE ToOwnerID = ?", [
      OMAR,
    ]);
  });
  return t;
}

const record = (VoucherNumber: string) => ({ VoucherCode: 'CASHTRANSFER', VoucherType: TYPE, VoucherNumber });
/**
 * For the field SenderName this gives SenderName and SenderNameLan1 to SenderNameLan4. The bare
 * field repeats the first name.
 */
const names = (field: string, all: readonly string[]) => ({
  [field]: all[0],
  ...Object.fromEntries(all.map((name, index) => [`${field}Lan${index + 1}`, name])),
});

/**
 * In the order of the language numbers. The fourth name is the one that `startWith` writes.
 */
const OWN = ['Sami Haddad', 'سامي حداد', 'Sami Haddad', 'Sami, 4'];
const COLLEAGUE = ['Omar Khalil', 'عمر خليل', 'Omar Khalil', 'Omar, 4'];

// Sender and recipient change places on the paper, while the list names the colleague both times.
test.each([
  ['To', 1, OWN, COLLEAGUE],
  ['From', 0, COLLEAGUE, OWN],
] as const)(
  'money %s a colleague is found again, and its paper names both',
  async (way, isSender, from, to) => {
    const t = await startWith(transfer('CTR1', isSender));
    await t.open('sales-cashtransfers');
    expect(t.shown()).toMatch(new RegExp(`${way} Omar Khalil 440\\.00 SAR CTR1 .*not sent yet`));
    await t.tap('View');
    // The payment number is saved as 004512_1, but shown and printed without its ending.
    expect(t.shown()).toMatch(/Cash 200\.00 SAR.*Cheque 004512 240\.00 SAR due 01\/04\/2026.*440\.00/);
    const paper = await paperOf(t, () => t.app.printing.print(record('CTR1')));
    expect(paper).toMatchObject({ LayoutDocID: 208, isOriginal: 1, VouNumber: 'CTR1' });
    expect(paper!.printData).toMatchObject({
      CashTransferHeader: [
        {
          ...names('SenderName', from),
          ...names('RecipientName', to),
          CashTransferTypeID: TYPE,
          CashTransferNumber: 'CTR1',
          CashTransferTotalValue: 440,
        },
      ],
      CashTransferDetail: [
        { PaymentType: CASH, PaymentNumber: '', TransferredPaymentValue: 200, VariancePaymentValue: 0 },
        { PaymentType: CHEQUE, PaymentNumber: '004512', TransferredPaymentValue: 240, BankID: 0 },
      ],
    });
  },
);

// Transfers with status A and R can be printed, those with C cannot. Without rights even A is
// refused, with another message.
test.each([
  ['A', 63, undefined],
  ['R', 63, undefined],
  ['C', 63, 'printNotAllowed'],
  ['A', 0, 'NoPrivilegeToAccess'],
])('a transfer of status %s is printed with the rights %i: %s', async (status, rights, refusal) => {
  const t = await startWith(transfer('CTR1', 1, status));
  // Both columns get the same value, so the outcome does not depend on which of them applies.
  await t.app.data.transaction((tx) =>
    tx.executeSql(
      'UPDATE bfrdHHUserPrivilegeVou SET Privilege = ?1, HolidayPrivilege = ?1 WHERE VouType = ?2',
      [rights, TYPE],
    ),
  );
  await t.open('sales-viewcashtransfer', { CashTransferType: TYPE, CashTransferNumber: 'CTR1' });
  await t.tap('Print');
  // Message and screen are compared together: a refusal has to leave him in the viewer, and
  // without one the print screen has to open.
  expect([t.message(), t.app.core.activePanel?.type]).toEqual([
    refusal,
    refusal ? 'viewcashtransfer' : 'print',
  ]);
});

test('a draft has no number, and says what he keeps of his cash', async () => {
  const t = await startWith();
  const receipt = { VoucherType: 3, VoucherNumber: 'REC1', PaymentDate: '20260302070000000', CurrencyID: 1 };
  // He holds 400 + 60 = 460 in cash, in two payments of one receipt.
  const held = [400, 60].map((value, index) => ({
    ...receipt,
    PaymentType: CASH,
    PaymentNumber: `REC1_${index}`,
    TotalPaymentValue: value,
    TotalCurrencyValue: value,
  }));
  await t.app.data.transaction((tx) => tx.insertData({ bfrdCashSettlementVouchers: held }));
  const rows = transfer('CTR1', 1);
  // The rows are inserted only by the function given to printDraft, not beforehand.
  const paper = await paperOf(t, () =>
    t.app.printing.printDraft(record('CTR1'), (tx) => tx.insertData(rows)),
  );
  // The number is blank although the rows carry CTR1. Of 460 in cash 200 are given, so 260 remain;
  // the cheque goes as a whole, 240 - 240 = 0.
  expect(paper!.printData).toMatchObject({
    CashTransferHeader: [{ CashTransferNumber: '', CashTransferTypeLan1: 'Cash transfer (draft)' }],
    CashTransferDetail: [
      { TotalPaymentValue: 460, TransferredPaymentValue: 200, VariancePaymentValue: 260 },
      { TotalPaymentValue: 240, VariancePaymentValue: 0 },
    ],
  });
  // The draft's rows are gone once it is printed.
  expect(await t.rows('SELECT 1 FROM bfruCashTransferHeader')).toEqual([]);
});
