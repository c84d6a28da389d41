/*
 * Follows orders, quotations and stock requests from entry to viewer, and on to changing, printing
 * and sending them. Most tests begin with saved or openSaved, which start a fresh app, visit a
 * customer and enter the same two items, so numbers such as ORD00031 are predictable. From there
 * the screens are driven by taps, and what is shown, the message or the stored rows are checked.
 * Steps within a test build on each other and cannot be reordered.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { paperOf } from '../../printing/testPaper.ts';
import { screenOf, tapAll } from '../../sales/voucher/testScreen.ts';
import type { OrderViewer } from './OrderViewer.ts';

const WATER = 'Still water 600 ml';

/** What costs nothing is signed for. */
async function save(t: TestApp): Promise<void> {
  // Two steps lead from the items to the end of the voucher, where either a signature or a plain
  // yes is asked for; the modal that is up decides which.
  await tapAll(t, 'Next', 'Next');
  await (t.app.core.getActiveModal()?.type === 'signature' ? t.sign() : t.tap('yes'));
}

async function saved(featureCode: string, orderType?: 'normalOrder' | 'freeOrder') {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await t.open('sales-invoice', { featureCode });
  // The type is changed before the first item is entered, so both lines are entered under it.
  if (orderType) await t.run(() => screenOf(t).voucher.change({ orderType }));
  await t.enter(WATER, 3);
  await t.enter('Whole chicken', 3);
  await save(t);
  return t;
}

/**
 * Takes the same arguments as saved, and goes on through the list of vouchers to the viewer.
 */
async function openSaved(...kind: Parameters<typeof saved>) {
  const t = await saved(...kind);
  await t.open('sales-viewsales');
  await t.tap('View');
  return t;
}

/**
 * Calls the viewer's tap handler directly, so the viewer has to be the active panel at that
 * moment.
 */
const print = (t: TestApp) =>
  paperOf(t, () => (t.app.core.activePanel as OrderViewer).onViewerLabelTap({ key: 'Print' }));

// Each row gives the order type, what the viewer shows first, what it shows after the change, and
// the entry in the list. The chicken is 3.3 kg at 18.00, so 59.40, and 68.31 with 15% on top.
// Three waters at 1.15 add 3.45 and make 71.76; five add 5.75 and make 74.06.
test.each([
  ['normalOrder', /Whole chicken 68.31 SAR .* Total 71.76/, /ORD00031 .* 74.06/, '74.06 SAR Order ORD00031'],
  ['freeOrder', /Whole chicken 0.00 SAR .* Total 0.00/, /FOR00001/, '0.00 SAR Free order FOR00001'],
] as const)(
  'what is on a %s is seen and printed, and changed until the company has it',
  async (type, seen, changed, listed) => {
    const t = await openSaved('O', type);
    await t.tap('line', 'chicken');
    expect(t.shown()).toMatch(seen);
    expect(t.shown()).toContain('3 pc · 3 kg 300 g Price per Kilo 18.00 SAR');
    expect(await print(t)).toMatchObject({ LayoutDocID: 10 });

    await t.tap('Edit');
    // The new quantity replaces the 3 that were there: the viewer then tells 5 pc, not 8.
    await t.enter(WATER, 5);
    await save(t);
    expect(t.shown()).toMatch(changed);
    expect(t.shown()).toContain('Quantity 5 pc · 3 kg 300 g');
    await t.tap('backButton');
    expect(t.shown()).toContain(listed);

    await tapAll(t, 'View', 'Send');
    expect(t.shown()).toContain('The company has it');
    // The same Edit that worked before sending is now refused.
    await tapAll(t, 'backButton', 'Edit');
    expect(t.message()).toBe('VoucherIsUploaded');
  },
);

test('what comes from a quotation stays as it was offered', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await t.open('sales-invoice', { featureCode: 'QTO' });
  await t.tap('quotation', 'QUO1129');
  // Nothing has been sent here, so the refusal that follows comes from the quotation behind the
  // order and not from an upload.
  await tapAll(t, 'Next', 'Next', 'Next', 'yes');
  await t.open('sales-viewsales');
  await t.tap('Edit');
  expect(t.message()).toBe('OrderAsOffered');
});

test('what is attached to a quotation is what its album shows, once', async () => {
  const t = await openSaved('QUO');
  // The album is opened anew for the second file, so the first one passes through a save twice.
  for (const name of ['a.pdf', 'b.pdf']) {
    t.file = new File(['wanted'], name);
    await tapAll(t, 'AttachImage', 'TakePicture', 'Back');
  }
  const attached = () =>
    t.rows<{ PictureID: string; FileName: string }>('SELECT * FROM bfruVoucherPicturesData');
  // Leaves out the first row and expects exactly one more. Had the second save kept the old rows
  // and added the whole album, there would be three.
  const [, ...others] = await attached();
  expect(others).toMatchObject([{ VoucherTypeID: 105, VoucherNumber: 'QUO00005', FileName: 'b.pdf' }]);
  // Marks the first picture, a.pdf, and deletes it; b.pdf is then the one file that is stored and
  // sent.
  await tapAll(t, 'AttachImage', '0_mark', 'delete', 'yes', 'Back');
  expect(t.shown()).toContain('1 file');
  await t.tap('Send');
  expect(await t.company.uploaded('bfruVoucherPicturesData')).toMatchObject([{ FileName: 'b.pdf' }]);
  expect(await print(t)).toMatchObject({ LayoutDocID: 54 });
});

test('what a customer wants of the van is opened by its own name, and changed as what it is', async () => {
  const t = await saved('CO');
  await t.open('sales-viewsales');
  // The list of sales does not count a stock request as one of its vouchers, hence the opening by
  // type and number below.
  expect(t.message()).toBe('NoVouchers');
  await t.tap('ok');
  await t.open('sales-vieworder', { OrderType: 93, OrderNumber: 'CSR00001' });
  expect(t.shown()).toMatch(/^Customer stock request CSR00001 .* Whole chicken/);
  await t.tap('Edit');
  // Edit has to bring back the feature it was entered under, with both of its lines.
  expect(screenOf(t).voucher).toMatchObject({ kind: { featureCode: 'CO' }, filled: { length: 2 } });
});

test('an order that only the company has is seen as it tells it', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer('Old Palace Grocery');
  await t.tap('lastOrder');
  expect(t.shown()).toMatch(
    /ORD4030 .* Quantity 4 ct 2 pk 12 pc Saffron 2 g 358.80 SAR 1 ct .* Total 1,173.00/,
  );
  // The order came through the config and not from this device's tables, and its viewer offers no
  // printing.
  await expect(t.tap('Print')).rejects.toThrow('no "Print"');
});

test('an order that is opened while another one still is takes its place', async () => {
  const t = await openSaved('O');
  const open = (OrderNumber: string) => t.open('sales-vieworder', { OrderType: 1, OrderNumber });
  // A header alone is enough for the viewer to open an order from this device.
  await t.app.data.transaction((tx) =>
    tx.insertData({ bfruOrderHeader: [{ OrderType: 1, OrderNumber: 'ORD00032', OrderStatusID: 'N' }] }),
  );
  await open('ORD00032');
  expect(t.shown()).toMatch(/^Order ORD00032 /);
  // No order has this number: the message comes, and the order that was open before stays in
  // place.
  await open('ORD00033');
  expect(t.message()).toBe('NoVouchers');
  await t.tap('ok');
  expect(t.shown()).toMatch(/^Order ORD00032 /);
});

test('an order is not changed while an invoice is open: nobody takes that for it', async () => {
  const t = await openSaved('O');
  await tapAll(t, 'backButton');
  await t.open('sales-invoice');
  // With a line in it the invoice is work in progress, which Edit must not replace.
  await t.enter(WATER, 2);
  await t.open('sales-viewsales');
  await t.tap('Edit');
  expect(t.message()).toBe('closeOpenPanel');
  // Once the message is answered and the way back confirmed with yes, the same Edit opens the
  // order.
  await tapAll(t, 'ok', 'backButton', 'yes', 'Edit');
  expect(t.shown()).toMatch(/^Order ORD00031 · /);
});
