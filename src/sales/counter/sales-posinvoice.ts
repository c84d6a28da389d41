/*
 * Ties the counter's controller to its screen type, and lets whatever is current there draw the
 * view.
 */
import { screen } from '../../core/screens/screen.ts';
import { POSInvoiceController } from './POSInvoiceController.ts';

declare global {
  interface Screens {
    'sales-posinvoice': POSInvoiceController;
  }
}

export default screen({
  type: 'posinvoice',
  controller: POSInvoiceController,
  view: (screen: POSInvoiceController) => screen.current.view(),
});
