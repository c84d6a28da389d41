/** Where there is room for both, a promotion is read beside the list. */
import { screen } from '../../core/screens/screen.ts';
import { InvoicePromotionController } from './InvoicePromotionController.ts';
import { invoicePromotionDesktopView } from './InvoicePromotionView.ts';
import texts from './texts.ts';

export default screen({
  type: 'invoicepromotion',
  controller: InvoicePromotionController,
  view: invoicePromotionDesktopView,
  titlebar: { title: texts.PromotionDetails, option2: 'titlebarSearch', isForVisit: true },
});
