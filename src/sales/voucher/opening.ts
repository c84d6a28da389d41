/** What has to be in order before the screen shows: each is a check in a file of `opening/`. The lines are there by then. */
import type { Check } from '../model/asking.ts';
import { inOrder } from '../model/inOrder.ts';
import type { InvoiceController } from './InvoiceController.ts';

export const opening = inOrder<Check<InvoiceController> | readonly Check<InvoiceController>[]>(
  ['eInvoicing', 'overdueInvoices', 'shippingAddress', 'items', 'lineOfBusiness'],
  import.meta.glob<{ default: Check<InvoiceController> | readonly Check<InvoiceController>[] }>(
    './opening/*.ts',
    { eager: true },
  ),
).flat();
