/*
 * Plays whole transfers of money between two phones, Sami's and Omar's, which hear of each other
 * only through the company. The tests tap through the screen, let each phone have its turn by
 * waiting, and then compare what both hold, often again after synchronising. The order of the
 * waits matters: a phone can only find what the other has sent before. Throughout, money must be
 * with one of the two or set aside between them, also when an app is killed, an answer is lost or
 * somebody changes his mind.
 */
import { expect, test } from 'vitest';
import { killBoth, type Phones } from '../../documents/handshake/testPhones.ts';
import { paperOf } from '../../printing/testPaper.ts';
import type { CashTransferController } from './CashTransferController.ts';
import { meet, moneyOf, payment, twoWithMoney } from './testMoney.ts';

/**
 * Sami comes first, then Omar, each with his cash and then his cheques.
 */
const both = async ({ omar, sami }: Phones) => [await moneyOf(sami), await moneyOf(omar)];

/** Sami keeps 260.05 of his cash and one of his cheques; Omar sees the rest. */
async function handOver(phones: Phones): Promise<void> {
  const { omar, sami } = phones;
  await meet(phones);
  // Of 460.05 in cash he gives 200, which leaves him 260.05.
  await sami.tap('TransferPaymentValue');
  await sami.keys('200');
  await sami.tap('ok');
  // Tapping the cheque of 99.50 takes it out of the transfer. The other one of 240 stays in, so
  // 200 + 240 = 440 is handed over.
  await sami.tap('ExpectedPaymentValue', '99.50');
  // He looks at the list once more.
  for (const key of ['Send', 'Back', 'Send', 'Send']) await sami.tap(key);
  // Sami's turn has to come first, so that Omar's finds the offer.
  await sami.wait(2000);
  await omar.wait(2000);
}

/** What the company has got of it, by who has sent it. */
const vouchers = async ({ sami }: Phones) =>
  (await sami.company.uploaded('bfruCashTransferHeader')).map((one) => ({
    status: one.CashTransferStatusID,
    by: one.TransferorOwnerID === 101 &&
      one.RecipientOwnerID === 106 && [one.TransferorUserID, one.RecipientUserID],
    value: one.CashTransferTotalValue,
    id: one.CashTransferUniqueID,
  }));

const synchronise = async ({ omar, sami }: Phones) => {
  // Sami goes a second time because his first run is over before Omar has uploaded anything.
  for (const phone of [sami, omar, sami]) await phone.run(() => phone.app.sync.fullSync());
};

test('Sami hands over cash and a cheque, and both apps are killed: in the end both have a voucher of it', async () => {
  const phones = await twoWithMoney();
  const { omar, sami } = phones;
  await handOver(phones);
  expect(omar.shown()).toContain('440.00');
  expect(sami.shown()).toContain('440.00');
  // It is in neither hand, also after new data.
  await sami.run(() => sami.app.sync.fullSync());
  // Sami no longer has the 440 and Omar still has his own 50 only. A full synchronisation must not
  // give the offered money back to Sami.
  expect(await both(phones)).toEqual([
    [260.05, 99.5],
    [50, 0],
  ]);
  // Sami's offer is noted on his phone, so his screen goes on with it by itself. Omar has noted
  // nothing yet and must choose Sami again.
  await killBoth(phones);
  expect(sami.shown()).toContain('Waiting for Omar to accept');
  await omar.wait(12_000);
  await omar.tap('Radio', 'Sami Haddad');
  await omar.tap('TransferIn');
  await omar.wait(2000);
  await omar.tap('Confirm');
  expect(omar.shown()).toContain('Take 440.00 SAR from Sami?');
  await omar.tap('yes');
  expect(omar.shown()).toContain('You have 440.00 SAR from Sami now');
  await sami.wait(2000);
  expect(sami.shown()).toContain('Omar has taken 440.00 SAR');
  for (const phone of [sami, omar]) await phone.tap('ok');
  // Omar has 50 + 200 in cash now, and the cheque of 240.
  const after = [
    [260.05, 99.5],
    [250, 240],
  ];
  expect(await both(phones)).toEqual(after);
  await synchronise(phones);
  expect(await both(phones)).toEqual(after);
  // Each phone uploads a voucher of its own. `by` turns false if the owners are not 101 and 106 in
  // these roles, so a swapped pair fails here too.
  const [one, other] = await vouchers(phones);
  expect(one).toEqual({ status: 'A', by: [1, 6], value: 440, id: expect.stringMatching(/.{36}/) });
  expect(other).toEqual(one);

  // What he got he can hand on.
  await omar.open('sales-cashtransfer');
  await omar.tap('Radio', 'Sami Haddad');
  await omar.tap('TransferOut');
  await sami.open('sales-cashtransfer');
  await sami.tap('Radio', 'Omar Khalil');
  await sami.tap('TransferIn');
  // Omar needs two turns: one to make himself known, and one to hear that Sami is there.
  for (const phone of [omar, sami, omar]) await phone.wait(12_000);
  // The first tap opens the summary, the second hands over. He changes no amount, so all of his
  // 250 and 240 goes.
  await omar.tap('Send');
  await omar.tap('Send');
  for (const phone of [omar, sami]) await phone.wait(2000);
  await sami.tap('Confirm');
  await sami.tap('yes');
  await omar.wait(2000);
  await synchronise(phones);
  // Sami has 260.05 + 250 = 510.05 in cash and 99.50 + 240 = 339.50 in cheques.
  expect(await both(phones)).toEqual([
    [510.05, 339.5],
    [0, 0],
  ]);
});

test('who was away when the other one answered reads what it was about', async () => {
  const phones = await twoWithMoney();
  const { omar, sami } = phones;
  await handOver(phones);
  await sami.stop();
  // Omar has it, and cannot say so.
  omar.company.fail('SendExchangeData', 'drop', { times: 99 });
  // The money is Omar's from here on, although his answer gets lost on the way.
  await omar.tap('Confirm');
  await omar.tap('yes');
  expect(omar.shown()).toContain('Sami does not know yet');
  await omar.stop();
  omar.company.start();
  await omar.start();
  // His phone has kept that he took the money, so after the restart it goes on from there and asks
  // him nothing again.
  await omar.signIn('omar');
  await omar.wait(2000);
  expect(omar.shown()).toContain('You have 440.00 SAR from Sami now');
  await sami.start();
  await sami.wait(2000);
  // The news waits for the sign-in: before it, the screen must tell nothing of the transfer.
  expect(sami.shown()).not.toContain('Omar has taken');
  await sami.signIn('sami');
  await sami.wait(2000);
  expect(sami.shown()).toContain('Omar has taken 440.00 SAR');
});

test('who has taken money and left before the other one knew can hand it on to him at once', async () => {
  const phones = await twoWithMoney();
  const { omar, sami } = phones;
  await handOver(phones);
  omar.company.fail('SendExchangeData', 'drop', { times: 99 });
  // The first two keys take the money, the last two leave the talk while Sami still knows nothing.
  for (const key of ['Confirm', 'yes', 'backButton', 'yes']) await omar.tap(key);
  omar.company.start();
  await omar.tap('Radio', 'Sami Haddad');
  await omar.tap('TransferOut');
  // Omar's new talk delivers the old answer first, and so Sami's offer is ended before another
  // begins.
  for (const phone of [omar, sami]) await phone.wait(2000);
  expect(sami.shown()).toContain('Omar has taken 440.00 SAR');
  await sami.tap('ok');
  await sami.open('sales-cashtransfer');
  await sami.tap('Radio', 'Omar Khalil');
  await sami.tap('TransferIn');
  for (const phone of [omar, sami, omar]) await phone.wait(12_000);
  // His own 50 and the 440 that he has just taken can go together.
  expect(omar.shown()).toContain('You hand over 490.00 SAR');
});

// Each row has what is done, the statuses of the vouchers that reach the company, and the messages
// that Sami and Omar are left with. A rejection leaves two vouchers, leaving by the back key one,
// and taking the offer back none.
test.each<[string, (phones: Phones) => Promise<unknown>, string[], (string | undefined)[]]>([
  [
    'Omar rejects it',
    ({ omar }) => omar.tap('Reject'),
    ['R', 'R'],
    ['CashTransferRejectionByRecMsg', undefined],
  ],
  [
    'Omar leaves by the back key',
    ({ omar }) => omar.tap('backButton'),
    ['R'],
    ['CashTransferRejectionByRecMsg', undefined],
  ],
  ['Sami takes it back', ({ sami }) => sami.tap('Cancel'), [], [undefined, 'CashTransferCanceledBySenMsg']],
])('%s: the money stays where it was', async (_, act, written, told) => {
  const phones = await twoWithMoney();
  const { omar, sami } = phones;
  await handOver(phones);
  await act(phones);
  // Whichever phone is asking is the one that has to be answered.
  await (sami.message() ? sami : omar).tap('yes');
  for (const phone of [omar, sami, omar]) await phone.wait(2000);
  expect([sami.message(), omar.message()]).toEqual(told);
  // What was set aside is back: 260.05 + 200 in cash and 99.50 + 240 in cheques.
  const before = [
    [460.05, 339.5],
    [50, 0],
  ];
  expect(await both(phones)).toEqual(before);
  await synchronise(phones);
  expect(await both(phones)).toEqual(before);
  expect((await vouchers(phones)).map(({ status }) => status)).toEqual(written);
});

test('two who both want to give hear of it, and one of them receives', async () => {
  const phones = await twoWithMoney();
  const { omar, sami } = phones;
  await sami.open('sales-cashtransfer');
  await sami.tap('Radio', 'Omar Khalil');
  await sami.tap('TransferOut');
  await omar.open('sales-cashtransfer');
  await omar.tap('Radio', 'Sami Haddad');
  await omar.tap('TransferOut');
  await sami.wait(12_000);
  expect([sami.message(), omar.message()]).toEqual(['ExchangeBothSendError', 'ExchangeBothSendError']);
  // The clash ends the talk on both phones, so each chooses his colleague and his role anew.
  for (const phone of [sami, omar]) await phone.tap('ok');
  await omar.tap('Radio', 'Sami Haddad');
  await omar.tap('TransferIn');
  await sami.tap('Radio', 'Omar Khalil');
  await sami.tap('TransferOut');
  for (const phone of [omar, sami]) await phone.wait(2000);
  expect(sami.shown()).toContain('You hand over');
  // Omar has second thoughts.
  await omar.tap('Cancel');
  await sami.wait(2000);
  // Omar, who has left, is back at the choice of a colleague without any message; only Sami has to
  // be told.
  expect([omar.shown(), sami.message()]).toEqual([
    expect.stringContaining('With whom?'),
    'CashTransferCanceledByRecMsg',
  ]);
});

test('who has nothing cannot hand it over, and can as soon as he has something', async () => {
  const { omar } = await twoWithMoney();
  await omar.app.data.transaction((tx) =>
    tx.executeSql('UPDATE bfrdCashSettlementVouchers SET TotalCurrencyValue = 0'),
  );
  await omar.open('sales-cashtransfer');
  await omar.tap('Radio', 'Sami Haddad');
  await omar.tap('TransferOut');
  expect(omar.message()).toBe('ZeroTransferredPayment');
  await omar.tap('ok');
  await omar.app.data.transaction((tx) =>
    tx.executeSql('UPDATE bfrdCashSettlementVouchers SET TotalCurrencyValue = 5'),
  );
  // The colleague is still chosen, and what is held is read anew at each tap, so the 5 is found
  // without opening the screen again.
  await omar.tap('TransferOut');
  expect(omar.shown()).toContain('Waiting for Sami');
});

test('foreign notes leave at the rate at which they have come, for the company as well', async () => {
  const dollars = payment(1, 'REC9_2', 380, 'REC9', { CurrencyID: 2, TotalPaymentValue: 100 });
  const phones = await twoWithMoney({}, [dollars]);
  const { omar, sami } = phones;
  await meet(phones);
  // This clears the amounts proposed for all payments. Without it the paper would have more lines
  // than the dollars.
  await sami.tap('Reset');
  await sami.tap('TransferPaymentValue', 'USD');
  await sami.keys('95');
  await sami.tap('ok');
  await sami.tap('Send');
  const screen = sami.app.core.activePanel as CashTransferController;
  // Nothing is offered yet, so the draft is made from the count, which also knows what stays
  // behind: 380 - 95 = 285.
  const paper = await paperOf(sami, () => screen.printCashTransferVouDraft());
  expect(paper!.printData.CashTransferDetail).toMatchObject([
    { CurrencyID: 2, TotalPaymentValue: 380, TransferredPaymentValue: 95, VariancePaymentValue: 285 },
  ]);
  await sami.tap('Send');
  await omar.wait(2000);
  await omar.tap('Confirm');
  await omar.tap('yes');
  await sami.wait(2000);
  const notes = async () => {
    const query = `SELECT round(total(TotalPaymentValue), 2) AS value FROM bfrdCashSettlementVouchers WHERE CurrencyID = 2`;
    return [...(await sami.rows(query)), ...(await omar.rows(query))];
  };
  const after = [{ value: 75 }, { value: 25.33 }];
  expect(await notes()).toEqual(after);
  await synchronise(phones);
  expect(await notes()).toEqual(after);
});

test('money that has gone another way since it was counted is not handed over', async () => {
  const phones = await twoWithMoney();
  const { sami } = phones;
  await meet(phones);
  await sami.tap('Send');
  await sami.app.data.transaction((tx) =>
    tx.executeSql(
      "UPDATE bfrdCashSettlementVouchers SET TotalCurrencyValue = 0 WHERE VoucherNumber = 'REC9'",
    ),
  );
  // The summary still shows the old amounts. What is held has to be compared once more when the
  // offer is noted, not just when it is counted.
  await sami.tap('Send');
  expect(sami.message()).toBe('PaymentIsGone');
  // A refused offer must leave no record, or the rest of the money would be set aside for nobody.
  expect(await sami.rows('SELECT * FROM sysCashOffer')).toEqual([]);
});

/**
 * These stand last in the expected figures, and have to: the figures are compared as JSON text, in
 * which the order of the keys counts.
 */
const names = {
  VouTypeNameLan1: 'Cash transfer',
  VouTypeNameLan2: 'تحويل نقد',
  VouTypeNameLan3: 'Transfert de caisse',
  VouTypeNameLan4: null,
};

// With 50 in hand and 440 to come the new balance is 490. That is 290 above the limit of 200, and
// 490 / 200 = 2.45. The cheque counts towards the limit like the cash. A limit of -1 is none, and
// where exceeding is allowed nobody is asked.
test.each<[string, Record<string, number>, object | undefined]>([
  [
    'NEGLECTSETTELE',
    { SalesmanMaxFieldCashVal: 200 },
    {
      SalesmanMaxFieldCashVal: 200,
      SalesmanCashOnHand: 50,
      ExtraValue: 290,
      NewBalance: 490,
      NewExtraPercentage: 2.45,
      OperationLan1: '',
      OperationLan2: '',
      OperationLan3: '',
      OperationLan4: '',
      VoucherValue: 440,
      ...names,
    },
  ],
  ['nothing, without a limit', { SalesmanMaxFieldCashVal: -1 }, undefined],
  [
    'nothing, where it does not hold',
    { SalesmanMaxFieldCashVal: 200, AllowExceedSalesmanFieldCashLimit: 1 },
    undefined,
  ],
])('before Omar takes the money he needs an approval for %s', async (operation, settings, figures) => {
  const phones = await twoWithMoney(settings);
  const { omar } = phones;
  await handOver(phones);
  await omar.tap('Confirm');
  await omar.tap('yes');
  // Where no approval is needed the second "yes" has already completed the transfer, and the rest
  // does not apply.
  if (!figures) return expect(omar.shown()).toContain('You have 440.00 SAR from Sami now');
  const asked = omar.app.core.getActiveModal()!.config as { ACTransCode: string; ACCustomField9: string };
  expect([asked.ACTransCode, asked.ACCustomField9]).toEqual([operation, JSON.stringify(figures)]);
  // Without her nothing is his.
  omar.app.core.getActiveModal()!.close();
  await omar.wait(2000);
  expect(await moneyOf(omar)).toEqual([50, 0]);
  // Closing the request has not rejected the offer: it is still there to be confirmed again.
  await omar.tap('Confirm');
  await omar.tap('yes');
  await omar.approve(operation);
  expect(await moneyOf(omar)).toEqual([250, 240]);
});

test('nobody has to allow what the other one has taken back', async () => {
  const phones = await twoWithMoney({ AllowExceedSalesmanFieldCashLimit: 0, SalesmanMaxFieldCashVal: 100 });
  const { omar, sami } = phones;
  await handOver(phones);
  await omar.tap('Confirm');
  await omar.tap('yes');
  // 490 would be far above 100, so the request for approval is open while Sami takes his offer
  // back.
  expect(omar.shown()).toContain('You carry too much cash');
  await sami.tap('Cancel');
  await sami.tap('yes');
  await omar.wait(2000);
  expect(omar.message()).toBe('CashTransferCanceledBySenMsg');
  await omar.tap('ok');
  // The request must have gone by itself: only the message was closed by hand.
  expect(omar.app.core.modalPanels).toEqual([]);
});

test('who has lost the right to hand over money can still end what he has begun, and begins nothing new', async () => {
  const phones = await twoWithMoney();
  const { omar, sami } = phones;
  await handOver(phones);
  await sami.app.data.transaction((tx) =>
    tx.executeSql(
      'UPDATE bfrdHHUserPrivilegeVou SET Privilege = 0, HolidayPrivilege = 0 WHERE VouType = 109',
    ),
  );
  // The right is checked as the screen opens. The restart makes it open anew, and the unfinished
  // offer alone lets Sami in.
  await killBoth(phones);
  await sami.tap('Cancel');
  await sami.tap('yes');
  await omar.open('sales-cashtransfer');
  await omar.tap('Radio', 'Sami Haddad');
  await omar.tap('TransferIn');
  // Both need a turn before Sami's money is his again, for Omar might have taken it meanwhile.
  for (const phone of [omar, sami]) await phone.wait(12_000);
  expect(await moneyOf(sami)).toEqual([460.05, 339.5]);
  // The screen stays after a transfer has ended, so it is removed here for the right to be checked
  // again, now with nothing unfinished.
  sami.app.core.removePanel();
  await sami.open('sales-cashtransfer');
  expect(sami.message()).toBe('NoPrivilegeToAccess');
});

test('what he has chosen for a colleague is there again after the app was killed', async () => {
  const phones = await twoWithMoney();
  const { omar, sami } = phones;
  await meet(phones);
  await sami.tap('TransferPaymentValue');
  await sami.keys('200');
  await sami.tap('ok');
  // Nothing has been offered so far: what comes back is the unsaved entry, not a noted offer.
  await killBoth(phones);
  // No colleague is chosen here, since the kept entry brings Omar back along with the amounts.
  await sami.tap('TransferOut');
  await omar.open('sales-cashtransfer');
  await omar.tap('Radio', 'Sami Haddad');
  await omar.tap('TransferIn');
  for (const phone of [sami, omar, sami]) await phone.wait(2000);
  await sami.tap('Send');
  expect(sami.shown()).toContain('200.00');
});
