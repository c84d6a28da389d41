/*
 * Joins the controller, view and searchable title bar of the list of undelivered invoices into one
 * screen, and types its name in the global Screens interface.
 */
import { screen } from '../../core/screens/screen.ts';
import { InvoiceDeliveryController } from './InvoiceDeliveryController.ts';
import { invoiceDeliveryView } from './invoiceDeliveryView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'sales-invoicedelivery': InvoiceDeliveryController;
  }
}

export default screen({
  type: 'invoicedelivery',
  controller: InvoiceDeliveryController,
  view: invoiceDeliveryView,
  titlebar: { title: texts.title, option2: 'titlebarSearch', isForVisit: true },
});
