/** The counter of a shop, for tests: Carla has signed in, opened her day, and stands before the first customer. */
import { startTestApp, type TestApp, type TestAppOptions } from '../../../tests/app.ts';
import type { POSInvoiceController } from './POSInvoiceController.ts';

export const counterOf = ({ app }: Pick<TestApp, 'app'>): POSInvoiceController =>
  app.core.activePanel as POSInvoiceController;

export async function signInAtCounter(t: TestApp): Promise<void> {
  await t.tap('userName');
  await t.pick('Carla');
  await t.type('password', '5555');
  await t.tap('login');
}

export async function openCounter(options: TestAppOptions = {}): Promise<TestApp> {
  const t = await startTestApp({ role: 'cashier', ...options });
  await signInAtCounter(t);
  for (const key of ['sales-openworkingday', 'Start', 'yes']) await t.tap(key);
  await t.open('sales-posinvoice');
  return t;
}

/** The codes of an item, from its smallest unit on. */
export async function codesOf(t: TestApp, name: string): Promise<string[]> {
  const [item] = await t.rows<Record<string, string>>(
    `SELECT * FROM bfrdItem WHERE ItemNameLan1 = '${name}'`,
  );
  return [1, 2, 3, 4].flatMap((unit) => item?.[`ItemUnitBarcode${unit}`] ?? []);
}
