/** Orders that are checked against the warehouse begin with what it holds now. Without a network the last known stock is shown. */
import type { Check } from '../../../ui/asking/agree.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { isChecked, updateOrderWhItemQty } from '../stock/orderable.ts';

const isKnown: Check<InvoiceController> = (screen) => {
  const { itemList, pages } = screen;
  const { items } = pages;
  if (!isChecked(screen) || items.warehouse !== 'unasked') return undefined;
  return {
    message: 'OutdatedQtys',
    fetch: async () => {
      const stocked = await screen.core.busy('Loading', () => updateOrderWhItemQty(screen));
      items.warehouse = stocked.ok ? 'known' : 'unreachable';
      if (!stocked.ok) await screen.core.showMessage(stocked.message, stocked.params);
      itemList.filter();
      return true;
    },
  };
};
export default isKnown;
