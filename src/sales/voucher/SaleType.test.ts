/*
 * Runs the voucher screen in a test app and switches the type of an open sale between cash, credit
 * and free. `openInvoice` opens the screen under given settings and returns the helpers that the
 * tests share: `change` taps through the list of types, and `find` takes a line out of the item
 * store. Tests enter quantities straight on the voucher, switch, answer whatever is asked, and
 * then look at the header, the filled lines or the saved tables. Some overwrite fields of lines or
 * of the customer's context first, and this has to happen before the switch that is to notice it.
 */
import { expect, test } from 'vitest';
import { openVoucherScreen } from './testScreen.ts';

/** As the list shows them. */
const TYPES = ['Cash invoice', 'Credit invoice', 'Free invoice'];

type Settings = Record<string, string | number>;

async function openInvoice(settings: Settings = {}) {
  const { t, screen } = await openVoucherScreen({}, settings);
  const change = async (to: string) => {
    await t.tap('SaleType');
    // The keys of the list count from 1, so 'Credit invoice' at index 1 is tapped as '2'. `TYPES`
    // must therefore keep the order of the list.
    await t.tap(String(TYPES.indexOf(to) + 1));
  };
  const find = (name: string) => screen.itemStore.find(({ ItemNameLan1 }) => ItemNameLan1 === name)!;
  return { t, screen, change, find };
}

test('on credit nothing is paid: the customer owes it, and the company knows', async () => {
  const { t, screen, change, find } = await openInvoice();
  const [water, milk] = [find('Still water 600 ml'), find('Fresh milk 1 L')];
  // One line that may not go on credit is enough for the switch to ask first. After 'no' the sale
  // is still a cash invoice and keeps its 2 of milk; after 'yes' the milk leaves both the voucher
  // and the list.
  Object.assign(milk, { AllowCreditSales: 0 });
  screen.voucher.enter(water, 'Invoice', { ItemQty: 12 });
  screen.voucher.enter(milk, 'Invoice', { ItemQty: 2 });
  await change('Credit invoice');
  expect(t.shown()).toContain('Fresh milk 1 L');
  await t.tap('no');
  expect([screen.voucher.header.invoiceType, milk.InvoiceItemQty]).toEqual(['cashInvoice', 2]);

  await change('Credit invoice');
  await t.tap('yes');
  expect([t.shown().includes('Credit invoice'), screen.voucher.filled]).toEqual([true, [water]]);
  expect(screen.itemStore.rows).not.toContain(milk);
  // Read before the save, so that the stored debt is compared with what the screen had worked out.
  const total = screen.voucher.totals.TotaLValue;
  for (const key of ['Next', 'Next', 'yes']) await t.tap(key);

  const owed = { InvoiceType: 5, InvoiceTotalVal: total, InvoicePaidVal: 0, PaymentStatusID: 'N' };
  // Only the first 12 characters of the two dates have to agree, so the debt is found even where
  // the later digits differ from those of the invoice.
  const debts =
    "SELECT * FROM bfrdInvoiceAging WHERE InvoiceDate LIKE (SELECT substr(InvoiceDate, 1, 12) || '%' FROM bfruInvoiceHeader)";
  expect(await t.rows(debts)).toMatchObject([owed]);
  expect(await t.rows('SELECT * FROM bfruReceiptHeader')).toEqual([]);
  await t.run(() => t.app.sync.fullUpload());
  expect(await t.company.uploaded('bfruInvoiceAging')).toMatchObject([owed]);
});

test('what is free costs nothing, whoever pays its taxes, and needs a reason', async () => {
  const byCompany = { TaxFreeInvoiceApplicable: 1, TaxFreeInvoicePaidBy: 1 };
  const { t, screen, change, find } = await openInvoice(byCompany);
  screen.voucher.enter(find('Still water 600 ml'), 'Invoice', { ItemQty: 12 });
  await change('Free invoice');
  await t.tap('Next');
  await t.type('inputValue', 'Samples for the opening');
  await t.tap('OK');
  // The tax is still worked out and then taken off again as a part of its own: 1.76 - 1.76 leaves
  // a total of 0.00.
  expect(t.shown()).toMatch(/Tax 1\.76 .*Paid by us -1\.76 .*Total 0\.00/);
  await t.tap('Next');
  await t.tap('yes');
  expect(await t.rows('SELECT * FROM bfruInvoiceHeader')).toMatchObject([
    { InvoiceType: 9, InvoiceTotalVal: 0, InvoiceNote: 'Samples for the opening' },
  ]);
});

const eInvoicing = { ZatcaStartDate: '20200101000000000' };

test.each<[string, Settings, string, string, string | undefined]>([
  ['free, always', {}, 'Free invoice', 'freeInvoice', undefined],
  [
    'free, not on e-invoices',
    { FreeInvoiceMode: 2 },
    'Free invoice',
    'cashInvoice',
    'EInvoiceFreeInvoiceNotAllowed',
  ],
  ['credit, whatever he owes', {}, 'Credit invoice', 'creditInvoice', undefined],
  [
    'credit, once he has paid',
    { AllowExceedCustomerCreditDue: 0 },
    'Credit invoice',
    'cashInvoice',
    'ExceedCustomerCreditDue',
  ],
  [
    'credit, so much may be open',
    { AllowExceedCustomerCreditDue: 0, DuePaymentAllowanceAmount: 90 },
    'Credit invoice',
    'creditInvoice',
    undefined,
  ],
])('a sale is only switched to what is allowed: %s', async (_, settings, to, type, message) => {
  const { t, screen, change } = await openInvoice(settings);
  // E-invoicing holds for every row of the table, the first one included, so it is
  // `FreeInvoiceMode` 2 that turns the free invoice down.
  Object.assign(t.app.tolka, { zatcaSetting: eInvoicing });
  // The same 90 is due in each case. With an allowance of 90 the switch still passes, so the limit
  // itself is allowed.
  const due = { RemainingVal: 90 };
  Object.assign(screen.context, { overdue: [due], open: [due] });
  await change(to);
  expect([screen.voucher.header.invoiceType, t.message()]).toEqual([type, message]);
});

test('one open invoice more needs an approval, once for the voucher', async () => {
  const { t, screen, change, find } = await openInvoice({ AllowExceedOutStandingCountLimit: 0 });
  // Only the number of open invoices matters here, so empty objects do. Two are open and two are
  // allowed: this one would be the third.
  Object.assign(screen.context, { open: [{}, {}], mostOpen: 2 });
  screen.voucher.enter(find('Still water 600 ml'), 'Invoice', { ItemQty: 1 });
  await change('Credit invoice');
  await t.approve('EXDOUTSTANDINV');
  expect(screen.voucher.header.invoiceType).toBe('creditInvoice');
  // The approval given at the switch still counts: Next reaches the summary and does not ask
  // again.
  await t.tap('Next');
  expect([t.message(), screen.page!.name]).toEqual([undefined, 'summary']);
});

test('a gift on a free invoice is not sold when the customer pays after all', async () => {
  const { t, screen, change, find } = await openInvoice({ ShowGiftItemsInFreeVoucher: 1 });
  const [water, cup] = [find('Still water 600 ml'), find('Fresh milk 1 L')];
  // Turns the milk into a gift for this test. It is entered after the switch to the free invoice,
  // and the way back to cash drops it while the water stays.
  Object.assign(cup, { ItemKindID: 8 });
  await change('Free invoice');
  for (const line of [water, cup]) screen.voucher.enter(line, 'Invoice', { ItemQty: 2 });
  await change('Cash invoice');
  expect(t.message()).toBe('GiftsLeave');
  await t.tap('yes');
  expect([screen.voucher.header.invoiceType, screen.voucher.filled]).toEqual(['cashInvoice', [water]]);
});
