/*
 * Joins the controller, view and title bar for entering what was delivered of one invoice into a
 * screen, and types its name in the global Screens interface.
 */
import { screen } from '../../core/screens/screen.ts';
import { InvoiceDeliveryDetailsController } from './InvoiceDeliveryDetailsController.ts';
import { invoiceDeliveryDetailsView } from './invoiceDeliveryDetailsView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'sales-invoicedeliverydetails': InvoiceDeliveryDetailsController;
  }
}

export default screen({
  type: 'invoicedeliverydetails',
  controller: InvoiceDeliveryDetailsController,
  view: invoiceDeliveryDetailsView,
  titlebar: { title: texts.oneInvoice },
  enableRuntime: true,
});
