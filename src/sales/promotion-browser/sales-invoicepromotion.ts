/*
 * Joins the controller to the view that shows list or card in turn, and declares the screen's name
 * globally so that it is typed.
 */
import { screen } from '../../core/screens/screen.ts';
import { InvoicePromotionController } from './InvoicePromotionController.ts';
import { invoicePromotionView } from './InvoicePromotionView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'sales-invoicepromotion': InvoicePromotionController;
  }
}

export default screen({
  type: 'invoicepromotion',
  controller: InvoicePromotionController,
  view: invoicePromotionView,
  titlebar: { title: texts.PromotionDetails, isForVisit: true },
});
