/** People leave screens open and work in others. What they come back to is as it would be if they opened it then. */
import { expect, test } from 'vitest';
import type { Code } from '../src/core/screens/screenCodes.ts';
import type { InvoiceHeader } from '../src/data/tables/invoices.ts';
import { collectAll } from '../src/payments/testCollection.ts';
import { startTestApp, type TestApp } from './app.ts';

/** The menu opens them as dialogs, above which nothing else is done. */
const DIALOGS = ['tolka-startjourney', 'tolka-endjourney', 'sales-openworkingday'];

async function closeDialogs(t: TestApp): Promise<void> {
  const { core } = t.app;
  while (core.getActiveModal()) await t.run(() => core.removePanelModal());
}

/** Whether it is open now. Notices about what it needs, such as a network, are read before. */
async function open(t: TestApp, code: string): Promise<boolean> {
  await t.open(code as Code<string>);
  await closeDialogs(t);
  return t.app.core.activePanel?.panelCode === code;
}

/** A load, an invoice and a receipt: between them they change what most screens tell. */
async function save(t: TestApp): Promise<void> {
  const { app } = t;
  await t.open('store-manualload.{isLast:1}');
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['1', 'ok', 'Next', 'Confirm', 'yes']) await t.tap(key);
  await t.open('sales-invoice.{isLast:1}');
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['2', 'ok', 'Next', 'Next', 'yes']) await t.tap(key);
  await t.run(() => collectAll(app, app.core.getIntSetting('VisitCustomerID', 0), 20));
}

async function cancel(t: TestApp): Promise<void> {
  const [sold] = await t.rows<InvoiceHeader>('SELECT * FROM bfruInvoiceHeader');
  const { InvoiceNumber: VouNumber, InvoiceType: VouTypeID } = sold!;
  const cancelled = await t.run(() => t.app.sales.cancelVoucher({ VouTypeID, VouNumber }));
  expect(cancelled.answer).toBe(true);
}

test.each([
  { what: 'saved', before: async () => {}, work: save },
  { what: 'cancelled', before: save, work: cancel },
])(
  'what lies below knows what was $what when it is looked at again',
  async ({ before, work }) => {
    const t = await startTestApp({ user: 'sami' });
    const { core, menu } = t.app;
    await t.visitCustomer();
    await before(t);
    await closeDialogs(t);
    const codes = new Set(menu.menuStore.allRows.map(({ MenuCode }) => MenuCode));
    const below: string[] = [];
    for (const code of codes)
      if (code.includes('-') && !DIALOGS.includes(code) && (await open(t, code))) below.push(code);
    expect(below.length).toBeGreaterThan(40);
    await work(t);
    await closeDialogs(t);

    const shown = async (code: string): Promise<string> => {
      expect(core.activePanel?.panelCode).toBe(code);
      await closeDialogs(t);
      const text = t.shown();
      await t.run(() => core.removePanel());
      return text;
    };
    const seen: Record<string, string> = {};
    const now: Record<string, string> = {};
    for (const code of below.reverse()) {
      const text = await shown(code);
      // Some do not open where there is nothing left to see.
      if (!(await open(t, code))) continue;
      seen[code] = text;
      now[code] = await shown(code);
    }
    expect(seen).toEqual(now);
  },
  120_000,
);
