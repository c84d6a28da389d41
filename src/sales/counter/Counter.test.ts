/*
 * Drives the whole app through its counter, as a cashier would, and then reads the result from
 * four sides: the invoices saved in the database, those in process, the lines on the open counter
 * and the stack of screens. The steps of a test build on each other, so a quantity or total
 * expected late sums up what was scanned before. Where a case is about timing, the test calls the
 * core or the counter directly and does not wait in between.
 */
import { expect, test } from 'vitest';
import type { TestApp } from '../../../tests/app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { codesOf, counterOf, openCounter, signInAtCounter } from './testCounter.ts';

/**
 * Totals are rounded in the query so that they compare with plain two-digit figures. Ordered by
 * Id, the first sale can be told from the last.
 */
const invoices = (t: TestApp) =>
  t.rows(
    'SELECT InvoiceNumber, CustomerID, round(InvoiceTotalVal, 2) AS total FROM bfruInvoiceHeader ORDER BY Id',
  );
/**
 * The invoice open on the counter is in this list too, beside those that wait: with water on hold
 * and sparkling water being scanned it gives [1, 25.42] and [2, 11.89].
 */
const held = ({ app }: TestApp) =>
  app.tolka.inProcessInvoices.Invoices.map(({ InvoiceID, InvoiceTotalVal }) => [InvoiceID, InvoiceTotalVal]);
const sold = (t: TestApp) =>
  counterOf(t).voucher.filled.map(({ ItemID, InvoiceItemQty }) => [ItemID, InvoiceItemQty]);
const screens = ({ app }: TestApp) => app.core.panels.map(({ panelCode }) => panelCode);
const pay = async (t: TestApp) => {
  // Each key is on what the one before has opened. A sale on credit has no Confirm in between, so
  // its test taps the keys itself.
  for (const key of ['ConfirmPayment', 'Confirm', 'yes']) await t.tap(key);
};

test('a customer waits while another one pays, also when the app is killed; the second sale closes the counter', async () => {
  const t = await openCounter();
  const [, water] = await codesOf(t, 'Still water 600 ml');
  const [sparkling] = await codesOf(t, 'Sparkling water 750 ml');
  for (const code of [water!, water!]) await t.scan(code);
  expect(t.shown()).toMatch(/2 Still water 600 ml 25\.42 SAR .* 1 item, with tax 25\.42 SAR/);
  await t.tap('InProcessInvoiceAdd');
  for (const code of [sparkling!, sparkling!]) await t.scan(code);
  expect(held(t)).toEqual([
    [1, 25.42],
    [2, 11.89],
  ]);
  await pay(t);
  expect(await invoices(t)).toMatchObject([{ CustomerID: 160, total: 11.89 }]);
  expect(screens(t)).toEqual(['tolka-home', 'sales-posinvoice.{featureCode:"I"}']);

  await t.restart();
  await signInAtCounter(t);
  await t.open('sales-posinvoice');
  // The waiting invoice has to outlive the restart, and the one that was paid must not come back
  // with it.
  expect(held(t)).toEqual([[1, 25.42]]);
  await t.tap('ShowInProcessInvoices');
  await t.pick('Still water 600 ml');
  await pay(t);
  expect(await invoices(t)).toMatchObject([{ total: 11.89 }, { total: 25.42 }]);
  expect(held(t)).toEqual([]);

  await t.scan(sparkling!);
  await pay(t);
  // Counted from the last opening of the counter this is the second sale: the water was the first,
  // and the one before the restart no longer counts.
  expect([(await invoices(t)).length, screens(t)]).toEqual([3, ['tolka-home']]);
});

test('no scan is lost: whatever is open, each waits for its turn, and what is refused stays in sight', async () => {
  const t = await openCounter({ settings: { ValidateStockOnPOSOperations: 1 } });
  const [piece, box] = await codesOf(t, 'Still water 600 ml');
  const [juice] = await codesOf(t, 'Orange juice 1 L');
  const { core } = t.app;
  // Seven codes are handed over without waiting, so the later ones arrive while the first is still
  // being worked on.
  for (const code of [piece!, box!, '999', juice!, piece!, juice!, juice!]) core.readBarcode(code);
  await t.wait();
  // A box holds 12 pieces, so the water comes to 1 + 12 + 1 = 14. The empty defaults turn a
  // missing line into a plain mismatch below instead of an error here.
  const [[water, waterQty] = [], [, juiceQty] = []] = sold(t);
  // The last one is the same scan as that before it.
  expect([waterQty, juiceQty]).toEqual([14, 2]);
  expect(t.shown()).toContain('999 Nothing here has this code');

  // What is typed on the keypad counts first.
  await t.tap('InvoiceItemQty', 'Still water');
  // Fourteen pieces are one box and two. The 5 takes the place of those two, 12 + 5 = 17, and the
  // piece scanned next makes 18. That scan also has to close the keypad.
  await t.tap('unit1');
  await t.tap('5');
  await t.scan(piece!);
  expect([sold(t)[0], core.modalPanels]).toEqual([[water, 18], []]);

  // Nor is it forgotten on the way to the money, where nobody sees it.
  await t.tap('ConfirmPayment');
  expect(t.shown()).toContain('Go on without these? 999: Nothing here has this code');
  // This yes clears the refusals as well, so later taps on ConfirmPayment in this test meet no
  // such question.
  await t.tap('yes');
  // Up to the last question, one thing more leads back to the invoice.
  await t.scan(piece!);
  expect([sold(t)[0], counterOf(t).page?.name]).toEqual([[water, 19], 'items']);
  await t.tap('ConfirmPayment');
  await t.tap('Confirm');
  await t.scan(piece!);
  expect([sold(t)[0], counterOf(t).page?.name, await invoices(t)]).toEqual([[water, 20], 'items', []]);

  // While it is being saved they are the next customer's.
  await t.tap('ConfirmPayment');
  await t.tap('Confirm');
  // The scan has to fall into the moment when the invoice is dropped from those in process. So
  // drop is wrapped on this one object: it hands over a box first, then does its own work through
  // the bound original.
  const { held: being } = counterOf(t);
  const drop = being.drop.bind(being);
  being.drop = () => {
    core.readBarcode(box!);
    drop();
  };
  await t.tap('yes');
  expect((await t.rows('SELECT InvoiceItemQty FROM bfruInvoiceDetail ORDER BY Id'))[0]).toEqual({
    InvoiceItemQty: 20,
  });
  expect(sold(t)).toEqual([[water, 12]]);
});

test('what was refused waits with its invoice until somebody has seen it', async () => {
  const t = await openCounter();
  const [piece] = await codesOf(t, 'Still water 600 ml');
  // In between, the next customer's empty invoice is open, and it must not show what was refused
  // on the other.
  const holdAndTakeUp = async () => {
    await t.tap('InProcessInvoiceAdd');
    expect(t.shown()).not.toContain('999');
    await t.tap('ShowInProcessInvoices');
    await t.pick('Still water 600 ml');
  };
  for (const code of [piece!, '999']) await t.scan(code);
  await holdAndTakeUp();
  expect(t.shown()).toContain('999 Nothing here has this code');
  await t.tap('refusal0');
  await holdAndTakeUp();
  expect(t.shown()).not.toContain('999');

  // Nor does he hear twice that a price has changed.
  await t.tap('InProcessInvoiceAdd');
  // The price moves while the invoice is on hold, so the change is told when it is taken up. After
  // the ok, holding it once more must stay silent.
  await t.rows('UPDATE bfrdPriceList SET PListSellPrice1 = PListSellPrice1 + 1');
  await t.tap('ShowInProcessInvoices');
  await t.pick('Still water 600 ml');
  expect(t.message()).toBe('ChangedMeanwhile');
  await t.tap('ok');
  await holdAndTakeUp();
  expect(t.message()).toBeUndefined();
});

test('once the day is closed and counted, the cashier is asked before he goes on', async () => {
  const t = await openCounter();
  const [piece] = await codesOf(t, 'Still water 600 ml');
  await t.scan(piece!);
  const paid = async () => {
    await pay(t);
    return [t.message(), (await invoices(t)).length];
  };
  // Payment begins before the day is closed, so the question has to come at the next step too, not
  // just when the counter is opened.
  await t.tap('ConfirmPayment');
  // The till lies open below the closing of the day.
  const closed = toTolkaString(t.app.core.getDate());
  await t.rows(`UPDATE bfrdOwnerWorkingDay SET WorkingDayStatusID = 'C', WorkingDayCloseDate = '${closed}'`);
  await t.tap('Confirm');
  expect(t.message()).toBe('GoOnAfterClosing');
  // No stops the sale, and going back leaves the water on hold. The answer is not kept: opening
  // the counter asks again.
  await t.tap('no');
  await t.tap('backButton');
  await t.tap('backButton');
  await t.open('sales-posinvoice');
  expect(t.message()).toBe('GoOnAfterClosing');
  await t.tap('yes');
  await t.tap('ShowInProcessInvoices');
  await t.pick('Still water 600 ml');
  // Once is enough.
  expect(await paid()).toEqual([undefined, 1]);
  await t.scan(piece!);
  expect(await paid()).toEqual([undefined, 2]);
});

test('what is scanned or tapped while an invoice makes way for the next one is on one of them', async () => {
  const t = await openCounter();
  const [, box] = await codesOf(t, 'Still water 600 ml');
  const [sparkling] = await codesOf(t, 'Sparkling water 750 ml');
  await t.run(() => {
    t.app.core.readBarcode(box!);
    // Not awaited: the second code and the tap come while the first invoice is still making way.
    const turned = counterOf(t).begin();
    t.app.core.readBarcode(sparkling!);
    const counter = counterOf(t);
    const [first] = counter.voucher.lines;
    return Promise.all([turned, counter.tap(first!)]);
  });
  // One box alone is 25.42 / 2 = 12.71, so the first invoice has kept just what was scanned before
  // the change.
  expect(held(t)).toEqual([
    [1, 12.71],
    [2, 12.31],
  ]);
  // Nor is the next one paid for what has just been set aside.
  await t.run(() => {
    const counter = counterOf(t);
    const turned = counter.begin();
    const tap = { key: 'ConfirmPayment', element: document.body };
    // Called directly so that it starts during the change. It looks at the voucher after its
    // waits, finds the new and empty one, and asks for goods.
    return Promise.all([turned, counter.pages.items.onItemLabelTap(tap)]);
  });
  expect(t.message()).toBe('InsertInvoiceItem');
  await t.tap('ok');

  // Whoever closes the day opens one, and sells the other: the first still waits.
  await t.tap('backButton');
  await t.open('sales-closeworkingday');
  await t.tap('View', '12.71');
  await t.tap('ShowInProcessInvoices');
  await t.pick('Sparkling water 750 ml');
  await pay(t);
  expect(held(t)).toEqual([[1, 12.71]]);
  expect(t.shown()).toMatch(/On hold at the counter .* 12\.71 SAR/);
});

test('one invoice is never on two counters, and what the closing of the day has given up is on none', async () => {
  const t = await openCounter();
  const [piece] = await codesOf(t, 'Still water 600 ml');
  const [juice] = await codesOf(t, 'Orange juice 1 L');
  await t.scan(juice!);
  await pay(t);
  await t.scan(piece!);
  // From the menu, over the open counter.
  await t.open('sales-closeworkingday');
  await t.tap('View');
  // The counter was already open below, yet it is listed once: it now lies above the closing of
  // the day.
  expect(screens(t)).toEqual(['tolka-home', 'sales-closeworkingday', 'sales-posinvoice']);
  await t.tap('backButton');

  await t.open('sales-posinvoice');
  await t.scan(juice!);
  await t.open('sales-closeworkingday');
  // One piece of water costs 1.08, so this opens the older invoice and not the juice that was just
  // on the counter.
  await t.tap('View', '1.08');
  expect(sold(t)).toHaveLength(1);
  expect(counterOf(t).config.isHoldingVoucher).toBe(true);
  await t.tap('backButton');

  await t.open('sales-posinvoice');
  await t.scan(piece!);
  await t.open('sales-closeworkingday');
  for (const key of ['SelectAll', 'Delete', 'yes']) await t.tap(key);
  await t.open('sales-posinvoice');
  expect([sold(t), held(t)]).toEqual([[], []]);
});

test('goods that this customer cannot have are named, with the reason', async () => {
  const t = await openCounter();
  await t.tap('selectCustomer');
  await t.pick('Al Hilal Grocery');
  // Chosen by its flag, not by name. The customer buys on credit, so the scan is refused, and the
  // strip shows the item's name in place of its code.
  const line = [...counterOf(t).voucher.lines].find((one) => !one.AllowCreditSales)!;
  await t.scan(line.ItemUnitBarcode1!);
  expect(t.shown()).toContain(`${line.ItemNameLan1} This item is not sold on credit`);
  expect(sold(t)).toEqual([]);
});

test('a keyboard is enough: codes with Enter, and the quantity with a point', async () => {
  const t = await openCounter({ device: { deviceType: 'Desktop' } });
  const [piece] = await codesOf(t, 'Still water 600 ml');
  // The second Enter finds an empty field and does nothing. The point then opens the quantity at
  // the boxes: 2 of them are 24, and with the scanned piece 25.
  await t.keys(`${piece}\n\n`);
  await t.keys('.');
  await t.keys('2\n');
  expect(sold(t)[0]?.[1]).toBe(25);
});

test('taking goods off needs a supervisor where the company wants one, each time', async () => {
  const t = await openCounter({ settings: { AllowVoidItemsInPOSScreens: 2 } });
  const [piece] = await codesOf(t, 'Still water 600 ml');
  const [juice] = await codesOf(t, 'Orange juice 1 L');
  for (const code of [piece!, juice!]) await t.scan(code);
  await t.tap('InvoiceItemQty', 'Orange juice');
  await t.tap('DeleteItem');
  await t.approve('ALLWVOIDINVITMS');
  expect(sold(t)).toHaveLength(1);
  await t.tap('DeleteAllItem');
  await t.tap('yes');
  // The queue does not wait for him. What is scanned now stays.
  for (const code of [juice!, piece!]) await t.scan(code);
  await t.approve('ALLWVOIDINVITMS');
  // One piece of water was there before the request and one came while it waited. Clearing
  // everything would leave an empty list, clearing nothing would leave the water at 2.
  expect(sold(t).map(([, quantity]) => quantity)).toEqual([1, 1]);
});

test('where taking goods off needs a supervisor, no other way leads around her', async () => {
  const t = await openCounter({ settings: { AllowVoidItemsInPOSScreens: 2 } });
  const [piece] = await codesOf(t, 'Still water 600 ml');
  await t.scan(piece!);
  // Changed in place so that a credit invoice cannot keep this line: turning to credit would take
  // it off, and that needs the approval.
  Object.assign(counterOf(t).voucher.filled[0]!, { AllowCreditSales: 0 });
  await t.tap('ChangeInvoiceType');
  await t.pick('Credit');
  await t.tap('yes');
  expect(t.shown()).toContain('A supervisor has to allow that goods are taken off');
  await t.tap('cancel');
  expect(sold(t)).toHaveLength(1);

  await t.tap('selectCustomer');
  await t.pick('Al Hilal Grocery');
  expect(sold(t)).toEqual([]);
  // Another customer takes nothing off. The goods go on hold as they are, so no approval is asked
  // for.
  expect(held(t)).toHaveLength(1);
});

test('another customer has an invoice of his own, and who leaves the counter leaves his on hold', async () => {
  const t = await openCounter();
  const [piece] = await codesOf(t, 'Still water 600 ml');
  await t.tap('selectCustomer');
  // Goods are no customer.
  await t.scan(piece!);
  await t.pick('Al Hilal Grocery');
  expect(t.message()).toBe('AnotherCustomer');
  await t.tap('yes');
  // Yes gives up the piece that was scanned during the choice: it is neither on the counter nor on
  // hold.
  expect([sold(t), held(t)]).toEqual([[], []]);
  await t.scan(piece!);
  await t.tap('backButton');
  expect(t.app.tolka.inProcessInvoices.Invoices).toMatchObject([
    { CustomerDescLan1: 'Al Hilal Grocery', InvoiceDescLan2: 'فاتورة', IsInvoice: true },
  ]);

  // The closing of the day opens it again, and hears that it is sold.
  await t.open('sales-closeworkingday');
  await t.tap('View');
  expect(sold(t)).toHaveLength(1);
  // He buys on credit.
  for (const key of ['ConfirmPayment', 'yes']) await t.tap(key);
  expect([await invoices(t), held(t)]).toMatchObject([[{ total: 1.15 }], []]);
  expect(screens(t)).toEqual(['tolka-home', 'sales-closeworkingday']);
});

test('each sale is printed where the company wants it, and nobody waits for the paper', async () => {
  const t = await openCounter({ settings: { PaymentInPOSMode: 1 } });
  const [piece] = await codesOf(t, 'Still water 600 ml');
  await t.scan(piece!);
  for (const key of ['ConfirmPayment', 'Confirm', 'yes']) await t.tap(key);
  expect(t.shown()).toMatch(/INV00007 .* Still water 600 ml 1 Piece/);
  await t.wait(100);
  expect(screens(t)).toEqual(['tolka-home', 'sales-posinvoice.{featureCode:"I"}']);
  await t.tap('PrintLastVou');
  t.app.core.readBarcode(piece!);
  await t.wait(100);
  expect(sold(t)).toHaveLength(1);

  await t.rows("UPDATE bfruInvoiceHeader SET InvoiceStatusID = 'C'");
  await t.tap('PrintLastVou');
  expect(t.message()).toBe('printNotAllowed');
  await t.tap('ok');
  // Back to a status that may be printed, so that the next refusal comes from the privilege alone.
  await t.rows("UPDATE bfruInvoiceHeader SET InvoiceStatusID = 'A'");
  await t.rows('UPDATE bfrdHHUserPrivilegeVou SET Privilege = 1');
  await t.tap('PrintLastVou');
  expect(t.message()).toBe('NoPrivilegeToAccess');
});

test('a customer who is about to sign, and takes one thing more, signs for all of it', async () => {
  const t = await openCounter();
  const [piece] = await codesOf(t, 'Still water 600 ml');
  await t.app.data.transaction((tx) => tx.executeSql('UPDATE bfrdOwnerVou SET UseDigitalSignature = 1'));
  await t.scan(piece!);
  for (const key of ['ConfirmPayment', 'Confirm']) await t.tap(key);
  expect(t.app.core.getActiveModal()?.type).toBe('signature');
  await t.scan(piece!);
  // The scan takes the signature away again, since it would have covered one piece only. Nothing
  // is saved until both are signed for: 2 × 1.08 = 2.16.
  expect([sold(t)[0]?.[1], counterOf(t).page?.name, await invoices(t)]).toEqual([2, 'items', []]);
  for (const key of ['ConfirmPayment', 'Confirm']) await t.tap(key);
  await t.sign();
  expect(await invoices(t)).toMatchObject([{ total: 2.16 }]);
});
