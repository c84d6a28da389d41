/** What has to be in order before the screen shows: each is a check in a file of `opening/`. The lines are there by then. */
import type { Check } from '../../ui/asking/agree.ts';
import type { InvoiceController } from './InvoiceController.ts';
import earlierSales from './opening/earlierSales.ts';
import eInvoicing from './opening/eInvoicing.ts';
import giftMode from './opening/giftMode.ts';
import items from './opening/items.ts';
import lineOfBusiness from './opening/lineOfBusiness.ts';
import overdueInvoices from './opening/overdueInvoices.ts';
import restrictions from './opening/restrictions.ts';
import saleType from './opening/saleType.ts';
import shippingAddress from './opening/shippingAddress.ts';
import suggestedQuantities from './opening/suggestedQuantities.ts';
import warehouseStock from './opening/warehouseStock.ts';

export const opening: readonly Check<InvoiceController>[] = [
  saleType,
  eInvoicing,
  restrictions,
  overdueInvoices,
  shippingAddress,
  items,
  giftMode,
  lineOfBusiness,
  warehouseStock,
  suggestedQuantities,
  earlierSales,
].flat();
