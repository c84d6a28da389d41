/** The screen of a voucher, for tests: `openVoucherScreen` brings a salesman to his first customer and opens one there. */
import { startTestApp, type TestApp, type TestAppOptions } from '../../../tests/app.ts';
import type { InvoiceController } from './InvoiceController.ts';
import type { InvoiceConfig } from './VoucherScreen.ts';

export const screenOf = ({ app }: Pick<TestApp, 'app'>): InvoiceController =>
  app.core.getViewController('sales-invoice') as InvoiceController;

export async function openVoucherScreen(
  config: InvoiceConfig = {},
  settings: TestAppOptions['settings'] = {},
) {
  const t = await startTestApp({ user: 'sami', settings });
  await t.visitCustomer();
  await t.open('sales-invoice', config);
  return { t, screen: screenOf(t) };
}

/** One after another; what is named twice with the row in which it stands. */
export async function tapAll(t: TestApp, ...keys: (string | [key: string, row: string])[]): Promise<void> {
  for (const key of keys) await (typeof key === 'string' ? t.tap(key) : t.tap(...key));
}
