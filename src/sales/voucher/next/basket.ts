/** What was chosen is looked through before promotions change it. */
import type { Check } from '../../../ui/asking/agree.ts';
import type { InvoiceController } from '../InvoiceController.ts';

const isSeen: Check<InvoiceController> = (screen) =>
  screen.voucher.kind.hasBasket && !screen.isOnWay('basket')
    ? {
        message: 'Loading',
        fetch: async () => {
          await screen.lead('basket');
          return false;
        },
      }
    : undefined;
export default isSeen;
