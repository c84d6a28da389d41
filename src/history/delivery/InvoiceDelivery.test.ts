/*
 * Plays the handing over of invoices through the running app: taps go in, and messages, table
 * rows, printed papers and what the company has received are checked. The helpers form a chain.
 * `deliverShort` leads from the list of invoices to the summary, with `oneMissing` for the piece
 * that stays away; then a test taps Confirm, `sayWho` answers the question that this raises, and
 * `t.sign()` ends it. Their order is fixed, since they expect the message of the step before. Each
 * test starts an app of its own, so numbers such as POD00001 can be told beforehand.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { paperOf } from '../../printing/testPaper.ts';
import type { InvoiceDeliveryDetailsController } from './InvoiceDeliveryDetailsController.ts';

const [NEW, OLD] = ['OFF07157', 'OFF07156'];

/** One piece of the pastry stays away. */
async function deliverShort(t: TestApp): Promise<void> {
  // Needs the list of invoices on the screen and ends on the summary, so that Confirm can come
  // next. `AllDelivered` has to go first: a line without a quantity would keep the summary shut.
  await t.tap('invoice', NEW);
  await t.tap('AllDelivered');
  await oneMissing(t, 'Puff pastry');
}

/**
 * The first Next does not get through: a line with something missing and no reason raises the
 * message, and after ok the reasons are offered without another tap. The second Next reaches the
 * summary. An item that has its reason already would not raise the message, and the helper would
 * fail.
 */
async function oneMissing(t: TestApp, item: string): Promise<void> {
  await t.tap('DeliveredQtyMinus', item);
  await t.tap('Next');
  expect(t.message()).toBe('EnterStatusReason');
  await t.tap('ok');
  await t.pick('Not in the delivery');
  await t.tap('Next');
}

/** Whoever has not said it is asked, and need not begin again. */
async function sayWho(t: TestApp): Promise<void> {
  // Fits only where no person is noted yet. A second Confirm on the same screen goes on without
  // this question, so the tests leave the call out there.
  expect(t.message()).toBe('MustSelectDeliveryPerson');
  await t.tap('ok');
  await t.tap('value');
  await t.pick('Bilal Hassan');
  await t.tap('ok');
}

/**
 * Sorted, so that the rows read before and after the delivery can be compared one by one.
 */
const VAN = 'SELECT ItemID, OwnerItemQty FROM bfrdOwnerItemQty ORDER BY Id';

test('what is missing of an invoice goes back to the vendor, and the van stays as it is', async () => {
  const t = await startTestApp({ user: 'sami', settings: { ReturnToVendorReasonMode: 4 } });
  await t.visitCustomer();
  const van = await t.rows(VAN);
  await t.open('sales-invoicedelivery');
  await deliverShort(t);
  // 48 pieces were invoiced and 47 came. With 12 to the carton that is 3 ct 11 pc, since 3 × 12 +
  // 11 = 47.
  expect(t.shown()).toMatch(/Puff pastry 400 g 3 ct 11 pc Not in the delivery 1 pc missing .* Missing 1 pc/);
  await t.tap('Confirm');
  await sayWho(t);
  const [expired] = await t.rows("SELECT * FROM bfrdReasonUseAC WHERE ReasonUseACDescLan1 = 'Expired'");
  await t.tap(`reason_${expired!.ReasonUseACID}`);
  await t.tap('ok');
  expect(t.shown()).toContain('Missing: 1 pc. This is noted as a return to the vendor.');
  await t.sign();

  // Type and number together name a document. The header of the return carries both pairs, its own
  // and that of the proof, which is how the two are tied; its lines and reasons are found by its
  // own pair.
  const proof = { DocumentType: 107, DocumentNumber: 'POD00001' };
  const theReturn = { ReturnToVendorType: 94, ReturnToVendorNumber: 'RTV00001' };
  expect(await t.rows('SELECT * FROM bfruInvoiceDeliveryHeader')).toMatchObject([
    {
      InvoiceDeliveryNumber: 'POD00001',
      DocumentNumber: NEW,
      DeliveryPersonID: 2,
      DigitalSignature: 'signed',
    },
  ]);
  const lines = await t.rows(`
    SELECT InvoiceOriginalQty, InvoiceDeliveredQty, InvoiceDifferenceQty, ItemStatusReasonID FROM bfruInvoiceDeliveryDetail`);
  // The values stand in the order of the SELECT: invoiced, delivered, difference, reason. 48 − 47
  // leaves 1 and needs a reason; the full lines have null.
  expect(lines.map((line) => Object.values(line))).toEqual([
    [27, 27, 0, null],
    [36, 36, 0, null],
    [48, 47, 1, 7],
  ]);
  expect(await t.rows('SELECT BatchID FROM bfruInvoiceDeliveryBatchDetail')).toHaveLength(2);
  expect(await t.rows('SELECT * FROM bfruReturnToVendorHeader')).toMatchObject([{ ...theReturn, ...proof }]);
  expect(await t.rows('SELECT * FROM bfruReturnToVendorDetail')).toMatchObject([
    { ...theReturn, ItemStatuReasonID: 7, ReturnToVendorItemQty: 1, ReturnToVendorTotalValue: 8 },
  ]);
  expect(await t.rows('SELECT * FROM bfruReturnToVendorReason')).toMatchObject([theReturn]);
  expect(await t.rows('SELECT * FROM bfruACReason')).toMatchObject([{ ACReasonTransNumber: 'RTV00001' }]);
  expect(await t.rows('SELECT * FROM bfruHHUserLog WHERE HHActionID IN (343, 344)')).toHaveLength(2);
  expect(await t.rows(VAN)).toEqual(van);

  const print = (VoucherCode: string, VoucherType: number, VoucherNumber: string) =>
    paperOf(t, () => t.app.printing.print({ VoucherCode, VoucherType, VoucherNumber }));
  // The empty objects ask for nothing but that a row is there, yet the number of rows has to fit.
  // '3/11' is the 47 pieces again, as cartons and pieces.
  expect(await print('PROOFOFDLVRY', 107, 'POD00001')).toMatchObject({
    LayoutDocID: 55,
    printData: {
      InvoiceDeliveryHeader: [{ InvoiceNumber: NEW, DeliveryPersonDescLan1: 'Bilal Hassan' }],
      InvoiceDeliveryDetail: [{}, {}, { InvoiceDeliveredQtyDesc: '3/11', InvoiceDifferenceQtyDesc: '1' }],
      InvoiceDeliveryBatchDetail: [{}, {}],
    },
  });
  expect(await print('RETURNTOVENDOR', 94, 'RTV00001')).toMatchObject({
    LayoutDocID: 51,
    printData: {
      ReturnToVendorHeader: [{ ReturnToVendorNetValue: 8, TotalQtyStr: '1' }],
      ReturnToVendorDetail: [{ ItemNameLan1: 'Puff pastry 400 g', ItemQty: 1 }],
    },
  });
});

test('the next invoice is signed for anew, and its return has reasons of its own', async () => {
  const t = await startTestApp({ user: 'sami', settings: { ReturnToVendorReasonMode: 3 } });
  await t.visitCustomer();
  await t.open('sales-invoicedelivery');
  await deliverShort(t);
  await t.tap('Confirm');
  await sayWho(t);
  await t.approve('RTVREASON');
  // He does not want to sign.
  await t.tap('cancel');
  // The first tap leads from the summary back to the items, the second wants to leave the screen
  // and raises the question.
  await t.tap('backButton');
  await t.tap('backButton');
  expect(t.message()).toBe('cancelPOD');
  await t.tap('yes');

  await t.tap('invoice', OLD);
  await t.tap('AllDelivered');
  await t.tap('Next');
  await t.tap('ConfirmAndSend');
  await sayWho(t);
  await t.sign('another signature');
  expect(t.app.core.messages.told?.text).toBe('Your work is sent');
  expect(await t.company.uploaded('bfruInvoiceDeliveryHeader')).toMatchObject([
    { DocumentNumber: OLD, DigitalSignature: 'another signature' },
  ]);
  expect(await t.rows('SELECT * FROM bfruReturnToVendorHeader')).toEqual([]);
  // The approval given for the first invoice went with the work that was thrown away, so it leaves
  // no row.
  expect(await t.rows('SELECT * FROM bfruACReason')).toEqual([]);

  // The other one still waits, also for whoever asks the company.
  await t.tap('Refresh');
  expect(t.shown()).toContain(NEW);
  expect(t.shown()).not.toContain(OLD);
  await deliverShort(t);
  await t.tap('Confirm');
  await sayWho(t);
  await t.approve('RTVREASON');
  // It is missing for another reason, which the supervisor has not allowed.
  await t.tap('cancel');
  await t.tap('backButton');
  await t.tap('AddReason');
  await t.pick('Not wanted any more');
  await t.tap('Next');
  await t.tap('Confirm');
  await t.approve('RTVREASON');
  await t.sign();
  // Approved three times in this test, but one row: the approval of the work that was dropped and
  // the one for the earlier reason are not written.
  expect(await t.rows('SELECT * FROM bfruACReason')).toHaveLength(1);
  expect(t.app.core.panels.some(({ type }) => type.startsWith('invoicedelivery'))).toBe(false);
});

test('a killed app goes on with the invoice without a network, and delivers it once', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await t.open('sales-invoicedelivery');
  await deliverShort(t);
  t.isOnline = false;
  await t.restart();
  await t.signIn('sami');
  // 47 + 1 = 48 is accepted, 48 + 1 = 49 is more than was invoiced and is refused. The line stays
  // at 48, so nothing is missing and Next asks for no reason.
  await t.tap('DeliveredQtyAdd', 'Puff pastry');
  await t.tap('DeliveredQtyAdd', 'Puff pastry');
  expect(t.message()).toBe('OverOriginalQty');
  await t.tap('ok');
  await t.tap('Next');
  // Taken while the screen is still there, to open the same invoice once more below without going
  // through the list.
  const { invoice, lines } = (t.app.core.activePanel as InvoiceDeliveryDetailsController).config;
  await t.tap('ConfirmAndSend');
  await sayWho(t);
  await t.sign();
  // The proof is written before the sending fails. The attempts that follow are refused for that
  // reason, and one header is left in the end.
  expect(t.message()).toBe('SyncExeption');
  await t.tap('ok');

  await t.open('sales-invoicedeliverydetails', { invoice, lines });
  await t.tap('AllDelivered');
  await oneMissing(t, 'Puff pastry');
  await t.tap('Confirm');
  await sayWho(t);
  await t.sign();
  expect(t.message()).toBe('InvoiceIsDelivered');
  await t.tap('ok');

  // As many pieces as before, but others: nobody has signed for them.
  await t.tap('backButton');
  await t.tap('DeliveredQtyAdd', 'Puff pastry');
  await oneMissing(t, 'Chicken nuggets');
  await t.tap('Confirm');
  await t.sign();
  expect(t.message()).toBe('InvoiceIsDelivered');
  expect(await t.rows('SELECT * FROM bfruInvoiceDeliveryHeader')).toHaveLength(1);
  expect(await t.rows('SELECT * FROM bfruReturnToVendorHeader')).toEqual([]);
});

test('a cancelled proof takes its return along, and the invoice waits again; the return alone leaves the proof', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  const deliver = async () => {
    await t.open('sales-invoicedelivery');
    await deliverShort(t);
    await t.tap('Confirm');
    await sayWho(t);
    await t.sign();
    await t.tap('backButton');
  };
  const cancel = async (number: string, operation: string) => {
    await t.tap('voucher', number);
    await t.tap('Delete');
    await t.tap('yes');
    await t.approve(operation);
  };
  const states = async () => {
    // Proofs come first, then returns, so 'AC' is a proof that stands and a return that is
    // cancelled. UNION ALL keeps equal states apart; a plain UNION would make a single 'C' of
    // 'CCCC'.
    const all = await t.rows(`
      SELECT InvoiceDeliveryStatusID AS State FROM bfruInvoiceDeliveryHeader
      UNION ALL SELECT ReturnToVendorStatusID FROM bfruReturnToVendorHeader`);
    return all.map(({ State }) => State).join('');
  };
  await deliver();
  await t.open('sales-viewsales');
  await cancel('RTV00001', 'XRTV');
  expect(await states()).toBe('AC');
  await t.run(() => t.app.sync.fullUpload());
  await cancel('POD00001', 'XPOD');
  await t.run(() => t.app.sync.fullUpload());
  await t.tap('backButton');

  await deliver();
  await t.open('sales-viewsales');
  await t.tap('voucher', 'POD00002');
  await t.tap('View');
  expect(t.shown()).toMatch(
    /Puff pastry 400 g 3 ct 11 pc Not in the delivery 1 pc missing .* Goes back 8\.00/,
  );
  // Parts count from 0: the delivered lines are part 0, what goes back is part 1.
  await t.tap('part_1');
  expect(t.shown()).toContain('Puff pastry 400 g 8.00 SAR 1 pc Not in the delivery');
  await t.tap('backButton');
  await cancel('POD00002', 'XPOD');
  expect(await states()).toBe('CCCC');
});

test('who opens another invoice before this one is finished is asked, and sees the right one', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await t.open('sales-invoicedelivery');
  await t.tap('invoice', NEW);
  await t.tap('AllDelivered');
  // 'no' has to come first: it leaves the unfinished invoice open, so that the second round has
  // something to ask about.
  for (const [answer, shown] of [
    ['no', NEW],
    ['yes', OLD],
  ] as const) {
    await t.open('sales-invoicedelivery');
    await t.tap('invoice', OLD);
    expect(t.message()).toBe('cancelPOD');
    await t.tap(answer);
    expect(t.shown().split(' ')).toContain(shown);
  }
});

/** Changes what the company answers. */
function answers<Reply>(
  t: TestApp,
  operation: string,
  change: (reply: Reply) => object | Promise<object>,
): void {
  // Taken out before it is replaced, so that the new function calls the former one and not itself.
  const { fetch } = t.company;
  t.company.fetch = async (input, init) => {
    const response = await fetch(input, init);
    // The slash and the end of the address tell 'GetInvoiceForDelivery' from
    // 'GetInvoiceForDeliveryDetails'. The body is read only for the operation that is changed;
    // other responses pass through unread.
    return String(input).endsWith(`/${operation}`)
      ? Response.json(await change((await response.json()) as Reply))
      : response;
  };
}

// Just the first line of the reply is spoilt, and still the whole invoice is turned down: a proof
// without that line would say too little.
test.each([
  ['a quantity that is no number', { OriginalQty: 'many' }],
  ['half a piece', { OriginalQty: 0.5 }],
  ['an item that nobody knows', { ItemNumber: 'none' }],
])('nobody proves the delivery of an invoice of which the company tells %s', async (_, wrong) => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await t.open('sales-invoicedelivery');
  answers<{ data: object[] }>(
    t,
    'GetInvoiceForDeliveryDetails',
    ({ data: [first, ...others], ...reply }) => ({
      ...reply,
      data: [{ ...first, ...wrong }, ...others],
    }),
  );
  await t.tap('invoice', NEW);
  expect(t.message()).toBe('InvoiceNotTold');
});

test('an invoice is not offered again whose proof reaches the company while it makes its list', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await t.open('sales-invoicedelivery');
  await deliverShort(t);
  await t.tap('Confirm');
  await sayWho(t);
  await t.sign();
  // The list is already made, with the invoice on it, when the upload runs. The reply is thus out
  // of date on arrival, and the app has to leave out the invoice by its own proof.
  answers(t, 'GetInvoiceForDelivery', async (list: object) => {
    await t.app.sync.fullUpload();
    return list;
  });
  await t.tap('Refresh');
  expect(await t.company.uploaded('bfruInvoiceDeliveryHeader')).toHaveLength(1);
  expect(t.shown()).toContain(OLD);
  expect(t.shown()).not.toContain(NEW);
});
