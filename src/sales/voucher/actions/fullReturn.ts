/** The customer gives back everything that he had with the invoice. */
import { messages, texts } from '../../../base/translations.ts';
import { returnWholeInvoice } from '../../model/entries/wholeInvoice.ts';
import type { VoucherAction } from '../actions.ts';
import { BulkAsker } from '../asking/BulkAsker.ts';
import { isRequested } from '../requests/openRequestedLine.ts';

messages({
  QuantitiesToReturnWereFilled: [
    'The whole invoice comes back',
    'تم إدخال الفاتورة كاملة للإرجاع',
    'Toute la facture est retournée',
  ],
});
const { returnAll } = texts({ returnAll: ['Whole invoice', 'الفاتورة كاملة', 'Facture entière'] });

const fullReturn: VoucherAction = {
  key: 'FullReturn',
  icon: 'goodsBack',
  text: returnAll,
  // There must be an invoice to return from (`rfi`), and the voucher must not come from a request.
  isOffered: ({ voucher }) => voucher.rfi !== undefined && !isRequested(voucher),
  async tap(screen) {
    const { app, core, voucher } = screen;
    // One asker for the whole run: it goes along while the lines are entered, and `tell` is called
    // once at the end instead of after each line.
    const asker = new BulkAsker(screen);
    await returnWholeInvoice({ app, voucher }, asker);
    // Has to wait until all is entered. The message that the whole invoice comes back follows only
    // when `tell` answers true.
    if (await asker.tell()) await core.showMessage('QuantitiesToReturnWereFilled');
  },
};
export default fullReturn;
