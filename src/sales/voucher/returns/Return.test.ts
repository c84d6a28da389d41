/*
 * Drives the voucher screen of a test app by key taps, from the entry of returned goods to the
 * confirmed voucher, and then reads the device's tables to see what was stored. A test opens a
 * voucher, enters quantities, goes on with "Next" to the summary, answers what is asked there and
 * confirms with "yes". The feature code and the settings decide how the goods come back: on their
 * own, from one picked invoice, from several, or together with a sale. Each test starts its own
 * app, so stock, numbers and log are not shared between tests, but steps within one test build on
 * each other.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../../tests/app.ts';
import type { EarlierInvoice, EarlierLine } from '../../../data/tables/earlierInvoices.ts';
import type { PartEntries } from '../../model/lines.ts';
import { quantityOf, type ReferencedInvoice } from '../../model/returns/soldBefore.ts';
import { openVoucherScreen, screenOf } from '../testScreen.ts';
import type { InvoiceConfig } from '../VoucherScreen.ts';

/** A key, a row of a list with what stands in it, or a text that is typed. */
type Tap = string | [key: string, row: string] | { type: string };

/**
 * The config is spread last, so a caller can replace the feature code "R" as well as add to it.
 */
async function openReturn(config: InvoiceConfig = {}, settings: Record<string, string | number> = {}) {
  const { t } = await openVoucherScreen({ featureCode: 'R', ...config }, settings);
  return t;
}

/**
 * The taps run strictly one after another, because a tap may need the page that the one before it
 * opened. An object is typed into the field "ItemBatch", whichever page shows it.
 */
async function tap(t: TestApp, ...taps: Tap[]): Promise<void> {
  for (const one of taps) {
    if (typeof one === 'string') await t.tap(one);
    else if (Array.isArray(one)) await t.tap(...one);
    else await t.type('ItemBatch', one.type);
  }
}

test('what comes back is numbered, on the van, in the log and at the company', async () => {
  const t = await openReturn();
  // The digits make 12 pieces, which the summary shows as one pack. "Several" then splits them: 2
  // are entered as damaged, and the state of the other 10 is asked next.
  await tap(t, ['item', 'Still water 600 ml'], '1', '2', 'ok', 'Next', 'Next');
  expect(t.shown()).toContain('1 pk Still water 600 ml: in which state?');
  await tap(t, ['5', 'Several'], ['entry', 'Damaged'], '2', 'ok', ['1', 'Good']);
  expect(t.message()).toBe('ConfirmVoucher');
  await t.tap('yes');

  // The first return in a freshly started app gets this number, so it can be written out here; the
  // last test counts on the same.
  const number = { ReturnType: 10, ReturnNumber: 'RET00004' };
  expect(await t.rows('SELECT * FROM bfruReturnHeader')).toMatchObject([{ ...number, ReturnStatusID: 'A' }]);
  // The 12 pieces go into the van as one move for each state. Both are positive, as goods come in,
  // and the good ones are written first although the damaged ones were entered first.
  expect(await t.rows('SELECT ItemStatusID, MoveQty FROM bfruVanStockMove ORDER BY Id')).toEqual([
    { ItemStatusID: 0, MoveQty: 10 },
    { ItemStatusID: 2, MoveQty: 2 },
  ]);
  expect(await t.rows('SELECT HHLogTransNumber FROM bfruHHUserLog WHERE HHActionID = 58')).toEqual([
    { HHLogTransNumber: 'RET00004' },
  ]);
  // Nothing reaches the company until the upload has run. The one header then has two detail rows,
  // one for each state.
  await t.run(() => t.app.sync.fullUpload());
  expect(await t.company.uploaded('bfruReturnHeader')).toMatchObject([number]);
  expect(await t.company.uploaded('bfruReturnDetail')).toHaveLength(2);
});

/**
 * The taps enter the goods on the keypad, before the two "Next" that lead to the summary. Goods
 * whose state or serial is still open there need answers in the summary taps, or the voucher is
 * not ready to confirm.
 */
interface Case {
  item: string;
  taps: Tap[];
  /** What is asked in the summary, and answered there. */
  summary?: Tap[];
  /**
   * Compared in the order of their Id. A row may leave out columns that do not matter, but the
   * number of rows has to be exact.
   */
  rows: object[];
  batches?: object[];
}

/**
 * The key is the name of the test. Goods by weight store two quantities: 3 chickens give a
 * ReturnItemCWQty of 3 and a ReturnItemQty of 3300, thus 1100 for each. Serials get one row
 * apiece, with a quantity of 1.
 */
const cases: Record<string, Case> = {
  'state by state': {
    item: 'Still water 600 ml',
    taps: ['featurereturn', '3', ['entry', 'Expired'], '4', 'ok'],
    rows: [
      { ItemStatusID: 0, ReturnItemQty: 3 },
      { ItemStatusID: 3, ReturnItemQty: 4 },
    ],
  },
  'free goods, as they usually come back': {
    item: 'Still water 600 ml',
    taps: ['featurereturn', '3', 'featurehome', 'field1', '2', 'ok'],
    rows: [{ ItemStatusID: 0, ReturnItemQty: 3, ReturnItemBonusCustomQty: 2 }],
  },
  'a batch': {
    item: 'Fresh milk 1 L',
    taps: ['5', 'ok'],
    summary: [['3', 'Good']],
    rows: [{ ItemStatusID: 0, ItemBatch: '0', ReturnItemQty: 5 }],
    batches: [{ ReturnItemQty: 5 }],
  },
  'serials that nobody knew of': {
    item: 'Hot and cold dispenser',
    taps: ['featurereturn', { type: 'WD-1' }, 'addFeature', { type: 'WD-2' }, 'addFeature', 'ok'],
    rows: [
      { ItemBatch: 'WD-1', ReturnItemQty: 1, ItemStatusID: 0 },
      { ItemBatch: 'WD-2', ReturnItemQty: 1 },
    ],
  },
  'serials, counted first': {
    item: 'Hot and cold dispenser',
    taps: ['1', 'ok'],
    summary: [{ type: 'WD-3' }, 'addFeature', 'ReturnItemStatus', ['3', 'Damaged'], 'ok'],
    rows: [{ ItemBatch: 'WD-3', ReturnItemQty: 1, ItemStatusID: 2 }],
  },
  'goods by weight': {
    item: 'Whole chicken',
    taps: ['field1', '3', 'ok'],
    summary: [['1', 'Good']],
    rows: [{ ReturnItemQty: 3300, ReturnItemCWQty: 3 }],
  },
};

// Where a case names no batches, the empty default still checks something: that no batch row was
// written at all.
test.each(Object.entries(cases))('%s', async (_, { item, taps, summary = [], rows, batches = [] }) => {
  const t = await openReturn();
  await t.type('searchtext', item);
  await tap(t, ['item', item], ...taps, 'Next', 'Next', ...summary);
  expect(t.message()).toBe('ConfirmVoucher');
  await t.tap('yes');
  expect(await t.rows('SELECT * FROM bfruReturnDetail ORDER BY Id')).toMatchObject(rows);
  expect(await t.rows('SELECT * FROM bfruReturnBatchDetail')).toMatchObject(batches);
});

// The first return puts the serial into the van as damaged. The second voucher is refused as soon
// as the same serial is added, long before its summary.
test('a serial that is in the van cannot come back, though nobody may sell it', async () => {
  const t = await openReturn();
  const bringBack = async () => {
    await t.type('searchtext', 'Hot and cold');
    await tap(t, ['item', 'Hot and cold dispenser'], 'featurereturn', { type: 'WD-1' }, 'addFeature');
  };
  await bringBack();
  await tap(t, 'ReturnItemStatus', ['3', 'Damaged'], 'ok', 'Next', 'Next', 'yes');
  await t.open('sales-invoice', { featureCode: 'R' });
  await bringBack();
  expect(t.message()).toBe('ItemBatchExists');
});

/** The newest invoice of the visited customer, as whoever picks it hands it over. */
async function earlierInvoice(t: TestApp): Promise<ReferencedInvoice> {
  // The newest comes first, and only that row is taken. The visited customer needs at least one
  // earlier invoice, since the ID of this header is used below without a check.
  const [InvoiceHeader] = await t.rows<EarlierInvoice>(
    'SELECT * FROM bfrdInvoiceHistory WHERE CustomerID = ? ORDER BY InvoiceDate DESC',
    t.app.core.getIntSetting('VisitCustomerID', 0),
  );
  // A placeholder can stand for a value but not for a table, so the name is put into the text of
  // the query and only the ID is bound.
  const of = <Row>(table: string) =>
    t.rows<Row>(`SELECT * FROM ${table} WHERE InvoiceID = ?`, InvoiceHeader!.InvoiceID);
  return {
    InvoiceHeader: InvoiceHeader!,
    InvoiceDetail: await of<EarlierLine>('bfrdInvoiceDetailHistory'),
    InvoiceSerialDetail: await of('bfrdInvoiceSerialDetailHistory'),
    InvoiceBatchDetail: await of('bfrdInvoiceBatchDetailHistory'),
  };
}

test('a whole invoice comes back for what it cost, and outlives a killed app', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  const rfi = await earlierInvoice(t);
  const { InvoiceNumber, InvoiceTotalVal } = rfi.InvoiceHeader;
  await t.open('sales-invoice', { featureCode: 'F', rfi });
  await t.tap('FullReturn');
  expect(t.message()).toBe('QuantitiesToReturnWereFilled');
  await t.tap('ok');

  // The app restarts with the voucher filled but not confirmed. After signing in, the test goes
  // straight on with "Next" without opening a voucher, so the filled one has to be there again.
  await t.restart();
  await t.signIn('sami');
  await tap(t, 'Next', 'Next');
  expect(t.message()).toBe('ConfirmVoucher');
  await t.tap('yes');
  expect(await t.rows('SELECT * FROM bfruReturnHeader')).toMatchObject([
    { ReturnInvoiceNumber: InvoiceNumber, ReturnTotalVal: InvoiceTotalVal },
  ]);
  // The quantity is renamed to the column of the invoice's lines, so that a returned row can be
  // looked up among them as it is. The order of the lines does not matter.
  const returned = await t.rows('SELECT ItemID, ReturnItemQty AS InvoiceItemQty FROM bfruReturnDetail');
  expect(returned).toHaveLength(rfi.InvoiceDetail.length);
  for (const line of returned) expect(rfi.InvoiceDetail).toContainEqual(expect.objectContaining(line));
});

/**
 * With 0, returned goods are counted beside what the van holds; with 2, beside the pending
 * requests of its owner.
 */
const byVan = { ValidateReturnMaxStockVal: 1, AllowExceedMaxStockVal: 0 };
const byRequests = { ValidateReturnMaxStockVal: 1, AllowExceedMaxStockVal: 2 };

test.each([
  ['as much as it may hold', '3', byVan, false],
  ['more', '4', byVan, true],
  ['more, where only requests count', '4', byRequests, false],
  ['more, where nothing is limited', '4', { AllowExceedMaxStockVal: 0 }, false],
])('what comes back has its value in the van: %s', async (_, quantity, settings, isAsked) => {
  const t = await openReturn({}, settings);
  // The limit is set to 3 above the van's present value. A return of 3 pieces still fits and one
  // of 4 does not. This has to happen before "Next", because findsRoomInVan reads the van and its
  // owner at the first check and keeps them for the voucher's terms.
  await t.app.data.transaction(async (tx) => {
    const { CurrentVanValue } = await t.app.tolka.getCurrentVanSize(tx);
    await tx.executeSql('UPDATE bfrdOwner SET OwnerMaxStockVal = ?', [CurrentVanValue + 3]);
  });
  await tap(t, ['item', 'Still water 600 ml'], quantity, 'ok', 'Next');
  if (isAsked) {
    await t.approve('EXDMAXSTOCKVAL');
    // What was allowed is allowed for this much.
    await t.tap('backButton');
    // Five pieces are worth more than the approved four, so the earlier approval does not cover
    // them and is asked for again.
    await tap(t, ['item', 'Still water 600 ml'], '5', 'ok', 'Next');
    await t.approve('EXDMAXSTOCKVAL');
  }
  expect(t.shown()).toMatch(/^Return Summary · /);
});

test('goods come back from the newest of several invoices, and cannot do so again', async () => {
  const t = await startTestApp({ user: 'sami', settings: { returnFromInvoiceReference: 2 } });
  await t.visitCustomer();
  const invoices = await t.rows<EarlierInvoice>(
    'SELECT * FROM bfrdInvoiceHistory WHERE CustomerID = ? ORDER BY InvoiceDate DESC',
    t.app.core.getIntSetting('VisitCustomerID', 0),
  );
  const [newest, oldest] = invoices.map(({ InvoiceID }) => InvoiceID);
  // Turns the first line of an invoice into a sale of item 1013. The stored value is for the whole
  // quantity: 10 at 2 gives 20.
  const sell = (InvoiceID: number, quantity: number, price: number) =>
    t.app.data.transaction((tx) =>
      tx.executeSql(
        `UPDATE bfrdInvoiceDetailHistory SET ItemID = 1013, InvoiceItemQty = ?, InvoiceItemQtyPriceVal = ?
         WHERE Id = (SELECT MIN(Id) FROM bfrdInvoiceDetailHistory WHERE InvoiceID = ?)`,
        [quantity, quantity * price, InvoiceID],
      ),
    );
  await sell(newest!, 10, 2);
  await sell(oldest!, 5, 4);
  const open = async () => {
    await t.open('sales-invoice', { featureCode: 'R' });
    return screenOf(t).voucher.line(1013)!;
  };

  const line = await open();
  // The two invoices hold 10 and 5 pieces, so 16 is one more than can come back.
  await tap(t, ['item', 'Still water 600 ml'], '1', '6', 'ok', 'Next');
  expect(t.message()).toBe('ReturnOverInvoices');
  // A box and no pieces.
  await tap(t, 'ok', ['item', 'Still water 600 ml'], '0', 'ok');
  // Setting the pieces to 0 leaves the box of 12. The newest invoice gives its 10 at 2 and the
  // older one the other 2 at 4, which makes 28.
  expect(line.ReturnItemQtyPriceVal).toBe(10 * 2 + 2 * 4);
  await t.wait(3_000);
  await tap(t, 'Next', 'Next', ['1', 'Good'], 'yes');
  expect(await t.rows('SELECT ReturnInvoiceNumber FROM bfruReturnHeader')).toEqual([
    { ReturnInvoiceNumber: invoices.map(({ InvoiceNumber }) => InvoiceNumber).join() },
  ]);
  // The newest invoice is used up and no longer listed; the older one has 5 less 2 left.
  const left = [{ InvoiceID: oldest, ItemQty: 3 }];
  expect((await open()).rfmi).toMatchObject(left);
});

test('the company counts what has come back as well, and knows invoices that the device does not', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  const rfi = await earlierInvoice(t);
  const [sold] = rfi.InvoiceDetail;
  const returnAll = async () => {
    await t.open('sales-invoice', { featureCode: 'MULR' });
    const { voucher } = screenOf(t);
    return voucher.line(sold!.ItemID)!;
  };
  const line = await returnAll();
  const before = quantityOf(line.rfmi!);
  await tap(t, ['item', line.ItemNameLan1!], 'ReturnMIItemQty', '5', 'ok', 'done', 'Next', 'Next', 'yes');
  // The sync tells the company of the return. The 5 pieces must now be taken off once, neither
  // forgotten nor counted twice.
  await t.run(() => t.app.sync.fullSync());
  expect(quantityOf((await returnAll()).rfmi!)).toBe(before - 5);

  await t.tap('backButton');
  // With the device's own history gone, the same quantity can only come from the company's answer.
  await t.app.data.transaction((tx) => tx.executeSql('DELETE FROM bfrdInvoiceHistory', []));
  expect(quantityOf((await returnAll()).rfmi!)).toBe(before - 5);
});

test('what comes back with a sale is taken off what the customer pays', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer('Siteen Street Grocery');
  await t.open('sales-invoice', { featureCode: 'IR' });
  await t.tap('item', 'Still water 600 ml');
  // The sale counts in packs, so 2 means 24 pieces. After "field1" the keys enter what comes back,
  // and "unit1" makes the 5 single pieces.
  for (const key of ['2', 'field1', 'unit1', '5', 'ok', 'Next', 'Next']) await t.tap(key);
  expect(t.shown()).toContain('Comes back · 5 pc Still water 600 ml: in which state?');
  await t.tap('3', 'Damaged');
  await t.tap('yes');
  const [sold] = await t.rows<{ InvoiceTotalVal: number }>('SELECT * FROM bfruInvoiceHeader');
  const [returned] = await t.rows<{ ReturnTotalVal: number }>('SELECT * FROM bfruReturnHeader');
  expect(returned).toMatchObject({ _InvoiceNumber: 'INV00007' });
  const due = sold!.InvoiceTotalVal - returned!.ReturnTotalVal;
  expect(await t.rows('SELECT PaymentVal FROM bfruReceiptDetail')).toEqual([
    { PaymentVal: expect.closeTo(due) },
  ]);
  // The return is booked before the sale: 5 damaged pieces come in, then 24 good ones go out.
  expect(await t.rows('SELECT ItemStatusID, MoveQty FROM bfruVanStockMove ORDER BY Id')).toEqual([
    { ItemStatusID: 2, MoveQty: 5 },
    { ItemStatusID: 0, MoveQty: -24 },
  ]);
});

test('the batches of the summary are looked through item by item', async () => {
  const t = await openReturn();
  for (const item of ['Fresh milk 1 L', 'Fresh milk 2 L']) {
    await t.type('searchtext', item);
    await tap(t, ['item', item], '5', 'ok');
  }
  // Each of the two items has its state asked, hence two answers. "no" turns down the confirmation
  // and stays in the summary, from where the batches are opened.
  await tap(t, 'Next', 'Next', ['1', 'Good'], ['1', 'Good'], 'no', 'batchDetails');
  expect(t.shown()).toContain('Batches');
  expect(t.shown()).toMatch(/Fresh milk 1 L .* 5 pc Good/);
  await tap(t, 'down', 'ItemBatchDetails');
  expect(t.shown()).toMatch(/Expires: \d\d\/\d\d\/\d{4}/);
  await t.tap('ok');
  expect(t.shown()).toContain('Fresh milk 2 L');
});

test('in some states goods come back with an approval only, and the log names what was given free', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await t.app.data.transaction((tx) =>
    tx.executeSql('UPDATE bfrdItemStatus SET ItemStatusMustUseAC = 1 WHERE ItemStatusID = 3', []),
  );
  await t.open('sales-invoice', { featureCode: 'R' });
  const bonus: Tap[] = ['featurehome', 'field1', '2', 'ok'];
  await tap(
    t,
    ['item', 'Still water 600 ml'],
    'featurereturn',
    ['entry', 'Expired'],
    '3',
    ...bonus,
    'Next',
    'Next',
  );
  await t.approve('EditItemStatus');
  // She has allowed what she has seen, or less of it.
  await tap(t, 'no', 'Next');
  expect(t.message()).toBe('ConfirmVoucher');
  await t.tap('no');
  const { voucher } = screenOf(t);
  // Enters values straight into the return part of the first filled line, without the keypad, and
  // goes on so that the checks run again.
  const change = async (entries: Partial<PartEntries>) => {
    await t.run(() => voucher.enter(voucher.filled[0]!, 'Return', entries));
    await t.tap('Next');
  };
  // A small discount makes the goods worth less to the customer, so the approval still holds. The
  // price of 9 below goes beyond it and needs a new one.
  await change({ ItemDiscountPer: 0.01 });
  expect(t.message()).toBe('ConfirmVoucher');
  await t.tap('no');
  await change({ ItemPriceUnit1: 9 });
  await t.approve('EditItemStatus');
  await t.tap('yes');
  expect(
    await t.rows('SELECT HHActionID FROM bfruHHUserLog WHERE HHLogTransNumber = ? ORDER BY Id', 'RET00004'),
  ).toEqual([{ HHActionID: 350 }, { HHActionID: 356 }, { HHActionID: 352 }, { HHActionID: 58 }]);
});
