/** The pages of the voucher screen, by the names of their files. */
import type { InvoiceController } from './InvoiceController.ts';
import type { VoucherPage } from './VoucherPage.ts';

const modules = import.meta.glob<{ default: new (screen: InvoiceController) => VoucherPage }>(
  './pages/*.ts',
  {
    eager: true,
  },
);

export const createPages = (screen: InvoiceController): VoucherPages =>
  Object.fromEntries(
    Object.entries(modules).map(([path, { default: Page }]) => [
      path.slice('./pages/'.length, -'.ts'.length),
      new Page(screen),
    ]),
  ) as unknown as VoucherPages;
