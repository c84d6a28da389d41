/*
 * Drives the screen `sales-vouchertracking` and checks the list, its filter, printing, work
 * without a network, and the way of an order from the device to its approval. `openTracking` gives
 * an app with the list open, `listed` reads the voucher numbers in their order on the screen, and
 * `printed` catches what would go to the print screen. The tests change the network, the clock and
 * the company's answers themselves, so such a change has to come before the tap that should notice
 * it. The last test calls `together` directly, without an app.
 */
import { expect, test, vi } from 'vitest';
import { startTestApp, type TestApp, type TestAppOptions } from '../../../tests/app.ts';
import { ROW_REFUSED } from '../../data/sync/upload/deviceRows.ts';
import type { KeyTap } from '../../kit/label.ts';
import { paperOf } from '../../printing/testPaper.ts';
import type { TrackedVoucher } from './trackedVouchers.ts';
import { together, type WaitingVoucher } from './waitingVouchers.ts';

/**
 * The options are spread last, so a user given there replaces 'sami'.
 */
async function openTracking(options: TestAppOptions = {}) {
  const t = await startTestApp({ user: 'sami', ...options });
  await t.open('sales-vouchertracking');
  return t;
}

/**
 * A number is three capitals and five digits, like ORD04118, and the first match in the row is
 * taken. A voucher row without one makes the test fail here.
 */
const listed = ({ keyed }: TestApp): string[] =>
  keyed
    .filter((one) => one.getAttribute('key') === 'voucher')
    .map((row) => row.textContent!.match(/[A-Z]{3}\d{5}/)![0]);

/** What the print screen gets when he taps this key. */
async function printed(t: TestApp, number: string, key: string) {
  // The voucher must be open first, since the key alone doesn't say which one is meant.
  await t.tap('voucher', number);
  const screen = t.app.core.getViewController(
    'sales-vouchertracking',
  ) as unknown as Screens['sales-vouchertracking'];
  // The handler is called directly with an object that has nothing but a key, in place of a real
  // tap.
  const paper = await paperOf(
    t,
    async () => void (await screen.onVoucherTrackingLabelTap({ key } as KeyTap)),
  );
  // Back to the list, so that the next call finds its voucher there.
  await t.tap('backButton');
  return paper;
}

test('a salesman sees how far the company is with each voucher, why it is rejected, and what is in it', async () => {
  const t = await openTracking();
  expect(t.shown()).toMatch(/Order ORD04118 · 01\/03\/2026 In progress · Being packed/);
  expect(t.shown()).toMatch(/RRQ04031 · 28\/02\/2026 Rejected · The milk has passed its date/);
  expect(listed(t)).not.toContain('ORD04087'); // before the last 7 days

  await t.tap('titlebarSearch');
  await t.type('searchField', 'murabba su');
  expect(listed(t)).toEqual(['ORD04102']);
  // The search is emptied again, or ORD04118 would not be there to tap.
  await t.type('searchField', '');

  await t.tap('voucher', 'ORD04118');
  expect(t.shown()).toMatch(/Still water 600 ml 165.60 .* Orange juice 1 L 207.00 .* Fresh milk/);
  await t.tap('OrderBy');
  await t.pick('Value, lowest first');
  // Water is worth 165.60 and juice 207.00, so milk coming first means that it is worth less than
  // 165.60.
  expect(t.shown()).toMatch(/Fresh milk .* Still water .* Orange juice/);
  await t.tap('MoreDetails');
  expect(t.shown()).toMatch(/Delivery of ORD04118 Delivery day 03\/03\/2026 Place Storeroom/);
});

test('what the company holds is printed, as long as it may be; orders only where the device has them', async () => {
  const t = await openTracking();
  // Just the named fields are compared. Months count from 0 in Date, so `new Date(2026, 1, 27, 9)`
  // is 27 February at 9:00.
  expect(await printed(t, 'EXC04015', 'PrintItemExchange')).toMatchObject({
    LayoutDocID: 56,
    VouNumber: 'EXC04015',
    printData: {
      ItemExchangeHeader: [{ RecipientName: 'Omar Khalil', ItemExchangeDateTime: new Date(2026, 1, 27, 9) }],
      ItemExchangeDetail: [{ ItemQtyInt: 98, ItemQty: '2/0/2' }, { ItemQty: '1/0/0' }],
    },
  });
  expect(await printed(t, 'CTR04006', 'PrintCashTransfer')).toMatchObject({
    LayoutDocID: 208,
    VouNumber: 'CTR04006',
    printData: { CashTransferDetail: [{ TransferredPaymentValue: 400 }, { PaymentNumber: '20064' }] },
  });
  // The value before tax and the tax add up to the whole: 36 + 5.4 = 41.4.
  expect(await printed(t, 'CRN04021', 'PrintCN')).toMatchObject({
    LayoutDocID: 211,
    printData: {
      CreditNoteHeader: [
        {
          CreditNoteValueWithVAT: 41.4,
          CreditNoteVATValue: 5.4,
          CreditNoteValueBeforeVAT: 36,
          InvoiceReferenceNumber: 'INV04001',
          CustomerName: 'Siteen Street Grocery',
          CreditNoteRequestDate: new Date(2026, 1, 25, 10),
        },
      ],
    },
  });

  // The two orders are refused for different reasons: the paper of this one is not on the device,
  // and the next one may not be printed.
  await t.tap('voucher', 'ORD04118');
  await t.tap('Print');
  expect(t.message()).toBe('PaperNotHere');
  await t.tap('ok');
  await t.tap('backButton');
  await t.tap('voucher', 'ORD04102');
  await t.tap('Print');
  expect(t.message()).toBe('printNotAllowed');
});

test('a filter narrows the list until all is wanted again, and names no customers in a visit', async () => {
  const t = await openTracking();
  await t.tap('Filter');
  // All kinds are marked at first, so this tap clears them and the next two mark the only kinds
  // wanted.
  await t.tap('SelectAll');
  await t.tap('row', 'Free order');
  await t.tap('row', 'Return request');
  await t.tap('ApplyFilter');
  expect(listed(t)).toEqual(['RRQ04031', 'FOR04009']);
  await t.tap('Filter');
  // The second tab, counted from 0, holds the days.
  await t.tap('FilterList_1');
  await t.tap('GetYesterdayDate');
  await t.tap('ApplyFilter');
  // The kinds chosen before still hold. ORD04118 is of this day, but as an order it doesn't fit
  // them.
  expect(t.shown()).toMatch(/01\/03\/2026 to 01\/03\/2026 .* Nothing fits the filter/);
  await t.tap('ShowAll');
  expect(listed(t)).toHaveLength(8);

  await t.tap('backButton');
  await t.visitCustomer('Saj Corner Bakery');
  await t.open('sales-vouchertracking');
  expect(listed(t)).toEqual(['CNR04013']);
  await t.tap('Filter');
  // The tab for customers is missing, because `ask` adds it only outside a visit.
  expect(t.shown()).toMatch(/^Filter Documents Days All/);
});

test('without a network the last answer stays with its time, and a refresh asks up to now', async () => {
  const t = await openTracking();
  t.isOnline = false;
  await t.tap('voucher', 'ORD04118');
  expect(t.shown()).toContain('The company does not answer');
  t.isOnline = true;
  await t.tap('Again');
  expect(t.shown()).toContain('Still water');
  t.isOnline = false;

  // The network is still off, so what the list shows after the restart can come only from what the
  // device has kept.
  await t.restart();
  await t.signIn('sami');
  t.setClock(new Date(2026, 2, 3, 9));
  await t.open('sales-vouchertracking');
  expect(t.shown()).toMatch(/Yesterday 8:\d\d AM The company does not answer/);
  expect(listed(t)).toContain('ORD04118');

  t.isOnline = true;
  // The order below is dated 08:59:30 on this day, half a minute before the clock. It appears only
  // if the refresh asks up to the present moment and not up to the time of the last answer.
  t.setClock(new Date(2026, 2, 4, 9));
  const late = { OrderType: 1, OrderNumber: 'ORD00099', OrderSerial: 99, OrderDate: '20260304085930000' };
  const records = await t.company.records;
  // It is noted with the company directly, so the device learns of it by asking.
  await records.note('bfruOrderHeader', [1, 'ORD00099'], { ...late, CustomerID: 101 }, 101);
  await t.tap('Refresh');
  expect(t.shown()).toContain('ORD00099 · 8:59 AM New');
});

test('what waits on the device is listed last; once it is sent it is worked on and decided, and still printed here', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await t.open('sales-order');
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['2', 'ok', 'Next', 'Next', 'Next']) await t.tap(key);
  await t.open('sales-vouchertracking');
  // The `$` proves that the waiting order stands at the end of the list.
  expect(t.shown()).toMatch(/ORD00031 · 8:\d\d AM Not sent yet$/);
  await t.tap('voucher', 'ORD00031');
  expect(t.shown()).toMatch(/^Order ORD00031 .*Still water 600 ml/);
  await t.tap('backButton');

  // The refusal has to be set before the upload that meets it. Calling `refuse` without a reason,
  // further down, lifts it, and the retry goes through.
  t.company.refuse('ORD00031', 'NoPrivilegeToAccess');
  await t.run(() => t.app.sync.fullUpload());
  expect(t.shown()).toMatch(/ORD00031 · 8:\d\d AM Not accepted$/);
  await t.tap('voucher', 'ORD00031');
  expect(t.shown()).toContain('You have no right to do this');
  t.company.refuse('ORD00031');
  await t.tap('retry');
  await t.tap('backButton');
  // Now that the company has it, the order has left the end and stands before ORD04118.
  expect(t.shown()).toMatch(/ORD00031 · 8:\d\d AM New .*ORD04118/);
  // The company's state moves on with time: packing is told after one minute, approval after two
  // more. The list shows it after a refresh.
  await t.wait(60_000);
  await t.tap('Refresh');
  expect(t.shown()).toMatch(/ORD00031 · 8:\d\d AM In progress · The warehouse packs the goods/);
  await t.wait(120_000);
  await t.tap('Refresh');
  expect(t.shown()).toMatch(/ORD00031 · 8:\d\d AM Approved/);
  // Unlike ORD04118 above, this order was made on the device, so its paper is here to print.
  expect(await printed(t, 'ORD00031', 'Print')).toMatchObject({ LayoutDocID: 10, VouNumber: 'ORD00031' });
});

test('a full device keeps no answer, but shows it', async () => {
  const t = await startTestApp({ user: 'sami' });
  // The spy must be in place before the screen opens, because opening fetches the answer and tries
  // to keep it.
  vi.spyOn(t.app.data.objects, 'put').mockRejectedValue(new DOMException('No room', 'QuotaExceededError'));
  await t.open('sales-vouchertracking');
  expect(listed(t)).toHaveLength(8);
});

// The last column names whose entry is listed. A cancelled voucher is told by the device alone,
// whereas a refused number stands for two different vouchers, so both stay, the company's first.
test.each([
  ['not sent yet, as far as the device knows', 'N', 0, ['company']],
  ['cancelled here since', 'C', 0, ['device']],
  ['refused: another phone has used its number', 'N', ROW_REFUSED, ['company', 'device']],
])('of a voucher that the company has is told, when it was %s', (_, StatusID, _IsUploaded, places) => {
  // Both sides get the same type and number, so that `together` has to decide between them.
  const name = { VouType: 1, VouNumber: 'ORD00031' };
  const told = name as TrackedVoucher;
  const waiting = { ...name, saved: { StatusID, _IsUploaded } } as WaitingVoucher;
  const listed = together([told], [waiting]);
  // The comparison is by identity, so `together` must hand on the company's object itself and not
  // a copy.
  expect(listed.map((one) => (one === told ? 'company' : 'device'))).toEqual(places);
});
