/** What has to be in order before the screen shows: each is a check in a file of `opening/`. The lines are there by then. */
import type { Checks } from '../model/asking.ts';
import { inOrder } from '../model/inOrder.ts';
import type { InvoiceController } from './InvoiceController.ts';

export const opening = inOrder<Checks<InvoiceController>>(
  [
    'saleType',
    'eInvoicing',
    'restrictions',
    'overdueInvoices',
    'shippingAddress',
    'items',
    'giftMode',
    'lineOfBusiness',
    'warehouseStock',
    'suggestedQuantities',
    'earlierSales',
  ],
  import.meta.glob<{ default: Checks<InvoiceController> }>('./opening/*.ts', { eager: true }),
).flat();
